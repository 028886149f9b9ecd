/*
 * Shows what the database has worked out about an employee's health care: a list with his
 * summaries, and a dialog with the details of one of them. The list passes the employee, the tax
 * group and the combined flag of the chosen row to the dialog. There each field is noted in shown_
 * with its period and column while it is being made, and FormShow() loads them all from the
 * current or the trending row. Neither screen changes these figures.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/sql.h"
#include "database/database.h"
#include "people/employee_form.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"

#include <QAction>
#include <QGroupBox>
#include <QLabel>

#include <array>

namespace {

// What the database has worked out for one company: whether the employee has to be offered health care. The current
// evaluation decides now, the trending one is being measured.
class TfrmEmployeeACADetail : public TBaseOKCancelForm {
public:
    // The three values together select the rows that FormShow() reads.
    TfrmEmployeeACADetail(const EmployeeRef& employee, const QString& taxGroup, bool isCombined)
        : TBaseOKCancelForm("EM40"), employee_(employee), taxGroup_(taxGroup), isCombined_(isCombined) {}

private:
    // The values 0 and 1 also serve as the indexes into row[] in FormShow().
    enum Period { Current, Trending };
    struct Shown {
        TQORPanel* field;
        Period period;
        // Only the pointer is kept, so the column has to be a literal or something else that lives
        // as long as the form.
        const char* column;
    };
    // It has to be declared above the fields, because their initialisers already add to it.
    std::vector<Shown> shown_;

    // Makes a field that can't be edited and notes where its value comes from. A field made in
    // another way has to be loaded by hand in FormShow().
    template <class T>
    Field<T> shown(const char* name, const char* caption, Period period, const char* column) {
        // The local variable hides the method of the same name, hence this->.
        const Field<T> field = this->field<T>(name, caption).readOnly().notSaved();
        shown_.push_back({&static_cast<T&>(field), period, column});
        return field;
    }
    template <class T>
    std::array<T*, 2> both(const char* caption, const char* column) { // a row of the table
        // For "Eligibility_Status" the fields are named Current_Eligibility_Status and
        // Trending_Eligibility_Status. Braces are evaluated from left to right, so the current one
        // is made first and the trending one, without a caption, goes beside it.
        return {&static_cast<T&>(shown<T>((QByteArray("Current_") + column).constData(), caption, Current, column)),
                &static_cast<T&>(shown<T>((QByteArray("Trending_") + column).constData(), "", Trending, column).beside())};
    }

    // The jump uses employee_, which is initialised further down; that works because it isn't read
    // before the user jumps.
    TQORxEditKey& pdeEmployeeID =
        field<TQORxEditKey>("pdeEmployeeID", "Employee ID").keyOf("EMPLOYEEMASTER-NAME").readOnly().notSaved().wide().jump([this] {
            close(); // his master can't be used behind it
            OpenMaster(TQORContext::Employee, employee_.id);
        });
    TQORCombo& pdcmbPRTaxGroupKey =
        field<TQORCombo>("pdcmbPRTaxGroupKey", "Tax Group").codes("PR_TAX_GROUP_ALL_COMBINED").readOnly().notSaved();
    TQORCombo& pdcbClassification = shown<TQORCombo>("pdcbClassification", "ACA Classification", Trending, "ACA_Classification")
                                        .codes("HEALTHCARE_ACA_CLASSIFICATIONS");
    TQORCombo& pdcbAdminStatus =
        shown<TQORCombo>("pdcbAdminStatus", "Administrative Status", Trending, "ACA_Admin_Status").codes("HEALTHCARE_ACA_ADMIN_STATUSES");
    TQORxDate& pdmeHired = shown<TQORxDate>("pdmeHired", "ACA Hire/Rehire Date", Trending, "ACA_Hire_Date");
    TQORxDate& pdmeLastEvaluation = shown<TQORxDate>("pdmeLastEvaluation", "Last Evaluation", Current, "Last_ACA_Eval");
    // This is the same column as in the field above, but from the other row: the current row tells
    // when the last evaluation was, the trending row when the next is due.
    TQORxDate& pdmeEvaluationDue = shown<TQORxDate>("pdmeEvaluationDue", "Evaluation Due", Trending, "Last_ACA_Eval");
    // This isn't in shown_, because it comes from both rows: FormShow() takes the later of their
    // dates.
    TQORxDate& pdmeUpdated = field<TQORxDate>("pdmeUpdated", "Last Updated").readOnly().notSaved();

    QGroupBox& evaluations = group("Evaluations", {"Current", "Trending"});
    std::array<TQORCombo*, 2> eligibility = both<TQORCombo>("Eligibility Status", "Eligibility_Status");
    std::array<TQORxEdit*, 2> hours = both<TQORxEdit>("ACA Eligible Hours", "Eligibility_Hours");
    std::array<TQORxDate*, 2> periods[6] = {
        both<TQORxDate>("Measurement Period Begin", "Measurement_Period_Begin"), both<TQORxDate>("End", "Measurement_Period_End"),
        both<TQORxDate>("Administrative Period Begin", "Admin_Period_Begin"),    both<TQORxDate>("End", "Admin_Period_End"),
        both<TQORxDate>("Stability Period Begin", "Stability_Period_Begin"),     both<TQORxDate>("End", "Stability_Period_End")};
    std::array<TQORCombo*, 2> coverage = both<TQORCombo>("Coverage Status", "Coverage_Status");
    std::array<TQORxDate*, 2> covered[2] = {both<TQORxDate>("Coverage Begin", "Coverage_Date_Begin"),
                                            both<TQORxDate>("End", "Coverage_Date_End")};

    // These three are initialised after the fields, so no initialiser above may read them
    // directly.
    const EmployeeRef employee_;
    const QString taxGroup_;
    const bool isCombined_;

    void FormCreate() override {
        menu().SaveMenu()->setVisible(false); // nothing is changed here
        // both() hands back plain pointers and takes no list of codes, so the codes are set here,
        // before FormShow() loads the values.
        for (TQORCombo* combo : eligibility) combo->SetCodes("HEALTHCARE_ELIGIBILITY_STATUSES");
        for (TQORCombo* combo : coverage) combo->SetCodes("HEALTHCARE_COVERAGE_STATUSES");
    }

    void FormShow() override {
        const ResultSet rows = db1.Query(
            QString("SELECT * FROM HEALTHCARE_EMPLOYEE_SUMMARIES WHERE Employee_ID = %1 AND tax_group = %2 AND IsCombinedTaxGroups = %3")
                .arg(QuotedStr(employee_.id), QuotedStr(taxGroup_), SQLBit(isCombined_)));
        // -1 stands for a period without a row.
        int row[] = {-1, -1};
        // "C" marks the current period and anything else counts as trending. If the trending row
        // comes first and the current one second, row[] becomes {1, 0}. Should a period occur
        // twice, the last row wins.
        for (int i = 0; i < rows.rowCount(); ++i) row[rows.value(i, u"ACA_Report_Period") == u'C' ? Current : Trending] = i;
        // A missing period leaves its fields empty, while the other one is still shown.
        for (const auto& [field, period, column] : shown_)
            field->Load(row[period] < 0 ? QString() : rows.value(row[period], QString::fromLatin1(column)));
        // A null date is less than any valid one, so the first valid date replaces it; without
        // rows it stays null.
        QDate updated;
        for (int i = 0; i < rows.rowCount(); ++i) updated = std::max(updated, QORStrToDate(rows.value(i, u"Modify_Timestamp")));
        pdmeUpdated.SetDate(updated);
        pdeEmployeeID.Load(employee_.id);
        // The combined figures have a code of their own in the list, so the tax group isn't used
        // for them.
        pdcmbPRTaxGroupKey.SelectCode(isCombined_ ? "(CMB)" : taxGroup_);
        setWindowTitle(QString("ACA Details - %1 - %2").arg(isCombined_ ? "Combined" : taxGroup_, employee_.fullName()));
    }
};

// Lists the summaries of one employee; choosing a row opens its details.
class TfrmEmployeeACASummary : public TBaseViewGridForm {
public:
    explicit TfrmEmployeeACASummary(const EmployeeRef& employee) : TBaseViewGridForm("EM39"), employee_(employee) {}
    // The employee is part of the key, which keeps the lists of two employees apart.
    // RegisterHealthCare() puts together the same text.
    QString Key() const override { return GetScreenID() + employee_.id; }

private:
    const EmployeeRef employee_;

    void FormCreate() override {
        menu().MenuItemByCaption("Select")->setText("View");
        viewGridSQL().SetQORSQLProcedure("GRID_vwEmployeeACASummary");
        // The employee never changes in this form, so the parameter is set once and holds for each
        // refresh.
        viewGridSQL().SetQORSQLParameters(QuotedStr(employee_.id));
        viewGridSQL().SetEmptyText("No ACA Healthcare information found for this employee");
        // This has to be static, because the lambda below still uses it after FormCreate() has
        // returned.
        static constexpr RecordAction actions[] = {{26, "View History", "HT03", "", "F6"},
                                                   {24, "Add History", "HT02", "HISTORY", "F7"},
                                                   {25, "Add Quick History", "HT05", "", "Shift+F7"},
                                                   {27, "Add Calendar", "HT02", "TASK", "F8"}};
        SetRowActions([this](QMenu& offers) { AddRecordActions(offers, TQORContext::Employee, actions, [this] { return employee_.id; }); });
        widget("lblNote", new QLabel("(C) = Current and (T) = Trending"));
    }

    void FormShow() override {
        setWindowTitle(QString("Employee ACA Summary - ") + employee_.fullName());
        // The first filling goes the same way as a later refresh.
        mnuRefreshClick();
    }

    void EnableDisable() override {
        menu().OptionsMenu()->setEnabled(true); // they are about the employee, not about a row
    }

    void mnuSelectClick() override {
        // Without a chosen row there are no cells to read, so nothing is opened.
        if (!viewGridSQL().GetRow()) return;
        // The dialog is a temporary that lives until ShowModal() returns, so the list waits for
        // it.
        TfrmEmployeeACADetail(employee_, viewGridSQL().CellText("Tax Group Code"), viewGridSQL().CellText("Is Combined") == u'1')
            .ShowModal();
    }
};

} // namespace

void RegisterHealthCare() {
    const QString screen = "EM39";
    RegisterOpener(screen, [screen](const Opening& opening) {
        // The employee may come as the owner or as the record, and the owner goes first. If both
        // are empty, no screen is opened.
        const QString employee = opening.owner.isEmpty() ? opening.record : opening.owner;
        if (!employee.isEmpty()) ShowScreen<TfrmEmployeeACASummary>(screen + employee, EmployeeRef::Read(employee));
    });
}
