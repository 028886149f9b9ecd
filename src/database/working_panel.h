#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QPointer>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

class QFrame;
class QWidget;

// While it lives, breathe() lets windows repaint and holds back what else would happen: keys and clicks into fields wait,
// other clicks outside the Cancel button and closing are ignored, timers come later. After a second it shows "Working ..." with Cancel;
// commands are ignored from then on, too. Only a message that comes up meanwhile can be answered.
class WorkingPanel : public QObject {
public:
    explicit WorkingPanel(std::function<void()> cancel = {});
    ~WorkingPanel() override;

    static bool possible(); // there are windows, and this is their thread
    void breathe();
    void Failed() { failed_ = true; } // a message may come before what was typed meanwhile
    static WorkingPanel* current();   // the innermost one, or null

protected:
    bool eventFilter(QObject* receiver, QEvent* event) override;

private:
    void showPanel();
    bool isAllowed(const QWidget* widget) const;
    void stop();

    std::function<void()> cancel_;
    WorkingPanel* outer_;
    QPointer<QWidget> dialog_; // that the work was started from, if any
    QElapsedTimer since_;
    QPointer<QFrame> panel_;
    bool failed_ = false;
    struct Input {
        QPointer<QObject> receiver;
        std::shared_ptr<QEvent> event;
    };
    std::vector<Input> input_;
    static void giveBack(const std::vector<Input>& input, const QPointer<QWidget>& dialog);
};
