/*
 * Goes through the program's windows as a person would, and collects what they show, say and
 * store. A Walk takes the steps of one line, presses each of them and reads the window where they
 * end; a timer lets it go on inside dialogs and menus, which hold up the code that opened them.
 * Around it, storedBy() lists what was stored, Hearing checks that news of it went out, and
 * SavedDatabase puts the database back. The tests hand the outcome to Told under the name of the
 * walk or window. Log-in, settings and database are shared by the whole process, so whatever a
 * walk alters there must be undone before the next.
 */
#include "controls/fields/check_box.h"
#include "controls/widgets/hover_label.h"
#include "database/outside_services.h"
#include "employees/intake/duplicates.h"
#include "people/employee_form.h"
#include "schema/demo/cast.h"
#include "screens/forms/list_form.h"
#include "screens/lists/related_list.h"
#include "screens/records/record_changes.h"
#include "screens/session/command_line.h"
#include "screens/session/field_session.h"
#include "shell/every_screen.h"
#include "shell/limits.h"
#include "shell/login/session.h"
#include "shell/main_window/main_window.h"
#include "shell/told.h"
#include "support/changes.h"
#include "support/days.h"
#include "support/heard.h"
#include "support/person.h"
#include "support/played_service.h"
#include "support/same_day.h"
#include "support/shown.h"
#include "support/statements.h"
#include "support/windows.h"

#include <QComboBox>
#include <QMenu>
#include <QPointer>
#include <QScopedValueRollback>
#include <QToolButton>

namespace {

// Walks through windows as a line of orders.txt says, and reads the last one:
//
//     OM01 40000002 > Assignments > tick > menu > Change Selected PO Number > pdeNumber=77 > Save
//
// The first words are an Opening; "of:" names the owner, "as:" the detail, "kind:" the context. Each step is a field with its value, or
// the caption of whatever can be pressed; "row 3" is chosen in the first list, "row" opened, "tick" marks all. "week 2" is its Monday,
// "key F4" is pressed where the keyboard is, "to Caller ID" jumps to its record, and after "declining" no question is agreed to. What the
// agency hasn't got is stored first:
//
//     UPDATE CustomerMaster SET DoNotService = 1 WHERE Customer_ID = '10000004' :: OA02 50000001
//
// Also, or only, who works then, if it isn't "demo": GRACE :: OA02 50000001. MAIN is the main window.
class Walk {
public:
    // steps_ still holds the opening when isAlone_ is worked out, so a size of 1 means that no
    // step follows. For that, steps_ must stay declared before isAlone_.
    explicit Walk(const QString& line) : steps_(line.split(" > ")), isAlone_(steps_.size() == 1) {
        const QStringList words = steps_.takeFirst().split(u' ');
        Opening opening{.screen = words[0]};
        // The prefix picks the field, and what stands after the last colon is its value:
        // "of:10000004" makes 10000004 the owner. A bare word has no colon, so section() gives all
        // of it and it becomes the record; of two bare words the last one stays.
        for (const QString& word : words.mid(1))
            (word.startsWith("of:")     ? opening.owner
             : word.startsWith("as:")   ? opening.detail
             : word.startsWith("kind:") ? opening.context
                                        : opening.record) = word.section(u':', -1);
        // Opening is watched like any step, because a window may put up a dialog before it is
        // there, and that dialog takes steps, too.
        begin([&] {
            if (opening.screen != "MAIN") {
                EXPECT_TRUE(OpenScreen(opening)) << "there is no window " << opening.screen.toStdString();
                return;
            }
            // Kept in a member, so that the window outlives this lambda and is still there when
            // the steps are pressed and it is read.
            main_ = std::make_unique<Main>();
            main_->window.show();
        });
    }
    // There are no steps here, so whatever open() brings up is read in full, along with its
    // limits.
    explicit Walk(const std::function<void()>& open) : isAlone_(true) { begin(open); }

