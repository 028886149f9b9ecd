/*
 * Lock key states and hints reach the bar through an event filter on its window, which is
 * installed when the bar is shown. Key releases and window activation read the lock keys anew.
 * Status tips replace the window's message until an empty tip brings it back.
 */
#include "controls/widgets/status_bar.h"

#include "platform/desktop.h"

#include <QEvent>
#include <QLabel>
#include <QStatusTipEvent>

TQORStatusBar::TQORStatusBar(QWidget* parent) : QStatusBar(parent), caps_(new QLabel), num_(new QLabel), scroll_(new QLabel) {
    for (QLabel* label : {caps_, num_, scroll_}) {
        label->setMinimumWidth(36);
        addPermanentWidget(label);
    }
}

void TQORStatusBar::CheckKeyToggle() {
    const LockKeys keys = lockKeys();
    caps_->setText(keys.caps ? "CAPS" : QString());
    num_->setText(keys.num ? "NUM" : QString());
    scroll_->setText(keys.scroll ? "SCRL" : QString());
}

void TQORStatusBar::showEvent(QShowEvent* event) {
    QStatusBar::showEvent(event);
    // Qt keeps one entry per filter object, so showing the bar again doesn't double it.
    window()->installEventFilter(this);
    CheckKeyToggle();
}

bool TQORStatusBar::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::KeyRelease || event->type() == QEvent::WindowActivate) CheckKeyToggle();
    if (event->type() != QEvent::StatusTip) return false;
    // Going from one field to the next, the bar still shows the old hint, which mustn't be saved
    // as the window's message.
    if (hint_.isEmpty() || currentMessage() != hint_) message_ = currentMessage();
    hint_ = static_cast<QStatusTipEvent*>(event)->tip();
    showMessage(hint_.isEmpty() ? message_ : hint_);
    return true;
}
