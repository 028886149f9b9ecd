/*
 * Checks search criteria from their kinds of value through the editor to the SQL that finds
 * records. A kind decides which conditions are offered, how a value reads and what SQL it makes;
 * the editor takes a condition and a value and hands them back; the columns to search come from
 * catalogue tables in the database. A session must therefore be open before kinds or columns are
 * used. One editor serves many kinds in turn, so anything left over from the kind before would
 * show.
 */
#include "controls/captions/screen_labels.h"
#include "controls/form/form_fields.h"
#include "controls/long_work.h"
#include "core/sql.h"
#include "criteria/criteria.h"
#include "criteria/value_editor.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/shown.h"

// What a kind is asked with.
struct Form : QWidget, FormFields {
    // FormFields comes after QWidget among the bases, so the widget it is given has already been
    // built. The body runs after the members are made, so the editor exists when arrange() is
    // called.
    Form() : FormFields(this) { arrange(); }
    void Ask(const SearchColumn::Part& part) {
        // The editor gets a pointer, while the tests pass temporaries that are gone after the
        // call. The copy lives as long as the form.
        part_ = part;
        editor.Ask(&part_);
    }
    // The caption matters to SayWhatTheyCompare, which cuts the form's text at "Condition: ".
    ValueEditor editor{*this, "Condition", ""};

private:
    SearchColumn::Part part_;
};

// Gives a value that suits the kind of input box, for criteria that only have to run. The
// apostrophe in O'Hara makes every text criterion test its quoting as well.
static QString exampleOf(ValueKind::Box box) {
    switch (box) {
    case ValueKind::Codes: return "BA";
    case ValueKind::Date: return "01/31/2026";
    case ValueKind::Time: return "08:30 AM";
    case ValueKind::Text: return "O'Hara";
    default: return "1";
    }
}

// What each kind of value can be compared by, how two of them are read, and how its editor begins.
TEST(Criteria, SayWhatTheyCompare) {
    const DemoSession session;
    Form form;
    form.show();
    // The expected file is also the input: the part before the first colon names the kind, the
    // code table and the value. The rest of each line is worked out anew, and the whole is
    // compared with the file. A further case needs only a further line there.
    const QString expected = testFileContent("criteria/kinds.txt");
    QStringList lines;
    for (const QString& line : expected.split('\n', Qt::SkipEmptyParts)) {
        // The value is everything from the third word on, so it may hold spaces. A hyphen as the
        // second word means no code table.
        const QString name = line.section(": ", 0, 0), codes = name.section(' ', 1, 1), value = name.section(' ', 2);
        const ValueKind& kind = KindOf(name.section(' ', 0, 0));
        QStringList conditions = kind.Conditions(false);
        // Keeps only the operator, so "LIKE - Containing the text" becomes LIKE.
        for (QString& condition : conditions) condition = condition.section(" - ", 0, 0);
        form.Ask({&kind, "", codes == "-" ? QString() : codes, "", false});
        // Only what the form shows after its "Condition: " caption is taken, which is the editor
        // without anything before it.
        lines += name + ": " + kind.ValueText(value, codes) + " | " + conditions.join(' ') + " | " + kind.invalid + " | " +
                 Shown(form).lines().join(' ').section("Condition: ", 1);
    }
    ExpectAsIn("criteria/kinds.txt", lines.join('\n'));
    EXPECT_EQ(KindOf("IOCODE").Conditions(true).join(", "),
              "< - Less Than, <= - Less Than or Equal To, <> - Does Not Equal, = - Equals, > - Greater Than, "
              ">= - Greater Than or Equal To, BETWEEN - Values of");
    EXPECT_EQ(KindOf("POSTALCODE").Conditions(false).mid(5).join(", "),
              "IS NOT NULL - Is Not Empty, IS NULL - Is Empty, LIKE - Containing the text, RADIUS - Radius Of");
    EXPECT_EQ(KindOf("SKILLCODE").Conditions(false).join(", "), "LIKE - This or more detailed skill code");
}

