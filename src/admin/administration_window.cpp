/*
 * Shows the administration desk, a modal form of links beside facts about the database. Each link
 * either opens a screen by its code or runs a member function of the desk. While the desk is open,
 * changed records and its own work only set flags in the form. doAdmin, reached through the opener
 * "ADMINISTRATION", first refuses to start beside other open screens, then checks the right to
 * administer, runs the form, and reads those flags after it has closed to decide whether and what
 * to publish. The form therefore has to outlive its own ShowModal until publishing is done.
 */
#include "admin/administrator.h"
#include "admin/early_release.h"
#include "admin/publish_changes.h"
#include "controls/fields/label.h"
#include "controls/long_work.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/log_status.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/constants.h"
#include "core/dates.h"
#include "core/deferred_command.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/system_facts.h"
#include "database/configuration.h"
#include "database/login_modes.h"
#include "database/logs.h"
#include "database/outside_services.h"
#include "screens/dialogs/web_browser.h"
#include "screens/forms/scroll_form.h"
#include "screens/openers.h"
#include "screens/places/postal_codes.h"
#include "screens/records/record_changes.h"
#include "screens/services/job_posting.h"
#include "screens/session/command_line.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QMouseEvent>
#include <QProgressBar>

namespace {

// How full the files of the database are.
class Allocation : public QWidget {
public:
    // The one word serves twice: as the caption and, in upper case, as the argument of the stored
    // procedure, so "Data" asks for 'DATA'. Label and bar get this widget as their parent through
    // the layout, which settles who deletes them.
    explicit Allocation(const QString& files) : files_(files), text_(new QLabel), bar_(new QProgressBar) {
        auto* line = new QHBoxLayout(this);
        line->setContentsMargins(0, 0, 0, 0);
        line->addWidget(text_);
        line->addWidget(bar_);
        line->addStretch();
        // Fixed widths keep the bar in place when the number in the text grows from one digit to
        // three.
        text_->setFixedWidth(160);
        bar_->setFixedWidth(130);
        bar_->setTextVisible(false);
    }
    // The answer is taken as a percentage and fits the bar's default range of 0 to 100: 42 for
    // "Data" reads "Data Allocation 42% Used" and fills the bar to 42. Until the first call both
    // stay blank.
    void Ask() {
        const int used = db1.ExecuteCommand(QString("EXECUTE EMANAGE_SPACEUSED ") + QuotedStr(files_.toUpper())).toInt();
        text_->setText(QString("%1 Allocation %2% Used").arg(files_).arg(used));
        bar_->setValue(used);
    }

private:
    QString files_;
    QLabel* text_;
    QProgressBar* bar_;
};

// The product's name. A click with Ctrl asks for early releases, one without goes back to the usual ones.
class Logo : public QLabel {
public:
    explicit Logo(std::function<void(bool ctrl)> onClick) : QLabel(gCalvaneWorkstationName), onClick_(std::move(onClick)) {
        setProperty("heading", true);
        setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
    }

protected:
    void mouseReleaseEvent(QMouseEvent* event) override {
        // Qt sends the release to the widget that got the press, even if the pointer has left it
        // since. The test of the rectangle lets a user drag away to cancel the click.
        if (event->button() != Qt::LeftButton || !rect().contains(event->position().toPoint())) return;
        runHandler([&] { onClick_(event->modifiers().testFlag(Qt::ControlModifier)); });
    }

private:
    std::function<void(bool)> onClick_;
};

// The desk of the administrator: what the office keeps, and the care of its database.
class TfrmAdmin : public TBaseScrollForm {
public:
    TfrmAdmin() : TBaseScrollForm("UT01") { setWindowTitle("Calvane Administration"); }

