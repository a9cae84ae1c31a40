/*
 * Fills the part that stage windows share from one JourneySingleData: texts, monsters, rewards and
 * stars. load() has to come first, since it sets the root in which the widgets are found. show()
 * then starts the reward places and the list of drops afresh; addReward() goes on from there, and
 * markWantedDrops() writes its notes at the drops that were kept. The functions at the end hold no
 * state and send the battle and sweep requests for a stage.
 */
#include "windows/adventure/StagePanel.h"

#include "engine/Button.h"
#include "engine/Text.h"
#include "messages/Journey.pb.h"
#include "records/SpecialEvents.pb.h"
#include "records/TowerDefence.pb.h"
#include "state/Goods.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "tables/ItemTables.h"
#include "tables/JourneyTables.h"
#include "tables/MonsterTables.h"
#include "tables/VipTables.h"
#include "ui/AnimationEx.h"
#include "ui/IconRows.h"
#include "ui/WidgetTip.h"
#include "windows/adventure/StarTime.h"

using namespace engine;

namespace {

constexpr int kChallengeEffect = 1204;
constexpr int kStars = 3;
constexpr size_t kPlaces = 6;  // for monsters, and for rewards

// An activity doubles it.
bool isDoubled(const GoodsItem& goods, int journeyType) {
    constexpr int kFragment = 1;  // an ItemData::m_nType
    const PB_ActStrongView& doubled = localPlayer().getPbActStrongView();
    // On an elite stage only items of the fragment type are doubled. Goods that are no items, or
    // items without a table entry, are not.
    if (doubled.isjourneyelite() && journeyType == JourneyType::Elite) {
        const ItemData* item =
            goods.m_nType == GoodsType::Item ? items().GetItemById(int(goods.m_llValue)) : nullptr;
        return item && item->m_nType == kFragment;
    }
    // On a normal stage everything but equipment is doubled. An elite stage whose activity is off
    // also gets here and yields false.
    return doubled.isjourneycommon() && journeyType == JourneyType::Normal &&
           goods.m_nType != GoodsType::Equip;
}

// The next one of its kind that the player has not passed: it brings more.
bool isFirstTime(const JourneySingleData& stage) {
    const int type = stage.m_Group.m_nType;
    // Stages of other journey types never count as first, so they show their ordinary rewards.
    return (type == JourneyType::Normal || type == JourneyType::Elite) &&
           journey().getMaxJourneyId(type) == stage.m_nId;
}

}  // namespace

void StagePanel::load(Widget* root) {
    setRoot(root);
    // The button opens and closes the star conditions, while a click on the mask can only close
    // them.
    bindClick("Button_star_condition",
              [this] { setShown("Panel_star_info_mask", !find("Panel_star_info_mask")->isVisible()); });
    bindClick("Panel_star_info_mask", [this] { setShown("Panel_star_info_mask", false); });
    addEffectToNode(find("Button_challange"), kChallengeEffect);
}

void StagePanel::show(const JourneySingleData& stage) {
    setText("top_text", stage.m_strName);
    setText("Label_des", stage.m_strDescription);
    setText("Label_need_energy", stage.m_nEnergy);
    setText("Label_power", stage.m_nFighting);
    showMonsters(stage);
    showRewards(stage);
    showStars(stage);
}

