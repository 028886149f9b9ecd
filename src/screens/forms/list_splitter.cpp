/*
 * Keeps a list and a scroll area of fields side by side and refits the fields' minimum width when
 * their content asks for a new layout. Hold() has to come before GiveRoomToFields and WidthForAll,
 * which rely on the widgets it adds. The handle notes the sizes at the first press, for a double
 * click to restore.
 */
#include "screens/forms/list_splitter.h"

#include <QEvent>
#include <QScreen>
#include <QScrollArea>

class ListSplitter::Handle : public QSplitterHandle {
public:
    explicit Handle(ListSplitter& both) : QSplitterHandle(Qt::Horizontal, &both), both_(both) {
        setToolTip("Double-click: original splitter position");
    }

protected:
    void mousePressEvent(QMouseEvent* event) override {
        // A double click begins with an ordinary press, so original_ is filled before
        // mouseDoubleClickEvent reads it.
        if (both_.original_.isEmpty()) both_.original_ = both_.sizes();
        QSplitterHandle::mousePressEvent(event);
    }
    void mouseDoubleClickEvent(QMouseEvent*) override { both_.setSizes(both_.original_); }

private:
    ListSplitter& both_;
};

QSplitterHandle* ListSplitter::createHandle() { return new Handle(*this); }

void ListSplitter::Hold(QWidget& list, QScrollArea& fields) {
    fields_ = &fields;
    addWidget(&list);
    addWidget(&fields);
    setChildrenCollapsible(false);
    setStretchFactor(0, 1);
    fields.widget()->installEventFilter(this);
}

void ListSplitter::GiveRoomToFields() {
    constexpr int menu = 150; // and the window's frame
    const int all = screen()->availableGeometry().width(), list = std::max(widget(0)->minimumWidth(), widget(0)->minimumSizeHint().width());
    // On a screen of 1920 pixels, with a list of 300 and a handle of 5, this is the lesser of 1152
    // and 1465.
    const int most = std::min(all * 6 / 10, all - menu - (widget(0)->isHidden() ? 0 : list + handleWidth()));
    fields_->setMinimumWidth(std::min(fields_->widget()->sizeHint().width() + 20, most));
}

int ListSplitter::WidthForAll() const { return widget(0)->sizeHint().width() + handleWidth() + fields_->minimumWidth(); }

bool ListSplitter::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::LayoutRequest && fields_->isVisible()) GiveRoomToFields();
    return false;
}
