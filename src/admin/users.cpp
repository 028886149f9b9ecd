/*
 * Maintains the profiles in CFG_UserProfile together with each user's server login, permissions
 * and accounts at outside services. BeforeSave asks all questions and leaves the answers in
 * members such as heir_, dropsMatches_, locksHimselfOut_ and isPosted_; SaveRecord and AfterSave
 * then act on them, first on the profile and then on the login. DeleteRecord uses the same answers
 * but makes its database changes in a transaction. Both ways end in reconcile(), which also makes
 * FormCloseQuery run a last procedure when the window closes. While Trusted.FActive is set, the
 * menu items for editing are hidden and the form is for viewing.
 */
#include "admin/logins.h"
#include "admin/permissions.h"
#include "controls/dialogs/code_pickers.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/link_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "database/login_modes.h"
#include "database/outside_services.h"
#include "screens/forms/maintenance_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/records/record_changes.h"
#include "screens/services/job_posting.h"
#include "screens/session/desk_roles.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QCoreApplication>
#include <QGroupBox>
#include <QLabel>
#include <QStatusBar>

namespace {

// Who may log in. A profile and the login at the server are kept in step.
class TfrmManageUser : public TBaseMaintenanceForm {
public:
    TfrmManageUser()
        : TBaseMaintenanceForm("UT01", {"CFG_UserProfile", "User_ID"},
                               {.procedure = "GRID_LOOKUP_ManageUsers",
                                .key = "User ID",
                                .title = "Manage User",
                                .one = "user",
                                .none = "No users currently entered"}) {
        resize(1150, 660);
    }

private:
    QLabel& lblTitle = heading(Trusted.FActive ? "View Users" : "Manage Users");
    QWidget& generalPage = page("General");
    TQORxEdit& pdedUserID = field<TQORxEdit>("pdedUserID", "User ID", "User_ID").required().length(8).refuses([this] {
        return RefusedKey(pdedUserID, "User IDs");
    });
    TQORxEdit& pdedFirstName = field<TQORxEdit>("pdedFirstName", "First Name", "First_Name").required().left();
    TQORxEdit& pdedLastName = field<TQORxEdit>("pdedLastName", "Last Name", "Last_Name").required();
    TQORCombo& pdcbBranch = field<TQORCombo>("pdcbBranch", "Branch", "Branch_ID").codes("CFG_BranchProfile").required().right();
    TQORxEdit& pdedTitle = field<TQORxEdit>("pdedTitle", "Title", "Title");
    TQORLinkEdit& pdedEmail = field<TQORLinkEdit>("pdedEmail", "Email", "InternetSMTPEmail").mail().wide();
    TQORLinkEdit& pdedWeb = field<TQORLinkEdit>("pdedWeb", "WWW", "InternetHTTPWeb").wide();
    TQORCombo& pdcbLabelGroup = field<TQORCombo>("pdcbLabelGroup", "Label Group", "LabelGroup").labelGroups().required();
    TQORCombo& pdcbRoleTab = field<TQORCombo>("pdcbRoleTab", "Default Tab", "DefaultRoleTab").items(DeskRoleNames()).required();
    // The number is kept without dashes: "123-45-6789" becomes "123456789" when the field is left.
    TQORxEdit& pdedSSN = field<TQORxEdit>("pdedSSN", "Commissions SSN", "Social_Security_Number").onLeave([this] {
        pdedSSN.SetEditText(pdedSSN.GetEditText().remove(u'-'));
    });
    TQORCheckbox& pdckActive = field<TQORCheckbox>("pdckActive", "Active", "Active");
    TQORCheckbox& pdckVisible = field<TQORCheckbox>("pdckVisible", "Visible", "IsVisible");

    QGroupBox& passwordGroup = group("Login Password");
    // Of the login, not of the profile.
    TQORxEdit& edNewPassword = field<TQORxEdit>("edNewPassword", "New Password", "-").table("").notSaved().password().length(30);
    // The caption here is a placeholder, and AfterLoad puts in the row of the user shown.
    TQORCheckbox& ckRange = field<TQORCheckbox>("ckRange", "for users 1 to 1", "-").table("").notSaved();
    QLabel& lblEncrypted =
        widget("lblEncrypted", new QLabel("Passwords are encrypted for all users except SA.  See the 'Security\\LoginMode' system key."));

