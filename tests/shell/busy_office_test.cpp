/*
 * Lets many processes work on the same data at once and then compares what they claim with what
 * the database holds. The second test prepares the data and starts this same program once per
 * colleague; each of those runs only the disabled test, in which a Colleague goes through his jobs
 * until a common end time. The two sides talk through the client's output alone: say prints lines
 * parted by tabs, and the parent sorts them by their first word. "stored" carries a query and the
 * answer it must give, "counted" one step added to a shared number, "told" a refusal and "took" a
 * duration. Stored facts are checked as soon as their client has ended, the shared sums only after
 * the last one.
 */
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "core/handler.h"
#include "core/sql.h"
#include "employees/intake/duplicates.h"
#include "employees/lookup.h"
#include "orders/assignments/quick_assign.h"
#include "orders/scheduling/shift_plan.h"
#include "people/delete_employee.h"
#include "people/employee_form.h"
#include "schema/demo/cast.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/records/record_save.h"
#include "screens/requests.h"
#include "shell/screens.h"
#include "support/agency_rules.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"
#include "terms/hours.h"
#include "terms/requests.h"
#include "timeslips/batch.h"

#include <QElapsedTimer>
#include <QLineEdit>
#include <QProcess>

#include <iostream>
#include <map>
#include <random>

// Ten in the morning: twenty people work on one database, each with a client of his own. Each says what he has
// stored; in the end all of it has to be there, once.

namespace {

// ask looks for these names in messages about records in use, so whoever is added here is
// recognised as a rival as well. With more colleagues than names several work under the same one:
// of twenty, numbers 0, 6, 12 and 18 begin as demo.
constexpr const char* users[] = {"demo", "ANNA", "BOB", "CARLA", "DAVID", "FRANK"}; // who may change records
constexpr int batch = 54;
const QDate firstDay = Day(23); // behind all that the demo has planned
constexpr int days = 12;
// Also the key under which the parent counts the slips, so parent and clients have to build
// exactly the same text.
const QString slipsOfBatch = QString("SELECT COUNT(*) FROM AIM_Timecard WHERE BatchKey = %1").arg(batch);

QString one(const QString& sql) { return db1.ExecuteCommand(sql); }

// What he believes, as a question to the database with its answer, or one that counts what all have done.
void say(const char* kind, const QString& question, const QString& answer = {}) {
    // The break in front puts the kind at the start of a line even if other output has left one
    // unfinished. Both tabs are written even without an answer, so the parent can rely on three
    // parts; a tab or line break within the question would spoil that. endl flushes, so that lines
    // already said survive if the client dies later.
    std::cout << '\n' << kind << '\t' << question.toStdString() << '\t' << answer.toStdString() << std::endl;
}

// One who works through all that an office does, and begins again until the time is over.
class Colleague : public MessagePresenter {
public:
    // The number seeds the random choices, so a colleague with the same number draws the same
    // sequence in each run, though what he meets depends on the others.
    explicit Colleague(int number) : number_(number), chance_(unsigned(number)) {
        setMessagePresenter(this);
        RegisterAllScreens();
    }
    // The presenter is a bare pointer to this object and must not outlive it.
    ~Colleague() override { setMessagePresenter(nullptr); }

