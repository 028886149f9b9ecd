/*
 * Holds the RTF reader and writer against one another: bytes go through loadRichText into a
 * QTextDocument, words and looks are compared, and what toRtf returns is often loaded and compared
 * again. The tests of plainText, joinRichTexts and mergeFields feed their results through the same
 * path. Several tests load one document more than once, so a load has to replace both the content
 * and the settings that the text before it brought.
 */
#include "platform/rich_text/rich_text.h"
#include "support/files.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QImage>
#include <QRandomGenerator>
#include <QTextBlock>
#include <QTextDocument>
#include <QTextLayout>
#include <QTextList>
#include <QTextTable>

namespace {

// Blanks, tabs and the ends of paragraphs and cells collapse into single spaces, so this compares
// words and their order, not the layout.
QString shown(const QTextDocument& document) { return document.toPlainText().simplified(); }

// Takes the first match, whatever its case. The cursor comes back at the end of its selection, so
// charFormat gives the look of the last letter found. If nothing matches, the test is marked as
// failed but goes on with an empty format.
QTextCharFormat looksOf(const QTextDocument& document, const QString& words) {
    QTextCursor found = document.find(words);
    EXPECT_FALSE(found.isNull()) << qPrintable(words);
    return found.charFormat();
}

TEST(RichText, ReadsWhatAWordProcessorWrote) {
    const QByteArray rtf = testFileContent("platform/files/resume.rtf");
    QTextDocument document;
    loadRichText(document, rtf);
    for (int pass = 0; pass < 2; ++pass) { // as it came, and again after storing it ourselves
        SCOPED_TRACE(pass);
        EXPECT_EQ(shown(document), "Résumé “Zoë” Ten years of warehouse and office work — Привет, 日本語, 😀. "
                                   "See my page.1 Clerk, Dalton Mills 2011–2015 Forklift Payroll First Second School Degree "
                                   "Spring College, both Picture: \uFFFC Second page last line 1 Checked by phone.");
        EXPECT_EQ(plainText(toRtf(document)).remove(u'\uFFFC').simplified(), plainText(rtf).simplified());

        const QTextCharFormat title = looksOf(document, "Résumé");
        EXPECT_EQ(title.fontPointSize(), 18);
        EXPECT_EQ(title.fontWeight(), QFont::Bold);
        EXPECT_EQ(title.foreground().color(), QColor(0x4a, 0x77, 0xa8));
        EXPECT_EQ(document.find("Résumé").block().blockFormat().alignment(), Qt::AlignHCenter);
        EXPECT_TRUE(looksOf(document, "office").fontItalic());
        EXPECT_EQ(looksOf(document, "my page").anchorHref(), "https://example.org/zoe?a=1&b=2");
        const auto tabs = document.find("Clerk").block().blockFormat().tabPositions();
        ASSERT_EQ(tabs.size(), 1);
        EXPECT_EQ(tabs[0].type, QTextOption::RightTab);
        EXPECT_EQ(tabs[0].position, 480);
        EXPECT_EQ(document.find("Second page").block().blockFormat().pageBreakPolicy(), QTextFormat::PageBreak_AlwaysBefore);

        const QTextList* const bullets = document.find("Payroll").currentList();
        // "Second" stands again in "Second page"; find stops at the first one, which is the list
        // item.
        const QTextList* const numbers = document.find("Second").currentList();
        ASSERT_TRUE(bullets && numbers);
        EXPECT_EQ(bullets->format().style(), QTextListFormat::ListDisc);
        EXPECT_EQ(numbers->itemText(document.find("Second").block()), "2)");

        const QTextTable* const table = document.find("Degree").currentTable();
        ASSERT_TRUE(table);
        EXPECT_EQ(table->rows(), 2);
        EXPECT_EQ(table->columns(), 2);
        EXPECT_EQ(table->cellAt(1, 0).columnSpan(), 2);

        const QTextImageFormat picture = looksOf(document, "\uFFFC").toImageFormat();
        EXPECT_NEAR(picture.width(), 48, 1);

        const QByteArray stored = toRtf(document);
        // The same document takes the second round, so anything left over from the first would
        // show twice in its text.
        loadRichText(document, stored);
    }
}

TEST(RichText, ReadsOldForms) {
    struct Case {
        const char* what;
        QByteArray rtf;
        const char* text;
    };
    const Case cases[] = {
        {"the font's character set", R"({\rtf1\ansi{\fonttbl{\f0\fcharset204 Arial;}{\f1\fcharset128 X;}}\f0\'cf\'f0 \f1\'93\'fa\'96\'7b})",
         "Пр 日本"},
        {"Unicode with its replacement", R"({\rtf1\uc1 a\u8364?b\uc2\u8364\'80\'80c\uc0\u8364 d})", "a€b€c€d"},
        {"an accent behind its letter", R"({\rtf1 Zoe\u776?})", "Zoë"},
        {"a replacement that was left out", R"({\rtf1 a\u8364\par b})", "a€\nb"},
        {"bullets in a picture font", R"({\rtf1{\fonttbl{\f0 Arial;}{\f1\fcharset2 Symbol;}}{\f1\'b7} one})", "• one"},
        {"the Unicode twin of a text", R"({\rtf1 {\upr{old}{\*\ud{n\u233?w}}} x})", "néw x"},
        {"a text box, a hidden remark and unknown groups",
         R"({\rtf1 a{\shp{\*\shpinst{\sp{\sn x}{\sv 1}}{\shptxt box\par}}{\shprslt old}}{\v no}{\*\zzz no}b\par})", "box\nab"},
        {"a cell joined to the one above",
         R"({\rtf1\trowd\clvmgf\cellx100\cellx900\intbl a\cell b\cell\row\trowd\clvmrg\cellx100\cellx900\intbl\cell c\cell\row\pard d})",
         "a\tb\n\tc\nd"},
        {"raw line ends and quotes", "{\\rtf1 a\\\nb\\\r\nc\\ldblquote d\\rdblquote\\~e}", "a\nb\nc“d”\u00a0e"},
        {"what stands in the margins",
         R"({\rtf1{\footer End\par}{\footerf Page {\field{\*\fldinst PAGE}{\fldrslt 1}}\par}{\header Top\par}a{\super\chftn{\footnote\chftn  note\par}}b\par})",
         "Top\na1b\n1 note\nEnd"},
        {"margins of the first page", R"({\rtf1\titlepg{\headerf Dear\par}{\footerf Over\par}{\header Top\par}{\footer End\par}a\par})",
         "Dear\nTop\na\nEnd\nOver"},
        {"fields without a result",
         R"({\rtf1 {\field{\*\fldinst MERGEFIELD "City" }} {\field{\*\fldinst SYMBOL 183 \\f "Symbol"}} {\field{\*\fldinst HYPERLINK "a.test"}} {\field{\*\fldinst MACROBUTTON None Your name}}})",
         "«City» • a.test Your name"},
        {"no RTF at all", "caf\xe9\r\nbar\rend", "café\nbar\nend"},
        {"nothing", "", ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(plainText(c.rtf), c.text);
        QTextDocument document;
        loadRichText(document, c.rtf);
        // Storing may set blanks and line ends differently, so on this way just the words have to
        // agree.
        EXPECT_EQ(plainText(toRtf(document)).simplified(), QString(c.text).simplified());
    }
}

// Letters beyond ASCII must become escapes: c > 0 turns down zero bytes and, where char is signed,
// those from 0x80 up. The emoji takes two UTF-16 units, which have to come back as one sign. A
// closing \par adds no line end to plainText.
TEST(RichText, IsStoredInPlainLetters) {
    for (const char* text : {"Ann", "Zoë 😀"}) {
        const QByteArray rtf = rtfBytes(QString("{\\rtf1 %1\\par}").arg(text));
        EXPECT_TRUE(std::ranges::all_of(rtf, [](char c) { return c > 0; }));
        EXPECT_EQ(plainText(rtf), text);
    }
}

TEST(RichText, ShowsOnlyLinesThatAreThere) {
    // \brdrnone and \brdrnil are border words that draw nothing. In the third case the row says
    // none and its cell says a line, and the cell's line is enough to give the table a border.
    const struct {
        const char* words;
        bool borders;
    } cases[] = {{"\\clbrdrt\\brdrs\\brdrw10", true},
                 {"\\clbrdrt\\brdrnone\\clbrdrl\\brdrnil", false},
                 {"\\trbrdrt\\brdrnone\\clbrdrt\\brdrs", true}};
    for (const auto& [words, borders] : cases) {
        QTextDocument document;
        loadRichText(document, "{\\rtf1\\trowd" + QByteArray(words) + "\\cellx900\\intbl a\\cell\\row}");
        ASSERT_TRUE(document.find("a").currentTable());
        EXPECT_EQ(document.find("a").currentTable()->format().border() > 0, borders) << words;
    }
}

TEST(RichText, ShowsPicturesOfOldPrograms) {
    QImage red(3, 2, QImage::Format_RGB32);
    red.fill(Qt::red);
    // The indexed image has a colour table ahead of its pixels, which the reader must step over.
    // BMP pads rows to a multiple of four bytes, and three pixels don't fill one, so a wrong row
    // length can spoil the last pixel, (2, 1).
    const QImage kinds[] = {red, red.convertToFormat(QImage::Format_Indexed8)};
    for (const QImage& image : kinds) {
        QBuffer file;
        image.save(&file, "BMP");
        const QByteArray bare = file.data().mid(14).toHex(); // in a document it has no file's head
        for (const QByteArray& picture : {"\\dibitmap0 " + bare, "\\wmetafile8 0100090000" + bare}) {
            QTextDocument document;
            loadRichText(document, "{\\rtf1{\\pict" + picture + "}}");
            // The text holds just the mark U+FFFC; its format names a resource, and the pixels are
            // found under that name.
            const QString name = looksOf(document, "\uFFFC").toImageFormat().name();
            const QImage shown = document.resource(QTextDocument::ImageResource, name).value<QImage>();
            EXPECT_EQ(shown.size(), red.size()) << picture.constData();
            EXPECT_EQ(shown.pixelColor(2, 1), QColor(Qt::red)) << picture.constData();
        }
    }
}

TEST(RichText, KeepsAPictureThatWasPasted) {
    QImage red(30, 20, QImage::Format_RGB32);
    red.fill(Qt::red);
    QTextDocument document;
    // insertImage stores the pixels as a resource but sets no width or height in the format, so
    // toRtf has to take 30 by 20 from the image itself.
    QTextCursor(&document).insertImage(red);
    QTextDocument again;
    loadRichText(again, toRtf(document));
    const QTextImageFormat picture = looksOf(again, "\uFFFC").toImageFormat();
    EXPECT_EQ(QSizeF(picture.width(), picture.height()), red.size());
    EXPECT_EQ(again.resource(QTextDocument::ImageResource, picture.name()).value<QImage>().pixelColor(2, 1), QColor(Qt::red));
    EXPECT_TRUE(toRtf(again).contains("\\pngblip")) << "or no other program shows it";
}

TEST(RichText, TabsStandWhereTheParagraphsBegin) {
    QTextDocument document;
    // Fifteen twips make a pixel: the indent of 1500 is 100, the first line begins 750 further
    // left at 50, and the stop at 3000 is 200, counted from the margin. The indent itself serves
    // as the first stop, which puts b at 100.
    loadRichText(document, R"({\rtf1\pard\li1500\fi-750\tx3000 a\tab b\tab c\par})");
    // Margin and width are set once for both passes, so the second load must leave them alone.
    document.setDocumentMargin(0);
    document.setTextWidth(600);
    for (int pass = 0; pass < 2; ++pass) {
        (void)document.size(); // lays it out
        const QTextLine line = document.firstBlock().layout()->lineAt(0);
        EXPECT_EQ(line.x(), 50);
        EXPECT_EQ(line.cursorToX(2), 100);
        EXPECT_EQ(line.cursorToX(4), 200);
        loadRichText(document, toRtf(document));
    }
}

TEST(RichText, KeepsListsOfSimpleEditors) {
    QTextDocument document;
    // The \pntext groups repeat the bullet or number for programs without lists and must not reach
    // the text. Two has no \pard, so it stays in the list of One. Three and Four both say
    // \pnstart1 and still count on in one list. Five begins with \pard and names no list, which
    // ends it.
    loadRichText(document, R"({\rtf1{\fonttbl{\f0 Arial;}{\f1\fcharset2 Symbol;}}
\pard{\pntext\f1\'B7\tab}{\*\pn\pnlvlblt\pnf1\pnindent0{\pntxtb\'B7}}\fi-200\li200 One\par
{\pntext\f1\'B7\tab}Two\par
\pard{\*\pn\pnlvlbody\pndec\pnstart1{\pntxta.}}{\pntext 1.\tab}Three\par
\pard{\*\pn\pnlvlbody\pndec\pnstart1{\pntxta.}}{\pntext 2.\tab}Four\par
\pard Five\par})");
    EXPECT_EQ(document.toPlainText(), "One\nTwo\nThree\nFour\nFive");
    EXPECT_EQ(document.find("Two").currentList(), document.find("One").currentList());
    ASSERT_TRUE(document.find("Four").currentList());
    EXPECT_EQ(document.find("Four").currentList()->itemText(document.find("Four").block()), "2.");
    EXPECT_FALSE(document.find("Five").currentList());
}

// A cover sheet is joined with what follows it, and a text may be stored again and again.
TEST(RichText, KeepsLinesAndRowsAsTheyWereDrawn) {
    // What is left open here comes out spelled out: \brdrs gains \brdrw10 and \brsp40, and the
    // cell's \clpadt70 is stored as \trpaddt70 of the row.
    QByteArray rtf = R"({\rtf1{\colortbl;\red74\green119\blue168;}\headery1000 \pard\brdrb\brdrs\brdrcf1 Head\par
\trowd\trrh900\clbrdrt\brdrs\brdrcf1\clvertalc\clpadt70\cellx3000\pard\intbl a\cell\row})";
    for (int pass = 0; pass < 2; ++pass) {
        // The second pass joins the result of the first, so a setting that gets lost in writing
        // shows up there. "End" is bare text without RTF, which may be joined too.
        rtf = joinRichTexts({rtf, "End"});
        for (const char* look : {"\\headery1000", "\\brdrb\\brdrs\\brdrw10\\brsp40\\brdrcf1 ", "\\trrh900", "\\trpaddt70",
                                 "\\clbrdrt\\brdrs\\brdrw10\\brdrcf1\\", "\\clvertalc"})
            EXPECT_TRUE(rtf.contains(look)) << look << " in\n" << rtf.toStdString();
    }
    QTextDocument document;
    // The order matters: the text with \headery goes first, so the second load has to clear what
    // it left behind.
    for (const QByteArray& text : {rtf, QByteArray(R"({\rtf1{\header Top\par}Plain\par})")}) loadRichText(document, text);
    EXPECT_FALSE(toRtf(document).contains("headery")) << "that was the last text's";
}

// Whatever a text may look like, as we write it: it is read and written again without a change.
TEST(RichText, StoresAgainWhatWasStored) {
    const std::string stored = testFileContent("platform/files/looks.rtf").toStdString();
    QTextDocument document;
    // Without this the document would take the application's font, which differs between machines,
    // while the result is compared letter by letter.
    document.setDefaultFont(QFont("Arial", 10));
    loadRichText(document, QByteArray::fromStdString(stored));
    EXPECT_EQ(toRtf(document).toStdString(), stored);
}

// The file is input and expectation in one. Lines that begin with # or --> are skipped; the others
// are read, and behind each the test writes anew the --> lines for what plainText and toRtf made
// of it.
TEST(RichText, TakesOverWhatOthersWrote) {
    const QString file = "platform/files/others.txt", head =
                                                          R"({\rtf1{\fonttbl{\f0 Arial;}{\f1\fcharset2 Symbol;}{\f2\fcharset2 Wingdings;}})"
                                                          R"({\colortbl;\red255\green0\blue0;\red0\green128\blue10;})";
    const auto stored = [](const QByteArray& rtf) {
        QTextDocument document;
        document.setDefaultFont(QFont("Arial", 10));
        loadRichText(document, rtf);
        return QString::fromLatin1(toRtf(document)).split(u'\n');
    };
    // The first three lines of an empty document and the closing brace are left out, so what
    // remains comes from the input.
    const QStringList ofAll = stored("{\\rtf1}").mid(0, 3) + QStringList("}"); // lines that say nothing
    QString all;
    for (const QString& line : QString::fromUtf8(testFileContent(file)).split(u'\n', Qt::SkipEmptyParts)) {
        if (line.startsWith(u'#') || line.startsWith("-->")) continue;
        // A line such as \cf1 x becomes a whole document with the head and a brace. Letters beyond
        // U+00FF don't fit into Latin-1 and need escapes in the file.
        const QByteArray rtf = (line.startsWith("{\\rtf") ? line : head + line + u'}').toLatin1();
        all += line + u'\n';
        for (const QString& text : plainText(rtf).split(u'\n') + stored(rtf))
            if (!ofAll.contains(text)) all += "--> " + text + u'\n';
    }
    ExpectAsIn(file, all);
}

TEST(RichText, GivesWebPagesSizesInPoints) {
    QTextDocument page;
    page.setDefaultFont(QFont("Arial", 10));
    // \fs counts half points, so the default of 10 gives \fs20; size=1 is 0.7 of that, \fs14, and
    // size=7 is 2.4 times, \fs48. 20px are 15 points at 96 to the inch, hence \fs30. The full
    // width is 9360 twips and 25% of it 2340; columns without a width share it evenly, 4680 each.
    page.setHtml("<font size=1>a</font><font size=2>b</font>c<font size=4>d</font><font size=5>e</font><font size=6>f</font>"
                 "<font size=7>g</font><span style='font-size:20px'>h</span>"
                 "<table width=100%><tr><td width=25%>i<td width=75%>j</table><table><tr><td>k<td>l</table>");
    const std::string rtf = toRtf(page).toStdString();
    for (const char* part : {"\\fs14 a", "\\fs16 b", "\\fs20 c", "\\fs24 d", "\\fs30 e", "\\fs40 f", "\\fs48 g", "\\fs30 h",
                             "\\cellx2340\\cellx9360\n", "\\cellx4680\\cellx9360\n"})
        EXPECT_NE(rtf.find(part), rtf.npos) << part << " in\n" << rtf;
}

TEST(RichText, MergesValuesIntoFields) {
    const QByteArray letter =
        R"({\rtf1\uc0{\fonttbl{\f0\fcharset128 X;}}\f0{\*\bkmkstart x}{\field{\*\fldinst { REF EmployeeFirstName \\* MERGEFORMAT}}{\fldrslt {\b\fs28 old}}}, )"
        R"({\field{\*\fldinst MERGEFIELD "city" \\* Upper}{\fldrslt x}} {\field{\*\fldinst REF Other}{\fldrslt kept}} {\field{\*\fldinst MACROBUTTON None City}{\fldrslt}}\par})";
    // Names match whatever their case. Braces and backslashes in a value must be escaped or they
    // would act as RTF, and its \r\n gives one line end. REF Other has no value and keeps its old
    // result, a value without a field is ignored, and MACROBUTTON is matched by its caption.
    const QByteArray merged = mergeFields(letter, {{"employeefirstname", "Zoë {\"A\\B\"}\r\nLee"}, {"City", "Łódź"}, {"Unused", "no"}});
    EXPECT_EQ(plainText(merged), "Zoë {\"A\\B\"}\nLee, ŁÓDŹ kept Łódź");
    // Names typed without a field are replaced as whole words, so OurEmployeeFirstName stays, and
    // the dollar signs around a name go with it.
    const QByteArray typed =
        R"({\rtf1{\fonttbl{\f0 EmployeeCity;}}\f0 Dear {\b EmployeeFirstName}, OurEmployeeFirstName $$$EmployeeFirstName$$$\par})";
    EXPECT_EQ(plainText(mergeFields(typed, {{"EmployeeFirstName", "Zoë"}})), "Dear Zoë, OurEmployeeFirstName Zoë");
    // A date is worked out even when no values are given. Qt knows the day of the month as d, so
    // the D of the field has to be turned, but not the quoted 'week'.
    const QByteArray dated = R"({\rtf1 {\field{\*\fldinst DATE \\@ "yyyy, 'week' M/D"}{\fldrslt 1999}}\par})";
    EXPECT_EQ(plainText(mergeFields(dated, {})), QDate::currentDate().toString("yyyy, 'week' M/d"));
    QTextDocument document;
    loadRichText(document, merged);
    EXPECT_EQ(looksOf(document, "Zoë").fontPointSize(), 14);
    EXPECT_TRUE(looksOf(document, "Zoë").fontWeight() > QFont::Medium);
    EXPECT_FALSE(looksOf(document, "ŁÓDŹ").fontWeight() > QFont::Medium) << "each field has its own look";
}

// As word processors write them: « around the name, in one run or many, and a name in pieces.
TEST(RichText, MergesIntoTheFieldsOfWordProcessors) {
    for (
        const char* field :
        {R"({\field{\*\fldinst {\rtlch\fcs1 \af0 \ltrch\fcs0 \insrsid15292173  MERGEFIELD Name }}{\fldrslt {\rtlch\fcs1 \af0 \ltrch\fcs0 \b\noproof\insrsid1 \'abName\'bb}}}\sectd)",
         R"({\field\flddirty{\*\fldinst {\insrsid1  MERGEFIELD }{\b\insrsid2 Na}{\insrsid3 me}{  \\* MERGEFORMAT }}{\fldrslt {\b\noproof \u171\'ab}{\b\noproof Name}{\b\u187\'bb}}})",
         R"({\field{\*\fldinst  MERGEFIELD Name }{\fldrslt \b \u171\'abName\u187\'bb}})",
         R"({\field{\*\fldinst MERGEFIELD Name}{\fldrslt {\b x}{\field{\*\fldinst HYPERLINK "a.test"}{\fldrslt y}}}})",
         R"({\field{\*\fldinst MERGEFIELD Name}{\fldrslt \b x\\y}})", R"({\field{\*\fldinst DOCPROPERTY "Name"}{\fldrslt \b\lquote x}})",
         R"({\b \u171\'abName\u187\'bb})", R"({\field{\*\fldinst {\b MERGEFIELD Name}}{\fldrslt }})"}) {
        QTextDocument document;
        loadRichText(document, mergeFields(R"({\rtf1\ansi\ansicpg1252\uc1 Dear )" + QByteArray(field) + R"(,\par})", {{"Name", "Joan"}}));
        EXPECT_EQ(shown(document), "Dear Joan,") << field;
        EXPECT_TRUE(looksOf(document, "Joan").fontWeight() > QFont::Medium) << field;
    }
    // The look is gathered from the control words ahead of the first letter. These signs are
    // control words that stand for a letter, so they must end the look and go with the old result,
    // or they would appear in front of Joan.
    for (const char* sign : {"u8364", "tab", "line", "emdash", "endash", "lquote", "rquote", "ldblquote", "rdblquote", "bullet"})
        EXPECT_TRUE(
            mergeFields(R"({\rtf1 {\field{\*\fldinst DOCVARIABLE Name}{\fldrslt \b\)" + QByteArray(sign) + " x}}}", {{"Name", "Joan"}})
                .contains("{\\b\\uc1 Joan}"))
            << "a letter, too: " << sign;
    for (const auto& [form, shown] :
         {std::pair{"Upper", "JOAN OF ARC"}, {"Lower", "joan of arc"}, {"FirstCap", "Joan of Arc"}, {"Caps", "joan of Arc"}})
        EXPECT_EQ(plainText(mergeFields(R"({\rtf1 {\field{\*\fldinst MERGEFIELD Name \\* )" + QByteArray(form) + "}{\\fldrslt x}}}",
                                        {{"Name", "joan of Arc"}})),
                  shown);
    // Here the result has a letter of its own, so its plain look wins over the bold instruction.
    QTextDocument document;
    loadRichText(document, mergeFields(R"({\rtf1 {\field{\*\fldinst {\b MERGEFIELD Name}}{\fldrslt x}}\par})", {{"Name", "Joan"}}));
    EXPECT_FALSE(looksOf(document, "Joan").fontWeight() > QFont::Medium) << "as its result looked";
    // The C locale gives English month names whatever the language of the machine.
    const QByteArray dated = R"({\rtf1 {\field{\*\fldinst  DATE \\@"MMMM\\ d', 'yyyy" }{\fldrslt x}}\par})";
    EXPECT_EQ(plainText(mergeFields(dated, {})), QLocale::c().toString(QDate::currentDate(), "MMMM d, yyyy"));
}

TEST(RichText, JoinsTextsOnPagesOfTheirOwn) {
    // The first two texts use \f0 for different fonts, so joining has to keep their fonts apart.
    const QByteArray joined =
        joinRichTexts({R"({\rtf1{\fonttbl{\f0 Arial;}}\f0 One\par})", R"({\rtf1{\fonttbl{\f0 Courier New;}}\f0 Two\par})",
                       R"({\rtf1\trowd\cellx900\intbl Three\cell\row})",
                       R"({\rtf1{\header Acme\par}{\footer Page {\field{\*\fldinst PAGE}{\fldrslt 1}}\par}Four\par})",
                       R"({\rtf1\titlepg{\header All\par}{\headerf Top\par}{\footer End\par}{\footerf Over\par}Five\par})"});
    QTextDocument document;
    loadRichText(document, joined);
    // The footer with a page number is not shown, and under \titlepg the fifth text brings Top and
    // Over but not All and End.
    EXPECT_EQ(shown(document), "One Two Three Acme Four Top Five Over");
    EXPECT_EQ(looksOf(document, "Two").fontFamilies().toStringList(), QStringList("Courier New"));
    // Without a page size a document counts as one page, whatever breaks it has.
    document.setPageSize(QSizeF(600, 800));
    EXPECT_EQ(document.pageCount(), 5);
}

TEST(RichText, SurvivesDamage) {
    const QByteArray good = testFileContent("platform/files/resume.rtf");
    const QByteArray body = good.mid(good.indexOf("\\sectd"));
    const QByteArrayList parts{"{",          "}",         "\\cell",      "\\row",    "\\trowd",     "\\cellx5", "\\itap9",
                               "\\nestcell", "\\nestrow", "\\u-4 ",      "\\'",      "\\bin99999 ", "\\fs-1",   "\\li-99999999",
                               "\\clvmrg",   "\\uc9",     "{\\field",    "{\\*\\pn", "{\\shptxt ",  "{\\pict ", "\\intbl",
                               "\\pard",     "\\page",    "\xff\x00\xfe"};
    // A fixed seed makes the same damage on each run, so the round named in a failure can be found
    // again.
    QRandomGenerator random(7);
    for (int rounds = 0; rounds < 10000; ++rounds) {
        // Odd rounds cut the text off at random, even ones keep it whole.
        QByteArray bad = "{\\rtf1" + (rounds % 2 ? body.left(random.bounded(int(body.size()))) : body);
        for (int changes = random.bounded(1, 30); changes > 0; --changes) {
            // Positions begin at 6, behind {\rtf1, so the damaged text is still read as RTF; the
            // highest one is the very end.
            const int at = random.bounded(6, int(bad.size()) + 1);
            const QByteArray part = parts[random.bounded(int(parts.size()))];
            if (changes % 3 == 0)
                bad.remove(at, random.bounded(60));
            else
                bad.insert(at, part);
        }
        QTextDocument document;
        loadRichText(document, bad);
        const QByteArray again = toRtf(document);
        // What was shown once is stored in full.
        const auto letters = [](QString text) {
            // Blanks and marks of pictures may change when broken structure is stored in order,
            // but letters may not.
            return text.removeIf([](QChar c) { return c.isSpace() || c == QChar::ObjectReplacementCharacter; });
        };
        QTextDocument copy;
        loadRichText(copy, again);
        ASSERT_EQ(letters(copy.toPlainText()), letters(document.toPlainText())) << "round " << rounds;
        // The result doesn't matter here: merging just has to come to an end on broken input.
        mergeFields(bad, {{"x", "y"}});
    }
}

} // namespace
