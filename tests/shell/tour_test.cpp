/*
 * Opens the screens one after another and examines the windows that appear, for the keyboard, the
 * screen reader, passwords, dead buttons and the columns behind the fields. VisitEveryScreen calls
 * Visitor::Visit, which runs the opener, examines what is on show, asks for the screen once more
 * and closes everything. Modal dialogs hold up the opener, so a timer examines and rejects them
 * meanwhile. What is learned about required columns is kept from screen to screen, and compared
 * with a file at the end.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/label.h"
#include "controls/fields/lookup_rules.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/grid/grid_model.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "screens/forms/maintenance_form.h"
#include "screens/lists/owned_rows.h"
#include "screens/session/command_line.h"
#include "shell/every_screen.h"
#include "support/files.h"
#include "support/windows.h"

#include <QAccessible>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QMetaMethod>
#include <QPointer>
#include <QPushButton>
#include <QRegularExpression>
#include <QTabBar>

#include <numeric>

namespace {

// Derives from QObject just to reach its protected isSignalConnected().
struct Signals : QObject {
    static bool IsHeard(const QObject& from, const char* signal) {
        // The signature needs its argument types, as in "clicked(bool)". An unknown signal gives
        // -1, which counts as not heard.
        const int index = from.metaObject()->indexOfSignal(signal);
        // A pointer to the member, named through this struct, may be applied to an object of
        // another class, where a direct call would not compile.
        return index >= 0 && (from.*&Signals::isSignalConnected)(from.metaObject()->method(index));
    }
};

// Sees all windows that something opens, and puts them away without a question.
class Visitor : public QObject {
public:
    Visitor() {
        // On the application, the filter gets the events of widgets that don't exist yet, too.
        qApp->installEventFilter(this);
        if (!shots_.isEmpty()) applyHouseStyle(*qApp);
        // A modal dialog runs an event loop of its own inside the opener, and Visit gets control
        // back only once it is closed. The timer goes on firing in that loop, and ends it.
        QObject::connect(&look_, &QTimer::timeout, &look_, [this] {
            // see() processes events, which can delete the dialog; the pointer is then null and
            // done() is left out.
            const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget()));
            if (dialog) see(dialog.get());
            if (dialog) dialog->done(QDialog::Rejected);
        });
        look_.start(1);
        user_.DSNConnect(db1.DataSource(), "ERIN", "demo"); // pays people, and administers nothing
        for (const QString& table : db1.Query("SELECT UPPER(TableKey) FROM PHYSICAL_OB_TABLE WHERE IOModify = 'M'").texts())
            kept_.insert(table);
        // Columns without a limit on their letters have -1 or NULL here and drop out. What is
        // missing from longest_, postal codes included, is not held to a length.
        const ResultSet texts =
            db1.Query("SELECT UPPER(TABLE_NAME + '.' + COLUMN_NAME), CHARACTER_MAXIMUM_LENGTH "
                      "FROM INFORMATION_SCHEMA.COLUMNS WHERE CHARACTER_MAXIMUM_LENGTH > 0 AND COLUMN_NAME NOT LIKE '%PostalCode'");
        for (int row = 0; row < texts.rowCount(); ++row) longest_[texts.value(row, 0)] = texts.value(row, 1).toInt();
        // One column can have several code tables, hence insert() into a multimap: assigning would
        // keep just the last.
        const ResultSet uses = db1.Query("SELECT UPPER(TableName + '.' + ColumnName), UPPER(CodeTable) FROM CodeUse");
        for (int row = 0; row < uses.rowCount(); ++row) uses_.insert(uses.value(row, 0), uses.value(row, 1));
    }

    // What a record isn't stored without, by table: "employeemaster: first_name last_name".
    QString Required() const {
        QMap<QString, QString> tables;
        // "employeemaster.first_name" is split at the dot into table and column. The maps are
        // sorted, so the text doesn't depend on the order of the visits.
        for (const auto& [column, isRequired] : required_.asKeyValueRange())
            if (isRequired) tables[column.section(u'.', 0, 0)] += u' ' + column.section(u'.', 1);
        QString text;
        for (const auto& [table, columns] : tables.asKeyValueRange()) text += table + u':' + columns + u'\n';
        return text;
    }

    void Visit(const QString& name, const std::function<void()>& open) {
        SCOPED_TRACE(name.toStdString());
        // Both are set before the opener runs, because the timer may call see() while it does.
        name_ = name;
        seen_ = 0;
        runHandler(open);
        const QWidgetList windows = QApplication::topLevelWidgets();
        // Examining one window may delete another, so the list is copied into pointers that turn
        // null.
        for (const QPointer<QWidget>& window : QList<QPointer<QWidget>>(windows.begin(), windows.end())) see(window);
        // The last word of the name decides: a screen in showNothing must show no window, and any
        // other at least one. Dialogs that the timer has already put away count as well.
        EXPECT_EQ(seen_ == 0, showNothing.contains(name.section(' ', -1)));
        // With no form, or several, there is no single one to find again.
        if (g_wq.forms().size() == 1) askAgain(open);
        for (const QPointer<TBForm> form : g_wq.forms())
            if (form) form->close(); // nobody has typed: an unexpected question fails the test
        CloseEverything();
    }

    // What is shown before it has been laid out is a window by itself for a moment, and the desktop gives it the keyboard.
    bool eventFilter(QObject* to, QEvent* event) override {
        const auto* widget = qobject_cast<QWidget*>(to);
        // Menus, tool tips and ordinary dialogs have another window type and don't matter here.
        const bool isShown = event->type() == QEvent::Show && widget && widget->windowType() == Qt::Window;
        EXPECT_TRUE(!isShown || widget->parentWidget() || qobject_cast<const QDialog*>(widget))
            << to->metaObject()->className() << ' ' << to->objectName().toStdString();
        // False lets the event go on to its receiver; the filter just watches.
        return false;
    }

private:
    // Somebody asks for it once more, and others want to see the same.
    void askAgain(const std::function<void()>& open) {
        static const QStringList several{"CM05", "EMAIL", "EN02", "INVOICE", "SMS", "ZS06"}; // each is begun anew
        runHandler(open);
        // Fails both ways: when a second form appears for a screen that is not in the list, and
        // when a listed one doesn't open anew.
        EXPECT_EQ(g_wq.forms().size() > 1, several.contains(name_)) << "that was open already";
        const auto* menu = g_wq.CurrentForm()->findChild<TQORSmoothMenu*>();
        const QAction* save = menu ? menu->MenuItemByCaption("Save") : nullptr;
        // A form without a visible Save must leave CFG_Lock empty; "1 = 1" matches any row.
        EXPECT_TRUE((save && save->isVisible()) || !db1.DoesTableRowExist("CFG_Lock", "1 = 1"))
            << "is only looked at, and kept from others";
    }

    void see(QPointer<QWidget> window) {
        // Lets the window finish showing itself, or go away again, before it is judged.
        QCoreApplication::processEvents();
        if (!window || !window->isVisible()) return; // it only said that something is at work
        const auto fillIn = [&](const char* parts) { // of an application
            for (auto* box : window->findChildren<TQORCheckbox*>())
                if (box->objectName().startsWith("pdckAdd")) box->SetEditText(parts);
        };
        fillIn("1");
        // Takes the parts out again on the early return below as well, so that the form is closed
        // as it was found.
        const auto leaveOut = qScopeGuard([&] { fillIn("0"); });
        if (const auto* form = qobject_cast<const TBaseForm*>(window);
            form && form->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Save"))
            save(*form);
        // The first window is called "CM05", the second "CM05 2": seen_ is 0 and then 1 before it
        // is raised, and the number is read afterwards.
        const QString name = seen_++ ? name_ + QString(" %1").arg(seen_) : name_;
        // Lists are compared as text with "", so that a failure names the culprits.
        EXPECT_EQ(silent(*window).join(' ').toStdString(), "") << "where Tab stops, and a screen reader has nothing to say";
        const QWidget* focus = window->focusWidget();
        EXPECT_TRUE(!focus || focus->focusPolicy() != Qt::NoFocus) << "typing goes into " << focus->objectName().toStdString();
        EXPECT_EQ(twice(*window).join(' ').toStdString(), "") << "with a letter that leads to none of them";
        if (const auto* fields = dynamic_cast<const FormFields*>(window.get())) eachItsOwn(*fields, *window);
        for (const auto* line : window->findChildren<QLineEdit*>()) {
            const auto* field = qobject_cast<const TQORPanel*>(line->parentWidget());
            EXPECT_TRUE(!field || !field->GetLabel().contains("Password") || line->echoMode() == QLineEdit::Password)
                << field->objectName().toStdString() << " can be read over a shoulder";
        }
        EXPECT_EQ(idle(*window).join(", ").toStdString(), "") << "can be pressed, and nothing happens";
        for (const TQORGridSQL* list : window->findChildren<TQORGridSQL*>()) toldApart(*list);
        // The rest is for pictures; without SHOTS nothing is typed and no tab is turned.
        if (shots_.isEmpty()) return;
        search(*window);
        shoot(*window, name);
        // Starts at 1, as the picture above shows the window as it opened. Visibility is asked
        // again for each tab, because turning one can hide a tab bar inside another page.
        for (QTabBar* tabs : window->findChildren<QTabBar*>())
            for (int tab = 1; tab < tabs->count() && tabs->isVisible(); ++tab) {
                if (!tabs->isTabVisible(tab) || !tabs->isTabEnabled(tab)) continue;
                tabs->setCurrentIndex(tab);
                // A slash in the caption would be taken for a folder in the file name.
                shoot(*window, name + ' ' + tabs->tabText(tab).remove('&').replace('/', '-'));
            }
    }

    // A column that isn't there, or a table that its users may not write, would come to light only when somebody saves.
    void save(const TBaseForm& form) {
        // Maintenance forms are tried with the connection of the session, the others as the
        // ordinary user, whose rights may be narrower.
        TQORDatabase& user = qobject_cast<const TBaseMaintenanceForm*>(&form) ? db1 : user_;
        QMap<QString, QStringList> tables;
        for (const TQORPanel* field : form.fields()) {
            if (!field->A_IncludeWhenSave || field->A_QORTColumn.isEmpty()) continue;
            SCOPED_TRACE(form.GetScreenID().toStdString() + ' ' + field->objectName().toStdString());
            tables[field->A_QORTable] += field->A_QORTColumn;
            // A field "pdePhone2" stored in "Phone3" fails. Without digits the number is 0, and
            // there is nothing to compare.
            const int number = numberOf(field->objectName()), stored = numberOf(field->A_QORTColumn);
            EXPECT_TRUE(number == stored || !number || !stored || field->objectName().startsWith("QOR"))
                << "is stored in " << field->A_QORTColumn.toStdString();
            const QString column = (field->A_QORTable + u'.' + field->A_QORTColumn).toUpper();
            // Compares the class itself, since a cast would let derived classes through.
            const bool isPlain = field->metaObject() == &TQORxEdit::staticMetaObject; // others store it in their own way
            const auto* line = isPlain ? qobject_cast<const QLineEdit*>(field->edit()) : nullptr;
            // A column of 30 letters fails with an edit that takes 40, and also with one whose
            // limit was never set, as Qt then allows 32767. An unknown column is compared with the
            // edit's own length and passes.
            EXPECT_TRUE(!line || line->maxLength() <= longest_.value(column, line->maxLength()))
                << column.toStdString() << " holds only " << longest_.value(column);
            // isHidden() is true for what was hidden by itself, not for a field on a tab that
            // isn't open, so those are checked too.
            if (!field->A_QORTable.isEmpty() && !field->isHidden()) {
                offersItsCodes(*field);
                asksAsOthers(*field);
            }
        }
        for (const FormPart* part : form.parts())
            if (const auto* rows = dynamic_cast<const OwnedRows*>(part)) tables[rows->table().name] += rows->table().owner;
        // Fields that name a column but no table can't be put into a statement.
        tables.remove("");
        for (auto [table, columns] : tables.asKeyValueRange()) {
            // Several fields may share a column, and an UPDATE must not set the same one twice.
            columns.removeDuplicates();
            for (QString& column : columns) column += " = " + column;
            // "UPDATE T SET A = A, B = B WHERE 1 = 0" makes the server check names and rights, and
            // changes no row.
            const QString statement = QString("UPDATE %1 SET %2 WHERE 1 = 0").arg(table, columns.join(", "));
            EXPECT_NO_THROW(user.Execute(statement)) << form.GetScreenID().toStdString() << ": " << statement.toStdString();
        }
    }

    // What one field shows, and what it is called, belongs to no other, except "pdePhone2" beside "pdePhone".
    static void eachItsOwn(const FormFields& form, const QWidget& window) {
        // Captions that may stand for different fields in the same place; their columns are still
        // compared.
        static const QStringList often{"(user-defined)", "Amount", "Current Groups", "Days", "Percent", "SSN", "Yearly", "is called"};
        QMap<QString, QString> names; // by column or caption
        // Begins with the empty name, so a field without a name fails as a duplicate.
        QSet<QString> all{""};
        for (const QPushButton* button : window.findChildren<QPushButton*>()) all.insert(button->objectName());
        for (const TQORPanel* field : form.fields()) {
            // Without digits "pdePhone2" and "pdePhone" are one name and may share a column or
            // caption. The parent's address is part of the place, so the same caption may return
            // in another group.
            const QString full = field->objectName(), name = QString(full).remove(QRegularExpression("\\d")),
                          column = field->A_QORTable + u'.' + field->A_QORTColumn.toUpper(), caption = field->GetLabel(),
                          place = QString("%1 %2").arg(quintptr(field->parentWidget())).arg(caption);
            EXPECT_FALSE(all.contains(full)) << full.toStdString() << " is there twice";
            // Small letters followed by a capital, as in "pdePhone", are the name of a field and
            // not a caption for people.
            EXPECT_FALSE(caption.contains(QRegularExpression("^[a-z]+[A-Z]")))
                << full.toStdString() << " is called " << caption.toStdString();
            all.insert(full);
            for (const QString& one : {field->A_QORTColumn.isEmpty() ? QString() : column, often.contains(caption) ? QString() : place}) {
                // A place that ends with a space has no caption. Radio buttons are left out, as
                // several of them may stand for one column.
                if (one.isEmpty() || one.endsWith(u' ') || one.endsWith(u'-') || qobject_cast<const TQORRadioButton*>(field)) continue;
                // The first to come is compared with itself and passes; later ones must have the
                // same name.
                EXPECT_EQ(names.value(one, name), name) << "both are " << one.toStdString();
                names[one] = name;
            }
        }
    }

    // Else another record is chosen once this one has changed.
    static void toldApart(const TQORGridSQL& list) {
        QSet<QByteArray> rows;
        // Equal keys fall together in the set: five rows of which two share a key give 4, and the
        // test fails. An empty list passes.
        for (int row = 0; row < list.GetRowCount(); ++row) rows.insert(list.model().identity(row, list.KeyColumns()));
        EXPECT_EQ(rows.size(), list.GetRowCount()) << list.Layout().procedure.toStdString() << " names no key in its layout";
    }

    // Takes the last run of digits: 12 from "Line12", 2 from "Address1Part2b", and 0 if there is
    // none.
    static int numberOf(const QString& name) { return QRegularExpression("(\\d+)\\D*$").match(name).captured(1).toInt(); }

    // Whoever deletes or renames a code asks only those who stand in the list of its uses; and who stands there, offers the codes.
    void offersItsCodes(const TQORPanel& field) {
        const QStringList used = uses_.values((field.A_QORTable + u'.' + field.A_QORTColumn).toUpper());
        const QString codes = lookupSource(field.A_QORLookupTable).toUpper();
        // A label offers no choice. Other fields pass if CodeUse doesn't list their column and
        // their codes aren't in a table that can be changed.
        if (qobject_cast<const TQORLabel*>(&field) || (used.isEmpty() && !kept_.contains(codes))) return;
        EXPECT_TRUE(used.contains(codes)) << field.A_QORTable.toStdString() << '.' << field.A_QORTColumn.toStdString() << " offers \""
                                          << codes.toStdString() << "\", and CodeUse says \"" << used.join(' ').toStdString() << '"';
    }

    // What one screen can't do without, another one doesn't leave out.
    void asksAsOthers(const TQORPanel& field) {
        static const QStringList onlyByOne{"ordermaster.position_title", "ordermaster.lower_salaryrange",
                                           "employeeavailability.salary_required"};
        // In small letters, so that two spellings of a column share one entry.
        const QString column = (field.A_QORTable + u'.' + field.A_QORTColumn).toLower();
        if (onlyByOne.contains(column)) return;
        // The first screen to show the column decides, and later ones are compared with it.
        // Writing the same value back keeps a differing screen from becoming the new measure.
        const bool first = required_.value(column, field.A_QORRequired());
        EXPECT_EQ(first, field.A_QORRequired()) << column.toStdString() << " is required by one screen, not by the other";
        required_[column] = first;
    }

    static QStringList silent(const QWidget& window) {
        QStringList stops;
        // Children that are windows themselves are left to their own visit. Hidden widgets are
        // included, so tabs that aren't open are covered.
        for (QWidget* stop : window.findChildren<QWidget*>()) // a spin box speaks for its edit
            if (stop->window() == &window && stop->focusPolicy() & Qt::TabFocus &&
                QAccessible::queryAccessibleInterface(stop)->text(QAccessible::Name).isEmpty())
                stops += stop->metaObject()->className() + ('-' + stop->objectName());
        return stops;
    }

    static QStringList twice(const QWidget& window) {
        QMap<QString, QStringList> texts;
        for (const QWidget* one : window.findChildren<QWidget*>()) {
            // Pages that aren't on show may use the same letters again, as they don't compete for
            // the key.
            if (one->window() != &window || !one->isVisible()) continue;
            const auto* button = qobject_cast<const QAbstractButton*>(one);
            const auto* label = qobject_cast<const QLabel*>(one);
            // A letter in a label leads somewhere only if the label has a buddy to pass the focus
            // to.
            const QKeySequence key = button                    ? button->shortcut()
                                     : label && label->buddy() ? QKeySequence::mnemonic(label->text())
                                                               : QKeySequence();
            if (!key.isEmpty()) texts[key.toString()] += button ? button->text() : label->text();
        }
        // "&Save" and "&Select" both give Alt+S and stay, as two texts under one key; a key with a
        // single text is dropped.
        texts.removeIf([](const auto& letter) { return letter.value().size() < 2; });
        return std::accumulate(texts.begin(), texts.end(), QStringList());
    }

    static QStringList idle(const QWidget& window) {
        QStringList all;
        // A checkable button changes its own state, so it does something even if nobody listens.
        // For the others either signal will do.
        for (const QAbstractButton* button : window.findChildren<QAbstractButton*>())
            if (!button->isCheckable() && !Signals::IsHeard(*button, "clicked(bool)") && !Signals::IsHeard(*button, "pressed()"))
                all += button->metaObject()->className() + (' ' + button->objectName()) + ' ' + button->text();
        for (const TQORHoverLabel* link : window.findChildren<TQORHoverLabel*>())
            if (!Signals::IsHeard(*link, "clicked()")) all += link->text();
        // An item that opens a menu is judged by the commands in it, any other item by itself.
        for (const TQORSmoothMenu* menu : window.findChildren<TQORSmoothMenu*>())
            for (QAction* item : menu->items())
                for (const QAction* command : item->menu() ? item->menu()->actions() : QList{item})
                    if (!command->isSeparator() && !Signals::IsHeard(*command, "triggered(bool)")) all += command->text();
        return all;
    }

    // Lookups wait for a name.
    static void search(QWidget& window) {
        for (QPushButton* button : window.findChildren<QPushButton*>())
            if (button->text() == "&Search" && button->isVisible() && window.focusWidget()) {
                // Typed where the focus is, so that the list has something to look for and the
                // picture shows rows.
                QTest::keyClicks(window.focusWidget(), "c");
                button->click();
            }
    }

    void shoot(QWidget& window, const QString& name) const {
        // Gives the window 20 ms of events to lay itself out and paint before it is grabbed.
        QTest::qWait(20);
        window.grab().save(shots_ + '/' + name + ".png");
    }

    TQORDatabase user_;
    QMultiMap<QString, QString> uses_; // of codes, by table and column
    QHash<QString, int> longest_;      // letters that a column holds
    QSet<QString> kept_;               // code tables that somebody may change
    QMap<QString, bool> required_;     // by table and column
    // Empty unless SHOTS is set. It gets its value before the body of the constructor runs, which
    // already asks for it.
    const QString shots_ = qEnvironmentVariable("SHOTS");
    QTimer look_;
    QString name_;
    int seen_ = 0;
};

} // namespace

// With SHOTS=<folder> all windows can be looked at together, at a desk (QT_QPA_PLATFORM=xcb) as large as people see
// them.
TEST(Tour, EveryScreenOpensAndHasNothingToComplainOf) {
    AllScreens session;
    CLOptions.SAPassword = "demo"; // some screens are the administrator's
    // Made after the session, and so destroyed before it, together with its timer and its
    // connection.
    Visitor visitor;
    VisitEveryScreen([&](const QString& name, const std::function<void()>& open) { visitor.Visit(name, open); });
    // Comes last, because required_ grows with the forms that are visited.
    ExpectAsIn("shell/required.txt", visitor.Required());
}
