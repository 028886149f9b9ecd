#pragma once

#include <QSplitter>

class QScrollArea;

// A list and the fields beside it. The list yields to the fields, also when others are shown later. The line between
// them can be moved; a double click brings it back to where it began.
class ListSplitter : public QSplitter {
public:
    void Hold(QWidget& list, QScrollArea& fields);
    void GiveRoomToFields();
    int WidthForAll() const; // with all columns of the list

protected:
    bool eventFilter(QObject* fields, QEvent* event) override;
    QSplitterHandle* createHandle() override;

private:
    class Handle;
    QScrollArea* fields_ = nullptr;
    QList<int> original_; // until somebody moves it the list takes what the fields leave
};
