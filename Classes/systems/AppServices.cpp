/*
 * Gives out the application that was set, or else a stand-by object of the base class. The methods
 * here are what that object does, which is to log their own names; an application that doesn't
 * override one of them gets the same.
 */
#include "systems/AppServices.h"

#include "engine/Log.h"

// Not owned: whoever sets it has to call set(nullptr) before the object dies.
static AppServices* g_application = nullptr;

static void nobodyDoes(const char* what) {
    engine::log("There is no application: %s has no effect", what);
}

AppServices& AppServices::get() {
    // One object for the whole run: a field written to it while there is no application doesn't
    // reach the one that is set later.
    static AppServices nobody;
    return g_application ? *g_application : nobody;
}

void AppServices::set(AppServices* application) {
    g_application = application;
}

void AppServices::onLoginServerSuccess(const std::string&, const std::string&, const std::string&) {
    nobodyDoes("onLoginServerSuccess");
}

void AppServices::onAppExit() {
    nobodyDoes("onAppExit");
}

void AppServices::Login(const std::string&, const std::string&) {
    nobodyDoes("Login");
}

void AppServices::ConnectToGameServer() {
    nobodyDoes("ConnectToGameServer");
}

void AppServices::AutoLogin() {
    nobodyDoes("AutoLogin");
}

void AppServices::onEnterGameSuccess() {
    nobodyDoes("onEnterGameSuccess");
}

void AppServices::onEntryAnswered(bool) {
    nobodyDoes("onEntryAnswered");
}

void AppServices::loadingExplore(int) {
    nobodyDoes("loadingExplore");
}

void AppServices::ForceFreeMemory() {
    nobodyDoes("ForceFreeMemory");
}
