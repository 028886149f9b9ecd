#pragma once

#include <QString>

class FormFields;

// A block of a form with a file of its own: its fields, their rules and a share in what the form does with its
// record. Declared as a member where it is seen; the form calls its parts in the order of their declaration.
//
//     class CommissionSplit : public FormPart {
//     public:
//         explicit CommissionSplit(FormFields& form) : FormPart(form), total(form.field<TQORNumEdit>(...)) {}
//
// A part knows only what it is given. An exception in Store undoes the whole record and is shown.
class FormPart {
public:
    explicit FormPart(FormFields& form);
    virtual ~FormPart();
    FormPart(const FormPart&) = delete;
    FormPart& operator=(const FormPart&) = delete;

    virtual void Loaded(const QString& /*key*/) {} // the fields are filled; no key: a new record, its defaults are set
    virtual bool Changed() const { return false; } // something that Store has to write, beyond its fields
    virtual bool Refuses() { return false; }       // before a save; it has said why, and where
    virtual void Store(const QString& /*key*/) {}  // in the record's transaction, after its row: if new or Changed
    virtual void Stored(bool /*added*/) {}         // after the commit
    virtual void SecurityChanged() {}              // MayChange may say something else now

protected:
    FormFields& form() const { return form_; }
    virtual bool MayChange() const; // as the form says
    void Edited();                  // something that stands in no field: Save lights up

private:
    FormFields& form_;
};
