/*
 * Lets an administrator fetch a new build, store it in the database and apply its scripts, while a
 * grid shows how far the workstations have downloaded it. The form has its own connection,
 * dbadmin_, for the work, and reads the settings of the session through db1. CheckDB compares the
 * stored build with the required one after each step and decides whether Apply Update is open. On
 * an unattended start the same steps run without questions, and the form closes itself.
 */
#include "shell/updates/update_admin.h"

#include "admin/administrator.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/constants.h"
#include "core/dates.h"
#include "core/deferred_command.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/login_modes.h"
#include "database/logs.h"
#include "screens/forms/form.h"
#include "screens/session/command_line.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"
#include "shell/updates/backup_notice.h"
#include "shell/updates/manage_builds.h"
#include "shell/updates/update_packages.h"

#include <QAction>
#include <QBoxLayout>
#include <QLabel>
#include <QMouseEvent>
#include <QPushButton>
#include <QRadioButton>
#include <QStatusBar>

namespace {

class TfrmUpAdmin : public TBForm {
public:
    // The initialiser of packages_ calls connected(), so dbadmin_ must be declared before
    // packages_. The callback writes to statuslabel, which exists only from FormCreate on.
    explicit TfrmUpAdmin(bool earlyRelease)
        : TBForm("UT01"), earlyRelease_(earlyRelease), packages_(connected(), [this](const QString& text) { tell(text); }) {}

private:
    // Scripts change what users may not.
    TQORDatabase& connected() {
        // Both fields are set before the connection is opened by one of the two calls below.
        dbadmin_.FRunClientConnect = false;
        dbadmin_.FAppName = QString("Calvane Administration:") + gCalvaneBuild;
        Trusted.FActive ? ConnectLikeSession(dbadmin_) : ConnectAsAdministrator(dbadmin_);
        return dbadmin_;
    }

    void tell(const QString& status) {
        LogCmd(QString("Update: ") + status); // all that an unattended one leaves
        statuslabel->setText(status);
        // The work that reports here keeps the event loop waiting, so without an immediate repaint
        // the text would show only at its end.
        statuslabel->repaint();
    }

    void FormCreate() override {
        setWindowTitle("Administer Calvane Updates");
        auto& guide = widget("TopLabel", new QLabel("Use this grid as a guide to help you decide when you want to require that the "
                                                    "latest client build is to be used to access your database.  The more of your "
                                                    "workstations which have downloaded the update before you require a new build, the "
                                                    "smaller the disruption will be to your operations.\n\nCurrent download status of "
                                                    "workstations since the latest update was applied:"));
        guide.setWordWrap(true);
        auto& choice = widget("Show", new QWidget);
        auto* row = new QHBoxLayout(&choice);
        row->setContentsMargins(0, 6, 0, 6);
        row->setSpacing(house::columnGap);
        for (const auto& [caption, filter] :
             {std::pair("Show &All Workstations", "ALL"), std::pair("&Workstations with Incomplete Downloads", "UNFINISHED"),
              std::pair("Workstations &Finished Downloading", "FINISHED")}) {
            auto* button = new QRadioButton(QLatin1String(caption));
            button->setChecked(row->isEmpty());
            row->addWidget(button);
            // The choice is kept in filter_, so later refreshes, such as the one in CheckDB, use
            // it as well.
            connect(button, &QRadioButton::clicked, this, handler([this, filter = filter] {
                        filter_ = QLatin1String(filter);
                        refresh();
                    }));
        }
        auto* again = new QPushButton("&Refresh");
        again->setAutoDefault(false);
        row->addWidget(again);
        connect(again, &QPushButton::clicked, this, handler([this] { refresh(); }));
        row->addStretch();
        grid = &widget("QORGridSQL1", new TQORGridSQL("GRID_UPLOADADMIN_DOWNLOADS"));
        grid->SetQORGridSQLDatabase(dbadmin_);
        statuslabel = &widget("statuslabel", new QLabel);
        statuslabel->setWordWrap(true);
        statuslabel->installEventFilter(this);
        statuslabel->setStyleSheet("color: #4a77a8; padding: 8px 0;");
        if (earlyRelease_) widget("MessageIsQaOrEarlyRelease", new QLabel("QA and Early Release Site Activated"));

        menu().addItem("Close", [this] { close(); });
        menu().addGap();
        menu().addItem("Check for Update", [this] { checkForUpdate(); });
        download_ = menu().addItem("Download Update", [this] { downloadUpdate(); });
        // Stays closed until checkForUpdate has found a build to fetch.
        download_->setEnabled(false);
        apply_ = menu().addItem("Apply Update", [this] { applyUpdate(); });
        menu().addItem("Manage Updates...", [this] {
            ManageBuilds(dbadmin_, packages_);
            // Builds may have been added or deleted in that dialog, which changes the newest
            // stored one.
            CheckDB();
        });
        resize(940, 520);
    }

