#pragma once

#include <QElapsedTimer>
#include <QString>
#include <memory>

// Work of many steps, which the user can watch and stop: mails to many people, an import, a batch. Nothing else can
// be started meanwhile. Short work shows nothing.
//
//     LongWork work("Changing dates", int(tasks.size()));
//     for (const Task& task : tasks) {
//         if (!work.Step(task.subject)) break; // he has stopped it
//         change(task);
//     }
class LongWork {
public:
    explicit LongWork(const QString& title, int steps = 0); // 0: nobody knows how many
    ~LongWork();

    bool Step(const QString& what = {}); // begins the next one; false: the user has stopped the work
    int Done() const { return step_ - 1; }

    bool Wait();                // within a step that takes its time; false as above
    static LongWork* Current(); // the innermost one, or null

private:
    class Window;

    LongWork* const outer_;
    QString title_, what_;
    int steps_, step_ = 0;
    QElapsedTimer since_;
    std::unique_ptr<Window> window_;
};
