#pragma once

#include "controls/context.h"

#include <QFrame>

class QLabel;

// What a screen shows of another record beside its own fields: a name, an address, how an order stands. A name is a
// heading, an address stands below it in one line. The right click offers a mail and a letter to it.
//     RecordSummary& mCustomerInfo = widget("mCustomerInfo", new RecordSummary(RecordSummary::DivisionAddress));
class RecordSummary : public QFrame {
    Q_OBJECT

public:
    enum What { EmployeeAddress, DivisionAddress, DivisionName, OrderAssignments, OrderCareerSupplement, OrderZentraMatch };

    explicit RecordSummary(What what, QWidget* parent = nullptr);
    // An empty key clears it. With the name of the screen's own record the heading begins with that.
    void Show(const QString& key, const QString& name = {});
    QString Text() const;

protected:
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    QString mailAddress() const;

    What what_;
    QString key_;
    QStringList lines_;
    QLabel *name_, *text_;
};
