/*
 * Runs a command for a derived form and shows all result sets it returns as plain text, in columns
 * padded with blanks that line up because the font is fixed and lines do not wrap.
 */
#include "customers/answer_form.h"

#include "controls/widgets/side_menu.h"
#include "database/database.h"

#include <QFontDatabase>
#include <QLabel>
#include <QPlainTextEdit>
#include <algorithm>

namespace {

// All of an answer is seen at once: what matters most may stand in its last line.
class AnswerText : public QPlainTextEdit {
    // With a line spacing of 15, 30 lines ask for a height of 480; 10 lines would come to 180 and
    // get 280.
    QSize sizeHint() const override { return {440, std::max(280, (blockCount() + 2) * fontMetrics().lineSpacing())}; }
};

} // namespace

TAnswerForm::TAnswerForm(const char* screenID)
    : TBaseScrollForm(screenID), heading_(widget("lblHeading", new QLabel)), answer_(widget("mSummaryInfo", new AnswerText)) {
    answer_.setReadOnly(true);
    answer_.setLineWrapMode(QPlainTextEdit::NoWrap);
    answer_.setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    answer_.setPlaceholderText("Nothing on file yet");
}

void TAnswerForm::Ask(const QString& command, const QString& heading) {
    heading_.setText(heading);
    heading_.setVisible(!heading.isEmpty());
    QStringList lines;
    for (const ResultSet& answer : db1.QueryAll(command)) {
        if (!lines.isEmpty()) lines.append(QString());
        // Widths start at 0 and belong to one answer, so a wide value does not stretch the next
        // answer.
        std::vector<qsizetype> widths(answer.columnCount());
        for (int column = 0; column < answer.columnCount(); ++column)
            for (int row = 0; row < answer.rowCount(); ++row) widths[column] = std::max(widths[column], answer.value(row, column).size());
        for (int row = 0; row < answer.rowCount(); ++row) {
            QString line;
            for (int column = 0; column < answer.columnCount(); ++column)
                line += answer.value(row, column).leftJustified(widths[column]) + "  ";
            lines.append(line.trimmed());
        }
    }
    answer_.setPlainText(lines.join('\n'));
    // The size hint follows the text, so the layout must ask for it again.
    answer_.updateGeometry();
}
