/*
 * Holds the table of guides and one bit for each that is passed, and forwards everything about the
 * running guide to the GuideWindow. SetThisGuidePassed sets the bit and, for the types that are
 * kept, also writes a variable of the account and sends a message. AssignUserGuideData builds the
 * bits anew at login from the given list and those variables, so it has to run before
 * IsThisGuidePassed can answer for a player.
 */
#include "ui/GuideSystem.h"

#include "engine/Files.h"
#include "messages/Session.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/LoggerSystem.h"
#include "systems/Requests.h"
#include "systems/VariableSystem.h"
#include "ui/GuideWindow.h"
#include "ui/WindowManager.h"

namespace {

constexpr char kFile[] = "ql_resource/guide/guidetable.json";
constexpr auto kAccount = VariableSystem::ConfigType::Account;
constexpr int kLastLocalType = 75;

bool isIn(int type, int first, int last) {
    return first <= type && type <= last;
}
// The show before the first login comes whenever it runs.
bool isNeverPassed(int type) {
    return isIn(type, 64, 67);
}
// The moves and skills of the first battles. The last one is kept, and yet forgotten at the next login.
bool isPassedUntilLogin(int type) {
    return isIn(type, 3, 7);
}
bool isForgottenAtLogin(int type) {
    return isIn(type, 3, 8) || isNeverPassed(type);
}

std::string keyOf(int type) {
    return "Type" + std::to_string(type);
}

}  // namespace

bool GuideSystem::Init() {
    loadGuideFile();
    return true;
}

void GuideSystem::Destroy() {
    LoggerSystem::LogInfo("Destroy GuideSystem Success\n");
}

void GuideSystem::loadGuideFile() {
    std::string text = engine::Files::get().read(kFile).value_or("");
    if (!text.empty()) parseGuideData(text);
}

void GuideSystem::parseGuideData(const std::string& json) {
    // merge() keeps an entry that is already there, so parsing again only adds types, and pointers
    // into the map stay valid.
    m_guides.merge(parseGuideTable(json));
}

const Guide* GuideSystem::GetGuideData(int type) const {
    auto guide = m_guides.find(type);
    return guide == m_guides.end() ? nullptr : &guide->second;
}

// What was passed

bool GuideSystem::IsThisGuidePassed(int type) const {
    return isType(type) && m_passed[size_t(type)];
}

void GuideSystem::SetThisGuidePassed(int type) {
    if (!isType(type) || isNeverPassed(type)) return;
    m_passed.set(size_t(type));
    // Types 3 to 7 end here: only their bit is set, nothing is stored or sent.
    if (isPassedUntilLogin(type)) return;
    std::string player = localPlayer().GetPlayerId_String();
    VariableSystem::m_pMySelf->SetVariable(kAccount, player.c_str(), keyOf(type).c_str(), true);
    CS21011 request;
    request.add_changedguidedata(type);
    sendQuietly(request);
}

void GuideSystem::AssignUserGuideData(const std::vector<int>& passed) {
    // Bits of a player who was in the game before must not remain.
    m_passed.reset();
    for (int type : passed)
        if (isType(type)) m_passed.set(size_t(type));

    CS21011 unknownToServer;
    std::string player = localPlayer().GetPlayerId_String();
    for (int type = 0; type < kTypes; ++type) {
        size_t bit = size_t(type);
        // Type 12, stored here but not in the list, gets its bit and is reported. Type 8 can be
        // reported too, and loses its bit right after.
        if (!m_passed[bit] &&
            VariableSystem::m_pMySelf->GetVariable(kAccount, player.c_str(), keyOf(type).c_str())) {
            m_passed.set(bit);
            unknownToServer.add_changedguidedata(type);
        }
        if (isForgottenAtLogin(type)) m_passed.reset(bit);
    }
    if (unknownToServer.changedguidedata_size() > 0) sendQuietly(unknownToServer);
}

void GuideSystem::ResetLocalGuideProfile() {
    std::string player = localPlayer().GetPlayerId_String();
    // The values are changed one by one and saved once at the end; the bits in memory stay as they
    // are.
    for (int type = 0; type <= kLastLocalType; ++type)
        VariableSystem::m_pMySelf->SetVariableWithoutSave(kAccount, player.c_str(), keyOf(type).c_str(),
                                                          false);
    VariableSystem::m_pMySelf->SaveConfigWithTypeByManually(kAccount);
}

// The running guide

GuideWindow* GuideSystem::window() {
    WindowManager* windows = WindowManager::m_pMySelf;
    // Null too when the window of that name is of another class; the calls below then answer false
    // or -1, or do nothing.
    return windows ? dynamic_cast<GuideWindow*>(windows->GetWindowByName("GuideWindow")) : nullptr;
}

bool GuideSystem::StartGuide(int type) {
    return window() && window()->Guide_Start(type);
}

void GuideSystem::Next(const char* who) {
    if (window()) window()->Guide_Next(who);
}

void GuideSystem::Finish() {
    if (window()) window()->Guide_Finish();
}

void GuideSystem::Stop() {
    if (window()) window()->Guide_Stop();
}

bool GuideSystem::IsGuiding() const {
    return window() && window()->Guide_IsGuiding();
}

int GuideSystem::GetCurrentGuidingType() const {
    return window() ? window()->Guide_GetCurrentGuidingType() : -1;
}

int GuideSystem::GetCurrentGuidingStep() const {
    return window() ? window()->Guide_GetCurrentGuidingStep() : -1;
}
