/*
 * Checks how documents are converted between formats, how files of many kinds are read as text or
 * RTF, and how a document is handed to an outside program and taken back. The tests share a
 * fixture whose temporary folder serves as the program's forced path and holds most of the input.
 * Some tests convert with the LibreOffice found on the PATH. Others put a shell script called
 * soffice or pdftohtml in front of it, so that crashes, exit codes and edits can be played. In the
 * session tests the order is start, wait, then a look at what changed.
 */
#include "core/paths.h"
#include "platform/office/document_session.h"
#include "platform/office/office.h"
#include "platform/office/pdf_text.h"
#include "platform/rich_text/rich_text.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/played_service.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTest>
#include <QTextCursor>
#include <QTextDocument>
#include <QTimer>

namespace {

// The user's folder and the programs on the path, for one test.
class Office : public testing::Test {
protected:
    Office() { SetForcedPath(folder.path()); }
    ~Office() override {
        SetForcedPath({});
        // The environment belongs to the whole process. A PATH that still named the deleted folder
        // would reach the tests that follow.
        qputenv("PATH", path);
    }
    // A program that stands in for the person who edits.
    void putEditor(const QByteArray& script) {
        // The empty loop walks over all arguments and leaves the last one in $file, so the script
        // behind it can name the document whatever options come first.
        writeProgram(folder.filePath("soffice"), "for file; do :; done\n" + script);
        // The folder comes first so that the script wins over an installed soffice, while sleep,
        // touch or grep are still found behind it. The saved PATH is used, not the current one, so
        // repeated calls don't pile up folders.
        qputenv("PATH", folder.path().toUtf8() + ':' + path);
    }
    QTemporaryDir folder;
    // Read while the members are initialized, before a test can change the variable.
    const QByteArray path = qgetenv("PATH");
};

TEST_F(Office, ConvertsCopies) {
    const Conversion made = convertDocument(testFile("platform/files/resume.rtf"), "docx");
    ASSERT_TRUE(made) << qPrintable(made.error);
    // Blanks, quotes, accents and an ending in capitals all have to survive the way to the
    // converter.
    const QString name = folder.filePath("Zoë's \"new\" résumé.DOCX");
    writeFile(name, made.content);
    // Listed with hidden files, because LibreOffice puts hidden lock files beside a document that
    // it opens in place. The same list afterwards shows that neither a lock nor a result was left
    // here.
    const QStringList before = QDir(folder.path()).entryList(QDir::Files | QDir::Hidden);
    const Conversion text = readRichTextFile(name);
    ASSERT_TRUE(text) << qPrintable(text.error);
    EXPECT_TRUE(isRtf(text.content));
    EXPECT_TRUE(plainText(text.content).contains("Ten years of warehouse and office work — Привет, 日本語, 😀"));
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden), before);

    // The name still ends in .DOCX, but the content is a web page. It must be read for what it
    // holds.
    writeFile(name, "<!DOCTYPE html>\n<html><body><h1>Zo\xc3\xab</h1><img src=/etc/logo.png><p>Ten <b>years</b></body></html>");
    const QByteArray page = readRichTextFile(name).content;
    EXPECT_TRUE(isRtf(page));
    EXPECT_EQ(plainText(page).simplified(), "Zoë Ten years");
    QTextDocument read;
    loadRichText(read, page);
    // The heading has to stay larger than the text below it, not just keep its words.
    EXPECT_GT(read.find("Zoë").charFormat().fontPointSize(), read.find("years").charFormat().fontPointSize());
}

