/*
 * Checks ParseResume by feeding it short invented résumés and comparing the fields it returns with
 * the ones wanted. Each case passes through read(), which hands over the text as UTF-8 together
 * with a ResumeWords. Some tests leave that list empty or fill it with a few words by hand, so
 * that the result hangs on just those; the others open a Session and take OfficeResumeWords().
 * Mostly a table of cases is run in a loop, with the found fields joined by bars into one string
 * and the case printed on failure. An empty field is often the right answer, because the parser is
 * expected to leave blank what it cannot tell.
 */
#include "letters/resumes/office_words.h"
#include "letters/resumes/parser/parser.h"
#include "support/session.h"

// The cases are mostly const char* literals, which QString reads as UTF-8, and toUtf8() turns them
// back into bytes, so accented letters reach the parser as a file in UTF-8 would hold them. The
// result comes back by value, so it outlives the text and the word list made for the call.
static ReadResumeText read(const QString& text, const ResumeWords& words) { return ParseResume(text.toUtf8(), words); }

// These texts hold nothing that can be pinned to a field: no text at all, blank lines, signs, bare
// digits, and two letters without a name. "Dear Sir or Madam" must not become a person, nor
// "12345" a telephone or a postal address.
TEST(ResumeParser, LeavesOutWhatItIsNotSureOf) {
    const ResumeWords words;
    for (const char* text :
         {"", "\n\n", "???", "12345", "Dear Sir or Madam,\nplease find my papers attached.\nThank you", "Hello\nI am looking for work."}) {
        const ReadResumeText found = read(text, words);
        // Adding the four strings checks them in one go, since the sum is empty just when each
        // part is. On failure the message shows the text that was wrongly taken, though not from
        // which field it came.
        EXPECT_EQ(found.person.lastName + found.person.street + found.person.telephone + found.person.email, "") << text;
        EXPECT_TRUE(found.jobs.isEmpty() && found.schools.isEmpty() && found.skills.isEmpty()) << text;
    }
}

TEST(ResumeParser, TakesNoSentenceForATown) {
    ResumeWords words;
    // The lists are filled in lower case, while the texts write the same words with capitals or
    // without. Keep new entries in lower case too, as the cases here do.
    words.firstNames = {"ann"};
    for (const char* text : {"Reliable driver focused on", "I have always worked in", "Ready to move to Oregon",
                             "I am willing to travel in Illinois, Indiana", "ready to start in"})
        EXPECT_EQ(read(QString("Ann Marlowe\n%1\nann@example.com\n").arg(text), words).person.town, "") << text;
    // The counterpart to the sentences above: lower case alone is no reason to refuse a town. Here
    // a comma parts the town from "il" and nothing else stands on the line, so it counts and gets
    // its capital back. A rule that took state codes in capitals alone would pass the loop and
    // fail here.
    EXPECT_EQ(read("ann marlowe\nspringfield, il\n", words).person.town, "Springfield");
}

TEST(ResumeParser, KnowsAStreetByTheWordsOfTheOffice) {
    // "One Market Plaza" begins with no digits, so its last word is what can mark it as a street.
    // The same text is read twice, and the one thing that changes between the two readings is the
    // list of street words.
    const QString text = "Ann Marlowe\nOne Market Plaza\nSpringfield, IL 62701\n";
    ResumeWords words;
    words.firstNames = {"ann"};
    // With an empty list the line stays unclaimed, although a good town, state and postal code
    // follow it. The parser must not guess a street from its place above the town.
    EXPECT_EQ(read(text, words).person.street, "");
    words.streets = {"plaza"};
    EXPECT_EQ(read(text, words).person.street, "One Market Plaza");
}

// Without a comma, the words themselves must show where the street ends and the town begins, and
// many words can belong to either. In "12 Main St. St. Charles" the first "St." closes the street
// and the second opens the town.
TEST(ResumeParser, PartsATownFromItsStreet) {
    ResumeWords words;
    words.firstNames = {"ann"};
    // "park" and "st" are listed on purpose, as they also begin the towns Park Ridge and St.
    // Charles. Stopping at the first listed word would cut "100 Park Place Drive" to "100 Park";
    // running on to the last one would turn "5 Oak Ln Park Ridge" into the street "5 Oak Ln Park"
    // and the town "Ridge". Both cases are in the table, so neither simple rule can pass.
    words.streets = {"st", "street", "rd", "drive", "place", "park", "ln", "broadway"};
    // The wanted string is street, unit and town. The first entry spells out std::pair and the
    // braces after it take their type from there, so whichever entry comes first has to keep it.
    for (const auto& [address, wanted] : {std::pair{"12 Main St Chicago, IL 60601", "12 Main St||Chicago"},
                                          {"12 Main St. St. Charles, IL 60174", "12 Main St.||St. Charles"},
                                          {"100 Park Place Drive Apt 12 Park Ridge IL 60068", "100 Park Place Drive|Apt 12|Park Ridge"},
                                          {"5 Oak Ln Park Ridge, IL 60068", "5 Oak Ln||Park Ridge"},
                                          {"Villa Rosa | Highway 12, Mile 4\nJoliet, IL 60435", "Highway 12, Mile 4||Joliet"},
                                          {"100 Broadway New York, NY 10001", "100 Broadway||New York"},
                                          {"1120 W. 47th Street Chicago, IL 60609", "1120 W. 47th Street||Chicago"},
                                          {"12 Main St #B Park Ridge, IL 60068", "12 Main St|#B|Park Ridge"},
                                          {"Street: 2300 Archer Rd\nCity: Chicago   State: IL   Zip: 60616", "2300 Archer Rd||Chicago"}}) {
        const ReadPerson person = read(QString("Ann Marlowe\n%1\n").arg(address), words).person;
        // The empty unit still gets its place, which is why most wanted strings have two bars in a
        // row. A town that slipped into the unit would fail even though the same letters were
        // found.
        EXPECT_EQ(QStringList({person.street, person.unit, person.town}).join('|'), wanted);
    }
    // Tries short and long forms of the common street words against a town that itself begins with
    // a street word, "Park". The street must end right after the word under test and keep the
    // spelling of the text.
    for (const char* way :
         {"St", "Street", "Ave", "Avenue", "Rd", "Road", "Dr", "Drive", "Ln", "Lane", "Blvd", "Boulevard", "Ct", "Court"}) {
        // What is added stays for the later rounds, so the list grows and the last word is tried
        // with the whole list in place. The list wants lower case, while the text below keeps the
        // capital.
        words.streets.insert(QString(way).toLower());
        const ReadPerson person = read(QString("Ann Marlowe\n12 Main %1 Park Ridge, IL 60068\n").arg(way), words).person;
        EXPECT_EQ(person.street + '|' + person.town, QString("12 Main %1|Park Ridge").arg(way));
    }
}

