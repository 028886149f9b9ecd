#include "controls/check_box.h"
#include "controls/combo.h"
#include "controls/context_browser.h"
#include "controls/date_time.h"
#include "controls/memo.h"
#include "controls/side_menu.h"
#include "controls/text_edit.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "database/stored_procedure.h"
#include "history/attachment_row.h"
#include "history/choice_row.h"
#include "history/record_titles.h"
#include "history/screens.h"
#include "screens/appointment_time.h"
#include "screens/dialog_form.h"
#include "screens/openers.h"
#include "screens/record_actions.h"
#include "screens/record_picks.h"
#include "screens/record_save.h"
#include "screens/settings.h"
#include "screens/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>
#include <QMenu>

namespace {

using enum TQORContext;

enum class Job { History, Agenda, ScheduleAppointment, OpenAppointment, RescheduleTask };

// The records that an entry is about, one of each kind.
struct Links {
    static constexpr TQORContext kinds[] = {Employee, Customer, Division, Contact, Order, Assignment};
    QString keys[7];

    QString& operator[](TQORContext kind) { return keys[int(kind)]; }
    const QString& operator[](TQORContext kind) const { return keys[int(kind)]; }
    TQORContext Closest() const { // an assignment says more than its employee
        int kind = int(Assignment);
        while (kind > 0 && keys[kind].isEmpty()) --kind;
        return TQORContext(kind);
    }
    void Read(const ResultSet& row) { // its first six columns
        for (const TQORContext kind : kinds) keys[int(kind)] = row.value(0, int(kind) - 1).trimmed();
    }
};

constexpr const char* keyParameters[] = {"", "EmployeeKey", "CustomerKey", "DivisionKey", "ContactKey", "OrderKey", "AssignmentKey"};

// What the editor is opened for.
struct Work {
    Job job = Job::History;
    const char* screen = "HT02";
    QString history;      // the entry that is changed
    QString planner;      // the item that is done, moved or changed
    QStringList alsoDone; // further items that are done with it
    Links links;
    bool callReport = false;
    bool appointment = false;
    QString subject, comment; // to begin with
    std::function<void(const QString&)> told;

    TQORContext context() const { return links.Closest(); }
    bool isPlanned() const { return job != Job::History; }
    QString key() const { return QLatin1String(screen) + history + u'/' + planner + u'/' + ContextLetters(context()) + links[context()]; }
};

// Records what was done with somebody: a call, a meeting, a note; and plans what is to be done.
class TfrmHistoryCallReport : public TBaseOKCancelForm {
public:
    explicit TfrmHistoryCallReport(const Work& work) : TBaseOKCancelForm(work.screen), work_(work) {
        FLockTableName = work.planner.isEmpty() ? QStringLiteral("History") : QStringLiteral("Planner");
        setTable(QStringLiteral("History"));
    }
    QString Key() const override { return work_.key(); }

private:
    TQORxEdit& pdeEmailSubject = field<TQORxEdit>("pdeEmailSubject", "Subject", "InternetSMTPSubject").nullable().length(100).wide();
    TQORxMemo& pdmemoComment = field<TQORxMemo>("pdmemoComment", "Notes", "Comment").nullable().length(4096).lines(0).wide();
    TQORCombo& pdcbEvent = field<TQORCombo>("pdcbEvent", "Event", "Event").codes("IO_HistoryEvent_NoHC").keyType("GEN").required().left();
    TQORDateTime& pddtActualDateTime = field<TQORDateTime>("pddtActualDateTime", "Date / Time", "Actual_DateTime").required().right();
    TQORCombo& pdcbMethod = field<TQORCombo>("pdcbMethod", "Method", "Event_Method").codes("IO_HistoryMethod").nullable().left();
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
    TQORCombo& pdcbClassification =
        field<TQORCombo>("pdcbClassification", "Call Classification", "SalesClassification").codes("IO_ContactCallClass").nullable().right();
    TQORCheckbox& pdcbAutoPlanningStatus = field<TQORCheckbox>("pdcbAutoPlanningStatus", "Satisfies Auto Planning").notSaved().left();

