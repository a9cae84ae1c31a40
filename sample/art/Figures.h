#pragma once

#include "Draw.h"

namespace art {

// Heroes and monsters: a rig says which bones a kind of figure has, what hangs on them and how it moves; a
// figure says what is drawn there. They become skeletons for the game, and parts with which pictures show
// them.
class Figures {
public:
    explicit Figures(Painter& painter) : m_painter(painter) {}

    // "rig", "motion" and "figure" lines.
    void add(const Line& line);
    void addMotion(const Line& line);
    bool isKnown(const std::string& name) const { return m_figures.count(name) != 0; }

    // Writes ql_resource/skeleton/NAME.json, .plist and .png below the folder.
    void write(const std::string& name, const std::string& folder) const;

private:
    struct Bone {
        std::string name, parent;
        Point at;
        float turn = 0;
    };
    struct Slot {
        std::string name, bone, drawing;
        Line line;
    };
    struct Motion {
        std::string name;
        Line line;
    };
    struct Rig {
        std::vector<Bone> bones;
        std::vector<Slot> slots;
        std::vector<Motion> motions;
        float height = 0;
        std::vector<float> face{0, 50, 50};  // x, y and radius of what portraits show
    };
    struct Skin {
        std::string name;
        Names names;  // colours, and what is drawn in the slots
    };
    struct Figure {
        std::string rig;
        std::vector<Skin> skins;
        float size = 1;
        Line line;
    };

    void addRig(const Line& line);
    void addFigure(const Line& line);
    Line drawingOf(const Slot& slot, const Skin& skin) const;
    Layer drawn(const Line& line, const Names& names, float scale) const;
    std::string motionJson(const Rig& rig, const Motion& motion, float size) const;

    Painter& m_painter;
    std::map<std::string, Rig> m_rigs;
    std::map<std::string, Figure> m_figures;
};

}  // namespace art
