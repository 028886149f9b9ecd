/*
 * Runs a screen where a list and the record of its current row share one window, and mode_ decides
 * which of the two takes input. browse() gives up the lock, loads the row's record and closes its
 * fields; work() locks the record, disables the list and opens the fields. Saving and deleting end
 * in ShowList, which fills the list again and goes back to browse(), while cancelling calls
 * browse() directly. Reading and storing are left to the base form's Load and Save.
 */
#include "screens/forms/maintenance_form.h"

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "screens/forms/record_use.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QKeyEvent>
#include <QTableView>

TBaseMaintenanceForm::TBaseMaintenanceForm(const char* screenID, RecordTable record, const MaintenanceList& list)
    : TBaseForm(screenID, record), texts_(list), list_(new TQORGridSQL(list.procedure)) {}

void TBaseMaintenanceForm::FormCreating() {
    TBaseForm::FormCreating();
    placeBeside(*list_);
    list_->SetEmptyText(QLatin1String(texts_.none));
    for (TQORPanel* field : fields())
        if (field->A_QORTColumn.compare(QLatin1String(record().key), Qt::CaseInsensitive) == 0) keyField_ = field;
    if (keyField_) keyField_->OnLeave([this] { KeyTyped(); });
    connect(list_, &TQORGridSQL::clicked, this, handler([this] { browse(); }));
    connect(list_, &TQORGridSQL::doubleClicked, this, handler([this] { bEditClick(); }));
    recordChanges.Listen(this, QLatin1String(record().name), [this](const QString&, QObject* by) {
        // The screen's own saving and deleting fill the list themselves. While somebody works on a
        // record the news is passed over, because ShowList ends in browse(), which would throw
        // away what is typed.
        if (by != this && mode_ == Mode::Browse) ShowList();
    });
}

void TBaseMaintenanceForm::MakeMenu() {
    const auto add = [this](const char* caption, void (TBaseMaintenanceForm::*click)()) {
        // A call through a member pointer is still virtual, so a screen that overrides bNewClick
        // is reached from the menu too.
        return menu().addItem(QLatin1String(caption), [this, click] { (this->*click)(); });
    };
    add("Close", &TBaseMaintenanceForm::bExitClick);
    add("Save", &TBaseMaintenanceForm::bSaveClick);
    cancel_ = add("Cancel", &TBaseMaintenanceForm::bCancelClick);
    menu().addGap();
    new_ = add("New", &TBaseMaintenanceForm::bNewClick);
    edit_ = add("Edit", &TBaseMaintenanceForm::bEditClick);
    add("Delete...", &TBaseMaintenanceForm::bDeleteClick);
}

void TBaseMaintenanceForm::FormShowing() {
    // Passes over TBaseForm::FormShowing, which would lock and load one given record; here the
    // list decides which record is shown.
    TBaseScrollForm::FormShowing();
    ShowList();
    list_->view().setFocus();
}

void TBaseMaintenanceForm::ShowList(const QString& key) {
    {
        const QSignalBlocker quiet(list_); // the row that it ends at is shown once
        list_->SetQORSQLParameters(ListParameters());
        // Has to come before the refill, which then returns to this row unless a key asks for
        // another.
        list_->SaveCurrentRow({QLatin1String(texts_.key)});
        list_->RefreshSQL();
        if (!key.isEmpty()) list_->SelectRow({QLatin1String(texts_.key)}, {key});
        ListShown();
    }
    // Only after the signals are released and ListShown has run, so the record is loaded once, for
    // the row that was settled on.
    browse();
}

void TBaseMaintenanceForm::SetList(const char* procedure, const char* key) {
    texts_.key = key;
    list_->SetQORSQLProcedure(QLatin1String(procedure));
}

// --- Looking, and working on one record

QString TBaseMaintenanceForm::selected() const {
    // With owner "12" and the row "A7" this gives "12*A7", without an owner just "A7". Without a
    // row it is empty, which Load treats as a new record.
    const QString key = list_->GetRow() > 0 ? list_->CellText(QLatin1String(texts_.key)) : QString();
    return key.isEmpty() || ownerKey().isEmpty() ? key : ownerKey() + u'*' + key;
}

