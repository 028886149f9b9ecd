#pragma once

#include <QString>
#include <QStringList>

// The folder that a web site of orders is written into. It may hold other files as well: only what an earlier run
// wrote is taken away or replaced. Each failure is told and ends the run with an abort.
class WebFolder {
public:
    explicit WebFolder(const QString& path);

    bool HasPages() const { return !written_.isEmpty(); }
    void Clear();                                         // takes them away
    void Write(const QString& name, const QString& page); // "orders/om00000012.htm"
    void Copy(const QString& name, const QString& source);

private:
    void note(const QString& name); // before it is written: a run may end at any time

    QString path_;
    QStringList written_; // by an earlier run
};
