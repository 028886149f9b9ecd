/*
 * Runs the common course of the windows that write or plan history entries, while derived forms
 * supply the filling, the storing and what comes next. Creation wires the controls and narrows
 * them for jobs with several records or items. Showing locks the row, fills the fields and then
 * forgets the changes this made. Saving goes through a chain of checks, stores, closes the window
 * and only then calls back the opener. The job in work_ is shared by all these steps, and derived
 * forms update its key and links.
 */
#include "history/entry_form.h"

#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/long_work.h"
#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "database/configuration.h"
#include "history/record_titles.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QTabWidget>

EntryForm::EntryForm(const EntryWork& work, const char* table) : TBaseOKCancelForm(work.screen()), work_(work) {
    FLockTableName = QLatin1String(table);
    setTable("History");
}

// --- Opening

void EntryForm::FormCreating() {
    TBaseOKCancelForm::FormCreating();
    FCheckForChanges = true;
    findChild<QTabWidget*>()->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Maximum); // the notes take what it leaves
    OpenDateTime = QDateTime::currentDateTime();
    // Decided once, because linksToSave depends on it: when linking is off, the links of the job
    // are saved and the control isn't asked.
    mayLinkMore_ = db1.Config(Key::ManualLinkAllow) && !isForMany() && work_.alsoDone.isEmpty();
    pdcbEvent.OnChange([this] { EventChosen(); });
    cbIncludeTemp.OnChange([this] { cbIncludeTempClick(); });
    if (isForMany() || !work_.alsoDone.isEmpty()) {
        linkedRecords().hide();
        text.NoTemplates();
    } else {
        text.OfferTemplates(work_.links.Closest() == TQORContext::Employee);
    }
    if (!work_.alsoDone.isEmpty()) recipients().Disable();
    showEvents();
}

void EntryForm::OfferLinks(std::function<void()> linked) {
    if (!mayLinkMore_) return;
    linkedRecords().AddMenu(menu(), [this, linked = std::move(linked)] {
        linked();
        recipients().ShowFor(linksToSave());
    });
}

void EntryForm::FormShowing() {
    TBaseOKCancelForm::FormShowing();
    // A stored entry goes before the planned item, so its key is the one that gets locked.
    const QString& stored = work_.history.isEmpty() ? work_.planner : work_.history;
    SetIDVariablesAndLockRow(stored, stored);
    FillAgain();
    setWindowTitle(title());
    (work_.mailTo.isEmpty() ? static_cast<TQORPanel&>(text.pdeEmailSubject) : text.pdmemoComment).FocusEdit();
}

void EntryForm::FillAgain() {
    const WaitCursor wait;
    Fill();
    if (isForMany())
        recipients().ShowForAll(work_.records.first().Closest());
    else
        recipients().ShowFor(work_.links);
    linkedRecords().ShowLinks(work_.links);
    linkedRecords().AllowLinking(isOpen());
    EventChosen();
    // Has to be last: filling and EventChosen set fields too, and those mustn't count as changes
    // by the user.
    ClearChanges();
}

QString EntryForm::aboutWhom() const {
    // One item with three others done along with it gives " - 4 Items"; a single one goes on to
    // its own title.
    if (const qsizetype items = isForMany() ? work_.records.size() : 1 + work_.alsoDone.size(); items > 1)
        return QString(" - %1 Items").arg(items);
    const TQORContext closest = work_.links.Closest();
    return closest == TQORContext::Link ? QString() : QString(" - ") + EntryTitle(closest, work_.links[closest]);
}

void EntryForm::LockRow() {
    // Cleared first, so that somebody who may only look neither takes the lock nor seems to have
    // one.
    FbLocked = false;
    if (mayChange()) TBaseOKCancelForm::LockRow();
}

void EntryForm::SecurityChanged() {
    for (TQORPanel* field : fields()) field->SetFrozen(!isOpen());
    menu().SaveMenu()->setEnabled(isOpen());
    linkedRecords().AllowLinking(isOpen());
    TBaseOKCancelForm::SecurityChanged();
}

// --- Events

bool EntryForm::isCareer() const {
    if (work_.careerStep) return true;
    // The order is looked up last, and only if there is one without an assignment; a calendar job
    // counts as career only by its own flag, tested above.
    return work_.job != EntryWork::Job::Agenda && !work_.links[TQORContext::Order].isEmpty() &&
           work_.links[TQORContext::Assignment].isEmpty() && IsCareerOrder(work_.links[TQORContext::Order]);
}

