#pragma once

#include "controls/form/form_part.h"
#include "controls/grid/grid.h"

#include <QMap>
#include <functional>

// A list of what somebody may reach, and how far. A double click in that column takes the next step; changed rows are
// blue, and saving sends them alone.
//
//     MarkedRows branches{*this, {"gridBranches", "GRID_USER_SECURITY", "Branch ID", "Access"}, yesOrNo, write};
class MarkedRows : public FormPart {
public:
    struct Look {
        const char *name, *procedure;
        const char* key;    // the caption of the column that names a row
        const char* column; // of the one that changes
    };
    using Step = std::function<QString(int row)>; // the next value
    using Writer = std::function<void(const QString& key, const QString& row, const QString& value)>;

    MarkedRows(FormFields& form, const Look& look, Step step, Writer write);

    TQORGridSQL& grid;
    void Set(int row, const QString& value);
    void StepOn(int row) {
        if (row > 0) Set(row, step_(row));
    }

    void Loaded(const QString& key) override;
    bool Changed() const override { return !changed_.isEmpty(); }
    void Store(const QString& key) override;
    void Stored(bool) override;

private:
    Look look_;
    Step step_;
    Writer write_;
    QMap<QString, QString> changed_;
};

QString OtherAccess(const QString& access); // "-" and "Yes"
