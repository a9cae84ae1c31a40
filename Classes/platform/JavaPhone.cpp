// The far end of the bridge on a phone: the Java class quillon.Phone. The Java virtual machine finds it by
// itself when it loads the game as a library.
#include <jni.h>

#include "engine/Log.h"
#include "engine/Utf8.h"
#include "platform/IPhone.h"
#include "platform/Platform.h"

namespace {

constexpr char kClass[] = "quillon/Phone";
// Asked for in environment() and returned from JNI_OnLoad, so that both speak of the same
// interface.
constexpr jint kVersion = JNI_VERSION_1_6;

// Set once in JNI_OnLoad before anything else there; environment() and the leave of a thread
// depend on it.
JavaVM* machine = nullptr;

// Java's letters have 16 bits; those beyond take two of them. Its own UTF-8 functions write such letters in a
// way of their own, which nobody else reads.
jstring toJava(JNIEnv* env, const std::string& text) {
    std::u16string letters;
    // A zero from next ends the loop, so a zero letter inside the text would end it too.
    for (size_t at = 0; char32_t letter = engine::utf8::next(text, at);) {
        if (letter < 0x10000) {
            letters += char16_t(letter);
            continue;
        }
        // The 20 bits above 0x10000 are split into two halves of ten. For 0x1F600 that leaves
        // 0xF600: the upper half 0x3D gives 0xD83D, the lower half 0x200 gives 0xDE00.
        letters += char16_t(0xD800 + ((letter - 0x10000) >> 10));
        letters += char16_t(0xDC00 + ((letter - 0x10000) & 0x3FF));
    }
    return env->NewString(reinterpret_cast<const jchar*>(letters.data()), jsize(letters.size()));
}

// Writes one letter as UTF-8; fromJava has joined pairs by then, so no half of a pair gets here.
void append(std::string& text, char32_t letter) {
    if (letter < 0x80) {
        text += char(letter);
        return;
    }
    // The first byte carries the mark of the length and the highest bits, each following one six
    // bits more. 0x20AC has two following bytes: 0xE0 | 2 is 0xE2, then come 0x82 and 0xAC.
    int following = letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
    static const int kFirst[] = {0, 0xC0, 0xE0, 0xF0};
    text += char(kFirst[following] | (letter >> (6 * following)));
    while (following-- > 0)
        text += char(0x80 | ((letter >> (6 * following)) & 0x3F));
}

std::string fromJava(JNIEnv* env, jstring text) {
    if (!text) return "";
    std::u16string letters(size_t(env->GetStringLength(text)), u'\0');
    env->GetStringRegion(text, 0, jsize(letters.size()), reinterpret_cast<jchar*>(letters.data()));
    std::string result;
    for (size_t i = 0; i < letters.size(); ++i) {
        char32_t letter = letters[i];
        if (letter >= 0xD800 && letter < 0xE000) {
            // Only an upper half directly followed by a lower one is a pair. 0xD83D and 0xDE00
            // give 0x10000 + (0x3D << 10) + 0x200, which is 0x1F600, and ++i skips the second
            // half. A half on its own becomes the replacement letter 0xFFFD, since UTF-8 has no
            // form for it.
            bool isPair = letter < 0xDC00 && i + 1 < letters.size() && (letters[i + 1] & 0xFC00) == 0xDC00;
            letter = isPair ? 0x10000 + ((letter - 0xD800) << 10) + (letters[++i] - 0xDC00) : 0xFFFD;
        }
        append(result, letter);
    }
    return result;
}

// A phone's jni.h has this thread's interface handed over as a JNIEnv**, a PC's as a void**.
template <class Interface>
jint attach(jint (JavaVM::*attachThread)(Interface**, void*), JNIEnv** env) {
    return (machine->*attachThread)(reinterpret_cast<Interface**>(env), nullptr);
}

// The machine's interface for this thread. A thread that Java does not know is introduced to it, and takes
// its leave when it ends.
JNIEnv* environment() {
    JNIEnv* env = nullptr;
    // Java's own threads and those already introduced end here, so the leave below is set up just
    // for threads that this function has attached itself.
    if (machine->GetEnv(reinterpret_cast<void**>(&env), kVersion) == JNI_OK) return env;
    if (attach(&JavaVM::AttachCurrentThread, &env) != JNI_OK) return nullptr;
    // Made when a thread first passes here and destroyed when that thread ends. Java wants an
    // attached thread to be detached before it exits.
    thread_local struct Leave {
        ~Leave() { machine->DetachCurrentThread(); }
    } leave;
    (void)leave;
    return env;
}

class JavaPhone : public IPhone {
public:
    // The class has to be a global reference: it is used from later calls and other threads, where
    // a local one is no longer valid.
    explicit JavaPhone(jclass phone) : m_class(phone) {}

    void call(const char* method, const Values& values) override {
        enter(method, values, "V", [&](JNIEnv* env, jmethodID id, const jvalue* arguments) {
            env->CallStaticVoidMethodA(m_class, id, arguments);
        });
    }

    std::string askText(const char* method) override {
        std::string text;
        enter(method, {}, "Ljava/lang/String;", [&](JNIEnv* env, jmethodID id, const jvalue* arguments) {
            jobject answer = env->CallStaticObjectMethodA(m_class, id, arguments);
            // After an exception the answer means nothing, and reading a string is not allowed
            // while one is pending. The text then stays empty, and enter clears and logs the
            // exception.
            if (!env->ExceptionCheck()) text = fromJava(env, static_cast<jstring>(answer));
        });
        return text;
    }

private:
    using Call = std::function<void(JNIEnv*, jmethodID, const jvalue*)>;

