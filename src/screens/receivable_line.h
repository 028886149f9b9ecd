#pragma once

#include "controls/late_label.h"

#include <QWidget>

class QPushButton;

// How a billing profile stands with its invoices, and the way to its summary.
class ReceivableLine : public QWidget {
    Q_OBJECT

public:
    explicit ReceivableLine(QWidget* parent = nullptr);
    void Show(const QString& billingProfile);

private:
    QString profile_;
    LateLabel* summary_;
    QPushButton* open_;
};
