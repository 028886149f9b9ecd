/*
 * Lets the user enter, change or delete the criteria of two extra searches of a match, kept as one
 * row per match in a table for each search. SpecialSearch does the work for both forms: it loads
 * the row, proposes values when there is none, and on saving replaces the row by one built from
 * the form's fields. The two classes derived from it add their fields and texts, and the functions
 * at the end open them.
 */
#include "matching/benefits/special_searches.h"

#include "controls/fields/date_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "matching/benefits/plan_fields.h"
#include "screens/forms/dialog_form.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QLabel>

namespace {

// A match has one row of each, or none.
class SpecialSearch : public TBaseOKCancelForm {
protected:
    SpecialSearch(const QString& match, const char* table, const char* name, const char* explanation)
        : match_(match), table_(table), name_(name) {
        setTable(table);
        auto& text = widget("lblInstruction", new QLabel(explanation));
        text.setWordWrap(true);
    }
    QString ofMatch() const { return "ZentraMATCHKey = " + QuotedStr(match_); }

    void FormCreate() override {
        // reject() ends the form without going through bSaveClick, so the values that still stand
        // in its fields aren't written back.
        QAction* remove = menu().addItem("Delete Criteria", [this] {
            db1.Execute(QString("DELETE FROM %1 WHERE %2").arg(table_, ofMatch()));
            inform(name_ + " Search Criteria removed.");
            reject();
        });
        // GetFields tells whether there was a row. Without one there is nothing to delete, and
        // Propose may fill in start values; a kept row is shown as it was saved.
        const bool isKept = GetFields(SelectStatement(table_, ofMatch()));
        remove->setEnabled(isKept);
        if (!isKept) Propose();
    }
    void FormShow() override { setWindowTitle("ZentraMATCH - " + name_ + " Search"); }
    virtual void Propose() {}

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        const WaitCursor wait;
        QStringList columns{"ZentraMATCHKey"}, values{QuotedStr(match_)};
        // A column and its value are added in the same pass, so the two lists stay equally long
        // and in the same order for the INSERT.
        for (const TQORPanel* field : fields()) {
            columns += field->A_QORTColumn;
            values += field->GetSQLText();
        }
        Transaction transaction;
        // Deleting first lets the same code serve a new and an existing row. Both statements
        // belong in one transaction, or a failing INSERT would cost the user his old criteria.
        db1.Execute(QString("DELETE FROM %1 WHERE %2").arg(table_, ofMatch()));
        // The texts go into one arg() call, which fills the places in a single pass: a %1 inside a
        // value stays as it is.
        db1.Execute(QString("INSERT INTO %1 (%2) VALUES (%3)").arg(table_, columns.join(", "), values.join(", ")));
        transaction.commit();
        TBaseOKCancelForm::bSaveClick();
    }

private:
    const QString match_, table_, name_;
};

class TfrmZMACAWaitingPeriodSearch : public SpecialSearch {
public:
    explicit TfrmZMACAWaitingPeriodSearch(const QString& match)
        : SpecialSearch(match, "ZMCriteriaACAWaitingPeriodSearch", "ACA Waiting Period",
                        "Search for employees who have worked less than a defined number of hours within a defined "
                        "number of weeks from their ACA Hire Date.") {}

private:
    TQORCombo& pdcmbPRTaxGroupKey =
        field<TQORCombo>("pdcmbPRTaxGroupKey", "Tax Group", "PRTaxGroupKey").codes("PR_TAX_GROUP").required().wide();
    TQORCombo& pdcmbACAClassification = field<TQORCombo>("pdcmbACAClassification", "ACA Classification", "ACAClassification")
                                            .codes("HEALTHCARE_ACA_CLASSIFICATIONS")
                                            .required()
                                            .wide();
    TQORxDate& hiredFrom = field<TQORxDate>("pdeLower", "ACA Hire Date Range", "ACAHireDateRangeLower").left();
    TQORxDate& hiredTo = field<TQORxDate>("pdeUpper", "to", "ACAHireDateRangeUpper").beside();
    TQORNumEdit& pdNumOfHours = field<TQORNumEdit>("pdNumOfHours", "Number of Hours", "NumOfHours").decimals(2).required().left();
    TQORNumEdit& pdNumOfWeeks = field<TQORNumEdit>("pdNumOfWeeks", "Number of Weeks", "NumOfWeeks").whole().required().left();

    // The index counts from zero: this is the second classification in the list.
    void Propose() override { pdcmbACAClassification.SetItemIndex(1); }
};

class TfrmZMEligibilityReportSearch : public SpecialSearch {
public:
    explicit TfrmZMEligibilityReportSearch(const QString& match)
        : SpecialSearch(match, "ZMCriteriaEligibilityReportSearch", "Eligibility Report",
                        "Search for unassigned employees with a given benefit plan with a given balance whose last "
                        "assignment ended more than the number of days given from today.") {}

private:
    // Declared first, so type and code are made before the other fields. Its handler for the type
    // holds its address, so it must stay where it is and not be copied.
    PlanFields plan{*this};
    TQORCombo& cmbBranchKey = field<TQORCombo>("cmbBranchKey", "Branch", "BranchKey").codes("CFG_BranchProfile").required().left();
    TQORNumEdit& pdNumOfDays = field<TQORNumEdit>("pdNumOfDays", "Number of Days", "NumOfDays").whole().required().left();
    TQORCombo& pdcmbBalanceCondition =
        field<TQORCombo>("pdcmbBalanceCondition", "Balance", "BalanceCondition").items({"=", "<", "<=", ">", ">="}).required().left();
    TQORNumEdit& pdnumBalance = field<TQORNumEdit>("pdnumBalance", "", "Balance").whole().required().beside();
};

} // namespace

void AskWaitingPeriod(const QString& match) { TfrmZMACAWaitingPeriodSearch(match).ShowModal(); }
void AskEligibilityReport(const QString& match) { TfrmZMEligibilityReportSearch(match).ShowModal(); }
