/*
 * Runs the calendar and the address book against real files in temporary folders, and checks both
 * what they read back and the text they write. Most tests save or hand-write an iCalendar file,
 * open it with openCalendar and look appointments up by category or location. The id that save
 * fills in or a lookup returns leads later saves and removals to the same event. Several tests
 * alter the shared text others by replacing parts of it; a search string that no longer matches
 * changes nothing and leaves the plain sample under test. Time zone, forced path and file size
 * limit hold for the whole process, so the tests that set them reset them at their end.
 */
#include "core/paths.h"
#include "platform/calendar.h"
#include "support/files.h"

#include <gmock/gmock.h>

#include <QDir>
#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>

#include <csignal>
#include <sys/resource.h>

using testing::HasSubstr;
using testing::Not;

namespace {

// Gives the raw bytes with CR LF kept. A file that can't be opened looks like an empty one, so it
// shows up as a failed comparison in the calling test.
QByteArray content(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// The id is left empty, which marks the appointment as new until save fills it in. Subject and
// body hold what the file format has to escape or encode: a semicolon, a comma, a line break and a
// letter outside ASCII.
Appointment meeting() {
    const QDateTime start(QDate(2026, 6, 18), QTime(9, 0));
    // 5400 seconds after 9:00 is 10:30, and a reminder of 1440 minutes is one day ahead, which the
    // file shows as -P1D.
    return {{},  "Meet Zoë; 2, 3", "First\nsecond", "Agenda item [00000012]", {"Calvane Appointment"}, start, start.addSecs(5400), 1440,
            true};
}

// As another calendar program writes it.
const QByteArray others = "BEGIN:VCALENDAR\r\nVERSION:2.0\r\nPRODID:-//Other//EN\r\n"
                          "BEGIN:VTIMEZONE\r\nTZID:Home\r\nBEGIN:STANDARD\r\nDTSTART:19700101T000000\r\n"
                          "TZOFFSETFROM:-0500\r\nTZOFFSETTO:-0500\r\nEND:STANDARD\r\nEND:VTIMEZONE\r\n"
                          "BEGIN:VEVENT\r\nUID:lunch\r\nSUMMARY:Lunch\r\nDTSTART;TZID=Home:20260618T120000\r\n"
                          "DURATION:PT45M\r\nCATEGORIES:Food,Calvane Appointment\r\nX-MOOD:good\r\n"
                          "ATTENDEE;CN=Dana:mailto:dana@example.com\r\nRRULE:FREQ=WEEKLY\r\n"
                          "BEGIN:VALARM\r\nACTION:DISPLAY\r\nTRIGGER:-PT1H\r\nEND:VALARM\r\nEND:VEVENT\r\nEND:VCALENDAR\r\n";

} // namespace

// Takes one appointment through its life: saved, found, changed twice and removed. It is read
// through a second calendar object, so what is found has come from the file.
TEST(Calendar, KeepsAppointmentsByCategoryAndLocation) {
    const QTemporaryDir folder;
    // The folder new doesn't exist yet, so saving has to create it.
    const QString file = folder.filePath("new/calendar.ics");
    Appointment made = meeting();
    openCalendar(file)->save(made);
    EXPECT_FALSE(made.id.isEmpty());

    const auto calendar = openCalendar(file);
    EXPECT_TRUE(calendar->withCategory("Other").empty());
    // Lower case on purpose: the location was stored with a capital A, and the lookup must not
    // mind.
    auto found = calendar->withLocation("agenda item [00000012]");
    ASSERT_TRUE(found);
    EXPECT_EQ(found->subject, made.subject);
    EXPECT_EQ(found->body, made.body);
    EXPECT_EQ(found->start, made.start);
    EXPECT_EQ(found->end, made.end);
    EXPECT_EQ(found->reminderMinutes, 1440);
    EXPECT_TRUE(found->outOfOffice && !found->isSeries);

    // The new category joins the first one, so the appointment must be found under both. An empty
    // reminder has to take the old one out of the file.
    found->categories << "Calvane Appointment Complete";
    found->reminderMinutes = {};
    calendar->save(*found);
    auto complete = calendar->withCategory("Calvane Appointment Complete");
    ASSERT_EQ(complete.size(), 1u);
    EXPECT_FALSE(complete[0].reminderMinutes);
    // 600 seconds move the end from 10:30 to 10:40. The copy still carries its id, so saving
    // replaces the event; the first category must still give one appointment, not two.
    complete[0].end = complete[0].end.addSecs(600);
    calendar->save(complete[0]);
    EXPECT_EQ(calendar->withLocation(made.location)->end, made.end.addSecs(600));
    EXPECT_EQ(calendar->withCategory("Calvane Appointment").size(), 1u);
    calendar->remove(made.id);
    EXPECT_FALSE(calendar->withLocation(made.location));
}

TEST(Calendar, WritesWhatOtherProgramsRead) {
    const QTemporaryDir folder;
    Appointment made = meeting();
    // This keeps the clock time and changes only its zone: 9:00 local becomes 9:00 UTC. The file
    // then says 090000Z wherever the test runs.
    made.start.setTimeSpec(Qt::UTC);
    made.end.setTimeSpec(Qt::UTC);
    const auto calendar = openCalendar(folder.filePath("calendar.ics"));
    calendar->save(made);
    // Long lines are folded in the file, going on after a line break and one space. Joining them
    // and dropping the CR lets the text be compared line by line. The file is read anew at each
    // call.
    const auto inFile = [&] { return QString::fromUtf8(content(folder.filePath("calendar.ics"))).remove('\r').remove("\n "); };
    QString written = inFile();
    EXPECT_TRUE(written.contains("\nDTSTAMP:20")) << "other programs refuse an event without it";
    // Id and time stamp differ from run to run, so their lines can't be part of the expected text.
    // They go only after the stamp has been checked above.
    written.remove(QRegularExpression("(UID|DTSTAMP):.*\n"));
    EXPECT_EQ(written.toStdString(), R"(BEGIN:VCALENDAR
VERSION:2.0
PRODID:-//Calvane//Planner//EN
BEGIN:VEVENT
SUMMARY:Meet Zoë\; 2\, 3
DESCRIPTION:First\nsecond
LOCATION:Agenda item [00000012]
DTSTART:20260618T090000Z
DTEND:20260618T103000Z
CATEGORIES:Calvane Appointment
X-MICROSOFT-CDO-BUSYSTATUS:OOF
BEGIN:VALARM
ACTION:DISPLAY
DESCRIPTION:Meet Zoë\; 2\, 3
TRIGGER:-P1D
END:VALARM
END:VEVENT
END:VCALENDAR
)");
    // Sorting makes the order of lines irrelevant, as a changed event may hold them in another
    // order. The time of the stamp is cut off because saving renews it; the UID stays in because
    // it must remain the same.
    const auto sorted = [&] {
        QStringList lines = inFile().remove(QRegularExpression("(?<=DTSTAMP:).*")).split('\n');
        lines.sort();
        return lines.join('\n').toStdString();
    };
    const std::string once = sorted();
    // The copy has the id of made, so saving it overwrites that event with other texts, times,
    // category and reminder.
    Appointment other = made;
    other.subject = other.body = other.location = "other";
    other.start = other.end = made.end;
    other.categories = QStringList("Other");
    other.reminderMinutes = 5;
    other.outOfOffice = false;
    // The order matters: made is saved last and must bring back exactly the lines of its first
    // save, with no leftover of the five minute reminder or the other category.
    for (Appointment* each : {&other, &made}) calendar->save(*each);
    EXPECT_EQ(sorted(), once) << "nothing is left of how it was meanwhile";
}

// Each case pairs the time lines of an event with what must be read from them: start, end,
// reminder in minutes, and whether it is a series. With neither end nor duration, an event ends
// when it starts. An RDATE makes a series even without a rule.
TEST(Calendar, ReadsTimesHoweverTheyAreWritten) {
    const QByteArray zone = qgetenv("TZ");
    // A fixed zone away from UTC: noon UTC is 7:00 there in June, so a mix-up of UTC and local
    // time would show.
    qputenv("TZ", "America/Chicago");
    // Two cases need sums. One day and 30 minutes after 06/18 12:00 is 06/19 12:30. An alarm at
    // the fixed time 10:45 comes 75 minutes before a start at 12:00.
    for (const auto& [lines, told] :
         {std::pair{"DTSTART;VALUE=DATE:20260618\r\nDTEND;VALUE=DATE:20260620", "06/18 00:00 06/20 00:00 none"},
          {"DTSTART:20260618T120000", "06/18 12:00 06/18 12:00 none"},
          {"DTSTART:20260618T120000\r\nRDATE:20260620T120000", "06/18 12:00 06/18 12:00 none, in a series"},
          {"DTSTART:20260618T120000\r\nDURATION:P1DT30M\r\nBEGIN:VALARM\r\nTRIGGER:PT0S\r\nEND:VALARM", "06/18 12:00 06/19 12:30 0"},
          {"DTSTART:20260618T120000Z\r\nDTEND:20260618T130000Z\r\nBEGIN:VALARM\r\nTRIGGER;VALUE=DATE-TIME:20260618T104500Z\r\nEND:VALARM",
           "06/18 12:00 06/18 13:00 75"}}) {
        const QTemporaryDir folder;
        const QString file = folder.filePath("calendar.ics");
        writeFile(file, QByteArray("BEGIN:VCALENDAR\r\nBEGIN:VEVENT\r\nUID:1\r\nCATEGORIES:Here\r\nCONTACT:Dana\r\n") + lines +
                            "\r\nEND:VEVENT\r\nEND:VCALENDAR\r\n");
        const auto found = openCalendar(file)->withCategory("here");
        ASSERT_EQ(found.size(), 1u) << lines;
        // Shows a time in the zone the case was written in, so the expected text repeats the clock
        // times of the file. UTC is recognised by a Z before a CR, so a new case whose only Z ends
        // its last line would count as local.
        const auto time = [isUtc = QByteArray(lines).contains("Z\r")](const QDateTime& at) {
            return (isUtc ? at.toUTC() : at).toString("MM/dd HH:mm ");
        };
        const auto reminder = found[0].reminderMinutes;
        EXPECT_EQ((time(found[0].start) + time(found[0].end) + (reminder ? QString::number(*reminder) : "none") +
                   (found[0].isSeries ? ", in a series" : ""))
                      .toStdString(),
                  told);
        // A CONTACT line counts among the people, as an ATTENDEE does in the test of the other
        // program's file.
        EXPECT_EQ(found[0].people, QStringList("Dana"));
    }
    // A TZ that wasn't set has to be removed again, since an empty value is a different state from
    // none.
    zone.isNull() ? qunsetenv("TZ") : qputenv("TZ", zone);
}

// Without a path, calendar and contacts must go to the user's own folder. The forced path moves
// that folder into the temporary one, so it has to be set before the first save, and emptied
// before later tests use the default.
TEST(Calendar, LiesWithTheUsersFiles) {
    const QTemporaryDir folder;
    SetForcedPath(folder.path());
    Appointment made = meeting();
    openCalendar()->save(made);
    saveContact({.customerId = "7", .firstName = "Dana"});
    EXPECT_TRUE(QFile::exists(GetReadWritePathUser() + "Calendar.ics"));
    EXPECT_TRUE(openCalendar()->withLocation(made.location));
    EXPECT_EQ(QDir(GetReadWritePathUser() + "Contacts").entryList(QDir::Files).size(), 1);
    SetForcedPath({});
}

TEST(Calendar, KeepsWhatOtherProgramsWrote) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("calendar.ics");
    writeFile(file, others);
    const auto calendar = openCalendar(file);
    auto found = calendar->withCategory("Calvane Appointment");
    ASSERT_EQ(found.size(), 1u);
    Appointment& lunch = found[0];
    // Noon at an offset of -0500 is 17:00 UTC. Home is no zone name a system knows, so the offset
    // has to come from the VTIMEZONE in the file.
    EXPECT_EQ(lunch.start.toUTC().time(), QTime(17, 0));
    EXPECT_EQ(lunch.start.secsTo(lunch.end), 45 * 60);
    EXPECT_EQ(lunch.reminderMinutes, 60);
    // The address counts, without its mailto, and not the name given in CN.
    EXPECT_EQ(lunch.people, QStringList("dana@example.com"));
    EXPECT_TRUE(lunch.isSeries);

