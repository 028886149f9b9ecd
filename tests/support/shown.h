/*
 * Turns a window into lines of text by walking through its child widgets. The constructor reads
 * what is visible, then turns to the other tabs and reads again, and all passes share the set of
 * widgets already listed. Within a pass, read joins the texts of neighbouring widgets to one line
 * for each group box, while textOf decides what a single widget says. A text with a line break, as
 * menus and lists give it, ends the group's line and gets lines of its own. The window is left on
 * the last page turned to.
 */
#pragma once

#include "controls/fields/check_box.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"

#include <QAction>
#include <QCalendarWidget>
#include <QComboBox>
#include <QDialog>
#include <QGroupBox>
#include <QHeaderView>
#include <QLabel>
#include <QListView>
#include <QMainWindow>
#include <QPlainTextEdit>
#include <QPointer>
#include <QPushButton>
#include <QRegularExpression>
#include <QStatusBar>
#include <QTabBar>
#include <QTableView>
#include <QTextEdit>

// All that a person reads in a window, page by page: a line for each group of fields and for each list, with its first rows.
//
//     Schedule: Hours (Week)=40.00, Soft Booked=0, End Comment=
//
// What can't be typed into or chosen has a colon.
class Shown {
public:
    explicit Shown(QWidget& window, bool allPages = true) : allPages_(allPages) {
        line(window.windowTitle());
        read(window);
        for (QTabBar* bar : allPages ? window.findChildren<QTabBar*>() : QList<QTabBar*>())
            for (int page = 0; page < bar->count() && bar->isVisible(); ++page) {
                // Passes over the page that is current at this moment. Starting on page 1 of 0 to
                // 2, page 0 is turned to and then page 1 again, which adds its name but not the
                // widgets already listed.
                if (!bar->isTabVisible(page) || !bar->isTabEnabled(page) || page == bar->currentIndex()) continue;
                bar->setCurrentIndex(page);
                // Lets the new page appear, since read passes over what isn't visible.
                QCoreApplication::processEvents();
                line("Page " + bar->tabText(page));
                read(window);
            }
    }
    const QStringList& lines() const { return lines_; }

private:
    void line(const QString& text) {
        if (const QString words = plain(text); !words.isEmpty()) lines_ += words;
    }
    // A tag becomes a blank rather than nothing, so words parted only by a tag don't run together.
    static QString plain(QString text) {
        static const QRegularExpression marks("<[^>]*>|&nbsp;");
        return text.replace(marks, " ").simplified();
    }
    void read(QWidget& window) {
        const QWidget* group = nullptr;
        QStringList items;
        const auto endGroup = [&] {
            const auto* box = qobject_cast<const QGroupBox*>(group);
            if (!items.isEmpty()) line((box && !box->title().isEmpty() ? box->title() + ": " : "") + items.join(", "));
            items.clear();
        };
        const auto widgets = window.findChildren<QWidget*>();
        // The pointers turn null when a widget goes: asking one menu for its commands can delete
        // widgets that are still to come in this list.
        for (const QPointer<QWidget>& widget : QList<QPointer<QWidget>>(widgets.begin(), widgets.end())) { // menus are filled anew
            // A child that is a window of its own, such as a dialog or an open menu, is left out.
            if (!widget || !widget->isVisible() || widget->window() != &window || seen_.contains(widget)) continue;
            const QString text = textOf(*widget);
            if (text.isEmpty()) continue;
            // Noted only with a text, so a widget that is empty now can still be listed on a later
            // page.
            seen_.insert(widget);
            const QWidget* its = widget->parentWidget();
            while (its && !qobject_cast<const QGroupBox*>(its)) its = its->parentWidget();
            // Has to come before group is changed, since endGroup takes the title from the group
            // that the items belong to.
            if (its != group || text.contains(u'\n')) endGroup();
            group = its;
            if (text.contains(u'\n'))
                for (const QString& row : text.split(u'\n')) line(row);
            else
                items += text;
        }
        endGroup();
    }

