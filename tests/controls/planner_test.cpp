/*
 * Drives the planner views as a user would, sending mouse, key, wheel, tooltip and context menu
 * events directly to a view or its viewport, then reading the outcome from itemBox, timeBox, the
 * selection and signal spies. The helpers at the top build June 2026 times and items, and Week and
 * Month show a view of a known size on a known date. Boxes depend on size, date, items and scroll
 * position, so a test fetches a box again after changing one of these, unless it means to compare
 * with the old place. The year view and the Today buttons are checked against the real current
 * date instead.
 */
#include "controls/painted.h"
#include "controls/planner/planner_pages.h"
#include "controls/planner/planner_year.h"
#include "core/ini_file.h"
#include "core/paths.h"
#include "support/print_server.h"
#include "support/windows.h"

#include <gmock/gmock.h>

#include <QApplication>
#include <QHelpEvent>
#include <QMenu>
#include <QMouseEvent>
#include <QRegularExpression>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTimer>
#include <QToolButton>
#include <QToolTip>
#include <QWheelEvent>

using testing::ElementsAre;

namespace {

// The week around it runs from Sunday the 14th to Saturday the 20th, so days 16 to 20 are in sight
// together and the 21st already belongs to the next week.
const QDate thursday(2026, 6, 18);

// Takes days 1 to 30 only, as another number makes an invalid date. A time outside June is reached
// with addDays, as in at(1, 8).addDays(-5).
QDateTime at(int day, int hour, int minute = 0) { return QDateTime(QDate(2026, 6, day), QTime(hour, minute)); }

// The key serves as the caption too, so a test can tell items apart after the view has reordered
// them. The end follows from the length: 240 minutes from 22:00 on the 19th end at 2:00 on the
// 20th.
PlannerItem item(const QString& key, const QDateTime& start, int minutes, const QString& text = {}) {
    PlannerItem made;
    made.key = made.caption = key;
    made.start = start;
    made.end = start.addSecs(minutes * 60);
    made.text = text;
    return made;
}

// Follows Qt's rules for the two button arguments: a move has no button as its cause, and a
// release names its button but no longer counts it as held. A move is sent with the left button
// held. sendEvent returns after delivery, so direct effects can be checked on the next line.
void mouse(PlannerView& view, QEvent::Type type, QPoint where) {
    const auto button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    const auto held = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
    QMouseEvent event(type, where, view.viewport()->mapToGlobal(where), button, held, Qt::NoModifier);
    QApplication::sendEvent(view.viewport(), &event);
}

void click(PlannerView& view, QPoint where) {
    mouse(view, QEvent::MouseButtonPress, where);
    mouse(view, QEvent::MouseButtonRelease, where);
}

// Keeps Qt's order of press, release, double click, release. The view has therefore handled a
// whole single click, with any change of selection or month, before the double click arrives at
// the same point.
void doubleClick(PlannerView& view, QPoint where) {
    click(view, where);
    mouse(view, QEvent::MouseButtonDblClick, where);
    mouse(view, QEvent::MouseButtonRelease, where);
}

// Goes straight to the given widget, whether it has the focus or not, and sends no release.
void press(QWidget& widget, int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier) {
    QKeyEvent event(QEvent::KeyPress, key, modifiers);
    QApplication::sendEvent(&widget, &event);
}

// Points the settings at an empty temporary folder while a fixture lives. The member folder exists
// before the constructor body runs and is removed after the destructor body, so the forced path is
// taken back before the folder disappears.
struct OwnSettings { // whatever the user of this machine has chosen
    OwnSettings() { SetForcedPath(folder.path()); }
    ~OwnSettings() { SetForcedPath({}); }
    QTemporaryDir folder;
};

// OwnSettings stands first among the bases, so the settings path is forced before PlannerDays is
// constructed and released after it is destroyed. Swapping the two would let the view start with
// the user's own settings.
struct Week : private OwnSettings, public PlannerDays {
    Week() : PlannerDays(OneWeek) {
        resize(900, 700);
        setDate(thursday);
        show();
        scrollTo(QTime(7, 0));
    }
};

// Has the size and date of Week, but does not force a settings path.
struct Month : PlannerMonth {
    Month() {
        resize(900, 700);
        setDate(thursday);
        show();
    }
};

} // namespace

TEST(PlannerItem, GivesTheLinksOfItsText) {
    const auto links = planner::links(item("a", at(18, 9), 30,
                                           "<a href=\"Customer:00000002\">Bread &amp; Co</a> / <b>x</b><br>"
                                           "<a href=\"Order:00000012\"></a>"));
    // The second link has no words between its tags, so its label falls back to the number in its
    // target, while the first has its &amp; decoded.
    ASSERT_EQ(links.size(), 2u);
    EXPECT_EQ(links[0].type, "Customer");
    EXPECT_EQ(links[0].label, "Bread & Co");
    EXPECT_EQ(links[1].label, "00000012");
    EXPECT_EQ(links[1].target(), "Order:00000012");
    // Typed text must survive the way into markup and back: the < and the typed <br> stay literal,
    // and just the real line break divides the text into two lines.
    EXPECT_EQ(planner::plainLines(planner::plannerText("1 < 2 <br>\r\nsecond")), QStringList({"1 < 2 <br>", "second"}));
}

