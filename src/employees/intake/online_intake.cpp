/*
 * Checks the answers from the intake site and types them into the application form. Tables of Told
 * tie a section and key of the response file to a form field and name the conversion; Filling goes
 * through such a table row by row. FillApplication() chooses which tables apply, ticks the parts
 * of the form that are used, and adds the skills to their grid. It doesn't check the file itself,
 * so IntakeFault() has to come first.
 */
#include "employees/intake/online_intake.h"

#include "controls/fields/check_box.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "controls/grid/grid.h"
#include "core/dates.h"
#include "core/enciphered_ini.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "core/text_parts.h"
#include "database/configuration.h"
#include "screens/places/postal_address.h"

#include <QRegularExpression>
#include <span>

namespace {

// Where an answer goes. One to a multiple choice is a code, a backslash and a description; a text of several lines
// has their number under "Key0" and the lines under "Key1", "Key2", ...
struct Told {
    const char *section, *key, *field;
    // Decides the conversion in Filling::value(), except for Place, which fill() hands to place().
    // A row that names no kind is plain text.
    enum Kind { Text, Code, Flag, Day, MonthYear, FirstOfMonth, Phone, Number, Lines, Place } kind = Text;
    const char *city = "", *state = ""; // of a place: they help when its postal code is new
};

// Filled from top to bottom. One answer may serve several fields: the single ShiftsWeekdays goes
// into all five weekdays.
constexpr Told answers[] = {
    {"Master", "Nickname", "pdeNickName"},
    {"Master", "FirstName", "pdeFName"},
    {"Master", "MiddleName", "pdeMName"},
    {"Master", "LastName", "pdeLName"},
    {"Master", "HomePhone", "pdmePhone", Told::Phone},
    {"Master", "OtherPhone", "pdmePhone2", Told::Phone},
    {"Master", "Address1", "pdeMAddress2"}, // the site asks for the apartment first
    {"Master", "Address2", "pdeMAddress1"},
    {"Master", "PostalCode", "pdeMPostal", Told::Place, "City", "State"},

    {"Availability", "AvailableFirstDate", "pdmeFirstDate", Told::Day},
    {"Availability", "ShiftsWeekdays", "pdcbMonday", Told::Code},
    {"Availability", "ShiftsWeekdays", "pdcbTuesday", Told::Code},
    {"Availability", "ShiftsWeekdays", "pdcbWednesday", Told::Code},
    {"Availability", "ShiftsWeekdays", "pdcbThursday", Told::Code},
    {"Availability", "ShiftsWeekdays", "pdcbFriday", Told::Code},
    {"Availability", "ShiftsSaturday", "pdcbSaturday", Told::Code},
    {"Availability", "ShiftsSunday", "pdcbSunday", Told::Code},
    {"Availability", "OvertimeOK", "pdckOvertime", Told::Flag},
    {"Availability", "HoursPreferred", "pdnumHour", Told::Number},
    {"Availability", "WageRequired", "pdnumWage", Told::Number},
    {"Availability", "MaxTravelDistance", "pdnumTravel", Told::Number},
    {"Availability", "NoticeRequired", "pdcbNotice", Told::Code},
    {"Availability", "AssignmentDuration", "pdcbDuration", Told::Code},
    {"Availability", "IsLayoff", "pdckLayOff", Told::Flag},
    {"Availability", "IsStudent", "pdckStudent", Told::Flag},
    {"Availability", "AvailableComment", "pdmemoRestriction", Told::Lines},

    {"Statistics", "StartDate", "pdmeAppDate", Told::Day},
    {"Application", "RecruitingSource", "pdcbRecruitingSource", Told::Code},
    {"Application", "LiftingAbility", "pdcbLifting", Told::Code},
    {"Application", "SmokingOK", "pdckSmoking", Told::Flag},
    {"Application", "DriversLicenseNumber", "pdeNumber"},
    {"Application", "DriversLicenseState", "pdcbState"},
    {"Application", "DrugTestOK", "pdckTake", Told::Flag},

    {"Education", "SchoolName", "pdeInstiName1"},
    {"Education", "SchoolType", "pdcbInstiType1", Told::Code},
    {"Education", "SchoolStreet", "pdeEducation1Address1"},
    {"Education", "SchoolZIP", "pdeEducation1Postal", Told::Place, "SchoolCity", "SchoolState"},
    {"Education", "SchoolStartDate", "pdmeEdStart1", Told::MonthYear},
    {"Education", "SchoolEndDate", "pdmeEdEnd1", Told::MonthYear},
    {"Education", "SchoolDegree", "pdcbDegreeType1", Told::Code},
    {"Education", "SchoolMajorStudy", "pdeMajor1"},
};

constexpr Told convictionAnswers[] = {
    {"Application", "ConvictionDate", "pdmeMonthYear", Told::MonthYear},
    {"Application", "ConvictionCity", "pdeConvictionCity"},
    {"Application", "ConvictionState", "pdcbConvictionState"},
    {"Application", "ConvictionDescription", "pdmemoDetailsCon", Told::Lines},
};

constexpr Told bondingAnswers[] = {
    {"Application", "HasBonding", "pdckBonding", Told::Flag},
    {"Application", "BondingDate", "pdmeSubDate", Told::FirstOfMonth},
    {"Application", "BondingDescription", "pdmemoDetailsBonding"},
};

// The fields of the first employer; those of the others end in their number.
constexpr Told employerAnswers[] = {
    {"PastEmployer", "EmployerName", "pdeCompName"},
    {"PastEmployer", "EmployerZIP", "pdePastEmployer%Postal", Told::Place, "EmployerCity", "EmployerState"},
    {"PastEmployer", "EmployerPhone", "pdmePEPhone", Told::Phone},
    {"PastEmployer", "PreviousSupervisor", "pdeSupervisor"},
    {"PastEmployer", "PreviousJobTitle", "pdeJobTitle"},
    {"PastEmployer", "PreviousJobDescription", "pdmemoDescription", Told::Lines},
    {"PastEmployer", "EmployerStartDate", "pdmePEStart", Told::MonthYear},
    {"PastEmployer", "EmployerEndDate", "pdmePEEnd", Told::MonthYear},
    {"PastEmployer", "PreviousStartWage", "pdnumStartPay", Told::Number},
    {"PastEmployer", "PreviousEndWage", "pdnumEndPay", Told::Number},
    {"PastEmployer", "WorkedPartTime", "pdckPartTime", Told::Flag},
    {"PastEmployer", "ReferenceAllowed", "pdckAllowed", Told::Flag},
    {"PastEmployer", "LeaveReason", "pdmemoTermination", Told::Lines},
};

// Holds only references, so the form and the responses must outlive it.
class Filling {
public:
    Filling(FormFields& form, const TEncryptedIniFile& responses) : form_(form), responses_(responses) {}

