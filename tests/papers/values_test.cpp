/*
 * Checks how named values of database records are read, formatted and put into letters, offered to
 * template writers, and turned into map addresses. Keys are gathered around one record, such as an
 * assignment, and then select the rows from which the names are read. The tests prepare rows
 * through the shared db1 and settings through Configure, so those changes must come before the
 * lookup that depends on them. Expected results come from literals, from a second query on the
 * same rows, or from a stored text. The right to see social security numbers is held in the shared
 * User and is put back when a test ends.
 */
#include "papers/values/missing_values.h"
#include "papers/values/record_value_names.h"
#include "papers/values/record_values.h"
#include "papers/values/route_map.h"
#include "papers/values/value_formats.h"
#include "screens/openers.h"
#include "screens/session/user.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/filled.h"
#include "support/heard.h"
#include "support/same_day.h"

#include <QDesktopServices>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QUrl>

using enum TQORContext;

namespace {
// Stands in for the web browser: while one exists, https addresses opened through QDesktopServices
// end up in `shown`, in the order of opening. The handler calls its slot by name, which is why the
// class needs Q_OBJECT and the moc file included at the end.
struct Browser : QObject {
    Q_OBJECT
public:
    Browser() { QDesktopServices::setUrlHandler("https", this, "show"); }
    // The handler is registered for the whole process, so it must go before the object does, or a
    // later address would be sent to a destroyed receiver.
    ~Browser() override { QDesktopServices::unsetUrlHandler("https"); }
    // Fully encoded text keeps escapes such as %23 and %26 as they were sent, so a test can tell
    // an escaped character from a separator.
    Q_SLOT void show(const QUrl& address) { shown << address.toString(QUrl::FullyEncoded); }
    QStringList shown;
};
} // namespace

