/*
 * Opens the program's screens again and again under different rights and notes which commands,
 * pages and fields the windows offer. Offered does the visiting: Now empties its notes and lets
 * note walk through windows and menus, while timers deal with the dialogs and popup menus that
 * would hold up the run. The run with full rights must be the first, since it records which
 * screens open with which window, and later runs lend back the rights to these. textOf and
 * neededBy turn the counts into text for comparison with stored files; the test then compares the
 * offers themselves.
 */
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "screens/session/field_session.h"
#include "shell/every_screen.h"
#include "shell/main_window/main_menus.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/windows.h"

#include <QAction>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QTabBar>
#include <QTableView>

#include <set>

namespace {

// Commands and pages that can be used, each with the windows that have it. All windows have the empty one.
using Offers = QMap<QString, QSet<QString>>;

// Also a marker: note gives the menus of this window titles of their own, and the comparison at
// the end of the test leaves it out.
const QString mainWindow = "the main window"; // its commands only lead to windows

// Opens all windows and the menus of their rows, and notes what they offer.
class Offered {
public:
    Offered() {
        // A modal dialog holds up the code that opened it, but its event loop still runs timers.
        // So the dialog is noted from here and then rejected, which lets the visit go on. The
        // pointer is tested twice, as the dialog may be gone after the noting.
        QObject::connect(&look_, &QTimer::timeout, &look_, [this] {
            const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget()));
            if (dialog) note(*dialog);
            if (dialog) dialog->done(QDialog::Rejected);
        });
        look_.start(1);
    }

    // What is seen but can't be used, by window: "manage role: cancel, permissions, save".
    QString Grey() const {
        QString text;
        for (const auto& [window, names] : grey_.asKeyValueRange())
            text += window + ": " + QStringList(names.begin(), names.end()).join(", ") + u'\n';
        return text;
    }

    // Without the rights to a group of screens, except to that which is opened.
    Offers Now(const QString& without = {}) {
        // own_ isn't cleared: what earlier runs have found there decides which rights are lent
        // back below.
        offers_.clear();
        grey_.clear();
        commands_.clear();
        window_ = mainWindow;
        // A plain dialog with the two filled menus is enough for note to treat them like those of
        // other windows.
        QDialog main;
        auto *user = new TQORSmoothMenu(&main), *admin = new TQORSmoothMenu(&main);
        FillUserMenu(*user, {});
        FillAdminMenu(*admin, {});
        RefreshMenus(*user, *admin);
        main.setWindowTitle(mainWindow);
        note(main);
        VisitEveryScreen([&](const QString& name, const std::function<void()>& open) {
            window_ = name;
            // Screens of the missing group that open with this window get their rights back for
            // the visit, so what is lacking then is due to other windows. With ^E and the own
            // screens EM01 and OM01, only EM01 is allowed, by IN ('EM01').
            const QStringList own = without.isEmpty() ? QStringList() : own_[name].values().filter(QRegularExpression(without));
            if (!own.isEmpty()) allow("0", QString("IN ('%1')").arg(own.join("', '")));
            runHandler(open);
            QCoreApplication::processEvents();
            // Noting triggers commands and may delete forms, so each is held by a QPointer and
            // tested when its turn comes.
            for (const QPointer<TBForm> form : g_wq.forms())
                if (form) note(*form);
            CloseEverything();
            // Taken away again once the windows are closed, or the next ones would profit from it.
            if (!own.isEmpty()) allow("3", QString("IN ('%1')").arg(own.join("', '")));
        });
        return offers_;
    }
    // The second argument is the rest of the SQL condition after Object_ID, an IN list or a LIKE.
    // Level 0 gives the right and 3 takes it away; the test uses 2 for those who may only read.
    // The security manager is initialised again because the table was changed directly.
    static void allow(const char* level, const QString& screens) {
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID %2").arg(QLatin1String(level), screens));
        QORSecurityManager.Initialize();
    }

    // By the windows' titles, and how often it could be chosen.
    using Commands = QMap<QString, QMap<QString, std::pair<int, int>>>;
    const Commands& CommandsNow() const { return commands_; }

