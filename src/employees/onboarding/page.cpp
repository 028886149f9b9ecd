/*
 * Runs the onboarding tab of an employee's form: the status, the buttons to submit and reset, and
 * grids for log, fields and documents. Loaded notes the employee, and read() fetches status and
 * rows through seen_ once the tab is looked at. Submitting and resetting both end in read(), which
 * also sets the caption and the waiting flag that the buttons depend on.
 */
#include "employees/onboarding/page.h"

#include "controls/form/form_fields.h"
#include "controls/grid/grid.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "employees/onboarding/request.h"
#include "platform/office/document_session.h"
#include "platform/service_error.h"
#include "screens/records/record_changes.h"
#include "screens/session/security.h"
#include "screens/wait_cursor.h"

#include <QLabel>
#include <QPushButton>
#include <QTabWidget>

// The suffix picks a part of the tab and an empty one the tab itself: "-RESETBUTTON" asks for
// "EM01-ONBOARDTAB-RESETBUTTON".
static bool may(const char* object) { return QORSecurityManager.HasFullObjectSecurity(QString("EM01-ONBOARDTAB") + QLatin1String(object)); }

// Closing the box or choosing Cancel counts as no.
static bool agreed(const char* question) {
    return ask({.text = QLatin1String(question), .type = MessageType::Confirmation, .buttons = {Answer::OK, Answer::Cancel}}) == Answer::OK;
}

struct OnboardingPage::Grids : QTabWidget {
    // The grids exist before this body runs, because they are made in the members' initializers.
    // Only those the user may see become tabs, and with that children of the tab widget.
    Grids() {
        addTab(&log, "Log");
        log.SetEmptyText("Nothing has been sent to the onboarding provider");
        if (may("-FIELDTAB")) addTab(&fields, "Fields");
        if (may("-DOCUMENTTAB")) addTab(&documents, "Documents");
    }
    // Qt deletes the grids that became tabs. One that was held back for lack of rights has no
    // parent and must be deleted here; deleting the others too would free them twice.
    ~Grids() override {
        for (TQORGridSQL* grid : {&log, &fields, &documents})
            if (!grid->parent()) delete grid;
    }
    TQORGridSQL& log = *new TQORGridSQL("ONBOARDING_GRID_SHOW_EMPLOYEE_LOG");
    TQORGridSQL& fields = *new TQORGridSQL("ONBOARDING_GRID_SHOW_EMPLOYEE_TOKEN_DATA");
    TQORGridSQL& documents = *new TQORGridSQL("ONBOARDING_GRID_SHOW_EMPLOYEE_DOCUMENTS");
};

OnboardingPage::OnboardingPage(FormFields& form)
    : FormPart(form), status_(form.widget("QOROnboardingStatusLabel", new QLabel)),
      submit_(form.widget("btnSendToOnboarding", new QPushButton("Submit File"))),
      reset_(form.widget("btnOnboardingReset", new QPushButton("Reset"))), grids_(form.widget("pcOnboarding", new Grids)),
      seen_(*new WhenSeen(grids_, [this] { read(); })) {
    // grids_ is the context of the connections, so they end with it.
    QObject::connect(&submit_, &QPushButton::clicked, &grids_, handler([this] { submit(); }));
    QObject::connect(&reset_, &QPushButton::clicked, &grids_, handler([this] { reset(); }));
    QObject::connect(&grids_.documents, &TQORGridSQL::doubleClicked, &grids_, handler([this] { openDocument(); }));
}

// Defaulted here and not in the header, where DocumentSession is merely declared: unique_ptr needs
// the complete type to delete it.
OnboardingPage::~OnboardingPage() = default;

bool OnboardingPage::MayBeSeen() { return may(""); }

void OnboardingPage::Loaded(const QString& employee) {
    employee_ = employee;
    seen_.Refresh();
}

void OnboardingPage::SecurityChanged() {
    // A button needs the right to change the form, no request under way at the provider, and its
    // own right. read() calls this again because isWaiting_ may have changed.
    submit_.setEnabled(MayChange() && !isWaiting_ && may("-SUBMITBUTTON"));
    reset_.setEnabled(MayChange() && !isWaiting_ && may("-RESETBUTTON"));
}

void OnboardingPage::read() {
    const OnboardingStatus status = OnboardingStatus::Read(employee_);
    status_.setText(status.code.isEmpty() ? QString() : status.code + " - " + status.name);
    // The caption is more than decoration: submit() looks at its first word to decide whether to
    // ask for confirmation.
    submit_.setText(status.canResubmit() ? "Resubmit File" : "Submit File");
    // With VNO any status at all blocks both buttons, as it takes one request per employee.
    isWaiting_ = !status.code.isEmpty() && db1.Config(Key::OnboardingProvider) == "VNO";
    SecurityChanged();
    for (int tab = 0; tab < grids_.count(); ++tab) {
        // The cast holds as long as every tab is a TQORGridSQL; another kind of widget must not be
        // added to Grids. Grids without a tab aren't queried.
        auto& grid = static_cast<TQORGridSQL&>(*grids_.widget(tab));
        grid.RefreshSQL(QuotedStr(employee_));
    }
}

void OnboardingPage::submit() {
    if (submit_.text().startsWith("Resubmit") && !agreed("Click OK to resubmit this file to Efficient Forms.")) return;
    const WaitCursor wait;
    try {
        // On false SubmitOnboarding has already told the user why, so nothing is added here.
        if (SubmitOnboarding(employee_)) inform("Onboarding file created successfully");
    } catch (const ServiceError& error) {
        showError(error.text);
    }
    // Reached after success, refusal and a ServiceError alike, so the status shown agrees with the
    // database.
    read();
}

void OnboardingPage::reset() {
    if (!agreed("Resetting onboarding for this employee will delete any onboarding related pdf files. It will also removed all historical "
                "onboarding data and "
                "logging. Please click OK to continue?"))
        return;
    const WaitCursor wait;
    db1.Execute(QString("EXECUTE ONBOARDING_RESET_EMPLOYEE ") + QuotedStr(employee_));
    // Lets the list of requests refresh itself as well.
    recordChanges.Tell("ONBOARDING_REQUESTS", employee_);
    read();
}

void OnboardingPage::openDocument() {
    if (!grids_.documents.GetRow()) return;
    const WaitCursor wait;
    const QString name = grids_.documents.CellAt(1);
    TStoredProcedure get("ONBOARDING_EF_GET_PDF_FILE");
    get["PDFFileName"].SetAsString(name);
    get.Execute();
    // Held by the page so that the session outlives this call. Opening another document replaces
    // the previous session.
    document_ = std::make_unique<DocumentSession>(get["PDFFile"].GetAsBytes(), name);
    document_->start();
}