// A column that is misspelled anywhere fails here.
TEST(RecordValues, AreReadForEveryName) {
    DemoSession session;
    const QString assignment = db1.ExecuteCommand("SELECT MAX(Assignment_ID) FROM OrderAssignment");
    const QString vendor = db1.ExecuteCommand("SELECT MIN(Vendor_ID) FROM VendorAffiliated");
    RecordKeys keys = KeysAround(Assignment, assignment);
    // A kind without a key yields a null string, which Qt counts as equal to "", so a missing key
    // fails here just as an empty one does.
    for (const char* kind : {"User", "Branch", "Customer", "Division", "Employee", "Contact", "Order", "Assignment"})
        EXPECT_NE(keys.value(kind), "") << kind;
    EXPECT_EQ(keys["Branch"], User.branch_id);
    // Starting from a record's own key must give that same key back under its own kind.
    for (const auto& [context, kind] : {std::pair{Customer, "Customer"}, {Division, "Division"}, {Contact, "Contact"}})
        EXPECT_EQ(KeysAround(context, keys[kind])[kind], keys[kind]);
    // The key of a career order is found under "Order", the kind it shares with other orders.
    EXPECT_EQ(KeysAround(CareerOrder, keys["Order"])["Order"], keys["Order"]);
    EXPECT_EQ(KeysAround(Order, keys["Order"], "00000007")["Employee"], "00000007"); // a candidate
    // These kinds are given by hand, so that the names belonging to them have a row to be read
    // from in the one large lookup below.
    keys["CareerOrder"] = keys["Order"];
    keys["Vendor"] = vendor;
    keys["Merit Evaluation"] = assignment;
    // Ten places: street, city, state, postal code and country of the start, then the same five of
    // the destination.
    Configure(Key::MapURL, "https://map.test/%s,%s,%s,%s,%s/%s,%s,%s,%s,%s");

    // The last name belongs to no record and must come back as MissingValue without spoiling the
    // names asked for along with it.
    QStringList names{"RAVL_Employee_Name", "RAVL_Assignment_ID", "AssignmentBillingDrivingDirections", "Nothing"};
    for (const RecordValueName& name : RecordValueNames()) names.append(name.name);
    const auto values = RecordValues(names, keys);
    EXPECT_EQ(values["Nothing"], MissingValue);
    EXPECT_EQ(values["RAVL_Assignment_ID"], assignment);
    // The two differ only in their decimals, two against four, as 24.13 and 24.1250 would: 5 + 2 =
    // 7 characters.
    EXPECT_EQ(values["AssignmentPayRate"].size() + 2, values["AssignmentPayRate4"].size());
    EXPECT_TRUE(values["AssignmentDivisionDrivingDirections"].startsWith("https://map.test/"))
        << values["AssignmentDivisionDrivingDirections"].toStdString();
    EXPECT_FALSE(values["AssignmentDivisionDrivingDirections"].contains(' '));

    // One batch holds two statements, and neither has a WHERE, so each division and each employee
    // gets a second address line to be told apart by.
    db1.Execute("UPDATE DivisionMaster SET Address2 = 'Gate' UPDATE EmployeeMaster SET Address2 = 'Flat'");
    // Runs the form's stored procedure and asks RecordValues for each column that it returns, so a
    // column added to the procedure is compared without a change here.
    const auto expectForm = [&](const char* form) { // each column by its name
        const ResultSet row = db1.Query(QString("EXECUTE EP_GET_RAVL_PRINT '%1', '%2'").arg(form, assignment));
        for (int i = 0; i < row.columnCount(); ++i) {
            // The prefix is taken off wherever it stands and then put on once, so Employee_Name
            // and RAVL_Employee_Name both become RAVL_Employee_Name.
            const QString name = "RAVL_" + QString(row.column(i).name).remove("RAVL_");
            EXPECT_EQ(RecordValues({name}, keys, {})[name], row.value(0, i)) << form << ' ' << name.toStdString();
        }
    };
    expectForm("Merit Evaluation");
    // The RAVL_ names don't say which form they belong to; the key present in `keys` does. So the
    // first form's key goes before the second one's comes in.
    keys.remove("Merit Evaluation");
    keys["Employee Satisfaction"] = assignment;
    expectForm("Employee Satisfaction"); // which tells his number, too
    EXPECT_EQ(RecordValues({"RAVL_Employee_ID"}, keys)["RAVL_Employee_ID"], keys["Employee"].trimmed());
}