    // doAdmin publishes nothing unless this is set, so the two flags below count only together
    // with it. Whoever sets one of them must set this one too.
    bool bSyncSystem = false;         // the workstations have to learn of something
    bool bValidateSystem = false;     // the back office has to look at its settings
    bool g_ResumeNameChanged = false; // the names that résumés are read by

private:
    bool FIsQaOrPreRelease = false; // updates come from where the early ones are
    // Without Ctrl the && stops before AskForEarlyReleases, so a plain click clears the flag and
    // asks nothing. With Ctrl the answer becomes the flag.
    Logo& imgLogo = widget("imgLogo", new Logo([this](bool ctrl) { FIsQaOrPreRelease = ctrl && AskForEarlyReleases(this); }));
    QGroupBox& database = group("Database");
    TQORLabel& lblDatabase = field<TQORLabel>("lblDatabase", "Database");
    TQORLabel& lblServer = field<TQORLabel>("lblServer", "Server").right();
    TQORLabel& lblVersion = field<TQORLabel>("lblVersion", "Database Version");
    TQORLabel& lblStatistics = field<TQORLabel>("lblStatistics", "Statistics Last Updated").right();
    // Created without a parent; FormCreate puts both into the layout of files, which makes that
    // widget their owner.
    Allocation &data = *new Allocation("Data"), &log = *new Allocation("Log");
    QWidget& files = widget("files", new QWidget);
    QWidget& entries = widget("entries", new QWidget);

    // An entry without a screen is work of the desk itself.
    struct Entry {
        const char *group, *caption, *screen;
        // Stays null for rows that name a screen. Where it is set, it wins and the screen is an
        // empty string.
        void (TfrmAdmin::*work)() = nullptr;
    };

    void FormCreate() override {
        auto* both = new QHBoxLayout(&files);
        both->setContentsMargins(0, 0, 0, 0);
        both->addWidget(&data);
        both->addWidget(&log);
        addEntries();
        followChanges();
    }

