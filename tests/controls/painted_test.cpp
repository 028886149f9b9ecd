/*
 * Compares the look of the controls, written down by Painted, with stored texts. The first and the
 * third test give widgets, dialogs and menus fixed data and sizes, append a section for each to
 * one long text and hand it to ExpectAsIn at the end, so adding or moving a section changes the
 * text that is expected. The second test watches instead for the paint events that a change must
 * cause. All three set a forced path to a temporary folder and clear it again before they end.
 */
#include "controls/painted.h"

#include "controls/captions/screen_labels.h"
#include "controls/dates/calendar_dialog.h"
#include "controls/dates/quick_dates.h"
#include "controls/dates/range_dialog.h"
#include "controls/dates/year_calendar.h"
#include "controls/dialogs/code_pickers.h"
#include "controls/fields/check_box.h"
#include "controls/fields/check_list.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_range.h"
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
#include "controls/grid/grid_dialogs.h"
#include "controls/grid/grid_layout.h"
#include "controls/house_style.h"
#include "controls/planner/planner_days.h"
#include "controls/planner/planner_month.h"
#include "controls/planner/planner_pages.h"
#include "controls/session.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/paths.h"
#include "support/files.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QApplication>
#include <QClipboard>
#include <QLineEdit>
#include <QMenu>
#include <QMouseEvent>
#include <QPushButton>
#include <QScrollBar>
#include <QTableView>
#include <QTemporaryDir>
#include <QTest>
#include <gtest/gtest.h>

namespace {

// The caption serves as the key as well, so items with the same caption share one.
PlannerItem item(const char* caption, const QDateTime& start, int minutes, const char* text = "") {
    return {.key = caption, .start = start, .end = start.addSecs(minutes * 60), .caption = caption, .text = text};
}

// 17 June 2041 is a Monday, so the items on the days 17 to 21 fall into one week.
QDateTime june(int day, int hour, int minute = 0, int year = 2041) { return QDateTime(QDate(year, 6, day), QTime(hour, minute)); }

// The shift runs from 8:00 to 16:00 but is marked as lasting the whole day. Its caption is the
// same for every mark, so only the mark and the two counts tell one from another.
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
    // The path outlives the test while the folder is deleted with it, hence it is cleared at the
    // end.
    SetForcedPath(folder.path());
    // Set on the application before the first widget is made, so that all of them are painted in
    // the same style.
    applyHouseStyle(*qApp);
    QCursor::setPos(799, 799); // on none of them
    QString all;
    // Writes down the widget as it is at this moment; a later resize or selection only shows in
    // the sections that follow.
    const auto paint = [&all](const char* what, QWidget& widget) { all += QString("== %1\n").arg(what) + Painted(widget).text(); };

    // Breaks, an ampersand and a link: the text of an item may hold more than plain words.
    PlannerItem visit = item("Visit", june(17, 8), 120, "<br>Acme & Co<br><a href=\"Order:1\">by car</a>"),
                free = item("", june(18, 9), 60, "free");
    visit.setMark(PlannerMark::Short);
    free.color = Qt::white;
    // Begins at 22:00 and lasts four hours, so it runs past midnight into the next day.
    PlannerItem night = item("Night", june(19, 22), 240, "on");
    night.accent = Qt::red;
    // The lengths reach from 15 minutes to 10 hours. The longest begins at 3:00, above the 7:00
    // the view is scrolled to, and ends at 13:00 within the day.
    std::vector<PlannerItem> items{visit,
                                   free,
                                   night,
                                   item("Call", june(17, 11), 15),
                                   item("Long", june(20, 3), 600, "since three"),
                                   item("Chat", june(17, 12), 30, "a short one")};
    // Eight items begin at the same time and have to share one day. Only the first, where i is 0,
    // lasts 120 minutes, the others 60.
    for (int i = 0; i < 8; ++i) items.push_back(item("Ann", june(21, 9), i ? 60 : 120, "Wu"));
    PlannerDays week(PlannerDays::OneWeek), day(PlannerDays::OneDay);
    // Both planners get the same date and items, so their sections differ only by the kind of
    // view. Scrolling comes last, when nothing after it can move the view.
    for (PlannerDays* planner : {&week, &day}) {
        planner->resize(900, 400);
        planner->setDate({2041, 6, 17});
        planner->show();
        planner->setItems(items);
        planner->scrollTo(QTime(7, 0));
    }
    // The viewport is the part that holds the days; painting it leaves the scroll bars out.
    paint("Week", *week.viewport());
    week.selectItem(1);
    week.resize(450, 300);
    paint("Narrow week with a chosen item", *week.viewport());
    paint("Day", *day.viewport());
    day.resize(240, 200);
    paint("Narrow day", *day.viewport());

