/*
 * Finds the people who are expected to hand in time slips and leads the user through those still
 * missing. A first dialog settles the dates and the group, by customer, division, order, timesheet
 * group or branch, or takes everybody. A second window lists the matching slips for that choice
 * and marks which have been entered. Selecting a row starts a chain: the caller's function enters
 * a slip, and its next callback marks the row and finds the following gap. The list can also write
 * to the ticked employees.
 */
#include "timeslips/batches/expected_slips.h"

#include "controls/dialogs/code_pickers.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_range.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "database/during_work.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/list_form.h"
#include "screens/lists/lookup_list.h"
#include "screens/mailing.h"
#include "screens/records/record_actions.h"
#include "screens/requests.h"
#include "screens/session/user.h"
#include "terms/requests.h"
#include "timeslips/batch.h"
#include "timeslips/entry/slip_entry.h"

#include <QAction>
#include <QKeyEvent>
#include <QMenu>
#include <QPushButton>
#include <QScopedValueRollback>

namespace {

// The chosen kind is mode_, and key_ and name_ are what its lookup brought back. The three must
// change together: choose() empties the key whenever the kind changes.
class TfrmGroup : public TBaseOKCancelForm {
public:
    explicit TfrmGroup(const QString& branch) : branch_(branch) {
        addSaveItem("Select");
        setWindowTitle("Select Timecard Group");
    }
    ExpectedGroup chosen() const {
        // Without a key the group keeps its default kind. That covers everybody, and also a branch
        // set by the batch, which needs no lookup because it travels in group.branch. The dates
        // are filled in either way.
        ExpectedGroup group = key_.isEmpty() ? ExpectedGroup{} : ExpectedGroup{kinds[mode_].kind, key_, name_};
        group.branch = branch_;
        group.first = range.GetStartDate();
        group.last = range.GetEndDate();
        return group;
    }

private:
    // Each value is the index of its row in kinds, so the two must keep the same order. All has to
    // stay last, because FormCreate() loops up to it.
    enum Mode { Customer, Division, Order, Group, Branch, All };
    static constexpr struct {
        const char *name, *caption, *kind;
    } kinds[] = {{"rbCustomer", "C&ustomer", "CM"},     {"rbDivision", "&Division", "DV"}, {"rbOrder", "O&rder", "OM"},
                 {"rbGroup", "&Group Timesheet", "GR"}, {"rbBranch", "&Branch", "PC"},     {"rbAll", "&All Expected", ""}};

    TDateRange& range = widget("DateRange", new TDateRange);
    QGroupBox& which = group("Timecards of");

    const QString branch_;
    int mode_ = All;
    QString key_, name_;
    QAction* lookup_ = nullptr;
    QLabel* lblChosen = nullptr;

    void FormCreate() override {
        lookup_ = menu().addItem("Lookup", [this] { look(); });
        setMinimumWidth(620);
        const QDate last = LastDayOfPreviousTimecardWeek();
        // Six days back from the last day gives a full week of seven: a week that ends on the 14th
        // starts on the 8th.
        range.SetRange(last.addDays(-6), last, TDateRange::drWeek);
        for (int i = 0; i <= All; ++i) {
            TQORRadioButton& choice =
                field<TQORRadioButton>(kinds[i].name, kinds[i].caption).notSaved().onEnterKey([this] { bSaveClick(); });
            // Checked before OnChange is attached. Otherwise choose() could run here, while
            // lblChosen is still null.
            choice.SetChecked(i == All);
            choice.OnChange([this, i, &choice] {
                // The button that loses the mark reports a change too. Only the one that gains it
                // may choose, or the old kind would be set again.
                if (choice.GetChecked()) choose(i);
            });
            if (i == Branch && !branch_.isEmpty()) choice.setToolTip(branchText());
        }
        lblChosen = &widget("lblChosen", new QLabel);
        lblChosen->setMinimumHeight(24);
        // The dialog opens on All, which has nothing to look up.
        lookup_->setEnabled(false);
    }

    void FormShow() override { fieldNamed(QString(kinds[mode_].name))->FocusEdit(); }

    QString branchText() const { return "Branch is Set by Batch:  " + branch_; }

    // Drops the key of the former kind, since a customer's key would mean something else as an
    // order's, and then opens the new kind's lookup at once.
    void choose(int mode) {
        mode_ = mode;
        key_.clear();
        name_.clear();
        // A batch that has a branch decides it for the user: the branch is shown as text and its
        // lookup stays closed.
        const bool isFixed = mode == Branch && !branch_.isEmpty();
        lblChosen->setText(isFixed ? branchText() : QString());
        lookup_->setEnabled(mode != All && !isFixed);
        look();
    }

    void look() {
        // The state of the menu item is the rule for every caller. choose() and the F2 key come
        // here without asking whether the present kind has a lookup.
        if (!lookup_->isEnabled()) return;
        switch (mode_) {
        case Customer: return lookUpCustomer();
        case Division: return lookUpDivision();
        case Order: return lookUpOrder();
        case Group: return lookUpTimesheetGroup();
        case Branch: return lookUpBranch();
        }
    }

