#pragma once

#include "screens/openers.h"
#include "screens/record_form.h"
#include "screens/record_summary.h"

// The base of the small records that hang off a division and stay with it: the division stands above them, and its key
// leads to its master.
class TBaseDivisionForm : public TBaseForm {
    Q_OBJECT

public:
    TBaseDivisionForm(const char* screenID, RecordTable record, const QString& divisionID, const QString& recordKey);

    // Several of one division may be open, and one new one for each.
    QString Key() const override { return PrimaryID().isEmpty() ? TBaseForm::Key() : PrimaryID(); }

protected:
    void AfterLoad() override;
    bool DeleteRecord() override;

private:
    RecordSummary& mDivisionInfo_;
    TQORPanel& pdeDivision_ID_;
};
