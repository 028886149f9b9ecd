/*
 * Writes the published pages into a folder and keeps a list there of what it wrote, so that the
 * next run can remove those files and no others. The constructor reads the list, Clear deletes the
 * listed files and empties it, and Write and Copy then add each name before creating the file.
 * Clear has to come first, as it also makes the "orders" folder. Errors are shown and thrown as
 * EAbort.
 */
#include "orders/web_pages/web_folder.h"

#include "core/errors.h"
#include "core/files.h"
#include "core/messages.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

[[noreturn]] static void stop(const QString& why) {
    showError(why + "\r\n\r\nWeb Publishing Aborted");
    throw EAbort();
}

// Older browsers and servers take a page for what they like; so other letters than the plain ones are written by
// number.
static QByteArray plain(const QString& text) {
    QByteArray bytes;
    // Going by whole code points keeps a letter outside the 16-bit range as one number: U+1F600
    // becomes "&#128512;", not two halves. "é" becomes "&#233;".
    for (const char32_t letter : text.toStdU32String())
        if (letter < 128)
            bytes += char(letter);
        else
            bytes += "&#" + QByteArray::number(uint(letter)) + ';';
    return bytes;
}

// Expects the folder with its closing slash, as path_ has it.
static QString listIn(const QString& folder) { return folder + ".published"; }

WebFolder::WebFolder(const QString& path) : path_(QDir(path).absolutePath() + '/') {
    QFile list(listIn(path_));
    if (!list.open(QIODevice::ReadOnly)) return;
    // Has to match each name that publishing writes, such as "orders/om123.htm" or "index.html"; a
    // file of another shape would never be removed. Other lines, like the blank one after the last
    // newline, are ignored.
    static const QRegularExpression ours("^(orders/om[\\w-]+\\.htm|\\w+\\.(htm|html|gif))$");
    for (const QString& name : QString::fromUtf8(list.readAll()).split('\n'))
        if (ours.match(name).hasMatch()) written_.append(name);
}

// The list is emptied only after the files are gone, so a failed removal leaves it whole for
// another try. A listed file that is already missing is passed over.
void WebFolder::Clear() {
    if (!QDir().mkpath(path_ + "orders")) stop("Error Writing: " + path_);
    for (const QString& name : written_)
        if (QFile::exists(path_ + name) && !QFile::remove(path_ + name)) stop("Error Writing: " + path_ + name);
    if (const QString list = listIn(path_); !ReplaceFile(list, {}).isEmpty()) stop("Error Writing: " + list);
}

// The name is listed before the file exists, so a page whose writing fails halfway is still found
// by the next Clear. Flushing brings a full disk to light here.
void WebFolder::note(const QString& name) {
    if (QFileInfo::exists(path_ + name))
        stop("Error Writing: " + path_ + name + "\r\n\r\nThis file is not one of the published pages. Please move it.");
    QFile list(listIn(path_));
    if (!list.open(QIODevice::Append) || list.write(name.toUtf8() + '\n') < 0 || !list.flush()) stop("Error Writing: " + list.fileName());
}

void WebFolder::Write(const QString& name, const QString& page) {
    note(name);
    if (!ReplaceFile(path_ + name, plain(page) + "\r\n").isEmpty()) stop("Error Writing: " + path_ + name);
}

void WebFolder::Copy(const QString& name, const QString& source) {
    note(name);
    if (!QFile::copy(source, path_ + name)) stop("Error Copying: " + source + " to " + path_ + name);
}
