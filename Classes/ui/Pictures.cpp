/*
 * Turns numbers and table rows into the paths of shared pictures. Border names are put together
 * from a colour and a size, while professions and equipment types are looked up in lists. The
 * lookOf overloads bring five kinds of table rows to the same pair of picture and quality. For
 * heroes and monsters the picture comes by way of the avatar table.
 */
#include "ui/Pictures.h"

#include "state/LocalPlayerDataManager.h"
#include "tables/EquipTables.h"
#include "tables/HeroTables.h"
#include "tables/ItemTables.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "tables/RoleTable.h"

const char* const s_pszItemBkg[3] = {"ql_resource/image/widgeticon/dikuang_item_equip_72.png",
                                     "ql_resource/image/widgeticon/dikuang_item_equip_90.png",
                                     "ql_resource/image/widgeticon/dikuang_item_equip_108.png"};

// Nothing guards the index here or in s_pszItemBkg, so a caller must stay within the array. New
// currencies need two entries, since the small picture is found one after the large: 8 is energy,
// 9 the same in small.
const char* const g_szMoneyIcon[18] = {
    "ql_resource/image/money/icon_jinbi.png",   "ql_resource/image/money/icon_jinbi_2.png",
    "ql_resource/image/money/icon_zuanshi.png", "ql_resource/image/money/icon_zuanshi_2.png",
    "ql_resource/image/money/icon_jjc_hz.png",  "ql_resource/image/money/icon_jjc_hz_2.png.png",
    "ql_resource/image/money/icon_jjc_jf.png",  "ql_resource/image/money/icon_jjc_jf_2.png",
    "ql_resource/image/money/icon_tili.png",    "ql_resource/image/money/icon_tili_2.png",
    "ql_resource/image/money/icon_yiji.png",    "ql_resource/image/money/icon_yiji_2.png",
    "ql_resource/image/money/icon_yixi.png",    "ql_resource/image/money/icon_yixi_2.png",
    "ql_resource/image/money/icon_jt.png",      "ql_resource/image/money/icon_jt_2.png",
    "ql_resource/image/money/icon_xs.png",      "ql_resource/image/money/icon_xs_2.png"};

std::string qualityBorder(int quality, int iconSize) {
    static const char* const colors[] = {"bai", "bai", "lv", "lan", "zi", "cheng", "cheng1", "cheng2"};
    static const char* const sizes[] = {"72", "90", "108"};
    // Both numbers are clamped, so quality 9 at size 1 gives frame_cheng2_90.png. The limits 7 and
    // 2 are the last indices of the two lists and must grow with them.
    return std::string("ql_resource/image/widgeticon/frame_") + colors[std::clamp(quality, 0, 7)] + "_" +
           sizes[std::clamp(iconSize, 0, 2)] + ".png";
}

std::string professionIcon(int profession) {
    static const char* const icons[] = {
        "ql_resource/image/common/tubiao-zhanshi.png", "ql_resource/image/common/tubiao-cike.png",
        "ql_resource/image/common/tubiao-sheshou.png", "ql_resource/image/common/tubiao-junshi.png",
        "ql_resource/image/common/tubiao-fuzhu.png"};
    // The numbers start at 1 and the list at 0: profession 1 reads icons[0], while 0 and 6 give
    // the empty name.
    return profession >= 1 && profession <= 5 ? icons[profession - 1] : "";
}

std::string equipTypeIcon(int type) {
    static const char* const icons[] = {"ql_resource/image/common/equip_type_icon_wuqi.png",
                                        "ql_resource/image/common/equip_type_icon_hujia.png",
                                        "ql_resource/image/common/equip_type_icon_xuezi.png",
                                        "ql_resource/image/common/equip_type_icon_hushou.png",
                                        "ql_resource/image/common/equip_type_icon_xianliang.png",
                                        "ql_resource/image/common/equip_type_icon_jiezi.png"};
    // Counted from 1 as well, so type 6 reads the last entry and 7 gives the empty name.
    return type >= 1 && type <= 6 ? icons[type - 1] : "";
}

static std::string pictureOfAvatar(int avatarId) {
    const AvatarData* avatar = TDataManager<AvatarData>::m_pMySelf->GetDataByID(avatarId);
    // An id that the table lacks gives an empty picture; the caller's quality is still filled in.
    return avatar ? avatar->m_strIcon : "";
}

IconLook lookOf(const ItemData& item) {
    int roleType = localPlayer().GetPlayerType();
    // The row for awakening level 0 decides, whatever level the player has reached.
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(roleType, 0);
    // Without a row for the role isFirst is false, so the item shows m_strIcon2, as it does for
    // each icon set but 1.
    bool isFirst = role && role->m_nIconSet == 1;
    return {isFirst ? item.m_strIcon : item.m_strIcon2, item.m_nQuality};
}

IconLook lookOf(const EquipData& equip) {
    return {equip.m_strIcon, equip.m_nQuality};
}

IconLook lookOf(const HeroSparData& spar) {
    return {spar.m_strIcon, spar.m_nQuality};
}

IconLook lookOf(const HeroItemData& hero) {
    return {pictureOfAvatar(hero.m_nAvatarId), hero.m_nQuality};
}

IconLook lookOf(const MonsterItemData& monster) {
    return {pictureOfAvatar(monster.m_nAvatarId), monster.m_nQuality};
}
