/*
 * Keeps one account's state: the replies that he sees again, his properties, items and rewards.
 * Replies are read from text files through findPanel, which lets fillIn replace the marks before
 * parsing, and are then kept until they are reset. Rewards enter through give, which sends coins
 * to change, experience to learn and the rest to his bags. Each change of a property goes into the
 * record first and then into the list that the reply brings, where a later value replaces an
 * earlier one.
 */
#include "sample/server/Player.h"

#include <google/protobuf/text_format.h>

#include <algorithm>

#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "protobuf/Opcodes.h"
#include "records/Rewards.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Heroes.h"
#include "sample/server/Tables.h"

// The false lets a caller refuse and return in one statement, as pay does. A later refusal
// replaces an earlier one.
bool Player::refuse(const std::string& text) {
    refusal = text;
    return false;
}

// Marks are filled in when the file is read, so times and names in a kept panel stand still until
// resetPanel, which also ends the life of the message behind the pointer. An opcode that
// findOpcode doesn't know gives null even with `make`, so panel must be used with known ones.
google::protobuf::Message* Player::findPanel(unsigned opcode, int kind, bool make) {
    auto known = m_panels.find({opcode, kind});
    if (known != m_panels.end()) return known->second.get();
    const OpcodeInfo* info = findOpcode(opcode);
    if (!info) return nullptr;
    // Kind 0 has no suffix: 22502 alone is "22502.txt".
    const std::string name = std::to_string(opcode) + (kind ? "-" + std::to_string(kind) : "") + ".txt";
    std::optional<std::string> text;
    if (server == kBeginners) text = engine::Files::get().read(folder + "replies/beginner/" + name);
    // The common text steps in when the beginners' one can't be read, but not when it is damaged.
    if (!text) text = engine::Files::get().read(folder + "replies/" + name);
    std::unique_ptr<google::protobuf::Message> message(info->prototype->New());
    const bool isRead = text && google::protobuf::TextFormat::ParseFromString(fillIn(*text), message.get());
    if (text && !isRead) engine::log("%s is damaged", name.c_str());
    if (!isRead && !make) return nullptr;
    // A parse that fails halfway can leave fields behind.
    if (!isRead) message->Clear();
    return (m_panels[{opcode, kind}] = std::move(message)).get();
}

// Makes a string for protobuf's text format. Without the escapes, a quote in a name would end the
// string early and damage the whole reply. A quote becomes \042: always three octal digits, so
// that a digit after it isn't taken for part of the code. Bytes from 128 up pass unchanged, which
// keeps UTF-8 whole.
static std::string quoted(const std::string& text) {
    std::string result = "\"";
    for (unsigned char letter : text) {
        char code[5];
        std::snprintf(code, sizeof code, "\\%03o", letter);
        result +=
            letter == '"' || letter == '\\' || letter < ' ' ? std::string(code) : std::string(1, letter);
    }
    return result + "\"";
}

std::string Player::fillIn(const std::string& text) const {
    const int firstDay = dayOfWeek(*this) - days;  // whenever events begin anew, he is on it again
    const std::pair<const char*, std::string> marks[] = {
        {"me", std::to_string(record.playerid())},
        {"name", quoted(record.name())},
        {"level", std::to_string(amountOf(PB_RoleProperty::level))},
        {"power", std::to_string(amountOf(PB_RoleProperty::fighting))},
        {"type", std::to_string(record.roletype())},
        {"day", std::to_string(firstDay)},
        {"week", std::to_string((nextTime(0) + (7 - firstDay) * 86400LL) * 1000)},
    };
    std::string result;
    size_t done = 0;
    for (size_t open; (open = text.find('{', done)) != text.npos;) {
        result.append(text, done, open - done);
        done = open;
        for (auto& [mark, value] : marks) {
            const std::string whole = std::string("{") + mark + "}";
            if (text.compare(open, whole.size(), whole) != 0) continue;
            result += value;
            done = open + whole.size();
        }
        int hour = 0, minute = 0, length = 0;
        // The %n isn't counted in the result, so 2 means that both numbers were read; length is
        // then where they end, 6 for "{18:00".
        const bool isTime = std::sscanf(text.c_str() + open, "{%d:%d%n", &hour, &minute, &length) == 2;
        if (isTime || text.compare(open, 4, "{now") == 0) {
            static const std::map<char, long long> units = {{'m', 60}, {'h', 3600}, {'d', 86400}};
            const long long base = isTime ? nextTime(100 * hour + minute) : engine::Clock::seconds();
            char* end = nullptr;
            // In "{18:00+3d}" this reads 3 and stops at the d, which adds 3 * 86400 seconds. With
            // nothing to read, as in "{now}", the amount is 0. A number without a unit adds
            // nothing either.
            const long long amount = std::strtoll(text.c_str() + open + (isTime ? length : 4), &end, 10);
            const long long unit = units.count(*end) ? units.at(*end++) : 0;
            result += std::to_string((base + amount * unit) * 1000);
            done = end - text.c_str() + (*end == '}');
        }
        // No mark stood here: the brace belongs to the text format itself and is copied. Stepping
        // past it also keeps the loop from finding it again forever.
        if (done == open) result += text[done++];
    }
    return result + text.substr(done);
}

