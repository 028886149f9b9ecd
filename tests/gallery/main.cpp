/*
 * Builds six windows of sample data from the program's own controls and shows them. Started
 * without an argument, it stays open as an ordinary application; with a folder as the argument, it
 * sets up a few fields, saves pictures of the windows and of five dialogs there, and ends. The
 * form windows take their menu, page and status bar from Frame and declare their fields through
 * FormFields in member initialisers, so the fields exist by the time the constructor body calls
 * arrange() and loads them.
 */
#include "controls/dates/calendar_dialog.h"
#include "controls/dates/range_dialog.h"
#include "controls/fields/check_box.h"
#include "controls/fields/check_list.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_range.h"
#include "controls/fields/date_time.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "controls/grid/grid.h"
#include "controls/grid/grid_dialogs.h"
#include "controls/house_style.h"
#include "controls/planner/planner_pages.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "controls/widgets/status_bar.h"

#include <QApplication>
#include <QGroupBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QTimer>

namespace {

// Each entry is a code, a dash and a name. The screens and grid cells are given the code alone,
// SPR for Springfield, so a changed code here must be changed there too.
const QStringList branches = {"SPR - Springfield", "TRO - Troy", "MAD - Madison"};
const QStringList statuses = {"1 - Active", "2 - On Assignment", "3 - Inactive"};

// A window with a side menu, as the screens have it.
struct Frame : QWidget {
    // content is made in the initialiser list, before the body puts it in a layout, and the
    // derived windows hand it on to FormFields. The other widgets made here are kept in no member:
    // once in the layout they are children of the window, and Qt deletes them with it.
    explicit Frame(const QString& title) : content(new QWidget) {
        setWindowTitle(title);
        auto* column = new QVBoxLayout(this);
        column->setContentsMargins(0, 0, 0, 0);
        column->setSpacing(0);
        auto* row = new QHBoxLayout;
        row->setSpacing(0);
        auto* menu = new TQORSmoothMenu;
        menu->setProperty("side", "left");
        menu->setFixedWidth(130);
        for (const char* item : {"Close", "Save", "Options", "Refresh", "Delete..."}) menu->addItem(item);
        menu->addGap();
        for (const char* item : {"History", "Calendar", "Print", "Audit Trail"}) menu->addItem(item);
        menu->addGap();
        menu->addItem("Help");
        row->addWidget(menu);
        auto* page = new QVBoxLayout;
        page->setContentsMargins(18, 12, 18, 12);
        page->addWidget(content);
        // The stretch of 1 gives the page all the width that the menu's fixed 130 leaves; the same
        // on the column below gives the row all the height above the status bar.
        row->addLayout(page, 1);
        column->addLayout(row, 1);
        column->addWidget(new TQORStatusBar);
    }
    QWidget* content;
};

// Frame must stay the first base, because bases are built in the order they are listed and
// FormFields(content) reads the pointer that Frame sets. The members then run page, group and
// field in the order they are declared. No field names its page or group, so that order is all
// that ties them together: a member moved past a group line moves to another group.
struct EmployeeScreen : Frame, FormFields {
    QWidget& master = page("Master");
    QGroupBox& person = group("Person");
    TQORxEdit& id = field<TQORxEdit>("pdeEmployeeID", "Employee ID").required().readOnly().length(8);
    TQORxEdit& first = field<TQORxEdit>("pdeFirst", "First Name").required().length(30);
    TQORxEdit& last = field<TQORxEdit>("pdeLast", "Last Name").required().length(30);
    TQORxEdit& nick = field<TQORxEdit>("pdeNick", "Nickname").length(30);
    TQORCombo& branch = field<TQORCombo>("pdcbBranch", "Branch").required().items(branches);
    TQORCombo& status = field<TQORCombo>("pdcbStatus", "Status").required().items(statuses);
    TQORCombo& kind = field<TQORCombo>("pdcbClass", "Classification").items({"TMP - Temporary"});
    TQORxSSN& ssn = field<TQORxSSN>("pdmeSSN", "Social Security");

