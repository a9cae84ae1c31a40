/*
 * Slides a tab between two heights and swaps the labels that belong to each. The Look given to
 * load holds the names of all widgets, so one class serves different tabs. The height of the panel
 * is itself the state: load and slide read it, and showState follows it.
 */
#include "windows/adventure/TeamBossFightWindow/RankTab.h"

#include <cmath>

#include "engine/Actions.h"
#include "state/Texts.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/GuideSystem.h"
#include "windows/adventure/TeamBossLabels.h"

using namespace engine;

namespace {

constexpr float kIn = -251, kOut = 0;  // the height of the panel
constexpr float kSlideTime = 0.1f;
enum Effects { kPushIn = 1118, kPullOut = 1119 };
constexpr int kLevel = 198;
constexpr int kRows = 3;

}  // namespace

void RankTab::load(const Form& window, const Look& look) {
    m_look = look;
    m_panel = window.part(look.panel);
    m_panel.bindClick(look.title, [this] { slide(); });
    // The look is already stored, as showState reads its names; the layout decides how the tab
    // starts.
    showState(m_panel.widget()->getPositionY() < kOut);
}

void RankTab::slide() {
    GuideSystem::m_pMySelf->Next();
    // Rounding up forgives a height that ended a fraction too low: -251.3 counts as -251, and -0.3
    // as 0.
    const float height = std::ceil(m_panel.widget()->getPositionY());
    if (height != kIn && height != kOut) return;  // it is on its way
    const bool goesIn = height == kOut;
    // The title takes no touch until the slide is over and the labels have changed.
    m_panel.find(m_look.title)->setTouchEnabled(false);
    m_panel.widget()->runAction(sequence({moveTo(kSlideTime, {0, goesIn ? kIn : kOut}), call([this, goesIn] {
                                              m_panel.find(m_look.title)->setTouchEnabled(true);
                                              showState(goesIn);
                                          })}));
}

void RankTab::showState(bool isIn) {
    // The sign tells what a touch would do next, not how the tab stands.
    addEffectToNode(m_panel.find(m_look.arrow), isIn ? kPullOut : kPushIn);
    for (const std::string& name : m_look.in)
        m_panel.setShown(name, isIn);
    for (const std::string& name : m_look.out)
        m_panel.setShown(name, !isIn);
}

void RankTab::showBest(const std::vector<Entry>& best) {
    for (int i = 0; i < kRows; ++i) {
        // Widgets count from 1: entry 0 goes to the row whose name ends in 1.
        const std::string row = m_look.row + std::to_string(i + 1), words = "lab_" + row;
        auto* name = m_panel.find<Text>(words + "_name");
        const bool isThere = i < int(best.size());
        // Hiding the parent takes the whole row away when there are fewer than three entries.
        name->getParent()->setVisible(isThere);
        if (!isThere) continue;
        const Entry& entry = best[size_t(i)];
        showFitting(name, entry.role.m_strRoleName);
        m_panel.setText(words + "_level", langText(kLevel, entry.role.m_nRoleLevel));
        m_panel.setText(words + "_damage", entry.points);
        placeBefore(m_panel, words + "_damage", "icon_" + row + "_damage_icon");
    }
}
