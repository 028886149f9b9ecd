/*
 * Builds a mail from a MailMessage and gives it to an SMTP server or to the user's mail program.
 * composeMail makes the full source, both for sendMail and for a Thunderbird draft; otherwise
 * showMail hands the single fields to xdg-email. While sendMail waits for curl, a Talk follows
 * what the server says, and from it comes the kind of error that is thrown. mailOut picks the way
 * and has an account set up first if sending needs one.
 */
#include "platform/mail.h"

#include "platform/background_work.h"
#include "platform/curl.h"
#include "platform/foreign_page.h"
#include "platform/mail_account.h"
#include "platform/mime.h"
#include "platform/text_file.h"

#include <QCoreApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QFile>
#include <QFileInfo>
#include <QProcess>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QTemporaryFile>
#include <QTimer>
#include <QUrl>

#include <algorithm>
#include <atomic>
#include <cstring>

namespace {

QByteArray readFile(const QString& path, const char* what) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) throw MailError(QString("The %1 \"%2\" can't be read: %3").arg(what, path, file.errorString()));
    return file.readAll();
}

// For "work.htm" this reads "work.txt" in the same folder; only the last ending is exchanged, so
// "a.b.htm" leads to "a.b.txt".
QString signatureText(const QString& path) {
    const QFileInfo info(path);
    return textOf(readFile(info.path() + '/' + info.completeBaseName() + ".txt", "signature"));
}

QByteArray recipientHeader(const QString& recipient) {
    const QString address = mailAddress(recipient);
    const QString name = recipient.contains('<') ? recipient.left(recipient.indexOf('<')).remove('"').trimmed() : "";
    if (name.isEmpty()) return address.toUtf8();
    const QByteArray coded = encodedHeader(name);
    // An unchanged name goes into quotes, or the comma in "Morgan, Ann" would end the recipient
    // there. An encoded one must stand without them, since mail programs don't decode inside
    // quotes.
    return (coded == name.toUtf8() ? '"' + coded + '"' : coded) + " <" + address.toUtf8() + '>';
}

QByteArray recipientHeader(const QStringList& recipients) {
    QByteArray all;
    // The blank after the line break marks the next line as part of the same header.
    for (const QString& recipient : recipients) all += (all.isEmpty() ? "" : ",\r\n ") + recipientHeader(recipient);
    return all;
}

QStringList filled(const QStringList& list) {
    QStringList out;
    for (const QString& entry : list)
        if (!entry.trimmed().isEmpty()) out << entry.trimmed();
    return out;
}

// Somebody may have two addresses in his record: "ann@x.org;ann@home.org".
QStringList people(const QStringList& list) {
    QStringList all;
    for (const QString& entry : list) {
        const QStringList parts = filled(entry.split(u';'));
        const bool areAddresses = std::all_of(parts.begin(), parts.end(), [](const QString& part) { return part.contains(u'@'); });
        all += areAddresses ? parts : filled({entry});
    }
    return all;
}

// The server delivers to this list and not to what the headers say, so the copies have to be in
// it.
QStringList recipients(const MailMessage& message) {
    const QStringList all = people(message.to) + people(message.copies);
    if (all.isEmpty()) throw MailError("The mail has no recipient.");
    return all;
}

QString plainBody(const MailMessage& message) {
    return message.signature.isEmpty() ? message.body : message.body + signatureText(message.signature);
}

QString htmlBody(const MailMessage& message) {
    QString text = textOf(readFile(message.htmlTemplate, "mail template"));
    // "\r\n" has to be replaced first, or one line break would become two "<br>".
    const QString body =
        isPage(message.body) ? message.body : message.body.toHtmlEscaped().replace("\r\n", "\n").replace('\r', '\n').replace('\n', "<br>");
    static const QRegularExpression end("</body>", QRegularExpression::CaseInsensitiveOption);
    // The last one counts, and without any the body goes to the very end.
    const qsizetype at = text.lastIndexOf(end);
    text.insert(at < 0 ? text.size() : at, body + ' ');
    return message.signature.isEmpty() ? text : text + textOf(readFile(message.signature, "signature"));
}

// Follows the talk with a mail server: what it says when it doesn't take a mail, and how long it has been silent.
struct Talk {
    QString asked, reason;
    QElapsedTimer silence;