    // For product support: Ctrl and the right button let an update be applied again.
    bool eventFilter(QObject* watched, QEvent* event) override {
        if (watched == statuslabel && event->type() == QEvent::MouseButtonRelease) {
            const auto& mouse = static_cast<const QMouseEvent&>(*event);
            // Opens the item even when CheckDB closed it because the builds are equal. The next
            // CheckDB sets it again by its own result.
            if (mouse.button() == Qt::RightButton && mouse.modifiers().testFlag(Qt::ControlModifier)) apply_->setEnabled(true);
        }
        // The event is passed on in either case, so the label goes on behaving as usual.
        return TBForm::eventFilter(watched, event);
    }

    void FormShow() override {
        CheckDB();
        // Put off so that showing the form is finished before the run starts, which ends by
        // closing it.
        if (CLOptions.Unattended()) afterwards(this, [this] { unattended(); });
    }

    // What the database has, against what it demands of the clients.
    void CheckDB() {
        ForgetRecentSettings(); // a script may have written them
        // The builds are compared as text, so the order holds only where their parts have equal
        // width: "09" comes before "10", but "9" comes after it.
        const QString stored = packages_.StoredBuild();
        const QString required = db1.Config(Key::BuildMin);
        // Apply Update is closed unless a case says otherwise, and only a stored build newer than
        // the required one does.
        const auto says = [this](const QString& text, bool ready = false) {
            statuslabel->setText(text);
            apply_->setEnabled(ready);
        };
        // The empty values are dealt with first, because an empty text sorts before all others and
        // would pass for an older build below.
        if (required.isEmpty())
            says("This database can't use auto downloading because it is misconfigured.");
        else if (stored.isEmpty())
            says(QString("This database has no updates available. The current build is %1.").arg(required));
        else if (required > stored)
            says(QString("The current build required by this database (%1) is the newer than the build available "
                         "in this database")
                     .arg(required));
        else if (required < stored)
            says(QString("There is a new build (%1) ready for activation in this database. Use the Apply Update "
                         "button to activate it.")
                     .arg(stored),
                 true);
        else
            says(QString("The current build required by this database (%1) is the newest build available in this "
                         "database")
                     .arg(stored));
        // Must be set before refresh(), which asks for the downloads of this build.
        stored_ = stored;
        refresh();
    }

    void refresh() {
        // Without a stored build there is no download to follow, so the grid is emptied and not
        // queried.
        if (stored_.isEmpty()) return grid->Clear();
        // The two values are passed as quoted arguments: build X with the last choice gives 'X',
        // 'FINISHED'.
        grid->RefreshSQL(QuotedStr(stored_) + ", " + QuotedStr(filter_));
    }

    void checkForUpdate() {
        const WaitCursor wait;
        tell(QString("Checking for available update to: %1-%2").arg(User.ServerName, User.DatabaseName));
        QString build;
        const bool available = packages_.MorvantIsClientUpdateAvailable(earlyRelease_, build);
        download_->setEnabled(available);
        // CheckDB writes its own status, so the reason is put on the label after it.
        if (!available) CheckDB();
        statuslabel->setText(available ? QString("An update to version %1 is available%2.")
                                             .arg(build, earlyRelease_ ? " from the QA and Early Release site" : QString())
                                       : packages_.Reason());
    }

    void downloadUpdate() {
        const WaitCursor wait;
        // Kept aside because CheckDB replaces the text on the label; a failure is shown afterwards
        // in its place.
        QString reason;
        runHandler([&] {
            if (!packages_.GetThisBuild(earlyRelease_)) reason = packages_.Reason();
        });
        CheckDB();
        if (!reason.isEmpty()) statuslabel->setText(reason);
    }

    bool othersAllowIt() {
        // Leaves out this connection and all others from the same computer, so the administrator's
        // own session doesn't raise the question. DISTINCT gives one line for each pair of
        // workstation and login, however many connections it has.
        const ResultSet others = dbadmin_.Query("SELECT DISTINCT HOSTNAME, LOGINAME FROM master..sysprocesses WHERE dbid = DB_ID() AND "
                                                "SPID <> @@SPID AND hostname <> HOST_NAME()");
        if (others.isEmpty()) return true;
        QString sessions;
        for (int row = 0; row < others.rowCount(); ++row) sessions += others.value(row, 0) + " / " + others.value(row, 1) + "\r\n";
        return confirm(QString("There are other people logged in to this Calvane database.\r\n\r\n"
                               "Upgrading a database while other people are working in it may cause\r\n"
                               "errors in what they are doing while the upgrade is being applied.\r\n\r\n"
                               "Errors caused by applying an upgrade while others are logged in to the\r\n"
                               "database are billable by Calvane product support at standard hourly rates.\r\n\r\n"
                               "We recommend that you have other users log out while the upgrade is\r\n"
                               "being applied.\r\n\r\nThe following workstations / users are logged in to this "
                               "database: \r\n\r\n%1\r\nDo you want to continue with the upgrade while the\r\n"
                               "others are logged in anyway?")
                           .arg(sessions));
    }

