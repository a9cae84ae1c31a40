// The game as a library in a real Java virtual machine: everything that the two sides say to each other.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <jni.h>

#include <sstream>
#include <thread>

#include "platform/Platform.h"
#include "tests/TestPaths.h"

using testing::ElementsAre;
using testing::IsEmpty;

// The machine uses access violations for its own purposes, and does not give back all it takes.
extern "C" const char* __asan_default_options() {
    // AddressSanitizer asks for this while the process starts, before main, so the answer is a
    // constant that needs nothing to be built first.
    return "handle_segv=0:detect_leaks=0:detect_odr_violation=0";
}

namespace {

// Starts the Java machine, lets the Java class load the game's library, and keeps the way into
// both. env belongs to the thread that built the Machine, so its methods may be called from that
// thread alone.
class Machine {
public:
    Machine() {
        std::string classPath = std::string("-Djava.class.path=") + testpaths::kBinaries + "/java-phone";
        // Makes the machine check the arguments of JNI calls, so that misuse is reported where it
        // happens.
        std::string checked = "-Xcheck:jni";
        JavaVMOption options[] = {{classPath.data(), nullptr}, {checked.data(), nullptr}};
        // The 2 is the number of options and has to follow the array. JNI_FALSE lets the start
        // fail on an option that the machine does not know.
        JavaVMInitArgs arguments{JNI_VERSION_1_6, 2, options, JNI_FALSE};
        JavaVM* machine = nullptr;
        if (JNI_CreateJavaVM(&machine, reinterpret_cast<void**>(&env), &arguments) != JNI_OK) std::abort();
        // A local reference, which may be kept here: it was made outside of any call from Java, so
        // no return to Java releases it.
        phone = env->FindClass("quillon/Phone");
        std::string library = std::string(testpaths::kBinaries) + "/libquillon.so";
        env->CallStaticVoidMethod(phone, method("load", "(Ljava/lang/String;)V"),
                                  env->NewStringUTF(library.c_str()));
        check();
    }

    // The signature is in JNI's notation: "(Z)V" takes a boolean and returns nothing, "()[B" takes
    // nothing and returns bytes. A wrong one raises an exception in Java, and check ends the run.
    jmethodID method(const char* name, const char* signature) {
        jmethodID id = env->GetStaticMethodID(phone, name, signature);
        check();
        return id;
    }
    void setBroken(bool isBroken) {
        env->CallStaticVoidMethod(phone, method("setBroken", "(Z)V"), jboolean(isBroken));
        check();
    }
    // Has to follow each call into Java, because most JNI functions must not be called while an
    // exception is pending.
    void check() {
        if (!env->ExceptionCheck()) return;
        env->ExceptionDescribe();
        std::abort();
    }
    // Takes the lines away: what was returned once does not come again. They travel as bytes
    // because JNI's own UTF functions use a modified UTF-8, in which an emoji looks different from
    // the literals here.
    std::vector<std::string> heard() {
        auto bytes = static_cast<jbyteArray>(env->CallStaticObjectMethod(phone, method("takeHeard", "()[B")));
        check();
        std::string text(size_t(env->GetArrayLength(bytes)), '\0');
        env->GetByteArrayRegion(bytes, 0, jsize(text.size()), reinterpret_cast<jbyte*>(text.data()));
        std::vector<std::string> lines;
        std::istringstream stream(text);
        // A newline at the end adds no empty line, and no bytes at all give an empty list.
        for (std::string line; std::getline(stream, line);)
            lines.push_back(line);
        return lines;
    }

    JNIEnv* env = nullptr;
    jclass phone = nullptr;
};

Machine& java() {
    static Machine* machine = new Machine;  // there is one for a process
    return *machine;
}

// Notes what the application would hear.
struct Game : PlatformDelegate {
    // The platform keeps a bare pointer, so the destructor takes it back before the object is
    // gone.
    Game() { Platform::get().setDelegate(this); }
    ~Game() override { Platform::get().setDelegate(nullptr); }

    // Puts a bar behind each value; a bool is written as a number, so note("quit", true) gives
    // "quit|1|".
    template <class... Values>
    void note(const Values&... values) {
        std::ostringstream line;
        ((line << values << "|"), ...);
        heard.push_back(line.str());
    }
    bool isFirstInstall() override { return true; }
    void onGameQuit(bool box) override { note("quit", box); }
    void onGetSdkHostSuccess(std::string a, std::string b, std::string c, std::string d) override {
        note("hosts", a, b, c, d);
    }
    void onLoginResultHandler(int a, int b, std::string c, std::string d, std::string e, std::string f,
                              std::string g) override {
        note("login", a, b, c, d, e, f, g);
    }
    void onLogoutResultHandler(int a, int b, std::string c, std::string d, std::string e, std::string f,
                               std::string g) override {
        note("logout", a, b, c, d, e, f, g);
    }
    void playVideoEnd() override { note("video"); }
    bool checkNotifyIsOpen(int id) override { return id == 5; }

