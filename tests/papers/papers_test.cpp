/*
 * Draws papers that are described in a small language of indented lines, and checks the words on
 * their pages. Papers::Read takes the description, a PaperRun is given values and rows by name,
 * and draw() lays the paper out in a PageDocument. Most tests go through printed(), which writes a
 * PDF and reads it back; the others look at the document itself. Values and rows have to be given
 * before draw(), and mistakes in a description come out of Read or draw() as exceptions, which
 * printed() lets through.
 */
#include "core/dates.h"
#include "papers/paper_run.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "support/files.h"
#include "support/printed_text.h"
#include "support/session.h"

#include <QProcess>

// Draws the paper Bill of the text, and gives the words of its PDF as another program reads them.
static QString printed(const QString& text, const std::function<void(PaperRun&)>& give = {}) {
    const Papers papers = Papers::Read(text);
    PageDocument document;
    PaperRun run(papers, document);
    if (give) give(run);
    run.draw("Bill");
    // Asked of each paper that is printed here, so a test that only counts words also fails when
    // something lies over a text.
    EXPECT_EQ(PrintedText(document).covered.join(u'|'), "");
    QTemporaryDir folder;
    const QString file = folder.filePath("bill.pdf");
    EXPECT_TRUE(writePdf(document, file, "Bill"));
    // QFile::copy doesn't replace a file, so of several papers the first one stays in the SHOTS
    // folder until somebody removes it.
    if (const QString shots = qEnvironmentVariable("SHOTS"); !shots.isEmpty()) QFile::copy(file, shots + "/bill.pdf");
    QProcess reader;
    reader.start("pdftotext", {"-layout", file, "-"});
    EXPECT_TRUE(reader.waitForFinished());
    // The layout mode pads columns with blanks. simplified() makes one blank of each run of blanks
    // and line breaks, so the expected texts don't depend on widths.
    return QString::fromUtf8(reader.readAllStandardOutput()).simplified();
}

// Indentation says what belongs to what. "rows Lines" asks for the rows given under that name, and
// "each" makes a group of neighbouring rows with the same value, here with pages that count from 1
// for each invoice. What stands in brackets is left out when its field is empty: invoice 7 has no
// FLOOR and shows the bare street, while 8 adds ", Suite 500". The header appears from an
// invoice's second page on, and a sum covers the group that it stands in.
static const char* const invoice = R"(
paper Bill
  rows Lines;
    each NUMBER
      page 1
      text 60 40>
        | # Calvane Staffing | # Invoice
        | ~ 111 East Kilbourn Avenue[, {FLOOR}]
        | ~ {FLOOR}
        | ---
      footer
        text 80 20>
          | ~ Please name {NUMBER} with your payment. | ~ Page {page}
      header
        text 60 40>
          | * Calvane Staffing | * Invoice {NUMBER}
      each WEEK
        text
          | * Week ending {WEEK:date}
        list 30 12> 12> 16>
          | Employee | Hours | Rate | Amount
          | {NAME} | {HOURS:units} | {RATE:rate} | {AMOUNT:money}
      text 60 20 20>
        | | = Amount due | = $ {sum AMOUNT:money}
)";

static ResultSet lines(int count) {
    // Invoice 7 has two weeks with one person each, and invoice 8 has one week with as many rows
    // of 0.10 as asked for. The rows come sorted by number and week, as the groups need them.
    QList<QStringList> rows{{"7", "01/04/2026 12:00 AM", "Joseph Crawford", "40", "24.1250", "965.0000", ""},
                            {"7", "01/11/2026 12:00 AM", "Mark Hughes", "35.5", "24.0000", "852.0000", ""}};
    for (int i = 0; i < count; ++i) rows.append({"8", "01/11/2026 12:00 AM", "Donna Rivera", "1", "1", "0.1000", "Suite 500"});
    return ResultSet::ofTexts({"NUMBER", "WEEK", "NAME", "HOURS", "RATE", "AMOUNT", "FLOOR"}, rows);
}

