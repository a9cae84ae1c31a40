#pragma once

#include <string>

// What the floors below ask of the application, apart from switching its procedures (Procedures.h) and what
// the phone's side does (Platform.h). QuillonApp implements it.
class AppServices {
public:
    virtual ~AppServices() = default;

    // The application. While there is none, as in the tests of lower floors, one that only writes to the log
    // what was asked of it.
    static AppServices& get();
    static void set(AppServices* application);  // null takes it back

    virtual void onAppExit();  // leaves the game; the server hears of it first

    // The way into the game. Each step is asked for by the handler of the reply before it, or by a button.
    virtual void onLoginServerSuccess(const std::string& accountName, const std::string& platformAccountId,
                                      const std::string& accessToken);
    // With a name and a password instead of what the phone's side knows of the player.
    virtual void Login(const std::string& account, const std::string& password);
    virtual void ConnectToGameServer();  // asks the chosen server to let the player in
    // The session has ended: a new one, without the player's help. While one is under way, nothing happens.
    virtual void AutoLogin();
    virtual void onEntryAnswered(bool accepted);  // by the game server; false also when no answer will come
    virtual void onEnterGameSuccess();            // once the player's data is there

    // Gathers the pictures of the coming battle, shows the loading screen meanwhile and goes on to the
    // battle: 0 for the chosen stage of the story, 2 for the scripted demo fight.
    virtual void loadingExplore(int subType);

    virtual void ForceFreeMemory();  // drops sprite frames and pictures that nobody shows

    std::string m_strDeviceModel = "iPhone6,1";  // "Android1,1" as soon as the engine system has started
    int m_nSpareAppId = 0;                       // goes with requests for the recharge list
    bool m_bFightDisplayAfterLogin = false;
};
