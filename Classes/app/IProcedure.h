#pragma once

namespace vestra_win {
class MemNode;
}

// A state of the game, as systems/Procedures.h lists them. The application makes each once and has one
// running: Init opens its windows and scene, Destroy closes them, again and again as the player goes to and
// fro.
class IProcedure {
public:
    IProcedure(int type, const char* name) : m_name(name), m_nType(type) {}
    virtual ~IProcedure() = default;

    // As the publisher numbers them. Not unique: the game itself compares Procedure values.
    int GetType() const { return m_nType; }
    const char* GetName() const { return m_name; }  // "LobbyProcedure"

    virtual void Init() = 0;
    virtual void Tick() {}  // every frame from Init on
    virtual void Destroy() = 0;

    virtual void OnSystemEnterBackEventHandler() {}
    virtual void OnSystemEnterFrontEventHandler() {}
    virtual void OnSystemPauseEventHandler() {}
    virtual void OnSystemResumeEventHandler() {}

    // A request did not get through. Sends it again after a while, some times by itself, then when the player
    // says so; he can also go back to the login.
    virtual void OnNetNonConnectedEventHandler();

    static void Tick_Static();    // every frame: the resends
    static void StopResending();  // the player has left: nothing of his waits any more
    // Whether a lost request is worth sending again. Takes the copy of it over.
    static bool IsNeedResend(vestra_win::MemNode* request);

protected:
    void logEnter() const;
    void logLeave() const;

private:
    const char* m_name;
    const int m_nType;
};
