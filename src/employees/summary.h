#pragma once

#include <QWidget>

class QLabel;

// What stands above the pages of an employee's master: who he is, what holds him, when he was last spoken to.
struct EmployeeSummary {
    QString name;
    bool active = true;
    bool approved = true;
    QString pendingSince;
    int assignments = 0, softBooked = 0;
    QString assignmentEnds;
    QString onboarding;
    QString resume; // "Sendouts: 3, Orders: 2, DNSBs: 0"
    QString resumeUpdated;
    QString hotDate, hotComment;

    static EmployeeSummary Read(const QString& employeeID); // one statement
    QString statusLine() const;                             // "Inactive  - Not Approved  - On Assignment - Ends 01/29/2027"
    bool hotInRed(int days) const;
};

class EmployeeHeader : public QWidget {
    Q_OBJECT

public:
    EmployeeHeader();
    void Show(const EmployeeSummary& summary);
    void ShowStatus(const QString& description); // as it is chosen on the page below

Q_SIGNALS:
    // Double clicks on the lines about them.
    void clearHotList();
    void viewResumeStatus();

protected:
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    QLabel &LabelEmployeeInfo_, &lbstatus_, &EmployeeLabel2_, &LabelApproved_, &lblUpdatedResume_, &lasthot_;
};
