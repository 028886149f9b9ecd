#pragma once

#include <QIcon>
#include <QList>
#include <QWidget>
#include <functional>

class QAction;
class QMenu;
class QBoxLayout;
class QScrollArea;

// Lower case, without "&", "..." and mark-up: how captions of menu items are compared.
QString QORConvertMenuCaption(const QString& caption);

void fitMenu(QMenu& menu); // a long one, before it opens: its items move together, so that they stay in one column
QAction* addMenuSection(QMenu& menu, const QString& title); // a heading among its items

// The menu of commands at the side of every screen, or in one row above a page. Items are found by their captions; one
// with sub-items opens them beside it.
class TQORSmoothMenu : public QWidget {
    Q_OBJECT

public:
    explicit TQORSmoothMenu(QWidget* parent = nullptr);

    QAction* addItem(const QString& caption, std::function<void()> onClick = {});
    QAction* insertAfter(const QString& item, const QString& caption, std::function<void()> onClick);
    QAction* addSubItem(QAction* item, const QString& caption, std::function<void()> onClick);
    QAction* addSection(QAction* item, const QString& title); // a heading among the sub-items
    void addGap();                                            // a little air between groups of items
    void setRow(bool row);                                    // side by side instead of one below the other

    QAction* MenuItemByCaption(const QString& caption, bool contains = false) const;
    QAction* SubItemByCaption(const QString& item, const QString& caption) const;
    void Enable(const QString& caption, bool enabled) const; // nothing where there is no such item
    void Enable(const QString& item, const QString& subItem, bool enabled) const;
    QAction* OptionsMenu() const { return MenuItemByCaption("Options"); }
    QAction* CloseMenu() const;
    QAction* SaveMenu() const; // whatever this screen calls it: Save, Select, Apply, OK, ...
    const QList<QAction*>& items() const { return items_; }

    void setCurrent(QAction* item); // marks the item of what is shown; null: none

private:
    static constexpr int edge = 8;
    QAction* add(int place, const QString& caption, std::function<void()> onClick);
    QBoxLayout* all_; // what stands below the items is added to it
    QWidget* list_;
    QScrollArea* area_;
    QBoxLayout* layout_;
    bool isRow_ = false;
    QList<QAction*> items_;
};
