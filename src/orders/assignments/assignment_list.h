#pragma once

#include "screens/record_list.h"

class QMenu;
class TQORSmoothMenu;

// Who works, or has worked, on an order. Several assignments can be ticked and changed together.
class AssignmentList : public RecordList {
public:
    explicit AssignmentList(FormFields& form);
    void OfferAt(TQORSmoothMenu& side); // "Multiple Assignment Updates", while the list is seen

    // What the menus offer.
    void SelectActive() { select("Active"); }
    void SelectSoftBooked() { select("Soft Booked"); }
    void ClearSelection();
    void DeleteSoftBooked();
    void BookHard();
    void ChangeRates();
    void End();
    void ChangeEstimatedEnds();
    void ChangePurchaseOrder();

protected:
    bool eventFilter(QObject* grid, QEvent* event) override;

private:
    void fill(QMenu& menu, bool all);
    void select(const char* column);
    QStringList selected(const char* column = "Active") const; // the ticked ones where it says "Yes"
    void change(const QString& settings, const QStringList& assignments);
    void changed();

    QAction* atSide_ = nullptr;
};
