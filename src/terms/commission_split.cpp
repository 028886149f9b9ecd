/*
 * Builds the fields for up to four shares of a commission and keeps them consistent. Choosing a
 * user fetches his branch and makes it required, while a share without a user is emptied by
 * follow. A change of percent renews the displayed total. Refuses applies follow once more to each
 * share before it checks the sum.
 */
#include "terms/commission_split.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/field_button.h"
#include "controls/fields/label.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "core/sql.h"
#include "database/database.h"
#include "terms/rates.h"

#include <QGroupBox>
#include <QPushButton>
#include <string>

CommissionSplit::CommissionSplit(FormFields& form, const char* table)
    : FormPart(form), group(form.group("Commission Setup", {"User", "Branch", "Percent"})),
      shares_{share(form, table, "Recruiter 1", "Recruiter1", "Recruit1"), share(form, table, "Recruiter 2", "Recruiter2", "Recruit2"),
              share(form, table, "Sales 1", "Sales1", "Sales1"), share(form, table, "Sales 2", "Sales2", "Sales2")},
      total_(form.field<TQORLabel>("lblPercentTotal", "Percent Total").notSaved()) {
    QPushButton& reset = form.button("btnResetCommissions", "Reset", [this] { Clear(); });
    reset.setToolTip("Reset the commission setup");
    EnableWith(reset, shares_.front().user);
    for (const Share& one : shares_) {
        // The share is captured by value. It consists of references, so the copy still reaches the
        // same fields.
        one.user.OnChange([this, one] { userChosen(one); });
        one.percent.OnChange([this] { showTotal(); });
    }
}

CommissionSplit::Share CommissionSplit::share(FormFields& form, const char* table, const char* caption, const char* user,
                                              const char* column) {
    // For "Recruit1" this gives Recruit1Branch and Recruit1Pct, used both as field names and as
    // columns.
    const std::string branch = std::string(column) + "Branch", percent = std::string(column) + "Pct";
    return {form.field<TQORCombo>(user, caption, user).table(table).codes("cfg_userprofile"),
            form.field<TQORCombo>(branch.c_str(), "", branch.c_str()).table(table).codes("cfg_branchProfile").beside(),
            form.field<TQORNumEdit>(percent.c_str(), "", percent.c_str()).table(table).decimals(3).beside()};
}

void CommissionSplit::Loaded(const QString&) {
    // Sets just the requirement and doesn't call follow, so loading a record doesn't empty a
    // stored branch or percent.
    for (const Share& one : shares_) one.branch.SetRequired(!one.user.GetCDCode().isEmpty());
    showTotal();
}

void CommissionSplit::Clear() {
    // Clears only the users; follow empties branch and percent, at the latest when Refuses runs.
    for (const Share& one : shares_) one.user.ClearItemIndex();
}

// Who gets nothing has no branch and no percent either.
void CommissionSplit::follow(const Share& share) {
    const bool somebody = !share.user.GetCDCode().isEmpty();
    share.branch.SetRequired(somebody);
    if (somebody) return;
    share.branch.ClearItemIndex();
    share.percent.SetValue(0);
}

void CommissionSplit::userChosen(const Share& share) {
    follow(share);
    if (const QString user = share.user.GetCDCode(); !user.isEmpty())
        share.branch.SetEditText(db1.ExecuteCommand("SELECT Branch_ID FROM CFG_UserProfile WHERE User_ID = " + QuotedStr(user)));
}

void CommissionSplit::showTotal() {
    double total = 0;
    for (const Share& one : shares_) total += one.percent.GetValue();
    total_.Load(QString::number(total, 'f', 3));
}

bool CommissionSplit::Refuses() {
    Currency total;
    bool anybody = false;
    for (const Share& one : shares_) {
        // Has to come before the sum, or the percent of a share without a user would count.
        follow(one);
        anybody = anybody || !one.user.GetCDCode().isEmpty();
        total += Currency::from(one.percent.GetValue());
    }
    // Currency counts in ten-thousandths, so 1000000 is 100.0000. Three shares of 33.333 make
    // 999990 and are refused; with 33.334 as the third the sum fits. Without any user there is
    // nothing to check.
    if (!anybody || total == Currency{1000000}) return false;
    shares_.front().percent.Reject("Commission total must equal 100.000 for the selected users");
    return true;
}

// Members are built in the order of their declaration, so the page is requested before the split
// adds its group.
CommissionPage::CommissionPage(FormFields& form, const char* table)
    : page(form.page("Commissions")), split(form, table),
      isApproved(form.field<TQORCheckbox>("IsCommApproved", "Approved", "IsCommApproved").table(table)) {}