    void follow(bool ours, const QString& line) {
        if (ours) {
            // Taken as a new command, it would clear the reason before text() can tell it.
            if (line == "QUIT") return; // after a refusal
            // Each command begins with an empty reason. The lines "550-No such" and "550 user"
            // then join to "550-No such user". A refused login isn't kept here, so it counts as
            // trouble with the server and not with the mail.
            asked = line;
            reason.clear();
        } else if ((line.startsWith('4') || line.startsWith('5')) &&
                   (asked.startsWith("MAIL") || asked.startsWith("RCPT") || asked == "DATA"))
            reason += (reason.isEmpty() ? "" : " ") + line.mid(reason.isEmpty() ? 0 : 4); // "550-", "550 "
    }

    QString text(bool hasOthers) const {
        const QString recipient = asked.startsWith("RCPT") ? asked.section('<', 1).section('>', 0, 0) : QString();
        if (recipient.isEmpty()) return "The mail server refuses this mail: " + reason;
        if (!hasOthers) return "The mail server refuses this address: " + reason;
        return QString("The mail server refuses the address %1: %2\r\rNobody got the mail.").arg(recipient, reason);
    }
};

} // namespace

bool isPage(const QString& body) {
    const QString text = body.trimmed();
    return text.startsWith('<') && text.endsWith('>') && Qt::mightBeRichText(text);
}

QString mailAddress(const QString& recipient) {
    QString address = recipient.trimmed();
    if (const qsizetype open = address.indexOf('<'); open >= 0) address = address.mid(open + 1).remove('>').trimmed();
    // Blanks, brackets and control characters would break the "<...>" of a mail command or a
    // header line. A "-" in front is refused below because linkArguments passes addresses bare,
    // where a program would read an option.
    static const QRegularExpression valid("^[^\\s<>@,;:\"\\x00-\\x1f]+@[^\\s<>@,;:\"\\x00-\\x1f]+$");
    if (address.startsWith('-') || !valid.match(address).hasMatch())
        throw MailError(QString("\"%1\" is not a mail address.").arg(recipient.simplified()));
    return address;
}

QByteArray composeMail(const MailMessage& message, const QString& sender) {
    MailParts parts;
    // An empty sender or reply address is dropped by filled; mailAddress would throw on it.
    parts.headers = {{"From", recipientHeader(filled({sender}))},
                     {"To", recipientHeader(people(message.to))},
                     {"Cc", recipientHeader(people(message.copies))},
                     {"Reply-To", recipientHeader(filled({message.replyTo}))},
                     {"Subject", encodedHeader(message.subject)}};
    if (message.htmlTemplate.isEmpty()) {
        parts.text = plainBody(message);
    } else {
        parts.html = htmlBody(message);
        // Taken from the finished page, so the plain form has the same body and signature as the
        // HTML.
        parts.text = ForeignPage(parts.html).Text();
    }
    for (const QString& path : filled(message.backgrounds)) {
        // A web address can't hold a blank: "old paper.jpg" goes along as "old%20paper.jpg".
        const QString name = QFileInfo(path).fileName().replace(' ', "%20");
        parts.files.push_back({name, readFile(path, "background picture"), {}, name.toUtf8()});
    }
    for (const QString& path : filled(message.attachments))
        parts.files.push_back({QFileInfo(path).fileName(), readFile(path, "attachment")});
    return writeMail(parts);
}

