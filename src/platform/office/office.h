#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>

#include <functional>
#include <vector>

// LibreOffice, when the workstation has it.
bool officeInstalled(); // it can convert
bool officeCanEdit();   // it has windows too; a server's may lack them

// Why a document can't be converted or edited when it is missing.
QString officeMissing();

struct Conversion {
    QByteArray content;
    QString error; // for the user; empty when it went well
    explicit operator bool() const { return error.isEmpty(); }
};

// Works on copies, so that the user's own files and folders stay as they are. Windows repaint meanwhile. Many files
// take little longer than one; the results come in their order.
// Whoever shows the work himself gives `goesOn`, and ends it with false.
std::vector<Conversion> convertDocuments(const QStringList& files, const QString& format, const std::function<bool()>& goesOn = {});
Conversion convertDocument(const QString& file, const QString& format); // "rtf", "pdf", "xlsx", "txt", "html"

// Texts as loadRichText() takes them: RTF and plain text as they are, web pages, PDF documents, mails and those of a word
// processor converted. What a file holds counts, not its name.
std::vector<Conversion> readRichTextFiles(const QStringList& files, const std::function<bool()>& goesOn = {});
Conversion readRichTextFile(const QString& file);

// By IF fields, as Word has them. Their words are lost when the document is converted.
bool choosesItsWords(const QString& file);
