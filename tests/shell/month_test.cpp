/*
 * Takes one working week through the program's own windows, from a new customer by way of order,
 * assignments, time slips, payroll and invoice to the printed reports, and checks the amounts to
 * the cent. The steps are tied together through the database: a step finds what an earlier one
 * stored by a key kept in the fixture or by the highest key in a table, so they can't change
 * places. Modal windows are served by InNextDialog objects, which must exist before the click or
 * key that brings up their window. The dates derive from a batch of the demo data.
 */
#include "controls/fields/date_range.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/sql.h"
#include "orders/scheduling/shift_plan.h"
#include "platform/mail_account.h"
#include "platform/office/office.h"
#include "platform/pages/page_output.h"
#include "platform/pages/page_preview.h"
#include "platform/rich_text/rich_text.h"
#include "printing/reports/report_tree.h"
#include "schema/demo/cast.h"
#include "screens/openers.h"
#include "shell/every_screen.h"
#include "support/agency_rules.h"
#include "support/demo.h"
#include "support/mail_servers.h"
#include "support/person.h"
#include "support/played_office.h"
#include "support/windows.h"
#include "terms/hours.h"
#include "timeslips/batch.h"

#include <QFile>

#include <algorithm>
#include <optional>

// From a won customer to the reports, in the windows of those who do the work. What one of them has stored is what
// the next one finds.

namespace {

QString one(const QString& sql) { return db1.ExecuteCommand(sql); }
// A cast to a reference: a window that isn't a TBForm throws std::bad_cast here instead of handing
// on a null pointer.
TBForm& form(QDialog& dialog) { return dynamic_cast<TBForm&>(dialog); }
// The widget with the focus is asked for again at each character, since a key may move the focus
// or open another window. Other characters go through as they are, so * is a real key.
void type(const char* keys) { // into what has the keyboard; ~ is Enter
    for (; *keys; ++keys) *keys == '~' ? Press(Qt::Key_Return) : QTest::keyClick(QApplication::focusWidget(), *keys);
}

class Month : public testing::Test {
protected:
    Month() {
        RegisterAllScreens();
        SetApplicationPath(QStringLiteral(TEMPLATES "/"));
        // The members exist before this body runs, so the outgoing server can already name its
        // account.
        storeMailAccount(mails.account());
    }
    ~Month() override { SetApplicationPath({}); }

    // Changes the user in the middle of the test. The open windows are closed first, and the
    // deletions that closing puts off are carried out here, before the connection they may still
    // use goes inactive.
    void as(const char* user) {
        for (TBForm* screen : g_wq.forms()) screen->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        db1.SetActive(false);
        LogIn(session.source(), user);
    }
    static constexpr auto open = Open<TBForm>;
    // Types in the order of the list and saves at the end. Whatever the save brings up must be
    // arranged for before the call.
    static void fill(TBForm& screen, std::initializer_list<std::pair<const char*, QString>> fields) {
        for (const auto& [field, text] : fields) Type(screen, field, text);
        Click(screen, "Save");
    }

    void winCustomer() {
        // Has to stand before the save below, which is when this dialog is expected, and lives
        // until the end of the function.
        const InNextDialog next([](QDialog&) {
            for (int i = 0; i < 3; ++i) Press(Qt::Key_Down); // to the billing profile
            Press(Qt::Key_Return);
        });
        fill(open({.screen = "CM05"}), {{"pdeCustomer_Name", "O'Fallon Tool & Die"},
                                        {"pdeDivision_Name", "Main"},
                                        {"pdeIndustry_Code", "3599"},
                                        {"pdeAddress1", "92210 Ogden Avenue"},
                                        {"pdePostal", "60608"},
                                        {"pdeFirst_Name", "Nora"},
                                        {"pdeLast_Name", "O'Fallon"},
                                        {"pdleEmail", "nofallon@example.com"},
                                        {"pdcbUser_Service", "ANNA"},
                                        {"pdcbBranch_ID", "CHI"}});
        // The window needn't be there at once after the save, so this waits before its fields are
        // filled. EML and DET come back in payAndBill, as the group in which the invoice is looked
        // for.
        EXPECT_SOON(OpenScreenWithID("BP03"));
        fill(*OpenScreenWithID("BP03"), {{"pdcbDeliveryMethod", "EML"}, {"pdcbEmailTemplate", "5"}, {"pdcbInvoiceFormat", "DET"}});
        // Nothing else adds a division in between, so the highest ID belongs to the customer just
        // saved.
        division = one("SELECT MAX(Division_ID) FROM DivisionMaster");
    }