    void addEntries() {
        // Static because the click handlers keep references to these rows long after this function
        // has returned. Rows of one group must stand together, since a change of the group's name
        // is what starts a new box.
        static constexpr Entry all[] = {
            {"Operational", "Manage Branches", "AD02"},
            {"Operational", "Manage Users", "USERS"},
            {"Operational", "Manage Interview Questions", "INTERVIEWQUESTIONS"},
            {"Operational", "Manage System Tables", "SYSTEMTABLES"},
            {"Operational", "Manage Postal Codes", "", &TfrmAdmin::managePostalCodes},
            {"Rates", "Manage WC Policies", "AD03"},
            {"Rates", "Manage WC Rates", "AD04"},
            {"Rates", "Manage Bill Codes", "AD05"},
            {"Utility", "Manage System Keys", "SYSTEMKEYS"},
            {"Utility", "Manage Appearance", "APPEARANCE"},
            {"Utility", "Directed Add", "DIRECTEDADDSETUP"},
            {"Utility", "Manage Role Tabs", "ROLETABS"},
            {"Resume", "Manage Resume Skill Keywords", "RESUMEKEYWORDS"},
            {"Resume", "Manage Resume Names", "RESUMENAMES"},
            {"Resume", "Resume Import/Export", "RESUMEFILES"},
            {"Resume", "Resume Templates", "RESUMETEMPLATES"},
            {"Resume", "Resume Skill Mappings", "RESUMESKILLS"},
            {"Ferrow", "Ferrow Multi Choice", "FERROWMULTICHOICE"},
            {"Ferrow", "Ferrow Skill Groups", "FERROWSKILLGROUPS"},
            {"Ferrow", "Ferrow Service Areas", "FERROWSERVICEAREAS"},
            {"Ferrow", "Ferrow Document", "FERROWDOCUMENT"},
            {"Other", "Manage Custom Invoicing Templates", "INVOICETEMPLATES"},
            {"Other", "Manage Custom Labels", "UT08"},
            {"Other", "Manage Security", "SECURITY"},
            {"Other", "Custom Queries", "UT12"},
            {"Other", "Sync Admin with DataFrenzy", "", &TfrmAdmin::tellJobPosting},
            {"Other", "Manage Calvane Updates", "UPDATES"},
            {"Database Administration", "Change SA Password", "", &TfrmAdmin::changePassword},
            {"Database Administration", "Update Statistics", "", &TfrmAdmin::updateStatistics},
            {"Database Administration", "Clear Record Locks", "RECORDLOCKS"},
            {"Database Administration", "Force Workstation Refresh", "", &TfrmAdmin::refreshWorkstations},
            {"Database Administration", "Update All Snapshot Gauges", "", &TfrmAdmin::updateGauges},
            {"Database Administration", "Show Internal Log", "INTERNALLOG"},
        };
        entries.setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding); // as wide as the page
        auto* grid = new QGridLayout(&entries);
        grid->setContentsMargins(0, 0, 0, 0);
        grid->setHorizontalSpacing(12); // four columns fit a screen at 150 percent, too
        QBoxLayout* column = nullptr;
        QString title;
        int groups = 0;
        for (const Entry& entry : all) {
            const QLatin1String screen(entry.screen), caption(entry.caption);
            if (title != QLatin1String(entry.group)) {
                title = QLatin1String(entry.group);
                auto* box = new QGroupBox(title);
                column = new QVBoxLayout(box);
                column->setContentsMargins(0, 4, 0, 8);
                column->setSpacing(8);
                // Fills rows of four from the left: the first group, number 0, goes to row 0,
                // column 0, and the fifth, number 4, to row 1, column 0. The box is made before an
                // entry can be skipped below, so the places don't depend on which entries are
                // shown.
                grid->addWidget(box, groups / 4, groups % 4, Qt::AlignTop);
                ++groups;
            }
            // These three tests leave an entry out altogether, whereas a screen that CanOpen
            // refuses still shows its link, disabled.
            if (screen == "INTERNALLOG" && !CLOptions.DeveloperMode) continue;
            if (entry.work == &TfrmAdmin::changePassword && Trusted.FActive) continue;
            if (entry.work == &TfrmAdmin::tellJobPosting && !IsDataFrenzyActivated()) continue;
            const bool showsOnly = screen == "USERS" && Trusted.FActive;
            auto* link = new TQORHoverLabel(showsOnly ? "Show Users" : QString(caption));
            // The object name keeps the caption from the table even where the link reads "Show
            // Users", so a lookup by name works in both cases.
            link->setObjectName(caption);
            link->setEnabled(entry.work || CanOpen(screen));
            column->addWidget(link, 0, Qt::AlignLeft);
            // The row is held by reference and the screen's code as a view of a literal; both last
            // as long as the program.
            connect(link, &TQORHoverLabel::clicked, this, handler([this, &entry, screen] {
                        if (entry.work) return (this->*entry.work)();
                        // Read at the click and not when the links are built, so a click on the
                        // logo takes effect on a desk already open.
                        const bool early = FIsQaOrPreRelease && screen == "UPDATES";
                        OpenScreen({.screen = screen, .detail = early ? "EARLYRELEASE" : QString()});
                    }));
        }
    }

    // Whatever screen changes them.
    void followChanges() {
        // The keys in this table are themselves names of records to listen for. With the keys A
        // and B the list begins "A B CFG_Domain". They are read once, when the form is created.
        const QStringList codes = db1.Query("SELECT TableKey FROM PHYSICAL_OB_TABLE").texts();
        recordChanges.Listen(this,
                             codes.join(u' ') + " CFG_Domain CFG_ScreenSequence ContactEventMaster CFG_EmployeeInterview QORSysConfig "
                                                "WCPolicy WCRate CFG_UserProfile USERROLE",
                             [this] { bSyncSystem = true; });
        // Branch profiles and bill codes set both flags, so publishing also passes on that the
        // settings need a look.
        recordChanges.Listen(this, "CFG_BranchProfile JobBillCode", [this] { bSyncSystem = bValidateSystem = true; });
        recordChanges.Listen(this, "ResumeLex", [this] { bSyncSystem = g_ResumeNameChanged = true; });
    }

