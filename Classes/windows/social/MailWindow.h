#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// The player's letters, the first gift of each as its icon. A tap on one opens it.
class MailWindow : public IWindow {
public:
    MailWindow();

protected:
    void onLoad() override;

private:
    void updateMailList();

    TemplateList m_mails;
};