private:
    void note(const QString& offer) { offers_[QORConvertMenuCaption(offer)].insert(window_); }
    void noteGrey(const QString& offer) {
        // Nobody can do these with a new record or an empty list; and whether there are tasks, depends on the day.
        static const QStringList ofNoRecord{"audit trail", "calendar",   "delete",  "history", "options",
                                            "print",       "print grid", "refresh", "select"};
        // Cut at the tab, behind which a menu text carries its shortcut.
        const QString name = QORConvertMenuCaption(offer).section(u'\t', 0, 0);
        if (!name.isEmpty() && !ofNoRecord.contains(name) && window_ != "TASKLIST") grey_[title_.toLower()].insert(name);
    }
    void noteGrey(const QDialog& window) {
        // isHidden() is asked and not isVisible(), so that buttons on a page behind another tab
        // count too.
        for (const QPushButton* button : window.findChildren<QPushButton*>())
            if (!button->isHidden() && !button->isEnabled()) noteGrey(button->text());
        for (const TQORSmoothMenu* commands : window.findChildren<TQORSmoothMenu*>())
            for (const QAction* command : commands->items())
                if (command->isVisible() && !command->isEnabled()) noteGrey(command->text());
        const auto* form = dynamic_cast<const TBForm*>(&window);
        // A form that isn't modal and has no key shows no stored record, so its disabled fields
        // tell nothing about rights and are passed over.
        const bool isNew = form && !form->isModal() && form->Key().isEmpty();
        for (const TQORPanel* field : form && !isNew ? form->fields() : QList<TQORPanel*>())
            if (!field->isHidden() && !field->IsReadOnly() && !field->edit()->isEnabled())
                noteGrey(field->GetLabel().isEmpty() ? field->objectName() : field->GetLabel());
    }

    // A maintenance window also while its record is edited.
    void edit(const QDialog& window) {
        const auto* commands = window.findChild<TQORSmoothMenu*>();
        QAction *edit = commands ? commands->MenuItemByCaption("Edit") : nullptr,
                *cancel = edit ? commands->MenuItemByCaption("Cancel") : nullptr;
        // Without Cancel there would be no way back from editing, and a disabled Edit can't be
        // tried.
        if (!cancel || !edit->isEnabled()) return;
        edit->trigger();
        // title_ keeps this ending, which gives the grey commands of editing a line of their own.
        // That is why note calls edit as its last step.
        title_ += ", edited";
        noteGrey(window);
        cancel->trigger();
    }
    // Counts each command that has a text, but enters only the possible ones among the offers.
    void note(const QAction& command) {
        if (command.isSeparator() || command.text().isEmpty()) return;
        const bool possible = command.isVisible() && command.isEnabled();
        if (possible) note(command.text());
        count(command.text(), possible);
    }
    void count(const QString& command, bool possible) {
        // Ampersands, line breaks and shortcuts are taken out, so that a command has the same key
        // in each menu. A new entry starts at 0 of 0.
        auto& [can, all] = commands_[title_][QString(command).remove(u'&').replace("<br>", " ").section(u'\t', 0, 0)];
        can += possible;
        all += 1;
    }
    void noteRows(const QPointer<TQORGridSQL>& grid) {
        // From row 20, or from the last if there are fewer, back to row 1. The grid is tested
        // again in each round, as it may be deleted while a menu is handled.
        for (int row = std::min(grid->GetRowCount(), 20); grid && row > 0; --row) {
            grid->SetRow(row);
            // Qt doesn't fire a timer again while its slot is still running, and look_ is in its
            // slot whenever the grid stands in a modal dialog. This one has to be started before
            // sendEvent, because the menu opens and is closed again inside that call.
            QTimer look; // that of the dialog may be at work
            QObject::connect(&look, &QTimer::timeout, &look, [this] {
                auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
                if (!menu) return;
                const QList<QAction*> offers = menu->actions();
                if (std::ranges::none_of(offers, [](const QAction* one) { return one->text() == "AutoFit Columns"; })) // but one of a row
                    for (const QAction* offer : offers) note(*offer);
                menu->close();
            });
            look.start(0);
            QContextMenuEvent click(QContextMenuEvent::Mouse, {-1, -1}, grid->mapToGlobal(QPoint(5, 5)));
            QApplication::sendEvent(grid->view().viewport(), &click);
        }
    }
    void note(const QDialog& window) {
        // The empty offer records that the window could be opened at all; the test later compares
        // only windows that have it in both runs.
        note(QString());
        // Keeps what is the same for different records: "Order 4711 - Main" becomes "Order", so
        // windows of one kind share a title and their counts add up.
        title_ = window.windowTitle().remove(QRegularExpression(" - .*|\\d+")).simplified();
        const auto* record = dynamic_cast<const TBForm*>(&window);
        if (record) own_[window_] += record->GetScreenID();
        // Typing counts only with a record loaded, and under the object name, which is how the
        // table of rights below names such fields.
        for (const TQORPanel* field : record && !record->Key().isEmpty() ? record->fields() : QList<TQORPanel*>())
            if (field->takesTyping()) note("Type " + field->objectName());
        for (const QTabBar* pages : window.findChildren<QTabBar*>())
            for (int page = 0; page < pages->count(); ++page)
                if (pages->isTabVisible(page) && pages->isTabEnabled(page)) note("Page " + pages->tabText(page));
        // Held by QPointers, since the key or a row's menu may delete a grid before its turn.
        // After F5 the grid is tested once more for the same reason.
        for (const QPointer<TQORGridSQL> grid : window.findChildren<TQORGridSQL*>()) {
            if (grid && grid->GetRowCount() == 0) QTest::keyClick(grid->window(), Qt::Key_F5); // a lookup waits for a name
            if (grid && grid->isVisible()) noteRows(grid);
        }
        noteGrey(window);
        // The brackets keep buttons apart from menu commands of the same name; textOf leaves them
        // out unless they need the right to write.
        for (const QPushButton* button : window.findChildren<QPushButton*>())
            if (!button->text().isEmpty() && !button->isHidden()) count('[' + button->text() + ']', button->isEnabled());
        for (const TQORSmoothMenu* commands : window.findChildren<TQORSmoothMenu*>())
            for (const QAction* command : commands->items()) {
                if (!command->isVisible()) continue;
                note(*command);
                if (!command->menu() || !command->isEnabled()) continue;
                // The submenu is never shown here, so the signal is sent by hand for whatever
                // fills or disables its entries on opening.
                Q_EMIT command->menu()->aboutToShow();
                // In the main window each menu gets a title such as "Reports (main window)" while
                // its entries are noted. textOf recognises these by the closing bracket.
                const QScopedValueRollback title(title_, window_ == mainWindow ? command->text() + " (main window)" : title_);
                for (const QAction* below : command->menu()->actions())
                    if (below->isVisible()) {
                        note(*below);
                        if (!below->isEnabled() && !below->isSeparator()) noteGrey(below->text());
                    }
            }
        edit(window);
    }

    Offers offers_;
    // A std::set is sorted, so Grey() gives the same text in each run; a QSet has no fixed order.
    QMap<QString, std::set<QString>> grey_; // by window
    QMap<QString, QSet<QString>> own_;      // the screens that are open then, by window
    Commands commands_;
    QString window_, title_;
    QTimer look_;
};

