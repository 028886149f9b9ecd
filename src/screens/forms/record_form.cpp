/*
 * Carries one record, stored or new, from opening through saving or deleting to the closing of its
 * window. FormShowing takes the lock and calls Load, which reads the fields, lets the form's parts
 * load theirs and then clears the marks of change. bSaveClick goes through Save, which checks, and
 * store, which writes in one transaction; then recordChanges tells the other windows. Their news
 * arrives in changedElsewhere, which reads the record again unless something is being typed. These
 * steps share FPrimaryID, which is empty for a new record, FWasNew and FbLocked.
 */
#include "screens/forms/record_form.h"

#include "controls/captions/screen_labels.h"
#include "controls/fields/key_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "database/read_together.h"
#include "database/record_facts.h"
#include "database/server_errors.h"
#include "screens/forms/record_use.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/session/command_line.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QApplication>
#include <QKeyEvent>
#include <QMenu>
#include <QScopedValueRollback>
#include <QStatusBar>
#include <QThread>

TBaseForm::TBaseForm(const char* screenID, RecordTable record, const QString& recordKey, const QString& ownerKey)
    : TBaseScrollForm(screenID), record_(record), ownerKey_(ownerKey), custom_(*this, GetScreenID()) {
    FPrimaryID = recordKey;
    setTable(QString::fromLatin1(record.name));
}

TBaseForm::~TBaseForm() {
    // The callback set in editCustomFields holds this form's pointer and must not outlive it.
    if (editsCustomFields_) setCustomFieldMode({});
}

static QString ownerOf(const Opening& asked) { return asked.context + u'*' + asked.owner; }

// Tells whether this form already shows what is asked for. A record of which an owner has only one
// is recognised by the owner, and a new one by the context and owner it was begun for. A stored
// one may be asked for in full or in parts: "12*A7" matches the record "12*A7" as well as the
// record "A7" of owner "12".
bool TBaseForm::Shows(const Opening& asked) const {
    if (IsOnlyOne()) return ownerKey_ == (asked.owner.isEmpty() ? asked.record : asked.owner);
    if (asked.record.isEmpty()) return FPrimaryID.isEmpty() && newFor_ == ownerOf(asked);
    return FPrimaryID == asked.record || FPrimaryID == asked.owner + u'*' + asked.record;
}

void TBaseForm::AskedFor(const Opening& opening) {
    newFor_ = ownerOf(opening);
    if (opening.added) OnAdded = opening.added;
}

void TBaseForm::FormCreating() { // MakeMenu makes all of the menu, so the inherited one has no part in it
    ReadTogether together;
    together.Expect(FirstQuestions());
    if (hasPages()) {
        together.Expect({customFieldsQuestion()});
        custom_.Make();
    }
    MakeMenu();
    recordChanges.Listen(this, record_.name, [this](const QString& key, QObject* by) { changedElsewhere(key, by); });
}

void TBaseForm::FormCreated() {
    if (hasPages() && menu().OptionsMenu() && User.IsAdministrator && (CLOptions.CustomLabelEditMode || LabelList().Assigning())) {
        menu().addSection(menu().OptionsMenu(), {});
        option("Add Custom Field", [this] { addCustomField(); });
        option("Edit Custom Fields", [this] { editCustomFields(); });
    }
    TBaseScrollForm::FormCreated();
}

void TBaseForm::MakeMenu() {
    TQORSmoothMenu& m = menu();
    m.addItem("Close", [this] { bExitClick(); });
    m.addItem("Save", [this] { bSaveClick(); });
    if (!m.OptionsMenu()) m.addItem("Options");
    m.addItem("Refresh", [this] { bRefreshClick(); });
    m.addItem("Delete...", [this] { bDeleteClick(); });
    m.addGap();
    QAction* history = m.addItem("History");
    m.addSubItem(history, "View", [this] { bViewHistoryClick(); })->setShortcut(Qt::Key_F6);
    m.addSubItem(history, "Add", [this] { bAddHistoryClick(); })->setShortcut(Qt::Key_F7);
    m.addSubItem(history, "Quick Add", [this] { bAddHistoryQuickClick(); })->setShortcut(Qt::SHIFT | Qt::Key_F7);
    m.addItem("Calendar", [this] { bCalendarClick(); });
    m.addItem("Print", [this] { bPrintClick(); });
    m.addItem("Audit Trail", [this] { bAuditTrailClick(); });
}

