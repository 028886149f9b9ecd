#include "controls/check_box.h"
#include "controls/combo.h"
#include "controls/date_time.h"
#include "controls/memo.h"
#include "controls/side_menu.h"
#include "controls/text_edit.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "history/attachment_row.h"
#include "history/choice_row.h"
#include "history/entry_work.h"
#include "history/linked_records.h"
#include "history/planned_time.h"
#include "history/record_titles.h"
#include "screens/appointment_time.h"
#include "screens/dialog_form.h"
#include "screens/history/new_entry.h"
#include "screens/history/planned_item.h"
#include "screens/openers.h"
#include "screens/record_changes.h"
#include "screens/record_save.h"
#include "screens/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>
#include <QMenu>

namespace {

using Job = EntryWork::Job;

// Records what was done with somebody: a call, a meeting, a note; and plans what is to be done.
class TfrmHistoryCallReport : public TBaseOKCancelForm {
public:
    explicit TfrmHistoryCallReport(const EntryWork& work) : TBaseOKCancelForm(work.screen()), work_(work) {
        FLockTableName = work.planner.isEmpty() ? QStringLiteral("History") : QStringLiteral("Planner");
        setTable(QStringLiteral("History"));
    }
    QString Key() const override { return work_.key(); }

private:
    TQORxEdit& pdeEmailSubject = field<TQORxEdit>("pdeEmailSubject", "Subject", "InternetSMTPSubject").length(100).wide();
    TQORxMemo& pdmemoComment = field<TQORxMemo>("pdmemoComment", "Notes", "Comment").nullable().length(4096).lines(0).wide();
    TQORCombo& pdcbEvent = field<TQORCombo>("pdcbEvent", "Event", "Event").codes("IO_HistoryEvent_NoHC").keyType("GEN").required().left();
    TQORDateTime& pddtActualDateTime = field<TQORDateTime>("pddtActualDateTime", "Date / Time", "Actual_DateTime").required().right();
    TQORCombo& pdcbMethod = field<TQORCombo>("pdcbMethod", "Method", "Event_Method").codes("IO_HistoryMethod").left();
    TQORCombo& pdcbActualUser = field<TQORCombo>("pdcbActualUser", "User", "Actual_User").codes("CFG_UserProfile").required().right();
    TQORCheckbox& cbIncludeTemp = field<TQORCheckbox>("cbIncludeTemp", "Include Temporary Events").notSaved().left();

    ChoiceRow& mood = widget("gbMood", new ChoiceRow(QStringLiteral("Mood"), {QStringLiteral("Not Specified"), QStringLiteral("Happy"),
                                                                              QStringLiteral("Normal"), QStringLiteral("Sad")}));
    AttachmentRow& attachment = widget("gbAttachment", new AttachmentRow);
    TQORCheckbox& pdchkPayrollRelated = field<TQORCheckbox>("pdchkPayrollRelated", "Payroll Related", "IsPayrollRelated").numeric().left();
    TQORCheckbox& pbcbAutoCreateCalendar = field<TQORCheckbox>("pbcbAutoCreateCalendar", "Also create a calendar item").notSaved().right();

    ChoiceRow& gbScheduleAs = widget("gbScheduleAs", new ChoiceRow(QStringLiteral("Schedule As"), {QStringLiteral("&Task"), QStringLiteral("&Appointment")}));
    TQORDateTime& etime = field<TQORDateTime>("etime", "Appointment End").notSaved().left();
    TQORCombo& alarm = field<TQORCombo>("alarm", "Alarm").items(AlarmChoices()).notSaved().right();

    QGroupBox& categorization = group(" Categorization ");
    TQORCheckbox& pbcbIsContactCallReport = field<TQORCheckbox>("pbcbIsContactCallReport", "Sales Call").notSaved().left();
    TQORCombo& pdcbClassification = field<TQORCombo>("pdcbClassification", "Call Classification", "SalesClassification").codes("IO_ContactCallClass").right();
    TQORCheckbox& pdcbAutoPlanningStatus = field<TQORCheckbox>("pdcbAutoPlanningStatus", "Satisfies Auto Planning").notSaved().left();

