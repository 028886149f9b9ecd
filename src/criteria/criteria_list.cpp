/*
 * Lists the advanced criteria of one search in a grid, and adds, edits and deletes them in the
 * database table where they are kept. A change goes to that table first, through the derived
 * screen's Store or a statement made here, and ShowCriteria then reads the grid anew. The
 * statements find their rows by kept_.ofSearch, which ThisRow narrows to the current one. The
 * derived screen has to fill columns beforehand, since both the labels in the grid and the choice
 * in the editor come from there.
 */
#include "criteria/criteria_list.h"

#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "core/text.h"
#include "criteria/criterion_editor.h"

#include <QAction>
#include <QKeyEvent>
#include <QStatusBar>
#include <algorithm>

static bool isYes(const QString& question, Answer preferred) {
    return ask({.text = question, .type = MessageType::Confirmation, .buttons = {Answer::Yes, Answer::No}, .preferred = preferred}) ==
           Answer::Yes;
}

// Each command is put directly after Close and pushes the earlier ones down, so they are inserted
// in reverse: the menu reads Save, Add, Edit, Delete, Delete All.
void CriteriaList::FormCreating() {
    TBaseViewGridForm::FormCreating();
    menu().MenuItemByCaption("Select")->setVisible(false);
    menu().insertAfter("Close", "Delete All<br>Criteria", [this] { deleteAll(); });
    menu().insertAfter("Close", "Delete Criteria", [this] { deleteRow(); });
    menu().insertAfter("Close", "Edit Criteria", [this] { Ask(false); });
    menu().insertAfter("Close", "Add Criteria", [this] { Ask(true); });
    menu().insertAfter("Close", "Save", [this] { Save(); });
    viewGridSQL().SetEmptyText("Add Criteria asks for more than the quick criteria do");
}

// Extends the condition of the search with AND, so ofSearch must not hold an OR outside brackets.
// Column and sequence together tell apart two criteria that ask for the same column.
QString CriteriaList::ThisRow() const {
    return kept_.ofSearch + " AND Column_ID = " + viewGridSQL().CellText("Column Key") +
           " AND Sequence = " + viewGridSQL().CellText("Sequence");
}

// The query delivers raw codes, and the loop overwrites them in the grid with readable text. That
// is why the other methods must not take a condition or value from the grid, but read it from the
// table.
void CriteriaList::ShowCriteria() {
    TQORGridSQL& grid = viewGridSQL();
    grid.RefreshSQL();
    const int rows = grid.GetRowCount();
    for (int row = 1; row <= rows; ++row) {
        const QString kind = grid.CellText("Kind", row).toUpper(), condition = grid.CellText("Condition", row);
        const bool isCombined = kind.startsWith("COMBO-");
        grid.SetCellText("Condition Text", isCombined ? "Combination" : KindOf(kind).ConditionText(condition), row);
        // A combination has no entry among the kinds, and KindOf would raise for it, so its value
        // stays as the query gave it.
        if (!isCombined) grid.SetCellText("Value", KindOf(kind).ValueText(grid.CellText("Value", row), grid.CellText("Lookup", row)), row);
        // The stored value "25*12345" is shown as "25 miles from 12345".
        if (condition == "RADIUS") grid.SetCellText("Value", grid.CellText("Value", row).replace('*', " miles from "), row);
        for (const SearchColumn& column : columns)
            if (QString::number(column.key) == grid.CellText("Column Key", row)) grid.SetCellText("Criterion", column.label, row);
    }
    status().showMessage(QString("%1 advanced %2 %3").arg(rows).arg(rows == 1 ? "criterion" : "criteria", kept_.countWords));
    // The number of rows may have changed, and EnableDisable makes commands depend on it.
    SecurityChanged();
}

