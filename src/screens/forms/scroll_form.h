#pragma once

#include "database/row_lock.h"
#include "screens/forms/form.h"
#include "screens/records/record_context.h"

// What record screens, list screens and boxed dialogs share: the kind of record they are about, the record's lock, and
// the look at the fields before a save.
class TBaseScrollForm : public TBForm {
public:
    explicit TBaseScrollForm(const char* screenID = "UT01");
    ~TBaseScrollForm() override;

    const QString& PrimaryID() const { return FPrimaryID; }
    TQORContext Context() const { return StringToQORContext(FScreenContext); }
    QString BelongsTo() const { return FContextID.isEmpty() ? FContextID : FScreenContext + FContextID; } // "EM00000012"

protected:
    void FormCreating() override; // the menu begins with Close
    void FormCreated() override;  // and ends with Help
    void FormShowing() override;
    bool FormKeyDown(QKeyEvent& key) override;
    virtual void bHelpClick();

    // Names the record that is shown and takes its lock. A new one only says that somebody is at work about its owner.
    virtual void SetIDVariablesAndLockRow(const QString& primaryID, const QString& contextID);
    virtual void LockRow();
    bool TakeLock(); // false: somebody else has the record, and the user knows who
    bool HoldsLock() const { return lock_.IsHeld(); }
    void UnlockRow() { lock_.Release(); }

    void FocusFirstField();         // where typing begins, unless a field has the focus already
    virtual bool ChangesMade();     // after the field that is being edited has given up its value
    bool InitializeSaveVariables(); // false when a field holds something invalid; the user has been told

    QString FScreenContext; // "EM", "CM", ...: the first two letters of the screen id
    QString FPrimaryID;     // the record's key; empty for a new one
    QString FContextID;     // the key that history, calendar and audit trail go by
    QString FCaptionHeader; // the screen's own caption, before names are added to it
    QString FLockTableName;
    bool FbLocked = false; // saving is allowed: the lock is ours, or a new record needs none
    bool FWasNew = false;  // not stored yet

private:
    RowLock lock_;
};
