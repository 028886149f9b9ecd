#pragma once

#include "support/files.h"

#include <QMap>
#include <QStringList>

// A plain file: what is done, each with the lines that come of it. "…" stands there for whatever differs from day to day, on a
// line of its own for any number of lines.
class Told {
public:
    explicit Told(const QString& name) : file_("shell/" + name + ".txt") {
        for (const QString& line : QString::fromUtf8(testFileContent(file_)).split(u'\n', Qt::SkipEmptyParts))
            if (line.startsWith("--> "))
                known_[done_.last()] += '\n' + line;
            else if (!line.startsWith(u'#'))
                done_ += line;
    }
    ~Told() { ExpectAsIn(file_, now_); }

    const QStringList& done() const { return done_; }
    void Add(const QString& done, const QStringList& heard, const QStringList& told) {
        QString now;
        for (const QString& text : heard) now.prepend("\n--> \"" + text.simplified() + '"');
        for (const QString& text : told) now += "\n--> " + text;
        const QString known = known_.value(done);
        now_ += done + (isAlike(now, QString(known).replace("\n--> …", "…").split(u'…')) ? known : now) + '\n';
    }

private:
    static bool isAlike(const QString& now, const QStringList& parts) {
        qsizetype at = 0;
        for (const QString& part : parts) {
            const qsizetype found = now.indexOf(part, at);
            if (found < 0 || (&part == &parts.first() && found > 0)) return false;
            at = found + part.size();
        }
        return parts.size() == 1 ? at == now.size() : now.endsWith(parts.last());
    }

    const QString file_;
    QStringList done_;
    QMap<QString, QString> known_;
    QString now_;
};
