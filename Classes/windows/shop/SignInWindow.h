#pragma once

#include "state/SignInDataManager.h"
#include "systems/NewDay.h"
#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// The calendar of the month: each day on which the player signs in has its gift, and many days bring another.
class SignInWindow : public IWindow {
public:
    SignInWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void showMonth();
    void showDays();
    void showDay(const Form& cell, const SignDayGoods& day, int number);
    void showGoal();

    // The small windows over the calendar
    void showToday(const SignDayGoods& day);
    void showVipNeeded(int vipLevel);
    void closePopUps();

    void collect(int mode);

    TemplateList m_rows;  // of five days
    NewDay m_newDay;
};
