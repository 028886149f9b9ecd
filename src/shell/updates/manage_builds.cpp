/*
 * Lets an administrator see, delete and upload the builds stored in the database. The grid reads
 * them from the database, while deleting and uploading go through UpdatePackages. After each
 * change refresh() reads the grid again and sets the Delete item to match the selected row.
 */
#include "shell/updates/manage_builds.h"

#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "screens/forms/dialog_form.h"
#include "screens/wait_cursor.h"
#include "shell/updates/update_packages.h"

#include <QAction>
#include <QFileDialog>

namespace {

// The installable builds that the database holds.
class TfrmManageBuilds : public TBaseOKCancelForm {
public:
    TfrmManageBuilds(TQORDatabase& database, UpdatePackages& packages)
        : TBaseOKCancelForm("UT01"), database_(database), packages_(packages) {
        addSaveItem("Upload...");
    }

private:
    void FormCreate() override {
        setWindowTitle("Manage Installable Calvane Updates");
        grid.SetQORGridSQLDatabase(database_);
        delete_ = menu().addItem("Delete", [this] { remove(); });
        connect(&grid, &TQORGridSQL::clicked, this, [this] { delete_->setEnabled(!build().isEmpty()); });
        resize(520, 360);
    }
    void FormShow() override { refresh(); }
    void refresh() {
        grid.RefreshSQL();
        // delete_ is made in FormCreate, so refresh() must not run before that.
        delete_->setEnabled(!build().isEmpty());
    }
    // Empty when no row is selected; rows count from 1. Callers take an empty build to mean that
    // there is nothing to delete.
    QString build() const { return grid.GetRow() > 0 ? grid.CellAt(1).trimmed() : QString(); }

    void remove() {
        const WaitCursor wait;
        packages_.DeleteBuild(build());
        refresh();
    }
    void bSaveClick() override {
        const QString list = QFileDialog::getOpenFileName(this, "Upload", {}, "INI Files (*.ini *.INI);;All (*)");
        if (list.isEmpty()) return;
        const WaitCursor wait;
        if (!packages_.UploadFiles(list)) showError(QString("The package was not stored.\r\r") + packages_.Reason());
        // Reads the list after a failure too, so it shows what the database really holds then.
        refresh();
    }

    TQORGridSQL& grid = widget("QORGridSQL1", new TQORGridSQL("GRID_LIST_BUILDS"));
    TQORDatabase& database_;
    UpdatePackages& packages_;
    QAction* delete_ = nullptr;
};

} // namespace

// The form keeps references to both arguments, which must outlive ShowModal.
void ManageBuilds(TQORDatabase& database, UpdatePackages& packages) { TfrmManageBuilds(database, packages).ShowModal(); }
