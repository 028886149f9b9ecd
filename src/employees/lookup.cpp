/*
 * Builds the employee search list with its menus for mailing, texting and copying addresses, and
 * keeps it in step with records saved elsewhere. The generic list does the searching; kind() gives
 * it the texts and the action table, whose entries come back as calls to this form's methods. The
 * ticks in the grid are the shared state: the select-all actions set them, send() and
 * copySelected() read them. RefreshEmployeeLookup comes from outside and does nothing unless an
 * open lookup is found.
 */
#include "employees/lookup.h"

#include "controls/widgets/side_menu.h"
#include "employees/master.h"
#include "employees/row_actions.h"
#include "screens/lists/lookup_list.h"
#include "screens/mailing.h"
#include "screens/records/record_actions.h"

#include <QAction>
#include <QClipboard>
#include <QGuiApplication>
#include <QLineEdit>
#include <QMenu>

namespace {

const QString lookupID = "EM02";
const QString emailTick = "Email ?", smsTick = "SMS ?";

class TfrmEmpLookUp : public TvwL {
public:
    // kind() is static because it is called here, before the form itself exists.
    TfrmEmpLookUp() : TvwL(kind(), {.screen = lookupID}) {}

    void RefreshFor(bool always, const QString& id, const QString& firstName, const QString& lastName);

protected:
    void FormCreate() override;
    void fillRowMenu(QMenu& menu) override;

private:
    static const LookupKind& kind();

    // Who is ticked, and what goes with each of them: an address, a name.
    void send(const char* screen, const QString& tick, const char* with);
    void emailSelected() { send("EMAIL", emailTick, "Email Address"); }
    void smsSelected() { send("SMS", smsTick, "SMS Address"); }
    void tempBuddySelected();
    void copyOne() {
        copyAddress();
        ActionDone(false);
    }
    void copySelected();
    void tickForSMS() { viewGridSQL().SetCheckbox(smsTick, true); }
    void untickForSMS() { viewGridSQL().SetCheckbox(smsTick, false); }
    void viewResumeStatus();
    void viewHealthCare() { DoRecordAction(TQORContext::Employee, RowKey(), 19); }

