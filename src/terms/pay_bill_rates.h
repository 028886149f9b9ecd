#pragma once

#include "controls/form/form_part.h"
#include "terms/rate_terms.h"

#include <QObject>

#include <optional>

class QGroupBox;
class LateLabel;
class QLabel;
class TQORNumEdit;

void RefuseNegative(TQORNumEdit& amount, const char* what = "A rate");

// The small table of pay and bill rates, what follows from each, and whether they earn enough. F2 in a rate opens the
// calculator, the keypad's * clears them all.
//     PayBillRates rates{*this, {"pdnumPayRate", "pdnumBillRate", ...}, [this] { return billing.Terms(); }};
class PayBillRates : public QObject, public FormPart {
public:
    struct Names { // of the fields; their columns are the same everywhere
        const char *regularPay, *regularBill, *overtimePay, *overtimeBill, *doublePay, *doubleBill;
    };
    enum Work { Agreed, Planned }; // an order may wait for its rates, who works has some
    PayBillRates(FormFields& form, const Names& names, std::function<RateTerms()> terms, Work work = Agreed);

    QGroupBox& group;
    Rates Get() const;
    void Set(const Rates& rates); // as if typed
    void Clear();
    void ShowMargin(); // also when the terms have changed

    void Loaded(const QString& key) override;
    bool Refuses() override; // asks whether somebody shall work for nothing
    void Stored(bool) override { stored_ = Get(); }

protected:
    bool eventFilter(QObject* edit, QEvent* event) override;

private:
    struct Row {
        TQORNumEdit &pay, &bill;
    };
    Row row(FormFields& form, const char* caption, const char* band, const char* pay, const char* bill);
    void follow(RateLeft left);
    void calculate();
    void judge(QLabel& label) const;

    std::function<RateTerms()> terms_;
    std::array<Row, 3> rows_;
    LateLabel& verdict_;
    const Work work_;
    Rates before_{};
    std::optional<Rates> stored_;
};
