/*
 * Makes sure that no other copy of the program from the same folder is running before an update
 * goes on. CloseOtherClients returns at once if there is none; otherwise it opens a modal list
 * that reads the running processes again each second. The user can close the programs by hand or
 * have them all asked to end, and can continue only once the list is empty.
 */
#include "shell/updates/other_clients.h"

#include "core/handler.h"
#include "core/paths.h"
#include "core/system_facts.h"
#include "platform/desktop.h"
#include "platform/end_request.h"

#include <QBoxLayout>
#include <QCoreApplication>
#include <QDialog>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QTimer>

static QList<int> otherClients() {
    QList<int> clients;
    for (const RunningProcess& process : RunningProcesses())
        if (process.name == u"calvane-quova" && process.folder == GetReadOnlyPathApplication() &&
            process.id != QCoreApplication::applicationPid())
            clients.append(process.id);
    return clients;
}

namespace {

class TFormAppsRunning : public QDialog {
public:
    explicit TFormAppsRunning(QWidget* parent)
        : QDialog(parent), notice_(new QLabel), list_(new QListWidget), closeAll_(new QPushButton("Close &All")),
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
                    // Takes a fresh list instead of the one on screen, which may be up to a second
                    // old. A program may ask its user something before it ends, so nothing is
                    // removed from the list here.
                    for (const int client : otherClients()) requestEnd(client);
                }));
        refresh();
        auto* timer = new QTimer(this);
        connect(timer, &QTimer::timeout, this, [this] { refresh(); });
        timer->start(1000);
    }

private:
    void refresh() {
        const QList<int> clients = otherClients();
        // The selected position outlives the rebuilding of the list. It is -1 when nothing is
        // selected, and setting that again selects nothing.
        const int row = list_->currentRow();
        list_->clear();
        for (const int client : clients) {
            const QString title = titleOfProgram(client);
            list_->addItem(title.isEmpty() ? "Calvane Application" : title);
        }
        list_->setCurrentRow(row);
        list_->setVisible(!clients.isEmpty());
        closeAll_->setEnabled(!clients.isEmpty());
        // True only when the last client has gone or a first one has appeared. Setting the focus
        // on each turn would disturb someone who uses the keyboard.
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

} // namespace

// The dialog is built only if the first look finds a client. Cancel and closing the window both
// give false.
bool CloseOtherClients(QWidget* parent) { return otherClients().isEmpty() || TFormAppsRunning(parent).exec() == QDialog::Accepted; }