TEST(Papers, GroupSumAndRunOnOverPages) {
    Session session;
    const QString text = printed(invoice, [](PaperRun& run) { run.giveRows("Lines", [](PaperRun&) { return lines(80); }); });
    // Invoice 7 adds up to 965.00 + 852.00 = 1,817.00. A rate keeps four decimals only where they
    // say something: 24.1250 stays, 24.0000 becomes 24.00.
    EXPECT_TRUE(text.startsWith("Calvane Staffing Invoice 111 East Kilbourn Avenue Week ending 01/04/2026 "
                                "Employee Hours Rate Amount Joseph Crawford 40.00 24.1250 965.00 Week ending 01/11/2026 "
                                "Employee Hours Rate Amount Mark Hughes 35.50 24.00 852.00 Amount due $ 1,817.00 "
                                "Please name 7 with your payment. Page 1 Calvane Staffing Invoice "
                                "111 East Kilbourn Avenue, Suite 500 Suite 500 Week"))
        << text.toStdString();
    // On the second page the week and the column heads are said again above the rows that run on.
    EXPECT_TRUE(text.contains("Please name 8 with your payment. Page 1 Calvane Staffing Invoice 8 Week ending 01/11/2026 Employee"))
        << text.toStdString();
    // 80 rows of 0.10 make 8.00, without the sum of invoice 7. The last page is 2, not 3, since
    // the count began again with invoice 8.
    EXPECT_TRUE(text.endsWith("Amount due $ 8.00 Please name 8 with your payment. Page 2")) << text.toStdString();
}

TEST(Papers, TurnThePageWhereTheySay) {
    Session session;
    // A plain "page" goes on with the numbering and keeps the footer, unlike "page 1" below.
    EXPECT_EQ(printed("paper Bill Bill\n  footer\n    text\n      | Page {page}\n  text\n    | One\n  page\n  text\n    | Two\n"),
              "One Page 1 Two Page 2");
    EXPECT_EQ(printed("paper Bill\n  footer\n    text\n      | Page {page}\n  text\n    | One\n  page 1\n  text\n    | Two\n"),
              "One Page 1 Two")
        << "what begins anew has its own footer, or none";
    const QString high = printed("paper Bill\n  footer\n    text\n" + QString("      | Terms\n").repeated(9) + "  text\n" +
                                 QString("    | One\n").repeated(90)); // which doesn't lie on the footer
    EXPECT_EQ(high.count("Terms"), 2 * 9) << high.toStdString();
}

TEST(Papers, LeaveOutTheSumOfWhatNobodyKnows) {
    Session session;
    // HOURS is empty in both rows, so its sum is unknown and the line goes, label and all. DAYS
    // has one 0, which is enough for a sum of 0.00. In the last line the empty sum vanishes but
    // the count beside it stays.
    const char* const sums =
        "paper Bill\n  rows Lines;\n    text 50 50\n      | Hours | {sum HOURS:units}\n      | Days | {sum DAYS:units}\n"
        "      | {sum HOURS} | {count} rows\n";
    const QString text = printed(sums, [](PaperRun& run) {
        run.giveRows("Lines", [](PaperRun&) { return ResultSet::ofTexts({"HOURS", "DAYS"}, {{"", ""}, {"", "0"}}); });
    });
    EXPECT_EQ(text, "Days 0.00 2 rows");
}

// Wherever the page ends: a week has its first people with it, and the total its last.
TEST(Papers, KeepTogetherWhatBelongsTogether) {
    Session session;
    // Each round puts one more row before the second week, which moves that week and the total
    // past the end of the page step by step.
    for (int count = 30; count < 48; ++count) {
        const QString text = printed(invoice, [count](PaperRun& run) {
            run.giveRows("Lines", [count](PaperRun&) {
                QList<QStringList> rows;
                for (int i = 0; i < count + 3; ++i)
                    rows.append({"8", i < count ? "01/11/2026" : "01/18/2026", "Donna Rivera", "1", "1", "0.1000", ""});
                return ResultSet::ofTexts({"NUMBER", "WEEK", "NAME", "HOURS", "RATE", "AMOUNT", "FLOOR"}, rows);
            });
        });
        // No footer has come between the last person and the total, so both are on the same page.
        EXPECT_TRUE(text.contains("0.10 Amount due")) << count;
        // Looks for a week's title that is followed by the footer at once, after the column heads
        // alone, or after a single person. None of these may happen, so at least two people, or
        // all there are, stay with the title.
        EXPECT_FALSE(
            text.contains(QRegularExpression("Week ending \\S+ (Employee Hours Rate Amount (Donna \\S+ \\S+ \\S+ 0.10 )?)?Please")))
            << count;
    }
}

