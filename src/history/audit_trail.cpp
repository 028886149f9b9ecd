/*
 * Shows who created a record and when, when it was last modified, and the list of its audit
 * entries. LoadAuditTrailForm opens the form by context and record, and each refresh renews the
 * sentence and the grid together. The context "ZM" takes a path of its own: its creation data are
 * worked out from ZMAuditTrail, and its grid uses another procedure that needs the key alone.
 */
#include "history/audit_trail.h"

#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"

#include <QAction>
#include <QLabel>

namespace {

bool isMatch(const QString& context) { return context == "ZM"; }

CreationData creationOf(const QString& context, const QString& key) {
    if (!isMatch(context)) return ReadCreationData(context, key);
    // Entries whose action contains "create" give the user and the date of creation, the others
    // the last change. MAX works on the dates before they are converted, for as text in style 101,
    // month first, 12/01/2023 would beat 01/15/2024. Without a GROUP BY the query returns one row
    // even if there are no entries, so row 0 can be read.
    const ResultSet match =
        db1.Query(QString("SELECT MAX(CASE WHEN Action_Performed LIKE '%create%' THEN Change_User END), "
                          "CONVERT(VARCHAR(15), MAX(CASE WHEN Action_Performed LIKE '%create%' THEN Change_DateTime END), 101), "
                          "CONVERT(VARCHAR(15), MAX(CASE WHEN Action_Performed NOT LIKE '%create%' THEN Change_DateTime END), 101) "
                          "FROM ZMAuditTrail WHERE ZentraMATCHKey = ") +
                  QuotedStr(key));
    return {match.value(0, 0), match.value(0, 1), match.value(0, 2)};
}

QString summary(const QString& context, const QString& key) {
    static const QHash<QString, QString> records{{"EM", "Employee master record"},
                                                 {"CM", "Customer master record"},
                                                 {"BP", "Customer master record"},
                                                 {"DV", "Division master record"},
                                                 {"CT", "Contact master record"},
                                                 {"CR", "Call Report record"},
                                                 {"OM", "Order master record"},
                                                 {"OA", "Assignment record"},
                                                 {"PM", "Assignment record"},
                                                 {"PS", "Assignment record"},
                                                 {"PR", "Payroll Tax Group Audit Trail"},
                                                 {"DP", "Department Audit Trail"},
                                                 {"ZM", "ZentraMATCH Audit Trail"}};
    const CreationData creation = creationOf(context, key);
    // A context missing from the table reads simply "Record was created on ...". An empty
    // modification date is what makes a record count as never modified.
    return records.value(context, "Record") + QString(" was created on %1 by %2. ").arg(creation.created, creation.user) +
           (creation.modified.isEmpty() ? "Record has never been modified." : QString("Record was modified on ") + creation.modified);
}

class TfrmAuditTrail : public TBaseViewGridForm {
public:
    TfrmAuditTrail(const QString& context, const QString& key) : TBaseViewGridForm("HT01"), context_(context) { FContextID = key; }
    // Has to be the same text that LoadAuditTrailForm gives ShowScreen as the key: the context,
    // then the record.
    QString Key() const override { return context_ + FContextID; }

private:
    QLabel& lblAudit = widget("lblAudit", new QLabel);

    void FormCreate() override {
        viewGridSQL().SetQORSQLProcedure(isMatch(context_) ? "GRID_vwZentraMATCHAudit" : "GRID_vwHistorySystem");
        // The general procedure takes context and key, as in 'OM','1001'; the one for "ZM" takes
        // just the key.
        viewGridSQL().SetQORSQLParameters(isMatch(context_) ? QuotedStr(FContextID) : QuotedStr(context_) + u',' + QuotedStr(FContextID));
        // The captions must be those of entries in the base's menu, because the item found is used
        // at once.
        for (const char* other : {"Select", "Refresh", "Print Grid"}) menu().MenuItemByCaption(QLatin1String(other))->setVisible(false);
    }

    void FormShow() override { mnuRefreshClick(); }

    // Also does the first fill, called from FormShow, so the sentence, the rows and the count come
    // from one place.
    void mnuRefreshClick() override {
        lblAudit.setText(summary(context_, FContextID));
        viewGridSQL().RefreshSQL();
        ShowCount("audit entry displayed", "audit entries displayed", "No audit entries");
        viewGridSQL().setFocus();
    }
    void mnuSelectClick() override {} // there is nothing to open

    QString context_;
};

} // namespace

void LoadAuditTrailForm(const Opening& record) {
    // Upper case is needed because the test for "ZM" and the look-up of the record's name both
    // heed case. It also gives "om" and "OM" the same screen key.
    const QString context = record.context.toUpper();
    ShowScreen<TfrmAuditTrail>(context + record.owner, context, record.owner);
}
