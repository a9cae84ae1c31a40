#pragma once

#include <string>

#include "ui/Form.h"

// The windows of the corps war have tabs named alike, and the same examples where its fighters will stand.

std::string warTab(int tab);
// The chosen tab has another picture and lies over the others.
void showWarTab(const Form& window, int count, int chosen);

struct WarExample {
    std::string name;
    std::string corps;
    int role;
    int level;
    int power;
    int seconds;  // of a day
};
WarExample warExample(int number);