// Returns true if printing may go on. The star added to both keys makes whole parts match: an open
// form of "12" counts for "12*A7", but not for "123". "No" prints what is stored, while "Cancel"
// and a failed saving stop the printing.
bool TBaseForm::StoredFirst(const QString& record) {
    auto* form = dynamic_cast<TBaseForm*>(g_wq.CurrentForm());
    const bool isOpen = form && !form->FPrimaryID.isEmpty() && (record + u'*').startsWith(form->FPrimaryID + u'*');
    if (!isOpen || !form->FbLocked || !form->AnythingToLose()) return true;
    const Answer first =
        ask({.text = "Save your changes first?\r\rOnly what is saved gets printed.", .buttons = {Answer::Yes, Answer::No, Answer::Cancel}});
    if (first != Answer::Yes) return first == Answer::No;
    return form->SaveAndStay();
}

QAction* TBaseForm::option(const QString& caption, std::function<void()> onClick) {
    return menu().addSubItem(menu().OptionsMenu(), caption, std::move(onClick));
}

void TBaseForm::FormShowing() {
    TBaseScrollForm::FormShowing();
    BeforeLoad();
    std::unique_ptr<ReadTogether> usual(new UsualQuestions(usualQuestions()));
    // Locked first and read afterwards, so that nobody can change it in between.
    SetIDVariablesAndLockRow(FPrimaryID, ownerKey_.isEmpty() ? FPrimaryID : ownerKey_);
    Load();
    // Needs the loaded fields, because it looks for the owner's key among them. If it refuses, it
    // closes the form and throws EAbort, so nothing below runs.
    refuseForeignOwner();
    FocusFirstField();
    if (opening_) opening_ = std::move(usual);
}

// Who may not see a record of another branch may not see what belongs to it either.
void TBaseForm::refuseForeignOwner() {
    for (TQORPanel* field : fields())
        if (auto* key = qobject_cast<TQORxEditKey*>(field); key && key->GetEditText() == ownerKey_ && key->RefusesUser()) {
            CloseWithoutSaving();
            throw EAbort();
        }
}

// Its own, and those of the records that it names.
QStringList TBaseForm::shownKeys() const {
    QStringList keys{FPrimaryID};
    for (const TQORPanel* field : fields())
        if (qobject_cast<const TQORxEditKey*>(field) || field->A_QORTColumn.endsWith(u"_ID", Qt::CaseInsensitive))
            keys.append(field->GetEditText());
    return keys;
}

UsualQuestions TBaseForm::usualQuestions() const {
    return {GetScreenID() + ", " + table(), AskedAbout(), FPrimaryID.isEmpty() ? QStringList() : QStringList{RecordQuestion()}};
}

void TBaseForm::Load() {
    const UsualQuestions usual = usualQuestions();
    // A key without a stored row counts as new too, at first; the lines below tell apart what that
    // means.
    FWasNew = FPrimaryID.isEmpty() || !ReadRecord();
    doubtfulKey_.clear(); // it was that of the record before
    // A record that bears its owner's key and has no owner column may still be missing, and then
    // starts as a new one under that key. For others a key without a row means that the record has
    // been deleted.
    const bool isOnlyOne = FPrimaryID == ownerKey_ && !*record_.owner;
    if (FWasNew && !FPrimaryID.isEmpty() && !isOnlyOne) return RecordGone();
    if (FWasNew) {
        LoadNothing();
        LoadNew();
    }
    {
        const UsualQuestions ofOthers(GetScreenID() + ", others", shownKeys());
        for (FormPart* part : parts()) part->Loaded(FWasNew ? QString() : FPrimaryID);
        AfterLoad();
    }
    // After the parts and AfterLoad, so that values they fill in don't count as changes by the
    // user.
    ClearChanges();
    SetButtons(!FWasNew);
}

void TBaseForm::BeginWithChanges() {
    for (TQORPanel* field : fields())
        if (field->CheckChange()) {
            field->ClearChange();
            field->SetDataValueChanged(true); // still to be stored, and something to lose
        }
}

