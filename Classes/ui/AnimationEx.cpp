/*
 * Makes effects from their table rows and plays them. The public functions pack their options into
 * a Wish; make looks up the row and passes it to the maker for its kind, which answers the node
 * and, except for effect files, an action that plays it once. show then places the node, runs the
 * action and adds it to the parent. CreateEffectBody stops before show and leaves the action to
 * its caller. The tables of effects, frame animations and skeletons have to be loaded before.
 */
#include "ui/AnimationEx.h"

#include "engine/Director.h"
#include "engine/EffectFile.h"
#include "engine/Log.h"
#include "engine/Particles.h"
#include "engine/Skeleton.h"
#include "engine/Sprite.h"
#include "engine/Widget.h"
#include "systems/EngineSystem.h"
#include "systems/SoundSystem.h"
#include "tables/AnimationTable.h"
#include "tables/MediaTables.h"
#include "ui/EffectActions.h"

using engine::Action;
using engine::Node;
using engine::Vec2;

namespace {

// addEffectToNode hangs its child under this name and getEffectRootNode finds it again by it.
const char* const kEffectRootNodeName = "effects of this widget";
const char* const kPictures = "ql_resource/effect/image/";

// What was asked of an effect.
struct Wish {
    // make clears it when the row does not allow mirroring.
    bool flip;
    bool removeSelf;
    // May be empty, so it is tested before it is called or made into a step.
    EffectEnd end;
    bool play;
    std::string animation;
};

// An effect as it was made, and what plays it once.
struct Made {
    // Null when nothing could be made; show then still takes care of the end.
    Node* body = nullptr;
    // Null for effect files, which report their end through a handler instead.
    Action* sequence = nullptr;
};

// The main action, then the end as it was wished for.
Action* playOnce(Action* action, const Wish& wish) {
    if (!action) return nullptr;
    std::vector<Action*> steps = {action};
    // The end comes before the removal, so that it still finds the effect in its parent.
    if (wish.end) steps.push_back(engine::call(wish.end));
    if (wish.removeSelf) steps.push_back(engine::removeSelf());
    return engine::sequence(steps);
}

Made makePictures(const EffectData& row, const Wish& wish) {
    auto* sprite = engine::Sprite::create();
    sprite->setScale(row.m_fScale);
    sprite->setFlipX(wish.flip);
    const AnimationFileData* pictures =
        AnimationFileDataManager::m_pMySelf->GetAnimationByID(row.m_nResourceId);
    if (!pictures) {
        engine::log("The effect %d shows the frame animation %d, which does not exist", row.m_nId,
                    row.m_nResourceId);
        // An empty sprite with an action of no length: nothing is seen, but the end is still
        // called and the sprite still removed as wished.
        return {sprite, playOnce(engine::delay(0), wish)};
    }
    engine::FrameAnimation* animation = EngineSystem::m_pMySelf->GetAnimtionByName(pictures->m_strName);
    // Pictures that are listed but have no animation of that name are treated the same way: the
    // steps after the main action still run.
    return {sprite, playOnce(animation ? engine::animate(animation) : engine::delay(0), wish)};
}

Made makeFigure(const EffectData& row, const Wish& wish) {
    const SkeletonData* files = TDataManager<SkeletonData>::m_pMySelf->GetDataByID(row.m_nResourceId);
    if (!files) {
        engine::log("The effect %d shows the skeleton %d, which does not exist", row.m_nId,
                    row.m_nResourceId);
        return {};
    }
    auto* figure = engine::Skeleton::create(files->m_strSkeleton, files->m_strAtlas);
    if (!figure) return {};
    figure->setMirrored(wish.flip);
    figure->setScale(row.m_fScale);
    // The figure moves without the action below. It begins with the wished animation, or the usual
    // one if none was named, and changes to the usual one when that completes. The listener keeps
    // its own copy of the name.
    if (wish.play) {
        figure->setAnimation(0, wish.animation.empty() ? row.m_strFile : wish.animation, true);
        figure->setCompleteListener([figure, usual = row.m_strFile](int, const std::string&) {
            figure->setAnimation(0, usual, true);
        });
    }
    // This action is made whether or not the figure started by itself, and with the row's usual
    // animation: wish.animation matters only above.
    return {figure, playOnce(PlaySkeletonAnimation::create(figure, row.m_strFile, false, 0), wish)};
}

Made makeParticles(const EffectData& row, const Wish& wish) {
    auto* particles = engine::ParticleSystem::create(row.m_strFile);
    if (!particles) return {};
    // Held back until the emitting action runs, so that making the node alone shows nothing.
    particles->stopSystem();
    // Removal is left to the particle system and is not a step of the sequence: the sequence is
    // over once the particles have started, and would take them away too early.
    particles->setRemoveWhenFinished(wish.removeSelf);
    std::vector<Action*> steps = {ParticleEmmiteAction::create()};
    if (wish.end) steps.push_back(engine::call(wish.end));
    return {particles, engine::sequence(steps)};
}

Made makeFromFile(const EffectData& row, const Wish& wish) {
    engine::EffectNode* effect = engine::EffectReader(kPictures).read(row.m_strFile);
    if (!effect) return {};
    // Sounds named in the file are played as battle sounds, and dropped when there is no sound
    // system.
    effect->setSoundHandler([](const std::string& file) {
        if (SoundSystem::m_pMySelf) SoundSystem::m_pMySelf->PlayEffect(SoundSystem::kBattle, file);
    });
    // One handler serves both wishes, and the end goes first: with an end, removeSelf is not acted
    // on here. With neither, no handler is set.
    if (wish.end)
        effect->setCompletedHandler([end = wish.end](const std::string&) { end(); });
    else if (wish.removeSelf)
        effect->setCompletedHandler([effect](const std::string&) { effect->removeFromParent(); });
    // No action, so playOnAndOn does nothing for these.
    return {effect, nullptr};
}

Made make(int effectId, Wish wish) {
    const EffectData* row = TDataManager<EffectData>::m_pMySelf->GetDataByID(effectId);
    if (!row) {
        engine::log("[ERROR] CreateEffectBody [%d] didn't find", effectId);
        return {};
    }
    // In a window it often takes the place of something: both are seen to change in the same frame, when its
    // pictures are there. Battles lie in another layer, and wait for nothing.
    engine::Director::get().showOnlyComplete();
    // Mirrored only if both the caller and the row say so.
    wish.flip = wish.flip && row->m_bFlip;
    switch (row->m_nKind) {
        case EffectData::FrameAnimation:
            return makePictures(*row, wish);
        case EffectData::Skeleton:
            return makeFigure(*row, wish);
        case EffectData::Particles:
            return makeParticles(*row, wish);
        case EffectData::EffectFile:
            return makeFromFile(*row, wish);
    }
    // A kind that is not listed above gives an empty result, which show treats like a missing
    // effect.
    return {};
}

// Puts an effect into its parent and plays it.
Node* show(const Made& made, Node* parent, int zOrder, Vec2 position, const Wish& wish) {
    // Without a body the parent runs the end in its place.
    if (!made.body) {
        // Others may be waiting for its end.
        if (wish.end && parent) parent->runAction(engine::call(wish.end));
        return nullptr;
    }
    made.body->setPosition(position);
    // For CreateEffectEx, which has no parent here, this is the only place where the order is set.
    made.body->setLocalZ(zOrder);
    if (made.sequence) made.body->runAction(made.sequence);
    if (parent) parent->addChild(made.body, zOrder);
    return made.body;
}

}  // namespace

