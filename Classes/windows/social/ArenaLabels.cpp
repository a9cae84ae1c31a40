/*
 * Draws what several windows of fights between players have in common: faces, line-ups, medals,
 * power and the names of a duel. No state is kept here; callers hand over a widget or a form, and
 * the functions look up its parts by name. ownLineUp turns a stored formation into the list of
 * HeroView that showLineUp puts into its places through showHeroFace. lookOver draws nothing and
 * just sends a request.
 */
#include "windows/social/ArenaLabels.h"

#include <algorithm>

#include "messages/Journey.pb.h"
#include "state/FormationManager.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/HeroInLineUp.h"
#include "systems/Requests.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"

using engine::Vec2;

// Empties the place first, so that it can be filled again for another hero. The layout can't keep
// anything of its own in there.
WidgetItemIconEx* showHeroFace(engine::Widget* place, const HeroView& hero, int iconSize) {
    place->removeAllChildren();
    auto* icon = WidgetItemIconEx::create(iconSize, WidgetItemIconEx::Numbers, WidgetItemIconEx::OpensTip);
    icon->setItemContent(hero.m_nTemplateId, GoodsType::HeroAtLevel, -1, hero.m_nLevel);
    const engine::Size size = place->getContentSize();
    icon->setPosition(size.width / 2, size.height / 2 + 6);  // stars hang below
    place->addChild(icon);
    addStars(icon, hero.m_nStarLevel, {icon->getContentSize().width / 2, -5});
    return icon;
}

// Removes just its own earlier icon, by the tag, so that other children of the place survive a
// refresh.
WidgetItemIconEx* showPlayerFace(engine::Widget* place, int roleType, int awakeLevel) {
    constexpr int kTag = 19273498;
    place->removeChildByTag(kTag);
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers,
                                          WidgetItemIconEx::NoInfo);
    icon->setRoleContent(roleType, awakeLevel);
    icon->setPosition(place->getMiddle());
    place->addChild(icon, 0, kTag);
    fillPlace(icon);
    return icon;
}

void showLineUp(const Form& form, const std::vector<HeroView>& heroes) {
    constexpr int kPlaces = 5;
    // With three heroes the places 0 to 2 get faces, and 3 and 4 are hidden. A sixth hero has no
    // place and is left out.
    for (int i = 0; i < kPlaces; ++i) {
        engine::Widget* place = form.find("Image_hero_bg_" + std::to_string(i));
        place->setVisible(i < int(heroes.size()));
        if (place->isVisible()) showHeroFace(place, heroes[size_t(i)]);
    }
}

std::vector<HeroView> ownLineUp(int formationType) {
    std::vector<HeroView> heroes;
    for (int64_t heroId : formations().GetFormationList(formationType)) {
        const HeroData* hero = heroInLineUp(heroId, formationType);
        // An id without a hero leaves no gap: those after it move up by one place.
        if (!hero) continue;
        HeroView view;
        view.m_nTemplateId = hero->GetTemplateId();
        view.m_nLevel = int(hero->GetProperty(HeroProperty::Level));
        view.m_nStarLevel = int(hero->GetProperty(HeroProperty::StarLevel));
        heroes.push_back(view);
    }
    return heroes;
}

// The numbers in the file names run against the groups: group 1 gives 06, group 6 gives 01. A
// group out of range takes the nearest one, so 0 gives 06 as well.
static std::string medal(const char* name, int group) {
    return "ql_resource/image/common/icon_jjc_dengji_" + std::string(name) + "0" +
           std::to_string(7 - std::clamp(group, 1, 6)) + ".png";
}

std::string arenaMedal(int group) {
    return medal("", group);
}

std::string arenaMedalSmall(int group) {
    return medal("simple_", group);
}

void showPower(const Form& form, int64_t power) {
    form.setText("Label_power_value", power);
    placeInRow({form.find("Label_power_prefix"), form.find("Label_power_value")});
}

void showDuel(const Form& tile, const Duellist& own, const Duellist& rival) {
    constexpr float kGap = 6, kWidestName = 300;
    const auto show = [&tile](const char* label, const Duellist& who, bool isLeft) {
        showShortened(tile.find<engine::Text>(label), who.name, kWidestName);
        const Form name = tile.part(label);
        name.setText("BitmapLabel_Lv", who.level);
        // Both widths are read after the texts are set, since they follow from them. With a level
        // 30 wide, the left "Image_Lv" goes to -36, and the right one 6 behind the end of the
        // name.
        const float level = name.find("BitmapLabel_Lv")->getContentSize().width;
        const float right = name.widget()->getContentSize().width;
        name.find("Image_Lv")->setPositionX(isLeft ? -level - kGap : right + kGap);
    };
    show("Label_MyName", own, true);
    show("Label_EnemyName", rival, false);
}

void lookOver(int64_t playerId) {
    CS21417 request;
    request.set_roleid(playerId);
    request.set_formationtype(PB_HeroFormationType::main);
    send(request);
}
