#pragma once

#include "controls/form/form_part.h"

#include <functional>

class QPushButton;
class TQORCombo;
class TQORNumEdit;
class TQORxDate;
class TQORxEditKey;
class TQORxMemo;

// Who was found for a career order, and how the order ended. A person gets there by accepting an offer and leaves by
// falling off; the order's own save changes only his terms.
class Placement : public FormPart {
public:
    explicit Placement(FormFields& form);

    TQORxEditKey& employee;
    TQORxDate& start;
    TQORNumEdit &salary, &fee;
    TQORxDate& completed;
    TQORCombo& reason;
    TQORxMemo& comment;

    std::function<void()> OnShown; // somebody is placed now, or nobody
    bool Any() const;
    void Show();  // after the fields were filled
    void Clear(); // a copy of the order is open again

    void Loaded(const QString& key) override;

private:
    void lookUp();
    void offer();
    void fallOff();

    QPushButton& fallOff_;
    QString order_, placed_;
};
