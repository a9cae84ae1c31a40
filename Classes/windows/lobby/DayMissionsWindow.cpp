/*
 * Lists the day's missions and the chests for activeness, and sends the claims for both. Opening
 * sends CS23001 but draws nothing; kShowDayMissions then draws rows, bar and chests anew from
 * dayMissions(). After a chest is rewarded, closing the reward box sends CS23001 again. The window
 * shares its frame with the achievements and leaves when another tab announces itself; closing it
 * cleans the shared mission data.
 */
#include "windows/lobby/DayMissionsWindow.h"

#include "messages/Missions.pb.h"
#include "records/SpecialEvents.pb.h"
#include "state/DayMissionsDataManager.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/events/LobbyEvents.h"
#include "tables/MissionTables.h"
#include "ui/AnimationEx.h"
#include "ui/CustomRichText.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/RewardPopBox.h"
#include "ui/RewardShowBox.h"
#include "ui/Texts.h"

using namespace engine;

namespace {

constexpr int kChests = 4;
constexpr int kFullBar = 125;  // the activeness at its end
constexpr int kChestTitle = 358;
enum Effects { kChestWaits = 1159, kCanTake = 1169 };
constexpr int kChestWaitsTag = 9998;

// Places count from 0, as in the table's index.
std::string chestName(int place) {
    return "Image_Activeness_Reward_Item_" + std::to_string(place);
}

// The chests stand in the order of their ids.
const DayActivenessRewardData* chestAt(int place) {
    // Null past the table's end: showActiveness then hides the chest and openChest does nothing.
    const auto* table = TDataManager<DayActivenessRewardData>::m_pMySelf;
    return place < int(table->GetDataNumber()) ? table->GetDataByIndex(unsigned(place)) : nullptr;
}

// A chest that needs 50 is NotYet at 49 and Ready at 50, and turns to NoButton once its id is
// among the rewards received.
RewardGetState::eRewardGetState stateOf(const DayActivenessRewardData& chest) {
    const auto& taken = dayMissions().getPbData().receiveddailyrewards();
    if (dayMissions().getPbData().activeness() < chest.m_nActiveness) return RewardGetState::NotYet;
    if (std::find(taken.begin(), taken.end(), chest.m_nId) != taken.end()) return RewardGetState::NoButton;
    return RewardGetState::Ready;
}

// The kinds of mission differ in the message that claims them, but each message carries the
// mission's id.
template <class Request>
void claim(int missionId) {
    Request request;
    request.set_missionid(missionId);
    send(request);
}

// Never true together with isTaken; when both are false, the mission still waits to be done.
bool canTake(const PB_DailyMission& state) {
    return state.rewardstate() == PB_DailyMission::daily_mission_reward_enable;
}

bool isTaken(const PB_DailyMission& state) {
    return state.rewardstate() == PB_DailyMission::daily_mission_reward_received;
}

// The button is there when the mission is done, and dim once its reward was taken.
template <class Request>
void showGetButton(const Form& row, const PB_DailyMission& state) {
    // The id is copied, so the click does not lean on a record that may be gone by then.
    row.bindClick("Button_Get", [id = state.missionid()] { claim<Request>(id); });
    row.setShown("Button_Get", canTake(state) || isTaken(state));
    row.setEnabled("Button_Get", canTake(state));
    row.setShown("Image_Mission_Done_Bg", canTake(state) || isTaken(state));
    if (canTake(state)) CreateEffectBodyEx(kCanTake, row.find("Button_Get"));
}

void showGoButton(const Form& row, const DayMissionData& mission, const PB_DailyMission& state) {
    row.bindClick("Button_Go", [link = mission.m_nGotoId] { followLink(link, kFromDayMissions); });
    // Offered while there is no reward to take and none was taken. Link 0 counts as a target; a
    // negative one means there is nowhere to go.
    row.setShown("Button_Go", !canTake(state) && !isTaken(state) && mission.m_nGotoId >= 0);
}

}  // namespace

