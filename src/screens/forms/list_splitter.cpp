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
    const int most = screen()->availableGeometry().width() * 6 / 10;
    fields_->setMinimumWidth(std::min(fields_->widget()->sizeHint().width() + 20, most));
}

int ListSplitter::WidthForAll() const { return widget(0)->sizeHint().width() + handleWidth() + fields_->minimumWidth(); }

bool ListSplitter::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::LayoutRequest && fields_->isVisible()) GiveRoomToFields();
    return false;
}
