#include "shell/updates/update_admin.h"

#include "controls/grid.h"
#include "controls/side_menu.h"
#include "core/constants.h"
#include "core/dates.h"
#include "core/deferred_command.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "database/logs.h"
#include "screens/command_line.h"
#include "screens/dialog_form.h"
#include "screens/user.h"
#include "screens/wait_cursor.h"
#include "shell/updates/update_packages.h"

#include <QAction>
#include <QBoxLayout>
#include <QFileDialog>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QStatusBar>
#include <QTimer>

namespace {

const QString findScript = QStringLiteral("SELECT MAX(OSFileName) FROM QORSysWorkstationFiles WHERE OSFilename LIKE "
                                          "'SQL:E[0-9][0-9]-%'");

class TFormBackup : public QDialog {
public:
    explicit TFormBackup(QWidget* parent) : QDialog(parent), dfBackup(new QLineEdit) {
        setWindowTitle(EXE_NAME + QStringLiteral(" Setup - Important Notice"));
        auto* notice = new QLabel(QStringLiteral(
            "<h3>Important Notice</h3><p>Before proceeding, please make sure the following backups are available. "
            "These "
            "backups should be reviewed to insure they can be used to restore your data should a problem be "
            "encountered "
            "during your upgrade.</p><ul><li>A SQL backup of all production databases.</li><li>A SQL backup of the "
            "'master' database.</li><li>A complete backup of this server.</li></ul><p>Without the above-listed "
            "backups, "
            "Product Support will not be able to provide support under our standard support packages.</p><p>Please "
            "verify that you have restorable backups of the above-listed items by entering your name below.</p>"));
        notice->setWordWrap(true);
        auto* ok = new QPushButton(QStringLiteral("&OK"));
        auto* cancel = new QPushButton(QStringLiteral("&Cancel"));
        cancel->setAutoDefault(false);
        auto* below = new QHBoxLayout;
        below->addWidget(new QLabel(QStringLiteral("I have read and understand the above notice:")));
        below->addWidget(dfBackup, 1);
        below->addWidget(ok);
        below->addWidget(cancel);
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins(24, 18, 24, 18);
        layout->addWidget(notice, 1);
        layout->addLayout(below);
        resize(620, 400);
        connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
        connect(ok, &QPushButton::clicked, this, [this] {
            if (dfBackup->text().trimmed().isEmpty())
                dfBackup->setFocus();
            else
                accept();
        });
        dfBackup->setFocus();
    }
    QLineEdit* dfBackup;
};

// The installable builds that the database holds.
class TfrmManageBuilds : public TBaseOKCancelForm {
public:
    TfrmManageBuilds(TQORDatabase& database, UpdatePackages& packages)
        : TBaseOKCancelForm("UT01"), database_(database), packages_(packages) {
        addSaveItem(QStringLiteral("Upload..."));
    }

private:
    void FormCreate() override {
        TBaseOKCancelForm::FormCreate();
        setWindowTitle(QStringLiteral("Manage Installable Calvane Updates"));
        grid.SetQORGridSQLDatabase(database_);
        delete_ = menu().addItem(QStringLiteral("Delete"), [this] { remove(); });
        connect(&grid, &TQORGridSQL::clicked, this, [this] { delete_->setEnabled(!build().isEmpty()); });
        resize(520, 360);
    }
    void FormShow() override {
        TBaseOKCancelForm::FormShow();
        grid.RefreshSQL();
        delete_->setEnabled(!build().isEmpty());
    }
    QString build() const { return grid.GetRow() > 0 ? grid.CellAt(1).trimmed() : QString(); }

    void remove() {
        const WaitCursor wait;
        packages_.DeleteBuild(build());
        grid.RefreshSQL();
    }
    void bSaveClick() override {
        const QString list = QFileDialog::getOpenFileName(this, QStringLiteral("Upload"), {},
                                                          QStringLiteral("INI Files (*.ini *.INI);;All (*)"));
        if (list.isEmpty()) return;
        const WaitCursor wait;
        if (!packages_.UploadFiles(list)) showError(QStringLiteral("The package was not stored."));
        grid.RefreshSQL();
    }

    TQORGridSQL& grid = widget("QORGridSQL1", new TQORGridSQL("GRID_LIST_BUILDS"));
    TQORDatabase& database_;
    UpdatePackages& packages_;
    QAction* delete_ = nullptr;
};

class TfrmUpAdmin : public TBForm {
public:
    explicit TfrmUpAdmin(bool earlyRelease)
        : TBForm("UT01"), earlyRelease_(earlyRelease), packages_(connected(), [this](const QString& text) {
              statuslabel->setText(text);
              statuslabel->repaint();
          }) {}

private:
    // Scripts change what users may not: they run as SA when his password is known.
    TQORDatabase& connected() {
        dbadmin_.FRunClientConnect = false;
        dbadmin_.FAppName = QStringLiteral("Calvane Administration:") + gCalvaneBuild;
        if (CLOptions.SAPassword.isEmpty()) {
            dbadmin_.GetLoginInfo(db1);
            dbadmin_.SetActive(true);
        } else {
            dbadmin_.ConnectSADSN(db1.DataSource(), CLOptions.SAPassword);
            dbadmin_.Execute(QStringLiteral("USE ") + BracketedName(User.DatabaseName));
        }
        return dbadmin_;
    }