    QGroupBox& linked = group(" Linked Records ");
    LinkedRecords& lcbHistoryCallReport = widget("lcbHistoryCallReport", new LinkedRecords);

    // Columns that other controls stand for.
    TQORxEdit& pdeMoodIndicator = field<TQORxEdit>("pdeMoodIndicator", "", "MoodIndicator");
    TQORxEdit& pdeAutoPlanningStatus = field<TQORxEdit>("pdeAutoPlanningStatus", "", "AutoPlanningStatus");
    TQORxEdit* const linkIDs[7] = {nullptr,
                                   &hiddenKey("pdeEmployeeID", "Employee_ID"),
                                   &hiddenKey("pdeCustomerID", "Customer_ID"),
                                   &hiddenKey("pdeDivisionID", "Division_ID"),
                                   &hiddenKey("pdeContactID", "Contact_ID"),
                                   &hiddenKey("pdeOrderID", "Order_ID"),
                                   &hiddenKey("pdeAssignmentID", "Assignment_ID")};
    TQORxEdit& hiddenKey(const char* name, const char* column) { return field<TQORxEdit>(name, "", column); }

    static constexpr const char* moods[] = {"", "A", "B", "C"};
    enum Schedule { Task, Appointment };

    // --- Opening

    void FormCreate() override {
        TBaseOKCancelForm::FormCreate();
        FCheckForChanges = true;
        OpenDateTime = QDateTime::currentDateTime();
        FAllowMultiLink = db1.Config(Key::ManualLinkAllow);
        for (TQORxEdit* id : linkIDs)
            if (id) id->hide();
        pdeMoodIndicator.hide();
        pdeAutoPlanningStatus.hide();

        pdchkPayrollRelated.setToolTip(QStringLiteral("This item is related to payroll"));
        pbcbAutoCreateCalendar.setToolTip(QStringLiteral("Also create a calendar item"));
        pbcbIsContactCallReport.OnChange([this] { pbcbIsContactCallReportOnClick(); });
        pdcbAutoPlanningStatus.OnChange(
            [this] { pdeAutoPlanningStatus.SetEditText(pdcbAutoPlanningStatus.GetChecked() ? QStringLiteral("YES") : QStringLiteral("NO")); });
        mood.OnChoice([this] { pdeMoodIndicator.SetEditText(QLatin1String(moods[mood.Choice()])); });
        pdcbEvent.OnLeave([this] { pdcbEventExit(); });
        cbIncludeTemp.OnChange([this] { cbIncludeTempClick(); });
        gbScheduleAs.OnChoice([this] { scheduleClicked(); });
        pdcbEvent.edit()->installEventFilter(this);
        showWhatCounts();
        resize(880, work_.isPlanned() ? 480 : 600); // the notes take what the fields leave
        makeMenu();
    }

    bool eventFilter(QObject* object, QEvent* event) override {
        if (object == pdcbEvent.edit() && event->type() == QEvent::Move) {
            const int left = pdcbEvent.edit()->x();
            mood.BeginAt(left);
            attachment.BeginAt(left);
            gbScheduleAs.BeginAt(left);
        }
        return TBaseOKCancelForm::eventFilter(object, event);
    }

    void makeMenu() {
        if (!work_.history.isEmpty()) {
            menu().addItem(QStringLiteral("Refresh"), [this] { bRefreshClick(); });
            menu().addItem(QStringLiteral("Delete"), [this] { bDeleteClick(); });
            if (CanOpen(QStringLiteral("DOSSIER")) && User.IsPrintDossier) menu().addItem(QStringLiteral("Print"), [this] { bPrintClick(); });
        }
        if (FAllowMultiLink && (!work_.isPlanned() || work_.job == Job::Agenda))
            lcbHistoryCallReport.AddMenu(menu(), [this] { keepLinks(lcbHistoryCallReport.Links()); });
    }

