/*
 * Keeps an employee's availability record: dates, pay, travel, shifts and restrictions, either as
 * a screen of its own or as a step of the directed add. Loading fills the fields, and a new record
 * also gets a usual shift for each day. showSchedule then chooses between the weekly shifts and
 * the totals from the calendar. It runs when the form is shown, when a visible form is loaded
 * again and when its window is activated again, so hours changed in the calendar, which opens as
 * another screen, are read afresh on coming back.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/widgets/hover_label.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "employees/yearly_pay.h"
#include "people/directed_add.h"
#include "screens/records/named_fields.h"

#include <QEvent>
#include <QGroupBox>
#include <QPushButton>

namespace {

// The calendar page of the employee's master, where the hours of single days are kept.
const QString calendarPage = "EMPLOYEECALENDAR";

class TfrmEmpAvail : public TBaseFormDirectedAdd {
public:
    // The record is keyed by Employee_ID, so the employee's id serves as owner and as key, and the
    // second argument is ignored.
    explicit TfrmEmpAvail(const EmployeeRef& employee, const QString& = {})
        : TBaseFormDirectedAdd("EM12", {"EmployeeAvailability", "Employee_ID"}, employee, employee.id) {
        FFormName = "frmEmployeeAvailability";
        // Must stand in the body: the four fields are bound by member initialisers, which have all
        // run by now.
        KeepPayEqual(pdnumWage, pdnumSalary);
        KeepPayEqual(pdneWageDesired, pdneSalaryDesired);
    }

private:
    // The check reads pdmeLastDate, which is bound after this member, so it must not run while the
    // form is still being constructed. Both dates share datesCross and differ only in the message.
    TQORxDate& pdmeFirstDate =
        field<TQORxDate>("pdmeFirstDate", "First Date Available", "First_Date_Available").ahead().required().left().refuses([this] {
            return datesCross() ? "Start date cannot be later than the last date available" : QString();
        });
    TQORxDate& pdmeLastDate =
        field<TQORxDate>("pdmeLastDate", "Last Date Available", "Last_Date_Available").ahead().right().refuses([this] {
            return datesCross() ? "Last date available cannot be before the start date" : QString();
        });
    TQORNumEdit& pdnumWage = field<TQORNumEdit>("pdnumWage", "Wage/Salary Required", "Wage_Required").money().required().left();
    TQORNumEdit& pdnumSalary = field<TQORNumEdit>("pdnumSalary", "Yearly", "salary_required").money().required().right();
    TQORNumEdit& pdneWageDesired = field<TQORNumEdit>("pdneWageDesired", "Wage/Salary Desired", "WageDesired").money().left();
    TQORNumEdit& pdneSalaryDesired = field<TQORNumEdit>("pdneSalaryDesired", "Yearly", "SalaryDesired").money().right();
    TQORNumEdit& pdnumHour = field<TQORNumEdit>("pdnumHour", "Hour Preference", "Weekly_Hour_Preference").decimals(2).required();
    TQORNumEdit& pdnumTravel = field<TQORNumEdit>("pdnumTravel", "Travel Distance", "Maximum_Travel_Mileage").whole().required();
    TQORCombo& pdcbTransport = field<TQORCombo>("pdcbTransport", "Transportation", "Transportation").codes("io_transportation").required();
    TQORCheckbox& pdckOvertime = field<TQORCheckbox>("pdckOvertime", "Overtime OK", "Overtime");
    TQORCombo& pdcbNotice = field<TQORCombo>("pdcbNotice", "Notice Required", "Notice_Required").codes("io_noticerequired").required();
    TQORCombo& pdcbDuration =
        field<TQORCombo>("pdcbDuration", "Assignment Duration", "Assignment_Duration").codes("io_assignmentduration").required();
    TQORxEdit& pdeUser1 = field<TQORxEdit>("pdeUser1", "UD 1", "User_Defined_1");
    TQORxEdit& pdeUser2 = field<TQORxEdit>("pdeUser2", "UD 2", "User_Defined_2");

    // One of these two is seen.
    QGroupBox& tsShifts = group("Shifts");
    // The seven days are built alike by shift(). chooseUsualShift lists them by name, so a day
    // field added here has to be added there as well.
    TQORCombo& pdcbMonday = shift("pdcbMonday", "Monday", "Monday_Shift");
    TQORCombo& pdcbTuesday = shift("pdcbTuesday", "Tuesday", "Tuesday_Shift");
    TQORCombo& pdcbWednesday = shift("pdcbWednesday", "Wednesday", "Wednesday_Shift");
    TQORCombo& pdcbThursday = shift("pdcbThursday", "Thursday", "Thursday_Shift");
    TQORCombo& pdcbFriday = shift("pdcbFriday", "Friday", "Friday_Shift");
    TQORCombo& pdcbSaturday = shift("pdcbSaturday", "Saturday", "Saturday_Shift");
    TQORCombo& pdcbSunday = shift("pdcbSunday", "Sunday", "Sunday_Shift");
    TQORHoverLabel& lblMicroAvailability = widget("lblMicroAvailability", new TQORHoverLabel("Use MicroAvailability"));

    QGroupBox& tsMicroAvail = group("MicroAvailability");
    // These two labels have no column: showSchedule fills them, and only when the calendar holds
    // available minutes.
    TQORLabel& lblTotalHoursUnscheduled = field<TQORLabel>("lblTotalHoursUnscheduled", "Remaining Available Hours:");
    TQORLabel& lblTotalHoursScheduled = field<TQORLabel>("lblTotalHoursScheduled", "Scheduled Hours:");
    QPushButton& btnCalendar = button("btnCalendar", "&Calendar", [this] { openCalendar(); });

    QGroupBox& restrictionsGroup = group(" Restrictions ");
    TQORCheckbox& pdckLayOff = field<TQORCheckbox>("pdckLayOff", "Layoff / Recall", "Layoff");
    TQORCheckbox& pdckStudent = field<TQORCheckbox>("pdckStudent", "Student", "Student").right();
    TQORxMemo& pdmemoRestriction = field<TQORxMemo>("pdmemoRestriction", "", "Comment");

    TQORCombo& shift(const char* name, const char* day, const char* column) {
        return field<TQORCombo>(name, day, column).codes("io_shiftavailability").required();
    }

    // Open ends are allowed. Without a last date nothing crosses, and a missing first date is an
    // invalid QDate, which sorts before any valid one. Equal dates pass too, for a single day of
    // availability.
    bool datesCross() const {
        const QDate first = pdmeFirstDate.GetDate(), last = pdmeLastDate.GetDate();
        return last.isValid() && first > last;
    }

    void FormCreate() override {
        NameFields({{pdeUser1, "Availability_UD_1"}, {pdeUser2, "Availability_UD_2"}});
        lblMicroAvailability.setToolTip("Set this employee's availability schedule");
        connect(&lblMicroAvailability, &TQORHoverLabel::clicked, this, handler([this] { useMicroAvailability(); }));
    }

    void AfterLoad() override {
        TBaseFormDirectedAdd::AfterLoad();
        // Only a new record is prefilled; a stored one keeps the shifts it was saved with.
        if (FWasNew) chooseUsualShift();
        // While the form is still hidden this is left to FormShow, so that the totals aren't
        // queried twice on opening.
        if (isVisible()) showSchedule(); // refreshed
    }

    void FormShow() override { showSchedule(); }

    void chooseUsualShift() {
        // The code '#' wins if the table has it, otherwise the lowest code is taken. With codes 1,
        // 2 and # the answer is #; with 1 and 2 it is 1.
        const QString usual = db1.ExecuteCommand("SELECT ISNULL((SELECT Code FROM IO_ShiftAvailability WHERE Code = '#'), "
                                                 "(SELECT MIN(Code) FROM IO_ShiftAvailability))");
        // A day that has a code already is passed over, so a value filled in earlier during
        // loading survives.
        for (TQORCombo* day : {&pdcbMonday, &pdcbTuesday, &pdcbWednesday, &pdcbThursday, &pdcbFriday, &pdcbSaturday, &pdcbSunday})
            if (day->GetCDCode().isEmpty()) day->SelectCode(usual);
    }

    // First and last day, minutes available, minutes scheduled. An older server knows none of them.
    ResultSet dailyTotals() const {
        const QuietErrors quiet;
        try {
            // A failure that arrives as EAbort becomes an empty result, which showSchedule reads
            // as zero minutes. The form then falls back to the weekly shifts instead of failing to
            // open.
            return db1.Query(QString("EXECUTE GRID_EMPLOYEE_AVAILABILITY_TOTALS ") + QuotedStr(employee().id));
        } catch (const EAbort&) {
            return {};
        }
    }

    // Nobody has typed what the calendar says: who only looks isn't asked to save it. What somebody types stays.
    static void follow(TQORxDate& date, const QString& day) {
        if (!date.CheckChange()) date.Load(day);
    }

    // Where somebody keeps the hours of single days, they take the place of the weekly shifts.
    void showSchedule() {
        // Weekly shifts are the default. They stay when the compatibility setting is on, in which
        // case the totals aren't even queried, and when there is no row or no available minute.
        bool micro = false;
        if (!db1.Config(Key::BackOfficeCompatibility)) {
            const ResultSet totals = dailyTotals();
            // Column 2 holds minutes: 2400 is shown as 40.0 hours. Zero means that no calendar is
            // kept, whatever the other columns say.
            const double available = totals.isEmpty() ? 0 : totals.value(0, 2).toDouble();
            micro = available != 0;
            if (micro) {
                // The dates are touched only in calendar mode; with weekly shifts they remain as
                // the record has them.
                follow(pdmeFirstDate, totals.value(0, 0));
                follow(pdmeLastDate, totals.value(0, 1));
                lblTotalHoursUnscheduled.Load(houseLocale.toString(available / 60, 'f', 1));
                lblTotalHoursScheduled.Load(QString::number(totals.value(0, 3).toDouble() / 60, 'f', 1));
            }
        }
        showGroups(micro);
    }

    // Exactly one of the two groups is visible after this. The link that switches to the calendar
    // is also withheld in the wizard, from a user who may not save, and where the calendar page
    // can't be opened.
    void showGroups(bool micro) {
        tsShifts.setVisible(!micro);
        tsMicroAvail.setVisible(micro);
        lblMicroAvailability.setVisible(!WizardMode() && MaySave() && !db1.Config(Key::BackOfficeCompatibility) && CanOpen(calendarPage));
        btnCalendar.setEnabled(CanOpen(calendarPage));
    }

    // The schedule may have been changed in the calendar meanwhile.
    void changeEvent(QEvent* event) override {
        TBaseFormDirectedAdd::changeEvent(event);
        // std::exchange returns the old flag while setting it, so the first activation of the
        // visible window only marks it, and later ones reload. It stands last in the condition so
        // that the flag isn't set by an event that fails the other tests.
        if (event->type() == QEvent::ActivationChange && isActiveWindow() && isVisible() && std::exchange(activated_, true))
            runHandler([this] { showSchedule(); });
    }

    void useMicroAvailability() {
        if (!confirm("Creating a MicroAvailability schedule for this employee will override the Monday to Sunday shift options below.\r"
                     "You will not be able to view these fields again unless you choose to Clear All on the employee's MicroAvailability "
                     "schedule.\rWe suggest that you enter the current shift information into the restrictions field below if you do not "
                     "want to lose it.\r\rContinue?"))
            return;
        // Switches before a single hour exists, so the form shows the calendar group at once.
        // Nothing is stored here: if the calendar is left empty, the next showSchedule finds zero
        // minutes and brings the weekly shifts back.
        showGroups(true);
        openCalendar();
    }

    void openCalendar() { OpenScreen({.screen = calendarPage, .owner = employee().id}); }

    bool activated_ = false; // once before: the first time it has just been shown
};

} // namespace

void RegisterAvailability() { RegisterEmployeeRecords<TfrmEmpAvail>("EM12"); }
