#pragma once

#include <string>

// How the player likes to fight, kept on the device for each of his players.
class PlayerSettings {
public:
    PlayerSettings();
    enum Layout { kManual = 0, kAutomatic = 1 };  // how the lead is commanded
    int layout() const;
    void setLayout(int layout) const;
    bool autoAttack() const;
    bool autoSkill() const;
    void setAutoAttack(bool on) const;
    void setAutoSkill(bool on) const;

private:
    std::string m_player;
};
