/*
 * Builds the controls for a report's parameters and reads their values back as texts. The
 * constructor goes through the parameters in order, and control() makes the right control for each
 * and returns a function that reads it. These readers stand at the same index as their parameters,
 * so values() only has to call them one after another. A second set of functions, by parameter
 * name, gives the wording for asked() where the bare value would mean little to people.
 */
#include "printing/reports/parameters.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_range.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/number_edit.h"
#include "core/dates.h"
#include "core/messages.h"
#include "screens/dialogs/code_trees.h"
#include "screens/lists/lookup_list.h"
#include "screens/requests.h"
#include "terms/requests.h"

#include <QGroupBox>
#include <QLabel>

#include <stdexcept>

namespace {

// What is known about a type of key. An empty list means that no lookup list is named for it, and
// empty keys that the parameter's own table is used.
struct KeyKind {
    const char *type, *name;
    const char* list = ""; // that it is picked from
    const char* keys = ""; // in place of the bare table: these are described
};
constexpr KeyKind keyKinds[] = {{"ASSIGNKEY", "Assignment", "", "ORDERASSIGNMENT-EMPLOYEENAME"},
                                {"CONTACTKEY", "Contact", "CT02"},
                                {"CUSTOMERKEY", "Customer", "CM01"},
                                {"EMPLOYEEKEY", "Employee", "EM02"},
                                {"EVENTKEY", "Event"},
                                {"PASTEMPLOYERKEY", "Past Employer", "EMREF"},
                                {"SKILLKEY", "Skill"},
                                {"TEMPORDERKEY", "Order", "", "ORDERMASTER-DESCRIPTION"},
                                {"VENDORKEY", "Vendor", "AV02"}};

// Ignores case. Null for a type that isn't in the table, which lookUp() still accepts and treats
// as a plain key.
const KeyKind* kindOf(const QString& type) {
    for (const KeyKind& kind : keyKinds)
        if (type.compare(QLatin1String(kind.type), Qt::CaseInsensitive) == 0) return &kind;
    return nullptr;
}

// One skill, or several with "/" between them.
class SkillKeys : public TQORxEditKey {
public:
    using TQORxEditKey::TQORxEditKey;
    // Several skills are accepted as they are; only a single one goes through the check of the
    // base class.
    bool ValidDataValue() const override { return isSeveral() || TQORxEditKey::ValidDataValue(); }
    void SetEditText(const QString& text) override {
        TQORxEditKey::SetEditText(text);
        describeSeveral();
    }
    // Must be called before a text with "/" gets in, because describeSeveral() writes to this
    // label without testing it.
    void DescribeIn(QLabel& label) {
        description_ = &label;
        SetDisplayLabel(&label);
    }

    // A pick replaces a single skill but is added to several: "A1" becomes "C3", while "A1/"
    // becomes "A1/C3" and "A1/B2" becomes "A1/B2/C3". To start a series, the user types the first
    // "/" himself.
    void LookUp() {
        const QString text = GetEditText();
        const auto picked = PickFromTree(CodeTree::Skill, isSeveral() ? QString() : text);
        if (picked) SetEditText(isSeveral() ? text + (text.endsWith('/') ? "" : "/") + picked->code : picked->code);
    }

protected:
    void accept() override {
        TQORxEditKey::accept();
        describeSeveral();
    }

private:
    bool isSeveral() const { return GetEditText().contains('/'); }
    // Called after the base class has done its part, so this text is the one that remains in the
    // label.
    void describeSeveral() {
        if (isSeveral()) description_->setText("Multiple skills selected");
    }
    QLabel* description_ = nullptr;
};

// A number that may be left out.
class OptionalNumber : public TQORNumEdit {
public:
    using TQORNumEdit::TQORNumEdit;
    void Begin(const QString& standard) {
        bool isNumber = false;
        SetValue(standard.toDouble(&isNumber));
        if (!isNumber) line()->clear();
    }
    // Up to 15 digits, since the usual 6 would turn 1234567.5 into 1.23457e+06.
    QString Text() const { return isLeftOut() ? QString() : QString::number(GetValue(), 'g', 15); }

protected:
    // A blank line doesn't reach the base class, so it remains left out.
    void accept() override {
        if (!isLeftOut()) TQORNumEdit::accept();
    }

private:
    bool isLeftOut() const { return line()->text().trimmed().isEmpty(); }
};

// Empty when the user chooses nothing. An assignment key is picked from the assignments, any other
// type from the order history.
QString chosenOrder(const QString& type) {
    const bool isAssignment = type.compare("ASSIGNKEY", Qt::CaseInsensitive) == 0;
    const auto chosen = Request(ChooseOrder{isAssignment ? ChooseOrder::Assignment : ChooseOrder::History});
    return !chosen ? QString() : isAssignment ? chosen->assignment : chosen->order;
}

// An empty one counts as the day before all others.
QString dateText(const QDate& date) { return date.isValid() ? DateText(date) : "12/29/1899"; }

} // namespace

