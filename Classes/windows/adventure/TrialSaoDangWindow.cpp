#include "windows/adventure/TrialSaoDangWindow.h"

#include <algorithm>

#include "PBGameMessage_1.pb.h"
#include "base/StringHelpers.h"
#include "engine/Button.h"
#include "state/FormationManager.h"
#include "state/Goods.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RedDots.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "tables/VipTables.h"
#include "ui/AnimationEx.h"
#include "ui/IconRows.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "windows/adventure/StarTime.h"
#include "windows/adventure/TrialWindow.h"

using namespace engine;

namespace {

enum TextId { kNotice = 57, kNoAttempts = 133, kNoneToday = 192, kLineUpNotFull = 193, kSweepNeedsVip = 412 };
constexpr int kChallengeEffect = 1204;
constexpr int kAllStars = 3;
constexpr int kPlaces = 6;     // for monsters, and for rewards
constexpr int kGoldTrial = 1;  // what it brings stands among the icons, too
constexpr int kPurse = 2420;

}  // namespace

TrialSaoDangWindow::TrialSaoDangWindow() : IWindow("TrialSaoDangWindow") {
    handle({
        {EventId::kShowTrialSweep, Opens,
         [this](const Params& params) {
             m_trialPos = params.number(0, m_trialPos);
             m_stageIndex = params.number(1, m_stageIndex);
             show();
         }},
        {EventId::kTrialSweepChanged, WhileOpen, [this] { show(); }},
        {EventId::kItemAmountsChanged, WhileOpen, [this] { show(); }},
        {EventId::kCloseTrialSweep, WhileOpen, [this] { BackInDestory(); }},
    });
    comeBackBy(EventId::kShowTrialSweep);
}

void TrialSaoDangWindow::onLoad() {
    bindClick("Panel_detailbg", [] { PushEvent(EventId::kCloseTrialSweep); });
    bindClick("Button_star_condition",
              [this] { setShown("Panel_star_info_mask", !find("Panel_star_info_mask")->isVisible()); });
    bindClick("Panel_star_info_mask", [this] { setShown("Panel_star_info_mask", false); });
    bindClick("Button_challange", [this] { challenge(); });
    bindClick("Button_fast_1", [this] { sweep(); });
    bindClick("Button_fast_10", [this] { sweepAll(); });
    bindClick("Button_Formation", [this] { openFormation(); });
    addEffectToNode(find("Button_challange"), kChallengeEffect);
}

void TrialSaoDangWindow::onClose() {
    m_dropList.clear();
    PushEvent(EventId::kTrialsChanged);
}

const JourneySingleData& TrialSaoDangWindow::stage() {
    static const JourneySingleData none;
    const JourneySingleData* stage = JourneySceneDataManager::m_pMySelf->getJourneySingleData();
    return stage ? *stage : none;
}

const JourneyGroupData* TrialSaoDangWindow::trial() const {
    return JourneyGroupTrialDataManager::m_pMySelf->GetDataByPos(unsigned(std::max(m_trialPos, 0)));
}

// What it shows

void TrialSaoDangWindow::show() {
    const JourneyGroupData* trial = this->trial();
    setText("top_text", stage().m_strName);
    std::string difficulty;  // the first two characters of its label
    if (trial && m_stageIndex >= 0 && size_t(m_stageIndex) < trial->m_vecStageLabel.size()) {
        const auto letters = parser_utf8_string(trial->m_vecStageLabel[size_t(m_stageIndex)]);
        auto letter = letters.begin();
        for (int i = 0; i < 2 && letter != letters.end(); ++i)
            difficulty += *letter++;
    }
    setText("top_difficulty", difficulty);
    setText("Label_des", stage().m_strDescription);
    setText("Label_need_energy", stage().m_nEnergy);
    setText("Label_power", stage().m_nFighting);
    m_remainTimes = trial ? TrialWindow::remainTimes(*trial) : 0;
    setText("BitmapLabel_fasttimes", m_remainTimes);
    setDot("Button_Formation/tishi", RedDot::Formation);
    showMonsters();
    showRewards();
    showStars();
    markWantedDrops(m_dropList);
}

