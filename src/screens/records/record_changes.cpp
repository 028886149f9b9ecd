#include "screens/records/record_changes.h"

#include "controls/fields/lookup_rules.h"
#include "core/handler.h"

#include <QCoreApplication>
#include <utility>

RecordChanges recordChanges;

void RecordChanges::Tell(const QString& table, const QString& key, QObject* by) {
    const News one{table.toUpper(), by ? by->property("screenID").toString().toUpper() : QString(), key, by};
    if (!news_.contains(one)) news_.append(one);
    if (!table.isEmpty()) forgetLookups(table); // a new code is offered at once
    if (!timer_) {                              // a timer waits while a statement runs; a queued call would not
        timer_ = new QTimer(qApp);
        timer_->setSingleShot(true);
        connect(timer_, &QTimer::timeout, this, [this] { deliver(); });
        connect(timer_, &QObject::destroyed, this, [this] { timer_ = nullptr; });
    }
    timer_->start(0);
}

void RecordChanges::Listen(QObject* window, const QString& tables, Heard heard) {
    listeners_.removeIf([](const Listener& one) { return !one.window; });
    listeners_.append({window, tables.toUpper().split(u' ', Qt::SkipEmptyParts), std::move(heard)});
}

void RecordChanges::deliver() {
    for (const News& one : std::exchange(news_, {}))
        for (const Listener& listener : QList(listeners_)) // who hears it may open or close windows
            if (listener.window && (listener.tables.contains(one.table) || listener.tables.contains(one.screen)))
                runHandler([&] { listener.heard(one.key, one.by); });
}
