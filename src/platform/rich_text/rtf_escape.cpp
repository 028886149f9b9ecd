/*
 * Writes a text as RTF in plain ASCII, character by character.
 */
#include "platform/rich_text/rtf_escape.h"

namespace rtf {

QByteArray escaped(const QString& text) {
    QByteArray rtf;
    rtf.reserve(text.size() + 16);
    for (qsizetype i = 0; i < text.size(); ++i) {
        const char16_t c = text[i].unicode();
        switch (c) {
        case '\\':
        case '{':
        case '}':
            rtf += '\\';
            rtf += char(c);
            break;
        case '\t': rtf += "\\tab "; break;
        case '\r':
            if (i + 1 < text.size() && text[i + 1] == u'\n') ++i;
            [[fallthrough]];
        case '\n':
        case 0x2028: rtf += "\\line "; break;
        default:
            if (c < 0x20) break;
            if (c < 0x80)
                rtf += char(c);
            else
                rtf += "\\u" + QByteArray::number(qint16(c)) + " ?";
        }
    }
    return rtf;
}

} // namespace rtf
