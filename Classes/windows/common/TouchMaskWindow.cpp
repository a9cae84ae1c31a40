#include "windows/common/TouchMaskWindow.h"

TouchMaskWindow::TouchMaskWindow() : IWindow("TouchMaskWindow") {
    handle({
        {EventId::kShowTouchMask, Opens},
        {EventId::kCloseTouchMask, WhileOpen, [this] { Destroy(); }},
    });
}