    lunch.location = "Agenda item [00000013]";
    calendar->save(lunch);
    // The first two lines have no counterpart in the fields changed here. The start must keep its
    // zone and not become UTC, since a weekly noon depends on it, and so the zone's definition has
    // to stay as well.
    for (const char* kept : {"X-MOOD:good", "RRULE:FREQ=WEEKLY", "DTSTART;TZID=Home:20260618T120000", "BEGIN:VTIMEZONE"})
        EXPECT_THAT(content(file).toStdString(), HasSubstr(kept));

    // Another program changes the file while calendar is open. Saving has to start from the file
    // as it is now; writing from an older reading would bring the plain Lunch back.
    writeFile(file, QByteArray(others).replace("Lunch", "Late lunch")); // meanwhile
    Appointment made = meeting();
    calendar->save(made);
    EXPECT_THAT(content(file).toStdString(), HasSubstr("Late lunch"));

    // Text that is no calendar may be something else of the user's, so saving must refuse it and
    // leave its bytes alone.
    writeFile(file, "no calendar");
    EXPECT_THROW(calendar->save(made), CalendarError);
    EXPECT_EQ(content(file), "no calendar");
}

TEST(AddressBook, WritesEachContactOnce) {
    const QTemporaryDir folder;
    // The fields are given in order of their declaration. Commas, semicolons and the CR LF in the
    // street are there for the escapes: the last name is written as Wells\, Jr. and the street
    // with \n.
    Contact dana{"[Calvane:00000012]",
                 "Ms.",
                 "Dana",
                 "Wells, Jr.",
                 "Di",
                 "Manager",
                 "Bread; Butter",
                 "1 Main St\r\nFloor 2",
                 "Troy",
                 "MI",
                 "48007",
                 "(555) 014-2000-12",
                 "(555) 014-2001",
                 "(555) 014-2002",
                 "dana@example.com",
                 "http://b.example"};
    saveContact(dana, folder.path());
    const QStringList cards = QDir(folder.path()).entryList({"*.vcf"});
    ASSERT_EQ(cards.size(), 1);
    const QString card = folder.filePath(cards[0]);
    const std::string written = content(card).replace("\r\n", "\n").toStdString();
    EXPECT_EQ(written, R"(BEGIN:VCARD
VERSION:3.0
FN:Dana Wells\, Jr.
N:Wells\, Jr.;Dana;;Ms.;
NICKNAME:Di
TITLE:Manager
ORG:Bread\; Butter
ADR;TYPE=WORK:;;1 Main St\nFloor 2;Troy;MI;48007;
TEL;TYPE=WORK,VOICE:(555) 014-2000-12
TEL;TYPE=WORK,FAX:(555) 014-2001
TEL;TYPE=CELL:(555) 014-2002
EMAIL:dana@example.com
URL:http://b.example
X-CUSTOMERID:[Calvane:00000012]
END:VCARD
)");
    // Saving the same contact again must neither add nor reorder a line.
    saveContact(dana, folder.path());
    EXPECT_EQ(content(card).replace("\r\n", "\n").toStdString(), written);

    // Adds lines as another program might. Birthday, home phone, home mail and note must stay;
    // work mail, mobile and fax are the contact's own, so their old values must go. The prefix
    // item1. and the lower case home must not hide what a line is. The note is folded, and Likes o
    // and pera join to Likes opera.
    writeFile(card,
              content(card).replace(
                  "END:VCARD", "BDAY:1980-01-02\r\nTEL;TYPE=HOME:1\r\nEMAIL;TYPE=home:d@home.example\r\nEMAIL;TYPE=WORK:old@example.com\r\n"
                               "item1.TEL;TYPE=CELL:old\r\nTEL;TYPE=FAX:old\r\nNOTE:Likes o\r\n pera\r\nEND:VCARD"));
    dana.phone = "(555) 014-3000";
    saveContact(dana, folder.path());
    EXPECT_EQ(QDir(folder.path()).entryList({"*.vcf"}), cards);
    const std::string changed = content(card).toStdString();
    EXPECT_THAT(changed, HasSubstr("BDAY:1980-01-02"));
    EXPECT_THAT(changed, HasSubstr("TEL;TYPE=HOME:1"));
    EXPECT_THAT(changed, HasSubstr("d@home.example"));
    EXPECT_THAT(changed, HasSubstr("NOTE:Likes opera"));
    // This searches the whole card for three letters, so no value that is meant to stay may
    // contain them.
    EXPECT_THAT(changed, Not(HasSubstr("old")));
    EXPECT_THAT(changed, HasSubstr("(555) 014-3000"));
    EXPECT_THAT(changed, Not(HasSubstr("014-2000")));

    // Finds a customer by mail address in any case or by full name, whose comma is escaped in the
    // card. An unknown one gives an empty string.
    EXPECT_EQ(customerIdOf("DANA@example.com", folder.path()), dana.customerId);
    EXPECT_EQ(customerIdOf("Dana Wells, Jr.", folder.path()), dana.customerId);
    EXPECT_EQ(customerIdOf("nobody", folder.path()), "");
    // Same name and mail but another customer id: this must make a second card and leave the first
    // one untouched.
    Contact other = dana;
    other.customerId = "[Calvane:00000013]";
    saveContact(other, folder.path());
    EXPECT_EQ(QDir(folder.path()).entryList({"*.vcf"}).size(), 2) << "of the same name";
    EXPECT_EQ(content(card).toStdString(), changed);
}

