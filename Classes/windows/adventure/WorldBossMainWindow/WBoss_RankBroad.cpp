/*
 * Draws the damage board from what worldBoss() holds at that moment; it sends no requests itself.
 * load() has to come first, because it sets the form and the list that the other methods write to.
 * After that m_isOpen decides how much update() does: the player's own place and damage always,
 * the rows only while the board is unfolded.
 */
#include "windows/adventure/WorldBossMainWindow/WBoss_RankBroad.h"

#include "base/TextFormat.h"
#include "state/Texts.h"
#include "state/WorldBossSceneDataManager.h"

namespace {

constexpr char kPanel[] = "world/menu/rankInfo";
constexpr char kRow[] = "world/menu/rankInfo/sub/listItem";
constexpr int kNotRanked = 230;

// With the share of all that has been done to her.
std::string damageText(int64_t damage) {
    // Before any damage is known the total is 0, and the early return avoids dividing by it.
    // Otherwise 50 out of 400 reads "50(12.50%)".
    const int64_t all = worldBoss().m_llBossDamage;
    if (all <= 0) return "0(0.0%)";
    return formatText("%lld(%.2f%%)", (long long)damage, 100 * double(damage) / double(all));
}

std::string own(const char* what) {
    return std::string(kPanel) + what;
}

}  // namespace

void WBoss_RankBroad::load(const Form& window) {
    m_window = window;
    m_rows = GrowingList(TemplateList(window, own("/sub/list")), GrowingList::kRarelyLong);
    m_isOpen = false;
    m_window.setShown(own("/sub"), false);
}

void WBoss_RankBroad::update() {
    const int rank = worldBoss().m_nMyDamageRank;
    m_window.setText(own("/yourRank/value"), rank > 0 ? std::to_string(rank) : langText(kNotRanked));
    m_window.setText(own("/damage/value"), damageText(std::max<int64_t>(worldBoss().m_llMyDamageValue, 0)));
    if (m_isOpen) fillRows();
}

void WBoss_RankBroad::open() {
    unfold(true);
    fillRows();
}

void WBoss_RankBroad::close() {
    unfold(false);
    m_rows.clear();
}

// The panel hangs at its upper edge: what stands in it moves up as it grows.
void WBoss_RankBroad::unfold(bool isOpen) {
    constexpr float kWidth = 410, kFolded = 76, kUnfolded = 564;
    // Only a real change moves the children. Unfolding shifts them by 564 - 76 = 488 and folding
    // by -488, so a second open() in a row must not add the step again.
    if (isOpen != m_isOpen) {
        const float step = isOpen ? kUnfolded - kFolded : kFolded - kUnfolded;
        engine::Widget* panel = m_window.find(kPanel);
        panel->setContentSize({kWidth, isOpen ? kUnfolded : kFolded});
        for (const engine::Ref<engine::Node>& child : panel->getAddedChildren())
            child->setPositionY(child->getPositionY() + step);
    }
    m_isOpen = isOpen;
    m_window.setShown(own("/sub"), isOpen);
    m_window.setShown(own("/extend"), !isOpen);
}

void WBoss_RankBroad::fillRows() {
    // The callback owns a copy of the board, so its indices fit the size given to fill() even if
    // the scene data changes.
    const auto ranks = worldBoss().m_vecRank;
    m_rows.fill(int(ranks.size()), [ranks](const Form& row, int i) {
        const WorldBossSceneDataManager::RankEntry& entry = ranks[size_t(i)];
        row.setText(kRow + std::string("/rank"), i + 1);
        row.setFittingText(kRow + std::string("/name"), entry.m_strName);
        row.setText(kRow + std::string("/damage"), damageText(entry.m_llValue));
    });
}
