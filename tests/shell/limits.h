/*
 * Works out the ranges that a window's number and date fields accept by setting trial values in
 * the live fields and watching where acceptance flips. One probe serves both kinds: it is given
 * the field's getter and setter and a function that turns a whole number into a value, cents for
 * numbers and days from today for dates. The value and the change flag are put back before a line
 * is added.
 */
#pragma once

#include "controls/fields/date_edit.h"
#include "controls/fields/number_edit.h"
#include "core/dates.h"

#include <QSignalBlocker>

#include <functional>

// From where to where fields take numbers and days: "pdnumDays from 1 to 31". Those that take all aren't named.
class Limits {
public:
    explicit Limits(const QWidget& window) {
        for (auto* number : window.findChildren<TQORNumEdit*>())
            look(*number, 10'000'000, &TQORNumEdit::GetValue, &TQORNumEdit::SetValue, [](int cents) { return cents / 100.; });
        for (auto* date : window.findChildren<TQORxDate*>())
            look(*date, 10'000, &TQORxDate::GetDate, &TQORxDate::SetDate, [](int days) { return QDate::currentDate().addDays(days); });
    }

    QStringList lines;

private:
    static QString text(double number) { return QString::number(number, 'f', 2).remove(".00"); }
    static QString text(const QDate& day) { return DateText(day); }

    template <class F, class Get, class Set, class At>
    void look(F& field, int furthest, Get get, Set set, At at) {
        const QSignalBlocker unheard(field);
        const auto held = (field.*get)();
        const bool isChanged = field.GetDataValueChanged() && !field.CheckChange();
        field.SetDataValueChanged(true);
        const auto takes = [&](int place) {
            (field.*set)(at(place));
            // A field that clamps shows itself here, as it gives back another value than it was
            // set to.
            return (field.*get)() == at(place) && field.Acceptable();
        };
        QString edges;
        const auto between = [&](int from, int to) {
            const bool before = takes(from);
            if (takes(to) == before) return;
            while (to - from > 1) {
                const int middle = from + (to - from) / 2;
                (takes(middle) == before ? from : to) = middle;
            }
            edges += before ? " to " + text(at(from)) : " from " + text(at(to));
        };
        // For an upper limit of 31, place 1000 is taken and 10000 isn't; halving ends at 3100 and
        // 3101, which gives "to 31".
        for (int step = furthest; step > 1; step /= 10) between(-step, -step / 10);
        between(-1, 0);
        between(0, 1);
        for (int step = 1; step < furthest; step *= 10) between(step, step * 10);
        (field.*set)(held);
        field.SetDataValueChanged(isChanged);
        if (!edges.isEmpty()) lines += field.objectName() + edges;
    }
};
