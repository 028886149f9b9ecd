#pragma once

#include <QObject>

#include <functional>

class QWidget;

// What a widget shows costs a question to the server. It is asked when the widget is seen, not while its page lies
// behind others.
class WhenSeen : public QObject {
public:
    WhenSeen(QWidget& widget, std::function<void()> fill);

    void Refresh(); // what it shows may have changed
    void Now();     // somebody needs it before it is seen

private:
    bool eventFilter(QObject* widget, QEvent* event) override;

    QWidget& widget_;
    std::function<void()> fill_;
    bool stale_ = false;
};
