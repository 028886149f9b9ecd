#pragma once

#include <QWidget>

class QPlainTextEdit;

// All that is known of an employee, one subject at a time.
class QuickView : public QWidget {
    Q_OBJECT

public:
    QuickView();
    void Show(const QString& employee); // in brief

private:
    void show(const char* topic);

    QString employee_;
    QPlainTextEdit* text_;
};
