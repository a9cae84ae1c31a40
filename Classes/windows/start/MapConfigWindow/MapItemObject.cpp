/*
 * Builds one placed thing and keeps the bond between buildings and the plain monsters on them.
 * init() makes either a monster's figure or an effect's body and hangs it under this image. The
 * bond has two sides, the monster's m_pOwner and the building's m_standing; addStandMonster ties
 * both and removeFromOwner unties both, so callers should go through these two. The figure is
 * ticked and ended from here.
 */
#include "windows/start/MapConfigWindow/MapItemObject.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Log.h"
#include "logic/fighters/FighterFactory.h"
#include "logic/fighters/FighterObject.h"
#include "tables/MonsterTables.h"
#include "ui/AnimationEx.h"
#include "ui/WidgetTip.h"

using engine::Vec2;

static void refuse() {
    WidgetTip::ShowTip("error");
}

// Fighter kinds 2, 3 and 4 all count as buildings. A kind not listed gets NoSubType, the value
// effects keep, and so can neither stand on a building nor carry anyone.
static int subTypeOf(const MonsterItemData& monster) {
    switch (monster.m_nFighterKind) {
        case 1:
            return MapItemObject::PlainMonster;
        case 2:
        case 3:
        case 4:
            return MapItemObject::Building;
        case 5:
            return MapItemObject::Bucket;
        case 6:
            return MapItemObject::Protected;
        default:
            return MapItemObject::NoSubType;
    }
}

// Defaulted here and not in the header, which only declares FighterObject; the reference to it is
// made and released where the type is complete.
MapItemObject::MapItemObject() = default;
MapItemObject::~MapItemObject() = default;

bool MapItemObject::init(int templateId, int mapItemType) {
    if (!ImageView::init()) return false;
    // Both are set before the branches below, which read them.
    m_nTemplateId = templateId;
    m_nMapItemType = mapItemType;
    loadTexture("ql_resource/image/mapconfig/heise.png");
    // The position is that of the feet: the middle of the lower edge.
    setAnchorPoint({0.5f, 0});
    if (mapItemType == Monster) return addMonster();
    addEffect();
    return true;
}

bool MapItemObject::addMonster() {
    const MonsterItemData* row = MonsterDataManager::m_pMySelf->GetDataById(m_nTemplateId);
    m_pFighter = FighterFactory::CreateMonster(m_nTemplateId, -1);
    // Failing here makes create() return null, so no item stands on the map without a figure.
    if (!row || !m_pFighter) return false;
    m_nSubItemType = subTypeOf(*row);
    m_pFighter->SetScene(nullptr);
    m_pFighter->setPosition(Vec2());
    addChild(m_pFighter, 1);  // before the sign of the selected one
    return true;
}

void MapItemObject::addEffect() {
    // Stays null when the effect has no sequence to run; the body is then shown as it is.
    engine::Action* sequence = nullptr;
    if (engine::Node* body = CreateEffectBody(m_nTemplateId, false, &sequence)) {
        addChild(body, 1);
        // An effect of the map repeats for as long as it stands there, one of the scene plays
        // once.
        if (sequence && m_nMapItemType == MapEffect)
            body->runAction(engine::repeatForever(sequence));
        else if (sequence)
            body->runAction(sequence);
    }
    // Only map effects have layers, so only they get the button and the number.
    if (m_nMapItemType != MapEffect) return;
    engine::Text* change = addLabel("ChangeLayer", {80, 120});
    change->setTouchEnabled(true);
    change->setTouchHandler([this](Widget*, engine::TouchPhase phase) {
        if (phase == engine::TouchPhase::Ended && m_changeLayer) m_changeLayer(this);
    });
    // Starts as "0" to agree with m_nLayerId.
    m_pLayerLabel = addLabel("0", {-80, 120});
}

engine::Text* MapItemObject::addLabel(const char* text, Vec2 position) {
    constexpr float kSize = 20;
    auto* label = engine::Text::create(text, "", kSize);
    label->setPosition(position);
    addChild(label, 1);
    return label;
}

