#pragma once

#include <QByteArray>
#include <QStringList>

#include <functional>

// A program that reads what strangers have sent: LibreOffice, or our own reader. It gets so much memory and must get on;
// it ends together with all that it has started. Meanwhile the user sees what is read, and can stop it.
struct LimitedRun {
    QString program;
    QStringList arguments;
    QString what; // that is read, for the user
    int megabytes = 700;
    int patience = 60;                     // seconds without progress
    std::function<qint64()> progress = {}; // another number for each step
    std::function<bool()> goesOn = {};     // who shows the work himself is asked again and again; false stops it
    int keptOpen = -1;                     // a file that stays open as long as one of the processes lives
};

enum class RunEnd { Well, Failed, TooLong, TooLarge, Stopped };

struct RunResult {
    RunEnd end = RunEnd::Failed;
    QByteArray output;
};
RunResult runLimited(const LimitedRun& run);

constexpr int tooLargeExit = 3; // of a program that got no more memory
