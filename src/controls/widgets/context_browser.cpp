/*
 * Shows one chosen record out of several linked ones, with a button for each kind and, if wished,
 * a table of its past events. The caller sets the keys it knows with SetKey; DBPopulate then lets
 * the server complete them, fills records_ and picks the kind to show. A click and
 * SetContextSelected both end in showKind, which writes the labels and asks for the history. Link
 * stands at index 0 and gets nothing from the server: it lists the titles of the others. Opening a
 * record is left to whoever listens to jumpToContext.
 */
#include "controls/widgets/context_browser.h"

#include "controls/house_style.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/database.h"

#include <QContextMenuEvent>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QToolButton>
#include <QTreeWidget>

TQORLabelContextBrowser::TQORLabelContextBrowser(QWidget* parent, bool showHistory)
    : QWidget(parent), title_(new QLabel), details_(new QLabel) {
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(house::columnGap);
    auto* buttons = new QVBoxLayout;
    buttons->setSpacing(1);
    for (int i = 0; i < kinds; ++i) {
        auto* button = records_[i].button = new QToolButton;
        button->setText(ContextTitle(TQORContext(i)));
        button->setCheckable(true);
        // Exclusive among the buttons of one parent, so checking one in showKind unchecks the
        // last.
        button->setAutoExclusive(true);
        button->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        if (i > 0) button->hide(); // one that was shown now, without its window, would take the keyboard
        button->installEventFilter(this);
        connect(button, &QToolButton::clicked, this, handler([this, i] {
                    clicked_ = TQORContext(i);
                    showKind(clicked_);
                }));
        buttons->addWidget(button);
    }
    buttons->addStretch();
    row->addLayout(buttons);

    auto* texts = new QVBoxLayout;
    QFont bold = title_->font();
    bold.setBold(true);
    title_->setFont(bold);
    for (QLabel* label : {title_, details_}) {
        label->setTextFormat(Qt::PlainText);
        texts->addWidget(label);
    }
    details_->setAlignment(Qt::AlignTop);
    details_->setTextInteractionFlags(Qt::TextSelectableByMouse);
    texts->addStretch();
    row->addLayout(texts, 2);

    if (showHistory) {
        history_ = new QTreeWidget;
        history_->setHeaderLabels({"Date", "Event", "Comment"});
        history_->setRootIsDecorated(false);
        history_->setMinimumHeight(150);
        row->addWidget(history_, 3);
    }
    // Comes last, as it writes to the labels and looks at history_.
    showKind(TQORContext::Link);
}

// clicked_ stays as it is, so the next DBPopulate goes back to the kind that was clicked last.
void TQORLabelContextBrowser::Clear() {
    for (Record& record : records_) {
        record.key.clear();
        record.button->setVisible(&record == records_);
    }
    showKind(TQORContext::Link);
}

void TQORLabelContextBrowser::DBPopulate() {
    QStringList keys;
    for (int i = 1; i <= 6; ++i) keys.append(NULLorQuotedStr(records_[i].key));
    // Row i - 1 of the answer describes kind i: kind 3 has its title in row 2, column 0, and its
    // details in the columns after that.
    const ResultSet rows = db1.Query(QString("EXECUTE QOR_CONTEXTBROWSER ") + keys.join(", "));
    for (int i = 1; i <= 6; ++i) {
        Record& record = records_[i];
        record.title = rows.value(i - 1, 0);
        record.details.clear();
        for (int column = 1; column < rows.columnCount(); ++column) record.details.append(rows.value(i - 1, column));
        record.key = rows.value(7, i); // the last row holds the keys
        record.button->setVisible(!record.key.isEmpty());
        record.button->setToolTip(QString("%1 - %2  [%3]").arg(ContextTitle(TQORContext(i)), record.title, record.key));
    }
    // If clicked_ is 5 and only 1 and 3 have keys, 3 is shown, but clicked_ remains 5 and is tried
    // again for the next item.
    SetContextSelected(clicked_);
}

void TQORLabelContextBrowser::SetContextSelected(TQORContext kind) {
    // Ends at 0 at the latest, which is shown without needing a key.
    int nearest = int(kind);
    while (nearest > 0 && records_[nearest].key.isEmpty()) --nearest;
    showKind(TQORContext(nearest));
}

void TQORLabelContextBrowser::showKind(TQORContext kind) {
    const Record& record = records_[int(kind)];
    record.button->setChecked(true);
    QStringList lines = record.details;
    if (kind == TQORContext::Link) // an overview of all
        for (int i = 1; i < kinds; ++i)
            if (!records_[i].key.isEmpty()) lines.append(ContextTitle(TQORContext(i)) + ":  " + records_[i].title);
    title_->setText(kind == TQORContext::Link ? ContextTitle(kind) : ContextTitle(kind) + " - " + record.title);
    // Columns without a value would otherwise leave blank lines.
    lines.removeAll(QString());
    details_->setText(lines.join(u'\n'));

    if (!history_) return;
    history_->clear();
    history_->setVisible(kind != TQORContext::Link);
    if (kind == TQORContext::Link || record.key.isEmpty()) return;
    const ResultSet rows =
        db1.Query(QString("EXECUTE QOR_CONTEXTHISTORY %1, %2").arg(QuotedStr(ContextLetters(kind)), QuotedStr(record.key)));
    for (int row = 0; row < rows.rowCount(); ++row)
        history_->addTopLevelItem(new QTreeWidgetItem({rows.value(row, 0), rows.value(row, 1), rows.value(row, 2)}));
    for (const int column : {0, 1}) history_->resizeColumnToContents(column); // the comment has the rest
}

bool TQORLabelContextBrowser::eventFilter(QObject* object, QEvent* event) {
    const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event)->key() : 0;
    const bool enter = key == Qt::Key_Return || key == Qt::Key_Enter;
    if (event->type() != QEvent::MouseButtonDblClick && event->type() != QEvent::ContextMenu && !enter) return false;
    for (int i = 1; i < kinds; ++i)
        if (records_[i].button == object) {
            // A right click doesn't check a button by itself, so it is clicked first and its
            // record is shown here too. A double click has done that with its first half.
            if (event->type() == QEvent::ContextMenu) records_[i].button->click();
            runHandler([&] { Q_EMIT jumpToContext(TQORContext(i), records_[i].key); });
            return true;
        }
    return false;
}