void TBaseMaintenanceForm::browse() {
    // Set before Load, because AfterLoad and SecurityChanged, which Load leads to, go by the mode.
    mode_ = Mode::Browse;
    UnlockRow();
    FbLocked = false;
    list_->setEnabled(true);
    setRecordKey(selected());
    for (TQORPanel* field : fields()) field->markMissing(false);
    Load();
    allowTyping(false);
}

void TBaseMaintenanceForm::work(Mode mode) {
    setRecordKey(mode == Mode::New ? QString() : selected());
    // There is no row yet that could be locked, but the base form's close query takes an unlocked
    // form for one with nothing to lose. Editing needs both a key and the lock; lacking either,
    // the method returns before the mode changes and the list is disabled.
    if (mode == Mode::New)
        FbLocked = true;
    else if (PrimaryID().isEmpty())
        return;
    else if (LockRow(); !FbLocked)
        return;
    mode_ = mode;
    list_->setEnabled(false);
    allowTyping(true);
    // Read again although the row was already on display: only what is read under the lock is sure
    // to be current.
    Load();
    if (QWidget* before = focusWidget()) before->clearFocus(); // typing begins anew
    if (mode == Mode::New && keyField_ && !keyField_->isHidden() && keyField_->takesTyping())
        keyField_->FocusEdit(); // whatever page was open
    else
        FocusFirstField();
}

void TBaseMaintenanceForm::allowTyping(bool allowed) {
    // A field with a column is enabled when typing is allowed (true != false), and one without a
    // column just when it isn't (true != true is false). So the choice of whose records are listed
    // rests while one of them is edited.
    for (TQORPanel* field : fields()) field->SetEn(allowed != field->A_QORTColumn.isEmpty());
    if (keyField_) keyField_->SetIsReadOnly(mode_ == Mode::Edit);
}

QString TBaseMaintenanceForm::RefusedKey(const TQORPanel& key, const char* several) {
    const QString text = key.GetEditText();
    // The limit of 128 is needed because isLetterOrNumber() accepts letters of other scripts too.
    // "AB12" passes, while "AB-1" and "É1" are refused; an empty key passes here.
    const bool plain =
        std::all_of(text.begin(), text.end(), [](QChar letter) { return letter.unicode() < 128 && letter.isLetterOrNumber(); });
    return plain ? QString() : QString("Only alphabetic and numeric characters are allowed in ") + QLatin1String(several);
}

void TBaseMaintenanceForm::KeyTyped() {
    const QString key = keyField_->GetEditText();
    if (mode_ != Mode::New || key.isEmpty()) return;
    const QSignalBlocker quiet(list_);
    // A key that is found in the list turns the new record into an edit of the existing one, and
    // work() loads that over the fields. Otherwise the screen stays with the new record.
    if (list_->SelectRow({QLatin1String(texts_.key)}, {key})) work(Mode::Edit);
}

void TBaseMaintenanceForm::RecordGone() {
    showError(QString("This %1 no longer exists. Another user may have deleted it.").arg(QLatin1String(texts_.one)));
    // Already returns the screen to browsing. The EAbort after it stops the caller, since work()
    // would otherwise go on and put the focus into a field.
    ShowList();
    throw EAbort();
}

QString TBaseMaintenanceForm::NewKey() {
    if (!keyField_) return TBaseForm::NewKey();
    const QString key = keyField_->GetEditText();
    // The same form as selected() builds, so the stored record is found under it from the list as
    // well.
    return ownerKey().isEmpty() ? key : ownerKey() + u'*' + key;
}

// Needs a screen with at least two fields, unless it is overridden.
QString TBaseMaintenanceForm::RecordName() const { return fields().value(1)->GetEditText(); }

void TBaseMaintenanceForm::AfterLoad() {
    const QString title = QLatin1String(texts_.title) + " - ";
    // A new record has no PrimaryID either, so the mode is asked first.
    setWindowTitle(mode_ == Mode::New ? title + "New" : PrimaryID().isEmpty() ? QString::fromLatin1(texts_.none) : title + RecordName());
}

