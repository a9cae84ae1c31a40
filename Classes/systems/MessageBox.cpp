#include "systems/MessageBox.h"

#include "engine/Log.h"

static MessageBoxHandler g_handler;

void showMessageBox(const std::string& text, MessageBoxType type, MessageBoxAction confirm,
                    MessageBoxAction cancel) {
    if (g_handler) {
        g_handler(text, type, std::move(confirm), std::move(cancel));
        return;
    }
    engine::log("Nobody can show the player: %s", text.c_str());
}

void setMessageBoxHandler(MessageBoxHandler handler) {
    g_handler = std::move(handler);
}
