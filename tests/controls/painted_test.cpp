#include "controls/painted.h"

#include "controls/dates/year_calendar.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/field.h"
#include "controls/fields/label.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "controls/planner/planner_days.h"
#include "controls/planner/planner_month.h"
#include "core/paths.h"
#include "support/files.h"

#include <QApplication>
#include <QScrollBar>
#include <QTableView>
#include <QTemporaryDir>
#include <QTest>
#include <gtest/gtest.h>

namespace {

PlannerItem item(const char* caption, const QDateTime& start, int minutes, const char* text = "") {
    return {.key = caption, .start = start, .end = start.addSecs(minutes * 60), .caption = caption, .text = text};
}

QDateTime june(int day, int hour, int minute = 0, int year = 2041) { return QDateTime(QDate(year, 6, day), QTime(hour, minute)); }

PlannerItem places(int day, PlannerMark mark, int assigned, int needed, int year = 2041) {
    PlannerItem shift = item("Filled", june(day, 8, 0, year), 8 * 60);
    shift.setMark(mark);
    shift.wholeDay = true;
    shift.assigned = assigned;
    shift.needed = needed;
    return shift;
}

} // namespace

// The days of the calendars are far away, so that today is none of them.
TEST(Painted, IsWhatOneSees) {
    const QTemporaryDir folder;
    SetForcedPath(folder.path());
    applyHouseStyle(*qApp);
    QCursor::setPos(799, 799); // on none of them
    QString all;
    const auto paint = [&all](const char* what, QWidget& widget) { all += QString("== %1\n").arg(what) + Painted(widget).text(); };

    PlannerItem visit = item("Visit", june(17, 8), 120, "Acme & Co<br><a href=\"Order:1\">by car</a>"),
                free = item("", june(18, 9), 60, "free");
    visit.setMark(PlannerMark::Short);
    free.color = Qt::white;
    PlannerItem night = item("Night", june(19, 22), 240, "on");
    night.accent = Qt::red;
    std::vector<PlannerItem> items{visit, free, night, item("Call", june(17, 11), 15), item("Long", june(20, 3), 600, "since three")};
    for (int i = 0; i < 8; ++i) items.push_back(item("Ann", june(21, 9), i ? 60 : 120, "Wu"));
    PlannerDays week(PlannerDays::OneWeek), day(PlannerDays::OneDay);
    for (PlannerDays* planner : {&week, &day}) {
        planner->resize(900, 400);
        planner->setDate({2041, 6, 17});
        planner->show();
        planner->setItems(items);
        planner->scrollTo(QTime(7, 0));
    }
    paint("Week", *week.viewport());
    week.selectItem(1);
    week.resize(450, 300);
    paint("Narrow week with a chosen item", *week.viewport());
    paint("Day", *day.viewport());

    PlannerMonth month;
    month.resize(900, 500);
    month.setDate({2041, 6, 17});
    month.show();
    for (const PlannerItem& shift :
         {places(10, PlannerMark::Short, 2, 5), places(11, PlannerMark::Filled, 3, 3), places(12, PlannerMark::Short, 10, 80)})
        items.push_back(shift);
    month.setItems(items);
    paint("Month", *month.viewport());
    month.setDate({2021, 6, 17});
    month.setItems({places(17, PlannerMark::Filled, 1, 1, 2021)});
    paint("Month that is over", *month.viewport());

    TYearCalendar range;
    range.resize(600, 520);
    range.SetYears(2030, 2050);
    range.SetRange({2041, 6, 27}, {2041, 7, 2});
    paint("Range of days", range);

    TQORGridSQL list("GALLERY");
    list.SetRows(ResultSet::ofTexts({"Select", "Name", "City", "Phone", "Pay Rate", "Last Contact"},
                                    {{"1", "Anna", "Troy", "", "9.50", "01/02/2020"},
                                     {"0", "Bert", "A city with quite a long name", "", "12.00", "06/17/2041"},
                                     {"NOCHECK", "Carl", "", "", "8.00", ""}}));
    list.SetRowColour([](int row) { return row == 2 ? QColor(Qt::red) : QColor(); });
    list.resize(700, 200);
    list.show();
    list.activateWindow();
    list.RefreshSQL();
    list.view().setFocus();
    paint("List", list);
    list.SetColumnCaption("Last Contact", "Most recently spoken to by phone");
    list.SetQORSortOrder("5 DESC");
    list.setEnabled(false);
    list.resize(300, 200);
    list.view().horizontalScrollBar()->setValue(1000);
    paint("Narrow list, moved to its end", list);

    TQORGridSQL slip("GALLERY_SLIP");
    slip.typed<TQORNumEdit>("Pay Units", [](int row) { return row != 2; }).decimals(2);
    for (const char* code : {"REG", "BON"}) {
        slip.AddBlankRow();
        for (const auto& [column, text] :
             {std::pair{"Pay Code", code}, {"Pay Units", "8.00"}, {"Pay Rate", "0.00"}, {"Pay Extended", "1,200.50"}})
            slip.SetCellText(column, text);
    }
    slip.SetTotals({"Pay Units", "Pay Extended"});
    slip.resize(700, 200);
    slip.show();
    paint("Typed list", slip);

    struct Form : QWidget, FormFields {
        Form() : FormFields(this) {}
    } form;
    const auto nothing = [] {};
    const std::pair<TQORPanel&, const char*> fields[] = {
        {form.field<TQORxEdit>("", "First Name").required(), "Ann"},
        {form.field<TQORxEdit>("", "Suffix").length(5).lookup(nothing), "Jr."},
        {form.field<TQORxEdit>("", "Title").pickedOnly().lookup(nothing).jump(nothing), "Dr."},
        {form.field<TQORxEdit>("", "Password").password(), "open"},
        {form.field<TQORCombo>("", "Size").items({"S - Small", "L - Large"}), "L"},
        {form.field<TQORCombo>("", "State").codes("CodeGeoState"), ""},
        {form.field<TQORNumEdit>("", "Rate").money(), "-12.5"},
        {form.field<TQORNumEdit>("", "Hours").decimals(1).readOnly(), "7.25"},
        {form.field<TQORxDate>("", "Start"), "6/1/2020"},
        {form.field<TQORDateTime>("", "Interview"), "6/1/2020 2:30 PM"},
        {form.field<TQORDateTime>("", "From").timeOnly(), "6/1/2020 2:30 PM"},
        {form.field<TQORxSSN>("", "SSN"), "123456789"},
        {form.field<TQORxPhone>("", "Phone"), "5550142111"},
        {form.field<TQORxFax>("", "Fax"), "5550142111"},
        {form.field<TQORMaskEdit>("", "Ext").mask(TQORMaskEdit::PhoneExt), "12"},
        {form.field<TQORMaskEdit>("", "Long Ext").mask(TQORMaskEdit::PhoneExt5), "12345"},
        {form.field<TQORMaskEdit>("", "Expires").monthYear(), "092031"},
        {form.field<TQORMaskEdit>("", "Signed").mask(TQORMaskEdit::MonthDayYear), "09012031"},
        {form.field<TQORMaskEdit>("", "Birthday").mask(TQORMaskEdit::MonthDay), "0704"},
        {form.field<TQORMaskEdit>("", "Break").mask(TQORMaskEdit::TimeField), "1230PM"},
        {form.field<TQORMaskEdit>("", "Federal ID").mask(TQORMaskEdit::FederalID), "123456789"},
        {form.field<TQORLinkEdit>("", "Web"), "example.com"},
        {form.field<TQORLinkEdit>("", "Mail").mail(), "ann@example.com"},
        {form.field<TQORLabel>("", "City"), "Troy"},
        {form.field<TQORCheckbox>("", "Active"), "1"},
        {form.field<TQORRadioButton>("", "Weekly").selects(2), "2"},
        {form.field<TQORxMemo>("", "Comment").length(200), "Two\nlines"}};
    form.arrange();
    form.resize(700, 600);
    form.show();
    for (const auto& [field, value] : fields) field.Load(value);
    fields[0].first.markMissing(true);
    paint("Fields", form);
    all += "== What they say and store\n";
    for (const auto& [field, value] : fields)
        all += field.GetLabel() + ": " + field.StatusMsg() + " | " + field.GetSQLText().simplified() + u'\n';
    SetForcedPath({});
    ExpectAsIn("controls/painted.txt", all);
}
