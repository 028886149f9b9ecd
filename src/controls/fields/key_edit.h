#pragma once

#include "controls/fields/filled_fields.h"
#include "controls/fields/text_edit.h"

class QLabel;

// The key of another record. It has to exist and the user has to be allowed to see it; its description stands behind
// the edit. The lookup table says which kind of record: "EMPLOYEEMASTER-NAME", see lookup_rules.cpp.
class TQORxEditKey : public TQORxEdit {
    Q_OBJECT

public:
    explicit TQORxEditKey(QWidget* parent = nullptr);

    void Load(const QString& value) override;
    void ClearChange() override;
    void SetEditText(const QString& text) override;
    bool ValidDataValue() const override;
    QString InvalidDataMessage() const override;

    void SetKeyTable(const QString& lookupTable) { A_QORLookupTable = lookupTable.trimmed(); }
    QString KeyDescription() const { return check().description; }
    bool RefusesUser();                  // the record belongs to a branch that he may not see: he has been told
    void SetDisplayLabel(QLabel* label); // instead of the one behind the edit
    void SetShowDescription(bool show);
    int editWidth() const override { return description_ ? 320 : TQORxEdit::editWidth(); }

    // All keys that `load` fills are looked up with one question to the server.
    static void Together(const std::function<void()>& load);

    QString ValidationErrorMessage; // instead of the usual one for its kind of key; %1: what was typed

protected:
    void accept() override;
    void tellLeft() override;
    void restore() override;
    void refuse() override { SetEditText(validKey_); }
    void explainRefusal() override;
    void jumpNow() override;
    void lookupNow() override; // typing replaces what was picked
    int fixedEditWidth() const override { return description_ ? std::min(TQORxEdit::editWidth(), 90) : 0; }
    void placeRest(const QRect& place) override;
    QString usualStatus() const override;
    int typedLength() const override; // a name, for the lookup

private:
    struct Result {
        QString key;
        bool valid = true;
        QString description, refusedContext, answer; // the context is set when the branch security refuses
    };
    QString wholeKey() const;
    const Result& check() const;
    static void ask(const QList<const TQORxEditKey*>& keys);
    void describe();
    void showDescription(const QString& text);
    void fitDescription(); // the hover text holds all of it

    mutable Result last_;
    FilledFields filled_{*this};
    QLabel* description_ = nullptr;
    QLabel* display_ = nullptr;
    QString validKey_;
};