    QWidget& permissionsPage = page("Permissions");
    Permissions permissions{*this, "IsPersonalRoles"};

    QWidget& accountsPage = page("Accounts");
    QGroupBox& frenzyGroup = group("Data Frenzy");
    TQORxEdit& pdedFrenzyPassword = field<TQORxEdit>("pdedFrenzyPassword", "Password", "DataFrenzy_Password").length(11).password();
    QGroupBox& talentWiseGroup = group("TalentWise");
    TQORxEdit& pdedClientID = field<TQORxEdit>("pdedClientID", "Client ID", "TalentWise_ClientID");
    TQORxEdit& pdedAuthKey = field<TQORxEdit>("pdedAuthKey", "Auth Key", "TalentWise_AuthKey");
    QGroupBox& twitterGroup = group("Twitter");
    QLabel& lblTwitter = widget("lblTwitter", new QLabel);

    // Has to stay below permissions: members are initialised in the order of their declaration,
    // and both references come out of it.
    TQORCheckbox &administrator_ = permissions.of("IsAdministrator"), &publisher_ = permissions.of("IsWebPublisher");
    QAction *resetPassword_ = nullptr, *shareTwitter_ = nullptr, *resetTwitter_ = nullptr;
    bool reconciled_ = false; // the server's security has changed in this visit
    bool isPosted_ = false;   // the job-posting service has just learnt of the user
    // Set by mayLockOut(). The program ends once the change is done, and his login isn't taken
    // away while it is still in use.
    bool locksHimselfOut_ = false;
    QString typedID_;           // of a new user
    QString heir_;              // gets the matches of a user who leaves
    bool dropsMatches_ = false; // nobody gets them

    // --- The window

    void FormCreate() override {
        for (TQORxEdit* secret : {&pdedSSN, &pdedFrenzyPassword, &pdedAuthKey}) secret->A_QORSecret = true;
        // Ticking or clearing the permission changes at once which fields are required, not only
        // at the next load.
        publisher_.OnChange([this] { fitToPublishing(); });
        ckRange.setToolTip("Reset the password from the first user in the grid to the current user");
        lblEncrypted.setVisible(LoginMode(db1) == TLoginMode::Encrypted);
    }

    void MakeMenu() override {
        TBaseMaintenanceForm::MakeMenu();
        menu().addGap();
        resetPassword_ = menu().addItem("Reset Password", [this] { resetPassword(); });
        permissions.AddTo(menu());
        QAction* twitter = menu().addItem("Twitter");
        shareTwitter_ = menu().addSubItem(twitter, "Save for All Users...", [this] { shareTwitter(); });
        resetTwitter_ = menu().addSubItem(twitter, "Reset", [this] { resetTwitter(); });
        menu().addSubItem(twitter, "Reset All Users...", [this] { resetAllTwitter(); });
    }

    // Under a Windows login the server's groups decide who may enter.
    void SecurityChanged() override {
        // The base class goes first, so that the hiding below has the last word on the items it
        // handles.
        TBaseMaintenanceForm::SecurityChanged();
        const bool edits = mode() != Mode::Browse;
        for (const char* caption : {"New", "Edit", "Delete", "Save", "Cancel", "Reset Password", "Permissions", "Twitter"})
            if (QAction* item = menu().MenuItemByCaption(QLatin1String(caption)); item && Trusted.FActive) item->setVisible(false);
        // Not for a new user, whose password goes to GiveLogin when he is saved.
        resetPassword_->setEnabled(mode() == Mode::Edit);
        for (const char* caption : {"Permissions", "Twitter"}) menu().Enable(caption, edits);
    }

    void ListShown() override {
        const int users = list().GetRowCount();
        status().showMessage(houseLocale.toString(users) + " users");
    }

    QString RecordName() const override { return pdedFirstName.GetEditText() + u' ' + pdedLastName.GetEditText(); }