// Spread letters have single blanks between them, and the tab is what shows where the first name
// ends. Joining across it would make one word of the whole name.
TEST(ResumeParser, ReadsWhatAPrinterHasSpread) {
    ResumeWords words;
    words.firstNames = {"ann"};
    // The heading row says which column holds what. The two dates in the row below are parted by a
    // blank and not by a tab, so the third column holds both, and the parser must split them into
    // start and end itself.
    const ReadResumeText found = read("A N N\tM A R L O W E\nExperience\nCompany\tPosition\tFrom\tTo\nAcme "
                                      "Logistics\tForklift Operator\t03/2019 10/2024\n",
                                      words);
    EXPECT_EQ(found.person.firstName + ' ' + found.person.lastName, "Ann Marlowe");
    // ASSERT and not EXPECT, because the next check reads jobs[0], which would be out of range if
    // no job were found.
    ASSERT_EQ(found.jobs.size(), 1);
    // Dates come back as year and month with a hyphen, whatever the text used: "03/2019" gives
    // "2019-03" and "10/2024" gives "2024-10". The four fields are joined without a sign between
    // them, so the expected string runs together.
    EXPECT_EQ(found.jobs[0].employer + found.jobs[0].title + found.jobs[0].start + found.jobs[0].end,
              "Acme LogisticsForklift Operator2019-032024-10");
}

TEST(ResumeParser, ReadsAddressesAsTheyAreWrittenInCanada) {
    ResumeWords words;
    words.firstNames = {"ann"};
    // The wanted string is street, unit, town, state and postal code. Canadian codes lose their
    // blank or hyphen and gain capitals, so "h2x-1y4" becomes "H2X1Y4", and a province becomes its
    // two letters, whether it was written "Québec" or "B.C.". A unit is found before the street as
    // well as after it, but "1204-55 Bloor Street" stays whole. What follows a street is no unit
    // unless it looks like one: a telephone or "in the blue house" is dropped.
    for (const auto& [address, wanted] :
         {std::pair{"12 King Street West, Unit 4\nToronto, ON M5V 2T6", "12 King Street West|Unit 4|Toronto|ON|M5V2T6"},
          {"1204-55 Bloor Street\nMontréal, Québec, Canada  h2x-1y4", "1204-55 Bloor Street||Montréal|QC|H2X1Y4"},
          {"4521, rue Saint-Denis, app. 3\nMontréal (Québec)  H2J 2L4", "4521 rue Saint-Denis|App. 3|Montréal|QC|H2J2L4"},
          {"Suite 210, 1188 Davie St., Vancouver, B.C. V6E 1N2", "1188 Davie St.|Suite 210|Vancouver|BC|V6E1N2"},
          {"Halifax, Nova Scotia | B3H 4R2", "||Halifax|NS|B3H4R2"},
          {"Halifax, Nova Scotia", "||Halifax|NS|"},
          {"1422 1/2 Elm Street Lot 19\nJoliet, IL 60435", "1422 1/2 Elm Street|Lot 19|Joliet|IL|60435"},
          {"Address: 12 Elm Street #4\nCity/State/Zip: Joliet, IL 60435", "12 Elm Street|#4|Joliet|IL|60435"},
          {"I live at 12 1/2 Elm Street, Joliet, IL 60435", "12 1/2 Elm Street||Joliet|IL|60435"},
          {"12 Elm Street, (815) 555-0142\nJoliet, IL 60435", "12 Elm Street||Joliet|IL|60435"},
          {"12 Elm Street, 815-555-0142\nJoliet, IL 60435", "12 Elm Street||Joliet|IL|60435"},
          {"12 Elm Street, in the blue house\nJoliet, IL 60435", "12 Elm Street||Joliet|IL|60435"},
          {"RR #2, Joliet, IL 60435", "RR #2||Joliet|IL|60435"},
          {"12 Elm Street\nGary | Indiana 46402", "12 Elm Street||Gary|IN|46402"}}) {
        // A telephone stands right below the address in each case. "Halifax, Nova Scotia" without
        // a code must therefore give an empty postal code, and not digits borrowed from the next
        // line.
        const ReadPerson person = read(QString("Ann Marlowe\n%1\n(416) 555-0142\n").arg(address), words).person;
        EXPECT_EQ(QStringList({person.street, person.unit, person.town, person.state, person.postalCode}).join('|'), wanted);
    }
}

// For addresses outside the United States and Canada the street and town are wanted, but the
// postal code is left empty even when the text gives one.
TEST(ResumeParser, ReadsAddressesAbroadButNoCodeOfTheirs) {
    ResumeWords words;
    words.firstNames = {"ann"};
    // With "court" known, "1418 Linden Court" has both a number and a street word, and still the
    // table wants nothing from it, as no town stands with it.
    words.streets = {"court"};
    // The country comes last where a state might stand, so it has to be known for a country and
    // the part before it taken as the town. Everyday and older names such as Holland and Burma
    // count too, and "México" with its accent.
    for (const char* country :
         {"UK", "England", "Scotland", "Wales", "Korea", "Holland", "Burma", "Ivory Coast", "Czech Republic", "México"})
        EXPECT_EQ(read(QString("Ann Marlowe\n22 Larkfield Road, Ashby, %1\n").arg(country), words).person.town, "Ashby") << country;
    // The wanted string is street and town. The house number may follow the name, as in
    // "Gartenstraße 12", and the code may come before the town. "Am Markt" has no number and gives
    // no street, but its town is still found. "elgin il" has neither comma nor capitals, yet it is
    // a town, unlike the sentences ending in "in" that an earlier test refuses.
    for (const auto& [address, wanted] : {std::pair{"Adresse\tGartenstraße 12, 70563 Stuttgart", "Gartenstraße 12|Stuttgart"},
                                          {"28, avenue Jean Jaurès\n69007 Lyon", "28, avenue Jean Jaurès|Lyon"},
                                          {"Flat 3, 14 Larkhall Rise, London SW4 6LD", "Flat 3, 14 Larkhall Rise|London"},
                                          {"22 Larkfield Road, Leeds LS6 2QT, United Kingdom", "22 Larkfield Road|Leeds"},
                                          {"Am Markt, 70563 Stuttgart, Germany", "|Stuttgart"},
                                          {"14 Marina Road, Lagos, Nigeria", "14 Marina Road|Lagos"},
                                          {"1418 Linden Court", "|"},
                                          {"elgin il", "|Elgin"}}) {
        const ReadPerson person = read(QString("Ann Marlowe\n%1\nann@example.com\n").arg(QString::fromUtf8(address)), words).person;
        EXPECT_EQ(person.street + '|' + person.town, QString::fromUtf8(wanted));
        // "70563 Stuttgart" and "69007 Lyon" carry five digits, just like an American postal code,
        // so counting digits is not enough to keep them out.
        EXPECT_EQ(person.postalCode, "");
    }
}

