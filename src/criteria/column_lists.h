#pragma once

#include "criteria/criteria.h"

#include <QWidget>

class QListWidget;

// The columns that searches know, by their categories; one is chosen.
class ColumnLists : public QWidget {
    Q_OBJECT

public:
    ColumnLists();
    void Offer(const QList<SearchColumn>& columns);
    void Choose(int key); // nothing when it isn't offered
    const SearchColumn* Chosen() const;

Q_SIGNALS:
    void chosen();
    void activated(); // by a double click or Enter

protected:
    void showEvent(QShowEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    QListWidget* add(const char* caption, const char* name);
    void showColumns();

    QList<SearchColumn> columns_;
    QListWidget *categories_, *names_;
};
