/*
 * Keeps an employee's interview answers in memory and in the database together. Write() stores a
 * changed answer at once, while saved_ remembers the state of the last load or save. TakeBack()
 * returns to that state through Write(), so it can stop on a conflict in the same way.
 */
#include "employees/interview/answers.h"

#include "core/sql.h"
#include "database/database.h"
#include "screens/records/record_save.h"

void InterviewAnswers::Loaded(const QString&) {
    answers_.clear();
    const ResultSet rows =
        db1.Query(QString("SELECT Question_ID, Answer_Text FROM EmployeeInterview WHERE Employee_ID = ") + QuotedStr(employee_));
    for (int row = 0; row < rows.rowCount(); ++row) answers_.insert(rows.value(row, 0), rows.value(row, 1));
    saved_ = answers_;
}

void InterviewAnswers::Write(const QString& question, const QString& answer) {
    if (answer == To(question)) return;
    const QString row = QString("WHERE Employee_ID = %1 AND Question_ID = %2").arg(QuotedStr(employee_), QuotedStr(question));
    QString now;
    {
        Transaction transaction;
        // The locks last until the transaction ends, so nobody can change or add this answer
        // between the comparison and the insert.
        now = db1.ExecuteCommand(QString("SELECT Answer_Text FROM EmployeeInterview WITH (UPDLOCK, HOLDLOCK) ") + row);
        if (now == To(question)) {
            db1.Execute(QString("DELETE FROM EmployeeInterview ") + row);
            if (!answer.isEmpty())
                db1.Execute(QString("INSERT INTO EmployeeInterview (Question_ID, Answer_Text, Employee_ID) VALUES (%1, %2, %3)")
                                .arg(QuotedStr(question), QuotedStr(answer), QuotedStr(employee_)));
            transaction.commit();
        }
    }
    if (now != To(question)) {
        answers_.insert(question, now); // who goes on has read it
        showError(ChangedByOthers(QString("\r     The answer is now \"%1\"").arg(now)));
        throw EAbort();
    }
    if (answer.isEmpty())
        answers_.remove(question);
    else
        answers_.insert(question, answer);
    Edited();
}

void InterviewAnswers::TakeBack() {
    if (!Changed()) return;
    // Both key lists are needed: new answers stand only in answers_, removed ones only in saved_.
    // A question in both comes twice, and its second Write() returns at once.
    for (const QString& question : answers_.keys() + saved_.keys()) Write(question, saved_.value(question));
}
