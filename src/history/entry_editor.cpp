/*
 * Shows and stores a history entry, in a window that also completes planned items, mails résumés
 * and writes the same entry for many records. Fill either begins a new entry from the job in work_
 * or reads the stored row. On saving, the base form asks Refuses, then Store, which inserts record
 * by record or updates the one row, and then Next, which may name a screen to open afterwards.
 * Hidden edits hold the columns behind the mood, auto planning and link controls, so those
 * controls have to write through to them. FWasNew decides between insert and update.
 */
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "history/completed_items.h"
#include "history/entry_form.h"
#include "history/health_care_event.h"
#include "history/resume_entries.h"
#include "screens/history/attachment_row.h"
#include "screens/history/new_entry.h"
#include "screens/history/planned_item.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_save.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>
#include <QTemporaryDir>

namespace {

// Records what was done with somebody: a call, a meeting, a note.
class TfrmHistoryCallReport : public EntryForm {
public:
    // The name given to the base is that of the table to lock: work on a planned item locks the
    // item, although the fields are those of History either way.
    explicit TfrmHistoryCallReport(const EntryWork& work) : EntryForm(work, work.planner.isEmpty() ? "History" : "Planner") {}

private:
    // These declarations also build the window: each initializer creates its control, and C++ runs
    // them in the order written here.
    TQORCombo& pdcbMethod = field<TQORCombo>("pdcbMethod", "Method", "Event_Method").codes("IO_HistoryMethod").right();
    ChoiceRow& mood = widget("gbMood", new ChoiceRow("Mood", {"Not Specified", "Happy", "Normal", "Sad"}));
    AttachmentRow& attachment = widget("gbAttachment", new AttachmentRow);
    TQORCheckbox& pdchkPayrollRelated = field<TQORCheckbox>("pdchkPayrollRelated", "Payroll Related", "IsPayrollRelated").left();
    TQORCheckbox& pbcbAutoCreateCalendar = field<TQORCheckbox>("pbcbAutoCreateCalendar", "Also create a calendar item").notSaved().right();

    QGroupBox& categorization = group(" Categorization ");
    TQORCheckbox& pbcbIsContactCallReport = field<TQORCheckbox>("pbcbIsContactCallReport", "Sales Call").notSaved().left();
    TQORCombo& pdcbClassification =
        field<TQORCombo>("pdcbClassification", "Call Classification", "SalesClassification").codes("IO_ContactCallClass").right();
    TQORCheckbox& pdcbAutoPlanningStatus = field<TQORCheckbox>("pdcbAutoPlanningStatus", "Satisfies Auto Planning").notSaved().left();

    QGroupBox& linked = group(" Linked Records ");
    LinkedRecords& lcbHistoryCallReport = widget("lcbHistoryCallReport", new LinkedRecords);
    QLabel& noBrowser = widget("lblNoContextBrowser", new QLabel(notForMany));

    // Columns that other controls stand for.
    TQORxEdit& pdeMoodIndicator = hidden("pdeMoodIndicator", "MoodIndicator");
    TQORxEdit& pdeAutoPlanningStatus = hidden("pdeAutoPlanningStatus", "AutoPlanningStatus");
    // Indexed by the number of the TQORContext, with nothing at 0. read and keepLinks use
    // int(kind) as the index, so the order here has to follow the enum.
    TQORxEdit* const linkIDs[7] = {nullptr,
                                   &hidden("pdeEmployeeID", "Employee_ID"),
                                   &hidden("pdeCustomerID", "Customer_ID"),
                                   &hidden("pdeDivisionID", "Division_ID"),
                                   &hidden("pdeContactID", "Contact_ID"),
                                   &hidden("pdeOrderID", "Order_ID"),
                                   &hidden("pdeAssignmentID", "Assignment_ID")};
    TQORxEdit& hidden(const char* name, const char* column) { return field<TQORxEdit>(name, "", column).hidden(); }