void MapItemObject::setLayerId(int id) {
    m_nLayerId = id;
    // Monsters and scene effects have no such label.
    if (m_pLayerLabel) m_pLayerLabel->setString(std::to_string(id));
}

// --- Who stands on a building ---

MapItemObject* MapItemObject::getOwner() const {
    // Asking anything but a plain monster shows the error tip, so callers look at the sub type
    // first.
    if (m_nSubItemType == PlainMonster) return m_pOwner;
    refuse();
    return nullptr;
}

void MapItemObject::setOwner(MapItemObject* building) {
    // Sets the monster's side only, and won't replace an owner: a monster has to leave one
    // building before it stands on another.
    if (m_nSubItemType != PlainMonster || m_pOwner) return refuse();
    m_pOwner = building;
}

void MapItemObject::addStandMonster(MapItemObject* monster) {
    // Everything that setOwner would refuse is ruled out beforehand, so the two sides can't come
    // apart between the next two steps.
    if (m_nSubItemType != Building || !monster || monster->m_nSubItemType != PlainMonster ||
        monster->m_pOwner)
        return refuse();
    monster->setOwner(this);
    m_standing.push_back(monster);
}

void MapItemObject::removeStandMonset(MapItemObject* monster) {
    if (m_nSubItemType != Building || !monster || !monster->m_pOwner) return refuse();
    const auto found = std::find(m_standing.begin(), m_standing.end(), monster);
    // Takes it off the building's list only; the monster's own pointer is cleared by
    // removeFromOwner.
    if (found != m_standing.end()) m_standing.erase(found);
}

void MapItemObject::removeFromOwner() {
    if (m_nSubItemType != PlainMonster || !m_pOwner) return refuse();
    // The owner is cleared last, because removeStandMonset refuses a monster that has none.
    m_pOwner->removeStandMonset(this);
    m_pOwner = nullptr;
}

void MapItemObject::removeAllStandMonset() {
    if (m_nSubItemType != Building) return refuse();
    // Each call erases the last entry from this same list, so the loop asks for the end anew
    // instead of walking with an iterator.
    while (!m_standing.empty())
        m_standing.back()->removeFromOwner();
}

// --- Life ---

void MapItemObject::changeTemplateId(int templateId) {
    if (templateId == m_nTemplateId) return;
    if (m_nMapItemType != Monster) {
        engine::log("the m_nMapItemType is not TEMPMAPITEM_MONSTER");
        return;
    }
    const MonsterDataManager& monsters = *MonsterDataManager::m_pMySelf;
    const MonsterItemData* before = monsters.GetDataById(m_nTemplateId);
    const MonsterItemData* after = monsters.GetDataById(templateId);
    // The same kind means the same sub type, so m_nSubItemType and the bonds stay right without
    // being worked out again.
    if (!before || !after || before->m_nFighterKind != after->m_nFighterKind) {
        engine::log("the m_nMonsterType is not same");
        return;
    }
    m_nTemplateId = templateId;
    if (m_pFighter) m_pFighter->ChangeAvatar(after->m_nAvatarId);
}

void MapItemObject::Tick() {
    if (m_pFighter) m_pFighter->Tick();
}

// Nobody else knows the figure, so nobody else would end it.
void MapItemObject::endFighter() {
    if (!m_pFighter) return;
    m_pFighter->SetIsValid(false);
    m_pFighter->Destroy();
    // Cleared so that a second call, by Destroy after setIsValid for instance, does nothing.
    m_pFighter = nullptr;
}

// Ends the figure and everything that runs on the item, but doesn't take it out of its parent.
void MapItemObject::Destroy() {
    endFighter();
    setVisible(false);
    stopAllActions();
    unscheduleAll();
}

void MapItemObject::setIsValid(bool) {
    // Does nothing for an item that isn't running. Actions and schedules are left alone, unlike in
    // Destroy.
    if (!isRunning()) return;
    endFighter();
    setVisible(false);
}