    QGroupBox& linked = group(" Linked Records ");
    TQORLabelContextBrowser& lcbHistoryCallReport = widget("lcbHistoryCallReport", new TQORLabelContextBrowser(nullptr, false));

    // Columns that other controls stand for.
    TQORxEdit& pdeMoodIndicator = field<TQORxEdit>("pdeMoodIndicator", "", "MoodIndicator").nullable();
    TQORxEdit& pdeAutoPlanningStatus = field<TQORxEdit>("pdeAutoPlanningStatus", "", "AutoPlanningStatus");
    TQORxEdit* const linkIDs[7] = {nullptr,
                                   &hiddenKey("pdeEmployeeID", "Employee_ID"),
                                   &hiddenKey("pdeCustomerID", "Customer_ID"),
                                   &hiddenKey("pdeDivisionID", "Division_ID"),
                                   &hiddenKey("pdeContactID", "Contact_ID"),
                                   &hiddenKey("pdeOrderID", "Order_ID"),
                                   &hiddenKey("pdeAssignmentID", "Assignment_ID")};
    TQORxEdit& hiddenKey(const char* name, const char* column) { return field<TQORxEdit>(name, "", column).nullable(); }

    static constexpr const char* moods[] = {"", "A", "B", "C"};
    enum Schedule { Task, Appointment };

    // --- Opening

    void FormCreate() override {
        TBaseOKCancelForm::FormCreate();
        FCheckForChanges = true;
        OpenDateTime = QDateTime::currentDateTime();
        FAllowMultiLink = db1.ConfigString(QStringLiteral("Calvane\\ManualLinkAllow")).compare(QLatin1String("YES"), Qt::CaseInsensitive) == 0;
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
        pddtActualDateTime.OnLeave([this] { moveEnd(); });
        etime.OnLeave([this] { rememberTimes(); });
        etime.SetEnableDateField(false);
        connect(&lcbHistoryCallReport, &TQORLabelContextBrowser::jumpToContext, this, &TfrmHistoryCallReport::JumpToContext);
        lcbHistoryCallReport.setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
        lcbHistoryCallReport.setMinimumHeight(120); // looking at another record moves nothing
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
        if (!FAllowMultiLink || (work_.isPlanned() && work_.job != Job::Agenda)) return;
        menu().addGap();
        QAction* link = menu().addItem(QStringLiteral("Add Link"));
        menu().addSubItem(link, QStringLiteral("Link to Employee"), [this] { LinkEmpMenuClick(); });
        menu().addSubItem(link, QStringLiteral("Link to Contact"), [this] { LinkContactMenuClick(); });
        menu().addSubItem(link, QStringLiteral("Link to Order"), [this] { LinkOrderMenuClick(); });
    }

    void FormShow() override {
        TBaseOKCancelForm::FormShow();
        SetIDVariablesAndLockRow(work_.history.isEmpty() ? work_.planner : work_.history, {});
        SetEditandComboBoxes();
        setWindowTitle(title());
        pdeEmailSubject.FocusEdit();
    }

