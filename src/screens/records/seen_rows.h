#pragma once

#include <QStringList>
#include <functional>

// Rows that a window stores with statements of its own, as they were when it read them. They are replaced only if nobody
// has changed them meanwhile.
//
//     seen_.Read("CUSTOMER_PO_TRACKING", "Description30, LimitAmount", whereOrder());
//     if (!seen_.Replace([&] { db1.Execute(update); })) return;
class SeenRows {
public:
    void Read(const QString& table, const QString& columns, const QString& where);
    // In one transaction. False: the user has read what is there now, and replaces it when he saves again.
    bool Replace(const std::function<void()>& store);

private:
    QStringList now(const char* hint = "") const;

    QString table_, columns_, where_;
    QStringList rows_;
};
