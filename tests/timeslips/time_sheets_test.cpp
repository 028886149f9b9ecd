/*
 * Checks that time sheets from many customers, as workbooks or as text files, turn into one kind
 * of tab-separated lines, or are refused with a message. The fixture adjusts one assignment, its
 * employee and its customer in the demo database until the identifiers and rates written in the
 * sheets match them. A test describes cells in short strings, sheet() lays them out by the
 * layout's headers, asPeopleWriteIt() adds clutter, WriteWorkbook() saves the file, and refusal()
 * gives back either the converted lines or the error text. Placeholders for identifiers are filled
 * in alike in input and expectation.
 */
#include "core/dates.h"
#include "core/sql.h"
#include "platform/office/office.h"
#include "screens/lists/lookup_list.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/windows.h"
#include "support/workbook_file.h"
#include "timeslips/imports/time_sheet_layouts.h"
#include "timeslips/imports/time_sheets.h"

#include <QLineEdit>

namespace {

// Somebody at work for a customer since 2024, known to all customers' sheets.
class TimeSheets : public testing::Test {
protected:
    // Takes the assignment with the lowest ID among those that have a slip, and gives it, its
    // employee, its order and its customer known values. The body can use db1 because the member
    // session is constructed before it runs.
    TimeSheets() {
        const ResultSet one = db1.Query("SELECT TOP 1 AssignmentNumber, Assignment_ID, Employee_ID, Customer_ID, Order_ID "
                                        "FROM OrderAssignment WHERE Assignment_ID IN (SELECT AssignmentKey FROM "
                                        "AIM_Timecard) ORDER BY Assignment_ID");
        number = one.value(0, 0);
        id = one.value(0, 1);
        employee = one.value(0, 2);
        customer = one.value(0, 3);
        // U-1, REF1 and the bill rate 30 are what sheets use to point to this assignment. The
        // overtime rates 21 and 33 come back in the last workbook case, whose row names just the
        // ordinary rates 20 and 30.
        db1.Execute("UPDATE OrderAssignment SET Start_DateTime = '01/01/2024', End_Actual_Date = NULL, "
                    "End_Actual_Reason = NULL, UserDefined1 = 'U-1', InvoiceField01Data = 'REF1', RateRGBill = 30, "
                    "RateOTPay = 21, RateOTBill = 33 WHERE Assignment_ID = '" +
                    id + "'");
        db1.Execute("UPDATE EmployeeMaster SET UserDefined1 = 'E-1', NickName = 'Jay', Last_Name = 'Doe', First_Name = "
                    "'Jane' WHERE Employee_ID = '" +
                    employee + "'");
        db1.Execute("UPDATE EmployeePRMaster SET SocialSecurityNumber = '123456789' WHERE Employee_ID = '" + employee + "'");
        // The order gets the smallest billing code, the one that the comma-separated files without
        // a header name in their last field.
        db1.Execute("UPDATE JobBillCode SET Billing_Code = Billing_Code UPDATE OrderMaster SET Billing_Code = (SELECT "
                    "MIN(Billing_Code) FROM JobBillCode) WHERE Order_ID = '" +
                    one.value(0, 4) + "'");
        name("Gossamet Mills");
        // These rates belong to a code in the sheet, not to the person. With 10 and 15 for H1,
        // overtime is expected at 15.00 and 21.00 (1.5 and 1.4 times) and double time at 20.00 and
        // 27.00 (2 and 1.8 times). A second row says h1, finds no rates and gives 0.00, so
        // capitals count in the code.
        for (const auto& [key, value] : {std::pair{"PayRate\\H1", "10"}, {"BillRate\\H1", "15"}})
            StoreSetting(QString("TimeCardManager\\Pashwick\\Tumo\\") + key, QString(value));
        StoreSetting("TimeCardManager\\Pashwick\\CustomerID", customer);
        // Serves files that don't say whose they are. The last test empties it to make the
        // conversion ask.
        StoreSetting("TimeCardManager\\IIF\\Format3\\Customer_ID", customer);
    }
    void name(const QString& text) {
        db1.Execute("UPDATE CustomerMaster SET Customer_Name = '" + text + "' WHERE Customer_ID = '" + customer + "'");
    }

    QString filled(QString text) const { // #N, #E and #C stand for the assignment, the employee and the customer
        // The table of workbooks is a constant built before a session exists, so it can't contain
        // real identifiers. Texts without placeholders pass unchanged.
        return text.replace("#N", number).replace("#E", employee).replace("#C", customer);
    }

    // A sheet of a layout. Cells are named by their header or by their place: "B4".
    QList<QStringList> sheet(const TimeSheetLayout& layout, const QStringList& rows) const {
        // Each string in rows is one row of the sheet, beginning at the layout's firstRow. An
        // empty string leaves its row blank but still takes up its place. Rows and columns are
        // counted from 0 in here.
        QList<QStringList> cells;
        // Grows the grid as needed, so cells can be placed in any order and rows may differ in
        // length. Placing a cell twice keeps the later text.
        const auto put = [&](int column, int row, const QString& text) {
            while (cells.size() <= row) cells.append(QStringList());
            while (cells[row].size() <= column) cells[row].append(QString());
            cells[row][column] = text;
        };
        // The header with index i stands in column i but in a row of its own, so a head can be
        // spread over several rows.
        for (int i = 0; i < layout.headers.size(); ++i) put(i, layout.headers[i].row, layout.headers[i].text);
        int row = layout.firstRow;
        for (const QString& line : rows) {
            // A semicolon with a blank parts the cells, so no text may contain that pair. The
            // first = ends the name; later ones belong to the text.
            for (const QString& cell : line.split("; ", Qt::SkipEmptyParts)) {
                const QString where = cell.section('=', 0, 0), text = filled(cell.section('=', 1));
                // A header's text wins over a place. Otherwise a single letter is a column of the
                // current row, so G=8 goes to column 6, and a letter with a number is a fixed cell
                // counted from 1: B4 is column 1, row 3, whichever string it stands in.
                int column = 0;
                while (column < layout.headers.size() && layout.headers[column].text != where) ++column;
                if (column < layout.headers.size())
                    put(column, row, text);
                else if (where.size() == 1)
                    put(where[0].unicode() - 'A', row, text);
                else
                    put(where[0].unicode() - 'A', where.mid(1).toInt() - 1, text);
            }
            ++row;
        }
        return cells;
    }

