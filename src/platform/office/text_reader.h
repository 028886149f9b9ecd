#pragma once

#include <QByteArray>
#include <QString>

// RTF or plain text of a file that no word processor is needed for: a text, a web page, a PDF document, a mail. Throws a
// std::runtime_error whose text is for the user.
QByteArray readText(const QString& file);
