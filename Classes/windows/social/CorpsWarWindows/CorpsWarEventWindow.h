#pragma once

#include <vector>

#include "ui/IWindow.h"

// The hours of a war: four days on one line. The present hours are twice as wide as the others, and a mark
// moves along with the time, always in the middle of the view.
class CorpsWarEventWindow : public IWindow {
public:
    CorpsWarEventWindow();

protected:
    void onLoad() override;

private:
    void layOut(engine::Widget* model, int hour, int minute);
    void setAction(float line, float end, int minute);
};
