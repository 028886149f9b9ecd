#include "controls/context.h"
#include "controls/dialogs/code_pickers.h"
#include "core/files.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "papers/values/record_values.h"
#include "platform/office/office.h"
#include "platform/run_program.h"
#include "platform/window_in_front.h"
#include "screens/forms/record_form.h"
#include "screens/openers.h"
#include "screens/wait_cursor.h"

#include <QApplication>
#include <QDateTime>
#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <QFileSystemWatcher>

// Letters about a record: the user picks one of the templates, and finishes it in his word processor.

namespace {

// The office's, and those that he has written himself, which count more.
QMap<QString, QString> letters() {
    QMap<QString, QString> files;
    for (const QString& folder : {DocumentTemplates() + "Letters", OwnTemplates()})
        for (const QFileInfo& file : QDir(FindFile(folder)).entryInfoList(TemplateKinds(), QDir::Files))
            files[file.completeBaseName()] = file.filePath();
    return files;
}

RecordKeys keysAbout(const QString& context, const QString& key) {
    RecordKeys keys = KeysAround(StringToQORContext(context), key);
    if (context == "AV") keys["Vendor"] = key;
    if (context == "OC")
        keys["Employee"] = db1.Query("SELECT Employee_ID FROM OrderCareer WHERE Order_ID = " + QuotedStr(key)).texts().value(0);
    return keys;
}

QString chooseTemplate(const QString& context) {
    const QMap<QString, QString> files = letters();
    if (files.isEmpty()) {
        inform("There are no letter templates yet.\r\rThey belong in the folder\r" + DocumentTemplates() + "Letters");
        return {};
    }
    const QString kind = context == "AV" ? "Vendor" : ContextTitle(StringToQORContext(context));
    const auto usual = [&files](const QString& kind) { // "Contact - Introduction"
        const auto first = files.lowerBound(kind);
        return first != files.end() && first.key().startsWith(kind) ? first.key() : QString();
    };
    const QString own = usual(kind);
    return files.value(pickItem(windowInFront(), "New Document", files.keys(),
                                own.isEmpty() ? usual(kind.section(' ', -1)) : own)); // a career order is an order too
}

// The letter's file goes with its window, unless something was saved in it: then it is the user's. The word processor
// leaves out a mark that it doesn't know, and locks a file while it shows it.
constexpr const char* unsaved = "{\\*\\unsavedletter}";

bool isShown(const QFileInfo& letter) { return QFile::exists(letter.path() + "/.~lock." + letter.fileName() + '#'); }

void removeUnsaved(const QFileInfo& letter) {
    QFile file(letter.filePath());
    if (file.open(QIODevice::ReadOnly) && file.readAll().contains(unsaved)) file.remove();
}

// Those that outlived the client. One that was written just now may still be on its way to the word processor.
void removeLeftLetters() {
    for (QDirIterator all(GetReadWritePathUser(), {"Template Letter*.rtf"}, QDir::Files, QDirIterator::Subdirectories); all.hasNext();)
        if (const QFileInfo letter(all.next()); !isShown(letter) && letter.lastModified().secsTo(QDateTime::currentDateTime()) > 30)
            removeUnsaved(letter);
}

class OpenLetter : public QObject {
public:
    explicit OpenLetter(const QString& file) : QObject(qApp), file_(file) {
        watcher_.addPath(file_.path());
        connect(&watcher_, &QFileSystemWatcher::directoryChanged, this, [this] { look(); });
    }

private:
    void look() {
        const bool isOpen = isShown(file_);
        if (!std::exchange(wasShown_, isOpen) || isOpen) return;
        removeUnsaved(file_);
        deleteLater();
    }

    const QFileInfo file_;
    QFileSystemWatcher watcher_;
    bool wasShown_ = false;
};

// With the detail "INVOICE" it is the bill for a placement, for which the office has one template.
void writeLetter(const Opening& about) {
    const QString invoice = about.detail == "INVOICE" ? db1.Config(Key::CareerInvoiceTemplate).trimmed() : QString();
    const QString chosen = invoice.isEmpty() ? chooseTemplate(about.context) : FindFile(DocumentTemplates() + invoice);
    if (chosen.isEmpty() || !TBaseForm::StoredFirst(about.owner)) return;

    const WaitCursor wait;
    const Conversion text = readRichTextFile(chosen);
    if (!text) return showError("The template can't be read: " + text.error);
    QStringList left;
    if (choosesItsWords(chosen))
        left += "This template chooses some of its text with IF fields.\r\rThat text is missing from the letter: please add it there.";
    if (const QStringList unknown = UnknownRecordValues(text.content); !unknown.isEmpty())
        left += "This template names values that don't exist:\r\r" + unknown.join('\r') + "\r\rPlease replace them in the letter.";
    if (!left.isEmpty()) inform(left.join("\r\r"));
    // An earlier letter may still be open, and holds what was written into it.
    const QString letter = NonExistingFileName(GetReadWritePathConfigUserDSN(db1) + "Template Letter.rtf");
    QByteArray merged = MergeRecordValues(text.content, keysAbout(about.context, about.owner));
    if (officeCanEdit()) merged.insert(merged.lastIndexOf('}'), unsaved); // else he takes the file elsewhere
    const QString failure = ReplaceFile(letter, merged);
    if (!failure.isEmpty()) return showError("The letter could not be written: " + failure);
    // With the user's own settings, unlike a stored document: this one is his.
    if (officeCanEdit()) {
        new OpenLetter(letter);
        RunProgram("soffice", {letter});
    } else
        showError(officeMissing() + "\r\rThe letter is in the file\r" + letter);
}

} // namespace

void RegisterDocuments() {
    removeLeftLetters();
    RegisterOpener("LETTER", writeLetter);
}
