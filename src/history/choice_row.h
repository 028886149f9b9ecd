#pragma once

#include <QWidget>
#include <functional>

class QButtonGroup;
class QLabel;

// A few choices side by side, one of which holds:  Show  (o) Last 50  ( ) Last 100  ( ) All
class ChoiceRow : public QWidget {
public:
    ChoiceRow(const QString& title, const QStringList& captions);

    int Choice() const;
    void Choose(int choice); // as if clicked
    void OnChoice(std::function<void()> handler);
    void AddAtEnd(QWidget* widget); // at the right edge
    void BeginAt(int left);         // the choices stand in a column with the edits of the page

private:
    QButtonGroup* buttons_;
    QLabel* title_;
};
