#pragma once

#include <QFile>
#include <QThread>

#include <atomic>

class TQORDatabase;

// Fetches a file of the database piece by piece, over a connection of its own. What was fetched before a break stays.
class TDLThread : public QThread {
public:
    TDLThread(const QString& fileName, const QString& folder, bool inForeground);
    ~TDLThread() override; // stops it

    enum State { Running, Downloaded, Aborted };
    State state() const { return state_; }
    int percent() const { return percent_; }
    const QString& fileName() const { return fileName_; }
    bool inForeground() const { return inForeground_; }

protected:
    void run() override;

private:
    bool fetch(TQORDatabase& database);
    void log(TQORDatabase& database, const QString& what);
    void pause(TQORDatabase& database);
    void sleepFor(int milliseconds);

    QString fileName_, folder_;
    bool inForeground_;
    std::atomic<State> state_ = Running;
    std::atomic<int> percent_ = 0;
};
