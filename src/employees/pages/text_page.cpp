/*
 * Shows one rich text read-only and lets it change only through Replace(). Loaded() only notes the
 * employee and asks for a fresh reading; the text is fetched when the page is seen or when
 * Content() needs it. The text last read stays in stored_, so that a save can tell whether
 * somebody else has changed it, while content_ holds what the page shows now.
 */
#include "employees/pages/text_page.h"

#include "controls/fields/spelling.h"
#include "controls/form/form_fields.h"
#include "controls/form/their_changes.h"
#include "core/errors.h"
#include "core/handler.h"
#include "platform/rich_text/editor.h"
#include "platform/rich_text/page_edit.h"
#include "platform/rich_text/rich_text.h"
#include "screens/history/resume.h"
#include "screens/session/security.h"
#include "screens/session/user.h"

#include <QMenu>
#include <QPushButton>

TextPage::TextPage(FormFields& form, PageEdit& page, QString subject, std::function<QString()> whose)
    : FormPart(form), page_(page), seen_(*new WhenSeen(page,
                                                       [this] {
                                                           // A new employee has no text to read, so stored_
                                                           // becomes an empty array rather than staying unset,
                                                           // and RefuseIfOther() can still compare against it.
                                                           stored_ = employee_.isEmpty() ? QByteArray() : Read();
                                                           show(*stored_);
                                                       })),
      subject_(std::move(subject)), whose_(std::move(whose)) {
    page.setReadOnly(true);
    page.setFocusPolicy(Qt::StrongFocus);
    page.setContextMenuPolicy(Qt::CustomContextMenu);
    page.setStatusTip("Right-click for all that can be done with this text");
    QObject::connect(&page, &QWidget::customContextMenuRequested, &page, [this](const QPoint& at) { runHandler([&] { showMenu(at); }); });
}

void TextPage::Loaded(const QString& employee) {
    employee_ = employee;
    changed_ = false;
    seen_.Refresh();
}

const QByteArray& TextPage::Content() {
    seen_.Now();
    return content_;
}

void TextPage::show(const QByteArray& content) {
    // A text that is only formatting, without words, is kept as empty, which lets HasWords() be a
    // mere test for emptiness.
    content_ = HoldsWords(content) ? content : QByteArray();
    page_.setContent(content_);
    Shown();
}

void TextPage::Replace(const QByteArray& content) {
    // Content() brings in a reading that is still due before the comparison. An unchanged text
    // leaves changed_ alone.
    if (content == Content()) return;
    show(content);
    changed_ = true;
    Edited();
}

void TextPage::RefuseIfOther(const QByteArray& now) {
    // Nothing was read since the last save, nobody changed it, or the other text equals ours: none
    // of these is a conflict.
    if (!stored_ || *stored_ == now || now == Content()) return;
    stored_ = now; // who saves again has read it
    const QString words = plainText(now).simplified();
    // More than 80 characters are cut to 77 plus three dots, so 81 are shown as 80.
    throw ESQLError(ChangedByOthers(QString("\r     %1 is now \"%2\"").arg(subject_, words.size() > 80 ? words.left(77) + "..." : words)));
}

// --- Commands

void TextPage::SecurityChanged() {
    if (edit_) edit_->setEnabled(MayChange() && QORSecurityManager.HasObjectSecurity("EZ01"));
}

QString TextPage::editCaption() const { return QString("Edit ") + subject_; }

QPushButton& TextPage::button(const char* name, const char* caption, std::function<void()> run) {
    QPushButton& button = form().widget(name, new QPushButton(QLatin1String(caption)));
    QObject::connect(&button, &QPushButton::clicked, &page_, handler(std::move(run)));
    return button;
}

QPushButton& TextPage::editButton(const char* name) {
    edit_ = &button(name, "", [this] { edit(); });
    edit_->setText(editCaption());
    return *edit_;
}

QAction* TextPage::command(QMenu& menu, const char* caption, std::function<void()> run, bool enabled) {
    QAction* command = menu.addAction(QLatin1String(caption), &page_, handler(std::move(run)));
    command->setEnabled(enabled);
    return command;
}

void TextPage::showMenu(const QPoint& at) {
    QMenu menu(&page_);
    command(
        menu, "", [this] { edit(); }, edit_->isEnabled())
        ->setText(editCaption());
    AddCommands(menu);
    if (User.MSWordAccessOK) {
        menu.addSeparator();
        command(
            menu, "Check Spelling", [this] { checkWords(); }, MayChange() && HasWords());
    }
    menu.exec(page_.viewport()->mapToGlobal(at));
}

void TextPage::edit() {
    // The editor works on a copy, which reaches the page only if the editor returns true.
    QByteArray content = Content();
    if (editRichText(page_.window(), editCaption(), QString("%1 of %2").arg(subject_, whose_()), content)) Replace(content);
}

void TextPage::checkWords() {
    if (checkSpelling(&page_) > 0) Replace(toRtf(*page_.document()));
}
