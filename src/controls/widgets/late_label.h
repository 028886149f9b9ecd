#pragma once

#include "controls/widgets/when_seen.h"

#include <QLabel>

// A text that costs a question to the server, asked when the label is seen.
class LateLabel : public QLabel {
    Q_OBJECT

public:
    explicit LateLabel(std::function<void(QLabel& label)> fill);
    void Refresh() { seen_->Refresh(); } // what it says may have changed
    void SetLines(int lines);            // keeps room for them: windows are measured before they are filled
    QSize sizeHint() const override;     // as high as its text is in the width that it has

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    WhenSeen* seen_;
};
