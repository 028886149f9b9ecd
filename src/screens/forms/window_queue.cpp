/*
 * Keeps the table of open screens and brings them forward, aside or to a close. AddForm and
 * NilForm fill and free the slots; aside_ marks listed screens that are hidden, which forms()
 * leaves out but Find and IndexOfObject still see, so a record put aside is found again and
 * ShowForm can bring it back.
 */
#include "screens/forms/window_queue.h"

#include "platform/window_in_front.h"
#include "screens/forms/form.h"

#include <QStackedWidget>
#include <QTabWidget>
#include <malloc.h>

TWindowQueue g_wq;

int TWindowQueue::NewWindow() const {
    for (int slot = 1; slot <= MaxWindows; ++slot)
        if (!forms_[slot]) return slot;
    return -1;
}

// Adding a screen twice returns the slot it has.
int TWindowQueue::AddForm(TBForm* form) {
    int slot = IndexOfObject(form);
    if (slot > 0) return slot;
    slot = NewWindow();
    if (slot < 0) return slot;
    forms_[slot] = form;
    Q_EMIT changed();
    return slot;
}

void TWindowQueue::NilForm(TBForm* form) {
    const int slot = IndexOfObject(form);
    if (slot < 0) return;
    forms_[slot] = nullptr;
    aside_.remove(form);
    // Each closing starts the two seconds anew, so a series of them leads to one timerEvent after
    // the last.
    closed_.start(2000, this);
    Q_EMIT changed();
}

// Many closed screens leave hundreds of megabytes, which the C library would keep for the next ones.
void TWindowQueue::timerEvent(QTimerEvent*) {
    // A QBasicTimer repeats until it is stopped.
    closed_.stop();
    malloc_trim(0);
}

int TWindowQueue::IndexOfObject(const TBForm* form) const {
    for (int slot = 1; slot <= MaxWindows; ++slot)
        if (form && forms_[slot] == form) return slot;
    return -1;
}

QList<TBForm*> TWindowQueue::forms() const {
    QList<TBForm*> open;
    for (TBForm* form : forms_)
        if (form && !aside_.contains(form)) open.append(form);
    return open;
}

void TWindowQueue::MinimizeForm(TBForm* form) {
    const bool staysInSight = form->IsDocked() || form->windowFlags() & Qt::WindowStaysOnTopHint;
    if (!staysInSight) form->showMinimized();
}

bool TWindowQueue::CloseForm(TBForm* form) {
    if (!form->isVisible()) ShowForm(form); // Qt closes a window out of sight without asking it
    return form->close();
}

void TWindowQueue::HideForm(TBForm* form) {
    form->hide();
    // Only listed screens go into aside_, since NilForm removes no others from it and a dead
    // pointer would remain.
    if (IndexOfObject(form) < 0) return;
    aside_.insert(form);
    Q_EMIT changed();
}

TBForm* TWindowQueue::CurrentForm() const { return qobject_cast<TBForm*>(windowInFront()); }

void TWindowQueue::ShowForm(TBForm* form) {
    if (IndexOfObject(form) < 0) return;
    if (aside_.remove(form)) Q_EMIT changed();
    // Climbs from the screen to its window and turns every stack on the way to the page that holds
    // it. A QTabWidget keeps its pages in a stack of its own and must be asked itself, or its tab
    // bar wouldn't follow.
    for (QWidget *page = form, *parent = form->parentWidget(); parent && !page->isWindow();
         page = parent, parent = parent->parentWidget()) {
        auto* stack = qobject_cast<QStackedWidget*>(parent);
        if (!stack) continue;
        if (auto* tabs = qobject_cast<QTabWidget*>(stack->parentWidget()))
            tabs->setCurrentWidget(page);
        else
            stack->setCurrentWidget(page);
    }
    if (form->isMinimized()) form->setWindowState(form->windowState() & ~Qt::WindowMinimized);
    // Showing the window doesn't bring back a child that was hidden by itself, as HideForm does.
    if (form->IsDocked()) form->show();
    form->window()->show();
    if (windowInFront() != form->window()) form->window()->raise();                       // Xfce takes it for the wish to be active
    if (form->IsDocked()) (form->focusWidget() ? form->focusWidget() : form)->setFocus(); // and not what was used on another page
}
