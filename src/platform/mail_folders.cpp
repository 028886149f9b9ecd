#include "platform/mail_folders.h"

#include "platform/background_work.h"
#include "platform/curl.h"

#include <QRegularExpression>

#include <algorithm>

namespace {

// Folder names travel in an ASCII form: "&" and "-" enclose UTF-16 in base 64 with "," for "/".
QString folderName(const QByteArray& coded) {
    QString name;
    for (qsizetype at = 0; at < coded.size();) {
        const qsizetype end = coded[at] == '&' ? coded.indexOf('-', at) : -1;
        if (end < 0) {
            name += QLatin1Char(coded[at++]);
            continue;
        }
        QByteArray inside = coded.mid(at + 1, end - at - 1);
        const QByteArray units = QByteArray::fromBase64(inside.replace(',', '/'));
        if (inside.isEmpty()) name += '&';
        for (qsizetype i = 0; i + 1 < units.size(); i += 2) name += QChar(uchar(units[i]) << 8 | uchar(units[i + 1]));
        at = end + 1;
    }
    return name;
}

QByteArray quoted(QByteArray text) { return '"' + text.replace('\\', "\\\\").replace('"', "\\\"") + '"'; }

size_t append(char* data, size_t size, size_t count, void* to) {
    static_cast<QByteArray*>(to)->append(data, qsizetype(size * count));
    return size * count;
}

class OnServer : public MailFolders {
public:
    explicit OnServer(const MailAccount& account) : curl("imap", account.incoming, account) {
        curl.set(CURLOPT_HEADERFUNCTION, append);
        curl.set(CURLOPT_WRITEFUNCTION, append);
    }

    std::vector<MailFolder> folders() override {
        return inBackground([this] {
            static const QRegularExpression line(R"~(^\* LIST \(([^)]*)\) (?:"(\\?.)"|NIL) (?:"((?:[^"\\]|\\.)*)"|(\S+))\s*$)~",
                                                 QRegularExpression::MultilineOption);
            std::vector<MailFolder> top;
            // A name may also come as a literal on a line of its own.
            QString answer = QString::fromLatin1(command("/", "LIST \"\" \"*\""));
            answer.replace(QRegularExpression(R"(\{\d+\}\r\n([^\r\n]*))"), "\"\\1\"");
            for (auto it = line.globalMatch(answer); it.hasNext();) {
                const auto match = it.next();
                if (match.captured(1).contains("\\NonExistent", Qt::CaseInsensitive)) continue;
                const QString id =
                    match.captured(4).isEmpty() ? match.captured(3).replace(QRegularExpression(R"(\\(.))"), "\\1") : match.captured(4);
                const bool holdsMail = !match.captured(1).contains("\\Noselect", Qt::CaseInsensitive);
                const QString separator = match.captured(2).right(1);
                place(top, id, separator, holdsMail ? count(id.toLatin1()) : 0);
            }
            const auto inbox = std::find_if(top.begin(), top.end(),
                                            [](const MailFolder& folder) { return folder.id.compare("INBOX", Qt::CaseInsensitive) == 0; });
            if (inbox != top.end()) std::rotate(top.begin(), inbox, inbox + 1);
            return top;
        });
    }

    std::vector<MailHeader> messages(const QString& folder, int limit) override {
        return inBackground([&] {
            std::vector<MailHeader> found;
            const int last = count(folder.toLatin1());
            if (!last) return found;
            constexpr int block = 20; // the library takes no answer of any length
            const int first = limit > 0 ? std::max(1, last - limit + 1) : 1;
            for (int from = first; from <= last; from += block) readHeaders(folder, from, std::min(from + block - 1, last), found);
            std::reverse(found.begin(), found.end());
            return found;
        });
    }

    ReceivedMail message(const QString& folder, const QString& id) override {
        return readMail(inBackground([&] {
            curl.set(CURLOPT_CUSTOMREQUEST, static_cast<char*>(nullptr));
            return transfer(path(folder) + ";UID=" + id.toLatin1().toPercentEncoding(), CURLOPT_WRITEDATA, CURLOPT_HEADERDATA);
        }));
    }

private:
    static QByteArray path(const QString& folder) { return '/' + folder.toLatin1().toPercentEncoding(); }

    QByteArray transfer(const QByteArray& path, CURLoption wanted, CURLoption ignored) {
        QByteArray answer, rest;
        curl.set(wanted, &answer);
        curl.set(ignored, &rest);
        curl.setPath(path);
        curl.run();
        return answer;
    }

    // The library hands every line of the server's answer to the header function, whatever the command.
    QByteArray command(const QByteArray& path, const QByteArray& text) {
        curl.set(CURLOPT_CUSTOMREQUEST, text.constData());
        return transfer(path, CURLOPT_HEADERDATA, CURLOPT_WRITEDATA);
    }

    void readHeaders(const QString& folder, int first, int last, std::vector<MailHeader>& found) {
        const QByteArray range = QByteArray::number(first) + ':' + QByteArray::number(last);
        const QByteArray answer =
            command(path(folder), "FETCH " + range + " (UID INTERNALDATE BODY.PEEK[HEADER.FIELDS (FROM SUBJECT DATE)])");
        static const QRegularExpression start(
            R"~(^\* \d+ FETCH \((?=[^\r\n]*UID (\d+))(?=[^\r\n]*INTERNALDATE "([^"]*)")[^\r\n]*\{(\d+)\}\r\n)~",
            QRegularExpression::MultilineOption);
        const QString all = QString::fromLatin1(answer); // positions are those of the bytes
        for (auto match = start.match(all); match.hasMatch();) {
            const qsizetype end = match.capturedEnd() + match.captured(3).toInt();
            const ReceivedMail mail = readMail(answer.mid(match.capturedEnd(), end - match.capturedEnd()));
            const QString stored = match.captured(2).trimmed().replace(QRegularExpression("^(\\d+)-(\\w+)-"), "\\1 \\2 ");
            const QDateTime received = QDateTime::fromString(stored, Qt::RFC2822Date);
            found.push_back({match.captured(1), mail.from, mail.subject, received.isValid() ? received.toLocalTime() : mail.received});
            match = start.match(all, end);
        }
    }

    int count(const QByteArray& folder) {
        static const QRegularExpression messages("\\* STATUS .*\\(MESSAGES (\\d+)\\)");
        const QByteArray answer = command("/", "STATUS " + quoted(folder) + " (MESSAGES)");
        return messages.match(QString::fromLatin1(answer)).captured(1).toInt();
    }

    static void place(std::vector<MailFolder>& top, const QString& id, const QString& separator, int count) {
        std::vector<MailFolder>* level = &top;
        const QStringList names = separator.isEmpty() ? QStringList(id) : id.split(separator);
        for (qsizetype i = 0; i < names.size(); ++i) {
            const QString path = names.mid(0, i + 1).join(separator);
            auto found = std::find_if(level->begin(), level->end(), [&](const MailFolder& f) { return f.id == path; });
            if (found == level->end()) found = level->insert(level->end(), {path, folderName(names[i].toLatin1()), 0, {}});
            if (i + 1 == names.size()) found->count = count;
            level = &found->folders;
        }
    }

    Curl curl;
};

} // namespace

std::unique_ptr<MailFolders> mailOnServer(const MailAccount& account) {
    if (account.incoming.name.isEmpty()) throw MailError("No server for incoming mail has been set up.");
    return std::make_unique<OnServer>(account);
}