    // The number is added to the section and to the field. With "2", PastEmployer becomes
    // PastEmployer2 and pdeCompName becomes pdeCompName2, while in pdePastEmployer%Postal it takes
    // the place of the percent sign. Without a number the names stay as they are in the table.
    void fill(std::span<const Told> answers, const QString& number = {}) {
        for (const Told& answer : answers) {
            const QString section = QLatin1String(answer.section) + number;
            const QString name = QLatin1String(answer.field);
            // The result of fieldNamed() is used without a test, so each field named in a table
            // must exist on the form.
            TQORPanel& field = *form_.fieldNamed(name.contains(u'%') ? QString(name).replace(u'%', number) : name + number);
            if (answer.kind == Told::Place) {
                place(field, read(section, answer.key), read(section, answer.city), read(section, answer.state));
                continue;
            }
            // Runs for missing answers too; the field then gets whatever value() makes of an empty
            // text.
            field.SetEditText(value(answer.kind, section, answer.key));
            if (answer.kind == Told::Number) field.leave(); // a yearly pay follows from the hourly one
        }
    }

    QString read(const QString& section, const char* key) const { return responses_.ReadString(section, QLatin1String(key)).trimmed(); }
    // Only the first character counts: "1\Yes" is true, "0\No" and an empty answer are false.
    bool told(const char* section, const char* key) const { return read(QLatin1String(section), key).startsWith(u'1'); }