    // User and first job both shift with the number: colleague 7 starts as ANNA (7 % 6 = 1) with
    // "offers a job" (7 % 13 = 7), and goes on as BOB in the next round. So the colleagues don't
    // all do the same thing at the same moment.
    void work(const QDateTime& until) {
        static constexpr std::pair<const char*, void (Colleague::*)()> all[] = {
            {"adds an employee", &Colleague::addEmployee},
            {"adds a customer", &Colleague::addCustomer},
            {"looks somebody up", &Colleague::lookUp},
            {"changes an employee", &Colleague::changeEmployee},
            {"changes an order", &Colleague::changeOrder},
            {"takes and fills an order", &Colleague::takeOrder},
            {"fills a place", &Colleague::fillPlace},
            {"offers a job", &Colleague::offerJob},
            {"writes a note", &Colleague::writeNote},
            {"types a slip", &Colleague::typeSlip},
            {"approves a batch", &Colleague::approveBatch},
            {"parts with somebody", &Colleague::partWithSomebody},
            {"merges two employees", &Colleague::mergeEmployees},
        };
        // The time is looked at only between rounds. One who starts so late that it is already
        // over still does each job once, and a round once begun is finished, which the parent's
        // waiting time has to allow for.
        for (int round = 0; round == 0 || QDateTime::currentDateTime() < until; ++round) {
            LogIn(qEnvironmentVariable("SOURCE"), users[(number_ + round) % std::size(users)]);
            for (size_t i = 0; i < std::size(all); ++i) {
                const auto& [name, run] = all[(i + size_t(number_)) % std::size(all)];
                SCOPED_TRACE(std::string(name) + " " + User.ID.toStdString());
                QElapsedTimer time;
                time.start();
                runHandler([this, run = run] { (this->*run)(); });
                // Taken before closeAll, so the closing of the forms is not part of the time.
                say("took", name, QString::number(time.elapsed()));
                closeAll();
            }
            // The next round logs in as somebody else.
            db1.SetActive(false);
        }
    }

private:
    // Goes into the names, the seed, the first user and the first job, so no two clients of one
    // run may have the same.
    const int number_;
    std::mt19937 chance_;
    // Runs on over all kinds of names and all rounds, which is what keeps a colleague's names
    // apart.
    int count_ = 0;
    // Set by ask and never cleared there. A job has to clear it just before the action whose
    // refusal it wants to know of, or it sees one from an earlier step.
    bool refused_ = false;

    // --- What he is told

    Answer ask(const Question& question) override {
        const auto says = [&](const char* part) { return question.text.contains(QLatin1String(part)); };
        const auto names = [&](const char* user) { return says((std::string(" is in use by ") + user).c_str()); };
        constexpr const char* refusals[] = {"Another user may have deleted it", "Do not assign", "All places of this day are filled",
                                            "Continue with assignment offer ?", "One of the two employees is no longer there"};
        constexpr const char* usual[] = {"successfully added", "Merge the new record", "message 5142", "Continue with DELETE",
                                         "Delete successful"};
        if (std::ranges::any_of(users, names) || std::ranges::any_of(refusals, says)) {
            refused_ = true;
            // Messages may run over several lines; simplified makes one of them, without tabs, as
            // the parent's splitting needs it.
            say("told", question.text.simplified());
            return question.buttons.contains(Answer::No) ? Answer::No : Answer::OK;
        }
        // Comes from forms closed with something typed but not saved, as partWithSomebody leaves
        // one. No drops the changes.
        if (says("Changes have not been saved")) return Answer::No;
        if (!std::ranges::any_of(usual, says)) ADD_FAILURE() << "Unexpected message: " << question.text.toStdString();
        return question.buttons.contains(Answer::Yes) ? Answer::Yes : Answer::OK;
    }
    // Plain messages go through the same sorting, so a refusal is noticed here too; the answer is
    // of no use and is dropped.
    void show(const TMessageList& messages) override {
        for (const TMessageRecord& message : messages) ask({.text = message.MessageString});
    }

    // --- What he does

    QString newName(const char* kind) { return QString("%1 %2 of %3.").arg(kind).arg(++count_).arg(number_); }
    // Gives 0 to count - 1, so count must be at least 1; offerJob leaves before calling it with an
    // empty list.
    int any(int count) { return std::uniform_int_distribution(0, count - 1)(chance_); }
    static constexpr auto open = Open<TBaseScrollForm>;
    // A form deleted with deleteLater goes only when its deferred event is delivered. Sending
    // these events here keeps old forms from reaching into the next job.
    static void closeAll() {
        for (TBForm* form : g_wq.forms()) form->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }

    // Leaves the form open, since the callers still read its key; whoever needs it gone calls
    // closeAll.
    TBaseScrollForm& added(const QString& last) {
        TBaseScrollForm& master = open({.screen = "EM01"});
        Type(master, "pdeFName", "Kim");
        Type(master, "pdeLName", last);
        Type(master, "pdeMPostal", "60601");
        Click(master, "Save");
        EXPECT_NE(master.PrimaryID(), "");
        return master;
    }
    void addEmployee() {
        const QString name = newName("Person");
        const QString id = added(name).PrimaryID();
        say("stored", "SELECT Last_Name FROM EmployeeMaster WHERE Employee_ID = " + QuotedStr(id), name);
    }

    void addCustomer() {
        const QString name = newName("Customer");
        // Outside the block, because the screen hands over the key through a reference to it and
        // the query below still needs it.
        QString id;
        bool done = false;
        {
            TBaseScrollForm& screen = open({.screen = "CM05", .added = [&](const QString& key) { id = key; }});
            Type(screen, "pdeCustomer_Name", name);
            Type(screen, "pdeDivision_Name", "Dock");
            Type(screen, "pdeIndustry_Code", "205");
            Type(screen, "pdeAddress1", "90001 Pier");
            Type(screen, "pdePostal", "60601");
            Type(screen, "pdeFirst_Name", "Ann");
            Type(screen, "pdeLast_Name", "Lee");
            // Has to be ready before the click that brings up the dialog. EXPECT_SOON then waits
            // until the handler has run, so that nothing is reported before the dialog was
            // answered.
            const InNextDialog next([&](QDialog&) {
                Press(Qt::Key_Return);
                done = true;
            });
            Click(screen, "Save");
            EXPECT_SOON(done);
        }
        // Joins customer, division and contact, so the answer, such as "Customer 2 of 7. Lee",
        // comes only if all three rows are there and belong together.
        say("stored",
            "SELECT Customer_Name + ' ' + Last_Name FROM CustomerMaster CM, DivisionMaster DM, ContactMaster CT "
            "WHERE DM.Customer_ID = CM.Customer_ID AND CT.Division_ID = DM.Division_ID AND CM.Customer_ID = " +
                QuotedStr(id),
            name + " Lee");
    }

    void lookUp() {
        LoadEmployeeLookup();
        auto& lookup = *OpenScreenWithID<TBaseViewGridForm>("EM02");
        Front(lookup);
        QTest::keyClicks(lookup.findChild<QLineEdit*>("pdeCriteria"), "quint");
        Press(Qt::Key_Return);
        EXPECT_GT(lookup.viewGridSQL().GetRowCount(), 0);
    }

    // Adds one to a number that all others change, too.
    void countUp(const Opening& opening, const char* field, const QString& stored) {
        refused_ = false;
        TBaseScrollForm& form = open(opening);
        if (refused_) return;
        TQORPanel& number = *form.fieldNamed(QString(field));
        number.SetEditText(QString::number(number.GetEditText().toInt() + 1));
        Click(form, "Save");
        say("counted", stored + QuotedStr(opening.record));
    }
    void changeEmployee() {
        // Just three employees for all colleagues, so that they meet often.
        countUp({.screen = "EM01", .record = QStringList{cast::nights, cast::hot, cast::startsNext}[any(3)]}, "pdeInternetPassword",
                "SELECT InternetPassword FROM EmployeeMaster WHERE Employee_ID = ");
    }
    void changeOrder() {
        countUp({.screen = "OM01", .record = any(2) ? cast::yearOrder : cast::nightOrder}, "pdeSchedule",
                "SELECT Schedule FROM OrderMaster WHERE Order_ID = ");
    }

