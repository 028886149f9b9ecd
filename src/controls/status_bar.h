#pragma once

#include <QStatusBar>

class QLabel;

// What the focused field says about itself, and which lock keys are on.
class TQORStatusBar : public QStatusBar {
    Q_OBJECT

public:
    explicit TQORStatusBar(QWidget* parent = nullptr);

    void CheckKeyToggle();

protected:
    void showEvent(QShowEvent* event) override;
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    QLabel *caps_, *num_, *scroll_;
};
