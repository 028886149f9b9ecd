/*
 * Reads how an employee stands and shows it in a header of two lines. EmployeeSummary::Read
 * fetches the master row with its counts and turns it into texts ready for display;
 * EmployeeHeader::Show spreads them over the labels. The status in brackets comes separately,
 * through ShowStatus. Double clicks on the résumé and hot list labels leave the header as signals,
 * and it takes no action of its own on them. The configuration decides whether the résumé line
 * ends with the last contact or with a count of DNSBs.
 */
#include "employees/summary.h"

#include "controls/house_style.h"
#include "core/dates.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"

#include <QBoxLayout>
#include <QEvent>
#include <QLabel>

EmployeeSummary EmployeeSummary::Read(const QString& employeeID) {
    const QString id = QuotedStr(employeeID);
    // The count is made only if it will be shown; otherwise an empty literal keeps the DNSBs
    // column in the statement. The ID is filled in already here, because the arg call with two
    // texts below doesn't replace placeholders inside the texts it inserts.
    const QString contact = db1.Config(Key::ShowLastContact)
                                ? "''"
                                : QString("(SELECT COUNT(*) FROM OrderAssignment WHERE DNSBCode <> 0 AND Employee_ID = %1)").arg(id);
    // MAX and COUNT make each subquery give one value however many rows it meets; of several
    // onboarding requests, the text that sorts last is shown. Sendouts counts rows and Orders
    // different orders: three rows for two orders give "Sendouts: 3, Orders: 2".
    const ResultSet row =
        db1.Query(QString("SELECT RTRIM(Last_Name) + ', ' + RTRIM(First_Name) AS Name, Status, ApprovalPending, Assignment_Active_Count, "
                          "Assignment_Active_SoftBooked_Count, CALC_Estimated_End, hotdate, hotcomment, "
                          "(SELECT MAX(R.last_status + ' - ' + C.name) FROM ONBOARDING_REQUESTS R, ONBOARDING_STATUS_CODES C "
                          "WHERE R.EMPLOYEE_ID = %1 AND R.last_status = C.onboarding_status_id) AS Onboarding, "
                          "(SELECT COUNT(*) FROM resumestatus WHERE EMPLOYEEKEY = %1) AS Sendouts, "
                          "(SELECT COUNT(DISTINCT orderkey) FROM resumestatus WHERE EMPLOYEEKEY = %1) AS Orders, "
                          "(SELECT MAX(modifydatetime) FROM resume WHERE EMPLOYEE_ID = %1) AS ResumeUpdated, %2 AS DNSBs "
                          "FROM EmployeeMaster WHERE EMPLOYEE_ID = %1")
                      .arg(id, contact));
    // An unknown ID gives the defaults of the struct: no name, but active and approved.
    if (row.isEmpty()) return {};
    const auto text = [&row](const char* column) { return row.value(0, QString::fromLatin1(column)); };
    const auto day = [&text](const char* column) { return DateText(QORStrToDate(text(column))); };

    EmployeeSummary summary;
    summary.name = text("Name");
    // Only "2" makes an employee inactive; an empty status counts as active.
    summary.active = text("Status") != "2";
    summary.pendingSince = day("ApprovalPending");
    // There is no flag for approval: whoever has no pending date is approved.
    summary.approved = summary.pendingSince.isEmpty();
    summary.assignments = QORStrToInt(text("Assignment_Active_Count"));
    summary.softBooked = QORStrToInt(text("Assignment_Active_SoftBooked_Count"));
    summary.assignmentEnds = day("CALC_Estimated_End");
    summary.onboarding = text("Onboarding");
    summary.hotDate = day("hotdate");
    summary.hotComment = text("hotcomment");
    summary.resumeUpdated = text("ResumeUpdated");
    summary.resume =
        summary.resumeUpdated.isEmpty() ? "(No Resume on File)" : QString("Sendouts: %1, Orders: %2").arg(text("Sendouts"), text("Orders"));
    // The last contact takes a second trip to the database, made only in the configuration that
    // left out the DNSB count above.
    if (db1.Config(Key::ShowLastContact))
        summary.resume += QString(", Last Contact: ") + db1.ExecuteCommand(QString("EXECUTE GetEmployeeLastContact ") + id);
    else
        summary.resume += QString(", DNSBs: ") + text("DNSBs");
    return summary;
}

