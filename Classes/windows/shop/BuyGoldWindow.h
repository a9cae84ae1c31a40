#pragma once

#include "ui/IWindow.h"

class SC21022;

// Changes diamonds into gold, once or ten times, and so often a day. With luck a change brings a multiple.
class BuyGoldWindow : public IWindow {
public:
    BuyGoldWindow();

protected:
    void onLoad() override;

private:
    void showPanel(const std::string& name);
    void showOffer(const Params& offer);

    // What the last purchase brought
    void showGain(const SC21022& purchase);
    void showSeries(const SC21022& purchase);
    void fly(const std::string& mark, const std::string& label, int number);

    void buy(int times);

    int m_cost = 0;         // of the next change, in diamonds
    float m_sentenceY = 0;  // where the layout has what ten changes brought
};
