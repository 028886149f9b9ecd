/*
 * Works off the commands that screens leave for the main window. Add() and Hold() both end in
 * runAll(), which empties the queue unless it is held or already running. run() then passes each
 * command to the window, the session's unlocking connection or the updater.
 */
#include "shell/main_window/deferred_commands.h"

#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/form.h"
#include "screens/openers.h"
#include "shell/login/session.h"
#include "shell/main_window/main_window.h"
#include "shell/updates/update_client.h"

#include <QScopedValueRollback>

#include <algorithm>

DeferredCommands::DeferredCommands(TeDesk2& window, TDeskTop& session) : window_(window), session_(session) {
    setDeferredCommandReceiver(this, [this](DeferredCommand command, const QString& text) { Add(command, text); });
}

void DeferredCommands::Add(DeferredCommand command, const QString& text) {
    const Entry entry{command, text};
    // One waiting check for updates is enough. One that is already running has left the queue, so
    // another may still be added meanwhile.
    const bool once = command == DeferredCommand::CheckAutoUpdate;
    if (once && std::find(waiting_.begin(), waiting_.end(), entry) != waiting_.end()) return;
    waiting_.push_back(entry);
    runAll();
}

void DeferredCommands::Hold(bool hold) {
    held_ = hold;
    runAll();
}

void DeferredCommands::runAll() {
    // A command that adds another gets here while the loop below is running; that loop picks the
    // new one up.
    if (running_ || held_) return;
    const QScopedValueRollback running(running_, true);
    while (!waiting_.empty()) {
        const Entry next = waiting_.front();
        // Taken out before it runs, since running it may change the queue.
        waiting_.pop_front();
        runHandler([&] { run(next); }); // a failure has been told; the others still run
    }
}

void DeferredCommands::run(const Entry& entry) {
    switch (entry.command) {
    case DeferredCommand::UnLock: session_.UnLockDB().Execute(entry.text); break;
    case DeferredCommand::ApprovalNotice:
        window_.ShowApprovals(
            session_.UnLockDB().ExecuteCommand(QString("EXECUTE user_notification_client ") + QuotedStr(db1.UserName())).toInt());
        break;
    case DeferredCommand::LoadEmployeeMaster:
        if (g_wq.NewWindow() > 0) OpenScreen({.screen = "EM01", .record = entry.text});
        break;
    case DeferredCommand::CheckAutoUpdate:
        if (UpdateCalvane(false, session_.UnLockDB())) window_.close(); // each screen asks about its changes
        break;
    case DeferredCommand::PersonalTabsChanged: window_.PersonalTabsChanged(); break;
    case DeferredCommand::DatabaseUpdated: tooOld_ = true; break; // the administrator is still at his desk
    case DeferredCommand::AdministrationChanged:
        // Without an update the window just takes over the changes. After DatabaseUpdated has set
        // tooOld_, leaving the administration ends the program, because client and database no
        // longer match.
        if (!tooOld_) return window_.AdministrationChanged();
        inform("The database has been updated to a new version.\r\n\r\nCalvane will now shut down.\r\n\r\n"
               "Please run Calvane again to update the client program\r\nto match the new database "
               "version.");
        window_.close();
        break;
    }
}
