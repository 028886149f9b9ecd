/*
 * Presses the commands of a demo agency's screens in three sessions: a reader must meet no refused
 * write, a declined question must leave the tables alone, and listeners must hear of changed
 * tables. Database triggers are the witnesses, and callbacks on a Hand compare what they noted.
 * Hand::Visit opens a screen and works through the windows that appear; pressAll and pressPage
 * find what can be pressed, press runs and judges it, and a Watch handles the dialogs and menus
 * that come up meanwhile. The triggers have to be defined before the first visit.
 */
#include "controls/fields/check_list.h"
#include "controls/grid/grid.h"
#include "controls/planner/planner_view.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "screens/forms/list_form.h"
#include "screens/forms/record_form.h"
#include "screens/records/record_changes.h"
#include "screens/session/command_line.h"
#include "shell/every_screen.h"
#include "shell/main_window/main_menus.h"
#include "support/windows.h"

#include <QAction>
#include <QLabel>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QSet>
#include <QTabBar>
#include <QTableView>
#include <QToolButton>

namespace {

const QString mainWindow = "the main window";

QSet<QString> setOf(const char* names) {
    const QStringList all = QString(names).split(", ");
    return {all.begin(), all.end()};
}

// Presses whatever can be pressed, each command once, agrees to everything, and listens to what the server says to it.
class Hand : public MessagePresenter {
public:
    // The destructor sets no presenter at all rather than the one before, so two Hands must not
    // live at the same time.
    Hand() { setMessagePresenter(this); }
    ~Hand() override { setMessagePresenter(nullptr); }

    void Visit(const QString& name, const std::function<void()>& open) {
        at_ = name;
        // Only what was pressed is forgotten between visits. The kinds of windows seen and the
        // commands known to open something stay for the life of the Hand.
        pressed_.clear();
        Visited.clear();
        // Has to exist before the screen is opened: a modal dialog keeps runHandler from returning
        // until somebody closes it, and that is the watch.
        const Watch dialogs(*this);
        runHandler(open);
        Visited += g_wq.forms();
        // Comes to an end because nextWindow gives out each kind of window once. Pressing may
        // delete the window, which leaves the pointer null.
        while (const QPointer<QWidget> next = nextWindow()) { // what they open, too
            pressAll(*next);
            if (qobject_cast<TBForm*>(next)) delete next;
        }
        CloseEverything();
    }

    std::function<void(const QString& command, const QString& text)> OnMessage;
    std::function<void(const QString& command)> OnDone; // with all that it has opened
    QList<TBForm*> Visited;                             // opened by no command

    // With both, he declines whatever he can; the second one follows when that command has ended.
    std::function<void()> OnDecline;
    std::function<void(const QString& command, const QString& question)> OnDeclined;

