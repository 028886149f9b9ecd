/*
 * Shows what belongs to one record, such as a customer's contacts or an employee's assignments, in
 * one window class driven by a table. RegisterRelatedLists ties each screen of the table to
 * ShowRelatedList, which finds the table row again and opens the window for the owner's key. The
 * window sets up its grid and menus from that row, then queries by the owner whenever it is shown
 * or refreshed. What a chosen row opens depends on its kind: a master record, the matching screen
 * for orders an employee qualifies for, or the linked screen named in the table. Call reports get
 * a row menu of their own.
 */
#include "screens/lists/related_list.h"

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/sql.h"
#include "screens/history/entry_file_menu.h"
#include "screens/records/record_actions.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QCheckBox>
#include <QKeyEvent>
#include <QMenu>
#include <QPushButton>
#include <QTableView>

namespace {

using enum TQORContext;

// In order: screen, caption, procedure, the owner's kind, the screen whose right a row needs,
// whether new records are offered, the kind of the rows, and whether there is a box for hidden
// items. In captions %1 is the owner's name and %2 its key. VW45 stands among the division lists
// but is owned by a customer, so it has to be opened with a customer's key, like VW29.
const RelatedList lists[] = {
    {"VW66", "Employee Assignments - %1", "GRID_vwEmployeeAssignment", Employee, "OA02", false, Assignment},
    {"VW67", "Career Orders - %1", "GRID_vwEmployeeOrderCareer", Employee, "OM08", false, CareerOrder},
    {"VW68", "Employee Education - %1", "GRID_vwEmployeeEducation", Employee, "EM11", true},
    {"VW69", "Employee Past Employers - %1", "GRID_vwEmployeePastEmployer", Employee, "EM04", true},
    {"VW70", "Employee Satisfaction - %1", "GRID_vwEmployeeSatisfaction", Employee, "PS01"},
    {"VW71", "Employee Merit - %1", "GRID_vwEmployeeMerit", Employee, "PM01"},
    {"VW72", "Target Skill Match - %1", "GRID_vwEmployeeTargetSkill", Employee, "DV05"},
    {"VW73", "Target DOT Match - %1", "GRID_vwEmployeeTargetDOT", Employee, "DV08"},
    {"VW74", "Qualified ZentraMATCH - %1", "GRID_vwEmployeeZentraMATCH", Employee, "ZM01", false, Order},
    {"VW77", "Employee Credentials - %1", "GRID_vwEmployeeCredential", Employee, "EM33", true},
    {"VW79", "Employee Requirements Met - %1", "GRID_vwEmployeeRequirements", Employee, "EM34", true},

    {"VW60", "Assignment Merit - %1", "GRID_vwAssignmentMerit", Assignment, "PM01", true},
    {"VW61", "Employee Satisfaction - %1", "GRID_vwAssignmentSatisfaction", Assignment, "PS01", true},

    {"VW62", "Order Assignments - %1", "GRID_vwOrderAssignment", Order, "OA02", false, Assignment},
    {"VW63", "Past Orders - %1", "GRID_vwCustomerOrderPast", Order, "OM01", false, Order},
    {"VW64", "Assignment Merit - %1", "GRID_vwOrderMerit", Order, "PM01"},
    {"VW65", "Employee Satisfaction - %1", "GRID_vwOrderSatisfaction", Order, "PS01"},
    {"VW84", "Order %2 Assignment Requirements - %1", "GRID_vwOrderMasterRequirements", Order, "OM18", true},

    {"VW20", "List Customer Competitors - %1", "GRID_vwCustomerCompetitor", Customer, "CM04", true},
    {"VW22", "List Customer Assignments - %1", "GRID_vwCustomerAssignment", Customer, "OA02", false, Assignment},
    {"VW23", "List Customer Billing Profiles - %1", "GRID_VWCUSTOMERBILLINGPROFILE", Customer, "BP03", true, Link, true},
    {"VW24", "List Customer Contacts - %1", "GRID_vwCustomerContact", Customer, "CT03", false, Contact, true},
    {"VW25", "List Customer Sales Call Reports - %1", "GRID_vwCustomerCallReport", Customer, "CR01"},
    {"VW26", "List Customer Credit Details - %1", "GRID_vwCustomerCreditDetail", Customer, "CM03", true},
    {"VW27", "List Customer Divisions - %1", "GRID_vwCustomerDivision", Customer, "DV02", true, Division, true},
    {"VW28", "List Customer Temp Orders - %1", "GRID_vwCustomerOrderTemp", Customer, "OM01", false, Order},
    {"VW29", "List Customer Worksite Supplements - %1", "GRID_vwCustomerSupplement", Customer, "WS01", true},
    {"VW30", "List Assignment Merit - %1", "GRID_vwCustomerMerit", Customer, "PM01"},
    {"VW31", "List Employee Satisfaction - %1", "GRID_vwCustomerSatisfaction", Customer, "PS01"},
    {"VW32", "List Customer Career Orders - %1", "GRID_vwCustomerOrderCareer", Customer, "OM08", false, CareerOrder},
    {"VW82", "List Customer Assignment Requirements - %1", "GRID_vwCustomerRequirements", Customer, "CM13", true},

    {"VW40", "List Division Projects - %1", "GRID_vwDivisionProject", Division, "DV04", true},
    {"VW41", "List Division Contacts - %1", "GRID_vwDivisionContact", Division, "CT03", true, Contact, true},
    {"VW42", "List Division Sales Call Reports - %1", "GRID_vwDivisionCallReport", Division, "CR01"},
    {"VW43", "List Assignment Merit - %1", "GRID_vwDivisionMerit", Division, "PM01"},
    {"VW44", "List Employee Satisfaction - %1", "GRID_vwDivisionSatisfaction", Division, "PS01"},
    {"VW45", "List Customer Worksite Supplements - %1", "GRID_vwCustomerSupplement", Customer, "WS01", true},
    {"VW46", "List Division Target DOTs - %1", "GRID_vwDivisionTargetDOT", Division, "DV08", true},
    {"VW47", "List Division Target Skills - %1", "GRID_vwDivisionTargetSkill", Division, "DV05", true},
    {"VW48", "List Division Assignments - %1", "GRID_vwDivisionAssignment", Division, "OA02", false, Assignment},
    {"VW49", "List Division Career Orders - %1", "GRID_vwDivisionOrderCareer", Division, "OM08", true, CareerOrder},
    {"VW50", "List Division Temp Orders - %1", "GRID_vwDivisionOrderTemp", Division, "OM01", true, Order},
    {"VW83", "List Division Assignment Requirements - %1", "GRID_vwDivisionRequirements", Division, "DV09", true},

    {"VW10", "List Contact Sales Call Reports - %1", "GRID_vwContactCallReport", Contact, "CR01", true},
};

class TfrmListView : public TBaseViewGridForm {
public:
    TfrmListView(const RelatedList& list, const QString& owner) : TBaseViewGridForm(list.screen), list_(list), owner_(owner) {}

