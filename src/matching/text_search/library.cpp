/*
 * Lists the searches that a user has named and registers how text searches are opened. Choosing a
 * row copies its criteria into the recent searches, executes the key that this gives and shows the
 * results, so the library entry itself is not what runs. The list and the results window share the
 * change name ZentraSEARCHLibrary, under which the latter tells of searches it has kept.
 */
#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "matching/text_search/results.h"
#include "matching/text_search/windows.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"

#include <QAction>

namespace {

// The searches that a user has named.
class TfrmZentraSearchLibrary : public TBaseViewGridForm {
public:
    TfrmZentraSearchLibrary() : TBaseViewGridForm("ZS03") {}

private:
    // Null until FormCreate has made the menu, which is why EnableDisable tests it.
    QAction* delete_ = nullptr;

    void FormCreate() override {
        menu().addItem("New Search", [this] {
            LoadZentraSearchCriteriaForm();
            ActionDone();
        });
        delete_ = menu().addItem("Delete...");
        menu().addSection(delete_, "Confirm");
        menu().addSubItem(delete_, "Delete", [this] { remove(); });
        viewGridSQL().SetQORSQLProcedure("GRID_vwZentraSearchLibrary");
        viewGridSQL().SetQORSQLParameters(QuotedStr(db1.UserName()));
        viewGridSQL().SetEmptyText("None yet: right-click the results of a search to add it to the library");
        ShowChangesOf("ZentraSEARCHLibrary");
    }
    void FormShow() override {
        mnuRefreshClick();
        viewGridSQL().setFocus();
    }
    void EnableDisable() override {
        if (delete_) delete_->setEnabled(viewGridSQL().GetRowCount() > 0);
    }

    void mnuSelectClick() override {
        const QString library = RowKey();
        if (library.isEmpty()) return;
        const QString key = AddUpdateRecentSearch(GetCriteriaFromLibrary(library));
        if (!key.isEmpty()) {
            AdjustRecentSearches();
            ExecuteSearch(key);
            LoadZentraSearchResultsForm(key, true);
        }
        ActionDone();
    }

    // Searches that were made from it stay, without their place in the library.
    void remove() {
        const QString library = RowKey();
        if (library.isEmpty() || !confirm("Delete this ZentraSEARCH ?")) return;
        // Both statements take effect together or not at all; otherwise a recent search could keep
        // the key of a library entry that is gone.
        Transaction transaction;
        db1.Execute("DELETE FROM ZentraSEARCHLibrary WHERE LibraryKey = " + QuotedStr(library));
        db1.Execute("UPDATE ZentraSearchRecentSearches SET LibraryKey = NULL WHERE LibraryKey = " + QuotedStr(library));
        transaction.commit();
        inform("Delete successful");
        mnuRefreshClick();
    }
};

void runRecent(const QString& key) {
    const bool isOpen = g_wq.FindForm<TfrmZentraSearchResults>(key); // with what was marked there, and who was removed
    // An open window spares the run. Without one the search is executed first, and if that fails
    // no window is opened.
    if (isOpen || ExecuteSearch(key)) LoadZentraSearchResultsForm(key, false);
}

} // namespace

// ZS01 a new search, ZS02 one of the recent ones, ZS03 the library.
void RegisterTextSearches() {
    // With a record this opens that stored search for changing, without one an empty search.
    RegisterOpener("ZS01", [](const Opening& o) { LoadZentraSearchCriteriaForm(o.record, o.detail == "ADVANCED"); });
    RegisterOpener("ZS02", [](const Opening& o) { runRecent(o.record); });
    RegisterOpener("ZS03", [](const Opening&) { ShowScreen<TfrmZentraSearchLibrary>({}); });
}
