#pragma once

#include "controls/widgets/late_label.h"

#include <QWidget>

class QPushButton;

// How a billing profile stands with its invoices, and the way to its summary, or to that of its whole customer.
class ReceivableLine : public QWidget {
    Q_OBJECT

public:
    explicit ReceivableLine(QWidget* parent = nullptr);
    void Show(const QString& billingProfile, const QString& customer = {});

private:
    QString profile_, customer_;
    LateLabel* summary_;
    QPushButton* open_;
};
