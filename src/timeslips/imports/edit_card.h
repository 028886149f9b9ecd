/*
 * Pairs each edit field with a label that shows the file's text, and accepts the dialog only when
 * a text has changed.
 */
#pragma once

#include "controls/fields/label.h"
#include "screens/forms/dialog_form.h"
#include "timeslips/imports/card_import.h"

// Corrects one line of a file. Beside each field stands what the file says.
class TBaseEditCard : public TBaseOKCancelForm {
public:
    explicit TBaseEditCard(CardLine& line) : line_(line) {}

protected:
    template <class T>
    Field<T> value(const char* name, const char* caption, int original) {
        T& edit = field<T>(name, caption);
        TQORLabel& before = field<TQORLabel>((QByteArray(name) + "Before").constData(), "").beside();
        // value() gives an empty text where the line is too short.
        before.Load(line_.fields.value(original));
        return Field<T>(edit);
    }
    // Needs an index that exists in the line, which is the caller's and changes at once.
    void put(int at, const QString& text) {
        if (line_.fields[at] == text) return;
        line_.fields[at] = text;
        isChanged_ = true;
    }
    void finish() { isChanged_ ? TBaseOKCancelForm::bSaveClick() : reject(); }

    CardLine& line_;

private:
    bool isChanged_ = false;
};
