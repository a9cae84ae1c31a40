#include "sample/play/Widgets.h"

#include <functional>
#include <map>

#include "base/StringHelpers.h"
#include "engine/Text.h"
#include "state/HeroDataManager.h"
#include "ui/Dropdownbox.h"
#include "ui/HeroBagList.h"
#include "ui/RewardShowBox.h"
#include "ui/UISystem.h"
#include "ui/WidgetStoryBoard.h"
#include "ui/WidgetTheatre.h"

using namespace engine;

namespace {

using Words = std::vector<std::string>;

int number(const Words& words, size_t index) {
    return index < words.size() ? utility::to_int(words[index]) : 0;
}

// What has been chosen last, for scripts to read.
Text* addChoice() {
    auto* text = Text::create("nothing", "", 30);
    text->setName("choice");
    text->setPosition(568, 560);
    UISystem::m_pMySelf->GetUILayer()->addChild(text, 2);
    return text;
}

void putHeroes(const Words& words) {
    Weak<Text> choice = addChoice();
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
        TableCell* cell = table->dequeueCell();
        if (!cell) cell = TableCell::create();
        cell->removeAllChildren();
        Sprite* sprite = Sprite::create(picture(index));
        sprite->setPosition(22, 30);
        cell->addChild(sprite);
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
    static std::string picture(int index) {
        const char* const kNames[] = {"zhanshi", "cike", "sheshou", "junshi", "fuzhu"};
        return std::string("ql_resource/image/common/tubiao-") + kNames[index] + ".png";
    }
    Ref<Dropdownbox> m_box;
    Weak<Text> m_choice;
};

const std::map<std::string, std::function<void(const Words&)>> kWidgets = {
    {"Dropdownbox", [](const Words&) { UISystem::m_pMySelf->GetUILayer()->addChild(make<Choices>(), 1); }},
    {"HeroBagList", putHeroes},
    {"RewardShowBox",
     [](const Words& words) {
         std::vector<GoodsItem> rewards = {{2, -1, 50}, {1, -1, 120000}, {6, 2101, 3}};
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
    {"WidgetStoryBoard",
     [](const Words& words) {
         WidgetStoryBoard::getInstance()->DoDialogue(number(words, 1), nullptr, nullptr);
     }},
    {"WidgetTheatre",
     [](const Words& words) {
         if (words.back() == "off")
             WidgetTheatre::HideTheatreMode();
         else
             WidgetTheatre::ShowTheatreMode();
     }},
};

}  // namespace

bool putWidget(const Words& words) {
    auto widget = kWidgets.find(words.empty() ? "" : words[0]);
    if (widget == kWidgets.end()) return false;
    widget->second(words);
    return true;
}

std::string knownWidgets() {
    std::string names;
    for (const auto& [name, put] : kWidgets)
        names += " " + name;
    return names;
}