TEST(PlannerItem, HintsAtItsTimeWhereItsWordsDont) {
    PlannerItem visit = item("Visit", at(18, 8), 90, "Acme<br>by car");
    EXPECT_EQ(planner::hintOf(visit), "8:00 AM - 9:30 AM\nVisit\nAcme\nby car");
    // Once the caption itself holds the start time, the line with the times is dropped. A hint of
    // the item's own, set below, replaces times, caption and text altogether.
    visit.caption = "8:00 AM Visit";
    EXPECT_EQ(planner::hintOf(visit), "8:00 AM Visit\nAcme\nby car");
    visit.hint = "Bring<br>the map";
    EXPECT_EQ(planner::hintOf(visit), "Bring\nthe map");
    Week week;
    week.setItems({visit});
    // The item comes first, so that the second round has a tip to get rid of. QToolTip hides with
    // a short delay, hence the check that allows it some time.
    for (const bool isThere : {true, false}) {
        const QPoint where = isThere ? week.itemBox(0).center() : week.timeBox(at(16, 8)).center();
        QHelpEvent rests(QEvent::ToolTip, where, week.viewport()->mapToGlobal(where));
        QApplication::sendEvent(week.viewport(), &rests);
        EXPECT_EQ_SOON(QToolTip::text().contains("the map"), isThere);
    }
}

TEST(PlannerDays, OverlappingItemsShareTheirDayAndNightsGoOn) {
    Week week;
    week.setItems({item("late", at(18, 9, 30), 60), item("early", at(18, 9), 60), item("alone", at(18, 12), 60),
                   item("night", at(19, 22), 240), item("next week", at(21, 9), 60)});
    // setItems sorts by start, so the indexes below mean early, late, alone, night and next week,
    // not the order in which they were given.
    EXPECT_EQ(week.items()[0].key, "early");
    const QRect early = week.itemBox(0), late = week.itemBox(1), alone = week.itemBox(2);
    EXPECT_FALSE(early.intersects(late));
    EXPECT_LT(early.width(), alone.width() * 2 / 3);
    // An item outside the week shown keeps its index but has an empty box. Moving on to the 21st
    // turns this round for the first and the last item.
    EXPECT_TRUE(week.itemBox(4).isEmpty());
    week.setDate(QDate(2026, 6, 21));
    EXPECT_TRUE(week.itemBox(0).isEmpty());
    EXPECT_FALSE(week.itemBox(4).isEmpty());
    week.setDate(thursday);
    week.scrollTo(QTime(0, 0));
    // One o'clock on Saturday lies in the part of the night item that goes on after midnight, so
    // the click must find the item that began on Friday. Midnight is scrolled to first to have
    // this part on the screen.
    click(week, week.timeBox(at(20, 1)).center());
    ASSERT_TRUE(week.selectedItem());
    EXPECT_EQ(week.selectedItem()->key, "night");

    week.scrollTo(QTime(7, 0));
    // The view stands at 7:00 and the week's one item begins at 22:00, so setItems has to scroll
    // for it to get a box.
    week.setItems({item("nothing else", at(19, 22), 240)});
    EXPECT_FALSE(week.itemBox(0).isEmpty()) << "it is brought into sight";
}

TEST(PlannerDays, OpensWhereTheUserBeginsToWork) {
    Week week;
    // The ini file object is a temporary and is gone before followWorkday runs. That call is
    // static and names no view, yet the open week has to follow it.
    const auto set = [](const char* key, int value) {
        TIniFile(WorkIniFile()).WriteInteger("SystemConfiguration", key, value);
        PlannerDays::followWorkday();
    };
    week.scrollTo(QTime(8, 0));
    // Keeps the height at which 8:00 stands when scrolled to the top. The checks below ask which
    // time stands at this height now, which tells where the view opens.
    const int head = week.timeBox(at(18, 8)).top();
    set("StartOfDay", 10);
    EXPECT_EQ(week.timeBox(at(18, 10)).top(), head) << "seen at once";
    set("ShowFirstAppointment", 1);
    // The time of day decides, not the date: the item on the 16th comes first in the list, but the
    // one at 6:00 on the 18th is earliest in its day. The view opens half an hour before it, at
    // 5:30.
    week.setItems({item("afternoon", at(16, 15), 60), item("early", at(18, 6), 60)});
    EXPECT_EQ(week.timeBox(at(18, 5, 30)).top(), head);
    week.scrollTo(QTime(12, 0));
    // Loading the same week again must not undo the user's scrolling to 12:00, although an item
    // still begins at 6:00.
    week.setItems({item("early", at(18, 6), 60), item("new", at(18, 13), 60)});
    EXPECT_EQ(week.timeBox(at(18, 12)).top(), head) << "it stays there when it is read again";
    week.setDate(thursday.addDays(7));
    // A week without items has no first appointment, so the start of the day, 10:00, counts again
    // even with the setting on.
    week.setItems({});
    EXPECT_EQ(week.timeBox(at(25, 10)).top(), head);
    set("ShowFirstAppointment", 0);
    week.setDate(thursday);
    // With the setting off, the item at 6:00 no longer draws the view up. The one at 11:00 gives
    // the week something to show below 10:00; a week with its items out of sight may be scrolled
    // to them, as the night item showed.
    week.setItems({item("early", at(18, 6), 60), item("new", at(18, 11), 60)});
    EXPECT_EQ(week.timeBox(at(18, 10)).top(), head);
}