    PlannerMonth month;
    month.resize(900, 500);
    month.setDate({2041, 6, 17});
    month.show();
    // Added to the ordinary items, so that one month shows both kinds. The next section shows the
    // same three shifts alone and with more height.
    for (const PlannerItem& shift :
         {places(10, PlannerMark::Short, 2, 5), places(11, PlannerMark::Filled, 3, 3), places(12, PlannerMark::Short, 10, 80)})
        items.push_back(shift);
    month.setItems(items);
    paint("Month", *month.viewport());
    month.setItems({places(10, PlannerMark::Short, 2, 5), places(11, PlannerMark::Filled, 3, 3), places(12, PlannerMark::Short, 10, 80)});
    month.resize(900, 700);
    paint("Month with places", *month.viewport());
    month.resize(900, 500);
    // A year that lies in the past on whatever day the test runs. The shift needs the same year,
    // or it would fall into a June that isn't shown.
    month.setDate({2021, 6, 17});
    month.setItems({places(17, PlannerMark::Filled, 1, 1, 2021)});
    paint("Month that is over", *month.viewport());

    TYearCalendar range;
    range.resize(600, 520);
    range.SetYears(2030, 2050);
    // The range crosses the end of June, so the chosen days lie in two months.
    range.SetRange({2041, 6, 27}, {2041, 7, 2});
    paint("Range of days", range);

    TQORGridSQL list("GALLERY");
    // The rows cover the three values of Select, empty cells and a city too long for its column.
    // Names and order of the columns go with the layout GALLERY.
    list.SetRows(ResultSet::ofTexts({"Select", "Name", "City", "Phone", "Pay Rate", "Last Contact"},
                                    {{"1", "Anna", "Troy", "", "9.50", "01/02/2020"},
                                     {"0", "Bert", "A city with quite a long name", "", "12.00", "06/17/2041"},
                                     {"NOCHECK", "Carl", "", "", "8.00", ""}}));
    // Rows count from 0, so only Carl is red; the others get an invalid colour, which is none.
    list.SetRowColour([](int row) { return row == 2 ? QColor(Qt::red) : QColor(); });
    list.resize(700, 200);
    list.show();
    // The window has to be active before its view can really have the keyboard, which is painted
    // too.
    list.activateWindow();
    list.RefreshSQL();
    list.view().setFocus();
    paint("List", list);
    list.SetColumnCaption("Last Contact", "Most recently spoken to by phone");
    // Counted from 1, the fifth of the columns given above is Pay Rate.
    list.SetQORSortOrder("5 DESC");
    list.setEnabled(false);
    list.resize(300, 200);
    // More than the bar can reach; Qt cuts the value down to its maximum, which is the right end.
    list.view().horizontalScrollBar()->setValue(1000);
    paint("Narrow list, moved to its end", list);

    TQORGridSQL slip("GALLERY_SLIP");
    slip.typed<TQORNumEdit>("Pay Units", [](int row) { return row != 2; }).decimals(2);
    for (const char* code : {"REG", "BON"}) {
        // SetCellText names no row, so each row is filled right after it has been added.
        slip.AddBlankRow();
        for (const auto& [column, text] :
             {std::pair{"Pay Code", code}, {"Pay Units", "8.00"}, {"Pay Rate", "0.00"}, {"Pay Extended", "1,200.50"}})
            slip.SetCellText(column, text);
    }
    slip.SetTotals({"Pay Units", "Pay Extended"});
    slip.resize(700, 200);
    slip.show();
    paint("Typed list", slip);

    // QWidget stands first among the bases, so the widget exists when FormFields is handed its
    // address.
    struct Form : QWidget, FormFields {
        Form() : FormFields(this) {}
    } form;
    // Given to lookup and jump in place of an action; nothing here clicks on them.
    const auto nothing = [] {};
    // The entries of a braced list are evaluated from left to right, so the fields are created in
    // the order they are written here. Beside each stands the raw value it loads, and the field
    // has to give it its form: 7.25 goes into a field with one decimal, nine bare digits into an
    // SSN, a full date and time into a field for the time alone.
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
    // Arranged once all fields exist; the values are loaded later and don't take part in it.
    form.arrange();
    form.resize(700, 600);
    form.show();
    for (const auto& [field, value] : fields) field.Load(value);
    // The first field is filled with Ann and is marked all the same, so that the mark itself gets
    // painted.
    fields[0].first.markMissing(true);
    paint("Fields", form);

