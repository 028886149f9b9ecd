#pragma once

#include "controls/fields/combo.h"
#include "screens/forms/record_form.h"

// A window that shows one record after the other: a combo above chooses it, and what was changed is saved or given up
// before the next one comes.
class ChosenRecordForm : public TBaseForm {
public:
    ChosenRecordForm(const char* title, const char* caption, RecordTable record);

    void Choose(const QString& key) { first_ = key; } // the one to begin with

private:
    const char* title_;

protected:
    virtual QStringList Items() const = 0; // "KEY - Description", or keys alone
    virtual QString Pending() const { return "Do you want to quit without saving these changes?"; }
    virtual bool MayLeave();                    // the record, which has changes
    bool ReadRecord() override { return true; } // unless it has fields of its own
    bool SaveRecord() override { return true; }

    void MakeMenu() override;
    void FormShowing() override;
    void SecurityChanged() override;

    QLabel& lblTitle = heading(title_);
    TQORCombo& chooser = field<TQORCombo>("chooser", "Choose").notSaved().wide().onChange([this] { chosen(); });

private:
    void chosen();

    QString first_;
};

QStringList ActiveUsers(); // "ANNA - Anna Keller"
