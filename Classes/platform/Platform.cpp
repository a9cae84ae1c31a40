/*
 * Carries calls between the game and the phone in both directions. What the game says goes
 * straight through tell to the IPhone, on the caller's thread. What the phone says is packed by
 * later into a message under the mutex, and Tick hands the messages to the delegate. The two
 * questions, isFirstInstall and checkNotifyIsOpen, skip the queue and are answered on the asking
 * thread with the mutex held.
 */
#include "platform/Platform.h"

#include "engine/Director.h"
#include "engine/Log.h"
#include "platform/IPhone.h"

namespace {

// Takes no lock, so a far end may answer from within the call, as DesktopPhone does, without
// blocking itself on the mutex.
void tell(const std::unique_ptr<IPhone>& phone, const char* method, const IPhone::Values& values = {}) {
    if (phone) phone->call(method, values);
}

}  // namespace

Platform& Platform::get() {
    // A static's initialiser runs once even if several threads arrive together, so there is one
    // Platform and it is handed to the director once.
    static Platform* platform = [] {
        auto* made = new Platform;
        engine::Director::get().setPlatform(made);
        return made;
    }();
    return *platform;
}

void Platform::setPhone(std::unique_ptr<IPhone> phone) {
    m_phone = std::move(phone);
}

// The game speaks

std::string Platform::getDeviceUUID() {
    engine::log("android Platform::getDeviceUUID");
    return m_phone ? m_phone->askText("getDeviceUUID") : "";
}

void Platform::initAppEnd() {
    tell(m_phone, "initAppEnd");
}

void Platform::appEnterFrontGround() {
    engine::log("android Platform::appEnterFrontGround");
    tell(m_phone, "appEnterFrontGround");
}

void Platform::appEnterBackGround() {
    engine::log("android Platform::appEnterBackGround");
    tell(m_phone, "appEnterBackGround");
}

void Platform::login() {
    // The name sent differs from that of the method; DesktopPhone answers it in the same way as
    // loginPlatform.
    tell(m_phone, "loginAllPlatform");
}

void Platform::logout() {
    engine::log("android Platform::logout");
    tell(m_phone, "logoutAllPlatform");
}

void Platform::loginPlatform() {
    engine::log("android Platform::loginPlatform");
    tell(m_phone, "loginPlatform");
}

void Platform::quitPlatform() {
    engine::log("android Platform::quitPlatform");
    tell(m_phone, "quitPlatform");
}

void Platform::loginServerSuccess(const std::string& accountName, const std::string& platformAccountId,
                                  const std::string& accessToken) {
    tell(m_phone, "loginServerSuccess", {accountName, platformAccountId, accessToken});
}

void Platform::enterGameSuccess(const std::string& playerId, const std::string& name,
                                const std::string& level, int vipLevel, int diamonds,
                                const std::string& corps, const std::string& roleCreateTime,
                                const std::string& serverId, const std::string& serverName,
                                const std::string& serverExpand) {
    // JavaPhone derives the Java signature from the order and types of these values. The level
    // goes as a text, but vipLevel and diamonds as numbers; changing one here requires the same
    // change in the Java method.
    tell(m_phone, "enterGameSuccess",
         {playerId, name, level, vipLevel, diamonds, corps, roleCreateTime, serverId, serverName,
          serverExpand});
}

void Platform::createRole(const std::string& playerId, const std::string& name, const std::string& level,
                          int vipLevel, int diamonds, const std::string& corps,
                          const std::string& roleCreateTime) {
    tell(m_phone, "createRole", {playerId, name, level, vipLevel, diamonds, corps, roleCreateTime});
}

void Platform::roleLvUp(const std::string& level) {
    tell(m_phone, "roleLvUp", {level});
}

void Platform::cleanAllNotify(const std::string& ids) {
    tell(m_phone, "cleanAllNotify", {ids});
}

