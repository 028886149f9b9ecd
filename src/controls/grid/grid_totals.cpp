/*
 * Paints a sum under chosen columns of a grid, aligned with the view's column positions. Nothing
 * is cached: changes of the model, a column's width or the horizontal scroll position only ask for
 * a repaint, and paintEvent() adds up the rows again through total().
 */
#include "controls/grid/grid_totals.h"

#include "controls/grid/grid_delegate.h"
#include "controls/grid/grid_model.h"
#include "controls/house_style.h"
#include "core/money.h"

#include <QHeaderView>
#include <QPainter>
#include <QScrollBar>
#include <QTableView>

GridTotals::GridTotals(QTableView& view, GridModel& model) : view_(view), model_(model) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    const auto show = [this] { update(); };
    connect(&model, &GridModel::dataChanged, this, show);
    connect(&model, &GridModel::modelReset, this, show);
    connect(&model, &GridModel::rowsInserted, this, show);
    connect(&model, &GridModel::rowsRemoved, this, show);
    connect(view.horizontalHeader(), &QHeaderView::sectionResized, this, show);
    connect(view.horizontalScrollBar(), &QScrollBar::valueChanged, this, show);
}

void GridTotals::add(const QList<int>& columns, const std::function<bool(int row)>& counts) {
    // An empty function means that every row counts. Adding a column again replaces its function.
    for (int column : columns) columns_[column] = counts;
    update();
}

QString GridTotals::total(int column) const {
    // at() throws for a column that was not added.
    const auto& counts = columns_.at(column);
    Currency sum;
    bool whole = true;
    for (int row = 0; row < model_.rowCount(); ++row) {
        const QString text = model_.text(row, column);
        // Looks at every row, also at those that don't count, so one text with a point keeps the
        // decimals of the sum.
        whole = whole && !text.contains(u'.');
        // The function is asked about rows from 1, the model from 0.
        if (!counts || counts(row + 1)) sum += QORStrToCurr(text);
    }
    if (DomainNamed(model_.column(column).domain) == Domain::Money) return DomainFormat(Domain::Money, FixedText(sum, false));
    const QString text = FixedText(sum);
    // Cuts the point and two decimals: "12.00" becomes "12".
    return whole ? text.chopped(3) : text;
}

void GridTotals::paintEvent(QPaintEvent*) {
    if (model_.rowCount() == 0) return;
    QPainter painter(this);
    QFont bold = font();
    bold.setBold(true);
    bold.setPixelSize(QFontInfo(bold).pixelSize() + 2);
    painter.setFont(bold);
    painter.setPen(house::text);
    for (const auto& [column, counts] : columns_) {
        const int left = view_.columnViewportPosition(column), width = view_.columnWidth(column);
        // Begins 40 pixels left of the column, so a long sum grows to the left while its right
        // edge stays in line with the cells.
        const QRect place = QRect(left, 0, width, height()).adjusted(-40, 0, -GridDelegate::margin, 0); // may be wider
        painter.drawText(place, int(Qt::AlignRight | Qt::AlignVCenter), total(column));
    }
}
