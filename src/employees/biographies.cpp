/*
 * Lists employees with two ticks each, for publishing the biography and the picture, and writes
 * the changed ticks to the Biography table. Each tick has a "Publish" cell that the user changes
 * and a "Stored" cell with the last known value; a row counts as changed while the two differ.
 * Saving, closing and searching for another name all rely on that comparison, so no separate list
 * of edits is kept.
 */
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/record_facts.h"
#include "employees/row_actions.h"
#include "screens/lists/lookup_list.h"
#include "screens/records/record_changes.h"

#include <QKeyEvent>

namespace {

const QString listID = "EM22";
constexpr LookupKind kind{.screen = "EM22",
                          .caption = "Employee Biographies and Pictures",
                          .procedure = "GRID_LOOKUP_BIO",
                          .record = "EM01",
                          .kind = TQORContext::Employee,
                          .found = {"employee matched your search", "employees matched your search"},
                          .label = "&Name",
                          .asksBeforeAll = false};

// Whose biography and picture may be published: it is ticked in the list, and stored with F9.
class TfrmEmpBioLookUp : public TvwL {
public:
    TfrmEmpBioLookUp() : TvwL(kind, {.screen = listID}) {}

private:
    void FormCreate() override {
        // The column is hidden, not removed, when pictures are switched off.
        viewGridSQL().SetColumnHidden("Picture", !db1.Config(Key::PictureOn));
        menu().addItem("Save", [this] { store(); });
    }

    void fillRowMenu(QMenu& offers) override {
        TvwL::fillRowMenu(offers);
        // Row 0 means that no row is selected; then there is no status or payroll history to judge
        // by.
        if (viewGridSQL().GetRow()) GreyEmployeeActions(offers, viewGridSQL().CellText("Status"), EmployeeHasPayrollHistory(RowKey()));
    }

    // What he has ticked or unticked, for an UPDATE. The other tick may be a colleague's.
    QString changes(int row) const {
        QStringList settings;
        for (const auto& [what, column] : {std::pair{"Biography", "OkToPublishBio"}, {"Picture", "OkToPublishPicture"}}) {
            const QString now = viewGridSQL().CellText(QString("Publish ") + QLatin1String(what), row);
            // The cells are compared as text, so both must spell a tick the same way. If only the
            // picture tick differs, the result sets OkToPublishPicture alone; if neither does, it
            // is empty, which changedRows takes as unchanged.
            if (now != viewGridSQL().CellText(QString("Stored ") + QLatin1String(what), row))
                settings.append(QLatin1String(column) + " = " + SQLBit(now == u'1'));
        }
        return settings.join(", ");
    }
    QList<int> changedRows() const {
        QList<int> rows;
        // Grid rows count from 1, so the last one is GetRowCount() itself.
        for (int row = 1; row <= viewGridSQL().GetRowCount(); ++row)
            if (!changes(row).isEmpty()) rows.append(row);
        return rows;
    }

    void store() {
        // The rows are collected before anything is written, and the same list serves the updates
        // and the work after the commit.
        const QList<int> rows = changedRows();
        Transaction transaction;
        for (const int row : rows)
            db1.Execute(QString("UPDATE Biography SET %1 WHERE EMPLOYEE_ID = %2").arg(changes(row), QuotedStr(RowKey(row))));
        transaction.commit();
        // Only after the commit do the Stored cells take over the new values. If an UPDATE throws,
        // they are still the old ones and the rows go on counting as changed.
        for (const int row : rows) {
            recordChanges.Tell("EmployeeMaster", RowKey(row), this);
            for (const char* caption : {"Biography", "Picture"})
                viewGridSQL().SetCellText(QString("Stored ") + QLatin1String(caption),
                                          viewGridSQL().CellText(QString("Publish ") + QLatin1String(caption), row), row);
        }
    }

    bool FormKeyDown(QKeyEvent& key) override {
        if (key.keyCombination() != QKeyCombination(Qt::Key_F9)) return TvwL::FormKeyDown(key);
        // Storing comes before closing, so that FormCloseQuery finds no changed rows and doesn't
        // ask. F9 with a modifier key goes to the base class.
        if (MaySave()) store();
        close();
        return true;
    }

    bool mayLeaveRows() {
        // Someone who may not save isn't asked, and his ticks are dropped. Only Cancel keeps him
        // here.
        if (!changedRows().isEmpty() && MaySave()) switch (Message5185()) {
            case SaveAnswer::Cancel: return false;
            case SaveAnswer::Yes: store(); break;
            case SaveAnswer::No: break;
            }
        return true;
    }
    bool FormCloseQuery() override { return mayLeaveRows() && TvwL::FormCloseQuery(); }

    // Others take the place of the ticked ones; the same ones keep their ticks.
    void search(bool askBeforeAll) override {
        const QString name = find().text().trimmed();
        // On Cancel searched_ keeps the old name, so the next attempt asks again. It starts out
        // empty, which equals an empty search text.
        if (name != searched_ && !mayLeaveRows()) return;
        searched_ = name;
        TvwL::search(askBeforeAll);
    }

    void EnableDisable() override {
        TvwL::EnableDisable();
        menu().Enable("Save", MaySave() && viewGridSQL().GetRowCount());
    }

    QString searched_;
};

} // namespace

void RegisterBiographies() {
    RegisterOpener(listID, [](const Opening&) { ShowScreen<TfrmEmpBioLookUp>(listID); });
}
