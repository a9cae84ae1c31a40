#pragma once

#include <vector>

#include "engine/ScrollView.h"
#include "ui/IWindow.h"

struct CorpsDungeonChapterNode;

// The map of the corps dungeon: a landscape with a boss at every stage that the corps has reached, and the
// next two in the fog. Its layers move at their own speed when the player scrolls.
class CorpsDungeonWorldWindow : public IWindow {
public:
    CorpsDungeonWorldWindow();

protected:
    void onLoad() override;
    void onTick() override;

private:
    void leave();
    void genereteMap();
    void generateChapter(const engine::Widget& model);
    void fillIn(const Form& node, const CorpsDungeonChapterNode& stage);
    void showProgress(const Form& node, const CorpsDungeonChapterNode& stage) const;
    void moveLayers();
    void scrollToCurrent();
    void updateBoard();
    void updateChapter();
    void showClocks();
    void showSettlement(int seconds);
    void open(int stage);

    struct Tile {
        engine::Weak<engine::Widget> picture;
        float place;
        float speed;
    };
    std::vector<Tile> m_tiles;
    std::vector<Form> m_nodes;  // by stage, the first is 1
    engine::Weak<engine::ScrollView> m_map;
    int m_openedStage = 0;
};
