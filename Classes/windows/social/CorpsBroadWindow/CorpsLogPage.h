#pragma once

#include "ui/Form.h"
#include "ui/GrowingList.h"

// The page of the corps' board that tells what has happened, day by day.
class CorpsLogPage : public Form {
public:
    void load(const Form& window);
    void show();

private:
    GrowingList m_lines;
};