TEST_F(Office, FetchesNothingThatADocumentLinksTo) {
    const PlayedService sender({});
    // The profile already exists with an empty set of settings, so the refusal has to work there
    // too and not only in a new profile.
    const QString old = GetReadWritePathUser() + "office/1/user/registrymodifications.xcu"; // made before it was refused
    QDir().mkpath(QFileInfo(old).path());
    writeFile(old, "<?xml version=\"1.0\"?><oor:items xmlns:oor=\"http://openoffice.org/2001/registry\"/>");
    const QString left = QFileInfo(old).path() + "/backup/resume.rtf"; // when it was ended once
    QDir().mkpath(QFileInfo(left).path());
    writeFile(left, "Ann");
    // A flat OpenDocument file whose picture lies on the played service. Loading the picture would
    // open a connection there.
    writeFile(folder.filePath("resume.fodt"),
              R"(<?xml version="1.0"?><office:document xmlns:office="urn:oasis:names:tc:opendocument:xmlns:office:1.0"
              xmlns:t="urn:oasis:names:tc:opendocument:xmlns:text:1.0" xmlns:d="urn:oasis:names:tc:opendocument:xmlns:drawing:1.0"
              xmlns:x="http://www.w3.org/1999/xlink" office:mimetype="application/vnd.oasis.opendocument.text"><office:body>
              <office:text><t:p>Ann<d:frame><d:image x:href=")" +
                  sender.address("/seen.png").toUtf8() + R"("/></d:frame></t:p></office:text></office:body></office:document>)");
    EXPECT_EQ(plainText(convertDocument(folder.filePath("resume.fodt"), "rtf").content).simplified(), "Ann");
    // A web page under the name of a Word file, this time with a linked style sheet. Only the end
    // of its text is compared below, so a byte order mark in front doesn't matter.
    writeFile(folder.filePath("page.doc"),
              "<html><head><link rel='stylesheet' href='" + sender.address("/seen.css").toUtf8() + "'></head>Bo</html>");
    EXPECT_TRUE(convertDocument(folder.filePath("page.doc"), "txt").content.trimmed().endsWith("Bo"));
    // Counted after both conversions, so it covers the picture as well as the style sheet.
    EXPECT_EQ(sender.connections(), 0);
    EXPECT_FALSE(QFile::exists(left));
}

TEST_F(Office, ReadsManyFilesAtOnce) {
    const QByteArray resume = testFileContent("platform/files/resume.rtf");
    // Each answer stands at the place of its file, and the missing second file must not spoil the
    // first.
    const auto made = convertDocuments({testFile("platform/files/resume.rtf"), "/nowhere.doc"}, "pdf");
    ASSERT_TRUE(made[0]);
    EXPECT_FALSE(made[1]);
    writeFile(folder.filePath("a.doc"), made[0].content); // what it is called doesn't count
    writeFile(folder.filePath("b.docx"), convertDocument(testFile("platform/files/resume.rtf"), "docx").content);
    // The length is given because the bytes hold a zero, where a plain C string would end.
    writeFile(folder.filePath("c.txt"), QByteArray("\xFF\xD8\xFF\xE0\0\x10JFIF", 10));
    // The signature of a ZIP archive, which a DOCX is, with no archive behind it.
    writeFile(folder.filePath("d.docx"), "PK\x03\x04 and nothing more");
    // These must come back byte for byte. Some hold angle brackets without being a web page, some
    // hold zeros or bytes that aren't UTF-8, and the last one is RTF already.
    const QByteArray read[] = {"Ten years",        "<3 welding", "<p>", "wrote <html>", "\xFF\xFE\x97\x8F", QByteArray("T\0e\0n\0", 6),
                               "{\\rtf1 Ten\\par}"};
    QStringList files;
    for (const char* name : {"a.doc", "b.docx", "c.txt", "d.docx"}) files += folder.filePath(name);
    for (const QByteArray& text : read) {
        // Four files are in the list already, so these are called 4.txt to 10.txt and each number
        // is also the place in the list.
        files += folder.filePath(QString("%1.txt").arg(files.size()));
        // The RTF gets three zero bytes at its end. The comparison below is with the text without
        // them, so reading has to drop them.
        writeFile(files.last(), text.startsWith('{') ? text + QByteArray(3, '\0') : text);
    }
    const auto texts = readRichTextFiles(files);
    for (int i : {0, 1}) {
        ASSERT_TRUE(texts[i]) << i << qPrintable(texts[i].error);
        EXPECT_TRUE(plainText(texts[i].content).contains("Ten years of warehouse and office work")) << i;
    }
    EXPECT_EQ(texts[2].error, "\"c.txt\" isn't a text.");
    EXPECT_TRUE(texts[3].error.contains("d.docx"));
    // The first four answers belong to the files above, hence i + 4.
    for (size_t i = 0; i < std::size(read); ++i) EXPECT_EQ(texts[i + 4].content, read[i]) << i;
    // The escaped brace \} doesn't close a group. Counting it as an end would close the groups one
    // brace too early and leave the last brace in the text. With two such pictures, about 12 MB
    // have to go and only "Ten years" stays.
    const QByteArray twice = "{\\nonshppict{\\pict \\}" + QByteArray(6'000'000, 'a') + "}}"; // a picture for very old programs
    writeFile(folder.filePath("photos.rtf"), "{\\rtf1 Ten " + twice + "years" + twice + "\\par}");
    EXPECT_EQ(readRichTextFile(folder.filePath("photos.rtf")).content, "{\\rtf1 Ten years\\par}");
}

