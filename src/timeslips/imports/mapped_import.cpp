/*
 * Imports separated text with ten fixed columns, one time card a row, and lets the user correct
 * what the check refuses. Read turns rows into CardLines whose fields are addressed by Place,
 * Check translates pay codes by the chosen profile and fills the checked fields and the error,
 * Edit opens a dialog on one line, Staged makes the record to import and Written makes text in the
 * same layout. The originals are kept beside the current values, since translation and saving go
 * back to them. codes_ must match the lines as last translated.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/lookup_rules.h"
#include "controls/fields/number_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "screens/records/record_actions.h"
#include "screens/requests.h"
#include "terms/requests.h"
#include "timeslips/imports/edit_card.h"
#include "timeslips/imports/mapped_file.h"
#include "timeslips/imports/mapped_hours.h"
#include "timeslips/imports/named_assignments.h"
#include "timeslips/imports/pay_code_profiles.h"
#include "timeslips/imports/time_activity.h"

#include <QFileInfo>

#include <optional>
#include <stdexcept>
#include <utility>

// Read fills fields by position, so this order has to agree with Place: the first five match
// Number to WeekEnding, the last five LastFour to PayRate. Written uses the same names as its
// heading.
QStringList MappedFileColumns() {
    return {"Assignment Number",
            "Collection Format",
            "Pay Code",
            "Total Hours Worked",
            "Weekending Date",
            "Last 4 Social Security Number",
            "Employee First Name",
            "Employee Last Name",
            "Employee ID",
            "Pay Rate"};
}

bool IsMappedFile(const Sheet& sheet) {
    const QStringList names = MappedFileColumns();
    for (int i = 0; i < names.size(); ++i)
        if (sheet.text(i, 0).trimmed().compare(names[i], Qt::CaseInsensitive) != 0) return false;
    return sheet.columnCount == names.size();
}

namespace {

// What the first line lacks, or that it has all in another order.
QString wrongColumns(const Sheet& sheet) {
    // Each name found is struck out wherever it stands. A file with all ten and an extra column
    // lacks none, so it gets the message about order.
    QStringList missing = MappedFileColumns();
    for (int i = 0; i < sheet.columnCount; ++i)
        missing.removeIf(
            [name = sheet.text(i, 0).trimmed()](const QString& known) { return known.compare(name, Qt::CaseInsensitive) == 0; });
    return missing.isEmpty() ? "\r\rThe first line must have these columns and no others, in this order: " + MappedFileColumns().join(", ")
                             : "\r\rMissing in the first line: " + missing.join(", ");
}

// Indexes into CardLine::fields, whose order carries meaning: Columns() names the first eight,
// Read copies the first five to the same offset from OriginalNumber, LastFour to PayRate follow
// the file's last five columns, and Check clears everything from Error on. A new place must not
// break one of these runs.
enum Place {
    // To be imported
    Number,
    Format,
    PayCode,
    Hours,
    WeekEnding,
    // Of the assignment
    Employee,
    AssignmentID,
    JobTitle,
    // Only in the file
    LastFour,
    FirstName,
    LastName,
    EmployeeID,
    PayRate,
    // As the file has them
    OriginalNumber,
    OriginalFormat,
    OriginalCode,
    OriginalHours,
    OriginalWeekEnding,
    // Of the assignment, too
    Customer,
    AssignmentRate,
    Regular,
    Overtime,
    Doubletime,
    // What the check has found
    Error,
    NumberOK,
    PayCodeOK,
    HoursOK,
    WeekEndingOK,
    FieldCount
};

// What the assignment pays under a code.
QString rateOf(const NamedAssignment& assignment, const QString& code) {
    // Blank without an assignment, rather than 0.00. The three configured codes use rates already
    // read with the assignment; another code costs a query, and one the assignment doesn't have
    // gives 0.00.
    if (assignment.id.isEmpty()) return {};
    if (code.isEmpty() || code == db1.Config(Key::RegularCode)) return assignment.regular;
    if (code == db1.Config(Key::OvertimeCode)) return assignment.overtime;
    if (code == db1.Config(Key::DoubletimeCode)) return assignment.doubletime;
    const QString rate = db1.ExecuteCommand(
        "SELECT CAST(ROUND(RatePay, 2) AS VARCHAR) FROM OrderAssignmentPayCodes WHERE Assignment_ID = " + QuotedStr(assignment.id) +
        " AND PayCode = " + QuotedStr(code));
    return rate.isEmpty() ? "0.00" : rate;
}

// Copies blanks too, so an assignment that wasn't found wipes what an earlier one left in the
// line. The rate depends on the line's PayCode, which has to be translated by now.
void describe(CardLine& line, const NamedAssignment& assignment) {
    line.fields[AssignmentID] = assignment.id;
    line.fields[Employee] = assignment.employee;
    line.fields[JobTitle] = assignment.jobTitle;
    line.fields[Customer] = assignment.customer;
    line.fields[Regular] = assignment.regular;
    line.fields[Overtime] = assignment.overtime;
    line.fields[Doubletime] = assignment.doubletime;
    line.fields[AssignmentRate] = rateOf(assignment, line.fields[PayCode]);
}

class TTimecardBatchImportEditCSVForm : public TBaseEditCard {
public:
    explicit TTimecardBatchImportEditCSVForm(CardLine& line) : TBaseEditCard(line) { setWindowTitle("Timecard Import - Edit CSV Item"); }

private:
    QGroupBox& values = group("Time Card", {"New Values", "Original Values"});
    TQORxEdit& pdedAssignmentNumber = value<TQORxEdit>("pdedAssignmentNumber", "Assignment Number", OriginalNumber)
                                          .required()
                                          .lookup([this] { choose(); })
                                          .jump([this] { OpenMaster(TQORContext::Assignment, assignment_.id); })
                                          .onLeave([this] { find(); });
    TQORCombo& pdcmbCollectionFormat = value<TQORCombo>("pdcmbCollectionFormat", "Collection Format", OriginalFormat)
                                           .items({"1 - Quarterly Hours", "2 - Hundredth Hours", "3 - Hours and Minutes"})
                                           .required();
    TQORCombo& pdcbPaycode =
        value<TQORCombo>("pdcbPaycode", "Pay Code", OriginalCode).codes("CodePayBillNoACAFee").required().onChange([this] {
            confirmAssignment();
        });
    TQORNumEdit& pdneTotalHoursWorked =
        value<TQORNumEdit>("pdneTotalHoursWorked", "Total Hours Worked", OriginalHours).decimals(2).required();
    TQORxDate& pddtWeekEndingDate = value<TQORxDate>("pddtWeekEndingDate", "Weekending Date", OriginalWeekEnding).required();
    QGroupBox& confirmation = group("Confirmation  ( Read Only )");
    TQORxEdit& pdedEmployeeName = field<TQORxEdit>("pdedEmployeeName", "Employee").readOnly();
    TQORxEdit& pdeJobTitle = field<TQORxEdit>("pdeJobTitle", "Job Title").readOnly();
    TQORxEdit& pdedCustomerName = field<TQORxEdit>("pdedCustomerName", "Customer").readOnly();
    TQORxEdit& pdeConfirmationPayrate = field<TQORxEdit>("pdeConfirmationPayrate", "Pay Rate").readOnly();
    QGroupBox& optional = group("Optional Fields  ( Read Only )");
    TQORxEdit& pdeLast4SSN = field<TQORxEdit>("pdeLast4SSN", "Last 4 SSN").readOnly();
    TQORxEdit& pdeFirstName = field<TQORxEdit>("pdeFirstName", "First Name").readOnly();
    TQORxEdit& pdeLastName = field<TQORxEdit>("pdeLastName", "Last Name").readOnly();
    TQORxEdit& pdeEmployeeID = field<TQORxEdit>("pdeEmployeeID", "Employee ID").readOnly();
    TQORxEdit& pdePayRate = field<TQORxEdit>("pdePayRate", "Pay Rate").readOnly();

    NamedAssignment assignment_;

    // Number and format are loaded as they stand, the other three from the checked places. Those
    // are empty after a refusal, so a week ending that is no date starts blank here.
    void FormCreate() override {
        const QStringList& now = line_.fields;
        pdedAssignmentNumber.Load(now[Number]);
        pdcmbCollectionFormat.Load(now[Format]);
        pdcbPaycode.Load(now[PayCodeOK]);
        pdneTotalHoursWorked.Load(now[HoursOK]);
        pddtWeekEndingDate.Load(now[WeekEndingOK]);
        for (const auto& [edit, at] : {std::pair{&pdeLast4SSN, LastFour},
                                       {&pdeFirstName, FirstName},
                                       {&pdeLastName, LastName},
                                       {&pdeEmployeeID, EmployeeID},
                                       {&pdePayRate, PayRate}})
            edit->Load(now[at]);
        find();
        FCheckForChanges = true;
    }

    // These tests don't exclude each other. When several values were refused the last call decides
    // the focus: the date goes before the pay code, then come the hours, then the number.
    void FormShow() override {
        if (line_.fields[NumberOK].isEmpty()) pdedAssignmentNumber.FocusEdit();
        if (line_.fields[HoursOK].isEmpty()) pdneTotalHoursWorked.FocusEdit();
        if (line_.fields[PayCodeOK].isEmpty()) pdcbPaycode.FocusEdit();
        if (line_.fields[WeekEndingOK].isEmpty()) pddtWeekEndingDate.FocusEdit();
    }

    // Text that is no whole number gives an empty key, which finds no assignment, and the
    // confirmation goes blank.
    void find() {
        const QString number = WholeNumber(pdedAssignmentNumber.GetEditText());
        assignment_ = AssignmentsNumbered({number}).value(number);
        confirmAssignment();
    }

    void confirmAssignment() {
        pdedEmployeeName.Load(assignment_.employee);
        pdeJobTitle.Load(assignment_.jobTitle);
        pdedCustomerName.Load(assignment_.customer);
        pdeConfirmationPayrate.Load(rateOf(assignment_, pdcbPaycode.GetCDCode()));
    }

    // Starts the search from the names on show; of Acme / Warehouse only Acme is passed as
    // customer. A cancelled choice changes nothing.
    void choose() {
        const auto chosen = Request(
            ChooseAssignment{.search = pdedEmployeeName.GetEditText(), .customer = pdedCustomerName.GetEditText().section(" / ", 0, 0)});
        if (!chosen) return;
        assignment_ = AssignmentOf(chosen->assignment);
        if (!assignment_.number.isEmpty()) pdedAssignmentNumber.SetEditText(assignment_.number);
        confirmAssignment();
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        const QString format = pdcmbCollectionFormat.GetCDCode();
        QString hours = line_.fields[Hours];
        // Tells hours that were refused and left alone from hours that were entered. If 7.35 was
        // refused under format 1 and only the format is changed to 2, hours stays 7.35, which
        // format 2 accepts.
        const bool isGiven = !line_.fields[HoursOK].isEmpty() || pdneTotalHoursWorked.CheckChange();
        if (isGiven) // else the file's, perhaps good in another format: 0 would be imported, and pay nothing
            hours = HoursCollected(format, ShortText(Currency::from(pdneTotalHoursWorked.GetValue())));
        // HoursCollected answers with hours or with a message, and only hours are numeric. 7.20
        // under format 1 gives the message, as 20 is no multiple of 25.
        if (isGiven && !IsNumeric(hours))
            return showError("Hours entered is not valid for the format entered. Please refer to the documentation "
                             "for guidelines.");
        // Number and code are put only when changed, so the line otherwise keeps its own. The code
        // goes in capitals, like the set that Check looks it up in.
        if (pdedAssignmentNumber.CheckChange()) put(Number, pdedAssignmentNumber.GetEditText());
        if (pdcbPaycode.CheckChange()) put(PayCode, pdcbPaycode.GetCDCode().toUpper());
        put(Format, format);
        put(Hours, hours);
        put(WeekEnding, DateText(pddtWeekEndingDate.GetDate()));
        finish();
    }
};

class TTimecardBatchImportCSVForm : public TBaseCardImport {
public:
    TTimecardBatchImportCSVForm()
        : TBaseCardImport({.caption = "Timecard - Import CSV File",
                           .section = "IMPORTCSV",
                           .openFilter = "All Files (*);;CSV / Comma Delimited (*.csv *.CSV)",
                           .chosenFilter = "All Files (*)",
                           .saveFilter = "CSV / Comma Delimited (*.csv);;All Files (*)",
                           .keepsName = true,
                           .imported = "Items Imported    \t\t",
                           .numbers = {"Assignment Number", "Total Hours Worked"}}) {}

private:
    TQORCombo& pdcmbImportFormat =
        field<TQORCombo>("pdcmbImportFormat", "Mapping Profile").codes("IMPORT_TC_PAYCODE_FORMAT").left().onChange([this] {
            CheckAgain();
        });
    using Codes = std::optional<QHash<QString, QString>>; // ours by theirs; none: the file has ours
    Codes codes_;                                         // by which the lines were translated

    void FormCreate() override {
        menu().addItem("Manage Profiles", [this] { manageProfiles(); });
        pdcmbImportFormat.SetItemIndex(0);
        // A path to a file that is no CSV is cut to its folder: C:/cards/week.txt becomes
        // C:/cards/.
        const QFileInfo last(FileAndPath.GetEditText());
        if (last.suffix().toUpper() != "CSV" && !last.isDir()) FileAndPath.Load(last.path() + '/');
    }

    void FormShow() override { pdcmbImportFormat.FocusEdit(); }

    QString profile() const { return pdcmbImportFormat.GetCDCode(); }
    bool isMapped() const { return !profile().isEmpty() && profile() != "0"; }

    void manageProfiles() {
        const QString before = profile();
        EditPayCodeProfiles(before);
        // The old list has to be forgotten before the combo is filled again. The former choice is
        // then looked up by code, as its position may have moved, and the first item is taken if
        // it is gone. The check runs even for the same profile, because its mappings may have been
        // edited.
        forgetLookups("IMPORT_TC_PAYCODE_FORMAT");
        pdcmbImportFormat.FillCombo();
        pdcmbImportFormat.SetItemIndex(std::max(pdcmbImportFormat.IndexOfCode(before), 0));
        CheckAgain();
    }

    Codes profileCodes() const {
        // No mapping differs from an empty one: without a mapping codes pass through, while a
        // profile without rows translates each to nothing.
        if (!isMapped()) return {};
        const ResultSet codes = db1.Query("SELECT RTRIM(LTRIM(UPPER(PayCode_ToMap))), "
                                          "RTRIM(LTRIM(UPPER(Calvane_PayCode))) FROM IMPORT_TC_PAYCODE_MAPPING "
                                          "WHERE Format_ID = " +
                                          profile());
        QHash<QString, QString> ours;
        // Goes from the last row to the first, so that the first one returned wins when a code
        // occurs twice. Reg and REG are the same code here, since the query capitalises both.
        for (int row = codes.rowCount() - 1; row >= 0; --row) ours[codes.value(row, 0)] = codes.value(row, 1);
        return ours;
    }

    // A code the profile doesn't know becomes empty, not itself, and Check then reports it. The
    // keys are in capitals, hence toUpper.
    static QString translated(const QString& theirs, const Codes& codes) {
        return codes ? codes->value(theirs.toUpper()) : theirs.toUpper();
    }

    // Codes that nobody has corrected follow the profile that is chosen now.
    void translate(std::vector<CardLine>& lines) {
        // The exchange stores the new mapping and hands back the old one, by which untouched codes
        // are recognised. If REG was mapped to 01 and is now mapped to 02, a line still on 01
        // becomes 02, while one edited to 05 stays 05.
        const Codes before = std::exchange(codes_, profileCodes());
        for (CardLine& line : lines)
            if (line.fields[PayCode].toUpper() == translated(line.fields[OriginalCode], before))
                line.fields[PayCode] = translated(line.fields[OriginalCode], codes_);
    }

    QStringList Columns() const override {
        return {"Assignment Number", "Collection Format", "Pay Code",      "Total Hours Worked",
                "Weekending Date",   "Employee Name",     "Assignment ID", "Job Title"};
    }

    std::vector<CardLine> Read(const QString& file) override {
        if (QFileInfo(file).suffix().toUpper() != "CSV") throw std::runtime_error((file + " is not a valid CSV file.").toStdString());
        const Sheet sheet = readSeparatedText(file);
        if (!IsMappedFile(sheet))
            throw std::runtime_error(
                ("File failed to import.  Please check that the columns are correct and resubmit." + wrongColumns(sheet)).toStdString());
        // Fresh lines carry the file's own codes. Were an old mapping of REG to 01 still here,
        // translate would meet REG instead of 01, take it for a correction and leave it.
        codes_.reset(); // the check translates them
        std::vector<CardLine> lines;
        for (int row = 1; row < sheet.rowCount(); ++row) {
            if (sheet.rows[row].join(QString()).trimmed().isEmpty()) continue;
            CardLine line{row, QStringList(FieldCount)};
            for (int i = 0; i < sheet.columnCount; ++i) {
                const QString text = sheet.text(i, row).trimmed();
                // The first five columns are stored twice, to work on and as originals. Column 5
                // goes to LastFour + 5 - 4 - 1, which is LastFour itself, and column 9 to PayRate.
                if (i <= WeekEnding)
                    line.fields[i] = line.fields[OriginalNumber + i] = text;
                else
                    line.fields[LastFour + i - WeekEnding - 1] = text;
            }
            lines.push_back(line);
        }
        return lines;
    }

    // Can run many times over the same lines, so it has to accept values that it has itself put in
    // standard form. Translation comes first, since the pay code test and the rate use its result.
    void Check(std::vector<CardLine>& lines) override {
        translate(lines);
        QStringList numbers;
        for (const CardLine& line : lines) numbers.append(line.fields[Number]);
        const auto assignments = AssignmentsNumbered(numbers);
        const QSet<QString> codes = AllPayCodes();
        for (CardLine& line : lines) {
            // Drops the verdicts of an earlier check, which may no longer hold.
            for (int at = Error; at < FieldCount; ++at) line.fields[at].clear();
            QStringList errors;
            // An accepted number is written back in plain form, 0042 as 42; NumberOK stays empty
            // for a refused one.
            const QString number = WholeNumber(line.fields[Number]);
            const NamedAssignment assignment = assignments.value(number);
            if (number.isEmpty())
                errors.append("The assignment number given is not valid.");
            else if (assignment.id.isEmpty())
                errors.append("The assignment number could not be located.");
            else
                line.fields[NumberOK] = line.fields[Number] = number;

            const QString& code = line.fields[PayCode];
            // With a profile and a code in the file, the mapping is missing or leads to an unknown
            // code, so the profile is the place to mend it. Otherwise there is nothing to map.
            if (codes.contains(code))
                line.fields[PayCodeOK] = code;
            else
                errors.append(isMapped() && !line.fields[OriginalCode].isEmpty() ? "Please add the Pay Code to the Mapping Profile."
                                                                                 : "The Pay code could not be located.");
            describe(line, assignment);

            if (const QString problem = checkHours(line); !problem.isEmpty()) errors.append(problem);
            if (InvalidDate(line.fields[WeekEnding]))
                errors.append("The given date is not a valid week ending date.");
            else
                line.fields[WeekEndingOK] = line.fields[WeekEnding] = DateText(DayWorked(line.fields[WeekEnding]));
            // Problems are collected rather than stopping at the first, so the user sees them
            // together. An empty text means none was found.
            line.error = errors.join("\n\r\t");
        }
    }

    static QString checkHours(CardLine& line) {
        const auto hours = PlainCurrency(line.fields[Hours]);
        const QString format = line.fields[Format].trimmed();
        if (!hours) return "The hour amount is not a numeric value.";
        // Has to come before HoursCollected. The remainder of a negative number is negative, and
        // -7.50 would pass the test for quarters, as -50 is divisible by 25.
        if (*hours < Currency{}) return "The hour amount cannot be negative.";
        if (!QStringList{"1", "2", "3"}.contains(format)) return "The COLLECTION FORMAT must be a 1, 2 or 3.";
        const QString collected = HoursCollected(format, ShortText(*hours));
        if (!IsNumeric(collected)) return collected;
        line.fields[HoursOK] = line.fields[Hours] = collected;
        return {};
    }

    bool Edit(CardLine& line) override { return TTimecardBatchImportEditCSVForm(line).ShowModal() == QDialog::Accepted; }

    StagedLine Staged(const CardLine& line) const override {
        // Works on a copy. Under format 3, 7.20 is staged as 7.33 while the line keeps 7.20;
        // otherwise a later check or staging would take the hundredths for minutes and convert
        // them twice.
        QStringList fields = line.fields;
        if (fields[Format].trimmed() == "3") fields[Hours] = HundredthsOfMinutes(fields[Hours]);
        return {.assignment = fields[AssignmentID],
                .payCode = fields[PayCode],
                .units = fields[Hours],
                .weekEnding = fields[WeekEnding],
                .status = "1",
                .fields = fields};
    }

    QString Written(const std::vector<CardLine>& lines) const override {
        // Quotes inside a value are doubled, and a value with a comma or a quote is enclosed, so
        // Doe, Jane stays one column.
        const auto quoted = [](QString value) {
            return value.contains(',') || value.contains('"') ? '"' + value.replace("\"", "\"\"") + '"' : value;
        };
        QString text = MappedFileColumns().join(',') + "\r\n";
        for (const CardLine& line : lines) {
            // translate empties a code that the profile doesn't know. The file's own code is
            // written then, so that saving doesn't lose it.
            const auto either = [&](Place now, Place before) {
                return line.fields[now].isEmpty() ? line.fields[before] : line.fields[now];
            };
            // Five values from Number to WeekEnding and five from LastFour to PayRate, in the
            // order of the heading, so that Read can take the text again.
            QStringList values = {line.fields[Number], line.fields[Format], either(PayCode, OriginalCode), either(Hours, OriginalHours),
                                  line.fields[WeekEnding]};
            values += line.fields.mid(LastFour, PayRate - LastFour + 1);
            for (QString& value : values) value = quoted(value);
            text += values.join(",") + "\r\n";
        }
        return text;
    }
};

} // namespace

void ShowMappedImport() {
    if (g_wq.NewWindow() < 0) return;
    TTimecardBatchImportCSVForm().ShowModal();
}
