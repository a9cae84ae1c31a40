/*
 * Lists the player's achievements and lets him take the rewards of finished ones. Opening asks the
 * server for the list and, once the reply is there, has the mission tabs updated; the event to
 * show achievements then fills the rows from the manager's data. A button sends a request for its
 * achievement, the answer opens a box with the reward, and closing that box asks for the list
 * again, so that the row changes its state.
 */
#include "windows/lobby/AchievementWindow.h"

#include "messages/Achievements.pb.h"
#include "systems/Requests.h"
#include "systems/events/LobbyEvents.h"
#include "tables/MissionTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/RewardShowBox.h"

static constexpr int kCanTake = 1169;

AchievementWindow::AchievementWindow() : IWindow("AchievementWindow") {
    handle({
        {EventId::kOpenAchievements, Opens,
         [this] {
             send(CS23101());
             waitForReply([] { PushEvent(EventId::kMissionTabsChanged, 1); });
         }},
        {EventId::kShowAchievements, WhileOpen,
         [this] {
             showAchievements();
             PushEvent(EventId::kMissionTabsChanged);
         }},
        {EventId::kAchievementRewarded, WhileOpen, [this] { showReward(); }},
        {EventId::kAchievementRewardClosed, WhileOpen, [] { send(CS23101()); }},
        {EventId::kCloseAchievements, WhileOpen, [this] { Destroy(); }},
        {EventId::kMissionTabOpened, WhileOpen,
         [this](const Params& params) {
             // The window announces its own name in onLoad(), so it has to ignore that one and
             // close for the other tabs.
             if (params.text(0) != GetWindowName()) Destroy();
         }},
    });
}

void AchievementWindow::onLoad() {
    PushEvent(EventId::kMissionTabOpened, GetWindowName());
    m_achievements = GrowingList(TemplateList(*this, "ListView_RewardList", {"Image_Item_Template_Normal"}),
                                 GrowingList::kRarelyLong);
    m_rewards = MissionRewards(*this);
}

void AchievementWindow::showAchievements() {
    std::vector<AchievementDataManager::Achievement> known;
    // Achievements that the table doesn't know are dropped here, because showAchievement()
    // dereferences the row of the table without a test.
    for (const AchievementDataManager::Achievement& state : achievements().getPbData())
        if (TDataManager<AchievementData>::m_pMySelf->GetDataByID(state.m_nId)) known.push_back(state);
    // A list that is still gliding is stopped before its rows are replaced.
    m_achievements.list()->stopScrolling();
    m_achievements.fill(int(known.size()),
                        [this, known](const Form& row, int i) { showAchievement(row, known[size_t(i)]); });
    m_achievements.list()->jumpToTop();
}

// A row whose reward was taken stays as the template is: without a button.
void AchievementWindow::showAchievement(const Form& row, const AchievementDataManager::Achievement& state) {
    enum RewardState { kNotYet = 1, kReady = 2 };
    const AchievementData& data = *TDataManager<AchievementData>::m_pMySelf->GetDataByID(state.m_nId);
    row.widget()->setTag(state.m_nId);
    if (const auto* type = TDataManager<AchievementTypeData>::m_pMySelf->GetDataByID(data.m_nTypeId))
        row.setImage("Image_Item_Icon", type->m_strIcon);
    row.setText("Label_Item_Title", data.m_strTitle);
    row.setText("Label_Item_Des", data.m_strDescription);

    // Progress may exceed the target: 12 of 10 counts as done. With 7 of 10 the row shows "7/10"
    // instead of the label for done.
    const bool isDone = state.m_nProcess >= data.m_nTarget;
    row.setText("Label_Times", std::to_string(state.m_nProcess) + "/" + std::to_string(data.m_nTarget));
    row.setShown("Label_Times", !isDone);
    row.setShown("Label_Has_Done", isDone);

    // Takes the id by value, as the state is a reference that may be gone when the button is
    // touched.
    row.bindClick("Button_Get", [id = state.m_nId] {
        CS23103 request;
        request.set_achieveid(id);
        send(request);
    });
    // Goes by the state that the server sent, not by isDone: the progress decides the labels, the
    // state the button.
    if (state.m_nRewardState == kNotYet) {
        row.setEnabled("Button_Get", false);
        row.setShown("Button_Get", true);
        row.setShown("Image_Item_Done_Bg", false);
    } else if (state.m_nRewardState == kReady) {
        row.setEnabled("Button_Get", true);
        row.setShown("Button_Get", true);
        row.setShown("Image_Item_Done_Bg", true);
        CreateEffectBodyEx(kCanTake, row.find("Button_Get"));
    }
    m_rewards.show(row.find("Label_Reward_Pre"), data.m_vecReward);
}

void AchievementWindow::showReward() {
    const auto* data =
        TDataManager<AchievementData>::m_pMySelf->GetDataByID(achievements().getCurrentGetId());
    if (!data) return;
    RewardShowBox::DoModal(data->m_vecReward, [] {
        // Makes the window ask for the list again, which turns the row into one that was taken.
        PushEvent(EventId::kAchievementRewardClosed);
        GuideSystem::m_pMySelf->Next();
    });
    // The guide moves on twice for one reward: here, when the box has been opened, and in the
    // callback above, when it closes.
    GuideSystem::m_pMySelf->Next();
}
