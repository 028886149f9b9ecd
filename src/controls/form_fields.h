#pragma once

#include "controls/panel.h"

#include <QList>
#include <functional>
#include <memory>

class QGroupBox;
class QVBoxLayout;

// What one line of a screen's table of fields may say after the field's name, caption and column:
//     TQORCombo& pdcbDegreeType = field<TQORCombo>("pdcbDegreeType", "Degree Type",
//     "Degree").codes("io_EducationDegree").nullable();
template <class T>
class Field {
public:
    explicit Field(T& control) : control_(control) {}
    operator T&() const { return control_; }

    const Field& required() const {
        control_.SetRequired(true);
        return *this;
    }
    const Field& nullable() const {
        control_.A_QORNull = true;
        return *this;
    }
    const Field& numeric() const {
        control_.A_QORNumeric = true;
        return *this;
    }
    const Field& readOnly() const {
        control_.SetIsReadOnly(true);
        return *this;
    }
    const Field& notSaved() const {
        control_.A_IncludeWhenSave = false;
        return *this;
    }
    const Field& table(const char* name) const {
        control_.A_QORTable = QString::fromLatin1(name);
        return *this;
    }
    const Field& length(int characters) const {
        control_.SetMaxLength(characters);
        return *this;
    }
    const Field& codes(const char* table) const {
        control_.SetCodes(QString::fromLatin1(table));
        return *this;
    }
    const Field& status(const char* text) const {
        control_.SetStatusMsg(QString::fromUtf8(text));
        return *this;
    }
    const Field& lookup(std::function<void()> handler) const {
        control_.SetLookup(std::move(handler));
        return *this;
    }
    const Field& jump(std::function<void()> handler) const {
        control_.SetJump(std::move(handler));
        return *this;
    }
    const Field& onChange(std::function<void()> handler) const {
        QObject::connect(&control_, &TQORPanel::changed, &control_, std::move(handler));
        return *this;
    }
    const Field& onLeave(std::function<void()> handler) const {
        QObject::connect(&control_, &TQORPanel::left, &control_, std::move(handler));
        return *this;
    }

    // Place: fields follow one another in the left column of their group.
    const Field& right() const { return column(TQORPanel::ColRight); } // beside the field before it
    const Field& wide() const { return column(TQORPanel::ColBoth); }

private:
    const Field& column(TQORPanel::Column column) const {
        control_.A_QORSColumn = column;
        return *this;
    }

    T& control_;
};

// The fields of a form, in the order in which they are declared, and where they stand: pages, groups and two straight
// columns that are aligned across the groups of a page. Forms derive from it.
class FormFields {
public:
    explicit FormFields(QWidget* content);
    virtual ~FormFields();

    // Declares a field at the end of the current group.
    template <class T>
    Field<T> field(const char* name, const char* caption, const char* column = "") {
        auto* control = new T;
        add(*control, name, caption, column);
        return Field<T>(*control);
    }
    QGroupBox& group(const char* title); // what follows stands in it
    QWidget& page(const char* title);    // a tab; without any page the form has none
    template <class W>
    W& widget(const char* name, W* own) { // a grid, a button, a label: anything that is no field
        addWidget(own, name);
        return *own;
    }

    const QList<TQORPanel*>& fields() const { return fields_; }
    TQORPanel* fieldNamed(QStringView name) const;
    void setTable(const QString& table) { table_ = table; } // of the fields that name no other
    const QString& table() const { return table_; }

    // The whole form as one record.
    QString SelectStatement(const QString& table,
                            const QString& where) const; // of all bound columns; empty when none
    bool GetFields(const QString& command); // fills every field from the first row; false when there is none
    void ClearFields();
    void ClearChanges();
    bool AnyChanges() const;
    bool MissingRequired(const QString& message = {}); // marks them, names one in a message and gives it the focus
    virtual void SaveCustomFields(const QString& /*recordKey*/) {} // within the transaction of the record's own save

    void arrange(); // places everything; called once, when all is declared

private:
    void add(TQORPanel& control, const char* name, const char* caption, const char* column);
    void addWidget(QWidget* widget, const char* name);

    struct Layout;
    std::unique_ptr<Layout> layout_;
    QWidget* content_;
    QList<TQORPanel*> fields_;
    QString table_;
};