    QStringList lines;  // that the last window tells
    QStringList limits; // of its fields

private:
    // Declines is shared by all walks, so it is cleared first; otherwise a "declining" in an
    // earlier walk would still hold in this one.
    void begin(const std::function<void()>& open) {
        Heard::Declines = false;
        watched(open);
        go();
        CloseEverything();
    }
    // The dialogs and menus that it opens take the next steps.
    void watched(const std::function<void()>& run) {
        // A modal dialog or a menu runs an event loop of its own inside run(), which comes back
        // only when that loop ends. The timer still fires in there, so the next steps are taken
        // from its handler until they close the dialog. Those steps are watched by further timers,
        // since this one is still busy in its handler; the calls nest as deep as the dialogs do.
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, &look, [this] {
            if (auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget())) return choose(*menu);
            // A pointer that turns null by itself, because the steps taken in go() may delete the
            // dialog before it is looked at again.
            const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget()));
            if (!dialog || dialog == in_ || (in_ && !in_->isVisible())) return; // what has been closed ends first
            // in_ names this dialog while its steps run and goes back to the outer one afterwards,
            // so front() and go() work at the right level.
            const QScopedValueRollback now(in_, dialog);
            go();
            // If the steps have run out and the dialog is still open, it is rejected, or run()
            // would wait for it without end.
            if (dialog && dialog->isVisible()) dialog->done(QDialog::Rejected);
        });
        look.start(1);
        runHandler(run);
        QCoreApplication::processEvents();
    }
    // Each dialog gets a go() of its own, and all of them draw on the same steps_. A level ends
    // when no steps are left or when its dialog has closed; then the level below goes on with the
    // rest. In "Edit > Save > Close", where Edit opens a dialog and Save shuts it, the inner go()
    // takes Save and the outer one Close.
    void go() {
        QCoreApplication::processEvents();
        const QPointer<QDialog> modal = in_;
        while (!steps_.isEmpty() && (!in_ || (modal && modal->isVisible()))) {
            const QString step = steps_.takeFirst();
            watched([&] { press(step); });
        }
        // A dialog that has closed isn't read, as the walk goes on below it. isRead_ is shared by
        // all levels: the one where the steps end reads its window, and the levels below find the
        // flag set and add nothing.
        if (isRead_ || (in_ && !(modal && modal->isVisible()))) return;
        isRead_ = true;
        for (int i = 0; i < 5; ++i) QCoreApplication::processEvents(); // lists follow what has changed
        if (QWidget* window = front()) {
            lines += Shown(*window, isAlone_).lines();
            if (isAlone_) limits = Limits(*window).lines;
        }
        // Asked only where a window was opened without steps, while it is still open. FOR XML
        // PATH('') joins the rows into a single string, which is empty if nothing is locked.
        const QString locked =
            isAlone_ ? db1.ExecuteCommand("SELECT Table_Name + ' ' + ID + ', ' FROM CFG_Lock ORDER BY 1 FOR XML PATH('')") : "";
        if (!locked.isEmpty()) lines += "For others locked: " + locked.chopped(1);
    }
    // Where a step is pressed and what is read at the end: the dialog of this level, else the
    // current form, else the main window. With none of them it is null, which fails the test in
    // press() but leaves nothing to read in go().
    QWidget* front() const {
        if (in_) return in_;
        TBForm* form = g_wq.CurrentForm();
        return form ? static_cast<QWidget*>(form) : g_wq.MainWindow;
    }

    // By their captions, as "Email/This Candidate" where they stand in another menu.
    static QMap<QString, QPointer<QAction>> offers(const QMenu& menu, const QString& in = {}) {
        QMap<QString, QPointer<QAction>> all;
        for (QAction* action : menu.actions()) {
            // The '&', the shortcut after a tab and spare spaces go: "&Print\tCtrl+P" becomes
            // "Print". A disabled entry is left out together with all that is below it, so a step
            // that names it fails in choose().
            const QString caption = in + action->text().remove(u'&').section(u'\t', 0, 0).simplified();
            if (!action->isEnabled() || action->isSeparator()) continue;
            if (action->menu())
                all.insert(offers(*action->menu(), caption + '/'));
            else
                all[caption] = action;
        }
        return all;
    }
    void choose(QMenu& menu) { // after the last step it is read
        // An empty step means that none is left, so the menu itself is what the walk ends with:
        // its captions are added, sorted by the map, and isRead_ keeps the window behind it from
        // being read as well.
        const QString step = steps_.isEmpty() ? QString() : steps_.takeFirst();
        const auto offered = offers(menu);
        const QPointer<QAction> chosen = offered.value(step);
        // Closed before the action runs. Left open, it would still be the active popup, and the
        // watch around trigger() would take it for a menu that the action has brought up. The
        // action is held by a pointer that turns null in case it goes with the menu.
        menu.close();
        if (chosen) return watched([&] { chosen->trigger(); });
        EXPECT_EQ(step, "") << "isn't among " << QStringList(offered.keys()).join(", ").toStdString();
        if (!std::exchange(isRead_, true)) lines += QStringList(offered.keys()).join(", ");
    }

    // Captions are compared without '&' and without a colon at the end, so "Pay &Rate :" is found
    // as "Pay Rate". What is hidden or disabled doesn't count, because nobody could use it by
    // hand. Of several matches the first in the order of findChildren() is taken.
    template <class W>
    static W* find(const QWidget& window, const std::function<QString(const W&)>& caption, const QString& wanted) {
        static const QRegularExpression ends("&| *:$");
        for (W* one : window.findChildren<W*>())
            if (one->isVisible() && one->isEnabled() && caption(*one).remove(ends).trimmed() == wanted) return one;
        return nullptr;
    }
    // Words with a meaning of their own come first, then fields, labels with a buddy, buttons,
    // links, tabs, menu entries, and lists last. The first that fits takes the step, so this order
    // decides when a caption occurs twice: a button "Rates" wins over a tab "Rates". Whatever fits
    // nowhere fails the test with the window's title.
    void press(const QString& step) {
        QWidget* window = front();
        if (!window) return void(ADD_FAILURE() << "no window for " << step.toStdString());
        if (step.startsWith("key ")) {
            Front(*window);
            const QKeyCombination key = QKeySequence(step.mid(4))[0];
            Press(key.key(), key.keyboardModifiers());
            // The key may close the window and delete it. The pointer is null then, and there is
            // no button left to wait for.
            const QPointer<QWidget> still(window);
            const auto isDown = [&] {
                return still && std::ranges::any_of(still->findChildren<QAbstractButton*>(), &QAbstractButton::isDown);
            };
            return void(QTest::qWaitFor([&] { return !isDown(); })); // a button stays so for a moment
        }
        if (step == "declining") return void(Heard::Declines = true);
        if (step.startsWith("to ")) {
            // The button is known by its tool tip inside the field with that label. A disabled one
            // is passed over, so the step then counts as leading nowhere.
            if (const auto* field = find<TQORPanel>(*window, &TQORPanel::GetLabel, step.mid(3)))
                for (QToolButton* button : field->findChildren<QToolButton*>())
                    if (button->toolTip() == "Jump" && button->isEnabled()) return button->click();
            return void(ADD_FAILURE() << "leads nowhere: " << step.toStdString());
        }
        // Without a '=' sign is -1, and left(-1) gives the whole string: "Active" and "Active=1"
        // both look for the field "Active" and enter 1. The first '=' divides, so the value may
        // contain others. The object name is tried only if no label fits, as with pdeNumber.
        const qsizetype sign = step.indexOf(u'=');
        auto* field = find<TQORPanel>(*window, &TQORPanel::GetLabel, step.left(sign));
        if (!field) field = find<TQORPanel>(*window, &QObject::objectName, step.left(sign));
        // A read-only field doesn't end the search, since a button or a tab further down may have
        // the same caption.
        if (field && !field->IsReadOnly()) {
            Front(*window);
            field->FocusEdit();
            QString text = sign < 0 ? "1" : step.mid(sign + 1);
            // Only the "week n" at the start is replaced and the rest of the value stays, so "week
            // 2 17:00" keeps its " 17:00". The number may be negative.
            if (const auto week = QRegularExpression("^week (-?\\d+)").match(text); week.hasMatch())
                text.replace(0, week.capturedLength(), DayText(week.captured(1).toInt()));
            field->SetEditText(text);
            field->leave();
            return;
        }
        // Edits that aren't a TQORPanel are reached through the label whose buddy they are, and
        // get their text key by key. This needs a value, so without '=' the step goes on to the
        // buttons.
        const auto* words = find<QLabel>(*window, &QLabel::text, step.left(sign));
        if (words && words->buddy() && sign > 0) {
            Front(*window);
            words->buddy()->setFocus();
            return QTest::keyClicks(words->buddy(), step.mid(sign + 1));
        }
        if (auto* button = find<QAbstractButton>(*window, &QAbstractButton::text, step)) return button->click();
        if (auto* link = find<TQORHoverLabel>(*window, &QLabel::text, step)) return link->clicked();
        for (QTabBar* pages : window->findChildren<QTabBar*>())
            for (int page = 0; page < pages->count(); ++page)
                if (pages->tabText(page) == step) return pages->setCurrentIndex(page);
        for (const TQORSmoothMenu* menu : window->findChildren<TQORSmoothMenu*>()) {
            QAction* action = menu->MenuItemByCaption(step);
            if (action && action->menu()) action = nullptr; // one below it has the same caption
            for (const QAction* item : menu->items())
                if (!action && item->menu()) {
                    // The submenu isn't really opened here, so its signal is sent by hand. A menu
                    // that fills itself on aboutToShow would have no entries to search otherwise.
                    Q_EMIT item->menu()->aboutToShow();
                    action = menu->SubItemByCaption(item->text(), step);
                }
            if (action && action->isEnabled()) return action->trigger();
        }
        // row stays 0 unless the step is "row n", because an empty capture converts to 0. With
        // max(row, 1), "row 3" needs a list of at least three rows and every other step one of at
        // least one; shorter lists are passed over for the next.
        const int row = QRegularExpression("^row (\\d+)$").match(step).captured(1).toInt();
        for (TQORGridSQL* list : window->findChildren<TQORGridSQL*>()) {
            if (!list->isVisible() || list->GetRowCount() < std::max(row, 1)) continue;
            if (row) return list->SetRow(row);
            if (step == "row") return list->doubleClicked();
            if (step == "tick") return list->SetCheckbox({}, true);
            QContextMenuEvent click(QContextMenuEvent::Keyboard, {5, 5}, list->mapToGlobal(QPoint(5, 5)));
            if (step == "menu") return void(QApplication::sendEvent(&list->view(), &click));
            if (sign > 0 && list->Layout().indexOf(step.left(sign)) >= 0) { // a cell
                // Ctrl+A selects what the cell held, so the typing replaces it instead of adding
                // to it, and Tab leaves the cell. The keys go to whatever has the focus once
                // EditCell() is done.
                list->EditCell(step.left(sign));
                Press(Qt::Key_A, Qt::ControlModifier);
                QTest::keyClicks(QApplication::focusWidget(), step.mid(sign + 1));
                return Press(Qt::Key_Tab);
            }
        }
        // Lists of other kinds come after the grids. Headers are item views themselves, so they
        // have to be skipped, or a step could land in one.
        for (QAbstractItemView* list : window->findChildren<QAbstractItemView*>()) {
            if (!list->isVisible() || qobject_cast<QHeaderView*>(list) || list->model()->rowCount() < std::max(row, 1)) continue;
            // A model counts its rows from 0, so "row 3" is index 2 here.
            if (row) return list->setCurrentIndex(list->model()->index(row - 1, 0));
            // Looks at all depths of a tree and stops at the first hit. MatchFixedString compares
            // the whole text but not its case. As this comes before "row" and "menu", an entry
            // with such a text would be chosen instead.
            const QModelIndexList found =
                list->model()->match(list->model()->index(0, 0), Qt::DisplayRole, step, 1, Qt::MatchFixedString | Qt::MatchRecursive);
            if (!found.isEmpty()) return list->setCurrentIndex(found[0]);
            if (step == "row") return list->doubleClicked(list->currentIndex());
            if (step == "menu") return list->customContextMenuRequested({5, 5});
        }
        ADD_FAILURE() << "isn't in " << window->windowTitle().toStdString() << ": " << step.toStdString();
    }

    // window is given session, so session stands first: it is built before the window and
    // destroyed after it.
    struct Main {
        TDeskTop session;
        TeDesk2 window{session};
    };
    std::unique_ptr<Main> main_;
    QStringList steps_;
    const bool isAlone_; // without a step: all of the window is read
    // The dialog whose steps are being taken, or null while no dialog is open. It also turns null
    // when the dialog is deleted.
    QPointer<QDialog> in_;
    bool isRead_ = false;
};