Node* CreateEffectBody(int effectId, bool flip, Action** sequence, bool removeSelf, EffectEnd end, bool play,
                       const std::string& animation) {
    // Nothing is placed or run here. The end, and for pictures and figures the removal, are steps
    // of the sequence, so they happen only if the caller runs it.
    Made made = make(effectId, {flip, removeSelf, std::move(end), play, animation});
    if (sequence) *sequence = made.sequence;
    return made.body;
}

void playOnAndOn(Node* effect, Action* sequence) {
    if (!sequence) return;
    // Particles need the start only once; repeating it would start them over and over.
    const bool goesOnByItself = dynamic_cast<engine::ParticleSystem*>(effect) != nullptr;
    effect->runAction(goesOnByItself ? sequence : engine::repeatForever(sequence));
}

bool CreateEffectBodyEx(int effectId, Node* parent, int zOrder, Vec2 position, bool flip, bool removeSelf,
                        EffectEnd end, bool play, const std::string& animation) {
    if (!parent) return false;
    Wish wish{flip, removeSelf, std::move(end), play, animation};
    // (0, 0) is also the default, so a caller cannot ask for the corner of a parent that is not a
    // panel.
    if (position == Vec2() && !dynamic_cast<engine::Panel*>(parent)) position = parent->getMiddle();
    return show(make(effectId, wish), parent, zOrder, position, wish) != nullptr;
}

