/*
 * Keeps profiles and their mappings of pay codes in two grids side by side. The selected profile
 * governs the right grid: showMappings reads it by the id from profile() and sets which buttons
 * can be used. Two small dialogs insert or update rows, deletions go through a stored procedure,
 * and afterwards the grids are read again from the database rather than changed in place.
 */
#include "timeslips/imports/pay_code_profiles.h"

#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/questions.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "screens/forms/dialog_form.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QBoxLayout>
#include <QGroupBox>
#include <QPushButton>
#include <QStatusBar>

// Customers have their own names for pay codes. A profile says what each means; the import of mapped files reads
// them.

namespace {

class TfrmTimecardBatchImportAddMappingProfile : public TBaseOKCancelForm {
public:
    TfrmTimecardBatchImportAddMappingProfile() { setWindowTitle("Add Mapping Profile"); }
    // Name of the profile that was made. It stays empty after a cancel or a failed insert, which
    // tells addProfile whether there is a row to select.
    QString added;

private:
    TQORxEdit& pdeName = field<TQORxEdit>("pdeName", "Profile Name").required().length(50).wide();
    TQORxMemo& pdmemoDescription = field<TQORxMemo>("pdmemoDescription", "Description").length(254).lines(3).wide();

    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        // With something missing nothing is inserted, but the base is still called, as in the
        // dialog for mappings.
        if (!MissingRequired()) {
            db1.Execute("INSERT INTO IMPORT_TC_PAYCODE_FORMAT (Format_Name, Format_Description) SELECT " + pdeName.GetSQLText() + ", " +
                        pdmemoDescription.GetSQLText());
            added = pdeName.GetEditText();
        }
        TBaseOKCancelForm::bSaveClick();
    }
};

// Works in two ways, told apart by whether our code is given. For an existing mapping the
// customer's code is locked, because the update finds the row by the profile and that code.
class TfrmTimecardBatchImportAddEditMapping : public TBaseOKCancelForm {
public:
    TfrmTimecardBatchImportAddEditMapping(const QString& profile, const QString& theirs = {}, const QString& ours = {})
        : profile_(profile), isNew_(ours.isEmpty()) {
        setWindowTitle(isNew_ ? "Add Pay Code Mapping" : "Edit Pay Code Mapping");
        pdeToMap.Load(theirs);
        pdeToMap.SetIsReadOnly(!isNew_);
        pdcbPayCode.Load(ours);
    }

private:
    const QString profile_;
    const bool isNew_;
    TQORxEdit& pdeToMap = field<TQORxEdit>("pdeToMap", "PayCode to Map").required().length(50).left();
    TQORCombo& pdcbPayCode = field<TQORCombo>("pdcbPayCode", "Calvane Pay Code").codes("CodePayBill").required().left();

    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        if (MissingRequired()) return TBaseOKCancelForm::bSaveClick();
        const QString ours = QuotedStr(pdcbPayCode.GetCDCode()), theirs = pdeToMap.GetSQLText();
        db1.Execute(isNew_ ? "INSERT INTO IMPORT_TC_PAYCODE_MAPPING (Format_ID, PayCode_ToMap, Calvane_PayCode) SELECT " + profile_ + ", " +
                                 theirs + ", " + ours
                           : "UPDATE IMPORT_TC_PAYCODE_MAPPING SET Calvane_PayCode = " + ours + " WHERE Format_ID = " + profile_ +
                                 " AND PayCode_ToMap = " + theirs);
        TBaseOKCancelForm::bSaveClick();
    }
};

class TfrmPayCodeMapping : public TBaseScrollForm {
public:
    explicit TfrmPayCodeMapping(const QString& profile) : first_(profile) {
        FCaptionHeader = "Pay Code Mapping";
        setWindowTitle(FCaptionHeader);
    }

private:
    const QString first_;
    TQORGridSQL& ImportFormatGrid = *new TQORGridSQL("GRID_TIMECARD_IMPORT_FORMATS");
    TQORGridSQL& PayCodeDataMappingGrid = *new TQORGridSQL("GRID_TIMECARD_IMPORT_PAYCODE_MAPPINGS");
    QPushButton *deleteProfile_ = nullptr, *addMapping_ = nullptr, *deleteMapping_ = nullptr, *editMapping_ = nullptr;

    void FormCreate() override {
        auto& both = widget("pnlGrids", new QWidget);
        auto* sides = new QHBoxLayout(&both);
        sides->setContentsMargins(0, 0, 0, 0);
        sides->setSpacing(12);
        QBoxLayout* left = side(*sides, "Profiles", ImportFormatGrid);
        button(*left, "Add", [this] { addProfile(); });
        deleteProfile_ = button(*left, "Delete", [this] { deleteProfile(); });
        QBoxLayout* right = side(*sides, "Data Mapping", PayCodeDataMappingGrid);
        addMapping_ = button(*right, "Add", [this] { editMapping({}, {}); });
        deleteMapping_ = button(*right, "Delete", [this] { deleteMapping(); });
        editMapping_ = button(*right, "Edit", [this] { editSelected(); });
        ImportFormatGrid.SetEmptyText("Add makes the first profile");
        PayCodeDataMappingGrid.SetEmptyText("Add says what a code in the file means");
        connect(&ImportFormatGrid, &TQORGridSQL::clicked, this, handler([this] { showMappings(); }));
        connect(&PayCodeDataMappingGrid, &TQORGridSQL::doubleClicked, this, handler([this] { editSelected(); }));
    }

