#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "tables/GoodsItem.h"
#include "ui/Form.h"

// Shows the player what he has won, up to six things on a page. A touch turns the page, and after the last
// one closes the box. Boxes that are asked for meanwhile wait for their turn.
class RewardShowBox : public engine::Node, public Form {
public:
    enum eShowType {
        Ordinary = 0,
        TowerDefenceWon = 1,
        TowerDefenceEntered = 2,
        LeagueWon = 3,
        LeagueLost = 4
    };
    using Close = std::function<void()>;

    static void DoModal(const std::vector<GoodsItem>& rewards, Close onClose = nullptr);
    static void DoModal(const GoodsItem& reward, Close onClose = nullptr);

    // Rewards that a reply has just brought and that RewardShowDataManager knows: when there are heroes among
    // them, they present themselves first, and their window then shows the rest.
    static void ShowGain(const std::vector<GoodsItem>& rewards, Close onClose = nullptr);
    static void DoModalLeague(const std::vector<GoodsItem>& rewards, int showType);  // won or lost

    static void DoModalTowerDefenceVectorReward(const std::vector<GoodsItem>& rewards, int contribution,
                                                Close onClose = nullptr);
    static void DoModalTowerDefenceEnterReward(const std::vector<GoodsItem>& rewards, int wave,
                                               int contribution, Close onClose = nullptr);

    bool init() override;

private:
    struct Show {
        int type = Ordinary;
        std::vector<GoodsItem> rewards;  // those that are still to be seen
        Close onClose = nullptr;
        int contribution = 0;
        int wave = 0;
    };
    static bool presentHero(const Close& onClose);
    static void add(Show show);
    void begin();
    void showContribution();
    void showPage(float delay);
    void turnPage();
    void Hide();
    void end();

    static engine::Weak<RewardShowBox> ms_pInstance;  // while there is something to show

    std::deque<Show> m_shows;  // the first is on the screen
    bool m_isOpen = false;
    Form m_panel;  // that of its type
};
