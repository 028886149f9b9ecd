#include "platform/rich_text/rich_text.h"
#include "platform/rich_text/rtf_escape.h"
#include "platform/rich_text/rtf_tokens.h"

#include <QStringList>

#include <optional>

using namespace rtf;

namespace {

struct Field {
    qsizetype begin = 0, end = 0;
    QString instruction;
    QByteArray looks; // the control words before the first letter of the result
};

// Reads the field whose opening brace has been taken; nothing when the group is no field.
std::optional<Field> readField(Tokens& tokens, qsizetype begin) {
    const Token first = tokens.next();
    if (first.kind != Token::Word || first.text != "field") return {};
    Field field{begin};
    QByteArray looks;
    bool inInstruction = false, inResult = false, resultSeen = false;
    int part = 0; // the depth at which the instruction or the result began
    for (int depth = 1; depth > 0;) {
        const Token token = tokens.next();
        switch (token.kind) {
        case Token::End: return {};
        case Token::Open: ++depth; break;
        case Token::Close:
            if (--depth < part) inInstruction = inResult = false, part = 0;
            break;
        case Token::Word:
            if (token.text == "fldinst" || token.text == "fldrslt") {
                inInstruction = token.text == "fldinst";
                inResult = !inInstruction;
                part = depth;
                looks.clear();
            } else if ((inInstruction || inResult) && !resultSeen && !token.text.empty() && token.text[0] >= 'a') {
                looks += '\\' + QByteArray(token.text.data(), qsizetype(token.text.size()));
                if (token.hasValue) looks += QByteArray::number(token.value);
            } else if (inInstruction && token.text == "\\") {
                field.instruction += u'\\';
            }
            break;
        case Token::Text:
            if (inInstruction) {
                field.instruction += QString::fromLatin1(token.text.data(), qsizetype(token.text.size()));
                field.looks = looks;
            } else if (inResult && !resultSeen) {
                resultSeen = true;
                field.looks = looks;
            }
            break;
        default: break;
        }
    }
    field.end = tokens.position();
    return field;
}

std::optional<QString> fieldValue(const QString& instruction, const QHash<QString, QString>& values) {
    QStringList words = instruction.simplified().split(u' ');
    const QString verb = words.value(0).toUpper();
    if (verb == u"REF" || verb == u"MERGEFIELD" || verb == u"DOCVARIABLE" || verb == u"DOCPROPERTY")
        words.removeFirst();
    QString name = words.value(0);
    const auto value = values.constFind(name.remove(u'"').toLower());
    if (value == values.constEnd()) return {};
    const qsizetype change = words.indexOf(QStringLiteral("\\*"));
    const QString form = change < 0 ? QString() : words.value(change + 1).toUpper();
    if (form == u"UPPER") return value->toUpper();
    if (form == u"LOWER") return value->toLower();
    if (form == u"FIRSTCAP") return value->left(1).toUpper() + value->mid(1);
    return *value;
}

} // namespace

QByteArray mergeFields(const QByteArray& rtf, const QHash<QString, QString>& given) {
    QHash<QString, QString> values;
    for (auto value = given.begin(); value != given.end(); ++value) values[value.key().toLower()] = value.value();

    QByteArray merged;
    qsizetype copied = 0;
    Tokens tokens(rtf);
    for (Token token = tokens.next(); token.kind != Token::End; token = tokens.next()) {
        if (token.kind != Token::Open) continue;
        const qsizetype inside = tokens.position();
        if (const auto field = readField(tokens, token.begin))
            if (const auto value = fieldValue(field->instruction, values)) {
                merged += rtf.mid(copied, field->begin - copied);
                merged += "{" + field->looks + "\\uc1 " + escaped(*value) + "}";
                copied = field->end;
                continue;
            }
        tokens.moveTo(inside); // a field may stand inside another
    }
    return merged + rtf.mid(copied);
}