TEST_F(Office, KeepsHeadingsAndListsOfAPdf) {
    QTextDocument page;
    // The first list item has about 150 characters, too many for one line, so the PDF holds it in
    // pieces. The bullet before "Typed" is a plain character and not a list of the document.
    page.setHtml("<h1>Ann &amp; Co</h1><p><b>Skills</b></p><ul><li>Welding of " + QString("thick and thin ").repeated(9) +
                 "sheets</li><li>Filing</li></ul><p>217-555-0142<br>ann@example.com</p><p>• Typed<br>Driver</p>");
    writeFile(folder.filePath("ann.rtf"), toRtf(page));
    writeFile(folder.filePath("ann.pdf"), convertDocument(folder.filePath("ann.rtf"), "pdf").content);
    QTextDocument read;
    loadRichText(read, readRichTextFile(folder.filePath("ann.pdf")).content);
    // The eight are the heading, "Skills", two list items, the number, the address, "Typed" and
    // "Driver". Lines parted by a break count as blocks of their own.
    EXPECT_EQ(read.blockCount(), 8) << qPrintable(read.toPlainText()); // the long line is one again
    EXPECT_GT(read.find("Ann & Co").charFormat().fontPointSize(), read.find("Skills").charFormat().fontPointSize());
    EXPECT_GT(read.find("Skills").charFormat().fontWeight(), read.find("Welding").charFormat().fontWeight());
    EXPECT_TRUE(read.find("sheets").currentList() && read.find("Filing").currentList() && !read.find("217").currentList());
    // A typed bullet becomes a list item too, but the line below it must not be drawn into the
    // list.
    EXPECT_TRUE(read.find("Typed").currentList() && !read.find("Driver").currentList());
}