    // Does what call and askText have in common: it builds the Java signature from the values,
    // looks the static method up, lets the given function make the call and tidies up after it.
    // The local frame has room for one reference for each value and one for the answer, so a
    // thread that stays attached does not pile them up.
    void enter(const char* method, const Values& values, const char* result, const Call& call) {
        JNIEnv* env = environment();
        // The frame gives the texts back when the call is over.
        if (!env || env->PushLocalFrame(jint(values.size()) + 1) != 0) return;
        std::string signature = "(";
        std::vector<jvalue> arguments(values.size());
        // The alternative that a value holds decides its Java type, so the caller's C++ types must
        // match the Java method exactly. A number followed by a text, with no result, gives
        // (ILjava/lang/String;)V.
        for (size_t i = 0; i < values.size(); ++i) {
            if (const int* number = std::get_if<int>(&values[i])) {
                signature += "I";
                arguments[i].i = *number;
            } else if (const bool* is = std::get_if<bool>(&values[i])) {
                signature += "Z";
                arguments[i].z = *is;
            } else {
                signature += "Ljava/lang/String;";
                arguments[i].l = toJava(env, std::get<std::string>(values[i]));
            }
        }
        signature += std::string(")") + result;
        jmethodID id = env->GetStaticMethodID(m_class, method, signature.c_str());
        if (id) call(env, id, arguments.data());
        // Both a missing method and a failing one leave an exception pending. It must be cleared
        // before further calls into Java; id tells the two cases apart for the log.
        if (env->ExceptionCheck()) {
            env->ExceptionClear();
            engine::log("The phone's %s%s %s", method, signature.c_str(), id ? "has failed" : "is missing");
        }
        env->PopLocalFrame(nullptr);
    }

    jclass m_class;
};

// What Java calls. These run on its threads.

jboolean isFirstInstall(JNIEnv*, jclass) {
    return Platform::get().isFirstInstall();
}

void onGameQuit(JNIEnv*, jclass, jboolean needPopBox) {
    Platform::get().onGameQuit(needPopBox);
}

void onGetSdkHostSuccess(JNIEnv* env, jclass, jstring host, jstring port, jstring update, jstring servers) {
    // The Java strings are valid only during this call, whereas Platform delivers the message
    // later. So they are copied to UTF-8 here, on the calling thread.
    Platform::get().onGetSdkHostSuccess(fromJava(env, host), fromJava(env, port), fromJava(env, update),
                                        fromJava(env, servers));
}

void onLoginResultHandler(JNIEnv* env, jclass, jint a, jint b, jstring channelId, jstring sData,
                          jstring adChannelId, jstring c, jstring d) {
    Platform::get().onLoginResultHandler(a, b, fromJava(env, channelId), fromJava(env, sData),
                                         fromJava(env, adChannelId), fromJava(env, c), fromJava(env, d));
}

void onLogoutResultHandler(JNIEnv* env, jclass, jint a, jint b, jstring c, jstring d, jstring e, jstring f,
                           jstring g) {
    Platform::get().onLogoutResultHandler(a, b, fromJava(env, c), fromJava(env, d), fromJava(env, e),
                                          fromJava(env, f), fromJava(env, g));
}

void playVideoEnd(JNIEnv*, jclass) {
    Platform::get().playVideoEnd();
}

jboolean checkNotifyIsOpen(JNIEnv*, jclass, jint id) {
    return Platform::get().checkNotifyIsOpen(id);
}

// Neighbouring literals join, so "(" TEXT TEXT ")V" is the signature of a method that takes two
// strings.
#define TEXT "Ljava/lang/String;"

// The casts drop const because some versions of jni.h declare these fields as plain char*, and
// make one pointer type of functions with different parameters. The compiler cannot check the
// signature against the function any more, so the two have to be changed together.
template <class Function>
JNINativeMethod native(const char* name, const char* signature, Function* function) {
    return {const_cast<char*>(name), const_cast<char*>(signature), reinterpret_cast<void*>(function)};
}

}  // namespace

extern "C" JNIEXPORT jint JNI_OnLoad(JavaVM* vm, void*) {
    machine = vm;
    JNIEnv* env = environment();
    // Looked up here, while the library is being loaded, because the class loader of the game is
    // in effect now. From a thread attached later, FindClass would ask the system's loader, which
    // does not know the game's classes.
    jclass phone = env ? env->FindClass(kClass) : nullptr;
    const JNINativeMethod methods[] = {
        native("isFirstInstall", "()Z", isFirstInstall),
        native("onGameQuit", "(Z)V", onGameQuit),
        native("onGetSdkHostSuccess", "(" TEXT TEXT TEXT TEXT ")V", onGetSdkHostSuccess),
        native("onLoginResultHandler", "(II" TEXT TEXT TEXT TEXT TEXT ")V", onLoginResultHandler),
        native("onLogoutResultHandler", "(II" TEXT TEXT TEXT TEXT TEXT ")V", onLogoutResultHandler),
        native("playVideoEnd", "()V", playVideoEnd),
        native("checkNotifyIsOpen", "(I)Z", checkNotifyIsOpen),
    };
    // Registration fails if the Java class does not declare one of these methods as native with
    // the same name and signature. JNI_ERR then makes the loading of the library fail.
    if (!phone || env->RegisterNatives(phone, methods, jint(std::size(methods))) != JNI_OK) {
        engine::log("The Java class %s is missing or lacks one of its native methods", kClass);
        return JNI_ERR;
    }
    // From here on Platform has a far end; calls made earlier would have done nothing.
    Platform::get().setPhone(std::make_unique<JavaPhone>(static_cast<jclass>(env->NewGlobalRef(phone))));
    return kVersion;
}
