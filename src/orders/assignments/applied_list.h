#pragma once

#include "screens/record_list.h"

// Who has applied for an order at the agency's portal.
class AppliedList : public RecordList {
public:
    explicit AppliedList(FormFields& form);

private:
    QString employee() const { return grid.CellText("Employee ID"); }
    void addToMatch();
};
