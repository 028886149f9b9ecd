/*
 * Holds the functions that the tables of list kinds point to, run from the menu of a row or the
 * side menu. Some take the selected row through RowKey(), others all ticked rows. Those that write
 * to the database tell recordChanges, with the key, what they changed.
 */
#include "screens/lists/lookup_list.h"

#include "controls/dialogs/code_pickers.h"
#include "controls/fields/lookup_rules.h"
#include "core/messages.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "screens/mailing.h"
#include "screens/records/record_changes.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QInputDialog>
#include <QLineEdit>

// The actions that single kinds of lists have in their table.

static const QString emailAddress = "Email Address", emailTick = "Email ?";

// Without a selected row the key is empty and nothing opens.
void TvwL::openTask(const char* mode) {
    if (const QString task = RowKey(); !task.isEmpty()) openRecord("HT02", task, mode);
}

void TvwL::billingSummary() {
    if (OpenScreen({.screen = "CM08", .owner = RowKey(), .context = "BP"})) ActionDone(false);
}

void TvwL::travelDirections() { OpenScreen({.screen = "ROUTEMAP", .owner = RowKey(), .context = ContextLetters(kind_.kind)}); }

// --- Of all rows that are ticked

bool TvwL::anyAddress() const {
    // Rows count from 1, so the search runs down from the last one and ends at 0 if no row has an
    // address or the grid is empty.
    int row = viewGridSQL().GetRowCount();
    while (row > 0 && viewGridSQL().CellText(emailAddress, row).isEmpty()) --row;
    return row > 0;
}

void TvwL::emailTicked() {
    // The key is expected in the last column, so a procedure behind such a list must return it
    // there.
    const QString key = viewGridSQL().Layout().columns.last().caption;
    if (!WriteToTicked(viewGridSQL(), emailTick, emailAddress, {.screen = "EMAIL", .context = ContextLetters(kind_.kind)}, key))
        TellNobodyTicked(viewGridSQL(), emailTick, QString("No %1 has been selected").arg(ContextTitle(kind_.kind).toLower()));
}

void TvwL::copyAddress() { QGuiApplication::clipboard()->setText(viewGridSQL().CellText(emailAddress)); }

void TvwL::copyTickedAddresses() { QGuiApplication::clipboard()->setText(viewGridSQL().CheckedValues(emailAddress, emailTick).join(u';')); }

void TvwL::sendTickedToTempBuddy() {
    const QStringList ids = viewGridSQL().CheckedKeys();
    if (ids.isEmpty()) return inform(QString("No %1 has been selected").arg(ContextTitle(kind_.kind).toLower()));
    OpenScreen({.screen = "TEMPBUDDY", .record = ids.join(u';'), .context = ContextLetters(kind_.kind)});
    // Loads the rows anew without the question about showing all of them.
    search(false);
}

// --- The library of matches

void TvwL::rename() {
    QInputDialog box(this);
    box.setWindowTitle("Rename an ZentraMATCH");
    box.setLabelText("Enter a new name for this ZentraMATCH");
    box.setTextValue(viewGridSQL().CellText("Description"));
    if (auto* line = box.findChild<QLineEdit*>()) line->setMaxLength(50); // as many as are stored
    box.resize(420, box.sizeHint().height());
    // Taken before the box opens, so the name goes to the row that was selected then, even if the
    // list moves on meanwhile.
    const QString key = RowKey();
    const bool chosen = box.exec() == QDialog::Accepted;
    // Blanks around the name are cut; a name of blanks alone changes nothing.
    if (const QString name = box.textValue().trimmed(); chosen && !name.isEmpty()) {
        db1.Execute(QString("UPDATE ZentraMATCHSearches SET ZentraMATCHDescription = %1 WHERE ZentraMATCHKey = %2")
                        .arg(QuotedStr(name), QuotedStr(key)));
        recordChanges.Tell("ZentraMATCHSearches", key, this);
    }
}

void TvwL::changeOwner() {
    const QStringList keys = viewGridSQL().CheckedKeys();
    if (keys.isEmpty()) return;
    // Without a code no search changes hands, yet the ticks are cleared and the list is loaded
    // again below.
    const QString owner = CodeOf(pickItem(this, "ZentraMATCH - Change User Owner", lookupItems({.table = "CFG_USERPROFILE"}).texts));
    if (!owner.isEmpty())
        for (const QString& key : keys) {
            // Runs once for each ticked key, and each change is told right after it is stored.
            db1.Execute(QString("EXECUTE QORZM_UPDATE_USER_OWNER NULL, %1, %2").arg(QuotedStr(owner), QuotedStr(key)));
            recordChanges.Tell("ZentraMATCHSearches", key, this);
        }
    viewGridSQL().SetCheckbox({}, false);
    search(false);
    ActionDone(false);
}
