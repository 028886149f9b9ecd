/*
 * Asks for the options of one paper, then previews or prints it. The opener registered as
 * "DOSSIER" finds the paper by name, joins its keys with stars and makes the checks that may stop
 * it. Evaluations go to the office's own templates if it has them; otherwise the dialog is shown.
 * The dialog uses one run to learn its captions and options, and a fresh run with the same keys
 * for each drawing.
 */
#include "controls/fields/check_box.h"
#include "core/messages.h"
#include "database/logs.h"
#include "database/working_panel.h"
#include "papers/paper_preview.h"
#include "platform/pages/page_document.h"
#include "printing/dossiers.h"
#include "printing/screens.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/record_form.h"
#include "screens/openers.h"
#include "screens/records/record_context.h"
#include "screens/requests.h"
#include "screens/session/user.h"
#include "terms/evaluation_forms.h"
#include "terms/requests.h"

#include <QScopeGuard>

namespace {

constexpr const char *meritForm = "frmPrepareMeritEvaluation", *satisfactionForm = "frmPrepareEmployeeSatisfaction";
bool isEvaluation(const QString& paper) { return paper == meritForm || paper == satisfactionForm; }

// Tells the user when not: a colleague may have deleted it while its screen or a list still showed it.
bool isThere(const Paper& paper, const QString& record) {
    using enum TQORContext;
    static const QHash<QString, TQORContext> masters{{"Employee_ID", Employee}, {"Customer_ID", Customer}, {"Division_ID", Division},
                                                     {"Contact_ID", Contact},   {"Order_ID", Order},       {"Assignment_ID", Assignment}};
    // Only the name of the paper's first key is looked up; a name that is not in the table counts
    // as Link.
    return StillExists(masters.value(paper.keys.value(0), Link), record);
}

// Asks what shall be printed, and whether it is looked at first.
class TfrmDossierOptions : public TBaseOKCancelForm {
public:
    TfrmDossierOptions(const Paper& paper, const QString& keys, std::function<void(const QString&)> printed)
        : paper_(paper), keys_(keys.split('*')), printed_(std::move(printed)) {
        addSaveItem("Print");
        // This run draws nothing. It needs a document to be made, but only its texts and options
        // are read.
        PageDocument none;
        PaperRun run(DossierPapers(), none);
        giveKeys(run);
        // More keys than the paper has names for means a list of records: one key name and
        // "12*15*20" give three keys, hence the other caption.
        setWindowTitle(keys_.size() > paper.keys.size() ? "Print RAVLS List" : run.text(paper.window));
        preview_ = run.text(paper.preview);
        for (const PaperRun::Option& option : run.options(paper)) {
            const QString caption = QString(option.caption).replace("{count}", QString::number(option.count));
            TQORCheckbox& box = field<TQORCheckbox>(qPrintable("cb" + option.name), qPrintable(caption)).notSaved();
            // An option that counts nothing is still shown, but cannot be ticked.
            box.SetEn(option.count != 0);
            options_.push_back({option.name, &box});
        }
        TQORCheckbox& preview = field<TQORCheckbox>("cbPreview", "Preview").notSaved();
        cbPreview = &preview;
    }
    // Joining restores the text that the constructor split, so this equals the key that the opener
    // passes to ShowScreen().
    QString Key() const override { return paper_.name + keys_.join('*'); }

private:
    void FormCreate() override {
        setMinimumWidth(std::max(380, fontMetrics().horizontalAdvance(windowTitle()) * 5 / 4 + 150)); // for its caption, in bold
    }
    void FormShow() override { cbPreview->FocusEdit(); }

    // Static, because the preview's print callback holds its own copy of the keys and must not
    // need the dialog. Evaluation forms are noted only after PrintPaper() has succeeded.
    static bool print(const PageDocument& document, const Paper& paper, const QStringList& keys) {
        if (!PrintPaper(document, paper.title)) return false;
        if (isEvaluation(paper.name)) NoteEvaluationForms(keys, paper.name == satisfactionForm);
        return true;
    }

