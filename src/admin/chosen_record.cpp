/*
 * Runs a window in which a combo chooses the record to work on. The first showing fills the combo
 * and sets the key before the base class goes on; afterwards each choice passes through chosen(),
 * which settles pending changes, moves the lock and loads.
 */
#include "admin/chosen_record.h"

#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "screens/session/user_list.h"

#include <QComboBox>

ChosenRecordForm::ChosenRecordForm(const char* title, const char* caption, RecordTable record) : TBaseForm("UT01", record), title_(title) {
    FLockTableName = QLatin1String(record.name);
    FCloseWindow = false;
    chooser.SetLabel(QLatin1String(caption));
    chooser.AllowClear = false;
}

void ChosenRecordForm::MakeMenu() {
    menu().addItem("Close", [this] { bExitClick(); });
    menu().addItem("Save", [this] { bSaveClick(); });
    menu().addItem("Refresh", [this] { bRefreshClick(); });
}

void ChosenRecordForm::FormShowing() {
    // A key means that the window was shown before, and its choice is kept.
    if (PrimaryID().isEmpty()) {
        chooser.SetItems(Items());
        if (FLockTableName == "CFG_UserProfile")
            if (auto* box = chooser.findChild<QComboBox*>()) {
                box->setItemDelegate(new UserDelegate(box));
                box->setToolTip("Administrators are shown in red");
            }
        // A first_ that isn't in the list gives a negative index, which becomes 0, the first item.
        chooser.SetItemIndex(std::max(0, chooser.IndexOfCode(first_)));
        setRecordKey(chooser.GetCDCode());
    }
    TBaseForm::FormShowing();
    setWindowTitle(QLatin1String(title_));
}

void ChosenRecordForm::SecurityChanged() {
    TBaseForm::SecurityChanged();
    chooser.SetFrozen(false); // somebody else's lock holds one record, not the window
}

bool ChosenRecordForm::MayLeave() { return confirm(Pending()); }

void ChosenRecordForm::chosen() {
    if (PrimaryID().isEmpty()) return; // the first one
    // When the user won't leave, the combo is put back to the record still shown.
    if (AnyChanges() && !MayLeave()) return chooser.Load(PrimaryID());
    const QString key = chooser.GetCDCode();
    // The key and the lock move to the new record before it is read.
    SetIDVariablesAndLockRow(key, key);
    Load();
}

QStringList ActiveUsers() {
    return db1
        .Query("SELECT User_ID + ' - ' + RTRIM(First_Name) + ' ' + RTRIM(Last_Name) FROM CFG_UserProfile WHERE Active = 1 ORDER BY User_ID")
        .texts();
}
