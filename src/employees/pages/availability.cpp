/*
 * Shows an employee's shifts and free hours in a calendar and lets the user change the free ones.
 * read() loads the declared hours and the shifts, and fill() turns them into items whenever the
 * calendar wants some. Commands from labels, keys or the calendar change hours_ in memory, then
 * redraw and mark the form as edited. The database gets the changes in Store, when the form is
 * saved.
 */
#include "employees/pages/availability.h"

#include "controls/form/form_fields.h"
#include "controls/widgets/hover_label.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "employees/pages/availability_day.h"
#include "screens/records/planner_links.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"

#include <QKeyEvent>
#include <QLabel>
#include <QVBoxLayout>

namespace {

// Columns of EM_SELECT_MICRO_AVAIL; subject and notes are there for the day, the week and the month.
enum Column { Start = 1, End, Subject, Notes = 6, Kind = 9 };

struct Calendar : PlannerPages {
    QSize sizeHint() const override { return {740, 560}; } // narrow enough for a record's screen
};

} // namespace

EmployeeAvailability::EmployeeAvailability(FormFields& form, std::function<EmployeeRef()> employee)
    : FormPart(form), employee_(std::move(employee)), calendar_(form.widget("calendar", new Calendar)),
      seen_(*new WhenSeen(calendar_, [this] { read(); })) {
    calendar_.setItemName("available");
    calendar_.addLegend(PlannerMark::Works, "Scheduled");
    calendar_.addLegend(PlannerMark::Available, "Available");
    // The tab order starts at the calendar's Today button, and each label made by command()
    // follows the one before it.
    auto* above = calendar_.findChild<QWidget*>("btnToday");
    const auto command = [&](const char* name, const char* caption, void (EmployeeAvailability::*run)(), bool changes = true) {
        auto* label = new TQORHoverLabel(QLatin1String(caption));
        label->setObjectName(QLatin1String(name));
        calendar_.side().addWidget(label);
        QWidget::setTabOrder(above, label);
        above = label;
        QObject::connect(label, &TQORHoverLabel::clicked, &calendar_, handler([this, run] { (this->*run)(); }));
        // Labels listed here are disabled when the user may not change the employee. Printing
        // passes false and so stays available to him.
        if (changes) changes_.append(label);
    };
    command("lblSetAvailability", "Set Availability", &EmployeeAvailability::set);
    command("lblEditAvailability", "Edit Availability", &EmployeeAvailability::editCurrent);
    command("lblRepeatAvailability", "Repeat Availability", &EmployeeAvailability::repeat);
    command("lblClearAll", "Clear All", &EmployeeAvailability::clearAll);
    command("lblClearCurrent", "Clear Current", &EmployeeAvailability::clearCurrent);
    command("lblPrintSchedule", "Print Schedule", &EmployeeAvailability::print, false);

    calendar_.side().addWidget(weekly_ = new QLabel("Has weekly hours:\nsee Options, Availability"));
    // Hidden until fill() knows whether the hint applies.
    weekly_->hide();

    recordChanges.Listen(&calendar_, "ORDER_SCHEDULE EMPLOYEE_MICRO_AVAILABILITY", [this] {
        // A refresh runs read(), which replaces hours_. With unsaved edits that would throw them
        // away, so changes from elsewhere wait.
        if (!Changed()) seen_.Refresh();
    });
    QObject::connect(&calendar_, &PlannerPages::itemsWanted, &calendar_, handler([this] { fill(); }));
    OfferPlannerLinks(calendar_, [this](const PlannerItem& item) { edit(item.start.date()); });
}

void EmployeeAvailability::SecurityChanged() {
    for (QWidget* change : changes_) change->setEnabled(MayChange());
}

void EmployeeAvailability::Loaded(const QString&) {
    // Drops the previous employee's hours at once. Until read() has run for the new one, fill()
    // draws nothing, KeyDown ignores its keys and Store has nothing to save.
    hours_.reset();
    seen_.Refresh();
}

void EmployeeAvailability::Store(const QString&) {
    // Empty when the calendar wasn't looked at for this employee, and then nothing can have been
    // changed.
    if (hours_) hours_->Save();
}

// --- What is shown

void EmployeeAvailability::read() {
    const QString employee = employee_().id;
    // A new employee has no ID yet, so there is nothing to query.
    if (employee.isEmpty()) return;
    hours_.emplace(employee);
    hasWeekly_ =
        db1.ExecuteCommand(QString("SELECT COUNT(*) FROM EmployeeAvailability WHERE Employee_ID = ") + QuotedStr(employee)) != u'0';
    shifts_ = db1.Query(QString("EXECUTE EM_SELECT_MICRO_AVAIL %1,0").arg(QuotedStr(employee)));
    // fill() isn't called here; it runs when the calendar raises itemsWanted. The date is
    // therefore set last, when hours, weekly flag and shifts are in place.
    calendar_.setDate(calendar_.date());
}

