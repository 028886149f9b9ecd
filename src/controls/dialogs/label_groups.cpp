/*
 * Manages label groups, which are sets of rows in QORScreenLabels told apart by their LabelGroup.
 * CustomizeLabels() first writes what is pending and then opens a manager, whose radio buttons
 * choose between changing, deleting, creating and stopping; the choice is carried out when its
 * Close button is pressed. The dialogs share their state through LabelList(): a change of group
 * sets the name first and then reads the labels again, and managing is switched on or off last.
 * The password dialog and the plain list of a group stand beside this and change no group.
 */
#include "controls/dialogs/label_groups.h"

#include "controls/captions/screen_labels.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "controls/form/field_dialog.h"
#include "controls/session.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"

#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QTableWidget>

namespace {

// Preselected as the base of a new group, and refused as the name of one in whatever case it is
// typed.
constexpr QLatin1String defaultGroup("DEFAULT");

// Compares exactly, so case counts. Two empty fields match, which lets callers treat the password
// as optional. After a mismatch both are emptied for a new try, and false tells the caller to keep
// its dialog open.
bool samePasswords(TQORxEdit& first, TQORxEdit& again) {
    if (first.GetEditText() == again.GetEditText()) return true;
    showError("The passwords do not match each other");
    first.Clear();
    again.Clear();
    first.FocusEdit();
    return false;
}

// --- A new group begins as a copy of another one.

class NewGroup : public FieldDialog {
public:
    explicit NewGroup(QWidget* parent) : FieldDialog(parent, "GroupHelperDlg", "Create New Label Group") {
        base_.SelectCode(defaultGroup);
        button("Save", [this] { save(); });
        button("Close", [this] { reject(); });
        name_.FocusEdit();
    }

    // Still readable after exec() has returned, as long as the dialog object lives; manage() takes
    // the new name from here.
    QString group() const { return name_.GetEditText(); }

private:
    void save() {
        // The local name hides the method, hence this->.
        const QString group = this->group();
        if (!samePasswords(password_, again_)) return;
        // A group exists through its rows alone, so one row with that name is enough to refuse it.
        if (group.isEmpty() || group.compare(defaultGroup, Qt::CaseInsensitive) == 0 ||
            db1.DoesTableRowExist("QORScreenLabels", QString("LabelGroup = ") + QuotedStr(group)))
            return name_.Reject("This group already exists");
        // The copied rows and the password belong together, so both are written before the one
        // commit.
        Transaction transaction;
        // The PASSWORD row is left out, or the new group would inherit the password of its base.
        // Both values go in by a single arg() call, which replaces in one pass, so a "%2" typed in
        // a group name stays plain text.
        db1.Execute(QString("INSERT INTO QORScreenLabels (ScreenName, FieldName, Caption, FontColor, Visible, ReadOnly, "
                            "HelpURL, LabelGroup, UserRequired) SELECT ScreenName, FieldName, Caption, FontColor, Visible, "
                            "ReadOnly, HelpURL, %1, UserRequired FROM QORScreenLabels WHERE %2 AND ScreenName <> 'PASSWORD'")
                        .arg(QuotedStr(group), TQORCustomLabelList::GroupCondition(base_.GetEditText())));
        writeGroupPassword(group, password_.GetEditText());
        transaction.commit();
        accept();
    }

    QLabel& about_ = widget("lblBase", new QLabel("Please select a group on which to base this new group:"));
    TQORCombo& base_ = field<TQORCombo>("ExistingGroup", "Base Group").labelGroups().required().wide();
    TQORxEdit& name_ = field<TQORxEdit>("groupname", "Group Name").required().length(30).wide();
    QLabel& hint_ = widget("lblPassword", new QLabel("Group Override Password (Optional)"));
    TQORxEdit& password_ = field<TQORxEdit>("NewPass", "New Password").password().length(30).wide();
    TQORxEdit& again_ = field<TQORxEdit>("AgainPass", "Repeat Password").password().length(30).wide();
};

// --- The manager

class Manager : public FieldDialog {
public:
    explicit Manager(QWidget* parent) : FieldDialog(parent, "frmNewGroup", "Manage Custom Labels") {
        setMinimumWidth(420);
        button("&Close", [this] { finish(); });
        show_ = &button("Sho&w Group", [this] { showLabelGroup(this, group_.GetEditText()); });
        show_->setToolTip("Show the selected label group");
        // The handlers have to be in place before a choice is checked below, because that first
        // check is what sets the enabled state of the fields.
        for (TQORRadioButton* choice : {&select_, &delete_, &create_, &stop_}) choice->OnChange([this] { enable(); });
        const QString group = LabelList().ShownGroupName();
        const bool assigning = LabelList().Assigning();
        state_.setText(assigning ? QString("You are currently managing the label group \"%1\"").arg(group)
                                 : QString("You are not currently managing a label group.\n"
                                           "Your current label group is %1")
                                       .arg(group));
        // Both lists start at the group now shown, and they must be filled before a code can be
        // selected in them.
        for (TQORCombo* groups : {&group_, &deleted_}) {
            groups->FillCombo();
            groups->SelectCode(group);
        }
        remain_.SetChecked(LabelList().StaysForTesting);
        // Someone who is managing a group most likely comes back to stop; otherwise to pick a
        // group.
        TQORRadioButton& likely = assigning ? stop_ : select_;
        likely.SetChecked(true); // which enables what it needs
        likely.FocusEdit();
    }

private:
    // Keeps the choices in step with whether a group is being managed. While one is, the group
    // can't be switched, created or deleted, and the password fields open up for it. While none
    // is, it is the other way round: the group can be picked, but no password typed.
    void enable() {
        const bool assigning = LabelList().Assigning();
        group_.SetEn(select_.GetChecked() && !assigning);
        password_.SetEn(select_.GetChecked() && assigning);
        again_.SetEn(select_.GetChecked() && assigning);
        create_.SetEn(!assigning);
        delete_.SetEn(!assigning);
        show_->setEnabled(select_.GetChecked());
        deleted_.SetEn(delete_.GetChecked());
        remain_.SetEn(stop_.GetChecked());
    }

