#pragma once

#include <functional>

#include "engine/Text.h"
#include "tables/GoodsItem.h"
#include "ui/Pictures.h"

class HeroData;
class PB_Reward;
struct EquipItem;
struct HeroSparInstanceData;

// The square icon of whatever can be won, paid, worn or fought. A tap explains it. For the usual cases there
// are shorter calls in ui/IconRows.h.
class WidgetItemIconEx : public engine::ImageView {
public:
    enum eIconSize { Small = 0, Medium = 1, Large = 2 };  // 72, 90, 108 points
    // Which numbers it shows; what has a level shows that with Numbers.
    enum eIconStyle { NoNumbers = 0, OwnedAndNeeded = 1, Numbers = 2 };
    enum eInfoType { OpensTip = 0, OpensSources = 1, NoInfo = 2 };  // on a tap

    static WidgetItemIconEx* create(int size, int style, int info) {
        return engine::make<WidgetItemIconEx>(size, style, info);
    }
    bool init(int size, int style, int info);

    // By kind (GoodsType) and id. `extra` is the level where a kind has one. The picture stays as it is for
    // -1 and -1, and for kinds without a picture.
    void setItemContent(long long id, long long kind, long long amount, long long extra);
    void setItemContent(const GoodsItem& goods);
    void setItemContent(const PB_Reward& reward);
    void setItemContent(const ItemData* item, long long amount);  // -1: what the player has
    void setItemContent(const EquipData* equip);
    void setItemContent(const EquipItem* equip);
    void setItemContent(const HeroSparData* spar);
    void setItemContent(const HeroSparInstanceData* spar);
    void setItemContent(const HeroItemData* hero);
    void setItemContent(const HeroItemData* hero, int level);
    void setItemContent(const HeroData* hero);
    void setItemContent(const MonsterItemData* monster);
    void setRoleContent(int roleType, int awakeLevel);  // a player's portrait

    // Instead of what a tap does otherwise.
    void setClickCallBack(std::function<void()> action) { m_onClick = std::move(action); }
    // For icons that open the item's sources: whether these are links, and whether a link leads back.
    void setIsAllowLink(bool allow) { m_allowLink = allow; }
    void setIsLinkNotBack(bool notBack) { m_linkNotBack = notBack; }

    void setDoubleEnabled(const bool& enabled) { m_double->setVisible(enabled); }  // "x2" in the corner
    void checkItemAmoutEnough();  // the number of an item turns red when the player has less

private:
    struct Plate {
        engine::Ref<engine::ImageView> view;
        engine::Ref<engine::Text> text;
    };
    engine::ImageView* addLayer(const std::string& picture, int order);
    Plate addPlate(engine::Vec2 anchor, int order);
    void show(long long kind, long long id, long long amount, long long extra, const IconLook& look);
    void showNumbers();
    void write(const Plate& plate, const std::string& number, float sink);
    void showRefineMarks(int refineLevel);
    void onClick();

    int m_size = 0;
    int m_style = 0;
    int m_info = 0;
    long long m_kind = -1;
    long long m_id = 0;
    long long m_amount = 0;
    long long m_extra = 0;
    bool m_allowLink = true;
    bool m_linkNotBack = false;
    std::function<void()> m_onClick;

    engine::Ref<engine::ImageView> m_picture;
    engine::Ref<engine::ImageView> m_border;
    engine::Ref<engine::ImageView> m_double;
    Plate m_level;
    Plate m_count;
    float m_plateWidth = 0;
    engine::Ref<engine::Node> m_refineMarks;
    engine::Ref<engine::Node> m_effects;
};
