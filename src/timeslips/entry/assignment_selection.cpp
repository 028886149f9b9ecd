/*
 * Searches employees by free text or number, lists the assignments of the selected one, and emits
 * the pair that is picked. A search refreshes the employee grid; selecting a row there loads the
 * assignments, preselects a suitable one and reports through a signal whether anything can be
 * picked. The employee shown last is remembered, so that repeated selection doesn't read again.
 * The preferred customer and the week ending must be set before a search, since they steer the
 * preselection.
 */
#include "timeslips/entry/assignment_selection.h"

#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/read_together.h"
#include "screens/wait_cursor.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

// Index of the column in the assignment grid whose "1" colours a row as ended. It has to move
// along if the layout of that grid changes.
static constexpr int endedColumn = 8;

AssignmentSelection::AssignmentSelection(const QString& branch, QWidget* parent)
    : QWidget(parent), branch_(branch), text_(new QLineEdit), found_(new QLabel), employees_(new TQORGridSQL("GRID_LOOKUP_EMPLOYEE")),
      assignments_(new TQORGridSQL("GRID_EM_ASSIGNMENT_VIEW")) {
    text_->setObjectName("pdeEmpCriteria");
    employees_->setObjectName("gridEmployees");
    assignments_->setObjectName("gridAssignments");
    auto* search = new QPushButton("&Search");
    // In a dialog Qt would otherwise let Enter press this button, while keyPressEvent decides by
    // the focus what Enter means.
    search->setAutoDefault(false);
    auto* caption = new QLabel("Assignments for the Selected Employee");
    for (QLabel* quiet : {found_, caption}) quiet->setProperty("quiet", true);

    auto* row = new QHBoxLayout;
    row->addWidget(new QLabel("Search"));
    row->addWidget(text_, 1);
    row->addWidget(search);
    row->addStretch(1);
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(0, 0, 0, 0);
    all->addLayout(row);
    all->addWidget(found_);
    all->addWidget(employees_, 1);
    all->addWidget(caption);
    all->addWidget(assignments_, 1);

    static const QStringList shown{"Name", "City", "Status", "Phone", "Specialty", "Branch", "Employee ID"};
    // Columns are hidden by caption unless listed above, so a column that is new in the layout
    // stays out of sight until its caption is added there.
    for (const GridColumn& column : employees_->Layout().columns)
        if (!shown.contains(column.caption)) employees_->SetColumnHidden(column.caption, true);
    assignments_->SetColumnHidden("Branch", true); // the division says more
    employees_->SetEmptyText("Nobody was found");
    assignments_->SetEmptyText("There is no assignment");
    assignments_->SetRowColour([this](int line) { return assignments_->CellAt(endedColumn, line) == "1" ? house::ended : QColor(); });
    connect(search, &QPushButton::clicked, this, handler([this] { Search(); }));
    connect(employees_, &TQORGridSQL::clicked, this, handler([this] { showAssignments(); }));
    connect(assignments_, &TQORGridSQL::doubleClicked, this, handler([this] { Pick(); }));
    // A double click on an employee picks only when he has exactly one assignment; with several it
    // would be unclear which is meant.
    connect(employees_, &TQORGridSQL::doubleClicked, this, handler([this] {
                if (assignments_->GetRowCount() == 1) Pick();
            }));
}

void AssignmentSelection::Search(const QString& text) {
    text_->setText(text);
    Search();
}

void AssignmentSelection::Search() {
    const WaitCursor wait;
    const QString text = text_->text().trimmed();
    found_->setText(text.isEmpty() ? "All Employees" : "Employees Matching \"" + text + '"');
    // Forgotten so that showAssignments reads again even if the new search selects the same
    // employee.
    shownFor_.clear();
    // toInt gives 0 for anything that isn't a number, so "Smith" and "0" are both searched as
    // plain text.
    const bool isNumber = !text.isEmpty() && text.toInt() > 0; // his own, whose assignments are asked for with him
    // "1234" becomes "00001234", the form in which the employee key is compared below. Eight
    // digits stay as they are, and longer text isn't cut.
    const QString number = isNumber ? text.rightJustified(8, u'0') : QString();
    const UsualQuestions usual("assignments", {number});
    employees_->RefreshSQL(NULLorQuotedStr(text)); // selects one, which shows his assignments
    // A short number that nobody has may begin the telephone numbers of some, or was mistyped: then Enter alone pays none of them.
    const bool isStranger = isNumber && text.size() < 7 && employees_->CellText("Employee Key") != number;
    // The focus decides what the next Enter does: in the text it searches again, in a grid it
    // picks. With several employees their list gets the keys, so that one can be chosen first.
    if (employees_->GetRowCount() == 0 || isStranger)
        text_->setFocus(); // what was typed ahead only lengthens the text, and finds nobody else
    else if (employees_->GetRowCount() == 1)
        assignments_->setFocus();
    else
        employees_->setFocus();
}

void AssignmentSelection::showAssignments() {
    const QString employee = employees_->CellText("Employee Key");
    // An empty key goes on even if it was empty before, so that the assignments are cleared.
    if (!employee.isEmpty() && employee == shownFor_) return;
    shownFor_ = employee;
    if (employee.isEmpty()) {
        assignments_->Clear();
    } else {
        assignments_->RefreshSQL(QuotedStr(employee) + ", " + QuotedStr(branch_));
        selectAssignment();
    }
    // Sent after every change of the list, also after clearing it, because the Select commands are
    // enabled by this signal alone.
    Q_EMIT pickable(CanPick());
}

// Who types last week's slips on a Monday doesn't look whether somebody is booked for his next job already.
void AssignmentSelection::selectAssignment() {
    // The preferred customer wins. Otherwise the first row from the top that starts on or before
    // the week ending is taken: for the 14th, with starts on the 15th and the 1st, that is the
    // second row. This gives the latest one only if the list runs from new to old. If nothing
    // fits, the selection stays as the refresh left it.
    if (assignments_->SelectRow({"Customer"}, {preferredCustomer})) return;
    for (int row = 1; weekEnding.isValid() && row <= assignments_->GetRowCount(); ++row)
        if (QORStrToDate(assignments_->CellText("Start", row)) <= weekEnding) return assignments_->SetRow(row);
}

bool AssignmentSelection::CanPick() const { return assignments_->GetRow() > 0; }

void AssignmentSelection::Pick() {
    showAssignments(); // of who is selected now, however fast the keys came
    if (!CanPick()) return;
    Q_EMIT picked({employees_->CellText("Employee Key"), employees_->CellText("Name"), assignments_->CellText("Assignment Key"),
                   assignments_->CellText("Customer")});
}

// F9 searches from anywhere. Keys that aren't handled go to QWidget, which ignores them, so that
// the surrounding widget gets them; Escape reaches the panel this way.
void AssignmentSelection::keyPressEvent(QKeyEvent* key) {
    const bool enter = key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter;
    if (key->key() == Qt::Key_F9 || (enter && text_->hasFocus()))
        runHandler([this] { Search(); });
    else if (enter)
        runHandler([this] { Pick(); });
    else
        QWidget::keyPressEvent(key);
}
