/*
 * Fills the line-up at the end of a battle and supplies the hero icons and data for it. The hero
 * ids come from the scene manager's last formation. From each id two paths lead on: one to an
 * icon, built from a clone or from the player's own hero, and one to the fighter id under which
 * the damage figures are found. Nothing is stored here; scene, mode and object manager must still
 * hold the battle when these functions are called.
 */
#include "windows/adventure/BattleHeroes.h"

#include <algorithm>
#include <vector>

#include "logic/frame/ObjectManager.h"
#include "logic/scenes/ModeScene.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/RivalHeroes.h"
#include "systems/SceneManager.h"
#include "tables/RoleTable.h"
#include "ui/IconRows.h"
#include "ui/WidgetBagItemIcon.h"

namespace {

// The places are numbered 0 to 4 in the layout, so this number and the layout must change
// together.
constexpr int kPlaces = 5;

// Clones are other players' heroes; a lead among them looks like his role.
engine::Node* iconOfClone(const ArenaHero& clone) {
    // A property that the clone doesn't carry counts as 0, so a clone without a star level is
    // shown with 0 stars.
    const auto value = [&clone](int property) {
        const auto entry = clone.m_mapProperty.find(property);
        return entry == clone.m_mapProperty.end() ? 0 : int(entry->second);
    };
    // A lead's model depends on his awakening: role type and awake level pick the row whose hero
    // id replaces the template id. If there is no such row, the template id stays.
    int modelId = clone.m_nTemplateId;
    if (RoleDataManager::CheckIsLeadingRole(modelId)) {
        const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(
            RoleDataManager::GetRoleTypeByMainHeroId(modelId), value(HeroProperty::AwakeLevel));
        if (role) modelId = role->m_nHeroId;
    }
    return iconOfRival(modelId, value(HeroProperty::Level), value(HeroProperty::StarLevel));
}

// Where the mode supplies a guest lookup, it alone decides: an id that it doesn't know gives no
// icon, and the player's own heroes aren't searched. Otherwise the id is one of his heroes. The
// answer may be null.
engine::Node* iconOf(int64_t heroId) {
    if (const auto guest = currentMode().guest) {
        const ArenaHero* clone = guest(heroId);
        return clone ? iconOfClone(*clone) : nullptr;
    }
    const HeroData* hero = heroAfterBattle(heroId);
    return hero ? WidgetBagItemIcon::create(hero, WidgetItemIcon::Medium) : nullptr;
}

// A ModeScene may know the hero under another id as a fighter, and the figures are asked for by
// that one. In any other scene the hero's id is used as it is.
int64_t fighterIdOf(int64_t heroId) {
    const auto* battle = dynamic_cast<const ModeScene*>(SceneManager::m_pMySelf->GetCurrentScene());
    return battle ? battle->getFighterId(heroId) : heroId;
}

}  // namespace

// The mode's hero goes first, because he carries the state from the battle; the player's
// collection is asked only when the mode has none.
const HeroData* heroAfterBattle(int64_t heroId) {
    const HeroData* fighter = currentMode().getHero(heroId);
    return fighter ? fighter : heroes().GetDataByUId(heroId);
}

// The icon comes back without a place in the window; the caller sets its position and adds it.
engine::Node* iconOfRival(int modelId, int level, int stars) {
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::Numbers,
                                          WidgetItemIconEx::NoInfo);
    icon->setItemContent(modelId, GoodsType::HeroAtLevel, -1, level);
    addStars(icon, stars, {icon->getContentSize().width / 2, -5});
    return icon;
}

int showBattleHeroes(const Form& window, const std::string& dealt, const std::string& taken) {
    // This local list hides the function heroes() for the rest of the method; whoever needs the
    // player's heroes here must rename it.
    const std::vector<int64_t> heroes = SceneManager::m_pMySelf->getCurrentSceneLastBattleFormationList();
    // All five places are visited, so those without a hero get hidden. With three heroes, places 0
    // to 2 are filled and 3 and 4 hidden. Icons are added and none removed, so this is meant for a
    // window whose places are still empty.
    for (int i = 0; i < kPlaces; ++i) {
        const std::string place = "Image_hero_bg_" + std::to_string(i);
        const bool isTaken = i < int(heroes.size());
        window.setShown(place, isTaken);
        if (!isTaken) continue;
        const int64_t id = heroes[size_t(i)];
        const Form slot = window.part(place);
        // A hero without an icon still gets his figures, so the place remains visible and the
        // numbers stay complete.
        if (engine::Node* icon = iconOf(id)) {
            icon->setPosition(slot.widget()->getMiddle());
            slot.widget()->addChild(icon);
        }
        slot.setText(dealt, objects().GetFighterDamage(fighterIdOf(id)));
        slot.setText(taken, objects().GetFighterAfford(fighterIdOf(id)));
    }
    // Heroes beyond the fifth have no place and aren't counted: seven in the list give 5, three
    // give 3.
    return std::min(int(heroes.size()), kPlaces);
}
