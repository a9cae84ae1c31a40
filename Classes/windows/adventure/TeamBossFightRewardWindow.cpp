/*
 * Sorts the rewards of the current period by type and lays them out: equipment and items as icons,
 * heroes as figures on up to three stands. All of it is built in onLoad from the period's table
 * entry, and without an entry the lists are empty and the stands hidden. A touch on a hero opens
 * his view by an event, and closing this window closes that view, too.
 */
#include "windows/adventure/TeamBossFightRewardWindow.h"

#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/TeamBossEvents.h"
#include "tables/HeroTables.h"
#include "tables/MediaTables.h"
#include "tables/TeamBossTables.h"
#include "ui/Figures.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/Pictures.h"
#include "ui/Texts.h"

using namespace engine;

namespace {

constexpr int kStands = 3;
constexpr int kOnlyLook = 4;  // page of the hero's card
constexpr char kStar[] = "ql_resource/image/common/xingxing_small.png";

// Keeps the order of the table, so the first hero there gets the first stand.
std::vector<GoodsItem> ofType(const std::vector<GoodsItem>& rewards, int type) {
    std::vector<GoodsItem> result;
    for (const GoodsItem& reward : rewards)
        if (reward.m_nType == type) result.push_back(reward);
    return result;
}

}  // namespace

TeamBossFightRewardWindow::TeamBossFightRewardWindow() : IWindow("TeamBossFightRewardWindow") {
    comeBackBy(EventId::kReopenTeamBossRewards);
    handle({
        {EventId::kShowTeamBossRewards, Opens},
        {EventId::kReopenTeamBossRewards, Opens},
        {EventId::kTeamBossRewardsBack, WhileOpen, [this] { Show(true); }},
        {EventId::kCloseTeamBossRewards, WhileOpen, [this] { Destroy(); }},
    });
}

void TeamBossFightRewardWindow::onLoad() {
    // A pause left from the last opening must not swallow the first touch of this one.
    m_pause = {};
    bindClick("Button_3", [] {
        GuideSystem::m_pMySelf->Next();
        PushEvent(EventId::kCloseTeamBossRewards);
    });
    const BossPlusData* period =
        TDataManager<BossPlusData>::m_pMySelf->GetDataByID(teamBoss().GetCurrentPeriodId());
    const std::vector<GoodsItem> rewards = period ? period->m_vecReward : std::vector<GoodsItem>();
    showIcons(part("Image_4_0"), "Panel_24_", ofType(rewards, GoodsType::Equip));
    showIcons(part("Image_4_1"), "Panel_24_", ofType(rewards, GoodsType::Item));
    const std::vector<GoodsItem> heroes = ofType(rewards, GoodsType::Hero);
    // A fourth hero would find no stand and is left out. For a reward of type Hero, m_llValue is
    // the id in the hero table.
    for (int i = 0; i < kStands; ++i) {
        const std::string stand = numbered("taizi_", i);
        setShown(stand, i < int(heroes.size()));
        if (i < int(heroes.size())) showHero(stand, int(heroes[size_t(i)].m_llValue));
    }
}

void TeamBossFightRewardWindow::showHero(const std::string& name, int heroId) {
    const HeroItemData* hero = heroes().GetDataById(heroId);
    // An id without an entry in the table leaves its stand empty and hidden.
    if (!hero) return setShown(name, false);
    const Form stand = part(name);
    stand.setFittingText("Label_58", hero->m_strName);
    stand.setTextColor("Label_58", g_szQualityColor[hero->m_nQuality]);
    stand.setText("Label_10", hero->m_nAptitude);
    // Lifts the figure above the stand's other widgets with a lower order.
    stand.find("Panel_11")->setLocalZ(100);
    const AvatarData* avatar = TDataManager<AvatarData>::m_pMySelf->GetDataByID(hero->m_nAvatarId);
    // The avatar's animation is read only after a figure has come of it.
    if (Skeleton* figure = showFigure(stand.find("Panel_11"), avatar)) {
        keepPlaying(figure, avatar->m_arrAnimation[AvatarData::Stand]);
    }

    const Size size = stand.widget()->getContentSize();
    const Vec2 middle(size.width / 2, size.height / 2);
    ImageView* profession = ImageView::create(professionIcon(hero->m_nProfession));
    // With this anchor the position below is the icon's upper left corner; the star keeps its
    // default anchor.
    profession->setAnchorPoint({0, 1});
    profession->setPosition(middle + Vec2(-116, 185));
    ImageView* star = ImageView::create(kStar);
    star->setPosition(middle + Vec2(0, -120));
    for (ImageView* sign : {profession, star})
        stand.widget()->addChild(sign);
    stand.bindClick(name, [this, heroId] {
        // All stands share this one pause, so a quick touch on a second hero does not open another
        // view.
        if (m_pause.isRunning()) return;  // he is on his way
        m_pause = Countdown(200);
        PushEvent(EventId::kShowHeroView, heroId, kOnlyLook);
    });
}

void TeamBossFightRewardWindow::onClose() {
    PushEvent(EventId::kCloseHeroView);
}
