/*
 * Gives controls the names that a screen reader speaks, as plain text without mnemonic marks and
 * colons. giveSpokenName sets a caption that is known; giveSpokenNames goes through a window and
 * finds names for controls that can take the focus and have none yet, climbing from the control
 * through its parents until words beside it, a group, a tab or a window title turn up.
 */
#include "controls/captions/spoken_names.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QComboBox>
#include <QGroupBox>
#include <QLabel>
#include <QRadioButton>
#include <QTabWidget>
#include <QVariant>

static QString spoken(QString caption) {
    // "&&" stands for a real ampersand and is parked as \x1f while the mnemonic marks go: "Save &&
    // &Close:" ends as "Save & Close".
    caption.replace("&&", "\x1f").remove(u'&').replace(u'\x1f', u'&');
    return caption.remove(u':').simplified();
}

static bool isStop(const QWidget* widget) { return widget->focusPolicy() & Qt::TabFocus; }

void giveSpokenName(QWidget& edit, const QString& caption) {
    edit.setAccessibleName(spoken(caption));
    for (QWidget* part : edit.findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
        if (isStop(part)) part->setAccessibleName(edit.accessibleName());
}

// The words that stand before it in its row, or the choice that it belongs to.
static QString wordsBefore(const QWidget* widget, bool isList) {
    QString words;
    // Children come in the order in which they were added, not by their position. With label From,
    // an edit, label To and a second edit, the second gets To, since the first edit has cleared
    // From.
    for (const QObject* sibling : widget->parentWidget()->children()) {
        if (sibling == widget) return words;
        if (const auto* label = qobject_cast<const QLabel*>(sibling))
            words = label->text();
        else if (const auto* choice = qobject_cast<const QRadioButton*>(sibling); choice && !isList)
            words = choice->text();
        else if (const auto* other = qobject_cast<const QWidget*>(sibling); other && isStop(other))
            words.clear();
    }
    return {};
}

static QString tabOf(const QWidget* page) {
    const QWidget* pages = page->parentWidget();
    // A QTabWidget keeps its pages in a stack of its own, so it is the grandparent of a page.
    const auto* tabs = pages ? qobject_cast<const QTabWidget*>(pages->parentWidget()) : nullptr;
    return tabs ? tabs->tabText(tabs->indexOf(page)) : QString();
}

static QString nameOf(const QWidget* stop) {
    const bool isList = qobject_cast<const QAbstractItemView*>(stop);
    if (!stop->toolTip().isEmpty() && !qobject_cast<const QComboBox*>(stop)) return stop->toolTip(); // a combo's tells its choice
    for (const QWidget* at = stop; at; at = at->parentWidget()) {
        if (at->isWindow() || !at->windowTitle().isEmpty()) return at->windowTitle(); // a tab may hold a whole form
        QString name = at->property("errorLabel").toString();                         // of a field
        const auto* group = qobject_cast<const QGroupBox*>(at);
        if (name.isEmpty()) name = group ? group->title() : wordsBefore(at, isList);
        if (!spoken(name).isEmpty()) return name;
        if (!spoken(tabOf(at)).isEmpty()) return tabOf(at);
    }
    return {};
}

void giveSpokenNames(QWidget& window) {
    for (QWidget* stop : window.findChildren<QWidget*>()) {
        const auto* button = qobject_cast<QAbstractButton*>(stop);
        const bool mayBeStop = stop->focusPolicy() != Qt::NoFocus; // once it isn't greyed out any more
        if (mayBeStop && stop->accessibleName().isEmpty() && (!button || button->text().isEmpty()))
            stop->setAccessibleName(spoken(nameOf(stop)));
    }
    // Comes after the loop above because it copies the name that the combo may have got there.
    for (auto* caption : window.findChildren<QLabel*>()) // readers ask a combo's caption: its own name is what it shows
        if (qobject_cast<QComboBox*>(caption->buddy()) && caption->text().isEmpty())
            caption->setAccessibleName(caption->buddy()->accessibleName());
}