void Platform::notifyCenter(int id, const std::string& time, const std::string& title,
                            const std::string& message, const std::string& ticker) {
    tell(m_phone, "notifyCenter", {id, time, title, message, ticker});
}

void Platform::closeByAndroidActvity() {
    tell(m_phone, "closeByAndroidActvity");
}

void Platform::playVideo() {
    tell(m_phone, "playVideo");
}

void Platform::showSDKCenter() {
    tell(m_phone, "showSDKCenter");
}

void Platform::showSDkSuspendWindow(bool show) {
    engine::log("android Platform::showSDkSuspendWindow");
    // Stays a bool, so that Java is asked for a method that takes a switch (Z). An int would ask
    // for another one (I).
    tell(m_phone, "showSDkSuspendWindow", {show});
}

void Platform::logEventRecord(int record) {
    tell(m_phone, "logEventRecord", {record});
}

void Platform::showSDKCustomerService() {
    tell(m_phone, "showSDKCustomerService");
}

// The phone speaks

bool Platform::isFirstInstall() {
    std::lock_guard<std::mutex> guard(m_mutex);  // the delegate cannot leave while it answers
    // Without a delegate the answer is false, although PlatformDelegate itself answers true by
    // default. The mutex is not recursive: a delegate that called back into later, setDelegate or
    // Tick from its answer would block itself.
    return m_delegate && m_delegate->isFirstInstall();
}

bool Platform::checkNotifyIsOpen(int id) {
    std::lock_guard<std::mutex> guard(m_mutex);
    return m_delegate && m_delegate->checkNotifyIsOpen(id);
}

void Platform::onGameQuit(bool needPopBox) {
    later([=](PlatformDelegate& game) { game.onGameQuit(needPopBox); });
}

void Platform::onGetSdkHostSuccess(const std::string& host, const std::string& port,
                                   const std::string& updateUrl, const std::string& serverListUrl) {
    // The parameters are references to the caller's strings, so [=] copies their contents into the
    // message, which outlives this call.
    later([=](PlatformDelegate& game) { game.onGetSdkHostSuccess(host, port, updateUrl, serverListUrl); });
}

void Platform::onLoginResultHandler(int a, int b, const std::string& channelId, const std::string& sData,
                                    const std::string& adChannelId, const std::string& c,
                                    const std::string& d) {
    later([=](PlatformDelegate& game) {
        game.onLoginResultHandler(a, b, channelId, sData, adChannelId, c, d);
    });
}

void Platform::onLogoutResultHandler(int a, int b, const std::string& c, const std::string& d,
                                     const std::string& e, const std::string& f, const std::string& g) {
    later([=](PlatformDelegate& game) { game.onLogoutResultHandler(a, b, c, d, e, f, g); });
}

void Platform::playVideoEnd() {
    later([](PlatformDelegate& game) { game.playVideoEnd(); });
}

// The single way into the queue. It runs no code of the delegate, so the phone's threads hold the
// mutex just for the time of the push.
void Platform::later(Message message) {
    std::lock_guard<std::mutex> guard(m_mutex);
    m_messages.push_back(std::move(message));
}

void Platform::setDelegate(PlatformDelegate* delegate) {
    engine::log("android Platform::setDelegate");
    std::lock_guard<std::mutex> guard(m_mutex);
    m_delegate = delegate;
    // What was said to the old delegate must not reach the next one. A new delegate, however,
    // still gets what is waiting when it introduces itself.
    if (!delegate) m_messages.clear();
}

void Platform::Tick() {
    std::vector<Message> messages;
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        // The queue is emptied under the lock, but the messages run without it. A delegate may
        // thus call Platform again, and what that adds waits for the next tick instead of
        // prolonging this one.
        messages.swap(m_messages);
    }
    // Checked before each message, because one of them may take the delegate away; the rest is
    // then dropped, as is everything that comes due while there is none.
    for (const Message& message : messages)
        if (m_delegate) message(*m_delegate);
}
