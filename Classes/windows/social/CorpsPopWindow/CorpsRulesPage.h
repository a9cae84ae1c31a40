#pragma once

#include "ui/Form.h"

class CorpsPopWindow;

// The page of the corps' pop-up where leader and officers set its badge, its texts, and who may come in. What
// they change counts when the server has agreed.
class CorpsRulesPage : public Form {
public:
    explicit CorpsRulesPage(CorpsPopWindow& window) : m_window(window) {}
    void load(const Form& window);
    void show();

private:
    void setIcon(int iconTemplateId);
    void setAsksFirst(bool asksFirst);
    void setLevel(int level);
    void save() const;

    CorpsPopWindow& m_window;
    int m_icon = -1;
    bool m_asksFirst = false;
    int m_level = 1;
};