    Answer ask(const Question& question) override {
        hear(question.text);
        // A question with a single button can't be declined and is answered as usual.
        if (OnDecline && question.buttons.size() > 1) {
            // Runs before the answer goes back, so that what was noted before the question can be
            // dropped and only changes made after the "No" count.
            OnDecline();
            declined_ = question.text;
            return question.buttons.contains(Answer::Cancel) ? Answer::Cancel : Answer::No;
        }
        for (const Answer yes : {Answer::Yes, Answer::OK})
            if (question.buttons.contains(yes)) return yes;
        return Answer::Cancel;
    }
    void show(const TMessageList& messages) override {
        for (const TMessageRecord& message : messages) hear(message.MessageString);
    }

private:
    // Dialogs and menus that open while something is pressed; the innermost watch sees them.
    class Watch {
    public:
        // Watches form a stack through outer_, and the destructor puts the outer one back. They
        // have to end in the reverse order of their beginning, as local variables do.
        explicit Watch(Hand& hand) : hand_(hand), outer_(std::exchange(hand.watch_, this)) {
            QObject::connect(&look_, &QTimer::timeout, &look_, [this] {
                // The order of the two tests matters: an outer watch must return before its
                // isBusy_ is set, or it would stay busy for good. The flag keeps the timer from
                // coming in again while the code below runs event loops of its own.
                if (hand_.watch_ != this || std::exchange(isBusy_, true)) return;
                const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget()));
                if (auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget())) {
                    hand_.choose(*menu);
                } else if (dialog && !hand_.dialogs_.contains(dialog)) { // one that is left may be there again already
                    // Kept as QPointers: the entry of a deleted dialog turns null, so a new dialog
                    // at the same address still counts as new.
                    hand_.dialogs_ += dialog;
                    ++hand_.opened_;
                    EXPECT_FALSE(dialog->windowTitle().startsWith(u' ') || dialog->windowTitle().endsWith(" - "))
                        << hand_.at_.toStdString() << ", " << hand_.command_.toStdString() << " leads to nobody's "
                        << dialog->windowTitle().toStdString();
                    if (const auto* form = qobject_cast<TBForm*>(dialog.get()); form && hand_.isInMainMenu())
                        hand_.looksRight(*form, {}, hand_.command_, {});
                    if (hand_.depth_ == 0) hand_.Visited += qobject_cast<TBForm*>(dialog);
                    // A lookup only has to deliver a value. Other dialogs are pressed through
                    // under the first two watches, that of Visit and that of pressAll; one that
                    // opens deeper is merely closed, which keeps the nesting finite.
                    if (hand_.command_.startsWith("lookup of "))
                        for (const Qt::Key key : {Qt::Key_F5, Qt::Key_F9}) QTest::keyClick(dialog, key); // takes the first one
                    else if (!outer_ || !outer_->outer_)
                        hand_.pressAll(*dialog);
                    // Ends the dialog's own event loop, so that the command that opened it can go
                    // on.
                    if (dialog) dialog->done(QDialog::Rejected);
                }
                isBusy_ = false;
            });
            // The timer fires in whichever event loop is running, that of a modal dialog or a menu
            // too. So the Hand can act while the command that it pressed is still waiting.
            look_.start(1);
        }
        ~Watch() { hand_.watch_ = outer_; }

    private:
        Hand& hand_;
        Watch* outer_;
        QTimer look_;
        bool isBusy_ = false;
    };

    void afterNo(const QString& command) {
        // Emptied with the report, so that one refusal is told once. After several questions in
        // one command it is the last one's text.
        if (!declined_.isEmpty()) OnDeclined(at_ + ", " + command, std::exchange(declined_, {}));
    }

    void hear(const QString& text) {
        ++heard_;
        if (OnMessage) OnMessage(at_ + ", " + command_, text);
    }

    QWidget* nextWindow() { // the last one first, so that only a few are open
        QWidgetList windows = QApplication::topLevelWidgets();
        for (TBForm* form : g_wq.forms()) windows.prepend(form);
        // isNew marks the kind that it accepts, so visibility is tested first: a hidden window
        // would use up its kind without being pressed.
        const auto next = std::ranges::find_if(windows, [this](const QWidget* window) { return window->isVisible() && isNew(*window); });
        return next == windows.end() ? nullptr : *next;
    }

    // Uses the class that the object really has, and its screen: two records on the same screen
    // are one kind, two screens of the same class are two.
    static QString kindOf(const QWidget& window) { return typeid(window).name() + window.property("screenID").toString(); }
    bool isNew(const QWidget& window) {
        if (seen_.contains(kindOf(window))) return false;
        seen_.insert(kindOf(window));
        return true;
    }

    // A field's value, or a window's title, fields and labels with the current rows of its lists.
    static QSet<QString> said(const QWidget* by) {
        // Without a source there is nothing to compare, and looksRight skips its question about
        // whom a window shows.
        if (!by) return {};
        QStringList all{by->windowTitle()};
        if (const auto* field = qobject_cast<const TQORPanel*>(by)) all += field->GetEditText();
        for (const TQORPanel* field : by->findChildren<TQORPanel*>()) all += field->GetEditText();
        for (const TQORGridSQL* grid : by->findChildren<TQORGridSQL*>())
            for (int column = 1; grid->GetRow() > 0 && column <= grid->Layout().columns.size(); ++column) all += grid->CellAt(column);
        for (const QLabel* label : by->findChildren<QLabel*>()) all += label->text();
        return WordsOf(all.join(' '));
    }

    // What a command opens is what it says, and about somebody who stands where it was given.
    void looksRight(const TBForm& opened, const QString& from, const QString& command, const QSet<QString>& said) const {
        // Captions that don't name where they lead. Only the part before " of " is looked up, so
        // "jump of" any field counts as "jump".
        static const QSet<QString> general = setOf(
            "select, new, ok, save, master, quick add, add quick history, do it now, row, jump, browser, view, employee view, use "
            "microavailability, find, add, add - directed, create html for upload, tip, contact master, show order, create as employee, "
            "create as contact, new temp order, new job library order, print order statistics report, print order statistic report, create "
            "order from job library, contacts master, temp view, career view, remove from list, mark for reprint, review information for "
            "approval, advanced, basic, details");
        static const QSet<QString> anybodys =
            WordsOf("print employee customer division contact order"); // "Past Orders" aren't "Order Skills"
        // What follows the first dash is whom the window is about: "A - B - C" gives "B - C", and
        // a title without a dash gives nothing.
        const QString title = opened.windowTitle(), about = title.section(" - ", 1);
        const auto* pages = opened.findChild<QTabBar*>();
        const QString what = title + ' ' + (pages ? pages->tabText(pages->currentIndex()) : QString());
        // Shared words count only if there are no others: "past orders" becomes "past" and "order"
        // and has to be matched by "past", while "orders" alone may be matched by "order".
        const QSet<QString> words = WordsOf(command), own = words - anybodys;
        EXPECT_TRUE(general.contains(command.section(" of ", 0, 0)) || WordsOf(what).intersects(own.isEmpty() ? words : own))
            << at_.toStdString() << ", " << from.toStdString() << ", " << command.toStdString() << " leads to " << title.toStdString();
        // The two blanks are what is left when nothing was put between "on" and "by".
        for (const QLabel* label : opened.findChildren<QLabel*>())
            EXPECT_FALSE(label->text().contains(" on  by ")) << from.toStdString() << ": " << label->text().toStdString();
        static const QSet<QString> ofItsCustomer = setOf("special projects / peak season, target dots, target skills"); // of a contact
        // Judged only if the source said something and the title names somebody. Then one word of
        // that name, or the key, must have stood in the source.
        EXPECT_TRUE(said.isEmpty() || about.isEmpty() || ofItsCustomer.contains(command) ||
                    WordsOf(about + ' ' + opened.Key()).intersects(said))
            << at_.toStdString() << ", " << from.toStdString() << ", " << command.toStdString()
            << " is about somebody else: " << title.toStdString();
    }

    // The window that the last test builds has no title, which tells it from those that its
    // commands open. The depth is 1 while one of its own commands runs.
    bool isInMainMenu() const { return at_ == mainWindow && depth_ <= 1 && window_ && window_->windowTitle().isEmpty(); }

    // A record's own command that opens a window elsewhere, a value that leads to its record, a row of another record.
    bool shouldLead(const TBForm* window, const QString& command) const {
        static const QSet<QString> showOnly = setOf("gridbackgroundcheckrequests, griddeductions, viewgridcheckdetails, "
                                                    "viewgridsqlearnings, viewgridsqltaxes, viewgridsql, srclist, dstlist");
        static const QSet<QString> outside =
            setOf("login as new user, explore user folder, explore database folder, setup"); // of the printer
        if (isInMainMenu()) return !outside.contains(command);
        if (!qobject_cast<const TBaseForm*>(window) || window->Key().isEmpty() || QApplication::activeModalWidget()) return false;
        if (command.startsWith("row of ")) return !showOnly.contains(command.mid(7));
        // Once a command has opened something anywhere, it is expected to open or say something on
        // other stored records, too.
        return command.startsWith("jump of ") || (command != "save" && openers_.contains(command));
    }

    // Nothing is stored without what it needs. False when the window has gone with it.
    bool staysWithout(const std::function<void()>& store) {
        const auto* form = dynamic_cast<const FormFields*>(window_.get());
        // Storing may take the window and its fields along, hence the QPointer, and hence the name
        // is read before the field is emptied.
        for (const QPointer<TQORPanel> field : form ? form->fields() : QList<TQORPanel*>()) {
            if (!field->A_QORRequired() || !field->A_IncludeWhenSave || !field->isVisible() || field->IsReadOnly()) continue;
            const QString before = field->GetEditText(), name = field->objectName();
            field->Clear();
            const bool isEmpty = !field->HasValue();
            const int heard = heard_;
            if (isEmpty) runHandler(store);
            const bool stays = field && field->isVisible();
            // Two things are asked for: the window is still there, and a message was heard.
            EXPECT_TRUE(!isEmpty || (stays && heard_ > heard))
                << at_.toStdString() << ", " << command_.toStdString() << " does without " << name.toStdString();
            if (!stays) return false;
            field->SetEditText(before);
            // One attempt is enough. The loop goes on only past fields that still have a value
            // after Clear, and these get their old text back.
            if (isEmpty) break;
        }
        return true;
    }

    // What only opens a window does so everywhere. The source is what somebody looks at when he gives the command.
    // False when it has been pressed before.
    bool press(const QString& caption, const QWidget* source, const std::function<void()>& command, const QString& window = {}) {
        static const QSet<QString> leave{"close", "cancel", "exit", "help", "print grid", "refresh", ""};
        const QString name = QORConvertMenuCaption(caption);
        // With a kind of window given, a command is pressed once for that kind in a visit. Menus
        // that pop up give none, so there a command that has opened something before is passed
        // over. The empty caption leaves out buttons without a text.
        if (leave.contains(name) || (window.isEmpty() && openers_.contains(name)) || pressed_.contains(window + name)) return false;
        pressed_.insert(window + name);
        // Commands nest when a dialog is pressed through; the outer one's name must be back for
        // the messages that follow.
        const QScopedValueRollback now(command_, name);
        const auto before = opened_ + g_wq.forms().size();
        const QList<TBForm*> open = g_wq.forms();
        static const QSet<QString> stores{"save", "ok", "send"};
        if (window_ && stores.contains(name)) {
            FillIn(*window_);
            if (!OnDecline && !staysWithout(command)) return true;
        }
        // Read before the command runs, which may change the source or delete it.
        const QSet<QString> about = said(source);
        const QString title = window_ ? window_->windowTitle() : QString();
        const int heard = heard_;
        TBForm* from = qobject_cast<TBForm*>(window_);
        // Only for an outermost command: deeper ones are given while another is still running.
        if (from && depth_ == 0 && !from->isModal()) from->BringForward();
        from = g_wq.CurrentForm();
        ++depth_;
        runHandler(command);
        QCoreApplication::processEvents();
        --depth_;
        afterNo(title + ", " + name);
        for (const TBForm* form : g_wq.forms())
            if (!open.contains(form)) looksRight(*form, title, name, about);
        // The sum alone isn't enough: a command that closes one form and opens another leaves it
        // as it was, but changes the current form.
        const bool isSilent = opened_ + g_wq.forms().size() == before && heard_ == heard && g_wq.CurrentForm() == from;
        // shouldLead looks into the form only if isSilent holds, that is if it is still the
        // current one. Otherwise the command may have deleted it.
        EXPECT_FALSE(isSilent && shouldLead(from, name))
            << at_.toStdString() << ", " << title.toStdString() << ", " << name.toStdString() << " leads nowhere";
        // Commands inside a dialog belong to the one that opened it, which reports and tidies up
        // for them when it has ended.
        if (depth_ > 0) return true;
        if (OnDone) OnDone(at_ + ", " + title + ", " + name);
        if (opened_ + g_wq.forms().size() > before) openers_.insert(name);
        // A form of a new kind stays open for the loop in Visit. One of a known kind goes at once,
        // and so does a new one when too many are open.
        const QList<TBForm*> forms = g_wq.forms();
        for (const QPointer<TBForm>& form : QList<QPointer<TBForm>>(forms.begin(), forms.end())) // one takes others along
            if (form && !open.contains(form) && (seen_.contains(kindOf(*form)) || g_wq.forms().size() > mostOpen)) remove(form);
        return true;
    }

    static void settle() { // lists hear of it, and follow
        for (int turn = 0; turn < 3; ++turn) QCoreApplication::processEvents();
    }

    // A window that has been seen before; its record, too, once of each kind.
    void remove(const QPointer<TBForm>& form) {
        const auto* menu = form->findChild<TQORSmoothMenu*>();
        QAction* command = menu ? menu->MenuItemByCaption("Delete") : nullptr;
        // Records that later screens open by their keys must survive: order 40000002, for one, is
        // the owner that OM17 is opened with.
        const auto isNeeded = [&](const Opening& later) { return form->Key() == later.record || form->Key() == later.owner; };
        if (command && command->isEnabled() && !removed_.contains(kindOf(*form)) && std::ranges::none_of(about, isNeeded)) {
            // Taken now, since the form may be gone once the command has run.
            const QString kind = kindOf(*form);
            const QScopedValueRollback now(command_, "delete " + form->windowTitle());
            // A third watch at least, so dialogs of the deletion are closed and not pressed
            // through.
            const Watch dialogs(*this);
            runHandler([&] { command->trigger(); });
            settle();
            afterNo(command_);
            if (!form) removed_.insert(kind); // else others need it: the next one may go
            if (OnDone) OnDone(at_ + ", " + command_);
        }
        delete form;
    }

    void choose(QMenu& menu) {
        const Watch dialogs(*this);
        // The actions are noted and the menu is closed before one is triggered, so that it no
        // longer lies over what the command opens.
        const QList<QAction*> actions = menu.actions();
        const bool isOfColumns = std::ranges::any_of(actions, [](const QAction* one) { return one->text() == "AutoFit Columns"; });
        menu.close();
        for (const QPointer<QAction> action : isOfColumns ? QList<QAction*>() : actions) {
            if (!action || !action->isEnabled() || action->menu()) continue;
            const bool isNew = press(action->text(), window_, [&] { action->trigger(); });
            // A command that was not new leaves ofRow_ as it is. If none is new the flag stays
            // set, and that tells pressPage to stop opening this menu.
            if (!isNew || !std::exchange(ofRow_, false)) continue;
            settle();
            break; // it may be another row's by now
        }
    }

    void pressAll(QWidget& widget) {
        const Watch dialogs(*this);
        const QPointer<QWidget> window(&widget);
        // Dialogs are pressed through while their opener waits; afterwards window_ must point to
        // the opener again.
        const QScopedValueRollback at(window_, window);
        QCoreApplication::processEvents();
        if (const auto* form = dynamic_cast<const FormFields*>(window.get());
            form &&
            std::ranges::any_of(form->fields(), [](const TQORPanel* field) { return field->A_QORRequired() && !field->HasValue(); }))
            FillIn(*window); // a new one: its keys lead somewhere
        pressPage(window);
        for (const QPointer<QTabBar> pages : window ? window->findChildren<QTabBar*>() : QList<QTabBar*>())
            for (int page = 1; window && pages && pages->isVisible() && page < pages->count(); ++page)
                if (pages->isTabVisible(page) && pages->isTabEnabled(page)) {
                    pages->setCurrentIndex(page);
                    QCoreApplication::processEvents();
                    pressPage(window);
                }
        if (!window) return;

        // Gathered after the pages, as these commands may close the window. Of submenus one level
        // is taken, and only if it is enabled now.
        QList<QPointer<QAction>> actions;
        for (const TQORSmoothMenu* menu : window->findChildren<TQORSmoothMenu*>())
            for (QAction* item : menu->items())
                if (!item->menu())
                    actions.append(item);
                else if (item->isEnabled())
                    for (QAction* sub : item->menu()->actions()) actions.append(sub);
        // Save and delete go last, and the sort keeps the order of the others: "Save, Delete,
        // Print" is pressed as "Print, Save, Delete".
        std::ranges::stable_sort(actions, {}, [](const QAction* one) { // these close it
            const QString name = QORConvertMenuCaption(one->text());
            return name == "delete" ? 2 : name == "save" ? 1 : 0;
        });
        each(window, actions, [&](QAction& action) {
            const auto* menu = qobject_cast<const QMenu*>(action.parent());
            if (menu && !menu->menuAction()->isEnabled()) return; // its row has gone
            press(
                action.text(), window, [&] { action.trigger(); }, kindOf(*window));
        });
    }

    template <class All, class Use>
    static void each(const QPointer<QWidget>& window, const All& all, const Use& use) {
        // Asked anew before each one, because the command before may have closed the window,
        // deleted the item or disabled it.
        for (const auto& one : all)
            if (window && window->isVisible() && one && one->isEnabled()) use(*one);
    }
    template <class W>
    static QList<QPointer<W>> seen(const QWidget& window) {
        // What lies on a tab page in the background isn't visible. Its turn comes when pressAll
        // shows that page.
        QList<QPointer<W>> all;
        for (W* one : window.findChildren<W*>())
            if (one->isVisible()) all.append(one);
        return all;
    }

    void pressPage(const QPointer<QWidget>& window) {
        if (!window) return;
        const QString kind = kindOf(*window);
        each(window, seen<TQORGridSQL>(*window), [&](TQORGridSQL& grid) {
            if (grid.GetRowCount() == 0) return;
            for (const GridColumn& column : grid.Layout().columns)
                if (column.isCheckBox() && !column.isHidden()) grid.SetCellText(column.caption, "1", 1);
            const QPointer<TQORGridSQL> rows(&grid);
            // The menu is opened again for each command, as the row may have changed or gone.
            // choose clears ofRow_ when it has pressed something new; still set, it means that the
            // menu is used up. Since press remembers its commands, that point is reached.
            do { // one command after the other
                ofRow_ = true;
                QContextMenuEvent click(QContextMenuEvent::Mouse, {5, 5}, rows->mapToGlobal(QPoint(5, 5)));
                QApplication::sendEvent(rows->view().viewport(), &click);
            } while (!std::exchange(ofRow_, false) && rows && rows->isVisible());
            if (rows && window->property("screenID").isValid() && !dynamic_cast<TBaseViewGridForm*>(window.get()))
                press(
                    "row of " + rows->objectName(), window, [&] { Q_EMIT rows->doubleClicked(); }, kind);
        });
        for (TQORCheckListBox* choices : window ? window->findChildren<TQORCheckListBox*>() : QList<TQORCheckListBox*>())
            if (choices->count() > 0) choices->SetChecked(0, true);
        each(window, seen<PlannerView>(*window), [&](PlannerView& days) {
            if (days.items().empty()) return;
            // A copy, which stays valid whatever setting the date does to the planner's list.
            const PlannerItem item = days.items().front();
            days.setDate(item.start.date());
            days.selectItem(0);
            Q_EMIT days.itemSelected(item);
            press(
                "row of days", nullptr, [&] { Q_EMIT days.itemActivated(item); }, kind);
        });
        if (!window) return;
        // Only buttons inside a field count. Their names, such as "jump of" with the field, are
        // what Watch and shouldLead go by.
        each(window, seen<QToolButton>(*window), [&](QToolButton& button) {
            const QPointer<TQORPanel> field(qobject_cast<TQORPanel*>(button.parentWidget()));
            if (!field) return;
            const QString before = field->GetEditText();
            press(
                button.toolTip() + " of " + field->objectName(), field, [&] { button.click(); }, kind);
            // A lookup may leave the field as it was, but what it puts there must be a value that
            // the field itself accepts.
            EXPECT_TRUE(!field || field->GetEditText() == before || field->Acceptable())
                << at_.toStdString() << ", " << field->objectName().toStdString() << " looks up " << field->GetEditText().toStdString();
        });
        if (!window) return;
        each(window, seen<TQORHoverLabel>(*window), [&](TQORHoverLabel& link) {
            press(
                link.text(), window, [&] { Q_EMIT link.clicked(); }, kind);
        });
        if (!window) return;
        each(window, seen<QPushButton>(*window), [&](QPushButton& button) {
            press(
                button.text(), window, [&] { button.click(); }, kind);
        });
    }

    // Some way below the queue's limit, so that the next command still has room for its windows.
    static constexpr int mostOpen = TWindowQueue::MaxWindows - 10;
    int depth_ = 0, heard_ = 0;
    bool ofRow_ = false;   // the next menu: one command is chosen in it
    qsizetype opened_ = 0; // dialogs
    QList<QPointer<QDialog>> dialogs_;
    // Kinds of windows met, names of commands that opened something, kind and name of what this
    // visit has pressed, and kinds of which a record was deleted.
    QSet<QString> seen_, openers_, pressed_, removed_;
    QString at_, command_, declined_;
    QPointer<QWidget> window_; // that has it
    Watch* watch_ = nullptr;
};

} // namespace

