/*
 * Lines up a row of controls with the edits of the fields around it. AlignWith starts to watch the
 * edit of one field; whenever that edit moves, the title is made just wide enough for the controls
 * behind it to begin at the same place. Until then the title has its natural width.
 */
#include "screens/history/titled_row.h"

#include "controls/fields/panel.h"

#include <QEvent>
#include <QHBoxLayout>
#include <QLabel>

TitledRow::TitledRow(const QString& title, QWidget* parent) : QWidget(parent), row_(new QHBoxLayout(this)), title_(new QLabel(title)) {
    row_->setContentsMargins(0, 0, 0, 0);
    row_->setSpacing(12);
    row_->addWidget(title_);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setMinimumHeight(24); // of an edit
}

void TitledRow::AlignWith(const TQORPanel& field) {
    edit_ = field.edit();
    edit_->installEventFilter(this);
}

bool TitledRow::eventFilter(QObject* object, QEvent* event) {
    // With the edit at 130 and a spacing of 12 the title gets 118, so the controls start at 130. A
    // title that needs 140 keeps its 140 and pushes them to the right rather than being cut.
    if (object == edit_ && event->type() == QEvent::Move)
        title_->setFixedWidth(std::max(edit_->x() - row_->spacing(), title_->sizeHint().width()));
    return false;
}
