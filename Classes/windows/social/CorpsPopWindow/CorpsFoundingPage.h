#pragma once

#include "ui/Form.h"

class CorpsPopWindow;

// The page of the corps' pop-up where a player founds a corps: its name, its badge and what it costs.
class CorpsFoundingPage : public Form {
public:
    explicit CorpsFoundingPage(CorpsPopWindow& window) : m_window(window) {}
    void load(const Form& window);
    void show();

private:
    void setIcon(int iconTemplateId);
    void found() const;

    CorpsPopWindow& m_window;
    int m_icon = 1;
};
