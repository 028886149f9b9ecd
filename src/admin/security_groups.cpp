/*
 * Manages security groups: the access level of their items, their members, and the adding and
 * removing of whole groups. Nearly all of this goes through the procedure SECURITY_GROUP_HELPER,
 * whose first argument names the action; one helper sends changes and another fetches lists.
 * Membership can be edited from the group's side or from the user's side, and both windows store
 * it through the same comparison of old and new. A newly created group is opened for editing at
 * once.
 */
#include "admin/security_groups.h"

#include "admin/chosen_record.h"
#include "admin/marked_rows.h"
#include "controls/fields/text_edit.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/sql.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/two_lists.h"
#include "screens/session/user_list.h"

#include <QAction>
#include <QKeyEvent>
#include <QLabel>
#include <QMenu>

namespace {

// Values that are left out are still passed, so the procedure gets four arguments each time. The
// action is quoted by hand and must be a plain word from the code, whereas the values go through
// QuotedStr.
void change(const char* action, const QString& value1, const QString& value2 = {}, const QString& value3 = {}) {
    db1.Execute(QString("EXECUTE SECURITY_GROUP_HELPER '%1', %2, %3, %4")
                    .arg(QLatin1String(action), QuotedStr(value1), QuotedStr(value2), QuotedStr(value3)));
}

// Reads a list of texts from the same procedure, with bound parameters instead of quoted ones.
QStringList ask(const char* action, const QString& value = {}) {
    return db1.QueryWith("EXECUTE SECURITY_GROUP_HELPER ?, ?", {QString(QLatin1String(action)), value}).texts();
}

// Blanks around the name and its letter case do not matter, so " (all) " counts too.
bool isFixed(const QString& group) { // has no levels of its own
    const QString name = group.trimmed().toUpper();
    return name == "(ALL)" || name == "(NONE)";
}

// Stores the left list of a window: those who came and those who went.
template <class Members>
void storeMembers(const QStringList& before, const QStringList& now, Members change) {
    // Names are compared without regard to case, so a mere difference in spelling removes nobody.
    // With A and B before and B and C now, A is removed, then B and C are added.
    for (const QString& one : before)
        if (!now.contains(one, Qt::CaseInsensitive)) change("USERREMOVE", one);
    // Those who stayed are sent as well, so USERADD has to accept somebody who is already a
    // member.
    for (const QString& one : now) change("USERADD", one);
}

struct Level {
    // The access is the text in the grid, the code is what the procedure receives, and the meaning
    // is for the legend.
    const char *access, *code, *meaning;
};
// The codes run against the order: "3" is no access and "0" the fullest. next() steps through
// these four entries by index and relies on their number.
constexpr Level levels[] = {{"None", "3", "No Access"}, // as they follow one another
                            {"R", "2", "Read Only"},
                            {"R/W", "1", "Read / Write / Print"},
                            {"R/W/D", "0", "Read / Write / Delete"}};

// Edits one group at a time on two pages, its items with their levels and its members. Several
// items can be set at once through the "Select" column, which is filled from the row menu or with
// F10 to F12.
class Tfrmmngsecgrp : public ChosenRecordForm {
public:
    Tfrmmngsecgrp() : ChosenRecordForm("Manage Security Groups", "Managing Security Group", {"SecurityGroup", "GroupName"}) {
        resize(1000, 640);
    }

private:
    QWidget& itemsPage = page("Group Items");
    MarkedRows items{*this,
                     {"QORGridSQL1", "LOOKUP_SECURITY_GROUP_OBJECT", "Name", "Access"},
                     [this](int row) {
                         // Moving a single item to its next level clears the selection of all rows
                         // first.
                         select(1, items.grid.GetRowCount(), false);
                         return next(row);
                     },
                     [](const QString& group, const QString& object, const QString& access) {
                         // Sends the code that belongs to the text, for example "1" for "R/W". A
                         // text that is not in the table writes nothing.
                         for (const Level& level : levels)
                             if (access == QLatin1String(level.access)) change("OBJECTUPDATE", group, object, QLatin1String(level.code));
                     }};
    QLabel& legend = widget("legend", new QLabel); // the current item's level stands out
    QWidget& membersPage = page("Group Members");
    TwoLists members{*this,
                     {.procedure = "GRID_LIST_GROUPMEMBERS",
                      .inside = "Users in this Group",
                      .outside = "Users NOT in this Group",
                      .key = "User ID",
                      .ordered = false},
                     [](const QString& group, bool inside) { return QuotedStr(group) + (inside ? ", 1" : ", 0"); },
                     [](const QString& group, const QStringList& users) {
                         // The old members are asked for at the moment of storing, not remembered
                         // from loading, so the comparison starts from what the database holds
                         // then.
                         storeMembers(ask("USERLIST", group), users,
                                      [&group](const char* action, const QString& user) { change(action, group, user); });
                         // Runs once, after all removals and additions are through.
                         db1.Execute("EXECUTE SECURITY_RECONCILE");
                     }};
    // The row where a selection range begins; rows count from 1, so 0 means that none was set.
    int rangeBegin_ = 0;