    QGroupBox& address = group("Mailing address");
    TQORxEdit& street = field<TQORxEdit>("pdeAddress1", "Address 1").length(50);
    TQORxEdit& street2 = field<TQORxEdit>("pdeAddress2", "Address 2").length(50);
    // The lookup's handler is empty, as is that of the jump on the mail field below: the sample
    // has nowhere to go.
    TQORxEdit& postal = field<TQORxEdit>("pdePostal", "Postal Code").length(10).lookup([] {});
    TQORxPhone& phone = field<TQORxPhone>("pdmePhone", "Phone");
    TQORxPhone& mobile = field<TQORxPhone>("pdmeMobile", "Mobile");
    TQORxEdit& mail = field<TQORxEdit>("pdeMail", "EMail").length(75).jump([] {});

    QGroupBox& work = group("Work");
    TQORxDate& available = field<TQORxDate>("pddtAvailable", "Available");
    TQORNumEdit& rate = field<TQORNumEdit>("pdneRate", "Desired Pay Rate").money();
    TQORNumEdit& miles = field<TQORNumEdit>("pdneMiles", "Miles to Work").whole();
    TQORCheckbox& transport = field<TQORCheckbox>("pdckTransport", "Has own transport");
    TQORxMemo& note = field<TQORxMemo>("pdmemoNote", "Comment").length(254);

    QWidget& assignment = page("Shared room");
    QGroupBox& hours = group("Hours");
    TQORNumEdit& weekly = field<TQORNumEdit>("pdneWeekly", "Hours / Comment").whole();
    // The caption before it, "Hours / Comment", speaks for both fields, so this one has an empty
    // caption and beside(). It has to follow its partner directly; the extension and the bill
    // rates below work the same way.
    TQORxEdit& weeklyText = field<TQORxEdit>("pdeWeekly", "").length(50).beside();
    TQORxPhone& office = field<TQORxPhone>("pdmeOffice", "Phone / Ext");
    TQORMaskEdit& officeExt = field<TQORMaskEdit>("pdmeOfficeExt", "").mask(TQORMaskEdit::PhoneExt).beside();
    TQORxEditKey& caller = field<TQORxEditKey>("pdeCaller", "Caller ID").length(8).wide();
    TQORxEdit& callerText = field<TQORxEdit>("pdeCallerText", "Comment").length(50).beside();
    QGroupBox& rates = group("Pay and Bill Rates", {"Pay", "Bill"});
    TQORNumEdit& pay = field<TQORNumEdit>("pdnePay", "Regular").money().required();
    TQORNumEdit& bill = field<TQORNumEdit>("pdneBill", "").money().beside();
    TQORNumEdit& overtimePay = field<TQORNumEdit>("pdneOTPay", "Overtime").money();
    TQORNumEdit& overtimeBill = field<TQORNumEdit>("pdneOTBill", "").money().beside();

    QWidget& biography = page("Other kinds");
    QGroupBox& kinds = group("Less common fields");
    TQORDateTime& start = field<TQORDateTime>("pddtStart", "Interview");
    TQORLinkEdit& site = field<TQORLinkEdit>("pdleSite", "Web Site");
    TQORLinkEdit& mail2 = field<TQORLinkEdit>("pdleMail", "EMail").mail();
    TQORLabel& city = field<TQORLabel>("lblCity", "City");
    TQORMaskEdit& ext = field<TQORMaskEdit>("pdmeExt", "Extension");
    TQORxFax& fax = field<TQORxFax>("pdmeFax", "Fax").readOnly();
    TQORxEdit& secret = field<TQORxEdit>("pdePassword", "Password").password();
    QGroupBox& period = group("Period");
    // widget takes a control that is already made, where field makes one from its type, so this is
    // the way in for controls that need arguments of their own or have no caption.
    TDateRange& range = widget("drPeriod", new TDateRange);
    TQORHoverLabel& more = widget("lblMore", new TQORHoverLabel("Show the employee's history"));
    QGroupBox& roles = group("Roles");
    TQORCheckListBox& list = widget("clRoles", new TQORCheckListBox);