// The people, places and dates around an order and its assignment, each as it stands in a letter.
TEST(RecordValues, AreShownAsPeopleWriteThem) {
    const SameDay day;
    DemoSession session;
    // Finds a column behind its one-letter table alias and captures the column alone: E.First_Name
    // gives First_Name.
    static const QRegularExpression columnOf("\\b[A-Z]\\.(\\w+)");
    QString sql;
    QMap<QString, QString> formats;
    // Collects the FROM clauses of all records and, for each column they show, the format it is
    // shown in. FillIn needs both, to know the tables as well as what sort of content suits a
    // column.
    for (const ValueRecord& record : ValueRecords()) {
        sql += QString("FROM ") + record.rows + '\n';
        for (const NamedValue& value : record.values)
            for (const auto& column : columnOf.globalMatch(value.column)) {
                // SQL Server commonly treats column names without regard to case, so lower case
                // brings different spellings of one column together.
                QString& format = formats[column.captured(1).toLower()];
                // A column shown in several formats keeps the one that sorts last. An empty format
                // sorts before any other, so "date" wins over none, and "time" wins over "date",
                // whatever the order of the records.
                format = std::max(format, QString(value.format));
            }
    }
    FillIn(sql, formats);
    // Ties loose rows to the assignment looked up below and gives each contact role a different
    // person, so that a mixed-up join changes the text. History rows 1, 2 and 3 become W, P and E
    // by their place in 'WPE', each a day later than the one before.
    db1.Execute("UPDATE OrderMaster SET TakenContactKey = '00000110', StartContactKey = '00000001', SupervisorContactKey = '00000002', "
                "BillingProfileKey = '00000003' "
                "UPDATE OrderAssignment SET VendorKey = '00000003' "
                "UPDATE OrderCareerSupplement SET Order_ID = (SELECT Order_ID FROM OrderAssignment WHERE Assignment_ID = '00000043') WHERE "
                "Order_ID = '00000007' "
                "UPDATE WorkSite SET Division_ID = (SELECT Division_ID FROM OrderAssignment WHERE Assignment_ID = '00000043') WHERE "
                "Division_ID = '00000002' "
                "UPDATE History SET Contact_ID = '00000110', SalesClassification = 'A', Event_Method = SUBSTRING('WPE', CONVERT(int, "
                "History_ID), 1), Actual_DateTime = DATEADD(day, CONVERT(int, History_ID), '20270401') WHERE History_ID < '00000004'");
    RecordKeys keys = KeysAround(Assignment, "00000043");
    // These two are set by hand; the vendor is the one that the update above wrote into the
    // assignments.
    keys["CareerOrder"] = "00000008";
    keys["Vendor"] = "00000003";
    QStringList lines;
    // Each record is looked up by itself, with "-" for what is missing, and its lines follow the
    // order in which its values are declared rather than that of the returned container.
    for (const ValueRecord& record : ValueRecords()) {
        QStringList names;
        for (const NamedValue& value : record.values) names += value.name;
        const auto values = RecordValues(names, keys, "-");
        for (const QString& name : names) lines += name + ": " + values[name];
    }
    for (const auto& [context, key] : {std::pair{Employee, "00000007"},
                                       {Customer, "00000003"},
                                       {Division, "00000006"},
                                       {Contact, "00000010"},
                                       {Order, "00000002"},
                                       {CareerOrder, "00000008"},
                                       {Assignment, "00000043"}}) {
        lines += "Around " + ContextTitle(context) + ' ' + key + ':';
        const RecordKeys around = KeysAround(context, key);
        // Sorted, so that the text doesn't depend on the order in which the keys are stored.
        QStringList kinds = around.keys();
        kinds.sort();
        // Appends to the heading added just above, so each starting record takes one line however
        // many keys it has.
        for (const QString& kind : kinds) lines.last() += ' ' + kind + ' ' + around[kind].trimmed() + ',';
    }
    // Everything is compared as one text, so a change to a name, a format or a link between
    // records shows up in the stored file.
    ExpectAsIn("papers/values.txt", lines.join(u'\n') + u'\n');
}

// Nobody is reminded of money that he was credited.
TEST(RecordValues, OfUnpaidInvoicesCountCredits) {
    DemoSession session;
    // With the invoices fully paid, only the credits are left with something open.
    db1.Execute("UPDATE AR_DOCUMENT SET PaidAmount = Amount WHERE DocumentKey LIKE 'IVC%'");
    // Picks a customer who is sure to have a credit: the one behind the lowest billing profile
    // that appears on a CRM document.
    const QString whose = db1.ExecuteCommand("SELECT CustomerKey FROM CustomerBillingProfile WHERE BillingProfileKey = (SELECT MIN("
                                             "BillingProfileKey) FROM AR_DOCUMENT WHERE DocumentKey LIKE 'CRM%')");
    EXPECT_TRUE(
        RecordValues({"CustomerUnpaidInvoices"}, {{"Customer", whose}})["CustomerUnpaidInvoices"].startsWith("CRM0000001, credited: $ -"));
    // The order matters: the first statement settles all documents, credits included, and the
    // second reopens just the invoices and makes them due today.
    db1.Execute("UPDATE AR_DOCUMENT SET PaidAmount = Amount UPDATE AR_DOCUMENT SET PaidAmount = 0, DueDate = CONVERT(date, GETDATE()) "
                "WHERE DocumentKey LIKE 'IVC%'");
    // Reads afresh at each call, because the due dates change between the two checks.
    const auto unpaid = [&] { return RecordValues({"CustomerUnpaidInvoices"}, {{"Customer", whose}})["CustomerUnpaidInvoices"]; };
    EXPECT_EQ(unpaid(), "None") << "it can still be paid today";
    // One day earlier puts the invoices past due, and since the credits are settled, the text now
    // begins with an invoice.
    db1.Execute("UPDATE AR_DOCUMENT SET DueDate = DATEADD(day, -1, DueDate)");
    EXPECT_TRUE(unpaid().startsWith("IVC"));
}

