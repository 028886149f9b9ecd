/*
 * Offers a résumé file from disk or an attachment from mail, keeps the user's last choices in
 * WORK.ini, checks that everything needed is there, and afterwards moves or deletes the original.
 * Either source ends as a path in its own field, and the source radio button decides which field
 * Document() reads. An attachment lives as a temporary copy that mailed_ owns until another
 * replaces it, Begin runs again or the object is destroyed. Changing a radio button enables and
 * empties the fields that depend on it.
 */
#include "letters/resumes/import_source.h"

#include "controls/dialogs/code_pickers.h"
#include "core/files.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/logs.h"
#include "database/stored_procedure.h"
#include "platform/mime.h"
#include "screens/openers.h"
#include "screens/session/user.h"

#include <QDir>
#include <QFile>
#include <QFileDialog>
#include <QFileInfo>
#include <QGroupBox>
#include <QPointer>
#include <QStandardPaths>
#include <QTemporaryDir>

static constexpr const char* Section = "RESUME_IMPORT"; // of WORK.ini

// --- What the user chose last time

std::array<std::pair<const char*, TQORCombo*>, 5> ImportSource::combos() const {
    // Begin and Remember both walk this table, so a combo added here is read and written alike.
    // Renaming a key loses what users have stored.
    return {{{"service_area_code", &ServiceArea},
             {"classification_code", &Classification},
             {"branch_id", &BranchID},
             {"user_owner", &UserOwner},
             {"source", &Source}}};
}

std::array<std::pair<const char*, TQORCheckbox*>, 4> ImportSource::placements() const {
    return {{{"placement_temporary", &Temporary},
             {"placement_career", &Career},
             {"placement_temporarytohire", &TemporaryToHire},
             {"placement_contract", &Contract}}};
}

void ImportSource::Begin() {
    forgetMail();
    SourceDocumentFile.SetEditText({});
    SourceDocumentOutlook.SetEditText({});
    const TIniFile file(WorkIniFile());
    const QHash<QString, QString> usual{{"branch_id", User.branch_id}, {"user_owner", User.ID}, {"source", User.branch_id}};
    for (const auto& [key, combo] : combos()) combo->SelectCode(file.ReadString(Section, key, usual.value(key)));
    // A missing key leaves the box unticked. Remember stores the box's edit text, so the round
    // trip needs that text to be "1" when ticked.
    for (const auto& [key, box] : placements()) box->SetChecked(file.ReadString(Section, key) == "1");
    SourceComment.SetEditText(file.ReadString(Section, "source_comment"));
    SaveInHistory.SetChecked(file.ReadString(Section, "save_original_to_history", "1") == "1");
    // "D" chooses delete and "M" move; anything else, including "L" and a missing key, leaves the
    // file in place.
    const QString handling = file.ReadString(Section, "save_handling");
    (handling == "D" ? rbDestroyAfterImport : handling == "M" ? rbMoveAfterImport : rbLeaveInPlace).SetChecked(true);
    // Has to follow the radio button, because fitToHandling empties the folder whenever move isn't
    // chosen.
    if (handling == "M") SaveFolder.SetEditText(file.ReadString(Section, "save_handling_target_folder"));
    (file.ReadString(Section, "source_selection") == "O" ? SourceAsOutlook : SourceAsFile).SetChecked(true);
    // Called outright, so it doesn't depend on a button having changed. It can overrule what was
    // just read: a stored "M" with source "O" ends as leave.
    fitToSource();
}

void ImportSource::Remember() const {
    TIniFile file(WorkIniFile());
    for (const auto& [key, combo] : combos()) file.WriteString(Section, key, combo->GetCDCode());
    for (const auto& [key, box] : placements()) file.WriteString(Section, key, box->GetEditText());
    file.WriteString(Section, "source_comment", SourceComment.GetEditText());
    file.WriteString(Section, "save_original_to_history", SaveInHistory.GetEditText());
    file.WriteString(Section, "save_handling", rbMoveAfterImport.GetChecked() ? "M" : rbDestroyAfterImport.GetChecked() ? "D" : "L");
    file.WriteString(Section, "save_handling_target_folder", SaveFolder.GetEditText());
    file.WriteString(Section, "source_selection", SourceAsOutlook.GetChecked() ? "O" : "F");
}

// --- The document

QString ImportSource::Document() const { return (SourceAsOutlook.GetChecked() ? SourceDocumentOutlook : SourceDocumentFile).GetEditText(); }

