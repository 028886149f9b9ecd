#pragma once

#include "controls/widgets/when_seen.h"

#include <QLabel>

// Goes on in further lines where the window is narrow, and is no higher than they are.
class WrappedLabel : public QLabel {
public:
    WrappedLabel() { setWordWrap(true); }
    QSize sizeHint() const override;
    bool hasHeightForWidth() const override { return false; } // what holds it would ask for a width that it never has

protected:
    void resizeEvent(QResizeEvent* event) override;
};

// A text that costs a question to the server, asked when the label is seen.
class LateLabel : public WrappedLabel {
public:
    explicit LateLabel(std::function<void(QLabel& label)> fill);
    void Refresh() { seen_->Refresh(); } // what it says may have changed
    void SetLines(int lines);            // keeps room for them: windows are measured before they are filled

private:
    WhenSeen* seen_;
};