    // The clients couldn't get the build that the database asks for then, and nobody could log in any more.
    bool clientsFollow() {
        // The question comes up only when UpdaterEnabled is off; otherwise the workstations fetch
        // the build themselves.
        return db1.Config(Key::UpdaterEnabled) ||
               confirm(QString("Workstations don't look for updates: the system key Calvane\\UpdaterEnabled is \"No\".\r\n\r\n"
                               "Once this update is applied, nobody can log in before build %1 has been\r\n"
                               "installed on the workstation by hand.\r\n\r\nDo you want to apply it all the same?")
                           .arg(stored_));
    }

    void applyUpdate() {
        // This word takes the place of the name in the history when nobody is there to enter one.
        QString initials = "unattended";
        // All questions come before the first write, so a refusal at any of them leaves the
        // database as it was.
        if (!CLOptions.Unattended()) {
            if (!clientsFollow()) return;
            initials = AskForBackups(this);
            if (initials.isEmpty() || !othersAllowIt()) return;
        }
        // These rows go in before the lock is asked for, so they stay in the history even if the
        // lock is refused.
        for (const QString& line :
             {QString("Updating system initials: ") + initials, QString("Updating system client from: ") + gCalvaneBuild,
              QString("Updating system db from: ") + User.DataBaseVersion})
            dbadmin_.Execute(QString("INSERT INTO HISTORY_SYSTEM_SM (SMIdentifier, SQLCommand) VALUES (%1, %2)")
                                 .arg(QuotedStr(User.ID), QuotedStr(line)));
        // Only the answer "1" means that the lock is held. All returns before this point leave
        // nothing to release.
        if (dbadmin_.ExecuteCommand("EXECUTE LOCK_ACQUIRE 'PR_BUILD', 'ALL'") != u"1")
            return showError("Unable to lock the database to update it.\r\n\r\nMake sure payroll is not "
                             "calculating before updating.\r\n\r\nPlease try again or contact Calvane support.");
        const WaitCursor wait;
        const QString begun = DateTimeText(QDateTime::currentDateTime());
        // Stays false unless DoScriptApplies returns true, so an attempt that breaks off doesn't
        // count as applied.
        bool applied = false;
        runHandler([&] { applied = packages_.DoScriptApplies(); });
        // Released whether the scripts went through or not; otherwise the lock would still stand
        // in the way of the next attempt.
        dbadmin_.Execute("EXECUTE LOCK_RELEASE 'PR_BUILD', 'ALL'");
        // Reads the required build again, which the scripts may have changed. It comes before the
        // texts below because it writes to the same label.
        CheckDB();
        if (!applied) {
            // With no reason given, the status that CheckDB has just written stays.
            if (!packages_.Reason().isEmpty()) statuslabel->setText(packages_.Reason());
            return;
        }
        statuslabel->setText(QString("Application has been upgraded successfully.\nApplying Update - %1 to %2")
                                 .arg(begun, DateTimeText(QDateTime::currentDateTime())));
        // Reached only after a successful update; refusals and failures have returned above.
        FormDestroyCommandWithFlag({}, DeferredCommand::DatabaseUpdated);
    }

    // Stored builds go only when the new one is in, so that a failed upload leaves the office as it was.
    void unattended() {
        runHandler([this] {
            // The package comes either from the early release site or from the file named on the
            // command line. Both report failure with false, and then nothing is deleted or
            // applied.
            const bool uploaded =
                CLOptions.AutoDeployFromBetaSite ? packages_.GetThisBuild(true) : packages_.UploadFiles(CLOptions.PackageUpdaterFilename);
            if (!uploaded) return;
            // Read after the upload, so that it can name the build just stored. It goes along with
            // each deletion as the build to compare with.
            const QString newest = packages_.StoredBuild();
            for (const QString& build : dbadmin_.Query("EXECUTE GRID_LIST_BUILDS '1'").texts()) packages_.DeleteBuild(build, newest);
            applyUpdate();
        });
        // Closes the form after a failed upload too, since nobody is there to do it.
        close();
    }

    bool earlyRelease_;
    // Declared before packages_, which uses this connection; members are destroyed in reverse
    // order, so it also outlives packages_.
    TQORDatabase dbadmin_;
    QLabel* statuslabel = nullptr;
    UpdatePackages packages_;
    TQORGridSQL* grid = nullptr;
    QAction *download_ = nullptr, *apply_ = nullptr;
    // The filter starts with all workstations. stored_ is empty until the first CheckDB, and the
    // grid stays empty as long as it is.
    QString filter_ = "ALL", stored_;
};

} // namespace

void AdministerUpdates(bool earlyRelease) { TfrmUpAdmin(earlyRelease).ShowModal(); }