    QString title() const {
        const QString about = work_.context() == Link ? QString() : QStringLiteral(" - ") + HistoryTitle(work_.context(), work_.links[work_.context()]);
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
        const bool planned = work_.isPlanned(), contact = work_.callReport || !work_.links[Contact].isEmpty();
        for (QWidget* widget : std::initializer_list<QWidget*>{&pdcbMethod, &mood, &attachment, &pdchkPayrollRelated}) widget->setVisible(!planned);
        categorization.setVisible(!planned && contact);
        for (QWidget* widget : std::initializer_list<QWidget*>{&etime, &alarm}) widget->setVisible(planned && work_.job != Job::RescheduleTask);
        if (planned) pdcbActualUser.A_QORSColumn = TQORPanel::ColLeft;
        gbScheduleAs.setVisible(work_.job == Job::Agenda); // elsewhere the job says which
        cbIncludeTemp.setVisible(isCareer());
        pbcbAutoCreateCalendar.setVisible(!planned && work_.history.isEmpty() && work_.planner.isEmpty());
        pdcbEvent.SetCodes(work_.context() == Employee ? QStringLiteral("IO_HistoryEvent") : QStringLiteral("IO_HistoryEvent_NoHC"));
        pdcbEvent.SetKeyType(isCareer() ? QStringLiteral("CP") : QStringLiteral("GEN"));
    }

    // The steps of a career order have events of their own.
    bool isCareer() const {
        return work_.job == Job::History && !work_.links[Order].isEmpty() && work_.links[Assignment].isEmpty() && IsCareerOrder(work_.links[Order]);
    }
    bool mayChange() const { return work_.history.isEmpty() || User.IsHistoryDelete; }

    void SecurityChanged() override {
        const bool may = FbLocked && mayChange();
        menu().SaveMenu()->setEnabled(may);
        for (const char* item : {"Delete", "Add Link"})
            if (QAction* action = menu().MenuItemByCaption(QLatin1String(item))) action->setEnabled(may);
        EnableLinkBtn();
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
            pbcbAutoCreateCalendar.SetChecked(pbcbAutoCreateCalendar.isVisibleTo(this) && db1.ConfigBool(QStringLiteral("Calvane\\History\\AddCalendar")));
            pdeEmailSubject.SetEditText(work_.subject);
            pdmemoComment.SetEditText(work_.comment);
            if (work_.callReport) pdcbEvent.SelectCode(QStringLiteral("CR"));
            for (const TQORContext kind : Links::kinds) linkIDs[int(kind)]->SetEditText(work_.links[kind]);
            attachment.Load({});
        } else {
            pdeEmailSubject.Load(ReQuote(pdeEmailSubject.GetEditText()));
            pdmemoComment.Load(ReQuote(pdmemoComment.GetEditText()));
            for (const TQORContext kind : Links::kinds) work_.links[kind] = linkIDs[int(kind)]->GetEditText();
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
        for (const TQORContext kind : Links::kinds) lcbHistoryCallReport.SetKey(kind, work_.links[kind]);
        showLinks();
        lcbHistoryCallReport.SetContextSelected(work_.context());
        ClearChanges();
    }
    QString whereEntry() const { return QStringLiteral("History_ID = ") + QuotedStr(work_.history); }

