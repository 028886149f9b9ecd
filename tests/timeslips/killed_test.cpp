/*
 * Starts this same test program again as a client, kills it while it saves slips, imports lines or
 * exports batches, and then asks the database whether the interrupted work is there entirely or
 * not at all. The disabled test is the client: environment variables give it the data source, the
 * folder and the work, which it repeats without end, announcing the critical moment on its output.
 * The other test waits for two announcements, delays a little longer in each round, kills the
 * client and compares the state with those allowed.
 */
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"
#include "timeslips/batches/payroll_export.h"
#include "timeslips/entry/slip_entry.h"
#include "timeslips/imports/staging.h"
#include "timeslips/screens.h"

#include <QDir>
#include <QFile>
#include <QLineEdit>
#include <QProcess>
#include <iostream>
#include <unistd.h>

// A program that dies in the middle of its work. It says when the work begins, and is killed a little later each
// time.

namespace {

const QString someone = "FROM OrderAssignment OA WHERE End_Actual_Date IS NULL AND IsBookedSoft = 0 AND VendorKey IS "
                        "NULL AND Start_DateTime < '" +
                        DayText(-2, 6) + "' AND ISNULL(ACAFee_Amount, 0) = 0";

// std::endl is used for its flush: the output goes into a pipe, and text left in the buffer would
// not reach the waiting parent.
void tellBeginning() { std::cout << "begins" << std::endl; }

// Each slip finds the batch proofed; its comment says how many slips it had then.
void saveSlips() {
    const QString number = db1.ExecuteCommand("SELECT CONVERT(int, MIN(Employee_ID)) " + someone);
    // Sets both statuses to 7 and notes the present number of slips. With 12 slips the comment is
    // 12; a slip saved completely makes the count 13 and the statuses 0, which the parent reads as
    // "00 1". Anything between that and "77 0" is half a save.
    const auto proof = [](bool) {
        db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '7', BillingStatus = '7', Comment = (SELECT COUNT(*) FROM "
                    "AIM_Timecard WHERE BatchKey = 54) WHERE BatchKey = 54");
        return SlipEntry::Person{};
    };
    SlipEntry entry{.batch = 54, .editPayroll = true, .editBilling = true, .weekEnding = Day(-1, 6), .person = proof(false), .next = proof};
    const InNextDialog type([&](QDialog&) {
        for (;;) {
            for (const char key : (number + "~~40~5").toLatin1())
                key == '~' ? Press(Qt::Key_Return) : QTest::keyClick(QApplication::focusWidget(), key);
            // Told after the typing, so that the parent's delay is counted from what the * key
            // sets off.
            tellBeginning();
            QTest::keyClick(QApplication::focusWidget(), '*');
        }
    });
    EnterSlips(entry);
}

void importLines() {
    const QString assignment = db1.ExecuteCommand("SELECT MIN(Assignment_ID) " + someone);
    std::vector<StagedLine> lines;
    // Three pay codes make three lines, the number the parent's query demands of a batch with this
    // comment.
    for (const char* code : {"REG", "OT", "DT"})
        lines.push_back(
            {.assignment = assignment, .payCode = code, .units = "8", .weekEnding = DayText(-2, 6), .status = "1", .fields = {"TIMEACT"}});
    for (;;) {
        tellBeginning();
        ImportLines(lines, "Late");
    }
}

void exportBatches(Answers& answers) {
    QApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
    const QString folder = qEnvironmentVariable("FOLDER");
    for (;;) {
        // The status goes back before the files go. The other way round, a kill between the two
        // steps would leave 351 without files, which the parent takes for a broken export.
        db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '1' WHERE BatchKey IN (53, 54)");
        for (const char* file : {"/prab1epi.csv", "/prab2epi.csv"}) QFile::remove(folder + file);
        answers.expect("Export complete.");
        const InNextDialog choose([&](QDialog& dialog) {
            auto& name = *dialog.findChild<QLineEdit*>("fileNameEdit");
            name.setText(folder);
            tellBeginning();
            QTest::keyClick(&name, Qt::Key_Return);
        });
        ExportForPayrollService();
    }
}

} // namespace

TEST(Killed, DISABLED_Client) {
    SetForcedPath(qEnvironmentVariable("FOLDER"));
    LogIn(qEnvironmentVariable("SOURCE"), "demo");
    RegisterTimeslipScreens();
    Answers answers;
    const QString work = qEnvironmentVariable("WORK");
    work == "slips" ? saveSlips() : work == "import" ? importLines() : exportBatches(answers);
}

