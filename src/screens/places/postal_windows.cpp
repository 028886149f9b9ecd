/*
 * Lets the user search the postal-code table, pick a place from it, and add, change or delete one.
 * Two modal windows share the work: a list that serves both picking and managing, and a form for a
 * single place. The list opens that form to edit a line when managing and, through
 * AddPostalCode(), to add a code; once the form is accepted, it searches again. A picked place is
 * read afresh by its key before it is handed back.
 */
#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "database/database.h"
#include "database/stored_procedure.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/record_use.h"
#include "screens/places/postal_codes.h"
#include "screens/records/seen_rows.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QKeyEvent>
#include <QStatusBar>
#include <QTableView>

namespace {

// One place of the table.
class TfrmEpostal : public TBaseOKCancelForm {
    TQORxEdit& pdePostal = field<TQORxEdit>("pdePostal", "Postal Code", "PostalCode").readOnly();
    TQORxEdit& pdeCity = field<TQORxEdit>("pdeCity", "City", "City").required();
    // The handler names pdcbCounty, which is declared after this field, so it must not fire before
    // the form is constructed.
    TQORCombo& pdcbState = field<TQORCombo>("pdcbState", "State", "StateCode").codes("CodeGeoState").required().onChange([this] {
        fillCounties();
        pdcbCounty.ClearItemIndex(); // it was of another state
    });
    TQORCombo& pdcbCounty = field<TQORCombo>("pdcbCountyDescription", "County", "County").descriptions("CodeFIPS").required();
    TQORCombo& pdcbCountry = field<TQORCombo>("pdcbCountry", "Country", "Country").codes("CodeGeoCountry").required();

public:
    // An empty key in `place` means a new place. It decides the title, how load() fills the boxes
    // and how bSaveClick() stores them, and it keeps Delete out of the menu.
    explicit TfrmEpostal(const PostalPlace& place, bool managing = false) : TBaseOKCancelForm("PC01"), place_(place), managing_(managing) {
        setTable("CodeGeoLocation");
    }

private:
    void FormCreate() override {
        if (managing_ && !place_.key.isEmpty()) menu().addItem("Delete", [this] { remove(); });
        menu().addItem("Refresh", [this] {
            if (RefreshPrompt()) load();
        });
    }

    void FormShow() override {
        setWindowTitle(place_.key.isEmpty() ? "New Postal Code" : "Edit Postal Code");
        load();
    }

    void load() {
        if (!place_.key.isEmpty()) {
            const QString ofPlace = QString("GeoLocationKey = ") + place_.key;
            // The columns that the boxes edit are noted in seen_, because bSaveClick() sends the
            // update of an existing row through it.
            seen_.Read(table(), "PostalCode, City, StateCode, County, Country", ofPlace);
            GetFields(SelectStatement(table(), ofPlace));
        } else {
            // A new place starts from what the caller knows already. Without a state the combo is
            // left alone, and as a required field it must be filled before saving.
            pdePostal.Load(place_.postalCode);
            pdeCity.Load(place_.city);
            if (!place_.state.isEmpty()) pdcbState.SelectCode(place_.state);
            pdcbCountry.SelectDefault();
        }
        // Has to follow both branches, since the counties offered depend on the state just loaded.
        fillCounties();
        pdeCity.FocusEdit();
    }

    // The code of a county begins with that of its state.
    void fillCounties() {
        // Translates the letters of the state into its FIPS number, which narrows the county list.
        // FIPS numbers Texas 48 and its Harris County 48201, for instance.
        pdcbCounty.SetKeyType(
            db1.ExecuteCommand(QString("SELECT FIPSState FROM CodeGeoState WHERE StateCode = ") + QuotedStr(pdcbState.GetCDCode()))
                .trimmed());
    }

    void bSaveClick() override {
        if (MissingRequired()) return;
        try {
            const WaitCursor wait;
            TStoredProcedure save("QOREM_SAVE_POSTALCODE");
            if (!place_.key.isEmpty()) save["GeoLocationKey"].SetAsString(place_.key);
            save["PostalCode"].SetAsString(pdePostal.GetEditText());
            save["City"].SetAsString(pdeCity.GetEditText());
            save["State"].SetAsString(pdcbState.GetCDCode());
            save["County"].SetAsString(pdcbCounty.GetCDCode());
            save["Country"].SetAsString(pdcbCountry.GetCDCode());
            // A new place has no earlier row to compare with, so it is saved directly. For an
            // existing one a false from Replace() leaves the window open with the entries intact.
            if (place_.key.isEmpty())
                save.Execute();
            else if (!seen_.Replace([&] { save.Execute(); }))
                return;
        } catch (const ESQLError&) { // he has been told where the server has gone
            // Tells a refused save, which is reported here, from a lost connection. The window
            // stays open in both cases.
            return db1.Answers() ? showError("Unable to save Postal Code") : void();
        }
        TBaseOKCancelForm::bSaveClick();
    }

    void remove() {
        // The check comes before the question, so nobody is asked to confirm a deletion that can't
        // be done.
        if (!CodeMayBeDeleted("CodeGeoLocation", place_.key) || !confirm("Delete this postal code?\r")) return;
        db1.Execute(QString("DELETE FROM CodeGeoLocation WHERE GeoLocationKey = ") + place_.key);
        TBaseOKCancelForm::bSaveClick(); // the list is read again
    }

