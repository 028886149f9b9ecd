#pragma once

#include "screens/lists/record_list.h"
#include "screens/records/record_context.h"

class QMenu;
class TQORSmoothMenu;

// Who works, or has worked, on an order. Several assignments can be ticked and changed together.
class AssignmentList : public RecordList {
public:
    explicit AssignmentList(FormFields& form);
    void OfferAt(TQORSmoothMenu& side); // "Multiple Assignment Updates", while the list is seen

protected:
    QString Elsewhere() const override { return RowsElsewhere(TQORContext::Assignment, TQORContext::Order, record()); }
    bool eventFilter(QObject* grid, QEvent* event) override;

private:
    struct Command;
    static const Command commands[];
    void fill(QMenu& menu, bool all); // else only what changes the ticked ones

    void selectActive() { select("Active"); }
    void selectSoftBooked() { select("Soft Booked"); }
    void clearSelection();
    void deleteSoftBooked();
    void bookHard();
    void changeRates();
    void end();
    void changeEstimatedEnds();
    void changePurchaseOrder();

    void select(const char* column);                                      // ticks where it says "Yes"
    QStringList selected(const char* column = "Active") const;            // the ticked ones where it says "Yes"
    bool change(const QString& settings, const QStringList& assignments); // false: nothing was chosen, or somebody is at work

    QAction* atSide_ = nullptr;
};