// New keys and codes differ from run to run.
QStringList storedBy(const Changes& changes) {
    // Makes two runs comparable: "History 5812" becomes "History (key)", and the times of storing
    // vanish along with the comma before them.
    QString text = QString::fromStdString(changes.text({{"History(_ID)? \\d+", "History\\1 (key)"},
                                                        {"\\b[CE]\\d{6}-\\d{6}-\\d{4}", "(code)"},
                                                        {"\\$argon2[^ )]+", "(hash)"},
                                                        {"(, )?(ModifyDatetime|CreateDatetime|Creation) [^,\n]*", ""}}));
    QStringList rows;
    QMap<QString, int> alike; // new or gone
    for (const QString& row : text.split(u'\n', Qt::SkipEmptyParts)) {
        // kind is the first two words, such as "new Planner". A changed row that now ends with its
        // colon differed in nothing but the times removed above, and is dropped. Of new or gone
        // rows the first two of a kind are kept; with five of them, "new Planner: 5 in all" is
        // added at the end.
        const QString kind = row.section(QRegularExpression("[: ]"), 0, 1);
        const bool isChanged = !row.startsWith("new ") && !row.startsWith("gone ");
        if (isChanged ? !row.trimmed().endsWith(u':') : ++alike[kind] <= 2) rows += row;
    }
    for (const auto& [kind, count] : alike.asKeyValueRange())
        if (count > 2) rows += QString("%1: %2 in all").arg(kind).arg(count);
    return rows;
}

