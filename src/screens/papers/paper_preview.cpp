/*
 * Opens a window on an empty document, lets the caller draw its pages into it, and prints from
 * there when the user asks. ShowPaper passes the answer of draw to Finished, which unlocks Print
 * and brings the status line up to date. The window comes first so that the early pages can be
 * read while later ones are still being made; where it doesn't open, draw isn't called.
 */
#include "screens/papers/paper_preview.h"

#include "controls/side_menu.h"
#include "database/pump.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_preview.h"
#include "screens/dialog_form.h"

#include <QAction>
#include <QLabel>
#include <QStatusBar>

namespace {

// The finished pages on the screen.
class TfrmDossier : public TBaseOKCancelForm {
public:
    TfrmDossier(const QString& caption, std::function<void(const PageDocument&)> print)
        : document_(new PageDocument(this)), print_(std::move(print)) {
        addSaveItem("Print");
        setWindowTitle(caption);
    }
    PageDocument& document() { return *document_; }
    // With false from draw, the pages made so far stay readable but can't be printed, and the
    // status line says so. A whole paper without a page can't be printed either.
    void Finished(bool whole) {
        isWhole_ = whole;
        menu().SaveMenu()->setEnabled(whole && document_->pageCount() > 0);
        showPlace();
    }

private:
    PagePreview& PrintPreview1 = widget("PrintPreview1", new PagePreview);

    void FormCreate() override {
        TBaseOKCancelForm::FormCreate();
        PrintPreview1.setDocument(document_);
        PrintPreview1.setMinimumSize(700, 500);
        allowDuringWork(&PrintPreview1); // the first pages are read while the others are made
        connect(&PrintPreview1, &PagePreview::pageChanged, this, [this] { showPlace(); });
        // Print stays locked until Finished knows that the paper is whole.
        menu().SaveMenu()->setEnabled(false);
        status().addPermanentWidget(new QLabel("Use Page Up / Down keys to scroll"));
        resize(1040, 760);
    }
    void FormShow() override {
        TBaseOKCancelForm::FormShow();
        PrintPreview1.setFocus();
    }
    void showPlace() {
        const int current = PrintPreview1.currentPage();
        status().showMessage((current ? QString("Page %1 of %2").arg(current).arg(document_->pageCount()) : "Empty") +
                             (isWhole_ ? "" : " (Cancelled)"));
    }
    void bSaveClick() override { print_(*document_); } // it stays open

    PageDocument* document_;
    const std::function<void(const PageDocument&)> print_;
    // True from the start, or turning pages during the drawing would already show "(Cancelled)".
    bool isWhole_ = true;
};

} // namespace

void ShowPaper(const QString& caption, const std::function<bool(PageDocument&)>& draw,
               std::function<void(const PageDocument&)> print) {
    auto* shown = new TfrmDossier(caption, std::move(print));
    if (shown->Open()) shown->Finished(draw(shown->document()));
}
