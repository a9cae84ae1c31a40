#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/DrawNodes.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "ui/CustomRichText.h"

struct DialogueData;

// What people say to each other during a fight, one line after the other. A touch anywhere leads to the next
// one; it also reaches what lies below. The lines stand in the dialogue table.
//     WidgetStoryBoard::getInstance()->DoDialogue(7, nullptr, [](bool shown) { ... });
class WidgetStoryBoard : public engine::ColorLayer {
public:
    static WidgetStoryBoard* getInstance();
    bool init();

    // Either function hears false when there is no such dialogue or another one is still running. The end may
    // begin the next dialogue.
    void DoDialogue(int dialogueId, std::function<void(bool)> onStart, std::function<void(bool)> onEnd);
    void Next();
    void Hide();
    void ForceHide();  // without a word to whoever waits for the end

private:
    struct StoryData {
        int side = 1;  // 1 left, 2 right
        std::string name;
        std::string picture;
        std::string text;
        int voice = -1;
    };
    static StoryData prepare(const DialogueData& row);
    void Show();
    void say(const StoryData& line);

    static engine::Weak<WidgetStoryBoard> ms_pInstance;

    std::vector<StoryData> m_lines;
    size_t m_next = 0;
    bool m_running = false;
    std::function<void(bool)> m_onEnd;
    engine::Ref<engine::Sprite> m_board;
    engine::Ref<engine::Sprite> m_speaker;
    engine::Ref<engine::Sprite> m_namePlate;
    engine::Ref<engine::Text> m_name;
    engine::Ref<CustomRichText> m_text;
    engine::Weak<engine::Node> m_marker;  // there is more
};
