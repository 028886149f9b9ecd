/*
 * Asks for words and for the places to look in, runs the search and opens its results. A stored
 * search is read into a TextSearch, FormCreate spreads that over the fields, and bSaveClick
 * gathers it again, stores it under a key and executes that key. Places and limits travel in one
 * string of slash-delimited parts, which chosenPlaces writes and loadLimits reads back. When a
 * search fails the dialog stays open with what was typed.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "matching/text_search/search.h"
#include "matching/text_search/windows.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/session/user.h"

#include <QAction>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QRegularExpression>

namespace {

// What is searched for, and where.
class TfrmZentraSearchCriteria : public TBaseOKCancelForm {
public:
    // An empty key starts a new search with only Active Resumes ticked; any other key loads the
    // search that is to be changed.
    TfrmZentraSearchCriteria(const QString& search, bool advanced) : TBaseOKCancelForm("ZS01") {
        if (search.isEmpty())
            search_.places = "/ACTRES/";
        else
            search_ = GetZentraSearchCriteria(search);
        // The argument can turn a stored basic search into an advanced one, but false doesn't turn
        // an advanced one back.
        search_.advanced = advanced || search_.advanced;
    }
    QString found; // the search, once it has been run

private:
    QGroupBox& words = group("Search For");
    TQORRadioButton& rbBasic = field<TQORRadioButton>("rbBasic", "&Basic").left().onChange([this] { modeChanged(); });
    TQORRadioButton& rbAdvanced = field<TQORRadioButton>("rbAdvanced", "&Advanced").beside().onChange([this] { modeChanged(); });
    TQORxEdit& pdeQuickSearchText = field<TQORxEdit>("pdeQuickSearchText", "Find").length(150).wide().onEnterKey([this] { bSaveClick(); });
    QLabel& lblExample = widget("lblExample", new QLabel("Example : +tax +accountant\n"
                                                         "This search will return items containing tax and accountant."));
    TQORxMemo& pdeBooleanSearch = field<TQORxMemo>("pdeBooleanSearch", "Boolean Query").length(150).lines(3).wide();
    TQORCheckbox& ckFreeText = field<TQORCheckbox>("ckFreeText", "&Use Free Text Query").left();

    QGroupBox& places = group(" Search In ");
    TQORCheckbox& ckActiveResumes = field<TQORCheckbox>("ckActiveResumes", "Active Resumes").left();
    TQORCheckbox& ckBiography = field<TQORCheckbox>("ckBiography", "Biography").right();
    TQORCheckbox& ckHistoryComments = field<TQORCheckbox>("ckHistoryComments", "History Comments").left();
    TQORCheckbox& ckDates = field<TQORCheckbox>("ckDates", "Use Application Date Range").left().onChange([this] { limitsChanged(); });
    TQORxDate& pdeStartDate = field<TQORxDate>("pdeStartDate", "Application Date Range").left();
    TQORxDate& pdeEndDate = field<TQORxDate>("pdeEndDate", "to ").beside();
    TQORCheckbox& ckStatus = field<TQORCheckbox>("ckStatus", "Use Employee Status").left().onChange([this] { limitsChanged(); });
    TQORCombo& pdcbStatus = field<TQORCombo>("pdcbStatus", "Status").codes("IO_EmployeeStatus").left();

    // Ties each box to its part of the places string, so a further place needs one more entry
    // here. The entries refer to the boxes above and must be declared after them, as members are
    // initialized in the order of their declaration.
    const struct {
        TQORCheckbox& box;
        const char* place;
    } boxes_[3] = {{ckActiveResumes, "/ACTRES/"}, {ckBiography, "/BIO/"}, {ckHistoryComments, "/COM/"}};
    TextSearch search_;

    void FormCreate() override {
        QAction* tips = menu().addItem("Search Tips", [] { OpenScreen({.screen = "SEARCHTIPS"}); });
        tips->setEnabled(CanOpen("SEARCHTIPS"));
        places.setContextMenuPolicy(Qt::ActionsContextMenu);
        for (const bool all : {true, false}) {
            auto* choice = new QAction(all ? "Select &All" : "&Unselect All", &places);
            connect(choice, &QAction::triggered, this, [this, all] {
                for (const auto& each : boxes_) each.box.SetChecked(all);
            });
            places.addAction(choice);
        }
        for (const auto& each : boxes_) each.box.SetChecked(search_.Looks(each.place));
        pdeBooleanSearch.edit()->installEventFilter(this);
        loadLimits();
        ckFreeText.SetChecked(search_.freeText);
        (search_.advanced ? rbAdvanced : rbBasic).SetChecked(true);
        (search_.advanced ? static_cast<TQORPanel&>(pdeBooleanSearch) : pdeQuickSearchText).SetEditText(search_.words);
    }

    void FormShow() override { focusWords(); }
    void SecurityChanged() override { // who may only read may search
        TBaseOKCancelForm::SecurityChanged();
        // Has to follow the call of the base class, which would otherwise have the last word on
        // this item.
        menu().SaveMenu()->setEnabled(true);
    }
    void focusWords() { (rbAdvanced.GetChecked() ? static_cast<TQORPanel&>(pdeBooleanSearch) : pdeQuickSearchText).FocusEdit(); }

    bool eventFilter(QObject* edit, QEvent* event) override { // Enter searches, here too
        const auto* key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event) : nullptr;
        // Qt has two keys for this, Key_Return on the main block and Key_Enter on the keypad.
        // Whatever else happens in the memo goes on to the base class.
        if (!key || (key->key() != Qt::Key_Return && key->key() != Qt::Key_Enter)) return TBaseOKCancelForm::eventFilter(edit, event);
        runHandler([this] { bSaveClick(); });
        // True ends the event here, so the memo doesn't add a line break as well.
        return true;
    }

    // /APPDATE:'01/01/2026':NULL//STATUS='1'/
    void loadLimits() {
        // A date that is NULL leaves its group empty: /APPDATE:'01/01/2026':NULL/ fills the start
        // with 01/01/2026 and clears the end. The patterns must keep in step with what
        // chosenPlaces writes.
        static const QRegularExpression dates("/APPDATE:(?:'([^']*)'|NULL):(?:'([^']*)'|NULL)/"), status("/STATUS='(.)'/");
        if (const auto found = dates.match(search_.places); found.hasMatch()) {
            ckDates.SetChecked(true);
            pdeStartDate.SetEditText(found.captured(1));
            pdeEndDate.SetEditText(found.captured(2));
        }
        if (const auto found = status.match(search_.places); found.hasMatch()) {
            ckStatus.SetChecked(true);
            pdcbStatus.SetEditText(found.captured(1));
        }
        // Needed even when neither pattern was found, so that the fields of unticked limits start
        // out disabled.
        limitsChanged();
    }
    // Unticking a limit only disables its fields and keeps their values. That does no harm to the
    // search, since chosenPlaces goes by the boxes.
    void limitsChanged() {
        pdeStartDate.SetEn(ckDates.GetChecked());
        pdeEndDate.SetEn(ckDates.GetChecked());
        pdcbStatus.SetEn(ckStatus.GetChecked());
    }

    // Both radio buttons call this, and it looks at rbAdvanced alone, so the outcome is the same
    // whichever called. The field of the mode that was left is cleared: words aren't carried over
    // from one mode to the other.
    void modeChanged() {
        const bool advanced = rbAdvanced.GetChecked();
        pdeQuickSearchText.SetEn(!advanced);
        pdeBooleanSearch.SetEn(advanced);
        ckFreeText.SetEn(advanced);
        // Free text belongs to the advanced mode; a tick left over from there would otherwise be
        // stored with a basic search.
        if (!advanced) ckFreeText.SetChecked(false);
        (advanced ? static_cast<TQORPanel&>(pdeQuickSearchText) : pdeBooleanSearch).Clear();
        // While FormCreate sets the mode the form isn't visible yet; FormShow sets the focus then.
        if (isVisible()) focusWords();
    }

    // Limits alone name no place, so without a ticked place the result is empty, whatever the
    // dates and the status say, and bSaveClick refuses it. Active Resumes and Biography with
    // status 1 give /ACTRES//BIO//STATUS='1'/.
    QString chosenPlaces() const {
        QString chosen;
        for (const auto& each : boxes_)
            if (each.box.GetChecked()) chosen += each.place;
        if (chosen.isEmpty()) return {};
        if (ckDates.GetChecked()) chosen += "/APPDATE:" + pdeStartDate.GetSQLText() + ':' + pdeEndDate.GetSQLText() + '/';
        // A ticked box without a chosen status adds no limit.
        if (ckStatus.GetChecked() && pdcbStatus.HasValue()) chosen += "/STATUS=" + QuotedStr(pdcbStatus.GetCDCode()) + '/';
        return chosen;
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        if (ckDates.GetChecked() && pdeEndDate.RefusesToEndBefore(pdeStartDate.GetDate())) return;
        search_.places = chosenPlaces();
        if (search_.places.isEmpty()) {
            inform("Please check at least one of the \"Search In\" options");
            return ckActiveResumes.FocusEdit();
        }
        search_.advanced = rbAdvanced.GetChecked();
        search_.freeText = ckFreeText.GetChecked();
        search_.words = search_.advanced ? pdeBooleanSearch.GetEditText() : pdeQuickSearchText.GetEditText();
        // Storing comes before running because ExecuteSearch is given nothing but the key. Without
        // a key there is nothing to run, and the dialog stays open.
        const QString key = AddUpdateRecentSearch(search_);
        if (key.isEmpty()) return;
        if (!run(key)) return focusWords(); // he can mend what he typed
        // Set only after a search has run: LoadZentraSearchCriteriaForm takes an empty value as a
        // dialog that was given up.
        found = key;
        TBaseOKCancelForm::bSaveClick();
    }

    // The form is disabled meanwhile, so that a second Enter can't start another search. The guard
    // enables it on every way out and before the caller goes on, which focusWords relies on, as a
    // disabled widget takes no focus. A search that failed is deleted again under its key.
    bool run(const QString& key) {
        setEnabled(false);
        const auto again = qScopeGuard([this] { setEnabled(true); });
        if (ExecuteSearch(key)) return true;
        DeleteSearchCriteria(key);
        return false;
    }
};

} // namespace

void LoadZentraSearchCriteriaForm(const QString& search, bool advanced) {
    // A negative answer ends this before the user is asked for anything.
    if (g_wq.NewWindow() < 0) return;
    TfrmZentraSearchCriteria dialog(search, advanced);
    dialog.ShowModal();
    if (dialog.found.isEmpty()) return;
    AdjustRecentSearches();
    LoadZentraSearchResultsForm(dialog.found, true);
}