    EmployeeScreen() : Frame("Employee Master - Smith, Marcus"), FormFields(content) {
        // The members are initialised before this body runs, so every field of the screen has been
        // declared when arrange() is called.
        arrange();
        resize(900, 640);
        id.Load("00000012");
        first.Load("Marcus");
        last.Load("Smith");
        branch.Load("SPR");
        status.Load("1");
        kind.Load("TMP");
        ssn.Load("123456789");
        street.Load("418 Linden Street");
        postal.Load("62704");
        phone.Load("5550142111");
        mobile.Load("5550142188");
        mail.Load("marcus.smith@example.com");
        available.Load("12/31/2026");
        rate.Load("1234.5");
        transport.Load("1");
        start.Load("12/31/2026 2:30 PM");
        site.Load("http://example.com");
        mail2.Load("marcus.smith@example.com");
        city.Load("Springfield / IL     Sangamon     United States");
        // The mask is set on the control itself here, while officeExt gets the same one in its
        // declaration through mask().
        ext.SetMaskType(TQORMaskEdit::PhoneExt);
        fax.Load("5550142199");
        secret.Load("secret");
        // The second argument is true where the name begins with S, so for Service and Sales, and
        // false for Recruiting and Payroll.
        for (const char* role : {"Service", "Sales", "Recruiting", "Payroll"}) list.Add(role, *role == 'S');
        note.Load("Prefers mornings.\nCall before noon.");
    }
};

struct OptionsDialog : Frame, FormFields {
    QGroupBox& what = group("Print");
    TQORRadioButton& all = field<TQORRadioButton>("rbAll", "All employees", "What");
    TQORRadioButton& some = field<TQORRadioButton>("rbSome", "Selected employees", "What");
    QGroupBox& options = group("Options");
    TQORxDate& from = field<TQORxDate>("pddtFrom", "From").required();
    TQORxDate& to = field<TQORxDate>("pddtTo", "Through").readOnly();
    TQORCombo& order = field<TQORCombo>("pdcbOrder", "Order by").items({"Name", "Branch"});
    TQORCheckbox& notes = field<TQORCheckbox>("pdckNotes", "With notes");
    TQORCheckbox& old = field<TQORCheckbox>("pdckOld", "With former employees").readOnly();
    QPushButton& print = widget("bPrint", new QPushButton("Print"));
    QPushButton& cancel = widget("bCancel", new QPushButton("Cancel"));

    OptionsDialog() : Frame("Print Options"), FormFields(content) {
        // Both radio buttons belong to "What", so they need different values to be told apart.
        // This one gets 2 before arrange(), and the other is loaded with 1 afterwards.
        some.A_SelectValue = 2;
        arrange();
        resize(520, 420);
        all.Load("1");
        old.Load("1");
        to.Load("1/31/2027");
    }
};

struct EmployeeList : Frame, FormFields {
    TQORxEdit& find = field<TQORxEdit>("pdeFind", "Find").length(50);
    TQORCheckbox& active = field<TQORCheckbox>("pdckActive", "Active only").right();
    TQORGridSQL& grid = widget("viewGridSQL", new TQORGridSQL("GALLERY"));