    void FormShow() override {
        TBaseOKCancelForm::FormShow();
        SetIDVariablesAndLockRow(work_.history.isEmpty() ? work_.planner : work_.history, {});
        SetEditandComboBoxes();
        setWindowTitle(title());
        pdeEmailSubject.FocusEdit();
    }

    QString title() const {
        const TQORContext closest = work_.links.Closest();
        const QString about = closest == TQORContext::Link ? QString() : QStringLiteral(" - ") + HistoryTitle(closest, work_.links[closest]);
        switch (work_.job) {
        case Job::ScheduleAppointment: return QStringLiteral("Convert task to appointment") + about;
        case Job::OpenAppointment: return QStringLiteral("Edit Appointment Item") + about;
        case Job::RescheduleTask: return QStringLiteral("Reschedule Task") + about;
        default: break;
        }
        if (work_.history.isEmpty()) return FCaptionHeader + about;
        return (work_.callReport ? (mayChange() ? QStringLiteral("Edit Sales Call Report") : QStringLiteral("View Sales Call Report"))
                                 : QStringLiteral("Edit History Item")) +
               about;
    }

    // Only what this job needs is on the screen.
    void showWhatCounts() {
        const bool planned = work_.isPlanned(), contact = work_.callReport || !work_.links[TQORContext::Contact].isEmpty();
        for (QWidget* widget : std::initializer_list<QWidget*>{&pdcbMethod, &mood, &attachment, &pdchkPayrollRelated}) widget->setVisible(!planned);
        categorization.setVisible(!planned && contact);
        for (QWidget* widget : std::initializer_list<QWidget*>{&etime, &alarm}) widget->setVisible(planned && work_.job != Job::RescheduleTask);
        if (planned) pdcbActualUser.A_QORSColumn = TQORPanel::ColLeft;
        gbScheduleAs.setVisible(work_.job == Job::Agenda); // elsewhere the job says which
        cbIncludeTemp.setVisible(isCareer() && work_.event.isEmpty());
        pbcbAutoCreateCalendar.setVisible(!planned && work_.history.isEmpty() && work_.planner.isEmpty());
        pdcbEvent.SetCodes(work_.links.Closest() == TQORContext::Employee ? QStringLiteral("IO_HistoryEvent") : QStringLiteral("IO_HistoryEvent_NoHC"));
        pdcbEvent.SetKeyType(isCareer() ? QStringLiteral("CP") : QStringLiteral("GEN"));
        if (work_.careerStep && planned && work_.event.isEmpty()) // nobody plans that somebody falls off
            pdcbEvent.FillComboCommand(QStringLiteral("SELECT RTRIM(Code) + ' - ' + RTRIM(Description) FROM IO_HistoryEvent WHERE CodeClass = 'CP' AND Code <> 'FO' "
                                                      "ORDER BY Code"));
    }

    // The steps of a career order have events of their own.
    bool isCareer() const {
        if (work_.careerStep) return true;
        return work_.job != Job::Agenda && !work_.links[TQORContext::Order].isEmpty() && work_.links[TQORContext::Assignment].isEmpty() &&
               IsCareerOrder(work_.links[TQORContext::Order]);
    }
    bool mayChange() const { return work_.history.isEmpty() || User.IsHistoryDelete; }

    void SecurityChanged() override {
        const bool may = FbLocked && mayChange();
        menu().SaveMenu()->setEnabled(may);
        if (QAction* remove = menu().MenuItemByCaption(QStringLiteral("Delete"))) remove->setEnabled(may);
        lcbHistoryCallReport.AllowLinking(may);
        TBaseOKCancelForm::SecurityChanged();
    }

    // --- Loading

