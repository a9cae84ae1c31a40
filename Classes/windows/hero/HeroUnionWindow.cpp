/*
 * Shows the unions of one hero, with the levels of the selected union beside them. The lead has
 * unions with equipment and other heroes have unions with each other, so drawing splits into two
 * pairs of methods that share the same rows and widgets. A change of hero fills the list and
 * selects its first entry, and each selection redraws the levels. The managers are asked anew for
 * each drawing, and only the hero's id and the selected place are kept. Both are saved when the
 * player leaves through a link and put back on return.
 */
#include "windows/hero/HeroUnionWindow.h"

#include "engine/Text.h"
#include "state/HeroDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/EquipTables.h"
#include "tables/UnionTables.h"
#include "ui/IconRows.h"
#include "ui/Texts.h"

using namespace engine;

namespace {

constexpr int kFirstHero = 20;  // templates below it are forms of the lead
constexpr int kEquipment = 7;   // a kind of thing that the link window finds
constexpr float kGap = 10;
const char* const kModel = "herounion/union/model/";
const Color3B kGrey{174, 174, 174}, kReached{20, 208, 254}, kCurrent{68, 255, 130}, kAhead{0, 131, 167};
const Color3B kDimStar{125, 125, 125};

std::string rowName(size_t level) {
    return "herounion/prop/" + std::to_string(level);
}

const HeroItemData* heroOf(int templateId) {
    return heroes().GetDataById(templateId);
}

const EquipData* equipOf(int equipId) {
    return TDataManager<EquipData>::m_pMySelf->GetDataByID(equipId);
}

// A name behind the words of a label, or behind the one before it. Answers where the next one goes.
float addName(Text* label, const std::string& name, Color3B color, float x) {
    Text* text = Text::create(name, label->getFontName(), label->getFontSize());
    text->setColor(color);
    text->setAnchorPoint({0, 0.5f});
    text->setPosition(x, label->getContentSize().height / 2);
    label->addChild(text);
    return x + text->getContentSize().width + kGap;
}

void addPicture(Node* place, Sprite* picture, int order, Vec2 position = {}) {
    if (!picture) return;
    picture->setPosition(position);
    place->addChild(picture, order);
}

}  // namespace

HeroUnionWindow::HeroUnionWindow() : IWindow("HeroUnionWindow") {
    // Kept in fields of their own, because onClose sets m_heroId and m_selected to 0.
    comeBackBy(EventId::kReopenHeroUnion, [this] {
        m_savedHero = m_heroId;
        m_savedPlace = m_selected;
    });
    handle({
        {EventId::kShowHeroUnion, Opens, [this](const Params& params) { open(params); }},
        {EventId::kReopenHeroUnion, Opens,
         [this] {
             m_heroId = m_savedHero;
             // show selects the first union, so the saved place can be selected only afterwards.
             show();
             select(m_savedPlace);
         }},
        {EventId::kHeroUnionFollows, WhileOpen,
         [this](const Params& params) {
             // Without an id in the event the present hero stays, and the window is just drawn
             // again.
             m_heroId = params.id(0, m_heroId);
             show();
         }},
        {EventId::kCloseHeroUnion, WhileOpen, [this] { BackInDestory(); }},
        {EventId::kLeaveForGood, WhileOpen,
         [this] {
             Destroy();
             PushEvent(EventId::kCloseLinkWindow);
         }},
    });
}

void HeroUnionWindow::onLoad() {
    // The order matters: the kinds that the two fill methods pass are indices into these
    // templates, 0 for active and 1 for inactive.
    m_unions = TemplateList(*this, "herounion/union/list",
                            {"herounion/union/model/active", "herounion/union/model/deactive"});
}

void HeroUnionWindow::onClose() {
    m_heroId = 0;
    m_selected = 0;
}