    MailRecipients EmailTab{*this};
    HealthCareEvent healthCare{*this};

    inline static const QString noLongerThere = "This record no longer exists. Another user may have deleted it.";
    // The stored code for each choice of the mood row, by position: "Happy" is choice 1 and stores
    // "A", while "Not Specified" stores an empty text. Both lists have to change together.
    static constexpr const char* moods[] = {"", "A", "B", "C"};

    MailRecipients& recipients() override { return EmailTab; }
    LinkedRecords& linkedRecords() const override { return lcbHistoryCallReport; }

    // --- Opening

    void FormCreate() override {
        pdchkPayrollRelated.setToolTip("This item is related to payroll");
        pbcbAutoCreateCalendar.setToolTip("Also create a calendar item");
        pbcbIsContactCallReport.OnChange([this] { pbcbIsContactCallReportOnClick(); });
        // The check box itself isn't saved; the hidden edit it writes to is the column.
        pdcbAutoPlanningStatus.OnChange([this] { pdeAutoPlanningStatus.SetEditText(pdcbAutoPlanningStatus.GetChecked() ? "YES" : "NO"); });
        mood.OnChoice([this] { pdeMoodIndicator.SetEditText(QLatin1String(moods[mood.Choice()])); });
        mood.AlignWith(pdcbEvent);
        attachment.AlignWith(pdcbEvent);
        connect(&attachment, &AttachmentRow::changed, this, [this] { SecurityChanged(); });

        // Only what this job needs is on the screen.
        const bool several = !work_.alsoDone.isEmpty();
        categorization.setVisible(work_.callReport || !work_.links[TQORContext::Contact].isEmpty());
        attachment.setVisible(!several);
        linked.setVisible(!several);
        noBrowser.setVisible(isForMany());
        pbcbAutoCreateCalendar.setVisible(offersCalendar_);
        makeMenu();
        resize(900, 860); // or as high as the screen: the notes get what is left
    }

    void FormShow() override {
        // Résumés that go by mail can't be saved without a recipient, so the page for choosing one
        // is in front from the start.
        if (mustMail()) openPage("Options"); // somebody has to be chosen
    }

    void makeMenu() {
        // A new entry has no row yet that could be read again, deleted, printed or mailed once
        // more.
        if (!work_.history.isEmpty()) {
            menu().addItem("Refresh", [this] { bRefreshClick(); });
            menu().addItem("Delete", [this] { bDeleteClick(); });
            if (CanOpen("DOSSIER")) menu().addItem("Print", [this] { bPrintClick(); });
            menu().addItem("Resend Email", [this] { pbResendEmailClick(); });
        }
        // Newly linked records are copied into the hidden edits at once, since those are the
        // columns that get saved.
        OfferLinks([this] { keepLinks(lcbHistoryCallReport.Links()); });
    }

    QString title() const override {
        if (isForMany()) return QString("Add History Event") + aboutWhom();
        if (work_.history.isEmpty()) return FCaptionHeader + aboutWhom();
        return (work_.callReport ? (mayChange() ? "Edit Sales Call Report" : "View Sales Call Report") : "Edit History Item") + aboutWhom();
    }

    // Anybody who gets here may write a new entry; changing a stored one takes the same right as
    // deleting it.
    bool mayChange() const override { return work_.history.isEmpty() || User.IsHistoryDelete; }

    void SecurityChanged() override {
        EntryForm::SecurityChanged();
        mood.setEnabled(isOpen());
        attachment.AllowChanges(isOpen());
        menu().Enable("Resend Email", isOpen());
        // Deleting needs the lock on the row as well as the right, so an entry that somebody else
        // holds stays.
        menu().Enable("Delete", FbLocked && mayChange());
    }

    // --- Loading

