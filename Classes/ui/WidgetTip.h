#pragma once

#include "engine/Node.h"
#include "ui/Words.h"

// Short words that float by over everything and need no answer: WidgetTip::ShowTip(120). Several at a time
// make room for each other.
class WidgetTip : public engine::Node {
public:
    static void ShowTip(const Words& words);
    static void ShowTip(const Words& words, engine::Color3B color);

private:
    void makeRoom(float height);
    void add(const std::string& words, engine::Color3B color);

    static engine::Weak<WidgetTip> ms_pInstance;  // while a tip is in flight
};
