#pragma once

#include "ui/GrowingList.h"

struct TBF_BossActivityMonster;

// One of three who have hurt a boss most, on its card.
class BossRankItem {
public:
    BossRankItem(const Form& card, int place) : m_card(card), m_place(place) {}
    void show(const TBF_BossActivityMonster& boss) const;

private:
    std::string widget(const char* name) const;

    Form m_card;
    int m_place;
};

// The card of a boss on the board: how dangerous he is, how long he stays, who has hurt him most, and what
// the player can do about him. The whole damage ranking comes up over it when it is asked for.
class ChalangeBossItem {
public:
    ChalangeBossItem(const Form& card, int battleId);

    int getBattleId() const { return m_battleId; }
    void updateBossItem();  // the boss has changed
    void tick();            // his times

    // The ranking. It goes down with the next board.
    void updateDpsRankList();
    void extend() const;
    void close() const;

private:
    void showDifficulty(const TBF_BossActivityMonster& boss) const;
    void showStates(const TBF_BossActivityMonster& boss) const;
    void showTimes(const TBF_BossActivityMonster& boss) const;
    void slide(float height, bool springs) const;

    Form m_card;
    int m_battleId;
    GrowingList m_ranking;
    int64_t m_shownEnd = -1;
    int64_t m_shownExclusive = -1;
};