// Each name says its column: a pay rate isn't the bill rate, and a city no state.
TEST(RecordValues, AreTheColumnsThatTheirNamesSay) {
    // Maps a word, or a whole name, to the text that must occur in its column instead. It is
    // needed where the name and the column use different words, as SIC and Industry do.
    const QHash<QString, QString> inOtherWords{{"SSN", "SocialSecurityNumber"},
                                               {"PIN", "Password"},
                                               {"Internet", "T."},
                                               {"Caller", "A."},
                                               {"Report", "R."},
                                               {"Supervisor", "S."},
                                               {"CareerEmployeeName", "E.First_Name"},
                                               {"CareerPONumber", "PurchaseOrder"},
                                               {"CareerOrderReference", "PurchaseOrder"},
                                               {"CareerStartedOnDate", "StartDate"},
                                               {"SIC", "Industry"},
                                               {"Unique", "Client"},
                                               {"Charge", "Vendor"},
                                               {"Quanitity", "Quantity"},
                                               {"Procedures", "Procedure"},
                                               {"Othercomment", "Other_Comment"},
                                               {"ContactLastVerbal", "= 'V'"},
                                               {"ContactLastWritten", "= 'W'"},
                                               {"ContactLastPersonal", "= 'P'"},
                                               {"ContactLastEMail", "= 'E'"},
                                               {"EmployeeSSN4", "ShownSSN"},
                                               {"Unpaid", "PaidAmount"},
                                               {"Invoices", "AR_DOCUMENT"}};
    // Splits a name into words, keeping a run of capitals together up to the one that begins the
    // next word: DOTCode gives DOT and Code. Digits belong to no word, so BillRate4 gives Bill and
    // Rate.
    const QRegularExpression words("[A-Z]+(?![a-z])|[A-Z][a-z]+");
    for (const ValueRecord& record : ValueRecords()) {
        // Strips what names the record rather than the column. The first alternative that fits
        // wins, so CareerOrderSupplement has to stand before Career, or only Career would be
        // removed and the other words would be sought in the column.
        const QRegularExpression whose(
            QString("^(%1)?(EUser|BillingProfile|CareerOrderSupplement|CareerMaster|Career|Mailing)?").arg(record.kind));
        // Within one record a column may return only in another format, as a rate with two and
        // with four decimals does.
        QSet<QString> taken;
        for (const NamedValue& value : record.values) {
            const QString name = QString(value.name).remove(whose), column = value.column;
            QStringList said;
            // A whole name found in the table goes before its words. ContactLastVerbal, for
            // example, is told from its siblings only by the = 'V' in its column.
            if (inOtherWords.contains(value.name))
                said += value.name;
            else
                for (const auto& word : words.globalMatch(name)) said += word.captured();
            // A word without an entry in the table stands for itself, and case is ignored.
            for (const QString& word : said)
                EXPECT_TRUE(column.contains(inOtherWords.value(word, word), Qt::CaseInsensitive)) << value.name << ": " << value.column;
            EXPECT_FALSE(taken.contains(column + value.format) && name != "TaxRegistration") << value.name << " is another's column";
            taken += column + value.format;
        }
    }
}