TEST(Killed, ClientsLeaveNothingHalfDone) {
    DemoSession session;
    Configure(Key::PayrollType, "ADP");
    Configure(Key::AutoExportPerCompanyCode, "Yes");
    // Even and odd employees get different company codes, so that the export has two files to
    // write and can be caught between them.
    db1.Execute("UPDATE EmployeePRMaster SET ADPIsActive = 1, ADPCompanyCode = CASE WHEN Employee_ID % 2 = 0 THEN "
                "'AB1' ELSE 'AB2' END");
    const QString folder = session.folder() + "/export", last = db1.ExecuteCommand("SELECT MAX(TimecardKey) FROM "
                                                                                   "AIM_Timecard");
    QDir().mkpath(folder);
    const struct {
        const char* work;
        // Multiplied by the round: 1500 spreads the eight kills from 0 to 10.5 milliseconds after
        // the second beginning.
        int step; // microseconds
        QString state;
        // The results of the state query that mean all or nothing. For the export, equal minimum
        // and maximum show that both batches changed together.
        QStringList whole;
    } cases[] = {
        {"slips",
         1500,
         "SELECT PayrollStatus + BillingStatus + ' ' + CONVERT(varchar(9), (SELECT COUNT(*) FROM AIM_Timecard WHERE "
         "BatchKey = 54) - CONVERT(int, Comment)) FROM AIM_Batch WHERE BatchKey = 54",
         {"77 0", "00 1"}},
        {"import",
         6000,
         "SELECT COUNT(*) FROM AIM_Batch WHERE Comment = 'Late' AND 3 <> (SELECT COUNT(*) FROM AIM_TimecardLine "
         "LINE, "
         "AIM_Timecard SLIP WHERE SLIP.TimecardKey = LINE.TimecardKey AND SLIP.BatchKey = AIM_Batch.BatchKey)",
         {"0"}},
        {"export",
         20000,
         "SELECT MIN(PayrollStatus) + ' ' + MAX(PayrollStatus) FROM AIM_Batch WHERE BatchKey IN (53, 54)",
         {"1 1", "351 351"}},
    };
    for (const auto& each : cases)
        for (int round = 0; round < 8; ++round) {
            SCOPED_TRACE(std::string(each.work) + " " + std::to_string(round));
            QProcess client;
            QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
            environment.insert("SOURCE", session.source());
            environment.insert("FOLDER", folder);
            environment.insert("WORK", each.work);
            // File dialogs lock their settings there; the next one would wait for the lock of a dead client.
            environment.insert("XDG_CONFIG_HOME", folder + '/' + each.work + QString::number(round));
            client.setProcessEnvironment(environment);
            // The filter keeps the client from running the parent's test, which would start
            // clients of its own.
            client.start("/proc/self/exe", {"--gtest_also_run_disabled_tests", "--gtest_filter=Killed.DISABLED_Client"});
            QByteArray said;
            while (said.count("begins") < 2 && client.waitForReadyRead(20000)) said += client.readAll();
            ::usleep(useconds_t(round * each.step));
            client.kill();
            client.waitForFinished();
            // Reads what came after the last look, so that a failure reported just before the kill
            // is noticed too.
            said += client.readAll();
            ASSERT_TRUE(said.count("begins") >= 2 && !said.contains("Failure")) << said.toStdString();

            const QString state = db1.ExecuteCommand(each.state);
            EXPECT_TRUE(each.whole.contains(state)) << state.toStdString();
            EXPECT_TRUE(state != "351 351" || (QFile::exists(folder + "/prab1epi.csv") && QFile::exists(folder + "/prab2epi.csv")));
        }
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM AIM_Timecard SLIP WHERE BatchKey = 54 AND TimecardKey > " + last +
                                 " AND 2 <> (SELECT COUNT(*) FROM AIM_TimecardLine LINE WHERE "
                                 "LINE.TimecardKey = SLIP.TimecardKey)"),
              "0");
    // Without a finished import the query for incomplete batches would give 0 and prove nothing.
    EXPECT_NE(db1.ExecuteCommand("SELECT COUNT(*) FROM AIM_Batch WHERE Comment = 'Late'"), "0");
}
