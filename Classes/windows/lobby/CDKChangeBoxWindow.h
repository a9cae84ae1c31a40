#pragma once

#include "engine/TextInput.h"
#include "ui/IWindow.h"

// Takes the code of a gift. It stays open when the server does not know the code.
class CDKChangeBoxWindow : public IWindow {
public:
    CDKChangeBoxWindow();

protected:
    void onLoad() override;

private:
    void redeem();

    engine::Weak<engine::EditBox> m_code;
};