// The first argument comes from the run with full rights, the second from the one that may only
// read. In the result * marks what readers can't choose, and ? what is possible only at times.
QString textOf(const Offered::Commands& commands, const Offered::Commands& forReaders) {
    static const QSet<QString> everywhere{
        "Add",     "Audit Trail", "Calendar", "Cancel",  "Close", "Delete...",        "Edit",
        "Help",    "History",     "OK",       "Options", "Print", "Print Grid",       "Quick Add",
        "Refresh", "Save",        "Select",   "Send",    "View",  "Word Document...", "Send Email with Outlook"};
    QMap<QString, QStringList> own;
    for (const auto& [window, all] : commands.asKeyValueRange()) {
        const auto readers = forReaders.constFind(window);
        for (const auto& [command, times] : all.asKeyValueRange()) {
            const auto& [can, of] = times;
            // A window that readers didn't get to see proves nothing, so its commands get no star.
            // A command missing from a window they did see yields the default pair of zeros, and
            // counts as impossible for them.
            const bool writes = can > 0 && readers != forReaders.constEnd() && readers->value(command).first == 0;
            if ((everywhere.contains(command) && !window.endsWith(u')')) || (command.startsWith(u'[') && !writes)) continue;
            const QString mark = (writes ? "*" : "") + command + (can > 0 && can < of ? "?" : "");
            // Possible 7 times of 10 gives "Copy?", 3 times of 10 gives "(Copy?)", and 10 of 10
            // just "Copy".
            own[window] += can > 0 && 2 * can < of ? u'(' + mark + u')' : mark;
        }
    }
    QMap<QString, QStringList> windows; // the same commands stand there once
    for (const auto& [window, all] : own.asKeyValueRange()) {
        // Looks for the largest list of another window that is wholly contained in this one, so
        // that only the rest must be written. It needs at least 6 commands and must be smaller: a
        // list of 8 that holds all 6 of another becomes "as" that window and 2 more.
        QString most;
        for (const auto& [other, some] : own.asKeyValueRange())
            if (some.size() > std::max<qsizetype>(own.value(most).size(), 5) && some.size() < all.size() &&
                std::ranges::all_of(some, [&all](const QString& command) { return all.contains(command); }))
                most = other;
        QStringList text = all;
        text.removeIf([&](const QString& command) { return own.value(most).contains(command); });
        if (!most.isEmpty()) text.prepend("as " + most);
        windows[text.join(", ")] += window;
    }
    QStringList lines;
    for (const auto& [text, titles] : windows.asKeyValueRange()) lines += titles.join(", ") + ": " + text + u'\n';
    lines.sort();
    // Added after the sorting, so these lines stay at the end. They name the windows in which
    // readers can use one of these commands.
    for (const char* command : {"Add", "Delete...", "Edit", "Quick Add", "Save", "Send"}) {
        QStringList open;
        for (const auto& [window, all] : forReaders.asKeyValueRange())
            if (all.value(command).first > 0) open += window;
        if (!open.isEmpty()) lines += QString("%1, also for who may only read: %2\n").arg(QLatin1String(command), open.join(", "));
    }
    return lines.join(QString());
}

