#include "letters/resumes/office_words.h"
#include "letters/resumes/parser/parser.h"
#include "support/files.h"
#include "support/session.h"

// How many of the samples are read rightly. A change of a rule may lose one and win two, so that only the sums count;
// what went wrong is listed when they don't do.
TEST(ResumeParser, ReadsTheSamples) {
    const Session session;
    const ResumeWords words = OfficeResumeWords();
    QStringList samples = QString::fromUtf8(testFileContent("letters/files/resumes.txt")).split("\n=== ");
    samples.removeFirst();
    ASSERT_EQ(samples.size(), 92);

    QMap<QString, int> right;
    std::string wrong;
    for (const QString& sample : std::as_const(samples)) {
        const auto expected = [&](const char* kind) {
            return sample.section(QString("\n%1: ").arg(kind), 1, 1).section('\n', 0, 0).split('|');
        };
        const QStringList person = expected("T"), job = expected("J"), school = expected("E");
        const ReadResumeText read = ParseResume(sample.section("\n---\n", 1), words);
        const std::tuple<const char*, QString, QString> facts[] = {
            {"name", person[0] + ' ' + person[1], read.person.firstName + ' ' + read.person.lastName},
            {"street", person[2], read.person.street},
            {"telephone", person[7], read.person.telephone},
            {"e-mail", person[8], read.person.email},
            {"employer", job[0], read.jobs.value(0).employer},
            {"title", job[1], read.jobs.value(0).title},
            {"school", school[0], read.schools.value(0).name}};
        for (const auto& [what, wanted, found] : facts)
            if (wanted.compare(found, Qt::CaseInsensitive) == 0)
                ++right[what];
            else
                wrong += QString("%1 %2: %3, not %4\n").arg(sample.left(3), what, wanted, found).toStdString();
    }
    for (const auto& [what, least] :
         {std::pair{"name", 90}, {"telephone", 90}, {"e-mail", 90}, {"street", 88}, {"employer", 88}, {"title", 88}, {"school", 88}})
        EXPECT_GE(right[what], least) << what << '\n' << wrong;
}

TEST(ResumeParser, LeavesOutWhatItIsNotSureOf) {
    const ResumeWords words;
    for (const char* text : {"", "\n\n", "???", "12345", "Dear Sir or Madam,\nplease find my papers attached.\nThank you"}) {
        const ReadResumeText read = ParseResume(text, words);
        EXPECT_EQ(read.person.lastName + read.person.street + read.person.telephone + read.person.email, "") << text;
        EXPECT_TRUE(read.jobs.isEmpty() && read.schools.isEmpty() && read.skills.isEmpty()) << text;
    }
}

TEST(ResumeParser, TakesNoSentenceForATown) {
    ResumeWords words;
    words.firstNames = {"ann"};
    for (const char* text : {"Reliable driver focused on", "I have always worked in", "Ready to move to Oregon",
                             "I am willing to travel in Illinois, Indiana"})
        EXPECT_EQ(ParseResume(QString("Ann Marlowe\n%1\nann@example.com\n").arg(text), words).person.town, "") << text;
    EXPECT_EQ(ParseResume("ann marlowe\nspringfield, il\n", words).person.town, "Springfield");
}

TEST(ResumeParser, KnowsAStreetByTheWordsOfTheOffice) {
    const QString text = "Ann Marlowe\nOne Market Plaza\nSpringfield, IL 62701\n";
    ResumeWords words;
    words.firstNames = {"ann"};
    EXPECT_EQ(ParseResume(text, words).person.street, "");
    words.streets = {"plaza"};
    EXPECT_EQ(ParseResume(text, words).person.street, "One Market Plaza");
}

TEST(ResumeParser, PartsATownFromItsStreet) {
    ResumeWords words;
    words.firstNames = {"ann"};
    words.streets = {"st", "rd", "drive", "place", "park", "ln"};
    for (const auto& [address, wanted] : {std::pair{"12 Main St Chicago, IL 60601", "12 Main St||Chicago"},
                                          {"12 Main St. St. Charles, IL 60174", "12 Main St.||St. Charles"},
                                          {"100 Park Place Drive Apt 12 Park Ridge IL 60068", "100 Park Place Drive|Apt 12|Park Ridge"},
                                          {"5 Oak Ln Park Ridge, IL 60068", "5 Oak Ln||Park Ridge"},
                                          {"Street: 2300 Archer Rd\nCity: Chicago   State: IL   Zip: 60616", "2300 Archer Rd||Chicago"}}) {
        const ReadPerson person = ParseResume(QString("Ann Marlowe\n%1\n").arg(address), words).person;
        EXPECT_EQ(QStringList({person.street, person.unit, person.town}).join('|'), wanted);
    }
}

TEST(ResumeParser, ReadsWhatAPrinterHasSpread) {
    ResumeWords words;
    words.firstNames = {"ann"};
    const ReadResumeText read = ParseResume("A N N\tM A R L O W E\nExperience\nCompany\tPosition\tFrom\tTo\nAcme "
                                            "Logistics\tForklift Operator\t03/2019 10/2024\n",
                                            words);
    EXPECT_EQ(read.person.firstName + ' ' + read.person.lastName, "Ann Marlowe");
    ASSERT_EQ(read.jobs.size(), 1);
    EXPECT_EQ(read.jobs[0].employer + read.jobs[0].title + read.jobs[0].start + read.jobs[0].end,
              "Acme LogisticsForklift Operator2019-032024-10");
}

TEST(ResumeParser, ReadsAddressesAsTheyAreWrittenInCanada) {
    ResumeWords words;
    words.firstNames = {"ann"};
    for (const auto& [address, wanted] :
         {std::pair{"12 King Street West, Unit 4\nToronto, ON M5V 2T6", "12 King Street West|Unit 4|Toronto|ON|M5V2T6"},
          {"1204-55 Bloor Street\nMontréal, Québec, Canada  h2x-1y4", "1204-55 Bloor Street||Montréal|QC|H2X1Y4"},
          {"4521, rue Saint-Denis, app. 3\nMontréal (Québec)  H2J 2L4", "4521 rue Saint-Denis|App. 3|Montréal|QC|H2J2L4"},
          {"Suite 210, 1188 Davie St., Vancouver, B.C. V6E 1N2", "1188 Davie St.|Suite 210|Vancouver|BC|V6E1N2"},
          {"Halifax, Nova Scotia | B3H 4R2", "||Halifax|NS|B3H4R2"},
          {"Halifax, Nova Scotia", "||Halifax|NS|"}}) {
        const ReadPerson person = ParseResume(QString("Ann Marlowe\n%1\n(416) 555-0142\n").arg(address), words).person;
        EXPECT_EQ(QStringList({person.street, person.unit, person.town, person.state, person.postalCode}).join('|'), wanted);
    }
}
