/*
 * Walks through the program's windows, tries the choices found in them and notes what each choice
 * changes elsewhere in the same window. Chooser::Visit runs an opener from VisitEveryScreen; see
 * takes each kind of window once, has makeChoices compare snapshots from stateOf, then runs the
 * window's commands and calls itself for whatever they open. Dialogs that come up on the way are
 * caught by the timer in watched, which hands them to a function and rejects them. The differences
 * go to Told under the window's name. The second test repeats the walk over a changed database and
 * drops the lines that the first file holds.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/shown_codes.h"
#include "screens/forms/list_form.h"
#include "screens/forms/maintenance_form.h"
#include "screens/session/command_line.h"
#include "screens/session/field_session.h"
#include "shell/every_screen.h"
#include "shell/told.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/same_day.h"

#include <QAction>
#include <QCheckBox>
#include <QGroupBox>
#include <QLabel>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QRadioButton>
#include <QScopedValueRollback>
#include <QStackedWidget>
#include <QTabBar>
#include <QTimer>

namespace {

// Opens all windows there are, each once of its kind, also empty ones and those that only a list leads to, and makes every choice that
// each offers.
class Chooser {
public:
    // Leaves out what another file says already.
    explicit Chooser(const QString& file, const QString& unless = {}) : file_(file) {
        Heard::Declines = true;
        // The lines are kept whole, with the arrow in front of them, because makeChoices looks its
        // own lines up with that arrow added. A line counts as known whichever window it stood
        // under.
        if (!unless.isEmpty())
            for (const QString& line : QString::fromUtf8(testFileContent("shell/" + unless + ".txt")).split(u'\n')) known_ += line;
    }

    // Dialogs are seen while open still runs, and the form that it leaves behind afterwards. A
    // list is then asked for records with F9 and F4. QPointer is used since seeing a form runs its
    // commands, and one of them may delete it.
    void Visit(const std::function<void()>& open) {
        watched(open, [this](QDialog& dialog) { see(dialog); });
        if (const QPointer<TBForm> first = g_wq.CurrentForm()) {
            see(*first);
            if (const QPointer<TBaseViewGridForm> list = dynamic_cast<TBaseViewGridForm*>(first.get()))
                for (const Qt::Key key : {Qt::Key_F9, Qt::Key_F4}) {
                    watched(
                        [&] {
                            if (list) QTest::keyClick(list, key);
                        },
                        [this](QDialog& dialog) { see(dialog); });
                    // A key that opened nothing leaves the list itself as the current form, which
                    // has been seen already.
                    if (TBForm* record = g_wq.CurrentForm(); record && record != list) see(*record);
                }
        }
        CloseEverything();
    }

private:
    using State = QMap<QString, QString>; // of all that stands in a window, by its name

    // The dialogs that it opens are seen, and put away.
    static void watched(const std::function<void()>& run, const std::function<void(QDialog&)>& look) {
        // The dialog that is open at the start is remembered, so that a nested call, made while
        // see works in that dialog, doesn't reject it. Only one that comes over it is handled.
        const QPointer<QWidget> now = QApplication::activeModalWidget();
        QTimer timer;
        QObject::connect(&timer, &QTimer::timeout, &timer, [&] {
            // A popup menu is closed unseen; what it holds is reached through commandsOf.
            if (QWidget* menu = QApplication::activePopupWidget()) menu->close();
            const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget()));
            if (!dialog || dialog == now) return;
            look(*dialog);
            // Rejecting ends the dialog's own event loop and lets run return. The look may have
            // closed or deleted it before.
            if (dialog) dialog->done(QDialog::Rejected);
        });
        timer.start(1);
        runHandler(run);
        // The timer still lives here, so a dialog that run has merely posted or shown without
        // waiting can be caught as well.
        QCoreApplication::processEvents();
    }

    void see(QDialog& window) {
        const auto* form = dynamic_cast<const TBForm*>(&window);
        const auto* record = dynamic_cast<const TBaseForm*>(&window);
        // Forms go by their screen ID, those with UT01 and plain dialogs by the title up to the
        // first dash: \"Notes - Miller\" would give \"Notes\".
        QString name = form && form->GetScreenID() != "UT01" ? form->GetScreenID() : window.windowTitle().section(" - ", 0, 0);
        // A record without a key counts as a window of its own kind, so a new one is seen besides
        // a stored one.
        if (record && !dynamic_cast<const TBaseMaintenanceForm*>(record) && record->Key().isEmpty()) name += " new";
        if (seen_.contains(name)) return;
        // Noted before anything is tried: windows that lead back to each other would otherwise
        // call see without end.
        seen_ += name;
        const QPointer<QDialog> open(&window);
        makeChoices(window, name);
        if (open && dynamic_cast<TBaseMaintenanceForm*>(&window)) edit(window, name);
        if (!open) return;
        for (const QString& caption : commandsOf(window).keys()) {
            if (!open || !open->isVisible()) return;
            if (openers_.contains(caption)) continue;
            // The commands are gathered anew for each caption. The functions hold bare pointers to
            // buttons and actions, and the command before may have deleted, hidden or disabled
            // them; a caption that has gone gives an empty function.
            const auto command = commandsOf(window).value(caption);
            if (!command) continue;
            const QList<TBForm*> before = g_wq.forms();
            bool opens = false;
            watched(command, [&](QDialog& dialog) {
                opens = true;
                see(dialog);
            });
            // Forms that aren't modal don't reach the timer. They are found by comparing the open
            // forms with those from before the command.
            for (const QPointer<TBForm> other : g_wq.forms())
                if (other && !before.contains(other)) {
                    opens = true;
                    see(*other);
                    delete other;
                }
            // Only captions that have opened something are skipped in later windows. One that
            // merely changed its own window is tried again elsewhere.
            if (opens) openers_ += caption;
        }
    }

    // What a list keeps, too, where another one is chosen and shows other fields.
    void edit(QDialog& window, const QString& name) {
        const QPointer<QDialog> open(&window);
        QSet<QString> seen;
        // The names of the fields that aren't hidden serve as the key of a layout. If five items
        // of a list lead to two different sets of fields, Edit and New are tried twice and not
        // five times.
        const auto begin = [&](const QString& of) {
            QString fields;
            for (const TQORPanel* field : window.findChildren<TQORPanel*>())
                if (!isHiddenIn(window, field)) fields += field->objectName() + ' ';
            if (seen.contains(fields)) return;
            seen += fields;
            for (const char* command : {"Edit", "New"}) {
                QAction* begins = open ? open->findChild<TQORSmoothMenu*>()->MenuItemByCaption(command) : nullptr;
                if (!begins || !begins->isEnabled()) continue;
                begins->trigger();
                makeChoices(window, name + of + ", " + command);
                // Cancel leaves the entry before the next command, as New could be disabled while
                // Edit is still going on.
                if (QAction* cancel = open ? open->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Cancel") : nullptr) cancel->trigger();
            }
        };
        begin({});
        for (const QPointer<TQORCombo> lists : window.findChildren<TQORCombo*>())
            for (const QString& item : lists && lists->takesTyping() ? lists->Items() : QStringList())
                if (open && lists) {
                    lists->SetEditText(item);
                    begin(", " + item);
                }
    }

    // What leads to further windows, by its caption; it is the same one wherever it stands.
    static QMap<QString, std::function<void()>> commandsOf(const QWidget& window) {
        // The pattern covers the whole caption and also matches an empty one. \"Save As\" is left
        // out, but \"Closed Orders\" is not, because Close has to stand alone.
        static const QRegularExpression others("^(Close|Cancel|Exit|Help|OK|Save.*|Send.*|Print.*|Refresh|Delete.*|Remove.*|Clear.*)?$");
        QMap<QString, std::function<void()>> all;
        const auto add = [&](QString caption, const std::function<void()>& press) {
            // The removal changes caption itself, so the name stored is the one without its
            // mnemonic. A later command with the same caption replaces the earlier one.
            if (!others.match(caption.remove(u'&')).hasMatch()) all[caption] = press;
        };
        for (QPushButton* button : window.findChildren<QPushButton*>())
            if (button->isVisible() && button->isEnabled() && button->window() == &window)
                add(button->text(), [button] { button->click(); });
        // Rows have no caption. The screen's ID in the made-up one keeps lists of the same object
        // name on two screens apart in openers_.
        for (TQORGridSQL* list : window.findChildren<TQORGridSQL*>())
            if (list->isVisible() && list->GetRowCount() > 0)
                add("row of " + window.property("screenID").toString() + ' ' + list->objectName(), [list] { list->doubleClicked(); });
        for (const TQORSmoothMenu* menu : window.findChildren<TQORSmoothMenu*>())
            for (QAction* item : menu->items()) {
                // Sent by hand so that whatever prepares a menu just before it shows has run,
                // without the menu popping up and blocking.
                if (item->menu()) Q_EMIT item->menu()->aboutToShow();
                for (QAction* command : item->menu() ? item->menu()->actions() : QList{item})
                    if (command->isEnabled() && command->isVisible()) add(command->text(), [command] { command->trigger(); });
            }
        return all;
    }

    static bool isHiddenIn(const QWidget& window, const QWidget* widget) { // not only by another page in front of it
        // A page that isn't in front is hidden by its QStackedWidget, and a QTabWidget holds one
        // too. Such a page is passed over, while a hidden group or field within it still counts.
        for (; widget && widget != &window; widget = widget->parentWidget())
            if (widget->isHidden() && !qobject_cast<const QStackedWidget*>(widget->parentWidget())) return true;
        return false;
    }
    template <class W>
    static bool isIn(const QWidget* widget) {
        while ((widget = widget->parentWidget()))
            if (qobject_cast<const W*>(widget)) return true;
        return false;
    }
    // Brackets, quotes and words such as \"page\" in front keep the kinds of widget apart in one
    // map. The parts inside a field, grid or menu are skipped, since their owner speaks for them.
    // A required field that takes no typing and holds \"Anna\" gives \"Anna, kept, required\".
    static State stateOf(const QWidget& window) {
        State all{{"title", window.windowTitle()}};
        for (const QWidget* widget : window.findChildren<QWidget*>()) {
            if (widget->window() != &window || isIn<TQORPanel>(widget) || isIn<TQORGridSQL>(widget) || isIn<TQORSmoothMenu>(widget))
                continue;
            const bool isHidden = isHiddenIn(window, widget);
            const QString grey = widget->isEnabled() ? "" : ", grey";
            if (const auto* field = qobject_cast<const TQORPanel*>(widget))
                all[field->objectName()] = isHidden ? "hidden"
                                                    : field->GetEditText().simplified().left(40) +
                                                          (!field->takesTyping() || !field->edit()->isEnabled() ? ", kept" : "") +
                                                          (field->A_QORRequired() ? ", required" : "");
            else if (const auto* button = qobject_cast<const QAbstractButton*>(widget); button && !button->text().isEmpty())
                all['[' + button->text().remove(u'&') + ']'] =
                    isHidden ? "hidden" : (button->isCheckable() ? QString::number(button->isChecked()) : "shown") + grey;
            else if (const auto* label = qobject_cast<const QLabel*>(widget); label && !isHidden && !label->text().isEmpty())
                all['"' + label->text().simplified().left(60) + '"'] = "shown" + grey;
            else if (const auto* pages = qobject_cast<const QTabBar*>(widget))
                for (int page = 0; page < pages->count(); ++page)
                    all["page " + pages->tabText(page)] = pages->isTabVisible(page) && pages->isTabEnabled(page) ? "shown" : "hidden";
            else if (const auto* list = qobject_cast<const TQORGridSQL*>(widget))
                all["list " + list->objectName()] = isHidden ? "hidden" : QString("%1 rows").arg(list->GetRowCount()) + grey;
            else if (const auto* menu = qobject_cast<const TQORSmoothMenu*>(widget))
                for (const QAction* item : menu->items())
                    for (const QAction* command : item->menu() ? item->menu()->actions() : QList{const_cast<QAction*>(item)})
                        all["command " + command->text().remove(u'&')] = !command->isVisible()  ? "hidden"
                                                                         : command->isEnabled() ? "shown"
                                                                                                : "grey";
        }
        return all;
    }
    // The parameter except is the name of the widget just chosen, whose own change is no news. An
    // entry that is new but has an empty state isn't told, as a name that wasn't there reads as
    // empty.
    static QString difference(const State& before, const State& now, const QString& except) {
        QStringList others;
        for (const auto& [name, state] : now.asKeyValueRange())
            if (name != except && before.value(name) != state) others += name + ' ' + state;
        for (const auto& [name, state] : before.asKeyValueRange())
            if (!now.contains(name)) others += "no " + name;
        return others.join("; ");
    }

    // What differs from how it was, for each choice. Then the first one is made again.
    void makeChoices(QDialog& window, const QString& name) {
        const QPointer<QDialog> open(&window);
        QStringList told, opened;
        const auto choices = window.findChildren<QWidget*>();
        // The plain pointers are copied into guarded ones before the first choice, because a
        // choice may rebuild part of the window and delete widgets further on in the list.
        for (const QPointer<QWidget>& widget : QList<QPointer<QWidget>>(choices.begin(), choices.end())) {
            if (!open || !open->isVisible()) break;
            if (!widget || isHiddenIn(window, widget) || !widget->isEnabled() || isIn<TQORPanel>(widget)) continue;
            const QPointer<TQORPanel> field(qobject_cast<TQORPanel*>(widget));
            auto* combo = qobject_cast<TQORCombo*>(widget);
            auto* button = qobject_cast<QAbstractButton*>(widget);
            const bool isBox = qobject_cast<QCheckBox*>(widget) || qobject_cast<QRadioButton*>(widget);
            if (field ? field->IsReadOnly() || !field->takesTyping() || !(combo || qobject_cast<TQORCheckbox*>(field)) : !isBox) continue;
            // Spelled as in stateOf, since difference leaves the widget out by this name.
            const QString caption = field ? field->objectName() : '[' + button->text().remove(u'&') + ']',
                          had = field ? field->GetEditText() : QString();
            // Taken once for each widget: its choices are compared with this state and not with
            // what the choice before them left.
            const State before = stateOf(window);
            QList<std::pair<QString, QStringList>> found; // what comes of which choices
            const auto choose = [&](const QString& choice, const std::function<void()>& make) {
                if (!open || !widget) return;
                // Messages of the choice before would otherwise be told again.
                heard_.texts.clear();
                watched(
                    [&] {
                        make();
                        if (field) field->leave();
                    },
                    [&](const QDialog& dialog) { heard_.texts += "opens " + dialog.windowTitle(); });
                const QString others =
                    (heard_.texts + QStringList(open ? difference(before, stateOf(window), caption) : "closes")).join("; ");
                if (others.isEmpty()) return;
                // Choices with the same outcome share a line. If A and C both hide a field Rate,
                // the line reads \"A, C: Rate hidden\" after the caption.
                const auto same = std::ranges::find(found, others, &std::pair<QString, QStringList>::first);
                same == found.end() ? found.append({others, {choice}}) : same->second.append(choice);
            };
            if (combo) {
                const QStringList items = combo->Items();
                for (const QString& item : items)
                    if (item != had) choose(CodeOf(item), [&] { combo->SetEditText(item); });
            } else if (field) {
                choose(had == "1" ? "0" : "1", [&] { field->SetEditText(had == "1" ? "0" : "1"); });
            } else {
                choose(button->isChecked() ? "0" : "1", [&] { button->click(); });
            }
            for (const auto& [others, of] : found) told += (caption + ' ' + of.join(", ") + ": " + others).simplified();
            // Put back so that the next widget is tried from the window's first state; a dialog
            // that this brings is rejected and not told.
            if (field && field->GetEditText() != had)
                watched(
                    [&] {
                        field->SetEditText(had);
                        field->leave();
                    },
                    [](QDialog&) {});
            // A second click takes a check box back. A radio button is left as it is, since
            // clicking a chosen one doesn't clear it.
            if (!field && widget && qobject_cast<QCheckBox*>(widget)) watched([&] { button->click(); }, [](QDialog&) {});
        }
        told.removeIf([this](const QString& line) { return known_.contains("--> " + line); });
        if (!told.isEmpty()) file_.Add(name, {}, told);
    }

    Told file_;
    Heard heard_;
    // These last for the whole walk, across the calls of Visit.
    QSet<QString> seen_, openers_, known_;
};

} // namespace

static void makeAllChoices(Chooser&& chooser) {
    // The password is set for the length of the walk and put back on return, whichever way the
    // function ends.
    const QScopedValueRollback administrator(CLOptions.SAPassword, QString("demo"));
    VisitEveryScreen([&](const QString& name, const std::function<void()>& open) {
        SCOPED_TRACE(name.toStdString());
        chooser.Visit(open);
    });
}

// What a window shows, asks for and lets be used, once something has been chosen there.
TEST(Choices, BringWhatBelongsToThem) {
    const SameDay day;
    AllScreens session;
    Configure(Key::KeepListOpenBox, "Yes");
    makeAllChoices(Chooser("choices"));
}

// And what only an office brings that has several companies, and another answer to each system key.
TEST(Choices, FollowTheKeysOfTheOffice) {
    const SameDay day;
    AllScreens session;
    // What isn't Yes becomes Yes, an empty or NULL value included.
    db1.Execute("UPDATE QORSysConfig SET ValueString = CASE ValueString WHEN 'Yes' THEN 'No' ELSE 'Yes' END WHERE DataType = 'Y'");
    StoreSetting(Key::PayrollType.key, "DYN-QUEL");
    Define("DROP FUNCTION dbo.have_feature_dynamics_payroll");
    Define("CREATE FUNCTION dbo.have_feature_dynamics_payroll () RETURNS int AS BEGIN RETURN 1 END");
    // The session began before the changes above, so the login and the fields are made again from
    // the changed database.
    LogIn(session.source(), "demo");
    PrepareFields();
    makeAllChoices(Chooser("turned_choices", "choices"));
}
