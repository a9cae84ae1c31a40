#pragma once

#include "ui/IWindow.h"
#include "ui/Tabs.h"
#include "ui/TemplateList.h"

// A piece that nobody wears comes apart: what the player has spent on it comes back. He sees what that would
// be before he decides.
class EquipDecomposeWindow : public IWindow {
public:
    EquipDecomposeWindow();

protected:
    void onLoad() override;
    void onClose() override { m_equipId = -1; }

private:
    void showBag(int type);
    void select(int64_t equipId);
    void showPiece() const;
    void showReturns();
    void showResult();
    void askAndDecompose() const;

    Tabs m_types;  // 0 all, then the slots
    TemplateList m_returns;
    std::vector<int64_t> m_bag;
    int64_t m_equipId = -1;
};
