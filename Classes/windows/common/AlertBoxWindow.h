#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"
#include "windows/common/CountButtons.h"

struct ItemData;

// Six small dialogs about buying and using things. Its event names one of them, and what it is about.
class AlertBoxWindow : public IWindow {
public:
    AlertBoxWindow();

private:
    enum Mode {
        EnergyItems = 1,  // food and drink that give energy
        BuyEnergy = 2,    // any second text: with the other title
        Diamonds = 3,     // there are not enough of them
        StageReset = 4,   // stage id
        Sell = 5,         // item id
        Use = 6,          // item id
    };

    void onLoad() override;
    void onTick() override;
    void onClose() override;
    void show(const Params& params);
    void close();

    void showEnergyItems();
    int fillEnergyItems();
    void updateEnergyItems();
    void showEnergyOffer(bool isFollowUp);
    void buyEnergy();
    void showResetOffer(int stageId);
    void resetStage();

    // How many of an item to sell or to use.
    bool showItem(const std::string& panel, int itemId);
    void setSaleCount(int64_t count);
    void sell();
    int64_t mostToUse() const;
    void setUseCount(int64_t count);
    void use();

    int m_mode = 0;
    int m_stageId = 0;
    int m_itemId = 0;
    int64_t m_count = 0;
    CountButtons m_saleButtons;
    int m_shownPurchases = -1;  // of energy, while these are on offer
    TemplateList m_energyItems;
};