// The field not in use is emptied, so no stale path returns when the user switches back. The copy
// behind mailed_ stays on disk until forgetMail.
void ImportSource::fitToSource() {
    const bool isFile = !SourceAsOutlook.GetChecked();
    SourceDocumentFile.SetEn(isFile);
    SourceDocumentOutlook.SetEn(!isFile);
    (isFile ? SourceDocumentOutlook : SourceDocumentFile).SetEditText({});
    if (!isFile) rbLeaveInPlace.SetChecked(true); // what came by mail is never moved or deleted
    for (TQORRadioButton* handling : {&rbLeaveInPlace, &rbDestroyAfterImport, &rbMoveAfterImport}) handling->SetEn(isFile);
}

void ImportSource::fitToHandling() {
    SaveFolder.SetEn(rbMoveAfterImport.GetChecked());
    if (!rbMoveAfterImport.GetChecked()) SaveFolder.SetEditText({});
}

void ImportSource::locateFile() {
    QString folder = QFileInfo(SourceDocumentFile.GetEditText()).absolutePath();
    if (SourceDocumentFile.GetEditText().isEmpty()) folder = TIniFile(WorkIniFile()).ReadString(Section, "last_file_folder");
    // Also catches an empty entry and a folder that has since disappeared.
    if (!QFileInfo::exists(folder)) folder = QStandardPaths::writableLocation(QStandardPaths::DesktopLocation);
    if (!QFileInfo::exists(folder)) folder = DocumentsFolder(); // else the dialog takes it for the name of a file
    const QString chosen = QFileDialog::getOpenFileName(
        &form_, "Select a résumé file", folder,
        "Résumé Files (*.doc *.docx *.html *.pdf *.txt *.rtf);;PDF Files (*.pdf);;All Word Documents (*.doc *.docx);;"
        "Word Documents (*.docx);;Word 97-2003 Documents (*.doc);;Rich Text Format (*.rtf);;Text Files (*.txt);;"
        "Web Pages (*.html);;OpenDocument Texts (*.odt);;Mails (*.eml);;All Files (*)");
    if (chosen.isEmpty()) return;
    // Written at once rather than in Remember, so it is kept even when the import is given up.
    TIniFile(WorkIniFile()).WriteString(Section, "last_file_folder", QFileInfo(chosen).absolutePath());
    SourceDocumentFile.SetEditText(chosen);
    offerAttachments(chosen);
}

