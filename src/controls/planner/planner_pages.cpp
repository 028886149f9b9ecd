/*
 * Keeps the small month, the three views and the date label on one day. setDate() is the full
 * path: it moves them all and then asks for items. showDate() changes only the small month and the
 * label, which is enough when the user picks something within a view. The small month holds the
 * date that date() returns, and opening another page sends that date through setDate(), so the new
 * page catches up.
 */
#include "controls/planner/planner_pages.h"

#include "controls/house_style.h"
#include "core/handler.h"
#include "core/house_locale.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QTabWidget>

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
    // The tabs must stand in the order of the enum Page, since page() and setPage() use the index
    // as its value.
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
    m_jumps = new PlannerJumps(*m_month, false);
    cornerLine->addWidget(m_jumps);
    connect(m_jumps, &PlannerJumps::jumped, this, handler([this] { setDate(m_month->date()); }));
    m_pages->setCornerWidget(corner);

    m_side = new QVBoxLayout;
    m_legend = new PlannerLegend(Qt::Vertical, "Color Legend");
    m_legend->hide(); // until there is something in it
    auto* left = new QVBoxLayout;
    left->setSpacing(house::columnGap);
    left->addWidget(m_index);
    left->addWidget(today, 0, Qt::AlignHCenter);
    left->addWidget(m_legend);
    left->addLayout(m_side);
    left->addStretch();
    auto* line = new QHBoxLayout(this);
    line->setContentsMargins(0, 0, 0, 0);
    line->setSpacing(house::columnGap);
    line->addLayout(left);
    line->addWidget(m_pages, 1);

    const auto move = [this](QDate day) { runHandler([&] { setDate(day); }); };
    connect(m_index, &PlannerMonthIndex::daySelected, this, move);
    connect(today, &QPushButton::clicked, this, [move] { move(QDate::currentDate()); });
    // Connected after the tabs are added, as the first tab already changes the current page.
    connect(m_pages, &QTabWidget::currentChanged, this, [this, move] {
        m_jumps->setVisible(page() == Monthly);
        move(date());
    });
    for (PlannerView* view : views()) follow(*view);
    // This changes the page and so runs setDate() once, before an owner can connect to
    // itemsWanted(). A later setDate() asks again, even for the same day.
    m_pages->setCurrentWidget(m_month);
}

// What the user picks in a view shows in the small month; a double click on a day opens it.
void PlannerPages::follow(PlannerView& view) {
    connect(&view, &PlannerView::browsed, this, [this](QDate day) { runHandler([&] { setDate(day); }); });
    connect(&view, &PlannerView::timeSelected, this, [this](const QDateTime& time) { showDate(time.date()); });
    connect(&view, &PlannerView::itemSelected, this, [this](const PlannerItem& item) { showDate(item.start.date()); });
    // setPage() takes over the day in the small month, so timeSelected has to have set it before.
    if (&view != m_day) connect(&view, &PlannerView::timeActivated, this, [this] { setPage(Daily); }); // of the day that it was chosen for
}

PlannerPages::Page PlannerPages::page() const { return Page(m_pages->currentIndex()); }

void PlannerPages::setPage(Page page) { m_pages->setCurrentIndex(page); }

// The cast holds as long as each tab is a PlannerView.
PlannerView& PlannerPages::shown() { return static_cast<PlannerView&>(*m_pages->currentWidget()); }

void PlannerPages::showDate(QDate day) {
    // The small month blocks its signals here, so daySelected doesn't lead back into setDate().
    m_index->setDate(day);
    const char* format = page() == Monthly ? "MMM d, yyyy" : "dddd, MMMM d, yyyy"; // there the buttons need the room
    m_date->setText(houseLocale.toString(day, format));
}

void PlannerPages::setDate(QDate day) {
    if (!day.isValid()) return;
    showDate(day);
    m_day->setDate(day);
    m_week->setDate(day);
    m_month->setDate(day);
    // Last, so that whoever answers finds date() and shown() on the new day.
    Q_EMIT itemsWanted();
}