    EmployeeList() : Frame("Employee Lookup"), FormFields(content) {
        arrange();
        resize(900, 560);
        const char* cities[] = {"Springfield / IL", "Troy / MI", "Madison / WI", "Dayton / OH"};
        // The cells are set without a row number, so they rely on the row just added being the
        // current one, and AddBlankRow must come first in each round. The remainders vary the data
        // in a fixed way, which keeps the pictures the same from run to run: every third row is a
        // Smithson and every fourth is selected.
        for (int i = 1; i <= 60; ++i) {
            grid.AddBlankRow();
            grid.SetCellText("Name", i % 3 ? "Smith, Jordan" : "Smithson, Marcus");
            grid.SetCellText("Select", i % 4 ? "0" : "1");
            grid.SetCellText("City", cities[i % 4]);
            // From 2037 in the first row to 4220 in the last, the number keeps its four digits.
            grid.SetCellText("Phone", QString("(555) 014-%1").arg(2000 + 37 * i));
            grid.SetCellText("Pay Rate", QString("$%1.50").arg(12 + i % 9));
            // The day runs from 1 to 28, so it exists in any month, and is filled up to two
            // digits: row 27 gives 28 and row 28 gives 01.
            grid.SetCellText("Last Contact", QString("12/%1/2026").arg(1 + i % 28, 2, 10, QChar('0')));
        }
        // Rows other than 5 get an invalid QColor, which stands for no colour of their own.
        grid.SetRowColour([this](int row) { return row == 5 ? house::missing : QColor(); });
        grid.SetRow(4);
    }
};

// Lines typed in place: given ones, down the columns, and a list that grows.
struct TypedLines : Frame, FormFields {
    QGroupBox& slip = group("Time slip");
    TQORGridSQL& hours = widget("gridHours", new TQORGridSQL("GALLERY_SLIP"));
    // The condition is false for the bonus line. It reads hours through isFixed, so hours has to
    // be declared above this member.
    TQORNumEdit& units = hours.typed<TQORNumEdit>("Pay Units", [this](int row) { return !isFixed(row); }).decimals(2);
    TQORNumEdit& rate = hours.typed<TQORNumEdit>("Pay Rate").decimals(2);
    QGroupBox& order = group("Purchase order");
    TQORGridSQL& articles = widget("gridArticles", new TQORGridSQL("GALLERY_PURCHASES"));
    TQORCombo& branch = articles.typed<TQORCombo>("Branch").items(branches);
    TQORxEdit& article = articles.typed<TQORxEdit>("Article").required().length(30);
    TQORxDate& needed = articles.typed<TQORxDate>("Needed");
    TQORNumEdit& quantity = articles.typed<TQORNumEdit>("Quantity").whole().range(0, 999);
    TQORNumEdit& price = articles.typed<TQORNumEdit>("Price").money();
    TQORCheckbox& taxable = articles.typed<TQORCheckbox>("Taxable");

