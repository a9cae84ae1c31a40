/*
 * Shows a help panel with its words at the tap of a button, and at a tap on the panel shrinks the
 * words before hiding it.
 */
#include "windows/hero/HowToPanel.h"

#include "engine/Actions.h"

using namespace engine;

void bindHowToPanel(const Form& window, const std::string& windowName) {
    bindHowToPanel(window, windowName + "/howtoplay", windowName + "/howtoplay/");
}

void bindHowToPanel(const Form& window, const std::string& button, const std::string& panels,
                    std::function<void()> onShow) {
    Widget* panel = window.find(panels + "panel");
    Widget* words = window.find(panels + "bg");
    window.bindClick(button, [panel, words, onShow] {
        panel->setVisible(true);
        words->setVisible(true);
        // The last closing left the words at scale 0, where they would stay unseen.
        words->setScale(1);
        if (onShow) onShow();
    });
    bindClick(panel, [panel, words] {
        words->stopAllActions();
        words->runAction(
            sequence({easeBackIn(scaleTo(0.28f, 0)), call([panel] { panel->setVisible(false); })}));
    });
}