    // Called only after a successful pick, so giving up a lookup keeps the earlier key and text.
    void take(const QString& key, const QString& text) {
        key_ = key;
        name_ = text;
        lblChosen->setText(text);
    }

    void lookUpCustomer() {
        if (const auto picked = PickRecord({.screen = "CM01"})) take(picked->id, "Customer:  " + picked->name);
    }
    void lookUpDivision() {
        if (const auto picked = PickRecord({.screen = "DV01"}))
            take(picked->id, "Customer/Division:  " + picked->name + " / " + picked->further["Division Name"]);
    }
    void lookUpOrder() {
        if (const auto order = Request(ChooseOrder{ChooseOrder::Timecards, branch_}))
            take(order->order, order->customer + " / Order " + order->order + " / " + order->description);
    }

    void lookUpTimesheetGroup() {
        // One row for each timesheet group, with the number of orders that use it, limited to the
        // batch's branch if there is one.
        const ResultSet groups = db1.Query("SELECT DISTINCT(UserDefined3),COUNT(*)  FROM OrderMaster OA  WHERE UserDefined3 IS NOT NULL " +
                                           (branch_.isEmpty() ? QString() : " AND Branch_ID = " + QuotedStr(branch_) + ' ') +
                                           " GROUP BY UserDefined3 ORDER BY 1");
        QStringList items;
        for (int row = 0; row < groups.rowCount(); ++row)
            items.append(groups.value(row, 0) + " - " + groups.value(row, 1) +
                         (groups.value(row, 1) == "1" ? " order uses" : " orders use") + " this group");
        // The text picked earlier is passed along; name_ holds the whole item, just as it stands
        // in the list.
        const QString item = pickItem(this, "Group Timesheet", items, name_);
        // Items were added in row order, so the position of the picked text is its row in groups.
        // The key is read from there and not cut out of the text, which could itself contain " -
        // ".
        if (!item.isEmpty()) take(groups.value(int(items.indexOf(item)), 0), item);
    }

    void lookUpBranch() {
        // This combo is not shown. It serves to load the branch codes and to find the user's own
        // branch, which the picker is then given along with the items.
        TQORCombo branches;
        branches.SetCodes("cfg_branchProfile");
        User.SelectBranch(branches);
        const QString item = pickItem(this, "Branch", branches.Items(), branches.GetEditText());
        if (!item.isEmpty()) take(CodeOf(item), "Branch:  " + item);
    }

    bool FormKeyDown(QKeyEvent& key) override {
        if (key.key() != Qt::Key_F2) return TBaseOKCancelForm::FormKeyDown(key);
        // While the dates have the focus F2 opens no lookup, but the key still counts as handled
        // and is not passed on.
        if (!range.isAncestorOf(focusWidget())) look();
        return true;
    }
};

// Who worked, and whose slip is still missing.
class TfrmAllExpectedTimecards : public TBaseViewGridForm {
public:
    TfrmAllExpectedTimecards(const ExpectedGroup& group, std::function<void(SlipEntry&)> enter)
        : TBaseViewGridForm("TC08"), group_(group), enter_(std::move(enter)) {}

private:
    // Made in FormCreating(), so it must not be used before that. Afterwards it, and not group_,
    // supplies the dates for each search.
    TDateRange* range_ = nullptr;
    const ExpectedGroup group_;
    const std::function<void(SlipEntry&)> enter_;

    void FormCreating() override {
        auto& panel = widget("pnlTop", new QWidget);
        panel.setFixedHeight(124);
        panel.setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        range_ = new TDateRange;
        // Six days between first and last make a week: the 8th to the 14th gives week mode, the
        // 8th to the 15th a free range. The mode matters later, because only a week tells a new
        // slip its week ending.
        range_->SetRange(group_.first, group_.last, group_.last == group_.first.addDays(6) ? TDateRange::drWeek : TDateRange::drRange);
        connect(range_, &TDateRange::changed, this, handler([this] { mnuRefreshClick(); }));
        auto* search = new QPushButton("&Search");
        connect(search, &QPushButton::clicked, this, handler([this] { mnuRefreshClick(); }));
        auto* row = new QHBoxLayout(&panel);
        row->setContentsMargins(0, 0, 0, 0);
        row->setSpacing(18);
        row->addWidget(range_);
        row->addWidget(search, 0, Qt::AlignBottom);
        row->addStretch(1);
        TBaseViewGridForm::FormCreating();
        FCaptionHeader = QString("All Expected Timecards " + group_.name).trimmed();
        if (!group_.branch.isEmpty()) FCaptionHeader += " in " + group_.branch;
        setWindowTitle(FCaptionHeader);
        viewGridSQL().SetQORSQLProcedure("GRID_AllTimecards");
        viewGridSQL().SetRowColour([this](int row) { return viewGridSQL().CellText("SMS Address", row) == "1" ? house::ended : QColor(); });
        menu().addItem("EMail Selected", [this] { write("EMAIL", "Email ?", "Email Address"); })->setEnabled(CanOpen("EMAIL"));
        menu().addItem("SMS Selected", [this] { write("SMS", "SMS ?", "SMS Address"); })->setEnabled(CanOpen("SMS"));
        SetRowActions([this](QMenu& menu) {
            const auto add = [&](const char* caption, std::function<void()> run) {
                menu.addAction(caption, this, handler(std::move(run)));
            };
            add("View &Timecard", [this] { mnuSelectClick(); });
            add("View &Assignment", [this] { OpenMaster(TQORContext::Assignment, cell("Assignment ID")); });
            add("View &Order", [this] { OpenMaster(TQORContext::Order, cell("Order ID")); });
            menu.addSeparator();
            OfferTickingAll(menu, viewGridSQL());
        });
    }

