/*
 * Lists the evaluation forms of a user and a range of dates, and prints or mails the ticked ones.
 * One class serves both lists, with ofEmployees_ choosing the screen ID, the procedure and the
 * forms. search() fills the grid, which has separate tick columns for printing and for mail. After
 * a request goOnWithout() takes the ticks from the forms that are done and closes the list when
 * none is left.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_range.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "screens/session/user.h"
#include "terms/evaluation_forms.h"
#include "terms/requests.h"

#include <QAction>
#include <QMenu>
#include <QTableView>

namespace {

// The captions of the two tick columns, by which the grid finds them. The first is also the
// caption of the menu item that FormCreate() hides.
const QString selectTick = "Select", mailTick = "Email ?";

// Whose evaluation forms are printed or sent.
class TfrmEvaluation : public TBaseViewGridForm {
public:
    explicit TfrmEvaluation(bool ofEmployees) : TBaseViewGridForm(ofEmployees ? "PS02" : "PM02"), ofEmployees_(ofEmployees) {}
    // The same text that RegisterEvaluationLists() passes to ShowScreen(); keep the two alike.
    QString Key() const override { return GetScreenID(); }

private:
    const bool ofEmployees_;
    TQORCombo& pdcbUser = field<TQORCombo>("pdcbUser", "User").codes("CFG_UserProfile").onChange([this] { search(); });
    TDateRange& DateRange = widget("DateRange", new TDateRange);

    void FormCreate() override {
        menu().MenuItemByCaption(selectTick)->setVisible(false);
        menu().addItem("Print Selected", [this] { printSelected(); });
        menu().addItem("Email Selected", [this] { mailSelected(); });
        menu().addItem("Select All", [this] { viewGridSQL().SetCheckbox(selectTick, true); });
        menu().addItem("Unselect All", [this] { viewGridSQL().SetCheckbox(selectTick, false); });
        viewGridSQL().SetQORSQLProcedure(ofEmployees_ ? "GRID_LIST_SATISFACTION_RAVL" : "GRID_LIST_ASSIGNMENT_RAVL");
        viewGridSQL().SetColumnHidden(mailTick, !db1.Config(Key::RavlsCustom));
        SetRowActions([this](QMenu& offers) { fillRowMenu(offers); });
        // The entry for all users is added before a user is selected.
        pdcbUser.AddItem("* - All Users", 0);
        User.SelectUser(pdcbUser);
        const QDate today = QDate::currentDate();
        DateRange.setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
        DateRange.SetMonth(today.year(), today.month());
        // This is connected after the range was set to the current month, so that setting it
        // doesn't start a search; FormShow() does the first one.
        connect(&DateRange, &TDateRange::changed, this, handler([this] { search(); }));
    }

    void FormShow() override { search(); }
    void mnuRefreshClick() override { search(); }
    void mnuSelectClick() override {} // a double click only ticks

    void search() {
        // The procedure takes its parameters by position: the user, the start and the end.
        viewGridSQL().RefreshSQL(
            QStringList{QuotedStr(pdcbUser.GetCDCode()), DateRange.GetStartDateSQLText(), DateRange.GetEndDateSQLText()}.join(", "));
        ShowCount("item matches the search criteria", "items match the search criteria");
        viewGridSQL().view().setFocus();
    }

    // Mailing needs the right to print, the setting for custom forms, access to Word and Outlook,
    // and somebody to take the request.
    bool canMail() const {
        if (!User.IsPrintDossier || !db1.Config(Key::RavlsCustom) || !User.MSWordAccessOK || !User.MSOutlookAccessOK ||
            !CanRequest<MailEvaluations>())
            return false;
        // It also needs a row that can be mailed. Such a row has "0" or "1" in the mail column, so
        // one that isn't ticked yet is enough; an empty cell doesn't count. Rows are numbered from
        // 1.
        for (int row = 1; row <= viewGridSQL().GetRowCount(); ++row)
            if (!viewGridSQL().CellText(mailTick, row).isEmpty()) return true;
        return false;
    }

    void EnableDisable() override {
        const bool rows = viewGridSQL().GetRowCount() > 0;
        menu().Enable("Print Selected", rows && CanOpen("DOSSIER"));
        menu().Enable("Email Selected", canMail());
        menu().Enable("Select All", rows);
        menu().Enable("Unselect All", rows);
    }

    void fillRowMenu(QMenu& offers) {
        // This goes through the rows, so it is asked once for all four entries.
        const bool mails = canMail();
        const QString mark = viewGridSQL().CellText(mailTick);
        const auto add = [&](const char* caption, bool enabled, bool on, bool all) {
            // The flags are copied into the lambda, because the entry is chosen after add() has
            // returned.
            offers
                .addAction(QLatin1String(caption), this, handler([this, on, all] {
                               all ? viewGridSQL().SetCheckbox(mailTick, on) : viewGridSQL().SetCellText(mailTick, SQLBit(on));
                           }))
                ->setEnabled(mails && enabled);
        };
        // With a mark of "0" only selecting is offered for the row, with "1" only unselecting, and
        // with an empty mark neither.
        add("Select for Email", mark == u'0', true, false);
        add("Unselect for Email", mark == u'1', false, false);
        add("Select All for Email", true, true, true);
        add("Unselect All for Email", true, false, true);
    }

    void printSelected() {
        const QStringList assignments = viewGridSQL().CheckedValues("Assignment ID", selectTick);
        if (assignments.isEmpty()) return inform("Nothing selected for printing");
        // With forms of its own the agency has them printed by request, and the list stays open
        // for those that weren't done.
        if (HasOwnEvaluationForms()) return goOnWithout(Request(PrintEvaluations{ofEmployees_, assignments}), selectTick);
        // Otherwise the dossier screen takes over with all the IDs in one text, such as "A1*A2",
        // and the list is closed without waiting for a result.
        OpenScreen({.screen = "DOSSIER",
                    .owner = assignments.join(u'*'),
                    .detail = ofEmployees_ ? "frmPrepareEmployeeSatisfaction" : "frmPrepareMeritEvaluation"});
        close();
    }

    void mailSelected() {
        MailEvaluations mail{.ofEmployees = ofEmployees_};
        const QStringList assignments = viewGridSQL().CheckedValues("Assignment ID", mailTick);
        const QStringList addresses = viewGridSQL().CheckedValues("Email Address", mailTick);
        // Both lists are read from the same ticks, so the same index means the same row. The
        // pairing relies on their having equal length.
        for (int i = 0; i < assignments.size(); ++i) mail.forms.append({assignments[i], addresses[i]});
        if (mail.forms.isEmpty()) return inform("Nothing selected for email");
        goOnWithout(Request(mail), mailTick);
    }

    // What didn't get through stays ticked for another try.
    void goOnWithout(const QStringList& done, const QString& tick) {
        // Rows are matched by assignment, so if one stands in several rows, all of them lose the
        // tick. With three ticked and two done, one tick remains and the list stays open.
        for (int row = 1; row <= viewGridSQL().GetRowCount(); ++row)
            if (done.contains(viewGridSQL().CellText("Assignment ID", row))) viewGridSQL().SetCellText(tick, "0", row);
        if (viewGridSQL().CheckedValues("Assignment ID", tick).isEmpty()) close();
    }
};

} // namespace

void RegisterEvaluationLists() {
    for (const bool ofEmployees : {false, true}) {
        const QString screen = ofEmployees ? "PS02" : "PM02";
        // Both values are copied, since the loop's variables are gone when the screen is opened.
        RegisterOpener(screen, [screen, ofEmployees](const Opening&) { ShowScreen<TfrmEvaluation>(screen, ofEmployees); });
    }
}
