/*
 * Opens on one event and destroys itself on another, with no other logic here.
 */
#include "windows/common/TouchMaskWindow.h"

#include "systems/events/CommonEvents.h"

TouchMaskWindow::TouchMaskWindow() : IWindow("TouchMaskWindow") {
    handle({
        {EventId::kShowTouchMask, Opens},
        {EventId::kCloseTouchMask, WhileOpen, [this] { Destroy(); }},
    });
}
