#pragma once

#include <memory>
#include <string>

#include "engine/Driver.h"

class QuillonApp;

// The whole game on a package, in the lobby, without a phone and a network: it hears only what a script says.
class Session {
public:
    Session(engine::Driver& player, const std::string& package);
    ~Session();

    bool start();  // false, with lines in the log, when the game cannot start

private:
    engine::Driver& m_player;
    std::unique_ptr<QuillonApp> m_app;
};