    TypedLines() : Frame("Lines typed in place"), FormFields(content) {
        hours.SetTotals({"Pay Units", "Pay Extended"});
        // Either factor changes the product, so both fields work out the line again. The row is
        // asked for when the change happens, not when the handler is set.
        for (TQORNumEdit* field : {&units, &rate}) field->OnChange([this] { extend(hours.GetRow()); });
        const char* codes[] = {"REG Regular hours 40.00 16.50", "OT Overtime 5.00 24.75", "DT Doubletime 0.00 33.00", "BON Bonus 1.00 0.00",
                               "MIL Mileage 0.00 0.00"};
        for (const char* code : codes) {
            // The first word is the code, the last two are units and rate, and whatever lies
            // between is the description, however many words it has. "REG Regular hours 40.00
            // 16.50" has five words, so mid(1, 2) gives "Regular hours".
            const QStringList words = QString(code).split(' ');
            const int row = hours.AddBlankRow();
            hours.SetCellText("Pay Code", words.first());
            hours.SetCellText("Description", words.mid(1, words.size() - 3).join(' '));
            hours.SetCellText("Pay Units", words[words.size() - 2]);
            hours.SetCellText("Pay Rate", words.last());
            // The given lines need their amount from the start, before anyone types: 40.00 times
            // 16.50 puts 660.00 in the first.
            extend(row);
        }
        for (int line = 0; line < 4; ++line) articles.AddBlankRow();
        articles.SetTotals({"Quantity"});
        arrange();
        resize(900, 620);
    }
    bool isFixed(int row) const { return hours.CellText("Pay Code", row) == "BON"; }
    void extend(int row) {
        const double amount = hours.CellText("Pay Units", row).toDouble() * hours.CellText("Pay Rate", row).toDouble();
        hours.SetCellText("Pay Extended", QString::number(amount, 'f', 2), row);
    }
};

// A week with a busy day.
struct Planner : PlannerPages {
    Planner() {
        setWindowTitle("Planner");
        resize(1200, 680);
        addLegend(PlannerMark::Works, "Scheduled");
        addLegend(PlannerMark::Available, "Available");
        // Must come before the loop, which takes the day of its items from date().
        setDate(QDate(2026, 12, 30));
        setPage(Weekly);
        // The times overlap on purpose for the layout: from 9:00 to 9:30 four entries run side by
        // side, and later three.
        const struct {
            const char *from, *to, *caption, *text;
        } shifts[] = {{"08:00", "10:00", "Interview", "Sharon Ford<br>Warehouse Worker"},
                      {"08:30", "09:30", "Call", "Dorsey Auto Parts"},
                      {"09:00", "12:00", "Orientation", "Five new people, room 2"},
                      {"09:00", "09:30", "Call", "Midway Plastics"},
                      {"10:00", "11:00", "Visit", "Prairie Foods / Bakery"},
                      {"10:30", "12:30", "Interview", "Paul Patterson"},
                      {"11:00", "11:30", "Call", "Hollis Department Stores"},
                      {"13:00", "17:00", "Payroll", "Check the week's slips"},
                      {"13:30", "14:00", "Call", "Grand Lake Hotel"}};
        std::vector<PlannerItem> items;
        for (const auto& shift : shifts) {
            PlannerItem item;
            // The two times together make the key, "08:0010:00" for the first. It is unique only
            // while no two shifts share both their start and their end.
            item.key = QString(shift.from) + shift.to;
            item.start = QDateTime(date(), QTime::fromString(shift.from, "hh:mm"));
            item.end = QDateTime(date(), QTime::fromString(shift.to, "hh:mm"));
            item.caption = shift.caption;
            item.text = shift.text;
            // The size is read before the item is added, so the first, fourth and seventh entries
            // get the colour for Available.
            item.color = planner::lookOf(items.size() % 3 ? PlannerMark::Works : PlannerMark::Available).color;
            items.push_back(item);
        }
        // The three views get the same items, so the day and month pages that main turns to later
        // are filled as well.
        for (PlannerView* view : std::initializer_list<PlannerView*>{&day(), &week(), &month()}) view->setItems(items);
    }
};

// An order's days: how many of its places are filled.
struct OrderDays : QWidget {
    // Held as a member, not made with new: it is destroyed before the base window deletes its
    // remaining children, and leaves its parent as it goes.
    PlannerMonth month;
    OrderDays() {
        setWindowTitle("Days of an order");
        resize(1100, 620);
        auto* column = new QVBoxLayout(this);
        column->addWidget(new PlannerJumps(month), 0, Qt::AlignRight);
        column->addWidget(&month, 1);
        auto* legend = new PlannerLegend(Qt::Horizontal);
        legend->add(PlannerMark::Short, "Short");
        legend->add(PlannerMark::Filled, "Full");
        column->addWidget(legend);
        month.setDate(QDate(2027, 1, 14));
        std::vector<PlannerItem> items;
        // Runs from Monday, December 28 through February 4, so January is filled with some days on
        // either side; Sundays are left empty.
        for (QDate day(2026, 12, 28); day < QDate(2027, 2, 5); day = day.addDays(1)) {
            if (day.dayOfWeek() == 7) continue;
            PlannerItem item;
            item.key = day.toString(Qt::ISODate);
            item.start = QDateTime(day, QTime(8, 0));
            item.end = QDateTime(day, QTime(16, 0));
            item.wholeDay = true;
            item.needed = day.dayOfWeek() == 6 ? 40 : 5;
            // The remainder scatters values from 0 to 10 over the days, and min keeps them within
            // the places needed. The 14th gives 98 % 11 = 10, held to 5 and so full; the 11th
            // gives 0. A Saturday needs 40 and is therefore short every time.
            item.assigned = std::min(item.needed, day.day() * 7 % 11);
            item.setMark(item.assigned < item.needed ? PlannerMark::Short : PlannerMark::Filled);
            items.push_back(item);
            // Only January 21 falls in the range. The day's item is already copied into the list,
            // so it can be changed and added again as a second entry. start must take the old end
            // before end moves on: 16:00 to 19:00.
            if (day.day() == 21) {
                item.needed = 0;
                item.caption = "Order 00000102";
                item.start = item.end;
                item.end = item.start.addSecs(3 * 3600);
                item.setMark(PlannerMark::Works);
                items.push_back(item);
            }
        }
        month.setItems(std::move(items));
    }
};

} // namespace