    PostalPlace place_;
    bool managing_;
    SeenRows seen_;
};

// All places, to pick one or to keep the table.
class TfrmPostalCode : public TBaseOKCancelForm {
    TQORxEdit& pdePostal = field<TQORxEdit>("pdePostal", "Postal Code")
                               .length(6)
                               .lookup([this] { search(); })
                               .onChange([this] { allowNew(); })
                               .onEnterKey([this] { search(); });
    TQORxEdit& pdeCity = field<TQORxEdit>("pdeCity", "City").length(30).onEnterKey([this] { search(); });
    TQORGridSQL& grid = widget("QORGridSQLPostalCode", new TQORGridSQL("GRID_LOOKUP_POSTAL"));

public:
    // `managing` turns the picker into an editor: it names the save item and makes bSaveClick()
    // open the line instead of returning it.
    TfrmPostalCode(const QString& postalCode, bool managing) : TBaseOKCancelForm("PC01"), postalCode_(postalCode), managing_(managing) {
        addSaveItem(managing ? "Edit" : "Select");
    }
    // Set by bSaveClick() from the current line; LookupPostalCode() reads its key after the window
    // was accepted.
    PostalPlace chosen;

private:
    void FormCreate() override {
        menu().addItem("Search", [this] { search(); });
        new_ = menu().addItem("New", [this] { add(); });
        connect(&grid, &TQORGridSQL::doubleClicked, this, handler([this] { bSaveClick(); }));
        grid.SetEmptyText("Type what you are looking for, then press Enter");
    }

    void FormShow() override {
        setWindowTitle(managing_ ? "Manage Postal Codes" : "Lookup Postal Code");
        pdePostal.Load(postalCode_);
        if (!postalCode_.isEmpty()) search();
        allowNew();
        // search() has moved the focus to the grid, which is of no use without rows.
        if (grid.GetRowCount() == 0) pdePostal.FocusEdit();
    }

    bool FormKeyDown(QKeyEvent& key) override {
        if (key.key() == Qt::Key_F5) return search(), true;
        if (key.key() == Qt::Key_F9) return bSaveClick(), true; // "Edit", too
        // The test for modifiers lets Alt+F4 through. Triggering a disabled action does nothing,
        // so F4 obeys allowNew() as well.
        if (key.key() == Qt::Key_F4 && key.modifiers() == Qt::NoModifier) return new_->trigger(), true;
        return TBaseOKCancelForm::FormKeyDown(key);
    }

    void search() {
        const QString postal = pdePostal.GetEditText().trimmed(), city = pdeCity.GetEditText().trimmed();
        if (postal.isEmpty() && city.isEmpty() && !AllRowsPrompt()) return;
        // The order is fixed, code before city, and an empty box is passed as NULL.
        grid.SetQORSQLParameters(NULLorQuotedStr(postal) + ", " + NULLorQuotedStr(city));
        // Replaces the opening hint, since an empty grid now means that nothing matched.
        grid.SetEmptyText("None");
        grid.RefreshSQL();
        const int rows = grid.GetRowCount();
        status().showMessage(
            QString("%1 postal %2 the search criteria").arg(QLocale::c().toString(rows), rows == 1 ? "code matches" : "codes match"));
        grid.view().setFocus();
    }

    // Surrounding blanks don't count: \" 7700 \" has four characters and leaves New disabled,
    // 77001 enables it. new_ is set in FormCreate(), so this can't run earlier.
    void allowNew() { new_->setEnabled(pdePostal.GetEditText().trimmed().size() >= 5); }

    void add() {
        if (AddPostalCode(pdePostal.GetEditText().trimmed(), pdeCity.GetEditText().trimmed())) search();
    }

    void bSaveClick() override {
        if (grid.GetRow() < 1) {
            inform("Type a postal code or a city and press Enter, then choose a line.");
            return pdePostal.FocusEdit();
        }
        const auto cell = [this](const char* caption) { return grid.CellText(QString::fromLatin1(caption)); };
        // Filled by position, so the cells must keep the order of the members of PostalPlace.
        chosen = {cell("GeoLocationKey"), cell("Postal Code"), cell("City"), cell("State"), cell("County"), cell("Country")};
        if (!managing_) return TBaseOKCancelForm::bSaveClick();
        // The list may be older than the table, so the row is looked for before the form opens on
        // it.
        if (!db1.DoesTableRowExist("CodeGeoLocation", "GeoLocationKey = " + chosen.key)) {
            showError("This postal code no longer exists. Another user may have deleted it.");
            return search();
        }
        TfrmEpostal form(chosen, true);
        if (form.ShowModal() == Accepted) search();
    }

    QString postalCode_;
    bool managing_;
    QAction* new_ = nullptr;
};

} // namespace

std::optional<PostalPlace> LookupPostalCode(const QString& postalCode) {
    TfrmPostalCode form(postalCode, false);
    if (form.ShowModal() != QDialog::Accepted) return {};
    return GotGeoAddress(form.chosen.key);
}

bool AddPostalCode(const QString& postalCode, const QString& city, const QString& state) {
    // No key is given, which makes this a new place. The form's code box is read-only, so the code
    // passed here is the one stored.
    TfrmEpostal form({.postalCode = postalCode, .city = city, .state = state});
    return form.ShowModal() == QDialog::Accepted;
}

void ManagePostalCodes() { TfrmPostalCode({}, true).ShowModal(); }
