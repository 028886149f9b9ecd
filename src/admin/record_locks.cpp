/*
 * Lists who holds record locks and releases the locks of the holders that are ticked, with one
 * stored procedure call for each. FormShow packs the user and the host into the key of a list
 * entry, and bSaveClick takes that key apart again to fill the procedure's parameters. The
 * procedure reports how many locks it removed, and their sum is shown at the end.
 */
#include "controls/fields/check_list.h"
#include "core/errors.h"
#include "core/messages.h"
#include "database/stored_procedure.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/wait_cursor.h"

#include <QGroupBox>
#include <QStatusBar>

namespace {

// With a telephone number in the configuration the sentence ends in "support at" and the number,
// without one simply in "support."
QString ifItPersists() {
    const QString telephone = db1.ConfigString("Calvane\\System\\SupportTelephone");
    return QString("If this problem persists, please contact Calvane support%1.")
        .arg(telephone.isEmpty() ? QString() : QString(" at ") + telephone);
}

// Locks that stayed behind when a workstation ended badly keep others from their work. Whose connection has ended is
// ticked already; a colleague at work keeps his own unless somebody means him.
class TfrmClearRecordLocks : public TBaseOKCancelForm {
public:
    TfrmClearRecordLocks() : TBaseOKCancelForm("UT01") {
        setWindowTitle("Clear Record Locks");
        addSaveItem("OK");
        resize(640, 320);
    }

private:
    QGroupBox& holdersGroup = group("Clear Records Locked by User");
    TQORCheckListBox& holders = widget("holders", new TQORCheckListBox);

    void FormShow() override {
        const ResultSet rows = db1.Query("EXECUTE RECORD_LOCK_HOLDERS");
        for (int row = 0; row < rows.rowCount(); ++row) {
            const bool isGone = rows.value(row, u"IsGone") == u"1";
            const QString count = rows.value(row, u"Records");
            // The key joins user and host with a line break, so entries of one user on two hosts
            // stay apart.
            holders.Add(QString("%1%2: %3 record%4 since %5")
                            .arg(rows.value(row, u"User_ID"), isGone ? ", no longer connected" : QString(), count,
                                 QLatin1String(count == u"1" ? "" : "s"), rows.value(row, u"Since")),
                        isGone, rows.value(row, u"User_ID") + u'\n' + rows.value(row, u"Host_ID"));
        }
        holders.setFocus();
        status().showMessage(rows.isEmpty() ? "No record is locked" : "Press Space to choose whose records to release");
    }

    void bSaveClick() override {
        const QStringList chosen = holders.CheckedKeys();
        if (chosen.isEmpty()) return inform("Please choose whose records to release.");
        int count = 0;
        try {
            const WaitCursor wait;
            for (const QString& holder : chosen) {
                TStoredProcedure clear("QORWKS_CLIENT_CLEAR_LOCKS");
                clear["User_ID"].SetAsString(holder.section(u'\n', 0, 0));
                // Takes everything after the first line break, the counterpart of the key built in
                // FormShow.
                clear["Host_ID"].SetAsString(holder.section(u'\n', 1));
                clear.Execute();
                count += clear["LockCount"].GetAsInteger();
            }
        } catch (const ESQLError& error) {
            // Returning from here skips the base method, so the window stays open after a failure
            // and no success is announced.
            ask({.text = QString("Problem encountered clearing locks. \r\n%1\r\n\r\nError detail: %2").arg(ifItPersists(), error.text),
                 .type = MessageType::Warning});
            return;
        }
        TBaseOKCancelForm::bSaveClick();
        inform(
            QString("Clear operation complete.\r\n\r\n%1 record %2 been cleared").arg(count).arg(count == 1 ? "lock has" : "locks have"));
    }
};

} // namespace

void RegisterRecordLocks() { RegisterModalScreen<TfrmClearRecordLocks>("RECORDLOCKS"); }