    void giveKeys(PaperRun& run) const {
        // With one key name and the keys "12*15*20", the run gets all three as a selection, the
        // joined text as AsListed, and 12 alone under the key name. Names beyond the last key get
        // an empty text.
        run.select(paper_.keys.value(0), keys_); // some papers print several records
        run.give("AsListed", keys_.join('*'));   // in this order
        for (qsizetype i = 0; i < paper_.keys.size(); ++i) run.give(paper_.keys[i], keys_.value(i).trimmed());
    }

    void bSaveClick() override {
        if (!isThere(paper_, keys_.first())) {
            close();
            return;
        }
        hide();
        // Set before drawing, so that each early way out, an exception too, brings the dialog
        // back. Only dismiss() lets it stay hidden.
        auto again = qScopeGuard([this] { show(); }); // with all that was ticked
        if (cbPreview->GetChecked())
            ShowPaper(
                preview_.isEmpty() ? windowTitle() : preview_, [this](PageDocument& document) { return draw(document); },
                [&paper = paper_, keys = keys_](const PageDocument& document) { print(document, paper, keys); });
        else if (!printAtOnce())
            return;
        again.dismiss();
        // The opener's callback gets the first key, after a preview as well as after printing.
        if (printed_) printed_(keys_.first());
        TBaseOKCancelForm::bSaveClick();
    }

    // False when it was cancelled, or no printer took it.
    bool printAtOnce() {
        PageDocument document;
        if (!draw(document)) return false;
        if (document.pageCount() > 0) return print(document, paper_, keys_);
        inform("There is nothing to print.");
        // An empty document counts as done, so the dialog is not shown again.
        return true;
    }

    bool draw(PageDocument& document) {
        PaperRun run(DossierPapers(), document);
        GiveCircumstances(run);
        giveKeys(run);
        for (const auto& [name, box] : options_) run.give(name, box->GetChecked() ? "1" : "0");
        // Declared after the run and so destroyed before it, which keeps the reference in its
        // cancel callback valid.
        const WorkingPanel working([&run] { run.cancel(); });
        return run.draw(paper_.name);
    }

    const Paper& paper_;
    const QStringList keys_;
    const std::function<void(const QString& key)> printed_;
    QString preview_;
    std::vector<std::pair<QString, TQORCheckbox*>> options_;
    TQORCheckbox* cbPreview = nullptr;
};

// True means that the request to the templates has gone out and no dialog is wanted.
bool printedByTemplate(const QString& paper, const QStringList& assignments) {
    if (!isEvaluation(paper) || !HasOwnEvaluationForms()) return false;
    LogCmd("PrintDossier - CustomRavls");
    Request(PrintEvaluations{paper == satisfactionForm, assignments});
    return true;
}

} // namespace

void RegisterPrintingScreens() {
    RegisterDefaultPrinter();
    RegisterPayrollReport();
    RegisterReporter();
    const auto open = [](const Opening& opening) {
        const Paper* paper = DossierPapers().Find(opening.detail);
        if (!paper) return showError(QString("\"%1\" has no printed form yet.").arg(opening.detail));
        // A row that has no key of its own is found by its owner's too.
        const bool isTwofold = paper->keys.size() > 1 && !opening.owner.contains('*');
        // Record 7 and owner 42 give "7*42" for a paper with two key names. An owner that already
        // holds a star, such as a range of dates, is taken as it stands.
        const QString keys = isTwofold ? opening.record + '*' + opening.owner : opening.owner;
        LogCmd("PrintDossier - FormName: " + opening.detail + ", FormKey: " + keys);
        if (!CanOpen("DOSSIER")) return;
        if (!isThere(*paper, keys.section('*', 0, 0)) || !TBaseForm::StoredFirst(opening.owner)) return;
        if (printedByTemplate(paper->name, keys.split('*'))) return;
        ShowScreen<TfrmDossierOptions>(paper->name + keys, *paper, keys, opening.added);
    };
    RegisterOpener("DOSSIER", open, [] { return User.IsPrintDossier; });
}