    // With merged cells in its head, and a blank row and totals at its end.
    static WorksheetTexts asPeopleWriteIt(const TimeSheetLayout& layout, const QList<QStringList>& rows) {
        // Nothing added here may show in the converted lines: the expected ones are written as if
        // the sheet held the data alone.
        WorksheetTexts sheet{"Hours", rows};
        for (int row = 0; row < layout.firstRow; ++row)
            for (int column = 0; column < rows[row].size(); ++column) {
                // The range runs over empty cells to the right, four cells at most with the first;
                // value() gives an empty text past the end of the row. A text in B4 with nothing
                // after it has column 1 and end 5, which makes B4:E4. Ranges that would reach Z or
                // go beyond are left out, since the letters are computed by adding to A.
                int end = column + 1;
                while (end < column + 4 && rows[row].value(end).isEmpty()) ++end;
                if (!rows[row][column].isEmpty() && end > column + 1 && end < 26)
                    sheet.merged.append(QString("%1%3:%2%3").arg(QChar('A' + column)).arg(QChar('A' + end - 1)).arg(row + 1));
            }
        QStringList totals;
        for (const QStringList& cells : rows.mid(layout.firstRow))
            for (int column = 0; column < cells.size(); ++column)
                if (isNumber(cells[column])) {
                    // One plain number among the data rows is enough to give its column a total,
                    // so this row looks like one more row of hours. No expected line contains
                    // 99.99, so a conversion that took the totals for somebody's work would fail
                    // the comparison.
                    totals.resize(std::max<qsizetype>(totals.size(), column + 1));
                    totals[column] = "99.99";
                }
        sheet.rows.append(QStringList());
        if (layout.name != "Brelloc") sheet.rows.append(totals); // where each row must have a date
        return sheet;
    }
    // The leading apostrophe marks a cell to be stored as text, like '8 in the cases. Cells that
    // have one already are no numbers to isNumber(), so none gets a second. The sheet comes by
    // value, and the caller's stays as it was.
    static WorksheetTexts withNumbersAsTexts(WorksheetTexts sheet) {
        for (QStringList& row : sheet.rows)
            for (QString& cell : row)
                if (isNumber(cell)) cell.prepend('\'');
        return sheet;
    }
    // The whole text must parse, so an empty cell, 03/16/2024, $12.345 and '8 are no numbers.
    static bool isNumber(const QString& cell) {
        bool is = false;
        cell.toDouble(&is);
        return is;
    }

    // Gives the lines of the converted file without its header, with | for tabs so that empty
    // fields can be seen and counted. If ConvertTimeSheet returns an empty name, nothing can be
    // opened and the result is "no file".
    static QStringList converted(const QString& file) {
        QFile text(ConvertTimeSheet(file));
        if (!text.open(QIODevice::ReadOnly)) return {"no file"};
        return QString::fromUtf8(text.readAll()).remove('\r').replace('\t', '|').split('\n', Qt::SkipEmptyParts).mid(1);
    }
    // Makes success and failure comparable as one text: the converted lines, or the message of the
    // error. The path is cut out so that expectations needn't know the folder, which is why some
    // expected messages begin with a blank. Exceptions not derived from std::runtime_error pass
    // through and fail the test.
    static QString refusal(const QString& file) {
        try {
            return converted(file).join('\n');
        } catch (const std::runtime_error& error) {
            return QString(error.what()).remove(file);
        }
    }

