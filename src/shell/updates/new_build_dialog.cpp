/*
 * Asks the user whether a new build may be installed now, or, in a shared session, to leave so
 * that it can be. AskToInstall goes back and forth between two dialogs: the notice with its
 * choice, and a list of other running copies of the program that must be closed first. The list is
 * read anew from the running processes each second, and Continue opens up only when it is empty.
 * AskToLeave just shows a notice.
 */
#include "shell/updates/new_build_dialog.h"

#include "core/dates.h"
#include "core/handler.h"
#include "core/paths.h"
#include "core/system_facts.h"
#include "platform/desktop.h"
#include "platform/end_request.h"
#include "platform/window_in_front.h"

#include <QBoxLayout>
#include <QCoreApplication>
#include <QDialog>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QTimer>

namespace {

QList<int> otherClients() {
    QList<int> clients;
    // Only copies started from this same folder count, since their files are the ones to be
    // replaced. The running process itself is left out; otherwise the list could never become
    // empty.
    for (const RunningProcess& process : RunningProcesses())
        if (process.name == u"calvane-quova" && process.folder == GetReadOnlyPathApplication() &&
            process.id != QCoreApplication::applicationPid())
            clients.append(process.id);
    return clients;
}

class TFormAppsRunning : public QDialog {
public:
    TFormAppsRunning()
        : QDialog(windowInFront()), notice_(new QLabel), list_(new QListWidget), closeAll_(new QPushButton("Close &All")),
          continue_(new QPushButton("Continue")), cancel_(new QPushButton("Cancel")) {
        setWindowTitle("Applications Must Be Closed");
        notice_->setWordWrap(true);
        auto* buttons = new QHBoxLayout;
        buttons->addWidget(closeAll_);
        buttons->addStretch();
        buttons->addWidget(continue_);
        buttons->addWidget(cancel_);
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins(24, 18, 24, 18);
        layout->setSpacing(12);
        layout->addWidget(notice_);
        layout->addWidget(list_);
        layout->addLayout(buttons);
        resize(440, 280);
        cancel_->setDefault(true); // from the list, too, Enter must not end what others are at
        connect(continue_, &QPushButton::clicked, this, &QDialog::accept);
        connect(cancel_, &QPushButton::clicked, this, &QDialog::reject);
        connect(closeAll_, &QPushButton::clicked, this, handler([] {
                    // The processes are looked up at the click, so one that started since the last
                    // refresh is asked too. They are only asked to end, and each stays listed
                    // until its process is gone.
                    for (const int client : otherClients()) requestEnd(client);
                }));
        // Fills the list before the dialog is first shown; the timer's first turn comes a second
        // later.
        refresh();
        auto* timer = new QTimer(this);
        connect(timer, &QTimer::timeout, this, [this] { refresh(); });
        timer->start(1000);
    }

private:
    void refresh() {
        const QList<int> clients = otherClients();
        // Clearing the list loses the selection, so the row number is kept and set again. It is a
        // position, not a program: when an earlier entry goes, the next program moves under it.
        const int row = list_->currentRow();
        list_->clear();
        for (const int client : clients) {
            const QString title = titleOfProgram(client);
            list_->addItem(title.isEmpty() ? "Calvane Application" : title);
        }
        list_->setCurrentRow(row);
        list_->setVisible(!clients.isEmpty());
        closeAll_->setEnabled(!clients.isEmpty());
        // The focus moves only when the state changes; otherwise each turn of the timer would pull
        // it away from where the user put it. A new button is enabled, so the first refresh with
        // clients running disables Continue and puts the focus on Cancel. If a client starts
        // later, Continue is closed again.
        if (continue_->isEnabled() != clients.isEmpty()) {
            continue_->setEnabled(clients.isEmpty());
            (clients.isEmpty() ? continue_ : cancel_)->setFocus();
        }
        notice_->setText(clients.isEmpty() ? "All dependent applications have been closed.\n"
                                             "Click \"Continue\" to proceed with the update."
                                           : "The following applications are running and must be closed prior to "
                                             "running the update.");
    }

    QLabel* notice_;
    QListWidget* list_;
    QPushButton *closeAll_, *continue_, *cancel_;
};

// What an update asks of the user, above all windows.
class TNotice : public QDialog {
public:
    // The bottom row begins with the present time and a stretch, so buttons that derived classes
    // add afterwards stand at the right, in the order of the calls.
    explicit TNotice(const char* text) : buttons_(new QHBoxLayout) {
        setWindowTitle("Updating Calvane");
        setWindowFlag(Qt::WindowStaysOnTopHint);
        auto* notice = new QLabel(QLatin1String(text));
        notice->setTextFormat(Qt::RichText);
        notice->setWordWrap(true);
        buttons_->addWidget(new QLabel(DateTimeText(QDateTime::currentDateTime())));
        buttons_->addStretch();
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins(24, 20, 24, 18);
        layout->addWidget(notice, 1);
        layout->addLayout(buttons_);
        resize(540, 240);
    }

protected:
    QPushButton* add(const char* name, const QString& caption) {
        auto* button = new QPushButton(caption);
        button->setObjectName(QLatin1String(name));
        buttons_->addWidget(button);
        return button;
    }

private:
    // Owned by the dialog's layout. It is kept here so that add() can append to it.
    QHBoxLayout* buttons_;
};

class TfrmWarning : public TNotice {
public:
    explicit TfrmWarning(bool atLogin)
        : TNotice("<p>Your System Administrator has upgraded your system and you need a new Calvane client.</p>"
                  "<p>Please click the <b>Install New Version Now</b> button to install the update.</p><p>NOTE<br>It "
                  "is recommended that you close all other applications before installing the Calvane update.&nbsp; "
                  "You <u>must</u> close applications such as Microsoft Outlook which use Calvane components before "
                  "proceeding.</p>") {
        // Accepted means install now. The other button, Escape and closing the window all count as
        // rejected.
        connect(add("btnInstall", "Install New Version Now"), &QPushButton::clicked, this, &QDialog::accept);
        // The parameter changes just the caption and the focus; what the two buttons return stays
        // the same.
        auto* quit = add("btnQuit", atLogin ? "Quit without logging in" : "Let me finish what I'm doing");
        connect(quit, &QPushButton::clicked, this, &QDialog::reject);
        if (!atLogin) quit->setFocus(); // he may be typing
    }
};

class TfrmWarningCitrix : public TNotice {
public:
    TfrmWarningCitrix()
        : TNotice("<p>Your System Administrator has upgraded your system and a new Calvane client will be installed as "
                  "soon as all Citrix users have logged off.</p><p>Please click the button below so that the required "
                  "update can take place.</p>") {
        connect(add("btnExit", "E&xit and wait for update"), &QPushButton::clicked, this, &QDialog::accept);
    }
};

} // namespace

// An update replaces the program's files, so nobody else may be using them. The notice is gone while others close: it would
// lie over what they ask.
bool AskToInstall(bool atLogin) {
    // The temporary notice is destroyed at the end of the condition, before the list of programs
    // opens. Cancel in that list leads back to the notice, so the user can still decline there,
    // which is the only way to false. With no other copy running, the list is skipped.
    while (TfrmWarning(atLogin).exec() == QDialog::Accepted)
        if (otherClients().isEmpty() || TFormAppsRunning().exec() == QDialog::Accepted) return true;
    return false;
}

// The result is ignored, so closing the window does the same as pressing the button.
void AskToLeave() { TfrmWarningCitrix().exec(); }
