/*
 * Holds the file of one entry in memory until Store writes or deletes it. file_ has its name and
 * kind, content_ its bytes, which are fetched only when needed, and read_ tells whether that is
 * done. Load starts afresh; attaching, clearing, ticking the box or editing in the file's program
 * sets changed_ and emits changed(), and without changed_ Store does nothing.
 */
#include "screens/history/attachment_row.h"

#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/paths.h"
#include "platform/office/document_session.h"

#include <QCheckBox>
#include <QContextMenuEvent>
#include <QFileDialog>
#include <QFileInfo>
#include <QHBoxLayout>
#include <QLabel>
#include <QMenu>
#include <QPushButton>

AttachmentRow::AttachmentRow(QWidget* parent)
    : TitledRow("File", parent), bAttach_(new QPushButton("&Attach...")), bolekill_(new QPushButton("Release")), lblAFileName_(new QLabel),
      cbIsResume_(new QCheckBox("Attachment is &Resume")) {
    row().addWidget(bAttach_);
    row().addWidget(lblAFileName_, 1);
    row().addWidget(bolekill_);
    row().addWidget(cbIsResume_);

    bAttach_->setObjectName("bAttach");
    bAttach_->setToolTip("Add Attachment");
    bolekill_->setObjectName("bolekill");
    bolekill_->setToolTip("Release Attachment");
    lblAFileName_->setObjectName("lblAFileName");
    lblAFileName_->setTextFormat(Qt::PlainText);
    lblAFileName_->setSizePolicy(QSizePolicy::Ignored,
                                 QSizePolicy::Fixed); // a long name is cut, not the window widened
    // The label has no signals for a double click or a context menu, so eventFilter catches both.
    lblAFileName_->installEventFilter(this);
    cbIsResume_->setObjectName("cbIsResume");
    bolekill_->hide();
    bAttach_->setAutoDefault(false);
    bolekill_->setAutoDefault(false);
    connect(bAttach_, &QPushButton::clicked, this, handler([this] { choose(); }));
    // The button is visible only while open() waits, so session_ is set whenever it can be
    // pressed.
    connect(bolekill_, &QPushButton::clicked, this, handler([this] { session_->release(); }));
    // clicked comes only from the user, not from setChecked in show(), so loading a file doesn't
    // count as a change.
    connect(cbIsResume_, &QCheckBox::clicked, this, handler([this] {
                file_.isResume = cbIsResume_->isChecked();
                changed_ = true;
                Q_EMIT changed();
            }));
    show();
}

void AttachmentRow::Load(const EntryFile& file) {
    file_ = file;
    // Without a name there is nothing to fetch. Otherwise content_ still belongs to the file
    // before, until content() replaces it.
    read_ = file.name.isEmpty();
    changed_ = false;
    show();
}

void AttachmentRow::AllowChanges(bool may) {
    mayChange_ = may;
    // While the file is open in its program no other can be attached, even if the right to change
    // comes back meanwhile.
    bAttach_->setEnabled(may && !session_);
    show();
}

static bool mayBeResume(const QString& name) {
    static const QStringList kinds{"RTF", "TXT", "PDF", "DOC", "DOCX"};
    return kinds.contains(QFileInfo(name).suffix().trimmed().toUpper());
}

// Brings label and check box in line with file_. It hides QWidget::show(), so within this class a
// plain show() doesn't make the row visible.
void AttachmentRow::show() {
    const bool has = !file_.name.isEmpty();
    lblAFileName_->setText(has ? file_.name : "(None)");
    lblAFileName_->setToolTip(has ? "Double click or right click here to view attachment" : "Use button to left to add attachment");
    cbIsResume_->setChecked(has && file_.isResume);
    cbIsResume_->setEnabled(mayChange_ && has && mayBeResume(file_.name));
}

