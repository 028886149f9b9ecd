/*
 * Four setup screens for the online application. Two of them pick a record and edit its TwoLists
 * part, whose writer deletes the record's stored rows and inserts the included ones anew, numbered
 * from 1. The skill group screen edits a record together with the skill rows it owns, and the
 * document screen loads and stores one text. Changes to lists and rows stay in the grids until the
 * form saves.
 */
#include "admin/chosen_record.h"
#include "admin/publish_changes.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "database/stored_procedure.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/maintenance_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/forms/two_lists.h"
#include "screens/lists/owned_rows.h"

#include <QAction>
#include <QInputDialog>

// What the online application asks: the answers that it offers, its groups of skills, and which of them belong to a
// service area.

namespace {

// Cancel gives back the old name, so callers can store the result without asking which button was
// pressed. OK on an empty field gives an empty name.
QString askForName(QWidget* parent, const char* title, const QString& before) {
    bool chosen = false;
    const QString after =
        QInputDialog::getText(parent, QLatin1String(title), QString("New ") + QLatin1String(title), QLineEdit::Normal, before, &chosen);
    return chosen ? after : before;
}

struct Choice {
    const char *caption, *table;
};
// The captions double as keys: Items() offers them and tableOf() turns the chosen one back into
// its table, so each caption must be unique.
constexpr Choice choices[] = {
    {"Shift Availability", "IO_ShiftAvailability"},
    {"Assignment Duration", "IO_AssignmentDuration"},
    {"Notice Required", "IO_NoticeRequired"},
    {"School Type", "IO_EducationInstitution"},
    {"Degree Type", "IO_EducationDegree"},
    {"Recruiting Source", "IO_RecruitingSource"},
    {"Lifting Weight", "IO_Weight"},
};

// Turns "Degree Type" into "IO_EducationDegree", for example. A caption that is not in the table
// gives a null string.
QString tableOf(const QString& caption) {
    for (const Choice& choice : choices)
        if (caption == QLatin1String(choice.caption)) return QLatin1String(choice.table);
    return {};
}

// The applicant reads a label, not the office's own description.
class Answers : public TwoLists {
public:
    using TwoLists::TwoLists;
    // A new label moves no row between the lists, so it needs a flag of its own beside what
    // TwoLists compares.
    bool Changed() const override { return renamed_ || TwoLists::Changed(); }
    void Loaded(const QString& key) override {
        renamed_ = false;
        TwoLists::Loaded(key);
    }
    void Stored(bool added) override {
        renamed_ = false;
        TwoLists::Stored(added);
    }
    // The flag is set before Edited(), so that whoever reacts to it by asking Changed() already
    // gets true.
    void Rename(TQORGridSQL& grid, const QString& name) {
        grid.SetCellText("Name", name);
        renamed_ = true;
        Edited();
    }

private:
    bool renamed_ = false;
};

class TfrmFerrowMultiChoice : public ChosenRecordForm {
public:
    TfrmFerrowMultiChoice() : ChosenRecordForm("Ferrow Multiple Choices", "Ferrow Multiple Choice", {"Ferrow_MultiChoice", "IO_Table"}) {
        resize(900, 560);
    }

private:
    // The two sides come from different procedures, so both get the same parameter and the bool
    // goes unused. The chosen item is a caption here, which is why reading and writing both pass
    // it through tableOf().
    Answers answers{*this,
                    {.procedure = "GRID_LIST_MULTICHOICE",
                     .inside = "Choices",
                     .outside = "Unmapped IO Codes",
                     .key = "Code",
                     .outsideProcedure = "GRID_LIST_MULTIUNMAPPED"},
                    [](const QString& choice, bool) { return QuotedStr(tableOf(choice)); },
                    [this](const QString& choice, const QStringList& codes) { write(tableOf(choice), codes); }};
    QAction* edit_ = nullptr;

    // Relies on TwoLists giving the grid of included rows the object name "srcList".
    TQORGridSQL& inside() const { return *findChild<TQORGridSQL*>("srcList"); }

