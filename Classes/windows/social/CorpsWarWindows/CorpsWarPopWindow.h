#pragma once

#include <string>
#include <vector>

#include "ui/GrowingList.h"
#include "ui/IWindow.h"

// Two lists of a war: who has fought whom, which three boxes filter, and the tasks of its fighters.
class CorpsWarPopWindow : public IWindow {
public:
    CorpsWarPopWindow();

protected:
    void onLoad() override;
    void onTick() override;

private:
    enum Page { Reports = 1, Tasks = 2 };
    struct Report {
        std::string attacker;
        std::string defender;
        int seconds = 0;  // of the day
        int kind = 0;
    };

    void showPage(int page);
    void filter();
    static void fillIn(const Form& row, const Report& report);
    static void fillInTask(const Form& row, int index);

    std::vector<Report> m_all;
    std::vector<Report> m_shown;
    GrowingList m_reports;
    GrowingList m_tasks;
};
