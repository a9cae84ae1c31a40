#pragma once

#include <map>
#include <string>
#include <vector>

#include "ui/Form.h"
#include "ui/WidgetItemIconEx.h"

// What another player's hero wears, equipment or spars: six places, and the words about the chosen piece.
class WornPieces : public Form {
public:
    struct Piece {
        engine::Ref<WidgetItemIconEx> icon;
        std::string name;
        int quality = 0;
        int level = 0;
        int aptitude = 0;  // these two only for equipment
        int levelLimit = 0;
        std::vector<std::pair<int, int>> properties;  // which one, and how much of it
    };

    WornPieces() = default;
    explicit WornPieces(engine::Widget* page) : Form(page) {}  // both pages have the same names

    void show(std::map<int, Piece> pieces);  // by place, from 0 on. The first one is chosen

private:
    void choose(int place);

    std::map<int, Piece> m_pieces;
};

// The glow around what is chosen, and nowhere else.
void glowAt(const Form& window, const std::vector<std::string>& places, int chosen);