    QStringList Items() const override { return SecurityGroups(); }
    QString Pending() const override {
        // If both pages have changes, the text speaks of the users only.
        return (members.Changed() ? "There are changes pending on some of the group users.\r\n\r\n"
                                  : "There are security changes pending on some of the group items.\r\n\r\n") +
               ChosenRecordForm::Pending();
    }

    void FormCreate() override {
        items.grid.SetRowMenu([this](QMenu& menu) { fillMenu(menu); });
        // The legend depends on the current row, so it is drawn again after a click and after the
        // grid has been filled.
        for (auto signal : {&TQORGridSQL::clicked, &TQORGridSQL::doubleClicked, &TQORGridSQL::sqlDone})
            connect(&items.grid, signal, this, [this] { showLegend(); });
        // Applies to both lists of the members page. The administrators are fetched once and
        // copied into the callback; the user ID is put into capitals before the comparison, so
        // their names have to be in capitals too.
        for (TQORGridSQL* users : membersPage.findChildren<TQORGridSQL*>())
            users->SetRowColour([users, administrators = Administrators()](int row) {
                return administrators.contains(users->CellText("User ID", row).trimmed().toUpper()) ? house::missing : QColor();
            });
    }

    // A row number remembered from the previous group would point at some other item in the new
    // one.
    void AfterLoad() override { rangeBegin_ = 0; }

    void showLegend() {
        legend.setTextFormat(Qt::RichText);
        const QString now = items.grid.CellText("Access");
        QStringList meanings;
        for (const Level& level : levels) {
            const QString meaning = QString("%1: %2").arg(QLatin1String(level.access), QLatin1String(level.meaning));
            // With "R" in the current row, "R: Read Only" becomes bold and the other levels stay
            // plain.
            meanings.append(now == QLatin1String(level.access) ? QString("<b>%1</b>").arg(meaning) : meaning);
        }
        legend.setText(meanings.join(" &nbsp; &nbsp; "));
    }

    bool isReport(int row) const { return items.grid.CellText("Type", row) == "Report"; }

    // Reports are printed or not.
    QString next(int row) const {
        const QString now = items.grid.CellText("Access", row);
        // In a fixed group each item keeps the level it has.
        if (isFixed(PrimaryID())) return now;
        // A report at "None" goes to "R/W", and one at "R/W" back to "None".
        if (isReport(row)) return now == "None" ? "R/W" : now == "R/W/D" ? "R" : "None";
        // Other items go from None to R, R/W, R/W/D and back to None: the last index is 3, and (3
        // + 1) % 4 gives 0.
        for (int i = 0; i < 4; ++i)
            if (now == QLatin1String(levels[i].access)) return QLatin1String(levels[(i + 1) % 4].access);
        // A text that is not among the levels starts again at no access.
        return "None";
    }

    // --- Many at once

    bool isSelected(int row) const { return items.grid.CellText("Select", row) == "1"; }

    // Both ends are included. With an empty grid the range is 1 to 0 and the loop does nothing.
    void select(int from, int to, bool on) {
        for (int row = from; row <= to; ++row) items.grid.SetCellText("Select", on ? "1" : "0", row);
    }

    // Reports know only two states, so any level other than "None" becomes "R/W" for them, while
    // the other selected items take the level as it is. The current row may be among those
    // changed, hence the new legend.
    void setSelected(const QString& access) {
        for (int row = 1; row <= items.grid.GetRowCount(); ++row)
            if (isSelected(row)) items.Set(row, isReport(row) && access != "None" ? "R/W" : access);
        showLegend();
    }

