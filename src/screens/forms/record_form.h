#pragma once

#include "controls/form/custom_fields.h"
#include "screens/forms/scroll_form.h"
#include "screens/records/record_save.h"

class QAction;
class UsualQuestions;
struct Opening;

// Where a record screen's record lives. `owner` is the column of the record that it belongs to, for satellites. Where
// only both together name the record, its key is "owner*key". One whose key is its owner's may not be there yet.
struct RecordTable {
    const char* name;
    const char* key;
    const char* owner = "";
};

// A screen that shows one record. Loading, locking, checking, saving, closing and deleting are one sequence here; a
// screen adds its fields, its parts (controls/form/form_part.h) and, where it has rules of its own, overrides a hook.
class TBaseForm : public TBaseScrollForm {
    Q_OBJECT

public:
    TBaseForm(const char* screenID, RecordTable record, const QString& recordKey = {}, const QString& ownerKey = {});
    ~TBaseForm() override;

    QString Key() const override { return FPrimaryID; }
    bool Shows(const Opening& asked) const; // that record or, not stored yet, the new one for that owner
    void AskedFor(const Opening& opening);
    bool MayChange() const override { return FbLocked && MaySave(); }
    static bool StoredFirst(const QString& record);  // before it is printed: asks, if it is open here and changed; false: cancelled
    std::function<void(const QString& key)> OnAdded; // who asked for a new record is told its key

protected:
    // Hooks, in the order in which they run. The parts have their turn after LoadNew, before BeforeSave, after
    // SaveRecord and before AfterSave.
    virtual void BeforeLoad() {}               // the record's key may still be found out here
    virtual QString RecordQuestion() const;    // that finds its columns
    virtual bool ReadRecord();                 // fills the fields; false: there is no such record
    virtual void RecordGone();                 // somebody has deleted it: says so, closes and aborts
    virtual void LoadNew() {}                  // the defaults of a new one
    virtual void AfterLoad() {}                // labels and buttons that follow from the record
    virtual bool BeforeSave() { return true; } // rules between fields; false stops the save, the user knows why
    virtual QString NewKey() { return FetchNextSequence(QString::fromLatin1(record_.name)); }
    virtual bool SaveRecord();                           // writes the fields; what follows from them is written after that
    virtual void AfterSave(bool /*added*/) {}            // questions and offers that follow, after the commit
    virtual bool StaysOnceAdded() const { return true; } // for what else belongs to it; false: it closes like any other
    virtual bool ConfirmDelete();                        // the question
    virtual bool DeleteRecord();                         // after it; false: it stays
    virtual bool AnythingToLose();                       // by closing now: asks whether to save it
    virtual QString RelatedItems() const { return {}; }  // what the delete question names besides the record
    virtual bool IsOnlyOne() const { return !ownerKey_.isEmpty() && !*record_.owner; }           // its owner has no other
    virtual QStringList AskedAbout() const { return {FPrimaryID.section(u'*', -1), ownerKey_}; } // keys that most questions name
    virtual QString HistoryContext() const; // the kind of record that history and calendar are kept for
    virtual void MakeMenu();                // the commands at the side

    RecordKey recordKey() const; // for statements about this record
    QString whereRecord() const; // "Education_ID='00000012' AND Employee_ID='00000034'"
    bool HeldByAnother() const { return !FbLocked && MaySave(); }
    const RecordTable& record() const { return record_; }
    const QString& ownerKey() const { return ownerKey_; }
    void setRecordKey(const QString& key) { FPrimaryID = key; }
    void setOwnerKey(const QString& key) { ownerKey_ = key; }

    void Load();                           // reads the record again
    void BeginWithChanges();               // a copy: Esc brings back what it began with, not the original's
    bool ShowIfStored(const QString& key); // that record instead of the new one; false: there is none
    void SetButtons(bool record);          // which menu items make sense with, or without, a stored record

    void FormCreating() override;
    void FormCreated() override;
    void FormShowing() override;
    bool FormCloseQuery() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void changeEvent(QEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void LockRow() override;
    void ShowChanged(bool any) override;
    void SecurityChanged() override;

    bool Save();                // checks and writes; false: nothing is stored and the user knows why
    void bSaveClick() override; // saves, then closes or shows the record again
    bool SaveAndStay();         // shows it in any case; false: as it is on the screen it isn't stored
    virtual void bRefreshClick();
    virtual void bDeleteClick();
    virtual void bViewHistoryClick();
    virtual void bAddHistoryClick();
    virtual void bAddHistoryQuickClick();
    virtual void bCalendarClick();
    virtual void bPrintClick();
    virtual void bAuditTrailClick();

    void CloseWithoutSaving();                                              // the record is gone, or given up
    QAction* option(const QString& caption, std::function<void()> onClick); // an entry of the Options menu

    bool FCloseWindow = true;    // a save closes the screen
    bool FSavingSuccess = false; // of the last save
    QString FFormName;           // the dossier that Print makes
    QString FDisplayMessageID;   // said after a new record was stored

private:
    UsualQuestions usualQuestions() const;
    QStringList shownKeys() const;
    void refuseForeignOwner();
    bool store(); // all or nothing
    void changedElsewhere(const QString& key, const QObject* by);
    void catchUp();
    void openAbout(const char* screen, const char* detail = "") const; // history, calendar
    RecordTable record_;
    QString ownerKey_;
    QString newFor_;      // whose new record was asked for; null: nobody asked
    QString doubtfulKey_; // of a new record whose commit was sent and never answered
    bool escapeUsed_ = false;
    bool stale_ = false;     // changed elsewhere while a question was open, or out of sight
    bool givenUp_ = false;   // closes without a question
    bool closing_ = false;   // and is being saved before
    void makeCustomFields(); // again
    void addCustomField();
    void editCustomFields(); // a right click on a caption of theirs does it from now on
    CustomFields custom_;
    bool editsCustomFields_ = false;
};