    // With Key0=2 the result is Key1 and Key2 joined directly, without trimming and without
    // anything in between. A count that isn't a number gives 0 and so an empty text.
    QString lines(const QString& section, const QString& key) const {
        QString text;
        const int count = responses_.ReadString(section, key + u'0').toInt();
        // The limit keeps a damaged count from running the loop for a very long time.
        for (int line = 1; line <= std::min(count, 1000); ++line) text += responses_.ReadString(section, key + QString::number(line));
        return text;
    }

private:
    QString value(Told::Kind kind, const QString& section, const char* key) const {
        const QString text = kind == Told::Lines ? lines(section, QLatin1String(key)) : read(section, key);
        switch (kind) {
        // "3\Evening" gives "3". Without a backslash the answer is dropped, so that a mere
        // description isn't taken for a code.
        case Told::Code: return text.contains(u'\\') ? text.section(u'\\', 0, 0) : QString();
        case Told::Flag: return SQLBit(text.startsWith(u'1'));
        case Told::Day: return DateText(QORStrToDate(text, QDate::currentDate()));
        case Told::MonthYear: return MakeMonthYear(text);
        // If the month and year come as "032019", the insertion makes "03/01/2019". The empty case
        // is caught first, because insert() would pad an empty text with blanks and leave a
        // meaningless date.
        case Told::FirstOfMonth: return MakeMonthYear(text).isEmpty() ? QString() : MakeMonthYear(text).insert(2, "/01/");
        case Told::Phone: return phone(DigitsOnly(text));
        // Keeps digits and points only: "$12.50/hr" becomes "12.50".
        case Told::Number: return QString(text).remove(QRegularExpression("[^0-9.]"));
        default: return text;
        }
    }

    static QString phone(const QString& digits) { // some begin with the country
        // Eleven digits such as 15551234567 lose the leading 1 and give 5551234567. A number of
        // just ten digits keeps a leading 1. Whatever follows the tenth digit, such as an
        // extension, is cut off.
        return (digits.size() > 10 && digits.startsWith(u'1') ? digits.mid(1) : digits).left(10);
    }

    void place(TQORPanel& field, const QString& postalCode, const QString& city, const QString& state) {
        PostalAddress& address = addressOf(field);
        const auto tell = [&](const QString& code) { address.SetPlace({.postalCode = code, .city = city, .state = state}); };
        // City and state are set without a code first, so they remain even if the answer has no
        // postal code.
        tell({}); // few know the code of an employer
        if (postalCode.isEmpty()) return;
        address.Suggest(city, state);
        field.FocusEdit(); // somebody who is asked about it sees where it stands
        // Only the first five characters are typed: "12345-6789" becomes "12345". Then leave()
        // ends the entry, as if the user had moved on.
        field.SetEditText(postalCode.left(5));
        field.leave();
        // No key means that the entry led to no known place. The code is then set together with
        // the city and state from the file, so that none of the three is lost.
        if (address.place().key.isEmpty()) tell(field.GetEditText());
    }

    PostalAddress& addressOf(const TQORPanel& postalCode) const {
        for (FormPart* part : form_.parts())
            if (auto* address = dynamic_cast<PostalAddress*>(part); address && &address->postalCode == &postalCode) return *address;
        Q_UNREACHABLE();
    }

    FormFields& form_;
    const TEncryptedIniFile& responses_;
};

bool isSkills(const QString& section) { return section.startsWith("Skill-", Qt::CaseInsensitive); }

// "A01=18M\Typing": the code, how long, and what it is.
void fillSkills(TQORGridSQL& grid, const TEncryptedIniFile& responses) {
    // Codes already dealt with, refused ones included: a skill that stands in two sections is
    // added once, and an unknown one is reported once.
    QStringList codes;
    for (const QString& section : responses.ReadSections())
        for (const QString& line : isSkills(section) ? responses.ReadSectionValues(section) : QStringList()) {
            const QString code = line.section(u'=', 0, 0).trimmed(), told = line.section(u'=', 1).section(u'\\', 0, 0).trimmed();
            // A line without a length is skipped before its code is noted, so a later line with
            // the same code and a length still counts.
            if (told.isEmpty() || codes.contains(code, Qt::CaseInsensitive)) continue;
            codes.append(code);
            // The description comes from the database and not from the file. An empty one means
            // that the code isn't known here.
            const QString description = db1.ExecuteCommand(QString("SELECT Description FROM IO_Skill WHERE Code = ") + QuotedStr(code));
            if (description.isEmpty()) {
                showError(QString("Skill:%1\r\n\r\nDoes not match any allowed skills - This skill is ignored.").arg(code));
                continue;
            }
            const int years = YearsOfExperience(told);
            // The row is added only after the code has been accepted, so an ignored skill leaves
            // no blank row behind.
            grid.AddBlankRow();
            grid.SetCellText("Skill ID", code);
            grid.SetCellText("Skill Description", description);
            // Zero years leave the cell empty instead of showing 0.
            grid.SetCellText("Years", years ? QString::number(years) : QString());
        }
}

} // namespace

