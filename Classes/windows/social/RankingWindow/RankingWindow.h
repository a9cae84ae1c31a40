#pragma once

#include "engine/TableView.h"
#include "ui/IWindow.h"

// The leaderboards. Five kinds at the left fold open to show the boards that belong to them; the chosen board
// stands at the right, below the player's own place. Long ones come in pages: pulling the list past its end
// brings the next.
class RankingWindow : public IWindow, private engine::TableSource {
public:
    RankingWindow();

private:
    static constexpr int kKinds = 5;
    struct Fold {
        engine::Weak<engine::Widget> panel;
        float fullHeight = 0;
        bool isOpen = false;
    };

    void onLoad() override;
    void onTick() override;
    void onClose() override;

    void sendMsg(int board, int page);
    void showReply();
    void showBoard();
    void showNextPage();
    void showTabs();
    void showMyPlace();
    void moveFolds();
    void pullNextPage();

    int numberOfCells(engine::TableView*) override { return m_rows; }
    engine::Size cellSize(engine::TableView* table, int index) override;
    engine::TableCell* cellAt(engine::TableView* table, int index) override;
    engine::Widget* rowTemplate() const;
    void showRow(const Form& row, int index);
    void showPlayer(const Form& row, int index);
    void showCorps(const Form& row, int index);
    void openPlayer(int index);

    int m_board = 0;
    int m_page = 1;
    int m_rows = 0;
    int m_askedBoard = 0;
    int m_askedPage = 1;
    bool m_hasPages = false;
    int64_t m_playerId = 0;
    Fold m_folds[kKinds];
    engine::Weak<engine::TableView> m_table;
};
