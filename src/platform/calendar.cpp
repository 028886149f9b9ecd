/*
 * Reads and changes the appointments of an iCalendar file through libical. CalendarFile keeps the
 * parsed calendar and reads the file again when its time or size has changed. Queries load it and
 * turn events into Appointment copies; changes load, edit and replace the file under a lock.
 * Before a file is parsed here, readOutside has to get through it, unless the object was made by
 * tryCalendar, which does the reading and writing as a trial.
 */
#include "platform/calendar.h"

#include "core/files.h"
#include "core/local_settings.h"
#include "core/paths.h"
#include "platform/outside_files/outside_file.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QLockFile>
#include <QUuid>

#include <libical/ical.h>

namespace {

using Component = std::unique_ptr<icalcomponent, decltype(&icalcomponent_free)>;
constexpr char busyStatus[] = "X-MICROSOFT-CDO-BUSYSTATUS"; // calendars agree on this name

QString text(const char* value) { return QString::fromUtf8(value); }

// A date alone, or a time without a zone, is taken as the local clock shows it. A time with a zone
// becomes a moment and is given in local time. A missing or null time gives an invalid QDateTime.
QDateTime timeOf(icalproperty* property, icalcomponent* event) {
    if (!property) return {};
    const icaltimetype time = icalproperty_get_datetime_with_component(property, event);
    if (icaltime_is_null_time(time)) return {};
    const QDateTime clock(QDate(time.year, time.month, time.day), QTime(time.hour, time.minute, time.second));
    if (time.is_date || !time.zone) return clock; // on everybody's clock
    return QDateTime::fromSecsSinceEpoch(icaltime_as_timet_with_zone(time, time.zone));
}

icaltimetype utc(const QDateTime& time) {
    return icaltime_from_timet_with_zone(time.toSecsSinceEpoch(), 0, icaltimezone_get_utc_timezone());
}

icalproperty* extension(icalcomponent* event, const char* name) {
    for (icalproperty* p = icalcomponent_get_first_property(event, ICAL_X_PROPERTY); p;
         p = icalcomponent_get_next_property(event, ICAL_X_PROPERTY))
        if (!qstricmp(icalproperty_get_x_name(p), name)) return p;
    return nullptr;
}

// One occurrence of a series that was moved has an event of its own, with the series' uid.
QString idOf(icalcomponent* event) {
    // An ordinary event has its uid as ID. A moved occurrence has the uid, a tab and its original
    // time, such as "abc", tab, "20240310T090000Z"; remove() takes the two apart again at the tab.
    icalproperty* moved = icalcomponent_get_first_property(event, ICAL_RECURRENCEID_PROPERTY);
    return text(icalcomponent_get_uid(event)) + (moved ? '\t' + text(icalproperty_get_value_as_string(moved)) : QString());
}

// Minutes before the start, from the first alarm only. A trigger of -PT15M is -900 seconds and
// gives 15; one at a fixed time, 08:45 for a start at 09:00, gives 15 as well. Without an alarm or
// a trigger there is no value.
std::optional<int> reminderOf(icalcomponent* event, const QDateTime& start) {
    icalcomponent* alarm = icalcomponent_get_first_component(event, ICAL_VALARM_COMPONENT);
    icalproperty* trigger = alarm ? icalcomponent_get_first_property(alarm, ICAL_TRIGGER_PROPERTY) : nullptr;
    if (!trigger) return {};
    const icaltriggertype when = icalproperty_get_trigger(trigger);
    if (icaltime_is_null_time(when.time)) return -icaldurationtype_as_int(when.duration) / 60;
    const auto at = QDateTime::fromSecsSinceEpoch(icaltime_as_timet_with_zone(when.time, icaltimezone_get_utc_timezone()));
    return int(at.secsTo(start) / 60);
}

Appointment read(icalcomponent* event) {
    Appointment found;
    found.id = idOf(event);
    found.subject = text(icalcomponent_get_summary(event));
    found.body = text(icalcomponent_get_description(event));
    found.location = text(icalcomponent_get_location(event));
    found.start = timeOf(icalcomponent_get_first_property(event, ICAL_DTSTART_PROPERTY), event);
    found.end = timeOf(icalcomponent_get_first_property(event, ICAL_DTEND_PROPERTY), event);
    // An event may state its length in place of its end.
    if (!found.end.isValid()) found.end = found.start.addSecs(icaldurationtype_as_int(icalcomponent_get_duration(event)));
    found.reminderMinutes = reminderOf(event, found.start);
    // An event can have several of these lines, so all its properties are gone through and the
    // values gathered.
    for (icalproperty* p = icalcomponent_get_first_property(event, ICAL_ANY_PROPERTY); p;
         p = icalcomponent_get_next_property(event, ICAL_ANY_PROPERTY)) {
        if (icalproperty_isa(p) == ICAL_CATEGORIES_PROPERTY)
            for (const QString& name : text(icalproperty_get_categories(p)).split(',')) found.categories << name.trimmed();
        if (icalproperty_isa(p) == ICAL_CONTACT_PROPERTY) found.people << text(icalproperty_get_contact(p));
        if (icalproperty_isa(p) == ICAL_ATTENDEE_PROPERTY)
            found.people << text(icalproperty_get_attendee(p)).remove("mailto:", Qt::CaseInsensitive);
    }
    found.isSeries =
        icalcomponent_get_first_property(event, ICAL_RRULE_PROPERTY) || icalcomponent_get_first_property(event, ICAL_RDATE_PROPERTY);
    icalproperty* busy = extension(event, busyStatus);
    found.outOfOffice = busy && text(icalproperty_get_x(busy)) == "OOF";
    return found;
}

// Replaces what an appointment says; everything else in the event stays.
void write(icalcomponent* event, const Appointment& from) {
    // Takes the first one again and again until none is left. A removed property belongs to the
    // caller, who has to free it.
    const auto clear = [event](icalproperty_kind kind) {
        while (icalproperty* old = icalcomponent_get_first_property(event, kind)) {
            icalcomponent_remove_property(event, old);
            icalproperty_free(old);
        }
    };
    // Groups that didn't change are left alone, because writing them would lose what an
    // Appointment can't hold: the zone of a start, an all-day date, or a second alarm. People and
    // the rule of a series are never written back.
    const Appointment before = read(event);
    icalcomponent_set_summary(event, qUtf8Printable(from.subject));
    icalcomponent_set_description(event, qUtf8Printable(from.body));
    icalcomponent_set_location(event, qUtf8Printable(from.location));
    if (from.start != before.start || from.end != before.end) {
        // DURATION goes too, since an event may not have both a length and an end.
        for (auto kind : {ICAL_DTSTART_PROPERTY, ICAL_DTEND_PROPERTY, ICAL_DURATION_PROPERTY}) clear(kind);
        icalcomponent_add_property(event, icalproperty_new_dtstart(utc(from.start)));
        icalcomponent_add_property(event, icalproperty_new_dtend(utc(from.end)));
    }
    if (from.categories != before.categories) {
        clear(ICAL_CATEGORIES_PROPERTY);
        for (const QString& name : from.categories) icalcomponent_add_property(event, icalproperty_new_categories(qUtf8Printable(name)));
    }
    if (from.reminderMinutes != before.reminderMinutes) {
        while (icalcomponent* old = icalcomponent_get_first_component(event, ICAL_VALARM_COMPONENT)) {
            icalcomponent_remove_component(event, old);
            icalcomponent_free(old);
        }
        if (from.reminderMinutes) {
            icaltriggertype when{};
            // 15 minutes become -900 seconds, which is before the start. The time in `when` stays
            // null, and that makes the duration count.
            when.duration = icaldurationtype_from_int(-*from.reminderMinutes * 60);
            icalcomponent* alarm = icalcomponent_new_valarm();
            icalcomponent_add_property(alarm, icalproperty_new_action(ICAL_ACTION_DISPLAY));
            icalcomponent_add_property(alarm, icalproperty_new_description(qUtf8Printable(from.subject)));
            icalcomponent_add_property(alarm, icalproperty_new_trigger(when));
            icalcomponent_add_component(event, alarm);
        }
    }
    if (from.outOfOffice != before.outOfOffice) {
        if (icalproperty* old = extension(event, busyStatus)) {
            icalcomponent_remove_property(event, old);
            icalproperty_free(old);
        }
        // Reached only when the flag changes, so another status, such as a tentative one, stays as
        // long as the appointment isn't set out of office.
        icalproperty* busy = icalproperty_new_x(from.outOfOffice ? "OOF" : "BUSY");
        icalproperty_set_x_name(busy, busyStatus);
        icalcomponent_add_property(event, busy);
    }
    clear(ICAL_DTSTAMP_PROPERTY);
    icalcomponent_add_property(event, icalproperty_new_dtstamp(utc(QDateTime::currentDateTime())));
}

// Takes the part of an ID behind the tab and makes the exception date that cancels this occurrence
// of the series.
icalproperty* leftOut(const QString& occurrence) { return icalproperty_new_exdate(icaltime_from_string(qUtf8Printable(occurrence))); }

// A clock is changed on one day of a year: "the second Sunday in March", "the Sunday between the 8th and the 14th".
bool changesOnceAYear(const icalrecurrencetype& rule) {
    // Behind its last entry a list holds the end marker, so a marker at index n means n entries at
    // most. Days 8 to 14 are seven entries, at index 0 to 6, and pass with the marker at 7. A
    // weekday also needs a month, or it would mean every such day of the year.
    const auto most = [](const auto& values, int count) { return values[count] == ICAL_RECURRENCE_ARRAY_MAX; };
    return rule.freq == ICAL_YEARLY_RECURRENCE && most(rule.by_second, 0) && most(rule.by_minute, 0) && most(rule.by_hour, 0) &&
           most(rule.by_day, 1) && most(rule.by_month, 1) && (most(rule.by_day, 0) || !most(rule.by_month, 0)) &&
           most(rule.by_month_day, 7) && most(rule.by_year_day, 1) && most(rule.by_week_no, 1);
}

// The library works out all changes of a time zone's clock. Rules that no zone has, such as one for every second,
// would keep it busy for hours.
void dropDamagedZones(icalcomponent* calendar) {
    for (icalcomponent* zone = icalcomponent_get_first_component(calendar, ICAL_VTIMEZONE_COMPONENT); zone;
         zone = icalcomponent_get_next_component(calendar, ICAL_VTIMEZONE_COMPONENT))
        for (icalcomponent* clock = icalcomponent_get_first_component(zone, ICAL_ANY_COMPONENT); clock;
             clock = icalcomponent_get_next_component(zone, ICAL_ANY_COMPONENT))
            for (icalproperty* rule = icalcomponent_get_first_property(clock, ICAL_RRULE_PROPERTY); rule;) {
                // Fetched first, because the rule may be freed before the loop goes on.
                icalproperty* const next = icalcomponent_get_next_property(clock, ICAL_RRULE_PROPERTY);
                if (!changesOnceAYear(icalproperty_get_rrule(rule))) {
                    icalcomponent_remove_property(clock, rule);
                    icalproperty_free(rule);
                }
                rule = next;
            }
}

// A null `calendar` means that the file must be read. Pointers to events hold only until the next
// load, so they never leave the class; callers get copies.
class CalendarFile : public UserCalendar {
public:
    explicit CalendarFile(const QString& path, bool isTried = false)
        : path(path), calendar(nullptr, icalcomponent_free), isTried(isTried) {}

