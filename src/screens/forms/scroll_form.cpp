#include "screens/forms/scroll_form.h"

#include "controls/fields/check_box.h"
#include "controls/fields/key_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "core/screen_table.h"
#include "screens/help.h"

#include <QAction>
#include <QApplication>
#include <QKeyEvent>

#include <algorithm>

TBaseScrollForm::TBaseScrollForm(const char* screenID) : TBForm(screenID), FScreenContext(GetScreenID().left(2)) {}

// Other windows go on while a slow server takes the lock back. What still waits for this one would meet half of it by then.
TBaseScrollForm::~TBaseScrollForm() { QCoreApplication::removePostedEvents(this); }

void TBaseScrollForm::FormCreating() {
    menu().addItem("Close", [this] { bExitClick(); });
}

void TBaseScrollForm::FormCreated() {
    if (QAction* options = menu().OptionsMenu()) options->setText("&Options");
    menu().addGap();
    menu().addItem("Help", [this] { bHelpClick(); });
}

void TBaseScrollForm::FormShowing() {
    if (!FCaptionHeader.isEmpty()) return;
    const bool hasOwnId = GetScreenID() != "UT01";
    if (const ScreenRow* screen = hasOwnId ? ScreenInfo.Find(GetScreenID()) : nullptr) {
        if (!screen->Description.isEmpty()) setWindowTitle(screen->Description);
        if (FLockTableName.isEmpty()) FLockTableName = screen->FormName;
    }
    FCaptionHeader = windowTitle();
}

// Of several that exclude one another, the chosen one has the keyboard.
static bool isChosenBeside(const TQORPanel* field, const QList<TQORPanel*>& fields) {
    const auto* button = qobject_cast<const TQORRadioButton*>(field);
    return button && !button->GetChecked() && std::ranges::any_of(fields, [&](const TQORPanel* other) {
               const auto* chosen = qobject_cast<const TQORRadioButton*>(other);
               return chosen && chosen->GetChecked() && chosen->parent() == button->parent() &&
                      chosen->A_QORTColumn == button->A_QORTColumn && chosen->edit()->isEnabled();
           });
}

// Whose it is was chosen before, and is hardly ever typed over.
static bool isGiven(const TQORPanel* field) { return qobject_cast<const TQORxEditKey*>(field) && field->HasValue(); }

void TBaseScrollForm::FocusFirstField() {
    if (content().isAncestorOf(focusWidget())) return;
    for (const bool given : {false, true})
        for (TQORPanel* field : fields())
            if (field->isVisibleTo(this) && field->takesTyping() && isGiven(field) == given && !isChosenBeside(field, fields()))
                return field->FocusEdit();
}

bool TBaseScrollForm::FormKeyDown(QKeyEvent& key) {
    if (key.key() == Qt::Key_F1 && key.modifiers() == Qt::NoModifier) {
        bHelpClick();
        return true;
    }
    return TBForm::FormKeyDown(key);
}

void TBaseScrollForm::bHelpClick() { ShowManual(); }

void TBaseScrollForm::SetIDVariablesAndLockRow(const QString& primaryID, const QString& contextID) {
    FPrimaryID = primaryID;
    FContextID = contextID;
    if (!FPrimaryID.isEmpty()) return LockRow();
    FbLocked = true;
    if (!FContextID.isEmpty() && MaySave()) lock_.Take(FLockTableName, FContextID + u' ' + db1.GetHostID(), BelongsTo());
}

// Who may only read keeps nobody else from working.
void TBaseScrollForm::LockRow() { FbLocked = MaySave() && TakeLock(); }

bool TBaseScrollForm::TakeLock() {
    try {
        if (lock_.Take(FLockTableName, FPrimaryID, BelongsTo())) return true;
    } catch (const ESQLError&) { // the user has been told, and may read it on a full disk, too
        if (!db1.Answers()) throw;
        return false;
    }
    inform(QString("This record is in use by %1.\r\rPlease try again when %1 has closed it.").arg(lock_.HolderName()));
    return false;
}

// The field with the focus keeps what is typed until it is left.
static void commitFocus() {
    QWidget* focus = QApplication::focusWidget();
    if (!focus) return;
    focus->clearFocus();
    focus->setFocus(Qt::OtherFocusReason);
}

bool TBaseScrollForm::ChangesMade() {
    commitFocus();
    return FWasNew || AnyChanges();
}

bool TBaseScrollForm::InitializeSaveVariables() {
    commitFocus();
    return !InvalidField();
}