    void fillMenu(QMenu& menu) {
        const int rows = items.grid.GetRowCount();
        // Without levels to change or rows to select there is nothing to offer, and the menu gets
        // no entries from here.
        if (isFixed(PrimaryID()) || rows == 0) return;
        menu.addAction("Select All", this, [this, rows] { select(1, rows, true); });
        menu.addAction("Unselect All", this, [this, rows] { select(1, rows, false); });
        menu.addSeparator();
        // Read-only and delete make no sense for reports, so a single selected report disables
        // these two entries. With nothing selected all four are disabled.
        bool any = false, report = false;
        for (int row = 1; row <= rows; ++row)
            if (isSelected(row)) {
                any = true;
                report = report || isReport(row);
            }
        const std::tuple<const char*, const char*, bool> sets[] = {{"Selected Items:  No Access", "None", true},
                                                                   {"Selected Screens:  Read Only", "R", !report},
                                                                   {"Selected Items:  Read / Write / Print", "R/W", true},
                                                                   {"Selected Screens:  Read / Write / Delete", "R/W/D", !report}};
        // The capture copies the pointer out of the loop's binding; it points to a string literal,
        // which stays valid when the entry is chosen later.
        for (const auto& [caption, access, allowed] : sets)
            menu.addAction(QLatin1String(caption), this, [this, access = access] { setSelected(QLatin1String(access)); })
                ->setEnabled(any && allowed);
        menu.addSeparator();
        // The key name behind the tab is only shown there; FormKeyDown() is what reacts to F10,
        // F11 and F12.
        menu.addAction("Current Item = Beginning of Selection Range\tF10", this, [this] { rangeBegin_ = items.grid.GetRow(); });
        const auto [from, to] = range();
        if (from == 0) {
            // A disabled entry stands in for the submenu until a beginning has been set and
            // another row is current.
            menu.addAction("&From Beginning of Selection Range to Current Item")->setEnabled(false);
            return;
        }
        const auto named = [this](int row) {
            return QString("[ %1 - %2 ]").arg(items.grid.CellText("Name", row), items.grid.CellText("Description", row));
        };
        QMenu* range = menu.addMenu(QString("&From %1 to %2").arg(named(from), named(to)));
        // Both ends count: from row 3 to row 7 makes 7 - 3 + 1 = 5 items.
        const QString count = QString(" %1 items ").arg(houseLocale.toString(to - from + 1));
        range->addAction(QString("&Select     ") + count + "\tF12", this, [this] { selectRange(true); });
        range->addAction(QString("&Unselect ") + count + "\tF11", this, [this] { selectRange(false); });
    }

    // From the remembered row to the current one, whichever comes first; zeros while there is no range.
    std::pair<int, int> range() const {
        const int current = items.grid.GetRow();
        // A range needs two different rows, so the beginning alone does not count as one.
        if (rangeBegin_ == 0 || rangeBegin_ == current) return {0, 0};
        // Puts the smaller row first: begun at 9 with row 4 current gives 4 and 9.
        return std::minmax({rangeBegin_, current});
    }

    void selectRange(bool on) {
        const auto [from, to] = range();
        if (from == 0) return;
        select(from, to, on);
        // The range is used up, and the next one needs a new beginning.
        rangeBegin_ = 0;
    }

    bool FormKeyDown(QKeyEvent& key) override {
        // The keys work only while the grid of items is visible and the group has levels of its
        // own; otherwise the base decides what they do.
        if (!items.grid.isVisible() || isFixed(PrimaryID())) return ChosenRecordForm::FormKeyDown(key);
        switch (key.key()) {
        case Qt::Key_F10: rangeBegin_ = items.grid.GetRow(); return true;
        case Qt::Key_F11: selectRange(false); return true;
        case Qt::Key_F12: selectRange(true); return true;
        default: return ChosenRecordForm::FormKeyDown(key);
        }
    }
};

// Edits the same membership from the other side: one user is chosen, and the lists hold groups.
class TfrmUserGroups : public ChosenRecordForm {
public:
    TfrmUserGroups() : ChosenRecordForm("Manage Security Groups", "Managing User Security for", {"CFG_UserProfile", "User_ID"}) {
        resize(1150, 560);
    }

private:
    TwoLists groups{*this,
                    {.procedure = "GRID_LIST_USERGROUPS",
                     .inside = "Groups this user is in",
                     .outside = "Groups this user is NOT in",
                     .key = "Group",
                     .ordered = false},
                    [](const QString& user, bool inside) { return QuotedStr(user) + (inside ? ", 1" : ", 0"); },
                    [](const QString& user, const QStringList& groups) {
                        // The loop runs over groups here, but USERADD and USERREMOVE expect the
                        // group before the user, so the callback puts them in that order.
                        storeMembers(ask("USERLISTMEMBERSHIP", user), groups,
                                     [&user](const char* action, const QString& group) { change(action, group, user); });
                    }};
    QLabel& note =
        widget("note", new QLabel("NOTE:  If a user is in more than one group, their effective rights will be the LEAST restrictive."));

