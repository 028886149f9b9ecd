#include "platform/mime.h"

#include "platform/foreign_page.h"

#include <QHash>
#include <QMimeDatabase>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QStringDecoder>
#include <QUuid>

#include <algorithm>
#include <cctype>

namespace {

// Some say Latin 1, or nothing, and write the curved quotes that only Windows has there.
QString decodedText(const QByteArray& bytes, QByteArray charset) {
    charset = charset.trimmed().toLower();
    if (charset.isEmpty() || charset == "us-ascii") charset = "utf-8";
    if (charset == "iso-8859-1") charset = "windows-1252";
    for (const char* name : {charset.constData(), "windows-1252"}) {
        QStringDecoder decoder(name);
        if (!decoder.isValid()) continue;
        const QString text = decoder(bytes);
        if (!decoder.hasError()) return text;
    }
    return QString::fromLatin1(bytes);
}

QByteArray fromQuotedPrintable(const QByteArray& text, bool inHeader) {
    QByteArray out;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text[i] == '_' && inHeader) {
            out += ' ';
        } else if (text[i] != '=') {
            out += text[i];
        } else if (text.mid(i + 1, 2) == "\r\n") {
            i += 2;
        } else if (text.mid(i + 1, 1) == "\n") {
            ++i;
        } else if (i + 2 < text.size() && std::isxdigit(uchar(text[i + 1])) && std::isxdigit(uchar(text[i + 2]))) {
            out += QByteArray::fromHex(text.mid(i + 1, 2));
            i += 2;
        } else {
            out += '=';
        }
    }
    return out;
}

QByteArray quotedPrintable(const QByteArray& text) {
    QByteArray out, line;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const uchar c = uchar(text[i]);
        if (c == '\n') {
            out += line + "\r\n";
            line.clear();
            continue;
        }
        if (c == '\r') continue;
        const bool lineEnds = i + 1 == text.size() || text[i + 1] == '\n' || text[i + 1] == '\r';
        const bool plain = (c > 32 && c < 127 && c != '=') || ((c == ' ' || c == '\t') && !lineEnds);
        const QByteArray next = plain ? QByteArray(1, char(c)) : '=' + QByteArray(1, char(c)).toHex().toUpper();
        if (line.size() + next.size() > 75) {
            out += line + "=\r\n";
            line.clear();
        }
        line += next;
    }
    return out + line + "\r\n";
}

QByteArray base64Lines(const QByteArray& content) {
    const QByteArray all = content.toBase64();
    QByteArray out;
    out.reserve(all.size() + all.size() / 38 + 2);
    for (qsizetype i = 0; i < all.size(); i += 76) out += all.mid(i, 76) + "\r\n";
    return out;
}

struct Part {
    QHash<QByteArray, QByteArray> headers; // names in lower case; the first of each
    QByteArray body;
};

Part readPart(const QByteArray& source) {
    Part part;
    qsizetype at = 0;
    QByteArray name;
    while (at < source.size()) {
        qsizetype end = source.indexOf('\n', at);
        if (end < 0) end = source.size();
        QByteArray line = source.mid(at, end - at);
        at = end + 1;
        if (line.endsWith('\r')) line.chop(1);
        if (line.isEmpty()) break;
        if (line[0] == ' ' || line[0] == '\t') {
            if (!name.isEmpty()) part.headers[name] += ' ' + line.trimmed();
            continue;
        }
        const qsizetype colon = line.indexOf(':');
        name = colon > 0 ? line.left(colon).trimmed().toLower() : QByteArray();
        if (part.headers.contains(name)) name.clear();
        if (!name.isEmpty()) part.headers[name] = line.mid(colon + 1).trimmed();
    }
    part.body = source.mid(at);
    return part;
}

// text/plain; charset="utf-8"; name*=utf-8''r%C3%A9sum%C3%A9.pdf
struct Value {
    QByteArray first;
    QHash<QByteArray, QByteArray> parameters;