    void LoadNew() override {
        // Forgets the ID typed for the user before, so that the same ID typed again is checked
        // again.
        typedID_.clear();
        pdckActive.SetChecked(true);
        pdckVisible.SetChecked(true);
        pdcbBranch.ClearItemIndex();
        pdcbLabelGroup.SetEditText("DEFAULT");
        pdcbRoleTab.SetEditText("Service"); // where recruiters work
        permissions.CheckAll(false);
    }

    // Refreshes what depends on the user shown but doesn't come straight from a column: the
    // password fields, the range, the state of Twitter and the fields required for publishing.
    void AfterLoad() override {
        TBaseMaintenanceForm::AfterLoad();
        edNewPassword.Load({}); // it was for the one before
        if (Trusted.FActive) setWindowTitle("View Users");
        // With the seventh user of the list selected it says "for users 1 to 7". resetPassword()
        // takes the same row as its end.
        ckRange.SetLabel(QString("for users 1 to %1").arg(list().GetRow()));
        ckRange.Load({}); // asked for anew each time
        ckRange.SetEn(mode() == Mode::Edit);
        TUser shown;
        shown.ID = PrimaryID();
        // A new record has no ID yet, so nothing is read and the settings stay those of a fresh
        // TUser.
        if (!shown.ID.isEmpty()) shown.ReadSettings(db1);
        // The column holds the sealed password that SaveRecord writes, so the field gets the
        // readable one here.
        pdedFrenzyPassword.Load(shown.DataFrenzyPassword); // opened
        // A shared token in the system keys applies to all users. Resetting a single user is then
        // disabled.
        const bool shared = !db1.ConfigString("Calvane\\Twitter\\AccessToken").isEmpty();
        lblTwitter.setText(shared                      ? "Yes\nAll users are using the Twitter config keys for Twitter access"
                           : shown.TwitterAuthorized() ? "Yes"
                                                       : "No");
        shareTwitter_->setEnabled(shown.TwitterAuthorized());
        resetTwitter_->setEnabled(!shared);
        fitToPublishing();
    }

    // Publishing takes both the permission and an activated service. Only then are password and
    // mail address required, and isPublisherTaken() reads that requirement to see whether the
    // service must be told.
    void fitToPublishing() {
        const bool publishes = publisher_.GetChecked() && IsDataFrenzyActivated();
        pdedFrenzyPassword.SetEn(publishes && mode() != Mode::Browse);
        pdedFrenzyPassword.SetRequired(publishes);
        pdedEmail.SetRequired(publishes);
    }

    // --- Saving

    void KeyTyped() override { // says it once; saving does again
        // Stores the ID and compares it with the one before in a single step, so a key that leaves
        // the ID unchanged doesn't bring the message again.
        if (mode() == Mode::New && std::exchange(typedID_, pdedUserID.GetEditText()) != pdedUserID.GetEditText()) isTaken();
    }

    // Tells the user itself, so callers only have to stop.
    bool isTaken() const {
        const QString id = pdedUserID.GetEditText();
        const bool taken = db1.DoesTableRowExist(table(), QString("User_ID = ") + QuotedStr(id));
        if (taken) inform(QString("User ID %1 already exists.").arg(id));
        return taken;
    }

    // Falls back to the configured password for new logins. It is therefore empty only if nothing
    // was typed and nothing is configured.
    QString password() const {
        const QString typed = edNewPassword.GetEditText();
        return typed.isEmpty() ? db1.Config(Key::NewLoginPassword) : typed;
    }

    // A typed password counts as a change on its own, although the field isn't saved with the
    // profile.
    bool ChangesMade() override { return TBaseMaintenanceForm::ChangesMade() || !edNewPassword.GetEditText().isEmpty(); }

    // First drops the answers of an earlier save, which might otherwise hand over or delete
    // matches again. Then each check may stop the save. The job-posting service comes last,
    // because it hears of the user outside the database and should do so only when everything else
    // has passed.
    bool BeforeSave() override {
        heir_.clear();
        dropsMatches_ = locksHimselfOut_ = false;
        if (mode() == Mode::New && isTaken()) return false;
        // A user who already has a login needs no new password.
        if (pdckActive.GetChecked() && password().isEmpty() && !HasLogin(NewKey())) { // nobody enters with an empty one
            inform("Please enter a new password");
            edNewPassword.FocusEdit();
            return false;
        }
        // Anyone lacking one of the three goes through mayLockOut(), but it asks only if the user
        // is editing himself.
        const bool mayEnter = pdckVisible.GetChecked() && administrator_.GetChecked() && pdckActive.GetChecked();
        if (!mayEnter && !mayLockOut()) return false;
        // Counts only if this edit has cleared Active. Saving a user who was inactive before
        // doesn't ask about his matches again.
        const bool leaves = mode() != Mode::New && !pdckActive.GetChecked() && pdckActive.GetDataValueChanged();
        return (!leaves || matchesAreCaredFor()) && isPublisherTaken();
    }

