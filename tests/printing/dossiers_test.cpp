/*
 * Draws the dossier papers from the demo database and checks what comes out. Some tests run a
 * paper directly, through draw or told, and look at errors or at the text section by section;
 * others open the DOSSIER screen, press F9 and follow the dialog into the preview or the printer.
 * Each test that reads records opens its own DemoSession first and then alters rows through db1,
 * so the order of updates and drawings within a test matters.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "papers/paper_preview.h"
#include "platform/office/office.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "platform/pages/page_preview.h"
#include "platform/rich_text/rich_text.h"
#include "printing/dossiers.h"
#include "printing/screens.h"
#include "screens/forms/record_form.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/filled.h"
#include "support/print_server.h"
#include "support/printed_text.h"
#include "support/same_day.h"
#include "support/windows.h"

#include <QAbstractButton>
#include <QPointer>
#include <QScopedValueRollback>
#include <QStatusBar>
#include <QTemporaryDir>

// Where a paper's last key comes from.
static QString tableOf(const Paper& paper) {
    // What is looked up stands after FROM in a query, so an entry may be a table or a subselect
    // with an alias. The subselects serve keys that are dates or constants, or that go by another
    // column name in their table.
    static const QHash<QString, QString> tables{
        {"Employee_ID", "EmployeeMaster"},
        {"Education_ID", "EmployeeEducation"},
        {"Credential_ID", "EmployeeCredentials"},
        {"Past_Employer_ID", "EmployeePastEmployer"},
        {"Employee_ID Assignment_Requirement", "EmployeeAssignmentRequirements"},
        {"Customer_ID", "CustomerMaster"},
        {"Customer_ID Assignment_Requirement", "CustomerAssignmentRequirements"},
        {"Competitor_ID", "CustomerCompetitor"},
        {"Credit_Detail_ID", "CustomerCreditDetail"},
        {"Supplement_ID", "WorksiteSupplement"},
        {"BillingProfileKey Customer_ID", "(SELECT BillingProfileKey, CustomerKey AS Customer_ID FROM CustomerBillingProfile) P"},
        {"Division_ID", "DivisionMaster"},
        {"Division_ID Assignment_Requirement", "DivisionAssignmentRequirements"},
        {"Project_ID", "DivisionProject"},
        {"Target_Skill_ID", "DivisionTargetSkill"},
        {"Target_DOT_ID", "DivisionTargetDOT"},
        {"Contact_ID", "ContactMaster"},
        {"Call_ID", "ContactCallReport"},
        {"Order_ID", "OrderMaster"},
        {"Order_ID Assignment_Requirement", "OrderMasterAssignmentRequirements"},
        {"Assignment_ID", "OrderAssignment"},
        {"Merit_ID", "RAVL_AssignmentMerit"},
        {"Satisfaction_ID", "RAVL_EmployeeSatisfaction"},
        {"History_ID", "History"},
        {"PRHistoryKey", "PRHist"},
        {"ZSListKey", "ZSList"},
        {"ZentraMATCHKey", "ZentraMATCHSearches"},
        {"Since", "(SELECT CONVERT(varchar(10), GETDATE() - 3, 101) AS Since) N"},
        {"FirstDay LastDay", "(SELECT CONVERT(varchar(10), GETDATE() - 1, 101) AS FirstDay, CONVERT(varchar(10), GETDATE(), "
                             "101) AS LastDay) N"},
        {"Nothing", "(SELECT 1 AS Nothing) N"}};
    // The joined keys are tried first, then the last key alone. Employee_ID with Education_ID has
    // no joined entry and ends at EmployeeEducation, while Employee_ID with Assignment_Requirement
    // needs its own entry because the last key doesn't tell whose requirement it is. The keys must
    // not be empty, since last() is evaluated in either case.
    return tables.value(paper.keys.join(' '), tables.value(paper.keys.last()));
}

// Draws it with all that it may print. SHOTS=<folder> keeps the PDF.
static void draw(const Paper& paper, const QStringList& keys, bool triesAll) {
    PageDocument document;
    PaperRun run(DossierPapers(), document);
    GiveCircumstances(run);
    run.select(paper.keys.first(), keys);
    // value(i) gives an empty string where a key is lacking, so a paper whose table has no rows is
    // still drawn, with blank keys.
    for (qsizetype i = 0; i < paper.keys.size(); ++i) run.give(paper.keys[i], keys.value(i));
    for (const PaperRun::Option& option : run.options(paper)) run.give(option.name, "1");
    if (triesAll) run.tryEverything();
    EXPECT_TRUE(run.draw(paper.name));
    EXPECT_GT(document.pageCount(), 0);
    // Only the plain drawing is kept. The one that tries everything would otherwise overwrite it
    // under the same name.
    if (const QString folder = qEnvironmentVariable("SHOTS"); !folder.isEmpty() && !triesAll)
        writePdf(document, folder + '/' + paper.name + ".pdf", paper.title);
}

// A column that is misspelled anywhere in a paper fails here.
TEST(Dossiers, AreDrawnWithEverything) {
    DemoSession session;
    for (const QString& name : DossierPapers().Names()) {
        const Paper& paper = *DossierPapers().Find(name);
        if (paper.keys.isEmpty()) continue; // a section of others
        SCOPED_TRACE(name.toStdString());
        // The keys serve as the column list, so each must be a column of what tableOf returns.
        // Ordering by the first column downwards takes the record with the highest first key.
        const ResultSet row = db1.Query("SELECT TOP 1 " + paper.keys.join(", ") + " FROM " + tableOf(paper) + " ORDER BY 1 DESC");
        QStringList keys;
        for (int column = 0; column < row.columnCount() && !row.isEmpty(); ++column) keys.append(row.value(0, column));
        // Each drawing has its own try, so an error in the first is reported without skipping the
        // second drawing or the papers that follow.
        try {
            draw(paper, keys, false);
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
        try {
            draw(paper, keys, true);
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
    }
}

// Gathers, through nested parts as well, the names of the Rows parts as one text and each shown
// field with a format. Both results are added to, so one pair of variables can collect from all
// papers. Labels are not searched, only the cells' texts.
static void collectValues(const std::vector<PaperPart>& parts, QString& sql, QMap<QString, QString>& formats) {
    for (const PaperPart& part : parts) {
        if (part.kind == PaperPart::Rows) sql += part.name + u'\n';
        for (const auto& line : part.lines)
            for (const PaperCell& cell : line)
                for (const PaperText::Piece& piece : cell.text.pieces)
                    if (piece.kind == PaperText::Piece::Value) {
                        // The lookup creates the entry, so a field without a format is recorded
                        // too. Lower case makes one entry of a field that papers spell
                        // differently.
                        QString& format = formats[piece.text.toLower()];
                        // Of two formats the greater string wins, and a format beats none. The
                        // result therefore doesn't depend on the order in which the papers are
                        // read.
                        format = std::max(format, piece.format);
                    }
        collectValues(part.parts, sql, formats);
    }
}

// No field that a paper shows is empty, and one customer, one of his divisions, contacts and orders, and one employee have several of
// each that there is.
static void fillInWhatIsShown() {
    QString sql;
    QMap<QString, QString> formats;
    for (const QString& name : DossierPapers().Names()) collectValues(DossierPapers().Find(name)->parts, sql, formats);
    // Runs before the updates below, so that the owners and dates they set are the ones that
    // remain.
    FillIn(sql, formats);
    db1.Execute("UPDATE OrderMaster SET Customer_ID = '00000003', Division_ID = '00000006' WHERE Order_ID = '00000008' "
                "UPDATE History SET Order_ID = '00000008', Customer_ID = '00000003' WHERE History_ID IN ('00000001', '00000002') "
                "UPDATE PRHist SET VoidDateTime = CheckDate WHERE PRHistoryKey = (SELECT MIN(PRHistoryKey) FROM PRHist WHERE CheckDate > "
                "'20270101' "
                "AND EmployeeKey = (SELECT EmployeeKey FROM PRHist WHERE PRHistoryKey = 2500))"); // one that was voided isn't his
    // Gives each owner in the table one more requirement: the lowest code that no row of that
    // table uses yet. If the codes are A, B and C and only A is in use, each owner gets B. A code
    // already in the table could repeat a pair of owner and requirement.
    for (const auto& [table, owner] : {std::pair{"EmployeeAssignmentRequirements", "Employee_ID"},
                                       {"CustomerAssignmentRequirements", "Customer_ID"},
                                       {"DivisionAssignmentRequirements", "Division_ID"},
                                       {"OrderMasterAssignmentRequirements", "Order_ID"}})
        db1.Execute(
            QString("INSERT INTO %1 (%2, Assignment_Requirement) SELECT DISTINCT %2, (SELECT MIN(Code) FROM IO_AssignmentRequirements "
                    "WHERE Code NOT IN (SELECT Assignment_Requirement FROM %1)) FROM %1")
                .arg(table, owner));
    // Hands the two rows with the highest keys in each table to the same owner, so that he has
    // more than one to list. If DivisionProject ends with the keys 3, 4 and 5, then 5 and 4 go to
    // division 00000006. A table has only some of the five owner columns, and an update that names
    // a missing column would fail, hence the question to INFORMATION_SCHEMA first.
    for (const auto& [table, key] : {std::pair{"RAVL_AssignmentMerit", "Merit_ID"},
                                     {"RAVL_EmployeeSatisfaction", "Satisfaction_ID"},
                                     {"WorksiteSupplement", "Supplement_ID"},
                                     {"CustomerCreditDetail", "Credit_Detail_ID"},
                                     {"CustomerCompetitor", "Competitor_ID"},
                                     {"DivisionProject", "Project_ID"},
                                     {"DivisionTargetSkill", "Target_Skill_ID"},
                                     {"DivisionTargetDOT", "Target_DOT_ID"},
                                     {"EmployeePastEmployer", "Past_Employer_ID"},
                                     {"EmployeeEducation", "Education_ID"}})
        for (const auto& [owner, its] : {std::pair{"Customer_ID", "00000003"},
                                         {"Division_ID", "00000006"},
                                         {"Contact_ID", "00000010"},
                                         {"Order_ID", "00000002"},
                                         {"Employee_ID", "00000001"}})
            if (!db1.Query(QString("SELECT 1 FROM INFORMATION_SCHEMA.COLUMNS WHERE TABLE_NAME = '%1' AND COLUMN_NAME = '%2'")
                               .arg(table, owner))
                     .isEmpty())
                db1.Execute(
                    QString("UPDATE %1 SET %2 = '%3' WHERE %4 IN (SELECT TOP 2 %4 FROM %1 ORDER BY %4 DESC)").arg(table, owner, its, key));
}

// Drawn with all that can be ticked, or only with what stands after "-", heading by heading.
static QStringList told(const Paper& paper, QStringList keys, QSet<QString>& known) {
    // "00000001 - X" draws record 00000001 with only the option X ticked, and "00000001 -" ticks
    // none. Without a "-" the index is -1 and ticked holds the whole list, but it isn't looked at
    // then.
    const qsizetype end = keys.indexOf("-");
    const QStringList ticked = keys.mid(end + 1);
    if (end >= 0) keys = keys.first(end);
    PageDocument document;
    PaperRun run(DossierPapers(), document);
    GiveCircumstances(run);
    // The paper must have at least as many keys as are given here, because its keys are indexed by
    // the position in this list.
    for (qsizetype i = 0; i < keys.size(); ++i) run.give(paper.keys[i], keys[i]);
    run.select(paper.keys.first(), {keys.first()});
    // Each option is answered with 1 or 0, so none is left to a default. Without a "-", those that
    // count nothing stay unticked.
    for (const PaperRun::Option& option : run.options(paper))
        run.give(option.name, (end < 0 ? option.count != 0 : ticked.contains(option.name)) ? "1" : "0");
    EXPECT_TRUE(run.draw(paper.name));

    QStringList offered{run.text(paper.window), run.text(paper.preview)}; // in the dialog before it
    // A caption like "Details ({count})" with a count of 3 is told as "Details (3)".
    for (const PaperRun::Option& option : run.options(paper))
        offered += QString(option.caption).replace("{count}", QString::number(option.count));
    offered.removeAll(QString());
    // The first section is the dialog's line. It holds a single line break, so the shortening at
    // the end leaves it alone.
    QStringList sections{offered.join(u'|') + u'\n'};
    QString title, columns;
    const PrintedText printed(document);
    EXPECT_EQ(printed.covered.join(u'|'), "");
    // Taken by value because the title, the footer and repeated heads are cut from the page before
    // its lines are told.
    for (QStringList page : printed.pages) {
        if (page.last().startsWith("Page ")) page.removeLast();
        EXPECT_GT(page.size(), 1) << "a page with nothing but " << page.value(0).toStdString();
        // A title that stays the same from page to page is told once, and a new title opens a new
        // section.
        if (title != page.value(0)) sections.append((title = page.value(0)) + u'\n');
        page.removeFirst();
        // A section that runs over a page break is joined again. On the second page its
        // "(CONTINUED)" heading goes, and so does the line below if it repeats the column heads
        // remembered in columns; any other line there is content and stays. The rest is added to
        // the section that is still open.
        const bool goesOn = page.value(0).endsWith("(CONTINUED)");
        if (goesOn) page.removeFirst();
        if (goesOn && page.value(0) == columns) page.removeFirst();
        for (const QString& line : page) {
            // PAYROLL is a heading; DOT is too short, and a digit, a small letter or a parenthesis
            // rules a line out. This is why a "(CONTINUED)" heading has to be caught before.
            static const QRegularExpression heading("^[A-Z /]{5,}$");
            if (heading.match(line).hasMatch()) sections.append(QString());
            // Has to come before the line is added: the section then holds just its heading, so
            // this line is the one directly below it. One line later the section has a line break
            // inside and no longer matches.
            if (heading.match(sections.last().trimmed()).hasMatch()) columns = line;
            sections.last() += line + u'\n';
        }
    }
    // A section of several lines that was told before, in this paper or in an earlier one with the
    // same known, shrinks to its first line: PAYROLL with its rows becomes "PAYROLL, as above".
    // One changed character makes it a different section, which is told in full.
    for (QString& section : sections) {
        if (section.count(u'\n') > 1 && known.contains(section)) section = section.section(u'\n', 0, 0) + ", as above\n";
        known.insert(section);
    }
    return sections;
}

// A new line "=== paper key" needs nothing below it.
TEST(Dossiers, SayWhatIsOnFile) {
    const SameDay day;
    const DemoSession session;
    const QString file = "printing/dossiers.txt";
    // Only the head lines are taken from the file: "=== frmEmployeeMaster 00000001 -" gives the
    // paper and the keys "00000001" and "-". With the multiline option ^ and $ stand at each
    // line's ends.
    static const QRegularExpression heads("^=== (\\S+) (.*)$", QRegularExpression::MultilineOption);
    QString all;
    // Shared by all heads of the file, so their order counts: moving a head can change which
    // section is told in full and which is "as above".
    QSet<QString> known;
    bool isFull = false;
    for (const auto& head : heads.globalMatch(QString::fromUtf8(testFileContent(file)))) {
        const Paper* paper = DossierPapers().Find(head.captured(1));
        ASSERT_TRUE(paper) << head.captured().toStdString();
        SCOPED_TRACE(head.captured().toStdString());
        QStringList keys = head.captured(2).split(u' ');
        // The first head with a "+" fills in the database, and it stays filled for the heads after
        // it, with or without a "+". Heads that are to show the plain demo data must therefore
        // stand before it.
        if (keys.removeAll("+") > 0 && !std::exchange(isFull, true)) fillInWhatIsShown();
        all += head.captured() + u'\n' + told(*paper, keys, known).join(QString()) + u'\n';
    }
    ExpectAsIn(file, all);
}

// An order may have no contacts and no codes yet, and a match no answers.
TEST(Dossiers, TellOfWhatRefersToNothing) {
    const DemoSession session;
    const auto outline = [] { // headings, keys and dates, and how many are listed
        // Picks headings, closing counts such as "10 selection criteria on file." and lines that
        // start with Assignment ID, Start Date or "Employee |". Other lines may change when a
        // reference is emptied, so they are left out of the comparison.
        static const QRegularExpression said(
            "^([A-Z /]{5,}|.*\\d+ .*(on file|criteria|assigned)\\.|(Assignment ID|Start Date|Employee \\|).*)$",
            QRegularExpression::MultilineOption);
        QStringList lines;
        for (const auto& [paper, key] : {std::pair{"frmEmployeeMaster", "00000001"},
                                         {"frmCustomerMaster", "00000003"},
                                         {"frmOrderMaster", "00000002"},
                                         {"frmOrderCareer", "00000008"},
                                         {"frmOrderAssignment", "00000043"},
                                         {"frmOrderConfirmation", "00000002"},
                                         {"frmOAProcessID", "00000043"},
                                         {"frmZentraMATCH", "00000002"},
                                         {"frmCheckStub", "1"}}) {
            // New for each paper, so that a section which two papers share isn't shortened in the
            // second.
            QSet<QString> known;
            const QString all = told(*DossierPapers().Find(paper), {key, "-"}, known).join(QString());
            lines += paper;
            for (const auto& line : said.globalMatch(all)) lines += line.captured();
        }
        return lines.join(u'\n');
    };
    const QString before = outline();
    // Empties references, not the records that hold them. A paper that joined such a reference
    // strictly would lose the whole row, and with it a heading, a date or part of a count in the
    // outline.
    db1.Execute("UPDATE OrderMaster SET TakenContactKey = NULL, StartContactKey = NULL, SupervisorContactKey = NULL, Billing_Code = NULL, "
                "DOT_Code = NULL, WCCode = NULL, Supplement_ID = NULL "
                "UPDATE OrderAssignment SET VendorKey = NULL "
                "UPDATE OrderCareer SET Employee_ID = NULL "
                "UPDATE PRHist SET PRTaxGroupKey = NULL "
                "DELETE FROM ZMColumnData DELETE FROM ZMResponse");
    EXPECT_EQ(outline(), before);
}

// What takes more than a SELECT is put together by the program.
TEST(Dossiers, SayInWordsWhatIsStoredInCodes) {
    const DemoSession session;
    // Gives what stands below a heading as one line, with "|" for the line breaks, or an empty
    // string if the section is missing. The filter looks for the heading anywhere in a section,
    // the dialog's line included, so the last match is taken.
    const auto section = [](const char* paper, const QString& key, const QString& heading) {
        QSet<QString> known;
        QStringList sections = told(*DossierPapers().Find(paper), {key, "-"}, known).filter(heading);
        return sections.isEmpty() ? QString() : sections.last().section('\n', 1).trimmed().replace('\n', '|');
    };
    const QString tested = db1.ExecuteCommand("SELECT MIN(Employee_ID) FROM EmployeeTestScore");
    const QString many = "ninety words a minute, and next to no mistakes";
    QStringList none;
    // Builds Score_1 = NULL up to Score_50 = NULL, so that only the two scores set in the loop are
    // printed.
    for (int i = 1; i <= 50; ++i) none += QString("Score_%1 = NULL").arg(i);
    db1.Execute("UPDATE EmployeeTestScore SET " + none.join(", "));
    // With 90, two tests share a line, so each named test is followed by an empty user-defined
    // one. The long score doesn't fit beside another: each test gets its own line, the empty
    // user-defined ones disappear, and of those only the one with B is left.
    for (const QString& score : {QString("90"), many}) { // which needs all the line
        db1.Execute(QString("UPDATE EmployeeTestScore SET Score_1 = '%1', Score_40 = 'B'").arg(score));
        const QString own = score == many ? "|" : " (user-defined) :|";
        EXPECT_EQ(section("frmEmployeeTestScores", tested, "TEST SCORES"),
                  "Typing, words a minute: " + score + own + "Ten-key, strokes an hour:" + own + "Word processing:" + own +
                      "Spreadsheets :" + own + "Filing :" + own + "Spelling :" + own + "Arithmetic :" + own + "Safety :" + own +
                      "Blueprint reading:" + own + "Measuring :" + own + (score == many ? "" : "(user-defined) : ") +
                      "(user-defined) : B|Comment :");
    }

    // Ten criteria, each for one way of wording. Column 93 turns 50 into "50 - Up to 50 pounds"
    // with "=", but leaves "10,50" as it is with IN. Column 25 turns 1 and 0 into Yes and No, 106
    // puts a $ before its value, and 126 adds the customer's name to the key. The old criteria go
    // first, as the closing line counts what is on file.
    db1.Execute(
        "DELETE FROM ZMCriteriaAdvance DELETE FROM ZMCriteriaQuick INSERT INTO ZMCriteriaQuick (ZentraMATCHKey, Sequence, Column_ID, "
        "Group_Number, Condition, DataValue) VALUES ('00000001', 1, 93, 0, '=', '50'), ('00000001', 2, 106, 0, '<', '30'), "
        "('00000001', 3, 126, 0, '=', '00000007'), ('00000001', 4, 25, 0, '=', '1'), ('00000001', 5, 25, 0, '=', '0'), "
        "('00000001', 6, 93, 0, 'IN', '10,50'), ('00000001', 7, 99, 0, 'LIKE', 'Ann'), ('00000001', 8, 106, 1, '<=', '20'), "
        "('00000001', 9, 106, 1, '>=', '10'), ('00000001', 10, 106, 1, '>', '9')");
    EXPECT_EQ(section("frmZentraMATCH", "00000001", "CRITERIA"),
              "Group Column Name Condition Value|0 Lifting Ability Equals 50 - Up to 50 pounds|0 Pay Rate Earned Less Than $ 30|"
              "0 Previously Employed by Equals Fox Valley Machining - 00000007|Customer|0 Overtime Equals Yes|0 Overtime Equals No|"
              "0 Lifting Ability IN 10,50|0 Desk Containing the text Ann|1 Pay Rate Earned Less Than or equal to $ 20|"
              "1 Pay Rate Earned Greater Than or equal to $ 10|1 Pay Rate Earned Greater Than $ 9|10 selection criteria on file.");
    db1.Execute("DELETE FROM ZMColumnMaster WHERE ZentraMATCHKey <> '00000001'"); // the columns of others
    EXPECT_EQ(section("frmZentraMATCH", "00000001", "ZENTRAMATCH CANDIDATE LISTING").section('|', 0, 0),
              "Employee Name Phone Last Response Wage Required City Travel Miles");

    // For P the assignment summary must be missing, while T and B have it. DOT Code is a column of
    // the order summary for P and B, but not for T.
    for (const char* business : {"T", "P", "B"}) {
        db1.Execute(QString("UPDATE CFG_Domain SET Business_Type = '%1'").arg(business));
        EXPECT_EQ(section("frmCustomerMaster", "00000036", "TEMPORARY ASSIGNMENT SUMMARY").isEmpty(), *business == 'P') << business;
        EXPECT_EQ(section("frmCustomerMaster", "00000036", "TEMP ORDER SUMMARY").contains("DOT Code"), *business != 'T') << business;
    }
}

TEST(Dossiers, HideWhatTheirReaderDoesNotSee) {
    const DemoSession session;
    const auto has = [](const char* paper, const char* key, const char* heading) {
        QSet<QString> known;
        return !told(*DossierPapers().Find(paper), {key, "-"}, known).filter(heading).isEmpty();
    };
    for (const bool sees : {true, false}) {
        // Puts the right back at the end of each pass, so that the next pass and later tests start
        // from the old value.
        const QScopedValueRollback right(User.IsPayrollView, sees);
        // The setting hides, so it takes the opposite of sees: true is stored as No.
        Configure(Key::HideDOT, sees ? "No" : "Yes");
        EXPECT_EQ(has("frmEmployeeMaster", "00000001", "PAYROLL"), sees);
        EXPECT_EQ(has("frmEmployeeMaster", "00000001", "DOT LISTING"), sees);
        for (const auto& [paper, key] :
             {std::pair{"frmCustomerMaster", "00000003"}, {"frmDivisionMaster", "00000006"}, {"frmDivisionTargetDOT", "00000002"}})
            EXPECT_EQ(has(paper, key, "DOT DETAIL"), sees) << paper;
    }
}

// Read back by another program, each page holds the record's values, one after the other.
TEST(Dossiers, HoldTheRecordsValuesInOrder) {
    DemoSession session;
    QTemporaryDir folder;
    const struct {
        const char *paper, *table, *key, *columns;
    } cases[] = {{"frmEmployeeMaster", "EmployeeMaster", "Employee_ID", "Employee_ID, First_Name, Last_Name, ResidenceAddress1"},
                 {"frmCustomerMaster", "CustomerMaster", "Customer_ID", "Customer_Name, Legal_Name"},
                 {"frmContactMaster", "ContactMaster", "Contact_ID", "Contact_ID, First_Name, Last_Name, InternetSMTPEmail"},
                 {"frmOrderMaster", "OrderMaster", "Order_ID", "Order_ID, Position_Title, PurchaseOrder, Client_Job_Title"},
                 {"frmOrderConfirmation", "OrderMaster JOIN CFG_BranchProfile ON CFG_BranchProfile.Branch_ID = OrderMaster.Branch_ID",
                  "Order_ID", "Order_ID, RAVL_Line_1, RAVL_Line_2, RAVL_Line_3"}, // the branch says who it is
                 {"frmPrepareMeritEvaluation", "EvaluationForm", "Assignment_ID",
                  "Assignment_ID, Employee_ID, Customer_Name, Employee_Name, Start, Position_Title"}};
    for (const auto& [paper, table, key, columns] : cases) {
        // The key is column 0 and serves only to draw the record. It is looked for on the page
        // just where the column list names it again. Ordering by 1 takes the lowest key.
        const ResultSet record = db1.Query(QString("SELECT TOP 1 %1, %2 FROM %3 ORDER BY 1").arg(key, columns, table));
        PageDocument document;
        PaperRun run(DossierPapers(), document);
        GiveCircumstances(run);
        run.give(key, record.value(0, 0));
        run.select(key, {record.value(0, 0)});
        EXPECT_TRUE(run.draw(paper));
        // All cases write to the same file, so after a failed write the text of the case before
        // would be read. The test stops instead.
        ASSERT_TRUE(writePdf(document, folder.filePath("a.pdf"), "x"));
        // Runs of blanks and line breaks become one space here and in the values below, so a value
        // that wraps on the page is still found.
        const QString text = plainText(readRichTextFile(folder.filePath("a.pdf")).content).simplified();
        qsizetype at = 0;
        for (int column = 1; column < record.columnCount(); ++column) {
            const QString value = record.value(0, column).simplified();
            // The search starts at the last hit, which is what proves the order. It isn't moved
            // past the hit, so two equal values may share one place, and an empty value is found
            // at once. After a miss the start is -1, the last character, so the values that follow
            // are likely to be reported too.
            at = text.indexOf(value, at);
            EXPECT_GE(at, 0) << paper << ": " << value.toStdString();
        }
    }
}

// What a screen prints is drawn with the key that the screen gave.
TEST(Dossiers, ShowTheRecordThatWasAskedFor) {
    DemoSession session;
    RegisterPrintingScreens();
    QTemporaryDir folder;
    const struct {
        const char *paper, *table, *key;
    } cases[] = {{"frmRAVLAssignmentMerit", "RAVL_AssignmentMerit", "Merit_ID"},
                 {"frmRAVLEmployeeSatisfaction", "RAVL_EmployeeSatisfaction", "Satisfaction_ID"},
                 {"frmOrderAssignment", "OrderAssignment", "Assignment_ID"},
                 {"frmPrepareMeritEvaluation", "OrderAssignment", "Assignment_ID"}}; // several, as they were listed
    for (const auto& [paper, table, key] : cases) {
        const QString record = db1.ExecuteCommand(QString("SELECT MAX(%1) FROM %2").arg(key, table)).trimmed();
        // The papers that begin with frmPrepare take several keys with "*" between them. The
        // highest key is put before 00000001, so sorting them would show.
        const bool isOne = !QString(paper).startsWith("frmPrepare");
        OpenScreen({.screen = "DOSSIER", .owner = isOne ? record : record + "*00000001", .detail = paper});
        TBForm& options = *g_wq.CurrentForm();
        options.fieldNamed(u"cbPreview")->SetEditText("1");
        QTest::keyClick(&options, Qt::Key_F9);
        // The current form is asked for again because F9, with cbPreview ticked, has opened the
        // preview over the options.
        const PageDocument& pages = *g_wq.CurrentForm()->findChild<PagePreview*>()->document();
        ASSERT_TRUE(writePdf(pages, folder.filePath("a.pdf"), "x"));
        const QString text = plainText(readRichTextFile(folder.filePath("a.pdf")).content);
        EXPECT_TRUE(text.contains(record)) << paper;
        // If the second record were missing, its index would be -1 and the comparison would fail,
        // so this proves that it is there as well as that it comes later.
        EXPECT_TRUE(isOne || text.indexOf(record) < text.indexOf("OA00000001"));
    }
}

// The dialog offers what there is; the preview shows the pages.
TEST(Dossiers, AreLookedAtFirst) {
    DemoSession session;
    RegisterPrintingScreens();
    OpenScreen({.screen = "DOSSIER", .owner = "00000003", .detail = "frmEmployeeMaster"});
    TBForm& options = *g_wq.CurrentForm();
    EXPECT_EQ(options.windowTitle(), "Print Employee");
    const auto& education = dynamic_cast<TQORCheckbox&>(*options.fieldNamed(u"cbEducation_Details"));
    EXPECT_EQ(education.GetLabel(), "Education Details (1)");
    EXPECT_FALSE(options.fieldNamed(u"cbCredential_Details")->findChild<QAbstractButton*>()->isEnabled());
    // Has to be announced before the key is pressed, since the message appears while F9 is
    // handled. Preview isn't ticked yet, so F9 tries to print.
    session.answers.expect("No printer is set up on this workstation.");
    QTest::keyClick(&options, Qt::Key_F9);
    ASSERT_EQ(g_wq.CurrentForm(), &options); // nothing has to be ticked again
    options.fieldNamed(u"cbPreview")->SetEditText("1");
    QTest::keyClick(&options, Qt::Key_F9);

    TBForm& preview = *g_wq.CurrentForm();
    EXPECT_EQ(preview.windowTitle(), "Employee Dossier for: 00000003");
    EXPECT_GT(preview.findChild<PagePreview*>()->document()->pageCount(), 1);
    // Makes the function that draws for ShowPaper. It checks from inside, while the preview is
    // already the current form, that saving is still barred; its result decides whether saving is
    // allowed afterwards.
    const auto drawn = [](bool whole) { // false: its user has stopped it
        return [whole](PageDocument& pages) {
            pages.begin();
            pages.drawText(0, 0, "Ann");
            EXPECT_FALSE(g_wq.CurrentForm()->findChild<TQORSmoothMenu*>()->SaveMenu()->isEnabled()) << "not yet";
            return whole;
        };
    };
    for (const bool whole : {true, false}) {
        ShowPaper("Names", drawn(whole), {});
        EXPECT_EQ(g_wq.CurrentForm()->findChild<TQORSmoothMenu*>()->SaveMenu()->isEnabled(), whole) << "a part would look like the whole";
        EXPECT_EQ(g_wq.CurrentForm()->findChild<QStatusBar*>()->currentMessage(), whole ? "Page 1 of 1" : "Page 1 of 1 (Cancelled)");
    }

    session.answers.expect("This record no longer exists.");
    OpenScreen({.screen = "DOSSIER", .owner = "99999999", .detail = "frmEmployeeMaster"});
    db1.Execute("INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) VALUES ('Z1', '00000001', 'Bo', 'Lee')");
    OpenScreen({.screen = "DOSSIER", .owner = "Z1", .detail = "frmContactMaster"});
    // The form may be deleted while F9 is handled. The QPointer turns null then, and the last
    // check accepts either a deleted or a hidden form.
    const QPointer late = g_wq.CurrentForm(); // somebody deletes him before he is printed
    db1.Execute("DELETE FROM ContactMaster WHERE Contact_ID = 'Z1'");
    session.answers.expect("This record no longer exists.");
    QTest::keyClick(late, Qt::Key_F9);
    EXPECT_FALSE(late && late->isVisible());
}

// On the assignments that they are about.
TEST(Dossiers, NoteWhenAFormWasPrinted) {
    DemoSession session;
    // With a printer at hand and Preview not ticked, F9 prints at once.
    const PrintServer printer("Desk", PrintServer::Taken);
    RegisterPrintingScreens();
    const QString first = db1.ExecuteCommand("SELECT MIN(Assignment_ID) FROM OrderAssignment"),
                  last = db1.ExecuteCommand("SELECT MAX(Assignment_ID) FROM OrderAssignment");
    // The last two are the expected counts, kept as text because ExecuteCommand returns text.
    // COUNT of a column skips NULL, so it gives the number of assignments marked.
    for (const auto& [paper, merit, satisfaction] : {std::tuple{"frmOrderAssignment", "0", "0"},
                                                     {"frmPrepareMeritEvaluation", "2", "0"},
                                                     {"frmPrepareEmployeeSatisfaction", "0", "2"}}) {
        // Clears the marks of the paper before, so that each count belongs to one paper.
        db1.Execute("UPDATE OrderAssignment SET RAVL_Merit_Printed = NULL, RAVL_Satisfaction_Printed = NULL");
        // Compares the first characters: "0" and "0" mean that the paper marks nothing and gets
        // one key, while "2" and "0" mean a paper for two assignments, which gets the first and
        // the last.
        OpenScreen({.screen = "DOSSIER", .owner = *merit == *satisfaction ? first : first + '*' + last, .detail = paper});
        QTest::keyClick(g_wq.CurrentForm(), Qt::Key_F9);
        EXPECT_TRUE(g_wq.forms().isEmpty()) << "it is printed";
        EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(RAVL_Merit_Printed) FROM OrderAssignment"), merit) << paper;
        EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(RAVL_Satisfaction_Printed) FROM OrderAssignment"), satisfaction) << paper;
    }
}

// Only what is stored gets printed: whoever has typed something is asked first.
TEST(Dossiers, ShowARecordAsItIsStored) {
    // A small form with a single field, under the name of a paper, so that its Print entry can be
    // tried with something typed in.
    struct PersonForm : TBaseForm {
        PersonForm() : TBaseForm("EM01", {"EmployeeMaster", "Employee_ID"}, "00000003") { FFormName = "frmEmployeeMaster"; }
        TQORxEdit& firstName = field<TQORxEdit>("pdeFName", "First Name", "First_Name");
        void print() { menu().MenuItemByCaption("Print")->trigger(); }
    };
    DemoSession session;
    RegisterPrintingScreens();
    const auto stored = [] { return db1.ExecuteCommand("SELECT First_Name FROM EmployeeMaster WHERE Employee_ID = '00000003'"); };
    const QString before = stored();
    auto* form = new PersonForm;
    ASSERT_TRUE(form->Open());
    form->firstName.SetEditText("Zoe");
    // The order matters. Cancel and No leave Zoe unsaved in the form, so the question comes again
    // in the next pass; after Yes there is nothing more to save.
    for (const Answer answer : {Answer::Cancel, Answer::No, Answer::Yes}) {
        session.answers.expect("Save your changes first?", answer);
        form->print();
        EXPECT_EQ(g_wq.CurrentForm() == form, answer == Answer::Cancel);
        EXPECT_EQ(stored(), answer == Answer::Yes ? "Zoe" : before);
        // After Cancel the current form is the record itself, which has to stay open. After the
        // other answers it is what Print opened, and closing that brings the record back.
        if (answer != Answer::Cancel) g_wq.CurrentForm()->close();
    }
    // No answer is announced here, because after Yes the form and the table agree.
    form->print(); // nothing is left to ask about
    EXPECT_NE(g_wq.CurrentForm(), form);
}

// Whoever closes the second dialog has his days still in the first.
TEST(Dossiers, OfProcessingComeFromTwoDialogs) {
    DemoSession session;
    RegisterPrintingScreens();
    OpenScreen({.screen = "OA01"});
    const QPointer days = g_wq.CurrentForm();
    // Closing comes first because the first dialog must survive it to be used again. In the second
    // pass F9 moves on to the preview, and the dialog with the days has to be gone or hidden.
    for (const bool prints : {false, true}) {
        QTest::keyClick(days, Qt::Key_F9);
        TBForm& options = *g_wq.CurrentForm();
        ASSERT_NE(&options, days);
        options.fieldNamed(u"cbPreview")->SetEditText("1");
        if (prints)
            QTest::keyClick(&options, Qt::Key_F9);
        else
            options.close();
        EXPECT_EQ(days && days->isVisible(), !prints);
    }
}