DayMissionsWindow::DayMissionsWindow() : IWindow("DayMissionsWindow") {
    handle({
        {EventId::kOpenDayMissions, Opens,
         [this] {
             send(CS23001());
             waitForReply([] { PushEvent(EventId::kMissionTabsChanged, 1); });
         }},
        {EventId::kMissionRewardClosed, WhileOpen,
         [] {
             // A level gained through the reward is shown first, then the missions are asked for
             // afresh.
             pollHeartbeat();
             if (localPlayer().needLevelUpShow()) PushEvent(EventId::kShowPlayerLevelUp);
             send(CS23001());
         }},
        {EventId::kLeaveDayMissions, WhileOpen,
         [this] {
             // Leaving for good also drops the window saved for a jump; kCloseDayMissions leaves
             // that alone and closes the frame as well.
             LinkToSystem::m_pMySelf->cleanSaveWindows(LinkToSystem::kDayMissions);
             Destroy();
         }},
        {EventId::kCloseDayMissions, WhileOpen,
         [this] {
             PushEvent(EventId::kCloseMissionTabs);
             Destroy();
         }},
        {EventId::kShowDayMissions, WhileOpen,
         [this] {
             showMissions();
             PushEvent(EventId::kMissionTabsChanged);
             GuideSystem::m_pMySelf->Next();
         }},
        {EventId::kActivenessRewarded, WhileOpen, [this] { showChestRewards(); }},
        {EventId::kSaveDayMissions, WhileOpen,
         [this] {
             // The event handed over is the frame's, not this window's own, because the missions
             // lie over that frame.
             LinkToSystem::m_pMySelf->beginJump(LinkToSystem::kDayMissions, GetWindowName(),
                                                EventId::kShowMissionTabs);
         }},
        {EventId::kMissionTabOpened, WhileOpen,
         [this](const Params& params) {
             // This window hears its own announcement from onLoad too, and must not leave because
             // of it.
             if (params.text(0) != GetWindowName()) PushEvent(EventId::kLeaveDayMissions);
         }},
    });
}

void DayMissionsWindow::onLoad() {
    PushEvent(EventId::kMissionTabOpened, GetWindowName());
    // The order is binding: showMissions picks a template by the mission's kind counted from
    // Normal, so a new kind needs its template at the matching place.
    m_missions = TemplateList(*this, "ListView_RewardList",
                              {"Image_Item_Template_Normal", "Image_Item_Template_Energy",
                               "Image_Item_Template_MonthCard", "Image_Item_Template_Simple"});
    m_rewards = MissionRewards(*this);
    setShown("Label_ALLMissionsDone", false);
    setPercent("ProgressBar_Activeness", 0);
    // Hidden until showActiveness has data to show.
    setShown("Image_Activeness_Bg", false);
    for (int i = 0; i < kChests; ++i) {
        const Form chest = part(chestName(i));
        for (const char* look : {"Image_Reward_Not_Get", "Image_Reward_Has_Get"})
            chest.bindClick(look, [this, i] { openChest(i); });
        // Made once for each chest and found again by its tag; later it is just shown or hidden.
        if (Node* light = CreateEffectNode(kChestWaits, 0, chest.find("Image_Reward_Not_Get")))
            light->setTag(kChestWaitsTag);
    }
}

void DayMissionsWindow::onTick() {
    // Holds the list at its top while a tutorial runs, so that the rows cannot scroll away from
    // it.
    if (GuideSystem::m_pMySelf->IsGuiding()) m_missions.list()->jumpToTop();
}

void DayMissionsWindow::onClose() {
    dayMissions().cleanData();
}

// The missions