    void takeOrder() {
        TBForm& screen = open({.screen = "OM01", .owner = division, .context = "DV"});
        // Taken on the Friday before the week and started on its Monday at seven, the hour at
        // which the shifts of fillOrder begin too.
        screen.fieldNamed(u"pddtTaken")->SetEditText(DateText(monday.addDays(-3)) + " 10:00 AM");
        screen.fieldNamed(u"pddtStart")->SetEditText(DateText(monday) + " 07:00 AM");
        // Announced before fill, because the save is what brings the message.
        session.answers.expect("Informational message 5142");
        fill(screen, {{"pdmeEstimateDate", DateText(sunday)},
                      {"pdeQuantity", "2"},
                      {"pdeSchedule", "Weekdays"},
                      {"pdeBillingCode", "MACH"},
                      {"pdnumPayRate", "18.35"},
                      {"pdnumBillRate", "28.13"}});
        order = one("SELECT MAX(Order_ID) FROM OrderMaster");
    }

    void fillOrder() {
        // People of branch CHI with status 1, hired before the week and without an assignment that
        // reaches into it. The actual end outweighs the estimated one: an assignment planned
        // beyond Monday but ended the Friday before leaves its employee free.
        const QString free = // and none of those who show a case
            "SELECT PRM.Employee_ID FROM EmployeePRMaster PRM, EmployeeMaster EM WHERE EM.Employee_ID = "
            "PRM.Employee_ID "
            "AND EM.Employee_ID > '00000018' AND Status = '1' AND Branch_ID = 'CHI' AND HireDate < " +
            SQLDate(monday) +
            " AND NOT EXISTS (SELECT * FROM OrderAssignment OA WHERE OA.Employee_ID = EM.Employee_ID AND "
            "ISNULL(End_Actual_Date, End_Estimate_Date) >= " +
            SQLDate(monday) + ")";
        const InNextDialog criteria([&](QDialog& dialog) { // a new match begins with them
            // Asks for the skill shared by the largest number of free employees, so that the match
            // can list more than one of them; the order needs two.
            fill(form(dialog), {{"pdeSkill1", one("SELECT TOP 1 Skill_ID FROM EmployeeSkill WHERE Employee_ID IN (" + free +
                                                  ") GROUP BY Skill_ID ORDER BY COUNT(DISTINCT Employee_ID) DESC")}});
        });
        TBForm& match = open({.screen = "ZM01", .owner = order, .detail = "ASSIGN"});
        auto& candidates = *match.findChild<TQORGridSQL*>("viewGridSQL");
        EXPECT_SOON(candidates.GetRowCount() > 1);
        // Goes through the free employees and not through the rows of the grid: whom the match
        // doesn't list is skipped, and whom it lists although he isn't free is never chosen.
        for (const QString& employee : db1.Query(free).texts()) {
            if (!candidates.SelectRow({"Employee ID"}, {employee})) continue;
            // The offer of the previous round may have taken the keyboard, and F3 has to reach the
            // match.
            Front(match);
            const InNextDialog offer([](QDialog& dialog) {
                form(dialog).fieldNamed(u"rbAccepted")->SetEditText("1");
                Click(form(dialog), "Save");
            });
            Press(Qt::Key_F3);
            // The order itself tells when it is full, so a candidate whose offer came to nothing
            // is followed by the next one. With a quantity of 2 the loop ends after the second who
            // is accepted.
            if (one("SELECT Quantity_Active_Count FROM OrderMaster WHERE Order_ID = " + QuotedStr(order)) == "2") break;
        }
        QList<QDate> weekdays;
        for (int day = 0; day < 5; ++day) weekdays.append(monday.addDays(day));
        // First the shift for two from 7:00 to 15:00 is put on the five days, then each assignment
        // on each of them: 2 assignments and 5 days make 10 entries.
        PutOnDays({order}, {2, QTime(7, 0), QTime(15, 0)}, weekdays);
        for (const QString& assignment :
             db1.Query("SELECT Assignment_ID FROM OrderAssignment WHERE Order_ID = " + QuotedStr(order)).texts())
            for (const QDate& day : weekdays) PutOnDay(assignment, order, QDateTime(day, QTime(7, 0)));
    }