TEST(PlannerDays, ABusyDayIsReadableAndCalm) {
    Week week;
    std::vector<PlannerItem> items = {item("long", at(18, 8), 240), item("beside", at(18, 8), 60)};
    // At 9:00 these seven stand beside "long", which makes eight items abreast. At 11:00 there are
    // just "long" and "later", so "later" can spread over the room the calls have left.
    for (int i = 0; i < 7; ++i) items.push_back(item(QString("call %1").arg(i), at(18, 9), 30));
    items.push_back(item("later", at(18, 11), 60));
    week.setItems(items);
    // Finds an item by key, as setItems may have changed the order. The key has to be in the list,
    // or the index would lie one past its end.
    const auto box = [&](const char* key) {
        const auto& all = week.items();
        const auto found = std::find_if(all.begin(), all.end(), [&](const auto& i) { return i.key == key; });
        return week.itemBox(int(found - all.begin()));
    };
    // Wednesday the 17th has no items and serves as the measure for a day of plain width.
    EXPECT_GT(week.timeBox(at(18, 12)).width(), 3 * week.timeBox(at(17, 12)).width()) << "it gets more room";
    EXPECT_GT(box("later").width(), 6 * box("call 1").width()) << "and uses what is free beside it";
    EXPECT_GE(box("call 1").width(), 36) << "with words";
}

TEST(PlannerDays, MouseChoosesOpensAndFollows) {
    Week week;
    week.setItems({item("shift", at(18, 8), 120, "<a href=\"Order:00000012\">Order number twelve</a>")});
    QSignalSpy times(&week, &PlannerView::timeSelected), opened(&week, &PlannerView::itemActivated);
    QSignalSpy links(&week, &PlannerView::linkActivated);

    click(week, week.timeBox(at(16, 10, 15)).center());
    // The middle of a quarter's box was clicked, yet the time told is the start of that quarter,
    // 10:15, not the exact time under the mouse.
    ASSERT_EQ(times.size(), 1);
    EXPECT_EQ(times[0][0].toDateTime(), at(16, 10, 15));

    const QRect box = week.itemBox(0);
    doubleClick(week, box.center());
    EXPECT_EQ(opened.size(), 1);
    int onLink = box.top() + 4;
    // The height of the link's line is not known, so clicks go down in steps of 4 pixels until one
    // hits it. The loop adds 4 once more after the hit: a hit at top + 16 leaves onLink at top +
    // 20, which is why onLink - 4 is used below.
    for (; onLink < box.center().y() && links.isEmpty(); onLink += 4) click(week, {box.left() + 20, onLink});
    ASSERT_EQ(links.size(), 1);
    click(week, week.timeBox(at(16, 10)).center()); // else it is marked anyway
    QString away;
    for (const auto& [where, shape] : {std::pair{QPoint(2, 2), Qt::ArrowCursor},
                                       {box.center(), Qt::ArrowCursor},
                                       {QPoint(box.left() + 20, onLink - 4), Qt::PointingHandCursor}}) {
        mouse(week, QEvent::MouseMove, where);
        EXPECT_EQ(week.viewport()->cursor().shape(), shape);
        // Keeps what is painted while the mouse is in the corner, for comparison after the loop,
        // when it rests on the link.
        if (away.isEmpty()) away = Painted(*week.viewport()).text();
    }
    EXPECT_NE(Painted(*week.viewport()).text(), away) << "what is under the mouse stands out";
    EXPECT_EQ(links[0][1].toString(), "Order:00000012");

    week.scrollTo(QTime(9, 0)); // its words stay in sight, and it stays under the mouse
    const int top = week.timeBox(at(18, 9)).top();
    // The item began at 8:00 and its upper hour is now scrolled away, so the link is looked for
    // again in the first 40 pixels below 9:00. Clicking an item that is partly hidden must not
    // scroll the view either, as the last check makes sure.
    for (int y = top; y < top + 40 && links.size() < 2; y += 4) click(week, {box.left() + 20, y});
    EXPECT_EQ(links.size(), 2);
    EXPECT_EQ(week.timeBox(at(18, 9)).top(), top);
}

