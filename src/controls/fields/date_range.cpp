/*
 * Keeps a first and a last day in two date edits and shows them as text on the button between the
 * arrows. Nearly every change, from the mode buttons, the menu, the arrows or a typed first day,
 * goes through SetRange; a typed last day goes through endChanged. Both end in report, which
 * renews the text and emits changed if a day differs from the ones last reported. In week and
 * month mode the last day is computed from the first and its edit is disabled.
 */
#include "controls/fields/date_range.h"

#include "controls/dates/range_dialog.h"
#include "controls/fields/check_box.h"
#include "controls/fields/date_edit.h"
#include "controls/house_style.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "core/messages.h"

#include <QApplication>
#include <QContextMenuEvent>
#include <QGridLayout>
#include <QMenu>
#include <QTimer>
#include <QToolButton>

TDateRange::TDateRange(QWidget* parent) : QWidget(parent), text_(new QToolButton), start_(new TQORxDate(this)), end_(new TQORxDate(this)) {
    setMaximumWidth(430);
    setFocusProxy(start_);
    auto* grid = new QGridLayout(this);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->setHorizontalSpacing(house::columnGap);
    grid->setVerticalSpacing(house::rowGap);
    auto* steps = new QHBoxLayout;
    steps->setSpacing(2);
    for (int direction : {-1, 1}) {
        auto* arrow = new QToolButton;
        arrow->setIcon(houseIcon(direction < 0 ? "left" : "right"));
        arrow->setToolTip(direction < 0 ? "Earlier" : "Later");
        arrow->setAutoRepeat(true);
        arrow->setAutoRepeatDelay(750);
        connect(arrow, &QToolButton::clicked, this, handler([this, arrow, direction] {
                    // While the arrow is held, each repeat arrives with the button still down and
                    // counts up; the click on release finds it up and starts again at 0. Counts up
                    // to 3 keep 750 ms, 4 to 11 give 500 ms and 12 or more 250 ms.
                    held_ = arrow->isDown() ? held_ + 1 : 0; // the longer, the faster
                    arrow->setAutoRepeatInterval(held_ > 11 ? 250 : held_ > 3 ? 500 : 750);
                    step(direction);
                }));
        steps->addWidget(arrow);
        // Added right after the left arrow, so that it stands between the two and takes the spare
        // width.
        if (direction < 0) steps->addWidget(text_, 1);
    }
    text_->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    connect(text_, &QToolButton::clicked, this, handler([this] { pickFromYear(); }));
    grid->addLayout(steps, 0, 0, 1, 2);
    grid->addWidget(start_, 1, 0, Qt::AlignLeft);
    grid->addWidget(end_, 2, 0, Qt::AlignLeft);

    start_->SetLabel("Start");
    end_->SetLabel("End");
    for (TQORxDate* date : {start_, end_}) {
        date->SetRequired(true);
        date->setCaptionWidth(std::max(start_->captionWidth(), end_->captionWidth()));
    }
    auto* modes = new QHBoxLayout;
    const char* const captions[] = {"Range", "AutoWeek", "AutoMonth"};
    for (int mode = 0; mode < 3; ++mode) {
        modes_[mode] = new TQORRadioButton(this);
        modes_[mode]->SetLabel(QLatin1String(captions[mode]));
        modes_[mode]->A_QORTColumn = "Mode";
        // A new mode applies the first day again, which recomputes the last one and enables or
        // disables its edit.
        modes_[mode]->OnChange([this] { startChanged(); });
        modes->addWidget(modes_[mode]);
    }
    grid->addLayout(modes, 3, 0, 1, 2);
    grid->setRowStretch(4, 1);
    start_->OnChange([this] {
        // A date that is still being typed must not move the last day; leaving the edit applies it
        // in any case.
        if (!start_->IsHalfTyped()) startChanged();
    });
    start_->OnLeave([this] { startChanged(); });
    end_->OnLeave([this] { endChanged(); });
    for (TQORxDate* date : {start_, end_}) date->OnLeave([date] { date->Load(DateText(date->GetDate())); }); // Esc goes back no further
    // Comes last because it uses the edits and the mode buttons. The changed signal it emits
    // reaches nobody, as nothing can be connected yet.
    SetRange(QDate::currentDate(), QDate::currentDate());
}

// An invalid QDate sorts before every valid one, so without this an empty last day counts as too
// early and is replaced by the first.
void TDateRange::AllowOpen() {
    mayBeOpen_ = true;
    end_->SetAhead(); // what is agreed goes on until a day to come
}

QDate TDateRange::GetStartDate() const { return start_->GetDate(); }
QDate TDateRange::GetEndDate() const { return end_->GetDate(); }
QString TDateRange::GetStartDateSQLText() const { return start_->GetSQLText(); }
QString TDateRange::GetEndDateSQLText() const { return end_->GetSQLText(); }

TDateRange::TDateRangeMode TDateRange::GetRangeMode() const {
    return modes_[drRange]->GetChecked() ? drRange : modes_[drWeek]->GetChecked() ? drWeek : drMonth;
}