    void FormShow() override {
        mnuRefreshClick();
        viewGridSQL().setFocus();
    }

    QString cell(const char* caption) const { return viewGridSQL().CellText(caption); }

    void mnuRefreshClick() override {
        // Names the work while the search runs and puts the former name back on leaving, also
        // after an error.
        const QScopedValueRollback name(workName, QString("Selecting Timecards..."));
        // The arguments go by position: start, end, kind, key, branch. Those not chosen are sent
        // as quoted empty strings and not left out, so that the later ones keep their places.
        viewGridSQL().RefreshSQL(QStringList{range_->GetStartDateSQLText(), range_->GetEndDateSQLText(), QuotedStr(group_.kind),
                                             QuotedStr(group_.key), QuotedStr(group_.branch)}
                                     .join(", "));
        ShowCount("timecard matched the search", "timecards matched the search");
    }

    // The right to the entry screen, which is separate from the right to see this list. Without it
    // the list can still be read.
    static bool mayEnter() { return QORSecurityManager.HasFormIDSecurity("TC07"); }
    void EnableDisable() override {
        if (!mayEnter()) menu().Enable("Select", false);
    }

    // The missing slips, from the selected row down, as long as each is entered.
    void mnuSelectClick() override {
        // Asked again here because the row menu calls this method directly, whatever the state of
        // the Select item.
        if (!mayEnter()) return showError(TQORSecurityManager::ErrorMessage("TC07"));
        // Finds the first row at or after the given one whose Entered cell is empty. Rows count
        // from 1, so a start of 0 or less finds nobody. With rows 2 and 4 of four missing,
        // starting at 1 gives 2; once that is entered the search goes on from 3 and gives 4, and
        // from 5 it gives nobody.
        const auto missing = [this](int from) -> std::optional<SlipEntry::Person> {
            TQORGridSQL& list = viewGridSQL();
            for (int row = from; row > 0 && row <= list.GetRowCount(); ++row)
                if (list.CellText("Entered", row).isEmpty()) {
                    // The row must be selected first: cell() reads the current row, and the
                    // callback below marks and counts on from it.
                    list.SetRow(row);
                    return SlipEntry::Person{cell("Employee ID"), cell("Assignment ID")};
                }
            return {};
        };
        const auto first = missing(viewGridSQL().GetRow());
        if (!first) return;
        SlipEntry entry{.person = *first};
        // A free range may span several weeks and cannot name one, so the week is then left for
        // the caller to fill in.
        if (range_->GetRangeMode() == TDateRange::drWeek) entry.weekEnding = range_->GetEndDate();
        // Marks the row in the grid without a new search, which keeps the row numbers steady
        // during the chain. A slip that was not stored stays unmarked, but the search still moves
        // on to the next gap.
        entry.next = [this, missing](bool isStored) {
            if (isStored) viewGridSQL().SetCellText("Entered", "Yes");
            return missing(viewGridSQL().GetRow() + 1);
        };
        enter_(entry);
    }

    void write(const char* screen, const char* tick, const char* address) {
        // tick names the column with the ticks and address the one with the addresses; a false
        // result is taken to mean that no row was ticked.
        if (!WriteToTicked(viewGridSQL(), tick, address, {.screen = screen, .context = "EM"}, "Employee Key"))
            inform("No employees have been selected");
    }
};

} // namespace

std::optional<ExpectedGroup> ChooseExpectedGroup(const QString& branch) {
    // A negative answer ends this before the dialog is built, and the caller sees the same empty
    // result as after a cancel.
    if (g_wq.NewWindow() < 0) return {};
    TfrmGroup dialog(branch);
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.chosen();
}

void ShowExpectedSlips(const ExpectedGroup& group, const std::function<void(SlipEntry& entry)>& enter) {
    // The window lives only for this call, and ShowModal() returns when it is closed, so enter is
    // called only while the caller is still waiting here.
    TfrmAllExpectedTimecards(group, enter).ShowModal();
}