    void takeOrder() {
        TBaseScrollForm& order = open({.screen = "OM01"});
        const QString title = newName("Order");
        Type(order, "pdeDivisionID",
             one("SELECT MIN(Division_ID) FROM DivisionMaster DM, CustomerBillingProfile BILL WHERE "
                 "BILL.BillingProfileKey = DM.BillingProfileKey AND PurchaseOrderRequired = 0 AND "
                 "ISNULL(OverrideWC, '') = ''"));
        Type(order, "pdeBillingCode", "WHSE");
        Type(order, "pdnumPayRate", "18.35");
        Type(order, "pdnumBillRate", "27.55");
        Type(order, "pdmeEstimateDate", DayText(13));
        order.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
        Type(order, "pdnumHours", "38");
        // The order is found again by this text. changeOrder counts in the same field, but only in
        // its two fixed orders.
        Type(order, "pdeSchedule", title);
        // Only a combo without a code gets its first entry; what the form has filled in stays.
        for (const char* name : {"pdcbOrderReason", "pdcbSalesType", "pdcbPerformance", "pdcbServiceArea"})
            if (auto* combo = dynamic_cast<TQORCombo*>(order.fieldNamed(QString(name))); combo->GetCDCode().isEmpty())
                combo->SetItemIndex(0);
        Click(order, "Save");
        const QString id = order.PrimaryID();
        say("stored", "SELECT Schedule FROM OrderMaster WHERE Order_ID = " + QuotedStr(id), title);

        // Drawn at random among active, already hired people without an assignment. Nothing
        // reserves the one drawn, so another colleague can take him before QuickAssign does.
        const QString someone = one("SELECT TOP 1 Employee_ID FROM EmployeePRMaster WHERE HireDate < GETDATE() AND "
                                    "Employee_ID IN (SELECT Employee_ID FROM EmployeePRState) AND Employee_ID IN "
                                    "(SELECT Employee_ID FROM EmployeeMaster WHERE Status = '1' AND "
                                    "Assignment_Active_Count = 0) ORDER BY NEWID()");
        refused_ = false;
        // The dialog comes up within QuickAssign, so its handler must exist before the call.
        // Forget withdraws it when the assignment has failed, or it would wait for a dialog that
        // belongs to a later job.
        InNextDialog offer([](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            form.fieldNamed(u"rbAccepted")->SetEditText("1");
            form.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
            Click(form, "Save");
            form.close(); // also when he is working elsewhere by now
        });
        if (!QuickAssign(id, someone))
            offer.Forget();
        else
            say("stored", "SELECT Employee_ID FROM OrderAssignment WHERE Order_ID = " + QuotedStr(id), someone);
    }

    // Each day has one place.
    void fillPlace() {
        const QString assignment = one("SELECT TOP 1 Assignment_ID FROM OrderAssignment WHERE End_Actual_Date IS "
                                       "NULL AND Order_ID = '" +
                                       QString(cast::openOrder) + "' ORDER BY NEWID()");
        // One of twelve days, at the hour for which the parent has planned the places; the two
        // have to stay equal. With more tries than days, colleagues soon want a place that is
        // taken.
        const QDateTime start(firstDay.addDays(any(days)), QTime(8, 0));
        refused_ = false;
        // Reported only if the handler ran through and nothing was refused. Had two colleagues got
        // the same day with different assignments, the query could confirm only one of them.
        if (runHandler([&] { PutOnDay(assignment, cast::openOrder, start); }) && !refused_)
            say("stored",
                "SELECT Assignment_ID FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Order_ID = '" + QString(cast::openOrder) +
                    "' AND Start_DateTime = " + SQLDateTime(start),
                assignment);
    }