TEST(Papers, HideNoMistakeFromWhoTriesEverything) {
    Session session;
    // The field {Nothing} has no value. Normally it would go unnoticed where its part is hidden:
    // "when A" with 0, "unless A" with 1, or rows that the query doesn't find. With
    // tryEverything() each of the six cases must throw, and the line after printed() is reached
    // only if one doesn't.
    for (const char* part : {"when A", "unless A", "rows SELECT 1 AS B WHERE 1 = 0;"})
        for (const char* value : {"0", "1"}) try {
                printed(QString("paper Bill\n  %1\n    text\n      | {Nothing}").arg(part), [value](PaperRun& run) {
                    run.give("A", value);
                    run.tryEverything();
                });
                ADD_FAILURE() << part << ' ' << value;
            } catch (const std::exception&) {
            }
}

// A field that the office has no name for isn't there; one without a value stays.
TEST(Papers, CallFieldsAsTheOfficeDoes) {
    Session session;
    // Nobodys_UD_1 has no name. With the empty A it is left out altogether; with NAME as a second
    // word it takes the label Size from there; with a value but no label it stays as ": Size". A
    // width of 8+6 means 8 characters for the label and 6 for the value, so ABCDEFGH breaks after
    // F, and GH is read after the neighbouring Key.
    const QString text =
        printed("paper Bill fixed Bill\n  fields 8+6 8+6\n"
                "    | {caption Nobodys_UD_1}: {A} | {caption Nobodys_UD_1 NAME}: {A}\n    | {caption Nobodys_UD_1}: {NAME}\n"
                "    | Note: {A}\n    | Code: ABCDEFGH | Key: A\n",
                [](PaperRun& run) {
                    run.give("A", "");
                    run.give("NAME", "Size");
                });
    EXPECT_EQ(text.section(" Page", 0, 0), "Bill Size : : Size Note : Code : ABCDEF Key : A GH");
}

// Nothing covers what runs on below: printed() looks at that.
TEST(Papers, RunOnWhereTheyMust) {
    Session session;
    const QString text =
        printed("paper Bill\n  rows Lines;\n    list 40 20 9>\n      | Comment | Name | Sum\n      | {A} | {B} | 12.00\n"
                "  boxes 20 9\n    | {C} | Sign\n    | ___ | ___\n  fields 9 9\n    | Terms: {C} | Name: Ann\n  text\n    | End\n",
                [](PaperRun& run) {
                    const QString words = QString("many words ").repeated(40);
                    run.give("C", words);
                    run.giveRows("Lines", [words](PaperRun&) {
                        return ResultSet::ofTexts({"A", "B"}, {{words, "Ann"}, {"One", words}, {"Two", "Bo"}});
                    });
                });
    // The long text stands in a list's first column, in its second, in a box and in a field, 40
    // words each time. One missing would mean that something was cut off.
    EXPECT_EQ(text.count("many"), 4 * 40);
}

// The next page says under what its rows stand, unless that is a text of its own.
TEST(Papers, RepeatWhatIsAboveTheirRows) {
    Session session;
    const auto give = [](PaperRun& run) { run.giveRows("Lines", [](PaperRun&) { return lines(170); }); };
    const QString list = "      list 9\n        | Name\n        | {NAME}\n";
    const QString headed = printed("paper Bill\n  heading Terms\n  rows Lines;\n" + list, give);
    // The first page says Terms, and each later one Terms (Continued) right above the column head,
    // so the plain count is one higher. More than 2 means that there are at least three pages.
    EXPECT_EQ(headed.count("Terms"), headed.count("Terms (Continued) Name") + 1);
    EXPECT_GT(headed.count("Terms"), 2);
    const QString lined = printed("paper Bill fixed Bill\n  heading Terms\n  rows Lines;\n" + list, give);
    EXPECT_EQ(lined.count("TERMS"), lined.count("TERMS (CONTINUED) Name") + 1);
    EXPECT_GT(lined.count("TERMS"), 2);
    // Two lines of text are said again on the next pages: once for each of the two invoices and
    // three times more make 5 x 2 = 10. Thirty lines are too many to repeat and stand there once
    // for each invoice, 2 x 30 = 60.
    for (const int length : {2, 30})
        EXPECT_EQ(
            printed("paper Bill\n  rows Lines;\n    each NUMBER\n      text\n" + QString("        | Dear\n").repeated(length) + list, give)
                .count("Dear"),
            length == 2 ? 10 : 60);
    for (const char* look : {"", " fixed Bill"}) { // a list in each row of another
        const QString nested = printed(QString("paper Bill%1\n  rows Lines;\n").arg(look) + list +
                                           "        rows Skills;\n          list 9\n            | Skill\n            | Welder\n",
                                       [&](PaperRun& run) {
                                           give(run);
                                           // The counter lives on in the lambda from call to call
                                           // and gives the people 2, 3, 1, 2 and so on skills, so
                                           // that pages end at different places within a person.
                                           run.giveRows("Skills", [rows = 0](PaperRun&) mutable {
                                               return ResultSet::ofTexts({"A"}, QList<QStringList>(++rows % 3 + 1, {"1"}));
                                           });
                                       });
        EXPECT_GT(nested.count("Name Donna"), 2) << look;
        // After a page break a person must stand under the outer head, Name, and not under that of
        // the skills.
        EXPECT_FALSE(nested.contains("Skill Donna")) << look;
    }
}

