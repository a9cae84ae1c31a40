/*
 * Keeps track of which opened functions have been presented to the player, so that they are not
 * announced again. The ids live in m_passed, in notes on the device and on the server;
 * initLocalData brings the three together when the player is loaded, and setThisPassed writes to
 * them later. The queries walk the function table in its order and pick by stage and level, most
 * of them by m_passed too.
 */
#include "state/FunctionProphecy.h"

#include "messages/Session.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "systems/VariableSystem.h"
#include "tables/ScreenTables.h"

namespace UtilityHelpClass {

namespace {

constexpr auto kDevice = VariableSystem::ConfigType::Account;

std::string keyOf(int id) {
    return "FunctionProphecy_" + std::to_string(id);
}

// The player id goes in beside the key, so that players on one device have separate notes.
bool isNotedOnDevice(int id) {
    return VariableSystem::m_pMySelf->GetVariable(kDevice, localPlayer().GetPlayerId_String().c_str(),
                                                  keyOf(id).c_str());
}

// To be saved by the caller.
void noteOnDevice(int id, bool isPassed) {
    VariableSystem::m_pMySelf->SetVariableWithoutSave(kDevice, localPlayer().GetPlayerId_String().c_str(),
                                                      keyOf(id).c_str(), isPassed);
}

int playerLevel() {
    return localPlayer().GetPlayerLevel();
}

bool contains(const std::vector<int>& ids, int id) {
    return std::find(ids.begin(), ids.end(), id) != ids.end();
}

// The functions whose stage he has passed, in the order of the table; without a stage all of them.
std::vector<const FunctionOpenData*> functionsUpTo(int progress = INT_MAX) {
    std::vector<const FunctionOpenData*> reached;
    const auto* functions = TDataManager<FunctionOpenData>::m_pMySelf;
    for (unsigned i = 0; functions && i < functions->GetDataNumber(); ++i) {
        const FunctionOpenData* function = functions->GetDataByIndex(i);
        if (progress >= function->m_nJourneyId) reached.push_back(function);
    }
    return reached;
}

void tellServer(const std::vector<int>& ids) {
    CS21017 request;
    for (int id : ids)
        request.add_changedfunctionprophecydata(id);
    sendQuietly(request);
}

}  // namespace

int FunctionProphecy::getNextFunctionProphecyId(int progress) const {
    int next = -1;
    int smallest = 99999;
    for (const FunctionOpenData* function : functionsUpTo(progress)) {
        // At level 10, functions for levels 15, 12 and 12 lack 5, 2 and 2: the first with 2 wins,
        // as an equal one is skipped. Those already reached lack 0 or less and are passed over.
        int lacking = function->m_nLevel - playerLevel();
        if (!function->m_bShowNext || lacking <= 0 || lacking >= smallest) continue;
        smallest = lacking;
        next = function->m_nId;
    }
    return next;
}

int FunctionProphecy::getFunctionProphecyNeedBackToLobbyId(int progress) const {
    for (const FunctionOpenData* function : functionsUpTo(progress))
        if (function->m_bShowAfterBattle && isNew(*function)) return function->m_nId;
    return -1;
}

// Functions also meant for the lobby are left new, so that getFunctionProphecyId_NeedPop can still
// find them. The others would be found again after the next battle if they were not marked here.
void FunctionProphecy::presentOnReturn(int progress) {
    for (const FunctionOpenData* function : functionsUpTo(progress))
        if (function->m_bShowAfterBattle && !function->m_bShowInLobby && isNew(*function))
            setThisPassed(function->m_nId);
}

std::vector<int> FunctionProphecy::getFunctionProphecyId_NeedPop(int progress) const {
    std::vector<int> ids;
    for (const FunctionOpenData* function : functionsUpTo(progress))
        if (function->m_bShowInLobby && isNew(*function)) ids.push_back(function->m_nId);
    return ids;
}

bool FunctionProphecy::isNew(const FunctionOpenData& function) const {
    // A level of -1 is below the player's, so m_passed alone decides then.
    return function.m_nLevel <= playerLevel() && !isThisPassed(function.m_nId);
}

bool FunctionProphecy::isThisPassed(int id) const {
    return contains(m_passed, id);
}

void FunctionProphecy::setThisPassed(int id) {
    saveToLocalPassed(id);
    tellServer({id});
}

void FunctionProphecy::saveToLocalPassed(int id) {
    if (!isThisPassed(id)) m_passed.push_back(id);
    noteOnDevice(id, true);
    VariableSystem::m_pMySelf->SaveConfigWithTypeByManually(kDevice);
}

// Clears the notes on the device with one save at the end. m_passed and the server keep theirs, so
// the next initLocalData brings back what the server knows.
void FunctionProphecy::resetLocalData() {
    for (const FunctionOpenData* function : functionsUpTo())
        noteOnDevice(function->m_nId, false);
    VariableSystem::m_pMySelf->SaveConfigWithTypeByManually(kDevice);
}

// With 3 and 5 on the device and 5 and 8 known to the server, m_passed becomes 3, 5, 8; 8 is noted
// on the device and 3 is sent to the server.
void FunctionProphecy::initLocalData(const std::vector<int>& knownToServer) {
    m_passed.clear();
    for (const FunctionOpenData* function : functionsUpTo())
        if (isNotedOnDevice(function->m_nId)) m_passed.push_back(function->m_nId);
    std::vector<int> unknownToServer;
    for (int id : m_passed)
        if (!contains(knownToServer, id)) unknownToServer.push_back(id);

    bool hasNews = false;
    for (int id : knownToServer) {
        if (isThisPassed(id)) continue;
        m_passed.push_back(id);
        noteOnDevice(id, true);
        hasNews = true;
    }
    if (hasNews) VariableSystem::m_pMySelf->SaveConfigWithTypeByManually(kDevice);
    if (!unknownToServer.empty()) tellServer(unknownToServer);
}

// The local player's id must be set before this, as the notes on the device are read under it.
void FunctionProphecy::LoadPlayer(const PB_Player& player) {
    initLocalData({player.functionprophecydata().begin(), player.functionprophecydata().end()});
}

}  // namespace UtilityHelpClass
