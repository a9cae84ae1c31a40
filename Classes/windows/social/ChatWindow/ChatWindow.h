#pragma once

#include <array>
#include <map>
#include <string>

#include "engine/ListView.h"
#include "engine/TextInput.h"
#include "state/ChatManager.h"
#include "systems/Countdown.h"
#include "ui/IWindow.h"
#include "ui/Tabs.h"

// What players say to each other, in five lists. The panel slides in from the left edge over whatever is
// there. It stays loaded after it has slid out, so that messages go on finding their place.
class ChatWindow : public IWindow {
public:
    ChatWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void open(const Params& params);
    void slideIn();
    void slideOut();
    float hiddenX() const;

    void showTab(int tab);
    void showInputBar();
    void showInput();
    void showRedDots();

    void takeMessages();
    void addCell(int tab, const _ChatData_& message);
    void join(const _ChatData_& invitation);

    void showPerson(const _ChatData_& message);
    void talkTo(int64_t roleId, const std::string& name);
    void sendMessage();
    void showPause();

    Tabs m_tabs;
    int m_tab = 0;
    std::array<engine::Weak<engine::ListView>, ChatManager::TabCount> m_lists;
    std::map<std::string, engine::Ref<engine::Widget>> m_templates;
    std::array<bool, ChatManager::TabCount> m_isNew = {};  // the list has to show its newest message
    engine::Weak<engine::EditBox> m_input;                 // null where the player can only read
    bool m_isOpen = false;
    int64_t m_receiverId = 0;  // of private messages; 0 until one is chosen
    std::string m_receiverName;
    Countdown m_pause;  // until everybody hears the player again
};
