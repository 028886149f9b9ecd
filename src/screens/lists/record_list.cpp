/*
 * Keeps a grid on a page filled without querying for it while it is hidden. Refresh only marks a
 * hidden list as stale; the event filter on the grid runs it again when the grid is shown. After a
 * query the count goes into the status line and the text for an empty grid is renewed.
 */
#include "screens/lists/record_list.h"

#include "controls/form/form_fields.h"
#include "core/handler.h"
#include "core/sql.h"

#include <QCoreApplication>
#include <QStatusTipEvent>

RecordList::RecordList(FormFields& form, const char* name, const char* procedure, const Words& words, std::function<QString()> owner)
    : FormPart(form), grid(form.widget(name, new TQORGridSQL(procedure))), words_(words), owner_(std::move(owner)) {
    grid.installEventFilter(this);
    grid.SetEmptyText(QString("No %1 %2").arg(words_.one, words_.where));
}

void RecordList::Loaded(const QString& key) {
    record_ = key;
    Refresh();
}

void RecordList::Refresh() {
    stale_ = !grid.isVisible();
    const QString owner = owner_ ? owner_() : record_;
    if (stale_ || owner.isEmpty()) return;
    grid.RefreshSQL(QuotedStr(owner));
    const int count = grid.GetRowCount();
    const QString where = words_.where + Elsewhere();
    grid.SetEmptyText(QString("No %1 %2").arg(words_.one, where));
    tell(QString("%1 %2 %3").arg(count).arg(count == 1 ? words_.one : words_.several, where));
}

// The event climbs from the grid to the window's status bar; an empty text clears it.
void RecordList::tell(const QString& status) {
    QStatusTipEvent tip(status);
    QCoreApplication::sendEvent(&grid, &tip);
}

bool RecordList::eventFilter(QObject*, QEvent* event) {
    if (event->spontaneous()) return false; // the whole window comes and goes
    if (event->type() == QEvent::Show && stale_) runHandler([this] { Refresh(); });
    if (event->type() == QEvent::Hide) { // others may change it until it is seen again
        stale_ = true;
        tell({});
    }
    return false;
}