    explicit Value(const QByteArray& header) {
        QByteArray piece;
        bool quoted = false;
        std::vector<QByteArray> pieces;
        for (qsizetype i = 0; i < header.size(); ++i) {
            const char c = header[i];
            if (c == '"')
                quoted = !quoted;
            else if (c == '\\' && quoted && i + 1 < header.size())
                piece += header[++i];
            else if (c == ';' && !quoted)
                pieces.push_back(std::exchange(piece, {}));
            else
                piece += c;
        }
        pieces.push_back(piece);
        first = pieces[0].trimmed().toLower();
        for (size_t i = 1; i < pieces.size(); ++i)
            if (const qsizetype equals = pieces[i].indexOf('='); equals > 0)
                parameters[pieces[i].left(equals).trimmed().toLower()] = pieces[i].mid(equals + 1).trimmed();
    }

    QString text(const QByteArray& name) const {
        if (parameters.contains(name)) return decodedHeader(parameters[name]);
        QByteArray whole = parameters.value(name + '*');
        bool percent = !whole.isEmpty();
        for (int i = 0; whole.isEmpty() || i > 0; ++i) { // a long name comes in numbered pieces
            const QByteArray key = name + '*' + QByteArray::number(i);
            if (!parameters.contains(key) && !parameters.contains(key + '*')) break;
            percent = percent || parameters.contains(key + '*');
            whole += parameters.value(key) + parameters.value(key + '*');
        }
        if (!percent) return decodedHeader(whole);
        const qsizetype charset = whole.indexOf('\''), language = whole.indexOf('\'', charset + 1);
        if (charset < 0 || language < 0) return decodedText(QByteArray::fromPercentEncoding(whole), {});
        return decodedText(QByteArray::fromPercentEncoding(whole.mid(language + 1)), whole.left(charset));
    }
};

struct Reader {
    ReceivedMail& mail;
    bool wantsText = true; // not when the same has been read in another form

    void read(const Part& part, int depth) {
        const Value type(part.headers.value("content-type", "text/plain"));
        const Value disposition(part.headers.value("content-disposition"));
        if (type.first.startsWith("multipart/") && depth < 20) return readParts(part, type, depth);

        const QByteArray encoding = part.headers.value("content-transfer-encoding").toLower();
        QByteArray content = part.body;
        if (encoding == "base64") content = QByteArray::fromBase64(content);
        if (encoding == "quoted-printable") content = fromQuotedPrintable(content, false);

        QString name = disposition.text("filename");
        if (name.isEmpty()) name = type.text("name");
        const bool isFile = !name.isEmpty() || disposition.first == "attachment" || !type.first.startsWith("text/");
        if (!isFile) {
            if (!wantsText) return;
            const QString text = decodedText(content, type.parameters.value("charset"));
            if (!mail.body.isEmpty() && !mail.body.endsWith('\n')) mail.body += '\n';
            mail.body += type.first.endsWith("html") ? textOfPage(text) : text;
            return;
        }
        if (name.isEmpty() && type.first == "message/rfc822") {
            const QString subject = decodedHeader(readPart(content).headers.value("subject"));
            name = (subject.isEmpty() ? QString("message") : subject) + ".eml";
        }
        if (name.isEmpty()) {
            const QString suffix = QMimeDatabase().mimeTypeForName(type.first).preferredSuffix();
            name = "attachment" + QString::number(mail.files.size() + 1) + (suffix.isEmpty() ? "" : "." + suffix);
        }
        mail.files.push_back({name, content, type.first, {}});
        if ((type.first != "message/rfc822" && !name.endsWith(".eml", Qt::CaseInsensitive)) || depth >= 20) return;
        ReceivedMail forwarded; // what hangs on it is offered too
        Reader{forwarded}.read(readPart(content), depth + 1);
        std::move(forwarded.files.begin(), forwarded.files.end(), std::back_inserter(mail.files));
    }

