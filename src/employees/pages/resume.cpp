/*
 * Keeps an employee's résumé as a text page and brings in documents from disk, from history, from
 * the generator or from a word processor. The first three go through take(), which remembers a
 * replaced résumé until Store() archives it; the word processor's result replaces the text
 * directly. While a session outside is open, MayChange() is false and the page is disabled. The
 * generator also reads the biography page and may replace its text.
 */
#include "employees/pages/resume.h"

#include "controls/form/form_fields.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/paths.h"
#include "employees/pages/biography.h"
#include "platform/desktop.h"
#include "platform/office/document_session.h"
#include "platform/office/office.h"
#include "platform/rich_text/page_edit.h"
#include "platform/rich_text/rich_text.h"
#include "screens/history/entry_files.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QFileDialog>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QTemporaryFile>

static const QString lastFolder = "EM01_A"; // that a résumé was read from or written to

EmployeeResume::EmployeeResume(FormFields& form, EmployeeBiography& biography, std::function<QString()> whose)
    : TextPage(form, form.widget("ResumeRTF", new PageEdit), "Resume", std::move(whose)), biography_(biography),
      generate_(button("btnGenerateResume", "Generate Resume", [this] { generate(); })) {
    editButton("btnEditResume");
}

// Defined here, where DocumentSession is a complete type, as deleting session_ requires.
EmployeeResume::~EmployeeResume() = default;

// While the résumé is open in the word processor, a change here would be lost when that text comes
// back.
bool EmployeeResume::MayChange() const { return TextPage::MayChange() && !session_; }

void EmployeeResume::SecurityChanged() {
    TextPage::SecurityChanged();
    // The generator works for an employee that is already known, so a new one without an ID can't
    // use it.
    generate_.setEnabled(MayChange() && !employee().isEmpty() && CanRequest<GenerateResume>());
}

// --- Stored with the employee

void EmployeeResume::Loaded(const QString& employee) {
    // What was replaced belongs to the employee shown before and must not be archived under the
    // next one.
    replaced_.clear();
    TextPage::Loaded(employee);
}

void EmployeeResume::Store(const QString& employee) {
    if (!Changed()) return;
    // The stored résumé is compared first, then the replaced ones are archived in the order in
    // which they were replaced, and the new one is stored last.
    RefuseIfOther(ReadResume(employee));
    for (const auto& [document, source] : replaced_) ArchiveResume(employee, document, employee + ".rtf", source);
    StoreResume(employee, Content());
}

void EmployeeResume::Stored(bool added) {
    // Asked before the base class hears that the text is stored. From here on the replaced ones
    // are in the archive, so keeping them would archive them twice.
    if (Changed()) ResumeStartJob("1");
    replaced_.clear();
    TextPage::Stored(added);
}

// --- Commands

void EmployeeResume::AddCommands(QMenu& menu) {
    menu.addSeparator();
    command(
        menu, "&Copy", [this] { page().copy(); }, page().textCursor().hasSelection());
    menu.addSeparator();
    command(
        menu, "Read Resume from History", [this] { readFromHistory(); }, MayChange() && !employee().isEmpty() && CanOpen("HT03"));
    command(
        menu, "Read Resume from Disk", [this] { readFromDisk(); }, MayChange());
    // Sending, saving and clearing make sense only for a résumé with words, so otherwise they are
    // left out instead of being disabled.
    if (HasWords()) {
        menu.addSeparator();
        const bool canSend = !Changed() && CanRequest<SendResume>(); // what is sent is the stored one
        command(
            menu, "Send Resume via Fax",
            [this] {
                Request(SendResume{employee(), true});
            },
            canSend && User.MSWordAccessOK);
        command(
            menu, "Send Resume via Email", [this] { Request(SendResume{employee()}); }, canSend && User.MSOutlookAccessOK);
        menu.addSeparator();
        command(menu, "Save As...", [this] { saveAs(); });
        command(
            menu, "Clear Resume", [this] { clear(); }, MayChange());
    }
    if (!User.MSWordAccessOK) return;
    menu.addSeparator();
    command(
        menu, "Edit Using MSWord", [this] { editOutside(); }, MayChange() && !employee().isEmpty());
}

// The source is noted with the old text but names where the new one came from. Nothing is archived
// yet: leaving without saving leaves the archive as it is.
void EmployeeResume::take(const QByteArray& document, ResumeSource source) {
    if (HasWords() && ReplacedIsKept()) replaced_.emplace_back(Content(), source);
    Replace(document);
}