void TBaseForm::RecordGone() {
    if (CheckBranchSecurity(FScreenContext, FContextID)) showError("This record no longer exists. Another user may have deleted it.");
    recordChanges.Tell(table(), FPrimaryID, this); // a list may still show it
    CloseWithoutSaving();
    // Closing alone would not stop the caller: FormShowing, for one, would go on to the fields of
    // a record that isn't there.
    throw EAbort();
}

bool TBaseForm::ShowIfStored(const QString& key) {
    // whereRecord() builds its condition from FPrimaryID, so the key is put in place for the check
    // and taken back if no row is found.
    const QString before = std::exchange(FPrimaryID, key);
    if (!db1.DoesTableRowExist(table(), whereRecord())) {
        FPrimaryID = before;
        return false;
    }
    ShowAgain();
    return true;
}

RecordKey TBaseForm::recordKey() const {
    // Only what follows the last star is the record's own key: "12*A7" gives "A7", and a key
    // without a star stays whole.
    RecordKey key{{QString::fromLatin1(record_.key), FPrimaryID.section(u'*', -1)}};
    if (*record_.owner) key.append({QString::fromLatin1(record_.owner), ownerKey_});
    return key;
}

// For "12*A7" in a table with an owner column this asks for the key 'A7' and the owner '12'.
// Reading, checking and deleting share the condition, so a change here also changes which rows
// DeleteRecord removes.
QString TBaseForm::whereRecord() const {
    QString where;
    for (const KeyField& field : recordKey())
        if (where.isEmpty())
            where = field.column + u'=' + QuotedStr(field.value);
        else if (!field.value.isEmpty()) // a list may not know whose its rows are
            where += QString(" AND ") + field.column + u'=' + QuotedStr(field.value);
    return where;
}

QString TBaseForm::RecordQuestion() const { return SelectStatement(table(), whereRecord()); }
bool TBaseForm::ReadRecord() { return GetFields(RecordQuestion()); }

void TBaseForm::SetButtons(bool record) {
    // An item needs a stored record and the right to open its screen; where a third entry is
    // given, also the right to write there. So Calendar asks for HT02 and AG04. Print needs a form
    // name besides.
    static constexpr struct {
        const char *caption, *screen, *written = ""; // readers have no use for what only writes
    } items[] = {{"History", "HT03"}, {"Calendar", "HT02", "AG04"}, {"Print", "DOSSIER"}, {"Audit Trail", "HT03"}};
    for (const auto& [caption, screen, written] : items)
        menu().Enable(caption, record && CanOpen(QLatin1String(screen)) && (!*written || MayWriteIn(QLatin1String(written))) &&
                                   (!FFormName.isEmpty() || QLatin1String(screen) != "DOSSIER"));
    for (const auto& [caption, written] : {std::pair{"Add", "HT02"}, {"Quick Add", "HT05"}})
        menu().Enable("History", caption, MayWriteIn(QLatin1String(written)));
    // Stays available while somebody else holds the record, because bRefreshClick tries for the
    // lock again.
    menu().Enable("Refresh", record || HeldByAnother());
    SecurityChanged();
}

void TBaseForm::SecurityChanged() {
    for (TQORPanel* field : fields()) field->SetFrozen(!MayChange());
    for (FormPart* part : parts()) part->SecurityChanged();
    menu().Enable("Save", MayChange());
    // Only a stored record whose lock is held here can be deleted.
    allowDelete(FbLocked && !FWasNew);
    if (QAction* options = menu().OptionsMenu()) options->setVisible(options->menu() && !options->menu()->isEmpty());
}

void TBaseForm::ShowChanged(bool any) { menu().setCurrent(any && MayChange() ? menu().SaveMenu() : nullptr); }

void TBaseForm::LockRow() {
    TBaseScrollForm::LockRow();
    // Whether the lock was obtained decides what the fields and the menu allow, so they are
    // brought into line at once.
    SecurityChanged();
}