    // A series comes as one appointment and isn't spread out into its occurrences.
    std::vector<Appointment> withCategory(const QString& category) override {
        load();
        std::vector<Appointment> found;
        forEach([&](icalcomponent* event) {
            Appointment one = read(event);
            if (one.has(category)) found.push_back(std::move(one));
            return true;
        });
        return found;
    }

    // The whole location has to match, in any case of letters; the first event that does is taken.
    std::optional<Appointment> withLocation(const QString& location) override {
        load();
        std::optional<Appointment> found;
        forEach([&](icalcomponent* event) {
            if (text(icalcomponent_get_location(event)).compare(location, Qt::CaseInsensitive) == 0) found = read(event);
            return !found;
        });
        return found;
    }

    void save(Appointment& appointment) override {
        change([&] {
            icalcomponent* event = appointment.id.isEmpty() ? nullptr : find(appointment.id);
            // The new ID goes back to the caller, so his next save changes this event and doesn't
            // add another.
            if (appointment.id.isEmpty()) appointment.id = QUuid::createUuid().toString(QUuid::WithoutBraces) + "@calvane";
            // Also reached with an ID that the file no longer has: the event is then made again
            // under that ID.
            if (!event) {
                icalcomponent_add_component(calendar.get(), event = icalcomponent_new_vevent());
                icalcomponent_set_uid(event, qUtf8Printable(appointment.id));
            }
            write(event, appointment);
        });
    }

