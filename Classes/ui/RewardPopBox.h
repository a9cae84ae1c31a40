#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protobuf/RepeatedPtrField.h"
#include "tables/GoodsItem.h"
#include "ui/Form.h"
#include "ui/Words.h"

class PB_Reward;

namespace RewardGetState {
enum eRewardGetState { NotYet = 0, Ready = 1, NoButton = 2 };
}

// Shows what can be won, with a button to take it. A touch beside the button closes it.
class RewardPopBox : public engine::Node, public Form {
public:
    // Without a title it is called "Rewards". onGet sends the request; the box closes by itself.
    static void DoModal(const std::vector<GoodsItem>& rewards, const Words& title,
                        RewardGetState::eRewardGetState state, std::function<void()> onGet = nullptr);
    static void DoModal(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards, const Words& title,
                        RewardGetState::eRewardGetState state, std::function<void()> onGet = nullptr);
    static void DoModal(const PB_Reward& reward, const Words& title, RewardGetState::eRewardGetState state,
                        std::function<void()> onGet = nullptr);

    bool init() override;

private:
    void showRewards(const std::vector<GoodsItem>& rewards);
    void appear();
    void Hide();

    static engine::Weak<RewardPopBox> ms_pInstance;  // while it is shown
    std::function<void()> m_onGet;
};