long long Player::amountOf(PB_RoleProperty::PB_RolePropertyType type) const {
    for (const PB_RoleProperty& property : record.roleproperties())
        if (property.type() == type) return property.value();
    return 0;
}

// A reply tells every value once, as it is in the end.
static void tell(PB_RoleProperty::PB_RolePropertyType type, long long value, Player::Properties* changed) {
    PB_RoleProperty* told = findIn(changed, &PB_RoleProperty::type, type);
    if (!told) told = changed->Add();
    told->set_type(type);
    told->set_value(value);
}

// A property that he lacks begins at 0. Nothing stops the sum at zero or at a maximum, so callers
// check first, as pay does. Two changes of gold from 10, by 5 and by -2, leave one entry with 13
// in the list.
void Player::change(PB_RoleProperty::PB_RolePropertyType type, long long difference, Properties* changed) {
    PB_RoleProperty* found = nullptr;
    for (PB_RoleProperty& property : *record.mutable_roleproperties())
        if (property.type() == type) found = &property;
    if (!found) found = record.add_roleproperties();
    const long long before = found->value();
    found->set_type(type);
    found->set_value(before + difference);
    tell(type, found->value(), changed);
    if (type == PB_RoleProperty::energy) tellNextEnergy(before, changed);
}

// As long as energy is missing, the next point is on its way.
void Player::tellNextEnergy(long long before, Properties* changed) {
    const long long now = engine::Clock::seconds(), most = amountOf(PB_RoleProperty::max_energy);
    const long long interval = record.logicparam().energyrefreshinterval() / 1000;
    // Growth starts anew when he was full before this change, or when it has never begun. Spending
    // more while a point is under way doesn't delay that point.
    if (before >= most || energySince == 0) energySince = now;
    // Begun at 1000 with an interval of 300 seconds, at 1100 there remain 200 seconds, told as
    // 200000. An overdue point gives 0, and full energy tells no time.
    if (amountOf(PB_RoleProperty::energy) < most && interval > 0)
        tell(PB_RoleProperty::energy_remain_refresh_time, std::max(0LL, energySince + interval - now) * 1000,
             changed);
}

// A better VIP may begin stages anew more often: he can do so today.
void Player::raiseVip(int level, Properties* changed) {
    const int before = int(amountOf(PB_RoleProperty::vip_level));
    // Levels only go up, and one without a row in the table changes nothing.
    if (level <= before || !tableRow("vip", level)) return;
    const auto resets = [](int vip) { return tableRow("vip", vip).number("journeyResetTimes"); };
    // Stages get the difference, so what he has used today stays used: from 2 resets to 5, a stage
    // with 1 left has 4.
    for (PB_JourneyStatusHistory& history : *record.mutable_journeyhistory()->mutable_status())
        for (PB_JourneyStatusData& stage : *history.mutable_datalist())
            stage.set_remainbuytimes(stage.remainbuytimes() + resets(level) - resets(before));
    const long long points = tableRow("vip_upgrade", level).number("exp");
    // Lifts his points to what the level asks for, and leaves them alone if he has more.
    change(PB_RoleProperty::vip_exp, std::max(0LL, points - amountOf(PB_RoleProperty::vip_exp)), changed);
    change(PB_RoleProperty::vip_level, level - before, changed);
}

void Player::learn(int experience, PB_RewardsResult* result) {
    Properties* changed = result->mutable_roleproperties();
    change(PB_RoleProperty::exp, experience, changed);
    // Experience counts within the level, and several levels may come at once. With 80 of 100, a
    // gain of 50 makes 130: 100 are taken off, 30 remain, and max_exp becomes that of the next
    // row.
    while (amountOf(PB_RoleProperty::exp) >= amountOf(PB_RoleProperty::max_exp)) {
        const long long needed = amountOf(PB_RoleProperty::max_exp);
        const TableRow& next = tableRow("role_upgrade", int(amountOf(PB_RoleProperty::level)) + 1);
        if (!next) {  // nobody knows more than that
            // Cuts the surplus, so that he stands exactly at the limit; later gains are cut in the
            // same way.
            change(PB_RoleProperty::exp, needed - amountOf(PB_RoleProperty::exp), changed);
            break;
        }
        change(PB_RoleProperty::exp, -needed, changed);
        change(PB_RoleProperty::level, 1, changed);
        change(PB_RoleProperty::max_exp, next.number("exp") - needed, changed);
        // The limit is raised before the energy is given, because change compares energy with it.
        change(PB_RoleProperty::max_energy, next.number("value") - amountOf(PB_RoleProperty::max_energy),
               changed);
        change(PB_RoleProperty::energy, next.number("energy"), changed);
        change(PB_RoleProperty::gold_ingot, next.number("reward"), changed);
    }
    teachLead(*this, result);
}