// A PDF knows no words and paragraphs, only pieces of lines: from above, from the left, width, height and what is written.
TEST_F(Office, PutsThePiecesOfAPdfTogether) {
    // Prints the file it is given, so a test can write the XML straight into the "PDF". The exit
    // code is that of the last line: the ! turns a found "damaged" into 1 and anything else into
    // 0.
    writeProgram(folder.filePath("pdftohtml"), "for file; do :; done\ncat \"$file\"\n! grep -q damaged \"$file\"\n");
    qputenv("PATH", folder.path().toUtf8() + ':' + path);
    struct Piece {
        int top, left, width, height;
        const char* text;
    };
    // The gap between pieces decides what parts them. "Wel" ends at 50 + 40 = 90, where "der"
    // begins, so they are one word. "der" ends at 120 and "since" begins at 123, which gives a
    // space, although it lies one lower. From 90 to 200 the gap is a column and gives a tab. A
    // space already written at the end of a piece isn't doubled.
    const std::pair<QList<Piece>, const char*> pages[] = {
        {{{100, 50, 40, 12, "Name"}, {100, 200, 30, 12, "Ann"}}, "Name\tAnn"},
        {{{100, 50, 40, 12, "Wel"}, {100, 90, 30, 12, "der"}, {101, 123, 30, 12, "since"}}, "Welder since"},
        {{{100, 50, 40, 12, "Name "}, {100, 95, 30, 12, "Ann"}}, "Name Ann"},
        {{{100, 50, 40, 12, "Name "}, {100, 200, 30, 12, "Ann"}}, "Name \tAnn"},
        {{{100, 50, 40, 12, "2015"}, {100, 200, 300, 12, "Driver"}, {114, 200, 90, 12, "Vantage"}}, "2015\tDriver\nVantage"},
        {{{100, 50, 90, 12, "• Typing"}, {114, 50, 90, 12, "• Filing"}}, "• Typing\n• Filing"},
        {{{100, 50, 90, 12, "O\uFB03ce &amp; \uF0A7 &lt;b&gt;&#34;x&quot;&#160;1"}}, "Office & • <b>\"x\" 1"},
        {{{100, 50, 40, 12, "One"}, {950, 300, 10, 12, "1"}}, "One"},
        {{{100, 50, 40, 12, "One"}, {950, 300, 10, 12, "2"}}, "One\n2"},
        {{{100, 50, 400, 12, "Welded thick and thin sheets of steel"}, {114, 50, 90, 12, "plate and pipe"}},
         "Welded thick and thin sheets of steel plate and pipe"},
        {{{100, 50, 400, 12, "Welded thick and thin sheets of steel"}, {114, 50, 90, 12, "Plate and pipe"}},
         "Welded thick and thin sheets of steel\nPlate and pipe"},
        {{{100, 50, 400, 12, "Welded thick and thin sheets of"}, {114, 50, 90, 12, "Steel"}}, "Welded thick and thin sheets of Steel"},
        {{{100, 50, 400, 12, "Welded thick and thin sheets of"}, {134, 50, 90, 12, "steel"}}, "Welded thick and thin sheets of\nsteel"},
        {{{100, 50, 400, 12, "Welded thick and thin sheets of"}, {114, 90, 90, 12, "steel"}}, "Welded thick and thin sheets of\nsteel"},
        {{{80, 50, 600, 12, "The whole width of this page"},
          {100, 50, 200, 12, "He left us in the spring"},
          {114, 50, 90, 12, "and came back"}},
         "The whole width of this page\nHe left us in the spring\nand came back"},
        {{{100, 50, 5, 12, "•"}, {100, 70, 300, 12, "Typing"}, {114, 70, 90, 12, "Letters"}, {128, 50, 90, 12, "More"}},
         "• Typing Letters\nMore"}};
    // A full line goes on in the next if that begins small, or if it ends in a word like "of",
    // even before "Steel". More distance (134 instead of 114) or another left edge (90 instead of
    // 50) keeps them apart. So does a line of 200 on a page whose text is 600 wide: it ended early
    // on purpose. Behind a bullet, the text at 70 goes on at 70, and the line back at 50 is a new
    // one.
    for (const auto& [pieces, text] : pages) {
        // The page is number 1 and 1000 high. A lone "1" at 950 is therefore its page number and
        // is left out, while a "2" at the same place stays.
        QString xml = "<page number=\"1\" position=\"absolute\" top=\"0\" left=\"0\" height=\"1000\" width=\"800\">\n"
                      "<fontspec id=\"0\" size=\"17\" family=\"Times\" color=\"#ff0000\"/>\n";
        for (const Piece& piece : pieces)
            xml += QString("<text top=\"%1\" left=\"%2\" width=\"%3\" height=\"%4\" font=\"0\">%5</text>\n")
                       .arg(piece.top)
                       .arg(piece.left)
                       .arg(piece.width)
                       .arg(piece.height)
                       .arg(QString::fromUtf8(piece.text));
        writeFile(folder.filePath("page.pdf"), xml.toUtf8());
        EXPECT_EQ(plainText(pdfText(folder.filePath("page.pdf"))).toStdString(), text);
    }
    // The script now ends with 1, and pdfText has to throw instead of giving back what was
    // printed.
    writeFile(folder.filePath("page.pdf"), "damaged");
    EXPECT_THROW(pdfText(folder.filePath("page.pdf")), std::runtime_error);
}

