/*
 * Decides which columns of a table view are seen and shares its width among them. show() starts a
 * layout afresh and measure() adds the widths of the texts once there are rows; both end in fit(),
 * which can also run alone when only the room changes. They share texts_, which show() has to size
 * before fit() does anything. Whether a column is seen is asked of the view, so hiding comes
 * before the reckoning.
 */
#include "controls/grid/grid_columns.h"

#include "controls/grid/grid_delegate.h"
#include "controls/grid/grid_header.h"
#include "controls/grid/grid_model.h"
#include "controls/text_widths.h"

#include <QHeaderView>
#include <QScopedValueRollback>
#include <QScreen>
#include <QTableView>

#include <algorithm>
#include <utility>

static constexpr int margins = 2 * GridDelegate::margin;

void GridColumns::show(bool timeSheetColumns) {
    texts_ = QList<int>(layout_.columns.size(), 0);
    measured_ = false;
    for (int i = 0; i < layout_.columns.size(); ++i) {
        const GridColumn& column = layout_.columns[i];
        view_.setColumnHidden(i, column.isHidden() || (!timeSheetColumns && column.domain.startsWith("TB")));
        const char* text = ""; // whose form the domain fixes
        switch (DomainNamed(column.domain)) {
        case Domain::Phone: text = "(888) 888-8888"; break;
        case Domain::PhoneExt: text = "(888) 888-8888 x888"; break;
        case Domain::SSN: text = "888-88-8888"; break;
        case Domain::HideTime: text = "88/88/8888"; break;
        default: continue;
        }
        texts_[i] = view_.fontMetrics().horizontalAdvance(QLatin1String(text)) + 2;
    }
    if (const int elastic = this->elastic(); elastic >= 0 && !layout_.columns[elastic].isCheckBox())
        layout_.columns[elastic].align = GridColumn::Left;
    model_.setLayout(layout_);
    fit();
}

void GridColumns::measure() {
    TextWidths width(view_.font());
    // 1000 rows give a step of 5, 399 still a step of 1; without rows it stays 1 and the loop over
    // them doesn't run.
    const int rows = model_.rowCount(), step = std::max(1, rows / 200); // some 200 rows tell, from all over a long list
    // An empty list doesn't set it, and fit() then goes on giving the columns the widths of their
    // layout.
    measured_ |= rows > 0;
    for (int column = 0; column < layout_.columns.size(); ++column) {
        if (view_.isColumnHidden(column) || layout_.columns[column].isCheckBox()) continue;
        qsizetype longest = 0;
        for (int row = 0; row < rows; row += step) {
            const QString text = model_.text(row, column);
            // Fewer characters can still be wider, hence the leeway of a fifth: against a longest
            // text of 20 characters, 16 are measured and 15 are skipped.
            if (text.size() * 10 < longest * 8) continue; // certainly narrower
            longest = std::max(longest, text.size());
            texts_[column] = std::max(texts_[column], width(text) + 1);
        }
    }
    fit();
}

int GridColumns::elastic() const {
    int last = -1, text = -1;
    for (int i = 0; i < layout_.columns.size(); ++i) {
        if (view_.isColumnHidden(i)) continue;
        last = i;
        if (layout_.columns[i].align != GridColumn::Right && !layout_.columns[i].isCheckBox()) text = i;
    }
    return text < 0 ? last : text;
}

GridHeader& GridColumns::header() const { return static_cast<GridHeader&>(*view_.horizontalHeader()); }

int GridColumns::leastWidth(int column, bool folded) const {
    // One long text can't take the whole window: on a screen 1920 wide it counts for 640 at most,
    // 656 with the margins. The caption isn't limited.
    const int most = view_.screen()->size().width() / 3;
    return std::max(header().captionWidth(column, folded), std::min(texts_[column], most)) + margins;
}

int GridColumns::leastWidth(int column) const { return leastWidth(column, header().isFolded()); }

// Captions take two lines where that brings more columns into the window.
void GridColumns::fold(int room) {
    int one = 0, two = 0;
    for (int i = 0; i < layout_.columns.size(); ++i) {
        if (view_.isColumnHidden(i)) continue;
        one += leastWidth(i, false);
        two += leastWidth(i, true);
    }
    header().setFolded(one > room && two < one);
}