TEST(Calendar, AFullDiskLeavesItAsItWas) {
    const QTemporaryDir folder;
    const auto calendar = openCalendar(folder.filePath("calendar.ics"));
    Appointment first = meeting(), second = meeting();
    calendar->save(first);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Writing past the limit raises SIGXFSZ, which would end the process. Ignored, it turns into
    // an ordinary write error that save can report.
    const auto usual = std::signal(SIGXFSZ, SIG_IGN);
    // One event alone takes more than 300 bytes, so two can't fit. Only the soft limit is lowered,
    // since an ordinary process couldn't raise a lowered hard limit again.
    const rlimit full{300, before.rlim_max}; // there is room for its lock
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_THROW(calendar->save(second), CalendarError);
    // The limit holds for all files the process writes, so it has to end before anything else is
    // written. It goes before the signal gets its usual effect back.
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, usual);
    EXPECT_EQ(calendar->withCategory("Calvane Appointment").size(), 1u);
}

// One lunch of a series was moved: each keeps its own time.
TEST(Calendar, TellsASeriesFromItsOccurrences) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("calendar.ics");
    QByteArray series = others;
    // A second event with the same UID. Its RECURRENCE-ID says that it replaces the lunch of 25
    // June at 12:00, which now begins at 14:00.
    series.replace("END:VCALENDAR", "BEGIN:VEVENT\r\nUID:lunch\r\nRECURRENCE-ID;TZID=Home:20260625T120000\r\nSUMMARY:Late "
                                    "lunch\r\nDTSTART;TZID=Home:20260625T140000\r\nDURATION:PT45M\r\n"
                                    "CATEGORIES:Calvane Appointment\r\nEND:VEVENT\r\nEND:VCALENDAR");
    writeFile(file, series);
    const auto calendar = openCalendar(file);
    auto found = calendar->withCategory("Calvane Appointment");
    ASSERT_EQ(found.size(), 2u);
    // The UID is the same for both, so the id must tell more than that, or saving one would hit
    // the other.
    EXPECT_NE(found[0].id, found[1].id);
    found[1].subject = "Later lunch";
    calendar->save(found[1]);
    found = calendar->withCategory("Calvane Appointment");
    EXPECT_EQ(found[0].subject, "Lunch");
    EXPECT_EQ(found[0].start.toUTC().time(), QTime(17, 0));
    EXPECT_EQ(found[1].subject, "Later lunch");

    // The rule would bring 25 June back at noon, so removing the moved lunch must also exclude
    // that day. The exception names the time the rule gives, 12:00, not the 14:00 it was moved to.
    calendar->remove(found[1].id);
    EXPECT_EQ(calendar->withCategory("Calvane Appointment").size(), 1u);
    EXPECT_THAT(content(file).toStdString(), HasSubstr("EXDATE:20260625T120000"));
    calendar->remove(found[0].id);
    EXPECT_TRUE(calendar->withCategory("Calvane Appointment").empty());

    writeFile(file, series);
    const auto whole = openCalendar(file);
    // The bare UID means the whole series, unlike the id of one occurrence.
    whole->remove("lunch");
    EXPECT_TRUE(whole->withCategory("Calvane Appointment").empty()) << "the moved one goes, too";
}

