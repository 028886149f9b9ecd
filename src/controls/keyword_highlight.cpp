/*
 * Searches the document once for each word and hands all finds over as one set, which replaces the
 * edit's earlier extra selections; with no words it clears them.
 */
#include "controls/keyword_highlight.h"

#include <QTextEdit>

int HighLightKeyWords(QTextEdit& edit, const QStringList& words, const QColor& colour) {
    QList<QTextEdit::ExtraSelection> marks;
    int first = -1;
    for (const QString& word : words) {
        if (word.trimmed().isEmpty()) continue;
        QTextCursor found(edit.document());
        // Each search goes on behind the last find, so "aa" is marked twice in "aaaa".
        while (!(found = edit.document()->find(word.trimmed(), found)).isNull()) {
            QTextEdit::ExtraSelection mark;
            mark.cursor = found;
            mark.format.setBackground(colour);
            marks.append(mark);
            if (first < 0 || found.selectionStart() < first) first = found.selectionStart();
        }
    }
    edit.setExtraSelections(marks);
    return first;
}
