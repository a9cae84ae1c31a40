#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/Object.h"

class IPhone;

// What the phone's side tells the game. The application implements it. All calls come on the main thread, at
// the start of a tick, but for the two questions: the phone wants their answer at once, on its own thread.
class PlatformDelegate {
public:
    virtual ~PlatformDelegate() = default;

    virtual bool isFirstInstall() { return true; }  // any thread
    virtual void onGameQuit(bool needPopBox) {}
    virtual void onGetSdkHostSuccess(std::string host, std::string port, std::string updateUrl,
                                     std::string serverListUrl) {}
    virtual void onLoginResultHandler(int, int, std::string channelId, std::string sData,
                                      std::string adChannelId, std::string, std::string) {}
    virtual void onLogoutResultHandler(int, int, std::string, std::string, std::string, std::string,
                                       std::string) {}
    virtual void playVideoEnd() {}
    virtual bool checkNotifyIsOpen(int id) { return false; }  // any thread
};

// The bridge between the game and the system that it runs on: the account with its login, notifications, the
// opening video, the identity of the device. The far end is the phone's Java side, or a stand-in on a PC.
// docs/phone.md says what passes over it.
class Platform : public engine::Object {
public:
    // The one bridge, kept by the director. It is there from the first call on.
    static Platform& get();

    // Without a far end calls do nothing and texts are empty.
    void setPhone(std::unique_ptr<IPhone> phone);
    bool hasPhone() const { return m_phone != nullptr; }

    // The game speaks. Main thread only.
    std::string getDeviceUUID();
    std::string getDeviceIMEI() { return ""; }
    std::string getDeviceMacAddr() { return ""; }
    void initAppEnd();  // the game has loaded its data; the phone answers with the hosts
    void appEnterFrontGround();
    void appEnterBackGround();
    void login();
    void logout();         // answered with onLogoutResultHandler
    void loginPlatform();  // answered with onLoginResultHandler
    void quitPlatform();   // the back key; answered with onGameQuit
    void loginServerSuccess(const std::string& accountName, const std::string& platformAccountId,
                            const std::string& accessToken);
    void enterGameSuccess(const std::string& playerId, const std::string& name, const std::string& level,
                          int vipLevel, int diamonds, const std::string& corps,
                          const std::string& roleCreateTime, const std::string& serverId,
                          const std::string& serverName, const std::string& serverExpand);
    void createRole(const std::string& playerId, const std::string& name, const std::string& level,
                    int vipLevel, int diamonds, const std::string& corps, const std::string& roleCreateTime);
    void roleLvUp(const std::string& level);
    void cleanAllNotify(const std::string& ids);  // separated by ":"
    void notifyCenter(int id, const std::string& time, const std::string& title, const std::string& message,
                      const std::string& ticker);
    void closeByAndroidActvity();  // ends the program
    void playVideo();              // answered with playVideoEnd
    void showSDKCenter();
    void showSDkSuspendWindow(bool show);
    void logEventRecord(int record);  // one of EventRecords.h
    void showSDKCustomerService();

    // The phone speaks, from any thread. What it says waits for the next tick.
    bool isFirstInstall();
    void onGameQuit(bool needPopBox);
    void onGetSdkHostSuccess(const std::string& host, const std::string& port, const std::string& updateUrl,
                             const std::string& serverListUrl);
    void onLoginResultHandler(int a, int b, const std::string& channelId, const std::string& sData,
                              const std::string& adChannelId, const std::string& c, const std::string& d);
    void onLogoutResultHandler(int a, int b, const std::string& c, const std::string& d, const std::string& e,
                               const std::string& f, const std::string& g);
    void playVideoEnd();
    bool checkNotifyIsOpen(int id);

    // The application introduces itself, and takes itself back with null before it ends.
    void setDelegate(PlatformDelegate* delegate);
    // Hands the delegate what the phone has said since the last tick, in its order.
    void Tick();

private:
    using Message = std::function<void(PlatformDelegate&)>;
    void later(Message message);

    std::unique_ptr<IPhone> m_phone;
    std::mutex m_mutex;  // guards what follows: the phone has threads of its own
    PlatformDelegate* m_delegate = nullptr;
    std::vector<Message> m_messages;
};
