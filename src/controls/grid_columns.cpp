/*
 * Decides which columns of a grid are visible and how wide they are. show() applies the layout to
 * the view and the model, fitToTexts() measures the contents, and keepWidths() takes the view's
 * widths back into the layout. One elastic column fills the remaining room: elasticWidth_ holds
 * the width it wants, while the view holds the one it got, so both ways of setting widths end in
 * fitElastic().
 */
#include "controls/grid_columns.h"

#include "controls/grid_delegate.h"
#include "controls/grid_model.h"

#include <QScreen>
#include <QTableView>

static constexpr int margins = 2 * GridDelegate::margin;

// Room for the caption and for texts whose form the domain fixes.
int GridColumns::leastWidth(const GridColumn& column) const {
    QFont bold = view_.font();
    bold.setBold(true);
    const int caption = QFontMetrics(bold).horizontalAdvance(column.heading()) + 22;
    const char* text = "";
    // The samples stand for any text of that form; other domains need room for the caption only.
    switch (DomainNamed(column.domain)) {
    case Domain::Phone: text = "(888) 888-8888"; break;
    case Domain::PhoneExt: text = "(888) 888-8888 x888"; break;
    case Domain::SSN: text = "888-88-8888"; break;
    case Domain::HideTime: text = "88/88/8888"; break;
    default: break;
    }
    return std::max(caption, view_.fontMetrics().horizontalAdvance(QLatin1String(text)) + 2) + margins;
}

void GridColumns::show(bool timeSheetColumns) {
    for (int i = 0; i < layout_.columns.size(); ++i) {
        const GridColumn& column = layout_.columns[i];
        const bool hidden = column.isHidden() || (!timeSheetColumns && column.domain.startsWith(QLatin1String("TB")));
        view_.setColumnHidden(i, hidden);
        if (!hidden && column.width > 0) // what the program sets has room for what is certain
            view_.setColumnWidth(i, layout_.isUsers ? column.width : std::max(column.width, leastWidth(column)));
    }
    // Only now, since elastic() asks the view which columns are hidden.
    if (const int elastic = this->elastic(); elastic >= 0) {
        elasticWidth_ = layout_.columns[elastic].width;
        // Changed before the layout goes to the model.
        if (!layout_.columns[elastic].isCheckBox()) layout_.columns[elastic].align = GridColumn::Left;
    }
    model_.setLayout(layout_);
    fitElastic();
}

int GridColumns::elastic() const {
    // Prefers the last visible column that isn't aligned right. If all are, it is the last visible
    // one; with none visible, -1.
    int last = int(layout_.columns.size()) - 1;
    while (last >= 0 && view_.isColumnHidden(last)) --last;
    for (int column = last; column >= 0; --column)
        if (!view_.isColumnHidden(column) && layout_.columns[column].align != GridColumn::Right) return column;
    return last;
}

int GridColumns::width() const {
    int width = 0;
    for (int i = 0; i < layout_.columns.size(); ++i) width += view_.columnWidth(i); // 0 when hidden
    return width;
}

// It gives some of its own room before a scroll bar is needed.
void GridColumns::fitElastic() {
    const int elastic = this->elastic();
    if (elastic < 0) return;
    // What the other columns leave over; it may be negative.
    const int room = view_.viewport()->width() - (width() - view_.columnWidth(elastic));
    const int wanted = std::max(elasticWidth_, leastWidth(layout_.columns[elastic]));
    // Takes the room if that is at least 60 percent of what it wants. Wanting 200, it shrinks to
    // 130, but at 110 it stays at 200 and the view has to scroll.
    view_.setColumnWidth(elastic, room * 10 >= wanted * 6 ? room : wanted);
}

void GridColumns::fitToTexts() {
    const QFontMetrics metrics(view_.font());
    // Measures 500 rows at most, and no column gets more than a third of the screen.
    const int most = view_.screen()->size().width() / 3, rows = std::min(model_.rowCount(), 500);
    for (int column = 0; column < layout_.columns.size(); ++column) {
        // A width that is already set stands, unless the layout asks for automatic sizes.
        if (view_.isColumnHidden(column) || (!layout_.autoSize && layout_.columns[column].width > 0)) continue;
        // Without margins, to compare with bare texts; they are added again after the loop.
        int width = leastWidth(layout_.columns[column]) - margins;
        qsizetype longest = 0;
        for (int row = 0; row < rows; ++row) {
            const QString text = model_.text(row, column);
            // With a longest text of 20 characters, those under 16 aren't measured.
            if (text.size() * 10 < longest * 8) continue; // certainly narrower
            longest = std::max(longest, text.size());
            width = std::max(width, metrics.horizontalAdvance(text));
        }
        width = std::min(width + margins, most);
        if (column == elastic())
            elasticWidth_ = width;
        else
            view_.setColumnWidth(column, width);
    }
    fitElastic();
}

void GridColumns::keepWidths() {
    const int elastic = this->elastic();
    for (int i = 0; i < layout_.columns.size(); ++i)
        if (i != elastic && !view_.isColumnHidden(i)) layout_.columns[i].width = view_.columnWidth(i);
}
