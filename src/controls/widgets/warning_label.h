#pragma once

#include <QLabel>

// Says what is wrong beside the fields that it is about, while it is shown. It keeps its place when it is hidden: it
// comes as a field is left, and what the user clicks then mustn't move away from under the mouse.
class WarningLabel : public QLabel {
public:
    explicit WarningLabel(const QString& text) : QLabel(text) {
        setProperty("warning", true);
        QSizePolicy policy = sizePolicy();
        policy.setRetainSizeWhenHidden(true);
        setSizePolicy(policy);
        hide();
    }
};