// A part would look like the whole.
TEST(Papers, EndWhenTheyAreStopped) {
    Session session;
    for (const char* rows : {"Stopped", "SELECT Nothing FROM Nowhere", "Nobodys"}) {
        const Papers papers =
            Papers::Read(QString("paper Bill\n  text\n    | One\n  rows %1;\n    list 9\n      | A\n      | B").arg(rows));
        PageDocument document;
        PaperRun run(papers, document);
        // Cancelled while the rows are being fetched, that is after the text One. draw() then
        // returns false, whereas rows that can't be had make it throw.
        run.giveRows("Stopped", [](PaperRun& run) {
            run.cancel();
            return lines(1);
        });
        if (QString(rows) == "Stopped") {
            EXPECT_FALSE(run.draw("Bill"));
        } else {
            if (QString(rows) != "Nobodys") session.answers.expect("Nowhere");
            EXPECT_ANY_THROW(run.draw("Bill"));
        }
        EXPECT_FALSE(document.isOpen());
    }
}

// Below the headline, and above all else.
TEST(Papers, SayWhatTheyWereAskedFor) {
    Session session;
    // The preface follows a text that begins the paper, with or without a # in it, and otherwise
    // comes before the first heading, list or field. A header isn't printed on the first page, so
    // Top is missing. A closing bracket that nothing opened is plain text, and {count} is 0
    // outside of rows.
    for (const auto& [parts, shown] :
         {std::pair{"footer\n    text\n      | Page {page}\n  text\n    | # Hours\n  text\n    | One", "Hours Asked One Page 1"},
          {"header\n    text\n      | Top\n  text\n    | One] of {count}", "One] of 0 Asked"},
          {"heading Terms\n  text\n    | One", "Asked Terms One"},
          {"rows SELECT 1 AS N;\n    list 9\n      | Number\n      | {N}", "Asked Number 1"},
          {"fields 9\n    | Name: Ann", "Asked Name Ann"}})
        EXPECT_EQ(printed(QString("paper Bill\n  ") + parts, [](PaperRun& run) { run.setPreface("Asked"); }), shown);
}

TEST(Papers, HoldWhatFitsEachChoice) {
    Session session;
    // The choices take the place of :selection. The rows are (1,1), (1,2) and (2,2). Without a
    // choice all 3 count; A = 1 with B = 1 or 2 leaves 2; A = 1 with B = 2 leaves 1. Values of one
    // column are alternatives, and the columns must all fit.
    const char* const paper = "paper Bill\n  rows SELECT * FROM (SELECT 1 AS A, 1 AS B UNION SELECT 1, 2 UNION SELECT 2, 2) ALL_OF WHERE "
                              ":selection;\n    text\n      | {count}\n";
    const auto choose = [](const QStringList& a, const QStringList& b) {
        return [a, b](PaperRun& run) {
            if (!a.isEmpty()) run.select("A", a);
            if (!b.isEmpty()) run.select("B", b);
        };
    };
    EXPECT_EQ(printed(paper, choose({}, {})), "3");
    EXPECT_EQ(printed(paper, choose({"1"}, {"1", "2"})), "2");
    EXPECT_EQ(printed(paper, choose({"1"}, {"2"})), "1");
}