    // Somebody else at once, himself after a question: his own login stays until the program has ended.
    bool mayLockOut() {
        // Besides answering, this notes for later steps that the user is editing himself. IDs are
        // compared in any spelling.
        locksHimselfOut_ = PrimaryID().compare(User.ID, Qt::CaseInsensitive) == 0;
        return !locksHimselfOut_ ||
               confirm(
                   "You are editing your own Calvane user id and are changing it\r\nto be unusable by either making yourself inactive or "
                   "invisible "
                   "or\r\nremoving your server administration privileges.\r\n\r\nContinuing with this course of action will make you no "
                   "longer "
                   "eligible to \r\noperate Calvane as an administrator and you will be immediately logged off \r\nafter the changes are "
                   "made.\r\n\r\nYou will not be able to log back in to Calvane using this user ID until \r\nsomeone with system "
                   "administration "
                   "privileges enables you again.\r\n\r\nAre you sure that you want to do this?");
    }

    // Who publishes orders logs in at the job-posting service with this password: it has to take it first.
    bool isPublisherTaken() {
        // Only a changed password of somebody who publishes is sent. In other cases the service
        // isn't called and the save goes on; if it refuses, the save stops.
        isPosted_ = pdedFrenzyPassword.A_QORRequired() && pdedFrenzyPassword.GetDataValueChanged();
        return !isPosted_ ||
               SyncUserToDataFrenzy(
                   {.userID = pdedUserID.GetEditText(),
                    .name = RecordName(),
                    .branchID = pdcbBranch.GetCDCode(),
                    .mail = pdedEmail.GetEditText(),
                    .password = pdedFrenzyPassword.GetEditText(),
                    .isKnown = db1.DoesTableRowExist(table(), QString("IsUserInDataFrenzy = 1 AND User_ID = ") + QuotedStr(PrimaryID()))});
    }

    // The saved matches of somebody who leaves go to a colleague, or go.
    bool matchesAreCaredFor() {
        // Yes needs a colleague to be picked and No needs a second confirmation. Without them, or
        // after Cancel, the result is false and the save or deletion is given up.
        switch (ask({.text = "Do you want to change ZentraMATCHes owned by this user in the library to another user? "
                             "If you say No, those ZentraMATCH library searches will be deleted. ",
                     .type = MessageType::Confirmation,
                     .buttons = {Answer::Yes, Answer::No, Answer::Cancel}})) {
        case Answer::Yes: {
            QStringList colleagues = lookupItems({.table = "CFG_USERPROFILE"}).texts;
            // The user himself mustn't be offered as his own heir.
            colleagues.removeIf([this](const QString& one) { return CodeOf(one) == PrimaryID(); });
            heir_ = CodeOf(pickItem(this, "ZentraMATCH - Change User Owner", colleagues));
            return !heir_.isEmpty();
        }
        case Answer::No: dropsMatches_ = confirm("Are you sure you want to continue? "); return dropsMatches_;
        default: return false;
        }
    }

    bool SaveRecord() override {
        // Asked before the base class saves, so that the answer doesn't depend on what saving does
        // to the state of the field.
        const bool newFrenzyPassword = pdedFrenzyPassword.GetDataValueChanged();
        if (!TBaseMaintenanceForm::SaveRecord()) return false;
        const QString user = QuotedStr(PrimaryID());
        // The password is sealed in a statement of its own after the base class has saved, so the
        // sealed text is what stays in the column.
        if (newFrenzyPassword)
            db1.ExecuteWith("UPDATE CFG_UserProfile SET DataFrenzy_Password = ? WHERE User_ID = ?",
                            {SealedSetting(db1, pdedFrenzyPassword.GetEditText()), PrimaryID()});
        // Set only after the service has accepted the user. The next time, isPublisherTaken()
        // finds this mark and reports him as known.
        if (isPosted_) db1.Execute(QString("UPDATE CFG_UserProfile SET IsUserInDataFrenzy = 1 WHERE User_ID = ") + user);
        passOnMatches();
        return true;
    }