    QString proposed_; // by itself, for somebody new
};

// The list that other screens pick from, with all that one does with employees.
const LookupKind& TfrmEmpLookUp::kind() {
    using Run = void (TvwL::*)();
    // Run turns a pointer to a method of this form into one of its base, which C++ allows as long
    // as the object it is called on really is a TfrmEmpLookUp. The methods of TvwL need no cast.
    static constexpr ListAction actions[] = {
        {"Copy Email Address To Clipboard", Run(&TfrmEmpLookUp::copyOne)},
        {"Copy All Selected Email Address To Clipboard", Run(&TfrmEmpLookUp::copySelected)},
        {"View Resume Status", Run(&TfrmEmpLookUp::viewResumeStatus), "RESUMESTATUS"},
        {"ACA Details", Run(&TfrmEmpLookUp::viewHealthCare), "EM39", "EM39"},
        {"Select All for Email", &TvwL::tickForEmail},
        {"Unselect All for Email", &TvwL::untickForEmail},
        {"Select All for SMS", Run(&TfrmEmpLookUp::tickForSMS)},
        {"Unselect All for SMS", Run(&TfrmEmpLookUp::untickForSMS)},
        {"EMail Selected", Run(&TfrmEmpLookUp::emailSelected), "EMAIL", "", ListAction::Side},
        {"SMS Selected", Run(&TfrmEmpLookUp::smsSelected), "SMS", "", ListAction::Side},
        {"Send to TempBuddy Selected", Run(&TfrmEmpLookUp::tempBuddySelected), "TEMPBUDDY", "", ListAction::Side},
    };
    // A copy is changed, so the entry that FindLookupKind points to keeps its own label and
    // actions. The copy is made once, at the first call, and the entry for lookupID must exist by
    // then.
    static const LookupKind all = [] {
        LookupKind kind = *FindLookupKind(lookupID);
        kind.label = "S&earch";
        kind.actions = actions;
        kind.found[0] = "employee matched your search";
        kind.found[1] = "employees matched your search";
        return kind;
    }();
    return all;
}

void TfrmEmpLookUp::FormCreate() {
    ShowChangesOf("EmployeePRMaster"); // who is on the payroll has a payroll inquiry
    // The item is found by its old caption, so this comes before the renaming.
    QAction* add = menu().MenuItemByCaption("New");
    add->setText("Add");
    const auto offer = [&](const char* caption, bool allowed, std::function<void()> onClick) {
        menu().addSubItem(add, QString::fromUtf8(caption), std::move(onClick))->setEnabled(allowed);
    };
    offer("Add", MayAdd("EN02"), [this] { mnuNewClick(); });
    offer("Add - Directed", QORSecurityManager.HasFullObjectSecurity("EM01-DIRECTEDADD"), [] { LoadDirectedAdd(); });
    offer("Add - Résumé Import", MayAdd("EM35"), [] { OpenScreen({.screen = "EM35"}); });
}

void TfrmEmpLookUp::fillRowMenu(QMenu& menu) {
    TvwL::fillRowMenu(menu);
    // The base has to fill the menu first, since this greys entries that are already in it.
    GreyEmployeeActions(menu, viewGridSQL().CellText("Status"), viewGridSQL().CellText("Payroll") != "0");
    for (const auto& [address, way] : {std::pair{"Email Address", "email"}, std::pair{"SMS Address", "sms"}}) {
        const auto has = [&, address = address](int row) { return !viewGridSQL().CellText(QLatin1String(address), row).isEmpty(); };
        // Rows count from 1, so 0 is left over when nobody has an address, and also when the list
        // is empty. With three rows and an address in the second only, the search goes from 3 to 2
        // and stops, and both entries stay usable.
        int row = viewGridSQL().GetRowCount();
        while (row > 0 && !has(row)) --row;
        for (const char* action : {"select all for ", "unselect all for "})
            if (row == 0) GreyAction(menu, QByteArray(action).append(way).constData()); // nobody can be reached that way
    }
}

void TfrmEmpLookUp::send(const char* screen, const QString& tick, const char* with) {
    if (!WriteToTicked(viewGridSQL(), tick, QLatin1String(with), {.screen = QLatin1String(screen), .context = "EM"}))
        TellNobodyTicked(viewGridSQL(), tick, "No employees have been selected");
}

void TfrmEmpLookUp::tempBuddySelected() {
    send("TEMPBUDDY", "Select", "Name");
    search(false);
}

void TfrmEmpLookUp::copySelected() {
    QStringList addresses = viewGridSQL().CheckedValues("Email Address", "Select");
    // Rows without an address would leave bare semicolons in the joined text. In Qt a null string
    // equals an empty one, so this takes out both.
    addresses.removeAll(QString());
    QGuiApplication::clipboard()->setText(addresses.join(u';'));
    ActionDone(false);
}

void TfrmEmpLookUp::viewResumeStatus() {
    OpenScreen({.screen = "RESUMESTATUS", .owner = RowKey(), .context = "EM"});
    ActionDone(false);
}

void TfrmEmpLookUp::RefreshFor(bool always, const QString& id, const QString& firstName, const QString& lastName) {
    // Whoever is listed is shown anew at his place, as in every list; for others the list looks. It goes to a new one.
    if (viewGridSQL().SelectRow({"Employee Key"}, {id}, always)) return;
    const QString text = find().text().trimmed();
    // The search text is replaced only if it is empty or still the one proposed last time; what
    // the user typed himself stays. Anna Smith is looked for as "Sm Anna", and without a last name
    // trimmed() drops the leading space.
    if (text.isEmpty() || text == proposed_) find().setText(proposed_ = (lastName.left(2) + u' ' + firstName).trimmed());
    search(false);
    viewGridSQL().SelectRow({"Employee Key"}, {id});
}

} // namespace

void LoadEmployeeLookup() { ShowScreen<TfrmEmpLookUp>(lookupID); }

void RefreshEmployeeLookup(bool always, const QString& employeeID, const QString& firstName, const QString& lastName) {
    if (auto* lookup = g_wq.FindForm<TfrmEmpLookUp>(lookupID)) lookup->RefreshFor(always, employeeID, firstName, lastName);
}
