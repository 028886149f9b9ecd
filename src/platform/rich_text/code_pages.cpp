/*
 * Turns bytes of a code page into Unicode. A CodePage is built once for its number and then kept;
 * its constructor settles on a decoder name and fills a table of 256 characters for look-ups byte
 * by byte, while text() decodes a whole run, as pages with characters of several bytes need.
 * ofCharset() finds the page number for a charset number, and symbolCharacter() works apart from
 * all this, from tables of its own.
 */
#include "platform/rich_text/code_pages.h"

#include <QStringDecoder>

#include <map>
#include <memory>

namespace rtf {

static QByteArray pageName(int number) {
    switch (number) {
    case 932: return "Shift_JIS";
    case 936: return "GBK";
    case 949: return "windows-949";
    case 950: return "Big5";
    case 10000: return "macintosh";
    case 65001: return "UTF-8";
    case 437:
    case 708:
    case 850:
    case 852:
    case 860:
    case 863:
    case 865:
    case 866: return "ibm-" + QByteArray::number(number);
    default: return "windows-" + QByteArray::number(number);
    }
}

// A page that Qt has no decoder for is read as windows-1252. In the table a byte keeps its own
// number when it is below 0x80, belongs to a page of several bytes or decodes to no single
// character; in page 1251, 0xC0 becomes U+0410.
CodePage::CodePage(int number) : name_(pageName(number)) {
    severalBytes_ = number == 932 || number == 936 || number == 949 || number == 950 || number == 65001;
    if (!QStringDecoder(name_.constData()).isValid()) name_ = "windows-1252";
    for (int byte = 0; byte < 256; ++byte) {
        characters_[size_t(byte)] = char16_t(byte);
        if (byte < 0x80 || severalBytes_) continue;
        const QString character = QStringDecoder(name_.constData())(QByteArray(1, char(byte)));
        if (character.size() == 1 && character[0] != QChar::ReplacementCharacter) characters_[size_t(byte)] = character[0].unicode();
    }
}

const CodePage& CodePage::number(int number) {
    // Pages are never removed and lie behind pointers, so a returned reference stays valid while
    // the map grows.
    static std::map<int, std::unique_ptr<CodePage>> pages;
    auto& page = pages[number];
    if (!page) page.reset(new CodePage(number));
    return *page;
}

int CodePage::ofCharset(int charset, int documentPage) {
    static const std::map<int, int> pages{{0, 1252},   {2, symbolPage}, {77, 10000}, {128, 932},  {129, 949},  {134, 936},
                                          {136, 950},  {161, 1253},     {162, 1254}, {163, 1258}, {177, 1255}, {178, 1256},
                                          {186, 1257}, {204, 1251},     {222, 874},  {238, 1250}, {254, 437},  {255, 850}};
    // 204 gives 1251; a charset that isn't listed, such as 1, gives the document's own page.
    const auto page = pages.find(charset);
    return page == pages.end() ? documentPage : page->second;
}

QString CodePage::text(const QByteArray& bytes) const { return QStringDecoder(name_.constData())(bytes); }

QChar symbolCharacter(const QString& font, unsigned char code) {
    static const std::map<unsigned char, char16_t> symbol{
        {0xA3, u'≤'}, {0xA5, u'∞'}, {0xA7, u'♣'}, {0xA8, u'♦'}, {0xA9, u'♥'}, {0xAA, u'♠'}, {0xAB, u'↔'}, {0xAC, u'←'}, {0xAD, u'↑'},
        {0xAE, u'→'}, {0xAF, u'↓'}, {0xB0, u'°'}, {0xB1, u'±'}, {0xB3, u'≥'}, {0xB4, u'×'}, {0xB7, u'•'}, {0xB8, u'÷'}, {0xB9, u'≠'},
        {0xBB, u'≈'}, {0xBC, u'…'}, {0xD2, u'®'}, {0xD3, u'©'}, {0xD4, u'™'}, {0xE2, u'®'}, {0xE3, u'©'}, {0xE4, u'™'}};
    static const std::map<unsigned char, char16_t> wingdings{{0x28, u'☎'}, {0x2A, u'✉'}, {0x2B, u'✉'}, {0x6C, u'●'}, {0x6E, u'■'},
                                                             {0x6F, u'□'}, {0x71, u'❑'}, {0x75, u'◆'}, {0x76, u'❖'}, {0x77, u'◆'},
                                                             {0x9F, u'•'}, {0xA7, u'▪'}, {0xA8, u'□'}, {0xD8, u'➢'}, {0xE0, u'→'},
                                                             {0xE8, u'➔'}, {0xF0, u'⇨'}, {0xFC, u'✔'}, {0xFE, u'☑'}};
    // One character for each code from 'A' to 'z', 58 in all: 'a' is 32 places after 'A' and finds
    // α. Adding or dropping one shifts all that follow.
    static const QString greek = "ΑΒΧΔΕΦΓΗΙϑΚΛΜΝΟΠΘΡΣΤΥςΩΞΨΖ[∴]⊥_‾αβχδεφγηιϕκλμνοπθρστυϖωξψζ";
    if (code <= 0x20) return QChar(code);
    const bool pictures = font.contains(u"dings", Qt::CaseInsensitive);
    if (!pictures && code >= 'A' && code <= 'z') return greek[code - 'A'];
    const auto& table = pictures ? wingdings : symbol;
    const auto found = table.find(code);
    if (found != table.end()) return QChar(found->second);
    // An unlisted code of a "dings" font becomes a bullet, as its letter would mean nothing; in
    // other fonts only codes from 0x80 do, and digits stay digits.
    return pictures || code >= 0x80 ? QChar(u'•') : QChar(code);
}

} // namespace rtf