void DayMissionsWindow::showMissions() {
    // Filled in step with kinds, so that index i means the same mission in both. The pointers
    // serve this one pass and are not kept.
    std::vector<std::pair<const DayMissionData*, const PB_DailyMission*>> missions;
    std::vector<int> kinds;
    for (const PB_DailyMission& state : dayMissions().getPbData().dailymissions()) {
        const auto* mission = TDataManager<DayMissionData>::m_pMySelf->GetDataByID(state.missionid());
        // A mission missing from the table, or of a kind without a template, enters neither list.
        if (!mission || mission->m_nKind < DayMissionData::Normal ||
            mission->m_nKind > DayMissionData::VipGift)
            continue;
        missions.emplace_back(mission, &state);
        kinds.push_back(mission->m_nKind - DayMissionData::Normal);
    }
    // Judged by what the server sent, before the loop above leaves anything out.
    const bool hasMissions = !dayMissions().getPbData().dailymissions().empty();
    // A scroll still running is stopped before the rows under it are replaced.
    m_missions.list()->stopScrolling();
    m_missions.fill(kinds, [&](const Form& row, int i) {
        showMission(row, *missions[size_t(i)].first, *missions[size_t(i)].second);
    });
    m_missions.list()->jumpToTop();
    m_missions.list()->setVisible(hasMissions);
    setShown("Label_ALLMissionsDone", !hasMissions);
    showActiveness();
}

void DayMissionsWindow::showMission(const Form& row, const DayMissionData& mission,
                                    const PB_DailyMission& state) {
    row.widget()->setTag(mission.m_nId);
    Widget* place = row.find("Image_Mission_Icon");
    auto* icon = ImageView::create(mission.m_strIcon);
    icon->setPosition(place->getMiddle());
    place->addChild(icon);
    row.setText("Label_Mission_Title", mission.m_strTitle);
    CustomRichText::replace(row.find<Text>("Label_Mission_Des"))->setString(mission.m_strDescription);

    // Comes after the common parts, because the VIP gift writes its title a second time.
    switch (mission.m_nKind) {
        case DayMissionData::Normal:
            return showTask(row, mission, state);
        case DayMissionData::Energy:
            return showMeal(row, mission, state);
        case DayMissionData::MonthCard:
            return showMonthCard(row, mission, state);
        case DayMissionData::VipGift:
            return showVipGift(row, mission, state);
    }
}

void DayMissionsWindow::showTask(const Form& row, const DayMissionData& mission,
                                 const PB_DailyMission& state) {
    // At 3 of 5 the row reads "3/5"; at 5 the count gives way to the label for a finished mission.
    const bool isDone = state.process() >= mission.m_nTarget;
    row.setText("Label_Times", std::to_string(state.process()) + "/" + std::to_string(mission.m_nTarget));
    row.setShown("Label_Times", !isDone);
    row.setShown("Label_Has_Done", isDone);
    row.setText("Label_Item_Activeness_Value", mission.m_nActiveness);
    showGetButton<CS23003>(row, state);
    showGoButton(row, mission, state);
    m_rewards.show(row.find("Label_Reward_Pre"), mission.m_vecReward);
}

void DayMissionsWindow::showMeal(const Form& row, const DayMissionData& mission,
                                 const PB_DailyMission& state) {
    // The energy comes from the meal's own record, not from the mission's rewards; without one the
    // label keeps the layout's text.
    const int mealId = DayMissionsDataManager::getEnergyDataByMissionId(mission.m_nId);
    if (const EnergyData* meal = TDataManager<EnergyData>::m_pMySelf->GetDataByID(mealId))
        row.setText("Label_Energy_Value", "+" + std::to_string(meal->m_nEnergy));
    // Measured after its text is set, since the width depends on it. On a label of 60 by 20 the
    // badge's left middle lands at (52, 9).
    Widget* label = row.find("Label_Energy_Value");
    auto* twice = ImageView::create("ql_resource/image/marketactivity/icon_shuangbei09.png");
    twice->setAnchorPoint({0, 0.5f});
    twice->setPosition(label->getContentSize().width - 8, label->getContentSize().height / 2 - 1);
    twice->setVisible(localPlayer().getPbActStrongView().isbp());
    label->addChild(twice);

    // Unlike showGetButton, this one shows a dim button before the meal can be taken and none
    // afterwards.
    row.bindClick("Button_Get", [id = state.missionid()] { claim<CS23007>(id); });
    row.setShown("Button_Get", !isTaken(state));
    row.setEnabled("Button_Get", canTake(state));
    row.setShown("Image_Mission_Done_Bg", canTake(state));
    if (canTake(state)) CreateEffectBodyEx(kCanTake, row.find("Button_Get"));
}

