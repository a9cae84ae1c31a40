/*
 * Names the numbers that Platform::logEventRecord passes on unchanged to the phone's side. They
 * rise in the order of the list but with gaps, such as 10004 or 10017, so none can be derived from
 * its neighbour. The far end sees the bare number: renumbering a step changes what is reported.
 */
#pragma once

// The steps on a new player's way into the game, as the publisher counts them: Platform::logEventRecord.
namespace EventRecord {

constexpr int kDataLoading = 10002;
constexpr int kDataLoaded = 10003;
constexpr int kHostsReceived = 10005;
constexpr int kVideoStarted = 10006;
constexpr int kVideoLeft = 10007;
constexpr int kDemoFightStarted = 10008;
constexpr int kDemoFightEnded = 10009;
constexpr int kUpdateStarted = 10010;
constexpr int kVersionFileReceived = 10011;
constexpr int kServerListRequested = 10012;
constexpr int kServerListVerified = 10013;
constexpr int kLoginShown = 10014;
constexpr int kPlatformLoginReceived = 10015;
constexpr int kLoginSent = 10016;
constexpr int kLoginReplied = 10019;
constexpr int kGameServerChosen = 10020;
constexpr int kGameEntered = 10023;
constexpr int kRoleMissing = 10024;
constexpr int kRoleConfirmed = 10025;
constexpr int kRoleCreated = 10028;
constexpr int kPlayerDataReceived = 10029;
constexpr int kPlayerDataApplied = 10030;
constexpr int kLevelTwoShown = 10032;

}  // namespace EventRecord