    void enterSlips() { // a new batch opens, and in it the list of those who worked for the customer
        // Both are filled inside other handlers, but serve windows that may come up after those
        // lambdas have returned. Local objects would be gone by then, so they are kept out here.
        std::optional<InNextDialog> batch, list;
        const InNextDialog properties([&](QDialog& dialog) {
            batch.emplace([&](QDialog& window) {
                const InNextDialog choice([&](QDialog& group) {
                    group.findChild<TDateRange*>()->SetRange(monday, sunday, TDateRange::drWeek);
                    {
                        // The block ends the life of this handler once the customer is chosen,
                        // before the one for the list of missing slips is set up.
                        const InNextDialog customers([](QDialog&) { type("o'fal~~"); });
                        form(group).fieldNamed(u"rbCustomer")->SetEditText("1");
                    }
                    list.emplace([](QDialog& missing) {
                        // Two slips: 37.25 and 2.5 hours on the first, 40 on the second, with *
                        // after each. Together they are the 79.75 hours that both reports have to
                        // show.
                        const InNextDialog slips([](QDialog&) { type("37.25~2.5*40*"); });
                        Press(Qt::Key_F9);
                        missing.close();
                    });
                    Click(form(group), "Select");
                });
                Click(form(window), "Add Timecards");
                window.close();
            });
            fill(form(dialog), {{"memComment", "O'Fallon"}});
        });
        Click(open({.screen = "TC02"}), "New Batch");
    }

    void payAndBill() {
        // If ProcessBatch fails, ApproveBatch isn't called, and the expectation around the call
        // fails.
        const auto approve = [](int batch) {
            return ProcessBatch(batch) && ApproveBatch(batch, ApproveFor::Both, BatchRights::OfUser(), {"payroll", "invoicing"});
        };
        ReopenBatch(others); // somebody's slip is still missing
        // The batch from enterSlips is the newest and so has the highest key.
        EXPECT_TRUE(approve(one("SELECT MAX(BatchKey) FROM AIM_Batch").toInt()));
        // The others are approved only after this procedure has run; the flash report at the end
        // counts on them not being billed yet.
        db1.Execute("EXECUTE QORAIM_DEBUG2");
        EXPECT_TRUE(approve(others));

        const InNextDialog invoicing([&](QDialog& dialog) {
            auto& groups = *dialog.findChild<TQORGridSQL*>("GridInvoicePrint");
            EXPECT_TRUE(groups.SelectRow({"Delivery Method", "Template Key"}, {"EML: E-mail", "DET"}));
            // The handler for the letters and the expected message both have to be in place before
            // F9, which starts the sending.
            const InNextDialog preview([](QDialog& letters) { Click(form(letters), "Send All"); });
            session.answers.expect("Invoice emails sent");
            Press(Qt::Key_F9);
            EXPECT_FALSE(groups.SelectRow({"Delivery Method", "Template Key"}, {"EML: E-mail", "DET"})) << "they have been sent";
            dialog.close();
        });
        OpenScreen({.screen = "BO01", .detail = "PRINT"});
    }

