// Splits an RTF text into its smallest parts.
#pragma once

#include <QByteArray>

#include <string_view>

namespace rtf {

struct Token {
    enum Kind { End, Open, Close, Word, Text, Byte, Binary } kind = End;
    std::string_view text; // a control word's or symbol's name, the plain characters, or the binary bytes
    int value = 0;
    bool hasValue = false;
    qsizetype begin = 0;
};

class Tokens {
public:
    explicit Tokens(const QByteArray& source) : source_(source.constData(), size_t(source.size())) {}
    Token next();
    qsizetype position() const { return qsizetype(at_); }
    void moveTo(qsizetype position) { at_ = size_t(position); }

private:
    Token controlWord(Token token);

    std::string_view source_;
    size_t at_ = 0;
};

} // namespace rtf
