/*
 * Keeps the invoice templates shown in a grid: choosing a row loads it into the fields, New
 * empties them, and Update writes the row together with its file. A row reaches the fields through
 * edit, which also restarts the tracking of changes and has look read the stored row into seen_.
 * The update later writes through seen_, so look must have run for the code being written. While
 * isLoading_ is on, selectRow ignores the grid.
 */
#include "controls/fields/label.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/stored_procedure.h"
#include "papers/paper.h"
#include "payroll/invoices/invoice_group.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/records/seen_rows.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QFile>
#include <QFileDialog>
#include <QFileInfo>
#include <QGroupBox>
#include <QScopedValueRollback>
#include <QTableView>

namespace {

// The papers that invoices are printed on, and by which code billing profiles name them.
class TfrmInvoices : public TBaseOKCancelForm {
public:
    TfrmInvoices() : TBaseOKCancelForm("UT17") {
        addSaveItem("Update");
        FCheckForChanges = true;
    }

private:
    TQORGridSQL& viewGridSQL = widget("viewGridSQL", new TQORGridSQL("GRID_LIST_INVOICE_TEMPLATES"));
    QGroupBox& information = group(" Invoice Template Information ");
    TQORxEdit& pdedIdentification = field<TQORxEdit>("pdedIdentification", "Identification").required().length(8);
    TQORxEdit& pdedDescription = field<TQORxEdit>("pdedDescription", "Description").length(50);
    TQORxEdit& pdedFormDescription =
        field<TQORxEdit>("pdedFormDescription", "Form Description").required().length(50).lookup([this] { lookUpFile(); });
    TQORxEdit& pdedInvoiceFormat = field<TQORxEdit>("pdedInvoiceFormat", "Invoice Format").required().length(50);
    // Holds the path of the file picked since the last load. It is empty until lookUpFile finds a
    // file, because the callers of edit pass no fifth value.
    TQORLabel& pdlfullpath = field<TQORLabel>("pdlfullpath", "Template File").notSaved().wide();
    // The form description as loaded; update compares with it to see whether another file is
    // meant.
    QString originalfile_;
    SeenRows seen_;
    bool isLoading_ = false;

    void FormCreate() override {
        menu().addItem("New", [this] { edit({}); });
        viewGridSQL.SetEmptyText("New makes the first template");
        connect(&viewGridSQL, &TQORGridSQL::clicked, this, handler([this] { selectRow(); }));
    }

    // selectRow does nothing during refresh, so the current row has to be loaded by a call of its
    // own afterwards. Without a current row the fields stay as they are.
    void FormShow() override {
        setWindowTitle("Manage Custom Invoicing Templates");
        refresh();
        selectRow();
        viewGridSQL.view().setFocus();
    }

    bool ChangesMade() override { return InitializeSaveVariables() && AnyChangesInsertModeOnly(); }
    void ShowChanged(bool any) override { menu().SaveMenu()->setEnabled(any); }
    void SecurityChanged() override {
        TBaseOKCancelForm::SecurityChanged();
        for (TQORPanel* field : fields()) field->SetFrozen(!MaySave());
        menu().Enable("New", MaySave());
        ShowChanged(AnyChangesInsertModeOnly());
    }

    void refresh() {
        // The rollback puts the flag back even when the query throws; left on, it would make later
        // clicks do nothing.
        const QScopedValueRollback loading(isLoading_, true);
        viewGridSQL.RefreshSQL();
    }

    // Values come in the order of the fields array. A missing one reads as empty text, so an empty
    // list clears the form, and the four values from selectRow still clear the path. ClearChanges
    // comes last, or the loading itself could pass for a user's change.
    void edit(const QStringList& values) {
        TQORPanel* const fields[] = {&pdedIdentification, &pdedDescription, &pdedFormDescription, &pdedInvoiceFormat, &pdlfullpath};
        for (int i = 0; i < 5; ++i) fields[i]->Load(values.value(i));
        originalfile_ = values.value(2);
        look(values.value(0));
        ClearChanges();
    }

    void look(const QString& code) {
        seen_.Read("CodeRMInvoiceFormat", "Description, CrystalRPT, FormDescription", "Code = " + QuotedStr(code));
    }

    // The identification is read before update runs, because a successful update clears the fields
    // and refills the grid. The row is then found again by that value and not by its position.
    // Answering No drops the changes and loads the clicked row; an update that fails leaves the
    // entries in the fields.
    void selectRow() {
        if (isLoading_ || viewGridSQL.GetRow() < 1) return;
        const QString row = viewGridSQL.CellText("Identification");
        if (AnyChangesInsertModeOnly() && ask({.text = "Changes were made.  Save them before switching?",
                                               .type = MessageType::Warning,
                                               .buttons = {Answer::Yes, Answer::No}}) == Answer::Yes) {
            if (!update()) return;
            const QScopedValueRollback loading(isLoading_, true);
            viewGridSQL.SelectRow({"Identification"}, {row});
        }
        QStringList values;
        for (const char* caption : {"Identification", "Description", "Form Description", "Invoice Format"})
            values.append(viewGridSQL.CellText(caption));
        edit(values);
    }

