#pragma once

#include "screens/scroll_form.h"

class TQORGridSQL;

// A list: one SQL grid, filled by a procedure, with Close, Select, Refresh, Print Grid and Help at its side. A double
// click, F3 or F9 selects.
class TBaseViewGridForm : public TBaseScrollForm {
    Q_OBJECT

public:
    using TBaseScrollForm::TBaseScrollForm;

    TQORGridSQL& viewGridSQL() const { return *grid_; }

protected:
    void FormCreate() override;
    bool FormKeyDown(QKeyEvent& key) override;

    virtual void mnuSelectClick();  // ends a modal list with OK, closes another; overrides open the row or return it
    virtual void mnuRefreshClick(); // fills the grid again
    virtual void EnableDisable();   // fits the menu to the rows

private:
    TQORGridSQL* grid_ = nullptr;
};
