#pragma once

#include "ui/IWindow.h"

// Lies over everything from a request to its reply, so that nothing can be touched twice: while the player
// waits for several, until the last one has ended. A busy sign appears only when the reply takes its time.
class WaitingWindow : public IWindow {
public:
    WaitingWindow();

protected:
    void onLoad() override;

private:
    void OnShowWindowEventHandler(const Params& params);
    void showSign();

    engine::Node* m_holder = nullptr;  // of the sign
};