    // At most one of the two applies, since matchesAreCaredFor() sets either an heir or the
    // deletion. If the question never came, neither is set and the matches stay as they are.
    void passOnMatches() {
        const QString user = QuotedStr(PrimaryID());
        if (!heir_.isEmpty()) db1.Execute(QString("EXECUTE QORZM_UPDATE_USER_OWNER %1, %2, NULL").arg(user, QuotedStr(heir_)));
        if (dropsMatches_) db1.Execute(QString("DELETE FROM ZentraMATCHSearches WHERE UserKey = ") + user);
    }

    void AfterSave(bool added) override {
        const WaitCursor wait;
        // A typed password for an existing login goes through resetPassword(), which also follows
        // the box for a range of users. Somebody without a login gets it from GiveLogin below.
        if (pdckActive.GetChecked() && !edNewPassword.GetEditText().isEmpty() && HasLogin(PrimaryID())) resetPassword();
        // Administrators may view the log even without that permission. An inactive user loses his
        // login, except one just added, who never had one here, and the user who is editing
        // himself.
        if (pdckActive.GetChecked())
            GiveLogin(PrimaryID(), password(), administrator_.GetChecked(), permissions.of("IsPayrollEdit").GetChecked(),
                      permissions.of("IsFullSSNVisible").GetChecked(),
                      administrator_.GetChecked() || permissions.of("IsLogViewable").GetChecked());
        else if (!added && !locksHimselfOut_)
            TakeLogin(PrimaryID());
        reconcile();
        // Comes last, because reconcile() still needs the connection of the user who is locking
        // himself out.
        if (locksHimselfOut_) QCoreApplication::exit();
    }

    // Lists of tasks offer whoever is inactive by name, but nobody who is gone.
    bool leavesNoTasks() const {
        // Only open tasks count, and completed ones don't hold up the deletion. In the message %L2
        // writes the number with the separators of the locale.
        const int tasks =
            QORStrToInt(db1.ExecuteCommand("SELECT COUNT(*) FROM Planner WHERE IsCompleted = 0 AND UserOwner = " + QuotedStr(PrimaryID())));
        return tasks == 0 ||
               confirm(QString("%1 still has %L2 open %3. Nobody will be reminded of them any more, and only the list of all users "
                               "shows them. An inactive user keeps a list.\r\rDelete this user all the same ?")
                           .arg(RecordName())
                           .arg(tasks)
                           .arg(tasks == 1 ? "task or appointment" : "tasks and appointments"));
    }

    bool DeleteRecord() override {
        // Kept because TakeLogin needs the ID after the record is gone.
        const QString user = PrimaryID();
        heir_.clear();
        dropsMatches_ = false;
        // Without saved matches there is nothing to hand over, and the question is skipped.
        const bool owns = db1.DoesTableRowExist("ZentraMATCHSearches", QString("UserKey = ") + QuotedStr(user));
        // All questions come before the transaction, so it doesn't stay open while somebody thinks
        // about an answer.
        if (!mayLockOut() || !leavesNoTasks() || (owns && !matchesAreCaredFor())) return false;
        Transaction transaction;
        // The matches are passed on while the profile still exists, and in the same transaction,
        // so they don't move unless the profile is deleted too.
        passOnMatches();
        if (!TBaseMaintenanceForm::DeleteRecord()) return false;
        transaction.commit();
        // Only after the commit: a deletion that fails leaves the login in place.
        if (!locksHimselfOut_) TakeLogin(user);
        reconcile();
        if (locksHimselfOut_) QCoreApplication::exit();
        return true;
    }

    // Runs after every save and deletion, as permissions or logins may have changed. It tells
    // other screens about the matches only if some were passed on or deleted.
    void reconcile() {
        if (!heir_.isEmpty() || dropsMatches_) recordChanges.Tell("ZentraMATCHSearches");
        db1.Execute("EXECUTE SECURITY_RECONCILE");
        reconciled_ = true;
    }