    DemoSession session;
    // number is what sheets and converted lines show for the assignment (#N). id is the key of the
    // same assignment, used in SQL and in one of the comma-separated files.
    QString number, id, employee, customer;
};

struct Case {
    const char* layout;
    // rows is in the notation of sheet(). lines is the complete output in its order, so a line too
    // many fails as well as a missing one.
    QStringList rows, lines; // lines begin behind TIMEACT
};

// Some of the arithmetic: a total of 45.17 splits into 40 REG and 5.17 OT. Four days of 10 hours
// use up the 40, so Thursday has 0 regular hours and 10 overtime; the pay of 12.345 becomes 12.35,
// and 18.52 for overtime. Where minutes have a column of their own, 8 and 15 make 8.25, and 2 and
// 1 make 2.02. One layout adds up rows of the same person, week and rate, 8 and 4.5 to 12.5, and
// keeps another rate apart. Somebody unknown in the first case still gets a line, with number 0
// and a message.
const QList<Case> workbooks = {
    {"Tarnely",
     {"B4=Gossamet Mills; C6=03/16/2024; EMPLOYEES NAME=Doe, Jane; TOTAL=45.17", "", "EMPLOYEES NAME=Nobody; TOTAL='8",
      "EMPLOYEES NAME=Jane; Employee #=Jay; TOTAL=38", "A=Client signature: J. Poe", "EMPLOYEES NAME=Doe, Jane; TOTAL=91"},
     {"Doe, Jane|03/16/2024|Gossamet Mills|||#N|40|1|REG", "Doe, Jane|03/16/2024|Gossamet Mills|||#N|5.17|1|OT",
      "Nobody|03/16/2024|Gossamet Mills||Unable to find employee number for Nobody.|0|8|1|REG",
      "Jane|03/16/2024|Gossamet Mills|||#N|38|1|REG"}},
    {"Gossamet",
     {"A1=Gossamet Mills; E1=03/16/2024",
      "EMPLOYEE NAME=Doe, Jane; PAY=$12.345; BILL=20; SUN=10; MON=10; TUE=10; WED=10; THUR=10; FRI='10; SAT=2"},
     {"Doe, Jane|03/10/2024|Gossamet Mills|12.35||#N|10|1|SUN|20", "Doe, Jane|03/11/2024|Gossamet Mills|12.35||#N|10|1|MON|20",
      "Doe, Jane|03/12/2024|Gossamet Mills|12.35||#N|10|1|TUES|20", "Doe, Jane|03/13/2024|Gossamet Mills|12.35||#N|10|1|WED|20",
      "Doe, Jane|03/14/2024|Gossamet Mills|12.35||#N|0|1|THURS|20", "Doe, Jane|03/14/2024|Gossamet Mills|18.52||#N|10|1|THUROT|30",
      "Doe, Jane|03/15/2024|Gossamet Mills|18.52||#N|10|1|FRIOT|30", "Doe, Jane|03/16/2024|Gossamet Mills|18.52||#N|2|1|SATOT|30"}},
    {"Format 11",
     {"Work Date=03/16/2024; Company=Acme; Employee Name=Doe; Assignment Number=#N; Pay Code=DT; Units=2.5", "Units=2.5",
      "Work Date=03/16/2024; Employee Name=Doe; Pay Code=st; Units=1", "Work Date=03/16/2024; Pay Code=ST; Units=0"},
     {"Doe|03/16/2024|Acme|||#N|2.5|1|DT", "Doe|03/16/2024|0|||0|1|1|st"}},
    {"Orlenby",
     {"EmpID='#E; Emp=Doe; Date=03/16/2024; ClientID='#C; Ref=REF1; Duration=0; Type=HOUR",
      "EmpID='#E; Emp=Doe; Date=03/16/2024; ClientID='#C; Ref=REF2; Duration=3; Type=HOUR"},
     {"Doe|03/16/2024|Gossamet Mills|||#N|0|0|HOUR|", "Doe|03/16/2024|Gossamet Mills||Unique ID = REF2|0|3|0|HOUR|"}},
    {"Velcara 01",
     {"ID - Work Order/Assignment #=U-1; Date - Expenditure Item Date (Week Ending)=03/16/2024; Current Contractor "
      "Full "
      "Name=Doe; Hours - Overtime Hours Worked=2.05; Hours - Regular Hours Worked=3; Spend - Expense Amount=4"},
     {"Doe|03/16/2024|Gossamet Mills|||#N|3|0|REG|", "Doe|03/16/2024|Gossamet Mills|||#N|2.05|0|OT|",
      "Doe|03/16/2024|Gossamet Mills|||#N|4|0|EXP|"}},
    {"Velcara 02", // texts for numbers, a blank row, a row of totals
     {"Client=Acme; Associate=Doe; SSN=U-1; Week Ending=03/16/2024; Status=Approved; Reg Hours='8; OT Hours=2; Reg "
      "Bill "
      "Rate=30",
      "", "Client=Acme; Associate=DOE; SSN=U-1; Week Ending=03/16/2024; Reg Hours=4.5; Reg Bill Rate=30",
      "Client=Acme; Associate=Doe; SSN=U-1; Week Ending=03/16/2024; Reg Hours=3; Dbl Hours=1; Reg Bill Rate=31", // for another cost center
      "Client=Acme; Associate=Roe; SSN=X; Week Ending=03/16/2024; Reg Hours=5", "Associate=Total; Reg Hours=17.5"},
     {"Doe|03/16/2024|Acme|||#N|12.5|1|REG|30.00", "Doe|03/16/2024|Acme|||#N|2|1|OT|30.00", "Doe|03/16/2024|Acme|||#N|3|0|REG|31.00",
      "Doe|03/16/2024|Acme|||#N|1|0|DT|31.00", "Roe|03/16/2024|Acme||Unique ID = X|0|5|0|REG|"}},
    {"Velcara 03",
     {"Employee Name=Doe; GRESK Project ID=U-1; Vendor=Acme; Week Ending Date=03/16/2024; Status=approved; G=8; I=15; K=2; M=1; O=1; Q=30"},
     {"Doe|03/16/2024|Acme|||#N|8.25|1|REG|", "Doe|03/16/2024|Acme|||#N|2.02|1|OT|", "Doe|03/16/2024|Acme|||#N|1.5|1|DT|"}},
    {"Velcara 04",
     {"Status=APPROVED; Week Ending=03/16/2024; Client=Acme; Associate=Doe; Ss #=U-1; Regular Hours=7.25; OT Hours=2; Bill "
      "Rate=30",
      "Status=APPROVED; Week Ending=03/16/2024; Client=Acme; Associate=Doe; Ss #=U-1; Regular Hours=1; Bill Rate=31"},
     {"Doe|03/16/2024|Acme|||#N|7.25|1|REG|30.00", "Doe|03/16/2024|Acme|||#N|2|1|OT|30.00",
      "Doe|03/16/2024|Acme||Unique ID = U-1|0|1|1|REG|31.00"}},
    {"Velcara 06",
     {"Status=Approved; Week Ending=03/16/2024; Client=Acme; Associate=Doe; Tax Id (SSN/NI)=U-1; Amount=$1,234.50"},
     {"Doe|03/16/2024|Acme|||#N|1234.5|1|EXP|"}},
    {"Velcara 07",
     {"Status=approved; Week Ending=03/16/2024; Client=Acme; Associate=Doe; Ss #=U-1; Amount=12"},
     {"Doe|03/16/2024|Acme|||#N|12|1|EXP|"}},
    {"Velcara 08",
     {"Status=Approved; Week Ending=03/16/2024; Client=Acme; Associate=Doe; Tax Id (SSN/NI)=U-1; Double Hours=3.35; Regular Hours=1; OT "
      "Hours=2"},
     {"Doe|03/16/2024|Acme|||#N|1|1|REG|", "Doe|03/16/2024|Acme|||#N|2|1|OT|", "Doe|03/16/2024|Acme|||#N|3.35|1|DT|"}},
    {"Velcara 09",
     {"Contingent Worker=Doe; Week Ending=03/16/2024; Apprv Stat=yes; SSN=U-1; Reg Hrs=7.58; OT Hrs=2; DT Hrs=3; Misc Hrs=4; Misc Desc=san "
      "francisco paid sick leave",
      "Contingent Worker=Doe; Week Ending=03/16/2024; SSN=U-1; Misc Hrs=4; Misc Desc=Parking"},
     {"Doe|03/16/2024|Gossamet Mills|||#N|7.58|1|REG|", "Doe|03/16/2024|Gossamet Mills|||#N|2|1|OT|",
      "Doe|03/16/2024|Gossamet Mills|||#N|3|1|DT|", "Doe|03/16/2024|Gossamet Mills|||#N|4|1|SICK|"}},
    {"Velcara 10",
     {"Week Ending=03/16/2024; Client=Acme; Associate=Doe; Tax Id (SSN/NI)=U-1; Regular Hours=32.67; OT Hours=2; Double Hours=1; "
      "Holiday=3; Sick=4; Vacation=5; "
      "Training=6"},
     {"Doe|03/16/2024|Acme|||#N|32.67|1|REG|", "Doe|03/16/2024|Acme|||#N|2|1|OT|", "Doe|03/16/2024|Acme|||#N|1|1|DT|",
      "Doe|03/16/2024|Acme|||#N|3|1|HOL|", "Doe|03/16/2024|Acme|||#N|4|1|SICK|", "Doe|03/16/2024|Acme|||#N|5|1|VAC|",
      "Doe|03/16/2024|Acme|||#N|6|1|TRN|"}},
    {"Velcara 11",
     {"Status=Approved; Week Ending=03/16/2024; Client=Acme; Associate=Doe; Tax Id (SSN/NI)=U-1; Pay Code=MILES; Amount=9"},
     {"Doe|03/16/2024|Acme|||#N|9|1|MILES|"}},
    {"Velcara 12",
     {"ID=U-1; Date=03/16/2024; Last Name, First Name Middle Name=Doe; Units=7.93; Name=Submitted",
      "ID=U-1; Date=03/16/2024; Last Name, First Name Middle Name=Doe; Units=8; Name=Missing",
      "ID=U-1; Date=03/17/2024; Last Name, First Name Middle Name=Doe; Units=8; Name=New"},
     {"Doe|03/16/2024|Gossamet Mills|||#N|7.93|2|REG|", "Doe|03/17/2024|Gossamet Mills|||#N|8|0|REG|"}},
    {"Pashwick",
     {"EE #=E-1; Last Name=Doe; First Name=Jane; CC=H1; ST Hrs=39.99; OT Hrs=5; DT Hrs=2; Weekending Date=03/16/2024",
      "EE #=E-1; Last Name=Doe; First Name=Jane; CC=h1; ST Hrs=4; Weekending Date=03/23/2024"},
     {"Doe, Jane|03/16/2024|Gossamet Mills|10.00||#N|39.99|1|REG|15.00", "Doe, Jane|03/16/2024|Gossamet Mills|15.00||#N|5|1|OT|21.00",
      "Doe, Jane|03/16/2024|Gossamet Mills|20.00||#N|2|1|DT|27.00", "Doe, Jane|03/23/2024|Gossamet Mills|0.00||#N|4|1|REG|0.00"}},
    {"Zandow",
     {"w/e_date=03/16/2024; EMP_SSN='123456789; EMPLOYEE_NAME=Doe; NOTES=PO 7; ZandowE_ASSMT_NBR=#N; "
      "CLIENT_NAME=Acme; "
      "ST_HRS=40; OT_HRS=0; ST_DLR=20; ST_BR=30; NTX_ BILLABLE_EXPENSES=125.5",
      "w/e_date=03/16/2024; EMP_SSN='123456789; EMPLOYEE_NAME=All; ZandowE_ASSMT_NBR=#N; CLIENT_NAME=Acme; ST_HRS=1; OT_HRS=2; DT_HRS=3; "
      "VAC_HRS_ NON-BILL=4; HOL_HRS_ NON-BILL=5; SICK_HRS_NON-BILL=6; HOL_HRS_ BILL=7; VAC_HRS_ BILL=8; SICK_HRS_BILL=9; FRINGE_UNITS=10; "
      "H&W UNITS=11; Days of Taxable Per Diem=12; ME&I DAYS=13; If Emp Has Billable Exp - Enter #1=14; TAXABLE BONUS UNITS=15; "
      "LODGE_NON_BILL_UNITS=16; LODGE_BILL_UNITS=17; ST_PD_NON_BILL_UNITS=18; ST_PD_BILL_UNITS=19; OT_PD_NON_BILL_UNITS=20; IE Non Tax "
      "Pass Through Unit=21; ST_DLR=22; ST_BR=23; OT_DLR=24; OT_BR=25; DT_DLR=26; DT_BR=27; FRINGE_PAY_RATE=28; H&W PAY=29; H&W BILL=30; "
      "Per Diem Pay Taxable=31; Per Diem Taxable Bill Rate=32; ME&I PAY RATE=33; ME&I BILL RATE=34; Taxable Expenses Pay=35; Taxable "
      "Expenses Bill Rate=36; TAXABLE BONUS PAY RATE=37; TAXABLE BONUS BILL RATE=38; LODGE_PAY_RATE=39; LODGE_BILL_RATE=40; "
      "ST_PD_PAY_RATE=41; ST_PD_BILL_RATE=42; OT_PD_PAY_RATE=43; IE Non Tax Pass Through Pay Rate=44; IE Non Tax Pass Through Bill "
      "Rate=45; NTX_ BILLABLE_EXPENSES=46; PAYBK1-PT Admin=47; PAYBK2-AT Admin=48; PAYBK3-PT Field=49; PAYBK4-AT Field=50; PAYBK5-PT "
      "VRZ(Ombrel)=51",
      "w/e_date=03/16/2024; EMP_SSN='987654321; EMPLOYEE_NAME=Roe; ZandowE_ASSMT_NBR=#N; CLIENT_NAME=Acme; DT_HRS=1",
      "EMP_SSN=Totals; ST_HRS=40"},
     {"Doe|03/16/2024|Acme|20||#N|40|1|REG|30|PO 7", "Doe|03/16/2024|Acme|125.5||#N|1|1|EXPEN|125.5|PO 7",
      "All|03/16/2024|Acme|22||#N|1|1|REG|23|",      "All|03/16/2024|Acme|24||#N|2|1|OT|25|",
      "All|03/16/2024|Acme|26||#N|3|1|DT|27|",       "All|03/16/2024|Acme|41||#N|18|1|PDNTX||",
      "All|03/16/2024|Acme|||#N|19|1|PDNTX|42|",     "All|03/16/2024|Acme|43||#N|20|1|PDNTX||",
      "All|03/16/2024|Acme|22||#N|5|1|HOL||",        "All|03/16/2024|Acme|22||#N|7|1|HOLB|23|",
      "All|03/16/2024|Acme|22||#N|6|1|SICK||",       "All|03/16/2024|Acme|22||#N|9|1|SICKB|23|",
      "All|03/16/2024|Acme|22||#N|4|1|VAC||",        "All|03/16/2024|Acme|22||#N|8|1|VACB|23|",
      "All|03/16/2024|Acme|28||#N|10|1|FRINGE||",    "All|03/16/2024|Acme|29||#N|11|1|HWPAY|30|",
      "All|03/16/2024|Acme|33||#N|13|1|MEI|34|",     "All|03/16/2024|Acme|31||#N|12|1|PDTAX|32|",
      "All|03/16/2024|Acme|37||#N|15|1|BONUS|38|",   "All|03/16/2024|Acme|35||#N|14|1|EXPTAX|36|",
      "All|03/16/2024|Acme|46||#N|1|1|EXPEN|46|",    "All|03/16/2024|Acme|||#N|17|1|EXPEN|40|",
      "All|03/16/2024|Acme|39||#N|16|1|EXPEN||",     "All|03/16/2024|Acme|47||#N|1|1|PAYBK1||",
      "All|03/16/2024|Acme|48||#N|1|1|PAYBK2||",     "All|03/16/2024|Acme|49||#N|1|1|PAYBK3||",
      "All|03/16/2024|Acme|50||#N|1|1|PAYBK4||",     "All|03/16/2024|Acme|51||#N|1|1|PAYBK5||",
      "All|03/16/2024|Acme|44||#N|21|1|IENTX|45|",   "Roe|03/16/2024|Acme||Unable to match employee to assignment.|0|1|0|DT||"}},
    {"Dalvenor",
     {"A1=Acme; A4=WEEK ENDING 3/16/2024; NAME=Doe; Assignment Number=#N; ACTUAL RATE=10.333; FEE RATE=15; REG "
      "HOURS=7.15; OT "
      "HOURS=2",
      "NAME=Roe; Assignment Number=99999999; ACTUAL RATE=10; FEE RATE=15; REG HOURS=1"},
     {"Doe|03/16/2024|Gossamet Mills|10.33||#N|7.15|1|REG|15|", "Doe|03/16/2024|Gossamet Mills|15.495||#N|2|1|OT|22.5|",
      "Roe|03/16/2024|Acme|10||99999999|1|1|REG|15|"}},
    {"Brelloc",
     {"Status=Approved; Week Ending=03/16/2024; Client=Acme; Associate=Doe; System#=#N; Regular Hours=0; OT Hours=2.01"},
     {"Doe|03/16/2024|Acme|||#N|2.01|1|OT"}},
    {"Corlith",
     {"Employee Name=Doe; Assignment Number=#N; HOUR=8.09; OVER=1; Pay Code=NONE; Units=3; Weekending=03/16/2024; "
      "Notes=late\non Monday; "
      "Pay Rate=20; Bill Rate=30"},
     {"Doe|03/16/2024|Gossamet Mills|20|late on Monday|#N|8.09|1|REG|30|", "Doe|03/16/2024|Gossamet Mills|21|late on Monday|#N|1|1|OT|33|",
      "Doe|03/16/2024|Gossamet Mills|20|late on Monday|#N|3|1|NONE|30|"}}};

} // namespace