// Brings back how the agency was.
class SavedDatabase {
public:
    // The copy is made at once, so whatever ComeBack() is meant to keep must be in the database
    // before this. The destructor only removes the copy; it doesn't bring it back.
    explicit SavedDatabase(const Session& session) : source_(session.source()), file_(session.database.file()), saved_(file_ + " saved") {
        copy(file_, saved_);
    }
    ~SavedDatabase() { std::filesystem::remove(saved_); }
    void ComeBack() const { copy(saved_, file_); }

private:
    // Works in both directions and ends with "demo" logged in, whoever worked before. Settings
    // read from the file that was there are forgotten before the log-in, which then reads those of
    // the present one.
    void copy(const std::string& from, const std::string& to) const {
        db1.SetActive(false); // all is in the file then
        std::filesystem::copy_file(from, to, std::filesystem::copy_options::overwrite_existing);
        ForgetRecentSettings();
        LogIn(source_, "demo");
    }

    const QString source_;
    const std::string file_, saved_;
};

// Whatever is stored, the windows that show it hear of it: by the table's own name, or by one that they follow, too.
class Hearing {
public:
    Hearing() {
        for (const QString& table : QString("BankMaster CFG_BranchProfile CustomerBillingProfile CustomerCompetitor "
                                            "CustomerCreditDetail CustomerMaster DivisionCareerMaster DivisionMaster "
                                            "DivisionProject EmployeeCredentials EmployeeEducation EmployeeMaster "
                                            "EmployeePastEmployer EmployeePRMaster EmployeeSkill HistoryTemplate "
                                            "JobBillCode ONBOARDING_REQUESTS OrderCareer OrderCareerSupplement "
                                            "OrderSearches ORDER_SCHEDULE Planner portal_jobs_applied PRHist ResumeLex "
                                            "ResumeStatus USERROLE VendorAffiliated WCPolicy WorksiteSupplement "
                                            "ZentraMATCHSearches ZentraSEARCHLibrary")
                                        .split(u' '))
            follow(table, table);
        follow("ContactMaster", "ContactMaster Planner"); // when he is due
        follow("OrderMaster", "OrderMaster OrderAssignment OrderCareer ORDER_SCHEDULE");
        for (const char* table : {"OrderAssignment", "ORDER_ASSIGNMENT_SCHEDULE"}) follow(table, "OrderAssignment ORDER_SCHEDULE");
    }
    // Due before each walk, or news of an earlier one would pass for news of this one.
    void Begin() { told_.clear(); }
    // qWait(0) lets queued news arrive before told_ is looked at. The table is the first word
    // after "new" or "gone", which also fits the rows that give a sum. Tables that aren't followed
    // are not checked.
    void ExpectNewsOf(const QStringList& stored) {
        QTest::qWait(0);
        static const QRegularExpression table("^(?:new |gone )?(\\w+)");
        for (const QString& row : stored) {
            const QString name = table.match(row).captured(1);
            EXPECT_TRUE(told_.contains(name) || !followed_.contains(name)) << "nobody hears of " << row.toStdString();
        }
    }

private:
    // News of any name in the list counts for the table: a stored OrderMaster row passes if
    // OrderCareer was announced.
    void follow(const QString& table, const QString& news) {
        followed_ += table;
        recordChanges.Listen(&window_, news, [this, table](const QString&, QObject*) { told_ += table; });
    }
    QSet<QString> followed_, told_;
    QObject window_;
};