TEST(Criteria, FindWhatTheySay) {
    const DemoSession session;
    // The bar separates the rows to search and the rows to be found. "Ann| |" thus holds Ann, a
    // space and an empty text; the last two both count as empty, and the two of them joined again
    // give a lone bar.
    const struct {
        const char *kind, *among, *condition, *value, *found;
    } cases[] = {
        {"STRING", "Ann|Joan|Bob|", "LIKE", "an", "Ann|Joan"},
        {"STRING", "50%|50|a_b|ab|[x]", "LIKE", "%", "50%"},
        {"STRING", "50%|50|a_b|ab|[x]", "LIKE", "_", "a_b"},
        {"STRING", "50%|50|a_b|ab|[x]", "LIKE", "[", "[x]"},
        {"STRING", "Ann|O'Hara|", "=", "o'hara", "O'Hara"},
        {"STRING", "Ann| |", "IS NULL", "", "|"},
        {"STRING", "Ann| |", "IS NOT NULL", "", "Ann"},
        {"TELEPHONE", "3125550140|7735550140", "LIKE", "(312) 555", "3125550140"},
        {"NUMBER", "1|2|10|1500", ">", "$1,000", "1500"},
        {"NUMBER", "1|2|10|1500", "BETWEEN", "2@10", "2|10"},
        {"DATETIME", "2026-01-30 08:00|2026-01-31 17:00|2026-02-01 08:00", "=", "01/31/2026", "2026-01-31 17:00"},
        {"DATETIME", "2026-01-30 08:00|2026-01-31 17:00|2026-02-01 08:00", "<=", "01/31/2026", "2026-01-30 08:00|2026-01-31 17:00"},
        {"IOCODE", "A|B|C", "IN", "('A', 'C')", "A|C"},
        {"IOCODE", "A|B|C", "<>", "A", "B|C"},
        {"SHIFT", "1|12|#|2|N", "=", "1", "1|12|#"},
        {"SHIFT", "1|12|#|2|N", "<>", "1", "2|N"},
        {"SHIFT", "1|12|#|2|N", "=", "N", "N"},
        {"SKILLCODE", "E02|E0201|E1", "LIKE", "E02", "E02|E0201"},
        {"CUSTOMERID", "00000001|00000011", "=", "00000001", "00000001"},
    };
    // The cases show where plain comparison would go wrong. The pattern characters of LIKE must be
    // found as themselves, 10 lies between 2 and 10 as a number but not as text, and a date
    // without a time covers its whole day, so 17:00 on January 31 is both equal to and not after
    // 01/31/2026. Shift 1 also finds 12 and #, and "not 1" leaves out exactly those three.
    for (const auto& one : cases) {
        QStringList rows;
        // The rows become a derived table with one column V, so no stored table is needed. UNION
        // ALL keeps equal rows apart.
        for (const QString& value : QString(one.among).split('|')) rows += "SELECT " + QuotedStr(value) + " AS V";
        // The kind gives only the condition, which the test puts after WHERE; V takes the place of
        // the column's name.
        const QString where = KindOf(one.kind).sql({"V", one.condition, one.value});
        const QStringList found = db1.Query("SELECT V FROM (" + rows.join(" UNION ALL ") + ") AS AMONG WHERE " + where).texts();
        EXPECT_EQ(found.join('|').toStdString(), one.found) << one.kind << ' ' << one.condition << ' ' << one.value;
    }
}

