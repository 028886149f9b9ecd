#include "controls/fields/combo.h"
#include "core/errors.h"
#include "core/messages.h"
#include "core/text.h"
#include "database/stored_procedure.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/wait_cursor.h"

namespace {

const QString everybody = QStringLiteral("(ALL)");

QString ifItPersists() {
    const QString telephone = db1.ConfigString(QStringLiteral("Calvane\\System\\SupportTelephone"));
    return QStringLiteral("If this problem persists, please contact Calvane support%1.")
        .arg(telephone.isEmpty() ? QString() : QStringLiteral(" at ") + telephone);
}

// Locks that stayed behind when a workstation ended badly keep others from their work.
class TfrmClearRecordLocks : public TBaseOKCancelForm {
public:
    TfrmClearRecordLocks() : TBaseOKCancelForm("UT01") {
        setWindowTitle(QStringLiteral("Clear Record Locks"));
        addSaveItem(QStringLiteral("OK"));
    }

private:
    TQORCombo& pdcbUser = field<TQORCombo>("pdcbUser", "Clear Records Locked by User").notSaved().wide();

    void FormShow() override {
        TBaseOKCancelForm::FormShow();
        pdcbUser.SetItems(QStringList{everybody} +
                          db1.Query(QStringLiteral("SELECT DISTINCT user_id FROM CFG_LOCK ORDER BY user_id")).texts());
        pdcbUser.AllowClear = false;
        pdcbUser.SetItemIndex(0);
        pdcbUser.ClearChange();
        pdcbUser.FocusEdit();
    }

    void bSaveClick() override {
        const QString chosen = pdcbUser.GetEditText(), user = chosen == everybody ? QString() : chosen;
        int count = 0;
        try {
            const WaitCursor wait;
            TStoredProcedure clear(QStringLiteral("QORWKS_CLIENT_CLEAR_LOCKS"));
            clear["User_ID"].SetAsString(user);
            clear.Execute();
            count = clear["LockCount"].GetAsInteger();
        } catch (const ESQLError& error) {
            ask({.text =
                     QStringLiteral("Problem encountered clearing locks. \r\n%1\r\n\r\nError detail: %2").arg(ifItPersists(), error.text),
                 .type = MessageType::Warning});
            return;
        }
        TBaseOKCancelForm::bSaveClick();
        inform(QStringLiteral("Clear operation complete.\r\n\r\n%1 record %2 been cleared %3")
                   .arg(count)
                   .arg(count == 1 ? QStringLiteral("lock has") : QStringLiteral("locks have"),
                        user.isEmpty() ? QString() : QStringLiteral(" for ") + user));
    }
};

} // namespace

void RegisterRecordLocks() { RegisterModalScreen<TfrmClearRecordLocks>("RECORDLOCKS"); }