void sendMail(const MailMessage& message, const MailAccount& account, const std::function<bool()>& goesOn) {
    if (account.outgoing.name.isEmpty()) throw MailError("No mail server has been set up.");
    // Comes before any connection: an unreadable file or a bad address throws while the server
    // knows nothing of the mail.
    const QByteArray source = composeMail(message, account.address);
    const QByteArray sender = '<' + mailAddress(account.address).toUtf8() + '>';
    curl_slist* list = nullptr;
    // composeMail has already put each of these through mailAddress, so the loop doesn't throw
    // before `owned` has the list.
    for (const QString& recipient : recipients(message))
        list = curl_slist_append(list, ('<' + mailAddress(recipient).toUtf8() + '>').constData());
    // curl keeps the pointer and makes no copy, so the list has to outlive the transfer.
    const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> owned(list, curl_slist_free_all);

    std::atomic_bool stopped = false;
    const auto send = [&] {
        struct Source {
            const QByteArray& bytes;
            qsizetype sent = 0;
        } rest{source};
        Talk talk;
        talk.silence.start();
        const auto isWhole = [&] { return rest.sent == source.size(); };
        KeptCurl kept;
        Curl& curl = *kept;
        curl.begin("smtp", account.outgoing, account);
        curl.set(CURLOPT_MAIL_FROM, sender.constData());
        curl.set(CURLOPT_MAIL_RCPT, list);
        curl.set(CURLOPT_UPLOAD, 1L);
        curl.set(CURLOPT_READDATA, &rest);
        curl.set(
            CURLOPT_READFUNCTION, +[](char* buffer, size_t size, size_t count, void* data) -> size_t {
                Source& from = *static_cast<Source*>(data);
                // At the end of the source this is 0, which tells curl that the upload is
                // complete.
                const size_t length = std::min(size * count, size_t(from.bytes.size() - from.sent));
                std::memcpy(buffer, from.bytes.constData() + from.sent, length);
                from.sent += qsizetype(length);
                return length;
            });
        curl.set(CURLOPT_VERBOSE, 1L);
        curl.set(CURLOPT_DEBUGDATA, &talk);
        curl.set(
            CURLOPT_DEBUGFUNCTION, +[](CURL*, curl_infotype kind, char* line, size_t size, void* data) {
                Talk& talk = *static_cast<Talk*>(data);
                // Data on its way out counts too, so a large attachment on a slow line isn't given
                // up while it moves.
                talk.silence.restart();
                // The mail's own text is left out: a line "QUIT" in it is no command. So `asked`
                // stays "DATA" until the server has judged the whole mail.
                if (kind == CURLINFO_HEADER_OUT || kind == CURLINFO_HEADER_IN)
                    talk.follow(kind == CURLINFO_HEADER_OUT, QString::fromUtf8(line, qsizetype(size)).trimmed());
                return 0;
            });
        // Once a server has the last line, it may look for viruses as long as it likes. Who gives up sends the mail twice.
        constexpr int patience = 60, lastPatience = 600;
        // curl's own limits step back, and stopWhen decides: 60 seconds of silence while a part is
        // still unsent, 600 after that.
        curl.set(CURLOPT_LOW_SPEED_TIME, 0L);
        curl.set(CURLOPT_SERVER_RESPONSE_TIMEOUT, long(lastPatience));
        curl.stopWhen([&] { return stopped || talk.silence.elapsed() > 1000 * (isWhole() ? lastPatience : patience); });
        for (bool isSecond = false;; isSecond = true) {
            try {
                return curl.run();
            } catch (const MailError& error) {
                // Asked before `stopped`: also a user who stops during the last wait must learn
                // that the mail may have arrived. With a reason the server has refused it, and the
                // mail is surely not taken.
                if (isWhole() && talk.reason.isEmpty())
                    throw MailUnconfirmed(
                        "The mail server has the whole mail, but hasn't confirmed it. It may have arrived: ask before you "
                        "send it again.");
                if (stopped) throw MailStopped("The mail was not sent: you have stopped it.");
                // Servers end a connection after some mails, or after a pause; the next one begins anew.
                const bool isTired = talk.reason.isEmpty() || talk.reason.startsWith('4');
                // One more try, and only on a connection that was open before and took nothing of
                // the mail. "421 Too many mails" allows it, "550 No such user" doesn't.
                if (!isSecond && isTired && rest.sent == 0 && curl.wasOpen()) {
                    curl.set(CURLOPT_FRESH_CONNECT, 1L);
                    talk = {};
                    // The new Talk has a timer that isn't running, and elapsed() needs a started
                    // one.
                    talk.silence.start();
                    continue;
                }
                // No refusal of the mail itself was heard, so the connection or the login failed.
                if (talk.reason.isEmpty()) throw MailServerError(error.text + "\r\rYour mail account can be changed in \"Setup\".");
                throw MailError(talk.text(recipients(message).size() > 1));
            }
        }
    };
    if (goesOn)
        runInBackground(send, [&] { stopped = stopped || !goesOn(); });
    else
        runInBackground(send);
}

