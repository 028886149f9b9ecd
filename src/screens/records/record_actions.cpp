/*
 * Fills menus from the action tables and runs what is chosen. Pop-ups and side menus share
 * addAction(), which leaves out what isn't offered, greys out what isn't allowed and connects the
 * rest to run(). DoRecordAction() and OpenMaster() reach run() without a menu, so run() itself
 * checks that the record exists and that its branch may be seen. The rights to the screen are
 * checked when a menu is built.
 */
#include "screens/records/record_actions.h"

#include "controls/fields/link_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "screens/openers.h"
#include "screens/session/security.h"
#include "screens/session/user.h"

#include <QAction>
#include <QHash>
#include <QMenu>

namespace {

bool isCareerOrder(const QString& orderID) { return db1.DoesTableRowExist("OrderCareer", QString("ORDER_ID=") + QuotedStr(orderID)); }

bool run(TQORContext kind, const RecordAction& action, const QString& key) {
    // Who may not open a record doesn't get at what belongs to it either.
    if (!StillExists(kind, key) || !CheckBranchSecurity(ContextLetters(kind), key)) return false;
    if (action.tag == 0) { // the record's own screen
        // Both sorts of order share one kind, so the table's OM01 gives way to OM08 when the key
        // has a row in OrderCareer.
        const bool career = kind == TQORContext::Order && isCareerOrder(key);
        return OpenScreen({.screen = career ? "OM08" : QString::fromLatin1(action.screen), .record = key});
    }
    // For a division's Billing Profiles `of` is Customer: VW23 opens with the key of the
    // division's customer and the customer's letters. With Link the owner is the record's own
    // kind.
    const TQORContext owner = action.of == TQORContext::Link ? kind : action.of;
    return OpenScreen({.screen = QLatin1String(action.screen),
                       .owner = RelatedKey(kind, key, owner),
                       .detail = QLatin1String(action.detail),
                       .context = ContextLetters(owner)});
}

// What only writes something new leads to a screen that readers have no use for.
QString writtenIn(const QString& screen) {
    static const QHash<QString, QString> screens{{"HT02", "HT02"},        {"HT05", "HT05"},       {"CONVERT", "OM08"},
                                                 {"QUICKASSIGN", "ZM06"}, {"JOBLIBRARY", "OM01"}, {"FERROWIMPORT", "EN01"},
                                                 {"HOTLIST", "EM01"}};
    // An empty text for a screen that isn't listed; callers take it to mean that no right to write
    // is needed.
    return screens.value(screen);
}
QString writtenIn(const RecordAction& action) {
    // The detail comes first, because HT02 also writes history and the screen alone would give the
    // wrong right.
    return QLatin1String(action.detail) == "TASK" ? "AG04" : writtenIn(QString::fromLatin1(action.screen));
}

bool isAllowed(const RecordAction& action) {
    const QLatin1String screen(action.screen);
    const QString written = writtenIn(action);
    // Convert, for example, needs CONVERT to open and not be barred, and the right to write in
    // OM08 as well.
    return CanOpen(screen) && QORSecurityManager.GetFormIDSecurity(screen) != TQORSecurityType::NoAccess &&
           (written.isEmpty() || MayWriteIn(written));
}

} // namespace

bool DoRecordAction(TQORContext kind, const QString& key, int tag) {
    for (const RecordAction& action : ActionsFor(kind))
        if (tag >= 0 && action.tag == tag) {
            // The result is dropped: true says that the tag is known, even if the record is gone
            // or the user was turned away.
            run(kind, action, key);
            return true;
        }
    return false;
}

// Rests on the order of TQORSecurityType: a value put in before ReadWriteChange would count as a
// right to write.
bool MayWriteIn(const QString& screen) { return QORSecurityManager.GetFormIDSecurity(screen) <= TQORSecurityType::ReadWriteChange; }
bool MayDeleteIn(const QString& screen) { return QORSecurityManager.GetFormIDSecurity(screen) == TQORSecurityType::ReadWriteChangeDelete; }

bool MayAdd(const QString& screen) {
    const QString written = writtenIn(screen);
    // The right is that of the screen written in, so JOBLIBRARY asks for OM01, while CanOpen()
    // below still asks for the screen as given.
    const TQORSecurityType right = QORSecurityManager.GetFormIDSecurity(written.isEmpty() ? screen : written);
    return CanOpen(screen) && right != TQORSecurityType::Read && right != TQORSecurityType::NoAccess;
}

bool OpenMaster(TQORContext kind, const QString& key) {
    // False also when run() refuses, as for a record that no longer exists.
    for (const RecordAction& action : ActionsFor(kind))
        if (action.tag == 0) return run(kind, action, key);
    return false;
}