// Noon on 18 June is 16:00 UTC once the zone has a summer offset of -0400. Both rules mean the
// second Sunday in March, either counted or as the Sunday among the days 8 to 14, so they must
// give the same.
TEST(Calendar, KnowsSummerTime) {
    for (const char* spring : {"BYDAY=2SU", "BYMONTHDAY=8,9,10,11,12,13,14;BYDAY=SU"}) {
        const QTemporaryDir folder;
        QByteArray zoned = others;
        zoned.replace("TZOFFSETTO:-0500\r\nEND:STANDARD",
                      "TZOFFSETTO:-0500\r\nRRULE:FREQ=YEARLY;BYMONTH=11;BYDAY=1SU\r\nEND:STANDARD\r\nBEGIN:DAYLIGHT\r\n"
                      "DTSTART:19700308T020000\r\nTZOFFSETFROM:-0500\r\nTZOFFSETTO:-0400\r\nRRULE:FREQ=YEARLY;BYMONTH=3;" +
                          QByteArray(spring) + "\r\nEND:DAYLIGHT");
        writeFile(folder.filePath("calendar.ics"), zoned);
        const auto found = openCalendar(folder.filePath("calendar.ics"))->withCategory("Calvane Appointment");
        ASSERT_EQ(found.size(), 1u);
        EXPECT_EQ(found[0].start.toUTC().time(), QTime(16, 0)) << spring;
    }
}