// Parts that don't apply are left out, so the line is empty for an active, approved employee
// without assignments or soft bookings. Soft bookings are named only while
// IncludeSoftBookIntoCounts is off.
QString EmployeeSummary::statusLine() const {
    QStringList parts;
    if (!active) parts.append("Inactive ");
    if (!approved) parts.append("Not Approved ");
    if (assignments > 0) parts.append(QString("On Assignment - Ends ") + assignmentEnds);
    if (!db1.Config(Key::IncludeSoftBookIntoCounts) && softBooked > 0) parts.append("In Processing ");
    return parts.join(" - ");
}

// The limit is included: with 7 days, a date seven days back is still red and one eight days back
// isn't. A date in the future gives a negative distance and is red too. Without a valid date the
// answer is no.
bool EmployeeSummary::hotInRed(int days) const {
    const QDate since = QORStrToDate(hotDate);
    return since.isValid() && since.daysTo(QDate::currentDate()) <= days;
}

// The labels start without a parent. Adding the two rows to the layout of this widget makes it
// their parent, and so the one that deletes them; the references are good as long as the header
// lives.
EmployeeHeader::EmployeeHeader()
    : LabelEmployeeInfo_(*new QLabel), lbstatus_(*new QLabel), EmployeeLabel2_(*new QLabel), LabelApproved_(*new QLabel),
      lblUpdatedResume_(*new QLabel), lasthot_(*new QLabel) {
    LabelEmployeeInfo_.setProperty("heading", true);
    for (QLabel* label : {&lbstatus_, &EmployeeLabel2_, &lblUpdatedResume_, &lasthot_}) label->setProperty("quiet", true);
    // QLabel has no signal for a double click, so the header watches the events of these two
    // labels itself.
    for (QLabel* label : {&lblUpdatedResume_, &lasthot_}) label->installEventFilter(this);

    auto* first = new QHBoxLayout;
    first->setSpacing(8);
    first->addWidget(&LabelEmployeeInfo_);
    first->addWidget(&lbstatus_);
    first->addWidget(&EmployeeLabel2_);
    first->addStretch();
    first->addWidget(&LabelApproved_);
    auto* second = new QHBoxLayout;
    second->addWidget(&lblUpdatedResume_);
    second->addStretch();
    second->addWidget(&lasthot_);
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(0, 0, 0, 0);
    all->setSpacing(2);
    all->addLayout(first);
    all->addLayout(second);
}

void EmployeeHeader::Show(const EmployeeSummary& summary) {
    LabelEmployeeInfo_.setText(summary.name);
    EmployeeLabel2_.setText(summary.onboarding.isEmpty() ? summary.statusLine() : summary.statusLine() + "   " + summary.onboarding);
    LabelApproved_.setText(summary.approved ? QString() : QString("Pending Since ") + summary.pendingSince);
    lblUpdatedResume_.setText(summary.resume);
    lblUpdatedResume_.setToolTip(summary.resumeUpdated.isEmpty() ? "(No Resume on File)"
                                                                 : QString("Resume last updated: ") + summary.resumeUpdated);
    lasthot_.setText(summary.hotDate.isEmpty() ? "(Not in Hot List)"
                                               : QString("Last Hot Info: [%1] - %2").arg(summary.hotDate, summary.hotComment));
    // Set in both cases, since the empty style sheet takes away the red an earlier summary may
    // have left.
    lasthot_.setStyleSheet(summary.hotInRed(db1.Config(Key::HotListDaysInRed)) ? QString("color: %1").arg(house::missing.name())
                                                                               : QString());
}

// Show doesn't touch this label, so whoever shows another employee must call this as well, or the
// former description stays.
void EmployeeHeader::ShowStatus(const QString& description) {
    lbstatus_.setText(description.isEmpty() ? QString() : u'[' + description + u']');
}

bool EmployeeHeader::eventFilter(QObject* object, QEvent* event) {
    // Other events go on to the label. The filter is installed on two labels only, so what isn't
    // lasthot_ is the résumé line; returning true ends the double click here.
    if (event->type() != QEvent::MouseButtonDblClick) return false;
    if (object == &lasthot_)
        Q_EMIT clearHotList();
    else
        Q_EMIT viewResumeStatus();
    return true;
}