TEST(Papers, SayOneThingOrTheOther) {
    Session session;
    // An empty value counts as no, just like 0.
    for (const auto& [paid, text] : {std::pair{"0", "Please pay"}, {"", "Please pay"}, {"1", "Thank you"}})
        EXPECT_EQ(printed("paper Bill Bill\n  when PAID\n    text\n      | Thank you\n  unless PAID\n    text\n      | Please pay\n",
                          [paid = paid](PaperRun& run) { run.give("PAID", paid); }),
                  text);
}

// A comment in a list is whole, with its line breaks, and no letter lies where printers don't reach.
TEST(Papers, LookLikeALinePrinterWhereTheyShould) {
    Session session;
    const QString text = printed(R"(
paper Bill fixed Bill Report
  heading Terms
  fields 8+6 8
    | Customer: {LONG} | Note: {missing:phone}
    | Comment: > {LONG}
)",
                                 [](PaperRun& run) {
                                     run.give("LONG", QString("twelve words ").repeated(12));
                                     run.give("missing", "5550142");
                                 });
    // The fixed look sets the heading in capitals. A phone number is cut after three and six
    // digits however many there are, so 5550142 becomes (555) 014-2.
    EXPECT_TRUE(text.startsWith("Bill Report TERMS Customer: twelve Note : (555) 014-2")) << text.toStdString();
    EXPECT_EQ(text.count("twelve"), 2 * 12) << "what is wider than its column goes on below";
    const QString list = printed(
        "paper Bill fixed Bill\n  rows Lines;\n    list 50 80\n      | Credential | Comment\n      | {A} | {B}\n", [](PaperRun& run) {
            run.giveRows("Lines", [](PaperRun&) {
                return ResultSet::ofTexts({"A", "B"}, {{"CDL", QString("many words ").repeated(9) + "end.\nNext " + QString(130, 'z')}});
            });
        });
    EXPECT_EQ(list.count("many"), 9) << list.toStdString();
    EXPECT_TRUE(list.contains("end. Next")) << list.toStdString();
    EXPECT_EQ(list.count('z'), 130) << "an address without a blank";
}

// The pages that follow a title within the text are named after it; without anything on it there is no page.
TEST(Papers, NameTheirPagesByTheLastTitle) {
    Session session;
    const char* const paper = R"(
paper Bill fixed Bill Report
  rows Lines;
    text
      | # Currently Assigned
    list 20
      | Employee Name
      | {NAME}
)";
    const QString text = printed(paper, [](PaperRun& run) { run.giveRows("Lines", [](PaperRun&) { return lines(90); }); });
    EXPECT_TRUE(text.startsWith("Bill Report Currently Assigned Employee Name Joseph")) << text.toStdString();
    // The second page is named Currently Assigned, not Bill Report. The three words after Page 1
    // may be anything.
    EXPECT_TRUE(text.contains(QRegularExpression("Page 1 \\S+ \\S+ \\S+ Currently Assigned Employee Name Donna"))) << text.toStdString();

    const Papers papers = Papers::Read(paper);
    PageDocument document;
    PaperRun run(papers, document);
    run.giveRows("Lines", [](PaperRun&) { return ResultSet::ofTexts({"NAME"}, {}); });
    // No rows is not a failure: draw() succeeds, and the title inside the rows doesn't make a page
    // by itself.
    EXPECT_TRUE(run.draw("Bill"));
    EXPECT_EQ(document.pageCount(), 0);
}

// Each part, and what comes at the end of a page and at the beginning of the next.
TEST(Papers, LookAsTheyDid) {
    Session session;
    const char* const form = R"(
paper Bill
  heading Terms
  fields 8+20 8+20
    | Name: Ann | Note: {WORDS}
    | Without a label, {NAME:dash} | Key: A
  text 20 40<> 20>
    | ## Sizes | middle | right
    | [See {NONE}]
    |
    | Signed | ___
  boxes 20 9>
    | {WORDS} | 12.00
    | ___ | ___
  rows Lines;
    each NUMBER
      text
        | # Number {NUMBER}
      each WEEK
        text
          | ## Week {WEEK:date}
        list 30 12>
          | Employee | Hours
          | {NAME} | {HOURS:units}
      text 60 20
        | {count} people | {sum HOURS:units}
    text 60 20
      | = Hours | = {sum HOURS:units}
  heading Money
  text
    | End
)";
    const char* const report = R"(