// What this office has no use for, and what only a tag asks for.
static bool offered(const RecordAction& action) {
    const QLatin1String screen(action.screen), caption(action.caption);
    if (screen == "TEMPBUDDY" && !EnableTempBuddyMenu()) return false;
    // Looks for the capitals "DOT" in one piece, so a caption with its & inside the word would
    // stay in the menu.
    if (db1.Config(Key::HideDOT) && caption.contains(QLatin1String("DOT"))) return false;
    return action.tag < 0 || !(caption.isEmpty() || screen.isEmpty());
}

// One way to fill a menu, whatever it hangs on: `add` makes an item and connects it.
template <class Add, class AddLine>
static void addAction(TQORContext kind, const RecordAction& action, const char* caption, const CurrentKey& key,
                      const std::function<void()>& after, Add add, AddLine addLine) {
    if (!offered(action)) return;
    if (action.tag < 0) return addLine();
    // The key is asked for at the click, so it is that of the row current then. `key` and `after`
    // are copied, but the action is held by reference and must outlive the item.
    QAction* item = add(QString::fromLatin1(caption), [kind, &action, key, after] {
        const QString record = key();
        if (record.isEmpty()) return;
        // Where the screen didn't open, `after` doesn't run, and a list stays open.
        if (run(kind, action, record) && after) after();
    });
    item->setData(action.tag);
    item->setShortcut(QKeySequence(QLatin1String(action.shortcut)));
    // Works only while the focus is in the widget that has the item or in its children, so F7 in
    // one list doesn't clash with F7 in another.
    item->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    item->setEnabled(isAllowed(action));
}

void AddRecordActions(QMenu& menu, TQORContext kind, const CurrentKey& key, const std::function<void()>& after) {
    AddRecordActions(menu, kind, ActionsFor(kind), key, after);
}

void AddRecordActions(QMenu& menu, TQORContext kind, std::span<const RecordAction> actions, const CurrentKey& key,
                      const std::function<void()>& after) {
    for (const RecordAction& action : actions)
        addAction(
            kind, action, action.caption, key, after,
            [&menu](const QString& caption, std::function<void()> onClick) {
                // The menu is the context too, so the connection ends with it.
                return menu.addAction(caption, &menu, handler(std::move(onClick)));
            },
            [&menu] { menu.addSeparator(); });
}

static QAction* optionsOf(TQORSmoothMenu& sideMenu) {
    QAction* options = sideMenu.OptionsMenu();
    // Made when the side menu has none yet.
    return options ? options : sideMenu.addItem("Options");
}

static void addToOptions(TQORSmoothMenu& sideMenu, TQORContext kind, const RecordAction& action, const CurrentKey& key,
                         const std::function<void()>& after) {
    QAction* options = optionsOf(sideMenu);
    // The first character is tested, so ownCaption may be empty but not null.
    addAction(
        kind, action, *action.ownCaption ? action.ownCaption : action.caption, key, after,
        [&](const QString& caption, std::function<void()> onClick) { return sideMenu.addSubItem(options, caption, std::move(onClick)); },
        [&] { sideMenu.addSection(options, {}); });
}

void AddRecordActions(TQORSmoothMenu& sideMenu, TQORContext kind, std::span<const RecordAction> actions, const CurrentKey& key) {
    for (const RecordAction& action : actions) addToOptions(sideMenu, kind, action, key, {});
}

void AddRecordActions(TQORSmoothMenu& sideMenu, TQORContext kind, std::initializer_list<int> tags, const CurrentKey& key,
                      const std::function<void()>& after) {
    // The order of the tags decides, not that of the table; a tag that the table lacks adds
    // nothing.
    for (const int tag : tags)
        for (const RecordAction& action : ActionsFor(kind))
            if (action.tag == tag) {
                addToOptions(sideMenu, kind, action, key, after);
                break;
            }
}

void AddLetterActions(TQORSmoothMenu& sideMenu, const QString& context, const CurrentKey& key, TQORLinkEdit& address) {
    QAction* options = optionsOf(sideMenu);
    sideMenu.addSection(options, {});
    QAction* letter = sideMenu.addSubItem(options, "Word Document...",
                                          [context, key] { OpenScreen({.screen = "LETTER", .owner = key(), .context = context}); });
    QAction* mail = sideMenu.addSubItem(options, "Send Email with Outlook", [&address] { address.JustDoIt(); });
    // Asked each time the menu opens, since the address may have been typed or emptied meanwhile.
    // The sub-items come first, as this needs the menu of Options. With the field as context, the
    // connection ends when the field does.
    QObject::connect(options->menu(), &QMenu::aboutToShow, &address, [letter, mail, &address] {
        letter->setEnabled(User.MSWordAccessOK && CanOpen("LETTER"));
        mail->setEnabled(User.MSOutlookAccessOK && !address.GetEditText().isEmpty());
    });
}