    bool FormCloseQuery() override {
        if (!TBaseMaintenanceForm::FormCloseQuery()) return false;
        // Resets the mark as it reads it, so the procedure and the advice come once for each round
        // of changes, and not at all if nothing was saved or deleted.
        if (!std::exchange(reconciled_, false)) return true;
        db1.Execute("EXECUTE QORSYS_FIXUSERS 1");
        if (!Trusted.FActive)
            ask({.text = "Because changes have been made to user properties or permissions,\r\nit is recommended to use the "
                         "\"Manage Security\" option to "
                         "confirm\r\nyour users' security settings.",
                 .type = MessageType::Warning});
        return true;
    }

    // --- Passwords

    void resetPassword() {
        // Only what was typed counts, not the configured password that the method of the same name
        // falls back to. The copy is also needed because the field is emptied along the way.
        const QString password = edNewPassword.GetEditText();
        if (password.isEmpty()) {
            inform("Please enter a new password");
            return edNewPassword.FocusEdit();
        }
        const auto name = [this](int row) { return list().CellText(QString("Name"), row); };
        // The range runs from the first row of the list to the selected one, in the order the list
        // has at the moment.
        const int last = list().GetRow();
        if (!ckRange.GetChecked()) {
            SetLoginPassword(PrimaryID(), password);
            edNewPassword.Load({}); // done
            return inform(QString("The login password of %1 has been reset.").arg(RecordName()));
        }
        // A No leaves the typed password in its field, so the box can be cleared and the reset
        // tried again.
        if (!confirm(QString("Reset the passwords for %1 users ?").arg(last))) return;
        bool all = true;
        // The try stands inside the loop, so that one failure doesn't end it. If row 3 of 5 fails
        // and the answer is Yes, rows 4 and 5 still get the password. After any failure the typed
        // password stays in the field and the message of success is left out.
        for (int row = 1; row <= last; ++row) try {
                SetLoginPassword(list().CellText("User ID", row), password);
            } catch (const EAbort&) {
                all = false;
                if (!confirm(QString("Error resetting the password for %1.\r\rContinue resetting the passwords of the remaining users ?")
                                 .arg(name(row))))
                    break;
            }
        if (all) edNewPassword.Load({});
        if (all) inform(QString("The login passwords of the users from %1 to %2 have been reset.").arg(name(1), name(last)));
    }

    // --- Twitter

    void shareTwitter() {
        if (!confirm("Save this user's Twitter account and authorization settings\rin the config keys so they are shared by all users?"))
            return;
        // Reads the user's settings from the database again instead of taking them from the form,
        // which shows only whether he is authorized.
        TUser shown;
        shown.ID = PrimaryID();
        shown.ReadSettings(db1);
        shown.SaveTwitterConfigKeys(false);
    }

    void resetTwitter() {
        db1.Execute(QString("EXECUTE TW_UPDATE_TWITTER_CREDENTIALS ") + QuotedStr(PrimaryID()));
        // The record isn't loaded again, so the text and the menu item are brought up to date by
        // hand.
        lblTwitter.setText("No\nThis user's settings have been cleared");
        shareTwitter_->setEnabled(false);
    }

    void resetAllTwitter() {
        if (!confirm("Reset the Twitter authorization settings for all users?")) return;
        const WaitCursor wait;
        // Clears the columns of all profiles. The shared system keys are separate and follow
        // through SaveTwitterConfigKeys below; if that fails, the message of success doesn't
        // appear.
        db1.Execute("UPDATE CFG_UserProfile SET twitter_access_token = NULL, twitter_access_secret = NULL, twitter_auth_pin = NULL");
        recordChanges.Tell(table(), {}, this); // which tells it itself
        if (!TUser().SaveTwitterConfigKeys(true)) return;
        // Also brings the label and the menu item of the user shown up to date.
        resetTwitter();
        inform("The Twitter settings have been cleared for all users");
    }
};

} // namespace

void RegisterUsers() { RegisterModalScreen<TfrmManageUser>("USERS"); }
