#pragma once

#include "controls/form/form_part.h"

#include <QTime>

class QGroupBox;
class TQORDateTime;
class TQORLabel;

// From when to when somebody works on a day; it may pass midnight.
class ShiftHours : public FormPart {
public:
    explicit ShiftHours(FormFields& form);

    void Set(const QTime& from, const QTime& to);
    QTime From() const;
    QTime To() const;
    void Enable(bool enabled); // without hours the day is cleared

    static int Minutes(const QTime& from, const QTime& to);
    static QString Text(int minutes); // 8:30

private:
    void showDuration();
    void choose(TQORDateTime& time, const QTime& first);

    TQORDateTime &start_, &end_;
    TQORLabel& duration_;
    bool enabled_ = true;
};
