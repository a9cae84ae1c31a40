/*
 * Sets up a battle against a list of rivals and perhaps a boss, all taken from the current mode.
 * LoadHeroData creates the rivals, then the boss, then the player's party, and notes the object
 * ids of the opponents by template. OnEnter starts the fight unless the mode has an opening event,
 * which is pushed instead.
 */
#include "logic/scenes/ArenaScene.h"

#include "engine/Log.h"
#include "logic/fighters/FighterFactory.h"
#include "logic/scenes/ArenaSceneLogic.h"
#include "state/RivalHeroes.h"
#include "systems/EventSystem.h"

static constexpr size_t kMostRivals = 12;

SceneLogic* ArenaScene::AddSceneLogic() {
    return new ArenaSceneLogic(this);
}

std::vector<ArenaHero> ArenaScene::getRivals() const {
    std::vector<ArenaHero> rivals = mode().rivals ? mode().rivals() : std::vector<ArenaHero>();
    if (rivals.size() > kMostRivals) {
        // Only the first twelve are kept, in the order in which the mode gives them.
        engine::log("%zu rivals are too many for a battle", rivals.size());
        rivals.resize(kMostRivals);
    }
    return rivals;
}

int64_t ArenaScene::GetObjIdByTemplateId(int templateId, size_t which) const {
    const auto kind = m_TemplateObjectMap.find(templateId);
    // Ids stand in order of creation: if the first and fourth rivals share a template, which = 1
    // finds the fourth. 0 means there is none.
    return kind != m_TemplateObjectMap.end() && which < kind->second.size() ? kind->second[which] : 0;
}

void ArenaScene::LoadHeroData() {
    // Loading again must not leave ids of earlier fighters in front of the new ones.
    m_TemplateObjectMap.clear();
    loadRivals();
    if (const FighterObject* boss = loadBoss())
        m_TemplateObjectMap[boss->m_Prop.m_nTemplateId].push_back(boss->GetObjectId());
    loadParty();
}

void ArenaScene::loadRivals() {
    const std::vector<ArenaHero> rivals = getRivals();
    const BattleMode::Places places = mode().rivalPlaces ? mode().rivalPlaces() : BattleMode::Places();
    for (size_t i = 0; i < rivals.size(); ++i) {
        FighterObject* rival = FighterFactory::CreateFighter(rivals[i]);
        if (!rival) continue;
        // Places go by the index in the list, so a rival that couldn't be created doesn't shift
        // the others.
        const auto place = places.find(int64_t(i));
        if (place != places.end()) rival->setPosition(place->second);
        m_TemplateObjectMap[rivals[i].m_nTemplateId].push_back(rival->GetObjectId());
        for (const auto& [property, share] : mode().rivalShares)
            rival->ScaleCommonProp(property, share);
    }
}

void ArenaScene::OnEnter() {
    ModeScene::OnEnter();
    if (mode().opening)
        EventSystem::m_pMySelf->PushEvent(mode().opening);
    else
        FightBegin();
}

BossTopBar* ArenaScene::addBossTopBar(int64_t fighterId) {
    BossTopBar* bar = ModeScene::addBossTopBar(fighterId);
    if (!bar) return nullptr;
    bar->setPosition(650, 560);
    bar->setVisible(true);
    return bar;
}

void ArenaScene::DeadCallFun(int64_t fighterId) {
    ModeScene::DeadCallFun(fighterId);
    removeBossTopBar(fighterId);
}