// What was asked for stands in the editor again, unless it can't be meant.
TEST(Criteria, AreTypedIntoTheirEditor) {
    DemoSession session;
    Form form;
    // An empty refused text means that the editor accepts the value. In a value the star divides a
    // radius from its postal code, and the at sign divides the two ends of a range. PERCENTMATCH
    // is tried on both of its bounds, 0 and 100, and one step outside each.
    const struct {
        const char *kind, *codes, *condition, *value, *refused;
    } cases[] = {
        {"STRING", "", "LIKE", "O'Hara", ""},
        {"STRING", "", "=", "", "Please enter a value for the criteria"},
        {"STRING", "", "IS NULL", "", ""},
        {"POSTALCODE", "", "RADIUS", "0.5*60601", ""},
        {"POSTALCODE", "", "RADIUS", "0*60601", "Please enter an amount greater than zero"},
        {"POSTALCODE", "", "RADIUS", "10*00000", "This Postal Code is not valid."},
        {"FULLTEXTSEARCH", "", "CONTAINS", "welder AND steel", ""},
        {"FULLTEXTSEARCH", "", "CONTAINS", "", "Please enter the words you want to search for"},
        {"IOCODE", "IO_Month", "<>", "03", ""},
        {"IOCODE", "IO_Month", "BETWEEN", "03@05", ""},
        {"SKILLCODE", "", "LIKE", "A", ""},
        {"NUMBER", "", "BETWEEN", "2@10", ""},
        {"NUMBER", "", "=", "0", ""},
        {"NUMBER", "", "=", "-1", "Please enter an amount greater than zero"},
        {"MONEY", "", ">=", "19.5", ""},
        {"PERCENTMATCH", "", ">=", "100", ""},
        {"PERCENTMATCH", "", ">=", "0", ""},
        {"PERCENTMATCH", "", ">=", "-1", "Percent value must be between 0 and 100."},
        {"PERCENTMATCH", "", ">=", "101", "Percent value must be between 0 and 100."},
        {"DATETIME", "", "BETWEEN", "01/31/2026@02/28/2026", ""},
        {"DATETIME", "", "<", "", "Please enter a valid date before saving the criteria"},
        {"TIME", "", ">", "08:30 AM", ""},
        {"TIME", "", ">", "", "Please enter a valid time before saving the criteria"},
        {"YESNO", "", "=", "1", ""},
        {"YESNO", "", "=", "0", ""},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(std::string(one.kind) + ' ' + one.condition + ' ' + one.value);
        // Ask comes before Load, since the editor has to know the kind that the condition and
        // value belong to.
        form.Ask({&KindOf(one.kind), "", one.codes, "", true});
        form.editor.Load(one.condition, one.value);
        // The message has to be announced before Refuses runs, because that call brings it up.
        if (*one.refused) session.answers.expect(one.refused);
        EXPECT_EQ(form.editor.Refuses(), *one.refused != 0);
        // These hold for refused values too: 101 percent still stands in the editor after the
        // message, for the user to correct.
        EXPECT_EQ(form.editor.Condition(), one.condition);
        EXPECT_EQ(form.editor.Value(), one.value);
    }
    // The last case left this editor at "0", so "1" can only come from the new call of Ask.
    form.Ask({&KindOf("YESNO"), "", "", "", false});
    EXPECT_EQ(form.editor.Value(), "1") << "whatever was asked before";
}

// Whatever the editor offers can be asked, alone and in a group.
TEST(Criteria, CanAllBeAsked) {
    const Session session;
    LongWork work("Criteria");
    int asked = 0;
    // Builds one criterion from a condition for each part of the column and runs it. Conditions
    // and values are joined by stars in the order of the parts: BETWEEN on a date with = on a code
    // gives "BETWEEN*=" and "01/31/2026@01/31/2026*BA".
    const auto ask = [&](const SearchedRecords& records, const SearchColumn& column, const QStringList& conditions) {
        QStringList codes, values;
        for (qsizetype i = 0; i < conditions.size(); ++i) {
            const QString value = exampleOf(column.parts[i].kind->box);
            codes += conditions[i].section(" - ", 0, 0);
            // A range needs two ends; the same value serves as both.
            values += codes.last() == "BETWEEN" ? value + '@' + value : value;
        }
        // The second criterion differs only in its group number, so a single search covers the
        // criterion alone and in a group.
        const Criterion one{column.key, 0, codes.join('*'), values.join('*')}, inGroup{column.key, 1, one.condition, one.value};
        // Such criteria are passed over before the count, so they don't help to reach the number
        // demanded at the end.
        if (OnlyServerJudges(column, one)) return;
        // What is found doesn't matter here, only that the SQL runs without an exception.
        EXPECT_NO_THROW(FindRecords(records, {one, inGroup}, work)) << column.label.toStdString() << ' ' << one.condition.toStdString();
        ++asked;
    };
    for (const SearchedRecords& records : {searchedEmployees, searchedOrders})
        for (const SearchColumn& column : ReadSearchColumns(QString("SELECT * FROM ") + records.catalogue)) {
            // Whether ranges are offered depends on the part of the column and not on its kind
            // alone.
            const auto offered = [&](int part) { return column.parts[part].kind->Conditions(column.parts[part].ranges); };
            // A column of two parts is asked with every pair of their conditions, as its SQL is
            // made from both.
            for (const QString& condition : offered(0))
                if (column.parts.size() == 1)
                    ask(records, column, {condition});
                else
                    for (const QString& second : offered(1)) ask(records, column, {condition, second});
        }
    // Without this, an empty catalogue would let the loops run through and pass without a single
    // search.
    EXPECT_GT(asked, 700);
}

