/*
 * Shows the internal log in a read-only modal window, as it stood when the window was created.
 */
#include "controls/widgets/side_menu.h"
#include "database/logs.h"
#include "screens/forms/form.h"

#include <QFontDatabase>
#include <QPlainTextEdit>

namespace {

class TfrmInternalLogView : public TBForm {
    void FormCreate() override {
        setWindowTitle("Debug");
        menu().addItem("Close", [this] { close(); });
        auto& memo = widget("Memo1", new QPlainTextEdit(InternalLog().join(u'\n')));
        memo.setReadOnly(true);
        memo.setStyleSheet("background: white;"); // a page to read, not a field that is closed
        // Unwrapped, a line on the screen is a line of the log.
        memo.setLineWrapMode(QPlainTextEdit::NoWrap);
        memo.setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
        // Starts the view at the end of the log.
        memo.moveCursor(QTextCursor::End);
        resize(900, 560);
    }
};

} // namespace

void ShowInternalLog() { TfrmInternalLogView().ShowModal(); }