// Whoever writes a template finds each by its record, and none twice.
TEST(RecordValues, AreOfferedInWords) {
    Session session;
    QHash<QString, QString> names;
    QString before;
    for (const RecordValueName& each : RecordValueNames()) {
        EXPECT_FALSE(names.contains(each.description)) << each.description.toStdString();
        names[each.description] = each.name;
        // Each description must sort strictly after the one before it. As `before` starts out
        // null, an empty description would fail as well.
        EXPECT_LT(before, each.description);
        before = each.description;
    }
    // The words come partly from the record and partly from the name, and needn't repeat it:
    // BillingProfileTaxRegistrationNumber is offered without its last word.
    for (const auto& [description, name] : {std::pair{"Assignment Master BillRate4 (4 decimal places)", "AssignmentBillRate4"},
                                            {"Branch Master Name", "BranchName"},
                                            {"Division Master Name", "DivisionName"},
                                            {"System Configuration Authorized Name", "AuthorizedName"},
                                            {"Billing Profile Tax Registration", "BillingProfileTaxRegistrationNumber"},
                                            {"Order Master DOT Code", "OrderDOTCode"},
                                            {"Order Master Quantity", "OrderQuanitity"},
                                            {"Employee Master SSN4", "EmployeeSSN4"},
                                            {"Career Order Supplement Guarantee", "CareerOrderSupplementGuarantee"},
                                            {"Division Worksite Master Dress Code", "DivisionDressCode"},
                                            {"Division Career Master Guarantee", "DivisionCareerMasterGuarantee"},
                                            {"Career Master Salary Accepted", "CareerSalaryAccepted"},
                                            {"Contact Master Last Verbal", "ContactLastVerbal"},
                                            {"Calvane User Last Name", "EUserLastName"}})
        EXPECT_EQ(names[description], name) << description;
    const QStringList offered = names.values();
    // Not being offered doesn't mean not being known: CustomerUnpaidInvoices, for one, is still
    // answered by RecordValues.
    for (const char* name : {"BillingProfileTaxRegistration", "ContactSalutation", "EmployeeFacsimile", "OrderPositionTitle",
                             "CareerOrderReference", "CareerPaymentTerms", "CustomerUnpaidInvoices"}) // of the office's own letters
        EXPECT_FALSE(offered.contains(name)) << name;
    // The setting is looked at whenever the names are listed, so it takes effect without a new
    // session.
    Configure(Key::HideDOT, "Yes");
    for (const RecordValueName& each : RecordValueNames()) EXPECT_NE(each.name, "OrderDOTCode");
}

TEST(ValueFormats, ShowWhatTheDatabaseHolds) {
    Session session;
    const QScopedValueRollback right(User.IsSSNEdit, true);
    ValueFormats formats;
    // A rate loses its last two decimals only when both are zero: 24.0100 becomes 24.01, but
    // 24.1250 stays whole. A plain number drops all its trailing zeros, and a number that arrives
    // masked is left as it is. A leading + on a code's format puts the code before its meaning.
    for (const auto& [format, value, shown] : {std::tuple{"money", "1234.5000", "1,234.50"},
                                               {"amount", "1234.5000", "$1,234.50"},
                                               {"units", "7.3333", "7.33"},
                                               {"rate", "24.1250", "24.1250"},
                                               {"rate", "24.0100", "24.01"},
                                               {"plain", "7.5000", "7.5"},
                                               {"date", "02/28/2027 11:00 PM", "02/28/2027"},
                                               {"time", "02/28/2027 11:00 PM", "11:00 PM"},
                                               {"month", "052015", "05/2015"},
                                               {"phone", "3125550101", "(312) 555-0101"},
                                               {"ssn", "900012345", "900-01-2345"},
                                               {"ssn", "***-**-2345", "***-**-2345"},
                                               {"taxnumber", "361234567", "36-1234567"},
                                               {"dash", "", "-"},
                                               {"yes", "0", "No"},
                                               {"yes", "1", "Yes"},
                                               {"CodePayBill", "OT", "Overtime"},
                                               {"+CodePayBill", "OT", "OT - Overtime"},
                                               {"/CodePayBill", "OT/DT", "OT/DT"}})
        EXPECT_EQ(formats.Shown(value, format), shown) << format;
}

