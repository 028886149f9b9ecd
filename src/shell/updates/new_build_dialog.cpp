#include "shell/updates/new_build_dialog.h"

#include "core/constants.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/paths.h"
#include "core/system_facts.h"

#include <QBoxLayout>
#include <QCoreApplication>
#include <QDialog>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QTimer>

namespace {

QStringList otherClients() {
    QStringList clients;
    for (const RunningProcess& process : RunningProcesses())
        if (process.name == u"calvane-quova" && process.folder == GetReadOnlyPathApplication() &&
            process.id != QCoreApplication::applicationPid())
            clients.append(QStringLiteral("Calvane Application (%1)").arg(process.id));
    return clients;
}

// An update replaces the program's files, so nobody else may be using them.
class TFormAppsRunning : public QDialog {
public:
    explicit TFormAppsRunning(QWidget* parent) : QDialog(parent), list(new QListWidget) {
        setWindowTitle(QStringLiteral("Applications Must Be Closed"));
        auto* notice = new QLabel;
        notice->setWordWrap(true);
        auto* go = new QPushButton(QStringLiteral("Continue"));
        auto* cancel = new QPushButton(QStringLiteral("Cancel"));
        auto* buttons = new QHBoxLayout;
        buttons->addStretch();
        buttons->addWidget(go);
        buttons->addWidget(cancel);
        auto* layout = new QVBoxLayout(this);
        layout->addWidget(notice);
        layout->addWidget(list);
        layout->addLayout(buttons);
        resize(420, 260);
        connect(go, &QPushButton::clicked, this, &QDialog::accept);
        connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
        const auto refresh = [this, notice, go] {
            const QStringList clients = otherClients();
            list->clear();
            list->addItems(clients);
            go->setEnabled(clients.isEmpty());
            notice->setText(clients.isEmpty()
                                ? QStringLiteral("All dependent applications have been closed.\n"
                                                 "Click \"Continue\" to proceed with the update.")
                                : QStringLiteral("The following applications are running and must be closed prior to "
                                                 "running the update."));
        };
        refresh();
        auto* timer = new QTimer(this);
        connect(timer, &QTimer::timeout, this, refresh);
        timer->start(1000);
    }
    QListWidget* list;
};

class TfrmWarning : public QDialog {
public:
    explicit TfrmWarning(const QString& quitCaption) {
        setObjectName(QStringLiteral("frmWarning"));
        setWindowTitle(QStringLiteral("Updating Calvane"));
        setWindowFlag(Qt::WindowStaysOnTopHint);
        auto* notice = new QLabel(QStringLiteral(
            "<p>Your System Administrator has upgraded your system and you need a new Calvane client.</p>"
            "<p>Please click the <b>Install New Version Now</b> button to install the update.</p><p>NOTE<br>It is "
            "recommended that you close all other applications before installing the Calvane update.</p>"));
        notice->setWordWrap(true);
        auto* install = new QPushButton(QStringLiteral("Install New Version Now"));
        install->setObjectName(QStringLiteral("btnInstall"));
        auto* quit = new QPushButton(quitCaption);
        quit->setObjectName(QStringLiteral("btnQuit"));
        auto* buttons = new QHBoxLayout;
        buttons->addWidget(new QLabel(DateTimeText(QDateTime::currentDateTime())));
        buttons->addStretch();
        buttons->addWidget(install);
        buttons->addWidget(quit);
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins(24, 20, 24, 18);
        layout->addWidget(notice, 1);
        layout->addLayout(buttons);
        resize(520, 240);
        connect(quit, &QPushButton::clicked, this, &QDialog::reject);
        connect(install, &QPushButton::clicked, this, handler([this] {
                    if (otherClients().isEmpty() || TFormAppsRunning(this).exec() == Accepted) accept();
                }));
    }
};

} // namespace

bool AskToInstall(const QString& quitCaption) { return TfrmWarning(quitCaption).exec() == QDialog::Accepted; }