// The name may stand below a heading, a trade, a town or an employer, or inside a sentence, and
// may have titles, degrees, ranks or a telephone around it. All of that has to fall away before
// the rest is split into first and last name.
TEST(ResumeParser, TakesTheNameThatStandsAtTheTop) {
    // Nothing reads this variable later, but it is no leftover: each test here that calls
    // OfficeResumeWords() or queries db1 opens a Session first. Keep it above the word list.
    const Session session;
    const ResumeWords words = OfficeResumeWords();
    // The wanted string is first and last name. A single name counts as the last one, so its
    // string begins with the bar. The family name may come first, shown by a comma or by being the
    // one word in capitals. Small words such as "van der" and "dos" belong to the last name, and
    // two Spanish family names are kept together in some cases, while an ordinary middle name is
    // dropped. Names in capitals or in small letters come back in mixed case, "McALLISTER" as
    // "McAllister".
    for (const auto& [top, wanted] : {std::pair{"Oluwaseun Adebayo", "Oluwaseun|Adebayo"},
                                      {"Chau Nguyen", "Chau|Nguyen"},
                                      {"SUKARNO", "|Sukarno"},
                                      {"Aung San Htwe", "Aung|San Htwe"},
                                      {"Juan Carlos Rodriguez Perez", "Juan|Rodriguez Perez"},
                                      {"Ana Lopez Garcia", "Ana|Lopez Garcia"},
                                      {"ANA LÓPEZ GARCÍA", "Ana|López García"},
                                      {"Sarah Mitchell Brown", "Sarah|Brown"},
                                      {"Mary Ann O'Brien", "Mary|O'Brien"},
                                      {"Ludwig van der Berg", "Ludwig|van der Berg"},
                                      {"Omar bin Khalid Al-Sayed", "Omar|Al-Sayed"},
                                      {"Kwabena Ofori-Atta, MBA", "Kwabena|Ofori-Atta"},
                                      {"Mohammed A. Rahman", "Mohammed|Rahman"},
                                      {"Engr. Chinedu Okonkwo", "Chinedu|Okonkwo"},
                                      {"SFC Tuyet Pham", "Tuyet|Pham"},
                                      {"PFC Anthony Russo", "Anthony|Russo"},
                                      {"TUYET  PHAM-HALE", "Tuyet|Pham-Hale"},
                                      {"Colonel Robert Ashby (Ret.)", "Robert|Ashby"},
                                      {"Curr\u00EDculum V\u00EDtae\nMariana Villase\u00F1or Tovar", "Mariana|Villase\u00F1or Tovar"},
                                      {"Prof. Dr. Anke Schröder", "Anke|Schröder"},
                                      {"Zoe\u0308 Bronte\u0308", "Zoë|Brontë"},
                                      {"Dr Amina Yusuf", "Amina|Yusuf"},
                                      {"J. R. Thibodeaux", "J. R.|Thibodeaux"},
                                      {"J.R. Thibodeaux", "J.R.|Thibodeaux"},
                                      {"Thibodeaux, James R.", "James|Thibodeaux"},
                                      {"LEE, Soo-jin", "Soo-jin|Lee"},
                                      {"Xiaoming \"Tony\" Wang", "Xiaoming|Wang"},
                                      {"DUBOIS Jean-Pierre", "Jean-Pierre|Dubois"},
                                      {"İbrahim Öztürk", "İbrahim|Öztürk"},
                                      {"Иван Петров", "Иван|Петров"},
                                      {"王小明", "|王小明"},
                                      {"Francisca do Nascimento e Silva", "Francisca|do Nascimento e Silva"},
                                      {"Maria dos Santos", "Maria|dos Santos"},
                                      {"Catherine St. John", "Catherine|St. John"},
                                      {"William Carter III", "William|Carter"},
                                      {"Robert Taylor, Jr.", "Robert|Taylor"},
                                      {"Resume of Tuyet Pham", "Tuyet|Pham"},
                                      {"CURRICULUM VITAE\nTuyet Pham", "Tuyet|Pham"},
                                      {"Tuyet Pham - Assembler", "Tuyet|Pham"},
                                      {"Tuyet Pham | Naperville, IL", "Tuyet|Pham"},
                                      {"Assembler\nTuyet Pham", "Tuyet|Pham"},
                                      {"Joliet, IL\nTuyet Pham", "Tuyet|Pham"},
                                      {"Hi,\nmy name is Tuyet Pham and I saw your ad", "Tuyet|Pham"},
                                      {"My name is Tuyet Pham. My wife saw your ad", "Tuyet|Pham"},
                                      {"T U Y E T   Q.   P H A M", "Tuyet|Pham"},
                                      {"tuyet pham", "Tuyet|Pham"},
                                      {"Tuyet Pham (708) 555-0143", "Tuyet|Pham"},
                                      {"Confidential Resume\nTuyet Pham", "Tuyet|Pham"},
                                      {"SIOBHAN McALLISTER", "Siobhan|McAllister"},
                                      {"Mary O´Brien", "Mary|O'Brien"},
                                      {"Rosa Santiago López", "Rosa|López"},
                                      {"Ana López Quirarte", "Ana|Quirarte"},
                                      {"Rosa Inés García", "Rosa|García"},
                                      {"Joana e Silva", "Joana|Silva"},
                                      {"Nguyen Van Anh", "Van Anh|Nguyen"},
                                      {"Joliet, IL\nOluwaseun Adebayo", "Oluwaseun|Adebayo"},
                                      {"Hartman Logistics\nOluwaseun Adebayo", "Oluwaseun|Adebayo"},
                                      {"Oluwaseun Adebayo\n• Grace Lee Award", "Oluwaseun|Adebayo"},
                                      {"Assembler", "|"}}) {
        // What follows the name is the same in each case, so a difference in the result comes from
        // the top lines. The mail address holds no part of a name and cannot help. "Assembler" is
        // also the title of the job below; when it stands alone at the top, no name is wanted.
        const ReadPerson person = read(QString("%1\n12 Main St, Joliet, IL 60435\n(815) 555-0142\nsunny77@example.com\n\n"
                                               "Experience\nAssembler, Acme Logistics, 2015 - 2019\n")
                                           .arg(QString::fromUtf8(top)),
                                       words)
                                      .person;
        const QString found = person.firstName + '|' + person.lastName;
        EXPECT_EQ(found, wanted) << top;
    }
}