// A negative price is refused, as it would give him money. A price of 0 succeeds without an entry
// in the list, and a refused one leaves his amounts untouched.
bool Player::pay(PB_RoleProperty::PB_RolePropertyType type, long long price, Properties* changed) {
    if (price < 0 || amountOf(type) < price) return refuse("You can't pay for that.");
    if (price > 0) change(type, -price, changed);
    if (type == PB_RoleProperty::gold_ingot) spentDiamonds += price;
    return true;
}

int Player::ownedOf(int templateId) const {
    for (const PB_Item& item : record.itembag())
        if (item.templateid() == templateId) return item.amount();
    return 0;
}

// An item used up stays in the bag with amount 0. Taking 5 from 3 also leaves 0 without a
// complaint, so whoever sells or spends asks ownedOf first.
PB_Item Player::changeItem(int templateId, int difference) {
    PB_Item* found = nullptr;
    for (PB_Item& item : *record.mutable_itembag())
        if (item.templateid() == templateId) found = &item;
    if (!found) found = record.add_itembag();
    found->set_templateid(templateId);
    constexpr long long kMost = 1000000000;
    // The sum is made in long long, since two large amounts can exceed an int before the clamp.
    found->set_amount(int(std::clamp((long long)found->amount() + difference, 0LL, kMost)));
    return *found;
}

// The reward's type picks the branch, and a type that none of them knows does nothing. Experience
// isn't among the coins because it has to pass through learn, which may raise his level.
void Player::give(const PB_Reward& reward, PB_RewardsResult* result) {
    static const std::map<int, PB_RoleProperty::PB_RolePropertyType> coins = {
        {PB_Reward::gold, PB_RoleProperty::gold},
        {PB_Reward::gold_ingot, PB_RoleProperty::gold_ingot},
        {PB_Reward::spar_energy, PB_RoleProperty::spar_energy},
        {PB_Reward::expedition_coin, PB_RoleProperty::expedition_coin},
        {PB_Reward::energy, PB_RoleProperty::energy},
        {PB_Reward::courage_medal, PB_RoleProperty::courage_medal},
        {PB_Reward::hero_coin, PB_RoleProperty::hero_coin},
        {PB_Reward::wanted_coin, PB_RoleProperty::wanted_coin},
        {PB_Reward::army_group_coin, PB_RoleProperty::army_group_coin},
    };
    const int id = reward.rewardvalue();
    auto coin = coins.find(reward.type());
    if (coin != coins.end()) change(coin->second, reward.amount(), result->mutable_roleproperties());
    if (reward.type() == PB_Reward::exp) learn(reward.amount(), result);
    if (reward.type() == PB_Reward::item) *result->add_addeditems() = changeItem(id, reward.amount());
    if (reward.type() == PB_Reward::hero) {
        // A second one leaves as many fragments as it takes to call him.
        const TableRow& row = tableRow("hero", id);
        // The amount plays no part for heroes: one reward is one hero, or the fragments of one.
        if (findHeroOfTemplate(*this, id)) {
            *result->add_addeditems() = changeItem(row.number("soulId"), row.number("soulCount"));
        } else {
            *result->add_addedheros() = welcome(*this, id);
            refreshAll(*this, result->mutable_heropropertynotify(), result->mutable_roleproperties());
        }
    }
    // Equipment and spars don't stack as items do: each piece gets an entry of its own, in the bag
    // and in the result. One reward brings at most 100 of them, and none if the amount is 0 or
    // less.
    for (int i = 0; i < std::min(reward.amount(), 100); i++) {
        if (reward.type() == PB_Reward::equip)
            *result->add_addedequipments() = *record.add_equipmentbag() = makeEquipment(*this, id);
        if (reward.type() == PB_Reward::spar)
            *result->add_addedspars() = *record.add_sparbag() = makeSpar(*this, id);
    }
}

// The id is the template that give reads for items, heroes, equipment and spars; coins and
// experience ignore it.
PB_Reward makeReward(PB_Reward::PB_RewardType type, int amount, int id) {
    PB_Reward reward;
    reward.set_type(type);
    reward.set_amount(amount);
    reward.set_rewardvalue(id);
    return reward;
}