// What somebody else has stored is shown at once, unless that would touch what is being typed here.
void TBaseForm::changedElsewhere(const QString& key, const QObject* by) {
    // The form's own news is skipped, and so is news of other records; an empty key concerns any
    // record of the table. A new record has nothing stored that could have changed.
    if (by == this || FWasNew || (!key.isEmpty() && key != FPrimaryID)) return;
    const QWidget* question = QApplication::activeModalWidget(); // perhaps one of this window, which must not go now
    stale_ = !isVisible() || (question && question != this);     // out of sight it follows when it comes back
    if (!stale_ && !AnyChangesInsertModeOnly()) Load();
}

void TBaseForm::changeEvent(QEvent* event) {
    TBaseScrollForm::changeEvent(event);
    // When a question over this window is closed the window becomes active again, and what was put
    // off because of it can be read.
    if (event->type() == QEvent::ActivationChange && isActiveWindow()) runHandler([this] { catchUp(); });
}

void TBaseForm::showEvent(QShowEvent* event) {
    TBaseScrollForm::showEvent(event);
    if (stale_) afterwards(this, [this] { catchUp(); });
}

void TBaseForm::catchUp() {
    // The mark is cleared before the call, since changedElsewhere may set it again if a question
    // is still open.
    if (isVisible() && std::exchange(stale_, false)) changedElsewhere({}, nullptr);
}

// Assignments and career orders begin with an entry in the history, whose words can be searched.
static bool beginsWithHistory(const FormFields& form) {
    const auto fields = form.fields();
    return std::any_of(fields.begin(), fields.end(), [](const TQORPanel* field) {
        return field->A_QORTable.compare(u"OrderAssignment", Qt::CaseInsensitive) == 0 ||
               field->A_QORTable.compare(u"OrderCareer", Qt::CaseInsensitive) == 0;
    });
}

bool TBaseForm::Save() {
    // Reset first, so that SaveAndStay reports a failure when one of the checks below ends the
    // saving.
    FSavingSuccess = false;
    if (!MayChange() || !InitializeSaveVariables() || MissingRequired()) return false;
    if (std::any_of(parts().begin(), parts().end(), [](FormPart* part) { return part->Refuses(); })) return false;
    // Asked last, when the fields and the parts have raised no objection.
    if (!BeforeSave()) return false;

    const WaitCursor wait;
    // Kept because FWasNew is cleared below, while the steps after the saving still have to know.
    const bool added = FWasNew;
    if (!store()) return false;
    FSavingSuccess = true;
    // From now on the record counts as stored, so the next saving updates it instead of adding it
    // again.
    FWasNew = false;
    for (TQORPanel* field : fields())
        if (added || field->GetDataValueChanged()) // a new one began with the values of another record
            field->A_QORStored.reset();            // as the server has it is known once it is read again
    ClearChanges();
    if (added && beginsWithHistory(*this)) HistoryStartJob("1");
    recordChanges.Tell(table(), FPrimaryID, this);
    for (FormPart* part : parts()) runHandler([&] { part->Stored(added); }); // it is stored, whatever comes now
    return true;
}

