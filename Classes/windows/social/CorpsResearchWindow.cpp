/*
 * Draws the corps' shop and gold mine, with level, progress and the words for the present and the
 * next level. updateBoard() reads all of it from the manager, on opening and again when the
 * buildings or the player change while the window is open, so no copy is kept here that could grow
 * old. The buttons change no data themselves: they push an event that opens the corps pop-up for
 * one of the two buildings.
 */
#include "windows/social/CorpsResearchWindow.h"

#include "base/TextFormat.h"
#include "state/CorpsDataManager.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/CorpsTables.h"
#include "ui/WindowTopTitle.h"

namespace {

const char* const kShop = "Image_110";
const char* const kMine = "Image_110_0";
constexpr int kGifts = 4, kToShop = 2, kToMine = 3;  // of the pop-up

// The level's words: of the shop one line, of the mine two, with "\n" written out between them.
template <class Levels>
std::string wordsOf(int level) {
    // A level without a row gives an empty text. That lets updateBoard() ask for the level after
    // the present one even when the building is at its highest.
    const Levels* row = TDataManager<Levels>::m_pMySelf->GetDataByID(level);
    return row ? row->m_strDescription : "";
}

void showLines(const Form& panel, const char* first, const char* second, const std::string& words) {
    // The table's text holds a backslash and the letter n, two characters and not a line break, so
    // both have to be skipped.
    static const std::string kBreak = "\\n";
    // Without a break find() gives npos, so substr() puts the whole text into the first label, and
    // the second is emptied rather than left with older words.
    const size_t end = words.find(kBreak);
    panel.setText(first, words.substr(0, end));
    panel.setText(second, end == words.npos ? "" : words.substr(end + kBreak.size()));
}

// Both panels use the same widget names inside, so one function serves shop and mine. Image_21
// gives way to Label_24_5 and Image_54 at the highest level.
void showBuilding(const Form& panel, const CorpsData::CorpsCanUpgradeBuilding& building, bool isHighest) {
    panel.setText("Label_19", building.m_strName + formatText("  Lv.%d", building.m_nLevel));
    panel.setPercent("ProgressBar_22", float(building.m_nPercent));
    panel.setText("Label_23", formatText("%d/%d", building.m_nExp, building.m_nMaxExp));
    panel.setShown("Label_24_5", isHighest);
    panel.setShown("Image_54", isHighest);
    panel.setShown("Image_21", !isHighest);
}

template <class Levels>
bool isHighest(const CorpsData::CorpsCanUpgradeBuilding& building) {
    // Takes the number of rows for the highest level, which needs levels that run from 1 without
    // gaps: with 10 rows, level 10 is the highest.
    return building.m_nLevel >= int(TDataManager<Levels>::m_pMySelf->GetDataNumber());
}

}  // namespace

CorpsResearchWindow::CorpsResearchWindow() : IWindow("CorpsResearchWindow") {
    fillScreen();
    handle({
        {EventId::kShowCorpsBuildings, Opens, [this] { updateBoard(); }},
        {EventId::kCorpsBuildingsChanged, WhileOpen, [this] { updateBoard(); }},
        {EventId::kPlayerChanged, WhileOpen, [this] { updateBoard(); }},
        {EventId::kCloseCorpsBuildings, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsResearchWindow::onLoad() {
    PushEvent(EventId::kCloseCorpsPopUp);
    PushEvent(EventId::kCloseCorpsList);
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_biaoti_yanjiusuo.png", [] { PushEvent(EventId::kShowCorpsLobby); },
        WindowTopTitle::Diamonds, WindowTopTitle::Gold, WindowTopTitle::CorpsCoins);
    part(kShop).bindClick("Button_65", [] { PushEvent(EventId::kShowCorpsPopUp, kGifts, kToShop); });
    part(kMine).bindClick("Button_65", [] { PushEvent(EventId::kShowCorpsPopUp, kGifts, kToMine); });
}

void CorpsResearchWindow::updateBoard() {
    const CorpsData& corps = CorpsDataManager::m_pMySelf->getCorpsBroad();

    const Form shop = part(kShop);
    const bool isShopDone = isHighest<CorpsShopUpgradeData>(corps.m_Shop);
    showBuilding(shop, corps.m_Shop, isShopDone);
    shop.setText("Label_24_1", wordsOf<CorpsShopUpgradeData>(corps.m_Shop.m_nLevel));
    // At the highest level there is no next one to describe, so its label is hidden, and the text
    // set below does not matter.
    shop.setShown("Label_24_2", !isShopDone);
    shop.setText("Label_24_2", wordsOf<CorpsShopUpgradeData>(corps.m_Shop.m_nLevel + 1));

    const Form mine = part(kMine);
    const bool isMineDone = isHighest<CorpsGoldmineUpgradeData>(corps.m_Goldmine);
    showBuilding(mine, corps.m_Goldmine, isMineDone);
    showLines(mine, "Label_24_1", "Label_24_2", wordsOf<CorpsGoldmineUpgradeData>(corps.m_Goldmine.m_nLevel));
    showLines(mine, "Label_24_3", "Label_24_4",
              wordsOf<CorpsGoldmineUpgradeData>(corps.m_Goldmine.m_nLevel + 1));
    // showLines() sets texts but not visibility, so the two lines for the next level are hidden
    // here when the mine is done.
    mine.setShown("Label_24_3", !isMineDone);
    mine.setShown("Label_24_4", !isMineDone);
}