TEST(PlannerDays, HandlersMayLoadOtherItems) {
    Week week;
    week.setItems({item("a", at(18, 8), 60), item("b", at(18, 10), 60)});
    // The handler empties the view while it is still busy with the click, so the item being chosen
    // vanishes under its hands. Return afterwards must cope with having no item.
    QObject::connect(&week, &PlannerView::itemSelected, &week, [&] { week.setItems({}); });
    click(week, week.itemBox(1).center());
    EXPECT_FALSE(week.selectedItem());
    press(week, Qt::Key_Return);
}

TEST(PlannerDays, KeysReachTimesItemsAndOtherWeeks) {
    Week week;
    week.setItems({item("a", at(16, 8), 60), item("b", at(18, 10), 60), item("c", at(19, 10), 60)});
    const int head = week.timeBox(at(18, 7)).top();
    week.setTime(at(18, 7));
    // A step is a quarter of an hour. 6:45 lies just above what is shown, so the view must scroll
    // by that one quarter, which puts 6:45 where 7:00 was.
    press(week, Qt::Key_Up);
    EXPECT_EQ(week.timeBox(at(18, 6, 45)).top(), head) << "it is brought into sight";
    week.setTime(at(18, 9));
    press(week, Qt::Key_Down);
    EXPECT_EQ(week.time(), at(18, 9, 15));
    // With Ctrl the arrows go from item to item, across days: from 9:15 on the 18th down to b at
    // 10:00, then up to a on the 16th.
    press(week, Qt::Key_Down, Qt::ControlModifier);
    ASSERT_TRUE(week.selectedItem());
    EXPECT_EQ(week.selectedItem()->key, "b");
    press(week, Qt::Key_Up, Qt::ControlModifier);
    EXPECT_EQ(week.selectedItem()->key, "a");
    press(week, Qt::Key_Down, Qt::ControlModifier);
    EXPECT_EQ(week.selectedItem()->key, "b");

    // Going down, an item that begins exactly at the chosen time counts, so 10:00 finds b, while
    // 11:00, where b ends, finds c on the next day. Going up from 10:00 passes over b and finds a.
    for (const auto& [key, hour, found] : {std::tuple{Qt::Key_Down, 10, "b"}, {Qt::Key_Down, 11, "c"}, {Qt::Key_Up, 10, "a"}}) {
        week.selectItem(-1);
        week.setTime(at(18, hour));
        press(week, key, Qt::ControlModifier);
        EXPECT_EQ(week.selectedItem()->key, found) << "the next one from the chosen time";
    }
    // The call ends at 10:05, so the time behind it is rounded up to the next quarter, 10:15.
    // Lunch ends on a quarter and gives 13:00 unchanged.
    week.setItems({item("call", at(18, 10), 5), item("lunch", at(18, 12), 60)});
    for (const auto& [index, end] : {std::pair{0, at(18, 10, 15)}, {1, at(18, 13)}}) {
        week.selectItem(index);
        press(week, Qt::Key_Down);
        EXPECT_EQ(week.time(), end) << "behind the item";
    }

    QSignalSpy browsed(&week, &PlannerView::browsed);
    press(week, Qt::Key_PageDown);
    EXPECT_EQ(week.firstDay(), QDate(2026, 6, 21));
    // The 21st is in the week already shown, so this does not count as browsing. The two signals
    // come from PageDown and from the step back over midnight.
    week.setTime(at(21, 0));
    press(week, Qt::Key_Up); // the last quarter of the Saturday before
    EXPECT_EQ(week.time(), at(20, 23, 45));
    EXPECT_EQ(browsed.size(), 2);
    // The step back has returned to the week of the 14th, so two clicks on the arrow lead to the
    // 21st and then the 28th.
    for (const int day : {21, 28}) { // as does the arrow in the corner
        click(week, {week.viewport()->width() - 14, 12});
        EXPECT_EQ(week.firstDay(), QDate(2026, 6, day));
    }
}

TEST(PlannerView, KeysGoWhereTheyPoint) {
    Week week;
    Month month;
    // Each key is tried in both views, which read it differently: Up is a quarter of an hour in
    // the week but seven days in the month, Home and End go to the ends of the day or of the
    // month, and a page is a week or a month. Both start again from the 18th for each key, so the
    // cases do not depend on each other.
    const struct {
        int key;
        QDateTime inWeek;
        QDate inMonth;
    } cases[] = {{Qt::Key_Up, at(18, 8, 45), {2026, 6, 11}}, {Qt::Key_Down, at(18, 9, 15), {2026, 6, 25}},
                 {Qt::Key_Left, at(17, 9), {2026, 6, 17}},   {Qt::Key_Right, at(19, 9), {2026, 6, 19}},
                 {Qt::Key_Home, at(18, 0), {2026, 6, 1}},    {Qt::Key_End, at(18, 23, 45), {2026, 6, 30}},
                 {Qt::Key_PageUp, at(11, 9), {2026, 5, 18}}, {Qt::Key_PageDown, at(25, 9), {2026, 7, 18}}};
    for (const auto& one : cases) {
        week.setTime(at(18, 9));
        press(week, one.key);
        EXPECT_EQ(week.time(), one.inWeek) << one.key;
        month.setDate(thursday);
        press(month, one.key);
        EXPECT_EQ(month.date(), one.inMonth) << one.key;
    }
}

