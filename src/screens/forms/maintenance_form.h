#pragma once

#include "controls/grid/grid.h"
#include "screens/forms/record_form.h"

// The list of a maintenance screen.
struct MaintenanceList {
    const char* procedure;                    // fills it: "GRID_LIST_BRANCH"
    const char* key;                          // the caption of the column that names a row: "Branch ID"
    const char* title;                        // "Manage Branch - Chicago Loop"
    const char* one;                          // "Delete this branch ?"
    const char* none;                         // "No branches currently entered"
    const char* deletes = "Delete this %1 ?"; // or "Delete %2 ?", with its key
};

// A list at the left, the record of its row at the right: the tables that the administration keeps. The fields can be
// changed after "Edit" or "New" only, and the list waits until that is saved or cancelled.
//
// The screen declares its fields, as any record screen does. One without a column says whose records are listed, and
// is chosen while nothing is edited. A key that people type can't be changed later, and typing one that is there
// already edits that record.
class TBaseMaintenanceForm : public TBaseForm {
    Q_OBJECT

public:
    TBaseMaintenanceForm(const char* screenID, RecordTable record, const MaintenanceList& list);

    QString Key() const override { return {}; }
    bool MayChange() const override { return mode_ != Mode::Browse; }

protected:
    enum class Mode { Browse, Edit, New };
    Mode mode() const { return mode_; }
    TQORGridSQL& list() const { return *list_; }
    void ShowList(const QString& key = {});               // fills it again; without a key at the same row
    void SetList(const char* procedure, const char* key); // another one, of a screen that keeps several tables

    static QString RefusedKey(const TQORPanel& key, const char* several); // rule of a key of letters and digits

    virtual QString ListParameters() const { return {}; } // of its procedure, as SQL
    virtual void ListShown() {}                           // it has been filled
    virtual QString RecordName() const;                   // in the caption; usually the second field
    virtual void KeyTyped();                              // of a new record: one that is there already means that record
    virtual bool MayGo() const;                           // the row; false: others use it, and the user knows who
    virtual void bNewClick();
    virtual void bEditClick();
    virtual void bCancelClick();

    void FormCreating() override;
    void FormShowing() override;
    bool FormCloseQuery() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void MakeMenu() override;
    void SecurityChanged() override;
    void AfterLoad() override;
    QString NewKey() override;
    void bSaveClick() override;
    void bRefreshClick() override;
    void bDeleteClick() override;

private:
    void RecordGone() override;
    QString selected() const; // the record's key; empty without rows
    void browse();
    void work(Mode mode);
    void allowTyping(bool allowed);

    MaintenanceList texts_;
    TQORGridSQL* list_;
    TQORPanel* keyField_ = nullptr;
    QAction *new_ = nullptr, *edit_ = nullptr, *cancel_ = nullptr;
    Mode mode_ = Mode::Browse;
};
