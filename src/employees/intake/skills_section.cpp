/*
 * Lets the user list an employee's skills in a grid while entering him. Each button runs one of
 * the small functions below on the grid, and where that returns true RowsChanged() notes the edit,
 * fits the buttons again and reports the new count. The box decides whether the grid can be used
 * and whether its rows are stored.
 */
#include "employees/intake/skills_section.h"

#include "controls/fields/check_box.h"
#include "controls/form/form_fields.h"
#include "core/handler.h"
#include "employees/skill_rows.h"
#include "screens/dialogs/code_trees.h"
#include "screens/lists/code_rows.h"
#include "screens/session/security.h"

#include <QPushButton>

namespace {

bool add(TQORGridSQL& grid) { return AddCodeRow(grid, CodeRows::EmployeeSkills); }
bool addMany(TQORGridSQL& grid) { return AddManyCodes(grid, CodeRows::EmployeeSkills); }
// PickSkills() gives no result that is used here, so RowsChanged() follows in every case.
bool addMulti(TQORGridSQL& grid) {
    PickSkills(grid);
    return true;
}
bool update(TQORGridSQL& grid) { return EditCodeRow(grid, CodeRows::EmployeeSkills); }
bool remove(TQORGridSQL& grid) {
    grid.DeleteRow();
    return true;
}

} // namespace

SkillsSection::SkillsSection(FormFields& form, std::function<void(const QString& count)> tell)
    : tell_(std::move(tell)),
      box_(form.field<TQORCheckbox>("pdckAddSkills", "Add Skills Information").notSaved().wide().onChange([this] { secure(); })),
      add_(button(form, "bAddSkill", "Add New Skill", add)), addMany_(button(form, "bAddManySkills", "Add Many Skills", addMany)),
      addMulti_(button(form, "bAddMultiSkills", "Add MultiSkills", addMulti)),
      update_(button(form, "bUpdateSkill", "Update Skill Code", update)), delete_(button(form, "bDeleteSkill", "Delete Skill", remove)),
      rows_(form, *this) {
    // A double click does what the update button does, and asks that button first so that the same
    // rights hold.
    QObject::connect(&rows_.grid, &TQORGridSQL::doubleClicked, &rows_.grid, handler([this] {
        if (update_.isEnabled() && update(rows_.grid)) RowsChanged();
    }));
}

QPushButton& SkillsSection::button(FormFields& form, const char* name, const char* caption, bool (*run)(TQORGridSQL& grid)) {
    QPushButton& button = form.widget(name, new QPushButton(QLatin1String(caption)));
    QObject::connect(&button, &QPushButton::clicked, &button, handler([this, run] {
        if (run(rows_.grid)) RowsChanged();
    }));
    return button;
}

void SkillsSection::RowsChanged() {
    rows_.Edited();
    // Needed after each change: deleting the last row must also turn off update and delete.
    secure();
    const int count = rows_.grid.GetRowCount();
    tell_(QString("%1 skill%2 on file").arg(count).arg(QLatin1String(count == 1 ? "" : "s")));
}

// The grid depends on the box alone, so a user who may not change the rows can still look through
// them. Update and delete also need a row.
void SkillsSection::secure() {
    const auto may = [](const char* screen) { return QORSecurityManager.HasFormIDSecurity(QLatin1String(screen)); };
    const bool used = box_.GetChecked() && rows_.MayChange(), rows = used && rows_.grid.GetRowCount() > 0;
    rows_.grid.setEnabled(box_.GetChecked());
    add_.setEnabled(used && may("EM25"));
    addMany_.setEnabled(used && may("EM07"));
    addMulti_.setEnabled(used);
    update_.setEnabled(rows && may("EM25"));
    delete_.setEnabled(rows);
}

SkillsSection::Rows::Rows(FormFields& form, SkillsSection& section) : OwnedRows(form, "gridSkills", employeeSkillRows), section_(section) {}

// The rows must be loaded first, since their count sets the box. That raises no event, so secure()
// is called by hand.
void SkillsSection::Rows::Loaded(const QString& key) {
    OwnedRows::Loaded(key);
    section_.box_.SetStateWithNoEvent(grid.GetRowCount() > 0);
    section_.secure();
}

void SkillsSection::Rows::Store(const QString& key) {
    if (section_.box_.GetChecked()) OwnedRows::Store(key);
}
