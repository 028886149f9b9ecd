#pragma once

#include "screens/owned_rows.h"

class QPushButton;
class TQORCheckbox;

// What somebody can do, listed while he is being entered. The rows are stored with him while the box is ticked.
class SkillsSection {
public:
    explicit SkillsSection(FormFields& form);

    void Secure();           // fits the buttons to the user's rights and to the rows
    void AddedRows();        // somebody else has filled the list
    TQORGridSQL& grid() { return rows_.grid; }

private:
    class Rows : public OwnedRows {
    public:
        Rows(FormFields& form, SkillsSection& section);
        void Loaded(const QString& key) override;
        void Store(const QString& key) override;

    private:
        SkillsSection& section_;
    };
    QPushButton& button(FormFields& form, const char* name, const char* caption, bool (*run)(TQORGridSQL& grid));

    TQORCheckbox& box_;
    QPushButton &add_, &addMany_, &addMulti_, &update_, &delete_;
    Rows rows_;
};
