// What travels between client and server, byte for byte. Servers and stored maps rely on every line here.
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <fstream>

#include "messages/Errors.pb.h"
#include "protobuf/ParseMessage.h"
#include "records/Common.pb.h"
#include "tests/TestPaths.h"

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::FileDescriptor;
using google::protobuf::FileDescriptorProto;
using google::protobuf::Message;
using google::protobuf::MessageFactory;
using google::protobuf::TextFormat;

namespace {

// Makes an empty message from its name, so that the tables can name types as plain text. A name
// that is not found fails the test and gives an empty SC20000, which spares the callers a check
// for null.
std::unique_ptr<Message> newMessage(const std::string& type) {
    // This pool holds the types that are compiled into the program, under their full names; the
    // schemas have no package, so the bare name is enough.
    const Descriptor* descriptor = DescriptorPool::generated_pool()->FindMessageTypeByName(type);
    if (!descriptor) {
        ADD_FAILURE() << "no message is called " << type;
        return std::make_unique<SC20000>();
    }
    // The prototype stays with the factory and must not be changed; New makes a message that
    // belongs to the caller.
    return std::unique_ptr<Message>(MessageFactory::generated_factory()->GetPrototype(descriptor)->New());
}

// "08 0A" and back.
std::string toHex(const std::string& bytes) {
    std::string hex;
    // Room for a space, two digits and the closing zero.
    char digits[4];
    // unsigned matters: a signed FF would reach snprintf as -1 and be printed as FFFFFFFF, cut to
    // the size of the buffer.
    for (unsigned char byte : bytes) {
        snprintf(digits, sizeof digits, "%s%02X", hex.empty() ? "" : " ", byte);
        hex += digits;
    }
    return hex;
}

std::string fromHex(const std::string& hex) {
    std::string bytes;
    // Each byte takes three places, two digits and a space. For "08 0A" the loop reads "08" at 0
    // and "0A" at 3, which gives the bytes 8 and 10. The rows therefore need exactly one space
    // between bytes and none in front; an empty text gives no bytes.
    for (size_t i = 0; i < hex.size(); i += 3)
        bytes += char(std::stoi(hex.substr(i, 2), nullptr, 16));
    return bytes;
}

// One message in text format and the bytes it must become. Only what stands in content is set, so
// a field that is left out must leave no bytes either.
struct Written {
    const char* type;
    const char* content;
    // In hex. A tag is the number of the field times 8 plus its form: 08 is field 1 as a number,
    // 12 is field 2 with a length. Numbers go out in groups of seven bits, lowest first, and the
    // top bit says that more follow: 300 is AC 02, since 2C is 44 and 2 times 128 is 256.
    const char* bytes;
};

// What the client sends.
const Written kWritten[] = {
    // nothing is written that was not set; one that was is written, whatever it is
    {"CS21009", "", ""},
    {"CS22405", "", ""},
    {"CS22101", "isLink: false", "08 00"},
    {"CS22101", "isLink: true", "08 01"},
    {"CS22807", "armyGroupSequence: 0 armyGroupName: '' pageIndex: 1", "08 00 12 00 18 01"},
    {"SC21002", "player {}", "0A 00"},
    // a negative number takes ten bytes
    {"CS22801", "pageIndex: -1", "08 FF FF FF FF FF FF FF FF FF 01"},
    {"CS24419", "formationType: league_formation_none", "08 FF FF FF FF FF FF FF FF FF 01"},
    // ascending numbers, whatever the order in the schema
    {"PB_HeroSkill", "skillTemplateId: 5 level: 2 configType: active_config", "08 05 10 02 18 02"},
    {"PB_ArmyGroupConfig", "declaration: 'd' notice: 'n' iconTemplateId: 1 applyLevel: 2 applyCheck: 3",
     "0A 01 6E 10 01 18 02 20 03 2A 01 64"},
    {"SC21504", "currSkillGroupId: 1 skillGroup { groupId: 2 }", "08 01 12 02 08 02"},
    {"SC21802", "remainTimes: 1 maxWave: 4 sceneStatus: td_continue_last", "08 01 18 02 20 04"},
    {"SC21806", "rewardPoint: 7 nextWaveData { wave: 1 } statistics {} battleBuilding {}",
     "2A 02 08 01 32 00 38 07 42 00"},
    {"SC22210",
     "battleResultType: boss_activity_win bpRewards {} rewardsResult {} reachScoreNotify {} board {}",
     "0A 00 12 00 1A 00 22 00 28 02"},
    {"SC24428", "exchangeList {}", "12 00"},
    // lists take a tag for each value
    {"CS22607", "sparQualities: q_blue sparQualities: q_purple sparQualities: q_orange", "08 03 08 04 08 05"},
    {"CS22613", "sparIds: 1 sparIds: 300", "08 01 08 AC 02"},
    {"PB_ImageSpaceProgress", "receivedRewardPositions: 0 receivedRewardPositions: 1", "18 00 18 01"},
    {"PB_LeagueOpponent", "battleTimes: 1 battleRecords: true battleRecords: false", "10 01 18 01 18 00"},
    {"PB_HeroProperty", "type: level value: 60", "08 C9 01 15 00 00 70 42"},
    // lottery
    {"CS22103", "drawType: 1 drawMode: draw_once", "08 01 10 01"},
    {"CS22103", "drawType: 2 drawMode: draw_series", "08 02 10 02"},
    {"CS22103", "drawType: 3 drawMode: draw_series", "08 03 10 02"},
    {"CS24507", "drawMode: draw_once", "08 01"},
    {"CS24507", "drawMode: draw_series", "08 02"},
    // battles: a lost one is reported without a signature
    {"CS22311", "isSucceed: true", "08 01"},
    {"CS22417", "isSucceed: false", "08 00"},
    {"CS24107", "isSucceed: false", "08 00"},
    {"CS24217", "isSucceed: true", "08 01"},
    // shops
    {"CS22501", "shopType: arena", "08 01"},
    {"CS22501", "shopType: armyGroupShop", "08 08"},
    {"CS22501", "page: 3 nextOrBack: 1", "10 03 18 01"},
    {"CS22501", "page: 3 nextOrBack: 0", "10 03 18 00"},
    {"CS22501", "page: 1 nextOrBack: 1", "10 01 18 01"},
    {"CS22503", "shopType: mystery goodsId: 1005 buyTimes: 1", "08 02 10 ED 07 18 01"},
    // spars
    {"CS22601", "operation: onekey_take_off_spar heroId: 300", "08 03 10 AC 02"},
    {"CS22611", "chargeMode: normal_spar_charge", "08 01"},
    {"CS22611", "chargeMode: auto_advanced_spar_charge", "08 04"},
    // signing in, gifts, missions
    {"CS22703", "fetchSignRewardMode: fetch_sign_rewards", "08 01"},
    {"CS22703", "fetchSignRewardMode: fetch_continue_sign_rewards", "08 02"},
    {"CS22901", "giftBagType: online_gift", "08 01"},
    {"CS22901", "giftBagType: people_luxury_gift", "08 06"},
    {"CS23003", "missionId: 16", "08 10"},
    {"CS23103", "achieveId: 300", "08 AC 02"},
    {"CS24603", "rewardId: 2", "08 02"},
    // corps
    {"CS22801", "pageIndex: 0", "08 00"},
    {"CS22807", "armyGroupSequence: 123 pageIndex: 1", "08 7B 18 01"},
    {"CS22815", "armyMemberId: 5 applyOp: army_group_agree", "08 05 10 01"},
    {"CS22815", "armyMemberId: 5 applyOp: army_group_reject", "08 05 10 02"},
    // chat
    {"CS23201", "chatMessage { type: chat_channel_world msg: 'hi' msgType: msg_Type_normal }",
     "0A 08 08 01 12 02 68 69 30 02"},
    // market activities
    {"CS23803", "caseId: 7 caseDetailId: 2", "08 07 10 02"},
    {"CS23821", "caseId: 7 caseDetailId: 2 loginDays: 3", "08 07 10 02 18 03"},
    {"CS23845", "caseId: 7 caseDetailId: 2", "08 07 10 02"},
    // clone battle, research
    {"CS24205", "heroID: 1001", "18 E9 07"},
    {"CS24207", "heroID: 1001", "18 E9 07"},
    {"CS24223", "type: 1", "08 01"},
    {"CS24223", "type: 2", "08 02"},
    {"CS24303", "pid: 5 isAuto: true", "08 05 10 01"},
    {"CS24303", "pid: 5", "08 05"},
    {"SC24304", "researchLv { id: 3 lv: 2 }", "0A 04 08 03 10 02"},
};

// Messages that are nothing but their opcode.
const char* const kWithoutFields[] = {
    "CS22201", "CS22203", "CS22219", "CS22301", "CS22305", "CS22307", "CS22309", "CS22313", "CS22315",
    "SC22310", "CS22401", "CS22403", "CS22407", "CS22409", "CS22411", "CS22413", "CS22419", "CS22609",
    "CS22701", "CS22829", "CS22831", "CS22833", "CS22835", "CS22837", "CS22839", "CS22847", "CS22907",
    "CS23001", "CS23101", "CS23801", "CS24001", "CS24101", "CS24103", "CS24301", "CS24401", "CS24403",
    "CS24405", "CS24407", "CS24411", "CS24413", "CS24427", "CS24501", "CS24503", "CS24601", "SC23504",
};

// Bytes that arrive, what the message then holds, and what it writes. Example: in "20 07 08 05"
// the 7 is no value of the enumeration in field 4, so the message shows "serverId: 5 4: 7" and
// writes field 1 first, "08 05 20 07".
struct Read {
    const char* type;
    // A packed list has one tag and a length: "2A 03 01 02 03" is field 5 with three bytes, one
    // for each value. With a tag for each, the same list is "28 01 28 02 28 03".
    const char* bytes;
    const char* content;       // a field that the message does not know stands there by its number
    const char* writtenAgain;  // null when the same bytes come out
};

// What arrives, also from servers that are newer or older than this client.
const Read kRead[] = {
    // lists come with a tag for each value or packed, and leave with a tag for each
    {"PB_Map_MonsterData", "2A 03 01 02 03", "monserobjids: 1 monserobjids: 2 monserobjids: 3",
     "28 01 28 02 28 03"},
    {"CS21011", "0A 02 05 06", "changedGuideData: 5 changedGuideData: 6", "08 05 08 06"},
    {"SC23002", "12 02 01 02", "receivedDailyRewards: 1 receivedDailyRewards: 2", "10 01 10 02"},
    {"SC24202", "1A 02 07 08", "bheroID: 7 bheroID: 8", "18 07 18 08"},
    {"PB_ImageSpaceProgress", "1A 02 00 01", "receivedRewardPositions: 0 receivedRewardPositions: 1",
     "18 00 18 01"},
    {"PB_LeagueOpponent", "1A 02 01 00", "battleRecords: true battleRecords: false", "18 01 18 00"},
    {"PB_Hero", "2A 02 01 02", "equipments: 1 equipments: 2", "28 01 28 02"},
    {"PB_FormationOperateResult", "12 01 01 1A 01 02", "dispatchedHeroId: 1 recalledHeroId: 2",
     "10 01 18 02"},
    {"PB_DetailCachedRoleInfo", "12 02 01 02", "arenaDefendGroupSkills: 1 arenaDefendGroupSkills: 2",
     "10 01 10 02"},
    {"SC24422", "22 01 01 2A 01 02", "addedEquipments: 1 tookOffEquipments: 2", "20 01 28 02"},
    // a value that an enumeration lacks is kept, and written after the known fields
    {"PB_ServerInfo", "20 07 08 05", "serverId: 5 4: 7", "08 05 20 07"},
    {"CS22607", "08 03 08 09 08 04", "sparQualities: q_blue sparQualities: q_purple 1: 9",
     "08 03 08 04 08 09"},
    {"CS22607", "0A 03 03 09 04", "sparQualities: q_blue sparQualities: q_purple 1: 9", "08 03 08 04 08 09"},
    {"PB_HeroFormation", "08 03 18 64", "fighting: 100 1: 3", "18 64 08 03"},
    {"PB_CachedHeroFormation", "08 07", "1: 7", nullptr},
    {"PB_HeroSkill", "18 07", "3: 7", nullptr},
    {"PB_ArenaListElement", "08 07", "1: 7", nullptr},
    {"PB_ArenaBattleHistory", "18 03", "3: 3", nullptr},
    {"PB_ExpeditionSectionInfo", "30 04 70 03", "6: 4 14: 3", nullptr},
    {"PB_BossActivityMatch", "20 04", "4: 4", nullptr},
    {"PB_ShopBuyCondition", "08 02", "1: 2", nullptr},
    {"PB_ArmyGroupMember", "10 04", "2: 4", nullptr},
    {"PB_BuyGoldCritMultiple", "08 03", "1: 3", nullptr},
    {"PB_LeagueHero", "08 00", "1: 0", nullptr},
    {"PB_LeagueHero", "08 65", "formationType: league_formation_main", nullptr},
    {"PB_LeagueHero", "08 68", "1: 104", nullptr},
    {"PB_HeroProperty", "08 6A", "1: 106", nullptr},
    {"PB_HeroProperty", "08 85 07", "type: fighting", nullptr},
    {"PB_ChatMessage", "08 08 30 05", "1: 8 6: 5", nullptr},
    {"SC21032", "08 0B", "1: 11", nullptr},
    {"SC22104", "10 03", "2: 3", nullptr},
    {"CS22217", "08 03", "1: 3", nullptr},
    {"SC23406", "08 03 18 04", "1: 3 3: 4", nullptr},
    {"SC24508", "08 03", "1: 3", nullptr},
    {"PB_Map_MonsterData", "18 07", "subtype: 7", nullptr},  // a plain number: any value is known
    // so is a field that the message does not know, and one that comes in another form
    {"PB_Item", "50 07 08 05", "templateId: 5 10: 7", "08 05 50 07"},
    {"PB_ArmyGroupRankView", "28 01 08 02", "id: 2 5: 1", "08 02 28 01"},
    {"PB_ExpeditionOpponent", "08 01 18 02", "1: 1 3: 2", nullptr},
    {"SC23316", "0A 00 12 02 08 05", "rankViews { id: 5 } 1: \"\"", "12 02 08 05 0A 00"},
    {"PB_Item", "0D 01 00 00 00", "1: 0x00000001", nullptr},
    // a value that comes twice: the last one holds, and records are merged
    {"PB_Item", "08 05 08 06", "templateId: 6", "08 06"},
    {"SC24304", "0A 02 08 03 0A 02 10 02", "researchLv { id: 3 lv: 2 }", "0A 04 08 03 10 02"},
    // any order
    {"SC21504", "12 02 08 02 08 01", "currSkillGroupId: 1 skillGroup { groupId: 2 }", "08 01 12 02 08 02"},
    // texts are bytes, whatever they hold
    {"SC21008", "0A 02 C3 28", "randomName: \"\\303(\"", nullptr},
    {"SC21002", "", "", nullptr},
};

// An enumeration that did not arrive reads as its first value.
const std::pair<const char*, const char*> kFirstValues[] = {
    {"PB_Reward.type", "gold"},
    {"PB_RoleProperty.type", "exp"},
    {"PB_HeroProperty.type", "maxHp"},
    {"PB_RoleHeadPortrait.roleType", "type1"},
    {"PB_SimpleCachedRoleInfo.roleType", "type1"},
    {"PB_RankView.roleType", "type1"},
    {"PB_ArenaFormationHeroView.roleType", "type1"},
    {"PB_Player.roleType", "type1"},
    {"PB_Player.tdSceneStatus", "td_common"},
    {"CS21009.roleType", "type1"},
    {"PB_ServerInfo.status", "good"},
    {"PB_HeroFormation.formationType", "main"},
    {"PB_FormationOperateResult.formationType", "main"},
    {"PB_CachedHeroFormation.formationType", "main"},
    {"PB_HeroSkill.configType", "common_config"},
    {"PB_JourneyEndResult.resultType", "win"},
    {"PB_ChatMessage.type", "chat_channel_world"},
    {"PB_ChatMessage.msgType", "msg_Type_system"},
    {"PB_Sprite.spriteType", "hero"},
    {"PB_TDWaveData.monsterGroupType", "type1"},
    {"PB_ArenaListElement.arenaGroup", "group_diamond"},
    {"PB_ArenaBattleHistory.groupChange", "arena_no_change"},
    {"PB_ExpeditionSectionInfo.stageStatus", "new_stage"},
    {"PB_ExpeditionSectionInfo.sectionType", "common_section"},
    {"PB_BossActivityMatch.status", "during"},
    {"PB_BossActivityMonster.status", "living"},
    {"PB_BossActivityMonster.livingStatus", "fighted"},
    {"PB_BossActivityTeamMemberOnBoss.camp", "self"},
    {"SC22210.battleResultType", "boss_activity_non"},
    {"PB_Shop.shopType", "arena"},
    {"PB_ShopConfig.shopType", "arena"},
    {"PB_ShopBuyCondition.conditionType", "arena_group"},
    {"PB_Notice.noticeType", "system"},
    {"PB_SignRewardPanel.signState", "sign_reward_not_received"},
    {"PB_GiftBagState.giftBagType", "online_gift"},
    {"PB_DailyMission.rewardState", "daily_mission_reward_disable"},
    {"PB_AchieveDetail.rewardState", "achieve_reward_disable"},
    {"PB_ArmyGroup.roleStatusInArmyGroup", "army_group_non"},
    {"PB_ArmyGroupMember.job", "army_group_leader"},
    {"PB_OpeActLabel.handleType", "continuous_login"},
    {"PB_CurrencyCost.currencyType", "currency_gold"},
    {"PB_BuyGoldCritMultiple.goldMode", "gain_gold_momde_standard"},
    {"PB_LeagueHero.formationType", "league_formation_none"},
    {"PB_LeagueRoleFormation.formationType", "league_formation_none"},
    {"PB_LeagueFormationOperateResult.formationType", "league_formation_none"},
    {"PB_LeagueWearOwner.formationType", "league_formation_none"},
    {"PB_LeagueGuessingPanel.guessingModel", "league_common_guessing"},
    {"CS24409.guessingModel", "league_common_guessing"},
    {"SC24402.leagueStatus", "league_in_sign_up"},
    {"CS24419.opType", "dispatch"},
    {"CS24421.opType", "wear"},
    {"CS24423.opType", "wear_spar"},
    {"SC21032.responseState", "success"},
    {"SC21404.validateResultType", "success"},
    {"SC21902.ope", "star_level_up"},
    {"SC22104.drawMode", "draw_once"},
    {"SC22414.responseStatus", "success_response"},
    {"SC22416.responseStatus", "success_response"},
    {"SC23406.validateResultType", "success"},
    {"SC24508.drawMode", "draw_once"},
};

// Bytes that must be refused; what is printed when they are not.
struct Damaged {
    const char* what;
    const char* type;
    const char* bytes;
};

// Some rows begin well: "08 05 10" holds a whole first field before the tag of the second stands
// without its number, so there is something to take back. The others break a single rule: a number
// has at most ten bytes, a length must not reach past the data, a field is never 0, 0C ends a
// group that was not begun, and 0F has form 7, which protobuf does not define.
const Damaged kDamaged[] = {
    {"a number is cut off", "PB_Item", "08 05 10"},
    {"a number does not end", "PB_Item", "08 FF FF FF FF FF FF FF FF FF FF 01"},
    {"a text is longer than the data", "SC20000", "0A 05 61"},
    {"a record is longer than the data", "SC24304", "0A 05 08 03"},
    {"a record ends inside a value", "SC24304", "0A 01 08 03"},
    {"a packed list is longer than the data", "SC23002", "12 03 01"},
    {"field 0", "PB_Item", "00 01"},
    {"a group that ends without a start", "PB_Item", "08 05 0C"},
    {"a form that does not exist", "PB_Item", "0F 01"},
};

}  // namespace