// Reads each case twice, as .xlsx with real numbers and as .xls made from a copy whose numbers are
// texts. Both must give the same lines.
TEST_F(TimeSheets, OfEveryCustomerBecomeTheSameLines) {
    // left begins with the names of the workbook layouts and loses one with each case, so a layout
    // added without a case fails the test. files and expected grow in step with workbooks, and the
    // second loop relies on their common index.
    QStringList left, files, expected;
    for (const TimeSheetLayout& layout : TimeSheetLayouts())
        if (layout.kind == "Excel") left.append(layout.name);
    for (const Case& each : workbooks) {
        const auto layout = std::ranges::find(TimeSheetLayouts(), QString(each.layout), &TimeSheetLayout::name);
        // Ends the test on an unknown name, because the iterator is dereferenced below.
        ASSERT_NE(layout, TimeSheetLayouts().end()) << each.layout;
        QStringList lines;
        for (const QString& line : each.lines) lines.append("TIMEACT|" + filled(line));
        expected.append(lines.join('\n'));
        files.append(session.folder() + '/' + each.layout + ".xlsx");
        const WorksheetTexts hours = asPeopleWriteIt(*layout, sheet(*layout, each.rows));
        WriteWorkbook(files.last(), {hours});
        EXPECT_EQ(refusal(files.last()), expected.last()) << each.layout;
        // Overwrites the file that has just been checked. This version isn't read as it is; it is
        // the source for the conversion to the older format below.
        WriteWorkbook(files.last(), {withNumbersAsTexts(hours)});
        left.removeAll(each.layout);
    }
    EXPECT_EQ(left, QStringList{"Caddow"}) << "which has a test of its own";

    const std::vector<Conversion> older = convertDocuments(files, "xls");
    for (qsizetype i = 0; i < files.size(); ++i) {
        // Without its last letter .xlsx is .xls, so the older file lies beside the newer one and
        // is read under its own extension.
        const QString file = files[i].chopped(1);
        writeFile(file, older[size_t(i)].content);
        EXPECT_EQ(refusal(file), expected[i]) << workbooks[i].layout;
    }
}