    void Fill() override {
        // Without a key the database isn't asked at all. With one, GetFields also fills the
        // fields, so read only has to add what they don't cover.
        FWasNew = work_.history.isEmpty() || !GetFields(SelectStatement(table(), whereEntry()));
        if (FWasNew)
            begin();
        else
            read();
        // The search skips the empty first code. A stored "B" is found at position 2 and chooses
        // "Normal"; an empty or unknown code reaches the end and chooses 0.
        const auto* face = std::find(std::begin(moods) + 1, std::end(moods), pdeMoodIndicator.GetEditText());
        mood.Choose(face == std::end(moods) ? 0 : int(face - moods));
        pdcbAutoPlanningStatus.SetChecked(pdeAutoPlanningStatus.GetEditText() == "YES");
        pbcbIsContactCallReport.SetChecked(work_.callReport);
        pbcbIsContactCallReport.SetEn(!work_.callReport);
        // Called outright, so that the classification and the method fit the check box even if
        // setting it changed nothing.
        pbcbIsContactCallReportOnClick();
        if (QAction* again = menu().MenuItemByCaption("Resend Email")) again->setVisible(EmailTab.IsSet());
    }
    QString whereEntry() const { return QString("History_ID = ") + QuotedStr(work_.history); }

    void begin() {
        LoadNothing();
        text.WithoutTemplate();
        pddtActualDateTime.SetEditText(DateTimeText(QDateTime::currentDateTime()));
        User.SelectUser(pdcbActualUser);
        pdeAutoPlanningStatus.SetEditText("NO");
        pbcbAutoCreateCalendar.SetChecked(offersCalendar_ && db1.Config(Key::HistoryAddsCalendar));
        text.pdeEmailSubject.SetEditText(work_.subject);
        text.pdmemoComment.SetEditText(work_.comment);
        if (work_.callReport) pdcbEvent.SelectCode("CR");
        // Comes after the call report's "CR", so an event that the job names wins over it.
        if (!work_.event.isEmpty()) selectEvent(work_.event);
        // A career step that came with its event is fixed to it; one without lets the user choose.
        pdcbEvent.SetEn(!work_.careerStep || work_.event.isEmpty());
        keepLinks(work_.links);
        attachment.Load({});
        EmailTab.Load({.others = work_.mailTo});
        if (work_.resumes) {
            // The file is attached by the form and not by the user, which is why FormCloseQuery
            // doesn't count it as a change when résumés are sent.
            attachment.Attach(work_.resumes->file, true);
            pdcbMethod.SelectCode(work_.resumes->byMail ? "E" : "W");
        }
        // An item from the calendar comes last, so its event, words and recipients replace those
        // set above. When several are done together, its words aren't shown but kept in first_,
        // where insert finds them if the user writes none.
        if (const std::optional<PlannedItem> item =
                work_.planner.isEmpty() ? std::nullopt : ReadPlannedItem(work_.planner)) { // it is done now, by the current user
            if (!item->event.isEmpty()) selectEvent(item->event);                          // appointments may do without
            if (work_.alsoDone.isEmpty()) {
                text.Load(item->subject, item->comment);
                EmailTab.Load(item->mailed);
            } else {
                text.ForSeveral();
                first_ = *item;
            }
        }
    }

    void read() {
        text.WithoutTemplate();
        // The words go from the fields through ReQuote and back, so what is edited is the
        // converted text.
        text.Load(ReQuote(text.pdeEmailSubject.GetEditText()), ReQuote(text.pdmemoComment.GetEditText()));
        // From here on work_ holds the links of the row and not those the opener passed. The
        // title, the recipients and the linked records are taken from it afterwards.
        for (const TQORContext kind : RecordLinks::kinds) work_.links[kind] = linkIDs[int(kind)]->GetEditText();
        // The first two columns are read by position, so the columns for the mail have to stay
        // behind them.
        const ResultSet more =
            db1.Query(QString("SELECT AttachType, IsAttachResume, %1 FROM History WHERE %2").arg(MailedTo::Columns(), whereEntry()));
        attachment.Load({work_.history, more.value(0, 0).trimmed(), more.value(0, 1) == "1"});
        MailedTo mailed;
        mailed.Read(more);
        EmailTab.Load(mailed);
    }

