/*
 * Lays a label over a list and shows it while the model has no rows. The list needs its model
 * before the call, since the note follows that one only.
 */
#include "controls/grid/empty_note.h"

#include <QLabel>
#include <QTableView>
#include <QVBoxLayout>

QLabel* addEmptyNote(QTableView& list) {
    auto* place = new QVBoxLayout(list.viewport());
    place->setContentsMargins(12, 28, 12, 12);
    auto* note = new QLabel("None");
    place->addWidget(note);
    note->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    note->setProperty("quiet", true);
    note->setWordWrap(true);
    // Clicks pass through to the list below.
    note->setAttribute(Qt::WA_TransparentForMouseEvents);
    const auto show = [note, model = list.model()] { note->setVisible(model->rowCount() == 0); };
    QObject::connect(list.model(), &QAbstractItemModel::modelReset, note, show);
    QObject::connect(list.model(), &QAbstractItemModel::rowsInserted, note, show);
    QObject::connect(list.model(), &QAbstractItemModel::rowsRemoved, note, show);
    return note;
}