void HeroUnionWindow::open(const Params& params) {
    constexpr int kLeadsAway = 2;
    // Opened without a hero, the window falls back on the player's main hero.
    if (!params.has(0)) PushEvent(EventId::kShowHeroesAtUnions);
    m_heroId = params.id(0, heroes().GetMainHeroID());
    const int mode = params.number(1, 1);
    // Mode 0 shows icons without links, mode 1, the default, gives them links, and mode 2 gives
    // links that don't lead back here.
    m_staysAway = mode == kLeadsAway;
    m_hasLinks = mode != 0;
    m_savedHero = -1;
    m_savedPlace = -1;
    show();
}

int HeroUnionWindow::templateId() const {
    const HeroData* hero = heroes().GetDataByUId(m_heroId);
    // m_heroId may be the id of a hero the player owns or, for one that isn't found among these,
    // the template id itself.
    return hero ? hero->GetTemplateId() : int(m_heroId);
}

bool HeroUnionWindow::isLead() const {
    const HeroData* hero = heroes().GetDataByUId(m_heroId);
    // For a bare template id the number alone decides: 19 is a form of the lead, 20 is not.
    return hero ? hero->IsMainHero() : m_heroId < kFirstHero;
}

void HeroUnionWindow::show() {
    isLead() ? showEquipUnions() : showHeroUnions();
    setShown("herounion/prop/des/hero", !isLead());
    setShown("herounion/prop/des/equipment", isLead());
    if (m_unions.list()) m_unions.list()->jumpToTop();
    // Has to follow the filling, since it marks the rows and reads the levels of the new list.
    // With an empty list the place 0 is out of range, which the level methods check.
    select(0);
}

void HeroUnionWindow::select(int place) {
    m_selected = place;
    for (int i = 0; i < m_unions.count(); ++i) {
        // The selected row gets the arrow and is disabled, so it can't be tapped a second time;
        // the others are enabled again.
        const Form row = m_unions.row(i);
        row.setShown("herounion/union/model/arrow", i == place);
        ::setEnabled(row.widget(), i != place);
    }
    isLead() ? showEquipLevels() : showHeroLevels();
}

void HeroUnionWindow::addIcon(Widget* place, WidgetItemIconEx* icon) const {
    // Both settings come from the mode the window was opened with, so it has to be read before the
    // rows are filled.
    icon->setIsAllowLink(m_hasLinks);
    icon->setIsLinkNotBack(m_staysAway);
    icon->setTouchEnabled(true);
    place->addChild(icon);
}

// Unions of heroes

void HeroUnionWindow::showHeroUnions() {
    // This local hides the function heroes() for the rest of the method, the row function
    // included.
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    const auto unions = HeroUnionDataManager::m_pMySelf->GetHeroUnionById(templateId(), false);
    std::vector<int> kinds;
    for (const tHeroUnionData& entry : unions)
        kinds.push_back(entry.m_bActive ? 0 : 1);
    m_unions.fill(kinds, [&](const Form& row, int i) {
        const tHeroUnionData& entry = unions[size_t(i)];
        const std::vector<int>& members = entry.m_pData->m_vecMember;
        ::bindClick(row.widget(), [this, i] { select(i); });
        row.setFittingText("herounion/union/model/name", entry.m_pData->m_strName);
        const auto* levels = HeroUnionGroupDataManager::m_pMySelf->GetItemById(entry.m_pData->m_nGroupId);
        // An active union without a star counts as level 1, and an inactive one shows what level 1
        // would bring.
        const size_t level = entry.m_bActive ? size_t(std::max(entry.m_nStar, 1)) : 1;
        // The level is capped by the table and turned into an index: star 3 of 5 levels reads
        // entry 2, star 7 reads entry 4.
        if (levels && !levels->empty())
            row.setText("herounion/union/model/prop",
                        (*levels)[std::min(level, levels->size()) - 1]->m_strDescription);

        auto* names = row.find<Text>("herounion/union/model/have");
        names->setVisible(true);
        // x runs along the line: it starts behind the label's own words, and each name moves it on
        // by its width and the gap.
        float x = names->getContentSize().width + kGap;
        for (size_t j = 0; j < members.size(); ++j) {
            const HeroItemData* member = heroOf(members[j]);
            // A member without data gets neither name nor picture, and the next name closes up.
            if (!member) continue;
            const bool isHere = heroes.IsHaveHeroByTemplateId(members[j]);
            x = addName(names, member->m_strName, isHere ? qualityColor(member->m_nQuality) : kGrey, x);

            // Of two members the first goes left and the second right; a single member goes right.
            Widget* place = row.find(members.size() == 2 && j == 0 ? "herounion/union/model/icon/left"
                                                                   : "herounion/union/model/icon/right");
            auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers,
                                                  WidgetItemIconEx::OpensSources);
            icon->setItemContent(member);
            addIcon(place, icon);
            // A hero the player has gets his stars on the icon and is done; one that is lacking
            // gets a shade and a stamp over it.
            if (isHere) {
                auto* stars = Node::create();
                addStars(stars, heroes.GetStar(members[j]), {});
                stars->setPosition(icon->getMiddle() - Vec2(0, 46));
                icon->addChild(stars, 10);
                continue;
            }
            addPicture(place, Sprite::create("ql_resource/image/common/dikuang_02_07.png"), 2);
            Sprite* stamp = Sprite::createWithFrame("herounion_zi_yuanfen_05.png");
            if (stamp) stamp->setScale(10.0f / 7);
            addPicture(place, stamp, 3, {0, -40});
        }
    });
}

