#include "windows/adventure/JourneyDetailWindow.h"

#include "PBGameMessage_1.pb.h"
#include "engine/Button.h"
#include "engine/Log.h"
#include "state/Goods.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "tables/ItemTables.h"
#include "tables/JourneyTables.h"
#include "tables/MonsterTables.h"
#include "tables/VipTables.h"
#include "ui/AnimationEx.h"
#include "ui/CusMessageBox.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/WidgetTip.h"
#include "windows/adventure/StarTime.h"

using namespace engine;

namespace {

enum TextId { kSweepNeedsVip = 412, kBetterEquipment = 417 };
constexpr int kChallengeEffect = 1204;
constexpr int kAllStars = 3;
constexpr int kPlaces = 6;    // for monsters, and for rewards
constexpr int kFragment = 1;  // an ItemData::m_nType

Color3B getFightColor(int power) {
    const auto own = double(localPlayer().GetPlayerCombatPower());
    if (own >= power) return {92, 235, 29};
    return own >= power / 1.8 ? Color3B(240, 237, 1) : Color3B(255, 61, 41);
}

// An activity doubles it.
bool isDoubled(const GoodsItem& goods, int journeyType) {
    const PB_ActStrongView& doubled = localPlayer().getPbActStrongView();
    if (doubled.isjourneyelite() && journeyType == JourneyType::Elite) {
        const ItemData* item = goods.m_nType == GoodsType::Item
                                   ? ItemDataManager::m_pMySelf->GetItemById(int(goods.m_llValue))
                                   : nullptr;
        return item && item->m_nType == kFragment;
    }
    return doubled.isjourneycommon() && journeyType == JourneyType::Normal &&
           goods.m_nType != GoodsType::Equip;
}

}  // namespace

JourneyDetailWindow::JourneyDetailWindow() : IWindow("JourneyDetailWindow") {
    auto update = [this] { updateInfo(); };
    handle({
        {EventId::kShowJourneyDetail, Opens, [this](const Params& params) { show(params.number(0)); }},
        {EventId::kReopenJourneyDetail, Opens, [this] { show(m_stageId); }},
        {EventId::kJourneyStageChanged, WhileOpen, update},
        {EventId::kPlayerChanged, WhileOpen, update},
        {EventId::kItemAmountsChanged, WhileOpen, update},
        {EventId::kCloseJourneyDetail, WhileOpen, [this] { Destroy(); }},
    });
    comeBackBy(EventId::kReopenJourneyDetail);
}

void JourneyDetailWindow::onLoad() {
    bindClick("Panel_detailbg", [] { PushEvent(EventId::kCloseJourneyDetail); });
    bindClick("Button_star_condition",
              [this] { setShown("Panel_star_info_mask", !find("Panel_star_info_mask")->isVisible()); });
    bindClick("Panel_star_info_mask", [this] { setShown("Panel_star_info_mask", false); });
    bindClick("Button_challange", [this] { OnChalange(); });
    bindClick("Button_fast_1", [this] { OnFast1t(); });
    bindClick("Button_fast_10", [this] { Onfast10t(); });
    bindClick("Button_reset", [this] { OnRest(); });
    addEffectToNode(find("Button_challange"), kChallengeEffect);
}

void JourneyDetailWindow::onClose() {
    m_drops.clear();
    PushEvent(EventId::kEquipmentOwnerChanged);
    PushEvent(EventId::kJourneyChapterChanged);
    PushEvent(EventId::kItemSourcesChanged);
}

const JourneySingleData& JourneyDetailWindow::stage() const {
    static const JourneySingleData none;
    const JourneySingleData* stage = TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(m_stageId);
    return stage ? *stage : none;
}

void JourneyDetailWindow::show(int stageId) {
    if (TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(stageId))
        m_stageId = stageId;
    else
        log("There is no stage %d to show", stageId);
    if (m_stageId == -1) return Destroy();
    initPanelInfo();
    updateInfo();
    GuideSystem::m_pMySelf->Next();
}

// What it shows

void JourneyDetailWindow::initPanelInfo() {
    setText("top_text", stage().m_strName);
    setImage("Image_stage", stage().m_strIcon);
    setText("Label_des", stage().m_strDescription);
    setText("Label_need_energy", stage().m_nEnergy);
    setText("Label_power", stage().m_nFighting);
    setTextColor("Label_power", getFightColor(stage().m_nFighting));
    setText("Label_mypower", localPlayer().GetPlayerCombatPower());
    showMonsters();
    showRewards();
    showStars();
}

void JourneyDetailWindow::showMonsters() {
    std::vector<const MonsterItemData*> monsters;
    for (const std::vector<int>& entry : stage().m_vecMonster)
        if (const auto* monster =
                entry.empty() ? nullptr : MonsterDataManager::m_pMySelf->GetDataById(entry[0]))
            monsters.push_back(monster);
    for (int i = 0; i < kPlaces; ++i) {
        const std::string place = numbered("Image_monster_bg_", i);
        setShown(place, i < int(monsters.size()));
        if (i >= int(monsters.size())) continue;
        auto* icon =
            showIcon(find(place), {GoodsType::Monster, monsters[size_t(i)]->m_nId, -1},
                     {WidgetItemIconEx::Medium, WidgetItemIconEx::Numbers, WidgetItemIconEx::OpensTip});
        if (monsters[size_t(i)]->m_nBossKind < 1) continue;
        icon->setScale(1.2f);
        if (ImageView* mark = ImageView::create("ql_resource/image/common/boss.png")) {
            mark->setPosition(70, 24);
            icon->addChild(mark, 100);
        }
    }
}

