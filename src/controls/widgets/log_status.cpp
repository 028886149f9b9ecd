/*
 * Builds a small framed window of fixed size with a line of text and a bar. SetStatus says what is
 * being done; for work that can be measured, InitializeGauge takes the total before SetProgress
 * reports against it. Both reports end in repaintDuringWork, as the event loop may get no turn
 * while the caller works.
 */
#include "controls/widgets/log_status.h"

#include "controls/house_style.h"
#include "core/constants.h"
#include "core/files.h"
#include "database/during_work.h"

#include <QLabel>
#include <QProgressBar>
#include <QVBoxLayout>

Tfrmlogstatus::Tfrmlogstatus(QWidget* parent) : QWidget(parent, Qt::SplashScreen) {
    setObjectName("frmlogstatus");
    setAttribute(Qt::WA_StyledBackground);
    // The selector names this window, so the labels inside don't get the border too.
    setStyleSheet(QString("#frmlogstatus { background: white; border: 1px solid %1; border-top: 4px solid %2; }")
                      .arg(house::line.name(), house::blue.name()));
    auto* name = new QLabel(gCalvaneWorkstationName);
    name->setStyleSheet(QString("font-size: 22px; color: %1").arg(house::blue.name()));
    auto* notice = new QLabel("Build " + gCalvaneBuild + ", " + QString::number(ApplicationDate().year()));
    notice->setStyleSheet(QString("color: %1").arg(house::quiet.name()));
    lblStatus = new QLabel;
    lblStatus->setWordWrap(true);
    lblStatus->setMinimumHeight(36);
    lblStatus->setAlignment(Qt::AlignLeft | Qt::AlignBottom);
    Gauge = new QProgressBar;
    Gauge->setRange(0, 1000); // finer than percent, so that long work is seen to move
    Gauge->setFormat("%p%");
    QSizePolicy keepsItsPlace = Gauge->sizePolicy();
    // The hidden bar keeps its room, so the text above doesn't jump when it appears.
    keepsItsPlace.setRetainSizeWhenHidden(true);
    Gauge->setSizePolicy(keepsItsPlace);
    Gauge->hide();

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(28, 24, 28, 22);
    layout->setSpacing(6);
    layout->addWidget(name);
    layout->addWidget(notice);
    layout->addStretch();
    layout->addWidget(lblStatus);
    layout->addWidget(Gauge);
    setFixedSize(420, 210);
}

void Tfrmlogstatus::SetStatus(const QString& text) {
    lblStatus->setText(text);
    if (!text.contains("Download")) raise();
    repaintDuringWork();
}

void Tfrmlogstatus::InitializeGauge(double maximum) {
    // Zero would spoil the division in SetProgress.
    maximum_ = maximum > 0 ? maximum : 1;
    Gauge->setValue(0);
    Gauge->show();
}

void Tfrmlogstatus::SetProgress(double value) {
    // 30 of 120 gives 250 of 1000, shown as 25%; a value beyond the maximum stays at 1000.
    Gauge->setValue(qBound(0, qRound(value / maximum_ * 1000), 1000));
    repaintDuringWork();
}