    void SetEditandComboBoxes() {
        const WaitCursor wait;
        FWasNew = work_.history.isEmpty() || !GetFields(SelectStatement(table(), whereEntry()));
        if (FWasNew) {
            LoadNothing();
            pddtActualDateTime.SetEditText(DateTimeText(QDateTime::currentDateTime()));
            User.SelectUser(pdcbActualUser);
            pdeAutoPlanningStatus.SetEditText(QStringLiteral("NO"));
            pbcbAutoCreateCalendar.SetChecked(pbcbAutoCreateCalendar.isVisibleTo(this) && db1.Config(Key::HistoryAddsCalendar));
            pdeEmailSubject.SetEditText(work_.subject);
            pdmemoComment.SetEditText(work_.comment);
            if (work_.callReport) pdcbEvent.SelectCode(QStringLiteral("CR"));
            if (!work_.event.isEmpty()) {
                pdcbEvent.SetEditText(work_.event);
                pdcbEvent.SetEn(false);
            }
            keepLinks(work_.links);
            attachment.Load({});
        } else {
            pdeEmailSubject.Load(ReQuote(pdeEmailSubject.GetEditText()));
            pdmemoComment.Load(ReQuote(pdmemoComment.GetEditText()));
            for (const TQORContext kind : RecordLinks::kinds) work_.links[kind] = linkIDs[int(kind)]->GetEditText();
            const ResultSet file = db1.Query(QStringLiteral("SELECT AttachType, IsAttachResume FROM History WHERE ") + whereEntry());
            attachment.Load({work_.history, file.value(0, 0).trimmed(), file.value(0, 1) == QLatin1String("1")});
        }
        alarm.SetItemIndex(0);
        if (!work_.planner.isEmpty()) DefaultInfoFromPlannerID();
        if (work_.isPlanned() && !work_.planner.isEmpty()) FWasNew = false;
        const auto* face = std::find(std::begin(moods) + 1, std::end(moods), pdeMoodIndicator.GetEditText());
        mood.Choose(face == std::end(moods) ? 0 : int(face - moods));
        pdcbAutoPlanningStatus.SetChecked(pdeAutoPlanningStatus.GetEditText() == QLatin1String("YES"));
        pbcbIsContactCallReport.SetChecked(work_.callReport);
        pbcbIsContactCallReport.SetEn(!work_.callReport);
        pbcbIsContactCallReportOnClick();
        if (work_.isPlanned()) {
            gbScheduleAs.Choose(work_.appointment ? Appointment : Task);
            scheduleClicked();
        }
        lcbHistoryCallReport.ShowLinks(work_.links);
        lcbHistoryCallReport.AllowLinking(FbLocked && mayChange());
        ClearChanges();
    }
    QString whereEntry() const { return QStringLiteral("History_ID = ") + QuotedStr(work_.history); }

    // What was planned becomes what is done, or is changed.
    void DefaultInfoFromPlannerID() {
        const std::optional<PlannedItem> item = ReadPlannedItem(work_.planner);
        if (!item) return;
        pdeEmailSubject.SetEditText(item->subject);
        pdmemoComment.SetEditText(item->comment);
        if (isCareer() && pdcbEvent.IndexOfCode(item->event) < 0) cbIncludeTemp.SetChecked(true); // it is a general one
        pdcbEvent.SelectCode(item->event);
        if (work_.job == Job::History) return; // done now, by the current user
        pdcbActualUser.SelectCode(item->user);
        time_.Load(*item);
    }

    // --- Fields that go together

    void pbcbIsContactCallReportOnClick() {
        const bool sales = pbcbIsContactCallReport.GetChecked();
        if (!sales) pdcbClassification.Clear();
        pdcbClassification.SetEn(sales);
        pdcbClassification.SetRequired(sales);
        pdcbMethod.SetRequired(sales || work_.callReport);
    }

    void pdcbEventExit() {
        const bool sent = pdcbEvent.GetCDCode() == QLatin1String("RS"); // nobody was there to have a mood
        if (sent) mood.Choose(0);
        mood.setVisible(!sent);
    }

    void cbIncludeTempClick() {
        const QString event = pdcbEvent.GetCDCode();
        pdcbEvent.SetKeyType(cbIncludeTemp.GetChecked() ? QStringLiteral("ALL") : QStringLiteral("CP"));
        pdcbEvent.ClearItemIndex();
        if (pdcbEvent.IndexOfCode(event) >= 0) pdcbEvent.SetEditText(event);
    }