void HeroUnionWindow::showHeroLevels() {
    const auto unions = HeroUnionDataManager::m_pMySelf->GetHeroUnionById(templateId(), false);
    // The unions are fetched anew, so the selected place may lie outside them. levels is then
    // null, and the loop hides the rows without touching the empty entry.
    const bool isThere = m_selected >= 0 && m_selected < int(unions.size());
    const tHeroUnionData entry = isThere ? unions[size_t(m_selected)] : tHeroUnionData();
    const auto* levels =
        isThere ? HeroUnionGroupDataManager::m_pMySelf->GetItemById(entry.m_pData->m_nGroupId) : nullptr;
    // The window's layout sets the number of rows, and the search ends at the first number that is
    // missing. Rows beyond the levels of the table are hidden.
    for (size_t i = 0; Widget* row = findIfThere(rowName(i)); ++i) {
        row->setVisible(levels && i < levels->size());
        if (!row->isVisible()) continue;
        const Form form(row);
        const int level = int(i) + 1;
        // At star 3 the levels 1 to 3 are reached and 3 is the current one; an inactive union has
        // neither.
        const bool isReached = entry.m_bActive && entry.m_nStar >= level;
        const bool isCurrent = entry.m_bActive && entry.m_nStar == level;
        row->setOpacity(isCurrent ? 255 : 0);
        // The equipment view uses the same rows, so its words and its button have to be put away
        // here.
        form.setShown("herounion/porp/equip", false);
        form.setShown("herounion/prop/from", false);
        Widget* stars = form.find("herounion/prop/star");
        stars->removeAllChildren();
        // As many stars as the level, 20 apart: level 3 puts them at 0, 20 and 40. They are dimmed
        // while the level is not reached.
        for (int star = 0; star < level; ++star) {
            Sprite* picture = Sprite::create("ql_resource/image/common/xingxing_big.png");
            if (picture && !isReached) picture->setColor(kDimStar);
            addPicture(stars, picture, 0, {20 * float(star), 0});
        }
        form.setText("herounion/prop/prop", (*levels)[i]->m_strDescription);
        form.setTextColor("herounion/prop/prop", isCurrent ? kCurrent : isReached ? kReached : kAhead);
    }
    // Needs a selected union; with an empty list the hint stays hidden.
    setShown("herounion/prop/unlock", isThere && !entry.m_bActive);
}

// Unions with equipment

