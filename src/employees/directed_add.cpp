/*
 * Leads the user through the screens that make up the adding of an employee. ScreenInfo gives
 * their order, and only screens with a registered step take part. Moving on hides one form and
 * shows the next, so the forms stay open and can be returned to. The wizard ends in finish, which
 * keeps the employee, or in cancel, which deletes him; both then close the remaining forms through
 * closeAll. Outside the wizard the methods hand over to the base class.
 */
#include "employees/directed_add.h"

#include "controls/side_menu.h"
#include "core/screen_table.h"
#include "core/sql.h"
#include "employees/delete_employee.h"
#include "employees/lookup.h"

#include <QAction>
#include <QHash>
#include <QKeyEvent>

// Being local to the function, the table is constructed at first use, so a step can be registered
// at any point of the start.
static QHash<QString, DirectedAddStep>& steps() {
    static QHash<QString, DirectedAddStep> all;
    return all;
}

void RegisterDirectedAddStep(const QString& screenID, DirectedAddStep make) { steps().insert(screenID, make); }

// The neighbouring step that exists here.
static const ScreenRow* neighbour(const QString& screenID, bool forward) {
    const ScreenRow* screen = ScreenInfo.Find(screenID);
    // Moves at least once and goes on past screens without a step. The result is null at either
    // end of the chain, and also when the given ID is unknown.
    do screen = !screen ? nullptr : forward ? ScreenInfo.NextDirectedAddScreen(screen->ScreenID) : ScreenInfo.PreviousDirectedAddScreen(screen->ScreenID);
    while (screen && !steps().contains(screen->ScreenID));
    return screen;
}

// Returns a list of its own, so a caller can close the forms while walking through it.
static QList<TBaseFormDirectedAdd*> wizardScreens(const QString& employeeID) {
    QList<TBaseFormDirectedAdd*> screens;
    for (TBForm* form : g_wq.forms())
        if (auto* step = dynamic_cast<TBaseFormDirectedAdd*>(form); step && step->WizardMode() && step->employee().id == employeeID) screens.append(step);
    return screens;
}

void TBaseFormDirectedAdd::FormCreate() {
    // The choice of menu is made here, so BeginWizard must have been called before.
    if (!wizard_) return TBaseEmployeeForm::FormCreate();
    TBaseScrollForm::FormCreate();
    const ScreenRow *before = neighbour(GetScreenID(), false), *after = neighbour(GetScreenID(), true);
    menu().addItem(after ? QStringLiteral("Next") : QStringLiteral("Save"), [this] { next(); })->setToolTip(after ? after->Description : QString());
    // "Previous" exists only with a step before and "Skip" only between two steps. That is why
    // previous() and skip() can use the neighbour without testing for null.
    if (before) menu().addItem(QStringLiteral("Previous"), [this] { previous(); })->setToolTip(before->Description);
    if (before && after) menu().addItem(QStringLiteral("Skip"), [this] { skip(); });
    menu().addGap();
    menu().addItem(QStringLiteral("Refresh"), [this] { bRefreshClick(); });
    menu().addItem(QStringLiteral("Cancel Add"), [this] { close(); });
    menu().addGap();
    menu().addItem(QStringLiteral("Help"), [this] { bHelpClick(); });
}

// A step that was done before shows its record again.
void TBaseFormDirectedAdd::BeforeLoad() {
    TBaseEmployeeForm::BeforeLoad();
    // Nothing to look up if the key is known or the table names no owner column. Where the
    // employee has several records, the one with the lowest key is shown.
    if (!wizard_ || !PrimaryID().isEmpty() || !*record().owner) return;
    setRecordKey(
        db1.ExecuteCommand(QStringLiteral("SELECT MIN(%1) FROM %2 WHERE %3 = %4")
                               .arg(QLatin1String(record().key), QLatin1String(record().name), QLatin1String(record().owner), QuotedStr(employee().id))));
}

void TBaseFormDirectedAdd::AfterLoad() {
    TBaseEmployeeForm::AfterLoad();
    if (!wizard_) return;
    int position = 1, total = 1;
    // Counts registered steps only: with two before and three after, the title says [3 of 6].
    for (const ScreenRow* s = neighbour(GetScreenID(), false); s; s = neighbour(s->ScreenID, false)) ++position, ++total;
    for (const ScreenRow* s = neighbour(GetScreenID(), true); s; s = neighbour(s->ScreenID, true)) ++total;
    setWindowTitle(QStringLiteral("%1 [%2 of %3] - %4").arg(FCaptionHeader).arg(position).arg(total).arg(employee().fullName().trimmed()));
}

