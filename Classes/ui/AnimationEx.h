#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/Actions.h"
#include "engine/Node.h"

// Effects: what flashes, burns or flies in windows and battles. Each is a row of the effect table and becomes
// a node of one of four kinds: pictures one after the other, a figure moved by bones, particles, or an effect
// file.
//
// All of these answer null (or false) and log the id when the table has no such effect; a file that is
// missing shows nothing. The options mean the same everywhere:
//   flip        mirrored, if the effect's row allows it
//   removeSelf  leaves its parent when it has played once
//   end         called when it has played, for particles when they start; always, so that others may wait for
//   it.
//               An effect file then stays where it is, even with removeSelf.
//   play        a figure starts by itself: with `animation`, then with its usual one, again and again
//   animation   of a figure; empty for the usual one
using EffectEnd = std::function<void()>;

// Only makes the node. `sequence`, when asked for, becomes the action that plays the effect once: the caller
// runs it on the node. It is null for effect files, which play by themselves as soon as they are on the
// screen.
engine::Node* CreateEffectBody(int effectId, bool flip = false, engine::Action** sequence = nullptr,
                               bool removeSelf = false, EffectEnd end = nullptr, bool play = true,
                               const std::string& animation = "");

// Runs that action again and again. Particles go on by themselves.
void playOnAndOn(engine::Node* effect, engine::Action* sequence);

// Makes the effect, puts it into the parent and plays it. At (0, 0) it stands in the parent's middle, in a
// panel in its corner.
bool CreateEffectBodyEx(int effectId, engine::Node* parent, int zOrder = 0, engine::Vec2 position = {},
                        bool flip = false, bool removeSelf = false, EffectEnd end = nullptr, bool play = true,
                        const std::string& animation = "");
// The same, but at (0, 0) it stands in the middle of panels, too, and the node is answered.
engine::Node* CreateEffectNode(int effectId, int zOrder, engine::Node* parent, engine::Vec2 position = {},
                               bool flip = false, bool removeSelf = false, EffectEnd end = nullptr,
                               bool play = true, const std::string& animation = "");
// Placed and playing; the caller adds it where it belongs.
engine::Node* CreateEffectEx(int effectId, int zOrder, engine::Vec2 position, bool flip = false,
                             bool removeSelf = false, EffectEnd end = nullptr, bool play = true,
                             const std::string& animation = "");

// Effects that belong to a widget, such as the glow of a button that may be tapped now: they hang under one
// child of their own and can be cleared together. Answers that child and the new effect.
std::pair<engine::Node*, engine::Node*> addEffectToNode(engine::Node* node, int effectId, bool centre = true,
                                                        bool clearOld = true, int rootZOrder = 0,
                                                        int bodyZOrder = 0, bool play = true,
                                                        bool flip = false, bool removeSelf = false,
                                                        EffectEnd end = nullptr,
                                                        const std::string& animation = "");
void cleanEffectOnNode(engine::Node* node);
engine::Node* getEffectRootNode(engine::Node* node);  // null before the first effect

namespace AnimationEx {
// An effect that plays on and on.
engine::Node* CreateBuilderEffect(int effectId, const std::string& animation = "");
}  // namespace AnimationEx