// Else one of them would be paid for the other's work.
TEST_F(TimeSheets, LeaveItToTheUserWhichNamesakeHasWorked) {
    // The employee with the highest ID gets the same name and nickname as the fixture's. The test
    // depends on these being two people.
    db1.Execute("UPDATE EmployeeMaster SET NickName = 'Jay', Last_Name = 'Doe', First_Name = 'Jane' WHERE Employee_ID = (SELECT "
                "MAX(Employee_ID) FROM EmployeeMaster)");
    const auto& layout = *std::ranges::find(TimeSheetLayouts(), QString("Tarnely"), &TimeSheetLayout::name);
    const QString file = session.folder() + "/week.xlsx";
    // Tries the name alone, then the nickname as well. In the table of workbooks a row with this
    // nickname leads to the assignment; with two bearers it must not. The hours aren't lost: the
    // line is written with number 0 and a message.
    for (const char* who : {"", "Employee #=Jay; "}) {
        const QString cells = QString("B4=Gossamet Mills; C6=03/16/2024; EMPLOYEES NAME=Doe, Jane; %1TOTAL=8").arg(who);
        WriteWorkbook(file, {asPeopleWriteIt(layout, sheet(layout, {cells, "", "A=Client signature: J. Poe"}))});
        EXPECT_EQ(refusal(file), "TIMEACT|Doe, Jane|03/16/2024|Gossamet Mills||Unable to find employee number for Doe, Jane.|0|8|1|REG")
            << who;
    }
}

