#pragma once

#include "controls/grid/grid_layout.h"
#include "database/result_set.h"

#include <QAbstractTableModel>
#include <QMultiHash>
#include <unordered_map>

// The rows of a list, straight from the result set: texts are decoded and formatted when somebody looks at them.
// Rows and columns count from 0. What screens change (ticks, values, rows) lies over the result.
class GridModel : public QAbstractTableModel {
public:
    using QAbstractTableModel::QAbstractTableModel;

    void setRows(ResultSet rows, const GridLayout& layout, const QList<int>& sortedBy = {});
    void setLayout(const GridLayout& layout); // captions and domains, over the same rows

    const GridColumn& column(int column) const { return columns_[column]; }
    QString text(int row, int column) const; // as shown, trimmed
    void setText(int row, int column, const QString& text);
    int addRow();                                              // an empty one at the end
    void replaceRow(int row, const ResultSet& rows, int from); // ticks stay
    void removeRow(int row);

    // What tells a row apart from the others, to find it again after a refresh.
    QByteArray identity(int row, const QList<int>& columns) const; // no columns: all
    int findIdentity(const QByteArray& identity, const QList<int>& columns) const;

    // What the user has ticked, by the rows' keys.
    using Ticks = QMultiHash<QByteArray, std::pair<int, QString>>;
    Ticks ticks(const QList<int>& key) const;
    void setTicks(const Ticks& ticks, const QList<int>& key);

    int rowCount(const QModelIndex& parent = {}) const override;
    int columnCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    qsizetype memory() const;

private:
    void takeColumns(const GridLayout& layout);
    QString shown(const ResultSet& rows, int row, int column) const;
    void ownOrder();
    void settleOrder(const QList<int>& sortedBy);
    static quint64 cell(int source, int column) { return quint64(quint32(source)) << 32 | quint32(column); }

    ResultSet rows_;
    QList<GridColumn> columns_;
    std::vector<Domain> domains_;
    std::vector<int> order_; // only once rows were added (negative) or removed
    bool ordered_ = false;
    int added_ = 0;
    std::unordered_map<quint64, QString> changed_;
};