void StagePanel::showMonsters(const JourneySingleData& stage) const {
    // The first number of an entry is the monster's id. Empty entries and unknown ids are left out
    // before places are given, so the monsters behind them move up and leave no gap.
    std::vector<const MonsterItemData*> monsters;
    for (const std::vector<int>& entry : stage.m_vecMonster)
        if (const auto* monster =
                entry.empty() ? nullptr : MonsterDataManager::m_pMySelf->GetDataById(entry[0]))
            monsters.push_back(monster);
    for (size_t i = 0; i < kPlaces; ++i) {
        const std::string place = numbered("Image_monster_bg_", i);
        // Hides as well as shows, because the stage before may have filled more places. Monsters
        // beyond the sixth are not shown.
        setShown(place, i < monsters.size());
        if (i >= monsters.size()) continue;
        auto* icon =
            showIcon(find(place), {GoodsType::Monster, monsters[i]->m_nId, -1},
                     {WidgetItemIconEx::Medium, WidgetItemIconEx::Numbers, WidgetItemIconEx::OpensTip});
        // In a trial a boss looks like the others, whatever its m_nBossKind.
        if (m_kind != Story || monsters[i]->m_nBossKind < 1) continue;
        icon->setScale(1.2f);
        if (ImageView* mark = ImageView::create("ql_resource/image/common/boss.png")) {
            mark->setPosition(70, 24);
            icon->addChild(mark, 100);
        }
    }
}

void StagePanel::showRewards(const JourneySingleData& stage) {
    const bool isFirst = isFirstTime(stage);
    setShown("Label_firstrewar_title", isFirst);
    setShown("label_passreward_title", !isFirst);

    // take() adds to this state, so it has to be reset before the first reward of a stage is
    // taken.
    m_drops.clear();
    m_rewards = 0;
    m_exp = m_gold = 0;
    // First rewards and trials are never doubled. With 0 here take() does not touch the double
    // mark of an icon.
    m_doubledType = m_kind == Story && !isFirst ? stage.m_Group.m_nType : 0;
    // take() shows again those places that it fills.
    for (size_t i = 0; i < kPlaces; ++i)
        setShown(numbered("Image_reward_bg_", i), false);
    // take() keeps HeroExp and Exp in the same number, the later replacing the earlier. Of a first
    // reward Exp is skipped, so that the label shows its HeroExp.
    for (const GoodsItem& goods : isFirst ? stage.m_vecFirstReward : stage.m_vecReward)
        if (!isFirst || goods.m_nType != GoodsType::Exp) take(goods, false);
    // A first reward lists no drops. m_drops then stays empty, and markWantedDrops() has nothing
    // to mark.
    if (!isFirst)
        for (const GoodsItem& goods : stage.m_vecDrop)
            take(goods, true);
    // Both numbers were set to 0 above, so a stage without gold shows "+0" and not the amount of
    // the stage before.
    setText("Label_exp", "+" + std::to_string(m_exp));
    setText("Label_gold", "+" + std::to_string(m_gold));
}

// Takes the next place behind those that show() has filled, so it has to be called after show(),
// which starts again at the first place.
void StagePanel::addReward(const GoodsItem& goods) {
    take(goods, false);
}

// Gold and experience are numbers, everything else an icon.
void StagePanel::take(const GoodsItem& goods, bool isDrop) {
    // The amount replaces the one before and is not added: 100 and then 50 leaves 50. Gold takes
    // up no place.
    if (goods.m_nType == GoodsType::Gold) {
        m_gold = goods.m_llAmount;
        return;
    }
    if (goods.m_nType == GoodsType::HeroExp || goods.m_nType == GoodsType::Exp) {
        m_exp = goods.m_llAmount;
        return;
    }
    // Stands behind the numbers, so gold and experience still count when all six places are taken.
    // A seventh icon is left out, and out of m_drops too.
    if (m_rewards == kPlaces) return;
    Widget* place = find(numbered("Image_reward_bg_", m_rewards++));
    place->setVisible(true);
    IconWish wish;
    if (isDrop) wish.style = WidgetItemIconEx::NoNumbers;
    auto* icon = showIcon(place, goods, wish);
    if (m_doubledType) icon->setDoubleEnabled(isDoubled(goods, m_doubledType));
    // Only drops are kept for markWantedDrops(); fixed rewards get no note.
    if (isDrop) m_drops.push_back({goods, place});
}

