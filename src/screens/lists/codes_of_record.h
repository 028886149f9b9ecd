/*
 * Shows the codes of one owner in a grid and lets the user add, change and remove them. The menu
 * entries work on the grid and tell changed() whether rows were altered; it marks them as edited
 * and calls SecurityChanged(), which works out the status line, the empty text and the enabled
 * entries anew from the row count and the user's right. Delete All goes another way: it deletes
 * the stored record and loads the grid again.
 */
#pragma once

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/record_form.h"
#include "screens/lists/code_rows.h"
#include "screens/lists/owned_rows.h"
#include "screens/records/record_changes.h"

#include <QAction>
#include <QMenu>
#include <QStatusBar>

struct OwnedCodes {
    const char *screen, *dossier;
    CodeRows rows;
    const char* entry; // "Edit Current Skill"
    const char* one;   // "1 skill on file"
    const char* whose; // "employee"
    RowTable table;
};

// All codes that a record owns, in one list that is changed in the grid alone: what an employee knows, what an order asks
// for. `Base` is the record form of the owner's kind, made from (screen, table, owner, key).
//
//     struct TfrmEmpSkills : TCodesOfRecord<TBaseFormDirectedAdd> {
template <class Base>
class TCodesOfRecord : public Base {
public:
    // `Owner` needs an `id`, which becomes the key. `list` is kept by reference and must outlive
    // the form.
    template <class Owner>
    TCodesOfRecord(const OwnedCodes& list, const Owner& owner)
        : Base(list.screen, {list.table.name, list.table.owner}, owner, owner.id), list_(list) {
        this->FFormName = QLatin1String(list.dossier);
    }

protected:
    void MakeMenu() override {
        Base::MakeMenu();
        const QString entry = QLatin1String(list_.entry);
        this->option(QString("Add New ") + entry, [this] { changed(AddCodeRow(codes_.grid, list_.rows)); });
        this->option(QString("Add Many %1s").arg(entry), [this] { changed(AddManyCodes(codes_.grid, list_.rows)); })
            ->setShortcut(Qt::SHIFT | Qt::Key_F4);
        if (list_.rows == CodeRows::EmployeeSkills)
            this->option("Add Multi Skills", [this] {
                PickSkills(codes_.grid);
                changed(codes_.Changed());
            });
        addLine();
        ofRows_.append(this->option(QString("Edit Current ") + entry, [this] { editRow(); }));
        addLine();
        ofRows_.append(this->option(QString("Delete Current ") + entry, [this] { bDeleteClick(); }));
        ofRows_.append(this->option(QString("Delete All %1s").arg(entry), [this] { deleteAll(); }));
        QObject::connect(&codes_.grid, &TQORGridSQL::doubleClicked, this, handler([this] { editRow(); }));
    }

    bool ReadRecord() override { return true; } // without rows as well

    void FormShowing() override {
        Base::FormShowing();
        codes_.grid.setFocus();
    }

    void bDeleteClick() override {
        codes_.grid.DeleteRow();
        changed(true);
    }

    void bRefreshClick() override {
        if (this->ChangesMade() && !confirm(QString("Refreshing will discard the changes that have been made\rto this %1's "
                                                    "%2s.\r\rContinue?")
                                                .arg(QLatin1String(list_.whose), QLatin1String(list_.one))))
            return;
        // The lock is asked for first, so that the rows are read after it and not before.
        this->LockRow();
        this->Load();
    }

    void SecurityChanged() override {
        Base::SecurityChanged();
        const int rows = codes_.grid.GetRowCount();
        // With "skill": 0 rows give "0 skills on file", 1 gives "1 skill on file", 3 give "3
        // skills on file".
        this->status().showMessage(QString("%1 %2%3 on file").arg(rows).arg(QLatin1String(list_.one), QLatin1String(rows == 1 ? "" : "s")));
        const bool may = this->MayChange();
        codes_.grid.SetEmptyText(may ? "None yet: Options adds some" : QString("No %1s on file").arg(QLatin1String(list_.one)));
        // Without the right every entry is off; with it, an empty list still offers the adding
        // ones, and only those in ofRows_ wait for a row.
        for (QAction* action : this->menu().OptionsMenu()->menu()->actions())
            action->setEnabled(may && (rows || !ofRows_.contains(action)));
        // Only narrows: a Delete that is off already stays off.
        if (QAction* remove = this->menu().MenuItemByCaption("Delete")) remove->setEnabled(remove->isEnabled() && rows);
    }

private:
    void addLine() { this->menu().addSection(this->menu().OptionsMenu(), {}); }

    void changed(bool really) {
        if (really) codes_.Edited();
        SecurityChanged();
    }

    // A double click gets here past the disabled menu entry, hence the check of the right.
    void editRow() {
        if (this->MayChange()) changed(EditCodeRow(codes_.grid, list_.rows));
    }

    void deleteAll() {
        if (!MessageDelete()) return;
        try {
            this->DeleteRecord();
            // Skipped when DeleteRecord() throws, so other windows hear only of a deletion that
            // went through.
            recordChanges.Tell(this->table(), this->Key(), this);
        } catch (const ESQLError&) { // has been shown; what is still there is shown, too
            showError("Error deleting record");
        }
        this->Load();
    }

    const OwnedCodes& list_;
    // Reads list_ while being made, so it has to stay declared below it.
    OwnedRows codes_{*this, "viewGridSQL", list_.table};
    QList<QAction*> ofRows_;
};
