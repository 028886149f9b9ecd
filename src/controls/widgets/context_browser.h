#pragma once

#include "controls/context.h"

#include <QStringList>
#include <QWidget>
#include <functional>

class QLabel;
class QToolButton;
class QTreeWidget;

// Shows what a history item or a search hit is about: its employee, customer, division, contact, order and
// assignment. A button for each kind that has a record shows its details and its history; a double click, a right
// click or Enter opens it.
class TQORLabelContextBrowser : public QWidget {
    Q_OBJECT

public:
    explicit TQORLabelContextBrowser(QWidget* parent = nullptr, bool showHistory = true);

    QString GetKey(TQORContext kind) const { return records_[int(kind)].key; }
    void SetKey(TQORContext kind, const QString& key) { records_[int(kind)].key = key; }
    void DBPopulate(); // completes the keys and reads what there is to say about them
    void Clear();
    void SetContextSelected(TQORContext kind); // or the nearest kind before it that has a record

Q_SIGNALS:
    void jumpToContext(TQORContext kind, const QString& key);

protected:
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    struct Record {
        QString key, title;
        QStringList details;
        QToolButton* button = nullptr;
    };
    void showKind(TQORContext kind);

    static constexpr int kinds = 8;
    Record records_[kinds];
    TQORContext clicked_ = TQORContext::Link; // stays chosen while other items are looked at
    QLabel *title_, *details_;
    QTreeWidget* history_ = nullptr;
};
