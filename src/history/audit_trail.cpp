#include "history/audit_trail.h"

#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"

#include <QAction>
#include <QLabel>

namespace {

bool isMatch(const QString& context) { return context == QLatin1String("ZM"); }

CreationData creationOf(const QString& context, const QString& key) {
    if (!isMatch(context)) return ReadCreationData(context, key);
    const ResultSet match =
        db1.Query(QStringLiteral("SELECT MAX(CASE WHEN Action_Performed LIKE '%create%' THEN Change_User END), "
                                 "CONVERT(VARCHAR(15), MAX(CASE WHEN Action_Performed LIKE '%create%' THEN Change_DateTime END), 101), "
                                 "CONVERT(VARCHAR(15), MAX(CASE WHEN Action_Performed NOT LIKE '%create%' THEN Change_DateTime END), 101) "
                                 "FROM ZMAuditTrail WHERE ZentraMATCHKey = ") +
                  QuotedStr(key));
    return {match.value(0, 0), match.value(0, 1), match.value(0, 2)};
}

QString summary(const QString& context, const QString& key) {
    static const QHash<QString, QString> records{{QStringLiteral("EM"), QStringLiteral("Employee master record")},
                                                 {QStringLiteral("CM"), QStringLiteral("Customer master record")},
                                                 {QStringLiteral("BP"), QStringLiteral("Customer master record")},
                                                 {QStringLiteral("DV"), QStringLiteral("Division master record")},
                                                 {QStringLiteral("CT"), QStringLiteral("Contact master record")},
                                                 {QStringLiteral("CR"), QStringLiteral("Call Report record")},
                                                 {QStringLiteral("OM"), QStringLiteral("Order master record")},
                                                 {QStringLiteral("OA"), QStringLiteral("Assignment record")},
                                                 {QStringLiteral("PM"), QStringLiteral("Assignment record")},
                                                 {QStringLiteral("PS"), QStringLiteral("Assignment record")},
                                                 {QStringLiteral("PR"), QStringLiteral("Payroll Tax Group Audit Trail")},
                                                 {QStringLiteral("DP"), QStringLiteral("Department Audit Trail")},
                                                 {QStringLiteral("ZM"), QStringLiteral("ZentraMATCH Audit Trail")}};
    const CreationData creation = creationOf(context, key);
    return records.value(context, QStringLiteral("Record")) +
           QStringLiteral(" was created on %1 by %2. ").arg(creation.created, creation.user) +
           (creation.modified.isEmpty() ? QStringLiteral("Record has never been modified.")
                                        : QStringLiteral("Record was modified on ") + creation.modified);
}

class TfrmAuditTrail : public TBaseViewGridForm {
public:
    TfrmAuditTrail(const QString& context, const QString& key) : TBaseViewGridForm("HT01"), context_(context) { FContextID = key; }
    QString Key() const override { return context_ + FContextID; }

private:
    QLabel& lblAudit = widget("lblAudit", new QLabel);

    void FormCreate() override {
        TBaseViewGridForm::FormCreate();
        viewGridSQL().SetQORSQLProcedure(isMatch(context_) ? QStringLiteral("GRID_vwZentraMATCHAudit")
                                                           : QStringLiteral("GRID_vwHistorySystem"));
        viewGridSQL().SetQORSQLParameters(isMatch(context_) ? QuotedStr(FContextID) : QuotedStr(context_) + u',' + QuotedStr(FContextID));
        for (const char* other : {"Select", "Refresh", "Print Grid"}) menu().MenuItemByCaption(QLatin1String(other))->setVisible(false);
    }

    void FormShow() override {
        TBaseViewGridForm::FormShow();
        setWindowTitle(QStringLiteral("View Audit Trail"));
        mnuRefreshClick();
    }

    void mnuRefreshClick() override {
        lblAudit.setText(summary(context_, FContextID));
        viewGridSQL().RefreshSQL();
        ShowCount(QStringLiteral("audit entry displayed"), QStringLiteral("audit entries displayed"), QStringLiteral("No audit entries"));
        viewGridSQL().setFocus();
    }
    void mnuSelectClick() override {} // there is nothing to open

    QString context_;
};

} // namespace

void LoadAuditTrailForm(const Opening& record) {
    const QString context = record.context.toUpper();
    ShowScreen<TfrmAuditTrail>(context + record.owner, context, record.owner);
}
