#pragma once

#include "customers/small_record.h"
#include "screens/records/record_summary.h"

// The base of the small records that hang off a division and stay with it: the division stands above them, and its key
// leads to its master.
class TBaseDivisionForm : public TSmallRecord {
public:
    TBaseDivisionForm(const char* screenID, RecordTable record, const QString& divisionID, const QString& recordKey);

protected:
    void AfterLoad() override;

private:
    RecordSummary& mDivisionInfo_;
    TQORPanel& pdeDivision_ID_;
};