// A person's name is never taken for one of the office's texts, however often it goes through.
TEST(RecordValues, StandInTexts) {
    Session session;
    // The name holds characters that matter to HTML and to SQL, and the address looks just like a
    // placeholder, though it is a person's data and must not be replaced.
    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, ResidenceAddress1, Phone, Status) VALUES "
                "('00000007', 'Ann & Co', 'O''Hara', '$$$EmployeeSSN$$$', '5550142', '1')");
    db1.Execute("INSERT INTO EmployeePRMaster (Employee_ID, SocialSecurityNumber) VALUES ('00000007', '078051120')");
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Acme')");
    db1.Execute("INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000002', '00000001', 'Works')");
    // Unlike personal data, these texts may hold placeholders of their own. The second one names
    // itself, so replacing must stop somewhere.
    db1.Execute("INSERT INTO WorkSite (Division_ID, Dress_Code, Other_Comment) VALUES "
                "('00000002', 'As $$$EmployeeFirstName$$$ says', 'See $$$DivisionOthercomment$$$')");
    // Without this right only the last four digits of the number are shown.
    const QScopedValueRollback right(User.IsSSNEdit, false);
    RecordKeys keys = KeysAround(Employee, "00000007");
    // No customer key is added although a customer row exists, so the customer's names count as
    // missing below.
    keys["Division"] = "00000002";
    // Names match in any case. An unknown name stays as written, while a known one without a value
    // becomes the error text; both are reported once, however often they occur. Placeholders found
    // in a person's data get a space after the dollars, which keeps them from matching later. The
    // comment that names itself is opened three times, giving "See See See", and is then broken in
    // the same way. Values put into HTML are escaped.
    const struct {
        const char *text, *shown, *missing = "";
    } cases[] = {{"Dear $$$employeeFIRSTname$$$ $$$EmployeeLastName$$$: $$$Other$$$ costs $$$",
                  "Dear Ann & Co O'Hara: $$$Other$$$ costs $$$", "Other"},
                 {"$$$EmployeeResidenceAddress1$$$", "$$$ EmployeeSSN$$$"},
                 {"$$$DivisionDressCode$$$", "As Ann & Co says"},
                 {"$$$DivisionOthercomment$$$", "See See See $$$ DivisionOthercomment$$$"},
                 {"<p>Dear $$$EmployeeFirstName$$$</p>", "<p>Dear Ann &amp; Co</p>"},
                 {"$$$EmployeePhone$$$", "(555) 014-2"},
                 {"$$$EmployeeSSN$$$", "***-**-1120"},
                 {"$$$CustomerName$$$!", "Error - reference source not found!", "CustomerName"},
                 {"$$$CustomerLegalName$$$ $$$CustomerLegalName$$$ $$$Own$$$ $$$Own$$$",
                  "Error - reference source not found Error - reference source not found $$$Own$$$ $$$Own$$$", "CustomerLegalName Own"},
                 {"nothing", "nothing"}};
    for (const auto& [text, shown, lacking] : cases) {
        QStringList missing;
        // The empty last argument of the second call replaces whatever is missing with nothing,
        // unknown names included, which the check for "$$$Other" relies on.
        const QString once = ReplaceRecordValues(text, keys), sent = ReplaceRecordValues(text, keys, &missing, {});
        EXPECT_EQ(once, shown);
        EXPECT_FALSE(sent.contains("$$$Other"));
        // The result goes in again as the text and must come out unchanged; otherwise a value
        // inserted the first time could be read as a placeholder the second time.
        EXPECT_EQ(ReplaceRecordValues(once, keys), shown) << "the second time";
        EXPECT_EQ(missing.join(' '), lacking) << text;
    }
    QStringList lacking;
    // The given wording takes the place of both kinds of gap, a name nobody knows and a value that
    // isn't there, with %1 standing for the name.
    EXPECT_EQ(ReplaceRecordValues("Dear $$$Other$$$, $$$CustomerName$$$", keys, &lacking, "no %1"), "Dear no Other, no CustomerName");
    // Only the inserted value is percent-encoded: the & in the name becomes %26, while the & that
    // separates the parameters stays. A missing value leaves its parameter empty.
    EXPECT_EQ(ReplaceRecordValues("?n=$$$EmployeeFirstName$$$&c=$$$CustomerName$$$", keys, nullptr, {}, ValuesFor::WebAddress),
              "?n=Ann%20%26%20Co&c=");
    // The rollback declared above still restores the earlier right at the end of the test.
    User.IsSSNEdit = true;
    EXPECT_EQ(RecordValues({"EmployeeSSN"}, keys)["EmployeeSSN"], "078-05-1120");
    // The number is kept apart from the employee, so without this row it is missing even though
    // the employee is still there.
    db1.Execute("DELETE FROM EmployeePRMaster");
    EXPECT_EQ(RecordValues({"EmployeeSSN"}, keys)["EmployeeSSN"], MissingValue);
}

