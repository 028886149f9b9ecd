#pragma once

#include "controls/fields/text_edit.h"
#include "screens/forms/scroll_form.h"
#include "timeslips/imports/staging.h"

class QLabel;
class TQORSortedListView;

// A line of a file of time cards: its texts, corrected where somebody has edited them, and what was found out since.
struct CardLine {
    int number = 0;
    QStringList fields;
    QString error{}; // why it can't be imported; empty: it can
};

// Brings a file of time cards in as batches: lists and checks its lines, lets them be corrected and saved, and
// imports the good ones. Each kind of file says how it is read, checked, edited and written.
class TBaseCardImport : public TBaseScrollForm {
protected:
    struct Kind {
        const char* caption;
        const char* section; // where the workstation keeps the last file: "IMPORTIIF"
        const char *openFilter, *chosenFilter, *saveFilter;
        bool keepsName;       // a corrected file is saved under the name that it had, unless the user says otherwise
        const char* imported; // in the report of the import
        QStringList numbers;  // columns that hold them
    };
    explicit TBaseCardImport(const Kind& kind);

    TQORxEdit& FileAndPath = field<TQORxEdit>("FileAndPath", "&File to Import").wide().pickedOnly().lookup([this] { ChooseFile(); });
    TQORxEdit& BatchName = field<TQORxEdit>("BatchName", "&Batch Name").length(60).left();

    // Throws a std::runtime_error whose text is for the user.
    virtual std::vector<CardLine> Read(const QString& file) = 0;
    virtual QStringList Columns() const = 0; // of the first fields
    virtual void Check(std::vector<CardLine>& lines) = 0;
    virtual bool Edit(CardLine& line) = 0; // false: nothing was changed
    virtual StagedLine Staged(const CardLine& line) const = 0;
    virtual QString Written(const std::vector<CardLine>& lines) const = 0; // a file that can be read again

    void FormCreating() override;
    void FormShowing() override;
    bool FormCloseQuery() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void CheckAgain(); // what the lines are checked by has changed
    void ReadAgain() { ReadFile(FileAndPath.GetEditText()); }

private:
    void ChooseFile();
    void ReadFile(const QString& file);
    void CheckAll();
    void ShowLines(int selected = 0);
    void ShowError();
    void EditSelected();
    bool SaveFile(); // false: not saved
    void Import();
    CardLine* selected();

    const Kind kind_;
    std::vector<CardLine> lines_;
    bool FMadeChanges = false;
    int FErrorCount = 0;
    TQORSortedListView* FileView = nullptr;
    QGroupBox* FileGroupBox = nullptr;
    QLabel *ErrorTotalLabel = nullptr, *ErrorLabel = nullptr;
};
