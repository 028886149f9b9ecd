#pragma once

#include "controls/form/form_part.h"

#include <QDate>
#include <vector>

class TQORxDate;
class TQORxEdit;

// What every order has and a career order doesn't show: hours, rates, taxes. Copies and conversions take it over.
class KeptColumns : public FormPart {
public:
    explicit KeptColumns(FormFields& form);

    void Begin();                      // those of a new order
    void BeginsOn(const QDate& start); // the order counts as open for some years
    void ForOnePerson();
    void ClearRates();

private:
    TQORxEdit& kept(const char* column, bool isNumber = true);

    TQORxDate& end_;
    TQORxEdit &type_, &stateTax_, &performance_, &weeklyHours_, &quantity_, &minimumWaived_, &expenses_;
    std::vector<TQORxEdit*> rates_;
};