    // --- Fields that go together

    void pbcbIsContactCallReportOnClick() {
        const bool sales = pbcbIsContactCallReport.GetChecked();
        // A classification belongs to a sales call only, so it is emptied and not just disabled;
        // otherwise the old one would be saved with the entry.
        if (!sales) pdcbClassification.Clear();
        pdcbClassification.SetEn(sales);
        pdcbClassification.SetRequired(sales);
        pdcbMethod.SetRequired(sales || work_.callReport);
    }

    void EventChosen() override {
        const bool sent = pdcbEvent.GetCDCode() == "RS"; // nobody was there to have a mood
        // Hiding the row wouldn't empty its column; going back to the first choice does, through
        // the callback of the row.
        if (sent) mood.Choose(0);
        mood.setVisible(!sent);
        if (isForMany() || !work_.links[TQORContext::Employee].isEmpty())
            healthCare.ShowFor(pdcbEvent.GetCDCode()); // nobody else has such events
    }

    void keepLinks(const RecordLinks& links) {
        for (const TQORContext kind : RecordLinks::kinds) linkIDs[int(kind)]->SetEditText(links[kind]);
    }

    // --- Saving

    bool ChangesMade() override { return attachment.Changed() || EntryForm::ChangesMade(); }

    bool FormCloseQuery() override {
        // Comes before any question about changes: while another program has the file open, the
        // window stays whatever the user would answer.
        if (attachment.IsOpen()) {
            inform("An attachment is still open in its program.\rPlease finish there first, or press Release.");
            return false;
        }
        // A new entry counts as changed by itself, so without this even an empty one would bring
        // up the question on closing.
        const bool untouched = FWasNew && !AnyChangesInsertModeOnly() && (!attachment.Changed() || work_.resumes);
        return untouched || EntryForm::FormCloseQuery();
    }

    bool mustMail() const { return work_.resumes && work_.resumes->byMail; }

    bool Refuses() override {
        // A planned item may pass without links, because insert can complete it without an entry.
        // With many records each brings its own links.
        if (FWasNew && work_.planner.isEmpty() && !isForMany() && linksToSave().IsEmpty()) {
            inform("This entry belongs to no record, so nobody would find it again.\rPlease link it to an employee or a contact.");
            return true;
        }
        // Only résumés that go by mail insist on a recipient; for other entries the mail is
        // optional.
        if (!mustMail() || EmailTab.IsSet()) return false;
        showError("No recipient's email address has been set.\r\n\r\nPlease select or enter an appropriate email address.");
        EmailTab.Focus();
        return true;
    }

    bool Store() override {
        if (!FWasNew) return StoreChanges();
        Mailing mailing;
        // The order of mail and entry depends on the job. Résumés are mailed first, because the
        // entry has to name who got them and mustn't exist if nobody did. Any other entry is
        // inserted first and mailed afterwards, so trouble with the mail doesn't cost the entry,
        // and the recipients are added to the row later.
        const bool stored = ForEachRecord([&](const RecordLinks& links) {
            NewEntry entry = newEntry(links);
            if (mustMail() && (entry.mailed = mail(links, mailing)) == MailedTo()) { // nothing was sent, so nobody says so
                mailing.TellFailures("Nothing has been written into the history.");
                // With many records ForEachRecord catches this, notes the record and goes on to
                // the next. With a single one it leaves Store before anything is inserted.
                throw EAbort();
            }
            insert(entry);
            // A single entry is an update from now on. With many it stays new, because Store
            // returns false only when no record was stored, and another try then has to insert.
            FWasNew = isForMany(); // whatever happens to the mail, it isn't written twice
            if (mustMail() || !EmailTab.IsSet()) return;
            // The key is empty when an item was completed without an entry; then there is no row
            // in which the recipients could be kept.
            if (const MailedTo mailed = mail(links, mailing); mailed != MailedTo() && !work_.history.isEmpty())
                KeepMailed(work_.history, mailed);
        });
        HistoryStartJob("1");
        mailing.TellFailures("The entry has been saved, and names only those who got the mail.");
        return stored;
    }

