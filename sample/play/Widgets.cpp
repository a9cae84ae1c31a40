/*
 * Puts single widgets on the screen for scripts. putWidget() looks up the first word in kWidgets
 * and hands the whole list to the function found there, which reads its parameters by position.
 * Some of these functions add nodes to the UI layer, others send an event or call the widget's own
 * function for showing it. Where something can be chosen, the result is written into a text named
 * "choice".
 */
#include "sample/play/Widgets.h"

#include <functional>
#include <map>

#include "base/StringHelpers.h"
#include "engine/Text.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/events/SocialEvents.h"
#include "ui/Dropdownbox.h"
#include "ui/DynamicLabel.h"
#include "ui/HeroBagList.h"
#include "ui/LineEffects.h"
#include "ui/Pentagon.h"
#include "ui/RewardShowBox.h"
#include "ui/UISystem.h"
#include "ui/WidgetItemIconEx.h"
#include "ui/WidgetStoryBoard.h"
#include "ui/WidgetTheatre.h"
#include "ui/WindowTopTitle.h"

using namespace engine;

namespace {

using Words = std::vector<std::string>;

// Word 0 is the widget's class, so parameters begin at 1. One that was left out counts as 0.
int number(const Words& words, size_t index) {
    return index < words.size() ? utility::to_int(words[index]) : 0;
}

// What has been chosen last, for scripts to read.
Text* addChoice() {
    // It reads "nothing" until a choice is made. Its order 2 keeps it above the widgets, which are
    // added with 1.
    auto* text = Text::create("nothing", "", 30);
    text->setName("choice");
    text->setPosition(568, 560);
    UISystem::m_pMySelf->GetUILayer()->addChild(text, 2);
    return text;
}

void putHeroes(const Words& words) {
    // The layer owns the text. The callback holds it weakly, so a choice made after the text has
    // gone does nothing.
    Weak<Text> choice = addChoice();
    // Without a second word the last argument is 1, not the 0 that number() would give.
    auto* strip = HeroBagList::create(
        [choice](long long heroId) {
            const HeroData* hero = HeroDataManager::m_pMySelf->GetDataByUId(heroId);
            if (choice && hero) choice->setString(hero->GetName());
        },
        -1, words.size() > 1 ? number(words, 1) : 1);
    UISystem::m_pMySelf->GetUILayer()->addChild(strip, 1);
}

// A box with five pictures to choose from.
class Choices : public Node, public TableSource, public TableDelegate {
public:
    // The box shows the first picture from the beginning, while the text still says "nothing":
    // only a touch on a cell counts as a choice.
    bool init() {
        m_box = Dropdownbox::create(this, this, {72, 240}, "ql_resource/ui/style/slot.png",
                                    "ql_resource/ui/style/panel-gold.png", picture(0));
        m_box->setPosition(500, 400);
        addChild(m_box);
        m_choice = addChoice();
        return true;
    }
    int numberOfCells(TableView*) override { return 5; }
    Size cellSize(TableView*, int) override { return {72, 60}; }
    TableCell* cellAt(TableView* table, int index) override {
        // The table hands back used cells, or null when it has none to spare. A used cell still
        // carries its old picture, so its children are removed and name and size are set for the
        // new index.
        TableCell* cell = table->dequeueCell();
        if (!cell) cell = TableCell::create();
        cell->removeAllChildren();
        Sprite* sprite = Sprite::create(picture(index));
        sprite->setPosition(22, 30);
        cell->addChild(sprite);
        // Scripts touch the cell by this name, and cellTouched() copies it into the text: index 2
        // is "choice 3" in both places.
        cell->setName("choice " + std::to_string(index + 1));
        cell->setContentSize({72, 60});
        return cell;
    }
    void cellTouched(TableView*, TableCell* cell) override {
        m_choice->setString(cell->getName());
        m_box->setContent(picture(cell->getIndex()));
        m_box->closeDropdownBox();
    }

private:
    // The index isn't checked here. There must be as many names as numberOfCells() says, five now.
    static std::string picture(int index) {
        const char* const kNames[] = {"zhanshi", "cike", "sheshou", "junshi", "fuzhu"};
        return std::string("ql_resource/image/common/tubiao-") + kNames[index] + ".png";
    }
    Ref<Dropdownbox> m_box;
    Weak<Text> m_choice;
};

Panel* addPage() {
    auto* page = Panel::create();
    page->setContentSize({1136, 640});
    // The colour is opaque, so nothing below the page shows between the widgets.
    page->setBackgroundColor({28, 33, 68, 255});
    UISystem::m_pMySelf->GetUILayer()->addChild(page, 1);
    return page;
}

// Every kind in every size.
void putIcons(const Words&) {
    Panel* page = addPage();
    std::vector<GoodsItem> goods;
    // Each entry is kind, id and number; these kinds go without an id, hence the -1.
    for (int kind : {1, 2, 3, 4, 10, 11, 12, 14, 15, 16})
        goods.push_back({kind, -1, 1234});
    for (int64_t item : {2102, 2202, 2301})
        goods.push_back({GoodsType::Item, item, 12});
    goods.insert(goods.end(), {{GoodsType::Hero, 1020, 1},
                               {GoodsType::Equip, 1301, 1},
                               {GoodsType::Equip, 1501, 1},
                               {GoodsType::Spar, 102, 1}});
    // A row breaks once x reaches 1080. The 17 goods give rows of 13 and 4 small icons, 11 and 6
    // medium ones, 9 and 8 large ones, at y 560, 480, 394, 296, 192 and 76. More goods or larger
    // steps would soon push the last row off the page.
    float y = 560;
    for (int size : {WidgetItemIconEx::Small, WidgetItemIconEx::Medium, WidgetItemIconEx::Large}) {
        float step = size == WidgetItemIconEx::Small    ? 80
                     : size == WidgetItemIconEx::Medium ? 98
                                                        : 116,
              x = 60;
        for (const GoodsItem& one : goods) {
            auto* icon =
                WidgetItemIconEx::create(size, WidgetItemIconEx::Numbers, WidgetItemIconEx::OpensTip);
            icon->setItemContent(one);
            icon->setPosition(x, y);
            page->addChild(icon);
            if ((x += step) < 1080) continue;
            x = 60;
            y -= step;
        }
        y -= step + 6;
    }
}

// What moves by itself.
void putDrawings(const Words&) {
    Panel* page = addPage();
    auto add = [page](Node* node, float x, float y) {
        node->setPosition(x, y);
        page->addChild(node);
    };
    auto* chart = Pentagon::create(110, 100, 100, 100, 100, 100);
    chart->setLength(90, 60, 75, 40, 100, true, true);
    add(chart, 200, 450);
    add(Lightning::create("ql_resource/image/battlewiget/bolt.png", 500), 500, 540);
    add(GrowLightning::create("ql_resource/image/battlewiget/bolt.png", 500, 800), 500, 460);
    add(ScrollingSprite::create("ql_resource/image/battlewiget/lifeline.png", 500, 4), 500, 380);
    auto* label = DynamicLabel::create();
    label->setString(0, 5000, 1, "%d gold");
    // begin() comes after the values to run through have been set; the bar below keeps the same
    // order.
    label->begin();
    add(label, 200, 250);
    auto* bar = DynamicBar::create();
    bar->loadTrack("ql_resource/ui/style/bar-back.png");
    bar->loadTexture("ql_resource/ui/style/bar-green.png");
    bar->setNineSlice(true, {10, 8, 20, 6});
    bar->setContentSize({300, 24});
    bar->setPercent(0, 80, 1);
    bar->begin();
    add(bar, 200, 200);
    auto* text = CustomRichText::create(500);
    text->setString(
        "Words <a type=\"text\" text=\"in another colour\" fontcolor=\"{255,200,0}\"></a> and "
        "<a type=\"text\" text=\"size\" fontsize=\"34\"></a>, a picture "
        "<a type=\"image\" imagename=\"ql_resource/image/common/xingxing_big.png\"></a> "
        "and more of them, so that the line breaks.");
    add(text, 760, 230);
}

// Kind and id of a thing. A tap opens the window that tells where it comes from; with "look" the ways
// there can't be taken.
void putIcon(const Words& words) {
    Node* layer = UISystem::m_pMySelf->GetUILayer();
    // The icon of an earlier call goes first, so that the name "icon" means just one node and
    // scripts find the new one.
    if (Node* before = layer->getChildByName("icon")) before->removeFromParent();
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, WidgetItemIconEx::NoNumbers,
                                          WidgetItemIconEx::OpensSources);
    // The script gives the kind before the id, while this call takes the id first:
    // "WidgetItemIconEx 6 2101 look" passes 2101, then 6.
    icon->setItemContent(number(words, 2), number(words, 1), -1, -1);
    icon->setIsAllowLink(words.back() != "look");
    icon->setTouchEnabled(true);
    icon->setName("icon");
    icon->setPosition(90, 90);
    layer->addChild(icon, 1);
}

