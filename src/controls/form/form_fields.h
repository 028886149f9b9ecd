#pragma once

#include "controls/fields/field.h"

#include <QList>
#include <memory>

class FormPart;
class QAbstractButton;
class QGroupBox;
class QPushButton;

// The fields of a form, in the order in which they are declared, and where they stand: pages, groups and two straight
// columns that are aligned across the groups of a page. Forms derive from it.
class FormFields : public FieldOwner {
public:
    explicit FormFields(QWidget* content);
    ~FormFields() override;

    // Declares a field at the end of the current group.
    template <class T>
    Field<T> field(const char* name, const char* caption, const char* column = "") {
        auto* control = new T(fieldParent()); // at its place from the start: moving costs more than making
        add(*control, name, caption, column);
        return Field<T>(*control);
    }
    template <class T>
    Field<T> field(int number, const char* name, const char* caption, const char* column) { // "pdeScore7", "Score_7"
        const QByteArray digits = QByteArray::number(number);
        return field<T>((name + digits).constData(), caption, (column + digits).constData());
    }
    // What follows stands in it; without a title it is only set apart. With heads it is a small table: a field with
    // its caption begins a row, those beside it stand under the next heads.
    QGroupBox& group(const char* title, const QStringList& heads = {});
    QWidget& page(const char* title); // a tab; without any page the form has none
    template <class W>
    W& widget(const char* name, W* own) { // a grid, a button, a label: anything that is no field
        addWidget(own, name);
        return *own;
    }

    // Whether anything differs from what was loaded, told when that changes: a screen's Save lights up.
    virtual void ShowChanged(bool /*any*/) {}
    // What is shown: by the user's rights, the record's lock and what the form is doing.
    virtual bool MayChange() const { return true; }

    QPushButton& button(const char* name, const char* caption,
                        std::function<void()> onClick); // Enter doesn't press it

    QString FormName() const override; // that of its class
    QWidget& fieldArea() const;        // that all of it stands in
    const QList<TQORPanel*>& fields() const { return fields_; }
    const QList<FormPart*>& parts() const { return parts_; }
    TQORPanel* fieldNamed(QStringView name) const;
    void setTable(const QString& table); // of the fields that name no other
    const QString& table() const { return table_; }
    void showPage(const QWidget& page, bool visible); // its tab
    void enablePage(const QWidget& page, bool enabled);
    bool hasPages() const;
    bool arranged() const;
    void removePage(QWidget& page);        // with its fields
    void openPage(const QString& caption); // brings it forward; nothing when there is none

    // The whole form as one record.
    QStringList FirstQuestions() const; // that the first screen of its kind asks: lengths of columns, code tables
    QString SelectStatement(const QString& table,
                            const QString& where) const; // of all bound columns; empty when none
    bool GetFields(const QString& command);              // fills every field from the first row; false when there is none
    void LoadNothing();                                  // a new record: everything empty or at its default
    void ClearFields();
    void ClearChanges();
    bool AnyChanges() const;               // also when a required field that can be seen is empty: the record has to be seen to
    bool AnyChangesInsertModeOnly() const; // only what was changed
    bool AnythingTyped() const;            // without what was only proposed: somebody would lose it
    bool InvalidField() const;             // a value that its field refuses: says so there and gives it the focus
    bool MissingRequired();                // marks them, names one in a message and gives it the focus

    void showDesignedLabels(); // instead of the customer's own, until the screen is closed

    void arrange(); // places everything, when all is declared; again after something was added
    // For a form that is too high for the screen: the groups of all its pages. One page alone would change the
    // record's face with each tab.
    void putSideBySide(int excess); // by how much it is too high

private:
    friend class FormPart;
    void add(TQORPanel& control, const char* name, const char* caption, const char* column);
    void addWidget(QWidget* widget, const char* name);
    QWidget* fieldParent();
    void enterPage();
    void applyLabels();
    void followChanges();
    void customizable(QWidget* widget);

    struct Layout;
    std::unique_ptr<Layout> layout_;
    QList<TQORPanel*> fields_;
    QList<FormPart*> parts_;
    QString table_;
};
