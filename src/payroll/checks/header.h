#pragma once

#include "controls/form/form_part.h"
#include "core/money.h"

class QLabel;
class TQORCombo;
class TQORNumEdit;
class TQORxDate;
class TQORxEdit;
class TQORxEditKey;

// The head of a check: whose it is, who pays it, and what it comes to.
class CheckHeader : public FormPart {
public:
    explicit CheckHeader(FormFields& form);

    void ShowStored(const QString& check); // of the history: nothing of it can be changed
    void Begin(const QString& employeeID); // a new one
    void ShowTotals(Currency gross, Currency taxes, Currency deductions);
    QString TaxGroup() const; // of the branch

    TQORxEditKey& employee;
    TQORCombo &branch, &checkbook;
    TQORNumEdit& number;
    TQORxDate& date;
    TQORxEdit& assignment;

private:
    void branchChanged();
    void lookUpAssignment();
    void showAssignment();

    QLabel &taxGroup_, &work_;
    TQORNumEdit &gross_, &taxes_, &deductions_, &net_;
};