// A dozen letters are named.
TEST(RecordValues, MayBeMissingInMoreLettersThanAQuestionCanName) {
    Heard heard;
    // No gaps at all, exactly as many letters as can be named, and one more than that.
    for (const int count : {0, 12, 13}) {
        // Ann's letter lacks nothing, so she must not be named, whether she is alone or among
        // others.
        QList<MissingValues> letters{{.person = "Ann", .names = {}}};
        for (int i = 0; i < count; ++i) letters.append({.person = "Bo", .names = {"City", "State"}});
        // The listener outlives the loop, so texts from the round before would be counted again.
        heard.texts.clear();
        EXPECT_TRUE(MayBeSentWithout(letters));
        // Each named letter starts a line of its own. With 13 letters, 12 are listed and the word
        // "more" stands for the rest.
        EXPECT_EQ(heard.texts.join(u' ').count("\rBo: City, State"), std::min(count, 12));
        EXPECT_EQ(heard.texts.join(u' ').contains("more"), count == 13);
        EXPECT_FALSE(heard.texts.join(u' ').contains("Ann"));
    }
}

// To work from where somebody lives; to a contact from the branch that looks after him.
TEST(RecordValues, LeadTheWay) {
    DemoSession session;
    const Browser browser;
    // The ? marks where the parts begin and the bars separate them, so the address can be taken
    // apart again below.
    Configure(Key::MapURL, "https://map.test/?%s|%s|%s|%s|%s|%s|%s|%s|%s|%s");
    // #, & and, in the next statements, % and + have a meaning of their own in an address and get
    // through only if they are escaped.
    db1.Execute("UPDATE EmployeeMaster SET ResidenceAddress1 = '12 Main St #4 & 5'");
    // Moves all divisions to the highest branch; the next statement then moves all but the last
    // contact's division to the lowest. With two or more branches, only the right division leads
    // to the expected one.
    db1.Execute("UPDATE DivisionMaster SET Address1 = '50% Hill', Branch_ID = (SELECT MAX(Branch_ID) FROM CFG_BranchProfile)");
    db1.Execute("UPDATE DivisionMaster SET Branch_ID = (SELECT MIN(Branch_ID) FROM CFG_BranchProfile) "
                "WHERE Division_ID <> (SELECT TOP 1 Division_ID FROM ContactMaster ORDER BY Contact_ID DESC)");
    db1.Execute("UPDATE CFG_BranchProfile SET Address1 = 'Branch ' + Branch_ID");
    db1.Execute("UPDATE ContactMaster SET Address1 = 'Gate+B'");
    // arg() fills every %1, so "HOME.Residence" gives HOME.ResidenceAddress1, HOME.ResidenceCity
    // and so on, while "WORK." gives WORK.Address1.
    const QString places = "%1Address1, %1City, %1StateCode, %1PostalCode, %1Country";
    for (const auto& [context, key, from, to, records] :
         {std::tuple{"OA", "Assignment_ID", "HOME.Residence", "WORK.",
                     "OrderAssignment ABOUT JOIN EmployeeMaster HOME ON HOME.Employee_ID = ABOUT.Employee_ID "
                     "JOIN DivisionMaster WORK ON WORK.Division_ID = ABOUT.Division_ID"},
          {"CT", "Contact_ID", "BRANCH.", "ABOUT.",
           "ContactMaster ABOUT JOIN DivisionMaster WORK ON WORK.Division_ID = ABOUT.Division_ID "
           "JOIN CFG_BranchProfile BRANCH ON BRANCH.Branch_ID = WORK.Branch_ID"}}) {
        // Takes the record with the highest key: column 0 is the key, columns 1 to 5 are the start
        // and 6 to 10 the destination.
        const ResultSet way = db1.Query(QString("SELECT TOP 1 ABOUT.%1, ").arg(key) + places.arg(from) + ", " + places.arg(to) + " FROM " +
                                        records + " ORDER BY 1 DESC");
        ShowRouteMap({.owner = way.value(0, 0), .context = context});
        QStringList told;
        for (int part = 1; part < way.columnCount(); ++part) told.append(way.value(0, part));
        // Stops the test here, since last() on an empty list is not allowed.
        ASSERT_FALSE(browser.shown.isEmpty());
        // Plus signs become spaces before the percent escapes are decoded. The other way round,
        // the real plus in Gate+B, sent as %2B, would be turned into a space too.
        EXPECT_EQ(QUrl::fromPercentEncoding(browser.shown.last().section('?', 1).replace('+', ' ').toUtf8()), told.join('|'));
    }
    Configure(Key::MapURL, "%s");
    EXPECT_EQ(MapAddress({.street = "1 Elm", .city = "Rome"}, {.street = "2 Oak"}), "1+Elm") << "as much as it asks for";
    Configure(Key::MapURL, "");
    // The message has to be announced before the call that brings it up.
    session.answers.expect("No map has been set up");
    ShowRouteMap({.owner = "00000001", .context = "CT"});
}