    void billPlacement() { // the only one that is approved
        // As in enterSlips, these two must outlive the lambdas that fill them.
        std::optional<InNextDialog> batch, fee;
        const InNextDialog properties([&](QDialog& dialog) {
            batch.emplace([&](QDialog& window) {
                {
                    const InNextDialog orders([&](QDialog&) {
                        fee.emplace([&](QDialog& entry) {
                            // After * the window stands empty for another order, and is closed
                            // without one.
                            type("*");
                            EXPECT_EQ(shown(form(entry), "pdeOrderNumber"), "") << "ready for the next one";
                            entry.close();
                        });
                        type("~");
                    });
                    Click(form(window), "Select Career Order for Invoicing");
                }
                Click(form(window), "Preview Proofing Report");
                window.findChild<TQORSmoothMenu*>()->SubItemByCaption("Approve Batch", "Approve for Billing")->trigger();
                window.close();
            });
            form(dialog).fieldNamed(u"pdcbBatchType")->SetEditText("C - Career");
            fill(form(dialog), {{"memComment", "Placements"}});
        });
        Click(open({.screen = "TC02"}), "New Batch");
        db1.Execute("EXECUTE QORAIM_DEBUG2");
        // Just one document may match, hence the count 1, followed by the bar that rowOf puts
        // after a column. An invoice amount of NULL or 0 gives way to the fee: NULLIF turns 0 into
        // NULL, and ISNULL then takes ActualFee.
        EXPECT_EQ(rowOf("SELECT COUNT(*) FROM OrderCareer OC, AR_DOCUMENT DOC WHERE DOC.DocumentKey = InvoiceDYNInvcNmbr AND DOC.Amount = "
                        "ISNULL(NULLIF(InvoiceAmount, 0), ActualFee) AND OC.Order_ID = " +
                        QuotedStr(cast::careerApproved)),
                  "1|");
    }

    void answerComplaint() {
        fill(open({.screen = "HT02", .owner = division, .context = "DV"}),
             {{"pdmemoComment", "The lathes weren't cleaned on Friday."}, {"pdcbEvent", "CP"}});
        const InNextDialog templates([](QDialog&) { type("~"); });
        // The contact stored just before is the newest one, and the letter is written for it.
        OpenScreen({.screen = "LETTER", .owner = one("SELECT MAX(Contact_ID) FROM ContactMaster"), .context = "CT"});
        QFile letter(GetReadWritePathConfigUserDSN(db1) + "Template Letter.rtf");
        // The first name was typed in winCustomer, so finding it shows that the template has been
        // filled in. The file is read before the played office types into the letter and closes
        // it.
        EXPECT_TRUE(letter.open(QIODevice::ReadOnly) && letter.readAll().contains("Nora"));
        office.TypeAndClose("We are sorry.");
    }

    QString hoursByCustomer() { // the report's text
        OpenScreen({.screen = "REPORTER"});
        TBForm& reporter = *g_wq.CurrentForm();
        auto& tree = dynamic_cast<ReportTree&>(*reporter.findChild<QTreeWidget*>("ReportTreeView"));
        tree.setCurrentItem(tree.nodesOf(3).value(0));
        reporter.findChild<TDateRange*>()->SetRange(monday, sunday);
        QTest::keyClick(&tree, Qt::Key_F9);
        const QString paper = session.folder() + "/hours.pdf";
        // F9 has brought up the preview as the current form, so g_wq is asked again instead of
        // using reporter.
        writePdf(*g_wq.CurrentForm()->findChild<PagePreview*>()->document(), paper, "Hours");
        // Runs of blanks and line breaks become single spaces, so a row of the table can be looked
        // for as one plain text.
        return plainText(readRichTextFile(paper).content).simplified();
    }

    // Members are initialised in the order in which they stand: session comes before others, whose
    // query needs the database, and others before sunday and monday, which are derived from it.
    const OutgoingServer mails;
    PlayedOffice office;
    DemoSession session;

    // Everybody else's slips of the week are in a batch that is approved, but not posted yet.
    const int others = one("SELECT BatchKey FROM AIM_Batch WHERE PayrollStatus = '1'").toInt();
    const QDate sunday = QORStrToDateTime(one("SELECT LastWeekEnding FROM AIM_Batch WHERE BatchKey = " + QString::number(others))).date();
    // With the 14th as sunday, monday is the 8th.
    const QDate monday = sunday.addDays(-6);
    QString division, order;
};

} // namespace

