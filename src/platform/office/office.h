#pragma once

#include <QByteArray>
#include <QString>

// LibreOffice, when the workstation has it.
bool officeInstalled();  // it can convert
bool officeCanEdit();    // it has windows too; a server's may lack them
QString officeVersion(); // "7.4.7.2"; empty without it

// Why a document can't be converted or edited when it is missing.
QString officeMissing();

struct Conversion {
    QByteArray content;
    QString error; // for the user; empty when it went well
    explicit operator bool() const { return error.isEmpty(); }
};

// Works on a copy, so that the user's own file and folder stay as they are. Windows repaint meanwhile.
Conversion convertDocument(const QString& file, const QString& format); // "rtf", "pdf", "xlsx", "txt"

// A text as loadRichText() takes it: RTF and plain text as they are, web pages and documents of a word processor
// converted.
Conversion readRichTextFile(const QString& file);