    QStringList Items() const override { return ActiveUsers(); }
    QString Pending() const override {
        return QString("There are security group changes pending on this user.\r\n\r\n") + ChosenRecordForm::Pending();
    }
};

class Tfrmnewsecgrp : public TBaseOKCancelForm {
public:
    Tfrmnewsecgrp() : TBaseOKCancelForm("UT01") { setWindowTitle("Create Security Group"); }
    // Filled once the group has been stored, so it is of use only after the dialog was accepted;
    // NewSecurityGroup() reads it then.
    QString FGroupName;

private:
    TQORCombo& cbBase = field<TQORCombo>("cbBase", "Existing Security Group to base New Group on")
                            .items(SecurityGroups())
                            .notSaved()
                            .wide()
                            .onChange([this] { allow(); });
    TQORxEdit& edName = field<TQORxEdit>("edName", "New Security Group Name").length(30).notSaved().wide().onChange([this] { allow(); });
    TQORxEdit& edDescription = field<TQORxEdit>("edDescription", "New Security Group Description").length(100).notSaved().wide();

    void FormShow() override { cbBase.SetItemIndex(0); }
    // Saving needs a base group and a name that is not taken. Case is ignored, so "Sales" is
    // refused when "SALES" exists, and blanks around the name do not count.
    void allow() {
        const QString name = edName.GetEditText().trimmed();
        menu().SaveMenu()->setEnabled(!name.isEmpty() && !cbBase.GetCDCode().isEmpty() &&
                                      !cbBase.Items().contains(name, Qt::CaseInsensitive));
    }
    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        Transaction transaction;
        // If this throws, neither the commit nor the lines after it are reached, so the dialog is
        // not accepted and FGroupName stays empty.
        change("ADD", edName.GetEditText().trimmed(), edDescription.GetEditText().trimmed(), cbBase.GetCDCode());
        transaction.commit();
        FGroupName = edName.GetEditText().trimmed();
        TBaseOKCancelForm::bSaveClick();
    }
};

class Tfrmdelsecgrp : public TBaseOKCancelForm {
public:
    Tfrmdelsecgrp() : TBaseOKCancelForm("UT01") {
        setWindowTitle("Delete Security Group");
        addSaveItem("OK");
    }

private:
    TQORCombo& cbGroup =
        field<TQORCombo>("cbGroup", "Security Group to Delete").items(SecurityGroups()).notSaved().wide().onChange([this] { allow(); });

    void FormShow() override { cbGroup.SetItemIndex(0); }
    // The fixed groups can be picked in the combo but not deleted, as the save entry stays
    // disabled for them.
    void allow() { menu().SaveMenu()->setEnabled(!cbGroup.GetCDCode().isEmpty() && !isFixed(cbGroup.GetCDCode())); }
    void bSaveClick() override {
        // The removal is sent only after the question was confirmed.
        if (confirm("Delete this security group?\r\n\r\nThis group will be removed from all users who are currently members "
                    "of \r\nthis group.  If this is "
                    "the only group that a user belongs to, they will have \r\nno security after this delete and will be "
                    "unable to login to Calvane."))
            change("REMOVE", cbGroup.GetCDCode());
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

// Asks the database at each call; a window that keeps the result does not see groups added later.
QStringList SecurityGroups() { return ask("LIST"); }

void ManageSecurityGroups(const QString& first) {
    Tfrmmngsecgrp form;
    // The group has to be chosen before the window is shown, since ShowModal() returns only when
    // it is closed.
    form.Choose(first);
    form.ShowModal();
}

void ManageGroupsOfUsers() { TfrmUserGroups().ShowModal(); }

void NewSecurityGroup() {
    Tfrmnewsecgrp form;
    // A cancelled dialog ends here; otherwise the new group is opened so that its items and
    // members can be set.
    if (form.ShowModal() == QDialog::Accepted) ManageSecurityGroups(form.FGroupName);
}

void DeleteSecurityGroup() { Tfrmdelsecgrp().ShowModal(); }
