#pragma once

#include "ui/IWindow.h"

// One letter: its words and, if it has any, its gifts and the button that takes them.
class MailContentWindow : public IWindow {
public:
    MailContentWindow();

protected:
    void onLoad() override;
    void onClose() override { m_mailId = 0; }

private:
    void showMail(int index);

    int64_t m_mailId = 0;  // 0 until the letter is shown
};