    // The same text as ShowRelatedList hands to ShowScreen, so one list opened for two owners has
    // two keys. Change both together.
    QString Key() const override { return GetScreenID() + owner_; }

private:
    void FormCreate() override {
        viewGridSQL().SetQORSQLProcedure(QString::fromLatin1(list_.procedure));
        if (list_.offersNew) NewItem(QLatin1String(list_.record));
        // FormKeyDown looks this item up as "New Career", so the two captions have to change
        // together.
        if (list_.rows == CareerOrder) menu().MenuItemByCaption("New")->setText("New<br>Career");
        // Call reports are told by their screen, CR01, and not by the kind of their rows, so they
        // are sorted out before that kind is looked at.
        if (isCallReport()) {
            // Stays null for other lists; code that runs for them as well tests it first.
            files_ = new EntryFileMenu(viewGridSQL());
            files_->OnChange = [this] { mnuRefreshClick(); };
            SetRowActions([this](QMenu& menu) { fillCallReportMenu(menu); });
        } else if (list_.rows != Link) {
            SetRowActions([this](QMenu& menu) { fillRowMenu(menu); });
        }
        // Whether this box exists also decides if the procedure gets one more argument; see
        // mnuRefreshClick.
        if (list_.hidden) {
            hidden_ = &widget("ShowHiddenCheckbox", new QCheckBox("Show &Hidden Items"));
            connect(hidden_, &QCheckBox::clicked, this, handler([this] { mnuRefreshClick(); }));
        }
        KeepListOpenBox();
        if (files_) widget("release", &files_->bolekill).hide();
        // Call reports name the History table alone; other lists name the screen of their record
        // and the table of their rows, with a space between.
        ShowChangesOf(isCallReport() ? "History" : QLatin1String(list_.record) + u' ' + TableOf(list_.rows),
                      list_.rows == Order ? "OrderAssignment" : ""); // orders tell whether somebody works on them
    }