// A month that is too short for the day ends on its last: January 31 to February 28.
QDate TDateRange::endOf(const QDate& start, TDateRangeMode mode) {
    if (mode == drWeek) return start.addDays(6);
    const QDate next = start.addMonths(1);
    // Usually the day before the same day of the next month: January 15 ends on February 14, and
    // March 1 on March 31.
    return next.day() < start.day() ? next : next.addDays(-1);
}

// Esc brings back what was shown before one typed.
static void showDay(TQORxDate& edit, const QDate& date) {
    if (edit.GetDate() != date || !edit.ValidDataValue()) edit.Load(DateText(date));
}

// The mode buttons are set without an event because their handler calls this method again. The
// passed last day counts in drRange alone, so callers of the other modes may pass an empty one. A
// last day before the first is silently moved to it: March 10 to March 5 becomes March 10 to March
// 10.
void TDateRange::SetRange(const QDate& start, const QDate& end, TDateRangeMode mode) {
    for (int other = 0; other < 3; ++other) modes_[other]->SetStateWithNoEvent(other == mode);
    showDay(*start_, start);
    showDay(*end_, mode == drRange ? end : endOf(start, mode));
    // Reads the edits, so both days must have been shown before.
    if (endsBeforeStart()) showDay(*end_, start);
    end_->SetEn(mode == drRange);
    report();
}

// While the first day is invalid nothing moves, and the text keeps the last good range.
void TDateRange::startChanged() {
    if (GetStartDate().isValid()) SetRange(GetStartDate(), GetEndDate(), GetRangeMode());
}

// Unlike SetRange, this tells the user when the last day came before the first, then moves it to
// the first.
void TDateRange::endChanged() {
    if (endsBeforeStart()) {
        inform("Start Date must be equal to or before the End Date");
        showDay(*end_, GetStartDate());
        corrected_ = true;
        // A zero timer fires once control is back in the event loop, so JustCorrected stays true
        // for whatever else the current event sets off, such as a save.
        QTimer::singleShot(0, this, [this] { corrected_ = false; });
    }
    report();
}

void TDateRange::report() {
    const QDate start = GetStartDate(), end = GetEndDate();
    const QString form = "MMM d, yyyy";
    text_->setText(houseLocale.toString(start, form) + " - " + houseLocale.toString(end, form));
    if (start == reportedStart_ && end == reportedEnd_) return;
    // Stored before the signal, so that a listener which sets the same days again doesn't set off
    // another one.
    reportedStart_ = start;
    reportedEnd_ = end;
    Q_EMIT changed();
}

// Ctrl turns the way around. A week moves by 7 days and a month by one month, with the last day
// following. Months are cut to their length: from January 31 one goes to February 28, and from
// there back to January 28.
void TDateRange::step(int direction) {
    const int days = QApplication::keyboardModifiers() & Qt::ControlModifier ? -direction : direction;
    const QDate start = GetStartDate(), end = GetEndDate();
    switch (GetRangeMode()) {
    case drWeek: return SetRange(start.addDays(7 * days), {}, drWeek);
    case drMonth: return SetRange(start.addMonths(days), {}, drMonth);
    case drRange: break;
    }
    // In a free range the arrow itself chooses the day to move: left the first, right the last.
    // Ctrl changes only the way, so Ctrl with the left arrow moves the first day one later.
    if (direction < 0) return SetRange(start.addDays(days), end);
    end_->SetDate(end.addDays(days));
    endChanged();
}

void TDateRange::pickFromYear() {
    QDate start = GetStartDate(), end = GetEndDate();
    // Takes the default mode, so a picked range ends an automatic week or month.
    if (pickRange(this, start, end)) SetRange(start, end);
}

void TDateRange::contextMenuEvent(QContextMenuEvent* event) {
    const QDate today = QDate::currentDate();
    QMenu menu;
    const auto add = [this](QMenu& menu, const QString& caption, std::function<void()> body) {
        menu.addAction(caption, this, handler(std::move(body)));
    };
    add(menu, "Date Range Helper", [this] { pickFromYear(); });
    menu.addSeparator();
    add(menu, "Today", [=, this] { SetRange(today, today); });
    // A week begins on the Sunday on or before the day: a Wednesday, day 3, goes back three days,
    // and a Sunday, 7 % 7 = 0, stays.
    add(menu, "This Week", [=, this] { SetWeek(today); });
    add(menu, "This Month", [=, this] { SetMonth(today.year(), today.month()); });
    add(menu, "This Year", [=, this] { SetYear(today.year()); });
    add(menu, "Year to Date", [=, this] { SetRange({today.year(), 1, 1}, today); });
    menu.addSeparator();
    // The submenus belong to the menu and go with it when this method returns.
    QMenu& weeks = *menu.addMenu("Select Week");
    add(weeks, "Last Week", [=, this] { SetWeek(today.addDays(-7)); });
    add(weeks, "This Week", [=, this] { SetWeek(today); });
    add(weeks, "Next Week", [=, this] { SetWeek(today.addDays(7)); });
    QMenu& months = *menu.addMenu("Select Month");
    for (int month = 1; month <= 12; ++month) add(months, houseLocale.monthName(month), [=, this] { SetMonth(today.year(), month); });
    menu.exec(event->globalPos());
}