// Whether the server lets "demo" write what belongs to administrators.
void LetAdminister(bool may) {
    Define(QString("EXECUTE %1 'CALVANE_ADMINISTRATOR', 'demo'").arg(may ? "sp_addrolemember" : "sp_droprolemember"));
}

// Who works now, once all is stored that comes before " :: ", and his steps.
std::pair<QString, QString> begun(const Session& session, const QString& walk, bool administers = true) {
    // A part with a space in it is run as SQL, in its turn; one without is the user. "GRACE ::
    // OA02 50000001" gives GRACE and "OA02 50000001". Of several users the last one counts, and if
    // nothing stands before the steps, the present log-in stays.
    QString user = "demo";
    QStringList before = walk.split(" :: ");
    const QString steps = before.takeLast();
    for (const QString& part : before)
        if (part.contains(u' ')) {
            // The role is lent for the preparing statement alone, so the steps that follow run
            // without it.
            if (!administers) LetAdminister(true);
            db1.Execute(part);
            if (!administers) LetAdminister(false);
        } else
            user = part;
    if (!before.isEmpty()) LogIn(session.source(), user); // which reads the settings
    return {user, steps};
}

} // namespace

// What people do in the windows, with all that they read then and all that is stored. A new line needs nothing below it: the test
// writes what comes of it, and whoever has read that takes the file over.
class Work : public testing::TestWithParam<const char*> {};
TEST_P(Work, GoesAsItDid) {
    const SameDay day;
    const AllScreens session;
    Heard heard;
    const bool administers = GetParam() == std::string("administration");
    // Comes before the copy is made, so that ComeBack() doesn't undo it.
    LetAdminister(administers);
    const SavedDatabase agency(session);
    const Changes changes(session.database);
    Hearing others;
    Told file(GetParam());
    for (const QString& walk : file.done()) {
        SCOPED_TRACE(walk.toStdString());
        heard.texts.clear();
        const QScopedValueRollback administrator(CLOptions.SAPassword, QString("demo")); // typed at his desk
        const auto [user, steps] = begun(session, walk, administers);
        others.Begin();
        // The Walk lasts only until lines has been copied, so its windows are gone before
        // storedBy() looks at the database.
        const QStringList read = Walk(steps).lines, stored = storedBy(changes);
        if (!walk.contains(" :: ")) others.ExpectNewsOf(stored); // not of what was stored before
        // Another user calls for this even if he stored nothing, because ComeBack() is also what
        // logs "demo" in again.
        if (user != "demo" || !stored.isEmpty()) agency.ComeBack();
        const bool isSilent = heard.texts.isEmpty() && read.isEmpty() && stored.isEmpty();
        file.Add(walk, heard.texts, isSilent ? QStringList("closes without a word") : read + stored);
    }
}
// Each name is the file that Told opens as well as the end of the test's name. "administration" is
// also compared in the test, where it gives "demo" the role.
INSTANTIATE_TEST_SUITE_P(On, Work,
                         testing::Values("orders", "assignments", "careers", "matches", "searches", "hours", "people", "intake",
                                         "administration", "money", "customers", "documents", "desk", "closing", "papers", "lists"),
                         [](const auto& info) { return info.param; });

