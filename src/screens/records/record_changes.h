#pragma once

#include <QList>
#include <QObject>
#include <QPointer>
#include <QTimer>
#include <concepts>
#include <functional>

// Midnight is news, too, under this name instead of a table's: who shows the day that is over as today goes on to the next
// one. The key is its DateText.
inline constexpr const char* DayOver = "DAYOVER";

// News of stored records: whoever shows one, or a list of them, hears that it has changed. Only windows of this
// program hear it, each at its next quiet moment.
//
//     recordChanges.Listen(this, "OrderMaster OrderAssignment", [this] { showOrders(); });
class RecordChanges : public QObject {
public:
    using Heard = std::function<void(const QString& key, QObject* by)>;

    // After the commit. Record screens do it themselves, and what statements write is told as if many records had changed:
    // who knows which one it was, or has called a procedure, tells it.
    void Tell(const QString& table, const QString& key = {}, QObject* by = nullptr); // no key: many
    // For as long as the window exists. Instead of a table a screen may be named whose records are meant: "EM11".
    // `by` is the screen that has stored it, null if that is gone.
    void Listen(QObject* window, const QString& tables, Heard heard);
    template <std::invocable F> // no matter which record
    void Listen(QObject* window, const QString& tables, F changed) {
        Listen(window, tables, [changed = std::move(changed)](const QString&, QObject*) { changed(); });
    }

private:
    struct News {
        QString table, screen, key;
        QPointer<QObject> by;
        bool operator==(const News&) const = default;
    };
    struct Listener {
        QPointer<QObject> window;
        QStringList tables;
        Heard heard;
    };
    void deliver();

    QList<News> news_;
    QList<Listener> listeners_;
    QTimer* timer_ = nullptr;
};

extern RecordChanges recordChanges;
