#pragma once

#include "controls/fields/panel.h"

#include <functional>

// What one line of a screen's table of fields may say after the field's name, caption and column:
//     TQORCombo& pdcbDegreeType = field<TQORCombo>("pdcbDegreeType", "Degree Type",
//     "Degree").codes("IO_EducationDegree");
template <class T>
class Field {
public:
    explicit Field(T& control) : control_(control) {}
    operator T&() const { return control_; }

    // The value
    const Field& required() const { return control_.SetRequired(true), *this; }
    const Field& numeric() const { return control_.A_QORNumeric = true, *this; }
    const Field& readOnly() const { return control_.SetIsReadOnly(true), *this; }
    const Field& notSaved() const { return control_.A_IncludeWhenSave = false, *this; }
    const Field& table(const char* name) const { return control_.A_QORTable = QString::fromLatin1(name), *this; }
    const Field& length(int characters) const { return control_.SetMaxLength(characters), *this; }
    // What the screen has against a value: the reason, or nothing. Leaving the field and saving ask.
    const Field& refuses(std::function<QString()> rule) const { return control_.SetRule(std::move(rule)), *this; }
    const Field& pickedOnly() const { return control_.SetPickedOnly(), *this; }
    const Field& password() const { return control_.SetPassword(true), *this; }

    // Lists: a code table, shown as "TX - Texas" or by its descriptions alone; or a few items of the screen's own
    const Field& codes(const char* table) const { return control_.SetCodes(QString::fromLatin1(table)), *this; }
    const Field& descriptions(const char* table) const { return control_.SetDescriptions(QString::fromLatin1(table)), *this; }
    const Field& labelGroups() const { return control_.SetLabelGroups(), *this; }
    const Field& keyType(const char* key) const { return control_.SetKeyType(QString::fromLatin1(key)), *this; }
    const Field& items(const QStringList& items) const { return control_.SetItems(items), *this; }

    // Keys of other records, web and mail addresses
    const Field& keyOf(const char* table) const { return control_.SetKeyTable(QString::fromLatin1(table)), *this; }
    const Field& monthYear() const { return control_.SetMaskType(T::MonthYear), *this; }
    const Field& mail() const { return control_.SetEditType(T::edMail), *this; }

    template <class Mask>
    const Field& mask(Mask mask) const {
        return control_.SetMaskType(mask), *this;
    } // TQORMaskEdit::PhoneExt, ...
    const Field& timeOnly() const { return control_.HideDate(), *this; }
    const Field& ahead() const { return control_.SetAhead(), *this; } // a day to come: in January, 12/30 is this year's
    const Field& past() const { return control_.SetPast(), *this; }   // a day that was: a birthday of 7/4/70, or of 7/4
    const Field& selects(int value) const { return control_.A_SelectValue = value, *this; } // of a radio button

    // Numbers
    const Field& nullable() const { return control_.A_QORNull = true, *this; }
    const Field& money(int decimals = 2) const { return control_.SetMoney(decimals), *this; }
    const Field& decimals(int decimals) const { return control_.SetDecimals(decimals), *this; }
    const Field& whole() const { return control_.SetWhole(), *this; }
    const Field& range(double from, double to) const { return control_.SetRange(from, to), *this; }

    // What happens
    const Field& status(const char* text) const { return control_.SetStatusMsg(QString::fromUtf8(text)), *this; }
    const Field& lookup(std::function<void()> handler) const { return control_.SetLookup(std::move(handler)), *this; }
    const Field& jump(std::function<void()> handler) const { return control_.SetJump(std::move(handler)), *this; }
    const Field& onChange(std::function<void()> handler) const { return control_.OnChange(std::move(handler)), *this; }
    const Field& onLeave(std::function<void()> handler) const { return control_.OnLeave(std::move(handler)), *this; }
    const Field& onEnterKey(std::function<void()> handler) const { return control_.SetOnEnterKey(std::move(handler)), *this; }

    // Place. Fields are spread over the two columns of their group by themselves, so most screens say nothing here.
    const Field& left() const { return control_.A_QORSColumn = TQORPanel::ColLeft, *this; }     // begins a row
    const Field& right() const { return control_.A_QORSColumn = TQORPanel::ColRight, *this; }   // beside the one before
    const Field& beside() const { return control_.A_QORSColumn = TQORPanel::ColBeside, *this; } // in the same cell
    const Field& wide() const { return control_.A_QORSColumn = TQORPanel::ColBoth, *this; }
    const Field& lines(int lines) const { return control_.SetLines(lines), *this; } // of a memo; 0: all the room there is
    const Field& hidden() const { return control_.hide(), *this; }                  // a column that follows from what happens elsewhere

private:
    T& control_;
};
