#pragma once

#include <QByteArray>
#include <QString>

// The words of a PDF document as RTF, line by line as they were written, with a tab where there is a gap between them. A
// scanned page has none. Throws a std::runtime_error whose text is for the user.
QByteArray pdfText(const QString& file);