    void FormShow() override {
        showDatabase();
        // An unattended run goes straight to the updates and then closes the desk, which ends
        // ShowModal and lets doAdmin carry on. The check of the log is left out there, as its
        // warning is meant for a person.
        if (CLOptions.Unattended())
            afterwards(this, [this] {
                OpenScreen({.screen = "UPDATES"});
                close();
            });
        else
            afterwards(this, [this] { warnOfFullLog(); });
    }

    // Also called after the statistics were updated, so it must be repeatable: it overwrites each
    // label and asks both gauges again.
    void showDatabase() {
        const auto show = [](TQORLabel& label, const QString& text) { label.Load(text.isEmpty() ? QString("---") : text); };
        show(lblStatistics, db1.Config(Key::StatisticsUpdated));
        show(lblDatabase, db1.DatabaseName());
        show(lblServer, db1.ServerName());
        show(lblVersion, db1.ExecuteCommand("SELECT BuildVersionSQL FROM CFG_CONFIGURATION"));
        data.Ask();
        log.Ask();
    }

    void warnOfFullLog() {
        const ResultSet answer = db1.Query(QString("EXECUTE QORSYS_CheckSQLLog ") + QuotedStr(db1.DatabaseName()));
        // Looks for a value that is exactly this word among the texts of the answer; anything else
        // counts as no need to warn.
        if (!answer.texts().contains("DUMPLOG")) return;
        ask({.text =
                 QString("The SQL Server logging file needs to be cleared.  Please contact your\r\nSystem Administrator.\r\n\r\n%1\r\n\r\n"
                         "Warning Message 5440")
                     .arg(db1.Config(Key::LogCapacityMessage)),
             .type = MessageType::Warning});
    }

    // --- Work of the desk itself

    void managePostalCodes() { ManagePostalCodes(); }

    void changePassword() { ChangeAdministratorPassword(); }

    // Lists the tables over the usual connection but updates them over a second one, opened as
    // administrator for this call. The date of the last update is stored only if the loop reached
    // its end and no table failed.
    void updateStatistics() {
        if (Trusted.FActive && !MayAdminister(true)) return;
        TQORDatabase administrator;
        ConnectAsAdministrator(administrator);
        const QuietErrors quiet(administrator);
        // Type 'U' limits SysObjects to user tables and leaves out the system's own.
        const QStringList tables = db1.Query("SELECT name FROM SysObjects WHERE Type = 'U' ORDER BY name").texts();
        QStringList failed;
        {
            // Has a block of its own so that it is gone before the list of failures or the
            // refreshed labels appear.
            LongWork work("Update Statistics", int(tables.size()));
            for (const QString& table : tables) {
                // Stopping here leaves the whole function: tables already done keep their new
                // statistics, but the stored date stays as it was.
                if (!work.Step(table)) return;
                // One table that fails is noted and the loop goes on with the next. Only EAbort is
                // treated this way; other exceptions end the update.
                try {
                    administrator.Execute(QString("UPDATE STATISTICS ") + BracketedName(table));
                } catch (const EAbort&) {
                    failed.append(table);
                }
            }
        }
        if (!failed.isEmpty()) return showError(QString("The statistics of these tables were not updated:\r\r") + failed.join(u'\r'));
        // Has to come before showDatabase, which reads this same key for its label.
        StoreSetting(QLatin1String(Key::StatisticsUpdated.key), DateTimeText(QDateTime::currentDateTime()));
        showDatabase();
    }

    // Only sets the flag. The publishing itself happens in doAdmin once the desk is closed, hence
    // the wording of the message.
    void refreshWorkstations() {
        bSyncSystem = true;
        inform("The workstation refresh procedure will run when\r\nCalvane Administration is complete.");
    }