    // The codes must arrive in the order of the grid, because each label is read from the row at
    // the same place. Grid rows count from 1: the second code has i = 1, takes its label from row
    // 2 and gets Ferrow_Order 2.
    void write(const QString& table, const QStringList& codes) {
        // Clearing the table's rows first drops the codes that were taken out and lets the order
        // be numbered afresh. With no codes left, this is all that happens.
        db1.Execute(QString("DELETE FROM Ferrow_MultiChoice WHERE IO_Table = ") + QuotedStr(table));
        for (int i = 0; i < codes.size(); ++i)
            db1.Execute(
                QString("INSERT INTO Ferrow_MultiChoice (IO_Table, Code, Ferrow_Name, Ferrow_Order) VALUES (%1, %2, %3, %4)")
                    .arg(QuotedStr(table), QuotedStr(codes[i]), QuotedStr(inside().CellText("Name", i + 1)), QString::number(i + 1)));
    }

    QStringList Items() const override {
        QStringList items;
        for (const Choice& choice : choices) items.append(QLatin1String(choice.caption));
        return items;
    }

    void MakeMenu() override {
        ChosenRecordForm::MakeMenu();
        menu().addGap();
        // Row 0 means that no row is chosen. The label changes in the grid alone; write() picks it
        // up from there when the form is saved.
        edit_ = menu().addItem("Edit Choice", [this] {
            if (inside().GetRow() > 0) answers.Rename(inside(), askForName(this, "Ferrow Label", inside().CellText("Name")));
        });
    }

    void SecurityChanged() override {
        ChosenRecordForm::SecurityChanged();
        edit_->setEnabled(MayChange());
    }
};

class TfrmFerrowServiceAreas : public ChosenRecordForm {
public:
    TfrmFerrowServiceAreas() : ChosenRecordForm("Ferrow Service Areas", "Service Area", {"IO_ServiceArea", "Code"}) { resize(900, 560); }

private:
    TwoLists groups{*this,
                    {.procedure = "GRID_LIST_INSERVICEAREA",
                     .inside = "Skill Groups in this Service Area",
                     .outside = "Available Skill Groups",
                     .key = "Code",
                     .outsideProcedure = "GRID_LIST_OUTSERVICEAREA"},
                    [](const QString& area, bool) { return QuotedStr(area); },
                    [](const QString& area, const QStringList& groups) {
                        // As with the choices, all rows of the area are replaced, and Sequence
                        // follows the list: the first group gets 1, the second 2.
                        db1.Execute(QString("DELETE FROM ChartToServiceArea WHERE ServiceArea = ") + QuotedStr(area));
                        for (int i = 0; i < groups.size(); ++i)
                            db1.Execute(QString("INSERT INTO ChartToServiceArea (ServiceArea, SkillChart, Sequence) VALUES (%1, %2, %3)")
                                            .arg(QuotedStr(area), QuotedStr(groups[i]), QString::number(i + 1)));
                    }};

    QStringList Items() const override {
        return db1.Query("SELECT RTRIM(Code) + ' - ' + RTRIM(Description) FROM IO_ServiceArea ORDER BY Description").texts();
    }
};

class TfrmFerrowSkillGroups : public TBaseMaintenanceForm {
public:
    TfrmFerrowSkillGroups()
        : TBaseMaintenanceForm("UT01", {"IO_SkillChart", "Code"},
                               {.procedure = "GRID_LIST_IOCodeTable",
                                .key = "Code",
                                .title = "Ferrow Skill Groups",
                                .one = "skill group",
                                .none = "No skill groups currently entered",
                                .deletes = "Delete Ferrow Skill Group\r\n\r\n%2\r\n\r\nContinue ?"}) {
        resize(1100, 620);
    }

private:
    QLabel& lblTitle = heading("Ferrow Skill Groups");
    TQORxEdit& edCode =
        field<TQORxEdit>("edCode", "Code", "Code").required().length(10).refuses([this] { return RefusedKey(edCode, "System Codes"); });
    TQORxEdit& edName = field<TQORxEdit>("edName", "Name", "Description").required().length(50);
    // The captions tie grid cells to columns of SkillToChart: "Skill Code" is stored as SkillCode
    // and "Name" as SkillName. Code that fills the grid has to use these captions.
    OwnedRows skills{
        *this, "skills", {"SkillToChart", "SkillChart", "GRID_LIST_SKILLGROUP", {{"SkillCode", "Skill Code"}, {"SkillName", "Name"}}}};
    QAction *add_ = nullptr, *remove_ = nullptr, *rename_ = nullptr;

