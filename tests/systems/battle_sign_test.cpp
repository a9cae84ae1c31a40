/*
 * Signs a battle report through signBattleReport() and compares the seal with a fixed value. The
 * session comes from the player who was handed to NetSystem, so SetPlayer() has to come before the
 * first signature. After that one thing at a time is changed to show that it enters the seal.
 */
#include "systems/BattleSign.h"

#include <gtest/gtest.h>

#include "messages/Journey.pb.h"
#include "systems/NetSystem.h"

namespace {

struct Player : INetPlayer {
    std::string session = "f3a9-session";
    std::string GetPlayerSessionId() override { return session; }
    long long GetPlayerRoleId() override { return 7; }
    long long GetPlayerAccountId() override { return 5; }
};

}  // namespace

// Servers check it: neither what is sealed nor how may change. The value comes from another program.
TEST(BattleSign, SealsTheReportForItsSession) {
    NetSystem net;
    Player player;
    net.SetPlayer(&player);

    CS21403 report;
    report.set_battleresulttype(win);
    report.set_starlevel(3);
    signBattleReport(report);
    // This is a copy, since signing again writes to the same field of the report.
    const std::string seal = report.digitalsign().hmac();
    EXPECT_EQ(seal, "6c749403ae45c6cd5c5e998463d59082b0b032098d850b530ba80f2ae7bc1167");
    signBattleReport(report);  // once more changes nothing
    EXPECT_EQ(report.digitalsign().hmac(), seal);

    // The player's sign is sealed too, and signing leaves it as it was set.
    report.mutable_digitalsign()->set_playersign(1);
    signBattleReport(report);
    EXPECT_NE(report.digitalsign().hmac(), seal);
    EXPECT_EQ(report.digitalsign().playersign(), 1);
    // With this cleared, the session is all that differs from the first signature.
    report.mutable_digitalsign()->clear_playersign();

    player.session = "another session";
    signBattleReport(report);
    EXPECT_NE(report.digitalsign().hmac(), seal);

    PB_Item item;
    signBattleReport(item);  // is left alone
    EXPECT_EQ(item.ByteSizeLong(), 0u);
}
