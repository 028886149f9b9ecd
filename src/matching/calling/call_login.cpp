/*
 * Signs the user in to a call service, has the service's library fetch or send a broadcast, and
 * stores the answer in the database. AskCallService opens the form for one CallTask, and the form
 * starts with the login kept in the work ini file. On OK it loads the library, keeps the login and
 * makes the call, which leaves a temporary file: a script to run when it succeeds, perhaps a
 * reason when it doesn't. The flag done carries the outcome back to AskCallService.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "database/scripts.h"
#include "matching/calling/call_service.h"
#include "platform/background_work.h"
#include "screens/forms/dialog_form.h"
#include "screens/wait_cursor.h"

#include <QFile>
#include <QLabel>
#include <QLibrary>
#include <QTemporaryDir>
#include <algorithm>
#include <array>

namespace {

// "prontastaffapi", as it lies beside the program. Each call leaves a file: when true, statements that store what the
// service has answered, else perhaps what went wrong.
class CallLibrary {
public:
    bool Load() { // false: there is none
        library_.setFileName(GetReadOnlyPathApplication() + "prontastaffapi");
        return library_.load();
    }
    bool Knows(const char* call) { return library_.resolve(call); }

    bool Call(const char* call, const std::initializer_list<QByteArray>& texts) { // five, or eight; waits as long as the service does
        using Text = const char*;
        // Holds pointers into the byte arrays of the list, which stay valid because Call waits for
        // the function to end. Five texts leave the last three places null.
        std::array<Text, 8> all{};
        std::transform(texts.begin(), texts.end(), all.begin(), [](const QByteArray& text) { return text.constData(); });
        // The name must have passed Knows before, as bSaveClick sees to: the pointer is called as
        // it is.
        const QFunctionPointer found = library_.resolve(call);
        return inBackground([&] {
            if (texts.size() == 5)
                return reinterpret_cast<bool (*)(Text, Text, Text, Text, Text)>(found)(all[0], all[1], all[2], all[3], all[4]);
            return reinterpret_cast<bool (*)(Text, Text, Text, Text, Text, Text, Text, Text)>(found)(all[0], all[1], all[2], all[3], all[4],
                                                                                                     all[5], all[6], all[7]);
        });
    }

private:
    QLibrary library_;
};

class TfrmProntaStaffLogin : public TBaseOKCancelForm {
public:
    explicit TfrmProntaStaffLogin(const CallTask& task) : task_(task) { addSaveItem("OK"); }
    // True once the answer's script has run and been committed; closing the form or a failing call
    // leaves it false.
    bool done = false;

private:
    QLabel& message = widget("lblMessage", new QLabel);
    TQORxEdit& pdeUserID = field<TQORxEdit>("pdeUserID", "User ID").required().wide();
    TQORxEdit& pdePassword = field<TQORxEdit>("pdePassword", "Password").required().password().wide();
    TQORCheckbox& ckSave = field<TQORCheckbox>("ckSave", "&Save Encrypted Password").left();
    QGroupBox& options = group("Options");
    TQORxEdit& pdeOrganization = field<TQORxEdit>("pdeOrganization", "Organization").wide();
    TQORxEdit& pdeWebsite = field<TQORxEdit>("pdeWebsite", "Website").required().wide();
    TQORCombo& pdcbRange = field<TQORCombo>("pdcbRange", "Broadcast Range").items({"Last Two Days", "All Broadcasts"});

    const CallTask task_;

    bool isPronta() const { return task_.vendor == CallVendor::ProntaStaff; }
    // The vendor's name is the section of the ini file, so the two services keep separate logins.
    QString section() const { return NameOf(task_.vendor); }

    void FormCreate() override {
        QString text = db1.Config(isPronta() ? Key::ProntaLoginMessage : Key::CallLoginMessage);
        message.setText(text.replace("<BR>", "\n", Qt::CaseInsensitive));
        message.setTextFormat(Qt::PlainText);
        message.setWordWrap(true);
        message.setVisible(!text.isEmpty());
        pdeOrganization.setVisible(isPronta());
        // Required goes with visible: a hidden field that must be filled would stop the user of
        // the other service from going on.
        pdeOrganization.SetRequired(isPronta());
        pdcbRange.setVisible(isPronta());
        pdcbRange.SetItemIndex(0);

        const TIniFile file(WorkIniFile());
        const QString password = file.ReadString(section(), "Password");
        pdeUserID.SetEditText(file.ReadString(section(), "UserID"));
        pdePassword.SetEditText(OpenedSetting(db1, password));
        ckSave.SetChecked(!password.isEmpty());
        pdeOrganization.SetEditText(file.ReadString(section(), "Organization"));
        pdeWebsite.SetEditText(file.ReadString(section(), "Website"));
    }
    void FormShow() override {
        setWindowTitle(NameOf(task_.vendor) + " Login");
        for (TQORxEdit* field : {&pdeUserID, &pdePassword, &pdeWebsite})
            if (!field->HasValue()) return field->FocusEdit();
    }

    // An unticked box writes an empty password over the old one, and the next FormCreate then
    // leaves the box unticked.
    void remember() const {
        TIniFile file(WorkIniFile());
        file.WriteString(section(), "UserID", pdeUserID.GetEditText());
        // By the office's key: the file follows the user to his other workstations.
        file.WriteString(section(), "Password", ckSave.GetChecked() ? SealedSetting(db1, pdePassword.GetEditText()) : QString());
        if (isPronta()) file.WriteString(section(), "Organization", pdeOrganization.GetEditText());
        file.WriteString(section(), "Website", pdeWebsite.GetEditText());
    }

    // The name decides how many texts the function takes: CallEmAllUpload takes eight and the
    // other three take five, as ask() passes them. Change both together.
    const char* call() const {
        if (isPronta()) return pdcbRange.GetItemIndex() == 1 ? "GetProntastaffSQLAll" : "GetProntastaffSQL";
        return task_.Sends() ? "CallEmAllUpload" : "CallEmAllDownload";
    }

    // The texts are told apart by their place alone. The first is always the file for the answer;
    // file names go in the encoding of the file system, other texts in UTF-8.
    bool ask(CallLibrary& library, const QString& answer) const {
        const QByteArray file = QFile::encodeName(answer), user = pdeUserID.GetEditText().toUtf8(),
                         password = pdePassword.GetEditText().toUtf8(), site = pdeWebsite.GetEditText().toUtf8();
        if (isPronta()) return library.Call(call(), {file, user, password, pdeOrganization.GetEditText().toUtf8(), site});
        if (!task_.Sends()) return library.Call(call(), {file, user, password, site, task_.broadcast.toUtf8()});
        return library.Call(call(), {file, user, password, site, task_.description.toUtf8(), QFile::encodeName(task_.file),
                                     task_.exported.toUtf8(), task_.match.toUtf8()});
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        CallLibrary library;
        if (!library.Load()) return showError("The required ProntaStaffAPI.DLL file was not found");
        if (!library.Knows(call())) return showError(QString("Unable to find the %1 procedure in the DLL").arg(call()));
        // Kept before the service is asked, so the entries are still there next time when the call
        // fails.
        remember();

        // Must outlive both the script's run and explain(), which read the answer from it.
        const QTemporaryDir folder; // telephone numbers are gone with it
        const QString answer = folder.filePath("answer.sql");
        bool isScript = false;
        {
            const WaitCursor wait;
            isScript = ask(library, answer);
            if (isScript) {
                Transaction transaction;
                // Leaving here skips the commit and the closing below, so the form stays open with
                // done still false.
                if (!RunScriptFile(db1, answer)) return; // its error has been shown; he may try again
                transaction.commit();
            }
        }
        if (!isScript) explain(answer);
        done = isScript;
        TBaseOKCancelForm::bSaveClick();
    }

    void explain(const QString& answer) const {
        QFile file(answer);
        // A missing or blank file gives an empty reason, and then the question below isn't asked.
        const QString reason = file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()).trimmed() : QString();
        showError(QString("Error %1 temporary file\r%2.")
                      .arg(task_.Sends() ? "sending the contents of" : "getting call results into", task_.Sends() ? task_.file : answer));
        if (!reason.isEmpty() && confirm("Would you like more information about this error?")) inform(reason);
    }
};

} // namespace

// Besides captions, these texts name the sections of the ini file and are what CallVendorNamed
// compares with: a changed spelling would lose the kept logins.
QString NameOf(CallVendor vendor) {
    return vendor == CallVendor::ProntaStaff ? "ProntaStaff" : vendor == CallVendor::CallEmAll ? "Call-Em-All" : "Call Vendor";
}

CallVendor CallVendorNamed(const QString& name) {
    // Case doesn't matter, so "call-em-all" gives CallEmAll; an empty or unknown name gives None.
    for (const CallVendor vendor : {CallVendor::ProntaStaff, CallVendor::CallEmAll})
        if (name.compare(NameOf(vendor), Qt::CaseInsensitive) == 0) return vendor;
    return CallVendor::None;
}

bool AskCallService(const CallTask& task) {
    TfrmProntaStaffLogin login(task);
    login.ShowModal();
    return login.done;
}