void AttachmentRow::Attach(const QString& path, bool isResume) {
    const QString name = QFileInfo(path).fileName().trimmed();
    // Both this check and the opening come before anything is assigned, so a refused file leaves
    // the present one as it was.
    if (name.size() > 80) return showError("Attachment file names must be 80 characters or less in length");
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return showError(QString("\"%1\" can't be read: %2").arg(path, file.errorString()));
    content_ = file.readAll();
    // Otherwise content() would overwrite the new bytes with those stored for the entry.
    read_ = true;
    file_.name = name;
    file_.isResume = isResume && mayBeResume(name);
    changed_ = true;
    show();
    Q_EMIT changed();
}

void AttachmentRow::choose() {
    static const QString folder = "HT02";
    const QString path = QFileDialog::getOpenFileName(this, "Add Attachment", OpenDialogFolder(folder, GetReadOnlyPathApplication()));
    if (!path.isEmpty()) {
        RememberFileOpenDlgFolder(folder, path);
        return Attach(path, false);
    }
    // Cancelling the file dialog is also the way to clear: if there is a file, the question
    // follows.
    if (file_.name.isEmpty() || !confirm("Clear the existing attachment?")) return;
    // Keeps the entry's key but drops the name, which makes Store delete the file. Load resets
    // changed_, so it is set afterwards.
    Load({file_.history, {}, false});
    changed_ = true;
    Q_EMIT changed();
}

// Reads the stored file at the first call after Load and returns the kept bytes from then on.
const QByteArray& AttachmentRow::content() {
    if (!std::exchange(read_, true)) content_ = ReadEntryFile(file_.history);
    return content_;
}

// The copy holds what the row has now, stored or not. A failure to write is thrown, while an empty
// result means only that there is no file name.
QString AttachmentRow::CopyTo(const QString& folder) {
    const QString name = SafeFileName(file_.name);
    if (name.isEmpty()) return {};
    const QString path = AddBackSlash(folder) + name;
    if (const QString failure = ReplaceFile(path, content()); !failure.isEmpty()) throw std::runtime_error(failure.toStdString());
    return path;
}

// Shows a copy in its program. What was changed there is stored with the entry.
void AttachmentRow::open() {
    // The row still takes clicks while wait() runs, as Release has to work, so a second double
    // click can get here.
    if (session_) return;
    DocumentSession session(content(), file_.name);
    if (!session.start(!mayChange_)) return;
    // Points to a local object and must be null again before this method returns. Until then
    // IsOpen() is true.
    session_ = &session;
    bAttach_->setEnabled(false);
    bolekill_->show();
    session.wait();
    bolekill_->hide();
    session_ = nullptr;
    // Read again, since AllowChanges may have been called during the wait.
    bAttach_->setEnabled(mayChange_);
    if (!mayChange_ || !session.hasChanged()) return; // who only looks at it takes nobody's change back
    content_ = session.content();
    changed_ = true;
    Q_EMIT changed();
}

// changed_ stays set here, so a repeated call writes the same again; Load clears it.
void AttachmentRow::Store(const QString& historyID) {
    if (!changed_) return;
    if (file_.name.isEmpty()) {
        DeleteEntryFile(historyID);
    } else {
        // If only the check box was changed, content() first fetches the bytes from the entry in
        // file_, so they are written back with the new mark.
        StoreEntryFile({historyID, file_.name, file_.isResume}, content());
    }
}

bool AttachmentRow::eventFilter(QObject* object, QEvent* event) {
    if (object != lblAFileName_ || file_.name.isEmpty()) return TitledRow::eventFilter(object, event);
    if (event->type() == QEvent::MouseButtonDblClick) {
        runHandler([this] { open(); });
        return true;
    }
    // Other events go on to the label as usual.
    if (event->type() != QEvent::ContextMenu) return false;
    QMenu menu;
    menu.addAction("View / Edit", this, handler([this] { open(); }));
    menu.exec(static_cast<QContextMenuEvent*>(event)->globalPos());
    return true;
}