    void readParts(const Part& part, const Value& type, int depth) {
        const QByteArray mark = "--" + type.parameters.value("boundary");
        if (mark.size() == 2) return;
        const QByteArray body = "\n" + part.body;
        const auto nextMark = [&](qsizetype at) { // that of a part inside may begin like ours
            for (at = body.indexOf("\n" + mark, at); at >= 0; at = body.indexOf("\n" + mark, at + 1)) {
                const qsizetype from = at + 1 + mark.size(), end = body.indexOf('\n', from);
                const QByteArray rest = body.mid(from, end < 0 ? -1 : end - from).trimmed();
                if (rest.isEmpty() || rest == "--") return at;
            }
            return qsizetype(-1);
        };
        const bool isChoice = type.first == "multipart/alternative";
        const QScopedValueRollback wanted(wantsText);
        const qsizetype before = mail.body.size();
        qsizetype at = nextMark(0);
        while (at >= 0) {
            at += 1 + mark.size();
            if (body.mid(at, 2) == "--") return;
            at = body.indexOf('\n', at) + 1;
            if (!at) return;
            qsizetype next = nextMark(at - 1);
            qsizetype end = next < 0 ? body.size() : next;
            if (end > at && body[end - 1] == '\r') --end;
            read(readPart(body.mid(at, end - at)), depth + 1);
            at = next;
            if (!isChoice || !wantsText) continue;
            wantsText = QStringView(mail.body).sliced(before).trimmed().isEmpty();
            if (wantsText) mail.body.truncate(before);
        }
    }
};

QString senderName(const QString& from) {
    static const QRegularExpression pattern("^\\s*\"?(.*?)\"?\\s*<([^>]*)>\\s*$");
    const auto match = pattern.match(from);
    if (!match.hasMatch()) return from.trimmed();
    static const QRegularExpression escaped("\\\\(.)");
    return match.captured(1).isEmpty() ? match.captured(2) : match.captured(1).replace(escaped, "\\1");
}

QByteArray boundary() { return "=_" + QUuid::createUuid().toByteArray(QUuid::Id128); }

QByteArray textPart(const QByteArray& type, const QString& text) {
    return "Content-Type: " + type + "; charset=utf-8\r\nContent-Transfer-Encoding: quoted-printable\r\n\r\n" +
           quotedPrintable(text.toUtf8());
}

QByteArray multipart(const QByteArray& kind, const std::vector<QByteArray>& parts) {
    if (parts.size() == 1) return parts[0];
    const QByteArray mark = boundary();
    QByteArray out = "Content-Type: multipart/" + kind + "; boundary=\"" + mark + "\"\r\n\r\n";
    for (const QByteArray& part : parts) out += "--" + mark + "\r\n" + part + "\r\n";
    return out + "--" + mark + "--\r\n";
}

QByteArray filePart(const MailFile& file) {
    QByteArray type = file.type;
    if (type.isEmpty()) type = QMimeDatabase().mimeTypeForFile(file.name, QMimeDatabase::MatchExtension).name().toLatin1();
    QString name = file.name;
    name.remove(QRegularExpression("[\\x00-\\x1f\"\\\\]"));
    const bool ascii = std::all_of(name.begin(), name.end(), [](QChar c) { return c.unicode() < 127; });
    const QByteArray given = ascii ? "filename=\"" + name.toLatin1() + '"' : "filename*=utf-8''" + name.toUtf8().toPercentEncoding();
    QByteArray out = "Content-Type: " + type +
                     "\r\nContent-Transfer-Encoding: base64\r\nContent-Disposition: " + (file.id.isEmpty() ? "attachment" : "inline") +
                     ";\r\n " + given + "\r\n";
    if (!file.id.isEmpty()) out += "Content-ID: <" + file.id + ">\r\n";
    return out + "\r\n" + base64Lines(file.content);
}

} // namespace

