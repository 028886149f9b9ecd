#pragma once

#include "screens/lists/record_list.h"

// Who has applied for an order at the agency's portal.
class AppliedList : public RecordList {
public:
    enum For { Temporary, Career }; // nobody is assigned to a career order
    AppliedList(FormFields& form, For kind);

private:
    QString employee() const { return grid.CellText("Employee ID"); }
    void addToMatch();
};