// Whatever is stored, the windows that show it hear which record it was.
TEST(News, TellWhichRecordHasChanged) {
    const SameDay day;
    const AllScreens session;
    const Heard agree;
    const SavedDatabase agency(session);
    QStringList news;
    QObject others;
    for (const QString& table : db1.Query("SELECT name FROM sysobjects WHERE xtype = 'U'").texts())
        recordChanges.Listen(&others, table, [&news, table](const QString& key, QObject*) { news += (table + u' ' + key).trimmed(); });
    Told file("news");
    for (const QString& walk : file.done()) {
        SCOPED_TRACE(walk.toStdString());
        news.clear();
        (void)Walk(begun(session, walk).second);
        QTest::qWait(0);
        // How often and in what order the news came doesn't matter, so repeats go and the rest is
        // sorted. News without a key is just the table's name.
        news.removeDuplicates();
        news.sort();
        file.Add(walk, {}, {news.join(", ").replace(QRegularExpression("History \\d+"), "History (key)")});
        agency.ComeBack();
    }
}

// Whichever records change, the windows that show them read them again. Some name the screen that stores them instead of a table.
TEST(News, RenewTheWindowsThatShowThem) {
    const SameDay day;
    const AllScreens session;
    const Heard agree;
    const DialogsAside aside;
    QStringList changed = db1.Query("SELECT name FROM sysobjects WHERE xtype = 'U' ORDER BY name").texts();
    const qsizetype tables = changed.size();
    for (const RelatedList& list : RelatedLists())
        if (!changed.contains(QLatin1String(list.record))) changed += QLatin1String(list.record);
    // changed holds the tables first and, from index tables on, the names of screens, which are
    // told through an object with that screenID. All news of the range goes out together; any
    // statement in the log after the mark means that an open window has read again.
    const auto isFollowed = [&](qsizetype from, qsizetype to) {
        const QString mark = logMark();
        QObject screen;
        for (qsizetype at = from; at < to; ++at) {
            screen.setProperty("screenID", changed[at]);
            recordChanges.Tell(at < tables ? changed[at] : QString(), {}, at < tables ? nullptr : &screen);
        }
        for (int i = 0; i < 3; ++i) QCoreApplication::processEvents(); // a list waits for more of them
        return !statementsSince(mark).isEmpty();
    };
    QStringList followed;
    // Halves the range as long as something in it is followed, which saves asking for each name.
    // If only number 5 of 0 to 7 is followed, 0-3 is dropped at once, 4-7 is split into 4-5 and
    // 6-7, and 5 is left alone and asked once more.
    const std::function<void(qsizetype, qsizetype)> look = [&](qsizetype from, qsizetype to) {
        if (!isFollowed(from, to)) return;
        if (to - from == 1) return isFollowed(from, to) ? followed.append(changed[from]) : void(); // and not by chance
        look(from, (from + to) / 2);
        look((from + to) / 2, to);
    };
    Told file("renewed");
    // Each window is closed before the next one opens, so the statements in the log belong to this
    // window alone. One that follows nothing gets no entry.
    const auto visit = [&](const QString& name, const std::function<void()>& open) {
        runHandler(open);
        QCoreApplication::processEvents();
        auto* list = dynamic_cast<TBaseViewGridForm*>(g_wq.CurrentForm());
        if (list && list->viewGridSQL().GetRowCount() == 0) { // a lookup waits for a name
            if (auto* search = list->findChild<QComboBox*>("pdcbSearch")) search->setEditText(")A");
            QTest::keyClick(list, Qt::Key_F5);
        }
        followed.clear();
        if (!g_wq.forms().isEmpty()) look(0, changed.size());
        if (!followed.isEmpty()) file.Add(name, {}, {followed.join(", ")});
        CloseEverything();
    };
    VisitEveryScreen(visit);
    visit("HOTLIST", [] { OpenScreen({.screen = "HOTLIST"}); }); // with nobody to be added
    visit("OS02 00000001", [] { OpenScreen({.screen = "OS02", .record = "00000001"}); });
    visit("Similar names", [] { CheckForDuplicates(EmployeeRef::Read(cast::applicant)); });
}

