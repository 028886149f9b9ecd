#pragma once

#include <QByteArray>
#include <QString>

namespace rtf {

// A text as it stands between the control words, in any font where \uc1 is in force. Line breaks and tabs become
// their words.
QByteArray escaped(const QString& text);

} // namespace rtf
