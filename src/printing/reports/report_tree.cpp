/*
 * Fills and searches a tree whose nodes are either folders or reports. LoadGroups builds the
 * folders from a query, then PopulateGroups hangs reports into them, and RemoveEmptyGroups can
 * clear away what stayed empty, so they have to be called in that order. Look-ups walk the tree
 * itself through all, without an index beside it that would have to be kept in step.
 */
#include "printing/reports/report_tree.h"

#include "database/database.h"

#include <QKeyEvent>
#include <QTreeWidgetItemIterator>

#include <stdexcept>

// Q_INIT_RESOURCE cannot be used inside a namespace, hence a function at file scope. It makes the
// icons known even when the resources are linked in from a static library.
static void initResources() { Q_INIT_RESOURCE(printing); }

QIcon reportIcon(const char* name) {
    initResources();
    return QIcon(QString(":/printing/icons/%1.svg").arg(name));
}

static QIcon folderIcon() {
    QIcon icon = reportIcon("folder");
    icon.addFile(":/printing/icons/folder_open.svg", {}, QIcon::Normal, QIcon::On); // while its content is seen
    return icon;
}

ReportTree::ReportTree(const char* name) {
    setObjectName(QString::fromLatin1(name));
    setHeaderHidden(true);
    setUniformRowHeights(true);
    setEditTriggers(NoEditTriggers);
}

QTreeWidgetItem* ReportTree::AddGroupNode(QTreeWidgetItem* parent, const QString& id, const QString& name) {
    // Without a parent the folder goes to the top level.
    auto* item = new QTreeWidgetItem(parent ? parent : invisibleRootItem(), {name}, FolderItem);
    item->setIcon(0, folderIcon());
    setID(item, id);
    return item;
}

QTreeWidgetItem* ReportTree::AddReport(QTreeWidgetItem* folder, const TReportData& report) {
    auto* item = new QTreeWidgetItem(folder, {report.title}, ReportItem);
    item->setIcon(0, reportIcon("report"));
    item->setToolTip(0, report.description);
    setID(item, QString::number(report.id));
    return item;
}

QList<QTreeWidgetItem*> ReportTree::all(int type) const {
    QList<QTreeWidgetItem*> found;
    // The iterator takes a non-const tree, though nothing is changed here. It meets a folder
    // before its content, and RemoveEmptyGroups relies on that.
    for (QTreeWidgetItemIterator item(const_cast<ReportTree*>(this)); *item; ++item)
        if ((*item)->type() == type) found.append(*item);
    return found;
}

QTreeWidgetItem* ReportTree::FindGroupNode(const QString& id) const {
    for (QTreeWidgetItem* folder : all(FolderItem))
        if (idOf(folder) == id) return folder;
    throw std::runtime_error(("Group ID " + id + " not found.").toStdString());
}

// One report can lie in several folders, so there may be several nodes, or none.
QList<QTreeWidgetItem*> ReportTree::nodesOf(int report) const {
    QList<QTreeWidgetItem*> nodes = all(ReportItem);
    nodes.removeIf([id = QString::number(report)](const QTreeWidgetItem* node) { return idOf(node) != id; });
    return nodes;
}

void ReportTree::LoadGroups(const QString& sql) {
    const ResultSet rows = db1.Query(sql);
    // Adds the folders whose parent is parentID, and below each of them its own, by calling
    // itself. It starts with an empty id, so rows without a parent become the top level. Rows may
    // come in any order as to depth, but siblings keep the order of the query.
    const auto add = [&](const auto& self, QTreeWidgetItem* parent, const QString& parentID) -> void {
        for (int row = 0; row < rows.rowCount(); ++row) {
            if (rows.value(row, 1) != parentID) continue;
            QTreeWidgetItem* folder = AddGroupNode(parent, rows.value(row, 0), rows.value(row, 2));
            self(self, folder, rows.value(row, 0));
            folder->setExpanded(rows.value(row, 3) == "1");
        }
    };
    add(add, nullptr, {});
}

void ReportTree::PopulateGroups(const QString& sql, const ReportCatalogue& from) {
    const ResultSet rows = db1.Query(sql);
    // A report the catalogue does not find is skipped before its folder is looked for. For one it
    // does find, a missing folder makes FindGroupNode throw.
    for (int row = 0; row < rows.rowCount(); ++row)
        if (const TReportData* report = from.Find(rows.value(row, 1).toInt())) AddReport(FindGroupNode(rows.value(row, 0)), *report);
}

void ReportTree::RemoveEmptyGroups() {
    // The list is taken before anything is deleted. Going backwards, a folder that holds nothing
    // but an empty folder has lost its child by the time it is looked at, so it goes as well.
    const QList<QTreeWidgetItem*> folders = all(FolderItem);
    for (auto folder = folders.rbegin(); folder != folders.rend(); ++folder) // the inner ones come first
        if ((*folder)->childCount() == 0) delete *folder;
}

void ReportTree::mark(int report, bool isFavorite) {
    for (QTreeWidgetItem* node : nodesOf(report)) node->setIcon(0, reportIcon(isFavorite ? "favorite" : "report"));
}

// Enter opens or closes the current folder and is not passed on to QTreeWidget. While a name is
// being edited, the key goes through.
void ReportTree::keyPressEvent(QKeyEvent* event) {
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (!isEnter || state() == EditingState) return QTreeWidget::keyPressEvent(event); // it ends the typing of a name
    if (QTreeWidgetItem* item = currentItem()) item->setExpanded(!item->isExpanded());
}