// Rules that could keep a search for the next change of offset going for very long or for ever,
// such as 31 February or an interval of 0, and one that is no rule at all. With each of them the
// zone's -0500 must still hold, so noon is 17:00 UTC.
TEST(Calendar, DoesNotHangOnADamagedTimeZone) {
    for (const char* rule : {"FREQ=SECONDLY", "FREQ=YEARLY;BYSECOND=1,2,3", "FREQ=YEARLY;BYMONTH=2;BYMONTHDAY=31", "FREQ=DAILY;INTERVAL=0",
                             "x", "FREQ=YEARLY;BYMONTH=11;BYDAY=1SU\r\nRRULE:FREQ=SECONDLY"}) {
        const QTemporaryDir folder;
        const QString file = folder.filePath("calendar.ics");
        QByteArray damaged = others;
        // The last rule brings its own line break, so the zone gets a valid rule followed by a
        // second one for each second.
        damaged.replace("TZOFFSETTO:-0500\r\n", "TZOFFSETTO:-0500\r\nRRULE:" + QByteArray(rule) + "\r\n");
        writeFile(file, damaged);
        const auto found = openCalendar(file)->withCategory("Calvane Appointment");
        ASSERT_EQ(found.size(), 1u) << rule;
        EXPECT_EQ(found[0].start.toUTC().time(), QTime(17, 0)) << rule;
    }
}