    static QBoxLayout* side(QBoxLayout& sides, const char* title, TQORGridSQL& list) {
        auto* group = new QGroupBox(title);
        auto* column = new QVBoxLayout(group);
        list.setMinimumSize(350, 240);
        column->addWidget(&list);
        auto* buttons = new QHBoxLayout;
        column->addLayout(buttons);
        // The stretch comes before the buttons and so pushes them to the right; the caller adds
        // them to the row returned.
        buttons->addStretch(1);
        sides.addWidget(group);
        return buttons;
    }

    QPushButton* button(QBoxLayout& row, const char* caption, std::function<void()> run) {
        auto* button = new QPushButton(caption);
        // In a dialog Enter can press an auto-default button, and Delete is among these.
        button->setAutoDefault(false);
        connect(button, &QPushButton::clicked, this, handler(std::move(run)));
        row.addWidget(button);
        return button;
    }

    void FormShow() override {
        showProfiles("ID", first_);
        ImportFormatGrid.setFocus();
    }

    // Row 0 and below count as no choice. The id goes into statements unquoted, so -1 keeps them
    // well formed when there is none.
    QString profile() const { return ImportFormatGrid.GetRow() > 0 ? ImportFormatGrid.CellText("ID") : "-1"; }
    QString mapped(const char* caption) const { return PayCodeDataMappingGrid.CellText(caption); }

    void showProfiles(const QString& caption = {}, const QString& value = {}) {
        ImportFormatGrid.RefreshSQL();
        // Nothing is selected here without a value, as after a cancelled Add or a deletion.
        // FormShow looks for an id, addProfile for a name, hence the caption.
        if (!value.isEmpty()) ImportFormatGrid.SelectRow({caption}, {value});
        showCount(ImportFormatGrid, "format");
    }

    void showMappings() {
        PayCodeDataMappingGrid.RefreshSQL(profile());
        showCount(PayCodeDataMappingGrid, "data mapping");
        // A new mapping needs a profile to belong to, while editing or deleting one needs a row.
        // The state follows the row counts, so it has to be set again after each change to the
        // mappings.
        const bool hasProfile = ImportFormatGrid.GetRowCount() > 0, hasCodes = PayCodeDataMappingGrid.GetRowCount() > 0;
        deleteProfile_->setEnabled(hasProfile);
        addMapping_->setEnabled(hasProfile);
        editMapping_->setEnabled(hasCodes);
        deleteMapping_->setEnabled(hasCodes);
    }

    void showCount(const TQORGridSQL& list, const QString& what) {
        const int count = list.GetRowCount();
        // Both lists share the status bar, so the count shown last replaces the other.
        status().showMessage(QString("%1 %2 currently available").arg(count).arg(Pluralize(what, "s", true, count)));
    }

    void addProfile() {
        TfrmTimecardBatchImportAddMappingProfile dialog;
        dialog.ShowModal();
        showProfiles("Format", dialog.added);
    }

    void editSelected() {
        // An empty code means that no mapping is selected, and then nothing opens.
        if (const QString theirs = mapped("Code in File"); !theirs.isEmpty()) editMapping(theirs, mapped("Pay Code"));
    }

    void editMapping(const QString& theirs, const QString& ours) {
        // Empty codes open the dialog for a new mapping. The list is read again even after a
        // cancel.
        TfrmTimecardBatchImportAddEditMapping(profile(), theirs, ours).ShowModal();
        showMappings();
    }

    void remove(const QString& code) {
        const WaitCursor wait;
        // One procedure serves both deletions: deleteProfile passes (ALL) in place of a code.
        db1.Execute("EXECUTE DELETE_MAPPING_PROFILE " + profile() + ", " + QuotedStr(code));
    }

    void deleteProfile() {
        if (!MessageDelete()) return;
        // Set up before the deletion, so that the list is read again on every way out, also when
        // remove throws. The guard runs in a destructor, which no exception may leave, hence
        // runHandler around the refresh.
        const auto showWhatIsLeft = qScopeGuard([this] { runHandler([this] { showProfiles(); }); });
        remove("(ALL)");
        inform("Delete successful");
    }

    void deleteMapping() {
        if (!MessageDelete()) return;
        // Only the mappings are read again, since the profiles stay. The code to delete is taken
        // from the selected row before that happens.
        const auto showWhatIsLeft = qScopeGuard([this] { runHandler([this] { showMappings(); }); });
        remove(mapped("Code in File"));
        inform("Delete successful");
    }
};

} // namespace

void EditPayCodeProfiles(const QString& profile) {
    if (g_wq.NewWindow() < 0) return;
    TfrmPayCodeMapping(profile).ShowModal();
}
