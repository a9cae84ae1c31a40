#pragma once

#include "ui/IWindow.h"

// The gift for the first recharge: leads there, and gives it afterwards.
class FirstRechargeWindow : public IWindow {
public:
    FirstRechargeWindow();

protected:
    void onLoad() override;

private:
    void show();
};