    // What was planned becomes what is done, or is changed.
    void DefaultInfoFromPlannerID() {
        const ResultSet item =
            db1.Query(QStringLiteral("SELECT UserOwner, Subject, EventCode, Comment, DatetimeSuggested, DatetimeActual, DurationMinutes, DatetimeAlarm "
                                     "FROM Planner WHERE PlannerKey = ") +
                      QuotedStr(work_.planner));
        if (item.isEmpty()) return;
        pdeEmailSubject.SetEditText(ReQuote(item.value(0, u"Subject")));
        pdmemoComment.SetEditText(ReQuote(item.value(0, u"Comment")));
        pdcbEvent.SelectCode(item.value(0, u"EventCode"));
        if (work_.job == Job::History) return; // done now, by the current user
        pdcbActualUser.SelectCode(item.value(0, u"UserOwner"));
        const QDateTime actual = QORStrToDateTime(item.value(0, u"DatetimeActual"));
        const QDateTime start = actual.isValid() ? actual : QORStrToDateTime(item.value(0, u"DatetimeSuggested"));
        pddtActualDateTime.SetEditText(DateTimeText(start));
        const int minutes = item.value(0, u"DurationMinutes").toInt();
        etime.SetEditText(DateTimeText(start.addSecs(60 * (minutes > 0 ? minutes : DefaultAppointmentLength()))));
        alarm.SetItemIndex(AlarmChoice(start, QORStrToDateTime(item.value(0, u"DatetimeAlarm"))));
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

    // --- Appointments and tasks

    static QDateTime momentOf(const TQORDateTime& field) { return {field.date(), field.time()}; }

    void scheduleClicked() {
        const bool appointment = gbScheduleAs.Choice() == Appointment;
        etime.SetEn(appointment);
        alarm.SetEn(appointment);
        if (!appointment)
            etime.Clear();
        else if (!etime.HasValue())
            etime.SetEditText(DateTimeText(momentOf(pddtActualDateTime).addSecs(60 * DefaultAppointmentLength())));
        if (work_.job == Job::Agenda) {
            if (appointment) User.SelectUser(pdcbActualUser);
            pdcbActualUser.SetEn(!appointment);
        }
        rememberTimes();
    }

    void rememberTimes() {
        start_ = momentOf(pddtActualDateTime);
        end_ = momentOf(etime);
    }

    // The end keeps its distance from the beginning.
    void moveEnd() {
        const QDateTime start = momentOf(pddtActualDateTime);
        if (start.isValid() && start_.isValid() && end_.isValid() && start != start_) etime.SetEditText(DateTimeText(MovedEnd(start_, end_, start)));
        rememberTimes();
    }

    // --- Links

    void showLinks() {
        lcbHistoryCallReport.DBPopulate();
        EnableLinkBtn();
    }

    void EnableLinkBtn() {
        QAction* link = menu().MenuItemByCaption(QStringLiteral("Add Link"));
        if (!link) return;
        bool any = false;
        for (const TQORContext kind : {Employee, Contact, Order}) {
            QAction* one = menu().SubItemByCaption(QStringLiteral("Add Link"), QStringLiteral("Link to ") + ContextTitle(kind));
            one->setEnabled(lcbHistoryCallReport.GetKey(kind).isEmpty() && (kind != Order || CanOpen(QStringLiteral("OM02"))));
            any = any || one->isEnabled();
        }
        link->setEnabled(any && FbLocked && mayChange());
    }

    void linkTo(TQORContext kind, const QString& key) {
        if (key.isEmpty()) return;
        lcbHistoryCallReport.SetKey(kind, key);
        showLinks(); // a contact brings his division and his customer
        lcbHistoryCallReport.SetContextSelected(kind);
        for (const TQORContext each : Links::kinds) linkIDs[int(each)]->SetEditText(lcbHistoryCallReport.GetKey(each));
    }
    void link(TQORContext kind, const std::optional<Picked>& picked) {
        if (picked) linkTo(kind, picked->id);
    }
    void LinkEmpMenuClick() { link(Employee, PickRecord({.screen = QStringLiteral("EM02")})); }
    void LinkContactMenuClick() { link(Contact, LoadContactLookup()); }
    void LinkOrderMenuClick() {
        OpenScreen({.screen = QStringLiteral("OM02"), .added = [this](const QString& order) { linkTo(Order, order); }});
    }

    void JumpToContext(TQORContext kind, const QString& key) { DoRecordAction(kind, key, 0); }

    // The records that the entry is written for.
    Links linksToSave() const {
        if (!FAllowMultiLink) return work_.links;
        Links links;
        for (const TQORContext kind : Links::kinds) links[kind] = lcbHistoryCallReport.GetKey(kind);
        return links;
    }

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
        if (FWasNew && work_.job == Job::History && work_.planner.isEmpty() && linksToSave().Closest() == Link)
            return inform(QStringLiteral("This entry belongs to no record, so nobody would find it again.\rPlease link it to an employee or a contact."));
        if (ChangesMade() || work_.isPlanned()) { // a task becomes an appointment although no field has changed
            const WaitCursor wait;
            if (!(work_.job == Job::History ? doHISTORY() : work_.job == Job::Agenda ? doAGENDA() : changePlanned())) return;
            FWasNew = false;
        }
        FCheckForChanges = false;
        const auto told = work_.told;
        const Work done = work_;
        const bool plans = pbcbAutoCreateCalendar.isVisibleTo(this) && pbcbAutoCreateCalendar.GetChecked();
        const QString subject = pdeEmailSubject.GetEditText(), comment = pdmemoComment.GetEditText();
        TBaseOKCancelForm::bSaveClick();
        if (told) told(done.history);
        if (done.isPlanned() || !done.planner.isEmpty()) OpenScreen({.screen = QStringLiteral("AGENDACHANGED")});
        if (plans) PlanNext(done, subject, comment);
    }
    static void PlanNext(const Work& done, const QString& subject, const QString& comment);