// Everywhere a field has the name that the agency gives it on its screens.
TEST(Criteria, AreCalledAsOnTheScreens) {
    const DemoSession session;
    QStringList named, codes, kinds;
    // Picks the columns by the labels stored in the catalogue. They are compared by key below,
    // because OfferedColumns may have given them other labels by then.
    const QStringList stored = db1.Query("SELECT ColumnKey FROM ZMColumn WHERE Label LIKE 'User Defined %' OR Label LIKE 'Test %'").texts();
    for (const SearchColumn& column : OfferedColumns(searchedEmployees, "SELECT * FROM ZMColumn ORDER BY ColumnKey")) {
        if (stored.contains(QString::number(column.key))) named += column.category + ' ' + column.label;
        for (const SearchColumn::Part& part : column.parts) {
            if (!part.codeType.isEmpty()) codes += column.label + ' ' + part.codeType;
            // Only these kinds are listed, so a column that moves to or from one of them changes
            // the text expected below.
            if (QStringList{"DEGREE", "TAXGROUP", "SHIFT", "TELEPHONE", "POSTALCODE"}.contains(part.kind->name))
                kinds += column.label + ' ' + part.kind->name;
        }
    }
    EXPECT_EQ(named.join(", ").toStdString(),
              "Availability Next Vacation, Availability Call Before, Application Desk, Application Language, Application Shirt Size, "
              "Employee Badge, Employee Uniform Size, Employee Parking, Test Scores Typing, words a minute, Test Scores Ten-key, strokes "
              "an hour, Test Scores Word processing, Test Scores Spreadsheets, Test Scores Filing, Test Scores Spelling, Test Scores "
              "Arithmetic, Test Scores Safety, Test Scores Blueprint reading, Test Scores Measuring")
        << "who has no name for a test isn't asked for its score";
    EXPECT_EQ(codes.join(", ").toStdString(), "Service Area T, Career Service Area P, Event with Date EM")
        << "tables that hold those of several subjects";
    EXPECT_EQ(kinds.join(", ").toStdString(),
              "Saturday Shift SHIFT, Sunday Shift SHIFT, Monday Shift SHIFT, Tuesday Shift SHIFT, Wednesday Shift SHIFT, Thursday Shift "
              "SHIFT, Friday Shift SHIFT, Postal Code POSTALCODE, Phone TELEPHONE, Mobile Phone TELEPHONE, Degree DEGREE, Degree with End "
              "Date DEGREE, Degree / End Date / Institution Name DEGREE, Residence Postal Code POSTALCODE, ACA Classification TAXGROUP, "
              "ACA Hire Date TAXGROUP, ACA Admin Status TAXGROUP, Eligibility Status TAXGROUP, Eligibility Hours TAXGROUP, Coverage "
              "Status TAXGROUP")
        << "what isn't compared as it is stored";

    // The labels added below belong to this group. LabelList() is shared, so the group is taken
    // back at the end, or later tests would see it.
    LabelList().SetGroupName("Sales");
    for (const SearchedRecords* records : {&searchedEmployees, &searchedOrders}) {
        // Takes the caption with the highest column key. Its screen and field name are what a
        // label is filed under, and its key tells which column has to change.
        const ResultSet own =
            db1.Query(QString("SELECT TOP 1 ColumnKey, ScreenName, FieldName FROM %1 ORDER BY ColumnKey DESC").arg(records->captions));
        LabelList().AddLabel(own.value(0, 1), own.value(0, 2), {"Shoe size"});
        QStringList keys;
        for (const SearchColumn& column : OfferedColumns(*records, QString("SELECT * FROM ") + records->catalogue))
            if (column.label == "Shoe size") keys += QString::number(column.key);
        // Exactly one column may take the new label; a second one with the same name would add its
        // key here.
        EXPECT_EQ(keys, QStringList{own.value(0, 0)}) << records->catalogue;
    }
    LabelList().SetGroupName({});
}