// Writes the record and its parts in one transaction and returns whether that was committed. On
// failure FWasNew and FPrimaryID are put back. It calls itself again after a deadlock, or when the
// lock was lost and could be taken again.
bool TBaseForm::store() {
    // Shared by the nested calls and reset at the end. It limits the repetition after a deadlock
    // to one: if the second try meets a deadlock too, isDeadlock stays false, the message is shown
    // and the result is false.
    static bool isSecondTry = false;
    const bool wasNew = FWasNew;
    const QString before = FPrimaryID;
    bool lostLock = false, committing = false, isDeadlock = false;
    try {
        QuietErrors quiet;
        // The commit of a new record failed before, and nobody knows whether it arrived. The same
        // key is used again, and whether its row exists decides between adding and updating, so
        // the record isn't stored twice.
        if (!doubtfulKey_.isEmpty()) {
            FPrimaryID = doubtfulKey_;
            FWasNew = !db1.DoesTableRowExist(table(), whereRecord());
        }
        if (FPrimaryID.isEmpty()) FPrimaryID = NewKey();
        Transaction transaction;
        // Without its lock a stored record isn't written, since somebody else may have changed it
        // meanwhile. The last line tries to take the lock again and then starts over.
        lostLock = !before.isEmpty() && !HoldsLock(); // the connection has just come back, perhaps without it
        if (!lostLock && !FPrimaryID.isEmpty() && SaveRecord()) {
            for (FormPart* part : parts())
                if (FWasNew || part->Changed()) part->Store(FPrimaryID);
            committing = true;
            transaction.commit(true);
            doubtfulKey_.clear();
            return true;
        }
    } catch (const EAbort& error) {
        // Only a failure during the commit leaves doubt. Before it nothing was made permanent, and
        // the next try may take a new key.
        if (committing && wasNew) doubtfulKey_ = FPrimaryID;
        if (committing && !db1.Answers()) // it may be stored all the same, and is nobody else's change then
            for (TQORPanel* field : fields())
                if (field->GetDataValueChanged()) field->A_QORStored.reset();
        const bool wished = dynamic_cast<const EUserAbort*>(&error);
        isDeadlock = !isSecondTry && IsDeadlock(db1, error); // nobody has typed anything since
        // Nothing is shown if the user broke it off himself, or if a deadlock is about to be tried
        // again.
        if (!error.text.isEmpty() && !wished && !isDeadlock) showError(error.text.trimmed());
    }
    FWasNew = wasNew;
    FPrimaryID = before;                  // a later try takes a fresh key
    if (isDeadlock) QThread::msleep(200); // the other one goes first
    // Set only for a deadlock, so a try repeated after a lost lock can still be repeated once for
    // a deadlock. The old value returns after the nested store() has finished.
    const QScopedValueRollback again(isSecondTry, isSecondTry || isDeadlock);
    return (isDeadlock || (lostLock && TakeLock())) && store();
}

void TBaseForm::bSaveClick() {
    if (!ChangesMade()) {
        if (FCloseWindow) close();
        return;
    }
    const bool added = FWasNew;
    if (!Save()) return;
    runHandler([&] { AfterSave(added); });
    const bool wasAskedFor = added && OnAdded; // whoever did goes on with it
    if (wasAskedFor) OnAdded(FPrimaryID);
    // A new record stays open if the window isn't to close after saving, or if StaysOnceAdded()
    // asks for it and no caller was waiting in OnAdded. ShowAgain then shows it under the key it
    // was stored with.
    if (added && (!FCloseWindow || (StaysOnceAdded() && !wasAskedFor))) { // now as the stored record
        if (!FDisplayMessageID.isEmpty()) inform(FDisplayMessageID);
        ShowAgain();
        if (FDisplayMessageID.isEmpty()) status().showMessage("The new record has been saved");
    } else if (FCloseWindow) {
        close();
    } else if (!closing_) {
        Load(); // with what the server has made of it
    }
}

bool TBaseForm::SaveAndStay() {
    // With FCloseWindow off, bSaveClick leaves the window open. The former value comes back on
    // leaving, also when an exception passes through.
    const QScopedValueRollback stays(FCloseWindow, false);
    bSaveClick();
    return FSavingSuccess;
}

bool TBaseForm::SaveRecord() { return PutFields(FWasNew, recordKey(), *this); }

// --- The administrator's own fields

void TBaseForm::makeCustomFields() {
    custom_.MakeAgain(FWasNew ? QString() : FPrimaryID);
    SecurityChanged(); // of a record that somebody else holds they can't be changed either
    openPage("Custom Fields");
}

void TBaseForm::addCustomField() {
    if (editCustomField(this, newCustomField(GetScreenID()))) makeCustomFields();
}

void TBaseForm::editCustomFields() {
    openPage("Custom Fields");
    setCustomFieldMode([this] { makeCustomFields(); });
    // Tells the destructor that the callback set above is this form's to take away.
    editsCustomFields_ = true;
}

void TBaseForm::bRefreshClick() {
    if (AnythingTyped() && !RefreshPrompt()) return;
    // Asked before LockRow, which may change the answer. If the other user has let go in the
    // meantime, the fields have just become usable and the focus moves to the first of them.
    const bool wasHeldByAnother = HeldByAnother();
    // Locked before reading, as at the opening, so that nobody can change the record in between.
    if (!FPrimaryID.isEmpty()) LockRow();
    Load();
    if (!wasHeldByAnother || HeldByAnother()) return;
    if (QWidget* beside = focusWidget()) beside->clearFocus(); // no field could have it
    FocusFirstField();
}

