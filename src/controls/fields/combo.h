#pragma once

#include "controls/fields/filled_fields.h"
#include "controls/fields/lookup_rules.h"
#include "controls/fields/panel.h"

class ComboBox;

// A code, chosen from its code table. Shows "TX - Texas", stores "TX". F2 or a right click opens the list in a
// dialog.
class TQORCombo : public TQORPanel {
    Q_OBJECT

public:
    explicit TQORCombo(QWidget* parent = nullptr);

    void Load(const QString& code) override;
    void LoadNothing() override; // the default of the code table, or its only item
    QString GetEditText() const override { return text_; }
    void SetEditText(const QString& text) override; // the shown text or the code; nothing when it isn't in the list
    bool CheckChange() const override { return text_ != loaded_; }
    void ClearChange() override {
        loaded_ = text_;
        loadedCode_ = code_;
    }
    QString GetSQLText() const override;
    void SetRequired(bool required) override; // a required one can't be emptied by hand
    int editWidth() const override;

    // What it offers.
    void SetCodes(const QString& table, TQORIOTable type = ioCodeDescription);
    void SetDescriptions(const QString& table) { SetCodes(table, ioDescription); } // shows no codes
    void SetLabelGroups() { SetCodes("QORSCREENLABELS", ioNone); }
    void SetKeyType(const QString& keyType);
    void SetItems(const QStringList& items); // its own, instead of a code table
    void AddItem(const QString& item, int index = -1);
    void FillCombo(); // reads its code table again
    void FillComboCommand(const QString& sql);
    const QStringList& Items() const;
    QString ListQuestion() const { return hasOwn_ ? QString() : lookupQuestion(lookup_); }

    // What is chosen.
    QString GetCDCode() const { return code_; }
    QString Description() const;
    int GetItemIndex() const;
    void SetItemIndex(int index);
    void ClearItemIndex() { choose(-1, true); }
    void SelectCode(const QString& code); // counts as loaded
    void SelectDefault();
    QString DefaultItem() const; // of the code table, or the only one; else empty
    int IndexOfCode(const QString& code) const;

    void LoadLookupSelection();

    bool AllowClear = true;

protected:
    void restore() override;
    bool escapeRestores() const override { return AllowClear || !loaded_.isEmpty(); } // Esc never empties a required one
    void enter() override;
    bool key(QKeyEvent& event) override;
    void lookupNow() override;
    bool looksUp() const override { return true; }
    QString usualStatus() const override;
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    friend class ComboBox;
    void fillBox(); // the list itself, once somebody is about to see it
    void showValue(const QString& code, const QString& text);
    void measure();
    void choose(int index, bool evenRequired = false);
    int find(const QKeyEvent& key, int current); // -1: it leads nowhere
    QString codeAt(int index) const;
    int defaultIndex() const;

    ComboBox* box_;
    FilledFields filled_{*this};
    Lookup lookup_;
    QStringList own_;
    bool hasOwn_ = false;
    QString code_, text_, loadedCode_, typed_;
    QString longest_; // of what it offers, once that is known
};