    // With all that belongs to it, or not at all.
    void insert(const NewEntry& written) {
        // The words of the first item go into a copy. The other items get the entry as it was
        // written, so that an empty subject or comment there is filled from each item itself and
        // not from the first.
        NewEntry entry = written;
        if (entry.subject.isEmpty()) entry.subject = first_.subject;
        if (entry.comment.isEmpty()) entry.comment = first_.comment;
        QString key;
        Transaction transaction;
        // Without links there is no entry and no key, so what storeWith adds to an entry is
        // skipped too.
        if (entry.links.IsEmpty())
            CompleteAlone(work_.planner, entry);
        else
            key = entry.Insert();
        for (const QString& planner : work_.alsoDone) CompleteToo(planner, written);
        if (!key.isEmpty()) storeWith(key, entry);
        transaction.commit();
        work_.history = key; // not before: who may only write new entries couldn't try again
    }

    void storeWith(const QString& key, const NewEntry& entry) {
        const bool mayBeStep = work_.careerStep || !work_.planner.isEmpty();
        // A career step is reported only if the job is one or comes from a planned item, and only
        // with an employee whose step it can be. A plain new entry on a career order changes no
        // state.
        if (mayBeStep && !entry.links[TQORContext::Employee].isEmpty() && isCareer()) CompleteCareerStep(entry);
        if (work_.resumes) NoteResumes(*work_.resumes, entry);
        const bool isFollowUp = !entry.planner.isEmpty() && entry.event == "RS";
        // Set anew for each entry, also to empty, so that Next opens the résumé status only if the
        // last one stored was a follow-up.
        sentFor_ = isFollowUp ? NoteFollowUp(entry) : QString();
        // The duration runs from the creation of the window to the press of Save, not to the end
        // of storing.
        KeepEntryDuration(key, OpenDateTime, SaveDateTime);
        attachment.Store(key);
    }

    bool StoreChanges() {
        const MailedTo chosen = EmailTab.Chosen(), before = EmailTab.Before();
        {
            // The block ends the transaction before any mail goes out, so it isn't held open while
            // sending, and a failed mail can't take back the saved fields. If PutFields fails, the
            // method leaves without a commit.
            Transaction transaction;
            if (!PutFields(false, {{"History_ID", work_.history}}, *this)) return false;
            KeepEntryDuration(work_.history, OpenDateTime, SaveDateTime);
            attachment.Store(work_.history);
            transaction.commit(true);
        }
        tellChange();
        HistoryStartJob("1");
        // Recipients who were there before get no second mail on saving. If nobody was added and
        // the choice is the same, there is nothing to send or to record.
        if (chosen == before && !EmailTab.Added()) return true;
        Mailing mailing;
        // When recipients were only removed, nothing is sent and the list of those reached now
        // stays empty, but the row still has to be brought up to date.
        const MailedTo got = EmailTab.Added() ? mail(work_.links, mailing) : MailedTo();
        KeepMailed(work_.history, chosen.Reached(before, got));
        mailing.TellFailures("The entry has been saved, and names only those who got the mail.");
        return true;
    }

    void tellChange() const {
        recordChanges.Tell("History", work_.history);
        recordChanges.Tell("Planner"); // when a contact is due next follows from his entries
    }

    // The résumés that were sent, or the file that hangs on the entry.
    MailedTo mail(const RecordLinks& links, Mailing& mailing) {
        // The folder and the copy in it are deleted when this method returns, so it has to live
        // until Send is done with the file.
        const QTemporaryDir folder;
        MailMessage mail = message();
        // Résumés kept as separate files are attached from where they are; in all other cases the
        // file of the attachment row is copied into the folder first.
        mail.attachments =
            work_.resumes && !work_.resumes->apart.isEmpty() ? work_.resumes->apart : QStringList{attachment.CopyTo(folder.path())};
        return EmailTab.Send(mail, links, mailing);
    }

