/*
 * Dialog for one day's availability, opened by EditAvailability(). It works on hours_, a view of
 * the day taken from the shared DeclaredHours, in quarters of an hour counted from midnight.
 * fill() lists the periods and showSelected() copies the chosen one into the two time fields.
 * Typed times go back through keepTyped() when another row is chosen, a new period is begun, or
 * the user saves; hours_.Keep() then ends the work. A period that began the day before is changed
 * in a second dialog for that day, which shares the same DeclaredHours.
 */
#include "employees/pages/availability_day.h"

#include "controls/fields/combo.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "people/employee_form.h"
#include "screens/forms/dialog_form.h"
#include "terms/hours.h"

#include <QKeyEvent>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>

#include <optional>

namespace {

// Quarters outside the day wrap round: 33 gives 8:15 am, -8 becomes 88 and gives 10:00 pm, 104
// becomes 8 and gives 2:00 am.
QString timeText(int quarter) {
    const QTime time = QTime(0, 0).addSecs(900 * ((quarter + 96) % 96));
    return houseLocale.toString(time, "h:mm ap").toLower();
}

// One entry for each quarter from midnight on, so the index of an item in the combo boxes is also
// its quarter.
QStringList timesOfDay() {
    QStringList times;
    for (int quarter = 0; quarter < 96; ++quarter) times.append(timeText(quarter));
    return times;
}

class TfrmEmployeeAvailabilityDetail : public TBaseOKCancelForm {
public:
    TfrmEmployeeAvailabilityDetail(const EmployeeRef& employee, DeclaredHours& all, const QDate& day, bool isYesterday)
        : TBaseOKCancelForm("EM12"), employee_(employee), all_(all), day_(day), hours_(all, day), isYesterday_(isYesterday) {}

    // A saved change to yesterday is already in the shared hours, so it counts even when this
    // dialog is then cancelled.
    bool Edit() { // false: he leaves both days as they are
        return ShowModal() == Accepted || changedYesterday_;
    }

private:
    QListWidget& lbxAvailability = widget("lbxAvailability", new QListWidget);
    TQORCombo& pdcbStart = field<TQORCombo>("pdcbStart", "From").items(timesOfDay()).notSaved().left();
    TQORCombo& pdcbEnd = field<TQORCombo>("pdcbEnd", "To").items(timesOfDay()).notSaved().right();
    QLabel& lblStartedYesterday =
        widget("lblStartedYesterday", new QLabel("This time period starts on the previous day, so it cannot be edited from this screen"));
    QPushButton& btnEditYesterday = button("btnEditYesterday", "Yesterday", [this] { editYesterday(); });

    void FormCreate() override {
        menu().addItem("New", [this] { beginNew(); });
        menu().addItem("Edit", [this] {
            if (entered_) put();
            beginEdit();
        });
        menu().addItem("Delete", [this] { remove(); });
        lblStartedYesterday.setWordWrap(true);
        btnEditYesterday.setToolTip("Edit yesterday's schedule");
        connect(&lbxAvailability, &QListWidget::currentRowChanged, this, handler([this] { selectAnother(); }));
        connect(&lbxAvailability, &QListWidget::itemDoubleClicked, this, handler([this] { beginEdit(); }));
        FCheckForChanges = true;
        // Index 32 is 8:00 am and 68 is 5:00 pm. They are set before OnChange is connected, so the
        // proposal doesn't count as typed.
        pdcbStart.SetItemIndex(8 * 4);
        pdcbEnd.SetItemIndex(17 * 4);
        fill(0);
        // Must follow fill(), because showSelected() resets entered_. On an empty day "Save" thus
        // takes the proposed hours without any typing.
        entered_ = periods_.empty(); // the usual hours are proposed
        for (TQORCombo* time : {&pdcbStart, &pdcbEnd})
            time->OnChange([this] {
                if (!filling_) entered_ = typed_ = changed_ = true;
            });
    }

    void FormShow() override { setWindowTitle(QString("%1's availability on %2").arg(employee_.fullName(), DateText(day_))); }

    bool ChangesMade() override { return changed_; }

    // The last listed period of this day that begins at or before start wins. With periods from 32
    // and from 52, fill(52) selects the second and fill(0) falls back to the first.
    void fill(int start) { // and selects the period that begins there, or the day's first
        periods_ = hours_.periods();
        // Clearing and refilling would otherwise call selectAnother() while list and periods_
        // disagree. With the signals blocked, showSelected() has to be called by hand at the end.
        const QSignalBlocker blocker(lbxAvailability);
        lbxAvailability.clear();
        int selected = -1;
        for (int i = 0; i < int(periods_.size()); ++i) {
            const DayAvailability::Period& each = periods_[i];
            QString text = timeText(each.from) + " - " + timeText(each.to);
            if (each.startsBefore()) text += QString(" (%1)").arg(DateText(day_.addDays(-1)));
            lbxAvailability.addItem(text);
            if (each.startsBefore()) lbxAvailability.item(i)->setForeground(Qt::gray);
            if (!each.startsBefore() && (selected < 0 || each.from <= start)) selected = i;
        }
        // When the day has just a period from the day before, row 0 is chosen so that its notice
        // shows.
        lbxAvailability.setCurrentRow(std::max(selected, 0));
        showSelected();
    }

    // Null when no row is chosen, as after "New" or on an empty day. The row is an index into
    // periods_, so both must be filled together.
    const DayAvailability::Period* selected() const {
        const int row = lbxAvailability.currentRow();
        return row < 0 || row >= int(periods_.size()) ? nullptr : &periods_[row];
    }

    void SecurityChanged() override {
        TBaseOKCancelForm::SecurityChanged();
        offerChanges();
        menu().MenuItemByCaption("Delete")->setToolTip({}); // it deletes no record
    }