void EntryForm::showEvents() {
    // With many records the first one speaks for all of them.
    const TQORContext about = isForMany() ? work_.records.first().Closest() : work_.links.Closest();
    cbIncludeTemp.setVisible(isCareer() && (!work_.careerStep || work_.event.isEmpty()));
    pdcbEvent.SetCodes(about == TQORContext::Employee ? "IO_HistoryEvent" : "IO_HistoryEvent_NoHC");
    pdcbEvent.SetKeyType(isCareer() ? "CP" : "GEN");
    if (work_.careerStep && work_.isPlanned()) // nobody plans that somebody falls off
        pdcbEvent.FillComboCommand(
            "SELECT RTRIM(Code) + ' - ' + RTRIM(Description) FROM IO_HistoryEvent WHERE CodeClass = 'CP' AND Code <> 'FO' "
            "ORDER BY Code");
}

void EntryForm::offerEvent(const QString& event) {
    // An event missing from the career list can only be shown with the longer list, so the box is
    // ticked, and its handler then loads all events.
    if (isCareer() && pdcbEvent.IndexOfCode(event) < 0) cbIncludeTemp.SetChecked(true); // it is a general one
}

void EntryForm::selectEvent(const QString& event) {
    offerEvent(event);
    pdcbEvent.Load(event); // also one that is no longer offered
}

void EntryForm::cbIncludeTempClick() {
    // Read before the list is changed, then put back if the new list has it. Going back from all
    // to career events therefore drops a general one.
    const QString event = pdcbEvent.GetCDCode();
    pdcbEvent.SetKeyType(cbIncludeTemp.GetChecked() ? "ALL" : "CP");
    pdcbEvent.ClearItemIndex();
    if (pdcbEvent.IndexOfCode(event) >= 0) pdcbEvent.SetEditText(event);
}

void EntryForm::proposeEvent(const QString& event) {
    // A disabled field holds an event that the job has fixed, so no proposal may replace it.
    if (!pdcbEvent.edit()->isEnabled()) return;
    if (event.isEmpty()) {
        pdcbEvent.SelectDefault();
    } else {
        offerEvent(event);
        pdcbEvent.SetEditText(event);
    }
    EventChosen();
}

RecordKeys EntryForm::valueKeys() const {
    const RecordLinks links = linksToSave();
    const TQORContext about = links.Closest();
    // For an assignment the employee is left out of the keys; other records take him along.
    return KeysAround(about, links[about], about == TQORContext::Assignment ? QString() : links[TQORContext::Employee]);
}

// --- Saving

RecordLinks EntryForm::linksToSave() const { return mayLinkMore_ ? linkedRecords().Links() : work_.links; }

bool EntryForm::ForEachRecord(const std::function<void(const RecordLinks&)>& store) {
    // A single record has no net: whatever store throws goes on to the caller, and a normal return
    // counts as stored.
    if (!isForMany()) return store(linksToSave()), true;
    QStringList left;
    LongWork work("Saving", int(work_.records.size()));
    for (const RecordLinks& links : work_.records) {
        const QString title = EntryTitle(links.Closest(), links[links.Closest()]);
        if (!work.Step(title)) { // he has stopped it
            left.append(title);
            continue;
        }
        const QuietErrors quiet;
        try {
            store(links);
        } catch (const EAbort&) {
            left.append(title);
        }
    }
    if (!left.isEmpty()) showError(QString("Nothing could be saved for:\r\r") + left.join(u'\r'));
    // One stored record is enough: with 2 of 3 left over the result is true, with all 3 it is
    // false and the window stays open.
    return left.size() < work_.records.size();
}

MailMessage EntryForm::message() const { return {.subject = text.pdeEmailSubject.GetEditText(), .body = text.pdmemoComment.GetEditText()}; }

// A new entry counts as changed even with untouched fields, but nothing does while saving isn't
// allowed.
bool EntryForm::ChangesMade() { return menu().SaveMenu()->isEnabled() && (TBaseOKCancelForm::ChangesMade() || FWasNew); }

void EntryForm::bSaveClick() {
    // Taken before the checks, so time spent on their messages isn't added to the duration of the
    // entry.
    SaveDateTime = QDateTime::currentDateTime();
    if (!isOpen() || !InitializeSaveVariables() || MissingRequired() || Refuses()) return;
    // A stored entry mails only to recipients added now, so only then do the words have to be fit
    // for mailing.
    if ((FWasNew ? recipients().IsSet() : recipients().Added()) && !text.MayBeMailed()) return;
    if (ChangesMade() || work_.isPlanned()) { // a task becomes an appointment although no field has changed
        const WaitCursor wait;
        if (!Store()) return;
        FWasNew = false;
    }
    FCheckForChanges = false;
    const std::function<void()> next = Next(); // the window goes with its own
    const auto told = work_.told;
    // Read after Store, which sets the key of a new entry, and before the base closes the window.
    const QString key = work_.history;
    TBaseOKCancelForm::bSaveClick();
    if (told) told(key);
    if (next) next();
}
