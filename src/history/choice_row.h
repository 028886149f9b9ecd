#pragma once

#include "screens/history/titled_row.h"

#include <functional>

class QButtonGroup;

// A few choices side by side, one of which holds:  Show  (o) Last 50  ( ) Last 100  ( ) All
class ChoiceRow : public TitledRow {
public:
    ChoiceRow(const QString& title, const QStringList& captions);

    int Choice() const;
    void Choose(int choice); // as if clicked
    void OnChoice(std::function<void()> handler);
    void AddAtEnd(QWidget* widget); // at the right edge

private:
    QButtonGroup* buttons_;
};