Node* CreateEffectNode(int effectId, int zOrder, Node* parent, Vec2 position, bool flip, bool removeSelf,
                       EffectEnd end, bool play, const std::string& animation) {
    if (!parent) return nullptr;
    Wish wish{flip, removeSelf, std::move(end), play, animation};
    if (position == Vec2()) position = parent->getMiddle();
    return show(make(effectId, wish), parent, zOrder, position, wish);
}

Node* CreateEffectEx(int effectId, int zOrder, Vec2 position, bool flip, bool removeSelf, EffectEnd end,
                     bool play, const std::string& animation) {
    // The parent is unknown here, so (0, 0) stays as it is and is not turned into a middle.
    Wish wish{flip, removeSelf, std::move(end), play, animation};
    return show(make(effectId, wish), nullptr, zOrder, position, wish);
}

std::pair<Node*, Node*> addEffectToNode(Node* node, int effectId, bool centre, bool clearOld, int rootZOrder,
                                        int bodyZOrder, bool play, bool flip, bool removeSelf, EffectEnd end,
                                        const std::string& animation) {
    if (!node) return {};
    Node* root = getEffectRootNode(node);
    // The child is made with the first effect and used again afterwards, so rootZOrder counts only
    // that first time.
    if (!root) {
        root = Node::create();
        node->addChild(root, rootZOrder, kEffectRootNodeName);
    }
    // Without clearOld, new effects pile up beside the old ones.
    if (clearOld) root->removeAllChildren();
    // The child is moved and the effect stays at its origin, so centring also moves older effects
    // under it. Without centre the child keeps the place it had.
    if (centre) root->setPosition(node->getMiddle());
    Wish wish{flip, removeSelf, std::move(end), play, animation};
    // The first of the pair is set even when the effect could not be made and the second is null.
    return {root, show(make(effectId, wish), root, bodyZOrder, {}, wish)};
}

// The child itself stays, empty, for the next effect. A null node is accepted.
void cleanEffectOnNode(Node* node) {
    if (Node* root = getEffectRootNode(node)) root->removeAllChildren();
}

Node* getEffectRootNode(Node* node) {
    return node ? node->getChildByName(kEffectRootNodeName) : nullptr;
}

Node* AnimationEx::CreateBuilderEffect(int effectId, const std::string& animation) {
    Action* sequence = nullptr;
    // No removal and no end, because the sequence is to be repeated.
    Node* effect = CreateEffectBody(effectId, false, &sequence, false, nullptr, true, animation);
    // A figure is at it already, with the animation that was asked for.
    if (effect && !dynamic_cast<engine::Skeleton*>(effect)) playOnAndOn(effect, sequence);
    return effect;
}
