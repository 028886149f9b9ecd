/*
 * Makes two changes to the payroll data of many employees at once: it sets their ACA
 * classification, or brings their balance in a benefits plan back to zero. Each function first
 * asks for what it needs in a small dialog and does nothing if that is cancelled.
 */
#include "matching/benefits/changes.h"

#include "core/sql.h"
#include "database/database.h"
#include "database/record_facts.h"
#include "matching/benefits/plan_fields.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/record_use.h"

namespace {

// OK gets through only when no required field is empty, so the functions below can use the chosen
// values without checking them.
class PayrollQuestion : public TBaseOKCancelForm {
protected:
    explicit PayrollQuestion(const char* title) { setWindowTitle(title); }
    void bSaveClick() override {
        if (!MissingRequired()) TBaseOKCancelForm::bSaveClick();
    }
};

class TfrmZentraMATCHGetACAClassification : public PayrollQuestion {
public:
    TfrmZentraMATCHGetACAClassification() : PayrollQuestion("ZentraMatch Choose ACA Classification") {}
    TQORCombo& pdcmbACAClassification =
        field<TQORCombo>("pdcmbACAClassification", "ACA Classification").codes("HEALTHCARE_ACA_CLASSIFICATIONS").required().wide();
};

class TfrmZMGetBenefitsPlan : public PayrollQuestion {
public:
    TfrmZMGetBenefitsPlan() : PayrollQuestion("Get Benefits Plan") {}
    PlanFields plan{*this};
    TQORCombo& pdcmbBranch = field<TQORCombo>("pdcmbBranch", "Branch").codes("cfg_branchProfile").required().left();
};

} // namespace

void UpdateACAClassification(const QStringList& employees) {
    TfrmZentraMATCHGetACAClassification chosen;
    // Whether somebody works on these employees is checked after the dialog, just before the
    // update, as time passes while it is open.
    if (chosen.ShowModal() != QDialog::Accepted || !NobodyWorksOn(TQORContext::Employee, employees)) return;
    db1.Execute(QString("UPDATE EmployeePRMaster SET aca_classification = %1 WHERE Employee_ID IN (%2)")
                    .arg(chosen.pdcmbACAClassification.GetSQLText(), BuildSQLInList(employees)));
}

// One more entry for each who has hours left takes them away; the earlier ones stay as they are.
void ResetEligibility(const QStringList& employees) {
    TfrmZMGetBenefitsPlan chosen;
    if (chosen.ShowModal() != QDialog::Accepted) return;
    // The tax group isn't asked for but follows from the branch.
    const QString taxGroup = QuotedStr(PRTaxGroupKeyFromBranchID(chosen.pdcmbBranch.GetCDCode())), branch = chosen.pdcmbBranch.GetSQLText(),
                  type = chosen.plan.type.GetSQLText(), code = chosen.plan.code.GetSQLText();
    // The new entries and the totals made from them must be stored together.
    Transaction transaction;
    // Sums of 30 earned and 10 unearned get an entry of -30 and -10, so both come to 0. A second
    // run then finds nothing above 0 and adds no entry.
    db1.Execute(QString("INSERT INTO PRVACSIC (EMPLOYEEKEY, PRTAXGROUPKEY, BRANCHKEY, PLANTYPE, PLANCODE, SOURCE, EARNEDAMOUNT, "
                        "UNEARNEDAMOUNT, PRHISTORYKEY, EARNINGSDATE, ENTRYDATE, COMMENT) "
                        "SELECT EMPLOYEEKEY, %1, %2, %3, %4, 'RESET', -EARNED, -UNEARNED, PRHISTKEY, CONVERT(date, GETDATE()), "
                        "GETDATE(), 'Adjusting Balance' "
                        "FROM (SELECT EMPLOYEEKEY, MAX(PRHISTORYKEY) PRHISTKEY, SUM(EARNEDAMOUNT) EARNED, SUM(UNEARNEDAMOUNT) "
                        "UNEARNED FROM PRVACSIC WHERE EMPLOYEEKEY IN (%5) AND PRTAXGROUPKEY = %1 AND BRANCHKEY = %2 AND "
                        "PLANTYPE = %3 AND PLANCODE = %4 GROUP BY EMPLOYEEKEY) SUB WHERE EARNED > 0 OR UNEARNED > 0")
                    .arg(taxGroup, branch, type, code, BuildSQLInList(employees)));
    // The totals are renewed for each employee given, including those who got no entry.
    for (const QString& employee : employees) db1.Execute("EXECUTE PR_UPDATE_TOTALS 'S', " + QuotedStr(employee) + ", 0");
    transaction.commit();
}
