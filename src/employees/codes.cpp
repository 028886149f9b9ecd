#include "controls/grid.h"
#include "controls/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"
#include "employees/directed_add.h"
#include "employees/screens.h"
#include "screens/code_rows.h"
#include "screens/code_trees.h"

#include <QAction>
#include <QMenu>
#include <QStatusBar>
#include <QTableView>

namespace {

// What an employee knows, as a list of codes. Its rows are changed in the grid alone; a save stores them all anew.
struct CodeList {
    const char *screen, *table, *procedure, *dossier;
    CodeRows rows;
    const char* entry; // "Edit Current Skill"
    const char* one;   // "1 skill on file"
    struct Column {
        const char *name, *caption;
    } columns[7]; // the first one is the code itself
};

constexpr CodeList skills = {
    .screen = "EM05",
    .table = "EmployeeSkill",
    .procedure = "GRID_vwEmployeeSkill",
    .dossier = "frmEmployeeSkillCode",
    .rows = CodeRows::EmployeeSkills,
    .entry = "Skill",
    .one = "skill",
    .columns = {
        {"Skill_ID", "Skill ID"}, {"Years_Experience", "Years"}, {"Actual_Job_Experience", "AJE"}, {"Confidence", "Confidence"}, {"Comment", "Comment"}}};
constexpr CodeList occupations = {.screen = "EM15",
                                  .table = "EmployeeDOT",
                                  .procedure = "GRID_vwEmployeeDOT",
                                  .dossier = "frmEmployeeDotCode",
                                  .rows = CodeRows::Occupations,
                                  .entry = "DOT",
                                  .one = "DOT code",
                                  .columns = {{"DOT_Code", "DOT Code"},
                                              {"EmployeeDOT_ID", "Employee DOT ID"},
                                              {"Industry_Code", "Industry Code"},
                                              {"Years_Experience", "Years"},
                                              {"Confidence", "Confidence"},
                                              {"Comment", "Comment"}}};

class TfrmEmployeeCodes : public TBaseFormDirectedAdd {
protected:
    TfrmEmployeeCodes(const CodeList& list, const EmployeeRef& employee)
        : TBaseFormDirectedAdd(list.screen, {list.table, "Employee_ID"}, employee, employee.id), list_(list) {
        FFormName = QLatin1String(list.dossier);
    }

private:
    const CodeList& list_;
    TQORGridSQL& viewGridSQL = widget("viewGridSQL", new TQORGridSQL(list_.procedure));
    QString FGridText; // as stored
    QList<QAction*> ofRows_;

    void MakeMenu() override {
        TBaseFormDirectedAdd::MakeMenu();
        const QString entry = QLatin1String(list_.entry);
        option(QStringLiteral("Add New ") + entry, [this] { changed(AddCodeRow(viewGridSQL, list_.rows)); });
        option(QStringLiteral("Add Many %1s").arg(entry), [this] { changed(AddManyCodes(viewGridSQL, list_.rows)); })->setShortcut(Qt::SHIFT | Qt::Key_F4);
        if (list_.rows == CodeRows::EmployeeSkills)
            option(QStringLiteral("Add Multi Skills"), [this] {
                PickSkills(viewGridSQL);
                changed(true);
            });
        menu().addSection(menu().OptionsMenu(), {});
        ofRows_.append(option(QStringLiteral("Edit Current ") + entry, [this] { editRow(); }));
        menu().addSection(menu().OptionsMenu(), {});
        ofRows_.append(option(QStringLiteral("Delete Current ") + entry, [this] { bDeleteClick(); }));
        ofRows_.append(option(QStringLiteral("Delete All %1s").arg(entry), [this] { deleteAll(); }));
        connect(&viewGridSQL, &TQORGridSQL::doubleClicked, this, handler([this] { editRow(); }));
        connect(&viewGridSQL, &TQORGridSQL::sqlDone, this, [this] { FGridText = viewGridSQL.GridAsString(); }); // also after sorting
    }

    void FormShow() override {
        TBaseFormDirectedAdd::FormShow();
        viewGridSQL.setFocus();
    }

    void changed(bool really) {
        if (really) viewGridSQL.SetSortAllowed(false); // sorting reads the stored rows again
        SecurityChanged();
    }

