#pragma once

#include "ui/IWindow.h"

struct Ad_JourneyPassData;

// What is advertised once after a stage of the journey: the gift for a first recharge, or a picture whose
// button may lead to the login's gifts.
class AdJourneyPassWindow : public IWindow {
public:
    AdJourneyPassWindow();

private:
    void onLoad() override;
    void showStage();
    void showPicture(const Ad_JourneyPassData& advert);
};
