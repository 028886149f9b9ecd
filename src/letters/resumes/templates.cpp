/*
 * Keeps the resume templates: reads and stores their documents, makes a new one, and holds the
 * screen where they are managed. A template has two halves, a row in CodeResumeTemplate and a
 * document filed under the name that fileOf makes of its code. Nothing but the code ties them
 * together, so renaming, replacing and deleting must each deal with both. On the screen
 * TemplateDocument looks after the document, and the form after the row.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_part.h"
#include "core/handler.h"
#include "core/messages.h"
#include "database/stored_procedure.h"
#include "letters/resumes/resume_template.h"
#include "platform/rich_text/editor.h"
#include "platform/rich_text/page_edit.h"
#include "platform/rich_text/rich_text.h"
#include "screens/forms/maintenance_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/forms/record_use.h"

#include <QGroupBox>
#include <QPushButton>
#include <QTextDocument>

// Reading, storing, renaming and deleting all go through this name; changing it would lose the
// documents already stored.
static QString fileOf(const QString& code) { return "RESUME:" + code; }

QByteArray ReadResumeTemplate(const QString& code) {
    TStoredProcedure read("QORConfigGetWorkstationFile");
    read["OSFilename"].SetAsString(fileOf(code));
    read.Execute();
    // The procedure hands the document back in a parameter, which can be read only after Execute.
    return read["BinaryImage"].GetAsBytes();
}

void StoreResumeTemplate(const QString& code, const QByteArray& document) {
    TStoredProcedure store("QORUpLoad");
    store["OSFilename"].SetAsString(fileOf(code));
    store["BinaryImage"].SetAsBytes(document);
    store.Execute();
}

// The fixed names come first, each in a paragraph of its own, then the fields that the database
// lists, one to a line.
QByteArray NewResumeTemplate() {
    QString text;
    for (const char* name : {"FirstNameLastName", "FirstNameLastInitial", "Address", "Phone", "CellPhone", "Email", "ID", "Biography",
                             "Skills", "PastEmployers", "Education", "Credentials"})
        text += QString("$$$%1$$$\n\n").arg(name);
    text += db1.Query("EXEC QOR_GetResumeGeneratorFields NULL").texts().join('\n');
    QTextDocument document;
    document.setPlainText(text);
    return toRtf(document);
}

namespace {

// The document of a template. It is written in a window of its own.
class TemplateDocument : public FormPart {
public:
    explicit TemplateDocument(FormFields& form)
        : FormPart(form), page(form.widget("ResumeTemplateRTF", new PageEdit)),
          edit(form.widget("btnEditTemplate", new QPushButton("Edit template"))) {
        page.setReadOnly(true);
        page.setMinimumWidth(460);
        // In a Qt dialog Enter can press a button that is autoDefault, which would open the editor
        // while he types in a field.
        edit.setAutoDefault(false);
        QObject::connect(&edit, &QPushButton::clicked, &edit, handler([this] {
            // When he cancels, neither the page nor the mark of a change is touched.
            if (!editRichText(&edit, "Edit Resume Template", "Resume Template", content_)) return;
            page.setContent(content_);
            changed_ = true;
            Edited();
        }));
    }

    void Loaded(const QString& code) override {
        changed_ = false;
        // A record without a code is a new one and starts with all the names.
        content_ = code.isEmpty() ? NewResumeTemplate() : ReadResumeTemplate(code);
        // An empty document leaves the page blank, so the reason is shown there; otherwise a
        // message left by the template before is cleared.
        page.setPlaceholderText(content_.isEmpty() ? "Unable to load the \"" + code + "\" template from the database" : QString());
        page.setContent(content_);
    }
    bool Changed() const override { return changed_; }
    void Store(const QString& code) override { StoreResumeTemplate(code, content_); }
    void Stored(bool) override { changed_ = false; }

    PageEdit& page;
    QPushButton& edit;

private:
    QByteArray content_;
    bool changed_ = false;
};

class TfrmListResumeTemplates : public TBaseMaintenanceForm {
public:
    TfrmListResumeTemplates()
        : TBaseMaintenanceForm("RE03", {"CodeResumeTemplate", "Code"},
                               {.procedure = "GRID_LIST_RESUME_TEMPLATES",
                                .key = "Code",
                                .title = "Manage Resume Templates",
                                .one = "resume template",
                                .none = "No resume templates currently entered"}) {}

private:
    QGroupBox& information = group(" Resume Template ");
    TQORxEdit& pdeCode = field<TQORxEdit>("pdeCode", "Code", "Code").required().wide().refuses([this] { return refusedCode(); });
    TQORxEdit& pdeDescription = field<TQORxEdit>("pdeDescription", "Description", "Description").required().wide();
    TQORCheckbox& pdckDefault = field<TQORCheckbox>("pdckDefault", "Default", "IsDefault").left();
    TemplateDocument document{*this};

    void FormCreate() override { resize(1180, 660); }

    // RefusedKey only decides whether the code is refused; its own text gives way to this one.
    QString refusedCode() const {
        return RefusedKey(pdeCode, "").isEmpty()
                   ? QString()
                   : "Resume code \"" + pdeCode.GetEditText() + "\" is not valid.\rPlease don't include any spaces or special characters.";
    }

    void SecurityChanged() override {
        TBaseMaintenanceForm::SecurityChanged();
        // The document isn't a field of the form, so its button has to follow the mode here.
        document.edit.setEnabled(mode() != Mode::Browse);
    }

    void AfterLoad() override {
        TBaseMaintenanceForm::AfterLoad();
        if (mode() == Mode::Edit) pdeCode.SetIsReadOnly(false); // it may get another name
        // The list doesn't count a new template yet: 0 rows when adding, or 1 when editing, mean
        // that this is the only one, and it becomes the default.
        if (mode() == Mode::Browse || list().GetRowCount() > (FWasNew ? 0 : 1)) return;
        pdckDefault.SetEditText("1"); // the only one
        pdckDefault.SetEn(false);
    }

    void KeyTyped() override {} // saving asks whether it may take the place of another

    bool BeforeSave() override {
        const QString code = pdeCode.GetEditText();
        // A refused attempt leaves its code here, and SaveRecord would delete that template if the
        // next attempt didn't start clean.
        replaced_.clear();
        // His own code isn't taken by another, even if he only changed capitals.
        if ((!FWasNew && code.compare(PrimaryID(), Qt::CaseInsensitive) == 0) ||
            db1.QueryWith("SELECT Code FROM CodeResumeTemplate WHERE Code = ?", {code}).isEmpty())
            return true;
        replaced_ = code;
        // Overwriting needs both his consent and that nobody is using the other template.
        if (confirm("Resume code \"" + code + "\" is already being used.\rOverwrite it with the current template ?") &&
            !IsInUse(TQORContext::Link, {code}, FLockTableName))
            return true;
        pdeCode.FocusEdit();
        return false;
    }

    bool SaveRecord() override {
        // The old code must be kept before saving, since the document is still filed under it.
        const QString before = PrimaryID(), code = pdeCode.GetEditText();
        // The template to be replaced goes first, both halves of it, so that its code is free when
        // the row is saved.
        if (!replaced_.isEmpty()) remove(replaced_);
        if (!TBaseMaintenanceForm::SaveRecord()) return false;
        // Here capitals do count: "abc" changed to "ABC" moves the document to the new name as
        // well.
        if (code != before) {
            db1.ExecuteWith("UPDATE QORSysWorkstationFiles SET OSFileName = ? WHERE OSFileName = ?", {fileOf(code), fileOf(before)});
            // The key has to follow at once, as the next statement spares the row of PrimaryID.
            setRecordKey(code);
        }
        // No more than one template is the default, so ticking this one clears the others.
        if (pdckDefault.GetChecked()) db1.ExecuteWith("UPDATE CodeResumeTemplate SET IsDefault = 0 WHERE Code <> ?", {PrimaryID()});
        return true;
    }

    void bDeleteClick() override {
        if (!confirm("Delete resume template \"" + PrimaryID() + "\" ?")) return;
        LockRow();
        // Without the lock nothing is deleted.
        if (!FbLocked) return;
        // The row and the document go together or not at all.
        Transaction transaction;
        remove(PrimaryID());
        transaction.commit();
        ShowList();
    }

    // It opens no transaction itself: bDeleteClick wraps it in one of its own.
    static void remove(const QString& code) {
        db1.ExecuteWith("DELETE FROM CodeResumeTemplate WHERE Code = ?", {code});
        db1.ExecuteWith("DELETE FROM QORSysWorkstationFiles WHERE OSFileName = ?", {fileOf(code)});
    }

    QString replaced_; // the template that had the new name
};

} // namespace

void RegisterResumeTemplates() { RegisterModalScreen<TfrmListResumeTemplates>("RESUMETEMPLATES"); }