    void FormCreate() override {
        TBForm::FormCreate();
        setWindowTitle(QStringLiteral("Administer Calvane Updates"));
        auto& guide = widget("TopLabel",
                             new QLabel(QStringLiteral(
                                 "Use this grid as a guide to help you decide when you want to require that the "
                                 "latest client build is to be used to access your database.  The more of your "
                                 "workstations which have downloaded the update before you require a new build, the "
                                 "smaller the disruption will be to your operations.\n\nCurrent download status of "
                                 "workstations since the latest update was applied:")));
        guide.setWordWrap(true);
        auto& choice = widget("Show", new QWidget);
        auto* row = new QHBoxLayout(&choice);
        row->setContentsMargins(0, 6, 0, 6);
        row->setSpacing(18);
        for (const auto& [caption, filter] : {std::pair("Show &All Workstations", "ALL"),
                                              std::pair("&Workstations with Incomplete Downloads", "UNFINISHED"),
                                              std::pair("Workstations &Finished Downloading", "FINISHED")}) {
            auto* button = new QRadioButton(QLatin1String(caption));
            button->setChecked(row->isEmpty());
            row->addWidget(button);
            connect(button, &QRadioButton::clicked, this, handler([this, filter = filter] {
                        filter_ = QLatin1String(filter);
                        refresh();
                    }));
        }
        row->addStretch();
        grid = &widget("QORGridSQL1", new TQORGridSQL("GRID_UPLOADADMIN_DOWNLOADS"));
        grid->SetQORGridSQLDatabase(dbadmin_);
        statuslabel = &widget("statuslabel", new QLabel);
        statuslabel->setWordWrap(true);
        statuslabel->setStyleSheet(QStringLiteral("color: #4a77a8; padding: 8px 0;"));
        if (earlyRelease_)
            widget("MessageIsQaOrEarlyRelease", new QLabel(QStringLiteral("QA and Early Release Site Activated")));

        menu().setFixedWidth(150);
        menu().addItem(QStringLiteral("Close"), [this] { close(); });
        menu().addGap();
        check_ = menu().addItem(QStringLiteral("Check for Update"), [this] { checkForUpdate(); });
        download_ = menu().addItem(QStringLiteral("Download Update"), [this] { downloadUpdate(); });
        download_->setEnabled(false);
        apply_ = menu().addItem(QStringLiteral("Apply Update"), [this] { applyUpdate(); });
        menu().addItem(QStringLiteral("Manage Updates..."), [this] {
            TfrmManageBuilds(dbadmin_, packages_).ShowModal();
            CheckDB();
        });
        resize(860, 520);
    }

    void FormShow() override {
        TBForm::FormShow();
        CheckDB();
        if (CLOptions.Unattended()) QTimer::singleShot(0, this, handler([this] { unattended(); }));
    }

    // What the database has, against what it demands of the clients.
    void CheckDB() {
        const QString script = db1.ExecuteCommand(findScript), stored = script.mid(5, 5);
        const QString required = db1.ExecuteCommand(
            QStringLiteral("SELECT ValueString FROM QORSysConfig WHERE ConfigKey = 'Calvane\\BuildMin'"));
        const auto says = [this](const QString& text, bool ready = false) {
            statuslabel->setText(text);
            apply_->setEnabled(ready);
        };
        if (required.isEmpty())
            says(QStringLiteral("This database can't use auto downloading because it is misconfigured."));
        else if (script.isEmpty())
            says(QStringLiteral("This database has no updates available. The current build is %1.").arg(required));
        else if (required > stored)
            says(QStringLiteral(
                     "The current build required by this database (%1) is the newer than the build available "
                     "in this database")
                     .arg(required));
        else if (required < stored)
            says(QStringLiteral(
                     "There is a new build (%1) ready for activation in this database. Use the Apply Update "
                     "button to activate it.")
                     .arg(stored),
                 true);
        else
            says(QStringLiteral(
                     "The current build required by this database (%1) is the newest build available in this "
                     "database")
                     .arg(stored));
        stored_ = stored;
        refresh();
    }

    void refresh() {
        if (stored_.isEmpty()) return grid->Clear();
        grid->SetQORSQLParameters(QuotedStr(stored_) + QStringLiteral(", ") + QuotedStr(filter_));
        grid->RefreshSQL();
    }

