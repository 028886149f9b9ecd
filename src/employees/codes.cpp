#include "controls/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "employees/directed_add.h"
#include "employees/skill_rows.h"
#include "screens/code_rows.h"
#include "screens/code_trees.h"

#include <QAction>
#include <QMenu>
#include <QStatusBar>

namespace {

// What an employee knows, as a list of codes that is changed in the grid alone.
struct CodeList {
    const char *screen, *dossier;
    CodeRows rows;
    const char* entry; // "Edit Current Skill"
    const char* one;   // "1 skill on file"
    RowTable table;
};

constexpr CodeList skills = {
    .screen = "EM05",
    .dossier = "frmEmployeeSkillCode",
    .rows = CodeRows::EmployeeSkills,
    .entry = "Skill",
    .one = "skill",
    .table = employeeSkillRows};
constexpr CodeList occupations = {.screen = "EM15",
                                  .dossier = "frmEmployeeDOT",
                                  .rows = CodeRows::Occupations,
                                  .entry = "DOT",
                                  .one = "DOT code",
                                  .table = {.name = "EmployeeDOT",
                                            .owner = "Employee_ID",
                                            .procedure = "GRID_vwEmployeeDOT",
                                            .columns = {{"DOT_Code", "DOT Code"},
                                                        {"EmployeeDOT_ID", "Employee DOT ID", RowTable::Key},
                                                        {"Industry_Code", "Industry Code"},
                                                        {"Years_Experience", "Years"},
                                                        {"Confidence", "Confidence", RowTable::Code},
                                                        {"Comment", "Comment"}}}};

class TfrmEmployeeCodes : public TBaseFormDirectedAdd {
protected:
    TfrmEmployeeCodes(const CodeList& list, const EmployeeRef& employee)
        : TBaseFormDirectedAdd(list.screen, {list.table.name, "Employee_ID"}, employee, employee.id), list_(list) {
        FFormName = QLatin1String(list.dossier);
    }

private:
    const CodeList& list_;
    OwnedRows codes{*this, "viewGridSQL", list_.table};
    QList<QAction*> ofRows_;

    void MakeMenu() override {
        TBaseFormDirectedAdd::MakeMenu();
        const QString entry = QLatin1String(list_.entry);
        option(QStringLiteral("Add New ") + entry, [this] { changed(AddCodeRow(codes.grid, list_.rows)); });
        option(QStringLiteral("Add Many %1s").arg(entry), [this] { changed(AddManyCodes(codes.grid, list_.rows)); })->setShortcut(Qt::SHIFT | Qt::Key_F4);
        if (list_.rows == CodeRows::EmployeeSkills)
            option(QStringLiteral("Add Multi Skills"), [this] {
                PickSkills(codes.grid);
                changed(true);
            });
        menu().addSection(menu().OptionsMenu(), {});
        ofRows_.append(option(QStringLiteral("Edit Current ") + entry, [this] { editRow(); }));
        menu().addSection(menu().OptionsMenu(), {});
        ofRows_.append(option(QStringLiteral("Delete Current ") + entry, [this] { bDeleteClick(); }));
        ofRows_.append(option(QStringLiteral("Delete All %1s").arg(entry), [this] { deleteAll(); }));
        connect(&codes.grid, &TQORGridSQL::doubleClicked, this, handler([this] { editRow(); }));
    }

    bool ReadRecord() override { return true; } // without rows as well

    void FormShow() override {
        TBaseFormDirectedAdd::FormShow();
        codes.grid.setFocus();
    }

    void changed(bool really) {
        if (really) codes.Edited();
        SecurityChanged();
    }

    void editRow() {
        if (MaySave() && FbLocked) changed(EditCodeRow(codes.grid, list_.rows));
    }

    void bDeleteClick() override {
        codes.grid.DeleteRow();
        changed(true);
    }

    void deleteAll() {
        if (!MessageDelete()) return;
        DeleteRecord();
        Load();
    }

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
        const int rows = codes.grid.GetRowCount();
        status().showMessage(QStringLiteral("%1 %2%3 on file").arg(rows).arg(QLatin1String(list_.one), QLatin1String(rows == 1 ? "" : "s")));
        for (QAction* action : menu().OptionsMenu()->menu()->actions()) action->setEnabled(FbLocked && MaySave() && (rows || !ofRows_.contains(action)));
        if (QAction* remove = WizardMode() ? nullptr : menu().MenuItemByCaption(QStringLiteral("Delete"))) remove->setEnabled(remove->isEnabled() && rows);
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
