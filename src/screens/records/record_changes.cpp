/*
 * Collects news of stored records and hands it to the windows that asked for it. Tell queues an
 * item and starts a timer; when that fires, deliver empties the queue and calls the matching
 * listeners. The first Listen also sets the hook heardOfStored, which turns the text of a
 * statement into Tell calls. Names of tables and screens are turned to upper case on both sides,
 * since they are compared exactly.
 */
#include "screens/records/record_changes.h"

#include "controls/fields/lookup_rules.h"
#include "core/handler.h"
#include "database/stored.h"

#include <QCoreApplication>
#include <QRegularExpression>
#include <utility>

RecordChanges recordChanges;

// Which tables a statement changes, with those that the server changes by itself then.
static QStringList changedBy(const QString& sql) {
    static constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption;
    // CFG_Lock is passed over, so writing to it is no news.
    static const QRegularExpression written("\\b(?:INSERT INTO|UPDATE|DELETE FROM) (?!CFG_Lock\\b)(\\w+)", anyCase);
    static const std::pair<QRegularExpression, const char*> followers[] = {
        {QRegularExpression("(INTO|UPDATE) ContactMaster .*\\b(Auto_Planning|Inactive|UserOwner|Division_ID)\\b", anyCase), "Planner"},
        {QRegularExpression("UPDATE OrderAssignment .*\\bEnd_", anyCase), "EmployeeMaster"}, // which counts them
        {QRegularExpression("EXECUTE QOROM_CopyZentraMATCHToOrder ", anyCase), "ZentraMATCHSearches"},
        {QRegularExpression("CALL QOREM_SAVE_POSTALCODE ", anyCase), "ContactMaster DivisionMaster EmployeeMaster VendorAffiliated"},
    };
    QStringList tables;
    for (const QRegularExpressionMatch& match : written.globalMatch(sql)) tables += match.captured(1);
    for (const auto& [statement, others] : followers)
        if (sql.contains(statement)) tables += QString(others).split(u' ');
    return tables;
}

void RecordChanges::Tell(const QString& table, const QString& key, QObject* by) {
    const News one{table.toUpper(), by ? by->property("screenID").toString().toUpper() : QString(), key, by};
    // A statement on OrderMaster may have queued an item without a key; when the screen then tells
    // of key 123 itself, that item goes and listeners hear only the precise one.
    if (by != this) // who tells it himself knows more
        news_.removeIf([&](const News& seen) { return seen.by == this && seen.table == one.table; });
    if (!news_.contains(one)) news_.append(one);
    if (!table.isEmpty()) forgetLookups(table); // a new code is offered at once
    if (!timer_) {                              // a timer waits while a statement runs; a queued call would not
        timer_ = new QTimer(qApp);
        timer_->setSingleShot(true);
        connect(timer_, &QTimer::timeout, this, [this] { deliver(); });
        // The timer belongs to the application and dies with it, while this global object lives
        // on; the null keeps Tell from touching a deleted timer.
        connect(timer_, &QObject::destroyed, this, [this] { timer_ = nullptr; });
    }
    // Starting again restarts it, so several calls in a row end in one delivery.
    timer_->start(0);
}

void RecordChanges::Listen(QObject* window, const QString& tables, Heard heard) {
    if (!heardOfStored)
        heardOfStored = [this](const QString& sql) {
            // The key is known only if the statement ends with the table's own ID: UPDATE
            // OrderMaster ... WHERE Order_ID = '123' gives 123, while WHERE Customer_ID = '7'
            // gives none, which means many.
            static const QRegularExpression one("\\bUPDATE ((\\w+)Master) .* WHERE \\2_ID ?= ?'(\\w+)'$",
                                                QRegularExpression::CaseInsensitiveOption);
            const QRegularExpressionMatch record = one.match(sql);
            for (const QString& table : changedBy(sql)) Tell(table, table == record.captured(1) ? record.captured(3) : QString(), this);
        };
    listeners_.removeIf([](const Listener& one) { return !one.window; });
    listeners_.append({window, tables.toUpper().split(u' ', Qt::SkipEmptyParts), std::move(heard)});
}

void RecordChanges::deliver() {
    // The queue is emptied first, so what a listener tells meanwhile waits for the next timer.
    for (const News& one : std::exchange(news_, {}))
        for (const Listener& listener : QList(listeners_)) // who hears it may open or close windows
            if (listener.window && (listener.tables.contains(one.table) || listener.tables.contains(one.screen)))
                runHandler([&] { listener.heard(one.key, one.by); });
}