// Some customers send the last hours a week late.
TEST_F(TimeSheets, BelongToTheJobOfTheirDay) {
    // The three layouts follow three rules, shown with a job from 03/04 to 03/10. The first finds
    // it for days from start to end, both included. The second also accepts the seven days after
    // the end: 03/17 is found, 03/18 is not. The third wants a job without an end, so 03/09 finds
    // nothing although the job was still running; without an end, today is found and a day ahead
    // is not.
    const QString ours = "Tarnely", late = "Velcara 10", open = "Pashwick", today = DateText(QDate::currentDate());
    const QHash<QString, QStringList> rows = {
        {ours, {"B4=Gossamet Mills; C6=DAY; EMPLOYEES NAME=Doe, Jane; TOTAL=8", "", "A=Client signature: J. Poe"}},
        {late, {"Week Ending=DAY; Client=Acme; Associate=Doe; Tax Id (SSN/NI)=U-1; Regular Hours=8"}},
        {open, {"EE #=E-1; Last Name=Doe; First Name=Jane; CC=H1; ST Hrs=8; Weekending Date=DAY"}}};
    const struct {
        QString layout, end, day;
        bool isFound;
    } cases[] = {{ours, "03/10/2024", "03/03/2024", false},
                 {ours, "03/10/2024", "03/04/2024", true},
                 {ours, "03/10/2024", "03/10/2024", true},
                 {ours, "03/10/2024", "03/11/2024", false},
                 {late, "03/10/2024", "03/03/2024", false},
                 {late, "03/10/2024", "03/04/2024", true},
                 {late, "03/10/2024", "03/17/2024", true},
                 {late, "03/10/2024", "03/18/2024", false},
                 {open, "", "03/03/2024", false},
                 {open, "", today, true},
                 {open, "", DayText(1), false},
                 {open, "03/10/2024", "03/09/2024", false}};
    const QString file = session.folder() + "/week.xlsx";
    for (const auto& [name, end, day, isFound] : cases) {
        // The job starts at 08:00, yet a sheet for 03/04 must find it, so the time of day may not
        // count. An empty end becomes NULL, and the reason goes with it, so that the two are set
        // or missing together.
        db1.Execute("UPDATE OrderAssignment SET Start_DateTime = '03/04/2024 08:00', End_Actual_Date = " + NULLorQuotedStr(end) +
                    ", End_Actual_Reason = " + (end.isEmpty() ? "NULL" : "'C'") + " WHERE Assignment_ID = '" + id + "'");
        const auto& layout = *std::ranges::find(TimeSheetLayouts(), name, &TimeSheetLayout::name);
        // replaceInStrings changes its list in place. It gets a copy, so that DAY is still in the
        // map for the next case of the same layout.
        WriteWorkbook(file, {asPeopleWriteIt(layout, sheet(layout, QStringList(rows[name]).replaceInStrings("DAY", day)))});
        // Field 6, counted from 0, follows TIMEACT, name, date, customer, pay and message. It
        // holds the assignment's number, or 0 when no job fits the day.
        EXPECT_EQ(refusal(file).section('|', 6, 6), isFound ? number : "0") << (name + ' ' + end + ' ' + day).toStdString();
    }
}