// The schemas are shared with the servers: a name, number or order that changes shows here at once. The build
// divides them into modules, which must lose nothing.
TEST(Schemas, KeepTheirSizeAndAreCompiledWhole) {
    // The schemas as the build has read them, in one file of descriptors.
    google::protobuf::FileDescriptorSet written;
    std::ifstream bytes(std::string(testpaths::kBinaries) + "/schemas.bin", std::ios::binary);
    ASSERT_TRUE(written.ParseFromIstream(&bytes));
    // A pool of its own, so that types of the same name can be held against the compiled ones.
    DescriptorPool schemas;
    // The order of the set matters: BuildFile needs the files that a schema imports to be in the
    // pool already.
    for (FileDescriptorProto& file : *written.mutable_file()) {
        for (auto& type : *file.mutable_message_type())
            for (auto& field : *type.mutable_field())
                field.clear_json_name();  // the compiler's own
        ASSERT_TRUE(schemas.BuildFile(file)) << file.name();
    }
    const DescriptorPool& compiled = *DescriptorPool::generated_pool();
    // Size in bytes of each schema as a descriptor, without the names for JSON. Whoever changes a
    // schema on purpose has to bring its number here up to date.
    const std::pair<const char*, size_t> files[] = {
        {"PBGameModel_1.proto", 33177}, {"PBLoginModel_1.proto", 489},    {"PBLoginMessage_1.proto", 839},
        {"PBMapDataPacket.proto", 746}, {"PBGameMessage_1.proto", 64171},
    };
    for (auto [name, size] : files) {
        const FileDescriptor* file = schemas.FindFileByName(name);
        ASSERT_TRUE(file) << name;
        FileDescriptorProto schema;
        file->CopyTo(&schema);
        EXPECT_EQ(schema.ByteSizeLong(), size) << name;
        for (int i = 0; i < file->message_type_count(); ++i) {
            // Looked up by the name of the type and not by file, since the compiled types live in
            // modules with other file names.
            const Descriptor* type = compiled.FindMessageTypeByName(file->message_type(i)->name());
            ASSERT_TRUE(type) << file->message_type(i)->name();
            // DebugString writes out the whole definition, with the names and numbers of its
            // fields and the types declared inside, so a failure shows the lines that differ.
            EXPECT_EQ(type->DebugString(), file->message_type(i)->DebugString());
        }
        // These are the enumerations at the top of a file; those inside a message were compared
        // with it above.
        for (int i = 0; i < file->enum_type_count(); ++i) {
            const auto* type = compiled.FindEnumTypeByName(file->enum_type(i)->name());
            ASSERT_TRUE(type) << file->enum_type(i)->name();
            EXPECT_EQ(type->DebugString(), file->enum_type(i)->DebugString());
        }
    }
}

