#pragma once

#include <QByteArray>
#include <QString>

// A text file, whichever program wrote it: with or without a mark, in Unicode or in an older workstation's
// characters.
QString textOf(const QByteArray& content);

bool isText(const QByteArray& content); // and no picture, program or archive
