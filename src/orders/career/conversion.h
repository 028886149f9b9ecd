#pragma once

#include "controls/form/form_part.h"
#include "core/money.h"

#include <QDate>

class TBForm;

// Temporary work that becomes a permanent place: an order, or one assignment with its employee.
struct WorkToConvert {
    QString order, assignment;
    struct Ending {
        bool wanted = false; // once the career order is stored
        QString reason, comment;
    } ending{};
    Currency salary{}, fee{}; // of an assignment's employee
};

// What the first save of a career order does with the work that it comes from, in its own transaction: the employee
// is placed, and what was converted ends.
class ConvertedWork : public FormPart {
public:
    ConvertedWork(FormFields& form, const WorkToConvert& work) : FormPart(form), work_(work) {}

    bool Any() const { return !work_.order.isEmpty(); }
    bool OfAssignment() const { return !work_.assignment.isEmpty(); }
    QString From() const; // tells the new orders of one customer apart
    const WorkToConvert& operator*() const { return work_; }
    void Agree(const QDate& start, Currency salary, Currency fee); // what the order's screen says by now
    void Finish();                                                 // asks about what is left of the order

    struct Employee { // of the assignment
        QString id;
        QDate start;
    };
    Employee Who() const;

    void Store(const QString& key) override;
    void Stored(bool added) override;

private:
    void place(const QString& careerOrder) const;

    WorkToConvert work_;
    QDate start_; // in the permanent place
};

void EndTemporaryOrder(const QString& orderID, const WorkToConvert::Ending& ending, const QString& note);
void AskToEndTemporaryOrder(const QString& orderID);     // where nobody works any more
TBForm* ConvertToCareerOrder(const WorkToConvert& work); // the new order, open to be completed