TEST_F(TimeSheets, AreRefusedWhenRatesOrDaysCantBeRead) {
    // cells is a single data row in the notation of sheet(), and problem is what refusal() leaves
    // of the message without the path.
    const struct {
        const char *layout, *cells, *problem;
    } cases[] = {
        {"Dalvenor", "A4=WEEK ENDING 03/15/2026; NAME=Doe; ACTUAL RATE=1; FEE RATE=1", "Row 10: '03/15/202' is not a valid date"},
        {"Corlith", "Employee Name=Doe; Weekending=03/16/2024; Bill Rate=30", "Row 2: '' is not a valid number"},
        {"Brelloc", "Week Ending=03/16/2024; Associate=Doe; Regular Hours=1", "Row 2: '' is not a valid number"},
        {"Tarnely", "C6=03/16/2024; EMPLOYEES NAME=Doe; TOTAL=8", " holds no time cards."}, // nobody has signed
    };
    const QString file = session.folder() + "/week.xlsx";
    for (const auto& [name, cells, problem] : cases) {
        // Written as a bare grid, without merged cells or totals, so that the message can come
        // from nothing but the cells of the case.
        WriteWorkbook(file, {{"Hours", sheet(*std::ranges::find(TimeSheetLayouts(), QString(name), &TimeSheetLayout::name), {cells})}});
        EXPECT_EQ(refusal(file), problem) << name;
        // A conversion puts its lines into this file. One left behind by a refused sheet could be
        // taken for a complete week.
        EXPECT_FALSE(QFile::exists(file + ".iif"));
    }
}

TEST_F(TimeSheets, MayHaveAWorksheetForEachShift) {
    // No cell of these sheets names the customer, but the expected lines do, so the customer's
    // record is given that name.
    name("Pelgrave");
    const auto& layout = *std::ranges::find(TimeSheetLayouts(), QString("Caddow"), &TimeSheetLayout::name);
    // Adds a row for somebody unknown to the shift's own cells. Unlike in the first workbook case,
    // the expected output has no line for that person.
    const auto shift = [&](const QString& cells) { return sheet(layout, {cells, "EMPLOYEE NAME=Nobody; SUN=8", "A=Signature"}); };
    const QString day = "EMPLOYEE NAME=Doe, Jane; PAY=10; SUN=30; MON=12", week = "E1=03/16/2024; ";
    // 30 and 12 hours make 42, so the first sheet gives 40 regular hours at 10 and 2 overtime
    // hours at 15. The single hour in the afternoon stays regular: the 40 are counted for a
    // worksheet, not for the week across the sheets. The midnight sheet has the right form but
    // nobody to pay, and adds no line.
    QList<WorksheetTexts> sheets = {{"Days", shift(week + day)},
                                    {"Afternoons", shift(week + "EMPLOYEE NAME=Doe, Jane; SAT=1")},
                                    {"Midnights", shift(week)},
                                    {"Office", {{"nothing"}}}};
    const QString file = session.folder() + "/shifts.xlsx";
    WriteWorkbook(file, sheets);
    EXPECT_EQ(refusal(file), " worksheet Office is not in valid Excel format.");
    // One foreign worksheet was enough to refuse the file, though the other three were in order.
    // With the rows of the midnight sheet the fourth is accepted and adds nothing.
    sheets[3].rows = sheets[2].rows;
    WriteWorkbook(file, sheets);
    EXPECT_EQ(refusal(file), filled("TIMEACT|Doe, Jane|03/16/2024|Pelgrave|10||#N|40|1|REG|\n"
                                    "TIMEACT|Doe, Jane|03/16/2024|Pelgrave|15||#N|2|1|OT|\n"
                                    "TIMEACT|Doe, Jane|03/16/2024|Pelgrave|||#N|1|1|REG|"));
}

