#pragma once

#include "controls/form/form_part.h"
#include "controls/grid/grid.h"

#include <QMap>

// How the rows that a record owns are stored: one column for each caption of the grid that shows them. Rows without
// the first of them are left out.
struct RowTable {
    const char *name, *owner; // "EmployeeSkill", "Employee_ID": the column of the record's key
    const char* procedure;    // fills the grid: "GRID_vwEmployeeSkill"

    enum Kind {
        Text, // also numbers and days; empty is NULL
        Code, // "3 - Good" is stored as 3
        Tick, // "Yes", or a box
        Key   // names the row, instead of the first column; one that has none yet takes the next of the table
    };
    struct Column {
        const char *name, *caption;
        Kind kind = Text;
    } columns[12];

    struct {
        const char *column = nullptr, *sql = ""; // "%1" stands for the record's key
    } also{};                                    // what each row repeats of its record
};

// A list whose rows are changed in the grid alone: codes, skills, requirements, pay codes. Saving the record stores
// those that were added, changed or removed here, in its transaction; what others have done to the rest stays.
//
//     OwnedRows skills{*this, "viewGridSQL", {"OrderSkills", "Order_ID", "GRID_vwOrderSkills", {{"Skill_ID", "Skill
//     ID"}, ...}}};
class OwnedRows : public FormPart {
public:
    OwnedRows(FormFields& form, const char* name, const RowTable& table);

    TQORGridSQL& grid;
    const RowTable& table() const { return table_; }
    void Edited(); // a window has changed rows: sorting, which reads the stored ones, has to wait for the save
    void DeleteAll(const QString& key);

    void Loaded(const QString& key) override;
    bool Changed() const override;
    bool Refuses() override { return grid.InvalidCell(); }
    void Store(const QString& key) override;
    void Stored(bool added) override;

private:
    using Rows = QMap<QString, QStringList>; // what names a row, and all that is called so
    const RowTable::Column& name() const;
    Rows shown() const;
    Rows inDatabase(const char* hint = "") const;
    QString literal(const RowTable::Column& column, int row);

    RowTable table_;
    QString stored_; // the grid's texts, as they are in the database
    QString owner_;
    Rows loaded_, seen_; // the grid's and the database's own
};