// A notch of the wheel turns a page, and so do two halves of one.
TEST(PlannerView, IsBrowsedWithTheWheel) {
    Month month;
    PlannerYear year;
    year.resize(900, 500);
    year.show();
    // Qt reports a usual notch as 120, and a positive turn goes back. The order of the month's
    // cases matters: -110 turns no page but is remembered, even across setDate, so the -10 of the
    // next case completes a notch to July and its -120 leads on to August. In the year view 240
    // makes two notches, hence 2024.
    const struct {
        PlannerView& view;
        std::vector<int> turns;
        QDate shown;
    } cases[] = {{month, {120}, {2026, 5, 18}},       {month, {-60, -60}, {2026, 7, 18}}, {month, {-110}, thursday},
                 {month, {-10, -120}, {2026, 8, 18}}, {year, {-60, -60}, {2027, 6, 18}},  {year, {240}, {2024, 6, 18}}};
    for (const auto& [view, turns, shown] : cases) {
        view.setDate(thursday);
        for (const int turn : turns) {
            QWheelEvent event(QPointF(50, 50), QPointF(50, 50), {}, {0, turn}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
            QApplication::sendEvent(view.viewport(), &event);
        }
        EXPECT_EQ(view.date(), shown) << turns[0];
    }
}

TEST(PlannerView, HasAMenuForEachItem) {
    Week week;
    week.setItems({item("a", at(16, 8), 60), item("b", at(18, 10), 60)});
    QSignalSpy menus(&week, &PlannerView::menuRequested);
    // Returns the key of the item a menu was asked for, or an empty text if there was no request.
    // takeLast empties the spy for the next call. The index is worked out for a list of at most
    // two items, and the menu's place must lie inside the item's box even when it was asked for by
    // key.
    const auto ask = [&](QContextMenuEvent::Reason reason, QPoint where) {
        QContextMenuEvent event(reason, where, week.viewport()->mapToGlobal(where));
        QApplication::sendEvent(week.viewport(), &event);
        if (menus.isEmpty()) return QString();
        const QVariantList menu = menus.takeLast();
        const QString key = menu[0].value<PlannerItem>().key;
        const int index = week.items()[0].key == key ? 0 : 1;
        EXPECT_TRUE(week.itemBox(index).contains(week.viewport()->mapFromGlobal(menu[1].toPoint()))) << "it opens there";
        return key;
    };
    EXPECT_EQ(ask(QContextMenuEvent::Keyboard, {}), "") << "nothing is chosen";
    EXPECT_EQ(ask(QContextMenuEvent::Mouse, week.itemBox(1).center()), "b");
    EXPECT_EQ(week.selectedItem()->key, "b");
    // Asking over a free time opens no menu and leaves b chosen, as the key shows next.
    EXPECT_EQ(ask(QContextMenuEvent::Mouse, week.timeBox(at(19, 8)).center()), "");
    EXPECT_EQ(ask(QContextMenuEvent::Keyboard, {}), "b");
    // The two have changed places in the list, b now being first. The choice must follow the key
    // of the item, not its index; when b is gone, the choice is gone too and does not pass to a.
    week.setItems({item("b", at(17, 10), 60), item("a", at(18, 8), 60)}); // as a colleague has moved them
    EXPECT_EQ(ask(QContextMenuEvent::Keyboard, {}), "b");
    week.setItems({item("a", at(18, 8), 60)});
    EXPECT_EQ(ask(QContextMenuEvent::Keyboard, {}), "");
}

TEST(PlannerMonth, JumpsFromDayToDayWithItems) {
    Month month;
    EXPECT_FALSE(month.jump(PlannerMonth::Jump::First));
    month.setItems({item("a", at(3, 8), 60), item("b", at(18, 8), 60), item("c", at(18, 9), 60), item("d", at(25, 8), 60)});
    std::vector<int> days;
    using enum PlannerMonth::Jump;
    // Starting from the 18th, days are counted and not items, so b and c make one stop. At either
    // end the month stays where it is and jump still returns true: 25, 25, 18, 3, 3, 25, 3.
    for (auto to : {Next, Next, Previous, Previous, Previous, Last, First}) {
        EXPECT_TRUE(month.jump(to));
        days.push_back(month.date().day());
    }
    EXPECT_THAT(days, ElementsAre(25, 25, 18, 3, 3, 25, 3));

    PlannerJumps jumps(month);
    QSignalSpy jumped(&jumps, &PlannerJumps::jumped);
    // The buttons are pressed in the order they are found, and the dates fit today, first,
    // previous, next and last. The second 3rd shows that a jump is told even when the day stays
    // the same.
    for (auto* button : jumps.findChildren<QAbstractButton*>()) button->click();
    std::vector<QDate> told; // what is shown of a day follows
    for (const QVariantList& jump : jumped) told.push_back(jump[0].toDate());
    const QDate third(2026, 6, 3);
    EXPECT_THAT(told, ElementsAre(QDate::currentDate(), third, third, thursday, third.addDays(22)));
}

TEST(PlannerMonth, IsOnTheScreenAsBeforeItWasPrintedAndGrowsWithItsFont) {
    const PrintServer server("Desk", PrintServer::Taken);
    Month month;
    month.setItems({item("a", at(3, 8), 60)});
    const QRect item = month.itemBox(0), day = month.timeBox(at(18, 0));
    EXPECT_TRUE(month.print("Schedule"));
    // Printing may not leave a trace in the layout on the screen. A larger font then makes the
    // items higher, while the boxes of the days keep their size.
    EXPECT_EQ(month.itemBox(0), item);
    QFont larger = month.font();
    larger.setPixelSize(20);
    month.setFont(larger);
    EXPECT_GT(month.itemBox(0).height(), item.height());
    EXPECT_EQ(month.timeBox(at(18, 0)), day);
}

TEST(PlannerMonth, MouseChoosesDaysAndItems) {
    Month month;
    // The trip runs from 27 May to 2 June, the night from the 18th to 3:00 on the 19th. The fair
    // ends at 0:00 on the 26th, so it covers the 23rd to the 25th and leaves the 26th free.
    month.setItems({item("trip", at(1, 8).addDays(-5), 6 * 24 * 60), item("night", at(18, 22), 300), item("fair", at(23, 0), 3 * 24 * 60)});
    QSignalSpy days(&month, &PlannerView::timeSelected);
    click(month, month.timeBox(at(19, 0)).center()); // the night shift is shown on its first day only
    ASSERT_EQ(days.size(), 1);
    EXPECT_EQ(month.date().day(), 19);
    click(month, month.timeBox(at(25, 0)).topLeft() + QPoint(30, 30)); // the fair covers three
    EXPECT_EQ(month.selectedItem()->key, "fair");
    click(month, month.timeBox(at(26, 0)).topLeft() + QPoint(30, 30));
    EXPECT_FALSE(month.selectedItem()) << "it ends at midnight";
    click(month, month.timeBox(at(1, 0)).topLeft() + QPoint(30, 30));
    ASSERT_TRUE(month.selectedItem()) << "what began before the month";
    EXPECT_EQ(month.selectedItem()->key, "trip");
    month.setDate(thursday);
    // Runs for 60 days, until 28 August, so its end lies far beyond the days shown.
    month.setItems({item("leave", at(29, 8), 60 * 24 * 60)});
    EXPECT_FALSE(month.itemBox(0).isEmpty()) << "what lasts longer than the month";
}

TEST(PlannerMonth, ShowsManyItemsAndWholeDays) {
    Month month;
    std::vector<PlannerItem> items;
    for (int i = 0; i < 10; ++i) items.push_back(item(QString("call %1").arg(i), at(18, 8 + i), 60));
    PlannerItem shift = item("shift", at(25, 8), 8 * 60);
    shift.wholeDay = true;
    items.push_back(shift);
    // Sorted by start, the ten calls of the 18th keep indexes 0 to 9 and the shift of the 25th is
    // number 10.
    month.setItems(items);
    for (int i = 0; i < 10; ++i) EXPECT_FALSE(month.itemBox(i).isEmpty()) << i;
    EXPECT_GE(month.itemBox(10).height() + 2, month.timeBox(at(25, 0)).height()) << "it colours its day";
    QSignalSpy opened(&month, &PlannerView::itemActivated);
    int entered = 0;
    // With onEnter set, Return calls it and does not open the item a second time, while the double
    // click sends itemActivated and leaves onEnter alone. Hence one of each.
    month.onEnter = [&] { ++entered; };
    doubleClick(month, month.timeBox(at(25, 0)).center());
    press(month, Qt::Key_Return);
    EXPECT_EQ(opened.size(), 1);
    EXPECT_EQ(entered, 1);
}

TEST(PlannerMonth, ListsADayThatHasMoreThanFits) {
    Month month;
    std::vector<PlannerItem> items = {item("before", at(17, 8), 60), item("after", at(19, 8), 60)};
    // They begin a minute apart from 8:00 and last 36 hours, so all fifty go on into the 19th.
    // There "after" joins them, which makes 51 entries.
    for (int i = 0; i < 50; ++i) items.push_back(item(QString("fair %1").arg(i), at(18, 8, i), 36 * 60));
    month.setItems(items);
    for (const int day : {18, 19}) { // they go on
        QStringList listed;
        // The list is a popup that holds the click up until it is closed, so the timer has to be
        // set beforehand and does its work while the list is open. If no list appears, nothing is
        // collected and the count below fails.
        QTimer::singleShot(0, [&] {
            auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
            if (!menu) return;
            for (const QAction* action : menu->actions()) listed += action->text();
            // Entry 49 is "fair 49" on both days: it begins on the 18th, and "after", which begins
            // later, comes behind it.
            menu->setActiveAction(menu->actions()[49]);
            press(*menu, Qt::Key_Return);
        });
        click(month, month.timeBox(at(day, 0)).bottomLeft() + QPoint(20, -10));
        EXPECT_EQ(listed.size(), day == 18 ? 50 : 51) << day;
        ASSERT_TRUE(month.selectedItem());
        EXPECT_EQ(month.selectedItem()->key, "fair 49") << day;
        month.setDate(thursday);
    }
}

TEST(PlannerMonthIndex, ShowsSixWeeksAndFollowsKeys) {
    PlannerMonthIndex index;
    index.setDate(thursday);
    // Six weeks are 42 days, from the Sunday before 1 June to Saturday 11 July.
    EXPECT_EQ(index.firstShown(), QDate(2026, 5, 31));
    EXPECT_EQ(index.lastShown(), QDate(2026, 7, 11));
    QSignalSpy days(&index, &PlannerMonthIndex::daySelected);
    auto& month = *index.findChild<QTableView*>();
    press(month, Qt::Key_Down);
    press(month, Qt::Key_Down);
    EXPECT_EQ(index.date(), QDate(2026, 7, 2));
    press(month, Qt::Key_PageUp);
    EXPECT_EQ(index.date(), QDate(2026, 6, 2));
    for (auto* arrow : index.findChildren<QToolButton*>("qt_calendar_nextmonth")) arrow->click();
    QCoreApplication::processEvents();
    EXPECT_EQ(index.date(), QDate(2026, 7, 2));
    // Two steps down, one page up and one arrow make four. The setDate calls, before and after,
    // send no signal.
    EXPECT_EQ(days.size(), 4) << "whatever is shown of a day is read once";
    // The month would fill its first row from the first day, so a whole week of January is put
    // above it.
    index.setDate(QDate(2026, 2, 5)); // which begins on a Sunday
    EXPECT_EQ(index.firstShown(), QDate(2026, 1, 25));
    EXPECT_EQ(days.size(), 4);
    for (int month = 0; month < 2; ++month) {
        for (auto* arrow : index.findChildren<QToolButton*>("qt_calendar_prevmonth")) arrow->click();
        QCoreApplication::processEvents();
    }
    EXPECT_EQ(index.date(), QDate(2025, 12, 5));
}

TEST(PlannerMonth, ADoubleClickOpensTheDayThatWasClicked) {
    Month month;
    QSignalSpy opened(&month, &PlannerView::timeActivated);
    const QDate next(2026, 7, 2);
    // The first click lands in July's days at the edge of June and turns the month, so another day
    // may lie under the mouse when the double click comes. The day that was clicked first has to
    // be the one opened.
    doubleClick(month, month.timeBox(next.startOfDay()).center()); // after the first click July is shown
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0][0].toDateTime().date(), next);
    // Both halves of the double click count for the arrow, so it leads from July over August to
    // September.
    doubleClick(month, {month.width() - 10, 10}); // two quick clicks on the arrow
    EXPECT_EQ(month.date(), QDate(2026, 9, 2));
}