    void pbResendEmailClick() {
        if (!InitializeSaveVariables()) return;
        const WaitCursor wait;
        Mailing mailing;
        EmailTab.SendAgain();
        // Sends the words that are on the screen now. The result is dropped, so the recipients
        // recorded in the row aren't changed from here.
        mail(work_.links, mailing);
        if (!mailing.TellFailures()) inform("The email has been sent again.");
    }

    // Leaves the recipients at their default; Store fills them in before the insert when résumés
    // are mailed. The links are passed in because with many records they differ from one entry to
    // the next, while all else comes from the fields.
    NewEntry newEntry(const RecordLinks& links) const {
        return {.links = links,
                .planner = work_.planner,
                .subject = text.pdeEmailSubject.GetEditText(),
                .comment = text.pdmemoComment.GetEditText(),
                .event = pdcbEvent.GetCDCode(),
                .method = pdcbMethod.GetCDCode(),
                .user = pdcbActualUser.GetCDCode(),
                .mood = pdeMoodIndicator.GetEditText(),
                .autoPlanning = pdeAutoPlanningStatus.GetEditText(),
                .classification = pdcbClassification.GetCDCode(),
                .when = pddtActualDateTime.dateTime(),
                .isPayrollRelated = pdchkPayrollRelated.GetChecked(),
                .healthCare = healthCare.Value()};
    }

    std::function<void()> Next() override {
        // The functions returned here carry copies, because they run after the window has been
        // closed. A followed-up order goes before the calendar item.
        if (!sentFor_.isEmpty()) return [order = sentFor_] { OpenScreen({.screen = "RESUMESTATUS", .owner = order, .context = "OM"}); };
        if (!offersCalendar_ || !pbcbAutoCreateCalendar.GetChecked()) return {};
        const EntryWork later{.job = EntryWork::Job::Agenda,
                              .links = work_.links,
                              .records = work_.records,
                              .subject = text.pdeEmailSubject.GetEditText(),
                              .comment = text.pdmemoComment.GetEditText()};
        return [later] { ShowEntryEditor(later); };
    }

    // --- The rest of the menu

    void bRefreshClick() {
        if (!RefreshPrompt()) return;
        // Has to be asked before filling: Fill would take the failed read for a new entry and
        // begin an empty one over the words on the screen.
        if (!db1.DoesTableRowExist("History", whereEntry()))
            return showError(noLongerThere); // what is on the screen may be all that is left
        FillAgain();
    }

    void bDeleteClick() {
        if (!MessageDeleteSingle()) return;
        // No row deleted means that somebody else was faster. Either way the entry is gone, so the
        // others are told and the window closes.
        if (db1.Execute(QString("DELETE FROM History WHERE ") + whereEntry()) > 0)
            inform("Delete successful");
        else
            showError(noLongerThere);
        tellChange();
        FCheckForChanges = false;
        // Copied before closing, since the window may not outlive that. The empty key tells the
        // opener that there is no entry any more.
        const auto told = work_.told;
        close();
        if (told) told({});
    }

    void bPrintClick() { OpenScreen({.screen = "DOSSIER", .owner = work_.history, .detail = "frmHistory"}); }

    // Fixed when the window is created. Saving gives work_ a key, so asking the same in Next would
    // find an old entry and never offer the calendar.
    const bool offersCalendar_ = work_.history.isEmpty() && work_.planner.isEmpty() && !work_.resumes;
    // Stays empty for a single job, so the fallback in insert then changes nothing.
    PlannedItem first_; // of several that are done together
    QString sentFor_;   // the order whose résumés were followed up
};

} // namespace

void ShowHistoryEditor(const EntryWork& work) { ShowScreen<TfrmHistoryCallReport>(work.key(), work); }
