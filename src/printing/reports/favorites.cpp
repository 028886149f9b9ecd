/*
 * Loads and stores the current user's tree of favorite reports, and asks for the folder that a
 * report is to go into. Saving writes the whole tree anew, so folders change their keys each time,
 * and whatever must outlast a save is remembered by path instead. The dialog shows a copy of the
 * folders and uses their keys to get from a copy back to the item in the caller's tree.
 */
#include "printing/reports/favorites.h"

#include "controls/fields/text_edit.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/form.h"
#include "screens/session/user.h"

#include <QLabel>
#include <QPushButton>
#include <QUuid>

// Folders are loaded before the members, which refer to them by key. A user who has none gets one
// folder with the key -1, so the tree has a top-level item, which the dialog's load() relies on.
void LoadFavorites(ReportTree& tree, const ReportCatalogue& catalogue) {
    const QString user = QuotedStr(User.ID);
    tree.LoadGroups("SELECT Favorite_Group_ID, Parent_Favorite_Group_ID, Description, Is_Expanded FROM "
                    "CFG_REPORT_GROUP_FAVORITES WHERE User_ID = " +
                    user + " ORDER BY Display_Order, Favorite_Group_ID");
    tree.PopulateGroups("SELECT MEMBER.Favorite_Group_ID, MEMBER.Report_ID FROM CFG_REPORT_FAVORITE_MEMBERS MEMBER, "
                        "CFG_REPORT_GROUP_FAVORITES FOLDER WHERE FOLDER.Favorite_Group_ID = "
                        "MEMBER.Favorite_Group_ID AND FOLDER.User_ID = " +
                            user + " ORDER BY MEMBER.Favorite_Group_ID",
                        catalogue);
    if (tree.topLevelItemCount() == 0) tree.AddGroupNode(nullptr, "-1", "Favorite Reports");
    for (int i = 0; i < tree.topLevelItemCount(); ++i) tree.topLevelItem(i)->setIcon(0, reportIcon("favorite"));
}

// Replaces all the user's rows in one transaction. The items take their new keys only after the
// commit, so an exception before it leaves the old keys in the tree.
void SaveFavorites(ReportTree& tree) {
    Transaction transaction;
    db1.ExecuteWith("DELETE FROM CFG_REPORT_FAVORITE_MEMBERS WHERE User_ID = ?", {User.ID});
    db1.ExecuteWith("DELETE FROM CFG_REPORT_GROUP_FAVORITES WHERE User_ID = ?", {User.ID});
    QHash<const QTreeWidgetItem*, QString> stored; // the new keys
    // A folder has to be in the hash before anything below it is written: for an unknown one,
    // stored[folder] would put an empty text into the statement. The loop therefore needs parents
    // ahead of their children. An item at the top has no parent and gets NULL.
    const auto keyOf = [&](const QTreeWidgetItem* folder) { return folder ? stored[folder] : QString("NULL"); };
    for (const QTreeWidgetItem* folder : tree.all(ReportTree::FolderItem)) {
        // Display_Order is 0 for each folder, so LoadFavorites in effect sorts them by their keys.
        db1.Execute(
            "INSERT INTO CFG_REPORT_GROUP_FAVORITES (User_ID, Description, Display_Order, "
            "Parent_Favorite_Group_ID, Is_Expanded) VALUES (" +
            QStringList{QuotedStr(User.ID), QuotedStr(folder->text(0)), "0", keyOf(folder->parent()), folder->isExpanded() ? "1" : "0"}
                .join(", ") +
            ')');
        stored[folder] = db1.GetIdentity();
    }
    for (const QTreeWidgetItem* report : tree.all(ReportTree::ReportItem))
        db1.Execute("INSERT INTO CFG_REPORT_FAVORITE_MEMBERS (Favorite_Group_ID, Report_ID, User_ID) VALUES (" +
                    QStringList{keyOf(report->parent()), ReportTree::idOf(report), QuotedStr(User.ID)}.join(", ") + ')');
    transaction.commit();
    const QSignalBlocker quiet(&tree); // nobody has renamed anything
    for (QTreeWidgetItem* folder : tree.all(ReportTree::FolderItem)) ReportTree::setID(folder, stored[folder]);
}

namespace {

class TCreateNewFolderDlg : public TBForm {
public:
    explicit TCreateNewFolderDlg(const QString& path) {
        setWindowTitle("Create New Folder");
        where.setText(QString("(This folder will be created under %1)").arg(path));
    }
    QString name() const { return FolderEdit.GetEditText(); }

private:
    TQORxEdit& FolderEdit = field<TQORxEdit>("FolderEdit", "Folder Name:").length(100).wide().onEnterKey([this] { take(); });
    QLabel& where = widget("where", new QLabel);
    QPushButton& ok = button("btnOK", "OK", [this] { take(); });
    QPushButton& cancel = button("btnCancel", "Cancel", [this] { close(); });