TEST(Wire, WritesWhatServersExpect) {
    for (const Written& row : kWritten) {
        auto message = newMessage(row.type);
        // Fails when a row names a field or a value that the schema lacks, so a renamed one is
        // noticed here before any bytes are compared.
        ASSERT_TRUE(TextFormat::ParseFromString(row.content, message.get()))
            << row.type << " " << row.content;
        // Whether a field was set is part of the message: "isLink: false" gives 08 00, while a
        // message with nothing set gives no bytes.
        EXPECT_EQ(toHex(message->SerializeAsString()), row.bytes) << row.type << " " << row.content;
    }
    // A field added to one of these would change what the server gets for a bare opcode.
    for (const char* type : kWithoutFields)
        EXPECT_EQ(newMessage(type)->GetDescriptor()->field_count(), 0) << type;
}

// For each row the bytes are parsed, shown and written again. The second half counts as much as
// the first: a value that this client does not know must not be lost when the message is written.
TEST(Wire, ReadsAndKeepsWhatServersSend) {
    for (const Read& row : kRead) {
        SCOPED_TRACE(std::string(row.type) + " " + row.bytes);
        auto message = newMessage(row.type);
        std::string bytes = fromHex(row.bytes);
        // Protobuf may write complaints to stderr, for example about texts that are not UTF-8,
        // such as C3 28 in the table. Only one capture can run at a time, so each round has to end
        // its own. The checks up to there are EXPECTs, which go on after a failure; an ASSERT
        // would leave the capture open.
        testing::internal::CaptureStderr();
        EXPECT_TRUE(parseMessage(bytes.data(), bytes.size(), *message));
        // Fields that the message does not know are printed after the known ones, by number.
        EXPECT_EQ(message->ShortDebugString(), row.content);
        // Null in the row asks for the bytes that came in. Where a record comes in two pieces they
        // are joined: "0A 02 08 03 0A 02 10 02" goes out as "0A 04 08 03 10 02".
        EXPECT_EQ(toHex(message->SerializeAsString()), row.writtenAgain ? row.writtenAgain : row.bytes);
        // Reading has to be silent, also for values and fields from a newer server.
        EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    }
}