    void offerJob() {
        const QString order = QStringList{cast::openOrder, cast::yearOrder, cast::nightOrder}[any(3)];
        TBaseScrollForm& match = open({.screen = "ZM01", .owner = order, .detail = "ASSIGN"});
        // Many open the search for the same order, yet it may exist only once.
        say("stored", "SELECT COUNT(*) FROM ZentraMATCHSearches WHERE OrderKey = " + QuotedStr(order), "1");
        auto& list = *match.findChild<TQORGridSQL*>("viewGridSQL");
        if (list.GetRowCount() == 0) return;
        // Rows count from 1 here: with five of them this gives 1 to 5.
        list.SetRow(1 + any(list.GetRowCount()));
        const QString employee = list.CellText("Employee ID");
        Front(match);
        refused_ = false;
        InNextDialog offer([](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            form.fieldNamed(u"rbConsidering")->SetEditText("1");
            Click(form, "Save");
        });
        Press(Qt::Key_F3);
        if (refused_) return offer.Forget();
        // Others may offer the same job to the same employee; there must still be one response,
        // not one for each offer.
        say("stored",
            "SELECT COUNT(*) FROM ZMResponse R, ZentraMATCHSearches S WHERE S.ZentraMATCHKey = R.ZentraMATCHKey AND "
            "OrderKey = " +
                QuotedStr(order) + " AND Employee_ID = " + QuotedStr(employee),
            "1");
    }

    void writeNote() {
        const QString note = newName("Note");
        open({.screen = "HT05", .owner = cast::hot, .context = "EM"});
        // The keys go to whatever has the focus, so the screen has to be in front before typing.
        Front(*OpenScreenWithID("HT05"));
        QTest::keyClicks(QApplication::focusWidget(), note);
        Press(Qt::Key_Return, Qt::ControlModifier);
        say("stored", "SELECT COUNT(*) FROM History WHERE Comment LIKE " + QuotedStr(note + "%"), "1");
    }

    // --- One batch for all

    void typeSlip() {
        // Opens the common batch and types one slip of 40 hours into it. The batch window and the
        // slip are dialogs, one within the other, so each handler is set up before the key that
        // opens its dialog.
        TBaseScrollForm& list = open({.screen = "TC02"});
        auto& rows = *list.findChild<TQORGridSQL*>();
        rows.SelectRow({"Batch"}, {QString::number(batch)});
        Front(list);
        refused_ = false;
        InNextDialog window([&](QDialog& window) {
            // Looked up only once the window is open, when this colleague has got the batch, and
            // not before, when somebody else might still be adding slips. Wanted is one who began
            // before the batch's week and has no slip for it yet. An empty answer becomes 0, and
            // then the window is just closed again.
            const int someone = one("SELECT TOP 1 Employee_ID FROM OrderAssignment OA, AIM_Batch BATCH WHERE "
                                    "End_Actual_Date IS NULL AND IsBookedSoft = 0 AND VendorKey IS NULL AND BatchKey "
                                    "= " +
                                    QString::number(batch) +
                                    " AND Start_DateTime < DATEADD(day, -6, LastWeekEnding) AND NOT EXISTS (SELECT * "
                                    "FROM AIM_Timecard SLIP WHERE SLIP.EmployeeKey = OA.Employee_ID AND "
                                    "SLIP.WeekEnding = BATCH.LastWeekEnding)")
                                    .toInt();
            if (someone) {
                const InNextDialog slip([&](QDialog&) {
                    // Each ~ stands for Return: employee 1234 becomes the keys 1234, Return,
                    // Return, 40 and *.
                    for (const char key : (QString::number(someone) + "~~40*").toLatin1())
                        key == '~' ? Press(Qt::Key_Return) : QTest::keyClick(QApplication::focusWidget(), key);
                    Press(Qt::Key_Escape);
                });
                Press(Qt::Key_Insert);
                say("counted", slipsOfBatch);
            }
            window.close();
        });
        Press(Qt::Key_Return);
        if (refused_) window.Forget();
    }
    // Users without both rights leave at once. For the others the lock lasts to the end of the
    // function, so that processing, approval and the way back to "0" happen under the same one.
    // Without that last step the batch would stay approved for everybody who comes to type a slip.
    void approveBatch() {
        const BatchRights rights = BatchRights::OfUser();
        if (!rights.mayChangeStatus || !rights.mayApprovePayroll) return;
        const BatchLock lock(batch);
        EXPECT_TRUE(ProcessBatch(batch));
        EXPECT_TRUE(ApproveBatch(batch, ApproveFor::Payroll, rights, {"payroll", "invoicing"}));
        ChangeBatchStatus(batch, "0", BatchSide::Payroll); // somebody has forgotten a slip
    }