// Gives false without opening the editor when the user may not save, or when there is no current
// row to edit.
bool CriteriaList::Ask(bool add) {
    if (!MaySave()) return false;
    CriterionQuestion question{.screen = kept_.editorID, .columns = columns};
    const QString from = QString(" FROM %1 WHERE ").arg(kept_.table);
    question.groups = QORStrToInt(db1.ExecuteCommand("SELECT MAX(Group_Number)" + from + kept_.ofSearch));
    if (!add) {
        if (viewGridSQL().GetRow() < 1) return false;
        // Read from the table, because the grid already holds translated texts in place of the
        // codes the editor needs.
        const ResultSet now = db1.Query("SELECT Column_ID, Group_Number, Condition, DataValue" + from + ThisRow());
        question.now = Criterion{QORStrToInt(now.value(0, 0)), QORStrToInt(now.value(0, 1)), now.value(0, 2), now.value(0, 3)};
        // The editor can only choose among the offered columns, so a criterion whose column has
        // gone from the list can't be loaded into it.
        if (std::ranges::none_of(columns, [&](const SearchColumn& column) { return column.key == question.now->column; })) {
            inform("This criterion is no longer offered, so it can only be deleted.");
            return false;
        }
    }
    Propose(question);
    // The lambda refers to the local variable add, so the question must not be kept beyond this
    // call.
    question.store = [&](const SearchColumn& column, const Criterion& criterion) { Store(column, criterion, add); };
    if (!AskCriterion(question)) return false;
    ShowCriteria();
    return true;
}

void CriteriaList::deleteRow() {
    if (!isYes("Delete this criterion ?\r", Answer::Yes)) return;
    db1.Execute(QString("DELETE FROM %1 WHERE ").arg(kept_.table) + ThisRow());
    ShowCriteria();
}

void CriteriaList::deleteAll() {
    // No is the preferred answer here, unlike for a single criterion, because this empties the
    // whole list.
    if (!isYes("Delete all advanced criteria ?\r", Answer::No)) return;
    db1.Execute(QString("DELETE FROM %1 WHERE ").arg(kept_.table) + kept_.ofSearch);
    ShowCriteria();
}

// Looks at groups 1 to 3 one by one. An empty group and one with two or more criteria pass; for a
// group of one the user is asked whether it may become required.
bool CriteriaList::GroupsAreChoices() {
    bool choices = true;
    for (int group = 1; group <= 3; ++group) {
        const QString inGroup = kept_.ofSearch + " AND Group_Number = " + QString::number(group);
        if (db1.ExecuteCommand(QString("SELECT COUNT(*) FROM %1 WHERE ").arg(kept_.table) + inGroup) != "1") continue;
        if (!isYes(QString("Group %1 advanced search has only one criterion.\rGroups must contain at least two "
                           "criteria.\rWould you like to mark this criterion as required?\r")
                       .arg(group),
                   Answer::No)) {
            // The remaining groups are still looked at, so one refusal doesn't hide another lone
            // criterion.
            choices = false;
            continue;
        }
        // The condition names the group, which holds one row, so this changes just that criterion.
        db1.Execute(QString("UPDATE %1 SET Group_Number = 0 WHERE ").arg(kept_.table) + inGroup);
        ShowCriteria();
    }
    return choices;
}

void CriteriaList::mnuSelectClick() { Ask(false); }

bool CriteriaList::FormKeyDown(QKeyEvent& key) {
    // With Shift, Ctrl or Alt held down, F3 and F9 go to the base form like other keys.
    if (key.modifiers() != Qt::NoModifier || (key.key() != Qt::Key_F3 && key.key() != Qt::Key_F9))
        return TBaseViewGridForm::FormKeyDown(key);
    menu().MenuItemByCaption("Save")->trigger();
    return true;
}

// Editing and deleting need a row as well as the right to save; saving and adding need just the
// right.
void CriteriaList::EnableDisable() {
    for (const char* command : {"Edit Criteria", "Delete Criteria", "Delete All Criteria"})
        menu().Enable(command, viewGridSQL().GetRowCount() > 0 && MaySave());
    for (const char* command : {"Save", "Add Criteria"}) menu().Enable(command, MaySave());
}
