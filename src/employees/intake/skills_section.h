#pragma once

#include "screens/lists/owned_rows.h"

#include <functional>

class QPushButton;
class TQORCheckbox;

// What somebody can do, listed while he is being entered. The rows are stored with him while the box is ticked.
class SkillsSection {
public:
    SkillsSection(FormFields& form, std::function<void(const QString& count)> tell);

    void RowsChanged(); // by whoever fills the list
    TQORGridSQL& grid() { return rows_.grid; }

private:
    void secure(); // fits the buttons to the user's rights and to the rows

    class Rows : public OwnedRows {
    public:
        Rows(FormFields& form, SkillsSection& section);
        void Loaded(const QString& key) override;
        void Store(const QString& key) override;
        void SecurityChanged() override { section_.secure(); }
        using OwnedRows::MayChange;

    private:
        SkillsSection& section_;
    };
    QPushButton& button(FormFields& form, const char* name, const char* caption, bool (*run)(TQORGridSQL& grid));

    std::function<void(const QString& count)> tell_;
    TQORCheckbox& box_;
    QPushButton &add_, &addMany_, &addMulti_, &update_, &delete_;
    Rows rows_;
};
