/*
 * Holds the actions offered for each kind of record, builds menus from them and carries out the
 * chosen one. Each kind has a table of rows, and a row is found by its tag, either through a menu
 * item or directly through DoRecordAction() and OpenMaster(). Both ways end in run(), which checks
 * the record and the branch before a screen is opened. An item the user has no right to is shown
 * disabled, while a row that the office doesn't use is left out. Menu items ask for the record's
 * key only when they are clicked.
 */
#include "screens/record_actions.h"

#include "controls/link_edit.h"
#include "controls/side_menu.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "screens/openers.h"
#include "screens/security.h"
#include "screens/user.h"

#include <QAction>
#include <QHash>
#include <QMenu>

namespace {

// A row that ends in customer or division opens its screen for that related record instead of its
// own.
constexpr TQORContext customer = TQORContext::Customer, division = TQORContext::Division, order = TQORContext::Order;

// A negative tag makes addAction() draw a separator, and DoRecordAction() never matches one.
constexpr RecordAction line{-1, "-", ""};

// Rows read tag, caption, screen, detail, shortcut and the record the screen is opened for. Menus
// follow the order of the rows, while callers go by the tag, so rows may move but tags must stay.
// Tag 0 is the record's own screen. Tag 19 has no caption, which keeps it out of menus.
constexpr RecordAction employeeActions[] = {
    {0, "Master", "EM01"},
    {1, "Appli&cation", "EM13"},
    {2, "&Assignments", "VW66"},
    {3, "Assignment Re&quirements Met", "VW79"},
    {4, "A&vailability", "EM12"},
    {5, "Ca&reer Orders", "VW67"},
    {6, "Crede&ntials", "VW77"},
    {7, "&DOT Codes", "EM15"},
    {8, "&Education", "VW68"},
    {9, "&Interview Worksheet", "EM09"},
    {10, "Intervie&w Summary", "EM10"},
    {11, "Past Emp&loyers", "VW69"},
    {12, "&Payroll Master", "EM03"},
    {13, "Benefits Inquiry", ""},
    {14, "Pa&yroll Inquiry", "EM18"},
    {15, "RAVLS - Employee Satis&faction", "VW70"},
    {16, "RAVLS - Assignment &Merit", "VW71"},
    {17, "Test &Scores", "EM08"},
    {18, "S&kills", "EM05"},
    {19, "", "EM39"},
    line,
    {20, "Tar&get Skill Match", "VW72"},
    {21, "&Target DOT Match", "VW73"},
    {22, "&ZentraMATCH", "VW74"},
    {23, "Quick Assign", "QUICKASSIGN"},
    line,
    {24, "Add History", "HT02", "HISTORY", "F7"},
    {25, "Add Quick History", "HT05", "", "Shift+F7"},
    {26, "View History", "HT03", "", "F6"},
    {27, "Add Calendar", "HT02", "TASK", "F8"},
    line,
    {28, "Add to &Hot List", "HOTLIST", "ADD"},
    {29, "Remove from Hot List", "HOTLIST", "REMOVE"},
    {30, "Send To TempBuddy", "TEMPBUDDY"},
};

// Tag 10 has neither caption nor screen, so offered() drops it from menus; the tags after it keep
// their numbers.
constexpr RecordAction customerActions[] = {
    {0, "Master", "CM02"},
    {1, "Assignments", "VW22"},
    {2, "Assignment Requirements", "VW82"},
    {3, "Benefits", "CM07"},
    {4, "Billing Profiles", "VW23"},
    {5, "Billing Profile Summary", "CM08"},
    {6, "Career Orders", "VW32"},
    {7, "Competitors", "VW20"},
    {8, "Contact Master", "VW24"},
    {9, "Contact Sales Call Reports", "VW25"},
    {10, "", ""},
    {11, "Credit Details", "VW26"},
    {12, "Divisions", "VW27"},
    {13, "RAVLS - Assigment Merit", "VW30"},
    {14, "RAVLS - Employee Satisfaction", "VW31"},
    {15, "Temp Orders", "VW28"},
    {16, "Worksite Supplement", "VW29"},
    line,
    {17, "View History", "HT03", "", "F6"},
    {18, "Add History", "HT02", "HISTORY", "F7"},
    {19, "Add Quick History", "HT05", "", "Shift+F7"},
    {20, "Add Calendar Item", "HT02", "TASK", "F8"},
};

// Tag 22 stands ahead of 18 because position and tag are independent. It has no caption and can be
// reached only by its tag. Billing Profiles and Worksite Supplements are opened for the customer
// of the division.
constexpr RecordAction divisionActions[] = {
    {0, "Master", "DV02"},
    {1, "Assignments", "VW48"},
    {2, "Assignment Requirements", "VW83"},
    {3, "Billing Profiles", "VW23", "", "", customer},
    {4, "Billing Profile Summary", "CM08"},
    {5, "Career Master", "DV07"},
    {6, "Career Orders", "VW49"},
    {7, "Contacts Master", "VW41"},
    {8, "Contacts Sales Call Reports", "VW42"},
    {9, "RAVLS - Employee Satisfaction", "VW44"},
    {10, "RAVLS - Assignment Merit", "VW43"},
    {11, "Special Projects/Peak Seasons", "VW40"},
    {12, "Target DOTs", "VW46"},
    {13, "Target Skills", "VW47"},
    {14, "Temp Orders", "VW50"},
    {15, "Worksite Master", "WS02"},
    {16, "Worksite Supplements", "VW45", "", "", customer},
    {17, "Create Order from Job Library", "JOBLIBRARY"},
    {22, "", "TEMPBUDDY"},
    line,
    {18, "View History", "HT03", "", "F6"},
    {19, "Add History", "HT02", "HISTORY", "F7"},
    {20, "Add Quick History", "HT05", "", "Shift+F7"},
    {21, "Add Calendar Item", "HT02", "TASK", "F8"},
};

// Here, too, the row for TEMPBUDDY has no caption, so only a caller that knows tag 9 gets to it.
constexpr RecordAction contactActions[] = {
    {0, "Master", "CT03"},
    {1, "Sales Call Reports", "VW10"},
    {2, "Event Details", "CT04"},
    {3, "Recent Contacts", "CT05"},
    {5, "Create Order from Job Library", "JOBLIBRARY"},
    {9, "", "TEMPBUDDY"},
    line,
    {4, "View History", "HT03", "", "F6"},
    {6, "Add History", "HT02", "HISTORY", "F7"},
    {7, "Add Quick History", "HT05", "", "Shift+F7"},
    {8, "Add Calendar Item", "HT02", "TASK", "F8"},
};

// Three owners meet in this table: CM07 and VW45 are opened for the customer, CM08, DV07 and WS02
// for the division, the others for the order itself.
constexpr RecordAction orderActions[] = {
    {0, "Master", "OM01"},
    {1, "Assignments", "VW62"},
    {2, "Assignment Requirements", "VW84"},
    {3, "Benefits", "CM07", "", "", customer},
    {4, "Billing Master", "CM08", "", "", division},
    {5, "Division Career Master", "DV07", "", "", division},
    {6, "Career Order Supplement", "OM07"},
    {7, "Past Orders", "VW63"},
    {8, "RAVLS - Assignment Merit", "VW64"},
    {9, "RAVLS - Employee Satisfaction", "VW65"},
    {10, "Skills Required", "OM03"},
    {11, "Worksite Master", "WS02", "", "", division},
    {12, "Worksite Supplement", "VW45", "", "", customer},
    {13, "Print Order Statistic Report", "DOSSIER", "frmOrderConfirmation"},
    {16, "Con&vert to Career Order", "CONVERT"},
    {14, "ZentraMatch", "ZM01"},
    {15, "Quick Assign", "QUICKASSIGN"},
};

// A tag means nothing without its kind: Benefits is 1 here but 3 in orderActions, and Past Orders
// is 5 here but 7 there.
constexpr RecordAction careerOrderActions[] = {
    {0, "Master", "OM08"},
    {1, "Benefits", "CM07", "", "", customer},
    {2, "Division Career Master", "DV07", "", "", division},
    {3, "Career Order Supplement", "OM07"},
    {4, "Order Requirements", "VW84"},
    {5, "Past Orders", "VW63"},
    {6, "Skills Required", "OM03"},
    {7, "Worksite Master", "WS02", "", "", division},
    {8, "Worksite Supplement", "VW45", "", "", customer},
    {9, "Print Order Statistic Report", "DOSSIER", "frmOrderConfirmation"},
    {10, "ZentraMatch", "ZM01"},
};

// The detail of a DOSSIER row names what is to be printed. isAllowed() disables these rows for a
// user without IsPrintDossier.
constexpr RecordAction assignmentActions[] = {
    {0, "Master", "OA02"},
    {1, "", ""},
    {2, "RAVLS - Print &Assignment Merit", "DOSSIER", "frmPrepareMeritEvaluation"},
    {3, "RAVLS - Enter Assignment &Merit", "VW60"},
    {4, "RAVLS - Print Employee &Satisfaction", "DOSSIER", "frmPrepareEmployeeSatisfaction"},
    {5, "RAVLS - Enter Employee Satis&faction", "VW61"},
    {6, "Print &Payroll Processing Information", "DOSSIER", "frmOAProcessID"},
    {15, "&Travel Directions", "ROUTEMAP"},
    line,
    {7, "Con&vert To Career Order", "CONVERT"},
    line,
    {8, "View History", "HT03", "", "F6"},
    {9, "Add History", "HT02", "HISTORY", "F7"},
    {10, "Add Quick History", "HT05", "", "Shift+F7"},
    {11, "Add Calendar Item", "HT02", "TASK", "F8"},
};

// A row in OrderCareer is what makes a career order, so a caller that knows only Order still gets
// the right master screen from run().
bool isCareerOrder(const QString& orderID) {
    return db1.DoesTableRowExist(QStringLiteral("OrderCareer"), QStringLiteral("ORDER_ID=") + QuotedStr(orderID));
}

// Gives false when the record is gone or closed to the user, otherwise what OpenScreen() returns.
// Tag 0 passes the key as the record to open; other tags pass a key as the owner of what the
// screen shows.
bool run(TQORContext kind, const RecordAction& action, const QString& key) {
    // Who may not open a record doesn't get at what belongs to it either.
    if (!StillExists(kind, key) || !CheckBranchSecurity(ContextLetters(kind), key)) return false;
    if (action.tag == 0) { // the record's own screen
        const bool career = kind == order && isCareerOrder(key);
        return OpenScreen(
            {.screen = career ? QStringLiteral("OM08") : QString::fromLatin1(action.screen), .record = key});
    }
    // Link stands for the record itself. Tag 3 of an order names customer instead, so CM07 gets
    // the key that RelatedKey() finds for the order's customer, along with the customer's letters.
    const TQORContext owner = action.of == TQORContext::Link ? kind : action.of;
    return OpenScreen({.screen = QLatin1String(action.screen),
                       .owner = RelatedKey(kind, key, owner),
                       .detail = QLatin1String(action.detail),
                       .context = ContextLetters(owner)});
}

// What only writes something new leads to a screen that readers have no use for.
QString writtenIn(const QString& screen) {
    // A screen that isn't listed gives an empty string, which isAllowed() takes as needing no
    // right to write. CONVERT, for example, requires write access to OM08, where its result ends
    // up.
    static const QHash<QString, QString> screens{{"HT02", "HT02"}, {"HT05", "HT05"}, {"CONVERT", "OM08"}, {"QUICKASSIGN", "ZM06"}, {"JOBLIBRARY", "OM01"}};
    return screens.value(screen);
}
// HT02 serves both history and calendar items, so the detail decides: with TASK the right to write
// in AG04 counts, otherwise that of the screen.
QString writtenIn(const RecordAction& action) {
    return QLatin1String(action.detail) == QLatin1String("TASK") ? QStringLiteral("AG04") : writtenIn(QString::fromLatin1(action.screen));
}

// The screen itself must be open to the user, and an action that only writes also needs the right
// to write at its destination. Add Calendar thus needs access to HT02 and write access to AG04.
bool isAllowed(const RecordAction& action) {
    const QLatin1String screen(action.screen);
    if (screen == QLatin1String("DOSSIER") && !User.IsPrintDossier) return false;
    const QString written = writtenIn(action);
    return CanOpen(screen) && QORSecurityManager.GetFormIDSecurity(screen) != TQORSecurityType::NoAccess &&
           (written.isEmpty() || MayWriteIn(written));
}

} // namespace

