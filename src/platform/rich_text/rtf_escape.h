#pragma once

#include <QByteArray>
#include <QString>

namespace rtf {

// A text as it stands between the control words; line breaks and tabs become their words.
QByteArray escaped(const QString& text);

} // namespace rtf
