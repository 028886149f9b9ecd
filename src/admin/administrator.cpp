/*
 * Decides whether the user may do administrative work, and changes the administrator's, the user's
 * own and the branch password. The administrator's password is proved by logging in with it on a
 * separate connection; it then stays in CLOptions.SAPassword, where later checks and
 * ConnectAsAdministrator find it, so MayAdminister by password has to come first. The branch
 * password is compared with a value in CFG_CONFIGURATION instead. The three changes share one
 * dialog, which is handed the actual change as a function and closes only when that returns true.
 */
#include "admin/administrator.h"

#include "admin/logins.h"
#include "controls/fields/text_edit.h"
#include "core/messages.h"
#include "core/secrets.h"
#include "core/sql.h"
#include "database/database.h"
#include "database/login_modes.h"
#include "screens/forms/dialog_form.h"
#include "screens/session/command_line.h"
#include "screens/session/user.h"

#include <functional>

namespace {

// Only collects a password and checks nothing: the caller reads password() once ShowModal has
// returned Accepted.
class TfrmSvrMgrPass : public TBaseOKCancelForm {
public:
    explicit TfrmSvrMgrPass(const char* label = "Administration Password") : TBaseOKCancelForm("UT01") {
        pdePassword.SetLabel(QLatin1String(label));
        setWindowTitle("Administration Password Entry");
        addSaveItem("OK");
    }
    QString password() const { return pdePassword.GetEditText(); }

private:
    TQORxEdit& pdePassword =
        field<TQORxEdit>("pdePassword", "Administration Password").password().notSaved().onEnterKey([this] { bSaveClick(); });
};

class TfrmChangePassword : public TBaseOKCancelForm {
public:
    using Change = std::function<bool(const QString& before, const QString& after)>; // false, or an error: it stays open

    explicit TfrmChangePassword(Change change, bool mayBeEmpty = false)
        : TBaseOKCancelForm("PW01"), change_(std::move(change)), mayBeEmpty_(mayBeEmpty) {
        addSaveItem("OK");
    }

private:
    const Change change_;
    const bool mayBeEmpty_;
    TQORxEdit& pdeOld = field<TQORxEdit>("pdeOld", "Old Password").password().length(30).notSaved().wide();
    TQORxEdit& pdeNew = field<TQORxEdit>("pdeNew", "New Password").password().length(30).notSaved().wide();
    TQORxEdit& pdeConfirm =
        field<TQORxEdit>("pdeConfirm", "Confirm Password").password().length(30).notSaved().wide().onEnterKey([this] { bSaveClick(); });

    void bSaveClick() override {
        const QString after = pdeNew.GetEditText();
        // Two empty fields would agree in the next test, so emptiness has to be refused
        // separately. Only the branch password may be empty, which removes it.
        if (after.isEmpty() && !mayBeEmpty_) return inform("The new password must be at least 1 character long");
        if (after != pdeConfirm.GetEditText()) return pdeNew.Reject("The New and Confirm passwords are not the same");
        // Focus moves before the call because an error thrown by change_ would skip whatever
        // follows it.
        pdeOld.FocusEdit(); // the server may refuse it
        if (change_(pdeOld.GetEditText(), after)) TBaseOKCancelForm::bSaveClick();
    }
};

// Logs in to the data source that db1 uses and then switches to its database, so that later
// statements meet the same tables. A refused login leaves as an exception.
void connectAs(TQORDatabase& database, const QString& password) {
    database.ConnectSADSN(db1.DataSource().trimmed(), password);
    database.Execute(QString("USE ") + BracketedName(db1.DatabaseName()));
}

} // namespace

