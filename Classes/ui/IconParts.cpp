/*
 * Picks the pictures that item icons share and makes the effects that lie over them. The picture
 * functions are plain lookups. For effects, a caller makes one node with addIconEffects and passes
 * it to showItemEffect or showQualityEffect; both empty the node first, so a later call replaces
 * what an earlier one showed.
 */
#include "ui/IconParts.h"

#include "state/Goods.h"
#include "ui/AnimationEx.h"

using engine::Node;

const char* iconMask(int size) {
    static const char* const masks[] = {"ql_resource/image/widgeticon/mask_72.png",
                                        "ql_resource/image/widgeticon/mask_90.png",
                                        "ql_resource/image/widgeticon/mask_108.png"};
    // The size is the index itself and is not checked here: it must be 0, 1 or 2.
    return masks[size];
}

const char* unknownPicture(int size) {
    static const char* const pictures[] = {"ql_resource/image/common/tubiao_weizhi_78.png",
                                           "ql_resource/image/common/tubiao_weizhi_90.png",
                                           "ql_resource/image/common/tubiao_weizhi_108.png"};
    return pictures[size];
}

const char* currencyPicture(int kind) {
    switch (kind) {
        case GoodsType::Gold:
            return "ql_resource/image/common/tubiao_jinbi.png";
        case GoodsType::GoldIngot:
            return "ql_resource/image/common/tubiao_zuanshi.png";
        case GoodsType::Exp:
        case GoodsType::HeroExp:
            return "ql_resource/image/common/tubiao_exp.png";
        case GoodsType::SparEnergy:
            return "ql_resource/image/common/tubiao_sparenergy.png";
        case GoodsType::ExpeditionCoin:
            return "ql_resource/image/common/tubiao_yiji.png";
        case GoodsType::Energy:
            return "ql_resource/image/common/tubiao_tili.png";
        case GoodsType::HeroCoin:
            return "ql_resource/image/common/tubiao_linghunnengliang.png";
        case GoodsType::WantedCoin:
            return "ql_resource/image/common/tubiao_xuanshangrenwu.png";
        case GoodsType::CorpsCoin:
            return "ql_resource/image/common/tubiao_juntuanbi.png";
    }
    return nullptr;
}

Node* addIconEffects(Node* icon, int size) {
    Node* effects = Node::create();
    effects->setPosition(icon->getMiddle());
    // The node is scaled, not an effect, so whatever is put into it later is enlarged too.
    if (size == 1) effects->setScale(1.191f);
    icon->addChild(effects, 7);
    return effects;
}

void showItemEffect(Node* effects, int itemId) {
    static const std::map<int, int> sparkling = {{2202, 1184}, {2203, 1185}, {2212, 1186}, {2213, 1187}};
    effects->removeAllChildren();
    auto effect = sparkling.find(itemId);
    // The node is already empty here, so an icon reused for another item keeps no old sparkle.
    if (effect == sparkling.end()) return;
    if (Node* body = CreateEffectBody(effect->second)) effects->addChild(body);
}

void showQualityEffect(Node* effects, int quality) {
    effects->removeAllChildren();
    if (quality != 4 && quality != 5) return;
    engine::Action* play = nullptr;
    // The action comes back through the pointer. It may stay null; then the body is shown without
    // running one.
    Node* body = CreateEffectBody(quality == 4 ? 1155 : 1156, false, &play);
    if (!body) return;
    effects->addChild(body);
    if (play) body->runAction(play);
}
