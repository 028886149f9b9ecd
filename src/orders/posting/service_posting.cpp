/*
 * Posts an order as a job at Data Frenzy, updates it there and takes it down again. post gathers
 * the job's data in describeJob and sends them to the service's own page, shown in a web view over
 * the form, where the recruiter finishes the work. How that ended is read in arrived from the
 * address the view reaches. Taking down needs no page: inactivate asks the service directly. Both
 * record the outcome in the hidden dates posted_, inactivated_ and updated_, from which showStatus
 * derives the text and the links offered, so a change to them has to be followed by a refresh of
 * status_.
 */
#include "orders/posting/service_posting.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/late_label.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "orders/posting/job_details.h"
#include "orders/posting/portal_posting.h"
#include "platform/web_view.h"
#include "screens/services/job_posting.h"
#include "screens/wait_cursor.h"

#include <QEvent>
#include <QGroupBox>

namespace {

// One row serves twice: the constructor makes a check box of it, and chosenSites finds that box by
// its field name and sends the number.
struct PremierSite {
    const char *field, *caption, *column;
    const char* number; // the service's
};
constexpr PremierSite premierSites[] = {
    {"pdcbDF_PostToCareerBuilder", "Career Builder", "DF_PostToCareerBuilder", "2"},
    {"pdcbDF_PostToDice", "Dice", "DF_PostToDice", "5"},
    {"pdcbDF_PostToMonster", "Monster", "DF_PostToMonster", "6"},
    {"pdcbDF_PostToHotJobs", "Hot Jobs", "DF_PostToHotJobs", "40"},
};

} // namespace

ServicePosting::ServicePosting(FormFields& form, QGroupBox& group, const PostedJob& job, const JobDetails& details,
                               const PortalPosting& portal)
    : FormPart(form), job_(job), details_(details), portal_(portal), group_(group),
      expires_(form.field<TQORxDate>("pdeAutoExpireDate", "Auto Expire Date", "DF_JobAutoExpireDate").ahead()),
      posted_(form.field<TQORxDate>("pdeDF_JobPublishCreateDate", "Posted on Date", "DF_JobPublishCreateDate").hidden()),
      inactivated_(form.field<TQORxDate>("pdeDF_JobPublishInactivateDate", "Inactivated On Date", "DF_JobPublishInactivateDate").hidden()),
      updated_(form.field<TQORxDate>("pdeDF_JobPublishLastUpdated", "Last Updated Date", "DF_JobPublishLastUpdated").hidden()),
      status_(form.widget("QORLabelDataFrenzyStatus", new LateLabel([this](QLabel& label) { showStatus(label); }))),
      send_(form.widget("QORHoverLabelJobPost", new TQORHoverLabel("Send To Data Frenzy"))),
      takeDown_(form.widget("QORHoverLabelInactivateDF", new TQORHoverLabel("Inactivate In Data Frenzy"))) {
    // No references are kept to these boxes, so their names must stay the same as in the table.
    for (const PremierSite& site : premierSites) form.field<TQORCheckbox>(site.field, site.caption, site.column);
    auto& note = form.widget("lblPremierSites", new QLabel("Posting on these premier sites requires additional setup in Data Frenzy."));
    note.setWordWrap(true);
    note.setProperty("quiet", true);
    connect(&send_, &TQORHoverLabel::clicked, this, handler([this] { post(); }));
    connect(&takeDown_, &TQORHoverLabel::clicked, this, handler([this] { inactivate(); }));
    // Needed so that eventFilter can fit the web view to the page when its size changes.
    job.page.installEventFilter(this);
}

// The cast is unchecked: the field of this name has to be a TQORCombo. It is read anew at each
// call, so an owner not yet saved already counts.
QString ServicePosting::owner() const { return static_cast<TQORCombo*>(form().fieldNamed(u"pdcbUserOwner"))->GetCDCode(); }

// --- How it stands

void ServicePosting::Loaded(const QString& key) {
    order_ = key;
    status_.Refresh();
}

// The right to publish belongs to the order's owner, not to the user at the screen, so another
// owner can change what is offered.
void ServicePosting::OwnerChanged() { status_.Refresh(); }

void ServicePosting::Forget() {
    if (page_) closePage(); // it is about the order that was copied
    for (TQORxDate* date : {&posted_, &inactivated_, &updated_}) date->Clear();
    // Without a key showStatus treats the order as not ours, which keeps sending disabled.
    order_.clear();
    status_.Refresh();
}

void ServicePosting::proposeExpiry() {
    const int days = db1.Config(Key::JobPostingDays);
    // With 30 days configured, 1 March gives 31 March. Zero or less proposes nothing, and a date
    // already entered is kept.
    if (days > 0 && !expires_.GetDate().isValid()) expires_.SetDate(QDate::currentDate().addDays(days));
}

