/*
 * Builds the key to a planner's colours and the row of buttons that move it to today or to another
 * day with items. Legend entries are painted with the planner's own drawBox(), so they look like
 * the items they explain. The jump buttons change the planner first and then emit jumped() with
 * the date it has reached.
 */
#include "controls/planner/planner_legend.h"

#include "controls/house_style.h"
#include "controls/planner/planner_look.h"
#include "controls/planner/planner_view.h"
#include "controls/widgets/wrapping_box.h"
#include "core/handler.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPainter>
#include <QPushButton>
#include <QToolButton>

namespace {

struct JumpButton {
    PlannerView::Jump to;
    const char *icon, *hint, *keys;
};
// setItemName() pairs this table with m_buttons by index, and puts the kind of item in place of
// %1.
constexpr JumpButton jumps[] = {{PlannerView::Jump::First, "first", "First %1 day", ""},
                                {PlannerView::Jump::Previous, "left", "Previous %1 day", "Alt+P"},
                                {PlannerView::Jump::Next, "right", "Next %1 day", "Alt+N"},
                                {PlannerView::Jump::Last, "last", "Last %1 day", ""}};

class Swatch : public QWidget {
public:
    Swatch(const QColor& color, const QIcon& sign) : m_color(color), m_sign(sign) { setFixedSize(28, 18); }

protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        // A throwaway item that carries just the colour is enough for drawBox().
        PlannerItem item;
        item.color = m_color;
        planner::look::drawBox(painter, item, rect(), planner::look::Plain);
        m_sign.paint(&painter, rect().adjusted(6, 1, -2, -1));
    }

private:
    QColor m_color;
    QIcon m_sign;
};

} // namespace

PlannerLegend::PlannerLegend(Qt::Orientation direction, const QString& title) {
    m_entries = direction == Qt::Vertical ? new QVBoxLayout(this) : static_cast<QBoxLayout*>(new WrappingBox(this));
    m_entries->setContentsMargins(0, 0, 0, 0);
    m_entries->setSpacing(direction == Qt::Vertical ? house::rowGap : house::columnGap);
    auto* head = new QLabel(title);
    head->setStyleSheet("color: " + house::blue.name());
    m_entries->addWidget(head);
    // The stretch holds the entries to the left and has to remain the last element.
    if (direction == Qt::Horizontal) m_entries->addStretch();
}

void PlannerLegend::add(PlannerMark mark, const QString& text) {
    const planner::MarkLook& look = planner::lookOf(mark);
    add(look.color, text, houseIcon(look.sign));
}

void PlannerLegend::add(const QColor& color, const QString& text, const QIcon& sign) {
    auto* entry = new QHBoxLayout;
    entry->setSpacing(house::rowGap);
    entry->addWidget(new Swatch(color, sign));
    // In a row the new entry goes before the closing stretch: with title and stretch the count is
    // 2, so it is inserted at 1. In a column there is no stretch and it goes to the end; its label
    // takes the spare width, which keeps the swatches in line.
    const bool row = m_entries->direction() == QBoxLayout::LeftToRight;
    entry->addWidget(new QLabel(text), row ? 0 : 1);
    m_entries->insertLayout(m_entries->count() - (row ? 1 : 0), entry);
}

// The handlers keep a reference to the planner, so it must exist as long as the buttons can be
// clicked.
PlannerJumps::PlannerJumps(PlannerView& planner, bool withToday) {
    auto* line = new QHBoxLayout(this);
    line->setContentsMargins(0, 0, 0, 0);
    line->setSpacing(2);
    if (withToday) {
        auto* today = new QPushButton("&Today");
        // In a dialog, Enter would otherwise press this button when it has the focus.
        today->setAutoDefault(false);
        today->setToolTip("Go to today");
        line->addWidget(today);
        line->addSpacing(house::rowGap);
        connect(today, &QPushButton::clicked, this, handler([this, &planner] {
                    planner.setDate(QDate::currentDate());
                    Q_EMIT jumped(planner.date());
                }));
    }
    for (const JumpButton& jump : jumps) {
        auto* button = new QToolButton;
        button->setIcon(houseIcon(jump.icon));
        button->setShortcut(QKeySequence(jump.keys));
        button->setFixedHeight(house::rowHeight);
        line->addWidget(button);
        m_buttons.push_back(button);
        connect(button, &QToolButton::clicked, this, handler([this, &planner, to = jump.to] {
                    // No signal if jump() reports false, so listeners aren't told of a move that
                    // didn't happen.
                    if (planner.jump(to)) Q_EMIT jumped(planner.date());
                }));
    }
    // Comes after the loop, as it sets the tool tips of the buttons created there.
    setItemName("scheduled");
}

void PlannerJumps::setItemName(const QString& name) {
    for (size_t i = 0; i < m_buttons.size(); ++i) {
        // An empty string of keys leaves out the brackets. The second button reads "Previous
        // scheduled day (Alt+P)", the first just "First scheduled day".
        const QString keys = *jumps[i].keys ? QString(" (%1)").arg(jumps[i].keys) : QString();
        m_buttons[i]->setToolTip(QString(jumps[i].hint).arg(name) + keys);
    }
}