int GridColumns::wantedWidth(int column) const {
    return std::max(leastWidth(column), layout_.autoSize ? 0 : layout_.columns[column].width);
}

int GridColumns::width() const {
    int width = 0;
    for (int i = 0; i < layout_.columns.size(); ++i)
        if (!view_.isColumnHidden(i)) width += wantedWidth(i);
    return width;
}

void GridColumns::fit() {
    const int elastic = this->elastic();
    // A resize that comes before show() finds texts_ empty, and leastWidth() would read past its
    // end.
    if (elastic < 0 || texts_.size() != layout_.columns.size()) return;
    const QScopedValueRollback fitting(fitting_, true);
    // Has to come first, since leastWidth(), and with it width(), depends on whether the captions
    // are folded.
    fold(view_.viewport()->width());
    const int room = view_.viewport()->width(), wanted = width();
    int least = 0, others = 0;
    QList<int> shown;
    for (int i = 0; i < layout_.columns.size(); ++i) {
        if (view_.isColumnHidden(i)) continue;
        least += leastWidth(i);
        shown.append(i);
    }
    for (int i : std::as_const(shown)) {
        if (i == elastic) continue;
        // With room 500, least 400 and wanted 600, a column of 100 that would like 180 gets 80 *
        // 100 / 200 = 40 more. The divisor can't be 0 there, as this column's own wish is part of
        // it.
        int width = leastWidth(i);
        if (layout_.isUsers && !layout_.autoSize)
            width = layout_.columns[i].width;
        else if (const int more = wantedWidth(i) - width; more > 0 && room > least) // a share of what is left
            width += int(qint64(more) * std::min(room - least, wanted - least) / (wanted - least));
        else if (!measured_) // the texts are still to come
            width += more;
        view_.setColumnWidth(i, width);
        others += width;
    }
    const int rest = room - others, own = leastWidth(elastic), missing = own - rest;
    if (missing > 0 && shown.size() > 1 && !layout_.isUsers) {
        // The two widest columns give up to a third before a scroll bar is needed, and stay alike.
        view_.setColumnWidth(elastic, own);
        std::partial_sort(shown.begin(), shown.begin() + 2, shown.end(),
                          [this](int a, int b) { return view_.columnWidth(a) > view_.columnWidth(b); });
        const int widest = view_.columnWidth(shown[0]), next = view_.columnWidth(shown[1]), left = widest + next - missing;
        // Widest 300, next 200, missing 80: 420 are left, the second keeps 200 and the widest
        // falls to 220. Missing 120 would leave 190 each, less than two thirds of 300, so neither
        // is narrowed and the view scrolls.
        const int second = std::min(next, left / 2);
        if ((left - second) * 3 < widest * 2) return;
        view_.setColumnWidth(shown[1], second);
        return view_.setColumnWidth(shown[0], left - second);
    }
    // The rest can be too small here only with widths of the user or with a single column: an own
    // width of 200 is squeezed down to 120 at most; with less room it stays 200 and the view
    // scrolls.
    view_.setColumnWidth(elastic, rest * 10 >= own * 6 ? rest : own);
}

bool GridColumns::widenNext(int column, int by) {
    const QHeaderView* header = view_.horizontalHeader();
    if (header->length() + by > view_.viewport()->width()) return false;
    do ++column;
    while (column < layout_.columns.size() && view_.isColumnHidden(column));
    if (column == layout_.columns.size()) return false;
    const QScopedValueRollback fitting(fitting_, true);
    view_.setColumnWidth(column, std::max(header->minimumSectionSize(), view_.columnWidth(column) + by));
    return true;
}

void GridColumns::keepWidths() {
    const int elastic = this->elastic();
    // The elastic width is only what the present window left over, and hidden columns keep the
    // width they had.
    for (int i = 0; i < layout_.columns.size(); ++i)
        if (i != elastic && !view_.isColumnHidden(i)) layout_.columns[i].width = view_.columnWidth(i);
    layout_.isUsers = true;
}