// The spans point into tables that live as long as the program, which lets menu items keep
// references to their rows. Link has no actions and gives an empty span.
std::span<const RecordAction> ActionsFor(TQORContext kind) {
    switch (kind) {
    case TQORContext::Employee: return employeeActions;
    case TQORContext::Customer: return customerActions;
    case TQORContext::Division: return divisionActions;
    case TQORContext::Contact: return contactActions;
    case TQORContext::Order: return orderActions;
    case TQORContext::CareerOrder: return careerOrderActions;
    case TQORContext::Assignment: return assignmentActions;
    case TQORContext::Link: break;
    }
    return {};
}

// True means that the kind has this tag, not that a screen was opened, as the result of run() is
// dropped. Negative tags are refused because separators carry one.
bool DoRecordAction(TQORContext kind, const QString& key, int tag) {
    for (const RecordAction& action : ActionsFor(kind))
        if (tag >= 0 && action.tag == tag) {
            run(kind, action, key);
            return true;
        }
    return false;
}

// Depends on the order of TQORSecurityType: whatever comes up to and including ReadWriteChange
// counts as a right to write.
bool MayWriteIn(const QString& screen) { return QORSecurityManager.GetFormIDSecurity(screen) <= TQORSecurityType::ReadWriteChange; }

// The right is looked up where the new record is written: for JOBLIBRARY that is OM01, though
// CanOpen() still asks about JOBLIBRARY. Any right other than Read and NoAccess is enough, which
// is a different test from the one in MayWriteIn().
bool MayAdd(const QString& screen) {
    const QString written = writtenIn(screen);
    const TQORSecurityType right = QORSecurityManager.GetFormIDSecurity(written.isEmpty() ? screen : written);
    return CanOpen(screen) && right != TQORSecurityType::Read && right != TQORSecurityType::NoAccess;
}

