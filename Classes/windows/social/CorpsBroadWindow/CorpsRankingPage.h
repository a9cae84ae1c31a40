#pragma once

#include "ui/Form.h"
#include "ui/TemplateList.h"

struct CorpsData;

// The page of the corps' board that lists all corps, the strongest first.
class CorpsRankingPage : public Form {
public:
    static void ask(int page);

    void load(const Form& window);
    void show();

private:
    void fillIn(const Form& row, const CorpsData& corps);

    TemplateList m_all;
};
