/*
 * Reads the TIMEACT lines of an IIF file, checks and corrects them, and makes staged lines of
 * them. The fields of a line have two parts, indexed by Place: the file's own texts from 0 on, and
 * from Error on what the check has found. Read sets header_ and uses_ by the file's first line;
 * the columns, the check and the edit dialog depend on uses_. Check rebuilds the second part on
 * each call, the dialog writes only to the first, and Staged takes assignment, code, units, date
 * and rates from the second.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/number_edit.h"
#include "core/dates.h"
#include "core/text.h"
#include "database/configuration.h"
#include "platform/workbooks/workbook.h"
#include "screens/records/record_actions.h"
#include "screens/requests.h"
#include "terms/requests.h"
#include "timeslips/imports/edit_card.h"
#include "timeslips/imports/named_assignments.h"
#include "timeslips/imports/time_activity.h"
#include "timeslips/imports/time_sheets.h"

#include <stdexcept>

namespace {

// The first values are column positions in the file, so their order is fixed by its header, and
// Columns() must name them in the same order. Invoice3 is 14; the gap up to 50 keeps the results
// clear of the file's texts.
enum Place {
    // What the file says, by position
    TimeAct,
    Emp,
    Date,
    Job,
    Item,
    Note,
    Proj,
    Duration,
    BillingStatus,
    PItem,
    BItem,
    Reference,
    Invoice1,
    Invoice2,
    Invoice3,
    // What the check has found
    Error = 50,
    ProjectOK,
    PItemOK,
    DurationOK,
    DateOK,
    PayRateOK,
    BillRateOK,
    ReferenceOK,
    AssignmentKey = 61,
    // One more than the last index, thus 62: the length that Check gives to each line.
    FieldCount
};

struct Uses { // of fields that not every office's files fill
    bool payRates = false, billRates = false, invoiceFields = false;
};

class TTimecardBatchImportEditIIFForm : public TBaseEditCard {
public:
    TTimecardBatchImportEditIIFForm(CardLine& line, const Uses& uses) : TBaseEditCard(line), uses_(uses) {
        setWindowTitle("Timecard Import - Edit IIF Item");
    }

private:
    const Uses uses_;
    QGroupBox& values = group("Time Card", {"New Values", "Original Values"});
    TQORxEdit& pdedProject = value<TQORxEdit>("pdedProject", "Assignment Number (PROJECT)", Proj).lookup([this] { choose(); }).jump([this] {
        openAssignment();
    });
    TQORxEdit& pdedEmployeeName = value<TQORxEdit>("pdedEmployeeName", "Employee", Emp);
    TQORxEdit& pdedCustomer = value<TQORxEdit>("pdedCustomer", "Customer (JOB)", Job);
    TQORNumEdit& pdneDuration = value<TQORNumEdit>("pdneDuration", "Units (DURATION)", Duration).decimals(2).required();
    TQORCombo& pdcbPaycode = value<TQORCombo>("pdcbPaycode", "Pay/Bill Code (PITEM)", PItem).codes("CodePayBillNoACAFee").required();
    TQORNumEdit& pdneItem = value<TQORNumEdit>("pdneItem", "Pay Rate (ITEM)", Item).money().required();
    TQORNumEdit& pdneBItem = value<TQORNumEdit>("pdneBItem", "Bill Rate (BITEM)", BItem).money().required();
    TQORxDate& pddtWeekEndingDate = value<TQORxDate>("pddtWeekEndingDate", "Week Ending (DATE)", Date).required();
    TQORxEdit& pdedInvoice1 = value<TQORxEdit>("pdedInvoice1", "Invoice Field 1", Invoice1);
    TQORxEdit& pdedInvoice2 = value<TQORxEdit>("pdedInvoice2", "Invoice Field 2", Invoice2);
    TQORxEdit& pdedInvoice3 = value<TQORxEdit>("pdedInvoice3", "Invoice Field 3", Invoice3);
    QGroupBox& remarks = group("");
    TQORxEdit& pdedNote = field<TQORxEdit>("pdedNote", "Note").wide().readOnly();

    // Stands below the fields, because members are initialized in the order of their declaration
    // and the addresses are taken here. Loading and saving use the same pairs.
    const std::vector<std::pair<TQORxEdit*, int>> texts_{{&pdedProject, Proj},      {&pdedEmployeeName, Emp},  {&pdedCustomer, Job},
                                                         {&pdedInvoice1, Invoice1}, {&pdedInvoice2, Invoice2}, {&pdedInvoice3, Invoice3}};

    // Needs a line that Check has been over, or the indexes from 50 on would not exist. Units,
    // code and date are loaded from the results, so a rejected value comes up empty and, being
    // required, has to be entered anew; the label beside it still shows the text.
    void FormCreate() override {
        const QStringList& now = line_.fields;
        for (const auto& [edit, at] : texts_) edit->Load(now[at]);
        pdedNote.Load(now[Note]);
        pdneDuration.Load(now[DurationOK]);
        pdcbPaycode.Load(now[PItemOK]);
        pdneItem.Load(ShortText(QORStrToFloat(now[Item])));
        pdneBItem.Load(ShortText(QORStrToFloat(now[BItem])));
        pddtWeekEndingDate.Load(now[DateOK]);
        offer("pdneItem", uses_.payRates);
        offer("pdneBItem", uses_.billRates);
        for (const char* name : {"pdedInvoice1", "pdedInvoice2", "pdedInvoice3"}) offer(name, uses_.invoiceFields);
    }

    void offer(const char* name, bool isUsed) {
        // Hides the label that value() has made under the same name plus "Before" together with
        // its field.
        for (const QString& each : {QString(name), QString(name) + "Before"}) fieldNamed(each)->setVisible(isUsed);
    }

    // These are separate tests, so the last one that applies gets the cursor. With both the code
    // and the date missing it ends up in the date.
    void FormShow() override {
        if (line_.fields[AssignmentKey].isEmpty()) pdedEmployeeName.FocusEdit();
        if (line_.fields[DurationOK].isEmpty()) pdneDuration.FocusEdit();
        if (line_.fields[PItemOK].isEmpty()) pdcbPaycode.FocusEdit();
        if (line_.fields[DateOK].isEmpty()) pddtWeekEndingDate.FocusEdit();
    }

    void choose() {
        const auto chosen = Request(ChooseAssignment{.search = pdedEmployeeName.GetEditText(), .customer = pdedCustomer.GetEditText()});
        if (!chosen) return;
        // An assignment without a number leaves the project field as it was, and an empty name
        // leaves the employee; the customer is replaced either way.
        const QString number = AssignmentOf(chosen->assignment).number;
        if (!number.isEmpty()) pdedProject.SetEditText(number);
        pdedCustomer.SetEditText(chosen->customer);
        if (!chosen->name.isEmpty()) pdedEmployeeName.SetEditText(chosen->name);
    }

    void openAssignment() {
        const QString number = WholeNumber(pdedProject.GetEditText());
        // An unknown number gives an empty entry, whose id is empty, and nothing is opened.
        const QString id = AssignmentsNumbered({number}).value(number).id;
        if (!id.isEmpty()) OpenMaster(TQORContext::Assignment, id);
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        for (const auto& [edit, at] : texts_)
            if (edit->CheckChange()) put(at, edit->GetEditText());
        // In capitals, as Check compares it with the known codes.
        if (pdcbPaycode.CheckChange()) put(PItem, pdcbPaycode.GetCDCode().toUpper());
        if (pdneItem.CheckChange()) put(Item, ShortText(Currency::from(pdneItem.GetValue())));
        if (pdneBItem.CheckChange()) put(BItem, ShortText(Currency::from(pdneBItem.GetValue())));
        if (pdneDuration.CheckChange())
            put(Duration, ShortText(Currency::from(pdneDuration.GetValue()))); // else it may be wrong still, not 0
        // Written without asking for a change: Check has already stored a valid date in the form
        // that DateText gives, so put() finds an untouched one equal and ignores it.
        put(Date, DateText(pddtWeekEndingDate.GetDate()));
        finish();
    }
};

class TTimecardBatchImportForm : public TBaseCardImport {
public:
    TTimecardBatchImportForm()
        : TBaseCardImport({.caption = "Timecard - Import File",
                           .section = "IMPORTIIF",
                           .openFilter = "Intuit Interchange Format (*.iif);;Text Files (*.txt);;Excel Files (*.xls "
                                         "*.xlsx);;All Files (*);;IIF and Text Files (*.iif *.txt)",
                           .chosenFilter = "All Files (*)",
                           .saveFilter = "IIF Files (*.iif *.IIF);;All Files (*)",
                           .keepsName = false,
                           .imported = "Items Imported    \t",
                           .numbers = {"Item", "Project", "Duration", "BITEM"}}) {}

private:
    // Must stand before uses_, which starts as a copy of it. The invoice fields are left out and
    // so remain false.
    const Uses usual_{db1.Config(Key::IsItemPayRate), db1.Config(Key::IsItemBillRate)};
    Uses uses_ = usual_; // by the file that is listed
    const bool FUseZeroItemForRate = db1.Config(Key::UseZeroItemPayRate), FUseZeroBItemForBillRate = db1.Config(Key::UseZeroItemBillRate);
    QString header_; // of the file

    QStringList Columns() const override {
        const QStringList usual = {"TIMEACT", "Emp",      "Date",          "Job",   "Item", "Note",
                                   "Project", "Duration", "BillingStatus", "PITEM", "BITEM"};
        return uses_.invoiceFields ? usual + QStringList{"REFERENCE", "INVOICE 1", "INVOICE 2", "INVOICE 3"} : usual;
    }

    std::vector<CardLine> Read(const QString& given) override {
        const QString path = ConvertTimeSheet(given);
        // No path gives an empty list and no error message. header_ and uses_ then keep their
        // former values, which does no harm to saving, as the menu item is off without lines.
        if (path.isEmpty()) return {};
        const QStringList texts = readTextLines(path);
        header_ = texts.first();
        // Both header tests look only at the beginning, so further columns may follow. A file with
        // the longer header uses rates and invoice fields whatever the configuration says; others
        // go by the configuration.
        if (!header_.toUpper().startsWith(InterchangeHeader(10)))
            throw std::runtime_error((path + " is not in a recognized IIF format.").toStdString());
        uses_ = header_.toUpper().startsWith(InterchangeHeader(16)) ? Uses{true, true, true} : usual_;
        if (path != given) inform("This file was converted to the standard IIF format.\rThe converted filename is\r\r" + path + '.');

        std::vector<CardLine> lines;
        for (int i = 0; i < texts.size(); ++i)
            if (texts[i].left(7).toUpper() == "TIMEACT") lines.push_back({i + 1, InterchangeFields(texts[i])});
        return lines;
    }

    void Check(std::vector<CardLine>& lines) override {
        QStringList numbers;
        // value() and not an index, since a line fresh from the file may be shorter than this
        // column.
        for (const CardLine& line : lines) numbers.append(line.fields.value(Proj));
        const auto assignments = AssignmentsNumbered(numbers);
        const QSet<QString> codes = AllPayCodes();
        for (CardLine& line : lines) {
            // Pads short lines, so that the indexing below stays within bounds. The results are
            // then emptied, else an accepted value from an earlier check would outlive an edit
            // that made it wrong.
            line.fields.resize(FieldCount);
            for (int at = Error; at < FieldCount; ++at) line.fields[at].clear();
            line.error.clear();
            // Each check below may replace the error of the one before, so a line shows the last
            // one found. With an unknown code and negative units the message is about DURATION.
            // Only the billing status gives way to an earlier error.
            checkAssignment(line, assignments);
            line.fields[PItem] = line.fields[PItem].trimmed().toUpper();
            if (codes.contains(line.fields[PItem]))
                line.fields[PItemOK] = line.fields[PItem];
            else
                line.error = "The Pay/Bill code in PITEM could not be located.";
            checkAmount(line, Duration, DurationOK, "value in DURATION");
            // A valid date is normalized in its own column, too; an invalid one keeps its text for
            // the user to see.
            if (InvalidDate(line.fields[Date]))
                line.error = "The value in DATE is not a valid date.";
            else
                line.fields[DateOK] = line.fields[Date] = DateText(DayWorked(line.fields[Date]));
            // A rate that is not in use is not checked: nonsense there doesn't stop the line, and
            // its result stays empty.
            if (uses_.payRates) checkAmount(line, Item, PayRateOK, "pay rate value in ITEM");
            if (uses_.billRates) checkAmount(line, BItem, BillRateOK, "bill rate value in BITEM");
            if (uses_.invoiceFields) checkInvoiceFields(line);
            bool isStatus = false;
            // An empty status fails as well, because toInt finds no number in it.
            line.fields[BillingStatus].toInt(&isStatus);
            if (!isStatus && line.error.isEmpty()) line.error = "The value in BILLINGSTATUS is not a number.";
            line.fields[Error] = line.error;
        }
    }

    // Leaves the text in PROJECT alone and stores the cleaned number and the assignment's id as
    // results. Unless both are found, the id stays empty, and the edit dialog goes by that.
    static void checkAssignment(CardLine& line, const QHash<QString, NamedAssignment>& assignments) {
        const QString number = WholeNumber(line.fields[Proj]);
        if (number.isEmpty()) {
            line.error = "The value in PROJECT is not an assignment number.";
        } else if (const auto found = assignments.find(number); found != assignments.end()) {
            line.fields[ProjectOK] = number;
            line.fields[AssignmentKey] = found->id;
        } else {
            line.error = "The assignment number in PROJECT could not be located.";
        }
    }

    // Units must be there; a rate that is missing is 0.
    static void checkAmount(CardLine& line, Place from, Place to, const char* what) {
        // A reference, so the text in the file's column is normalized in place. An empty ITEM
        // becomes "0" and is accepted as such; empty DURATION is not filled in. Zero passes for
        // units, too, as only less than zero is refused.
        QString& text = line.fields[from];
        if (from != Duration && text.trimmed().isEmpty()) text = "0";
        const auto amount = PlainCurrency(text);
        if (amount) text = ShortText(*amount);
        if (!amount)
            line.error = QString("The %1 is not a numeric value.").arg(what);
        else if (*amount < Currency{})
            line.error = QString("The %1 cannot be negative.").arg(what);
        else
            line.fields[to] = text;
    }

    // The server would refuse all batches because of one of them.
    static void checkInvoiceFields(CardLine& line) {
        line.fields[ReferenceOK] = line.fields[Reference];
        // The limits are inclusive: 15 characters in an invoice field pass, 16 don't. The header
        // is split into its column names, which works because Place counts the same columns.
        for (const auto& [at, most] : {std::pair{Reference, 50}, {Invoice1, 15}, {Invoice2, 15}, {Invoice3, 15}})
            if (line.fields[at].size() > most)
                line.error = QString("The value in %1 is longer than %2 characters.").arg(InterchangeHeader(16).split('\t')[at]).arg(most);
    }

    // The dialog works on the line itself and is accepted only after a real change, so an
    // unchanged line costs no new check.
    bool Edit(CardLine& line) override { return TTimecardBatchImportEditIIFForm(line, uses_).ShowModal() == QDialog::Accepted; }

    StagedLine Staged(const CardLine& line) const override {
        // A rate of "0" goes out as an empty text unless the office has set that zero counts. A
        // missing ITEM, which checkAmount turned into "0", is therefore treated like a zero that
        // was written there. The comparison relies on the form that ShortText gives.
        const auto rate = [&](Place field, bool zeroCounts) {
            const QString& text = line.fields[field];
            return text == "0" && !zeroCounts ? QString() : text;
        };
        return {.assignment = line.fields[AssignmentKey],
                .payCode = line.fields[PItemOK],
                .units = line.fields[DurationOK],
                .weekEnding = line.fields[DateOK],
                .status = QString::number(line.fields[BillingStatus].toInt()),
                .payRate = rate(PayRateOK, FUseZeroItemForRate),
                .billRate = rate(BillRateOK, FUseZeroBItemForBillRate),
                .reference = line.fields[ReferenceOK],
                .fields = line.fields};
    }

    // Puts the header back first, because Read refuses a file without it. Rows that were not
    // TIMEACT are not written, so line numbers can differ when the file is read again. The results
    // go along behind the file's own columns, and Check clears them on the next reading.
    QString Written(const std::vector<CardLine>& lines) const override {
        QString text = header_ + "\r\n";
        for (const CardLine& line : lines) text += line.fields.join('\t') + "\r\n";
        return text;
    }
};

} // namespace

void ShowInterchangeImport() {
    if (g_wq.NewWindow() < 0) return;
    // The form is a temporary that lives until ShowModal returns, so each import starts with fresh
    // configuration values and an empty list.
    TTimecardBatchImportForm().ShowModal();
}
