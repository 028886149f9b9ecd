#include "controls/long_work.h"
#include "criteria/criteria.h"
#include "support/session.h"

static QString exampleOf(ValueKind::Box box) {
    switch (box) {
    case ValueKind::Codes: return "BA";
    case ValueKind::Date: return "01/31/2026";
    case ValueKind::Time: return "08:30 AM";
    case ValueKind::Text: return "O'Hara";
    default: return "1";
    }
}

TEST(Criteria, SayWhatTheyCompare) {
    EXPECT_EQ(KindOf("NUMBER").Conditions(true).join(", "), "< - Less Than, <= - Less Than or Equal To, = - Equals, > - Greater Than, "
                                                            ">= - Greater Than or Equal To, BETWEEN - Values of");
    EXPECT_EQ(KindOf("CITY").Conditions(false).join(", "), "= - Equals, LIKE - Containing the text");
    EXPECT_EQ(KindOf("SKILLCODE").Conditions(false).join(", "), "LIKE - This or more detailed skill code");
}

// Whatever the editor offers can be asked, alone and in a group.
TEST(Criteria, CanAllBeAsked) {
    const Session session;
    LongWork work("Criteria");
    int asked = 0;
    const auto ask = [&](const SearchedRecords& records, const SearchColumn& column, const QStringList& conditions) {
        QStringList codes, values;
        for (qsizetype i = 0; i < conditions.size(); ++i) {
            const QString value = exampleOf(column.parts[i].kind->box);
            codes += conditions[i].section(" - ", 0, 0);
            values += codes.last() == "BETWEEN" ? value + '@' + value : value;
        }
        const Criterion one{column.key, 0, codes.join('*'), values.join('*')}, inGroup{column.key, 1, one.condition, one.value};
        if (OnlyServerJudges(column, one)) return;
        EXPECT_NO_THROW(FindRecords(records, {one, inGroup}, work)) << column.label.toStdString() << ' ' << one.condition.toStdString();
        ++asked;
    };
    for (const SearchedRecords& records : {searchedEmployees, searchedOrders})
        for (const SearchColumn& column : ReadSearchColumns(QString("SELECT * FROM ") + records.catalogue)) {
            const auto offered = [&](int part) { return column.parts[part].kind->Conditions(column.parts[part].ranges); };
            for (const QString& condition : offered(0))
                if (column.parts.size() == 1)
                    ask(records, column, {condition});
                else
                    for (const QString& second : offered(1)) ask(records, column, {condition, second});
        }
    EXPECT_GT(asked, 700);
}
