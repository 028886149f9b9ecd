/*
 * Adds history entries for the candidates of an order and keeps their rows in ResumeStatus.
 * NoteResumes writes or renews a row for each employee whose résumé was sent; NoteFollowUp later
 * reads those rows to find whom a question about the order concerns. Both build their entries with
 * entryOf, which takes the payroll mark and the mail choice from the main entry.
 */
#include "history/resume_entries.h"

#include "core/sql.h"
#include "database/database.h"
#include "screens/session/user.h"

using enum TQORContext;

static NewEntry entryOf(const QString& employee, const QString& order, const QString& contact, const NewEntry& main) {
    NewEntry entry{.event = "RS", .method = "W", .isPayrollRelated = main.isPayrollRelated, .mailed = main.mailed};
    entry.links[Employee] = employee;
    entry.links[Order] = order;
    entry.links[Contact] = contact;
    return entry;
}

void NoteResumes(const EntryWork::Resumes& resumes, const NewEntry& sent) {
    // What the résumés don't name is taken from the main entry's own links.
    const auto given = [&sent](const QString& key, TQORContext kind) { return NULLorQuotedStr(key.isEmpty() ? sent.links[kind] : key); };
    const QString contact = given(resumes.contact, Contact), order = given(resumes.order, Order), user = QuotedStr(User.ID);
    const QString first = "(SELECT MIN(Code) FROM CodeResumeStatus WHERE IsDefault = 1)";
    for (const QString& employee : resumes.employees) {
        if (!resumes.order.isEmpty()) { // else the entry is his own
            NewEntry entry = entryOf(employee, resumes.order, resumes.contact, sent);
            entry.comment = resumes.text;
            entry.Insert();
        }
        // Update first, insert only if no row matched: sending again for the same employee and
        // order renews the row and sets its status back to the default. ISNULL on both sides is
        // needed because in SQL NULL doesn't equal NULL, so a row without an order would never be
        // found and each sending would add another.
        const int known =
            db1.Execute(QString("UPDATE ResumeStatus SET ContactKey = %1, Status = %2, ModifyUser = %3, ModifyDatetime = GETDATE() "
                                "WHERE EmployeeKey = %4 AND ISNULL(OrderKey, '') = ISNULL(%5, '')")
                            .arg(contact, first, user, QuotedStr(employee), order));
        if (known < 1)
            db1.Execute(QString("INSERT INTO ResumeStatus (EmployeeKey, OrderKey, ContactKey, Status, CreateUser, ModifyUser) "
                                "SELECT %1, %2, %3, %4, %5, %5")
                            .arg(QuotedStr(employee), order, contact, first, user));
    }
}

QString NoteFollowUp(const NewEntry& asked) {
    const QString order = asked.links[Order];
    // Without an order there are no candidates to look up, and the empty result tells the caller
    // so.
    if (order.isEmpty()) return {};
    for (const QString& employee :
         db1.Query(QString("SELECT EmployeeKey FROM ResumeStatus WHERE OrderKey = ") + QuotedStr(order)).texts()) {
        if (employee == asked.links[Employee]) continue; // the entry itself is his
        NewEntry entry = entryOf(employee, order, asked.links[Contact], asked);
        entry.comment = asked.comment;
        entry.mood = "B";
        entry.Insert();
    }
    // Given back even if no other candidate was found.
    return order;
}
