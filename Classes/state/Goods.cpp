#include "state/Goods.h"

GoodsItem toGoods(const PB_Reward& reward) {
    return {reward.type(), reward.rewardvalue(), reward.amount()};
}

std::vector<GoodsItem> toGoods(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards) {
    std::vector<GoodsItem> goods;
    for (const PB_Reward& reward : rewards)
        goods.push_back(toGoods(reward));
    return goods;
}