// Whoever may only look is offered nothing that writes, and no empty record that he couldn't store.
TEST(Commands, OfReadersWriteNothing) {
    AllScreens session;
    Configure(Key::KeepListOpenBox, "Yes"); // a row has several commands
    Define("UPDATE SecurityGroupObject SET AccessLevel = CASE ObjectType WHEN 'Feature' THEN 3 ELSE 2 END "
           "FROM SecurityGroupObject RIGHTS INNER JOIN SecurityObject OBJECT ON OBJECT.Object_ID = RIGHTS.Object_ID");
    LogIn(session.source(), "GRACE");
    QString closed;
    // Made after the login, so that nothing the login writes is refused. CREATE TRIGGER must begin
    // its batch, hence an EXECUTE for each table. The error names the table, and OnMessage below
    // looks for its words; the tables left out here may be written.
    for (const QString& table : db1.Query("SELECT name FROM SYSOBJECTS WHERE type = 'U' AND name NOT IN ('CFG_Lock', 'HISTORY_SYSTEM_SM', "
                                          "'PORTAL_LETTER', 'UserProfileSettings', 'ZMColumnData')")
                                    .texts())
        closed +=
            QString("EXECUTE ('CREATE TRIGGER [%1_Closed] ON [%1] AFTER INSERT, UPDATE, DELETE AS THROW 50000, ''Nobody writes %1.'', 1') ")
                .arg(table);
    Define(closed);
    Hand hand;
    hand.OnMessage = [](const QString& command, const QString& text) {
        EXPECT_FALSE(text.contains("Nobody writes") || text.contains("permission was denied"))
            << command.toStdString() << ": " << text.toStdString();
    };
    hand.OnDone = [&](const QString& command) {
        // An empty key means a new record. It is accepted if the screen itself began with it; if a
        // command led there, Save must be enabled.
        for (TBForm* form : g_wq.forms())
            if (const auto* record = qobject_cast<TBaseForm*>(form); record && record->Key().isEmpty() && !hand.Visited.contains(form)) {
                const QAction* save = record->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Save");
                EXPECT_TRUE(!save || save->isEnabled()) << command.toStdString() << " leads to " << record->windowTitle().toStdString();
            }
    };
    const QSet<QString> closedToHim =
        setOf("AD01, APPEARANCE, FERROWDOCUMENT, FERROWMULTICHOICE, FERROWSERVICEAREAS, FERROWSKILLGROUPS, IMPORTCSV, INTERVIEWQUESTIONS, "
              "RESUMEFILES, "
              "RESUMENAMES, SYSTEMTABLES, RESUMEKEYWORDS, RESUMESKILLS, SECURITY, USERS"); // nothing that he sees leads there
    VisitEveryScreen([&](const QString& name, const std::function<void()>& open) {
        if (!closedToHim.contains(name)) hand.Visit(name, open);
    });
}

