#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// What a sweep through the ruins has brought, floor by floor.
class SweepWindow : public IWindow {
public:
    SweepWindow();

protected:
    void onLoad() override;

private:
    void showNext();
    void end();

    TemplateList m_rows;
    int m_nShown = 0;
};
