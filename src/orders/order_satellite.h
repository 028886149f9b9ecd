#pragma once

#include "screens/forms/record_form.h"
#include "screens/records/record_summary.h"

class TQORxEdit;

struct OrderRef { // whose record it is
    QString id;
};

// The base of the small screens about one order, of either kind: its customer stands in the caption, how it stands
// above the fields.
class TBaseOrderSatellite : public TBaseForm {
public:
    TBaseOrderSatellite(const char* screenID, RecordTable record, const OrderRef& order, const QString& recordKey,
                        RecordSummary::What summary = RecordSummary::OrderAssignments);

protected:
    void AfterLoad() override;

private:
    RecordSummary& summary_;
    TQORxEdit& pdeOrderID_;
};