paper Bill fixed Bill Report
  text 10 10
    | First | {NAME} | Last
  rows Lines;
    heading Terms
    fields 8+30 8+9
      | Customer: {WORDS} | Note: {NAME}
      | Comment: > {WORDS}
    list 12 30
      | Hours | Employee
      | {HOURS} | {NAME}
  heading Money
  fields 8
    | Sum: 12.00
  page Second
  rows Lines;
    text
      | # Employees
    list 50 9
      | Employee | Comment
      | {NAME} | {WORDS}
)";
    QString all;
    for (const auto& [name, text] : {std::pair("An invoice", invoice), {"A form", form}, {"A report", report}}) {
        const Papers papers = Papers::Read(text);
        PageDocument document;
        PaperRun run(papers, document);
        // Two of the papers ask for Lines more than once or outside a single group, so the
        // callback builds a new set whenever it is called.
        run.giveRows("Lines", [](PaperRun&) { return lines(60); });
        run.give("WORDS", QString("many words, ").repeated(12));
        run.give("NAME", "Ann");
        run.give("NONE", "");
        EXPECT_TRUE(run.draw("Bill"));
        for (QStringList page : PrintedText(document).drawn) {
            // Keeps the first 14 and the last 6 entries of a page. Of 60 entries, 40 are removed,
            // beginning at index 14. The page is a copy, so the document isn't changed.
            if (page.size() > 20) page.remove(14, page.size() - 20); // rows like those before
            all += QString("== %1\n").arg(name) + page.join(u'\n') + u'\n';
        }
    }
    // The day of printing stands on some pages and would differ from the stored text tomorrow.
    ExpectAsIn("papers/drawn.txt", all.replace(DateText(QDate::currentDate()), "today"));
}

TEST(Papers, SayWhatIsWrongWithThem) {
    Session session;
    const struct {
        const char *text, *says;
    } cases[] = {{"paper Bill\n  rows DELETE FROM History;\n    text\n      | x", "line 2: rows come from one SELECT"},
                 {"paper Bill\n  rows SELECT 1 DROP TABLE History;", "line 2: \"DROP\" has no place"},
                 {"paper Bill\n  rows SELECT 'DROP; it' AS A, :B AS B;\n    text\n      | {A} {C}", "Bill, line 3: there is no value"},
                 {"paper Bill\n  rows SELECT 1 AS A", "line 2: the ; at the end"},
                 {"paper Bill\n  text\n    | {A", "line 3: a } is missing"},
                 {"paper Bill\n  txet\n    | A", "line 2: \"txet\" isn't known"},
                 {"paper Bill\n  text\n    | [A", "line 3: a ] is missing"},
                 {"paper Bill\n  text", "line 2: nothing stands in it"},
                 {"paper Bill\n  text 9x\n    | A", "line 2: \"9x\" is no width"},
                 {"Bill", "line 1: here a paper should begin"},
                 {"paper Bill\n  rows Other;\n    text\n      | A", "Bill, line 2: nobody gives the rows Other"},
                 {"paper Bill\n  each\n    text\n      | A", "line 2: there are no rows"},
                 {"paper Bill\n  list\n    | A\n    | B", "line 2: there are no rows"},
                 {"paper Bill\n  text\n    | {sum A}", "line 2: there are no rows"},
                 {"paper Bill\n  rows SELECT 1 AS A;\n    each B\n      text\n        | A", "line 3: there is no column B"},
                 {"paper Bill\n  rows SELECT 1 AS A;\n    text\n      | {sum B}", "line 3: there is no column B"},
                 {"paper Bill\n  use Part\n  text\n    | {C}\npaper Part\n  text\n    | x", "Bill, line 3: there is no value C"},
                 {"paper Bill\n  use Part\npaper Part\n  text\n    | {C}", "Part, line 4: there is no value C"},
                 {"paper Bill\n  use Other", "Bill, line 2: there is no paper Other"}};
    for (const auto& [text, says] : cases) try {
            // B is given with an apostrophe, so a query that uses :B has to cope with one.
            printed(text, [](PaperRun& run) { run.give("B", "O'Hara"); });
            ADD_FAILURE() << "Nothing is wrong with " << text;
        } catch (const std::exception& error) {
            EXPECT_TRUE(QString(error.what()).contains(says)) << error.what();
        }
}