void HeroUnionWindow::showEquipUnions() {
    const auto unions = HeroEquipUnionDataManager::m_pMySelf->GetHeroEquipUnionById(templateId());
    std::vector<int> kinds;
    for (const tHeroEquipUnionData& entry : unions)
        kinds.push_back(entry.m_bActive ? 0 : 1);
    m_unions.fill(kinds, [&](const Form& row, int i) {
        const tHeroEquipUnionData& entry = unions[size_t(i)];
        ::bindClick(row.widget(), [this, i] { select(i); });
        row.setFittingText("herounion/union/model/name", entry.m_pData->m_strName);
        // The text comes with the entry itself, unlike that of hero unions, which is looked up by
        // level.
        row.setText("herounion/union/model/prop", entry.m_strDescription);
        auto* words = row.find<Text>("herounion/union/model/equip");
        words->setVisible(true);
        const EquipData* equip = equipOf(entry.m_nEquipId);
        // The row keeps its name and text, but without data for the piece there is nothing to name
        // or picture.
        if (!equip) return;
        addName(words, equip->m_strName, entry.m_bActive ? qualityColor(equip->m_nQuality) : kGrey,
                words->getContentSize().width + kGap);
        Widget* place = row.find("herounion/union/model/icon/right");
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers,
                                              WidgetItemIconEx::OpensSources);
        icon->setItemContent(equip);
        addIcon(place, icon);
        if (!entry.m_bActive)
            addPicture(place, Sprite::create("ql_resource/image/common/dikuang_03_07.png"), 2);
    });
}

void HeroUnionWindow::showEquipLevels() {
    const auto unions = HeroEquipUnionDataManager::m_pMySelf->GetHeroEquipUnionById(templateId());
    const bool isThere = m_selected >= 0 && m_selected < int(unions.size());
    const tHeroEquipUnionData entry = isThere ? unions[size_t(m_selected)] : tHeroEquipUnionData();
    const auto* levels =
        isThere ? HeroEquipUnionGroupDataManager::m_pMySelf->GetItemById(entry.m_pData->m_nGroupId) : nullptr;
    // Wearing the second of four pieces, he sees no source button on rows 0 and 1, but one on rows
    // 2 and 3. Wearing none, he sees it on each level.
    bool isAhead = !entry.m_bActive;  // behind the piece that he wears, or all when he wears none
    for (size_t i = 0; Widget* row = findIfThere(rowName(i)); ++i) {
        row->setVisible(levels && i < levels->size());
        if (!row->isVisible()) continue;
        const Form form(row);
        const HeroEquipUnionGroupData& level = *(*levels)[i];
        const EquipData* equip = equipOf(level.m_nEquipId);
        // The current level is the one whose piece has the id of the worn one; stars play no part
        // here.
        const bool isCurrent = entry.m_bActive && level.m_nEquipId == entry.m_nEquipId;
        row->setOpacity(isCurrent ? 255 : 0);
        // Clears what the hero view may have left in this row.
        form.find("herounion/prop/star")->removeAllChildren();

        auto* words = form.find<Text>("herounion/porp/equip");
        // The name is added as a child of this label, so without clearing, names would pile up
        // with each selection.
        words->removeAllChildren();
        words->setVisible(true);
        words->setColor(isCurrent ? kReached : kAhead);
        if (equip)
            addName(words, equip->m_strName, isCurrent ? qualityColor(equip->m_nQuality) : kAhead,
                    words->getContentSize().width);

        form.setShown("herounion/prop/from", isAhead);
        form.bindClick("herounion/prop/from", [equipId = level.m_nEquipId] {
            // The piece is set first, so that it is in place when the event asks for its sources.
            LinkToSystem::m_pMySelf->setLinkItemData(kEquipment, equipId, LinkToSystem::kAnyAmount);
            PushEvent(EventId::kShowItemSources);
        });
        form.setText("herounion/prop/prop", level.m_strDescription);
        form.setTextColor("herounion/prop/prop", isCurrent ? kCurrent : kAhead);
        // Changed at the end of the row, so the worn piece itself gets no button and the next row
        // is the first to have one.
        isAhead = isAhead || isCurrent;
    }
    setShown("herounion/prop/unlock", false);
}