    void checkForUpdate() {
        const WaitCursor wait;
        statuslabel->setText(
            QStringLiteral("Checking for available update to: %1-%2").arg(User.ServerName, User.DatabaseName));
        QString build;
        const bool available = packages_.MorvantIsClientUpdateAvailable(earlyRelease_, build);
        download_->setEnabled(available);
        if (!available) CheckDB();
        statuslabel->setText(
            available
                ? QStringLiteral("An update to version %1 is available%2.")
                      .arg(build, earlyRelease_ ? QStringLiteral(" from the QA and Early Release site") : QString())
                : QStringLiteral("An update is not available at this time."));
    }

    void downloadUpdate() {
        const WaitCursor wait;
        if (packages_.GetThisBuild(earlyRelease_)) return CheckDB();
        const QString reason = statuslabel->text();
        CheckDB();
        statuslabel->setText(reason);
    }

    bool othersAllowIt() {
        const ResultSet others = dbadmin_.Query(
            QStringLiteral("SELECT DISTINCT HOSTNAME, LOGINAME FROM master..sysprocesses WHERE dbid = DB_ID() AND "
                           "SPID <> @@SPID AND hostname <> HOST_NAME()"));
        if (others.isEmpty()) return true;
        QString sessions;
        for (int row = 0; row < others.rowCount(); ++row)
            sessions += others.value(row, 0) + QStringLiteral(" / ") + others.value(row, 1) + QStringLiteral("\r\n");
        return confirm(
            QStringLiteral("There are other people logged in to this Calvane database.\r\n\r\n"
                           "Upgrading a database while other people are working in it may cause\r\n"
                           "errors in what they are doing while the upgrade is being applied.\r\n\r\n"
                           "We recommend that you have other users log out while the upgrade is\r\n"
                           "being applied.\r\n\r\nThe following workstations / users are logged in to this "
                           "database: \r\n\r\n%1\r\nDo you want to continue with the upgrade while the\r\n"
                           "others are logged in anyway?")
                .arg(sessions));
    }

    bool applyUpdate() {
        QString initials = QStringLiteral("unattended");
        if (!CLOptions.Unattended()) {
            TFormBackup notice(this);
            if (notice.exec() != Accepted) return false;
            initials = notice.dfBackup->text().trimmed();
            if (!othersAllowIt()) return false;
        }
        for (const QString& line : {QStringLiteral("Updating system initials: ") + initials,
                                    QStringLiteral("Updating system client from: ") + gCalvaneBuild,
                                    QStringLiteral("Updating system db from: ") + User.DataBaseVersion})
            dbadmin_.Execute(
                QStringLiteral("INSERT INTO HISTORY_SYSTEM_SM (SMIdentifier, SQLCommand) VALUES (%1, %2)")
                    .arg(QuotedStr(User.ID), QuotedStr(line)));
        if (dbadmin_.ExecuteCommand(QStringLiteral("EXECUTE LOCK_ACQUIRE 'PR_BUILD', 'ALL'")) != u"1") {
            showError(
                QStringLiteral("Unable to lock the database to update it.\r\n\r\nMake sure payroll is not "
                               "calculating before updating.\r\n\r\nPlease try again or contact Calvane support."));
            return false;
        }
        const WaitCursor wait;
        const QString begun = DateTimeText(QDateTime::currentDateTime());
        bool applied = false;
        runHandler([&] { applied = packages_.DoScriptApplies(); });
        dbadmin_.Execute(QStringLiteral("EXECUTE LOCK_RELEASE 'PR_BUILD', 'ALL'"));
        CheckDB();
        if (!applied) return false;
        statuslabel->setText(QStringLiteral("Application has been upgraded successfully.\nApplying Update - %1 to %2")
                                 .arg(begun, DateTimeText(QDateTime::currentDateTime())));
        FormDestroyCommandWithFlag({}, DeferredCommand::DatabaseUpdated);
        return true;
    }

    // Stored builds go only when the new one is in, so that a failed upload leaves the office as it was.
    void unattended() {
        const bool uploaded = CLOptions.AutoDeployFromBetaSite
                                  ? packages_.GetThisBuild(true)
                                  : packages_.UploadFiles(CLOptions.PackageUpdaterFilename);
        if (uploaded) {
            const QString newest = db1.ExecuteCommand(findScript).mid(5, 5);
            for (const QString& build : dbadmin_.Query(QStringLiteral("EXECUTE GRID_LIST_BUILDS '1'")).texts())
                packages_.DeleteBuild(build, newest);
            applyUpdate();
        }
        close();
    }

    bool earlyRelease_;
    TQORDatabase dbadmin_;
    QLabel* statuslabel = nullptr;
    UpdatePackages packages_;
    TQORGridSQL* grid = nullptr;
    QAction *check_ = nullptr, *download_ = nullptr, *apply_ = nullptr;
    QString filter_ = QStringLiteral("ALL"), stored_;
};

} // namespace

void AdministerUpdates(bool earlyRelease) { TfrmUpAdmin(earlyRelease).ShowModal(); }