    void scheduleClicked() {
        const bool appointment = gbScheduleAs.Choice() == Appointment;
        time_.SetAppointment(appointment);
        if (work_.job != Job::Agenda) return;
        if (appointment) User.SelectUser(pdcbActualUser);
        pdcbActualUser.SetEn(!appointment);
    }

    void keepLinks(const RecordLinks& links) {
        for (const TQORContext kind : RecordLinks::kinds) linkIDs[int(kind)]->SetEditText(links[kind]);
    }

    // The records that the entry is written for.
    RecordLinks linksToSave() const { return FAllowMultiLink ? lcbHistoryCallReport.Links() : work_.links; }

    // --- Saving

    bool ChangesMade() override {
        if (attachment.Changed() && !FWasNew) return true;
        return menu().SaveMenu()->isEnabled() && TBaseOKCancelForm::ChangesMade();
    }

    bool FormCloseQuery() override {
        if (attachment.IsOpen()) {
            inform(QStringLiteral("An attachment is still open in its program.\rPlease finish there first, or press Release."));
            return false;
        }
        const bool untouched = FWasNew && !AnyChangesInsertModeOnly() && !attachment.Changed();
        return untouched || TBaseOKCancelForm::FormCloseQuery();
    }

    void bSaveClick() override {
        SaveDateTime = QDateTime::currentDateTime();
        if (!MaySave() || !FbLocked || !mayChange() || !InitializeSaveVariables() || MissingRequired()) return;
        if (FWasNew && work_.job == Job::History && work_.planner.isEmpty() && linksToSave().IsEmpty())
            return inform(QStringLiteral("This entry belongs to no record, so nobody would find it again.\rPlease link it to an employee or a contact."));
        if (ChangesMade() || work_.isPlanned()) { // a task becomes an appointment although no field has changed
            const WaitCursor wait;
            if (!(work_.job == Job::History ? doHISTORY() : doAGENDA())) return;
            FWasNew = false;
        }
        FCheckForChanges = false;
        const EntryWork done = work_; // the window goes with its own
        const bool plans = pbcbAutoCreateCalendar.isVisibleTo(this) && pbcbAutoCreateCalendar.GetChecked();
        const QString subject = pdeEmailSubject.GetEditText(), comment = pdmemoComment.GetEditText();
        TBaseOKCancelForm::bSaveClick();
        if (done.told) done.told(done.history);
        if (plans) ShowEntryEditor({.job = Job::Agenda, .links = done.links, .subject = subject, .comment = comment}); // for later
    }

    bool doHISTORY() {
        Transaction transaction;
        if (FWasNew) {
            const NewEntry entry = newEntry();
            if (entry.links.IsEmpty()) { // about nobody: the planned item only counts as done
                CompletePlannedItem(work_.planner);
                transaction.commit();
                return true;
            }
            work_.history = entry.Insert();
            if (work_.history.isEmpty()) return false;
            for (const QString& planner : work_.alsoDone) completeToo(planner, entry);
            completeStep(entry);
        } else if (!PutFields(false, {{QStringLiteral("History_ID"), work_.history}}, *this)) {
            return false;
        } else {
            recordChanges.Tell(QStringLiteral("History"), work_.history);
        }
        if (db1.Config(Key::TrackHistoryDuration))
            db1.Execute(QStringLiteral("UPDATE History SET CreateDateTime = %1, ModifyDateTime = %2 WHERE %3")
                            .arg(QuotedStr(OpenDateTime.toString(QStringLiteral("MM/dd/yyyy HH:mm:ss"))),
                                 QuotedStr(SaveDateTime.toString(QStringLiteral("MM/dd/yyyy HH:mm:ss"))), whereEntry()));
        attachment.Store(work_.history);
        transaction.commit();
        HistoryStartJob(QStringLiteral("1"));
        return true;
    }