TEST(ResumeParser, FindsTheTownBesideWhatElseStandsThere) {
    // The town stands before or after a telephone or mail address, with a dash, comma, slash,
    // semicolon or just a blank between. In "Oak Lawn IL" no comma parts the town from its state,
    // and the town itself has two words.
    for (const char* line : {"(708) 555-0177 - Oak Lawn, IL - ann@example.com", "Oak Lawn, IL, (708) 555-0177",
                             "Oak Lawn IL - 708-555-0177", "Oak Lawn, IL / 708-555-0177", "Oak Lawn, IL; ann@example.com",
                             "Oak Lawn, IL ann@example.com", "12 Elm St - Oak Lawn - IL - 60453"}) {
        // "Pipefitter, Local 597" comes first on purpose: a word, a comma, another word and a
        // number have the shape of "town, state code", but must not be taken for one. The word
        // list is empty, so the parser has to manage without the office's words.
        const ReadPerson person = read(QString("Ann Marlowe\nPipefitter, Local 597\n%1\n").arg(line), ResumeWords()).person;
        EXPECT_EQ(person.town + '|' + person.state, "Oak Lawn|IL") << line;
        // Just the last case begins with "12" and has a street. In the others the digits belong to
        // a telephone and must not turn into a house number.
        EXPECT_EQ(person.street, QByteArray(line).startsWith("12") ? "12 Elm St" : "") << line;
    }
}

TEST(ResumeParser, ReadsATelephoneHoweverItIsWritten) {
    // The number comes back as ten digits, without the leading 1 or the extension. A cell phone
    // wins over a home number even when it is written second, and a fax is passed over. The cell
    // number in the last but one case stands under Experience and belongs to someone else, so the
    // one at the top stays. The license number has too many digits to be a telephone, and no part
    // of it may be cut out as one.
    for (const auto& [line, wanted] : {std::pair{"217-555-0142", "2175550142"},
                                       {"(217)555.0142", "2175550142"},
                                       {"+1 217/555-0142", "2175550142"},
                                       {"1-217\u2013555\u20130142 ext. 12", "2175550142"},
                                       {"Cell: (217) 555 - 0142", "2175550142 cell"},
                                       {"2175550142 (mobile)", "2175550142 cell"},
                                       {"H: 217-555-0100 C: 217-555-0142", "2175550142 cell"},
                                       {"217-555-0100\nCell: 217-555-0142", "2175550142 cell"},
                                       {"Office: 217-555-0142", "2175550142 ?"},
                                       {"Fax: 217-555-0199 Phone: 217-555-0142", "2175550142"},
                                       {"217-555-0142\n\nExperience\nCalled Mr. Hill on his cell 312-555-0199", "2175550142"},
                                       {"License 12-217-555-01429", " ?"}}) {
        const ReadPerson person = read(QString("Ann Marlowe\n%1\nann@example.com").arg(QString::fromUtf8(line)), ResumeWords()).person;
        // The two flags are written behind the digits, so that one string checks three fields.
        // "Office: 217-555-0142" gives "2175550142 ?": the number is kept but marked as unsure.
        // Where none is found, as with the license, the digits are missing and just " ?" is left.
        EXPECT_EQ(person.telephone + (person.isCell ? " cell" : "") + (person.sureTelephone ? "" : " ?"), wanted) << line;
    }
}

TEST(ResumeParser, JoinsAMailAddressInTwoLines) {
    // The line may break before or after the @, before or after the dot, or in the middle of a
    // word. In each case the halves must be joined without a blank.
    for (const char* text :
         {"ann@\nexample.com", "Ann Marlowe ann@exam\nple.com", "ann@example\n.com", "ann@example.\ncom", "ann\n@example.com"})
        EXPECT_EQ(read(QString(text) + "\n(815) 555-0142", ResumeWords()).person.email, "ann@example.com") << text;
    // An address that is already complete must not pull in the next line, or this would end in
    // "example.comexample.org".
    EXPECT_EQ(read("ann@example.com\nexample.org", ResumeWords()).person.email, "ann@example.com");
    EXPECT_EQ(read("renée.dubois@example.com", ResumeWords()).person.email, "renée.dubois@example.com");
}

TEST(ResumeParser, AsksTheMailWhichNameIsTheLast) {
    const Session session;
    // The page does not say at which end the family name stands. The mail address speaks for the
    // first word: in "mai.nguyen2" it comes after the dot, with a digit behind it that must not
    // get in the way. The two words left over become the first name.
    const ReadPerson person = read("Nguyen Thi Mai\nmai.nguyen2@example.com\n(630) 555-0144\n", OfficeResumeWords()).person;
    EXPECT_EQ(person.firstName + '|' + person.lastName, "Thi Mai|Nguyen");
}

