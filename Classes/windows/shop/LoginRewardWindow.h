#pragma once

#include "ui/GrowingList.h"
#include "ui/IWindow.h"

// What players of a new server get for each of its first days. The welfare window has the same gifts on one
// of its pages.
class LoginRewardWindow : public IWindow {
public:
    LoginRewardWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void updatePageInfo();

    GrowingList m_gifts;
};
