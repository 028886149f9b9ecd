#include "screens/forms/dialog_form.h"

#include "controls/widgets/side_menu.h"

#include <QAction>
#include <QKeyEvent>

void TBaseOKCancelForm::addSaveItem(const QString& caption) { saveCaption_ = caption; }

void TBaseOKCancelForm::FormCreating() {
    TBaseScrollForm::FormCreating();
    menu().addItem(saveCaption_, [this] { bSaveClick(); });
}

void TBaseOKCancelForm::FormShowing() {
    TBaseScrollForm::FormShowing();
    FocusFirstField();
}

void TBaseOKCancelForm::FormShown() { ClearChanges(); }

void TBaseOKCancelForm::bSaveClick() {
    if (!InitializeSaveVariables()) return; // a caller must not go on with a key that was refused
    FSavingSuccess = true;
    setResult(Accepted);
    ClearChanges();
    close();
}

bool TBaseOKCancelForm::ChangesMade() {
    TBaseScrollForm::ChangesMade(); // the field that is being edited gives up its value
    return AnyChangesInsertModeOnly();
}

bool TBaseOKCancelForm::FormCloseQuery() {
    if (isHidden() || !FCheckForChanges || !ChangesMade()) return true;
    switch (Message5185()) {
    case SaveAnswer::Cancel: return false;
    case SaveAnswer::No: return true;
    case SaveAnswer::Yes: break;
    }
    FCheckForChanges = false; // saving closes
    FSavingSuccess = false;
    bSaveClick();
    FCheckForChanges = true;
    return FSavingSuccess;
}

void TBaseOKCancelForm::ShowChanged(bool any) {
    menu().setCurrent(any ? menu().MenuItemByCaption("Save") : nullptr); // "Select" stores nothing
}

bool TBaseOKCancelForm::FormKeyDown(QKeyEvent& key) {
    if (key.key() != Qt::Key_F9) return TBaseScrollForm::FormKeyDown(key);
    if (QAction* save = menu().SaveMenu(); save && save->isEnabled()) save->trigger();
    return true;
}