// Of a mail that lies there as a file mostly what hangs on it is meant. Who chooses none of it gets its own text.
void ImportSource::offerAttachments(const QString& mail) {
    QFile file(mail);
    // peek leaves the read position at the start, so readAll below still gets the whole mail. Any
    // other file simply stays chosen.
    if (!file.open(QIODevice::ReadOnly) || !isMail(file.peek(64'000))) return;
    static const QSet<QString> documents{"doc", "docx", "odt", "pdf", "rtf", "txt", "htm", "html"};
    // Has to outlive files, which holds pointers into its list.
    const ReceivedMail read = readMail(file.readAll());
    QStringList names;
    std::vector<const MailFile*> files; // a forwarded mail is offered last: some write all into its text
    for (const bool isMail : {false, true})
        for (const MailFile& one : read.files) {
            const QString kind = QFileInfo(one.name).suffix().toLower();
            if (isMail ? kind != "eml" : !documents.contains(kind)) continue;
            files.push_back(&one);
            // Names must differ, since the choice comes back as text and indexOf finds the first
            // match. For cv.pdf, letter.pdf, cv.pdf the third becomes "cv.pdf (3)", its pointer
            // being counted already.
            names.append(names.contains(one.name) ? QString("%1 (%2)").arg(one.name).arg(files.size()) : one.name);
        }
    const QString chosen = names.isEmpty() ? QString() : pickItem(&form_, "Attachment", names, names.first());
    if (chosen.isEmpty()) return;
    const MailFile* found = files[std::size_t(names.indexOf(chosen))];
    // If the copy fails nothing is switched, and the mail file itself remains the document.
    if (const QString copy = CopyOfMailed(found->name, found->content); !copy.isEmpty()) {
        SourceAsOutlook.SetChecked(true);
        takeMailed(copy);
    }
}

QString CopyOfMailed(const QString& name, const QByteArray& content) {
    QTemporaryDir folder;
    const QString safe = SafeFileName(name), path = folder.filePath(safe.isEmpty() ? QString("Resume") : safe);
    const QString failure = ReplaceFile(path, content);
    // On success the folder must outlive this function, and whoever takes the path has to delete
    // both file and folder. On failure it goes with the QTemporaryDir.
    folder.setAutoRemove(!failure.isEmpty());
    if (failure.isEmpty()) return path;
    inform("Problem encountered while saving attachment. Please inspect folder permissions and try again.\r\n" + failure);
    return {};
}

// Expects a file in a folder of its own. The file goes first, because rmdir removes only an empty
// folder.
static void forgetCopy(const QString& file) {
    QFile::remove(file);
    QDir().rmdir(QFileInfo(file).path());
}

void ImportSource::takeMailed(const QString& file) {
    // Taking the same path twice must not delete the file just handed over.
    if (file != mailed_) forgetMail();
    mailed_ = file;
    SourceDocumentOutlook.SetEditText(file);
}

void ImportSource::locateMail() {
    // The callback may come after the window is destroyed. QPointer is null then and is tested
    // before any member is used; the copy would have no owner left.
    OpenScreen({.screen = "RESUMEFROMMAIL", .added = [this, form = QPointer(&form_)](const QString& file) {
                    if (!form) return forgetCopy(file); // closed meanwhile
                    takeMailed(file);
                    form->BringForward();
                }});
}

void ImportSource::forgetMail() {
    // exchange empties mailed_ while handing over the path, so a second call does nothing.
    if (!mailed_.isEmpty()) forgetCopy(std::exchange(mailed_, {}));
}

void ImportSource::locateFolder() {
    const QString chosen = QFileDialog::getExistingDirectory(&form_, "Select a folder and click OK.", SaveFolder.GetEditText());
    if (chosen.isEmpty()) return;
    SaveFolder.SetEditText(chosen);
    TIniFile(WorkIniFile()).WriteString(Section, "save_handling_target_folder", chosen);
}

bool ImportSource::IsComplete() const {
    QString missing;
    const auto need = [&](bool isThere, const QString& what) {
        if (!isThere) missing += "\r  * " + what;
    };
    if (SourceAsOutlook.GetChecked())
        need(!SourceDocumentOutlook.GetEditText().isEmpty(), "Outlook Attachment");
    else
        need(!SourceDocumentFile.GetEditText().trimmed().isEmpty(), "Source");
    for (const auto& [combo, name] :
         {std::pair{&BranchID, "Branch ID"}, {&ServiceArea, "Service Area"}, {&Classification, "Classification"}, {&Source, "Source"}})
        need(!combo->GetCDCode().isEmpty(), name);
    if (const QString folder = SaveFolder.GetEditText(); rbMoveAfterImport.GetChecked()) {
        need(!folder.isEmpty(), "Folder, successfully imported resumes");
        const QString from = QFileInfo(SourceDocumentFile.GetEditText()).absolutePath();
        // absolutePath drops the last part of a path, so "/x" is added to keep the folder itself:
        // "C:/CVs/x" gives "C:/CVs", the same as "C:/CVs/anna.docx" does.
        need(QFileInfo(folder + "/x").absolutePath().compare(from, Qt::CaseInsensitive) != 0,
             "The source and 'Move To' folder cannot be the same.");
    }
    if (!missing.isEmpty()) inform("One or more required values are missing.  \rPlease correct, then try importing again." + missing);
    return missing.isEmpty();
}

// --- The new employee

void ImportSource::Fill(TStoredProcedure& person) const {
    // Only sets parameters; running the procedure is left to the caller. User Owner may be empty
    // here, as IsComplete doesn't ask for it.
    for (const auto& [name, combo] : {std::pair{"UserOwner", &UserOwner},
                                      {"BranchCode", &BranchID},
                                      {"Classification", &Classification},
                                      {"ServiceArea", &ServiceArea},
                                      {"SourceCode", &Source}})
        person[name].SetAsString(combo->GetCDCode());
    person["SourceComment"].SetAsString(SourceComment.GetEditText());
    for (const auto& [name, box] :
         {std::pair{"IsTemporary", &Temporary}, {"IsCareer", &Career}, {"IsContract", &Contract}, {"IsTemptoHire", &TemporaryToHire}})
        person[name].SetAsBoolean(box->GetChecked());
}

// A move is a copy into the target folder followed by the same removal that delete uses. Leaving
// in place skips both.
QString ImportSource::CleanUp(const QString& document) const {
    QString failure;
    QFile original(document);
    if (rbMoveAfterImport.GetChecked()) // gone only when it has arrived
        failure = original.open(QIODevice::ReadOnly)
                      ? ReplaceFile(NonExistingFileName(AddBackSlash(SaveFolder.GetEditText()) + QFileInfo(document).fileName()),
                                    original.readAll())
                      : original.errorString();
    // remove closes the file first, so its being open from the reading above doesn't matter. If
    // this fails after a move, the document lies in both folders.
    if (failure.isEmpty() && !rbLeaveInPlace.GetChecked() && !original.remove()) failure = original.errorString();
    if (failure.isEmpty()) return {};
    LogCmd("ResumeImport: " + failure);
    return "File move or delete incomplete. \rTypical cause: folder or file permissions.";
}