    // Starts at the parent, so a widget doesn't count as part of itself: a grid speaks for the
    // table and the labels in it, which keep silent.
    static bool isPartOf(const QWidget& widget, const std::function<bool(const QWidget&)>& kind) {
        for (const QWidget* above = widget.parentWidget(); above; above = above->parentWidget())
            if (kind(*above)) return true;
        return false;
    }
    QString textOf(QWidget& widget) const {
        if (isPartOf(widget, [](const QWidget& above) {
                return qobject_cast<const TQORPanel*>(&above) || qobject_cast<const TQORGridSQL*>(&above) ||
                       qobject_cast<const TQORSmoothMenu*>(&above) || qobject_cast<const QAbstractItemView*>(&above) ||
                       qobject_cast<const QCalendarWidget*>(&above);
            }))
            return {};
        // The label "&Hours (Week):" with the text 40.00 gives "Hours (Week)*=40.00" where the
        // field is required and can be typed into.
        if (const auto* field = qobject_cast<const TQORPanel*>(&widget))
            return field->GetLabel().remove(QRegularExpression("&| *:$")) + (field->A_QORRequired() ? "*" : "") +
                   (field->takesTyping() && field->edit()->isEnabled() ? "=" : ": ") + plain(field->GetEditText()).left(60);
        if (const auto* label = qobject_cast<const QLabel*>(&widget)) return plain(label->text()).remove(u'&');
        // Stands before the push buttons, so one that can be checked shows its state and not its
        // brackets.
        if (const auto* choice = qobject_cast<const QAbstractButton*>(&widget); choice && choice->isCheckable())
            return choice->text().remove(u'&') + (choice->isEnabled() ? "=" : ": ") + (choice->isChecked() ? "1" : "0");
        if (const auto* button = qobject_cast<const QPushButton*>(&widget))
            return button->text().isEmpty() || !button->isEnabled() ? QString() : '[' + button->text().remove(u'&') + ']';
        if (const auto* menu = qobject_cast<const TQORSmoothMenu*>(&widget))
            return allPages_ || !menu->OptionsMenu() ? commands(*menu) : QString();
        if (const auto* choice = qobject_cast<const QComboBox*>(&widget); choice && qobject_cast<const QMainWindow*>(widget.window()))
            return '=' + choice->currentText(); // his role, and where he is
        if (const auto* bar = qobject_cast<const QStatusBar*>(&widget)) return plain(bar->currentMessage());
        if (const auto* list = qobject_cast<const TQORGridSQL*>(&widget)) {
            QString all = rows(list->view());
            for (const QLabel* note : list->findChildren<QLabel*>()) // why nothing is listed
                if (note->isVisible()) all += u'\n' + note->text();
            return all;
        }
        if (const auto* list = qobject_cast<const QAbstractItemView*>(&widget)) return rows(*list);
        if (const auto* text = qobject_cast<const QTextEdit*>(&widget)) return plain(text->toPlainText()).left(200);
        if (const auto* text = qobject_cast<const QPlainTextEdit*>(&widget)) return plain(text->toPlainText()).left(200);
        return {};
    }
    static QString commands(const TQORSmoothMenu& menu) {
        QString all = "\n";
        const auto add = [&all](const QAction& command) {
            if (command.isVisible() && command.isEnabled() && !command.isSeparator()) all += command.text().remove(u'&') + ", ";
        };
        for (const QAction* item : menu.items()) {
            add(*item);
            if (!item->menu()) continue;
            // Lets a menu that is filled on opening fill itself; its actions may be read only
            // after this.
            Q_EMIT item->menu()->aboutToShow();
            for (const QAction* command : item->menu()->actions()) add(*command);
        }
        // Cuts the blank after the last comma. With no command it cuts the line break instead, and
        // the empty text leaves the menu out.
        return all.chopped(1);
    }
    static QString rows(const QAbstractItemView& view) {
        const auto* table = qobject_cast<const QTableView*>(&view);
        // These two join to a single line break, which mid cuts off, so a view without any lines
        // gives an empty text. With a line added, one break stays in front, and read sets even a
        // single row apart from the group.
        QStringList all{"", ""};
        const auto add = [&](const std::function<QString(int column)>& text) {
            QStringList cells;
            // Goes by the columns' places on the screen, which can differ from their order in the
            // model, and leaves out hidden ones.
            for (int place = 0; place < view.model()->columnCount(); ++place)
                if (const int column = table ? table->horizontalHeader()->logicalIndex(place) : place;
                    !table || !table->isColumnHidden(column))
                    cells += text(column);
            all += cells.join(" | ");
        };
        if (!qobject_cast<const QListView*>(&view))
            add([&](int column) { return view.model()->headerData(column, Qt::Horizontal).toString(); });
        for (int row = 0; row < std::min(2, view.model()->rowCount()); ++row)
            add([&](int column) { return view.model()->index(row, column).data().toString().simplified().left(40); });
        return all.join(u'\n').mid(1);
    }

    const bool allPages_; // and all commands of a record
    QSet<const QWidget*> seen_;
    QStringList lines_;
};
