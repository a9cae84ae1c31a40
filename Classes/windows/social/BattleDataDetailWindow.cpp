/*
 * Lists the damage dealt and taken by the heroes of both sides. onLoad gathers first: initData
 * makes a record for each fighter, and addHero looks up its numbers and raises the maxima that
 * both sides share. Rows are cloned and filled only after that, since the length of a bar depends
 * on the highest value of all. If the current scene isn't an ArenaScene, there are no rows, just
 * the title.
 */
#include "windows/social/BattleDataDetailWindow.h"

#include <algorithm>

#include "logic/frame/ObjectManager.h"
#include "logic/scenes/ArenaScene.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/events/SocialEvents.h"
#include "ui/DynamicLabel.h"
#include "ui/WidgetBagItemIcon.h"
#include "windows/adventure/BattleHeroes.h"
#include "windows/social/ArenaLabels.h"

namespace {

constexpr int kRows = 5;
constexpr float kFromMiddle = 172, kFirstRow = 196, kRowStep = 96;

// A property that the rival's hero doesn't carry counts as 0.
int valueOf(const ArenaHero& hero, int property) {
    const auto value = hero.m_mapProperty.find(property);
    return value == hero.m_mapProperty.end() ? 0 : int(value->second);
}

void showIcon(const Form& row, engine::Node* icon) {
    engine::Widget* place = row.find("Image_hero_icon_bg");
    icon->setPosition(place->getMiddle());
    place->addChild(icon);
}

}  // namespace

BattleDataDetailWindow::BattleDataDetailWindow() : IWindow("BattleDataDetailWindow") {
    handle({
        {EventId::kShowBattleData, Opens},
        {EventId::kCloseBattleData, WhileOpen, [this] { BackInDestory(); }},
    });
}

void BattleDataDetailWindow::onLoad() {
    bindClick("Panel_root", [] { PushEvent(EventId::kCloseBattleData); });
    // The templates themselves stay hidden; addRow clones them and shows the copies.
    setShown("Image_mine_template", false);
    setShown("Image_enemy_template", false);
    // Without this, a second showing would add to the rows of the first, and its maxima would
    // shorten the new bars.
    m_vecMine.clear();
    m_vecEnemy.clear();
    m_nMaxDamage = m_nMaxAfford = 0;
    const auto* battle = dynamic_cast<const ArenaScene*>(SceneManager::m_pMySelf->GetCurrentScene());
    if (battle) initData(*battle);
    updateMineInfo();
    updateEnemyInfo();
    const LocalPlayerDataManager& player = localPlayer();
    showDuel(part("Image_Vs_Title"), {player.GetPlayerName(), player.GetPlayerLevel()},
             battle && battle->mode().rival ? battle->mode().rival() : Duellist());
}

void BattleDataDetailWindow::initData(const ArenaScene& battle) {
    // With a guest in the mode, the player's own side stays empty.
    if (!battle.mode().guest)
        for (int64_t id : SceneManager::m_pMySelf->getCurrentSceneLastBattleFormationList())
            addHero(m_vecMine, {id});
    std::map<int, size_t> known;  // he may have brought several of a kind
    // The running number tells heroes of one template apart: two of template 7 ask for number 0
    // and then for number 1. The zeros stand for damage dealt and taken, which addHero fills in.
    for (const ArenaHero& hero : battle.getRivals())
        addHero(m_vecEnemy, {battle.GetObjIdByTemplateId(hero.m_nTemplateId, known[hero.m_nTemplateId]++),
                             hero.m_nTemplateId, 0, 0, valueOf(hero, HeroProperty::Level),
                             valueOf(hero, HeroProperty::StarLevel)});
}

// The record needs its fighter id beforehand, as both numbers are looked up by it.
void BattleDataDetailWindow::addHero(std::vector<StruHeroDetailData>& side, StruHeroDetailData hero) {
    hero.m_nDamage = objects().GetFighterDamage(hero.m_llFighterId);
    hero.m_nAfford = objects().GetFighterAfford(hero.m_llFighterId);
    m_nMaxDamage = std::max(m_nMaxDamage, hero.m_nDamage);
    m_nMaxAfford = std::max(m_nMaxAfford, hero.m_nAfford);
    side.push_back(hero);
}

void BattleDataDetailWindow::showNumbers(const Form& row, const StruHeroDetailData& hero) const {
    const auto show = [&row](const char* label, const char* bar, int value, int most) {
        auto* number = DynamicLabel::createRepleace(row.find<engine::Text>(label), true);
        number->setString(0, value, 1);
        number->begin();
        auto* filling = DynamicBar::createRepleace(row.find<engine::LoadingBar>(bar), true);
        // Widened before the multiplication, because an int overflows from 21,474,837 times 100
        // on. 300 of at most 400 fill 75 percent; if the highest value is 0, the bar stays empty
        // and nothing is divided by zero.
        filling->setPercent(0, most > 0 ? int(int64_t(value) * 100 / most) : 0, 1);
        filling->begin();
    };
    show("Label_damage", "ProgressBar_damage", hero.m_nDamage, m_nMaxDamage);
    show("Label_hurt", "ProgressBar_hurt", hero.m_nAfford, m_nMaxAfford);
}

void BattleDataDetailWindow::updateMineInfo() {
    // Heroes beyond the fifth get no row, though their numbers still count for the maxima.
    for (int i = 0; i < std::min(int(m_vecMine.size()), kRows); ++i) {
        const StruHeroDetailData& hero = m_vecMine[size_t(i)];
        const Form row = addRow("Image_mine_template", -kFromMiddle, i);
        showNumbers(row, hero);
        const HeroData* data = heroAfterBattle(hero.m_llFighterId);
        // Without data for the hero, the row keeps its numbers and lacks the icon.
        if (data) showIcon(row, WidgetBagItemIcon::create(data, WidgetItemIcon::Medium));
    }
}

void BattleDataDetailWindow::updateEnemyInfo() {
    for (int i = 0; i < std::min(int(m_vecEnemy.size()), kRows); ++i) {
        const StruHeroDetailData& hero = m_vecEnemy[size_t(i)];
        const Form row = addRow("Image_enemy_template", kFromMiddle, i);
        showNumbers(row, hero);
        showIcon(row, iconOfRival(hero.m_nTemplateId, hero.m_nLevel, hero.m_nStar));
    }
}

Form BattleDataDetailWindow::addRow(const char* name, float x, int index) const {
    engine::Widget* model = find(name);
    engine::Widget* row = model->clone();
    row->setVisible(true);
    // Counted from the middle of the parent, the rows lie at 196, 100, 4, -92 and -188.
    row->setPosition(model->getParent()->getMiddle() + engine::Vec2(x, kFirstRow - kRowStep * float(index)));
    model->getParent()->addChild(row);
    return Form(row);
}