    // Called again after SecurityChanged() of the base form, so that rights don't enable a change
    // that the selected period forbids.
    void offerChanges() {
        const DayAvailability::Period* period = selected();
        for (const char* change : {"Edit", "Delete"}) menu().Enable(change, period && !period->startsBefore());
    }

    void showSelected() {
        const DayAvailability::Period* period = selected();
        const bool before = period && period->startsBefore();
        offerChanges();
        lblStartedYesterday.setVisible(before);
        // The dialog opened for yesterday doesn't offer the day before that, so at most two are
        // stacked.
        btnEditYesterday.setVisible(before && !isYesterday_);
        btnEditYesterday.setEnabled(!changed_); // the day is read again afterwards
        entered_ = typed_ = false;
        // Remembers which period the fields replace. Without one, the times that are typed next
        // are added as a new period.
        edited_ = before || !period ? std::nullopt : std::optional(*period);
        if (!period) return;
        // Setting the fields here must not count as typing, or merely choosing a row would mark
        // the day as changed.
        filling_ = true;
        pdcbStart.SetItemIndex((period->from + 96) % 96);
        pdcbEnd.SetItemIndex((period->to + 96) % 96);
        filling_ = false;
    }

    // While this runs, edited_ is still the period chosen before, so keepTyped() has to come
    // before showSelected(). The list is filled again only once the click has been dealt with, as
    // clearing it now would pull the rows from under it.
    void selectAnother() {
        const bool changes = typed_ && keepTyped();
        showSelected();
        if (changes) // the list still has to take the click
            QMetaObject::invokeMethod(
                this, [this] { fill(selected() ? selected()->from : 0); }, Qt::QueuedConnection);
    }

    void beginNew() { // beside what is listed, and what has been typed so far
        // Forgotten first, so that put() adds the typed times and leaves the period they came from
        // in place.
        edited_.reset();
        if (typed_) put();
        lbxAvailability.setCurrentIndex({}); // after setCurrentRow(-1) it would choose its first row as soon as it has the focus
        // Must come last: losing the row runs selectAnother(), and showSelected() clears the flag.
        // The fields keep their times, and "Save" takes them even if untouched.
        entered_ = true;
        pdcbStart.FocusEdit();
    }

    bool beginEdit() { // false: there is nothing that this day may change
        if (!menu().MenuItemByCaption("Edit")->isEnabled()) return false;
        pdcbStart.FocusEdit();
        return true;
    }

    // The keys edit only while the list has the focus and the period may be changed; otherwise the
    // base form gets them.
    bool FormKeyDown(QKeyEvent& key) override {
        const bool edits = key.key() == Qt::Key_F9 || key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
        return (edits && lbxAvailability.hasFocus() && beginEdit()) || TBaseOKCancelForm::FormKeyDown(key);
    }

    bool keepTyped() { // false: there is nothing to keep
        DayAvailability::Period period{pdcbStart.GetItemIndex(), pdcbEnd.GetItemIndex()};
        if (period.from < 0 || period.to < 0) return false;
        // 10:00 pm to 2:00 am is 88 to 8 and becomes 88 to 104. Equal times become a full 24
        // hours: 32 to 32 is kept as 32 to 128.
        if (period.to <= period.from) period.to += 96; // it passes midnight
        // The old period goes before the new one is put. The other way round, moving 8-12 to 10-14
        // would take 10-12 out again.
        if (edited_) hours_.Put(*edited_, false);
        hours_.Put(period, true);
        return changed_ = true;
    }

    void put() {
        const int from = pdcbStart.GetItemIndex();
        if (keepTyped()) fill(from);
    }

    // Needs a selected period, which offerChanges() ensures by enabling "Delete" only for one that
    // begins on this day.
    void remove() {
        const DayAvailability::Period period = *selected();
        hours_.Put(period, false);
        changed_ = true;
        fill(period.from);
    }

    // The other dialog writes to the same DeclaredHours, and its hours may pass midnight into this
    // day. So hours_ is read anew, which would drop unsaved changes; the button is therefore
    // disabled once there are any.
    void editYesterday() {
        if (!TfrmEmployeeAvailabilityDetail(employee_, all_, day_.addDays(-1), true).Edit()) return;
        changedYesterday_ = true;
        hours_ = DayAvailability(all_, day_);
        changed_ = false;
        fill(0);
    }

    void bSaveClick() override {
        // Only one missing time is refused. With both missing, keepTyped() adds nothing and the
        // earlier changes are still saved.
        if (entered_ && (pdcbStart.GetItemIndex() < 0) != (pdcbEnd.GetItemIndex() < 0))
            return showError("Please enter a start time and an end time.");
        if (entered_) put();
        hours_.Keep();
        // Cleared before the base form goes on, so that ChangesMade() has nothing more to report.
        changed_ = false;
        TBaseOKCancelForm::bSaveClick();
    }

    const EmployeeRef employee_;
    DeclaredHours& all_;
    const QDate day_;
    DayAvailability hours_;
    std::vector<DayAvailability::Period> periods_; // as they are listed
    bool isYesterday_;                             // opened from the day after
    bool changed_ = false, changedYesterday_ = false;
    std::optional<DayAvailability::Period> edited_; // what the times in the fields stand for
    bool entered_ = false;                          // "Save" has to take them over
    bool typed_ = false;                            // so has whatever else is done next
    bool filling_ = false;
};

} // namespace

bool EditAvailability(const EmployeeRef& employee, DeclaredHours& hours, const QDate& day) {
    return TfrmEmployeeAvailabilityDetail(employee, hours, day, false).Edit();
}
