/*
 * Handles background checks through a web page shown in a modal window. RequestBackgroundCheck
 * opens a batch, shows the request that the database composed, and asks for the batch's state once
 * the window is closed. ShowBackgroundReport uses the same window for a plain address.
 * BackgroundCheckStatus shows nothing: it builds a query address and lets the database fetch the
 * answer.
 */
#include "employees/onboarding/talent_wise.h"

#include "core/files.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "people/employee_form.h"
#include "platform/desktop.h"
#include "platform/web_view.h"
#include "screens/forms/form.h"

#include <QPushButton>
#include <QUrl>

namespace {

class TfrmInteliusTalentWise : public TBForm {
public:
    // Without a text of its own it is the page at that address.
    TfrmInteliusTalentWise(const EmployeeRef& employee, const QUrl& address, const QString& page = {})
        : employee_(employee.id), address_(address), page_(page) {
        setWindowTitle(QString("TalentWise Background Check - %1 (%2)").arg(employee.fullName(), employee.id));
    }

private:
    WebView& WebBrowser1 = widget("WebBrowser1", new WebView);
    QPushButton& btnSave = button("btnSave", "Save to File...", [this] { save(); });
    QPushButton& btnClose = button("btnClose", "Close TalentWise Session", [this] { close(); });
    QPushButton& btnCopy = button("btnCopy", "Copy to Clipboard", [this] { WebBrowser1.copyToClipboard(); });
    const QString employee_;
    const QUrl address_;
    const QString page_;

    void FormCreate() override { resize(1000, 680); }
    // A given text is loaded together with the address; without one the address itself is opened.
    void FormShow() override { page_.isEmpty() ? WebBrowser1.load(address_) : WebBrowser1.loadPage(page_, address_); }

    void save() {
        // For employee 1234 the suggested name is Background_1234.html. An empty path means that
        // the user has cancelled, and nothing is written.
        const QString path =
            chooseSaveFile(this, "Save to File", AddBackSlash(SaveDialogFolder()) + QString("Background_%1.html").arg(employee_),
                           "HTML files (*.html);;All files (*)");
        if (!path.isEmpty()) saveFile(path, WebBrowser1.html().toUtf8());
    }
};

} // namespace

void RequestBackgroundCheck(const EmployeeRef& employee) {
    // The batch has to be opened first, since its number goes into the request, the status update
    // and the later check.
    TStoredProcedure open("BC_Open_Batch");
    open["EmployeeKey"].SetAsString(employee.id);
    open["PartnerCode"].SetAsString("ITW");
    open.Execute();
    const QString batch = open["batch_id"].GetAsString();
    const ResultSet lines =
        db1.Query(QString("EXECUTE BC_ITW_REQUEST_TEMPLATE %1, %2, %3, %4")
                      .arg(QuotedStr(employee.id), QuotedStr(GetReadOnlyPathApplication()), QuotedStr(db1.UserName()), batch));

    // Written before the window opens, because ShowModal holds this function until the user closes
    // it.
    db1.Execute(QString("UPDATE BC_Batch SET Status = 'SUB' WHERE BATCH_ID = ") + batch);
    // Columns are joined by tabs and rows by line breaks to give the page's text. The unnamed form
    // lives to the end of this statement, and so through the whole of ShowModal.
    TfrmInteliusTalentWise(employee, QUrl::fromUserInput(db1.Config(Key::BackgroundCheckURL).trimmed()), lines.joinedRows("\t").join(u'\n'))
        .ShowModal();
    // By now the user has finished with the page, so the database can look for a result.
    UpdateBackgroundCheck(employee.id, batch);
}

void UpdateBackgroundCheck(const QString& employee, const QString& batch) {
    // The batch number goes in unquoted, as a number; employee and user are quoted.
    db1.Execute(QString("EXECUTE BC_ITW_CheckBatchStatus %1, %2, %3").arg(batch, QuotedStr(employee), QuotedStr(db1.UserName())));
}

QString BackgroundCheckStatus(const QString& employee) {
    QString client, subClient, key;
    // With SINGLE, in upper or lower case, all users share the configured login. Otherwise the
    // current user's own profile supplies client and key, and the sub-client stays empty but is
    // still sent.
    if (db1.Config(Key::BackgroundCheckLoginType).compare("SINGLE", Qt::CaseInsensitive) == 0) {
        client = db1.Config(Key::BackgroundCheckClientID);
        subClient = db1.Config(Key::BackgroundCheckSubClientID);
        key = db1.Config(Key::BackgroundCheckAuthKey);
    } else {
        const ResultSet own = db1.Query(QString("SELECT TalentWise_ClientID, TalentWise_AuthKey FROM CFG_UserProfile WHERE User_ID = ") +
                                        QuotedStr(db1.UserName()));
        client = own.value(0, 0);
        key = own.value(0, 1);
    }
    QString address = db1.Config(Key::BackgroundCheckURL).trimmed();
    // Adds the slash only where it is missing, so the setting may be written either way.
    if (!address.endsWith(u'/')) address += u'/';
    address += "ats_status.php?";
    // Values are percent-encoded, so that an '&' in a key becomes %26 and doesn't start a new
    // parameter. The result is plain ASCII, which makes fromLatin1 sufficient.
    for (const auto& [name, value] :
         {std::pair{"ClientID", client}, {"SubClientID", subClient}, {"AuthKey", key}, {"ClientRefID", employee}})
        address += u'&' + QLatin1String(name) + u'=' + QString::fromLatin1(QUrl::toPercentEncoding(value));
    const ResultSet answer = db1.QueryWith("EXECUTE BC_ITW_CheckStatus ?", {address}); // the key reaches no log
    // No row gives an empty string, not an error.
    return answer.isEmpty() ? QString() : answer.value(0, 0);
}

void ShowBackgroundReport(const EmployeeRef& employee, const QString& address) {
    TfrmInteliusTalentWise(employee, QUrl::fromUserInput(address)).ShowModal();
}
