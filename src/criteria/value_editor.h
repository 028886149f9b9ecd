#pragma once

#include "controls/form/form_part.h"
#include "criteria/criteria.h"

#include <QDate>

class QGroupBox;
class QPushButton;
class TQORCombo;
class TQORNumEdit;
class TQORPanel;
class TQORxEditKey;

// One condition and the value that it compares with, in the box that its kind asks for; a range has two of them.
class ValueEditor : public FormPart {
public:
    ValueEditor(FormFields& form, const char* title, const char* ending); // of the names of its fields
    ~ValueEditor() override;

    void Ask(const SearchColumn::Part* part); // null: there is nothing to ask
    void Load(const QString& condition, const QString& value);
    bool Refuses() override; // has said why, and where
    QString Condition() const;
    QString Value() const;
    std::function<void()> conditionChosen; // by the user, or because the kind has only one

private:
    struct Box {
        TQORPanel *first, *second = nullptr;
    };
    Box boxFor(ValueKind::Box kind) const;
    QList<TQORPanel*> shown() const;
    void showBoxes();
    bool isRange() const { return Condition() == "BETWEEN"; }

    const SearchColumn::Part* part_ = nullptr;
    QGroupBox& group_;
    TQORCombo& condition_;
    TQORNumEdit& miles_;
    Box text_, words_, codes_, key_, numbers_, dates_, times_, yesNo_;
    QPushButton& tips_; // for words
};