// Jobs are wanted with the latest end first and those still held ahead of them, whatever their
// order in the text. A year alone counts as its January, so "2012 - 18" gives 2012-01 and 2018-01,
// and summer and fall begin in June and September. In "November - February 2016" the first month
// is the later one of the calendar, so the start falls in 2015.
TEST(ResumeParser, ReadsJobsHoweverTheyAreWritten) {
    const Session session;
    const ResumeWords words = OfficeResumeWords();
    // Each job is employer, title, start and end; an empty end means that the job is still held.
    // An employer written once passes on to the positions below it, but just where the periods
    // agree: a position from 2012 to 2020 joins an employer with the same years, while one from
    // 2012 to 2021 reaches past an employer's 2010 to 2020 and stays a job of its own. A job hoped
    // for under Objective is none, and a period inside a bullet under a job starts no new one.
    for (const auto& [text, wanted] : {
             std::pair{"Acme Widgets Inc.\nWarsaw, Poland\nLathe Hand\n3/2012 to 4/2018\n\nBluebird\nOmaha, NE\nPacker\n5/2018 to now",
                       "Bluebird|Packer|2018-05|;Acme Widgets Inc.|Lathe Hand|2012-03|2018-04"},
             {"Packer at Bluebird, May 2018 - today\nLathe hand at Acme, 2012 - 18",
              "Bluebird|Packer|2018-05|;Acme|Lathe hand|2012-01|2018-01"},
             {"2018-05 - present\tBluebird GmbH\tPacker\n2012-03 - 2018-04\tAcme\tLathe hand",
              "Bluebird GmbH|Packer|2018-05|;Acme|Lathe hand|2012-03|2018-04"},
             {"May - August 2015, Camp Counselor, YMCA Joliet\nSummer 2013 to fall 2014: Dishwasher, Rosie's Diner",
              "YMCA Joliet|Camp Counselor|2015-05|2015-08;Rosie's Diner|Dishwasher|2013-06|2014-09"},
             {"November - February 2016, Packer, Bluebird", "Bluebird|Packer|2015-11|2016-02"},
             {"Packer, Bluebird (since 2018)", "Bluebird|Packer|2018-01|"},
             {"Packer\nBluebird\n2018 - present\nPacked boxes and loaded trucks\nTeam of five\nLathe hand\nAcme\n2012 - 2018\nMade shafts",
              "Bluebird|Packer|2018-01|;Acme|Lathe hand|2012-01|2018-01"},
             {"BLUEBIRD, Omaha, NE\t2012 - present\nShift Lead (2018 - present)\nPacker (2012 - 2018)",
              "Bluebird|Shift Lead|2018-01|;Bluebird|Packer|2012-01|2018-01"},
             {"01.05.2018 - 31.12.2023 Bluebird, packer", "Bluebird|Packer|2018-05|2023-12"},
             {"Job 1\nCompany name: Bluebird\nJob title: Packer\nDates employed: May 2018 - Dec 2023\nReason for leaving: moved",
              "Bluebird|Packer|2018-05|2023-12"},
             {"Dates\tFrom May 2018 to present\nOccupation or position held\tPacker\nMain activities\tPacked and loaded 14 trucks a day\n"
              "Name of employer\tBluebird, Omaha\nDates\t2012 - 2018\nOccupation or position held\tLathe hand\nName of employer\tAcme",
              "Bluebird|Packer|2018-05|;Acme|Lathe hand|2012-01|2018-01"},
             {"Employer\tBluebird\nPosition\tPacker\nFrom\tMay 2018\tTo\tDec 2023", "Bluebird|Packer|2018-05|2023-12"},
             {"Bluebird | Packer | Omaha, Nebraska | May '18 – Dec '23", "Bluebird|Packer|2018-05|2023-12"},
             {"Bluebird\nPacker\nMay 2018\nDecember 2023", "Bluebird|Packer|2018-05|2023-12"},
             {"Packer — Bluebird — Omaha, Nebraska\nMay 2018–December 2023 (5 years)", "Bluebird|Packer|2018-05|2023-12"},
             {"Packer / Forklift Driver\nBluebird Foods\nMay 2018 to the present time", "Bluebird Foods|Packer / Forklift Driver|2018-05|"},
             {"Worked for Bluebird as a packer from May 2018 to December 2023.", "Bluebird|Packer|2018-05|2023-12"},
             {"Bluebird, Montréal\nPacker\nmars 2019 - présent\n\nAcme\nWelder\nagosto 2014 a junio 2018",
              "Bluebird|Packer|2019-03|;Acme|Welder|2014-08|2018-06"},
             {"Packer, Bluebird, févr. 2010 - abril 2012\nLathe hand, Acme, enero 2008 - août 2009",
              "Bluebird|Packer|2010-02|2012-04;Acme|Lathe hand|2008-01|2009-08"},
             {"Packer, Bluebird, 2019", "Bluebird|Packer|2019-01|2019-01"},
             {"Packer, Bluebird, Chicago 2018 - 2019", "Bluebird|Packer|2018-01|2019-01"}, // no "ago", which is August
             {"Organization: Acme\nDesignation: Lathe hand\nDuration: March 2012 to April 2018\n\nOrganization: Bluebird\n"
              "Designation: Packer\nDuration: May 2018 to till date",
              "Bluebird|Packer|2018-05|;Acme|Lathe hand|2012-03|2018-04"},
             {"I work at Bluebird in Omaha as a packer, since May 2018. Before that I was a lathe hand at Acme from 2012 to 2018.",
              "Bluebird|Packer|2018-05|;Acme|Lathe Hand|2012-01|2018-01"},
             {"depuis mai 2018 : Packer, Bluebird\n03/2012 - heute\tAcme GmbH, Stuttgart\nMachine Operator",
              "Bluebird|Packer|2018-05|;Acme GmbH|Machine Operator|2012-03|"},
             {"Ready for night shifts\n\n2018 to date\nBluebird Foods\nPacker\n\n2012 to 2018\nAcme Inc.\nLathe Hand",
              "Bluebird Foods|Packer|2018-01|;Acme Inc.|Lathe Hand|2012-01|2018-01"},
             {"Packer @ Bluebird\nMay 2018 - now\n1998 - 2017   ACME, Omaha\nBookkeeper.  A/R, A/P and payroll for 22 people",
              "Bluebird|Packer|2018-05|;ACME|Bookkeeper|1998-01|2017-01"},
             // The employer stands apart above his positions
             {"Bluebird, Omaha, NE\n\nPacker\t2018 - present\n- Packed boxes\nPicker\t2012 - 2018\n\nAcme\nDayton, OH\n\nWelder\t2009 - "
              "2012",
              "Bluebird|Packer|2018-01|;Bluebird|Picker|2012-01|2018-01;Acme|Welder|2009-01|2012-01"},
             // and an earlier one has no part in what came later, nor has what he did
             {"2012 - 2018  Acme - Lathe hand\n2018 - present  Packer", "|Packer|2018-01|;Acme|Lathe hand|2012-01|2018-01"},
             {"Bluebird Inc., Omaha, NE\n2012 - present\n\nPacker, 2018 - present\nHelped drivers with loads and papers\nPicker, 2012 - "
              "2018",
              "Bluebird Inc.|Packer|2018-01|;Bluebird Inc.|Picker|2012-01|2018-01"},
             {"From 2018 until 2020 I drove a truck for Bluebird Foods. I worked at Acme from 2012 to 2018 as a lathe hand.",
              "Bluebird Foods||2018-01|2020-01;Acme|Lathe Hand|2012-01|2018-01"},
             {"I have been working as a packer at Bluebird since 2018 and before that I was at Acme as a lathe hand, 2012 to 2018.",
              "Bluebird|Packer|2018-01|;Acme|Lathe Hand|2012-01|2018-01"},
             {"Bluebird Foods, Omaha\nPacker\n2018 - present\nPacked boxes.\n\nAcme Books\nDayton, OH\nShelver, Clerk\n2012 - 2018",
              "Bluebird Foods|Packer|2018-01|;Acme Books|Clerk|2012-01|2018-01"},
             {"1. Bluebird Co., Omaha - Packer - 2018 to 2020 (plant closed)\n2. Acme Co., Omaha - Welder - 2012 to 2018",
              "Bluebird Co.|Packer|2018-01|2020-01;Acme Co.|Welder|2012-01|2018-01"},
             {"Driver (CDL B)\nAcme, McCook IL\nApril 2014 - June 2019", "Acme|Driver|2014-04|2019-06"},
             {"bluebird, omaha\ncustomer service\nmay 2018 to now", "Bluebird|Customer Service|2018-05|"},
             // As a network of colleagues prints it
             {"Bluebird Inc.\n5 years 3 months\nShift Lead\nJanuary 2020 - Present (3 years 3 months)\nOmaha, Nebraska, United States\n"
              "Lead a team of 12.\nPacker\nMay 2018 - January 2020 (1 year 9 months)\nAcme Logistics\nPicker\nMarch 2015 - April 2018 (3 "
              "years 2 months)",
              "Bluebird Inc.|Shift Lead|2020-01|;Bluebird Inc.|Packer|2018-05|2020-01;Acme Logistics|Picker|2015-03|2018-04"},
             {"Sr. Packer II, Bluebird Co., Omaha, 5/18-12/23", "Bluebird Co.|Sr. Packer II|2018-05|2023-12"},
             {"Skills\nPacker, Bluebird Inc., 2018 - 2020", "Bluebird Inc.|Packer|2018-01|2020-01"},
             {"Objective\nI hope to work as a packer at Bluebird from May 2027 to August 2027.", ""},
             {"Packer, Bluebird Foods, 2018 - 2020\nI was a cook from 2015 to 2016.",
              "Bluebird Foods|Packer|2018-01|2020-01;|Cook|2015-01|2016-01"},
             {"Employer: Acme, jobs@acme.example\nPosition: Packer\n2018 - 2020", "Acme|Packer|2018-01|2020-01"},
             {"Position: Packer\n2018 - 2020", "|Packer|2018-01|2020-01"},
             {"Packer, Bluebird Inc., 2018 - 2020\n- I worked with Acme Steel from 2018 to 2019 on a new press",
              "Bluebird Inc.|Packer|2018-01|2020-01"},
             {"Packer, 2016, Bluebird Inc.", ""}, // the year may be anything
             {"Career Solutions\nPacker\n2018 - 2020", "Career Solutions|Packer|2018-01|2020-01"},
             {"Packer\nMay 2018\nDecember 2020\nBluebird Inc.\nWelder\nMay 2012\nAcme Inc.", "Bluebird Inc.|Packer|2018-05|2020-12"},
             {"Acme Inc.\nWelder\n2015 - 2018\nThe shop was sold by its owners and then moved away to Marlowe Foods\nPacker\n2012 - 2014",
              "Acme Inc.|Welder|2015-01|2018-01;Acme Inc.|Packer|2012-01|2014-01"},
             {"Packer, 2018 - 2020\nwhy: good people\nBluebird Foods", "Bluebird Foods|Packer|2018-01|2020-01"},
             {"Bluebird, 2010 - 2020\nPacker, 2012 - 2021", "|Packer|2012-01|2021-01;Bluebird||2010-01|2020-01"},
             {"- Line cook since 2015", "|Line cook|2015-01|"},
             {"Packer (Bluebird), 2018 - 2020", "Bluebird|Packer|2018-01|2020-01"},
             {"Employment Partners Inc.\nPacker\n2018 - 2020", "Employment Partners Inc.|Packer|2018-01|2020-01"},
             {"Employment Specialist\nAcme Services Inc.\n2018 - 2020", "Acme Services Inc.|Employment Specialist|2018-01|2020-01"},
             {"Driver of heavy trucks, Acme Co., 2018 - 2020", "Acme Co.|Driver of heavy trucks|2018-01|2020-01"},
             {"Rosie's Kitchen, Runner, 2018 - 2020", "Rosie's Kitchen|Runner|2018-01|2020-01"},
             {"Packer, Bluebird Inc., 2018 - now\n2015 - 2018", "Bluebird Inc.|Packer|2018-01|;||2015-01|2018-01"},
             {"Bluebird Foods, 2012 - 2020\nAcme Inc., 2014 - 2016", "Bluebird Foods||2012-01|2020-01;Acme Inc.||2014-01|2016-01"},
             {"Packer, Bluebird from (May 2018 - 2019)", "Bluebird|Packer|2018-05|2019-01"},
             {"- Packer, 2018 - 2020\nReady for nights\n- Welder, 2012 - 2018", "|Packer|2018-01|2020-01;|Welder|2012-01|2018-01"},
             {"Bluebird Foods, 2012 - 2020\nPacker, 2012 - 2020\nAcme Inc., 2008 - 2012\nWelder, 2008 - 2010",
              "Bluebird Foods|Packer|2012-01|2020-01;Acme Inc.|Welder|2008-01|2010-01"},
         }) {
        QStringList found;
        // Each text is set between a personal part and a school, which must not leak into the
        // jobs: neither the town above nor "Joliet High School" below may become an employer. Some
        // texts open a heading of their own, and a job under Skills is still wanted. The loop runs
        // over a member of the returned temporary, which keeps the whole result alive until the
        // loop ends.
        for (const ReadJob& job :
             read(QString("Ann Marlowe\n12 Main St, Joliet, IL 60435\n(815) 555-0142\n\nExperience\n%1\n\nEducation\nJoliet High School\n")
                      .arg(QString::fromUtf8(text)),
                  words)
                 .jobs)
            found.append(job.employer + '|' + job.title + '|' + job.start + '|' + job.end);
        // An empty wanted string means no job at all. A job of which just the dates are known
        // still leaves its bars, as in "||2015-01|2018-01", so the two cannot be confused.
        EXPECT_EQ(found.join(';'), wanted) << text;
    }
}