    void FormShow() override {
        // Plain replacement rather than arg(), as only VW84 has a %2. Since %1 comes last, a name
        // that happens to contain "%2" is shown unchanged.
        setWindowTitle(QString::fromLatin1(list_.caption).replace("%2", owner_).replace("%1", NameOf(list_.owner, owner_)));
        mnuRefreshClick();
    }

    void mnuRefreshClick() override {
        const WaitCursor wait;
        // The order counts, as the procedures take these by position: VW20 gets the owner alone,
        // VW24 the owner and the bit of the box, VW63 the customer and then the order.
        QStringList arguments{QuotedStr(owner_)};
        if (list_.owner == Order && list_.rows == Order) // the other orders of the same customer
            arguments.prepend(QuotedStr(RelatedKey(Order, owner_, Customer)));
        if (hidden_) arguments.append(SQLBit(hidden_->isChecked()));
        viewGridSQL().RefreshSQL(arguments.join(", "));
        // Said after the count in singular and plural alike, so it has to carry its own leading
        // space or punctuation.
        const QString more = RowsElsewhere(list_.rows, list_.owner, owner_);
        ShowCount("item on file" + more, "items on file" + more);
        // Clicking the box takes the focus away; the rows get it back so that keys work on them
        // again.
        viewGridSQL().view().setFocus();
    }

    void EnableDisable() override {
        // The right to the screen is asked even for rows that OpenMaster opens: in VW66 the OA02
        // only decides whether a row may be chosen.
        const bool opens = CanOpen(QLatin1String(list_.record));
        menu().Enable("Select", opens && viewGridSQL().GetRowCount() > 0);
    }

    void mnuSelectClick() override {
        const QString key = RowKey();
        // The right is tested here as well as in EnableDisable, because the menu of call reports
        // calls this directly.
        if (key.isEmpty() || !QORSecurityManager.HasFormIDSecurity(QLatin1String(list_.record))) return;
        bool opened = false; // refused, or gone: he goes on with another row
        // Here the row is an order, but it is handed over as the owner of the matches, not as the
        // record. StillExists comes first, so nothing is opened for an order that is gone.
        if (showsMatches())
            opened = StillExists(Order, key) && OpenScreen({.screen = "ZM01", .owner = key, .context = "OM"});
        else
            opened = list_.rows == Link ? openLink(key) : OpenMaster(list_.rows, key);
        if (opened) ActionDone();
    }

    void mnuNewClick() override {
        // An empty key asks for a new record. The screen comes from the table even where existing
        // rows open through OpenMaster, as with the divisions of VW27.
        if (openLink({})) ActionDone();
    }

    bool FormKeyDown(QKeyEvent& key) override { // as in every list of orders
        // The modifiers must be Shift alone; Ctrl+Shift+F5 goes on to the base class, as does the
        // key in lists of other rows.
        const bool newCareerOrder = key.key() == Qt::Key_F5 && key.modifiers() == Qt::ShiftModifier;
        if (!newCareerOrder || list_.rows != CareerOrder) return TBaseViewGridForm::FormKeyDown(key);
        menu().MenuItemByCaption("New Career")->trigger(); // nothing while it is grey
        return true;
    }

    // The files are asked first; if they refuse, the base class isn't asked at all.
    bool FormCloseQuery() override { return (!files_ || files_->MayClose()) && TBaseViewGridForm::FormCloseQuery(); }

    void fillRowMenu(QMenu& menu) {
        // Matches are orders too, but get none of the usual actions of an order.
        if (showsMatches()) return fillMatchMenu(menu);
        AddRecordActions(
            menu, list_.rows, [this] { return RowKey(); }, [this] { ActionDone(); });
        if (list_.rows == Contact) {
            const auto directions = [this] {
                OpenScreen({.screen = "ROUTEMAP", .owner = RowKey(), .context = "CT"});
                ActionDone();
            };
            menu.addAction("Travel Directions", this, handler(directions))->setEnabled(CanOpen("ROUTEMAP"));
        }
        const QString active = "Active Assignments";
        const TQORGridSQL& rows = viewGridSQL();
        // Row 0 means that no row is current. The column is looked for before its cell is read,
        // since not each of these lists shows it.
        if (rows.GetRow() == 0 || rows.Layout().indexOf(active) < 0 || rows.CellText(active).compare("Yes", Qt::CaseInsensitive) != 0)
            return;
        // Works on what AddRecordActions has already put into the menu, so it has to come after
        // it. The text is compared with its "&"; a caption changed there without changing it here
        // would keep the old wording.
        for (QAction* action : menu.actions()) // not the order, but who works on it
            if (action->text() == "Con&vert to Career Order") action->setText("Con&vert Active Assignments to Career Orders");
    }