    QString ListParameters() const override { return "'Skill Chart'"; }
    void ListShown() override {
        for (const GridColumn& column : list().Layout().columns) // the other code tables have more
            list().SetColumnHidden(column.caption, column.caption != "Code" && column.caption != "Description");
    }

    void MakeMenu() override {
        TBaseMaintenanceForm::MakeMenu();
        menu().addGap();
        add_ = menu().addItem("Add Skill...", [this] { addSkill(); });
        remove_ = menu().addItem("Remove Skill", [this] {
            if (skills.grid.GetRow() == 0) return;
            skills.grid.DeleteRow();
            skills.Edited();
        });
        rename_ = menu().addItem("Edit Skill Name", [this] {
            if (skills.grid.GetRow() == 0) return;
            skills.grid.SetCellText("Name", askForName(this, "Ferrow Skill Name", skills.grid.CellText("Name")));
            skills.Edited();
        });
    }

    void SecurityChanged() override {
        TBaseMaintenanceForm::SecurityChanged();
        // The skills can be changed while a group is being added or edited, not while browsing.
        for (QAction* item : {add_, remove_, rename_}) item->setEnabled(mode() != Mode::Browse);
    }

    // Adds a row to the grid, which is stored with the group. Leaving the tree without a choice
    // adds nothing.
    void addSkill() {
        const std::optional<Code> skill = PickFromTree(CodeTree::Skill);
        if (!skill) return;
        const int row = skills.grid.AddBlankRow();
        skills.grid.SetCellText("Skill Code", skill->code, row);
        // "Skill" is not among the stored columns and is there for display. "Name" starts with the
        // same text but is what gets saved, so Edit Skill Name can change it without touching the
        // skill's own description.
        skills.grid.SetCellText("Skill", skill->description, row);
        skills.grid.SetCellText("Name", skill->description, row);
        skills.Edited();
    }

    bool MayGo() const override { return true; } // its skills and its places in service areas go with it

    // The skills and the places in service areas go before the group they refer to. The commit
    // comes after all three deletions, so an error raised on the way skips it and the group is not
    // left half deleted.
    bool DeleteRecord() override {
        Transaction transaction;
        skills.DeleteAll(PrimaryID());
        db1.Execute(QString("DELETE FROM ChartToServiceArea WHERE SkillChart = ") + QuotedStr(PrimaryID()));
        TBaseMaintenanceForm::DeleteRecord();
        transaction.commit();
        return true;
    }
};

// The text of the application form.
class TfrmFerrowDocument : public TBaseOKCancelForm {
public:
    TfrmFerrowDocument() : TBaseOKCancelForm("UT01") {
        setWindowTitle("Ferrow Document");
        FCheckForChanges = true;
        resize(900, 620);
    }

private:
    TQORxMemo& text = field<TQORxMemo>("text", "Text").lines(0);
    // Loading and saving must use the same name, or an edited text would not come back when the
    // screen is next opened.
    const QString file_ = "FORM.TXT";

    void FormShowing() override {
        TStoredProcedure stored("QORGetCFGFile");
        stored["TheExtension"].SetAsString(file_);
        stored.Execute();
        // The bytes are read as UTF-8 because StoreOfficeFile() writes them that way.
        text.Load(QString::fromUtf8(stored["TheBinary"].GetAsBytes()));
        TBaseOKCancelForm::FormShowing();
    }

    // When InitializeSaveVariables() says no, nothing is stored and the form's own save does not
    // run. An unchanged text is not sent again, though the form still finishes its save.
    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        if (text.GetDataValueChanged()) StoreOfficeFile(file_, text.GetEditText());
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

void RegisterIntake() {
    RegisterModalScreen<TfrmFerrowDocument>("FERROWDOCUMENT");
    RegisterModalScreen<TfrmFerrowMultiChoice>("FERROWMULTICHOICE");
    RegisterModalScreen<TfrmFerrowSkillGroups>("FERROWSKILLGROUPS");
    RegisterModalScreen<TfrmFerrowServiceAreas>("FERROWSERVICEAREAS");
}