    bool doHISTORY() {
        Transaction transaction;
        if (FWasNew) {
            const Links links = linksToSave();
            if (links.Closest() == Link) { // about nobody: the planned item only counts as done
                db1.Execute(QStringLiteral("EXECUTE PLANNER_COMPLETE ") + QuotedStr(work_.planner));
                transaction.commit();
                return true;
            }
            work_.history = insertEntry(links, work_.planner, pdmemoComment.GetEditText(), pdeEmailSubject.GetEditText());
            if (work_.history.isEmpty()) return false;
            for (const QString& planner : work_.alsoDone) completeToo(planner);
        } else if (!PutFields(false, {{QStringLiteral("History_ID"), work_.history}}, *this)) {
            return false;
        }
        if (Settings.trackHistoryDuration)
            db1.Execute(QStringLiteral("UPDATE History SET CreateDateTime = %1, ModifyDateTime = %2 WHERE %3")
                            .arg(QuotedStr(OpenDateTime.toString(QStringLiteral("MM/dd/yyyy HH:mm:ss"))),
                                 QuotedStr(SaveDateTime.toString(QStringLiteral("MM/dd/yyyy HH:mm:ss"))), whereEntry()));
        attachment.Store(work_.history);
        transaction.commit();
        HistoryStartJob(QStringLiteral("1"));
        return true;
    }

    // Each item keeps its own words, unless others were written for all of them.
    void completeToo(const QString& planner) {
        const ResultSet item = db1.Query(QStringLiteral("SELECT EmployeeKey, CustomerKey, DivisionKey, ContactKey, OrderKey, AssignmentKey, Comment, Subject "
                                                        "FROM Planner WHERE IsCompleted = 0 AND PlannerKey = ") +
                                         QuotedStr(planner));
        if (item.isEmpty()) return; // somebody else was faster
        Links links;
        links.Read(item);
        if (links.Closest() == Link) {
            db1.Execute(QStringLiteral("EXECUTE PLANNER_COMPLETE ") + QuotedStr(planner));
            return;
        }
        insertEntry(links, planner, pdmemoComment.CheckChange() ? pdmemoComment.GetEditText() : ReQuote(item.value(0, u"Comment")),
                    pdeEmailSubject.CheckChange() ? pdeEmailSubject.GetEditText() : ReQuote(item.value(0, u"Subject")));
    }

    QString insertEntry(const Links& links, const QString& planner, const QString& comment, const QString& subject) {
        TStoredProcedure insert(QStringLiteral("HISTORY_INSERT"));
        const auto set = [&insert](const char* name, const QString& value) { insert[QLatin1String(name)].SetAsString(value); };
        set("EventCode", pdcbEvent.GetCDCode());
        set("EventMethod", pdcbMethod.GetCDCode());
        set("Comment", dquote(comment));
        insert[QStringLiteral("ActualDateTime")].SetAsDateTime(momentOf(pddtActualDateTime));
        set("ActualUser", pdcbActualUser.GetCDCode());
        set("MoodIndicator", pdeMoodIndicator.GetEditText());
        set("AutoPlanningStatus", pdeAutoPlanningStatus.GetEditText());
        set("SalesClassification", pdcbClassification.GetCDCode());
        set("InternetSMTPSubject", dquote(subject));
        set("IsPayrollRelated", SQLBit(pdchkPayrollRelated.GetChecked()));
        for (const TQORContext kind : Links::kinds) set(keyParameters[int(kind)], links[kind]);
        if (!planner.isEmpty()) {
            set("PlannerKey", planner);
            insert[QStringLiteral("IsCompleted")].SetAsInteger(1);
        }
        insert.Execute();
        return insert[QStringLiteral("HistoryKey")].GetAsString().trimmed();
    }