TEST(ResumeParser, ReadsAPeriodHoweverItIsWritten) {
    // With slashes the month comes first, so "5/6/18" is May, whereas the test above reads
    // "01.05.2018" with dots as May too, the day being first there. Two numbers such as "1/18" are
    // month and year. French months count without their accents, as in "fev" and "aout".
    for (const auto& [text, wanted] : {std::pair{"1/18 - 12/20", "2018-01|2020-12"},
                                       {"5/6/18 - 7/8/20", "2018-05|2020-07"},
                                       {"2018/01 \u2013 2020/12", "2018-01|2020-12"},
                                       {"1-2018 to 12-2020", "2018-01|2020-12"},
                                       {"2018.01 - 2020.12", "2018-01|2020-12"},
                                       {"Jan-18 to Dec-20", "2018-01|2020-12"},
                                       {"Jan/2018 - Feb/2020", "2018-01|2020-02"},
                                       {"Jan2018 - Dec2020", "2018-01|2020-12"},
                                       {"January 15, 2018 to March 3, 2020", "2018-01|2020-03"},
                                       {"Jan. 1st, 2018 - March 3rd, 2020", "2018-01|2020-03"},
                                       {"15 Jan 2018 - 2nd Dec 2020", "2018-01|2020-12"},
                                       {"Start: 01/2018 End: 12/2020", "2018-01|2020-12"},
                                       {"6/2018 thru present", "2018-06|"},
                                       {"6/2018 till now", "2018-06|"},
                                       {"Spring 2018 - Autumn 2020", "2018-03|2020-09"},
                                       {"Fall of 2018 to Summer 2020", "2018-09|2020-06"},
                                       {"fev 2018 - aout 2020", "2018-02|2020-08"},
                                       {"June 2018 -", "2018-06|"},
                                       {"June 2018 -\nDec 2020", "2018-06|2020-12"}}) {
        // A bullet follows the period on the next line. For "June 2018 -" the parser must leave
        // the end open and not look for it in "- Packed boxes", but when "Dec 2020" stands there
        // instead, it is the end.
        const QString resume = QString("Experience\nBluebird Inc. | Omaha, NE\nPacker | %1\n- Packed boxes").arg(QString::fromUtf8(text));
        const QList<ReadJob> jobs = read(resume, ResumeWords()).jobs;
        // The size is checked before jobs[0] is read, so a missing job fails with "no job" instead
        // of reading past the list. Two jobs fail in the same way, as when the period is torn into
        // two.
        EXPECT_EQ(jobs.size() == 1 ? jobs[0].start + '|' + jobs[0].end : "no job", wanted) << text;
    }
}