// The screens that people have a right to, by what they are about.
constexpr std::pair<const char*, const char*> subjects[] = {{"employees", "E"}, {"orders", "O"}, {"lists", "V"}, {"others", "[^EOV]"}};

// The commands that need a right to another window than their own: "Find: employees in Employee; orders in Assignment".
QString neededBy(const Offered::Commands& all, const QMap<QString, Offered::Commands>& without) {
    QMap<QString, QMap<QString, QStringList>> needed; // by command and subjects
    for (const auto& [window, commands] : all.asKeyValueRange())
        for (const auto& [command, times] : commands.asKeyValueRange()) {
            // What isn't possible even with full rights can't be missed.
            if (times.first == 0) continue;
            QStringList missed;
            // A window that didn't turn up in the reduced run is passed over, since its commands
            // can't be judged there.
            for (const auto& [subject, left] : without.asKeyValueRange())
                if (left.contains(window) && left[window].value(command).first == 0) missed += subject;
            // The empty text is entered too, for windows where nothing is missed. It makes more
            // than one way, and then the windows are named: "Find: employees in Employee" means
            // that other windows with Find don't need that right.
            needed[command][missed.join(", ")] += window;
        }
    QString text;
    for (const auto& [command, ways] : needed.asKeyValueRange()) {
        QStringList parts;
        for (const auto& [missed, windows] : ways.asKeyValueRange())
            if (!missed.isEmpty()) parts += missed + (ways.size() > 1 ? " in " + windows.join(", ") : QString());
        if (!parts.isEmpty()) text += command + ": " + parts.join("; ") + u'\n';
    }
    return text;
}

// What an administrator gives somebody besides the windows themselves.
constexpr std::pair<const char*, const char*> gives[] = {
    {"ApproveTimecardInvoicing", "approve for invoicing"},
    {"ApproveTimecardPayroll", "approve for payroll"},
    {"DUPLICATEORDER", "duplicate order"},
    {"EM01-DELETE-EMPLOYEE", "delete employee"},
    {"EM01-DIRECTEDADD", "add - directed"},
    {"EM01-ONBOARDTAB", "page onboarding"},
    {"EM01-ONBOARDTAB-DOCUMENTTAB", "page documents"},
    {"EM01-ONBOARDTAB-FIELDTAB", "page fields"},
    {"EM13-COMPLY", "page compliance"},
    {"EM13-CONTRACT", "page contracts"},
    {"EM13-CRIME", "page criminal"},
    {"EM27-CreateManualCheck", "create manual check entry"},
    {"ExportZentraMATCH", "export"},
    {"GRIDPRINT", "print grid"},
    {"MSWORD", "word document"},
    {"OL02", "export to outlook"},
    {"OUTLOOK", "send email with outlook"},
    {"IsACAFeeEdit", "type pdnumamount"},
    {"IsBackgroundCheckResultsAllowed", "page background"},
    {"IsBillingEdit", "recast"},
    {"IsBillingView", "billing summary"},
    {"IsChangeRoles", "personal tabs"},
    {"IsHistoryEdit", "edit call report"},
    {"IsInternetPasswordEdit", "type pdeinternetpassword"},
    {"IsPayrollView", "payroll inquiry"},
    {"IsPrintDossier", "print order statistic report"},
    {"IsPrintReporter", "reporter"},
    {"IsWebPublisher", "type pdckwebispublished"},
};

} // namespace

