/*
 * Writes under the icons of a stage's drops how many of the linked thing the player still lacks.
 * Notes are found again by their child name, so a repeated call replaces them instead of piling
 * them up.
 */
#include "windows/adventure/StageDrops.h"

#include <algorithm>

#include "engine/Text.h"
#include "state/Goods.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "tables/ItemTables.h"

using namespace engine;

void markWantedDrops(const std::vector<StageDrop>& drops) {
    enum TextId { kBehindMissing = 159, kMissing = 163, kEnough = 164 };
    constexpr int kAnyNumber = 99123456;
    const char* const kNote = "count_need_name";
    for (const StageDrop& drop : drops)
        drop.place->removeChildByName(kNote);
    // The old notes are gone by now, so they also vanish once the player is no longer on a link.
    if (!LinkToSystem::m_pMySelf->isLinkState(LinkToSystem::kLinkWindow)) return;
    int kind = 0, id = 0, count = 0;
    LinkToSystem::m_pMySelf->getLinkItemData(kind, id, count);
    if (count == kAnyNumber) return;
    for (const StageDrop& drop : drops) {
        if (drop.goods.m_nType != kind || drop.goods.m_llValue != id) continue;
        // Only items are counted: 10 needed and 4 owned gives 6, in red. Goods of another kind get
        // 0 and so read as enough.
        const int64_t missing =
            kind == GoodsType::Item ? count - ItemDataManager::m_pMySelf->GetItemAmount(id) : 0;
        Text* note =
            Text::create(missing > 0 ? langText(kMissing) + std::to_string(missing) + langText(kBehindMissing)
                                     : langText(kEnough),
                         "", 18);
        note->setName(kNote);
        note->setColor(missing > 0 ? Color3B(255, 0, 0) : Color3B(36, 224, 244));
        const Size place = drop.place->getContentSize();
        note->setPosition(place.width / 2, place.height / 2 - 55);
        drop.place->addChild(note);
    }
}