TEST(ResumeParser, KnowsEveryMonthAsItIsCalledWhereTheAgenciesAre) {
    // The names come from Qt's own locale data, in long and short form, for 72 readings. Their
    // spelling, such as a dot after a short form, is Qt's choice, so a change of Qt may bring
    // forms that the parser has not met.
    for (const char* language : {"en_US", "fr_CA", "es_MX"})
        for (int month = 1; month <= 12; ++month)
            for (const QString& name : {QLocale(language).monthName(month), QLocale(language).monthName(month, QLocale::ShortFormat)}) {
                const QList<ReadJob> jobs = read("Experience\nPacker, Bluebird Inc., " + name + " 2018 - present", ResumeWords()).jobs;
                // The month is padded to two digits, so March must come back as "2018-03".
                EXPECT_EQ(jobs.size() == 1 ? jobs[0].start : "no job", QString::asprintf("2018-%02d", month)) << name.toStdString();
            }
}

TEST(ResumeParser, KnowsEveryStateHoweverItIsWritten) {
    const Session session;
    // Each entry is "name=code". The table gives the names kept in the database, and the list by
    // hand adds provinces, territories and short forms with dots. One code may have several names,
    // as "Newfoundland" and "Newfoundland and Labrador" do.
    const QStringList states =
        db1.Query("SELECT Description + '=' + StateCode FROM CodeGeoState").texts() +
        QString("Alberta=AB,British Columbia=BC,Manitoba=MB,New Brunswick=NB,Newfoundland and Labrador=NL,Newfoundland=NL,Nova Scotia=NS,"
                "Northwest Territories=NT,Nunavut=NU,Ontario=ON,Prince Edward Island=PE,Quebec=QC,Saskatchewan=SK,Yukon=YT,Puerto Rico=PR,"
                "Virgin Islands=VI,Guam=GU,Ill.=IL,Ont.=ON,Que.=QC,Alta.=AB,Sask.=SK,B.C.=BC,N.B.=NB,N.S.=NS,D.C.=DC,N.J.=NJ,N.Y.=NY,"
                "Mass.=MA,Conn.=CT,Calif.=CA,Mich.=MI,Minn.=MN,Wis.=WI,Fla.=FL,Tex.=TX,Tenn.=TN,Penn.=PA,Ariz.=AZ,Colo.=CO,Okla.=OK,"
                "Ala.=AL,Nebr.=NE")
            .split(',');
    // The list by hand has 43 entries, so the table must bring at least 48 more. Without this
    // check an empty table would go unnoticed, because the loop would pass on the entries by hand
    // alone.
    EXPECT_GT(states.size(), 90);
    for (const QString& state : states)
        for (const QString& written : {state.section('=', 0, 0), state.section('=', 1)}) {
            // The postal code is the same for each state, so the state has to come from the
            // written word. A parser that worked it out from 62701 would fail nearly everywhere.
            const ReadPerson person = read("Ann Marlowe\n12 Elm Street\nSpringfield, " + written + " 62701\n", ResumeWords()).person;
            // The town is compared as well, so that a state of several words is taken whole and
            // leaves none of them behind in the town.
            EXPECT_EQ(person.town + '=' + person.state, "Springfield=" + state.section('=', 1)) << written.toStdString();
        }
}