void EmployeeAvailability::fill() {
    if (!hours_) return;
    // The hint shows only when the calendar has no declared periods of its own while weekly hours
    // exist elsewhere.
    weekly_->setVisible(hours_->periods().empty() && hasWeekly_);
    const PlannerPages::Page page = calendar_.page();
    std::vector<PlannerItem> items;
    const auto add = [&](PlannerItem item, const QString& subject, const QString& notes, PlannerMark mark) {
        const QString hours = planner::hours(item.start, item.end);
        // A month has room for one line, so notes replace the subject there and the hours follow.
        // The other pages show hours and subject as caption and the notes below.
        if (page == PlannerPages::Monthly)
            item.text = (notes.isEmpty() ? subject : notes) + u' ' + hours;
        else
            item.caption = hours + u' ' + subject, item.text = notes;
        item.key = subject + item.start.toString(Qt::ISODate);
        item.setMark(mark);
        item.context = ccEmployee;
        items.push_back(std::move(item));
    };
    // Collected while the shifts are drawn, because the free hours further down are worked out
    // against them.
    std::vector<DeclaredHours::Period> work;
    for (int row = 0; row < shifts_.rowCount(); ++row) {
        // Free time is drawn from hours_, which also holds unsaved edits; taking these rows as
        // well would show it twice.
        if (shifts_.value(row, Kind) == "eaAvailable") continue;
        const QDateTime from = QORStrToDateTime(shifts_.value(row, Start));
        const QDateTime to = MinutesLater(QORStrToDateTime(shifts_.value(row, End)), 1); // stored a second early
        work.push_back({from, to});
        // The columns for the three pages lie side by side, so the page number is the offset: page
        // 0 reads columns 3 and 6, page 2 reads 5 and 8.
        add({.start = from, .end = to, .scheduled = true}, shifts_.value(row, Subject + int(page)), shifts_.value(row, Notes + int(page)),
            PlannerMark::Works);
    }
    // The shifts are taken out of the declared periods, so that an hour already assigned isn't
    // also offered as available.
    for (const auto& [from, to] : DeclaredHours::Without(work, hours_->periods()))
        add({.start = from, .end = to, .available = true}, "Available", {}, PlannerMark::Available);
    calendar_.shown().setItems(std::move(items));
}

// --- Commands

DeclaredHours& EmployeeAvailability::hours() {
    if (!hours_) read(); // it has failed before, and the calendar may still show what was known then
    return *hours_;
}

// Redraws from memory without a new query, as read() would bring back the stored hours.
void EmployeeAvailability::changed() {
    fill();
    Edited();
}

void EmployeeAvailability::set() {
    // latest_ goes along so that repeat() can later put the same hours on another day.
    if (SetAvailability(hours(), calendar_.date(), latest_)) changed();
}

void EmployeeAvailability::edit(const QDate& day) {
    // Items in the calendar can be opened even when the labels are disabled, so the right to
    // change is checked here too.
    if (MayChange() && EditAvailability(employee_(), hours(), day)) changed();
}

void EmployeeAvailability::repeat() {
    // A negative span means that nothing has been set yet that could be repeated.
    if (latest_.span < 0) return;
    latest_.Put(hours(), calendar_.date());
    changed();
}

void EmployeeAvailability::clearAll() {
    // With no periods the question isn't asked at all, and the form isn't marked as edited.
    if (hours().periods().empty() ||
        !confirm(QString("Delete %1's MicroAvailability calendar?\r\rAssignments will not be deleted, just the employee's availability.")
                     .arg(employee_().fullName())))
        return;
    hours().Clear();
    changed();
}

void EmployeeAvailability::clearCurrent() {
    // Affects the calendar's current day alone and asks no question, unlike clearAll; the form
    // still has to be saved for it to last.
    hours().Clear(calendar_.date());
    changed();
}

void EmployeeAvailability::print() {
    const WaitCursor wait;
    // The month page is printed, so it has to be brought up first. The calendar stays on it
    // afterwards.
    calendar_.setPage(PlannerPages::Monthly);
    calendar_.month().print(QString("Schedule of ") + employee_().fullName());
}

bool EmployeeAvailability::KeyDown(const QKeyEvent& key) {
    // False leaves the key to others. The keys work only on a visible calendar with loaded hours,
    // so Delete pressed on another tab can't clear a day unseen.
    if (!calendar_.isVisible() || key.modifiers() != Qt::NoModifier || !MayChange() || !hours_) return false;
    switch (key.key()) {
    case Qt::Key_F9:
    case Qt::Key_Return:
    case Qt::Key_Enter: set(); return true;
    case Qt::Key_Delete: clearCurrent(); return true;
    default: return false;
    }
}
