// What the day, week and month planners share: items, the chosen item and time, links, menus and keys.
#pragma once

#include "controls/planner/planner_item.h"

#include <QAbstractScrollArea>
#include <functional>
#include <memory>
#include <unordered_map>

class QTextDocument;

class PlannerView : public QAbstractScrollArea {
    Q_OBJECT

public:
    explicit PlannerView(QWidget* parent = nullptr);
    ~PlannerView() override;

    // Kept in the order of their start. A chosen item stays chosen while an item with its key is there.
    void setItems(std::vector<PlannerItem> items);
    const std::vector<PlannerItem>& items() const { return m_items; }

    const PlannerItem* selectedItem() const { return m_selected < 0 ? nullptr : &m_items[m_selected]; }
    void selectItem(int index); // -1: none; emits nothing
    int firstItemOn(QDate day) const;

    QDate date() const { return m_time.date(); }
    QDateTime time() const { return m_time; } // the chosen cell
    void setDate(QDate day);                  // emits nothing
    void setTime(const QDateTime& time);
    enum class Jump { First, Previous, Next, Last };
    bool jump(Jump to); // to the day of another item, seen from the chosen day; false without items

    // Places in the viewport; empty when not shown.
    QRect itemBox(int index);
    virtual QRect timeBox(const QDateTime& time) = 0;

    std::function<void()> onEnter; // Enter does this, where it isn't the same as a double click

    static QDate weekStart(QDate day) { return day.addDays(-(day.dayOfWeek() % 7)); } // the Sunday on or before it

Q_SIGNALS:
    void timeSelected(const QDateTime& time);  // an empty cell or a day was picked with mouse or keys
    void timeActivated(const QDateTime& time); // double click or Enter there
    void itemSelected(const PlannerItem& item);
    void itemActivated(const PlannerItem& item);
    void linkActivated(const PlannerItem& item, const QString& target);
    void menuRequested(const PlannerItem& item, const QPoint& position); // on the screen; the item has been selected
    void browsed(QDate day); // a browse button, the wheel or a key went to another day, week or month

protected:
    struct Piece { // what is drawn of an item in one column or day
        int item;
        QRect box;
    };

    virtual void place() = 0;                                 // fills m_pieces for the size and the days shown
    virtual QPoint origin() const { return {}; }              // where the pieces' zero lies in the viewport
    virtual QRect body() const { return viewport()->rect(); } // where pieces can be seen and hit
    virtual QDateTime timeAt(QPoint position) = 0;            // invalid outside the cells
    virtual void moveCursor(int key);                         // from day to day, if not overridden
    virtual void showTime() {}                                // brings the chosen time or item into view
    virtual void showItems() {}                               // and this one of the items, if none can be seen
    virtual QRect wordsBox(const Piece&) const { return {}; } // where words() is drawn; empty: a plain line, no links
    virtual bool shows(QDate day) const = 0;

    const std::vector<Piece>& pieces();
    QTextDocument& words(int item, int width);
    void changed();                     // something that the places depend on
    void choose(const QDateTime& time); // as the user does
    void browse(QDate day);
    bool isHovered(int item) const { return m_hovered == item; }
    bool isSelected(int item) const { return m_selected == item; }
    void pickItem(int index);

    bool viewportEvent(QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void changeEvent(QEvent* event) override;

    std::vector<Piece> m_pieces;

private:
    const Piece* pieceAt(QPoint position);
    QString linkAt(QPoint position);
    void activate();

    std::vector<PlannerItem> m_items;
    std::unordered_map<int, std::unique_ptr<QTextDocument>> m_words;
    QDateTime m_time;
    int m_selected = -1, m_hovered = -1;
    bool m_placed = false;
    QString m_pressedLink;
};
