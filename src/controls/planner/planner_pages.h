// A record's calendar: a small month at the left, the day, the week and the month as pages beside it.
#pragma once

#include "controls/planner/planner_days.h"
#include "controls/planner/planner_legend.h"
#include "controls/planner/planner_month.h"
#include "controls/planner/planner_month_index.h"

#include <array>

class QLabel;
class QTabWidget;
class QVBoxLayout;

class PlannerPages : public QWidget {
    Q_OBJECT

public:
    enum Page { Daily, Weekly, Monthly };

    explicit PlannerPages(QWidget* parent = nullptr);

    PlannerMonthIndex& index() { return *m_index; }
    PlannerDays& day() { return *m_day; }
    PlannerDays& week() { return *m_week; }
    PlannerMonth& month() { return *m_month; }
    std::array<PlannerView*, 3> views() const { return {m_day, m_week, m_month}; }

    Page page() const;
    void setPage(Page page);
    PlannerView& shown(); // the view of the open page
    QDate date() const { return m_index->date(); }
    void setDate(QDate day); // moves all views, and asks for items

    // The buttons that go from item to item in the month: "available" gives "Next available day".
    void setItemName(const QString& name) { m_jumps->setItemName(name); }
    template <class ColorOrMark>
    void addLegend(ColorOrMark of, const QString& text) {
        m_legend->add(of, text);
        m_legend->show();
    }
    QVBoxLayout& side() { return *m_side; } // below the small month, for the screen's own controls

Q_SIGNALS:
    void itemsWanted(); // another date or page is open: give shown() its items

private:
    void follow(PlannerView& view);
    void showDate(QDate day);

    PlannerMonthIndex* m_index;
    PlannerDays *m_day, *m_week;
    PlannerMonth* m_month;
    QTabWidget* m_pages;
    QLabel* m_date;
    QVBoxLayout* m_side;
    PlannerLegend* m_legend;
    PlannerJumps* m_jumps;
};
