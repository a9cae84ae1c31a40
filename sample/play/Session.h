#pragma once

#include <memory>
#include <string>

#include "engine/Director.h"

// The game without its procedures: systems, tables and windows, on a package.
class Session : public engine::Application {
public:
    explicit Session(const std::string& package);
    ~Session() override;

    bool applicationDidFinishLaunching() override;
    void tick(float dt) override;

private:
    struct Systems;
    std::unique_ptr<Systems> m_systems;
};
