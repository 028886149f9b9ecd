#include "matching/advanced_criteria.h"

#include "controls/memo.h"
#include "controls/side_menu.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "screens/list_form.h"
#include "screens/wait_cursor.h"
#include "terms/criteria/criterion_editor.h"

#include <QAction>
#include <QGroupBox>
#include <QKeyEvent>
#include <QStatusBar>

namespace {

// They are edited in a copy, which the server takes over as a whole.
class TfrmZMAdvancedOptions : public TBaseViewGridForm {
public:
    TfrmZMAdvancedOptions(const MatchBuild& match, const QStringList& quickCriteria)
        : TBaseViewGridForm("ZM07"), match_(match) {
        memoQuickCriteria.Load(quickCriteria.join('\n'));
    }

private:
    QGroupBox& quick = group("Quick Criteria");
    TQORxMemo& memoQuickCriteria = field<TQORxMemo>("memoQuickCriteria", "").readOnly().notSaved().lines(5).wide();
    QGroupBox& advanced = group("Advanced Criteria");
    enum { WeeklyHours = 172, AvailabilityPercentage = 266, CustomSchedule = 281 };
    const MatchBuild match_;
    QList<SearchColumn> columns_;

    QString thisMatch() const { return "ZentraMATCHKey = " + QuotedStr(match_.match); }
    QString thisRow() const {
        return thisMatch() + " AND Column_ID = " + viewGridSQL().CellText("Column Key") +
               " AND Sequence = " + viewGridSQL().CellText("Sequence");
    }

    void FormCreate() override {
        TBaseViewGridForm::FormCreate();
        for (const char* unused : {"Select", "Refresh"}) menu().MenuItemByCaption(unused)->setVisible(false);
        menu().insertAfter("Close", "Delete All Criteria", [this] { deleteAll(); });
        menu().insertAfter("Close", "Delete Criteria", [this] { deleteRow(); });
        menu().insertAfter("Close", "Edit Criteria", [this] { edit(false); });
        menu().insertAfter("Close", "Add Criteria", [this] { edit(true); });
        menu().insertAfter("Close", "Save", [this] { save(); });

        columns_ =
            OfferedColumns(searchedEmployees, QString("EXECUTE QORZM_ZMCOLUMN_SELECT %1, %2")
                                                  .arg(QuotedStr(match_.order), SQLBit(db1.Config(Key::HideDOT))));
        const bool hasDays = db1.DoesTableRowExist("ORDER_SCHEDULE", "Order_ID = " + QuotedStr(match_.order));
        columns_.removeIf([&](const SearchColumn& column) { // nobody can enter a schedule of his own yet
            return column.key == CustomSchedule || (column.key == AvailabilityPercentage && !hasDays);
        });
        db1.Execute("EXECUTE InitializeCriteriaWorkTable " + QuotedStr(match_.match));
        viewGridSQL().SetQORSQLProcedure("GRID_vwCriteriaAdvanced");
        viewGridSQL().SetQORSQLParameters(QuotedStr(match_.match));
        viewGridSQL().SaveCurrentRow({"Sequence"});
        viewGridSQL().SetColumnCaption("Condition Text", "Condition");
        viewGridSQL().SetEmptyText("Add Criteria asks for more than the quick criteria do");
        search();
    }

    void search() {
        TQORGridSQL& grid = viewGridSQL();
        grid.RefreshSQL();
        for (int row = 1; row <= grid.GetRowCount(); ++row) {
            const QString kind = grid.CellText("Kind", row).toUpper(), condition = grid.CellText("Condition", row);
            const bool isCombined = kind.startsWith("COMBO-");
            grid.SetCellText("Condition Text", isCombined ? "Combination" : KindOf(kind).ConditionText(condition),
                             row);
            if (!isCombined)
                grid.SetCellText(
                    "Value", KindOf(kind).ValueText(grid.CellText("Value", row), grid.CellText("Lookup", row)), row);
            for (const SearchColumn& column : columns_)
                if (QString::number(column.key) == grid.CellText("Column Key", row))
                    grid.SetCellText("Criterion", column.label, row);
        }
        const int rows = grid.GetRowCount();
        status().showMessage(QString("%1 advanced %2 on file").arg(rows).arg(rows == 1 ? "criterion" : "criteria"));
        EnableDisable();
    }

