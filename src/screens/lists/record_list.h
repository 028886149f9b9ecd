#pragma once

#include "controls/form/form_part.h"
#include "controls/grid/grid.h"

// A list on a record's page: who works on an order, what an employee is certified for. It is filled when it is seen.
//     RecordList credentials{*this, "gridCredentials", "GRID_vwEmployeeCredential",
//                            {"credential", "credentials", "for this employee"}, [this] { return employee(); }};
class RecordList : public QObject, public FormPart {
public:
    struct Words { // in the status line: "3 credentials for this employee"
        const char *one, *several, *where;
    };
    // Without an owner the rows are those of the form's record.
    RecordList(FormFields& form, const char* name, const char* procedure, const Words& words, std::function<QString()> owner = {});

    TQORGridSQL& grid;
    void Refresh();
    void Loaded(const QString& key) override;

protected:
    virtual QString Elsewhere() const { return {}; } // what the user doesn't see, said after the count
    bool eventFilter(QObject* grid, QEvent* event) override;
    const QString& record() const { return record_; }

private:
    void tell(const QString& status);

    Words words_;
    std::function<QString()> owner_;
    QString record_;
    bool stale_ = false;
};
