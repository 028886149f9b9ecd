#pragma once

#include <QStatusBar>

class QLabel;

// What the focused field says about itself, else what the window has to say; and which lock keys are on.
class TQORStatusBar : public QStatusBar {
public:
    explicit TQORStatusBar(QWidget* parent = nullptr);

    void CheckKeyToggle();

protected:
    void showEvent(QShowEvent* event) override;
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    QLabel *caps_, *num_, *scroll_;
    QString message_, hint_; // of the window and of the field
};
