/*
 * Lists the files attached to one employee's credential and lets the user add, view and delete
 * them. RegisterAttachments() opens the list for a type and a context; FormCreate() prepares the
 * grid's procedure, and FormShow() fills the heading and loads the rows. Adding goes through a
 * small dialog that stores the file itself, and both adding and deleting end in changed(), which
 * tells other screens and reloads. Viewing hands a copy to a DocumentSession held in session_, and
 * while that is set the list neither opens another nor closes.
 */
#include "screens/records/attachments.h"

#include "controls/fields/key_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "database/database.h"
#include "platform/office/document_session.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_summary.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QFileDialog>
#include <QLabel>
#include <QMenu>

namespace {

class TfrmAttachmentTitle : public TBaseOKCancelForm {
public:
    TfrmAttachmentTitle(const QString& type, const QString& context) : type_(type), context_(context) { setWindowTitle("New Attachment"); }

private:
    TQORxEdit& pdeAttachmentTitle = field<TQORxEdit>("pdeAttachmentTitle", "Title").length(100).wide();
    TQORxEdit& pdeFileName = field<TQORxEdit>("pdeFileName", "File Name").required().length(256).lookup([this] { choose(); }).wide();

    void choose() {
        // The suffix gives this dialog a remembered folder of its own under the screen's ID.
        const QString folder = GetScreenID() + "_A";
        const QString path = QFileDialog::getOpenFileName(this, "New Attachment", OpenDialogFolder(folder));
        if (path.isEmpty()) return;
        RememberFileOpenDlgFolder(folder, path);
        path_ = path;
        pdeFileName.SetEditText(QFileInfo(path).fileName());
    }

    // The chosen one, or one that was typed.
    QString path() const {
        // The field shows only the name, so the full path is kept beside it. After choosing
        // C:/Docs/cv.pdf the field reads cv.pdf and the full path is returned; once the user types
        // something else, the typed text counts, and an emptied field gives an empty path.
        const QString name = pdeFileName.GetEditText().trimmed();
        return name == QFileInfo(path_).fileName() ? path_ : name;
    }

    void bSaveClick() override {
        if (path().isEmpty()) return pdeFileName.Reject("Please enter the file name of the attachment you would like to add.");
        const WaitCursor wait;
        QFile file(path());
        // Returns before the base class's bSaveClick(), so the dialog stays open and another file
        // can be chosen.
        if (!file.open(QIODevice::ReadOnly)) return showError(QString("\"%1\" can't be read: %2").arg(file.fileName(), file.errorString()));
        // The file is read into memory as a whole, and its name is stored without the folder. Only
        // when this has returned does the base class finish the dialog.
        StoreAttachment(type_, context_, pdeAttachmentTitle.GetEditText(), {QFileInfo(file).fileName(), file.readAll()});
        TBaseOKCancelForm::bSaveClick();
    }

    const QString type_, context_;
    QString path_;
};

// The files that hang on an employee's credential.
class TfrmAttachments : public TBaseViewGridForm {
public:
    TfrmAttachments(const QString& type, const QString& context, bool fromLink)
        : TBaseViewGridForm("VW78"), type_(type), context_(context), fromLink_(fromLink) {}
    QString Key() const override { return type_ + context_; }

private:
    // The context holds the employee ID in its first 8 characters, one separator, and then the
    // credential's code. From "00001234-CPR" come "00001234" and "CPR"; a shorter ID has to be
    // padded, or both parts shift.
    QString employeeID() const { return context_.left(8); }
    QString credentialID() const { return context_.mid(9); }

    TQORxEditKey& pdeEmployeeID = static_cast<TQORxEditKey&>(
        field<TQORxEditKey>("pdeEmployeeID", "Employee ID").keyOf("EMPLOYEEMASTER-NAME").readOnly().wide().jump([this] {
            OpenScreen({.screen = "EM01", .record = employeeID()});
        }));
    QLabel& stCredentialInfo = widget("stCredentialInfo", new QLabel);