TEST_F(TimeSheets, ComeAsTextToo) {
    const QString billing = db1.ExecuteCommand("SELECT MIN(Billing_Code) FROM JobBillCode");
    // The first three files are accepted, the others refused. A file without a header is
    // recognized by its content: the last six differ from the lines of the first in a single
    // respect, which is a date in words, 8h, a name for the employee's number, DT, an unknown
    // billing code or a sixth field.
    const struct {
        const char* name;
        // In c.txt the quotation mark isn't closed and takes the tabs after it into one field, so
        // the line falls short of eight. In k.Csv assignment 99999 doesn't exist; its line is kept
        // and shows the number padded to eight digits in place of a name.
        QString text, lines;
    } files[] = {
        {"/m.csv", "03/16/2024,8,#E,REG," + billing + "\r\n3/16/2024,2.5,#E,reg," + billing + "\r\n",
         "TIMEACT|#E|03/16/2024|Gossamet Mills|||#N|8|1|REG\nTIMEACT|#E|03/16/2024|Gossamet Mills|||#N|2.5|1|OT"},
        {"/k.Csv",
         "CERTIFIED_BATCH,ASSIGNMENT_ID,PAYCODE,UNITS,PAY_RATE,BILL_RATE,WEEKENDING,INVOICE_1,INVOICE_2,INVOICE_3\n"
         "Y,99999,REG,8,10.00,,03/16/2024,one,,three\nN," +
             id + ",OT,1,11.00,16.00,03/17/2024,a,b,c\n",
         "TIMEACT|(? Assignment 00099999 ?)|03/16/2024||10.00|||8|1|REG|||one||three|Y\nTIMEACT|Doe, Jane|03/17/2024|Gossamet Mills / "
         "Nursing|11.00||#N|1|1|OT|16.00||a|b|c|N"},
        {"/b.txt",
         "!TIMEACT\tEMP\tDATE\tJOB\tPROJ\tPITEM\tDURATION\tBILLINGSTATUS\nnote\nTIMEACT\t\"Doe, "
         "Jane\"\t3/16/24\tAcme\t7 \trg \t8.0\t1\nTIMEACT\tRoe\t3/16/24\tAcme\t7\thol\t8\t1\n",
         "TIMEACT|Doe, Jane|3/16/24|Acme|||7|8.0|1|REG\nTIMEACT|Roe|3/16/24|Acme|||7|8|1|HOL"},
        {"/c.txt", "!TIMEACT\tEMP\tDATE\tJOB\tPROJ\tPITEM\tDURATION\tBILLINGSTATUS\nTIMEACT\t\"Doe\t3/16/24\tAcme\t7\trg\t8\t\n",
         "Line 2 has fewer than 8 fields"},
        {"/s.csv",
         "Assignment Number,Collection Format,Pay Code,Total Hours Worked,Weekending Date,Last 4 Social Security "
         "Number,Employee First Name,Employee Last Name,Employee ID,Pay Rate\n",
         "Please use the Import Timecards - CSV/Comma Delimted File to import this file."},
        {"/x.csv", "a,b\n", " is not in a recognized CSV format."},
        {"/book.csv",
         "Branch,Customer,Employee Name,Assignment Number,HOUR,OVER,Pay Code,Units,Weekending,Notes,Pay Rate,Bill Rate\n", // of a workbook
         " is not in a recognized CSV format."},
        {"/day.csv", "16 Mar 24,8,#E,REG," + billing + '\n', " is not in a recognized CSV format."},
        {"/hours.csv", "03/16/2024,8h,#E,REG," + billing + '\n', " is not in a recognized CSV format."},
        {"/person.csv", "03/16/2024,8,Jane Doe,REG," + billing + '\n', " is not in a recognized CSV format."},
        {"/code.csv", "03/16/2024,8,#E,DT," + billing + '\n', " is not in a recognized CSV format."},
        {"/job.csv", "03/16/2024,8,#E,REG,none\n", " is not in a recognized CSV format."},
        {"/more.csv", "03/16/2024,8,#E,REG," + billing + ",x\n", " is not in a recognized CSV format."},
    };
    for (const auto& [name, text, lines] : files) {
        const QString file = session.folder() + name;
        writeFile(file, filled(text).toUtf8());
        EXPECT_EQ(refusal(file), filled(lines)) << name;
    }
    // converted() drops the header, so the output that the loop left beside its source is opened
    // here directly.
    QFile numbered(session.folder() + "/k.Csv.iif");
    EXPECT_TRUE(numbered.open(QIODevice::ReadOnly));
    EXPECT_TRUE(numbered.readLine().contains("INVOICE_3")) << "its header says what else there is to read";
}

TEST_F(TimeSheets, WithoutACustomersNameAskForItOnce) {
    RegisterLookups();
    // Takes back what the fixture stored. The file has a date, hours, an employee, a pay code and
    // a billing code, but nothing that names the customer.
    StoreSetting("TimeCardManager\\IIF\\Format3\\Customer_ID", QString());
    const QString file = session.folder() + "/m.csv";
    writeFile(file, ("03/16/2024,8," + employee + ",REG," + db1.ExecuteCommand("SELECT MIN(Billing_Code) FROM JobBillCode")).toUtf8());
    // Announced before the call, because the message appears while ConvertTimeSheet is still
    // running.
    session.answers.expect("Unable to process file without Customer ID.");
    {
        // The block limits the life of this object, so that it is gone before the one that picks a
        // customer is set up. Closing the list without a choice must end in an empty name and no
        // output.
        const InNextDialog cancel([](QDialog& list) { list.close(); });
        EXPECT_EQ(ConvertTimeSheet(file), "");
    }
    EXPECT_FALSE(QFile::exists(file + ".iif"));
    session.answers.expect("If you need to change the Customer ID");
    {
        const InNextDialog pick([](QDialog& list) {
            // Searches for the beginning of the name that the fixture gave the customer; F9 then
            // takes the choice.
            QTest::keyClicks(list.findChild<QLineEdit*>("pdeCriteria"), "Gossamet");
            QTest::keyClick(list.findChild<QLineEdit*>("pdeCriteria"), Qt::Key_Return);
            QTest::keyClick(&list, Qt::Key_F9);
        });
        EXPECT_EQ(refusal(file), filled("TIMEACT|#E|03/16/2024|Gossamet Mills|||#N|8|1|REG"));
    }
    // Neither a dialog nor an answer is prepared for this call, so it has to manage with the
    // customer picked before.
    EXPECT_EQ(ConvertTimeSheet(file), file + ".iif") << "it is known now";
}