void ServicePosting::showStatus(QLabel& label) {
    // Hidden first, because only the last of the states below may show it again.
    takeDown_.hide();
    group_.setEnabled(IsDataFrenzyActivated());
    // A date that the user has just emptied is marked as changed and is therefore not filled
    // again.
    if (group_.isEnabled() && !expires_.GetDataValueChanged() && !expires_.GetDate().isValid()) {
        proposeExpiry();
        expires_.ClearChange(); // a proposal alone is nothing to save
    }
    if (!group_.isEnabled() && !job_.isCareer) return label.setText("Data Frenzy has not been activated.");
    // An order without a key has nothing yet by which the service could know it.
    const bool isOurs = MayChange() && !order_.isEmpty();
    const bool isPublisher = db1.ExecuteCommand("SELECT IsWebPublisher FROM CFG_UserProfile WHERE USER_ID = " + QuotedStr(owner())) == "1";
    // The states are tested in this order: no right to publish, never posted, inactivated, and
    // what is left is a job that stands at the service.
    if (!isPublisher) {
        label.setText("User Owner of the order doesn't have Data Frenzy rights.");
    } else if (!posted_.GetDate().isValid()) {
        label.setText("Order hasn't been posted in Data Frenzy");
        send_.setText("Send To Data Frenzy");
    } else if (inactivated_.GetDate().isValid()) {
        label.setText("Order Inactivated on: " + inactivated_.GetEditText());
        send_.setText("Reactivate In Data Frenzy");
    } else {
        // A job without a valid update date shows the day of posting in both places.
        const TQORxDate& last = updated_.GetDate().isValid() ? updated_ : posted_;
        label.setText("Order posted on: " + posted_.GetEditText() + " last updated on: " + last.GetEditText());
        send_.setText("Update Data Frenzy");
        // Only a posted job that isn't inactivated can be taken down, and only from an order that
        // may be changed here.
        takeDown_.setVisible(isOurs);
    }
    send_.setEnabled(isOurs && isPublisher);
}

// --- Posting

void ServicePosting::post() {
    // Zero means that there is no company code to post under, so nothing is sent.
    const int company = DataFrenzyCompanyCode();
    if (!company) return;
    const QString address = db1.Config(Key::JobEntryURL);
    if (address.isEmpty())
        return showError("Please enter the service's page for jobs into config key "
                         "Calvane\\JobPosting\\DataFrenzy\\JobEntryURL.");
    if (!expires_.GetDate().isValid()) {
        if (!confirm("Data Frenzy requires that a date is entered into the Auto Expiration Date Field.\n"
                     "Would you like to default it based on the config key?"))
            return;
        // This may still leave the date empty, if no days are configured; describeJob then sends a
        // blank date.
        proposeExpiry();
    }
    // It takes back the ClearChange of showStatus, which had kept the proposal out of the save.
    if (expires_.GetDate().isValid()) expires_.SetDataValueChanged(true); // also a proposed one is kept now

    const WaitCursor wait;
    openPage(address, describeJob(company));
}

// Turns the order, its division and the details on the page into the name and value pairs of the
// service's form. It reads the fields as they stand, so changes not yet saved are posted too.
ServiceFields ServicePosting::describeJob(int company) const {
    const ResultSet place = db1.Query("SELECT City, StateCode, PostalCode, Country FROM DivisionMaster WHERE "
                                      "DIVISION_ID = " +
                                      form().fieldNamed(u"pdeDivisionID")->GetSQLText());
    ServiceFields fields;
    // add sends a field even when it is empty, whereas addIfAny leaves out one that is blank, so
    // the service doesn't get it at all.
    const auto add = [&](const char* name, const QString& value) { fields.append({name, value}); };
    const auto addIfAny = [&](const char* name, const QString& value) {
        if (!value.trimmed().isEmpty()) add(name, value);
    };
    const auto text = [this](const char* field) { return form().fieldNamed(QString(field))->GetEditText(); };
    // A rate given for the posting wins if it is above zero: with 0 there and 15.50 in the order's
    // own wage field, 15.50 is sent.
    const auto wage = [this](const TQORNumEdit& posted, const char* field) {
        return posted.GetValue() > 0 ? posted.GetSQLText() : form().fieldNamed(QString(field))->GetSQLText();
    };
    add("txtPassword", db1.Config(Key::AccountPassword));
    add("txtCompanyID", QString::number(company));
    add("txtContactCode", owner());
    // The branch is that of the owner, as in inactivate, so both calls name the job by the same
    // branch and order as long as the owner stays the same.
    add("txtBranchCode", db1.ExecuteCommand("SELECT branch_id FROM CFG_UserProfile WHERE USER_ID = " + QuotedStr(owner())).trimmed());
    add("txtJobCode", order_);
    // The title given for the portal goes first; the order's position title stands in when it is
    // blank.
    addIfAny("txtJobTitle", portal_.title.GetEditText().trimmed().isEmpty() ? text("pdePositionTitle") : portal_.title.GetEditText());
    add("lsbJobStatus", "2");
    addIfAny("lsbJobSubCategory", details_.subCategory.GetCDCode());
    addIfAny("lsbJobEmployType", details_.employment.GetCDCode());
    // The columns are taken by position, and the country, the last in the query, is sent before
    // the postal code.
    add("txtJobCity", place.value(0, 0));
    add("txtJobState", place.value(0, 1));
    add("lsbJobCountry", place.value(0, 3));
    add("txtJobZip", place.value(0, 2));
    add("txtJobDescription", text(job_.description));
    addIfAny("txtJobExperience", details_.experience.GetEditText());
    // The blank date mask stands for a job without an expiry date.
    add("txtJobExpirationDate", expires_.GetDate().isValid() ? expires_.GetEditText() : "/  /");
    add("lsbJobWageType", job_.isCareer ? "5" : "1");
    add("txtJobWageLow", wage(portal_.rateFrom, job_.lowestWage));
    add("txtJobWageHigh", wage(portal_.rateTo, job_.highestWage));
    add("lsbJobRelocate", SQLBit(details_.relocation.GetChecked()));
    add("lsbJobSponsorship", SQLBit(details_.sponsorship.GetChecked()));
    addIfAny("lsbJobEducation", details_.education.GetCDCode());
    addIfAny("lsbJobYearsExperience", details_.years.GetCDCode());
    addIfAny("lsbJobTravel", details_.travel.GetCDCode());
    // The configured text carries a placeholder for the order: "id=$$$ORDER_ID$$$" becomes
    // "id=4711" for order 4711. The replacement works on a copy, because it changes the string in
    // place.
    add("txtJobURL", QString(db1.Config(Key::JobURL)).replace("$$$ORDER_ID$$$", order_));
    addIfAny("lsbPremierSites", chosenSites());
    return fields;
}