    // --- Orders that an employee qualifies for

    bool showsMatches() const { return list_.owner == Employee && list_.rows == Order; }

    // Only VW74 gets here, the one list that shows orders to an employee.
    void fillMatchMenu(QMenu& menu) {
        static constexpr RecordAction match[] = {{14, "ZentraMATCH", "ZM01"}};
        AddRecordActions(
            menu, Order, match, [this] { return RowKey(); }, [this] { ActionDone(); });
        const auto assign = [this] {
            // The row's order is the record and the employee is the owner. When the screen isn't
            // opened, the list carries on as if nothing had been chosen.
            if (OpenScreen({.screen = "QUICKASSIGN", .record = RowKey(), .owner = owner_, .context = "EM"})) ActionDone();
        };
        menu.addAction("Quick Assign", this, handler(assign))->setEnabled(MayAdd("QUICKASSIGN"));
    }

    // --- Call reports, which stand in the history

    bool isCallReport() const { return QLatin1String(list_.record) == "CR01"; }

    void fillCallReportMenu(QMenu& menu) {
        const bool opens = CanOpen("CR01");
        // Comes before the test for rows, so that an empty list can still offer its first report.
        // Of the call report lists only VW10, a contact's, offers new ones.
        if (list_.offersNew) menu.addAction("Add New Call Report", this, handler([this] { mnuNewClick(); }))->setEnabled(MayAdd("CR01"));
        if (viewGridSQL().GetRowCount() == 0) return;
        // Both captions run the same action; only the wording depends on the user's right to
        // delete history.
        menu.addAction(User.IsHistoryDelete ? "Edit Call Report" : "Master", this, handler([this] { mnuSelectClick(); }))
            ->setEnabled(opens);
        files_->Fill(menu);
        menu.addSeparator();
        // These lists are owned by a division, while a row is an entry of the history. The key is
        // therefore found in two steps: from the entry to its contact, and from the contact to the
        // division.
        static constexpr RecordAction ofDivision[] = {
            {11, "Special Projects / Peak Season", "VW40"}, {12, "Target DOTs", "VW46"}, {13, "Target Skills", "VW47"}};
        AddRecordActions(
            menu, Division, ofDivision,
            [this] {
                return db1.ExecuteCommand("SELECT Division_ID FROM ContactMaster WHERE Contact_ID = (SELECT "
                                          "Contact_ID FROM History WHERE History_ID = " +
                                          QuotedStr(RowKey()) + ')');
            },
            [this] { ActionDone(); });
    }

    // A record that only this list's owner can get is told whose it is.
    bool openLink(const QString& key) {
        // In VW20, which offers new records, a competitor opens with its key, the customer's key
        // and the letters for a customer. In VW70 only the row's key is passed on.
        return Opens({.screen = QLatin1String(list_.record),
                      .record = key,
                      .owner = list_.offersNew ? owner_ : QString(),
                      .context = list_.offersNew ? ContextLetters(list_.owner) : QString()});
    }

    // Refers to an entry of the static table above, which outlives every window; the owner's key
    // is copied.
    const RelatedList& list_;
    QString owner_;
    QCheckBox* hidden_ = nullptr;
    EntryFileMenu* files_ = nullptr; // of call reports
};

} // namespace

std::span<const RelatedList> RelatedLists() { return lists; }

void ShowRelatedList(const Opening& opening) {
    if (opening.owner.isEmpty()) return;
    // Upper and lower case don't matter in the request, but the window's key is made from the
    // table's spelling, so "vw20" and "VW20" lead to the same one. A screen that isn't in the
    // table opens nothing.
    for (const RelatedList& list : lists)
        if (opening.screen.compare(QLatin1String(list.screen), Qt::CaseInsensitive) == 0)
            ShowScreen<TfrmListView>(QString::fromLatin1(list.screen) + opening.owner, list, opening.owner);
}

void RegisterRelatedLists() {
    // One opener serves them all, because the request brings its screen along and the table row is
    // found by it. A new list needs no more than a row in the table.
    for (const RelatedList& list : lists) RegisterOpener(QString::fromLatin1(list.screen), ShowRelatedList);
}