TEST_F(Office, NoticesWordsThatGetLostWithTheirCondition) {
    writeFile(folder.filePath("a.fodt"),
              R"(<?xml version="1.0"?><office:document xmlns:office="urn:oasis:names:tc:opendocument:xmlns:office:1.0"
              xmlns:ooow="http://openoffice.org/2004/writer"
              xmlns:t="urn:oasis:names:tc:opendocument:xmlns:text:1.0" office:mimetype="application/vnd.oasis.opendocument.text">
              <office:body><office:text><t:p>Dear <t:conditional-text t:condition="ooow:x EQ 1" t:string-value-if-true="Mr."
              t:string-value-if-false="Ms.">Mr.</t:conditional-text></t:p></office:text></office:body></office:document>)");
    writeFile(folder.filePath("a.docx"), convertDocument(folder.filePath("a.fodt"), "docx").content);
    // Formatting and blanks stand before the IF, so the instruction has to be found behind them.
    writeFile(folder.filePath("a.rtf"), R"({\rtf1 {\field{\*\fldinst {\lang1033  IF x = 1 "Mr." "Ms." }}{\fldrslt Mr.}}})");
    // In the binary format a field lies between the characters 13 and 15 (hex), and 14 parts its
    // instruction from the result.
    writeFile(folder.filePath("a.doc"), "\xD0\xCF\x11\xE0 Dear \x13 IF x = 1 \"Mr.\" \"Ms.\" \x14Mr.\x15");
    // The counterexample: IF stands in the plain text and in the result of a merge field, but not
    // in an instruction, so nothing is chosen.
    writeFile(folder.filePath("b.rtf"), R"({\rtf1 IF {\field{\*\fldinst MERGEFIELD EmployeeFirstName}{\fldrslt IF x}}})");
    for (const char* name : {"a.docx", "a.rtf", "a.doc"}) EXPECT_TRUE(choosesItsWords(folder.filePath(name))) << name;
    EXPECT_FALSE(choosesItsWords(folder.filePath("b.rtf")));
    EXPECT_FALSE(choosesItsWords(testFile("platform/files/resume.rtf")));
}

TEST_F(Office, GoesOnBehindAFileThatEndsIt) {
    QStringList files;
    for (const char* text : {"bad", "{Ann}", "bad", "bad", "{Bo}"}) {
        files.append(folder.filePath(QString("%1.doc").arg(files.size())));
        writeFile(files.last(), text);
    }
    // The argument ending in /made is the folder for the results and has to come before the
    // documents. A bad document leaves half a file there and ends the program, so those behind it
    // aren't reached in that run.
    putEditor("for file; do case \"$file\" in\n*/made) made=$file; mkdir -p \"$made\";;\n"
              "*.doc) grep -q bad \"$file\" && printf '{half' > \"$made/$(basename \"$file\" .doc).rtf\" && exit 1; cp \"$file\" "
              "\"$made/$(basename \"$file\" .doc).rtf\";;\nesac; done");
    QByteArrayList made;
    for (const Conversion& one : convertDocuments(files, "rtf")) made.append(one ? one.content : "-");
    // "-" is a failed conversion. The half file must not count as a result, and {Ann} and {Bo}
    // must come out although a document before them ended the program.
    EXPECT_EQ(made.join(' '), "- {Ann} - - {Bo}");
}

TEST_F(Office, SaysWhatWentWrong) {
    EXPECT_TRUE(convertDocument("/nowhere.doc", "rtf").error.contains("can't be read"));
    writeFile(folder.filePath("bad.docx"), "PK\x03\x04 and nothing more");
    EXPECT_TRUE(readRichTextFile(folder.filePath("bad.docx")).error.contains("bad.docx"));
    qputenv("PATH", "/nowhere");
    EXPECT_FALSE(officeInstalled());
    EXPECT_TRUE(readRichTextFile(folder.filePath("bad.docx")).error.contains("this workstation doesn't have it"));
    // Conversions give their error back in the result, but sessions tell it to the user, so the
    // messages are gathered from here on.
    Heard heard;
    EXPECT_FALSE(DocumentSession("x", "x.rtf").start());
    // The program is found and may be executed, but its interpreter doesn't exist, so only the
    // start itself fails.
    writeFile(folder.filePath("soffice"), "#!/none/at/all\n");
    QFile::setPermissions(folder.filePath("soffice"), QFile::ReadOwner | QFile::ExeOwner);
    // Without the old PATH behind it, no installed LibreOffice can step in.
    qputenv("PATH", folder.path().toUtf8());
    EXPECT_FALSE(DocumentSession("x", "x.rtf").start());
    const QByteArray temporary = qgetenv("TMPDIR");
    qputenv("TMPDIR", "/proc"); // where nobody can write
    EXPECT_FALSE(DocumentSession("x", "x.rtf").start());
    // A null value means that the variable wasn't set at all, which is not the same as set to
    // nothing.
    temporary.isNull() ? qunsetenv("TMPDIR") : qputenv("TMPDIR", temporary);
    // One message for each of the three failed starts. soffice is still broken at the third, so
    // the failed copy has to end that one before the program is tried.
    for (const char* text : {"this workstation doesn't have it", "LibreOffice could not be started", "The document can't be copied to"})
        EXPECT_EQ(heard.texts.filter(text).size(), 1) << text;
}