// Unlike DoRecordAction(), this passes on whether run() opened the screen. A kind without actions
// gives false.
bool OpenMaster(TQORContext kind, const QString& key) {
    for (const RecordAction& action : ActionsFor(kind))
        if (action.tag == 0) return run(kind, action, key);
    return false;
}

// What this office has no use for, and what only a tag asks for.
static bool offered(const RecordAction& action) {
    const QLatin1String screen(action.screen), caption(action.caption);
    if (screen == QLatin1String("TEMPBUDDY") && !EnableTempBuddyMenu()) return false;
    // Goes by the caption, and upper and lower case matter: "&DOT Codes" and "Target DOTs" are
    // both hidden. An ampersand inside the word, as in D&OT, would escape the test.
    if (db1.Config(Key::HideDOT) && caption.contains(QLatin1String("DOT"))) return false;
    // Separators pass as they are; other rows need both a caption and a screen.
    return action.tag < 0 || !(caption.isEmpty() || screen.isEmpty());
}

// One way to fill a menu, whatever it hangs on: `add` makes an item and connects it.
template <class Add, class AddLine>
static void addAction(TQORContext kind, const RecordAction& action, const CurrentKey& key,
                      const std::function<void()>& after, Add add, AddLine addLine) {
    if (!offered(action)) return;
    if (action.tag < 0) return addLine();
    // The row is held by reference and the key function by copy. Rows handed in by a caller must
    // therefore outlive the item, as those of ActionsFor() do.
    QAction* item = add(QString::fromLatin1(action.caption), [kind, &action, key, after] {
        // Asked at the click, so one menu serves whichever record is current then. An empty key
        // means there is none, and nothing happens.
        const QString record = key();
        if (record.isEmpty()) return;
        // `after` is left out when nothing was opened, so a caller doesn't refresh for a refused
        // action.
        if (run(kind, action, record) && after) after();
    });
    item->setData(action.tag);
    item->setShortcut(QKeySequence(QLatin1String(action.shortcut)));
    // Keeps a key such as F7 to the widget that has the item and to its children, so two record
    // screens don't compete for it.
    item->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    // Rights are read once, while the menu is built.
    item->setEnabled(isAllowed(action));
}

