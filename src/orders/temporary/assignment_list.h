#pragma once

#include "controls/form_part.h"

#include <QObject>

class TQORGridSQL;

// Who works, or has worked, on an order. Filled when it is seen.
class AssignmentList : public QObject, public FormPart {
public:
    explicit AssignmentList(FormFields& form);

    TQORGridSQL& grid;
    void Refresh();
    void Loaded(const QString& key) override;

protected:
    bool eventFilter(QObject* grid, QEvent* event) override;

private:
    QString order_;
    bool stale_ = false;
};