TEST_F(Month, EndsWithEveryCentAtItsPlace) {
    as("CARLA");
    winCustomer();
    as("ANNA");
    takeOrder();
    fillOrder();
    as("ERIN");
    enterSlips();
    payAndBill();

    // The customer's invoice is the newest document now. Its key is kept, since the mail and the
    // payment below must concern the same one.
    const QString invoice = one("SELECT MAX(DocumentKey) FROM AR_DOCUMENT"), itsRow = " WHERE DocumentKey = " + QuotedStr(invoice);
    // 40 and 37.25 hours at 28.13 give 1125.20 and 1047.84; 2.5 hours at one and a half times the
    // rate, rounded to 42.20, give 105.50. That makes 2278.54, compared as text with the four
    // decimals of the column.
    EXPECT_EQ(one("SELECT Amount FROM AR_DOCUMENT" + itsRow), "2278.5400");
    // The same at the pay rate of 18.35: 734.00 and 683.54, and 2.5 hours at 27.53 are 68.83,
    // together 1486.37. Only the newest pay batch counts, so earlier pay of the same employees
    // stays out.
    EXPECT_EQ(one("SELECT SUM(Gross) FROM PRHist WHERE EmployeeKey IN (SELECT Employee_ID FROM OrderAssignment WHERE "
                  "Order_ID = '" +
                  order + "') AND BatchKey = (SELECT MAX(BatchKey) FROM PRHist)"),
              "1486.3700");
    // Address and attachment have to be in one and the same mail.
    EXPECT_TRUE(std::ranges::any_of(mails.taken(), [&](const QByteArray& mail) {
        return mail.contains("nofallon@example.com") && mail.contains(invoice.toUtf8() + ".pdf");
    }));
    db1.Execute("UPDATE AR_DOCUMENT SET PaidAmount = Amount, PaidDate = GETDATE()" + itsRow); // the bank's news
    // The new customer has just this one invoice, so paying it in full must bring the balance to
    // zero.
    EXPECT_EQ(one("SELECT Balance FROM DYNCLONE_SUMMARY_BILLINGCUSTOMER WHERE CustomerKey = (SELECT MAX(Customer_ID) "
                  "FROM CustomerMaster)")
                  .toDouble(),
              0);

    as("ANNA");
    answerComplaint();

    as("ERIN");
    const QString report = hoursByCustomer();
    EXPECT_TRUE(report.contains("Total 79.75 2,278.54 1,486.37")) << report.toStdString();
    // The slips of the whole week, billed or not, must add up to an amount in the report, which is
    // written with English grouping like the 2,278.54 above.
    const QString sales = one("SELECT SUM(BillAmount) FROM AIM_Timecard SLIP, AIM_TimecardLine LINE WHERE LINE.TimecardKey = "
                              "SLIP.TimecardKey AND WeekEnding = " +
                              SQLDate(sunday));
    EXPECT_TRUE(report.contains(QLocale(QLocale::English).toString(sales.toDouble(), 'f', 2))) << sales.toStdString();
    {
        const Desktop desktop;
        const InNextDialog flash([this](QDialog& dialog) {
            Type(form(dialog), "begindate", DateText(sunday));
            // This choice puts the report into the text file that is read below.
            dialog.findChild<QAbstractButton*>("bnotepad")->click();
            Click(form(dialog), "OK");
        });
        OpenScreen({.screen = "FLASHREPORT"});
    }
    QFile file(GetReadWritePathConfigUserDSN(db1) + "Flash Report.txt");
    EXPECT_TRUE(file.open(QIODevice::ReadOnly));
    // Hours, billed, paid and the difference: 2278.54 - 1486.37 = 792.17. Unlike the printed
    // report, the text has no thousands separators.
    EXPECT_TRUE(QString::fromUtf8(file.readAll()).simplified().contains(DateText(sunday) + " 79.75 2278.54 1486.37 792.17 Customer"))
        << "the others aren't billed yet";
    EXPECT_EQ(BrokenRules().join('\n'), "");
    // Comes last, because another invoice any earlier could become the highest DocumentKey and
    // change the totals above.
    billPlacement();
}
