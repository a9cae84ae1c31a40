/*
 * Shows the prize that awaits the player for passing stages, and how far he has come towards it.
 * updateUI picks one of three panels by the kind of the first reward, fills it and sets the
 * progress; without a fitting prize it asks for the window to be closed. If the opening event
 * wants an animation, the old progress is shown first, and onTick starts the growth after a short
 * wait. The same frame counter keeps the window from being closed too early.
 */
#include "windows/adventure/JourneyPassRewardCumulativeWindow.h"

#include "engine/Actions.h"
#include "records/Journey.pb.h"
#include "state/Goods.h"
#include "state/JourneySceneDataManager.h"
#include "systems/events/AdventureEvents.h"
#include "tables/JourneyTables.h"
#include "ui/AnimationEx.h"
#include "ui/DynamicLabel.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"

using namespace engine;

namespace {

// The growth starts in frame 15, and a touch closes the window from frame 16 on.
constexpr int kPatience = 15;  // frames until it can be closed, and until the progress grows
enum Effects { kHead = 3099, kFull = 3097 };

// Null for a prize that has no panel.
const char* panelOf(int goodsType) {
    switch (goodsType) {
        case GoodsType::Hero:
            return "Image_Hero";
        case GoodsType::Equip:
            return "Image_Equip";
        case GoodsType::GoldIngot:
            return "Image_Diamond";
        default:
            return nullptr;
    }
}

}  // namespace

JourneyPassRewardCumulativeWindow::JourneyPassRewardCumulativeWindow()
    : IWindow("JourneyPassRewardCumulativeWindow") {
    handle({
        {EventId::kShowJourneyPassReward, Opens,
         [this](const Params& params) {
             m_animate = params.flag(0);
             updateUI();
         }},
        {EventId::kCloseJourneyPassReward, WhileOpen, [this] { Destroy(); }},
    });
}

void JourneyPassRewardCumulativeWindow::onLoad() {
    // Counter and label begin anew with each loading, so onTick can't start the growth before
    // showProgress has made a label.
    m_frames = 0;
    m_label = nullptr;
    bindClick("Panel_empty", [this] {
        if (m_frames > kPatience) PushEvent(EventId::kCloseJourneyPassReward);
    });
}

void JourneyPassRewardCumulativeWindow::onTick() {
    // The counter meets this number only once, so the growth runs a single time for each loading.
    if (++m_frames == kPatience && m_animate && m_label) updateProcess();
}

void JourneyPassRewardCumulativeWindow::updateUI() {
    const PB_CumulativeRewardProgress& progress = journey().getJourneyPassRewardCumulative();
    const auto* prize =
        TDataManager<JourneySpecialCumulativeReward>::m_pMySelf->GetDataByID(progress.journeyid());
    // An unknown prize, an empty reward list and a kind without a panel all end up as null. Past
    // this check the first reward exists, and showPrize relies on it.
    const char* shown =
        prize && !prize->m_vecReward.empty() ? panelOf(prize->m_vecReward[0].m_nType) : nullptr;
    if (!shown) return PushEvent(EventId::kCloseJourneyPassReward);
    for (const char* panel : {"Image_Diamond", "Image_Equip", "Image_Hero"})
        setShown(panel, std::string(panel) == shown);
    // Set before the prize and the progress, as both write into this panel.
    m_panel = part(shown);
    showPrize(*prize);
    // m_nStep is what the last advance was worth: at 7 with a step of 1, the growth runs from 6 to
    // 7.
    showProgress(progress.currprogress() - prize->m_nStep, progress.currprogress(), progress.maxprogress());
}

// The first reward's kind decides the layout. Ingots show amount and name, equipment a row of
// icons for all rewards, and what remains can only be a hero, since panelOf knows no fourth kind.
void JourneyPassRewardCumulativeWindow::showPrize(const JourneySpecialCumulativeReward& prize) {
    if (!prize.m_strPicture.empty()) m_panel.setImage("Image_Main_Icon", prize.m_strPicture);
    const GoodsItem& first = prize.m_vecReward[0];
    if (first.m_nType == GoodsType::GoldIngot) {
        m_panel.setText("BitmapLabel_RewardValue", static_cast<long long>(first.m_llAmount));
        m_panel.setText("Label_Reward_1", prize.m_strName);
        placeBehind(m_panel.find("Label_Reward_1"), m_panel.find("Label_Reward_2"), 0);
        return;
    }
    if (!prize.m_strName.empty()) m_panel.setText("Label_Reward_Name", prize.m_strName);
    if (first.m_nType == GoodsType::Equip) {
        constexpr float kStep = 96;  // to the right, from the place's own point
        const auto icons =
            showIconRow(m_panel.find("Panel_Equip_Root"), prize.m_vecReward, kStep,
                        {WidgetItemIconEx::Small, WidgetItemIconEx::NoNumbers, WidgetItemIconEx::OpensTip});
        // Places the icons anew from the left: three of them stand at 0, 96 and 192.
        for (size_t i = 0; i < icons.size(); ++i)
            icons[i]->setPosition(kStep * float(i), 0);
    } else if (!prize.m_strNamePicture.empty()) {
        m_panel.setImage("Image_Hero_Reward_Name_Icon", prize.m_strNamePicture);
    }
}

void JourneyPassRewardCumulativeWindow::showProgress(int from, int to, int most) {
    m_from = from;
    m_to = to;
    // Needed before showShare, which divides by it.
    m_max = most;
    m_panel.setText("Label_pass_1", most);
    placeBehind(m_panel.find("Label_pass_1"), m_panel.find("Label_pass_2"), 0);
    m_label = DynamicLabel::createRepleace(m_panel.find<Text>("Label_Progress"), true);
    // Without the animation the final state is there from the start, and updateProcess never runs.
    const int shown = m_animate ? from : to;
    m_label->setString("(" + std::to_string(shown) + "/" + std::to_string(most) + ")");
    showShare(float(shown));
}

void JourneyPassRewardCumulativeWindow::showShare(float progress) {
    // Kept between empty and full, and a maximum of 0 counts as 1. Progress 6 of 10 fills 60
    // percent, and on a bar 200 wide the head effect stands at 120.
    const float share = std::clamp(progress / float(std::max(m_max, 1)), 0.f, 1.f);
    m_panel.setPercent("ProgressBar_pass", share * 100);
    if (m_headEffect)
        m_headEffect->setPositionX(share * m_panel.find("ProgressBar_pass")->getContentSize().width);
}

void JourneyPassRewardCumulativeWindow::updateProcess() {
    constexpr float kSeconds = 0.6f;
    Widget* bar = m_panel.find("ProgressBar_pass");
    // Created before the next showShare, which moves it to the old progress; from then on it
    // follows the end of the bar.
    m_headEffect = addEffectToNode(bar, kHead, false, false, 99).second;
    if (m_headEffect) m_headEffect->setPositionY(2 + bar->getContentSize().height / 2);
    showShare(float(m_from));

    m_label->setString(
        m_from, m_to, kSeconds, "(%d/" + std::to_string(m_max) + ")",
        [this](float share) { showShare(share * float(m_to)); },
        [this, bar] {
            // Sets the exact final value when the counting ends; the effect for a full bar comes
            // only if the goal is reached.
            showShare(float(m_to));
            if (m_to == m_max) addEffectToNode(bar, kFull, true, true, 99);
        });
    m_label->begin();
    // The label swells, stays large while the numbers run, and shrinks again: 0.8 seconds in all.
    m_label->runAction(sequence({scaleTo(0.1f, 1.6f), delay(kSeconds), scaleTo(0.1f, 1)}));
}
