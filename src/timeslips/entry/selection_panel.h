#pragma once

#include <QDate>
#include <QFrame>
#include <functional>

class AssignmentSelection;
struct ChosenAssignment;

// The selection of an assignment inside the window that asks for it. Another window would lose what a fast typist has
// typed ahead while it comes and goes.
class SelectionPanel : public QFrame {
public:
    SelectionPanel(QWidget& window, const QString& branch);

    // Whichever comes first is told, once the panel is gone. Null: none was picked.
    using Answer = std::function<void(const ChosenAssignment*)>;
    void Ask(const QString& search, const QDate& weekEnding, const QList<QWidget*>& below, Answer answer); // below: closed meanwhile

protected:
    void keyPressEvent(QKeyEvent* key) override;

private:
    void end(const ChosenAssignment* picked);

    AssignmentSelection* selection_;
    QList<QWidget*> below_;
    Answer answer_;
};
