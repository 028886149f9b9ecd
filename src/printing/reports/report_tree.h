/*
 * Declares a tree widget that keeps folders and reports apart by the item type and stores the id
 * of either as text in the item's data. Callers load folders first and reports after them, then
 * find nodes again by id.
 */
#pragma once

#include "printing/reports/catalogue.h"

#include <QTreeWidget>

// Folders with reports in them.
class ReportTree : public QTreeWidget {
public:
    explicit ReportTree(const char* name);

    // The types start at UserType because Qt keeps the lower values for itself.
    enum { FolderItem = QTreeWidgetItem::UserType, ReportItem };
    static bool IsAReport(const QTreeWidgetItem* item) { return item && item->type() == ReportItem; }
    // A folder and a report may carry the same id, so check the type before comparing. No item
    // gives an empty id.
    static QString idOf(const QTreeWidgetItem* item) { return item ? item->data(0, Qt::UserRole).toString() : QString(); }
    static void setID(QTreeWidgetItem* item, const QString& id) { item->setData(0, Qt::UserRole, id); }

    QTreeWidgetItem* AddGroupNode(QTreeWidgetItem* parent, const QString& id, const QString& name);
    QTreeWidgetItem* AddReport(QTreeWidgetItem* folder, const TReportData& report);
    QTreeWidgetItem* FindGroupNode(const QString& id) const; // throws without it
    QList<QTreeWidgetItem*> nodesOf(int report) const;
    QList<QTreeWidgetItem*> all(int type) const; // in the order of display

    void LoadGroups(const QString& sql);                                  // id, parent, name, whether it is open
    void PopulateGroups(const QString& sql, const ReportCatalogue& from); // folder, report
    void RemoveEmptyGroups();
    void mark(int report, bool isFavorite);

protected:
    void keyPressEvent(QKeyEvent* event) override;
};

QIcon reportIcon(const char* name); // "report", "favorite"