    NewEntry newEntry() const {
        return {.links = linksToSave(),
                .planner = work_.planner,
                .subject = pdeEmailSubject.GetEditText(),
                .comment = pdmemoComment.GetEditText(),
                .event = pdcbEvent.GetCDCode(),
                .method = pdcbMethod.GetCDCode(),
                .user = pdcbActualUser.GetCDCode(),
                .mood = pdeMoodIndicator.GetEditText(),
                .autoPlanning = pdeAutoPlanningStatus.GetEditText(),
                .classification = pdcbClassification.GetCDCode(),
                .when = {pddtActualDateTime.date(), pddtActualDateTime.time()},
                .isPayrollRelated = pdchkPayrollRelated.GetChecked()};
    }

    // A candidate's state follows from what was done; his fall-off leaves the order without him.
    void completeStep(const NewEntry& entry) {
        const QString &order = entry.links[TQORContext::Order], &employee = entry.links[TQORContext::Employee];
        if ((!work_.careerStep && work_.planner.isEmpty()) || employee.isEmpty() || !isCareer()) return;
        db1.Execute(QStringLiteral("EXECUTE QORSYS_CompleteCareerAgenda %1, %2, %3, %4")
                        .arg(QuotedStr(order), QuotedStr(employee), QuotedStr(entry.event), SQLDateTime(entry.when)));
        recordChanges.Tell(QStringLiteral("OrderCareer"), order);
    }

    // Each item keeps its own words, unless others were written for all of them.
    void completeToo(const QString& planner, NewEntry entry) {
        const std::optional<PlannedItem> item = ReadPlannedItem(planner);
        if (!item || item->isCompleted) return; // somebody else was faster
        if (item->links.IsEmpty()) return CompletePlannedItem(planner);
        entry.links = item->links;
        entry.planner = planner;
        if (!pdmemoComment.CheckChange()) entry.comment = item->comment;
        if (!pdeEmailSubject.CheckChange()) entry.subject = item->subject;
        entry.Insert();
    }

    // Plans something new, or changes what is planned: a task gets another time or becomes an appointment.
    bool doAGENDA() {
        PlannedItem item{
            .links = linksToSave(), .subject = pdeEmailSubject.GetEditText(), .comment = pdmemoComment.GetEditText(), .event = pdcbEvent.GetCDCode()};
        if (work_.job != Job::OpenAppointment) item.user = pdcbActualUser.GetCDCode();
        time_.Store(item);
        if (work_.job == Job::Agenda) {
            InsertPlannedItem(item);
            return true;
        }
        if (ChangePlannedItem(work_.planner, item)) return true;
        showError(QStringLiteral("This calendar item no longer exists. Another user may have deleted it."));
        return false;
    }

    // --- The rest of the menu

    void bRefreshClick() {
        if (RefreshPrompt()) SetEditandComboBoxes();
    }

    void bDeleteClick() {
        if (!confirm(QStringLiteral("You are about to remove this record.\r\rThere are no related items.\r\rContinue with delete?"))) return;
        if (db1.Execute(QStringLiteral("DELETE FROM History WHERE ") + whereEntry()) > 0)
            inform(QStringLiteral("Delete successful"));
        else
            showError(QStringLiteral("This record no longer exists. Another user may have deleted it."));
        recordChanges.Tell(QStringLiteral("History"), work_.history);
        FCheckForChanges = false;
        const auto told = work_.told;
        close();
        if (told) told({});
    }

    void bPrintClick() { OpenScreen({.screen = QStringLiteral("DOSSIER"), .owner = work_.history, .detail = QStringLiteral("frmHistory")}); }

    EntryWork work_;
    PlannedTime time_{pddtActualDateTime, etime, alarm};
    QDateTime OpenDateTime, SaveDateTime;
    bool FAllowMultiLink = false;
};

} // namespace

void ShowEntryEditor(const EntryWork& work) { ShowScreen<TfrmHistoryCallReport>(work.key(), work); }
