#pragma once

#include <QHash>
#include <QList>
#include <QPointer>
#include <functional>

class TQORPanel;

// What a stored choice fills in or empties elsewhere: a code, a tick, the key of a record. Taking it back gives back what stood
// there, but for what was typed since.
class FilledFields {
public:
    explicit FilledFields(TQORPanel& choice, bool isTick = false) : choice_(choice), isTick_(isTick) {}

    void Note(const std::function<void()>& fill);
    void TakeBack(const std::function<void()>& restore);
    bool Any() const { return !filled_.isEmpty(); }
    void Forget() { filled_.clear(); } // what was chosen counts as loaded

private:
    using Texts = QList<std::pair<QPointer<TQORPanel>, QString>>;
    Texts texts() const;

    TQORPanel& choice_;
    const bool isTick_;
    QHash<TQORPanel*, std::pair<QString, QString>> filled_; // before and after
};
