#pragma once

#include <vector>

#include "ui/Form.h"

// The strip of buttons in the lobby for whatever runs at the moment. They come and go with what the server
// says and with the hour, and close up when one is missing.
class LobbyActivities : public Form {
public:
    void load(engine::Widget* root);
    void tick();

    void remind();
    void showSignIn(bool hasReward) const { setShown("lobby/signin/tishi", hasReward); }

    // The targets of a new server, at one of its days.
    static void askForTargets(int day);

private:
    void arrange();
    void showEffect(const std::string& button, int effectId) const;
    void showVipGifts() const;
    void tickRechargeReturn();
    void showOpeningHour() const;
    void openWhatHasOpened();

    struct Button {
        engine::Widget* widget;
        int tag;  // in the table of places
    };
    std::vector<Button> m_buttons;
    int m_catFrame = 0;
};
