/*
 * Asks for one date in a modal dialog built for each call. The month view holds the choice; the
 * buttons, F9 and a double click merely accept or reject, and the date is read from the view once
 * the dialog has been accepted.
 */
#include "controls/dates/calendar_dialog.h"

#include "controls/widgets/month_view.h"

#include <QDialog>
#include <QKeyEvent>
#include <QPushButton>
#include <QShortcut>
#include <QVBoxLayout>

QDate pickDate(QWidget* parent, const QDate& start) {
    QDialog dialog(parent ? parent->window() : nullptr);
    dialog.setObjectName("frmCalendar");
    dialog.setWindowTitle("Select Date");
    auto* layout = new QVBoxLayout(&dialog);
    auto* month = new MonthView(&dialog);
    month->setSelectedDate(start.isValid() ? start : QDate::currentDate());
    month->setVerticalHeaderFormat(QCalendarWidget::ISOWeekNumbers);
    layout->addWidget(month);

    auto* buttons = new QHBoxLayout;
    auto* today = new QPushButton("&Today");
    auto* ok = new QPushButton("&OK");
    auto* cancel = new QPushButton("&Cancel");
    buttons->addWidget(today);
    buttons->addStretch();
    buttons->addWidget(ok);
    buttons->addWidget(cancel);
    layout->addLayout(buttons);
    ok->setDefault(true);

    // Today selects the date without closing; with the focus on OK, the next key press can confirm
    // it.
    QObject::connect(today, &QPushButton::clicked, month, [month, ok] {
        month->setSelectedDate(QDate::currentDate());
        ok->setFocus();
    });
    QObject::connect(ok, &QPushButton::clicked, &dialog, &QDialog::accept);
    QObject::connect(cancel, &QPushButton::clicked, &dialog, &QDialog::reject);
    QObject::connect(month, &QCalendarWidget::activated, &dialog, &QDialog::accept); // double click or Enter
    new QShortcut(Qt::Key_F9, &dialog, &dialog, &QDialog::accept);
    month->setFocus();
    // The view belongs to the dialog on the stack, so its date is copied out before the dialog is
    // destroyed.
    return dialog.exec() == QDialog::Accepted ? month->selectedDate() : QDate();
}