TEST(ResumeParser, ReadsSchoolsHoweverTheyAreWritten) {
    const Session session;
    const ResumeWords words = OfficeResumeWords();
    // Each school is name, date and field of study. The date is the last one given, so "2014-2016"
    // gives 2016-01 and "2010 - 2012, diploma 2013" gives 2013-01; for a school still attended it
    // is empty. The degree is cut from the field, and a degree without a subject leaves the field
    // empty. Schools stay in the order of the text, unlike jobs: 2010 comes before 2014 here.
    for (const auto& [text, wanted] :
         {std::pair{"Harper College, Palatine, IL\nAssociate of Applied Science in Welding, May 2012", "Harper College|2012-05|Welding"},
          {"Certificate in CNC Machining, Harper College, 2014-2016", "Harper College|2016-01|CNC Machining"},
          {"Harper College, 2024 - present", "Harper College||"},
          {"Diploma, 60 credits, Harper College, 2012", "Harper College|2012-01|"},
          {"MBA, Knox College (2015)\nBA English, Harper College (2010)", "Knox College|2015-01|;Harper College|2010-01|English"},
          {"Master's Degree: Social Work, Loyola University Chicago 5/2013", "Loyola University Chicago|2013-05|Social Work"},
          {"Bachelor of Arts (B.A.) in Psychology from Knox College, December 2016", "Knox College|2016-12|Psychology"},
          {"Knox College, Galesburg, IL\nMajor: Marketing   GPA: 3.4\nGraduation: May 2016", "Knox College|2016-05|Marketing"},
          {"Graduated from Plainfield North High School in 2018", "Plainfield North High School|2018-01|"},
          {"Some college, Harper College", "Harper College||"},
          {"BA English\nKnox College, 2010\nMA History\nLoyola University, 2014",
           "Knox College|2010-01|English;Loyola University|2014-01|History"},
          {"Harper College, Associate Degree, IL, 2012", "Harper College|2012-01|"},
          {"Harper College, 2010 - 2012, diploma 2013", "Harper College|2013-01|"},
          {"Studied at Hochschule Esslingen, 2012", "Hochschule Esslingen|2012-01|"},
          {"Nursing School at Loyola University, 2012", "Nursing School at Loyola University|2012-01|"},
          {"I left Bluebird Foods and finished at Joliet Central High School in 2009.", "Joliet Central High School|2009-01|"}}) {
        QStringList found;
        for (const ReadSchool& school : read("Ann Marlowe\nann@example.com\n\nEducation\n" + QString(text) + '\n', words).schools)
            found.append(school.name + '|' + school.date + '|' + school.field);
        EXPECT_EQ(found.join(';'), wanted) << text;
    }
}

// Word processors have many signs for one.
TEST(ResumeParser, TakesEachSignForWhatItLooksLike) {
    // Curly quotes, the backtick and the acute accent must all come back as the plain apostrophe,
    // so that one name is spelled in one way however it was typed.
    for (const char* sign : {"\u2018", "\u2019", "`", "\u00B4"})
        EXPECT_EQ(read(QString("Ann O%1Marlowe\nann@example.com").arg(sign), {}).person.lastName, "O'Marlowe") << sign;
    // These are blanks of other widths and blanks that forbid a line break. If one were not taken
    // for a blank, both names would hang together as a single word.
    for (const char* sign : {"\u00A0", "\u2000", "\u2003", "\u200A", "\u202F"})
        EXPECT_EQ(read(QString("Ann%1Marlowe\nann@example.com").arg(sign), {}).person.lastName, "Marlowe") << sign;
    // The dash between the years may be one of several lengths, or a minus sign. value(0) gives an
    // empty job when none was found, so a failure shows as an empty start and does not read past
    // the list.
    for (const char* sign : {"\u2010", "\u2013", "\u2014", "\u2015", "\u2212"})
        EXPECT_EQ(read(QString("Experience\nPacker, Bluebird Inc., 2018 %1 2020").arg(sign), {}).jobs.value(0).start, "2018-01") << sign;
    // The sign at the start of the line is dropped and the words behind it become the description
    // of the job above. Some of these signs are also dashes or plain typing, so it is their place
    // at the start of a line that makes them bullets.
    for (const char* sign : {"\u2022", "\u00B7", "\u25AA", "\u25CF", "\u25E6", "\u2023", "\u25A0", "\uF0B7", "*", "-", ">", "+"})
        EXPECT_EQ(read(QString("Experience\nPacker, Bluebird Inc., 2018 - 2020\n%1 Packed boxes").arg(sign), {}).jobs.value(0).description,
                  "Packed boxes")
            << sign;
}

TEST(ResumeParser, TakesWholeWordsForSkillsButNoNames) {
    ResumeWords words;
    words.firstNames = {"ann"};
    // "C" is there to be found wrongly: it must not be picked out of "C++", "C#" or "Cranes".
    // "forklift" also stands inside "sit-down forklift", where just the longer one is wanted. A
    // known skill comes back as the list spells it, and "47 words a minute" is matched to "typing
    // 45 wpm".
    words.keywords = {"C", "forklift", "sit-down forklift", "typing 45 wpm"};
    // Skills that are not in the list are kept as written, like "Cranes". The forklift under
    // References belongs to another person and is left out. So is the applicant's own name, even
    // with an initial in the middle, but a phrase that shares just one word with it, like "Ann
    // Arbor rigs", stays.
    for (const auto& [text, wanted] : {std::pair{"C", "C"},
                                       {"C++", "C++"},
                                       {"C#", "C#"},
                                       {"Sit-down forklift", "sit-down forklift"},
                                       {"I type 47 words a minute", "typing 45 wpm"},
                                       {"Cranes\n\nReferences\nJoe Hill, forklift trainer", "Cranes"},
                                       {"Ann Arbor rigs, Team Marlowe, Ann B. Marlowe", "Ann Arbor rigs, Team Marlowe"}})
        EXPECT_EQ(read(QString("Ann Marlowe\nann@example.com\n\nSkills\n") + text, words).skills.join(", "), wanted) << text;
}