    void FormShow() override { FolderEdit.FocusEdit(); }
    // Shared by Enter and the OK button. A name of blanks only keeps the dialog open.
    void take() {
        if (FolderEdit.GetEditText().trimmed().isEmpty()) {
            FolderEdit.FocusEdit();
            return showError("Enter a folder name.");
        }
        done(Accepted);
    }
};

class TAddToFavsDlg : public TBForm {
public:
    TAddToFavsDlg(ReportTree& favorites, const TReportData& report) : favorites_(favorites) {
        setWindowTitle("Add Report To Favorites");
        edReport.SetEditText(QString("%1 (%2)").arg(report.title, report.number));
        resize(460, 460);
    }
    // The item belongs to the tree that was passed in, not to FavTree, so it stays valid after the
    // dialog is gone. Null until choose() has run.
    QTreeWidgetItem* folder() const { return chosen_; } // of the explorer's own tree

private:
    QGroupBox& heading = group("Add This Report to Favorites");
    TQORxEdit& edReport = field<TQORxEdit>("edReport", "Report:").readOnly().wide();
    QLabel& createIn = widget("createIn", new QLabel("Create In:"));
    ReportTree& FavTree = widget("FavTree", new ReportTree("FavTree"));
    QPushButton& ok = button("btnOK", "&OK", [this] { choose(); });
    QPushButton& cancel = button("btnCancel", "&Cancel", [this] { close(); });
    QPushButton& newFolder = button("btnNewFolder", "&New Folder...", [this] { addFolder(); });
    ReportTree& favorites_;
    QTreeWidgetItem* chosen_ = nullptr;
    // Static, so the next dialog of the same session starts at this folder.
    inline static QString lastPath_; // of the folder that was chosen last; each save gives the folders new keys

    void FormCreate() override {
        load(lastPath_);
        connect(&FavTree, &QTreeWidget::itemActivated, this, handler([this] { choose(); }));
    }
    void FormShow() override { FavTree.setFocus(); }

    void choose() {
        chosen_ = source();
        lastPath_ = pathOf(chosen_);
        done(Accepted);
    }

    // Joins the names from the top down, such as "Favorite Reports\Payroll". Folders with the same
    // name under the same parent have the same path.
    static QString pathOf(const QTreeWidgetItem* folder) {
        QStringList names;
        for (; folder; folder = folder->parent()) names.prepend(folder->text(0));
        return names.join('\\');
    }

    // Finds the original of the selected copy; both carry the same key.
    QTreeWidgetItem* source() const { return favorites_.FindGroupNode(ReportTree::idOf(FavTree.currentItem())); }

    // The folders without their reports.
    void load(const QString& selected) {
        FavTree.clear();
        QHash<const QTreeWidgetItem*, QTreeWidgetItem*> copies;
        // Parents must come before their children here too, as a copy is hung under the copy of
        // its parent. For a top folder the lookup gives null, which makes the copy a top one as
        // well.
        for (const QTreeWidgetItem* folder : favorites_.all(ReportTree::FolderItem)) {
            QTreeWidgetItem* copy = FavTree.AddGroupNode(copies.value(folder->parent()), ReportTree::idOf(folder), folder->text(0));
            copy->setIcon(0, folder->icon(0));
            copies[folder] = copy;
        }
        // Needs at least one folder. The first one stays selected when no path matches below; when
        // several match, the last one wins.
        FavTree.topLevelItem(0)->setExpanded(true);
        FavTree.setCurrentItem(FavTree.topLevelItem(0));
        for (QTreeWidgetItem* folder : FavTree.all(ReportTree::FolderItem))
            if (pathOf(folder) == selected) FavTree.setCurrentItem(folder);
        FavTree.scrollToItem(FavTree.currentItem());
    }

    void addFolder() {
        TCreateNewFolderDlg dialog(pathOf(FavTree.currentItem()));
        if (dialog.ShowModal() != Accepted) return;
        // source() finds folders by key, so even a folder that isn't stored yet needs one that no
        // other has. SaveFavorites replaces it with the key from the database.
        const QString key = QUuid::createUuid().toString(); // until it is stored
        // The folder is added to the caller's tree at once and stays there even if this dialog is
        // cancelled afterwards. Loading again copies it into FavTree and selects it.
        load(pathOf(favorites_.AddGroupNode(source(), key, dialog.name())));
    }
};

} // namespace

QTreeWidgetItem* AskForFavoriteFolder(ReportTree& favorites, const TReportData& report) {
    TAddToFavsDlg dialog(favorites, report);
    return dialog.ShowModal() == QDialog::Accepted ? dialog.folder() : nullptr;
}
