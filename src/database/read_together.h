#pragma once

#include "database/database.h"

// Far from the server, the time that a screen takes is the number of its requests. Who knows what will be asked one by
// one in a moment says so, and the next question takes all of it along:
//
//     ReadTogether together;
//     together.Expect({customer, lastContact});
//
// Each answer is given once, to a query with the same text, unless something was written or a few seconds have passed
// since. What nobody has asked for is forgotten at the end of the block.
class ReadTogether {
public:
    explicit ReadTogether(TQORDatabase& database = db1);
    virtual ~ReadTogether();
    ReadTogether(const ReadTogether&) = delete;
    ReadTogether& operator=(const ReadTogether&) = delete;

    void Expect(const QStringList& questions);
    QStringList Asked() const; // since this began

private:
    TQORDatabase& database_;
    qsizetype before_;
};

// What a piece of work has asked about its keys the last time, it asks about other ones the next time: together. The
// workstation remembers it from one session to the next.
//
//     const UsualQuestions usual("offer", {order, employee});
class UsualQuestions : public ReadTogether {
public:
    UsualQuestions(const QString& work, const QStringList& keys, const QStringList& atFirst = {});
    ~UsualQuestions() override;

    static void Recall();
    static void Remember();

private:
    QString work_;
    QStringList keys_;
};