// The functions get the class name as word 0 too, so their words are never empty and words.back()
// is allowed. The map is sorted by name, and so is the list from knownWidgets().
const std::map<std::string, std::function<void(const Words&)>> kWidgets = {
    {"Drawings", putDrawings},
    {"Icons", putIcons},
    {"WindowTopTitle",
     [](const Words&) {
         WindowTopTitle::addTo(Form(addPage()), "ql_resource/image/ui/zi_beibao.png", nullptr, 0, 1, 2, 3)
             ->setRemdmeCallBack([] {});
     }},
    {"Dropdownbox", [](const Words&) { UISystem::m_pMySelf->GetUILayer()->addChild(make<Choices>(), 1); }},
    {"HeroBagList", putHeroes},
    // About whom: id, role type, awakening level, level, name. Lists of players say so before they open it.
    {"LookInfoPopWindow",
     [](const Words& words) {
         LocalPlayerDataManager::m_pMySelf->setPlayerSimpleInfo(number(words, 1), number(words, 2),
                                                                number(words, 3), number(words, 4),
                                                                words.size() > 5 ? words[5] : "");
         UISystem::PushEvent(EventId::kShowPlayerInfo);
     }},
    {"RewardShowBox",
     [](const Words& words) {
         std::vector<GoodsItem> rewards = {{2, -1, 50}, {1, -1, 120000}, {6, 2101, 3}};
         // Three types have calls of their own; any other number is passed on to the league's box
         // as it is.
         int type = number(words, 1);
         if (type == RewardShowBox::TowerDefenceWon)
             RewardShowBox::DoModalTowerDefenceVectorReward(rewards, 12);
         else if (type == RewardShowBox::TowerDefenceEntered)
             RewardShowBox::DoModalTowerDefenceEnterReward(rewards, 27, 120);
         else if (type != RewardShowBox::Ordinary)
             RewardShowBox::DoModalLeague(rewards, type);
         else
             RewardShowBox::DoModal(rewards);
     }},
    {"WidgetItemIconEx", putIcon},
    {"WidgetStoryBoard",
     [](const Words& words) {
         WidgetStoryBoard::getInstance()->DoDialogue(number(words, 1), nullptr, nullptr);
     }},
    {"WidgetTheatre",
     [](const Words& words) {
         // With the class name alone, back() is that name, so the theatre is shown unless the last
         // word is "off".
         if (words.back() == "off")
             WidgetTheatre::HideTheatreMode();
         else
             WidgetTheatre::ShowTheatreMode();
     }},
};

}  // namespace

bool putWidget(const Words& words) {
    // An empty list is looked up like an unknown name and gives false, with nothing put on the
    // screen.
    auto widget = kWidgets.find(words.empty() ? "" : words[0]);
    if (widget == kWidgets.end()) return false;
    widget->second(words);
    return true;
}

std::string knownWidgets() {
    std::string names;
    // Each name follows a space, so the list can be appended directly to a message.
    for (const auto& [name, put] : kWidgets)
        names += " " + name;
    return names;
}