    // The job-posting service learns of all who approve orders for the web, and of their branches.
    void tellJobPosting() {
        if (!DataFrenzyCompanyCode()) return;
        // Shared by both queries below, so that branches and users are chosen by the same
        // condition. Three publishers in one branch make one call for the branch and three for the
        // users.
        const QString publishers = "FROM CFG_UserProfile WHERE IsWebPublisher = 1 AND Branch_ID IS NOT NULL";
        bool all = true; // where not, the service has said why
        // The &= still calls the function when an earlier call has failed. If the first of three
        // branches fails, the other two and all users are sent nevertheless, and just the closing
        // message is omitted.
        for (const QString& branch : db1.Query(QString("SELECT DISTINCT Branch_ID ") + publishers).texts())
            all &= SyncBranchToDataFrenzy(branch);
        for (const QString& user : db1.Query(QString("SELECT User_ID ") + publishers).texts()) all &= SyncUserToDataFrenzy(user);
        if (all) inform("Synchronization Complete");
    }

    void updateGauges() {
        const WaitCursor wait;
        db1.Execute("EXECUTE PERFORMANCE_SNAPSHOT_ALL");
    }
};

// Used from two sides: such forms don't keep the desk from opening, and closePages closes them
// before it does.
bool isOnlyRead(const TBForm& form) { return IsWebPage(form) || form.GetScreenID() == u"UT18"; } // a guide, the tip of the day

// Returns the first visible, undocked form that is more than reading matter, or null. The QPointer
// turns null by itself if the form is deleted while the caller shows its message.
QPointer<TBForm> otherOpenScreen() {
    for (TBForm* form : g_wq.forms())
        if (form->isVisible() && !form->IsDocked() && !isOnlyRead(*form)) return form;
    return nullptr;
}

// Nobody could turn the pages of a guide behind the desk. F1 opens it in front of it.
void closePages() {
    // A copy of the list, since closing a form may change the one being walked through.
    const auto forms = g_wq.forms();
    for (TBForm* form : forms)
        if (form && !form->IsDocked() && isOnlyRead(*form)) form->close();
}

// The order matters: both refusals come before closePages, so a user who is turned away keeps the
// guides that were open.
void doAdmin() {
    if (const QPointer<TBForm> other = otherOpenScreen()) {
        inform("All Calvane screens must be closed before\r\nswitching to Calvane Administration");
        if (other) other->BringForward(); // it may lie behind the main window
        return;
    }
    if (!MayAdminister()) return;
    closePages();
    LogCmd("Starting Calvane Administration");
    // Set before the desk opens and emptied after publishing, so it covers both. Computer PC7 and
    // user sa give "PC7/sa".
    SERVER_ADMIN_LOGGING = ComputerName() + u'/' + db1.UserName();
    runHandler([] {
        TfrmAdmin desk;
        desk.ShowModal();
        // Leaves only the lambda; the clearing, the log entry and the deferred command below still
        // follow when nothing is to be published.
        if (!desk.bSyncSystem) return;
        Tfrmlogstatus status;
        status.SetStatus("Synchronizing Changes...");
        const WaitCursor wait;
        PublishChanges(desk.g_ResumeNameChanged, desk.bValidateSystem);
    });
    SERVER_ADMIN_LOGGING.clear();
    LogCmd("Back from Calvane Administration");
    // Sent after every visit to the desk, whether or not anything was changed.
    FormDestroyCommandWithFlag({}, DeferredCommand::AdministrationChanged);
}

} // namespace

// Ties two names to their functions; neither looks at the Opening it is given. As doAdmin is local
// to this file, its opener is the way in for the rest of the program.
void RegisterAdministrationWindow() {
    RegisterOpener("PASSWORD", [](const Opening&) { ChangeOwnPassword(); });
    RegisterOpener("ADMINISTRATION", [](const Opening&) { doAdmin(); });
}
