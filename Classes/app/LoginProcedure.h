#pragma once

#include <string>

#include "app/IProcedure.h"
#include "download/IFerrowManager.h"
#include "systems/AddressSeries.h"
#include "systems/Session.h"

// From the choice of a server to the first reply of the game: fetches the list of servers, logs the player in
// with what the phone's side knows of him, and asks the chosen server to let him in. Logging out works from
// anywhere and leads back here.
class LoginProcedure : public IProcedure, public ferrow::IFerrowCallbackHandler {
public:
    LoginProcedure() : IProcedure(6, "LoginProcedure") {}

    void Login();  // the phone's side has accepted the player: now the login server
    void Login(const std::string& accountId, const std::string& proof, const std::string& channelId = "-1",
               const std::string& adChannelId = "-1");
    void ConnectToGameServer();  // and now the game server that he has chosen
    void AutoLogin();            // one at a time
    // How it ended. Who doesn't get back into the game stands at the login screen and chooses anew.
    void endAutoLogin(bool succeeded);
    void Logout();

    void Init() override;
    void Tick() override;
    void Destroy() override;

    void OnURLFileDownLoadFailedHandler(int tag, int code) override;
    void OnURLFileDownLoadSucceededHandler(int tag, const std::string& content) override;

private:
    void Login_android();  // with what the phone's side knows of him
    void requestServerList();
    void tryNextAddress();
    void lookForOpening();
    // The one end of the player's session, whoever ends it: all that is its own ends with it. Where it has
    // only lapsed, the next one begins at once.
    void endSession(SessionState next);

    bool m_isAutoLoginUnderWay = false;
    int m_ticksClosed = 0;           // for how long he has stood before a closed server
    AddressSeries m_addresses;       // of the server list
    bool m_listNamesNobody = false;  // one came, but it was of no use
};
