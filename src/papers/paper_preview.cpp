/*
 * Shows a paper in a window while its pages are still being drawn, and lets it be printed or,
 * where allowed, exported. show opens the window first and then calls draw, which fills the
 * window's document; Finished takes the outcome and decides what may be done with the pages. Until
 * then Print and Export stay disabled. When draw throws, the window is closed and the exception
 * goes on to the caller.
 */
#include "papers/paper_preview.h"

#include "controls/long_work.h"
#include "controls/widgets/side_menu.h"
#include "core/files.h"
#include "core/paths.h"
#include "database/during_work.h"
#include "platform/desktop.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "platform/pages/page_preview.h"
#include "screens/forms/dialog_form.h"
#include "screens/session/security.h"

#include <QAction>
#include <QBoxLayout>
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
    void AllowExport() {
        // Placed by the name of the item that the constructor adds, so the two texts "Print" must
        // stay the same.
        export_ = menu().insertAfter("Print", "Export", [this] { exportPages(); });
        export_->setEnabled(false);
    }
    PageDocument& document() { return *document_; }
    void Finished(bool whole) {
        isWhole_ = whole;
        // The pages of a cancelled run can still be read, but not printed or exported. A run that
        // reached its end without a page gets a message in place of the pages.
        const bool isReady = whole && document_->pageCount() > 0;
        menu().SaveMenu()->setEnabled(isReady);
        if (export_) export_->setEnabled(isReady);
        showPlace();
        if (whole && !isReady)
            (new QVBoxLayout(PrintPreview1.viewport()))
                ->addWidget(new QLabel("There is nothing on file for what you have chosen"), 0, Qt::AlignCenter);
    }

private:
    PagePreview& PrintPreview1 = widget("PrintPreview1", new PagePreview);

    void FormCreate() override {
        PrintPreview1.setDocument(document_);
        PrintPreview1.setMinimumSize(500, 300);
        allowDuringWork(&PrintPreview1); // the first pages are read while the others are made
        connect(&PrintPreview1, &PagePreview::pageChanged, this, [this] { showPlace(); });
        menu().SaveMenu()->setEnabled(false);
        status().addPermanentWidget(new QLabel("Use Page Up / Down keys to scroll"));
        resize(1040, 760);
    }
    void FormShow() override { PrintPreview1.setFocus(); }
    void showPlace() {
        // A current page of 0 reads "Empty"; after a cancelled run it may read "Page 3 of 12
        // (Cancelled)".
        const int current = PrintPreview1.currentPage();
        status().showMessage((current ? QString("Page %1 of %2").arg(current).arg(document_->pageCount()) : "Empty") +
                             (isWhole_ ? "" : " (Cancelled)"));
    }
    void bSaveClick() override { print_(*document_); } // it stays open
    void exportPages() {
        const QString name =
            chooseSaveFile(this, "Export", AddBackSlash(SaveDialogFolder()) + SafeFileName(windowTitle()) + ".pdf", "PDF (*.pdf)");
        // Without a name nothing is written.
        if (!name.isEmpty()) writePdf(*document_, name, windowTitle());
    }

    QAction* export_ = nullptr;
    PageDocument* document_;
    // Used after show has returned, so whatever it refers to must live as long as the window. draw
    // is needed only while show runs.
    const std::function<void(const PageDocument&)> print_;
    // True from the start, or the status would say "Cancelled" while the pages are still being
    // drawn.
    bool isWhole_ = true;
};

void show(const QString& caption, const std::function<bool(PageDocument&)>& draw, std::function<void(const PageDocument&)> print,
          bool mayExport) {
    auto* shown = new TfrmDossier(caption, std::move(print));
    if (!shown->Open()) return;
    if (mayExport) shown->AllowExport();
    try {
        shown->Finished(draw(shown->document()));
    } catch (...) {
        shown->close(); // a part would look like the whole
        throw;
    }
}

} // namespace

bool PrintPaper(const PageDocument& document, const QString& title) {
    LongWork work("Printing", document.pageCount());
    // Each call counts one page, and the answer of Step goes straight back to printPages.
    return printPages(document, title, [&work] { return work.Step(); });
}

void ShowPaper(const QString& caption, const std::function<bool(PageDocument&)>& draw, std::function<void(const PageDocument&)> print) {
    show(caption, draw, std::move(print), false);
}

void ShowReport(const QString& caption, const std::function<bool(PageDocument&)>& draw, std::function<void(const PageDocument&)> print) {
    // The right is asked for anew with each report; ShowPaper offers no export, whoever opens it.
    show(caption, draw, std::move(print), MayExportReports());
}

bool MayExportReports() { return QORSecurityManager.HasObjectSecurity("ExportReport"); }
