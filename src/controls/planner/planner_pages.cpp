#include "controls/planner/planner_pages.h"

#include "controls/house_style.h"
#include "core/handler.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QLocale>
#include <QPainter>
#include <QPushButton>
#include <QTabWidget>
#include <QToolButton>

namespace {

struct JumpButton {
    PlannerMonth::Jump to;
    const char *icon, *hint, *keys;
};
constexpr JumpButton jumps[] = {{PlannerMonth::Jump::First, "first", "First %1 day", ""},
                                {PlannerMonth::Jump::Previous, "left", "Previous %1 day", "Alt+P"},
                                {PlannerMonth::Jump::Next, "right", "Next %1 day", "Alt+N"},
                                {PlannerMonth::Jump::Last, "last", "Last %1 day", ""}};

} // namespace

PlannerPages::PlannerPages(QWidget* parent) : QWidget(parent) {
    m_index = new PlannerMonthIndex;
    m_index->setObjectName("PlannerMonthIndex");
    m_day = new PlannerDays(PlannerDays::OneDay);
    m_week = new PlannerDays(PlannerDays::OneWeek);
    m_month = new PlannerMonth;
    m_date = new QLabel;
    m_date->setObjectName("pcdatelabel");
    m_date->setStyleSheet("font-weight: bold; color: " + house::blue.name());
    auto* today = new QPushButton("&Today");
    today->setObjectName("btnToday");
    today->setToolTip("Go to today");

    m_pages = new QTabWidget;
    m_pages->setObjectName("pcCalendar");
    m_pages->addTab(m_day, "Daily");
    m_pages->addTab(m_week, "Weekly");
    m_pages->addTab(m_month, "Monthly");

    auto* corner = new QWidget;
    auto* cornerLine = new QHBoxLayout(corner);
    cornerLine->setContentsMargins(0, 0, 0, 2);
    cornerLine->setSpacing(2);
    cornerLine->addStrut(house::rowHeight); // the date stays in its place when the buttons go
    cornerLine->addStretch();
    cornerLine->addWidget(m_date);
    cornerLine->addSpacing(house::columnGap);
    for (const JumpButton& jump : jumps) {
        auto* button = new QToolButton;
        button->setIcon(houseIcon(jump.icon));
        button->setShortcut(QKeySequence(jump.keys));
        button->setFixedHeight(house::rowHeight);
        cornerLine->addWidget(button);
        m_jumps.push_back(button);
        connect(button, &QToolButton::clicked, this, handler([this, to = jump.to] {
                    if (m_month->jump(to)) setDate(m_month->date());
                }));
    }
    m_pages->setCornerWidget(corner);
    setItemName("scheduled");

    m_side = new QVBoxLayout;
    m_legend = new QVBoxLayout;
    m_legendTitle = new QLabel("Color Legend");
    m_legendTitle->setStyleSheet("color: " + house::blue.name());
    m_legendTitle->hide();
    auto* left = new QVBoxLayout;
    left->setSpacing(house::columnGap);
    left->addWidget(m_index);
    left->addWidget(today, 0, Qt::AlignHCenter);
    m_legend->addWidget(m_legendTitle);
    left->addLayout(m_legend);
    left->addLayout(m_side);
    left->addStretch();
    auto* line = new QHBoxLayout(this);
    line->setContentsMargins(0, 0, 0, 0);
    line->setSpacing(house::columnGap);
    line->addLayout(left);
    line->addWidget(m_pages, 1);

    const auto move = [this](QDate day) { runHandler([&] { setDate(day); }); };
    connect(m_index, &PlannerMonthIndex::daySelected, this, move);
    connect(m_index, &PlannerMonthIndex::monthChanged, this, move);
    connect(today, &QPushButton::clicked, this, [move] { move(QDate::currentDate()); });
    connect(m_pages, &QTabWidget::currentChanged, this, [this, move] {
        for (QToolButton* button : m_jumps) button->setVisible(page() == Monthly);
        move(date());
    });
    for (PlannerView* view :
         {static_cast<PlannerView*>(m_day), static_cast<PlannerView*>(m_week), static_cast<PlannerView*>(m_month)})
        follow(*view);
    m_pages->setCurrentWidget(m_month);
}

// What the user picks in a view shows in the small month; a double click on a day opens it.
void PlannerPages::follow(PlannerView& view) {
    connect(&view, &PlannerView::browsed, this, [this](QDate day) { runHandler([&] { setDate(day); }); });
    connect(&view, &PlannerView::timeSelected, this, [this](const QDateTime& time) { showDate(time.date()); });
    connect(&view, &PlannerView::itemSelected, this,
            [this](const PlannerItem& item) { showDate(item.start.date()); });
    if (&view != m_day)
        connect(&view, &PlannerView::timeActivated, this, [this](const QDateTime& time) {
            showDate(time.date());
            setPage(Daily);
        });
}

PlannerPages::Page PlannerPages::page() const { return Page(m_pages->currentIndex()); }

void PlannerPages::setPage(Page page) { m_pages->setCurrentIndex(page); }

PlannerView& PlannerPages::shown() { return static_cast<PlannerView&>(*m_pages->currentWidget()); }

void PlannerPages::showDate(QDate day) {
    m_index->setDate(day);
    const char* format = page() == Monthly ? "MMM d, yyyy" : "dddd, MMMM d, yyyy"; // there the buttons need the room
    m_date->setText(QLocale(QLocale::English, QLocale::UnitedStates).toString(day, format));
}

void PlannerPages::setDate(QDate day) {
    if (!day.isValid()) return;
    showDate(day);
    m_day->setDate(day);
    m_week->setDate(day);
    m_month->setDate(day);
    Q_EMIT itemsWanted();
}

void PlannerPages::setItemName(const QString& name) {
    for (size_t i = 0; i < m_jumps.size(); ++i) {
        const QString keys = *jumps[i].keys ? QString(" (%1)").arg(jumps[i].keys) : QString();
        m_jumps[i]->setToolTip(QString(jumps[i].hint).arg(name) + keys);
    }
}

void PlannerPages::addLegend(const QColor& color, const QString& text) {
    QPixmap swatch(14, 14);
    swatch.fill(color);
    auto* picture = new QLabel;
    picture->setPixmap(swatch);
    auto* line = new QHBoxLayout;
    line->setSpacing(house::rowGap);
    line->addWidget(picture);
    line->addWidget(new QLabel(text), 1);
    m_legend->addLayout(line);
    m_legendTitle->show();
}

#include "moc_planner_pages.cpp"