using Visit = std::function<void(const QString& name, const QStringList& heard, const Walk& walk)>;

// Each window is opened by a Walk without steps, so all of it is read and its limits are filled.
// The texts are cleared before each, because one Heard serves for all windows.
static void readEveryWindow(const Visit& visit) {
    Heard heard;
    const auto open = [&](const QString& name, const std::function<void()>& run) {
        heard.texts.clear();
        const Walk walk(run);
        if (name != "INTERNALLOG") visit(name, heard.texts, walk); // how long each statement has taken
    };
    VisitEveryScreen(open);
    for (const char* screen : {"EM01", "CM02", "DV02", "CT03", "OM01", "OM08"})
        open(QString("new ") + screen, [&] { OpenScreen({.screen = screen}); });
}

// Every window there is, as it opens, and the limits of what can be typed there.
TEST(Windows, ReadAsTheyDid) {
    const SameDay day;
    const AllScreens session;
    Told file("windows"), limits("limits");
    readEveryWindow([&](const QString& name, const QStringList& heard, const Walk& walk) {
        file.Add(name, heard, walk.lines);
        if (!walk.limits.isEmpty()) limits.Add(name, {}, walk.limits);
    });
}

// And in an office that has said "No" wherever the demo agency says "Yes", and "Yes" where that says "No": what is read only there,
// and what only here.
TEST(Windows, FollowTheKeysOfTheOffice) {
    const SameDay day;
    const AllScreens session;
    db1.Execute("UPDATE QORSysConfig SET ValueString = CASE ValueString WHEN 'Yes' THEN 'No' ELSE 'Yes' END WHERE DataType = 'Y' "
                "AND ConfigKey <> 'Calvane\\KeepListOpenBox'");
    // The statement went past the program, so the settings it already holds must be forgotten
    // before the log-in reads the turned ones.
    ForgetRecentSettings();
    LogIn(session.source(), "demo");
    PrepareFields();
    QMap<QString, QStringList> usual;
    QString window;
    // A line without "--> " names a window, and the lines with it below list what that window
    // tells, divided by commas.
    for (const QString& line : QString::fromUtf8(testFileContent("shell/windows.txt")).split(u'\n'))
        if (line.startsWith("--> "))
            usual[window] += line.mid(4).split(", ");
        else
            window = line;
    Told file("turned");
    readEveryWindow([&](const QString& name, const QStringList& heard, const Walk& walk) {
        // here starts with the usual items and loses each that is found again; what is left is
        // missing now. removeOne() takes one at a time, so an item that shows twice instead of
        // once is noticed. With "Save, Delete" usually and "Save, Print" now, the entry is "Print"
        // and "not Delete".
        QStringList here = usual[name], there;
        for (const QString& line : Told::Lines(heard, walk.lines))
            for (const QString& item : line.mid(4).split(", "))
                if (!here.removeOne(item)) there += item;
        QStringList told;
        if (!there.isEmpty()) told += there.join(", ");
        if (!here.isEmpty()) told += "not " + here.join(", ");
        if (!told.isEmpty()) file.Add(name, {}, told);
    });
}