// The same way stands in letters, to where he works and to who pays.
TEST(RecordValues, TellTheWayInLetters) {
    DemoSession session;
    // With nothing but the ten places, the value consists of the address parts alone and can be
    // compared whole.
    Configure(Key::MapURL, "%s|%s|%s|%s|%s|%s|%s|%s|%s|%s");
    // All billing profiles get the same address, so the expected text doesn't depend on which of
    // them pays for the assignment.
    db1.Execute("UPDATE CustomerBillingProfile SET Address1 = '7 Bank Street', City = 'Paris', StateCode = 'TX', PostalCode = '75460', "
                "Country = 'US'");
    const QString places = "%1Address1, %1City, %1StateCode, %1PostalCode, %1Country";
    const ResultSet way = db1.Query("SELECT TOP 1 OA.Assignment_ID, " + places.arg("HOME.Residence") + ", " + places.arg("WORK.") +
                                    " FROM OrderAssignment OA JOIN EmployeeMaster HOME ON HOME.Employee_ID = OA.Employee_ID JOIN "
                                    "DivisionMaster WORK ON WORK.Division_ID = OA.Division_ID ORDER BY 1 DESC");
    QStringList parts;
    // Only spaces are encoded here, so the comparison holds as long as the demo addresses contain
    // nothing else that needs escaping.
    for (int part = 1; part < way.columnCount(); ++part) parts.append(way.value(0, part).replace(' ', '+'));
    const QStringList names{"AssignmentDivisionDrivingDirections", "AssignmentBillingDrivingDirections"};
    const auto told = RecordValues(names, KeysAround(Assignment, way.value(0, 0)));
    EXPECT_EQ(told[names[0]], parts.join('|'));
    // Both ways start from the same home, the first five parts; only the destination differs.
    EXPECT_EQ(told[names[1]], parts.first(5).join('|') + "|7+Bank+Street|Paris|TX|75460|US");
}

#include "values_test.moc"
