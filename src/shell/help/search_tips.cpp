/*
 * Shows an HTML page from the program's read-only folder in a frameless browser, with the form's
 * status bar hidden.
 */
#include "core/paths.h"
#include "screens/forms/form.h"

#include <QFile>
#include <QStatusBar>
#include <QTextBrowser>

namespace {

class SearchTips : public TBForm {
    void FormCreate() override {
        setWindowTitle("Search Tips");
        auto& page = widget("Tips", new QTextBrowser);
        page.setFrameShape(QFrame::NoFrame);
        page.setStyleSheet("background: white; border: none;"); // a page to read, not a field that is closed
        QFile file(FindFile(GetReadOnlyPathApplication() + "SearchTips.html"));
        // When the file can't be opened, the page stays empty and the window still opens.
        if (file.open(QIODevice::ReadOnly)) page.setHtml(QString::fromUtf8(file.readAll()));
        status().hide();
        resize(620, 560);
    }
};

} // namespace

void ShowSearchTips() { ShowScreen<SearchTips>({}); }
