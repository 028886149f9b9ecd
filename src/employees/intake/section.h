#pragma once

#include "controls/form/form_fields.h"
#include "controls/form/form_part.h"

class QWidget;
class TQORCheckbox;

// A record that belongs to an employee and is entered together with him where its box is ticked: his application, one
// of his schools, one of his employers. It takes all fields that stand in its area; a derived one declares them and
// then calls Bind().
class Section : public FormPart {
public:
    struct Records {
        const char* table;
        const char* key = "Employee_ID"; // else he may have several, in this order
        bool newestFirst = false;
    };
    Section(FormFields& form, QWidget& area, const char* title, const Records& records, int number = 0);

    void Use(bool wanted); // ticks the box
    bool IsUsed() const;

    void Loaded(const QString& employee) override;
    bool Changed() const override;
    void Store(const QString& employee) override;
    void Stored(bool added) override;

protected:
    template <class T>
    Field<T> field(const char* name, const char* caption, const char* column) { // "pdeInstiName1"
        return form().field<T>((name + suffix_).constData(), caption, column);
    }
    void Bind();
    virtual void LoadNew() {} // what a new one begins with, beyond the usual defaults

private:
    void boxClicked();
    void remove();
    bool hasKeyOfItsOwn() const;

    const Records records_;
    const int place_;         // among those that he has
    const QByteArray suffix_; // tells the fields of several apart
    QWidget& area_;
    TQORCheckbox& box_;
    QList<TQORPanel*> fields_, required_; // required while it is used
    QString stored_, storing_;            // its key in the database; empty: not there
};