TEST(Wire, AbsentEnumerationsReadAsTheirFirstValue) {
    for (auto [name, value] : kFirstValues) {
        // Takes the message and its field in one name, such as "PB_Reward.type"; the type to build
        // is then read from the field that was found.
        const auto* field = DescriptorPool::generated_pool()->FindFieldByName(name);
        ASSERT_TRUE(field) << name;
        auto message = newMessage(field->containing_type()->name());
        // Nothing is set in the message, so this is the default. It is the value that the schema
        // lists first, which need not be 0: league_formation_none is -1 on the wire. Moving
        // another value to the front would change what an absent field means.
        EXPECT_EQ(message->GetReflection()->GetEnum(*message, field)->name(), value) << name;
    }
}

// A caller that overlooks the false must not find half a message, so after each refusal the
// message has to be empty.
TEST(ParseMessage, RefusesDamagedBytesAndLeavesNothingHalfRead) {
    for (const Damaged& row : kDamaged) {
        auto message = newMessage(row.type);
        std::string bytes = fromHex(row.bytes);
        EXPECT_FALSE(parseMessage(bytes.data(), bytes.size(), *message)) << row.what;
        // No size means that neither known nor unknown fields are left. For "08 05 10" the 5 had
        // been read before the damage showed, and it must be gone again.
        EXPECT_EQ(message->ByteSizeLong(), 0u) << row.what;
    }
    PB_Item item;
    // 0B is 1 times 8 plus 3, the start of a group in field 1. Two hundred are opened inside each
    // other and none is closed, so the answer must be false, however deep the parser follows them.
    std::string nested(200, '\x0B');  // groups in groups in groups
    EXPECT_FALSE(parseMessage(nested.data(), nested.size(), item));
}

// The length is judged before the first byte is read: the array holds two bytes, and the sizes
// passed in reach far beyond its end.
TEST(ParseMessage, RefusesTooManyBytesWithoutTouchingThem) {
    PB_Item item;
    const char bytes[] = {8, 5};
    EXPECT_FALSE(parseMessage(bytes, kLargestMessage + 1, item));
    // Cut to 32 bits, this size is 2, and the two bytes would pass as a whole message. The
    // comparison therefore has to use the full size_t.
    EXPECT_FALSE(parseMessage(bytes, (size_t(1) << 32) + sizeof bytes, item));  // fits 32 bits when cut
    // The same bytes with their true length are accepted, which shows that the refusals above came
    // from the size and not from the content.
    EXPECT_TRUE(parseMessage(bytes, sizeof bytes, item));
    // 08 is field 1 as a number, and 05 its value.
    EXPECT_EQ(item.templateid(), 5);
}
