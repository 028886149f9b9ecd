#pragma once

#include <QString>

#include <functional>

class QObject;

// Work that a screen hands to the main window because it must run after the screen has gone. Returns at once.
enum class DeferredCommand {
    UnLock,                // the text is SQL for the main window's own connection
    ApprovalNotice,        // no text: how much waits for the user's approval may have changed
    LoadEmployeeMaster,    // the text is the key of the employee to open
    CheckAutoUpdate,       // no text
    AdministrationChanged, // no text: the administrator leaves his desk, and what a session is made of is read again
    PersonalTabsChanged,   // no text: the user has other pages of his own
    DatabaseUpdated,       // no text: this client is too old now and ends when he leaves
};
void FormDestroyCommandWithFlag(const QString& text, DeferredCommand command);

// The main window; without one, or when it has been destroyed, commands go nowhere.
void setDeferredCommandReceiver(QObject* receiver, std::function<void(DeferredCommand, const QString&)> receive);