void JourneyDetailWindow::showRewards() {
    const int type = stage().m_Group.m_nType;
    const bool isFirstTime = journey().getMaxJourneyId(type) == m_stageId;
    setShown("Label_firstrewar_title", isFirstTime);
    setShown("label_passreward_title", !isFirstTime);

    m_drops.clear();
    int64_t exp = 0, gold = 0;
    int used = 0;
    auto add = [&](const GoodsItem& goods, bool isDrop) {
        if (goods.m_nType == GoodsType::Gold) gold = goods.m_llAmount;
        if (goods.m_nType == GoodsType::HeroExp || (goods.m_nType == GoodsType::Exp && !isFirstTime))
            exp = goods.m_llAmount;
        const bool isNumber = goods.m_nType == GoodsType::Gold || goods.m_nType == GoodsType::Exp ||
                              goods.m_nType == GoodsType::HeroExp;
        if (isNumber || used == kPlaces) return;
        Widget* place = find(numbered("Image_reward_bg_", used++));
        IconWish wish;
        if (isDrop) wish.style = WidgetItemIconEx::NoNumbers;
        auto* icon = showIcon(place, goods, wish);
        if (!isFirstTime) icon->setDoubleEnabled(isDoubled(goods, type));
        if (isDrop) m_drops.push_back({goods, place});
    };
    for (const GoodsItem& goods : isFirstTime ? stage().m_vecFirstReward : stage().m_vecReward)
        add(goods, false);
    if (!isFirstTime)
        for (const GoodsItem& goods : stage().m_vecDrop)
            add(goods, true);
    for (int i = 0; i < kPlaces; ++i)
        setShown(numbered("Image_reward_bg_", i), i < used);
    setText("Label_exp", "+" + std::to_string(exp));
    setText("Label_gold", "+" + std::to_string(gold));
}

void JourneyDetailWindow::showStars() {
    const int earned = showStageStars(*this, stage());
    for (const char* button : {"Button_fast_1", "Button_fast_10"})
        setShown(button, earned == kAllStars);
}

void JourneyDetailWindow::updateInfo() {
    const int limit = stage().m_nDailyTimes;
    const auto* state = journey().getJourneySingState(m_stageId);
    const int left = state ? state->m_nRemainChallengeTimes : limit;
    for (const char* label : {"Label_times_pre", "Label_times"})
        setShown(label, limit > 0);
    setText("Label_times", std::to_string(left) + "/" + std::to_string(limit));
    setShown("Button_reset", limit > 0 && left < 1);

    const int sweeps = std::min(limit, 10);
    setText("BitmapLabel_fasttimes", sweeps);
    setShown("BitmapLabel_fasttimes", sweeps > 0);  // there is no number for a stage without a limit
    markWantedDrops(m_drops);
}

// What the player does

// If not, a box offers what is missing.
bool JourneyDetailWindow::canFight() {
    const auto* state = journey().getJourneySingState(m_stageId);
    if (state && state->m_nRemainChallengeTimes < 1) {
        OnRest();
        return false;
    }
    if (localPlayer().GetPlayerEnergy() >= stage().m_nEnergy) return true;
    PushEvent(EventId::kShowAlert, 1);
    return false;
}

void JourneyDetailWindow::OnRest() {
    PushEvent(EventId::kShowAlert, 4, m_stageId);
}

void JourneyDetailWindow::OnChalange() {
    const bool wantsAdvice = JourneySceneDataManager::m_pMySelf->needShowEquipTips(m_stageId);
    if (!wantsAdvice || LinkToSystem::m_pMySelf->isLinkState(-1)) return beginChallange();
    CusMessageBox* box = CusMessageBox::create(1, true);
    if (!box) return beginChallange();
    const std::string pictures = "ql_resource/image/bt/JourneyEquipTips_anniu_";
    auto dress = [&](auto set, const std::string& name) {
        const std::string pressed = pictures + name + "_selected.png";
        (box->*set)(pictures + name + ".png", pressed, pressed, TextureSource::File);
    };
    dress(&CusMessageBox::setBtRes_Left, "qianghuazhuangbei");
    dress(&CusMessageBox::setBtRes_Right, "jixutiaozhan");
    box->setInfoText(langText(kBetterEquipment));
    box->setCallBackTow_L([] {
        VariableSystem::m_pMySelf->SetVariable(SettingKey::kSpecialJourneyToEquipment, true);
        SetActiveProcedure(Procedure::Lobby);
    });
    box->setCallBackTow_R([this] {
        if (IsLoad()) beginChallange();
    });
    box->show();
}

void JourneyDetailWindow::beginChallange() {
    if (!canFight()) return;
    JourneySceneDataManager::m_pMySelf->setJourneySingleId(m_stageId);
    CS21401 request;
    request.set_journeygroupid(stage().m_Group.m_nId);
    request.set_journeyid(m_stageId);
    send(request);
}

static void sweep(const JourneySingleData& stage, PB_RushType type) {
    CS21409 request;
    request.set_rushtype(type);
    request.set_journeygroupid(stage.m_Group.m_nId);
    request.set_journeyid(stage.m_nId);
    send(request);
}

void JourneyDetailWindow::OnFast1t() {
    if (canFight()) sweep(stage(), journey_sweep);
}

void JourneyDetailWindow::Onfast10t() {
    if (!canFight()) return;
    const VipData* vip = TDataManager<VipData>::m_pMySelf->GetDataByID(localPlayer().GetPlayerVIP());
    if (vip && vip->m_bSweepAll)
        sweep(stage(), journey_sweep_all);
    else
        WidgetTip::ShowTip(langText(kSweepNeedsVip, journey().getSweedNeedVipLv()));
}
