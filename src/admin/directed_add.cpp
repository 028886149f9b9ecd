/*
 * Lets an administrator choose and order the screens of CFG_ScreenSequence for context 1. The form
 * opens for reading; the Modify item sets modifying_, and MayChange() lets edits through just
 * while that flag is set. The two lists pass the included ids in their order to write(), which
 * turns them into one batch of SQL. Saving or cancelling clears the flag again.
 */
#include "controls/fields/combo.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/modal_screen.h"
#include "screens/forms/record_form.h"
#include "screens/forms/two_lists.h"

#include <QAction>

namespace {

const QString employees = "1"; // the only process that leads through screens

// Which screens a new employee is led through, and in which order. Those that are fixed come first.
class TfrmDirectedAdd : public TBaseForm {
public:
    TfrmDirectedAdd() : TBaseForm("UT01", {"CFG_ScreenSequence", "ContextID"}, employees, employees) {
        setWindowTitle("Directed Add");
        FLockTableName = "CFG_ScreenSequence";
        FCloseWindow = false;
        resize(900, 460);
    }

private:
    QLabel& lblTitle = heading("Directed Add");
    TQORCombo& cbprocess = field<TQORCombo>("cbprocess", "Process").items({"Employee"}).notSaved().left();
    TwoLists screens{*this,
                     {.procedure = "GRID_LIST_INDIRECTEDADD",
                      .inside = "Included in Directed Add (F=Fixed)",
                      .outside = "Not Included in Directed Add",
                      .key = "ScreenID",
                      .fixed = "Fixed"},
                     [](const QString& process, bool inside) { return QLatin1String(inside ? "1, " : "0, ") + process; },
                     [](const QString& process, const QStringList& ids) { write(process, ids); }};
    QAction *modify_ = nullptr, *cancel_ = nullptr;
    bool modifying_ = false;

    // Fixed rows keep their positions and the chosen ids are numbered after the last of them. With
    // fixed rows up to position 3 and the ids A and B, A gets 4 and B gets 5; without fixed rows
    // @Last is 0 and numbering starts at 1. A screen that was taken out just loses Required and
    // keeps its old Position.
    static void write(const QString& process, const QStringList& ids) {
        QString sql = QString("DECLARE @Last int "
                              "SELECT @Last = ISNULL(MAX(Position), 0) FROM CFG_ScreenSequence WHERE ContextID = %1 AND Fixed = 1 "
                              "UPDATE CFG_ScreenSequence SET Required = 0 WHERE ContextID = %1 AND Fixed <> 1\n")
                          .arg(process);
        for (int i = 0; i < ids.size(); ++i)
            sql += QString("UPDATE CFG_ScreenSequence SET Required = 1, Position = @Last + %1 WHERE ContextID = %2 AND ScreenID = %3\n")
                       .arg(i + 1)
                       .arg(process, QuotedStr(ids[i]));
        // @Last lives no longer than its batch, so all the updates must go out in a single
        // Execute.
        db1.Execute(sql);
    }

    void MakeMenu() override {
        menu().addItem("Close", [this] { bExitClick(); });
        menu().addItem("Save", [this] { bSaveClick(); });
        cancel_ = menu().addItem("Cancel", [this] { modify(false); });
        menu().addGap();
        modify_ = menu().addItem("Modify Directed Add Sequence", [this] { modify(true); });
    }

    bool MayChange() const override { return modifying_ && TBaseForm::MayChange(); }
    bool ReadRecord() override { return true; }
    bool SaveRecord() override { return true; } // the lists are all there is

    void AfterLoad() override { cbprocess.SetItemIndex(0); }
    void AfterSave(bool) override { modifying_ = false; }
    // Without changes there is nothing to write, so Save then merely ends the modifying state.
    void bSaveClick() override { ChangesMade() ? TBaseForm::bSaveClick() : modify(false); }

    // Cancel has no undo of its own: it relies on Load() to bring back the stored lists.
    void modify(bool modifies) {
        modifying_ = modifies;
        Load();
    }

    void SecurityChanged() override {
        menu().SaveMenu()->setEnabled(MayChange());
        cancel_->setEnabled(modifying_);
        modify_->setEnabled(FbLocked && !modifying_);
        // The process stays put while modifying, so that the lists cannot switch to another one
        // under unsaved edits.
        cbprocess.SetEn(!modifying_);
        screens.SecurityChanged();
    }
};

} // namespace

void RegisterDirectedAddSetUp() { RegisterModalScreen<TfrmDirectedAdd>("DIRECTEDADDSETUP"); }
