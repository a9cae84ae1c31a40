package quillon;

import java.nio.charset.StandardCharsets;

/** Plays the phone's side for the test: notes what the game says, and speaks to it from a thread of its own. */
public class Phone {
    private static final StringBuilder heard = new StringBuilder();
    private static boolean isBroken;

    private static synchronized void note(String method, Object... values) {
        if (isBroken) throw new IllegalStateException("the phone is broken");
        heard.append(method);
        for (Object value : values) heard.append('|').append(value);
        heard.append('\n');
    }

    /** For the test: what was noted since the last call. */
    static synchronized byte[] takeHeard() {
        byte[] text = heard.toString().getBytes(StandardCharsets.UTF_8);
        heard.setLength(0);
        return text;
    }

    static synchronized void setBroken(boolean broken) {
        isBroken = broken;
    }

    static void load(String library) {
        System.load(library);
    }

    // What the game calls.
    static String getDeviceUUID() { note("getDeviceUUID"); return "d\u00e9vice-\u8a2d\u5099-\ud83d\udcf1"; }
    static void initAppEnd() { note("initAppEnd"); }
    static void appEnterFrontGround() { note("appEnterFrontGround"); }
    static void appEnterBackGround() { note("appEnterBackGround"); }
    static void loginAllPlatform() { note("loginAllPlatform"); }
    static void logoutAllPlatform() { note("logoutAllPlatform"); }
    static void loginPlatform() { note("loginPlatform"); }
    static void quitPlatform() { note("quitPlatform"); }
    static void loginServerSuccess(String a, String b, String c) { note("loginServerSuccess", a, b, c); }
    static void enterGameSuccess(String a, String b, String c, int d, int e, String f, String g, String h,
                                 String i, String j) {
        note("enterGameSuccess", a, b, c, d, e, f, g, h, i, j);
    }
    static void createRole(String a, String b, String c, int d, int e, String f, String g) {
        note("createRole", a, b, c, d, e, f, g);
    }
    static void roleLvUp(String a) { note("roleLvUp", a); }
    static void cleanAllNotify(String a) { note("cleanAllNotify", a); }
    static void notifyCenter(int a, String b, String c, String d, String e) { note("notifyCenter", a, b, c, d, e); }
    static void closeByAndroidActvity() { note("closeByAndroidActvity"); }
    static void playVideo() { note("playVideo"); }
    static void showSDKCenter() { note("showSDKCenter"); }
    static void showSDkSuspendWindow(boolean a) { note("showSDkSuspendWindow", a); }
    static void logEventRecord(int a) { note("logEventRecord", a); }
    static void showSDKCustomerService() { note("showSDKCustomerService"); }

    // What it calls.
    static native boolean isFirstInstall();
    static native void onGameQuit(boolean needPopBox);
    static native void onGetSdkHostSuccess(String host, String port, String update, String serverList);
    static native void onLoginResultHandler(int a, int b, String channelId, String data, String adChannelId,
                                            String c, String d);
    static native void onLogoutResultHandler(int a, int b, String c, String d, String e, String f, String g);
    static native void playVideoEnd();
    static native boolean checkNotifyIsOpen(int id);

    /** Says everything once, from another thread, and notes the answers. */
    static void speak() throws InterruptedException {
        Thread thread = new Thread(() -> {
            onGameQuit(true);
            onGetSdkHostSuccess("login.example", "8080", "http://\u66f4\u65b0", "a;b");
            onLoginResultHandler(1, 2, "7", "\u0645\u0631\u062d\u0628\u0627 \ud83d\ude00", "9000000000", null, "");
            onLogoutResultHandler(3, 4, "c", "\u0434", "e", "\u00fc\u0000f", "\ud83d");
            playVideoEnd();
            note("isFirstInstall", isFirstInstall());
            note("checkNotifyIsOpen", checkNotifyIsOpen(5), checkNotifyIsOpen(6));
        });
        thread.start();
        thread.join();
    }
}
