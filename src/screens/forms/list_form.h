#pragma once

#include "controls/grid/grid.h"
#include "screens/forms/scroll_form.h"

struct Opening;
class QCheckBox;
class QTimer;

// A list: one SQL grid, filled by a procedure, with Close, Select, Refresh, Print Grid and Help at its side. A double
// click, F3 or F9 selects.
class TBaseViewGridForm : public TBaseScrollForm {
public:
    explicit TBaseViewGridForm(const char* screenID);

    TQORGridSQL& viewGridSQL() const { return *grid_; }

protected:
    void FormCreating() override;
    void FormShown() override; // Esc brings back what a field begins with
    void FormCreated() override;
    bool FormCloseQuery() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void SecurityChanged() override;

    virtual void mnuSelectClick();  // ends a modal list with OK, closes another; overrides open the row or return it
    virtual void mnuNewClick() {}   // where NewItem() was asked for
    virtual void mnuRefreshClick(); // fills the grid again
    virtual void EnableDisable() {} // fits the other commands to the rows; asked for by SecurityChanged
    virtual bool RefreshRow(const QString& /*key*/) { return false; } // instead of filling a long list again

    // What a row offers: at the right click, and as Options at the side.
    void SetRowActions(std::function<void(QMenu& menu)> fill);
    void RenewRowActions() { renewRowActions_(); } // once another kind of row is chosen: its shortcuts are others
    void NewItem(const QString& screen);           // offers "New", F4: grey for who may not write in that screen
    void KeepListOpenBox();                        // offers "Keep List Open"
    void StepRowsFrom(QWidget& box);               // Up and Down in a search box move in the list
    bool rowChosen = false;                        // in that way
    bool Opens(const Opening& record);             // false: it is gone, or the user may not see it; he has been told
    void ActionDone(bool accepted = true);         // a record was opened: the list closes, unless it is kept open
    QString RowKey(int row = 0) const { return grid_->RowKey(row); }
    // "1,234 entries match your search criteria", and where there is none what to do, "No entry matches ..." or a better reason
    void ShowCount(const QString& one, const QString& several, const QString& none = {});
    // Or of screens, see record_changes.h: the filled list follows. Records of other tables may be named or counted in its rows.
    void ShowChangesOf(const QString& tables, const QString& others = {});

    void showEvent(QShowEvent* event) override;

private:
    void catchUp();
    void fitWindow();
    void nameBookings(); // as the agency counts them

    TQORGridSQL* grid_;
    std::function<void()> renewRowActions_;
    QTimer* news_; // once they are all heard
    QString one_, several_, none_;
    QCheckBox* keepOpen_ = nullptr;
    bool stale_ = false;
    QAction* new_ = nullptr;
    QString newScreen_;
};