void TBaseFormDirectedAdd::SecurityChanged() {
    if (!wizard_) return TBaseEmployeeForm::SecurityChanged();
    // The menu has one of the two captions, "Save" on the last step, so the other lookup finds
    // nothing.
    for (const char* caption : {"Next", "Save"})
        if (QAction* item = menu().MenuItemByCaption(QLatin1String(caption))) item->setEnabled(FbLocked && MaySave());
}

// An untouched step of the wizard is nothing to ask about.
bool TBaseFormDirectedAdd::ChangesMade() { return wizard_ ? AnyChanges() : TBaseEmployeeForm::ChangesMade(); }

void TBaseFormDirectedAdd::next() {
    // Read before Save, as the flag describes the record before it was stored. A new record is
    // saved even if untouched; a stored one only if changed.
    const bool added = FWasNew;
    if ((added || ChangesMade()) && !Save()) return;
    if (added) AfterSave(true);
    if (const ScreenRow* after = neighbour(GetScreenID(), true)) return leaveFor(after->ScreenID);
    finish();
}

void TBaseFormDirectedAdd::previous() { leaveFor(neighbour(GetScreenID(), false)->ScreenID); }
void TBaseFormDirectedAdd::skip() { leaveFor(neighbour(GetScreenID(), true)->ScreenID); }

void TBaseFormDirectedAdd::leaveFor(const QString& screenID) {
    TBaseFormDirectedAdd* step = nullptr;
    for (TBaseFormDirectedAdd* open : wizardScreens(employee().id))
        if (open->GetScreenID() == screenID) step = open;
    // A window is needed only for a step that isn't open yet. If none is to be had, the current
    // step stays visible and usable.
    if (!step && g_wq.NewWindow() < 0)
        return showError(QStringLiteral("Please close some of the open screens in order to\rcomplete Directed Add for this employee"));
    const bool isNew = !step;
    if (isNew) {
        step = steps().value(screenID)(employee());
        // Has to precede Open, so that the form is set up as a wizard step.
        step->BeginWizard();
    }
    step->setGeometry(geometry());
    // Hidden and not closed: closing a step of the wizard means cancelling it, as FormCloseQuery
    // shows.
    hide();
    if (isNew)
        step->Open();
    else
        step->BringForward();
}

void TBaseFormDirectedAdd::finish() {
    // A copy, because closeAll closes this form too and the name and id are needed afterwards.
    const EmployeeRef who = employee();
    inform(QStringLiteral("Directed add for %1 has been completed").arg(who.fullName()));
    OpenScreen({.screen = QStringLiteral("WELCOMELETTER"), .record = who.id});
    closeAll();
    RefreshEmployeeLookup(true, who.id, who.firstName, who.lastName);
}

bool TBaseFormDirectedAdd::cancel() {
    const EmployeeRef who = employee();
    // Without an id there is no employee to delete, so a question is asked only if something has
    // been typed.
    if (who.id.isEmpty()) return !AnyChanges() || confirm(QStringLiteral("Cancel Directed Add?"));
    if (!confirm(QStringLiteral("Cancel Directed Add?\r\rBy selecting 'Yes', all records for employee\r\r     %1\rwill be deleted. ").arg(who.fullName())))
        return false;
    // This form gives up its own lock before the employee's records are deleted.
    UnlockRow();
    db1.Execute(QStringLiteral("EXECUTE DELETE_EMPLOYEE ") + QuotedStr(who.id));
    RefreshEmployeeLookup(false);
    return true;
}

void TBaseFormDirectedAdd::closeAll() {
    for (TBaseFormDirectedAdd* step : wizardScreens(employee().id)) {
        // Comes first: with wizard_ still set, close() would reach cancel again and ask once per
        // form. Clearing the changes and the new flag leaves the ordinary closing nothing unsaved
        // to find.
        step->wizard_ = false;
        step->ClearChanges();
        step->FWasNew = false;
        step->UnlockRow();
        step->close();
    }
}

bool TBaseFormDirectedAdd::FormCloseQuery() {
    if (!wizard_) return TBaseEmployeeForm::FormCloseQuery();
    // A refusal leaves everything as it was, with all steps still open.
    if (!cancel()) return false;
    wizard_ = false; // this one is closing already
    closeAll();
    return true;
}

bool TBaseFormDirectedAdd::FormKeyDown(QKeyEvent& key) {
    // In the wizard F9 does what "Next" or "Save" does, with or without a modifier key.
    if (!wizard_ || key.key() != Qt::Key_F9) return TBaseEmployeeForm::FormKeyDown(key);
    next();
    return true;
}