    void editRow() {
        if (MaySave() && FbLocked) changed(EditCodeRow(viewGridSQL, list_.rows));
    }

    void bDeleteClick() override {
        viewGridSQL.DeleteRow();
        changed(true);
    }

    void deleteAll() {
        if (!MessageDelete()) return;
        DeleteRecord();
        Load();
    }

    bool ReadRecord() override {
        viewGridSQL.SetQORSQLParameters(QuotedStr(employee().id));
        viewGridSQL.SetSortAllowed(true);
        viewGridSQL.RefreshSQL();
        return true; // without rows as well
    }

    bool ChangesMade() override { return viewGridSQL.GridAsString() != FGridText; }

    void bRefreshClick() override {
        if (ChangesMade() &&
            !confirm(
                QStringLiteral("Refreshing will discard the changes that have been made\rto this employee's %1s.\r\rContinue?").arg(QLatin1String(list_.one))))
            return;
        LockRow();
        Load();
    }

    void SecurityChanged() override {
        TBaseFormDirectedAdd::SecurityChanged();
        const int rows = viewGridSQL.GetRowCount();
        status().showMessage(QStringLiteral("%1 %2%3 on file").arg(rows).arg(QLatin1String(list_.one), QLatin1String(rows == 1 ? "" : "s")));
        for (QAction* action : menu().OptionsMenu()->menu()->actions()) action->setEnabled(FbLocked && MaySave() && (rows || !ofRows_.contains(action)));
        if (QAction* remove = WizardMode() ? nullptr : menu().MenuItemByCaption(QStringLiteral("Delete"))) remove->setEnabled(remove->isEnabled() && rows);
    }

    bool SaveRecord() override {
        QuietErrors quiet;
        try {
            Transaction transaction;
            DeleteRecord();
            for (int row = 1; row <= viewGridSQL.GetRowCount(); ++row)
                if (!viewGridSQL.CellText(QLatin1String(list_.columns[0].caption), row).isEmpty()) insertRow(row);
            transaction.commit();
        } catch (const EAbort& error) {
            showError(error.text);
            return false;
        }
        FGridText = viewGridSQL.GridAsString();
        return true;
    }

    void insertRow(int row) {
        QStringList columns{QStringLiteral("Employee_ID")}, values{QuotedStr(employee().id)};
        for (const auto& [name, caption] : list_.columns) {
            if (!name) continue;
            const QString column = QLatin1String(caption), text = viewGridSQL.CellText(column, row);
            columns.append(QLatin1String(name));
            if (column == QLatin1String("AJE"))
                values.append(SQLBit(text.compare(QLatin1String("Yes"), Qt::CaseInsensitive) == 0));
            else if (column == QLatin1String("Confidence"))
                values.append(NULLorQuotedStr(CodeOf(text)));
            else if (column == QLatin1String("Employee DOT ID") && text.isEmpty())
                values.append(QuotedStr(FetchNextSequence(QLatin1String(list_.table))));
            else
                values.append(NULLorQuotedStr(text));
        }
        if (list_.rows == CodeRows::EmployeeSkills) { // searches for skills ask for active employees
            columns.append(QStringLiteral("Status"));
            values.append(QStringLiteral("(SELECT NULLIF(Status, '') FROM EmployeeMaster WHERE EMPLOYEE_ID = %1)").arg(QuotedStr(employee().id)));
        }
        db1.Execute(QStringLiteral("INSERT INTO %1 (%2) VALUES (%3)").arg(table(), columns.join(QStringLiteral(", ")), values.join(QStringLiteral(", "))));
    }
};

// Two classes, so that each has captions of its own.
struct TfrmEmpSkills : TfrmEmployeeCodes {
    TfrmEmpSkills(const EmployeeRef& employee, const QString&) : TfrmEmployeeCodes(skills, employee) {}
};
struct TfrmEmpDOTcode : TfrmEmployeeCodes {
    TfrmEmpDOTcode(const EmployeeRef& employee, const QString&) : TfrmEmployeeCodes(occupations, employee) {}
};

} // namespace

void RegisterCodes() {
    RegisterEmployeeRecords<TfrmEmpSkills>("EM05");
    RegisterEmployeeRecords<TfrmEmpDOTcode>("EM15");
}
