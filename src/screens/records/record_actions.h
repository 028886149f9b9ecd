#pragma once

#include "screens/records/record_context.h"

#include <functional>
#include <span>

class QMenu;
class TQORLinkEdit;
class TQORSmoothMenu;

// What every list of the system offers for a record of a kind: its master, its related lists, history, tasks, prints.
// The actions stand in one table for each kind; a menu shows them, greyed out where nobody has registered the screen.
struct RecordAction {
    int tag;             // the same tag does the same thing in every list of the kind
    const char* caption; // "-" is a line; without one it is in no menu, but its tag works
    const char* screen;  // what opens, see openers.h; empty: accepted, but there is nothing to open
    const char* detail = "";
    const char* shortcut = "";
    TQORContext of = TQORContext::Link; // about the order's customer, not the order itself
    const char* ownCaption = "";        // another word for it in the record's own Options
};

std::span<const RecordAction> ActionsFor(TQORContext kind);

// Runs the action of a tag for a record; false for a tag that the kind does not know.
bool DoRecordAction(TQORContext kind, const QString& key, int tag);
bool MayWriteIn(const QString& screen);
bool MayDeleteIn(const QString& screen);
bool MayAdd(const QString& screen);                    // it opens, empty, for something new that this user may store
bool OpenMaster(TQORContext kind, const QString& key); // the record's own screen; false: nobody has registered it

// Adds the actions to a list's pop-up, and to the Options item at its side. `key` tells the record of the current
// row; `after` runs when an action has been chosen (lists close then, unless they are kept open).
using CurrentKey = std::function<QString()>;
void AddRecordActions(QMenu& menu, TQORContext kind, const CurrentKey& key, const std::function<void()>& after = {});
void AddRecordActions(QMenu& menu, TQORContext kind, std::span<const RecordAction> actions, const CurrentKey& key,
                      const std::function<void()>& after = {}); // a list's own choice, which must outlive the menu
void AddRecordActions(TQORSmoothMenu& sideMenu, TQORContext kind, std::span<const RecordAction> actions,
                      const CurrentKey& key); // a screen's own choice

// A record's own screen offers a choice of them, by their tags; -1 is a line.
void AddRecordActions(TQORSmoothMenu& sideMenu, TQORContext kind, std::initializer_list<int> tags, const CurrentKey& key,
                      const std::function<void()>& after = {});

// "Word Document..." and "Send Email with Outlook" at the end of a record's Options: the letter is about the record,
// the mail goes to the address in the field.
void AddLetterActions(TQORSmoothMenu& sideMenu, const QString& context, const CurrentKey& key, TQORLinkEdit& address);