    bool doAGENDA() {
        const QDateTime start = momentOf(pddtActualDateTime);
        TStoredProcedure insert(QStringLiteral("PLANNER_INSERT"));
        const auto set = [&insert](const char* name, const QString& value) { insert[QLatin1String(name)].SetAsString(value); };
        set("Subject", pdeEmailSubject.GetEditText());
        set("UserOwner", pdcbActualUser.GetCDCode());
        set("EventCode", pdcbEvent.GetCDCode());
        insert[QStringLiteral("IsCompleted")].SetAsInteger(0);
        insert[QStringLiteral("IsTimeless")].SetAsInteger(0);
        insert[QStringLiteral("DatetimeSuggested")].SetAsDateTime(start);
        if (gbScheduleAs.Choice() == Appointment) {
            const AppointmentTime time = WithinItsDay(start, momentOf(etime));
            insert[QStringLiteral("DatetimeActual")].SetAsDateTime(time.start);
            insert[QStringLiteral("DurationMinutes")].SetAsInteger(time.minutes);
            if (const QDateTime rings = AlarmTime(time.start, alarm.GetItemIndex()); rings.isValid())
                insert[QStringLiteral("DatetimeAlarm")].SetAsDateTime(rings);
        }
        set("Comment", dquote(pdmemoComment.GetEditText()));
        const Links links = linksToSave();
        for (const TQORContext kind : Links::kinds) set(keyParameters[int(kind)], links[kind]);
        insert.Execute();
        return true;
    }

    // A task gets another time or becomes an appointment; an appointment changes.
    bool changePlanned() {
        const QDateTime start = momentOf(pddtActualDateTime);
        QStringList changes{QStringLiteral("Subject = ") + QuotedStr(pdeEmailSubject.GetEditText()),
                            QStringLiteral("Comment = ") + QuotedStr(pdmemoComment.GetEditText()),
                            QStringLiteral("EventCode = ") + QuotedStr(pdcbEvent.GetCDCode())};
        if (work_.job == Job::RescheduleTask) {
            changes.append(QStringLiteral("DatetimeSuggested = ") + SQLDateTime(start));
        } else {
            const AppointmentTime time = WithinItsDay(start, momentOf(etime));
            const QDateTime rings = AlarmTime(time.start, alarm.GetItemIndex());
            changes += {QStringLiteral("DatetimeActual = ") + SQLDateTime(time.start), QStringLiteral("DurationMinutes = ") + QString::number(time.minutes),
                        QStringLiteral("DatetimeAlarm = ") + (rings.isValid() ? SQLDateTime(rings) : QStringLiteral("NULL")), QStringLiteral("IsTimeless = 0")};
        }
        if (work_.job != Job::OpenAppointment) changes.append(QStringLiteral("UserOwner = ") + QuotedStr(pdcbActualUser.GetCDCode()));
        if (db1.Execute(QStringLiteral("UPDATE Planner SET %1 WHERE PlannerKey = %2").arg(changes.join(QStringLiteral(", ")), QuotedStr(work_.planner))) > 0)
            return true;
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
        FCheckForChanges = false;
        const auto told = work_.told;
        close();
        if (told) told({});
    }

    void bPrintClick() { OpenScreen({.screen = QStringLiteral("DOSSIER"), .owner = work_.history, .detail = QStringLiteral("frmHistory")}); }

