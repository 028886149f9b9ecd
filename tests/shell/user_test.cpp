/*
 * Checks two things that an office configures: who may give which employee classification, and the
 * rates that Settings reads. The strings are written to the database first, then the code that
 * depends on them runs, and each table row tells whether it must complain.
 */
#include "controls/fields/combo.h"
#include "support/session.h"

static void configure(const char* key, const char* value) {
    db1.ExecuteWith("EXECUTE QORConfigWriteString ?, ?", {QString(key), QString(value)});
}

TEST(User, GivesClassificationsOnlyAsTheOfficeAllows) {
    Session session;
    configure("Employee\\InactiveClassifications", "I;D");
    configure("Employee\\ClassificationVsInactiveMsg", "%s is for those who have left");
    configure("Employee\\ClassificationVsActiveMsg", "%s is for those who work");
    configure("Employee\\RestrictiveClassifications", "S-C");
    configure("Employee\\RestrictiveClassificationUsers", "anna, bob");
    TQORCombo classification;
    classification.SetCodes("CodeEmployeeClassification");
    struct {
        const char *user, *code;
        bool active;
        const char* message;
    } cases[] = {
        {"demo", "D", true, "Do not use is for those who have left"},
        {"demo", "D", false, nullptr},
        {"demo", "T", false, "Temporary employee is for those who work"},
        {"demo", "T", true, nullptr},
        {"demo", "S", true, "does not have access to change this classification to S - Subcontractor"},
        {"ANNA", "S", true, nullptr},
    };
    // D is on the inactive list, so it is refused for an active person, and T the other way round.
    // S is restricted: demo is not among the users named, while ANNA matches "anna", so upper and
    // lower case are the same.
    for (const auto& [user, code, active, message] : cases) {
        User.ID = user;
        classification.SelectCode(code);
        if (message) session.answers.expect(message);
        EXPECT_EQ(ClassificationRefused(classification, active), message != nullptr) << user << code;
    }
}

TEST(User, WorksWithTheRatesThatTheOfficeHasConfigured) {
    Session session;
    struct {
        const char *overtime, *doubletime, *basis;
        bool markup, complains;
    } cases[] = {{"1.5", "", "markup", true, true}, {"1.5", "$2.00", "abc", false, false}, {"", "-1", "", false, false}};
    // Only the markup row, with its empty doubletime, brings a complaint, and markup stays true
    // even then. The other two pass without one, although they hold "$2.00", "abc" and -1.
    for (const auto& [overtime, doubletime, basis, markup, complains] : cases) {
        configure("Calvane\\RateBasisOT", overtime);
        configure("Calvane\\RateBasisDT", doubletime);
        configure("Calvane\\RateBasis", basis);
        if (complains) session.answers.expect("misconfigured the rate basis");
        // Reading comes after all three writes, and the expected complaint is raised in here.
        Settings.Read();
        EXPECT_EQ(Settings.markup, markup) << basis;
    }
}