void AddRecordActions(QMenu& menu, TQORContext kind, const CurrentKey& key, const std::function<void()>& after) {
    AddRecordActions(menu, kind, ActionsFor(kind), key, after);
}

void AddRecordActions(QMenu& menu, TQORContext kind, std::span<const RecordAction> actions, const CurrentKey& key,
                      const std::function<void()>& after) {
    for (const RecordAction& action : actions)
        addAction(
            kind, action, key, after,
            [&menu](const QString& caption, std::function<void()> onClick) {
                // The menu owns the action and is also the context of the connection, so both end
                // with it.
                return menu.addAction(caption, &menu, handler(std::move(onClick)));
            },
            [&menu] { menu.addSeparator(); });
}

static QAction* optionsOf(TQORSmoothMenu& sideMenu) {
    QAction* options = sideMenu.OptionsMenu();
    return options ? options : sideMenu.addItem(QStringLiteral("Options"));
}

static void addToOptions(TQORSmoothMenu& sideMenu, TQORContext kind, const RecordAction& action,
                         const CurrentKey& key, const std::function<void()>& after) {
    // Fetched before the row is tested, so the Options item exists even if none of the rows is
    // offered.
    QAction* options = optionsOf(sideMenu);
    addAction(
        kind, action, key, after,
        [&](const QString& caption, std::function<void()> onClick) {
            return sideMenu.addSubItem(options, caption, std::move(onClick));
        },
        [&] { sideMenu.addSection(options, {}); });
}