int YearsOfExperience(const QString& told) {
    const QString text = told.trimmed().toUpper();
    // A Y at the end means years: "3Y" gives 3. Otherwise the number counts as months, with or
    // without an M, and the year that has begun counts in full: "6M" gives 1, "18M" gives 18 / 12
    // + 1 = 2, and "24" gives 3. A text with neither a unit nor a number above zero gives 0.
    const int number = QORStrToInt(text);
    if (text.endsWith(u'Y')) return number;
    return text.endsWith(u'M') || number > 0 ? number / 12 + 1 : 0;
}

// Returns the first fault found as a sentence for the user, or an empty text if there is none. The
// tests go from the whole file down to single answers.
QString IntakeFault(const TEncryptedIniFile& responses) {
    const QStringList sections = responses.ReadSections();
    const auto has = [&](const QString& section) { return sections.contains(section, Qt::CaseInsensitive); };
    if (sections.isEmpty()) return "It wasn't written by the intake site.";
    // Each line must be a key with an equals sign. Replacement and null characters are signs of
    // bytes that weren't readable text. The section name is shortened, since it may be damaged and
    // very long itself.
    for (const QString& section : sections)
        for (const QString& line : responses.ReadSectionValues(section))
            if (!line.contains(u'=') || line.contains(QChar::ReplacementCharacter) || line.contains(QChar::Null))
                return QString("It is damaged in the part \"%1\".").arg(section.left(40));
    // Only these three parts are demanded; a file without Education, for instance, still passes.
    for (const char* needed : {"Master", "Availability", "Application"})
        if (!has(QLatin1String(needed))) return QString("It is incomplete: the part \"%1\" is missing.").arg(QLatin1String(needed));
    const int employers = responses.ReadString("Count", "PastEmployerCount").toInt();
    // At most three employers are checked, as many as FillApplication() takes over: a count of 5
    // asks only for PastEmployer1 to PastEmployer3.
    for (int number = 1; number <= std::min(employers, 3); ++number)
        if (!has(QString("PastEmployer%1").arg(number)))
            return QString("It is incomplete: it tells of %1 past employers, and number %2 is missing.").arg(employers).arg(number);
    if (responses.ReadString("Master", "LastName").trimmed().isEmpty()) return "It names nobody.";
    return {};
}

void FillApplication(FormFields& form, TQORGridSQL& skills, const TEncryptedIniFile& responses) {
    Filling filling(form, responses);
    // Ticks or clears the box that adds a part, such as pdckAddEducation1 for "Education1".
    const auto use = [&](const QString& section, bool used) { form.fieldNamed(QString("pdckAdd") + section)->SetEditText(SQLBit(used)); };
    for (const char* always : {"Application", "Availability", "Skills"}) {
        use(QLatin1String(always), true);
        // These parts belong to each import, so the user can't untick them.
        form.fieldNamed(QString("pdckAdd") + QLatin1String(always))->SetEn(false);
    }
    // The school name alone decides whether the education counts as used.
    use("Education1", !filling.read("Education", "SchoolName").isEmpty());
    filling.fill(answers);
    // Any answer counts as a conviction unless it is empty or begins with 0. Bonding below is
    // stricter and wants an answer that begins with 1.
    if (const QString conviction = filling.read("Application", "PriorConviction"); !conviction.isEmpty() && !conviction.startsWith(u'0'))
        filling.fill(convictionAnswers);
    if (filling.told("Application", "HasBonding")) filling.fill(bondingAnswers);
    if (filling.told("Availability", "TransportationComment0"))
        form.fieldNamed(u"pdcbTransport")->setToolTip(filling.read("Availability", "TransportationComment1"));

    const int employers = filling.read("Count", "PastEmployerCount").toInt();
    // Goes through all three places on the form even if there are fewer employers, so the boxes of
    // the others are cleared: with 2 employers, 1 and 2 are ticked and filled and 3 is unticked. A
    // fourth employer isn't taken over.
    for (int number = 1; number <= 3; ++number) {
        use(QString("PastEmployer%1").arg(number), number <= employers);
        if (number <= employers) filling.fill(employerAnswers, QString::number(number));
    }
    fillSkills(skills, responses);

    // Dashes and blanks fall away, and at most nine digits remain. The number is entered only if
    // the configuration allows it.
    const QString number = DigitsOnly(filling.read("Master", "SSN")).left(9);
    if (number.isEmpty() || !db1.Config(Key::IntakeSavesSSN)) return;
    // Marked as secret before the number goes in, so the field doesn't hold it unmarked even for a
    // moment.
    form.fieldNamed(u"pdeUser5")->A_QORSecret = true;
    form.fieldNamed(u"pdeUser5")->SetEditText(QString("SSN: ") + number);
}