// Replaces the base version, which freezes all fields while MayChange() is false. Here that is the
// case while browsing, just when the fields without a column have to be usable.
void TBaseMaintenanceForm::SecurityChanged() {
    const bool browses = mode_ == Mode::Browse, row = list_->GetRowCount() > 0;
    const auto enable = [](QAction* item, bool enabled) {
        if (item) item->setEnabled(enabled);
    };
    enable(menu().SaveMenu(), !browses && MaySave());
    enable(cancel_, !browses);
    enable(new_, browses && MaySave());
    enable(edit_, browses && row && MaySave());
    allowDelete(browses && row);
    for (FormPart* part : parts()) part->SecurityChanged();
}

// --- The commands

void TBaseMaintenanceForm::bNewClick() { work(Mode::New); }

void TBaseMaintenanceForm::bEditClick() {
    // A double click in the list arrives here too, past the menu, so the item's state is checked
    // again.
    if (edit_->isEnabled()) work(Mode::Edit);
}

void TBaseMaintenanceForm::bSaveClick() {
    // Without changes saving is the same as cancelling. The two don't call each other in a circle,
    // since bCancelClick asks for saving only if there are changes.
    if (!ChangesMade()) return bCancelClick();
    const bool added = FWasNew;
    if (!Save()) return;
    runHandler([&] { AfterSave(added); });
    // The first part of recordKey() is the key without its owner, "A7" of "12*A7", as the list's
    // column shows it.
    ShowList(recordKey().first().value);
    list_->view().setFocus();
}

void TBaseMaintenanceForm::bCancelClick() {
    if (ChangesMade() && AnyChangesInsertModeOnly()) switch (Message5185()) {
        case SaveAnswer::Cancel: return;
        case SaveAnswer::Yes: return bSaveClick();
        case SaveAnswer::No: break;
        }
    browse();
    list_->view().setFocus();
}

void TBaseMaintenanceForm::bRefreshClick() {
    if (mode_ == Mode::Browse) return ShowList();
    // While a new record is typed neither line applies, and F5 leaves it alone.
    if (mode_ == Mode::Edit) TBaseForm::bRefreshClick();
}

bool TBaseMaintenanceForm::MayGo() const { return CodeMayBeDeleted(table(), PrimaryID()); }

void TBaseMaintenanceForm::bDeleteClick() {
    // replace() leaves a text alone that lacks a marker: the default holds only %1, others may
    // hold only %2.
    if (!MayGo() || !confirm(QString::fromLatin1(texts_.deletes)
                                 .replace("%1", QLatin1String(texts_.one))
                                 .replace("%2", list_->CellText(QLatin1String(texts_.key)))))
        return;
    // Locked only after the answer, so that nobody is kept from the record while the question
    // waits.
    LockRow();
    if (!FbLocked) return;
    const WaitCursor wait;
    if (DeleteRecord()) recordChanges.Tell(table(), PrimaryID(), this);
    ShowList();
    list_->view().setFocus();
}

bool TBaseMaintenanceForm::FormCloseQuery() {
    const bool changed = mode_ != Mode::Browse && ChangesMade() && AnyChangesInsertModeOnly();
    return !changed || TBaseForm::FormCloseQuery();
}

bool TBaseMaintenanceForm::FormKeyDown(QKeyEvent& key) {
    const auto click = [](QAction* item) {
        if (item && item->isEnabled()) item->trigger();
        return true;
    };
    if (key.modifiers() == Qt::NoModifier) switch (key.key()) {
        case Qt::Key_F4: return click(new_);
        case Qt::Key_F3: return click(edit_);
        case Qt::Key_F5: bRefreshClick(); return true;
        case Qt::Key_F9: return click(menu().SaveMenu());
        case Qt::Key_Escape: return click(mode_ == Mode::Browse ? menu().CloseMenu() : cancel_);
        default: break;
        }
    // Passes over TBaseForm, whose Esc works once in a screen's life. Here Esc may cancel many
    // times, and closes the screen while browsing.
    return TBaseScrollForm::FormKeyDown(key);
}