    void remove(const QString& id) override {
        change([&] {
            const QString series = id.section('\t', 0, 0);
            // Only for an ID with a tab. The series gets an exception date for the original time,
            // and the moved event itself is removed below. For a plain ID both strings are equal
            // and there is no exception to add.
            if (icalcomponent* whole = series == id ? nullptr : find(series)) // or it would be back at its old time
                icalcomponent_add_property(whole, leftOut(id.section('\t', 1)));
            // Gathered first and removed afterwards, since forEach must not lose the event it
            // stands on.
            std::vector<icalcomponent*> gone;
            forEach([&](icalcomponent* event) { // with a series go those of its occurrences that were moved
                if (idOf(event) == id || text(icalcomponent_get_uid(event)) == id) gone.push_back(event);
                return true;
            });
            for (icalcomponent* event : gone) {
                icalcomponent_remove_component(calendar.get(), event);
                icalcomponent_free(event);
            }
        });
    }

    // Does once what later use will do: reads every event, which also works out its times, and
    // turns the whole calendar into text. The results are dropped; getting through is what counts.
    void tryAll() {
        withCategory({});
        icalmemory_free_buffer(icalcomponent_as_ical_string_r(calendar.get()));
    }

private:
    // Goes on while `visit` returns true. It must not remove events.
    template <class F>
    void forEach(F visit) {
        icalcompiter at = icalcomponent_begin_component(calendar.get(), ICAL_VEVENT_COMPONENT);
        for (; icalcompiter_deref(&at); icalcompiter_next(&at))
            if (!visit(icalcompiter_deref(&at))) return;
    }