// What somebody has no right to isn't offered to him anywhere.
TEST(Offers, FollowFromRightsInEveryWindow) {
    AllScreens session;
    const Heard agree;
    db1.Execute(
        "DECLARE @Today DATETIME = CONVERT(char(10), GETDATE(), 101) EXECUTE PLANNER_INSERT @Subject = 'Call', @UserOwner = 'demo', "
        "@EventCode = 'FU', @DatetimeSuggested = @Today, @EmployeeKey = '00000001'"); // a Sunday has no other task
    PrepareFields();
    Offered offered;
    // Sets the levels of features and screens and the marks in the user profile, logs in again
    // under them and visits the windows.
    const auto offers = [&](int features, int screens, bool marks) {
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = CASE ObjectType WHEN 'Feature' THEN %1 ELSE %2 END "
                            "FROM SecurityGroupObject RIGHTS INNER JOIN SecurityObject OBJECT ON OBJECT.Object_ID = RIGHTS.Object_ID")
                        .arg(features)
                        .arg(screens));
        QStringList profile{"IsPayrollEdit",
                            "IsPayrollView",
                            "IsBillingEdit",
                            "IsBillingView",
                            "IsHistoryEdit",
                            "IsPrintDossier",
                            "IsPrintReporter",
                            "IsFullSSNVisible",
                            "IsChangeRoles",
                            "IsPersonalRoles",
                            "IsInternetPasswordEdit",
                            "IsWebPublisher",
                            "IsBackgroundCheckRequestAllowed",
                            "IsBackgroundCheckResultsAllowed",
                            "IsACAFeeEdit"};
        // The separator carries the value for all names but the last, which gets its own at the
        // end: IsPayrollEdit = 1, IsPayrollView = 1 and so on.
        db1.Execute(QString("UPDATE CFG_UserProfile SET %1 = %2").arg(profile.join(QString(" = %1, ").arg(marks)), SQLBit(marks)));
        LogIn(session.source(), "demo");
        // These two flags depend on rights that have just been changed, so they are set anew
        // before the visit.
        User.MSWordAccessOK = QORSecurityManager.HasObjectSecurity("MSWORD");
        User.MSOutlookAccessOK = QORSecurityManager.HasObjectSecurity("OUTLOOK");
        return offered.Now();
    };
    // Full rights come first, as this run fills own_ and is the measure for the others. Grey() and
    // CommandsNow() must be read before the next run clears them, hence the copy in commands.
    const Offers all = offers(0, 0, true);
    ExpectAsIn("shell/grey.txt", offered.Grey());
    const Offered::Commands commands = offered.CommandsNow();
    QMap<QString, Offered::Commands> without;
    for (const auto& [subject, screens] : subjects) {
        // One pattern serves two languages: E becomes LIKE 'E%' here and ^E in the regular
        // expression below, and [^EOV] stands for another first character in both.
        const QString like =
            QString("LIKE '%1%' AND Object_ID IN (SELECT Object_ID FROM SecurityObject WHERE ObjectType = 'Screen')").arg(screens);
        Offered::allow("3", like);
        offered.Now(QString("^") + screens);
        without[subject] = offered.CommandsNow();
        // Given back, so that each round lacks just one group.
        Offered::allow("0", like);
    }
    ExpectAsIn("shell/rights.txt", neededBy(commands, without));
    // The first has the screens but neither features nor marks, the second has both but the
    // screens only at level 2. They are made in this order, so the commands compared next are
    // those of the readers.
    const Offers plain = offers(3, 0, false), reading = offers(0, 2, true);
    ExpectAsIn("shell/commands.txt", textOf(commands, offered.CommandsNow()));

    // These ask for the right to their own window, or to what they mail with.
    const QStringList own{"delete",
                          "edit",
                          "new",
                          "ok",
                          "print",
                          "print grid",
                          "save",
                          "email selected",
                          "select for email",
                          "select all for email",
                          "unselect all for email"};
    for (const Offers* left : {&plain, &reading})
        for (const auto& [offer, windows] : all.asKeyValueRange()) {
            // The windows that have the offer with full rights and could be opened in this run
            // too, and of these the ones that still have it. Gone from two and left in one is a
            // failure that names all three; gone everywhere or nowhere is accepted.
            const QSet<QString> open = (windows & left->value("")) - QSet{mainWindow}, still = open & left->value(offer);
            if (own.contains(offer) || offer.startsWith("type ") || still.isEmpty()) continue;
            const QStringList gone((open - still).values());
            EXPECT_EQ(gone.join(", ").toStdString(), "")
                << "don't offer \"" << offer.toStdString() << "\" any more, but " << still.values().join(", ").toStdString();
        }

    for (const auto& [right, offer] : gives) {
        // Without this a renamed command would go unnoticed, because an offer that doesn't exist
        // is also missing from plain.
        EXPECT_FALSE(all.value(offer).isEmpty()) << right;
        EXPECT_TRUE(plain.value(offer).isEmpty())
            << right << " isn't needed for \"" << offer << "\" in " << plain.value(offer).values().join(", ").toStdString();
    }
}
