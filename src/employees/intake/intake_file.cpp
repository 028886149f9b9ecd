/*
 * Asks for the response file of the intake site and creates an employee from it. The dialog only
 * finds the file; importFile() then reads it, lets IntakeFault() check it and passes it on to
 * CreateEmployeeFrom() if no fault was found.
 */
#include "controls/fields/text_edit.h"
#include "core/enciphered_ini.h"
#include "core/files.h"
#include "core/messages.h"
#include "core/paths.h"
#include "employees/intake/online_intake.h"
#include "employees/intake/quick_application.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/session/command_line.h"
#include "screens/wait_cursor.h"

#include <QFileDialog>
#include <QFileInfo>
#include <QLabel>

namespace {

const QString fileName = "Ferrow.r", folderKey = "EN01_A";

// Where the file lies that the intake site has written.
class TfrmFerrowPath : public TBaseOKCancelForm {
public:
    TfrmFerrowPath() : TBaseOKCancelForm("EN01") {}
    // The dialog's result. It stays empty when no file was confirmed, and importFile() stops on
    // that.
    QString path;

private:
    QLabel& lblPath =
        widget("lblPath", new QLabel("Please enter the path of the directory where the Ferrow response file (Ferrow.r) is located."));
    TQORxEdit& pdePath = field<TQORxEdit>("pdePath", "Path").wide().lookup([this] { browse(); });

    void FormShow() override {
        pdePath.Load(AddBackSlash(OpenDialogFolder(folderKey)));
        pdePath.FocusEdit();
    }

    void browse() {
        const QString chosen = QFileDialog::getOpenFileName(this, "Open", OpenDialogFolder(folderKey), "Ferrow Files (*.r);;Any File (*)");
        if (!chosen.isEmpty()) pdePath.SetEditText(chosen);
    }

    void bSaveClick() override {
        const QString typed = pdePath.GetEditText();
        // A directory gets the usual file name added, so "C:\In" becomes "C:\In\Ferrow.r";
        // anything else is taken as the file itself.
        const QString file = FindFile(QFileInfo(typed).isDir() ? AddBackSlash(typed) + fileName : typed);
        if (QFileInfo(file).isFile()) {
            path = file;
            // Remembered only for a file that exists, so the next dialog starts in a folder that
            // worked.
            RememberFileOpenDlgFolder(folderKey, file);
        } else {
            showError("Error opening file Ferrow.r");
        }
        TBaseOKCancelForm::bSaveClick();
    }
};

void importFile() {
    TfrmFerrowPath form;
    form.ShowModal();
    if (form.path.isEmpty()) return;
    const WaitCursor wait;
    const TEncryptedIniFile responses(form.path);
    // Checked before anything is created, which is what lets the message say that nothing was
    // taken.
    if (const QString fault = IntakeFault(responses); !fault.isEmpty())
        return showError(QString("The file \"%1\" can't be imported.\r\r%2\r\rNothing has been taken from it.").arg(form.path, fault));
    if (CLOptions.ExportFerrow) responses.ExportFile(GetReadWritePathUser() + "Decoded_Ferrow");
    CreateEmployeeFrom(responses);
}

} // namespace

void RegisterOnlineIntake() {
    RegisterOpener("FERROWIMPORT", [](const Opening&) { importFile(); });
}