void StagePanel::showStars(const JourneySingleData& stage) const {
    const Color3B earnedColour(255, 217, 6), missingColour(198, 198, 198);
    // The first and third conditions depend on the stage. The text of the second is not set here.
    setText("Label_starinfo_star_condition_0", stage.m_strWinText);
    setText("Label_starinfo_star_condition_2", starTimeText(stage));
    const auto* state = journey().getJourneySingState(stage.m_nId);
    // A stage without a saved state counts as one without stars.
    const std::vector<int> earned = state ? state->m_vecCondition : std::vector<int>();
    for (int i = 0; i < kStars; ++i) {
        const bool isEarned = std::count(earned.begin(), earned.end(), i + 1) > 0;
        // The big stars show how many are earned, filled from the left; the conditions show which
        // ones. With conditions 1 and 3 met, big stars 0 and 1 are lit, but conditions 0 and 2 are
        // marked.
        find<CheckBox>(numbered("CheckBox_big_star_", i))->setSelected(i < int(earned.size()));
        find<CheckBox>(numbered("CheckBox_starinfo_star_", i))->setSelected(isEarned);
        setTextColor(numbered("Label_starinfo_star_condition_", i), isEarned ? earnedColour : missingColour);
    }
    // Both sweep buttons appear only when all three stars are earned.
    for (const char* button : {"Button_fast_1", "Button_fast_10"})
        setShown(button, int(earned.size()) == kStars);
}

void StagePanel::markWantedDrops() const {
    enum TextId { kBehindMissing = 159, kMissing = 163, kEnough = 164 };
    const char* const kNote = "count_need_name";
    // Comes before the checks below, so that the notes on these drops also go when there is no
    // longer a link or it names no amount.
    for (const Drop& drop : m_drops)
        drop.place->removeChildByName(kNote);
    if (!LinkToSystem::m_pMySelf->isLinkState(LinkToSystem::kLinkWindow)) return;
    int kind = 0, id = 0, count = 0;
    LinkToSystem::m_pMySelf->getLinkItemData(kind, id, count);
    if (count == LinkToSystem::kAnyAmount) return;
    for (const Drop& drop : m_drops) {
        if (drop.goods.m_nType != kind || drop.goods.m_llValue != id) continue;
        // Only items can be missing: with 20 needed and 15 owned the note says 5. When the player
        // has enough, the difference is 0 or negative and the other text is used.
        const int64_t missing = kind == GoodsType::Item ? count - items().GetItemAmount(id) : 0;
        Text* note =
            Text::create(missing > 0 ? langText(kMissing) + std::to_string(missing) + langText(kBehindMissing)
                                     : langText(kEnough),
                         "", 18);
        note->setName(kNote);
        note->setColor(missing > 0 ? Color3B(255, 0, 0) : Color3B(36, 224, 244));
        note->setPosition(drop.place->getMiddle() - Vec2(0, 55));
        drop.place->addChild(note);
    }
}

// Requests

void askForBattle(const JourneySingleData& stage) {
    CS21401 request;
    request.set_journeygroupid(stage.m_Group.m_nId);
    request.set_journeyid(stage.m_nId);
    send(request);
}

// Both kinds of sweep send the same request; only the rush type tells them apart.
static void sweep(const JourneySingleData& stage, PB_RushType type) {
    CS21409 request;
    request.set_rushtype(type);
    request.set_journeygroupid(stage.m_Group.m_nId);
    request.set_journeyid(stage.m_nId);
    send(request);
}

void sweepOnce(const JourneySingleData& stage) {
    sweep(stage, journey_sweep);
}

void sweepAll(const JourneySingleData& stage) {
    constexpr int kSweepNeedsVip = 412;
    const VipData* vip = TDataManager<VipData>::m_pMySelf->GetDataByID(localPlayer().GetPlayerVIP());
    // A VIP level without a table entry is treated like one that may not sweep all: the tip
    // appears and nothing is sent.
    if (vip && vip->m_bSweepAll)
        sweep(stage, journey_sweep_all);
    else
        WidgetTip::ShowTip(langText(kSweepNeedsVip, journey().getSweedNeedVipLv()));
}
