/*
 * Turns the rewards of server messages into GoodsItem, field by field and in their order, and
 * sorts out the reward types that icons can't show.
 */
#include "state/Goods.h"

#include "records/Common.pb.h"

GoodsItem toGoods(const PB_Reward& reward) {
    return {reward.type(), reward.rewardvalue(), reward.amount()};
}

std::vector<GoodsItem> toGoods(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards) {
    std::vector<GoodsItem> goods;
    for (const PB_Reward& reward : rewards)
        goods.push_back(toGoods(reward));
    return goods;
}

int PBType2UIType(int type) {
    // For example 6 stays 6, while 12 gives -1.
    bool hasPicture = type >= GoodsType::Gold && type <= GoodsType::CorpsCoin && type != GoodsType::HeroExp &&
                      type != GoodsType::Energy && type != GoodsType::CourageMedal;
    return hasPicture ? type : -1;
}
