#include "employees/intake/resume_page.h"

#include "controls/form_fields.h"
#include "controls/side_menu.h"
#include "controls/spelling.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "platform/office/office.h"
#include "platform/rich_text/editor.h"
#include "platform/rich_text/page_edit.h"
#include "platform/rich_text/rich_text.h"
#include "screens/resume.h"
#include "screens/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QFileDialog>
#include <QMenu>
#include <QPushButton>

ResumePage::ResumePage(FormFields& form, std::function<QString()> printName)
    : FormPart(form), printName_(std::move(printName)), page_(form.widget("page", new PageEdit)) {
    page_.setReadOnly(true);
    page_.setFocusPolicy(Qt::StrongFocus);
    page_.setContextMenuPolicy(Qt::CustomContextMenu);
    QObject::connect(&page_, &QWidget::customContextMenuRequested, &page_, [this](const QPoint& at) { runHandler([&] { showMenu(at); }); });
    const auto button = [&](const char* name, const char* caption, void (ResumePage::*run)()) {
        QObject::connect(&form.widget(name, new QPushButton(QLatin1String(caption))), &QPushButton::clicked, &page_, handler([this, run] { (this->*run)(); }));
    };
    button("bEditResume", "&Edit Rich Text", &ResumePage::edit);
    button("bReadResume", "&Read Resume from Disk", &ResumePage::readFromDisk);
}

void ResumePage::show(const QByteArray& content) {
    content_ = HoldsWords(content) ? content : QByteArray();
    page_.setContent(content_);
}

void ResumePage::Loaded(const QString& employee) {
    show(employee.isEmpty() ? QByteArray() : ReadResume(employee));
    stored_ = content_;
}

void ResumePage::Store(const QString& employee) {
    if (Changed()) StoreResume(employee, content_);
}

void ResumePage::Stored(bool) {
    if (Changed()) ResumeStartJob(QStringLiteral("1"));
    stored_ = content_;
}

void ResumePage::showMenu(const QPoint& at) {
    QMenu menu(&page_);
    menu.addAction(QStringLiteral("Edit Rich Text"), &page_, handler([this] { edit(); }));
    menu.addSeparator();
    menu.addAction(QStringLiteral("&Copy"), &page_, &QTextEdit::copy)->setEnabled(page_.textCursor().hasSelection());
    menu.addSeparator();
    menu.addAction(QStringLiteral("Read Resume from Disk"), &page_, handler([this] { readFromDisk(); }));
    menu.addAction(QStringLiteral("Clear Resume"), &page_, handler([this] { show({}); }))->setEnabled(HasResume());
    if (User.MSWordAccessOK) {
        addMenuSection(menu, QStringLiteral("Edit Using MSWord"));
        menu.addAction(QStringLiteral("Check Spelling"), &page_, handler([this] { checkWords(); }))->setEnabled(HasResume());
    }
    menu.exec(page_.mapToGlobal(at));
}

void ResumePage::edit() {
    QByteArray content = content_;
    if (editRichText(page_.window(), QStringLiteral("Edit Rich Text"), printName_(), content)) show(content);
}

void ResumePage::readFromDisk() {
    const QString folder = QStringLiteral("EN02_A");
    const QString path = QFileDialog::getOpenFileName(page_.window(), QStringLiteral("Read Resume from Disk"), OpenDialogFolder(folder),
                                                      QStringLiteral("Resumes (*.rtf *.txt *.doc *.docx *.pdf);;Rich Text (*.rtf);;Plain Text (*.txt);;All Files (*)"));
    if (path.isEmpty()) return;
    RememberFileOpenDlgFolder(folder, path);
    const WaitCursor wait;
    const Conversion read = readRichTextFile(path);
    if (!read) return showError(read.error);
    if (!HoldsWords(read.content))
        return showError(QStringLiteral("Unable to load resume from disk.\r\n\r\nCheck to make sure that this is an RTF or TXT\r\nformat file."));
    show(read.content);
}

void ResumePage::checkWords() {
    if (checkSpelling(&page_) > 0) content_ = toRtf(*page_.document());
}
