/*
 * Carries the recipients of a mail between a struct of flags and the database. One table pairs
 * each column with its member, and the loops for SELECT, reading, procedure parameters and UPDATE
 * run over it, so they can't disagree about a name. Further addresses travel beside the flags in
 * SMTPOther.
 */
#include "screens/history/mailed_to.h"

#include "core/sql.h"
#include "database/result_set.h"
#include "database/stored_procedure.h"

#include <QStringList>

namespace {

// The names serve as columns and as procedure parameters alike. A new flag needs a member and a
// line here, and the column and parameter must exist wherever these functions are used.
constexpr std::pair<const char*, bool MailedTo::*> flags[] = {
    {"IsSMTPEmployee", &MailedTo::employee},         {"IsSMTPContact", &MailedTo::contact},   {"IsSMTPCustomer", &MailedTo::customer},
    {"IsSMTPDivision", &MailedTo::division},         {"IsSMTPOrderTaken", &MailedTo::caller}, {"IsSMTPOrderStart", &MailedTo::reportTo},
    {"IsSMTPOrderSupervisor", &MailedTo::supervisor}};

} // namespace

QString MailedTo::Columns() {
    QStringList all{"SMTPOther"};
    for (const auto& [column, flag] : flags) all.append(QString::fromLatin1(column));
    return all.join(", ");
}

void MailedTo::Read(const ResultSet& row) {
    // "1" alone sets a flag; any other value, an empty one too, clears it.
    for (const auto& [column, flag] : flags) this->*flag = row.value(0, QString::fromLatin1(column)) == u'1';
    others = row.value(0, u"SMTPOther").trimmed();
}

void MailedTo::PassTo(TStoredProcedure& procedure) const {
    for (const auto& [column, flag] : flags) procedure[QString::fromLatin1(column)].SetAsInteger(this->*flag);
    procedure["SMTPOther"].SetAsString(others);
}

QString MailedTo::Assignments() const {
    QStringList all{QString("SMTPOther = ") + NULLorQuotedStr(others)};
    for (const auto& [column, flag] : flags) all.append(QString::fromLatin1(column) + " = " + SQLBit(this->*flag));
    return all.join(", ");
}

// With others "ann; Bob", before "bob" and now "carl", the result is "Bob": case doesn't matter,
// and the spelling of this object is kept.
MailedTo MailedTo::Reached(const MailedTo& before, const MailedTo& now) const {
    MailedTo reached;
    for (const auto& [column, flag] : flags) reached.*flag = this->*flag && (before.*flag || now.*flag);
    QStringList addresses;
    // The ";" put between both lists keeps the last address of one apart from the first of the
    // other. If a list is empty, the empty part is skipped.
    const QStringList known = (before.others + u';' + now.others).split(u';', Qt::SkipEmptyParts);
    for (const QString& address : others.split(u';', Qt::SkipEmptyParts))
        if (known.contains(address.trimmed(), Qt::CaseInsensitive)) addresses.append(address.trimmed());
    reached.others = addresses.join(u';');
    return reached;
}