QString decodedHeader(const QByteArray& value) {
    static const QRegularExpression word("=\\?([^?*]+)(?:\\*[^?]*)?\\?([BbQq])\\?([^?]*)\\?=(\\s+(?==\\?))?");
    const QString source = decodedText(value, {}); // some write it in clear
    QString out;
    qsizetype at = 0;
    QByteArray bytes, charset; // words in a row may share a character
    const auto flush = [&] { out += decodedText(std::exchange(bytes, {}), charset); };
    for (auto it = word.globalMatch(source); it.hasNext();) {
        const auto match = it.next();
        if (match.capturedStart() > at || charset != match.captured(1).toLatin1().toLower()) flush();
        out += source.mid(at, match.capturedStart() - at);
        charset = match.captured(1).toLatin1().toLower();
        const QByteArray coded = match.captured(3).toLatin1();
        bytes += match.captured(2).toUpper() == "B" ? QByteArray::fromBase64(coded) : fromQuotedPrintable(coded, true);
        at = match.capturedEnd();
    }
    flush();
    return (out + source.mid(at)).simplified();
}

QByteArray encodedHeader(const QString& text) {
    const QString line = text.simplified();
    if (std::all_of(line.begin(), line.end(), [](QChar c) { return c.unicode() >= 32 && c.unicode() < 127; }) && !line.contains("=?") &&
        line.size() < 900)
        return line.toLatin1();
    QByteArray out;
    QString piece;
    const auto flush = [&] {
        if (!piece.isEmpty()) out += (out.isEmpty() ? "" : "\r\n ") + ("=?utf-8?B?" + piece.toUtf8().toBase64() + "?=");
        piece.clear();
    };
    for (qsizetype i = 0; i < line.size(); ++i) {
        if (!line[i].isLowSurrogate() && piece.toUtf8().size() > 38) flush();
        piece += line[i];
    }
    flush();
    return out;
}

bool isMail(const QByteArray& start) {
    static const QRegularExpression first("^[A-Za-z0-9-]+: "), end("\\n\\r?\\n"),
        sign("^(?:MIME-Version|Message-ID): ", QRegularExpression::CaseInsensitiveOption | QRegularExpression::MultilineOption);
    const QString headers = QString::fromLatin1(start.left(64'000)).section(end, 0, 0);
    return first.match(headers).hasMatch() && sign.match(headers).hasMatch();
}

ReceivedMail readMail(const QByteArray& message) {
    ReceivedMail mail;
    const Part top = readPart(message);
    mail.from = senderName(decodedHeader(top.headers.value("from")));
    mail.subject = decodedHeader(top.headers.value("subject"));
    QString date = QString::fromLatin1(top.headers.value("date"));
    date.remove(QRegularExpression("\\s*\\([^)]*\\)\\s*$")); // the zone's name
    mail.received = QDateTime::fromString(date.replace(QRegularExpression("\\s(GMT|UTC?|Z)$"), " +0000"), Qt::RFC2822Date);
    mail.received = mail.received.toLocalTime();
    Reader{mail}.read(top, 0);
    mail.body.replace("\r\n", "\n");
    return mail;
}

QByteArray writeMail(const MailParts& parts) {
    QByteArray out;
    for (const auto& [name, value] : parts.headers)
        if (!value.isEmpty()) out += name + ": " + value + "\r\n";
    out += "Date: " + QDateTime::currentDateTime().toString(Qt::RFC2822Date).toLatin1() + "\r\n";
    out += "Message-ID: <" + QUuid::createUuid().toByteArray(QUuid::WithoutBraces) + "@calvane>\r\n";
    out += "MIME-Version: 1.0\r\n";

    std::vector<QByteArray> texts{textPart("text/plain", parts.text)};
    if (!parts.html.isEmpty()) {
        std::vector<QByteArray> page{textPart("text/html", parts.html)};
        for (const MailFile& picture : parts.files)
            if (!picture.id.isEmpty()) page.push_back(filePart(picture));
        texts.push_back(multipart("related", page));
    }
    std::vector<QByteArray> all{multipart("alternative", texts)};
    for (const MailFile& file : parts.files)
        if (parts.html.isEmpty() || file.id.isEmpty()) all.push_back(filePart(file));
    return out + multipart("mixed", all);
}
