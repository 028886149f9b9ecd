/*
 * Offers what can be done with the file of the selected entry in a list, and carries it out on the
 * stored file at once. Fill builds the menu from the row's cells; adding and deleting report back
 * through OnChange. Open holds session_ while the file is in its program, and bolekill and
 * MayClose depend on it. Each action notes the entry's key before it opens a dialog or a program,
 * as another row may be current afterwards.
 */
#include "screens/history/entry_file_menu.h"

#include "controls/grid/grid.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/database.h"
#include "platform/desktop.h"
#include "platform/office/document_session.h"
#include "screens/history/entry_files.h"
#include "screens/session/user.h"

#include <QFileDialog>
#include <QMenu>
#include <QPushButton>

EntryFileMenu::EntryFileMenu(TQORGridSQL& entries) : QObject(&entries), bolekill(*new QPushButton("Release")), entries_(entries) {
    bolekill.setObjectName("bolekill");
    bolekill.setToolTip("Release Attachment");
    bolekill.hide();
    connect(&bolekill, &QPushButton::clicked, this, handler([this] { session_->release(); }));
}

// Empty if the list has no such column or no row is current, so lists with fewer columns can use
// this menu too.
QString EntryFileMenu::cell(const char* caption) const {
    return entries_.Layout().indexOf(caption) < 0 || entries_.GetRow() == 0 ? QString() : entries_.CellText(caption);
}

// What people earn is seen by those who may edit it. Not every list tells which entries are about that.
bool EntryFileMenu::MaySee() const {
    // The right is tested first, so the database is asked only for users without it.
    return User.IsPayrollEdit ||
           db1.ExecuteCommand("SELECT IsPayrollRelated FROM History WHERE History_ID = " + QuotedStr(cell("History ID"))) != "1";
}

// What the user may never do is left out of the menu; what he may not see of this entry is shown
// but disabled. An empty "Attachment" cell means there is no file, and then only adding is
// offered.
void EntryFileMenu::Fill(QMenu& offers) {
    const bool mayEdit = User.IsHistoryDelete, maySee = MaySee();
    const auto offer = [&](const QString& caption, bool enabled, auto action) {
        offers.addAction(caption, this, handler(action))->setEnabled(enabled);
    };
    const QString kind = cell("Attachment");
    if (!kind.isEmpty()) {
        const QString name = kind.compare("Resume", Qt::CaseInsensitive) == 0 ? "Resume" : "Attachment";
        offers.addSeparator();
        offer("View " + name, maySee, [this] { Open(); });
        // Does the same as "View": whether changes are kept is decided in Open, by the same right
        // that makes this item appear.
        if (mayEdit) offer("Edit " + name, maySee, [this] { Open(); });
        if (mayEdit) offer("Delete " + name, maySee, [this] { remove(); });
        offer(QString("Save %1 As...").arg(name), maySee, [this] { saveAs(); });
    } else if (mayEdit) {
        offers.addSeparator();
        offer("Add Attachment", true, [this] { add(false); });
        offer("Add Resume", true, [this] { add(true); });
    }
}

void EntryFileMenu::Open() {
    // One file at a time, as session_ and the Release button serve a single session.
    if (!MayClose()) return;
    const EntryFile file{cell("History ID"), cell("File Name").trimmed(), // whatever row is selected by then
                         cell("Attachment").compare("Resume", Qt::CaseInsensitive) == 0};
    DocumentSession session(ReadEntryFile(file.history), file.name);
    if (!session.start(!User.IsHistoryDelete)) return; // nobody works on it in vain
    session_ = &session;
    bolekill.show();
    session.wait();
    bolekill.hide();
    session_ = nullptr;
    // Name and kind go back as they were read, with only the content new, and OnChange isn't
    // called.
    if (session.hasChanged() && User.IsHistoryDelete) StoreEntryFile(file, session.content());
}

// Tells the user why not, so it is for the moment something is to be closed or opened, not for a
// silent test.
bool EntryFileMenu::MayClose() const {
    if (session_) inform("An attachment is still open in its program.\rPlease finish there first, or press Release.");
    return !session_;
}

void EntryFileMenu::remove() {
    const QString history = cell("History ID"); // the list may follow what others store while the question is open
    if (!confirm("Delete this attachment?")) return;
    DeleteEntryFile(history);
    OnChange();
}

void EntryFileMenu::add(bool isResume) {
    // The folder is remembered for each list and kind apart, so resumes and other attachments can
    // come from different places.
    const QString history = cell("History ID"), folder = entries_.Layout().procedure + (isResume ? "_B" : "_A");
    const QString path = QFileDialog::getOpenFileName(&entries_, isResume ? "Add Resume" : "Add Attachment", OpenDialogFolder(folder));
    if (path.isEmpty()) return;
    RememberFileOpenDlgFolder(folder, path);
    // The list is told only if the file was really stored.
    if (StoreFileInEntry(history, path, isResume)) OnChange();
}

void EntryFileMenu::saveAs() {
    const QString history = cell("History ID");
    // An empty path means the user cancelled, and nothing is written.
    const QString path = chooseSaveFile(&entries_, "Save As", AddBackSlash(SaveDialogFolder()) + SafeFileName(cell("File Name")));
    if (!path.isEmpty()) SaveEntryFileAs(history, path);
}