    // --- Who leaves

    void partWithSomebody() {
        // The parent has entered forty of these; in a long run they may run out, and then there is
        // nothing to do. Between this query and the opening another colleague may have deleted the
        // same one, which ends in a refusal.
        const QString id = one("SELECT TOP 1 Employee_ID FROM EmployeeMaster WHERE Last_Name = 'Leaver' ORDER BY NEWID()");
        if (id.isEmpty()) return;
        refused_ = false;
        const QString left = "SELECT COUNT(*) FROM EmployeeMaster WHERE Employee_ID = " + QuotedStr(id);
        if (!OpenScreen({.screen = "EM01", .record = id}) || refused_) return;
        TBForm& master = *OpenScreenWithID("EM01");
        // Who may not delete leaves a changed form behind. closeAll then brings up the question
        // about unsaved changes.
        if (!MayDeleteEmployees()) return Type(master, "pdeFName", "Dear");
        Click(master, "Delete");
        if (!refused_) say("stored", left, "0");
    }
    void mergeEmployees() {
        // Depends on the names given so far. Colleague 0 gives four in each round before he comes
        // here, so he stands at 4, 8 and then 12, and merges for the first time in his third
        // round; colleague 12 begins with this job, at 0, and merges at once.
        if (count_ % 3) return; // rarer than all else
        const QString name = newName("Twin");
        const QString known = added(name).PrimaryID();
        closeAll();
        const QString again = added(name).PrimaryID();
        CheckForDuplicates(EmployeeRef::Read(again));
        auto& similar = *OpenScreenWithID<TBaseViewGridForm>("EA01");
        similar.viewGridSQL().SelectRow({"Employee ID"}, {known}); // others have twins whose names sound the same
        similar.fieldNamed(u"pdckMerge")->SetEditText("1");
        ClickButton(similar, "bMerge");
        // The employee entered first must be the one who remains. A twin left over with a higher
        // ID would come out of MAX instead.
        say("stored", "SELECT MAX(Employee_ID) FROM EmployeeMaster WHERE Last_Name = " + QuotedStr(name), known);
    }
};

} // namespace

// The client's side. The prefix keeps it out of ordinary runs, as it needs the environment that
// the parent sets. The parent starts it by this name, so both have to be changed together.
TEST(BusyOffice, DISABLED_Colleague) {
    SetForcedPath(qEnvironmentVariable("FOLDER"));
    Colleague(qEnvironmentVariableIntValue("NUMBER")).work(QDateTime::fromString(qEnvironmentVariable("UNTIL"), Qt::ISODateWithMs));
}

