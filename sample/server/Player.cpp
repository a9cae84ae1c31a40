#include "sample/server/Player.h"

#include <cmath>

long long Player::amountOf(PB_RoleProperty::PB_RolePropertyType type) const {
    for (const PB_RoleProperty& property : record.roleproperties())
        if (property.type() == type) return property.value();
    return 0;
}

void Player::change(PB_RoleProperty::PB_RolePropertyType type, long long difference, Properties* changed) {
    PB_RoleProperty* found = nullptr;
    for (PB_RoleProperty& property : *record.mutable_roleproperties())
        if (property.type() == type) found = &property;
    if (!found) found = record.add_roleproperties();
    found->set_type(type);
    found->set_value(found->value() + difference);
    *changed->Add() = *found;

    // As hero_level_up and role_upgrade of the sample package have it.
    long long needed = type == PB_RoleProperty::exp ? amountOf(PB_RoleProperty::max_exp) : 0;
    if (needed == 0 || found->value() < needed) return;
    long long level = amountOf(PB_RoleProperty::level) + 1;
    change(PB_RoleProperty::level, 1, changed);
    change(PB_RoleProperty::max_exp, std::llround(3 * std::pow(level, 1.75) + 2) * 10 - needed, changed);
    change(PB_RoleProperty::energy, 20, changed);
    change(PB_RoleProperty::exp, -needed, changed);
}

bool Player::pay(PB_RoleProperty::PB_RolePropertyType type, long long price, Properties* changed) {
    if (amountOf(type) < price) {
        refusal = "You can't pay for that.";
        return false;
    }
    change(type, -price, changed);
    return true;
}

PB_Item Player::changeItem(int templateId, int difference) {
    PB_Item* found = nullptr;
    for (PB_Item& item : *record.mutable_itembag())
        if (item.templateid() == templateId) found = &item;
    if (!found) found = record.add_itembag();
    found->set_templateid(templateId);
    found->set_amount(std::max(0, found->amount() + difference));
    return *found;
}

void Player::give(const PB_Reward& reward, PB_RewardsResult* result) {
    static const std::map<int, PB_RoleProperty::PB_RolePropertyType> coins = {
        {PB_Reward::gold, PB_RoleProperty::gold},
        {PB_Reward::gold_ingot, PB_RoleProperty::gold_ingot},
        {PB_Reward::exp, PB_RoleProperty::exp},
        {PB_Reward::spar_energy, PB_RoleProperty::spar_energy},
        {PB_Reward::expedition_coin, PB_RoleProperty::expedition_coin},
        {PB_Reward::energy, PB_RoleProperty::energy},
        {PB_Reward::courage_medal, PB_RoleProperty::courage_medal},
        {PB_Reward::hero_coin, PB_RoleProperty::hero_coin},
        {PB_Reward::wanted_coin, PB_RoleProperty::wanted_coin},
        {PB_Reward::army_group_coin, PB_RoleProperty::army_group_coin},
    };
    if (reward.type() == PB_Reward::item)
        *result->add_addeditems() = changeItem(reward.rewardvalue(), reward.amount());
    else if (coins.count(reward.type()))
        change(coins.at(reward.type()), reward.amount(), result->mutable_roleproperties());
}
