#pragma once

#include <bitset>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "ui/GuideTable.h"

class GuideWindow;

// The tutorials, called guides: which there are, and which the player has passed. The rest of the game starts
// one where it fits and says so when the player has done what it may have asked for; the running guide itself
// is the GuideWindow's.
class GuideSystem : public vestra_win::Singleton<GuideSystem> {
public:
    bool Init();
    void Tick() {}
    void Destroy();

    void loadGuideFile();
    void parseGuideData(const std::string& json);
    const Guide* GetGuideData(int type) const;  // null when the table has none

    bool IsThisGuidePassed(int type) const;
    // Most are kept on the device and told to the server; those of the first battles come again.
    void SetThisGuidePassed(int type);
    // The player enters the game. What only this device knows is told to the server.
    void AssignUserGuideData(const std::vector<int>& passed);

    // False when the guide cannot start now; whoever asked goes on without it.
    bool StartGuide(int type);
    // The player has done what a step may wait for. The log names the caller's file.
    void Next(const char* who = __builtin_FILE());
    void Stop();
    bool IsGuiding() const;
    int GetCurrentGuidingType() const;  // -1 when none runs
    int GetCurrentGuidingStep() const;  // from 0 on; -1 when none runs

    // Agreed with callers elsewhere
    void ResetLocalGuideProfile();  // for the makers of the game
    void Finish();

private:
    static constexpr int kTypes = 128;
    static bool isType(int type) { return type >= 0 && type < kTypes; }
    static GuideWindow* window();  // null when the game has none

    std::map<int, Guide> m_guides;
    std::bitset<kTypes> m_passed;
};
