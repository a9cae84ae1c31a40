#pragma once

#include <string>

// How the player likes to fight, kept on the device for each of his players.
class PlayerSettings {
public:
    PlayerSettings();
    int layout() const;  // 0 by hand, 1 automatic
    bool autoAttack() const;
    bool autoSkill() const;
    void setAutoAttack(bool on) const;
    void setAutoSkill(bool on) const;

private:
    std::string m_player;
};
