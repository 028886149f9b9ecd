/*
 * Lets the office keep its history templates, with one text for each description. The base form
 * does the listing, the locking and the saving of existing records; this class adds the insertion
 * of dollar fields and the handling of duplicates. BeforeSave looks for others with the same
 * description and leaves their keys in replaced_, and SaveRecord moves their billing profiles to
 * the saved template and deletes them. The two depend on being run in that order.
 */
#include "controls/dialogs/code_pickers.h"
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "core/messages.h"
#include "database/stored_procedure.h"
#include "papers/values/record_values.h"
#include "screens/forms/maintenance_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/forms/record_use.h"
#include "screens/records/record_changes.h"

#include <QGroupBox>
#include <QPlainTextEdit>
#include <QStatusBar>

namespace {

// The ready-made texts of mails, text messages and history entries.
class TfrmSpecialWork : public TBaseMaintenanceForm {
public:
    TfrmSpecialWork()
        : TBaseMaintenanceForm("UT17", {"HistoryTemplate", "TemplateKey"},
                               {.procedure = "GRID_LIST_HISTORYTEMPLATES",
                                .key = "TemplateKey",
                                .title = "Configure History Templates",
                                .one = "history template",
                                .none = "No templates currently entered"}) {}

private:
    QGroupBox& gbTemplateInformation = group(" Template Information ");
    TQORxEdit& htDescription = field<TQORxEdit>("htDescription", "Description", "DescriptionShort").required().wide();
    TQORxEdit& htSubject = field<TQORxEdit>("htSubject", "Subject", "HistorySubject").wide();
    TQORCombo& pdcbEvent =
        field<TQORCombo>("pdcbEvent", "Default Event Code", "HistoryEvent").codes("IO_HistoryEvent").keyType("EM").wide();
    TQORCombo& pdcbTemplateType =
        field<TQORCombo>("pdcbTemplateType", "Template Type", "Template_Type").items({"EMP - Employee", "INV - Invoice"}).wide();
    TQORxMemo& htMemo =
        field<TQORxMemo>("htMemo", "Template", "TemplateText").required().length(4096).lines(0).wide().lookup([this] { insertField(); });

    void FormCreate() override {
        htMemo.setToolTip("Insert a dollar field into the template");
        resize(1120, 620);
    }

    QString RecordName() const override { return htDescription.GetEditText(); }
    void LoadNew() override { pdcbTemplateType.SelectCode("EMP"); }

    void insertField() {
        // While the record is only being looked at, nothing may be inserted.
        if (mode() == Mode::Browse) return;
        const QList<RecordValueName> names = RecordValueNames();
        QStringList items;
        // The texts stand in the same order as names, so the place of the chosen text is also the
        // place of its name. A text that isn't in the list gives -1, and nothing is inserted.
        for (const RecordValueName& each : names) items.append(each.description + ":  " + each.name);
        const qsizetype chosen = items.indexOf(pickItem(this, "Select Field", items));
        if (chosen < 0) return;
        auto* text = qobject_cast<QPlainTextEdit*>(htMemo.edit());
        // Goes in at the cursor: a value named Total becomes $$$Total$$$.
        text->insertPlainText("$$$" + names[chosen].name + "$$$");
        text->ensureCursorVisible();
        text->setFocus();
    }

    // --- One text for each description

    bool BeforeSave() override {
        // The record itself mustn't count as its own duplicate, so its key is left out; a new one
        // has no key yet and uses -1, as NewKey does. The list is read afresh on each attempt, so
        // keys from a refused one don't linger.
        replaced_ = db1.QueryWith("SELECT TemplateKey FROM HistoryTemplate WHERE DescriptionShort = ? AND TemplateKey <> ?",
                                  {htDescription.GetEditText(), FWasNew ? QString("-1") : PrimaryID()})
                        .texts();
        // With no duplicate the saving goes on unasked. Otherwise the user has to agree first, and
        // only then is it checked that nobody is using the templates about to be deleted. A no at
        // either step puts him back in the description and stops the saving.
        if (replaced_.isEmpty() || (confirm("Template description \"" + htDescription.GetEditText() +
                                                "\" is already being used.\rWould you like to replace it with the current template?",
                                            "Duplicate Template Description") &&
                                    !IsInUse(TQORContext::Link, replaced_, FLockTableName)))
            return true;
        htDescription.FocusEdit();
        return false;
    }

    // Stands in until the database has given the real key, which SaveRecord then fetches.
    QString NewKey() override { return "-1"; }

    bool SaveRecord() override {
        if (!FWasNew) {
            if (!TBaseMaintenanceForm::SaveRecord()) return false;
        } else {
            // A new template goes through the stored procedure with -1 as its key, an existing one
            // through the base form.
            TStoredProcedure store("HISTORY_TEMPLATE_UPDATE_BY_KEY");
            store["TemplateKey"].SetAsString(NewKey());
            store["DescriptionShort"].SetAsString(htDescription.GetEditText());
            store["HistoryEvent"].SetAsString(pdcbEvent.GetCDCode());
            store["HistorySubject"].SetAsString(htSubject.GetEditText());
            // The field parts lines with \n, the table gets \r\n: "a\nb" is stored as "a\r\nb".
            store["TemplateText"].SetAsString(htMemo.GetEditText().replace('\n', "\r\n"));
            store["template_type"].SetAsString(pdcbTemplateType.GetCDCode());
            store.Execute();
            // Has to come right after the insert and before the loop below, which writes
            // PrimaryID() into the billing profiles.
            setRecordKey(db1.GetIdentity());
        }
        for (const QString& old : replaced_) { // invoices that were mailed with it go on with this one
            // The profiles move before the old template goes, or they would point to one that no
            // longer exists. When 12 replaces 7, profiles with 7 get 12, and then 7 is deleted.
            db1.ExecuteWith("UPDATE CustomerBillingProfile SET Email_Template_Key = ? WHERE Email_Template_Key = ?", {PrimaryID(), old});
            db1.ExecuteWith("DELETE FROM HistoryTemplate WHERE TemplateKey = ?", {old});
        }
        return true;
    }

    void bSaveClick() override {
        // Cleared first, so that the success of an earlier save can't bring up the message after
        // one that failed or was refused.
        FSavingSuccess = false;
        TBaseMaintenanceForm::bSaveClick();
        if (FSavingSuccess) status().showMessage("Template \"" + htDescription.GetEditText() + "\" has been saved to the database");
    }

    // A template that a billing profile still names is kept; one such profile is enough to stop,
    // hence TOP 1. After that the row has to be locked, and without the lock nothing is deleted.
    // Other screens are told while PrimaryID() still names the deleted template, before the list
    // is shown again.
    void bDeleteClick() override {
        if (!confirm("Delete history template \"" + htDescription.GetEditText() + "\"?")) return;
        if (!db1.QueryWith("SELECT TOP 1 BillingProfileKey FROM CustomerBillingProfile WHERE Email_Template_Key = ?", {PrimaryID()})
                 .isEmpty())
            return inform("Delete was aborted. \rPossible cause: template currently in use for one or more customer billing profiles.");
        LockRow();
        if (!FbLocked) return;
        DeleteRecord();
        recordChanges.Tell(table(), PrimaryID(), this);
        ShowList();
    }

    QStringList replaced_; // keys of others with the same description
};

} // namespace

void RegisterHistoryTemplates() { RegisterModalScreen<TfrmSpecialWork>("HISTORYTEMPLATES"); }