TEST_F(Office, GivesBackWhatWasEditedOutside) {
    struct Case {
        const char* script;
        bool changed;
        QByteArray content;
    };
    // The content decides, not the time of the file or the exit code: touch changes nothing, and
    // text written before exit 3 still counts. A deleted file gives empty content but is no
    // change.
    const Case cases[] = {{"sleep 0.1; printf new > \"$file\"", true, "new"},
                          {"sleep 0.1; touch \"$file\"", false, "old"},
                          {"sleep 0.1; rm \"$file\"", false, ""},
                          {"exit 3", false, "old"},
                          {"printf new > \"$file\"; exit 3", true, "new"}};
    const Heard heard;
    for (const Case& c : cases) {
        putEditor(c.script);
        // The name brings folders that lead upwards, and the session has to start all the same.
        DocumentSession session("old", "../../etc/00000012.rtf");
        ASSERT_TRUE(session.start());
        EXPECT_TRUE(session.isOpen());
        session.wait();
        EXPECT_FALSE(session.isOpen());
        EXPECT_EQ(session.hasChanged(), c.changed);
        EXPECT_EQ(session.content(), c.content);
    }
    // Of the five cases only the fourth is told: an error with nothing changed. The fifth ends
    // with 3 too, but its new text was kept.
    EXPECT_EQ(heard.texts, QStringList("LibreOffice ended with an error. The document has not been changed."));
}

TEST_F(Office, OpensAllKindsOfDocuments) {
    // ${file##*.} cuts all up to the last dot, so "letter.docx" leaves "docx" in the list. The
    // ending must reach the program unchanged, capitals included.
    putEditor("printf '%s ' \"${file##*.}\" >> " + folder.path().toUtf8() + "/seen");
    const QStringList known{"rtf", "doc",  "docx", "dot", "dotx", "odt",  "ott", "txt",
                            "xls", "xlsx", "ods",  "csv", "ppt",  "pptx", "odp", "DOC"};
    for (const QString& ending : known) {
        DocumentSession session("old", "letter." + ending);
        EXPECT_TRUE(session.start()) << ending.toStdString();
        // Each program must have ended before the next starts, or the endings could arrive in
        // another order.
        session.wait();
    }
    QFile seen(folder.filePath("seen"));
    ASSERT_TRUE(seen.open(QIODevice::ReadOnly));
    EXPECT_EQ(seen.readAll().trimmed(), known.join(' ').toUtf8());
}

TEST_F(Office, LetsNobodyChangeWhatIsOnlyRead) {
    putEditor("stat -c %A \"$file\" >> " + folder.path().toUtf8() + "/seen");
    for (const bool toRead : {true, false}) {
        DocumentSession session("old", "letter.rtf");
        EXPECT_TRUE(session.start(toRead));
        session.wait();
    }
    QFile seen(folder.filePath("seen"));
    ASSERT_TRUE(seen.open(QIODevice::ReadOnly));
    // The first line comes from the session that is only read and shows no right to write for the
    // owner, the second shows one.
    EXPECT_TRUE(QRegularExpression("^-r-.*\n-rw").match(seen.readAll()).hasMatch());
}

TEST_F(Office, CanBeReleasedWhileTheProgramRuns) {
    // The program writes a second after its start, long after the release, and then needs the
    // place of its copy once more.
    putEditor("sleep 1; printf late > \"$file\"; cp \"$file\" " + folder.path().toUtf8() + "/seen");
    auto session = std::make_unique<DocumentSession>("old", "a.rtf");
    ASSERT_TRUE(session->start());
    // The timer fires within wait, which has to return although the program still runs.
    QTimer::singleShot(50, session.get(), &DocumentSession::release);
    session->wait();
    EXPECT_FALSE(session->hasChanged());
    // Destroyed before the script is done. The file "seen" appears only if the folder of the copy
    // outlives the session.
    session.reset();
    EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(folder.filePath("seen")); }, 30000)) << "its copy was taken away";
}

} // namespace
