#include "employees/interview/answers.h"

#include "core/sql.h"
#include "database/database.h"

QString InterviewAnswers::deletion() const {
    return QStringLiteral("DELETE FROM EmployeeInterview WHERE EMPLOYEE_ID = %1 ").arg(QuotedStr(employee_));
}

QString InterviewAnswers::insertion(const QString& question, const QString& answer) const {
    return QStringLiteral("INSERT INTO EmployeeInterview (Question_ID, Answer_Text, Employee_ID) VALUES (%1, %2, %3) ")
        .arg(QuotedStr(question), QuotedStr(answer), QuotedStr(employee_));
}

void InterviewAnswers::Loaded(const QString&) {
    answers_.clear();
    const ResultSet rows =
        db1.Query(QStringLiteral("SELECT Question_ID, Answer_Text FROM EmployeeInterview WHERE Employee_ID = ") + QuotedStr(employee_));
    for (int row = 0; row < rows.rowCount(); ++row) answers_.insert(rows.value(row, 0), rows.value(row, 1));
    saved_ = answers_;
}

void InterviewAnswers::Write(const QString& question, const QString& answer) {
    if (answer == To(question)) return;
    Transaction transaction;
    db1.Execute(deletion() + QStringLiteral("AND Question_ID = ") + QuotedStr(question));
    if (!answer.isEmpty()) db1.Execute(insertion(question, answer));
    transaction.commit();
    if (answer.isEmpty())
        answers_.remove(question);
    else
        answers_.insert(question, answer);
    Edited();
}

void InterviewAnswers::TakeBack() {
    if (!Changed()) return;
    QString all = deletion();
    for (auto answer = saved_.begin(); answer != saved_.end(); ++answer) all += insertion(answer.key(), answer.value());
    Transaction transaction;
    db1.Execute(all);
    transaction.commit();
    answers_ = saved_;
}