void TrialSaoDangWindow::showMonsters() {
    const auto& monsters = stage().m_vecMonster;
    for (int i = 0; i < kPlaces; ++i) {
        const std::string place = numbered("Image_monster_bg_", i);
        const bool isThere = size_t(i) < monsters.size() && !monsters[size_t(i)].empty();
        setShown(place, isThere);
        if (isThere)
            showIcon(find(place), {GoodsType::Monster, monsters[size_t(i)][0], -1},
                     {WidgetItemIconEx::Medium, WidgetItemIconEx::Numbers, WidgetItemIconEx::OpensTip});
    }
}

void TrialSaoDangWindow::showRewards() {
    const int type = stage().m_Group.m_nType;
    const bool isFirstTime = (type == JourneyType::Normal || type == JourneyType::Elite) &&
                             JourneySceneDataManager::m_pMySelf->getMaxJourneyId(type) == stage().m_nId;
    setShown("Label_firstrewar_title", isFirstTime);
    setShown("label_passreward_title", !isFirstTime);

    m_dropList.clear();
    int64_t exp = 0, gold = 0;
    int used = 0;
    auto add = [&](const GoodsItem& goods, bool isDrop) {
        if (goods.m_nType == GoodsType::Gold) {
            gold = goods.m_llAmount;
        } else if (goods.m_nType == GoodsType::HeroExp || goods.m_nType == GoodsType::Exp) {
            if (goods.m_nType == GoodsType::HeroExp || !isFirstTime) exp = goods.m_llAmount;
        } else if (used < kPlaces) {
            Widget* place = find(numbered("Image_reward_bg_", used++));
            IconWish wish;
            if (isDrop) wish.style = WidgetItemIconEx::NoNumbers;
            showIcon(place, goods, wish);
            if (isDrop) m_dropList.push_back({goods, place});
        }
    };
    for (const GoodsItem& goods : isFirstTime ? stage().m_vecFirstReward : stage().m_vecReward)
        add(goods, false);
    if (!isFirstTime)
        for (const GoodsItem& goods : stage().m_vecDrop)
            add(goods, true);
    if (m_trialPos == kGoldTrial && gold > 0) add({GoodsType::Item, kPurse, gold}, false);
    for (int i = 0; i < kPlaces; ++i)
        setShown(numbered("Image_reward_bg_", i), i < used);
    setText("Label_exp", "+" + std::to_string(exp));
    setText("Label_gold", "+" + std::to_string(gold));
}

void TrialSaoDangWindow::showStars() {
    const int earned = showStageStars(*this, stage());
    for (const char* button : {"Button_fast_1", "Button_fast_10"})
        setShown(button, earned == kAllStars);
}

// What the player does

void TrialSaoDangWindow::challenge() {
    if (m_remainTimes < 1) return WidgetMessageBox::DoModal(kNotice, kNoneToday);
    if (!FormationManager::m_pMySelf->IsHaveCanEnterFormationHero(FormationType::Main)) return startBattle();
    WidgetMessageBoxForFormationAndChalange::DoModal(
        kNotice, kLineUpNotFull, MessageBoxType::ConfirmCancel, [this] { openFormation(); },
        [this] { startBattle(); });
}

void TrialSaoDangWindow::startBattle() {
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kTrialGroup, stage().m_Group.m_nId);
    CS21401 request;
    request.set_journeygroupid(stage().m_Group.m_nId);
    request.set_journeyid(stage().m_nId);
    send(request);
}

static void sendSweep(const JourneySingleData& stage, PB_RushType type) {
    CS21409 request;
    request.set_rushtype(type);
    request.set_journeygroupid(stage.m_Group.m_nId);
    request.set_journeyid(stage.m_nId);
    send(request);
}

void TrialSaoDangWindow::sweep() {
    if (m_remainTimes < 1) return WidgetTip::ShowTip(kNoAttempts);
    sendSweep(stage(), journey_sweep);
}

void TrialSaoDangWindow::sweepAll() {
    if (m_remainTimes < 1) return WidgetTip::ShowTip(kNoAttempts);
    const VipData* vip =
        TDataManager<VipData>::m_pMySelf->GetDataByID(LocalPlayerDataManager::m_pMySelf->GetPlayerVIP());
    if (vip && vip->m_bSweepAll)
        sendSweep(stage(), journey_sweep_all);
    else
        WidgetTip::ShowTip(langText(kSweepNeedsVip, JourneySceneDataManager::m_pMySelf->getSweedNeedVipLv()));
}

void TrialSaoDangWindow::openFormation() {
    PushEvent(EventId::kShowFormation, EventId::kShowTrialSweep, stage().m_Group.m_nId);
    Destroy();  // it would lie over the line-up, which brings it back
}
