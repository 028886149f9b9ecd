#pragma once

#include <QLabel>
#include <functional>

// A text that costs a question to the server. It is asked when the label is seen, not while its page lies behind
// others.
class LateLabel : public QLabel {
    Q_OBJECT

public:
    explicit LateLabel(std::function<void(QLabel& label)> fill);
    void Refresh();           // what it says may have changed
    void SetLines(int lines); // keeps room for them: windows are measured before they are filled

protected:
    void showEvent(QShowEvent* event) override;

private:
    std::function<void(QLabel&)> fill_;
    bool stale_ = false;
};