    void FormCreate() override {
        menu().MenuItemByCaption("Select")->setText("View");
        menu().addItem("Add", [this] { add(); });
        menu().addItem("Delete", [this] { remove(); });
        // This is the session's own release(), not that of the unique_ptr. The item is hidden
        // until mnuSelectClick() has a document open, so session_ is set whenever it can be
        // chosen.
        menu().addItem("Release", [this] { session_->release(); })->setVisible(false);
        viewGridSQL().SetQORSQLProcedure("GRID_vwAttachments");
        viewGridSQL().SetQORSQLParameters(QuotedStr(type_) + ", " + QuotedStr(context_));
        viewGridSQL().SetRowMenu([this](QMenu& offers) {
            offers.addAction("View", this, handler([this] { mnuSelectClick(); }))->setEnabled(!RowKey().isEmpty());
        });
    }

    void FormShow() override {
        pdeEmployeeID.Load(employeeID());
        const QString credential =
            db1.ExecuteCommand(QString("SELECT Description FROM IO_Credential WHERE Code = ") + QuotedStr(credentialID()));
        stCredentialInfo.setText(credentialID() + " - " + credential);
        setWindowTitle(QString("Attachments - %1, %2").arg(EmployeeName(employeeID()), credential));
        mnuRefreshClick();
        // Whoever came by the link to an empty list wants to add, so the dialog opens by itself,
        // but only after the list has finished showing.
        if (fromLink_ && !viewGridSQL().GetRowCount()) afterwards(this, [this] { add(); });
    }

    void mnuRefreshClick() override {
        TBaseViewGridForm::mnuRefreshClick();
        ShowCount("attachment for this credential", "attachments for this credential", MaySave() ? "None yet: begin with Add" : "");
        viewGridSQL().view().setFocus();
    }

    void EnableDisable() override {
        const bool rows = viewGridSQL().GetRowCount() > 0;
        menu().Enable("Add", MaySave());
        allowDelete(rows);
    }

    void changed() {
        // Tells the other screens under the credential's key, since it is their record that has
        // changed. This list passes itself along and reloads on its own.
        recordChanges.Tell("EmployeeCredentials", context_, this);
        mnuRefreshClick();
    }

    void add() {
        const bool added = TfrmAttachmentTitle(type_, context_).ShowModal() == Accepted;
        BringForward(); // the first one is asked for while the credential still has the keyboard
        if (added) changed();
    }

    void remove() {
        // Taken before the question, so the answer applies to the row that was selected when
        // Delete was pressed.
        const QString attachment = RowKey();
        if (!MessageDelete()) return;
        DeleteAttachment(attachment);
        changed();
    }

    // Opens a copy in its program; the copy goes when that ends.
    void mnuSelectClick() override {
        if (RowKey().isEmpty() || isViewing()) return;
        const AttachedFile file = ReadAttachment(RowKey());
        // Stays local until both checks have passed. If one fails, session_ remains empty and the
        // list can still be closed.
        auto session = std::make_unique<DocumentSession>(file.content, file.name);
        if (!session->start(true)) return;                      // nobody works on it in vain
        if (!session->tellsItsEnd()) return session->release(); // or the list could never be closed just so
        session_ = std::move(session);
        QAction* release = menu().MenuItemByCaption("Release");
        release->setVisible(true);
        connect(session_.get(), &DocumentSession::finished, this, [this, release] {
            release->setVisible(false);
            // Here the unique_ptr gives up the session without deleting it, which empties session_
            // and lets the list close again. Deleting at once would destroy the object in the
            // middle of its own signal.
            session_.release()->deleteLater(); // it is speaking
        });
    }

    // Not a silent query: it shows the message whenever a document is open, so call it only where
    // a yes means refusing what the user asked for.
    bool isViewing() const {
        if (session_) inform("An attachment is still open in its program.\rPlease finish there first, or press Release.");
        return bool(session_);
    }
    bool FormCloseQuery() override { return !isViewing() && TBaseViewGridForm::FormCloseQuery(); }

    const QString type_, context_;
    const bool fromLink_;
    std::unique_ptr<DocumentSession> session_;
};

} // namespace

void RegisterAttachments() {
    RegisterOpener("VW78", [](const Opening& opening) {
        // The opening's context becomes the type and its record becomes the context here. The
        // first argument joins them in the same order as Key() and has to stay equal to it.
        ShowScreen<TfrmAttachments>(opening.context + opening.record, opening.context, opening.record, opening.detail == "LINK");
    });
}