    // Carries out the checked choice; Select and Create both end in manage(). When remove() or
    // manage() returns false, through a refusal, a mismatch or a cancelled dialog, the manager
    // stays open and nothing below runs.
    void finish() {
        if (stop_.GetChecked())
            stop();
        else if (delete_.GetChecked() ? !remove() : !manage())
            return;
        accept();
        // Runs after whichever choice went through. The statement names no group, so these rows go
        // from all of them; rows that hide the two labels have another Visible value and stay.
        db1.Execute("DELETE FROM QORScreenLabels WHERE ScreenName = 'frmEmpPastEmployer' AND Visible = 1 AND "
                    "FieldName IN ('lblStart', 'lblEnd')");
    }

    // Ends managing. Unless the user wants to stay in the group for testing, the group from his
    // own profile comes back, and its labels are read before managing is switched off.
    void stop() {
        // Kept in the label list rather than here, so the box shows the same answer when the
        // manager is opened again.
        LabelList().StaysForTesting = remain_.GetChecked();
        if (!LabelList().StaysForTesting) {
            LabelList().SetGroupName(
                db1.ExecuteCommand(QString("SELECT LabelGroup FROM CFG_UserProfile WHERE User_ID = ") + QuotedStr(fieldSession().userID)));
            LabelList().ReadQORScreenLabels();
        }
        LabelList().ChangeLabels(false);
    }

    bool remove() {
        if (!confirm("Are you sure you want to do this?\n\nThis operation cannot be undone. All of the custom "
                     "labels\nfor this group will be deleted."))
            return false;
        // Rows for 'Help for The Screen' outlive the group's captions.
        db1.Execute(QString("DELETE FROM QORScreenLabels WHERE %1 AND FieldName <> 'Help for The Screen'")
                        .arg(TQORCustomLabelList::GroupCondition(deleted_.GetEditText())));
        // The screens still show the captions just deleted, so the shown group has to be given up
        // as well.
        if (deleted_.GetEditText() == LabelList().ShownGroupName()) {
            LabelList().SetGroupName({});
            LabelList().ReadQORScreenLabels(); // the captions on the screens go with it
        }
        return true;
    }

    // Starts managing the picked or newly made group, or goes on with the present one. Returns
    // false while the manager has to stay open.
    bool manage() {
        if (!samePasswords(password_, again_)) return false;
        QString group = group_.GetEditText();
        if (create_.GetChecked()) {
            NewGroup dialog(this);
            // A cancelled new group leads back to the manager with nothing changed.
            if (dialog.exec() != Accepted) return false;
            group = dialog.group();
        }
        // Reading again is needed unless this very group is already being managed. With "Sales"
        // shown and managed, "sales" counts as the same and its labels are left alone; with
        // "Sales" shown but not managed, they are read afresh.
        if (group.compare(LabelList().ShownGroupName(), Qt::CaseInsensitive) != 0 || !LabelList().Assigning()) {
            LabelList().SetGroupName(group);
            LabelList().ReadQORScreenLabels();
        }
        // An empty field leaves the password as it is. This has to follow the switch of group
        // above, since the call names no group itself.
        if (!password_.GetEditText().isEmpty()) LabelList().SetPassword(password_.GetEditText());
        LabelList().ChangeLabels(true);
        return true;
    }