void TBaseForm::bDeleteClick() {
    const auto isFree = [this] { // nothing belongs to what belongs to another record itself
        return !ownerKey_.isEmpty() || (!IsInUse(Context(), {FPrimaryID}, table()) && !IsBeingTyped(Context(), {FPrimaryID}));
    };
    if (!isFree() || !ConfirmDelete() || !isFree()) return; // the question may wait long
    WaitCursor wait;
    if (!DeleteRecord()) return;
    // Told before closing, while the form and its key are still there.
    recordChanges.Tell(table(), FPrimaryID, this);
    CloseWithoutSaving();
}

void TBaseForm::CloseWithoutSaving() {
    // Makes FormCloseQuery agree at once; a record that is gone or refused must not lead to the
    // question about saving.
    givenUp_ = true;
    close();
}

bool TBaseForm::ConfirmDelete() { return MessageDelete(RelatedItems()); }

bool TBaseForm::DeleteRecord() {
    db1.Execute(QString("DELETE FROM %1 WHERE %2").arg(table(), whereRecord()));
    return true;
}

// Nobody loses a new record in which nothing was typed, nor what a page has proposed by itself.
bool TBaseForm::AnythingToLose() { return ChangesMade() && (AnythingTyped() || (!FWasNew && !AnyChangesInsertModeOnly())); }

bool TBaseForm::FormCloseQuery() {
    if (givenUp_ || isHidden() || !FbLocked || !AnythingToLose()) return true; // a page behind another isn't hidden
    switch (Message5185()) {
    case SaveAnswer::Cancel: return false;
    case SaveAnswer::No: return true;
    case SaveAnswer::Yes: break;
    }
    // The window is already on its way out: SaveAndStay keeps bSaveClick from closing it a second
    // time, and closing_ spares a stored record the reading after it.
    const QScopedValueRollback closing(closing_, true);
    return SaveAndStay();
}

bool TBaseForm::FormKeyDown(QKeyEvent& key) {
    const auto click = [](QAction* item) {
        if (item && item->isEnabled()) item->trigger();
        return true;
    };
    // A screen whose menu has no Close item is closed directly.
    const auto leave = [&] { return menu().CloseMenu() ? click(menu().CloseMenu()) : (close(), true); };
    switch (key.keyCombination().toCombined()) {
    case Qt::Key_F5: bRefreshClick(); return true;
    case Qt::Key_F8: return click(menu().MenuItemByCaption("Calendar"));
    case Qt::Key_F9: return click(menu().MenuItemByCaption("Save"));
    case int(Qt::CTRL) | Qt::Key_F4: return leave();
    case int(Qt::SHIFT) | Qt::Key_F12: { // save and stay
        // Lives until the click has returned, and trigger() runs the saving before it returns, so
        // this one saving leaves the window open.
        const QScopedValueRollback stays(FCloseWindow, false);
        return click(menu().MenuItemByCaption("Save"));
    }
    case Qt::Key_Escape: // once in a screen's life: a second Esc after "Cancel" must not ask again
        if (!std::exchange(escapeUsed_, true)) leave();
        return true;
    default: return TBaseScrollForm::FormKeyDown(key);
    }
}

void TBaseForm::openAbout(const char* screen, const char* detail) const {
    // Nothing is opened from a record that isn't stored yet, as there would be no key for the
    // other screen to refer to.
    if (FWasNew || FContextID.isEmpty()) return;
    OpenScreen({.screen = QLatin1String(screen), .owner = FContextID, .detail = QLatin1String(detail), .context = HistoryContext()});
}

QString TBaseForm::HistoryContext() const { return FScreenContext; }

void TBaseForm::bViewHistoryClick() { openAbout("HT03"); }
void TBaseForm::bAddHistoryClick() { openAbout("HT02", "HISTORY"); }
void TBaseForm::bAddHistoryQuickClick() { openAbout("HT05"); }
void TBaseForm::bCalendarClick() { openAbout("HT02", "TASK"); }
void TBaseForm::bAuditTrailClick() { openAbout("HT03", "AUDIT"); }

void TBaseForm::bPrintClick() { OpenScreen({.screen = "DOSSIER", .record = ownerKey(), .owner = FPrimaryID, .detail = FFormName}); }