    void edit(bool add) {
        CriterionQuestion question{.screen = "ZM08", .columns = columns_};
        const QString highest =
            db1.ExecuteCommand("SELECT MAX(Group_Number) FROM WORK_ZMCriteriaAdvance WHERE " + thisMatch());
        question.groups = QORStrToInt(highest);
        if (add) {
            const QString hours = db1.ExecuteCommand(
                "SELECT Schedule_Weekly_Hours FROM OrderMaster WHERE Order_ID = " + QuotedStr(match_.order));
            question.proposals = {
                {WeeklyHours, hours.isEmpty() ? "40" : hours}, {126, match_.customer}, {315, match_.customer}};
        } else {
            const TQORGridSQL& grid = viewGridSQL();
            if (grid.GetRow() < 1) return;
            const ResultSet now =
                db1.Query("SELECT Column_ID, Group_Number, Condition, DataValue FROM WORK_ZMCriteriaAdvance WHERE " +
                          thisRow());
            question.now = Criterion{QORStrToInt(now.value(0, 0)), QORStrToInt(now.value(0, 1)), now.value(0, 2),
                                     now.value(0, 3)};
        }
        question.store = [&](const SearchColumn& column, const Criterion& criterion) {
            const QString special = SQLBit(OnlyServerJudges(column, criterion));
            const QString group = QString::number(criterion.group), condition = QuotedStr(criterion.condition),
                          value = QuotedStr(criterion.value);
            if (add)
                db1.Execute(QString("INSERT INTO WORK_ZMCriteriaAdvance (ZentraMATCHKey, Bitmap, Sequence, "
                                    "Column_ID, Group_Number, Condition, DataValue, IsSpecialCriteria) "
                                    "SELECT %1, 1031, ISNULL(MAX(Sequence), 0) + 1, %2, %3, %4, %5, %6 FROM "
                                    "WORK_ZMCriteriaAdvance WHERE ZentraMATCHKey = %1")
                                .arg(QuotedStr(match_.match))
                                .arg(column.key)
                                .arg(group, condition, value, special));
            else
                db1.Execute(QString("UPDATE WORK_ZMCriteriaAdvance SET Group_Number = %1, Condition = %2, DataValue "
                                    "= %3, IsSpecialCriteria = %4, "
                                    "Bitmap = CASE Bitmap WHEN 1031 THEN 1031 ELSE 1030 END WHERE ")
                                .arg(group, condition, value, special) +
                            thisRow());
        };
        if (AskCriterion(question)) search();
    }

    void deleteRow() {
        if (!isYes("Delete this criterion ?\r", Answer::Yes)) return;
        db1.Execute("DELETE FROM WORK_ZMCriteriaAdvance WHERE " + thisRow());
        search();
    }
    void deleteAll() {
        if (!isYes("Delete all advanced criteria ?\r", Answer::No)) return;
        db1.Execute("DELETE FROM WORK_ZMCriteriaAdvance WHERE " + thisMatch());
        search();
    }

    // A group of one is no choice. False: he wants to see to it himself.
    bool groupsAreChoices() {
        for (int group = 1; group <= 3; ++group) {
            const QString inGroup = thisMatch() + " AND Group_Number = " + QString::number(group);
            if (db1.ExecuteCommand("SELECT COUNT(*) FROM WORK_ZMCriteriaAdvance WHERE " + inGroup) != "1") continue;
            if (!isYes(QString("Group %1 advanced search has only one criterion.\rGroups must contain at least two "
                               "criteria.\rWould you like to mark this criterion as required?\r")
                           .arg(group),
                       Answer::No))
                return false;
            db1.Execute("UPDATE WORK_ZMCriteriaAdvance SET Group_Number = 0 WHERE " + inGroup);
            search();
        }
        return true;
    }

    static bool isYes(const QString& question, Answer preferred) {
        return ask({.text = question,
                    .type = MessageType::Confirmation,
                    .buttons = {Answer::Yes, Answer::No},
                    .preferred = preferred}) == Answer::Yes;
    }

    void save() {
        if (!groupsAreChoices()) return;
        const WaitCursor wait;
        db1.Execute("EXECUTE SaveAdvancedCriteria " + QuotedStr(match_.match));
        setResult(Accepted);
        close();
    }

    void mnuSelectClick() override { // a double click on a row changes it; F3 and F9 save, as the menu does
        edit(false);
    }
    bool FormKeyDown(QKeyEvent& key) override {
        if (key.modifiers() != Qt::NoModifier || (key.key() != Qt::Key_F3 && key.key() != Qt::Key_F9))
            return TBaseViewGridForm::FormKeyDown(key);
        save();
        return true;
    }

    void EnableDisable() override {
        TBaseViewGridForm::EnableDisable();
        for (const char* command : {"Edit Criteria", "Delete Criteria", "Delete All Criteria"})
            if (QAction* item = menu().MenuItemByCaption(command)) item->setEnabled(viewGridSQL().GetRowCount() > 0);
    }
};

} // namespace

bool EditAdvancedCriteria(const MatchBuild& match, const QStringList& quickCriteria) {
    return g_wq.NewWindow() >= 0 && TfrmZMAdvancedOptions(match, quickCriteria).ShowModal() == QDialog::Accepted;
}