    icalcomponent* find(const QString& id) {
        icalcomponent* found = nullptr;
        forEach([&](icalcomponent* event) {
            if (idOf(event) == id) found = event;
            return !found;
        });
        return found;
    }

    void load() {
        const QFileInfo info(path);
        if (calendar && info.lastModified() == modified && info.size() == size) return;
        QFile file(path);
        QByteArray content;
        if (info.exists()) {
            if (!file.open(QIODevice::ReadOnly))
                throw CalendarError(QString("The calendar %1 can't be read: %2").arg(path, file.errorString()));
            content = file.readAll();
        }
        modified = info.lastModified();
        size = info.size();
        // A missing or blank file counts as an empty calendar; the file itself is made by the
        // first change.
        if (content.trimmed().isEmpty()) {
            calendar.reset(icalcomponent_vanew(ICAL_VCALENDAR_COMPONENT, icalproperty_new_version("2.0"),
                                               icalproperty_new_prodid("-//Calvane//Planner//EN"), nullptr));
            return;
        }
        if (!isTried) try {
                readOutside<bool>("calendar", path);
            } catch (const std::exception& error) {
                // The time was noted above already. Without clearing it, an older calendar that is
                // still held would pass for the new file at the next call.
                modified = {};
                throw CalendarError(error.what());
            }
        calendar.reset(icalparser_parse_string(content.constData()));
        if (!calendar || icalcomponent_isa(calendar.get()) != ICAL_VCALENDAR_COMPONENT) {
            calendar.reset();
            throw CalendarError(QString("The file %1 holds no calendar.").arg(path));
        }
        // Has to come before any time is read, since reading a time with a zone makes the library
        // work out that zone.
        dropDamagedZones(calendar.get());
    }

    template <class F>
    void change(F edit) {
        // The lock file lies beside the calendar, so the folder must be there first.
        QDir().mkpath(QFileInfo(path).path());
        QLockFile lock(path + ".lock");
        if (!lock.tryLock(10'000)) throw CalendarError(QString("The calendar %1 is in use.").arg(path));
        // Loaded under the lock, so the edit builds on what others have stored in the meantime.
        // Loading earlier could overwrite their changes.
        load();
        edit();
        // This buffer is the caller's, and is freed before a failure is thrown.
        char* content = icalcomponent_as_ical_string_r(calendar.get());
        const QString failure = ReplaceFile(path, content);
        icalmemory_free_buffer(content);
        if (!failure.isEmpty()) {
            // The edit is in memory but not in the file. Dropping the calendar makes the next call
            // read the file, so nothing unsaved is shown as stored.
            calendar.reset(); // as the file still is
            throw CalendarError(QString("The calendar %1 can't be written: %2").arg(path, failure));
        }
        // Noted so that the program's own writing doesn't count as a change from outside and cause
        // another load.
        modified = QFileInfo(path).lastModified();
        size = QFileInfo(path).size();
    }

    QString path;
    Component calendar;
    const bool isTried; // what others have written into it doesn't stop the program
    QDateTime modified;
    qint64 size = -1;
};

} // namespace

// The file given, else the one in the local settings, else Calendar.ics in the user's folder.
// Nothing is read yet; that happens with the first call.
std::unique_ptr<UserCalendar> openCalendar(const QString& file) {
    if (!file.isEmpty()) return std::make_unique<CalendarFile>(file);
    const QString own = LocalConfig(Local::CalendarFile);
    return std::make_unique<CalendarFile>(own.isEmpty() ? GetReadWritePathUser() + "Calendar.ics" : own);
}

// Never returns false: a calendar that can't be read throws. With isTried set, load() parses the
// file right here and doesn't call readOutside again.
bool tryCalendar(const QString& file) {
    mayTakeSeconds(5);
    CalendarFile(file, true).tryAll();
    return true;
}