// An office with the time sheet service finds it in its windows, and the service's own pages and news where it knows the record.
TEST(TimeSheetService, IsOfferedWhereItHelps) {
    const AllScreens session;
    const Heard heard;
    PlayedService service{{{"=", "taken"}}};
    TempBuddy = {"user", "password", "hub", "password", "user", service.address("/hub"), "key", "https://sheets.test"};
    // Leaves matches of two candidates only, so the last two walks below have a short, known
    // outcome: the current one, then both.
    db1.Execute("DELETE FROM ZMDetail WHERE Employee_ID NOT IN ('00000003', '00000062')");
    const std::string ticked = "|told Contact 30000006|told Contact 30000049|told Location 20000014|told Location 20000055|"
                               "told Location 20000007|told Candidate 00000290|told Candidate 00000090|told Candidate 00000161|"
                               "told Candidate 00000137",
                      ofMatch = "|told Candidate 00000003|told Candidate 00000003|told Candidate 00000062"; // the current one, then all
    // First no record has a number at the service, then all have 7. Saving sends news only in the
    // second round, while what is ticked and sent by hand goes out in both.
    for (const auto& [known, expected] :
         {std::pair{0, "EM01 Send To TempBuddy|DV02 Send to TempBuddy|CT03 Send to TempBuddy|EM02 Send To TempBuddy|"
                       "TC02 Import Timecards - TempBuddy Payslips"},
          {7, "EM01 Send To TempBuddy|EM01 [View in TempBuddy]|CM02 [View in TempBuddy]|DV02 [View in TempBuddy]|"
              "DV02 Send to TempBuddy|CT03 [View in TempBuddy]|CT03 Send to TempBuddy|OM01 Send To TempBuddy|OA02 Send To TempBuddy|"
              "EM02 Send To TempBuddy|TC02 Import Timecards - TempBuddy Payslips|"
              "told Candidate 00000036|told Company 10000004|told Location 20000012|told Contact 30000005|told Job 40000002|"
              "told Assignment 50000001"}}) {
        db1.Execute(QString("UPDATE EmployeeMaster SET TempBuddyId = %1 UPDATE CustomerMaster SET TempBuddyId = %1 "
                            "UPDATE DivisionMaster SET TempBuddyUUID = %1 UPDATE ContactMaster SET TempBuddyUUID = %1 "
                            "UPDATE OrderMaster SET TempBuddyId = %1 UPDATE OrderAssignment SET TempBuddyId = %1")
                        .arg(known));
        QStringList offers;
        for (const char* walk : {"EM01 00000036", "CM02 10000004", "DV02 20000012", "CT03 30000005", "OM01 40000002", "OA02 50000001",
                                 "EM02 > Search=adams > Search > row 2 > menu", "TC02"})
            for (const QString& line : Walk(walk).lines)
                for (const QString& part : line.split(", "))
                    if (part.contains("TempBuddy")) offers += QString(walk).left(4) + ' ' + part;
        // %1 puts the round's number into each value, "Mike 0" and then "Mike 7", so that Save
        // finds a change both times.
        for (const char* walk : {"EM01 00000036 > Nickname=Mike %1 > Save", "CM02 10000004 > Year Established=199%1 > Save",
                                 "DV02 20000012 > Division Name=North %1 > Save", "CT03 30000005 > Nickname=Grace %1 > Save",
                                 "OM01 40000002 > Position Title=Fitter %1 > Save", "OA02 50000001 > Rates > Regular=2%1 > Save",
                                 "CT02 > Find=carter > Search > Send to TempBuddy Selected > tick > Send to TempBuddy Selected",
                                 "DV01 > Find=plant > Search > tick > Send to TempBuddy Selected",
                                 "EM02 > Search=adams > Search > tick > Send to TempBuddy Selected",
                                 "ZM01 00000005 > menu > Perform Action/Send To TempBuddy/This Candidate",
                                 "ZM01 00000005 > tick > menu > Perform Action/Send To TempBuddy/All Selected Candidates"})
            (void)Walk(QString(walk).arg(known));
        // exchange() empties the list for the next round. The kind stands between "DataType=",
        // which is 9 characters long, and the next '&'; the record's key is the last 8 characters
        // of the request.
        for (const QByteArray& news : std::exchange(service.requests, {}))
            offers += "told " + news.mid(news.indexOf("DataType=") + 9).split('&')[0] + ' ' + news.right(8);
        EXPECT_EQ(offers.join(u'|').toStdString(), expected + ticked + ofMatch);
    }
    // The records still have the number 7 from the second round, and the page that is opened ends
    // with it.
    const Desktop desktop;
    (void)Walk("EM01 00000036 > Internet / Other > View in TempBuddy");
    EXPECT_EQ(desktop.shown.join(u'|').toStdString(), "https://sheets.test/web/rec/displayCandidate/7/");
    // The settings of the service are global, so they are emptied for the tests that run after
    // this one.
    TempBuddy = {};
}
