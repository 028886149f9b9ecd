#pragma once

#include "core/deferred_command.h"

#include <QObject>

#include <deque>

class TDeskTop;
class TeDesk2;

// What screens have left to the main window. One command runs after the other, in the order in which they came; those
// that come meanwhile wait for their turn.
class DeferredCommands : public QObject {
public:
    DeferredCommands(TeDesk2& window, TDeskTop& session);
    void Add(DeferredCommand command, const QString& text);
    void Hold(bool hold); // they wait while the user changes

private:
    struct Entry {
        DeferredCommand command;
        QString text;
        bool operator==(const Entry&) const = default;
    };
    void runAll();
    void run(const Entry& entry);

    TeDesk2& window_;
    TDeskTop& session_;
    std::deque<Entry> waiting_;
    bool running_ = false, held_ = false;
    bool tooOld_ = false; // for the database, which this session has updated
};