// What a link to a mail address can say, which any mail program takes.
static QStringList linkArguments(const MailMessage& message) {
    QStringList arguments{"--utf8"}, to;
    for (const QString& recipient : people(message.to)) to << mailAddress(recipient);
    if (!message.replyTo.trimmed().isEmpty()) {
        const auto encoded = [](const QString& text) { return QString(QUrl::toPercentEncoding(text, "@")); };
        arguments << "mailto:" + encoded(to.value(0)) + "?reply-to=" + encoded(mailAddress(message.replyTo));
        to = to.mid(1);
    }
    for (const QString& copy : people(message.copies)) arguments << "--cc" << mailAddress(copy);
    if (!message.subject.isEmpty()) arguments << "--subject" << message.subject.simplified();
    // The HTML template can't go this way; the body goes as plain text with the signature's .txt
    // twin.
    if (const QString body = plainBody(message); !body.isEmpty()) arguments << "--body" << body;
    for (const QString& path : filled(message.attachments)) {
        // Read only for its exception, which names the file before a mail program opens.
        readFile(path, "attachment");
        arguments << "--attach" << QFileInfo(path).absoluteFilePath();
    }
    return arguments + to;
}

// Thunderbird also takes a whole message as a draft, with the user's stationery and who gets the answer.
static QString draftProgram() {
    QProcess question;
    question.start("xdg-mime", {"query", "default", "x-scheme-handler/mailto"});
    question.waitForFinished(3000);
    // The answer is the name of a desktop file. When xdg-mime is missing or silent it is empty,
    // and showMail turns to xdg-email.
    const bool usual = question.readAllStandardOutput().toLower().contains("thunderbird");
    return usual ? QStandardPaths::findExecutable("thunderbird") : QString();
}

static QString writeDraft(const MailMessage& message) {
    // The first header marks the message as unsent, so that it opens for editing.
    const QByteArray draft = "X-Unsent: 1\r\n" + composeMail(message, storedMailAccount().address);
    // Belongs to the application and not to this function, which would delete the file on return,
    // before the other program has read it.
    auto* file =
        new QTemporaryFile(QDir::tempPath() + '/' + qApp->applicationName() + "-XXXXXX.eml", qApp); // the program reads it when it likes
    if (!file->open() || file->write(draft) != draft.size() || !file->flush())
        throw MailError("The mail can't be shown: " + file->errorString());
    file->close();
    return file->fileName();
}

void showMail(const MailMessage& message) {
    // Such a mail loses nothing as arguments, so the default program needn't be asked for.
    const bool simple = message.htmlTemplate.isEmpty() && message.replyTo.trimmed().isEmpty();
    const QString thunderbird = simple ? QString() : draftProgram();
    const QString program = thunderbird.isEmpty() ? "xdg-email" : thunderbird;
    const QStringList arguments = thunderbird.isEmpty() ? linkArguments(message) : QStringList(writeDraft(message));

    // Some mail programs keep their starter waiting until they are closed; only a quick end tells of a failure.
    auto* process = new QProcess; // without a parent, which would end the mail program when this one ends
    int result = 0;
    QEventLoop loop;
    QObject::connect(process, &QProcess::finished, process, &QObject::deleteLater);
    // Tied to the loop, these connections end with it: a later end of the program can't touch
    // `result`, which is gone by then.
    QObject::connect(process, &QProcess::finished, &loop, [&](int code) { loop.exit(result = code); });
    QObject::connect(process, &QProcess::errorOccurred, &loop, [&] { loop.exit(result = -1); });
    // When the time is up, `result` is still 0, and the program counts as opened.
    QTimer::singleShot(3000, &loop, &QEventLoop::quit);
    process->start(program, arguments);
    // If the start fails at once, exit() came before the loop ran and would have no effect;
    // `result` already holds -1.
    if (process->state() != QProcess::NotRunning) loop.exec(QEventLoop::ExcludeUserInputEvents);
    if (result != 0) throw MailError("The mail program can't be opened. Please set one up on this computer.");
}

void mailOut(const MailMessage& message, bool sendNow, const std::function<bool()>& goesOn) {
    if (!sendNow) return showMail(message);
    if (storedMailAccount().outgoing.name.isEmpty() && !editMailAccount())
        throw MailError("The mail was not sent: no mail server has been set up.");
    // Read anew, since the user may just have entered the account.
    sendMail(message, storedMailAccount(), goesOn);
}
