/*
 * Edits for values of a fixed pattern, built on the plain text edit. A mask type, passed to the
 * constructor or set later, chooses the pattern, while the overrides decide how a value is loaded,
 * checked and read. The kinds derived from it pass their type on and add little else, such as a
 * key and a menu for phones.
 */
#pragma once

#include "controls/fields/text_edit.h"
#include "controls/house_style.h"

class MaskedLineEdit;

// Text of a fixed pattern. Only what is typed is stored, without the pattern's signs.
class TQORMaskEdit : public TQORxEdit {
    Q_OBJECT

public:
    // The order counts: custom fields cast a word's place in a list of their own to this type, so
    // PHONE at 2 becomes Phone. MonthDay, the last, has no word there.
    enum TMaskType { none, SSN, Phone, PhoneExt, MonthYear, MonthDayYear, TimeField, FederalID, PhoneExt5, MonthDay };

    explicit TQORMaskEdit(QWidget* parent = nullptr) : TQORMaskEdit(none, parent) {}

    void Load(const QString& value) override;
    QString LoadBeneath(const QString& value) override;
    QString GetEditText() const override; // without the pattern's signs
    void SetEditText(const QString& text) override;
    QString GetSQLText() const override;
    bool ValidDataValue() const override;
    QString InvalidDataMessage() const override;

    void SetMaskType(TMaskType type);
    void SetColumnLength(int) override {} // the pattern says it
    int editWidth() const override { return house::shortEdit; }

protected:
    TQORMaskEdit(TMaskType type, QWidget* parent);
    void lookupNow() override; // the calendar, for dates
    void accept() override;
    // A date has its calendar to offer, even where the base knows of no lookup.
    bool looksUp() const override { return type_ == MonthDayYear || TQORxEdit::looksUp(); }
    QString usualStatus() const override;

    MaskedLineEdit* masked_;

private:
    QString filled(const QString& text) const;
    QString stored() const;

    TMaskType type_;
};

// F3 dials.
class TQORxPhone : public TQORMaskEdit {
    Q_OBJECT

public:
    explicit TQORxPhone(QWidget* parent = nullptr) : TQORMaskEdit(Phone, parent) {}
    void Dial();

protected:
    bool key(QKeyEvent& event) override;
    void fillMenu(QMenu& menu) override;
};

class TQORxFax : public TQORxPhone {
    Q_OBJECT

public:
    using TQORxPhone::TQORxPhone;

protected:
    QString usualStatus() const override { return "Enter a Fax number, including area code"; }
};

class TQORxSSN : public TQORMaskEdit {
    Q_OBJECT

public:
    explicit TQORxSSN(QWidget* parent = nullptr) : TQORMaskEdit(SSN, parent) { A_QORSecret = true; }
};
