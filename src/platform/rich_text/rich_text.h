// Rich text as it is stored and exchanged: RTF. Damaged input gives what can be read of it.
#pragma once

#include <QByteArray>
#include <QHash>
#include <QString>
#include <QStringList>

class QTextDocument;

bool isRtf(const QByteArray& content);

// Bytes of an RTF text that came out of a text column.
QByteArray rtfBytes(const QString& stored);

// The text alone, as the search index takes it: no document is built. Content that is no RTF is taken as plain text.
QString plainText(const QByteArray& content);

// Replaces what `document` holds; the undo history starts anew.
void loadRichText(QTextDocument& document, const QByteArray& content);
void appendRichText(QTextDocument& document, const QByteArray& content, bool onNewPage);
QByteArray toRtf(const QTextDocument& document);

// One text made of several, each on a page of its own.
QByteArray joinRichTexts(const QList<QByteArray>& contents);

// Puts values into a template: a field that refers to a name ("REF Name", "MERGEFIELD Name" or "Name" alone), a
// placeholder with that name or the name typed as a word becomes the value in its own looks. Names are compared without
// regard to letter case; unknown ones stay as they are. Today's date is written down, so that it doesn't change later.
QByteArray mergeFields(const QByteArray& rtf, const QHash<QString, QString>& values);

QStringList fieldNames(const QByteArray& rtf); // that a template refers to, as it writes them
