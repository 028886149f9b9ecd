#pragma once

#include <QWidget>

class QLabel;
class QProgressBar;

// The small window that says what a long piece of work is doing: start-up, login, updates, transfers.
class Tfrmlogstatus : public QWidget {
public:
    explicit Tfrmlogstatus(QWidget* parent = nullptr);

    void SetStatus(const QString& text);  // comes forward, except for the progress of a download
    void InitializeGauge(double maximum); // shows a bar that begins at 0
    void SetProgress(double value);

private:
    QLabel* lblStatus;
    QProgressBar* Gauge;
    double maximum_ = 1;
};