TEST(PlannerPages, KeepsItsViewsOnOneDate) {
    PlannerPages pages;
    pages.resize(1000, 700);
    std::vector<std::pair<int, QDate>> wanted;
    // Plays the part of the owner: notes what the pages ask for and gives them items at once, so
    // that the jump to the next scheduled day has somewhere to go.
    QObject::connect(&pages, &PlannerPages::itemsWanted, &pages, [&] {
        wanted.emplace_back(pages.page(), pages.date());
        pages.shown().setItems({item("a", at(3, 8), 60), item("b", at(25, 8), 60)});
    });
    pages.setDate(thursday);
    pages.show();
    const QDate second(2026, 6, 2), tenth(2026, 6, 10);
    click(pages.month(), pages.month().timeBox(at(2, 0)).center());
    EXPECT_EQ(pages.date(), second);
    // The button is known by both its tooltip and its shortcut. From the 2nd the next day with
    // items is the 3rd.
    for (auto* button : pages.findChildren<QToolButton*>())
        if (button->toolTip() == "Next scheduled day (Alt+N)" && button->shortcut() == QKeySequence("Alt+N")) button->click();
    EXPECT_EQ(pages.date(), QDate(2026, 6, 3));
    doubleClick(pages.month(), pages.month().timeBox(at(10, 0)).center());
    EXPECT_EQ(pages.page(), PlannerPages::Daily);
    EXPECT_EQ(pages.day().date(), tenth);
    press(*pages.findChild<PlannerMonthIndex*>()->findChild<QTableView*>(), Qt::Key_Left);
    EXPECT_EQ(pages.day().date(), QDate(2026, 6, 9)) << "in the small month";
    press(*pages.findChild<PlannerMonthIndex*>()->findChild<QTableView*>(), Qt::Key_Right);
    // Drops the requests of the two keys in the small month, the 9th and back to the 10th, so that
    // the list below holds just the larger steps.
    wanted.resize(wanted.size() - 2);
    press(pages.day(), Qt::Key_PageDown);
    pages.setPage(PlannerPages::Weekly);
    EXPECT_EQ(pages.week().date(), QDate(2026, 6, 11));
    using enum PlannerPages::Page;
    // The click on the 2nd is not among these: its month had been read already, so no items were
    // asked for. Changing to the week asks again, though the date stays the 11th.
    EXPECT_THAT(wanted, ElementsAre(std::pair(Monthly, thursday), std::pair(Monthly, QDate(2026, 6, 3)), std::pair(Daily, tenth),
                                    std::pair(Daily, QDate(2026, 6, 11)), std::pair(Weekly, QDate(2026, 6, 11))));
    pages.setPage(PlannerPages::Monthly);
    click(pages.month(), pages.month().itemBox(1).center());
    EXPECT_EQ(pages.date(), QDate(2026, 6, 25)) << "that of the chosen item";
    pages.findChild<QAbstractButton*>("btnToday")->click();
    EXPECT_EQ(pages.week().date(), QDate::currentDate());
}