ReportParameters::ReportParameters(const TReportData& report, const ReportCatalogue& catalogue)
    : FormFields(this), parameters_(report.parameters) {
    // Made before the parameters, because dateRange() looks at suppress_ to see whether something
    // already stands above it.
    if (report.canSuppressDetails) {
        TQORCheckbox& box = field<TQORCheckbox>("cbSuppressDetails", "Suppress Details");
        suppress_ = &box;
    }
    for (const TReportParameterData& parameter : report.parameters) {
        readers_.push_back(control(parameter, catalogue));
        // A range waits for its end only until the next parameter. An end that doesn't come right
        // after its start therefore finds no range and makes control() throw.
        if (parameter.type != "DATE_RANGE_START") range_ = nullptr;
    }
    arrange();
}

// Makes the control and returns its reader, which refers to the control itself and so gives what
// it holds at the time of the call. The type DATE_RANGE_END is tested first because it gets no
// control of its own: it reads the second date of the range before it. An unknown control throws.
ReportParameters::Reader ReportParameters::control(const TReportParameterData& parameter, const ReportCatalogue& catalogue) {
    if (parameter.type == "DATE_RANGE_END") {
        if (!range_) throw std::runtime_error("Invalid Parameter.\r\n\r\nAn End Date parameter must follow a Start Date parameter.");
        return [range = range_] { return dateText(range->GetEndDate()); };
    }
    if (parameter.control == "DATE_RANGE") return dateRange(parameter);
    if (parameter.control == "DROP_DOWN") return dropDown(parameter, catalogue);
    if (parameter.control == "LOOK_UP") return lookUp(parameter);
    if (parameter.control == "DATE") {
        TQORxDate& date = ask<TQORxDate>(parameter);
        return [&date] { return dateText(date.GetDate()); };
    }
    if (parameter.control == "INTEGER" || parameter.control == "FLOAT") {
        OptionalNumber& number = ask<OptionalNumber>(parameter);
        parameter.control == "INTEGER" ? number.SetWhole() : number.SetDecimals(2);
        number.Begin(parameter.standard);
        return [&number] { return number.Text(); };
    }
    if (parameter.control == "TEXT") {
        TQORxEdit& text = ask<TQORxEdit>(parameter);
        text.SetEditText(parameter.standard);
        return [&text] { return text.GetEditText().trimmed(); };
    }
    if (parameter.control == "CHECKBOX") {
        TQORCheckbox& box = ask<TQORCheckbox>(parameter);
        const bool inWords = parameter.type.compare("YESNO", Qt::CaseInsensitive) == 0;
        return [&box, inWords] { return QString(inWords ? box.GetChecked() ? "YES" : "NO" : box.GetChecked() ? "1" : "0"); };
    }
    throw std::runtime_error(("Invalid control parameter \"" + parameter.control + '"').toStdString());
}

ReportParameters::Reader ReportParameters::dateRange(const TReportParameterData& parameter) {
    // A range that comes first gives its prompt to the heading of the whole panel instead of
    // opening a group of its own.
    if (readers_.empty() && !suppress_)
        heading_ = parameter.prompt;
    else
        group(parameter.prompt.toUtf8().constData());
    range_ = &widget(("pd" + parameter.name).toLatin1().constData(), new TDateRange);
    group(""); // what follows stands apart
    const bool isStart = parameter.type == "DATE_RANGE_START";
    // The functions copy the pointer, because range_ is cleared or replaced as the constructor
    // goes on.
    inWords_[parameter.name] = [range = range_] {
        const QString from = DateText(range->GetStartDate()), to = DateText(range->GetEndDate());
        return from.isEmpty() && to.isEmpty() ? QString() : from + " - " + to;
    };
    return [range = range_, isStart] { return dateText(isStart ? range->GetStartDate() : range->GetEndDate()); };
}

ReportParameters::Reader ReportParameters::dropDown(const TReportParameterData& parameter, const ReportCatalogue& catalogue) {
    TQORCombo& combo = ask<TQORCombo>(parameter);
    // The two lists run in parallel: the reader takes the code at the index of the chosen item.
    // With showsCode, the code "01" for "Main" appears as "01 - Main".
    QStringList codes, items;
    if (parameter.includesAll) {
        codes.append("(ALL)");
        items.append("(ALL)");
    }
    for (const TCode& code : catalogue.codes(parameter.codes)) {
        codes.append(code.code);
        items.append(parameter.showsCode ? code.code + " - " + code.description : code.description);
    }
    combo.SetItems(items);
    combo.SetRequired(true); // it always says something
    combo.SetItemIndex(0);
    inWords_[parameter.name] = [&combo] { return combo.GetEditText(); };
    // An index outside the list, such as -1, gives an empty text.
    return [&combo, codes] { return codes.value(combo.GetItemIndex()); };
}

