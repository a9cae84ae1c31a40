#pragma once

#include <ctime>
#include <string>
#include <vector>

#include "ui/IWindow.h"

// The hall from which the player enters one of the eight shops.
class ShopSelectWindow : public IWindow {
public:
    // A part of the day in which a shop is open, its last minute included. It can't reach past midnight.
    struct TimeLimitData {
        int m_nStartHour = 0;
        int m_nStartMinute = 0;
        int m_nEndHour = 0;
        int m_nEndMinute = 0;

        bool IsOpen() const;
        bool isOpenAt(const std::tm& time) const;
    };

    ShopSelectWindow();

protected:
    void onLoad() override;

private:
    void SetTimeLimit(const Form& button, int shopType);
    void OnShopClick(int shopType);
    void Reminding();
    void updateMoneyInfo();

    std::string m_openingHours;
    std::vector<TimeLimitData> m_timeLimits;
};
