#pragma once

#include "ui/Form.h"
#include "ui/GrowingList.h"

struct CorpsData;

// The first page of the corps' board: how the corps stands, and its members. Many members come in row by row.
class CorpsMembersPage : public Form {
public:
    void load(const Form& window);
    void show();

private:
    void showCorps(const CorpsData& corps);
    void showButtons();
    void fillIn(const Form& row, int index);

    GrowingList m_members;
};