    Form groups;
    // Neither page nor group is named when a field is added, so the order of these calls decides
    // where a field belongs.
    groups.page("Employment");
    groups.group("Rates", {"Pay", "Bill"});
    for (const char* caption : {"Regular", "Overtime"}) {
        groups.field<TQORNumEdit>("", caption).money();
        // Without a caption and beside the field before it: Regular and Overtime are one row each,
        // with a field under Pay and one under Bill.
        groups.field<TQORNumEdit>("", "").money().beside();
    }
    groups.group("Address");
    for (const char* caption : {"Street", "City", "State", "Postal Code", "Country", "County", "Directions to the Site"})
        groups.field<TQORxEdit>("", caption);
    groups.group("Skills");
    for (const char* caption : {"Drives", "Types", "Speaks several languages"}) groups.field<TQORCheckbox>("", caption);
    groups.group("Remarks");
    groups.field<TQORxMemo>("", "Comment");
    // A page without any field.
    groups.page("History");
    groups.arrange();
    groups.resize(800, 700);
    groups.show();
    paint("Groups", groups);
    // The same form once more, 1100 by 400 instead of 800 by 700, so its groups have width but
    // little height.
    groups.putSideBySide(300);
    groups.resize(1100, 400);
    paint("Groups where there is little height", groups);
    all += "== What they say and store\n";
    // Not painted but asked, while the fields still hold what was loaded above. The SQL text is
    // simplified because the memo has a line break in it and each field is to take one line.
    for (const auto& [field, value] : fields)
        all += field.GetLabel() + ": " + field.StatusMsg() + " | " + field.GetSQLText().simplified() + u'\n';
    SetForcedPath({});
    ExpectAsIn("controls/painted.txt", all);
}

// What has changed is seen at once, not only when something else has the window painted anew.
TEST(Painted, FollowsWhatChanges) {
    const QTemporaryDir folder;
    SetForcedPath(folder.path());
    // Counts the paint events of the widget it is installed on, and only those whose region covers
    // its centre: the repaint of a mere corner is not enough.
    struct : QObject {
        int painted = 0;
        bool eventFilter(QObject* seen, QEvent* event) override {
            const QRect all = static_cast<QWidget*>(seen)->rect();
            painted += event->type() == QEvent::Paint && static_cast<QPaintEvent*>(event)->region().contains(all.center());
            // False lets the event go on, so the widget is painted as usual.
            return false;
        }
    } eye;
    QWidget window;
    window.resize(900, 900);
    TYearCalendar year(&window);
    year.resize(600, 520);
    PlannerDays week(PlannerDays::OneWeek, &window);
    // The week begins where the year ends, 520 + 380 = 900, so neither hides the centre of the
    // other. The line edit stands to the right of both and is there to take the keyboard away.
    week.setGeometry(0, 520, 600, 380);
    week.setDate({2041, 6, 17});
    week.setItems({item("Night", june(18, 0), 60, "on call")});
    week.scrollTo(QTime(0, 0));
    QLineEdit other(&window);
    other.move(700, 0);
    window.show();
    window.activateWindow();
    // The event is made by hand, so the real pointer stays where it is. The place is looked up
    // anew at each call, as the item moves with the week that is shown.
    const auto mouse = [&week](QEvent::Type type) {
        const QPoint at = week.itemBox(0).center();
        QMouseEvent event(type, at, week.viewport()->mapToGlobal(at), Qt::NoButton, Qt::NoButton, Qt::NoModifier);
        QApplication::sendEvent(week.viewport(), &event);
    };
    // The changes build on each other: the mouse must have come before it can leave, and the
    // keyboard before it can go. A new one belongs where the state left by its predecessor makes
    // it a real change.
    const struct {
        const char* what;
        QWidget& widget;
        std::function<void()> change;
    } changes[] = {{"another year", year, [&] { year.findChild<QScrollBar*>()->setValue(20); }},
                   {"the one of the chosen day", year, [&] { year.SetRange(year.StartDate(), year.StartDate()); }},
                   {"other days of it", year, [&] { year.SetRange(year.StartDate(), year.StartDate().addDays(1)); }},
                   {"a chosen day", year, [&] { QTest::keyClick(&year, Qt::Key_Right); }},
                   {"another week", *week.viewport(),
                    [&] {
                        // Eight days later and thus in the next week; the entry after this one
                        // returns to the 18th.
                        week.setDate({2041, 6, 25});
                    }},
                   {"and back", *week.viewport(), [&] { week.setTime(june(18, 0)); }},
                   {"a chosen item", *week.viewport(), [&] { week.selectItem(0); }},
                   {"its time instead", *week.viewport(), [&] { QTest::keyClick(&week, Qt::Key_Home); }},
                   {"under the mouse", *week.viewport(), [&] { mouse(QEvent::MouseMove); }},
                   {"which leaves", *week.viewport(),
                    [&] {
                        // The planner was told of the mouse by a made event and has to be told the
                        // same way that it is gone.
                        QEvent leave(QEvent::Leave);
                        QApplication::sendEvent(week.viewport(), &leave);
                    }},
                   {"the keyboard comes", *week.viewport(), [&] { week.setFocus(); }},
                   {"and goes", *week.viewport(), [&] { other.setFocus(); }},
                   {"another begin of work", *week.viewport(),
                    [&] {
                        week.setItems({});
                        // It names no planner, yet the one on screen must follow.
                        PlannerDays::followWorkday();
                    }},
                   {"or its end", *week.viewport(), [&] { PlannerDays::followWorkday(); }}};
    for (const auto& [what, widget, change] : changes) {
        // A paint left over from the change before would otherwise be counted for this one.
        // Several rounds, since handling events can bring new ones.
        for (int time = 0; time < 3; ++time) QApplication::processEvents(); // what is still to be painted
        eye.painted = 0;
        widget.installEventFilter(&eye);
        change();
        // Qt only schedules a repaint when a widget changes, so the count may still be 0 when
        // change() returns.
        EXPECT_SOON(eye.painted > 0) << what;
        // Otherwise the paints of this widget would go on counting while another one is watched.
        widget.removeEventFilter(&eye);
    }
    // The items were cleared by one of the changes and are needed again. The star in the expected
    // text is how Painted marks bold, so the new font must have reached the items.
    week.setItems({item("Night", june(18, 0), 60, "on call")});
    QFont bold = week.font();
    bold.setBold(true);
    week.setFont(bold);
    EXPECT_TRUE(Painted(*week.viewport()).text().contains("*#1f2933: on call"));
    SetForcedPath({});
}