// A dialog waits for its user, so its picture is taken from behind.
template <class Open>
static void shootDialog(const QString& file, Open open) {
    // The timer has to be started before open(), which doesn't return while its dialog is up; the
    // dialog's own event loop then lets the timer fire. Closing the dialog is what makes open()
    // return, so that the next picture can be taken. If no dialog is up after 300 milliseconds,
    // nothing is saved.
    QTimer::singleShot(300, [file] {
        QWidget* dialog = QApplication::activeModalWidget();
        if (!dialog) return;
        dialog->grab().save(file);
        dialog->close();
    });
    open();
}

int main(int argc, char** argv) {
    QApplication application(argc, argv);
    // Applied before the first window is built, so that they all start out with the style.
    applyHouseStyle(application);

    EmployeeScreen employee;
    OptionsDialog options;
    EmployeeList list;
    TypedLines lines;
    Planner planner;
    OrderDays days;
    for (QWidget* window : std::initializer_list<QWidget*>{&employee, &options, &list, &lines, &planner, &days}) window->show();
    if (argc < 2) return QApplication::exec();

    employee.phone.FocusEdit();
    lines.articles.AddBlankRow();
    // Splits at the first blank: the column's title before it, the value after it. A title of two
    // words wouldn't work here.
    for (const char* cell : {"Branch SPR", "Article Paper", "Needed 12/27/2026", "Quantity 5", "Price $12.50", "Taxable 1"})
        lines.articles.SetCellText(QString(cell).section(' ', 0, 0), QString(cell).section(' ', 1));
    lines.hours.EditCell("Pay Units", 2);
    // Lets Qt deal with the waiting focus, layout and paint events, so that the pictures show the
    // open editors. The same call precedes the later grabs for the same reason.
    QApplication::processEvents();
    // The pictures are numbered from 1 in the order of this list, so a window put in the middle
    // renames those after it.
    int number = 0;
    for (QWidget* window : std::initializer_list<QWidget*>{&employee, &options, &list, &lines, &planner, &days})
        window->grab().save(QString("%1/gallery_%2.png").arg(argv[1]).arg(++number));
    const QString folder = QString::fromLocal8Bit(argv[1]);
    // Bill is on the page "Shared room" and start on "Other kinds"; giving them the focus is the
    // only step taken here to bring up their pages.
    employee.bill.FocusEdit();
    QApplication::processEvents();
    employee.grab().save(folder + "/gallery_room.png");
    employee.start.FocusEdit();
    QApplication::processEvents();
    employee.grab().save(folder + "/gallery_kinds.png");
    // The weekly page is left out because the numbered picture of the planner already shows it.
    for (PlannerPages::Page page : {PlannerPages::Daily, PlannerPages::Monthly}) {
        planner.setPage(page);
        QApplication::processEvents();
        planner.grab().save(folder + (page == PlannerPages::Daily ? "/gallery_day.png" : "/gallery_month.png"));
    }
    // Handed to the dialog by reference in the lambda, which is fine because shootDialog calls it
    // before it returns.
    QDate start(2026, 12, 28), end(2027, 1, 5);
    shootDialog(folder + "/gallery_year.png", [&] { pickRange(&employee, start, end); });
    shootDialog(folder + "/gallery_sort.png", [&] { list.grid.AdvancedSortClick(); });
    shootDialog(folder + "/gallery_print.png", [&] { list.grid.PrintGridClick(); });
    shootDialog(folder + "/gallery_lookup.png", [&] { employee.branch.LoadLookupSelection(); });
    shootDialog(folder + "/gallery_calendar.png", [&] { pickDate(&employee, QDate(2026, 12, 31)); });
    return 0;
}
