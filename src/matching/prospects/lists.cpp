/*
 * Two dialogs for prospect lists: one edits the name, options and criteria of a list, the other
 * chooses, copies or deletes lists. The editor changes criteria_ in memory and writes everything
 * in one transaction on saving, so giving up leaves the database as it was. EditProspectList holds
 * a row lock around the editor of an existing list and returns the saved key. In the other dialog
 * copies and deletions take effect at once; ManageProspectLists returns the choice, with a flag
 * that asks the caller to go on to the editor.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/sorted_list_view.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "database/row_lock.h"
#include "matching/prospects/criteria.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/record_use.h"
#include "screens/records/recent_orders.h"

#include <QAction>
#include <QGroupBox>
#include <QHeaderView>
#include <QKeyEvent>
#include <QTreeWidget>

#include <algorithm>

namespace {

// Made without a parent, so the caller has to put it where something owns it.
QTreeWidget* listWith(const QStringList& columns) {
    auto* list = new QTreeWidget;
    list->setHeaderLabels(columns);
    list->setRootIsDecorated(false);
    list->setAllColumnsShowFocus(true);
    list->setMinimumHeight(220);
    return list;
}

// What a list is called, and whom it holds.
class TFormZentraSourceCriteria : public TBaseOKCancelForm {
public:
    explicit TFormZentraSourceCriteria(const QString& list) : TBaseOKCancelForm("SO02"), list(list) { FCheckForChanges = true; }
    // For a new list this stays empty until the save has been committed; EditProspectList then
    // reads the new key from it.
    QString list;

private:
    QGroupBox& options = group(" Options ");
    TQORxEdit& dfListName = field<TQORxEdit>("dfListName", "List Name").length(100).required().wide();
    TQORCombo& dfListOwner = field<TQORCombo>("dfListOwner", "List Owner").codes("CFG_USERPROFILE").required().wide();
    TQORCheckbox& ckExpand = field<TQORCheckbox>("ckExpand", "Expand list to all possible names").left();
    TQORCheckbox& ckMerge = field<TQORCheckbox>("ckMerge", "Combine with my existing list").left();
    TQORCheckbox& ckPublic = field<TQORCheckbox>("ckPublic", "Make visible to everyone").left();
    QGroupBox& selection = group(" Selection Criteria ");
    QTreeWidget& lvCriteria =
        widget("lvCriteria", listWith({"Description", "Condition", "Condition Value", "Condition Value 2", "Grouping"}));

    // criteria_ has to be in ascending order of group, since edit finds the place of a row by
    // binary search; load keeps the order in which the server returns the rows. stored_ is the
    // state that ChangesMade compares with.
    QList<ProspectCriterion> criteria_, stored_;

    void FormCreate() override {
        menu().addGap();
        menu().addItem("New Criteria", [this] { edit(-1); });
        menu().addItem("Edit Criteria", [this] { edit(current()); });
        // The selection stays at the same position, or moves to the new last row: deleting row 2
        // of 0 to 2 selects min(2, 1) = 1. The command is enabled only while there are rows, so
        // there is one to remove.
        menu().addItem("Delete Criteria", [this] {
            const int row = current();
            criteria_.removeAt(row);
            show(std::min<int>(row, int(criteria_.size()) - 1));
        });
        connect(&lvCriteria, &QTreeWidget::itemActivated, this, handler([this] { edit(current()); }));
        if (list.isEmpty()) {
            dfListName.SetEditText("New ZentraSOURCE List");
            dfListOwner.SetEditText(db1.UserName());
        } else {
            load();
        }
        // Copied after loading, so that the criteria just read don't count as a change.
        stored_ = criteria_;
        show(0);
        resize(760, 560);
    }
    void FormShow() override { setWindowTitle(list.isEmpty() ? "ZentraSOURCE Criteria" : "ZentraSOURCE - List Criteria"); }

    // Columns are read by position, so the result of the procedure must keep its order: the item
    // is in 4, the group in 5, the second value in 7.
    void load() {
        const ResultSet rows = db1.Query("EXECUTE ZSCriteriaGetColumns " + list);
        for (int row = 0; row < rows.rowCount(); ++row)
            criteria_ += {.item = rows.value(row, 4).toInt(),
                          .description = rows.value(row, 0),
                          .condition = rows.value(row, 1),
                          .value = rows.value(row, 2),
                          .value2 = rows.value(row, 7),
                          .group = rows.value(row, 5).toInt()};
        const ResultSet general = db1.Query("EXECUTE ZSCriteriaGetGeneral " + list);
        if (general.isEmpty()) return;
        dfListName.SetEditText(general.value(0, 0));
        dfListOwner.SetEditText(general.value(0, 1));
        ckPublic.SetChecked(general.value(0, 2) == "1");
        ckExpand.SetChecked(general.value(0, 3) == "1");
        ckMerge.SetChecked(general.value(0, 4) == "1");
    }

    // The comparison covers the order, too. Of two different required criteria, editing the first
    // without altering it puts it behind the second, and that counts as a change.
    bool ChangesMade() override { return TBaseOKCancelForm::ChangesMade() || criteria_ != stored_; }

    // Also the index into criteria_, because show adds the rows in that order and the tree isn't
    // sorted; -1 if no row is current.
    int current() const { return lvCriteria.indexOfTopLevelItem(lvCriteria.currentItem()); }

    // Group by group; the row stays selected.
    void show(int selected) {
        lvCriteria.clear();
        for (const ProspectCriterion& each : criteria_)
            new QTreeWidgetItem(&lvCriteria, {each.description, each.condition, each.value, each.value2, each.GroupText()});
        for (int column = 0; column < lvCriteria.columnCount(); ++column) lvCriteria.resizeColumnToContents(column);
        // A selection of -1 falls to the first row.
        if (!criteria_.isEmpty()) lvCriteria.setCurrentItem(lvCriteria.topLevelItem(std::max(selected, 0)));
        const bool any = !criteria_.isEmpty();
        for (const auto& [command, possible] :
             {std::pair{"New Criteria", MaySave()}, {"Edit Criteria", any}, {"Delete Criteria", any && MaySave()}})
            menu().Enable(command, possible);
    }

    void edit(int row) {
        // The dialog works on a copy, so giving up leaves the row untouched.
        const auto edited = EditProspectCriterion(row < 0 ? ProspectCriterion() : criteria_[row]);
        if (!edited) return;
        // Taken out before the search, so that the place found is counted without the old row.
        if (row >= 0) criteria_.removeAt(row);
        // Finds the first row of a higher group, which puts the edited one last in its own: with
        // groups 0, 0, 1, 2 a new one of group 1 goes to index 3.
        const auto behind = std::ranges::upper_bound(criteria_, edited->group, {}, &ProspectCriterion::group);
        const int place = int(behind - criteria_.begin());
        criteria_.insert(place, *edited);
        show(place);
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        // Also true when there are no criteria at all, so an empty list is refused as well.
        if (std::ranges::none_of(criteria_, [](const ProspectCriterion& each) { return each.group == 0; })) {
            ask({.text = "At least one item must be in the required group.\r\n\r\nPlease update your criteria.",
                 .type = MessageType::Warning});
            return;
        }
        // The list's row and its criteria change together. If a statement throws, commit isn't
        // reached, and list and stored_ keep their former values.
        Transaction transaction;
        // The new list needs its key first, as the statements below all refer to it.
        const QString key = list.isEmpty() ? db1.ExecuteCommand("EXECUTE ZSListMaintain 'NEW'") : list;
        db1.Execute(QString("UPDATE ZSList SET ListName = %1, IsPublic = %2, IsExpanded = %3, IsMerge = %4, UserOwner = "
                            "%5 WHERE ZSListKey = %6")
                        .arg(QuotedStr(dfListName.GetEditText()), SQLBit(ckPublic.GetChecked()), SQLBit(ckExpand.GetChecked()),
                             SQLBit(ckMerge.GetChecked()), dfListOwner.GetSQLText(), key));
        // Replaced as a whole, so nobody has to track which criteria were added, moved or removed.
        db1.Execute("DELETE FROM ZSListCriteria WHERE ZSListKey = " + key);
        // The INSERT names no columns, so the values must follow the order of the table. The three
        // texts go in with a single arg call: in chained calls a "%6" typed into the first value
        // would be filled with the second.
        for (const ProspectCriterion& each : criteria_)
            db1.Execute(QString("INSERT INTO ZSListCriteria VALUES (%1, %2, %3, %4, %5, %6)")
                            .arg(key)
                            .arg(each.item)
                            .arg(each.group)
                            .arg(QuotedStr(each.condition), QuotedStr(each.value), QuotedStr(each.value2)));
        transaction.commit();
        list = key;
        stored_ = criteria_;
        TBaseOKCancelForm::bSaveClick();
    }
};

class TFormZentraSourceManageLists : public TBaseOKCancelForm {
public:
    TFormZentraSourceManageLists() : TBaseOKCancelForm("SO04") { addSaveItem("Select"); }
    // Set only by choose, through which each successful way out of this dialog goes.
    ChosenList chosen;

private:
    TQORSortedListView& lvLists = widget("lvLists", new TQORSortedListView);
    // Counted from 1 in the order in which ZSMaintainListGet returns the columns; the key is the
    // fifth and stays hidden.
    enum Column { ListName = 1, Owner, CreateDate, Public, Key };

    QString current() const { return lvLists.CellAt(Key); }

    void FormCreate() override {
        // An empty key together with modify tells the caller to edit a new list.
        menu().addItem("New", [this] { choose({.modify = true}); });
        // The copy is made in the database right here, before its criteria are edited, so it
        // remains even if the editor is then cancelled.
        menu().addItem("Copy",
                       [this] { choose({.list = db1.ExecuteCommand("EXECUTE ZSListMaintain 'COPY', " + current()), .modify = true}); });
        menu().addItem("Delete", [this] {
            // Read once before the question, so that the list deleted is the one whose key was
            // current when it was asked.
            const QString list = current();
            if (!confirm("Delete the list \"" + lvLists.CellAt(ListName) + "\"?") || IsInUse(TQORContext::Link, {list}, "ZSList")) return;
            db1.Execute("EXECUTE ZSListMaintain 'DELETE', " + list);
            KeepRecent(recentProspects, list, {});
            fill();
        });
        connect(&lvLists, &TQORGridSQL::doubleClicked, this, handler([this] { bSaveClick(); }));
        fill();
        resize(680, 420);
    }
    void FormShow() override { lvLists.setFocus(); }
    bool FormKeyDown(QKeyEvent& key) override {
        if (key.key() != Qt::Key_Return && key.key() != Qt::Key_Enter) return TBaseOKCancelForm::FormKeyDown(key);
        bSaveClick();
        return true;
    }

    void fill() {
        lvLists.HideColumns({Key});
        lvLists.FillListView("EXECUTE ZSMaintainListGet");
        // The commands depend on a row being current, so they are set again after each filling.
        SecurityChanged();
    }
    void SecurityChanged() override { // who may only read may choose, too
        TBaseOKCancelForm::SecurityChanged();
        const bool any = !current().isEmpty();
        for (const auto& [command, possible] :
             {std::pair{"Select", any}, {"New", MaySave()}, {"Copy", any && MaySave()}, {"Delete", any && MayDelete()}})
            menu().Enable(command, possible);
    }

    void choose(const ChosenList& list) {
        chosen = list;
        // Names the base class on purpose: the override below would call choose again and replace
        // what was just chosen.
        TBaseOKCancelForm::bSaveClick();
    }
    void bSaveClick() override {
        if (!current().isEmpty()) choose({.list = current()});
    }
};

} // namespace

QString EditProspectList(const QString& list) {
    // Lives until the function returns, so the list stays locked while the dialog is open. A new
    // list has no key yet and needs no lock.
    RowLock lock; // its criteria are replaced as a whole
    if (!list.isEmpty() && !lock.Take("ZSList", list)) {
        inform(lock.HolderName() + " is changing the criteria of this list. Use Refresh a little later.");
        return {};
    }
    TFormZentraSourceCriteria dialog(list);
    return dialog.ShowModal() == QDialog::Accepted ? dialog.list : QString();
}

std::optional<ChosenList> ManageProspectLists() {
    TFormZentraSourceManageLists dialog;
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.chosen;
}
