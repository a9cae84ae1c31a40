/*
 * Puts the period's heroes on cards and the hero who can be won on his own stage. load keeps the
 * window and hides the card in the layout, which serves as the model; show clears away the last
 * period and clones a card for each hero that it knows. The cards and the figure belong to the
 * window's widgets and are held here by weak references, hence the checks before use. flyIn moves
 * what show has built, so it comes after it.
 */
#include "windows/adventure/TeamBossFightWindow/PeriodHeroes.h"

#include "engine/Actions.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/events/CommonEvents.h"
#include "tables/HeroTables.h"
#include "tables/MediaTables.h"
#include "tables/TeamBossTables.h"
#include "ui/Figures.h"
#include "ui/IWindow.h"
#include "ui/Pictures.h"
#include "ui/Texts.h"

using namespace engine;

namespace {

constexpr char kCard[] = "img_hothero_hero_bg";
constexpr int kBonus = 197;
constexpr float kShowEvery = 6;  // seconds

// Where one, two or three cards stand; more than that have no place.
const std::vector<std::vector<float>> kColumns = {{}, {568}, {476, 660}, {426, 568, 710}};

const HeroItemData* heroOf(int id) {
    return heroes().GetDataById(id);
}

void showSources(int heroId) {
    const HeroItemData* hero = heroOf(heroId);
    if (!hero) return;
    // The link system is told which soul and how many before the event opens the sources.
    LinkToSystem::m_pMySelf->setLinkItemData(GoodsType::Item, hero->m_nSoulId, hero->m_nSoulCount);
    IWindow::PushEvent(EventId::kShowItemSources, 1);
}

}  // namespace

void PeriodHeroes::load(const Form& window) {
    m_window = window;
    m_cards.clear();
    m_window.setShown(kCard, false);  // the model of the others
}

void PeriodHeroes::show(const BossPlusData* period) {
    // show runs again whenever the state changes; without this the old cards would stay beneath
    // the new ones.
    for (const auto& card : m_cards)
        if (card) card->removeFromParent();
    m_cards.clear();
    m_window.find("pan_rewardhero_node")->removeAllChildren();
    if (!period) return;

    const size_t count = period->m_vecHeroId.size();
    // Two heroes stand at 476 and 660. Four or more get an empty list of columns, and so no card
    // at all.
    const std::vector<float> columns = count < kColumns.size() ? kColumns[count] : std::vector<float>();
    // A hero beyond the end of the bonus list gets a bonus of 0.
    for (size_t i = 0; i < columns.size(); ++i)
        addCard(period->m_vecHeroId[i], i < period->m_vecBonus.size() ? period->m_vecBonus[i] : 0,
                {columns[i], m_window.find(kCard)->getPositionY()});

    // The first reward of the period is taken for a hero, and its value for his id.
    if (!period->m_vecReward.empty()) showPrize(int(period->m_vecReward[0].m_llValue));
}

void PeriodHeroes::addCard(int heroId, float bonus, Vec2 place) {
    const HeroItemData* hero = heroOf(heroId);
    // The others keep their columns, so an unknown hero leaves a gap.
    if (!hero) return;
    Widget* widget = m_window.find(kCard)->clone();
    // The model is hidden, and its clone would be, too.
    widget->setVisible(true);
    widget->setPosition(place);
    m_window.find("pan_hothero")->addChild(widget);
    m_cards.emplace_back(widget);

    const Form card(widget);
    const Color3B color = g_szQualityColor[hero->m_nQuality];
    Widget* frame = card.find("img_hothero_hero_icon");
    auto* face = ImageView::create(lookOf(*hero).picture);
    face->setPosition(frame->getAnchorPointInPoints());
    frame->addChild(face, 2);
    card.bindClick("img_hothero_hero_icon", [heroId] { showSources(heroId); });
    card.setFittingText("lab_hothero_hero_name", hero->m_strName);
    card.setTextColor("lab_hothero_hero_name", color);
    // A bonus of 0.29 is a little less than that in the machine, and still 29 per cent.
    card.setText("lab_hothero_hero_improve", langText(kBonus, int(bonus * 100 + 0.01f)));
    card.setTextColor("lab_hothero_hero_improve", color);
}

// He breathes, and shows what he can from time to time.
void PeriodHeroes::showPrize(int heroId) {
    const HeroItemData* hero = heroOf(heroId);
    const AvatarData* avatar =
        hero ? TDataManager<AvatarData>::m_pMySelf->GetDataByID(hero->m_nAvatarId) : nullptr;
    Skeleton* figure = showFigure(m_window.find("pan_rewardhero_node"), avatar);
    // Stored even when it is null, so that flyIn does not reach for an earlier figure.
    m_prize = figure;
    if (!figure) return;
    const std::string showOff = avatar->m_arrAnimation[AvatarData::IdleShow];
    // The action runs on the figure itself and ends with it, so the bare pointer in it does not
    // outlive him.
    figure->runAction(repeatForever(
        sequence({call([figure, showOff] { figure->setAnimation(0, showOff, true); }), delay(kShowEvery)})));
}

void PeriodHeroes::flyIn() {
    constexpr float kBelowScreen = -150;
    float wait = 0;
    for (const auto& card : m_cards) {
        if (!card) continue;
        // The goal is where the card stands now, so it is read before the card is put below the
        // screen. Three cards start after 0, 0.1 and 0.2 seconds.
        const Vec2 place = card->getPosition();
        card->setPositionY(kBelowScreen);
        card->runAction(sequence({delay(wait), easeElasticIn(moveTo(1.2f, place), 0.8f)}));
        wait += 0.1f;
    }
    if (!m_prize) return;
    m_prize->setOpacity(0);
    m_prize->runAction(sequence({delay(0.5f), fadeIn(0.8f)}));
}