// Who says "No" changes nothing.
TEST(Commands, DoNothingOnceTheirQuestionIsDeclined) {
    AllScreens session;
    Configure(Key::OnboardingProvider, "EF");
    Configure(Key::KeepListOpenBox, "Yes");
    Define("CREATE TABLE Changed (Name varchar(128))");
    QString triggers;
    // Each statement leaves a mark, even one that touches no row. Changed itself is left out, or
    // its trigger would write to the table that it watches.
    for (const QString& table : db1.Query("SELECT name FROM SYSOBJECTS WHERE type = 'U' AND name NOT IN ('CFG_Lock', 'Changed', "
                                          "'HISTORY_SYSTEM_SM', 'UserProfileSettings', 'KeySequence')")
                                    .texts())
        triggers += QString("EXECUTE ('CREATE TRIGGER [%1_Changed] ON [%1] AFTER INSERT, UPDATE, DELETE AS INSERT INTO Changed "
                            "VALUES (''%1'')') ")
                        .arg(table);
    Define(triggers);
    int declined = 0;
    Hand hand;
    hand.OnDecline = [] { db1.Execute("DELETE FROM Changed"); };
    hand.OnDeclined = [&](const QString& command, const QString& question) {
        const QString changed = db1.Query("SELECT DISTINCT Name FROM Changed").texts().join(", ");
        EXPECT_EQ(changed.toStdString(), "") << command.toStdString() << ": " << question.toStdString();
        ++declined;
    };
    VisitEveryScreen([&](const QString& name, const std::function<void()>& open) {
        if (name != "RESUMEFILES") hand.Visit(name, open); // reads them all
    });
    // Without this the test would also pass if hardly a question were asked.
    EXPECT_GT(declined, 50);
}

