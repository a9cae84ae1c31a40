/*
 * Makes the badges and icons that corps windows put into their placeholder widgets. Badges are a
 * picture cut to a mask in a render texture; heroes and items use the icon widgets that exist for
 * them. The functions for badges and heroes replace what the place held, while the one for items
 * adds to it.
 */
#include "ui/CorpsIcons.h"

#include "engine/DrawNodes.h"
#include "state/CorpsDataManager.h"
#include "state/HeroData.h"
#include "tables/RoleTable.h"
#include "ui/WidgetBagItemIcon.h"
#include "ui/WidgetItemIconEx.h"

using namespace engine;

// Only adds; callers that want to replace something clear the place first.
static Node* addToMiddle(Widget* place, Node* icon, float scale) {
    icon->setPosition(place->getMiddle());
    icon->setScale(scale);
    place->addChild(icon);
    return icon;
}

Sprite* BlendSprite(const std::string& picture, const std::string& mask) {
    Sprite *content = Sprite::create(picture), *shape = Sprite::create(mask);
    if (!content || !shape) return nullptr;
    const Size size = content->getContentSize();
    Ref<RenderTexture> texture = RenderTexture::create(int(size.width), int(size.height));
    if (!texture) return nullptr;
    // Both are centred on the picture, whose size the texture has, so the mask lies over its
    // middle.
    for (Sprite* sprite : {content, shape})
        sprite->setPosition(content->getMiddle());
    // The mask is copied as it is, alpha included. The picture is then added, weighted by the
    // alpha found there: where the mask has alpha 0 nothing of it appears, at 0.5 half of its
    // colour is added. The mask's own colour stays underneath, and the order of drawing matters.
    shape->setBlend({BlendFactor::One, BlendFactor::Zero});
    content->setBlend({BlendFactor::DstAlpha, BlendFactor::One});
    // Drawing waits until the pictures are loaded, which may be after this function has returned.
    // The references keep the texture and both sprites alive until then.
    TextureCache::get().whenComplete([texture, shape = Ref<Sprite>(shape), content = Ref<Sprite>(content)] {
        texture->begin({0, 0, 0, 0});
        texture->draw(shape);
        texture->draw(content);
        texture->end();
    });
    Sprite* result = Sprite::createWithTexture(texture->getTexture());
    result->setContentSize(shape->getContentSize());
    result->setFlipY(true);  // what was drawn into a texture is upside down
    return result;
}

Sprite* BlendSprite(int iconTemplateId, const std::string& mask) {
    return BlendSprite(CorpsDataManager::GetCorpsIconPathByTemplateId(iconTemplateId), mask);
}

bool showBadge(Widget* place, int iconTemplateId) {
    // Cleared before the badge is made, so a missing icon leaves the place empty.
    place->removeAllChildren();
    Sprite* badge = BlendSprite(iconTemplateId, "ql_resource/image/diban_juntuan_06_2.png");
    if (!badge) return false;
    addToMiddle(place, badge, 1);
    return true;
}

Node* showHeroIcon(Widget* place, int heroTemplateId, int level, int star, float scale) {
    // A hero made up for the icon, with only the model, level and stars set.
    HeroData hero;
    hero.setHeroModel(heroTemplateId);
    hero.SetProperty(HeroProperty::Level, float(level));
    hero.SetProperty(HeroProperty::StarLevel, float(star));
    place->removeAllChildren();
    return addToMiddle(place, WidgetBagItemIcon::create(&hero, WidgetBagItemIcon::Medium), scale);
}

Node* getHeroIcon(Widget* place, int roleType, int level, int star, float scale) {
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(roleType, 0);
    // For an unknown role the place keeps what it had, since it is cleared only in showHeroIcon.
    return role ? showHeroIcon(place, role->m_nHeroId, level, star, scale) : nullptr;
}

// The place is not cleared, so calling this twice leaves two icons on top of each other.
void getItemIcon(Widget* place, int type, int id, int count, float scale) {
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, WidgetItemIconEx::Numbers,
                                          WidgetItemIconEx::OpensTip);
    icon->setItemContent(id, type, count, -1);
    icon->setTouchEnabled(true);
    addToMiddle(place, icon, scale);
}