// Each day of its months has a place of its own, below its month and weekday.
TEST(PlannerYear, HasOnePlaceForEachDay) {
    PlannerYear year;
    year.resize(900, 500);
    year.setDate(QDate::currentDate());
    year.show();
    QSignalSpy days(&year, &PlannerView::timeSelected);
    const QDate first(QDate::currentDate().year(), QDate::currentDate().month(), 1);
    QDate day = first;
    // Walks on day by day until one has no box, so the loop itself finds how many months are
    // shown; twelve are expected below. Starting with the current month keeps the test valid on
    // whatever day it runs.
    for (; !year.timeBox(day.startOfDay()).isEmpty(); day = day.addDays(1)) {
        days.clear();
        click(year, year.timeBox(day.startOfDay()).center());
        ASSERT_EQ(days.size(), 1) << day.toString().toStdString();
        EXPECT_EQ(days[0][0].toDateTime(), day.startOfDay());
        const QRect today = year.timeBox(day.startOfDay()), next = year.timeBox(day.addDays(1).startOfDay());
        // The last day of a month is left out, since the day after it stands in another month's
        // place. For the others the next day lies further left only after a Saturday, which Qt
        // numbers 6.
        if (day.day() < day.daysInMonth()) {
            EXPECT_EQ(next.left() < today.left(), day.dayOfWeek() == 6) << "a week begins on Sunday";
        }
    }
    EXPECT_EQ(day, first.addMonths(12));

    year.setItems({item("a", first.addMonths(1).startOfDay().addSecs(3600), 60)});
    EXPECT_EQ(year.itemBox(0), year.timeBox(first.addMonths(1).startOfDay()));
    const QString today = "*#626262: " + QString::number(QDate::currentDate().day());
    EXPECT_TRUE((Painted(*year.viewport()).text() + u'\n').contains(today)) << "it stands out";
    year.setDate(first.addDays(5));
    press(year, Qt::Key_Right);
    EXPECT_EQ(year.date(), first.addDays(6));
    year.setDate(first);
    // A page moves the date by one month, but the twelve months shown change only when the date
    // leaves them, as the second PageUp does.
    press(year, Qt::Key_PageDown);
    EXPECT_EQ(year.date(), first.addMonths(1));
    EXPECT_FALSE(year.timeBox(first.startOfDay()).isEmpty()) << "the months shown stay";
    press(year, Qt::Key_PageUp);
    EXPECT_EQ(year.date(), first);
    press(year, Qt::Key_PageUp);
    EXPECT_FALSE(year.timeBox(first.addDays(-1).startOfDay()).isEmpty()) << "the months before";
    // The months shown move on by whole years: month 35 lies in the third twelve, 24 to 35, so 23
    // and 36 have no place.
    year.setDate(first.addMonths(35));
    for (const int months : {23, 24, 35, 36})
        EXPECT_EQ(year.timeBox(first.addMonths(months).startOfDay()).isEmpty(), months == 23 || months == 36) << months;
    EXPECT_TRUE(Painted(*year.viewport()).text().contains(QRegularExpression("\\d-\\d"))) << "day after day";
}