// OFFICE="Office" DURATION=600 COLLEAGUES=8: for ten minutes on another data source, which has the demo agency.
TEST(BusyOffice, LosesNothingAndTellsEachConflict) {
    const QString office = qEnvironmentVariable("OFFICE");
    // Held outside the branches, because whichever is made has to last until the end of the test.
    std::optional<DemoSession> session;
    std::optional<Answers> answers;
    if (office.isEmpty())
        session.emplace();
    else
        answers.emplace(), LogIn(office, "demo");
    const QString source = db1.DataSource();
    const QTemporaryDir folder;
    // None of these has a WHERE: with OFFICE set they change all employees, divisions and orders
    // of that data source. The zeros are where the counting of countUp begins; the alerts go
    // because ask fails on texts it does not know.
    db1.Execute("UPDATE EmployeeMaster SET Alert_Message = NULL, InternetPassword = '0' "
                "UPDATE DivisionMaster SET Alert_Message = NULL "
                "UPDATE OrderMaster SET Schedule = '0'");
    for (int i = 0; i < 40; ++i)
        db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status) VALUES (" +
                    QuotedStr(FetchNextSequence("EmployeeMaster")) + ", 'Kim', 'Leaver', '1')");
    QList<QDate> dates;
    for (int day = 0; day < days; ++day) dates.append(firstDay.addDays(day));
    // One place from 8 to 16 on each of the twelve days, for fillPlace to compete over.
    PutOnDays({cast::openOrder}, {1, QTime(8, 0), QTime(16, 0)}, dates);

    // The batch has slips already, so its sum starts from their number and is checked even if
    // nobody adds one. The other counters appear at 0 with their first report, which fits the
    // fields set to '0' above.
    std::map<QString, int> counted{{slipsOfBatch, one(slipsOfBatch).toInt()}};
    const int seconds = qEnvironmentVariable("DURATION", "10").toInt();
    // A fixed moment rather than a length, so all stop together however long each took to start.
    const QString until = QDateTime::currentDateTime().addSecs(seconds).toString(Qt::ISODateWithMs);
    std::vector<std::unique_ptr<QProcess>> clients;
    const int count = qEnvironmentVariable("COLLEAGUES", "20").toInt(); // 1: how long all of it takes alone
    for (int number = 0; number < count; ++number) {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("QT_LOGGING_RULES", "default.warning=false"); // of what the offscreen desktop can't do
        environment.insert("SOURCE", source);
        environment.insert("NUMBER", QString::number(number));
        environment.insert("UNTIL", until);
        environment.insert("FOLDER", folder.filePath(QString::number(number)));
        QDir().mkpath(environment.value("FOLDER"));
        clients.push_back(std::make_unique<QProcess>());
        clients.back()->setProcessEnvironment(environment);
        // Errors come along with the reports, so a failed client shows everything it said.
        clients.back()->setProcessChannelMode(QProcess::MergedChannels);
        // The running program itself, found the Linux way.
        clients.back()->start("/proc/self/exe", {"--gtest_also_run_disabled_tests", "--gtest_filter=BusyOffice.DISABLED_Colleague"});
    }

    std::map<QString, std::vector<int>> took;
    int told = 0;
    for (const auto& client : clients) {
        // All are heard meanwhile: whoever finds nobody listening stops in the middle of his work.
        EXPECT_TRUE(QTest::qWaitFor([&] { return client->state() == QProcess::NotRunning; }, (seconds + 110) * 1000));
        const QString said = client->readAll();
        EXPECT_EQ(client->exitCode(), 0) << said.toStdString();
        // An empty line still gives one empty part, so parts[0] is there for any line.
        for (const QString& line : said.split('\n')) {
            const QStringList parts = line.split('\t');
            if (parts[0] == "stored") {
                // Other clients may still be at work, so a job may report as stored only what no
                // colleague changes afterwards.
                EXPECT_EQ(one(parts[1]), parts[2]) << parts[1].toStdString();
            }
            if (parts[0] == "counted") ++counted[parts[1]];
            if (parts[0] == "took") took[parts[1]].push_back(parts[2].toInt());
            told += parts[0] == "told";
        }
    }
    // Only now has everybody stopped, so the shared numbers stand still.
    for (const auto& [question, number] : counted) EXPECT_EQ(one(question).toInt(), number) << question.toStdString();
    QStringList faults = BrokenRules();
    faults.removeIf([](const QString& fault) { return fault.startsWith("cases") || fault.startsWith("today"); });
    EXPECT_EQ(faults.join('\n'), "");
    // Without a single conflict the run would show nothing about how they are told. One colleague
    // alone has nobody to meet.
    EXPECT_TRUE(told > 0 || count == 1) << "Nobody stood in anybody's way.";
    // Sorted, the middle entry is the median, for an even number the upper of the two: of four
    // times the third. No list is empty, since an entry arises only with its first time.
    for (auto& [what, times] : took) {
        std::ranges::sort(times);
        std::cout << what.toStdString() << ": " << times.size() << " times, " << times[times.size() / 2] << " ms, at most " << times.back()
                  << " ms\n";
    }
}