// Each dialog with its title and the names that captions of customers are stored under.
TEST(Painted, DialogsAskInTheirWords) {
    const QTemporaryDir folder;
    SetForcedPath(folder.path());
    applyHouseStyle(*qApp);
    QCursor::setPos(799, 799);
    QString all;
    // The heading gives the title, or the class where there is none, followed by the object names
    // of the parts. Names that begin with qt_ belong to the insides of Qt's own widgets and are
    // left out.
    const auto paint = [&all](QWidget& widget) {
        QStringList names;
        for (const QWidget* part : widget.findChildren<QWidget*>())
            if (const QString name = part->objectName(); !name.isEmpty() && !name.startsWith("qt_")) names += name;
        const QString title = widget.windowTitle().isEmpty() ? QString(widget.metaObject()->className()) : widget.windowTitle();
        all += QString("== %1 (%2): %3\n").arg(title, widget.objectName(), names.join(' '));
        if (qobject_cast<QDialog*>(&widget)) {
            // Climbs from the widget that has the keyboard until it meets an object name, a button
            // or a direct child of the dialog. The editor inside a named field is thus reported
            // under the name of that field; without any focus the text stays empty.
            const QWidget* begin = widget.focusWidget(); // a field, or what is no part of one
            while (begin && begin->objectName().isEmpty() && begin->parentWidget() != &widget && !qobject_cast<const QPushButton*>(begin))
                begin = begin->parentWidget();
            const auto* pressed = qobject_cast<const QPushButton*>(begin);
            all += "keyboard: " + (pressed ? pressed->text() : begin ? begin->objectName() : QString());
            // The default button is the one that Enter presses.
            for (const auto* button : widget.findChildren<QPushButton*>())
                if (button->isDefault()) all += ", Enter: " + button->text();
            all += u'\n';
        }
        all += Painted(widget).text();
    };
    const auto asked = [&](const std::function<void()>& ask) {
        // Must be ready before ask() is called, because a modal dialog doesn't return until it is
        // closed. It is painted first and rejected afterwards, so nothing is chosen.
        const InNextDialog look([&](QDialog& dialog) {
            if (const auto* year = dialog.findChild<TYearCalendar*>()) year->findChild<QScrollBar*>()->hide(); // it begins 15 years ago
            paint(dialog);
            dialog.reject();
        });
        ask();
    };
    QDate first(2035, 6, 27), last(2035, 7, 2); // the calendar of a year ends in fifteen
    asked([&] { pickDate(nullptr, first); });
    asked([&] { pickRange(nullptr, first, last); });
    // The same day as both ends, the shortest range there is.
    asked([&] { pickRange(nullptr, first, first); });
    asked([] { pickItem(nullptr, "Titles", {"Dr.", "Mr."}, "Mr."); });
    GridLayout columns;
    for (const char* name : {"Name", "City", "Phone"}) columns.columns += GridColumn{.caption = name};
    // Once without an order and once by two columns: counted from 1, City descending and then
    // Name.
    for (const char* order : {"", "2 DESC,1"}) asked([&] { askSortOrder(nullptr, columns, order); });
    TQORGridSQL grid("GALLERY");
    grid.SetRows(ResultSet::ofTexts({"Select", "Name", "City", "Phone", "Pay Rate", "Last Contact"},
                                    {{"1", "Anna", "Troy", "", "9.50", "01/02/2020"}, {"0", "Bert", "Alma", "", "12.00", ""}}));
    grid.RefreshSQL();
    asked([&] { showGridPreview(grid); });
    LabelOverride label{.caption = "Nickname", .colour = Qt::red, .readOnly = true};
    asked([&] { askLabel(nullptr, "First Name", label, true, false, true); });
    // Assigning a whole new label also sets the colour and the read-only mark back to their
    // defaults.
    label = {.caption = "Address"};
    asked([&] { askLabel(nullptr, "Home", label, false, true, false); });

    QMenu days;
    fillQuickDates(
        days, [] {}, [](const QDate&) {});
    // The menu never pops up, so it has to be given its style and its size by hand, in this order,
    // as the style decides the size.
    days.ensurePolished();
    days.resize(days.sizeHint());
    paint(days);
    const auto menuOf = [&](QWidget& widget) {
        // Closed right after it is painted, without any entry being chosen.
        InMenuOf(widget, "", [&](QMenu& menu, const QAction*) {
            paint(menu);
            menu.close();
        });
    };
    QWidget form;
    TQORxEdit text(&form);
    TQORxPhone phone(&form);
    TQORxMemo memo(&form);
    // The session is shared by all fields, so the setting is taken back once their menus are
    // painted.
    fieldSession().checksSpelling = true;
    form.show();
    // Whether a menu can offer Paste depends on the clipboard, which may hold anything from
    // outside the test.
    QApplication::clipboard()->clear();
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&text, &phone, &memo}) {
        field->Load("2175550142");
        menuOf(*field->edit());
    }
    fieldSession().checksSpelling = false;
    grid.show();
    menuOf(grid.view());
    PlannerPages pages;
    pages.setItemName("available");
    for (const auto mark : {PlannerMark::Short, PlannerMark::Filled, PlannerMark::Works, PlannerMark::Elsewhere, PlannerMark::Available})
        pages.addLegend(mark, "Meaning");
    pages.setDate({2041, 6, 17});
    TDateRange range;
    range.SetMonth(2041, 6);
    TQORCheckListBox list;
    list.Add("One", true);
    list.Add("Two");
    TQORHoverLabel link("Open"), own("Closed"), none("Nothing");
    own.SetColour(Qt::red);
    none.setEnabled(false);
    TQORSmoothMenu menu;
    menu.addItem("&Save");
    // The inner call creates the item and returns it, so that the outer one can hang Print below
    // it.
    menu.addSubItem(menu.addItem("&Options"), "Print", [] {});
    menu.setCurrent(menu.addItem("Notes"));
    menu.addItem("Delete")->setEnabled(false);
    menuOf(range);
    const std::pair<QWidget*, QSize> parts[] = {{&pages, {900, 600}}, {&range, {430, 124}}, {&list, {200, 100}}, {&link, {80, 24}},
                                                {&own, {80, 24}},     {&none, {80, 24}},    {&menu, {180, 300}}};
    // Each part gets a fixed size and is hidden again before the next one is shown.
    for (const auto& [part, size] : parts) {
        part->resize(size);
        part->show();
        paint(*part);
        part->hide();
    }
    SetForcedPath({});
    // The date changes with the day of the run, so a fixed word takes its place before the
    // comparison.
    ExpectAsIn("controls/painted_dialogs.txt", all.replace(DateText(QDate::currentDate()), "today")); // of a printed list
}