    // Set in the constructor before the radio buttons get their handler, because enable() uses it.
    QPushButton* show_;
    QLabel& state_ = widget("lblCurrentState", new QLabel);
    TQORRadioButton& select_ = field<TQORRadioButton>("rbSelect", "&Add or Change Custom Labels for Group", "Choice").wide();
    TQORCombo& group_ = field<TQORCombo>("pdcbCurrentGroups", "Current Groups").labelGroups().wide();
    TQORxEdit& password_ = field<TQORxEdit>("NewPass", "New Password").password().length(30).wide();
    TQORxEdit& again_ = field<TQORxEdit>("AgainPass", "Repeat Password").password().length(30).wide();
    TQORRadioButton& delete_ = field<TQORRadioButton>("rbDelete", "&Delete All Custom Labels for Group", "Choice").wide();
    TQORCombo& deleted_ = field<TQORCombo>("pdcbDeleteGroup", "Current Groups").labelGroups().wide();
    TQORRadioButton& create_ = field<TQORRadioButton>("rbCreate", "Create a &New Custom Label Group", "Choice").wide();
    TQORRadioButton& stop_ = field<TQORRadioButton>("rbDone", "&Stop Managing Label Group", "Choice").wide();
    TQORCheckbox& remain_ = field<TQORCheckbox>("cbremain", "&Remain in current label group for testing").wide();
};

// Allows a single try: a wrong password shows the error and closes the dialog as rejected, so the
// caller needs to look at nothing but the result of exec().
class Password : public FieldDialog {
public:
    explicit Password(QWidget* parent)
        : FieldDialog(parent, "frmLblPass",
                      LabelList().GroupName().isEmpty() ? "Password for the DEFAULT label group"
                                                        : QString("Label Group \"%1\" Password").arg(LabelList().GroupName())) {
        button("&OK", [this] { check(); });
        button("&Cancel", [this] { reject(); });
    }

private:
    void check() {
        if (LabelList().PasswordFits(password_.GetEditText())) return accept();
        showError("Invalid Password");
        reject();
    }

    TQORxEdit& password_ = field<TQORxEdit>("qorxpassword", "Label Group Password").password();
};

} // namespace

void CustomizeLabels(QWidget* parent) {
    if (LabelList().Assigning()) {
        LabelList().WriteQORScreenLabels();
        if (LabelList().LabelsChanged()) return; // they couldn't be saved, and would be lost with the group
    }
    Manager(parent).exec();
}

// The form goes back to its designed labels only after the password was accepted; a cancel or a
// wrong one leaves it untouched.
void ResetChangedLabelsWithPassword(FormFields& form) {
    if (Password(&form.fieldArea()).exec() == QDialog::Accepted) form.showDesignedLabels();
}

void showLabelGroup(QWidget* parent, const QString& group) {
    // The order of the columns matters: the headings and the loop below go by position. The
    // PASSWORD row is kept out of the list.
    const ResultSet rows = db1.Query(QString("SELECT ScreenName, FieldName, Caption, FontColor, Visible, ReadOnly, UserRequired FROM "
                                             "QORScreenLabels WHERE %1 AND ScreenName <> 'PASSWORD' ORDER BY ScreenName, FieldName")
                                         .arg(TQORCustomLabelList::GroupCondition(group)));
    FieldDialog dialog(parent, "frmShowLabelGroup", QString("Label Group ") + group);
    dialog.widget(
        "lblTitle",
        new QLabel(QString("%1 %2 in group").arg(houseLocale.toString(rows.rowCount()), rows.rowCount() == 1 ? "label" : "labels")));
    auto& table = dialog.widget("gridLabels", new QTableWidget(rows.rowCount(), 7));
    table.setHorizontalHeaderLabels({"Screen", "Field", "Caption", "Color", "Visible", "Read Only", "User Required"});
    table.setSelectionBehavior(QAbstractItemView::SelectRows);
    table.setEditTriggers(QAbstractItemView::NoEditTriggers);
    table.verticalHeader()->hide();
    for (int row = 0; row < rows.rowCount(); ++row)
        for (int column = 0; column < 7; ++column) {
            QString text = rows.value(row, column);
            // A caption kept in braces is shown without them: "{Name}" has 6 characters, and the 4
            // from position 1 give "Name".
            if (column == 2 && text.startsWith(u'{')) text = text.mid(1, text.size() - 2);
            // Columns 4 to 6 are switches; whatever is not "1", an empty value included, reads as
            // No.
            if (column > 3) text = text == "1" ? "Yes" : "No";
            table.setItem(row, column, new QTableWidgetItem(text));
        }
    // Six widths for seven columns, as the last one stretches over what is left.
    const int widths[] = {145, 145, 190, 105, 65, 85};
    for (int column = 0; column < 6; ++column) table.setColumnWidth(column, widths[column]);
    table.horizontalHeader()->setStretchLastSection(true);
    table.horizontalHeader()->setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    dialog.addCloseButton();
    dialog.resize(850, 480);
    dialog.exec();
}
