#pragma once

#include "engine/TextInput.h"
#include "ui/IWindow.h"

// Asks the player for a new name and tells what it costs.
class NameChangeBoxWindow : public IWindow {
public:
    NameChangeBoxWindow();

protected:
    void onLoad() override;

private:
    void showPrice(int price);
    void rename();

    engine::Weak<engine::EditBox> m_name;
};
