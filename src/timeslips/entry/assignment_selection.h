#pragma once

#include "terms/requests.h"

#include <QDate>
#include <QWidget>

class QLabel;
class QLineEdit;
class TQORGridSQL;

// Finds an employee and one of his assignments. It lies in a dialog of its own or inside the window that asks, which
// then loses no key that is typed ahead.
class AssignmentSelection : public QWidget {
    Q_OBJECT

public:
    explicit AssignmentSelection(const QString& branch = {}, QWidget* parent = nullptr); // of the assignments

    QString preferredCustomer; // whose assignment is selected first
    QDate weekEnding;          // else the latest that had begun by then
    void Search(const QString& text);
    void Search();
    void Pick(); // nothing while there is nothing to pick
    bool CanPick() const;

Q_SIGNALS:
    void picked(const ChosenAssignment& selected);
    void pickable(bool can);

protected:
    void keyPressEvent(QKeyEvent* key) override;

private:
    void showAssignments();
    void selectAssignment();

    const QString branch_;
    QString shownFor_; // the employee
    QLineEdit* text_;
    QLabel* found_;
    TQORGridSQL *employees_, *assignments_;
};
