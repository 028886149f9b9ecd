// Characters of the code pages that older rich texts are written in.
#pragma once

#include <QByteArray>
#include <QString>

#include <array>

namespace rtf {

inline constexpr int symbolPage = 42; // the characters of a picture font

class CodePage {
public:
    static const CodePage& number(int number);
    static int ofCharset(int charset, int documentPage);

    bool severalBytes() const { return severalBytes_; }
    QChar character(unsigned char byte) const { return QChar(characters_[byte]); }
    QString text(const QByteArray& bytes) const;

private:
    explicit CodePage(int number);

    QByteArray name_;
    bool severalBytes_ = false;
    std::array<char16_t, 256> characters_{};
};

// The character that a picture font shows in the place of `code`, as one that every font has.
QChar symbolCharacter(const QString& font, unsigned char code);

} // namespace rtf