// Who shows a record, or a list of its kind, hears of whatever has changed it.
TEST(Commands, TellWhatTheyHaveChanged) {
    AllScreens session;
    Configure(Key::KeepListOpenBox, "Yes");
    Define("CREATE TABLE Changed (Name varchar(128))");
    QStringList told;
    QObject listener;
    const QMap<QString, QString> others{
        {"ContactMaster", "Planner"}, // who shows the first hears of the second, too
        {"OrderMaster", "OrderAssignment"}, {"OrderMasterPayCodes", "OrderMaster"}, {"OrderAssignmentPayCodes", "OrderAssignment"},
        {"JobBillRate", "JobBillCode"},     {"ZMDetail", "ZentraMATCHSearches"}};
    // Unlike the triggers of the test before, these take their row from inserted and deleted, so a
    // statement that touches no row leaves no mark.
    QString triggers;
    for (const QString& table :
         setOf("BankMaster, CFG_BranchProfile, ContactMaster, CustomerBillingProfile, CustomerCompetitor, CustomerCreditDetail, "
               "CustomerMaster, DivisionCareerMaster, DivisionMaster, DivisionProject, EmployeeCredentials, EmployeeEducation, "
               "EmployeeMaster, EmployeePastEmployer, EmployeePRMaster, EmployeeSkill, History, HistoryTemplate, JobBillCode, JobBillRate, "
               "ONBOARDING_REQUESTS, OrderAssignment, OrderAssignmentPayCodes, OrderCareer, OrderCareerSupplement, OrderMaster, "
               "OrderMasterPayCodes, OrderSearches, ORDER_SCHEDULE, Planner, portal_jobs_applied, PRHist, ResumeLex, ResumeStatus, "
               "USERROLE, VendorAffiliated, WCPolicy, WorksiteSupplement, ZentraMATCHSearches, ZentraSEARCHLibrary, ZMDetail, "
               "EMPLOYEE_MICRO_AVAILABILITY")) {
        // An entry of the history is written anew when somebody's name is.
        triggers += QString("EXECUTE ('CREATE TRIGGER %1_Changed ON %1 AFTER INSERT, %2 DELETE AS INSERT INTO Changed SELECT TOP 1 ''%1'' "
                            "FROM (SELECT 1 AS One FROM inserted UNION ALL SELECT 1 FROM deleted) X') ")
                        .arg(table, table == "History" ? "" : "UPDATE,");
        // News of the second table counts for the first: whoever tells of Planner has told of
        // ContactMaster. The name is captured by value because the handler is called long after
        // the loop has moved on.
        recordChanges.Listen(&listener, table + u' ' + others.value(table), [&, table](const QString&, QObject*) { told.append(table); });
    }
    Define(triggers);
    Hand hand;
    hand.OnMessage = [](const QString& command, const QString& text) {
        EXPECT_FALSE(text.contains("no longer exists") || text.contains("has no printed form"))
            << command.toStdString() << ": " << text.toStdString();
    };
    hand.OnDone = [&](const QString& command) {
        for (TBForm* form : g_wq.forms())
            EXPECT_TRUE(hand.Visited.contains(form) || !form->windowTitle().endsWith(" - "))
                << command.toStdString() << " leads to nobody's " << form->windowTitle().toStdString();
        // Checked in one direction only: to tell of a table that didn't change is no error. Both
        // records are emptied afterwards, so that each command answers for itself.
        for (const QString& table : db1.Query("SELECT DISTINCT Name FROM Changed").texts())
            EXPECT_TRUE(told.contains(table)) << command.toStdString() << " says nothing of " << table.toStdString();
        db1.Execute("DELETE FROM Changed");
        told.clear();
    };
    const QScopedValueRollback administrator(CLOptions.SAPassword, QString("demo")); // typed at his desk
    VisitEveryScreen([&](const QString& name, const std::function<void()>& open) {
        if (name != "RESUMEFILES") hand.Visit(name, open); // reads them all
    });
    // Stands in for the main window with the real menus. It is shown and not executed, so Visit
    // gets control back and finds it among the top-level windows.
    QDialog main;
    auto *user = new TQORSmoothMenu(&main), *admin = new TQORSmoothMenu(&main);
    FillUserMenu(*user, [](const auto&) {});
    FillAdminMenu(*admin, [](const auto&) {});
    RefreshMenus(*user, *admin);
    hand.Visit(mainWindow, [&] { main.show(); });
}
