/*
 * Shows what the database tells about an employee, one subject at a time, as plain text beside a
 * block of buttons. The constructor makes a button for each entry of the table of topics. Show()
 * remembers the employee and opens the first topic; a click runs the same query with its own topic
 * for the employee remembered last.
 */
#include "employees/pages/quick_view.h"

#include "core/handler.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/wait_cursor.h"

#include <QGridLayout>
#include <QPlainTextEdit>
#include <QPushButton>

// With the names that the database gives to the subjects.
static constexpr struct {
    // The order is that of the buttons, and the first entry is what Show() opens.
    const char *name, *caption, *topic;
} topics[] = {{"pbBrief", "&Brief", "Chunky"},
              {"pbInterview", "&Interview", "Interview"},
              {"pbInterviewSummary", "&Summary", "Interview Summary"},
              {"pbSkills", "S&kills", "Skill"},
              {"pbTestScores", "&Tests", "TestScore"},
              {"pbHistory", "&History", "History"},
              {"pbAssignments", "&Assigns", "Assignment"},
              {"pbMerit", "&Merit", "Merit"},
              {"pbEducation", "E&ducation", "Education"},
              {"pbEmployers", "Emp&loyers", "Emppemp"},
              {"pbCredentials", "Crede&ntials", "Credentials"}};

QuickView::QuickView() : text_(new QPlainTextEdit) {
    text_->setObjectName("memQuickView");
    text_->setReadOnly(true);
    text_->setProperty("reading", true);
    auto* grid = new QGridLayout(this);
    grid->setContentsMargins(0, 0, 0, 0);
    int place = 0;
    for (const auto& [name, caption, topic] : topics) {
        auto* button = new QPushButton(QLatin1String(caption));
        button->setObjectName(QLatin1String(name));
        // Otherwise Enter in a dialog could press one of them.
        button->setAutoDefault(false);
        connect(button, &QPushButton::clicked, this, handler([this, topic = topic] {
                    show(topic);
                    text_->setFocus();
                }));
        // Two to a row: the sixth button, place 5, goes to row 2, column 1.
        grid->addWidget(button, place / 2, place % 2);
        ++place;
    }
    // Eleven buttons fill 6 rows. The text spans 7, and the last, empty one takes the spare
    // height, so the buttons stay together at the top.
    grid->addWidget(text_, 0, 2, (place + 1) / 2 + 1, 1);
    grid->setColumnStretch(2, 1);
    grid->setRowStretch((place + 1) / 2, 1);
}

void QuickView::Show(const QString& employee) {
    employee_ = employee;
    show(topics[0].topic);
}

void QuickView::show(const char* topic) {
    const WaitCursor wait;
    const ResultSet rows =
        db1.Query(QString("EXECUTE QORZM_CAREER_QUICKVIEW %1, %2").arg(QuotedStr(QLatin1String(topic)), QuotedStr(employee_)));
    text_->setPlainText(rows.joinedRows("\n").join(QString()).trimmed());
}
