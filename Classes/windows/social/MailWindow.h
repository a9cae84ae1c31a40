#pragma once

#include "ui/GrowingList.h"
#include "ui/IWindow.h"

// The player's letters, the first gift of each as its icon. A tap on one opens it.
class MailWindow : public IWindow {
public:
    MailWindow();

protected:
    void onLoad() override;

private:
    void updateMailList();

    GrowingList m_mails;
};