    void lookUpFile() {
        const QString path =
            QFileDialog::getOpenFileName(this, "Open", GetReadOnlyPathApplication(), "Crystal Report (*.rpt *.RPT);;Any File (*)");
        // A cancelled dialog returns an empty path, which is no file, so both fields keep what
        // they had.
        if (!QFileInfo(path).isFile()) return;
        pdlfullpath.Load(path);
        pdedFormDescription.SetEditText(QFileInfo(path).fileName());
    }

    // The paper comes with every update, so that its row never names one that isn't there.
    bool update() {
        if (!InitializeSaveVariables() || MissingRequired()) return false;
        // The question comes only when the form description was changed without picking a file.
        // With an unchanged description and no path, the file check further down ends the update.
        if (pdedFormDescription.GetEditText() != originalfile_ && pdlfullpath.GetEditText().isEmpty()) {
            if (ask({.text = "Please use the following file dialog to find the new template for uploading",
                     .buttons = {Answer::OK, Answer::Cancel}}) != Answer::OK)
                return false;
            lookUpFile();
            if (pdlfullpath.GetEditText().isEmpty()) return false;
        }
        QFile file(pdlfullpath.GetEditText());
        if (!QFileInfo(file).isFile()) {
            showError("The template file \"" + file.fileName() +
                      "\" was not found.\r\n\r\n"
                      "Please make sure that the file is available at the specified location.\r\n");
            return false;
        }
        if (!file.open(QIODevice::ReadOnly)) throw std::runtime_error(file.errorString().toStdString());
        const QByteArray paper = file.readAll();
        // The text is decoded only to test the template; the upload sends the bytes as read. The
        // test stands before the first database write, so a file that fails it changes nothing
        // there.
        const Papers papers = Papers::Read(QString::fromUtf8(paper));
        if (!papers.First()) throw std::runtime_error("This file holds no invoice template.");
        TryInvoicePapers(papers);

        // With another code, seen_ still describes the row that was loaded, so it is read again
        // for the row about to be written. An existing row is replaced only after the user agrees.
        if (pdedIdentification.CheckChange()) { // another one than the chosen
            look(pdedIdentification.GetEditText());
            if (db1.DoesTableRowExist("CodeRMInvoiceFormat", "Code = " + pdedIdentification.GetSQLText()) &&
                !confirm("There is already a template " + pdedIdentification.GetEditText() + ".\r\rDo you want to replace it?"))
                return false;
        }

        const WaitCursor wait;
        const QString stored = ChangeExtension(SafeFileName(pdedFormDescription.GetEditText()), "rpt");
        const QString code = pdedIdentification.GetSQLText();
        // The form description goes into CrystalRPT without its extension and in capitals, so a
        // stored name of weekly.rpt gives WEEKLY, while the invoice format goes into the
        // FormDescription column. The arguments are filled in by one arg call, so a %2 typed into
        // the description stays as typed.
        const QString values =
            QString("Description = %1, CrystalRPT = %2, FormDescription = %3")
                .arg(QuotedStr(pdedDescription.GetEditText()), QuotedStr(stored.chopped(4).toUpper()), pdedInvoiceFormat.GetSQLText());
        // A new code first gets a bare row with IsDefault 0, so that the one UPDATE serves new and
        // existing rows alike. An existing row keeps its IsDefault.
        const bool isStored = seen_.Replace([&] {
            if (!db1.DoesTableRowExist("CodeRMInvoiceFormat", "Code = " + code))
                db1.Execute("INSERT INTO CodeRMInvoiceFormat (Code, IsDefault) VALUES (" + code + ", 0)");
            db1.Execute("UPDATE CodeRMInvoiceFormat SET " + values + " WHERE Code = " + code);
            TStoredProcedure upload("INVOICE_TEMPLATE_UPLOAD");
            upload["FileName"].SetAsString(stored);
            upload["BinaryImage"].SetAsBytes(paper);
            upload.Execute();
            db1.Execute("EXECUTE qorwks_makeserverfiles");
        });
        if (!isStored) return false;
        inform("Crystal Reports Template Successfully Uploaded");
        // Clearing the fields also forgets the changes just saved, so the next click on a row does
        // not ask about them again.
        edit({});
        refresh();
        return true;
    }

    void bSaveClick() override { FSavingSuccess = update(); }
};

} // namespace

void RegisterInvoiceTemplates() { RegisterModalScreen<TfrmInvoices>("INVOICETEMPLATES"); }