void DayMissionsWindow::showMonthCard(const Form& row, const DayMissionData& mission,
                                      const PB_DailyMission& state) {
    // Adds up the gold ingots alone: 100 of them beside some other reward still give "+100".
    int64_t diamonds = 0;
    for (const GoodsItem& reward : mission.m_vecReward)
        if (reward.m_nType == GoodsType::GoldIngot) diamonds += reward.m_llAmount;
    row.setText("Label_RewardIcon_Demond_Value", "+" + std::to_string(diamonds));
    // For this kind the progress holds the days left, and it is shown only while the reward can be
    // taken or has been.
    row.setText("Label_Item_Month_Card_LeftDay_Value", state.process());
    row.setShown("Label_Item_Month_Card_LeftDay", canTake(state) || isTaken(state));
    showGetButton<CS23009>(row, state);
    showGoButton(row, mission, state);
}

void DayMissionsWindow::showVipGift(const Form& row, const DayMissionData& mission,
                                    const PB_DailyMission& state) {
    // The level goes into the title and also picks the reward record, so the mission's own rewards
    // are not used. A level without a record shows none.
    const int level = localPlayer().GetPlayerVIP();
    row.setText("Label_Mission_Title", utilityFun::replaceIntToString(mission.m_strTitle, level));
    showGetButton<CS23003>(row, state);
    if (const auto* gift = TDataManager<DayMissVipGetReward>::m_pMySelf->GetDataByID(level))
        m_rewards.show(row.find("Label_Reward_Pre"), gift->m_vecReward, true);
}

// The day's activeness

void DayMissionsWindow::showActiveness() {
    const int activeness = dayMissions().getPbData().activeness();
    setShown("Image_Activeness_Bg", true);
    // 50 of 125 fills 40 percent; 125 and whatever lies above it fill the bar.
    setPercent("ProgressBar_Activeness", 100.0f * float(std::min(activeness, kFullBar)) / kFullBar);
    for (int i = 0; i < kChests; ++i) {
        const DayActivenessRewardData* data = chestAt(i);
        setShown(chestName(i), data != nullptr);
        if (!data) continue;
        const Form chest = part(chestName(i));
        const RewardGetState::eRewardGetState state = stateOf(*data);
        chest.setText("Label_Activeness_Value", data->m_nActiveness);
        // The two pictures take turns. The light is a child of the first, and shines only while
        // the chest is Ready.
        chest.setShown("Image_Reward_Not_Get", state != RewardGetState::NoButton);
        chest.setShown("Image_Reward_Has_Get", state == RewardGetState::NoButton);
        if (Node* light = chest.find("Image_Reward_Not_Get")->getChildByTag(kChestWaitsTag))
            light->setVisible(state == RewardGetState::Ready);
    }
}

void DayMissionsWindow::openChest(int place) {
    const DayActivenessRewardData* chest = chestAt(place);
    if (!chest) return;
    // The state is worked out at the tap, so the box matches the latest data. Both pictures lead
    // here, and a chest already emptied can still be looked into.
    RewardPopBox::DoModal(chest->m_vecReward, kChestTitle, stateOf(*chest), [id = chest->m_nId] {
        CS23005 request;
        request.set_dailyrewardid(id);
        send(request);
    });
}

void DayMissionsWindow::showChestRewards() {
    // The id of the chest just rewarded comes from the shared data. If the table lacks it, no box
    // opens and the tutorial stays where it is.
    const auto* chest =
        TDataManager<DayActivenessRewardData>::m_pMySelf->GetDataByID(dayMissions().getAcivienessHasGetId());
    if (!chest) return;
    // Closing the box is what sets off the refresh, through the kMissionRewardClosed handler.
    RewardShowBox::DoModal(chest->m_vecReward, [] { PushEvent(EventId::kMissionRewardClosed); });
    GuideSystem::m_pMySelf->Next();
}
