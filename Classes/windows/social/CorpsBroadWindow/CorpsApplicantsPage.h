#pragma once

#include "ui/Form.h"
#include "ui/GrowingList.h"

struct CorpsMemberData;

// The page of the corps' board where leader and officers say who may come in.
class CorpsApplicantsPage : public Form {
public:
    void load(const Form& window);
    void show();

private:
    void fillIn(const Form& row, const CorpsMemberData& applicant);

    Form m_window;  // holds the hint that takes the place of the list
    GrowingList m_applicants;
};
