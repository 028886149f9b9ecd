#include "platform/rich_text/rich_text.h"
#include "platform/rich_text/rtf_escape.h"
#include "platform/rich_text/rtf_tokens.h"

#include <QDateTime>
#include <QLocale>
#include <QRegularExpression>
#include <QSet>
#include <QStringList>

#include <optional>

using namespace rtf;

namespace {

struct Field {
    qsizetype begin = 0, end = 0;
    QString instruction;
    QByteArray looks; // the control words before the first letter of the result
};

// Some are written as words: \u171 is the « before the name in a field that shows none of its records.
bool isLetter(const Token& token) {
    static const QSet<std::string_view> words{"u",      "tab",    "line",      "emdash",    "endash",
                                              "lquote", "rquote", "ldblquote", "rdblquote", "bullet"};
    return token.kind == Token::Text || token.kind == Token::Byte || (token.kind == Token::Word && words.contains(token.text));
}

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
        if (inResult && isLetter(token)) {
            resultSeen = true;
            field.looks = looks;
        }
        switch (token.kind) {
        case Token::End: return {};
        case Token::Open: ++depth; break;
        case Token::Close:
            if (--depth < part) inInstruction = inResult = false, part = 0;
            break;
        case Token::Word:
            if (token.text == "field" || (inResult && token.text.starts_with("fld"))) break; // a link in the result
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
            }
            break;
        default: break;
        }
    }
    field.end = tokens.position();
    return field;
}

struct Reference {
    QString name, form; // as it is written; "UPPER"
};

Reference referenceIn(const QString& instruction) {
    QStringList words = instruction.simplified().split(u' ');
    const QString verb = words.value(0).toUpper();
    if (verb == u"REF" || verb == u"MERGEFIELD" || verb == u"DOCVARIABLE" || verb == u"DOCPROPERTY") words.removeFirst();
    if (verb == u"MACROBUTTON") words = words.mid(2); // a placeholder: "MACROBUTTON None Name"
    const qsizetype change = words.indexOf("\\*");
    return {words.value(0).remove(u'"'), change < 0 ? QString() : words.value(change + 1).toUpper()};
}

// "DATE \@ "MMMM d, yyyy"": a document that is written today says so tomorrow too. Nothing for other fields.
std::optional<QString> today(const QString& name, const QString& instruction) {
    if (name != u"date" && name != u"time") return {};
    static const QRegularExpression picture("\\\\@\\s*\"([^\"]+)\"");
    const QRegularExpressionMatch given = picture.match(instruction);
    QString format = given.hasMatch() ? given.captured(1) : QString::fromLatin1(name == u"date" ? "MM/dd/yyyy" : "h:mm AM/PM");
    format.remove(u'\\'); // LibreOffice writes "MMMM\ d"
    format.replace("AM/PM", "AP", Qt::CaseInsensitive).replace(u'D', u'd').replace(u'Y', u'y');
    return QLocale::c().toString(QDateTime::currentDateTime(), format);
}

QString inForm(const QString& value, const QString& form) {
    if (form == u"UPPER") return value.toUpper();
    if (form == u"LOWER") return value.toLower();
    if (form == u"FIRSTCAP") return value.left(1).toUpper() + value.mid(1);
    return value;
}

// Shows every field; one that isn't taken may hold others.
template <class Take>
void eachField(const QByteArray& rtf, const Take& take) {
    Tokens tokens(rtf);
    for (Token token = tokens.next(); token.kind != Token::End; token = tokens.next()) {
        if (token.kind != Token::Open) continue;
        const qsizetype inside = tokens.position();
        const auto field = readField(tokens, token.begin);
        if (!field || !take(*field, referenceIn(field->instruction))) tokens.moveTo(inside);
    }
}

// Names outside a field: what Writer leaves of Word's fields when it stores them in a format of its own,
// «EmployeeFirstName», and those that somebody has typed as a word, or as in a mail: $$$EmployeeFirstName$$$. All have a
// capital within.
const QRegularExpression& bareName() {
    static const QRegularExpression name(
        "(?|(?:\\\\u171 ?)?\\\\'ab(\\w+)(?:\\\\u187 ?)?\\\\'bb|\\$\\$\\$(\\w+)\\$\\$\\$|(?<![\\w\\\\])([A-Z]\\w*[a-z][A-Z]\\w*))");
    return name;
}

} // namespace

QStringList fieldNames(const QByteArray& rtf) {
    QStringList names;
    eachField(rtf, [&](const Field&, const Reference& reference) {
        names.append(reference.name);
        return false;
    });
    for (auto all = bareName().globalMatch(QString::fromLatin1(rtf)); all.hasNext();) names.append(all.next().captured(1));
    names.removeDuplicates();
    return names;
}

QByteArray mergeFields(const QByteArray& rtf, const QHash<QString, QString>& given) {
    QHash<QString, QString> values;
    for (auto value = given.begin(); value != given.end(); ++value) values[value.key().toLower()] = value.value();

    QByteArray merged;
    qsizetype copied = 0;
    eachField(rtf, [&](const Field& field, const Reference& reference) {
        const QString name = reference.name.toLower();
        const auto known = values.constFind(name);
        const auto value = known != values.constEnd() ? std::optional(*known) : today(name, field.instruction);
        if (!value) return false;
        merged += rtf.mid(copied, field.begin - copied);
        merged += "{" + field.looks + "\\uc1 " + escaped(inForm(*value, reference.form)) + "}";
        copied = field.end;
        return true;
    });
    const QString whole = QString::fromLatin1(merged + rtf.mid(copied));
    merged.clear();
    copied = 0;
    for (auto all = bareName().globalMatch(whole); all.hasNext();) {
        const auto match = all.next();
        const auto known = values.constFind(match.captured(1).toLower());
        if (known == values.constEnd()) continue;
        merged += whole.mid(copied, match.capturedStart() - copied).toLatin1() + "{\\uc1 " + escaped(*known) + "}";
        copied = match.capturedEnd();
    }
    return merged + whole.mid(copied).toLatin1();
}