// The path is what is read and the name is what the message shows, since a temporary path would
// tell the user nothing. A document without words is refused, so it can't replace the résumé by
// accident.
void EmployeeResume::takeFile(const QString& path, const QString& name, ResumeSource source) {
    const WaitCursor wait;
    const Conversion read = readRichTextFile(path);
    if (!HoldsWords(read.content))
        return showError(QString("Unable to read resume file \"%1\" from disk.").arg(name) +
                         (read ? "\r\rIt holds no words." : QString("\r\r") + read.error));
    take(read.content, source);
}

void EmployeeResume::readFromDisk() {
    const QString word = User.MSWordAccessOK ? " *.doc *.docx" : QString();
    const QString path =
        QFileDialog::getOpenFileName(page().window(), "Read Resume from Disk", OpenDialogFolder(lastFolder, DocumentsFolder()),
                                     QString("Resumes (*.rtf *.txt%1);;Rich Text Format (*.rtf);;Plain Text (*.txt)").arg(word));
    if (path.isEmpty()) return;
    RememberFileOpenDlgFolder(lastFolder, path);
    takeFile(path, path, ResumeSource::Disk);
}

void EmployeeResume::readFromHistory() {
    // The entry may be chosen long after this method has returned. The guarded pointer is tested
    // first, since the page, and this object with it, may be gone by then.
    OpenScreen({.screen = "HT03", .owner = employee(), .context = "EM", .added = [this, open = QPointer(&page())](const QString& entry) {
                    if (!open || !MayChange()) return; // closed meanwhile
                    QTemporaryFile copy;
                    if (!copy.open()) return showError(copy.errorString());
                    copy.write(ReadEntryFile(entry));
                    // Closing writes out what is buffered, so that it can be read by its path. The
                    // file is deleted with copy, so takeFile() has to finish within this scope.
                    copy.close();
                    takeFile(copy.fileName(), "from history", ResumeSource::History);
                }});
}

void EmployeeResume::clear() {
    // Goes past take(), so the cleared text isn't put aside for the archive.
    if (confirm("Clear this resume?")) Replace({});
}

void EmployeeResume::saveAs() {
    const QString proposal = AddBackSlash(OpenDialogFolder(lastFolder, DocumentsFolder())) + employee() + ".rtf";
    const QString path = chooseSaveFile(page().window(), "Save As", proposal, "Rich Text Format (*.rtf)");
    if (path.isEmpty()) return;
    RememberFileOpenDlgFolder(lastFolder, path);
    // Writes what is on the page, including changes that aren't stored yet.
    saveFile(path, toRtf(*page().document()));
}

// --- Word processor

void EmployeeResume::editOutside() {
    if (IsOpenOutside()) return inform("You are already editing this resume");
    auto session = std::make_unique<DocumentSession>(toRtf(*page().document()), employee() + QString(".rtf"));
    // The session is handed to session_ only once it has started; a failed start leaves the page
    // open to changes.
    if (!session->start()) return;
    session_ = std::move(session);
    page().setEnabled(false);
    // Has to follow the assignment above, because MayChange() looks at session_.
    SecurityChanged();
    QObject::connect(session_.get(), &DocumentSession::finished, &page(), handler([this] {
                         // Released before SecurityChanged() is called, or MayChange() would still
                         // find a session and the commands would stay disabled.
                         DocumentSession* ended = session_.release();
                         ended->deleteLater(); // it is speaking
                         page().setEnabled(true);
                         SecurityChanged();
                         // An unchanged document leaves the page untouched, so it doesn't count as
                         // edited. An empty one is taken for a failure and doesn't wipe the
                         // résumé.
                         if (!ended->hasChanged()) return;
                         if (ended->content().isEmpty()) return showError("Error in trying to save the resume after editing.");
                         Replace(ended->content());
                     }));
}

// --- Generator

void EmployeeResume::generate() {
    // The generator gets the biography as it is on its page, stored or not.
    const auto written = Request(GenerateResume{employee(), biography_.Content()});
    if (!written) return;
    take(written->resume, ResumeSource::Generator);
    const auto beginning = [](const QByteArray& text) { return plainText(text).trimmed().left(60).trimmed(); };
    const QString now = plainText(biography_.Content()).trimmed(), other = plainText(written->biography).trimmed();
    // Only the words are compared, so a difference in formatting alone doesn't raise the question.
    // An empty biography is filled without asking. If he declines, the generated résumé stays and
    // just the biography is left as it was.
    if (now.isEmpty() || now == other ||
        confirm(QString("Replace the biography on the Biography tab\r\r( %1 ... )\r\rwith the biography from the generated "
                        "resume\r\r( %2 ... ) ?\r")
                    .arg(beginning(biography_.Content()), beginning(written->biography))))
        biography_.Replace(written->biography);
}