// What was typed is known until the next login.
bool MayAdminister(bool byPassword) {
    // Under a Windows login the profile alone decides and nothing is asked. Any answer but "1"
    // means no.
    if (Trusted.FActive && !byPassword)
        return db1.ExecuteCommand(QString("SELECT IsAdministrator FROM CFG_UserProfile WHERE USER_ID = ") + QuotedStr(db1.UserName())) ==
               "1";

    QString password = CLOptions.SAPassword;
    const bool known = !password.isEmpty();
    if (!known) {
        TfrmSvrMgrPass entry;
        // Cancel and an empty entry both count as giving up, before any connection is tried.
        if (entry.ShowModal() != QDialog::Accepted || entry.password().isEmpty()) return false;
        password = entry.password();
    }
    TQORDatabase server;
    try {
        const QuietErrors quiet(server);
        connectAs(server, password);
    } catch (const EAbort&) {
        // Without this the next call would try the same wrong password again instead of asking for
        // another.
        CLOptions.SAPassword.clear();
        showError(known ? "Invalid Password used on command line" : "Invalid Password");
        return false;
    }
    // Kept only now that the server has accepted it.
    CLOptions.SAPassword = password;
    // Uses the administrator's connection, which ends when this function returns, and not the
    // user's own.
    if (User.IsAdministrator) LetAdminister(server, db1.UserName(), true); // a script may have made his profile
    return true;
}

void ConnectAsAdministrator(TQORDatabase& database) { connectAs(database, CLOptions.SAPassword); }

void ChangeAdministratorPassword() {
    TfrmChangePassword([](const QString& before, const QString& after) {
        TQORDatabase database;
        // Logging in is the test of the old password: if it fails, neither the server nor the
        // remembered password changes.
        connectAs(database, before);
        database.ExecuteWith("EXECUTE sp_password ?, ?, 'sa'", {before, after});
        CLOptions.SAPassword = after;
        inform("SA password changed");
        return true;
    }).ShowModal();
}

void ChangeOwnPassword() {
    TfrmChangePassword([](const QString& before, const QString& after) {
        // In the Encrypted mode the login's password is the encrypted form of what is typed, so
        // the old and the new one both go through stored().
        const bool encrypts = LoginMode(db1) == TLoginMode::Encrypted;
        const auto stored = [encrypts](const QString& password) { return encrypts ? EncryptPassword(password) : password; };
        db1.ExecuteWith("EXECUTE sp_password ?, ?", {stored(before), stored(after)});
        // Reached only when the server has taken the change. Every copy held here must follow it,
        // in the same stored form.
        db1.RememberPassword(stored(after));
        User.Password = CLOptions.password = stored(after);
        inform("Your password has been changed");
        return true;
    }).ShowModal();
}

// --- The password in front of branch security

static QString branchPassword() { return db1.ExecuteCommand("SELECT BranchSecurityPassword FROM CFG_CONFIGURATION").trimmed(); }

// An empty password is written as NULL and not hashed, since a hash of nothing would look like a
// password that is set.
static void storeBranchPassword(const QString& password) {
    db1.ExecuteWith("UPDATE CFG_CONFIGURATION SET BranchSecurityPassword = ?",
                    {password.isEmpty() ? TQORDatabase::Value(nullptr) : TQORDatabase::Value(HashPassword(password))});
}

bool MayChangeBranchSecurity() {
    TfrmSvrMgrPass entry("Branch Password");
    if (entry.ShowModal() != QDialog::Accepted) return false;
    const QString stored = branchPassword(), typed = entry.password().trimmed(); // as it is stored
    // With none stored, OK on the blank field passes and anything typed is refused.
    if (stored.isEmpty()) return typed.isEmpty();
    if (!PasswordMatches(stored, typed)) return false;
    // A password still stored unhashed is replaced by its hash here, where the typed text is known
    // to match it.
    if (!IsHashedPassword(stored)) storeBranchPassword(typed);
    return true;
}

void ChangeBranchPassword() {
    TfrmChangePassword(
        [](const QString& before, const QString& after) {
            const QString stored = branchPassword();
            const bool matches = stored.isEmpty() ? before.isEmpty() : PasswordMatches(stored, before.trimmed());
            if (!matches) {
                showError("The old password does not match what is in the database");
                return false;
            }
            // Trimmed because entries are trimmed before they are compared; blanks alone therefore
            // remove the password.
            storeBranchPassword(after.trimmed());
            inform("Branch password changed");
            return true;
        },
        true)
        .ShowModal();
}
