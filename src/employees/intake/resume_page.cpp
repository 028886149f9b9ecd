/*
 * Gives the résumé page its extra button and menu commands, and stores the text only when it has
 * changed. A file from disk merely replaces what the page shows; the database gets it when Store
 * next runs. Stored then starts the follow-up job.
 */
#include "employees/intake/resume_page.h"

#include "controls/form/form_fields.h"
#include "core/files.h"
#include "core/messages.h"
#include "platform/office/office.h"
#include "platform/rich_text/page_edit.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QFileDialog>
#include <QMenu>
#include <QPushButton>

ResumePage::ResumePage(FormFields& form, std::function<QString()> whose)
    : TextPage(form, form.widget("ResumeRTF", new PageEdit), "Resume", std::move(whose)) {
    editButton("btnEditResume");
    read_ = &button("btnReadResume", "&Read Resume from Disk", [this] { readFromDisk(); });
}

void ResumePage::SecurityChanged() {
    TextPage::SecurityChanged();
    read_->setEnabled(MayChange());
}

void ResumePage::Store(const QString& employee) {
    if (Changed()) StoreResume(employee, Content());
}

// Changed is asked before TextPage::Stored runs, while it still tells whether this save had a
// résumé to store.
void ResumePage::Stored(bool added) {
    if (Changed()) ResumeStartJob("1");
    TextPage::Stored(added);
}

void ResumePage::AddCommands(QMenu& menu) {
    menu.addSeparator();
    // Copying needs a selection but no right to change; reading from disk and clearing need that
    // right.
    command(
        menu, "&Copy", [this] { page().copy(); }, page().textCursor().hasSelection());
    menu.addSeparator();
    command(
        menu, "Read Resume from Disk", [this] { readFromDisk(); }, MayChange());
    command(
        menu, "Clear Resume", [this] { Replace({}); }, MayChange() && HasWords());
}

void ResumePage::readFromDisk() {
    const QString folder = "EN02_A";
    const QString path =
        QFileDialog::getOpenFileName(page().window(), "Read Resume from Disk", OpenDialogFolder(folder, DocumentsFolder()),
                                     "Resumes (*.rtf *.txt *.doc *.docx *.pdf);;Rich Text (*.rtf);;Plain Text (*.txt);;All Files (*)");
    if (path.isEmpty()) return;
    RememberFileOpenDlgFolder(folder, path);
    const WaitCursor wait;
    const Conversion read = readRichTextFile(path);
    // A file without words leaves the page as it was. When the conversion itself worked, the
    // message blames the format; otherwise its own error is shown.
    if (HoldsWords(read.content)) return Replace(read.content);
    showError(read ? "Unable to load resume from disk.\r\n\r\nCheck to make sure that this is an RTF or TXT\r\nformat file." : read.error);
}