void AddRecordActions(TQORSmoothMenu& sideMenu, TQORContext kind, const CurrentKey& key,
                      const std::function<void()>& after) {
    AddRecordActions(sideMenu, kind, ActionsFor(kind), key, after);
}

void AddRecordActions(TQORSmoothMenu& sideMenu, TQORContext kind, std::span<const RecordAction> actions,
                      const CurrentKey& key, const std::function<void()>& after) {
    for (const RecordAction& action : actions) addToOptions(sideMenu, kind, action, key, after);
}

// Items follow the order of `tags`, not that of the table, and a tag the kind doesn't have is
// passed over. For an employee {26, -1, 24} gives View History, a separator and Add History; the
// break keeps -1 to a single separator although the table holds several.
void AddRecordActions(TQORSmoothMenu& sideMenu, TQORContext kind, std::initializer_list<int> tags,
                      const CurrentKey& key, const std::function<void()>& after) {
    for (const int tag : tags)
        for (const RecordAction& action : ActionsFor(kind))
            if (action.tag == tag) {
                addToOptions(sideMenu, kind, action, key, after);
                break;
            }
}

// `address` is held by reference in the click handler of the mail item, so the box must live as
// long as that item can be clicked. `context` and `key` are copied.
void AddLetterActions(TQORSmoothMenu& sideMenu, const QString& context, const CurrentKey& key,
                      TQORLinkEdit& address) {
    QAction* options = optionsOf(sideMenu);
    sideMenu.addSection(options, {});
    QAction* letter = sideMenu.addSubItem(options, QStringLiteral("Word Document..."), [context, key] {
        OpenScreen({.screen = QStringLiteral("LETTER"), .owner = key(), .context = context});
    });
    QAction* mail =
        sideMenu.addSubItem(options, QStringLiteral("Send Email with Outlook"), [&address] { address.JustDoIt(); });
    // The address can change while the screen is open, so both items are set anew each time the
    // menu is about to show. With `address` as the context, the connection ends when the box is
    // destroyed.
    QObject::connect(options->menu(), &QMenu::aboutToShow, &address, [letter, mail, &address] {
        letter->setEnabled(User.MSWordAccessOK && CanOpen(QStringLiteral("LETTER")));
        mail->setEnabled(User.MSOutlookAccessOK && !address.GetEditText().isEmpty());
    });
}