    Work work_;
    QDateTime OpenDateTime, SaveDateTime;
    QDateTime start_, end_; // of an appointment, as they were before the beginning was changed
    bool FAllowMultiLink = false;
};

void Show(const Work& work) { ShowScreen<TfrmHistoryCallReport>(work.key(), work); }

// The same text as a task for later.
void TfrmHistoryCallReport::PlanNext(const Work& done, const QString& subject, const QString& comment) {
    Show({.job = Job::Agenda, .screen = "AG04", .links = done.links, .subject = subject, .comment = comment});
}

// An item of the calendar: it is done, unless it shall only be changed.
void LoadPlanned(const Opening& opening) {
    QStringList items = opening.record.split(u','); // several are done at once
    const QString first = items.takeFirst();
    const ResultSet item =
        db1.Query(QStringLiteral("SELECT EmployeeKey, CustomerKey, DivisionKey, ContactKey, OrderKey, AssignmentKey FROM Planner WHERE PlannerKey = ") +
                  QuotedStr(first));
    if (item.isEmpty()) return inform(QStringLiteral("This calendar item no longer exists. Another user may have deleted it."));
    Work work{.screen = "AG02", .planner = first, .alsoDone = items, .told = opening.added};
    work.links.Read(item);
    static constexpr std::pair<const char*, Job> changes[] = {
        {"SCHEDULEAPPOINTMENT", Job::ScheduleAppointment}, {"OPENAPPOINTMENT", Job::OpenAppointment}, {"RESCHEDULETASK", Job::RescheduleTask}};
    for (const auto& [mode, job] : changes)
        if (opening.detail.compare(QLatin1String(mode), Qt::CaseInsensitive) == 0) {
            work.job = job;
            work.screen = "AG03";
            work.appointment = job != Job::RescheduleTask;
        }
    Show(work);
}

void LoadEntry(const Opening& opening) {
    const ResultSet entry = db1.Query(QStringLiteral("SELECT Employee_ID, Customer_ID, Division_ID, Contact_ID, Order_ID, Assignment_ID, SalesClassification, "
                                                     "IsPayrollRelated FROM History WHERE History_ID = ") +
                                      QuotedStr(opening.record));
    if (entry.isEmpty()) return inform(QStringLiteral("This record no longer exists. Another user may have deleted it."));
    if (entry.value(0, u"IsPayrollRelated") == QLatin1String("1") && !User.IsPayrollEdit)
        return showError(TQORSecurityManager::ErrorMessage(QStringLiteral("HT02")));
    Work work{.history = opening.record, .told = opening.added};
    work.links.Read(entry);
    work.callReport = !entry.value(0, u"SalesClassification").trimmed().isEmpty();
    if (work.callReport) work.screen = "CR01";
    Show(work);
}

void LoadCompleteCareerPlannerForm(const Opening& opening) {
    const bool callReport = opening.screen.compare(QLatin1String("CR01"), Qt::CaseInsensitive) == 0;
    if (!opening.record.isEmpty()) return opening.context.isEmpty() && !callReport ? LoadPlanned(opening) : LoadEntry(opening);

    Work work{.callReport = callReport, .told = opening.added};
    if (const TQORContext context = HistoryContext(opening.context); context != Link) work.links[context] = opening.owner;
    const QString mode = opening.detail.toUpper();
    if (callReport) {
        work.screen = "CR01";
    } else if (!mode.isEmpty() && !mode.endsWith(QLatin1String("HISTORY"))) {
        work.job = Job::Agenda;
        work.screen = "AG04";
        work.appointment = mode == QLatin1String("APPOINTMENT");
    }
    Show(work);
}

} // namespace

void RegisterEntryEditor() {
    for (const char* screen : {"HT02", "CR01"}) RegisterOpener(QLatin1String(screen), LoadCompleteCareerPlannerForm);
}
