/*
 * Shows the pending deductions of the slip's employee on a page of the slip form, and lets them be
 * added, edited and deleted from the side menu. The page keeps no copy of the slip: each action
 * asks the callback for batch, employee and week, so it works with what the form holds at that
 * moment. AddTo must run before Enable, which uses the menu actions that AddTo creates. After a
 * successful change the page is opened and its list read again.
 */
#include "timeslips/entry/deductions_page.h"

#include "controls/form/form_fields.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "controls/widgets/when_seen.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "timeslips/entry/pending_deduction.h"

#include <QAction>

DeductionsPage::DeductionsPage(FormFields& form, std::function<Slip()> slip, std::function<void()> chooseEmployee)
    : form_(form), slip_(std::move(slip)), chooseEmployee_(std::move(chooseEmployee)), page_(form.page("Deductions")),
      list_(form.widget("gridDeductions", new TQORGridSQL("GRID_AIM_DEDUCTION_PENDING"))), seen_(*new WhenSeen(list_, [this] { read(); })) {
    list_.SetEmptyText("Nothing will be deducted");
    QObject::connect(&list_, &TQORGridSQL::clicked, &list_, [this] { Enable(); });
    // Goes through the menu action, because a disabled action ignores trigger; a double click
    // can't edit what the menu forbids.
    QObject::connect(&list_, &TQORGridSQL::doubleClicked, &list_, handler([this] { edit_->trigger(); }));
}

void DeductionsPage::AddTo(TQORSmoothMenu& menu, bool mayAdd, bool mayChange) {
    mayChange_ = mayChange;
    // An empty row key stands for a new deduction all the way down to the stored procedure.
    menu.addItem("Add Deduction", [this] { edit({}); })->setEnabled(mayAdd);
    edit_ = menu.addItem("Edit Deduction", [this] { edit(selected()); });
    delete_ = menu.addItem("Delete<br>Deduction", [this] { remove(); });
}

void DeductionsPage::Refresh() { seen_.Refresh(); }

void DeductionsPage::Enable() {
    const Slip slip = slip_();
    form_.showPage(page_, !slip.employee.isEmpty() && slip.weekEnding.isValid());
    // The row commands need the right to change, a list in sight and at least one row. While
    // another page is open they are off, since they would act on a row that nobody sees.
    const bool any = mayChange_ && list_.isVisible() && list_.GetRowCount() > 0;
    edit_->setEnabled(any);
    delete_->setEnabled(any);
}

void DeductionsPage::read() {
    const Slip slip = slip_();
    list_.RefreshSQL(QString::number(slip.batch) + ", " + QuotedStr(slip.employee));
    Enable();
}

void DeductionsPage::changed() {
    form_.openPage("Deductions");
    read();
}

QString DeductionsPage::selected() const { return list_.CellText("Row Key"); }

void DeductionsPage::edit(const QString& row) {
    const Slip slip = slip_();
    // Only starts the choice of an employee. The deduction isn't resumed afterwards, so the
    // command has to be given again.
    if (slip.employee.isEmpty()) return chooseEmployee_();
    if (EditPendingDeduction({slip.employee, slip.batch, DateText(slip.weekEnding), row})) changed();
}

void DeductionsPage::remove() {
    if (!confirm(QString("Delete deduction %1 for %2?").arg(list_.CellText("Deduction"), list_.CellText("Amount")))) return;
    // Called without values, which means deletion. On a refusal the user has been told already and
    // the list stays as it was.
    if (ChangeDeduction(slip_().batch, selected())) changed();
}