    std::vector<std::string> heard;
};

// One call of the game and the line that Java has to note for it. The lambdas capture nothing,
// which is why a plain function pointer holds them.
struct Call {
    void (*say)(Platform& phone);
    const char* heard;
};

const Call kCalls[] = {
    {[](Platform& p) { p.initAppEnd(); }, "initAppEnd"},
    {[](Platform& p) { p.appEnterFrontGround(); }, "appEnterFrontGround"},
    {[](Platform& p) { p.appEnterBackGround(); }, "appEnterBackGround"},
    {[](Platform& p) { p.login(); }, "loginAllPlatform"},
    {[](Platform& p) { p.logout(); }, "logoutAllPlatform"},
    {[](Platform& p) { p.loginPlatform(); }, "loginPlatform"},
    {[](Platform& p) { p.quitPlatform(); }, "quitPlatform"},
    {[](Platform& p) { p.loginServerSuccess("名前", "", "ключ"); }, "loginServerSuccess|名前||ключ"},
    {[](Platform& p) { p.enterGameSuccess("1", "😀é", "3", 4, -5, "6", "7", "8", "9", "10"); },
     "enterGameSuccess|1|😀é|3|4|-5|6|7|8|9|10"},
    {[](Platform& p) { p.createRole("1", "2", "3", 4, 5, "6", "7"); }, "createRole|1|2|3|4|5|6|7"},
    {[](Platform& p) { p.roleLvUp("42"); }, "roleLvUp|42"},
    {[](Platform& p) { p.cleanAllNotify("3:7:9"); }, "cleanAllNotify|3:7:9"},
    {[](Platform& p) { p.notifyCenter(3, "12:0:0:0", "مرحبا", "b", "c"); },
     "notifyCenter|3|12:0:0:0|مرحبا|b|c"},
    {[](Platform& p) { p.closeByAndroidActvity(); }, "closeByAndroidActvity"},
    {[](Platform& p) { p.playVideo(); }, "playVideo"},
    {[](Platform& p) { p.showSDKCenter(); }, "showSDKCenter"},
    {[](Platform& p) { p.showSDkSuspendWindow(true); }, "showSDkSuspendWindow|true"},
    {[](Platform& p) { p.logEventRecord(10002); }, "logEventRecord|10002"},
    {[](Platform& p) { p.showSDKCustomerService(); }, "showSDKCustomerService"},
};

TEST(Bridge, JavaHearsEveryCall) {
    java();
    std::vector<std::string> expected;
    for (const Call& call : kCalls) {
        call.say(Platform::get());
        expected.push_back(call.heard);
    }
    // Compares the whole list, so a call that is lost, doubled or out of order fails too.
    EXPECT_EQ(java().heard(), expected);
    EXPECT_EQ(Platform::get().getDeviceUUID(), "dévice-設備-📱");

    // The game may call from a thread that Java has not made.
    java().heard();
    // join comes before the lines are read; otherwise the call might still be under way.
    std::thread([] { Platform::get().roleLvUp("43"); }).join();
    EXPECT_THAT(java().heard(), ElementsAre("roleLvUp|43"));
}

TEST(Bridge, WhatJavaSaysOnItsThreadsIsHeardInTheNextTick) {
    Game game;
    java().env->CallStaticVoidMethod(java().phone, java().method("speak", "()V"));
    java().check();
    // Questions are answered at once, within Java's call: checkNotifyIsOpen is true for 5 and
    // false for another id. News, in contrast, waits for Tick.
    EXPECT_THAT(java().heard(), ElementsAre("isFirstInstall|true", "checkNotifyIsOpen|true|false"));
    EXPECT_THAT(game.heard, IsEmpty());
    Platform::get().Tick();
    // The last but one holds a zero byte, so its length of 27 is given; without it the string
    // would end after "ü". EF BF BD is the replacement character U+FFFD.
    EXPECT_THAT(game.heard, ElementsAre("quit|1|", "hosts|login.example|8080|http://更新|a;b|",
                                        "login|1|2|7|مرحبا 😀|9000000000|||",
                                        std::string("logout|3|4|c|д|e|ü\0f|\xEF\xBF\xBD|", 27), "video|"));
    // A second Tick must bring nothing, since the first has emptied the queue.
    game.heard.clear();
    Platform::get().Tick();
    EXPECT_THAT(game.heard, IsEmpty());
}

TEST(Bridge, AFailureInJavaStopsNothing) {
    java().setBroken(true);
    Platform::get().playVideo();
    EXPECT_EQ(Platform::get().getDeviceUUID(), "");
    // The machine is shared by the tests of the process, so it must not stay broken. The one line
    // below comes from the second playVideo; the first left none.
    java().setBroken(false);
    Platform::get().playVideo();
    EXPECT_THAT(java().heard(), ElementsAre("playVideo"));
}

}  // namespace
