#include "windows/hero/HowToPanel.h"

#include "engine/Actions.h"

using namespace engine;

void bindHowToPanel(const Form& window, const std::string& windowName) {
    const std::string button = windowName + "/howtoplay";
    Widget* panel = window.find(button + "/panel");
    Widget* words = window.find(button + "/bg");
    window.bindClick(button, [panel] { panel->setVisible(true); });
    bindClick(panel, [panel, words] {
        words->stopAllActions();
        words->runAction(sequence({easeBackIn(scaleTo(0.28f, 0)), call([panel, words] {
                                       panel->setVisible(false);
                                       words->setScale(1);
                                   })}));
    });
}
