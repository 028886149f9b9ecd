/*
 * Keeps contacts as vCard files in a folder, one card for each customer ID. saveContact looks for
 * the card that bears the ID, writes the contact's own lines anew and copies the other lines
 * behind them, so that what the user added survives. customerIdOf goes the other way, from an
 * e-mail address or a full name to the ID. Both read cards through readCard, which cuts them into
 * unfolded lines.
 */
#include "platform/calendar.h"

#include "core/files.h"
#include "core/local_settings.h"
#include "core/paths.h"

#include <QDir>
#include <QFile>
#include <QRegularExpression>

#include <algorithm>

namespace {

// One line of a card, unfolded: item1.TEL;TYPE=WORK,VOICE:555
struct Line {
    QString name; // upper case, without a group
    QString types;
    QString text;

    // Undoes what escaped does: a backslash and n give a line break, and a backslash before
    // another character gives that character. A backslash at the very end stays, and a line
    // without a colon has an empty value.
    QString value() const {
        QString out;
        const qsizetype at = text.indexOf(':');
        for (qsizetype i = at + 1; at >= 0 && i < text.size(); ++i) {
            const bool escaped = text[i] == '\\' && i + 1 < text.size();
            const QChar c = escaped ? text[++i] : text[i];
            out += escaped && c.toLower() == 'n' ? QChar('\n') : c;
        }
        return out;
    }
};

// The backslash has to be doubled first, or those that the later steps put in would be doubled as
// well. "Lee, Ann" becomes "Lee\, Ann".
QString escaped(QString value) {
    value.remove('\r');
    return value.replace('\\', "\\\\").replace('\n', "\\n").replace(',', "\\,").replace(';', "\\;");
}

std::vector<Line> readCard(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return {};
    QString content = QString::fromUtf8(file.readAll());
    // A line break followed by a blank or a tab only folds a long line, so it is taken out before
    // the text is split.
    content.replace("\r\n", "\n").replace("\n ", "").replace("\n\t", "");
    std::vector<Line> lines;
    for (const QString& text : content.split('\n', Qt::SkipEmptyParts)) {
        // For "item1.TEL;TYPE=WORK:555" the head is "ITEM1.TEL;TYPE=WORK", the name "TEL" and the
        // types "TYPE=WORK". The text keeps its case, since it may be written back as it is.
        const QString head = text.left(text.indexOf(':')).toUpper(), name = head.section(';', 0, 0);
        lines.push_back({name.section('.', -1), head.section(';', 1), text});
    }
    return lines;
}

struct Field {
    QString name;
    QString type; // of telephones and addresses
    QString value;
};

std::vector<Field> fields(const Contact& c) {
    const QString name = (c.firstName + ' ' + c.lastName).trimmed();
    const QStringList parts{c.lastName, c.firstName, "", c.salutation, ""};
    const QStringList address{"", "", c.street, c.city, c.state, c.postalCode, ""};
    // Each part is escaped before the join, so a semicolon within a street doesn't begin a new
    // part.
    const auto joined = [](QStringList list) {
        std::transform(list.begin(), list.end(), list.begin(), escaped);
        return list.join(';');
    };
    return {{"FN", "", escaped(name.isEmpty() ? c.company : name)},
            {"N", "", joined(parts)},
            {"NICKNAME", "", escaped(c.nickName)},
            {"TITLE", "", escaped(c.jobTitle)},
            {"ORG", "", escaped(c.company)},
            {"ADR", "WORK", joined(address)},
            {"TEL", "WORK,VOICE", escaped(c.phone)},
            {"TEL", "WORK,FAX", escaped(c.fax)},
            {"TEL", "CELL", escaped(c.mobile)},
            {"EMAIL", "", escaped(c.eMail)},
            {"URL", "", escaped(c.webPage)},
            {"X-CUSTOMERID", "", escaped(c.customerId)}};
}

bool replaces(const Field& field, const Line& line) {
    if (line.name != field.name) return false;
    if (field.name != "TEL") return !line.types.contains("HOME"); // that is the user's own entry
    // A telephone marked only as HOME, or not marked at all, stays in the card.
    return line.types.contains("WORK") || line.types.contains("FAX") || line.types.contains("CELL");
}

QDir bookIn(const QString& folder) {
    if (!folder.isEmpty()) return folder;
    const QString own = LocalConfig(Local::ContactsFolder);
    return own.isEmpty() ? GetReadWritePathUser() + "Contacts" : own;
}

// Goes through the cards in the order of their names and gives the file name of the first that has
// a matching line, without the folder, or an empty string.
template <class F>
QString cardWith(const QDir& book, F matches) {
    for (const QString& name : book.entryList({"*.vcf"}, QDir::Files, QDir::Name)) {
        const auto card = readCard(book.filePath(name));
        if (std::any_of(card.begin(), card.end(), matches)) return name;
    }
    return {};
}

} // namespace

void saveContact(const Contact& contact, const QString& folder) {
    const QDir book = bookIn(folder);
    if (!book.mkpath(".")) throw CalendarError(QString("The folder %1 can't be made.").arg(book.path()));
    QString name = cardWith(book, [&](const Line& line) { return line.name == "X-CUSTOMERID" && line.value() == contact.customerId; });
    std::vector<Line> kept = name.isEmpty() ? std::vector<Line>() : readCard(book.filePath(name));
    if (name.isEmpty()) {
        // simplified() closes the gaps that empty names leave: without names, customer 17 gives
        // "17.vcf" and not a name that begins with blanks.
        name = SafeFileName((contact.firstName + ' ' + contact.lastName + ' ' + contact.customerId).simplified());
        name = QFileInfo(NonExistingFileName(book.filePath(name.remove(QRegularExpression("[\\[\\]:]")) + ".vcf"))).fileName();
    }
    QString card = "BEGIN:VCARD\r\nVERSION:3.0\r\n";
    for (const Field& field : fields(contact)) {
        // The old line goes even when the new value is empty, so a field that was cleared in the
        // contact disappears from the card.
        std::erase_if(kept, [&](const Line& line) { return replaces(field, line); });
        if (!field.value.isEmpty()) card += field.name + (field.type.isEmpty() ? "" : ";TYPE=" + field.type) + ':' + field.value + "\r\n";
    }
    for (const Line& line : kept) // what the user has added
        if (line.name != "BEGIN" && line.name != "END" && line.name != "VERSION") card += line.text + "\r\n";
    const QString path = book.filePath(name);
    if (const QString failure = ReplaceFile(path, (card + "END:VCARD\r\n").toUtf8()); !failure.isEmpty())
        throw CalendarError(QString("The contact can't be written to %1: %2").arg(path, failure));
}

QString customerIdOf(const QString& person, const QString& folder) {
    const QDir book = bookIn(folder);
    const QString wanted = person.trimmed();
    const QString name = cardWith(book, [&](const Line& line) {
        return (line.name == "EMAIL" || line.name == "FN") && line.value().compare(wanted, Qt::CaseInsensitive) == 0;
    });
    // An empty name would fit a card with an empty FN line, so it finds nobody.
    if (wanted.isEmpty() || name.isEmpty()) return {};
    for (const Line& line : readCard(book.filePath(name)))
        if (line.name == "X-CUSTOMERID") return line.value();
    return {};
}