// With Dice and Monster ticked this gives "5, 6". With none it is empty, and describeJob leaves
// the field out.
QString ServicePosting::chosenSites() const {
    QStringList numbers;
    for (const PremierSite& site : premierSites)
        if (static_cast<TQORCheckbox*>(form().fieldNamed(QString(site.field)))->GetChecked()) numbers += site.number;
    return numbers.join(", ");
}

void ServicePosting::openPage(const QString& address, const ServiceFields& fields) {
    // The view is made and connected once; posting again reuses it, so arrived isn't connected a
    // second time.
    if (!page_) { // else the recruiter begins again
        page_ = new WebView(&job_.page);
        page_->setObjectName("WebBrowser1");
        // Queued, because arrived may close the view, which should not happen while the view is
        // still sending its signal.
        connect(
            page_, &WebView::arrived, this,
            [this](const QUrl& reached, bool complete) {
                // Addresses reached by a load that isn't complete are ignored.
                if (complete) runHandler([&] { arrived(reached); });
            },
            Qt::QueuedConnection);
    }
    // Set at each opening, since eventFilter only follows the page while a view exists.
    page_->setGeometry(job_.page.rect());
    page_->raise();
    page_->show();
    page_->post(QUrl(address), FormOf(fields));
    page_->setFocus(); // nobody types into the fields behind it
}

bool ServicePosting::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::Resize && page_) page_->setGeometry(job_.page.rect());
    // The event is only watched; the page still handles it itself.
    return false;
}

void ServicePosting::closePage() {
    // There has to be a view here; callers check page_ first.
    page_->hide();
    // page_ is emptied at once, so that arrivals still queued find no view, while the view itself
    // is deleted only when control is back in the event loop.
    std::exchange(page_, nullptr)->deleteLater();
}

// All other addresses are those of the recruiter's work on the job.
void ServicePosting::arrived(const QUrl& address) {
    if (!page_) return; // it has told its end already
    // The comparison ignores case, while the user is shown the address as it came.
    const QString shown = address.toString(), reached = shown.toLower();
    // A cancelled upload leaves the dates alone, so the status stays as it was.
    if (reached.contains("confirmation.aspx?but=cancel")) {
        closePage();
        inform("Upload cancelled in Data Frenzy. " + shown);
    } else if (reached.contains("confirmation.aspx?sid=") && reached.contains("jobnum=")) {
        const QDate today = QDate::currentDate();
        // The first day of posting is kept. For a job posted on 1 May and sent again on 9 May only
        // updated_ moves to the 9th.
        if (!posted_.GetDate().isValid()) posted_.SetDate(today);
        updated_.SetDate(today);
        // A job sent again is active once more; with this date left in, showStatus would still
        // call it inactivated.
        inactivated_.Clear();
        status_.Refresh();
        closePage();
        inform("Done " + shown);
    }
}

// Takes the job down by a direct call, naming it by the owner's branch and the order's key.
void ServicePosting::inactivate() {
    if (!DataFrenzyCompanyCode()) return;
    const QString branch = db1.ExecuteCommand("SELECT branch_id FROM CFG_UserProfile WHERE USER_ID = " + QuotedStr(owner()));
    const QString error = AskJobPosting("Job_Inactivate", {{"BranchCode", branch.trimmed()}, {"JobCode", order_}});
    // An empty answer means success. After an error the dates stay untouched, so the order still
    // counts as posted.
    if (!error.isEmpty()) return showError("Data Frenzy Error " + error);
    // posted_ keeps its date: showStatus tests it first and would otherwise report that the order
    // was never posted.
    for (TQORxDate* date : {&updated_, &inactivated_}) date->SetDate(QDate::currentDate());
    status_.Refresh();
}
