/*
 * Lists an employee's background check requests and runs the commands on them: send a request,
 * fetch results, show the report, delete a batch. Loaded() only notifies seen_, whose callback is
 * read(); the commands go through read() as well, and read() ends by setting the buttons. Batch,
 * status and report address are taken from the grid's current row, so they are only as fresh as
 * the last read().
 */
#include "employees/onboarding/background_page.h"

#include "controls/form/form_fields.h"
#include "controls/grid/grid.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "employees/onboarding/talent_wise.h"
#include "people/delete_employee.h"
#include "people/employee_form.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QMenu>
#include <QPushButton>

BackgroundPage::BackgroundPage(FormFields& form, std::function<EmployeeRef()> employee)
    : FormPart(form), employee_(std::move(employee)),
      requests_(form.widget("gridBackgroundCheckRequests", new TQORGridSQL("GRID_vwEmpBackgroundCheckRequests"))),
      send_(form.widget("btnSendRequest", new QPushButton("Send Request"))),
      get_(form.widget("btnGetResults", new QPushButton("Get Results"))),
      view_(form.widget("btnViewResults", new QPushButton("View Results"))), seen_(*new WhenSeen(requests_, [this] { read(); })) {
    const auto run = [this](QPushButton& button, void (BackgroundPage::*command)()) {
        // The grid is the context object, so Qt drops these connections when the grid is
        // destroyed.
        QObject::connect(&button, &QPushButton::clicked, &requests_, handler([this, command] { (this->*command)(); }));
    };
    run(send_, &BackgroundPage::sendRequest);
    run(get_, &BackgroundPage::getResults);
    run(view_, &BackgroundPage::viewResults);
    QObject::connect(&requests_, &TQORGridSQL::clicked, &requests_, [this] { enableButtons(); });
    requests_.SetEmptyText("No background check has been requested");
    requests_.SetRowMenu([this](QMenu& menu) {
        menu.addAction("Delete", &requests_, handler([this] { remove(); }))->setEnabled(MayDeleteEmployees() && !batch().isEmpty());
        menu.addAction("View Results", &requests_, handler([this] { viewResults(); }))->setEnabled(view_.isEnabled());
        if (User.IsAdministrator)
            menu.addAction("Debug Get Results", &requests_,
                           handler([this] { inform(BackgroundCheckStatus(employee_().id), "Background Check Status"); }))
                ->setEnabled(send_.isEnabled());
    });
}

// Either right is enough to see the page; enableButtons() then ties sending and fetching to the
// request right.
bool BackgroundPage::MayBeSeen() { return User.IsBackgroundCheckRequestAllowed || User.IsBackgroundCheckResultsAllowed; }

void BackgroundPage::Loaded(const QString&) { seen_.Refresh(); }

QString BackgroundPage::batch() const { return requests_.CellText("Batch"); }

void BackgroundPage::read() {
    requests_.RefreshSQL(QuotedStr(employee_().id));
    enableButtons();
}

void BackgroundPage::enableButtons() {
    const QString status = requests_.CellText("Status").toUpper();
    send_.setEnabled(User.IsBackgroundCheckRequestAllowed && !db1.Config(Key::BackgroundCheckURL).trimmed().isEmpty());
    // Uses the state just set for send_, so it has to follow that line.
    get_.setEnabled(send_.isEnabled() && !batch().isEmpty());
    // A pending or complete request can be viewed without an address, because viewResults()
    // fetches the results first. The status was put in capitals above, so "Pending" matches too.
    view_.setEnabled(!requests_.CellText("Report Address").isEmpty() || status == "PENDING" || status == "COMPLETE");
}

void BackgroundPage::sendRequest() {
    RequestBackgroundCheck(employee_());
    read();
}

void BackgroundPage::getResults() {
    const WaitCursor wait;
    UpdateBackgroundCheck(employee_().id, batch());
    read();
}

void BackgroundPage::viewResults() {
    getResults();
    // Read only after getResults() has refreshed the grid, since the address may have arrived just
    // now.
    const QString address = requests_.CellText("Report Address");
    if (address.isEmpty()) return inform("No Report URL returned from Talent Wise.");
    ShowBackgroundReport(employee_(), address);
    read();
    requests_.setFocus();
}

void BackgroundPage::remove() {
    const WaitCursor wait;
    // The batch must not be empty, or the statement would end at the equals sign; the row menu
    // enables Delete only where there is one.
    db1.Execute(QString("DELETE FROM BC_Batch WHERE Batch_ID = ") + batch());
    read();
}