// Makes a key field with the lookup that suits its type. A skill is picked from the tree, a kind
// with a list from that list, and an assignment or order through chosenOrder(). An event or an
// unknown type gets no lookup here.
ReportParameters::Reader ReportParameters::lookUp(const TReportParameterData& parameter) {
    const KeyKind* kind = kindOf(parameter.type);
    const QString type = parameter.type, list = kind ? kind->list : "";
    TQORxEditKey* employee = nullptr;
    // This extra field only narrows the list of past employers. It has no reader, so it doesn't
    // appear in values() and the order of the parameters stays intact.
    if (list == "EMREF") { // whose past employers are listed
        TQORxEditKey& whose = field<TQORxEditKey>("pdeZZEmployeeKey", "Employee ID").keyOf("EMPLOYEEMASTER-LASTNAMEFIRST").wide();
        whose.SetLookup([&whose] {
            if (const auto picked = PickRecord({.screen = "EM02"})) whose.SetEditText(picked->id);
        });
        employee = &whose;
    }
    TQORxEditKey* key = nullptr;
    if (type.compare("SKILLKEY", Qt::CaseInsensitive) == 0) {
        SkillKeys& skills = ask<SkillKeys>(parameter);
        skills.SetLookup([&skills] { skills.LookUp(); });
        skills.DescribeIn(widget("lblSkills", new QLabel));
        key = &skills;
    } else {
        TQORxEditKey& one = ask<TQORxEditKey>(parameter);
        key = &one;
        if (!list.isEmpty())
            one.SetLookup([&one, list, employee] {
                // Read when the lookup opens, so it is the employee entered at that moment.
                const QString owner = employee ? employee->GetEditText() : QString();
                if (employee && owner.isEmpty()) return showError("Please select an employee");
                if (const auto picked = PickRecord({.screen = list, .owner = owner})) one.SetEditText(picked->id);
            });
        else if (kind && QLatin1String(kind->type) != "EVENTKEY")
            one.SetLookup([&one, type] {
                if (const QString chosen = chosenOrder(type); !chosen.isEmpty()) one.SetEditText(chosen);
            });
    }
    key->A_QORSColumn = TQORPanel::ColBoth;
    const QString described = kind ? kind->keys : "";
    // The described keys are used only if they belong to the parameter's own table: "ORDERMASTER"
    // becomes "ORDERMASTER-DESCRIPTION", but another table is kept as it is. An empty table also
    // takes the described keys, as every text starts with an empty one.
    key->SetKeyTable(described.startsWith(parameter.codes, Qt::CaseInsensitive) ? described : parameter.codes);
    inWords_[parameter.name] = [key] { return (key->GetEditText() + ' ' + key->KeyDescription()).trimmed(); };
    key->ValidationErrorMessage = kind ? QString("This %1 identifier is not valid. Please enter a valid %1 identifier.").arg(kind->name)
                                       : "Invalid identifier. Please enter a valid identifier.";
    return [key] { return key->GetEditText(); };
}

QStringList ReportParameters::values() const {
    QStringList all;
    for (const Reader& read : readers_) all.append(read());
    return all;
}

// Makes entries such as "Weeks: 12/28/2026 - 01/03/2027" and leaves out empty values and empty
// dates, which dateText() gives as 12/29/1899.
QString ReportParameters::asked() const {
    QStringList all;
    for (std::size_t i = 0; i < parameters_.size(); ++i) {
        const TReportParameterData& parameter = parameters_[i];
        if (parameter.type == "DATE_RANGE_END") continue; // named with its start
        // Parameters without a wording of their own fall back to their reader. This relies on
        // readers_ and parameters_ having the same order and length.
        const QString text = inWords_.value(parameter.name, readers_[i])().trimmed();
        if (parameter.control == "CHECKBOX") { // it says all itself
            if (text == "YES" || text == "1") all.append(parameter.prompt.trimmed());
            continue;
        }
        if (!text.isEmpty() && text != dateText({})) all.append(parameter.prompt.trimmed() + ": " + text);
    }
    return all.join("  ·  ");
}

// False too for a report that doesn't offer the choice, where there is no box.
bool ReportParameters::suppressesDetails() const { return suppress_ && suppress_->GetChecked(); }
