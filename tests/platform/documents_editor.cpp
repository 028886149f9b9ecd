/*
 * Drives the rich text editor as a user would, with keys, tools and dialogs, and checks the
 * outcome as stored RTF, as a document or as text on printed pages. Tests load a text with
 * setContent, act on it through press or QTest and read it back with content. A modal dialog
 * blocks the call that opens it, so its answer is queued with a zero timer beforehand. The pages
 * are drawn to a PDF and read by pdftotext, which has to be installed for the printing tests.
 */
#include "platform/rich_text/editor.h"
#include "platform/rich_text/page_edit.h"
#include "platform/rich_text/rich_text.h"
#include "platform/rich_text/rich_text_output.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/print_server.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

#include <QAction>
#include <QApplication>
#include <QBuffer>
#include <QColorDialog>
#include <QComboBox>
#include <QDialog>
#include <QPageLayout>
#include <QPdfWriter>
#include <QPrintDialog>
#include <QPrinter>
#include <QProcess>
#include <QPushButton>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QTest>
#include <QTextBlock>
#include <QTextDocument>
#include <QTextEdit>
#include <QTextFrame>
#include <QTimer>

namespace {

// Triggers the first action whose text starts with tip, so a tip must not also begin the text of
// an earlier action. A tip that matches nothing is a failure, as a test could otherwise pass
// because nothing happened.
void press(QWidget& window, const QString& tip) {
    for (QAction* action : window.findChildren<QAction*>())
        if (action->text().startsWith(tip)) return action->trigger();
    ADD_FAILURE() << "no " << qPrintable(tip);
}

TEST(RichTextEditor, StoresWhatTheToolsDid) {
    RichTextEditor editor;
    editor.resize(900, 680);
    editor.show();
    editor.setContent(testFileContent("platform/files/resume.rtf"));
    // A new size lays the page out again. That must neither mark the text as changed nor leave a
    // step to undo.
    editor.resize(940, 680);
    EXPECT_FALSE(editor.isModified() || editor.page()->document()->isUndoAvailable());
    QTest::keyClicks(editor.page(), "x");
    for (const char* step : {"Undo", "Redo", "Undo"}) {
        press(editor, step);
        // The comparison with R is true for Redo only: the x is back after Redo and gone after
        // each Undo.
        EXPECT_EQ(editor.page()->document()->firstBlock().text().startsWith('x'), *step == 'R');
    }

    // A header takes its room from the top margin of the root frame, which is 64 without one. The
    // margin has to follow each load in both directions.
    editor.setContent("one\ntwo");
    EXPECT_EQ(editor.page()->document()->rootFrame()->frameFormat().topMargin(), 64) << "the last text's header is gone";
    editor.setContent(testFileContent("platform/files/resume.rtf"));
    EXPECT_GT(editor.page()->document()->rootFrame()->frameFormat().topMargin(), 64) << "and has its place again";
    editor.setContent("one\ntwo");
    editor.page()->selectAll();
    press(editor, "Bold");
    press(editor, "Numbers");
    // From here on nothing is selected. The text typed at the end must take over bold and the
    // list, and Centered reaches just the new third paragraph.
    editor.page()->moveCursor(QTextCursor::End);
    QTest::keyClicks(editor.page(), " more");
    QTest::keyClick(editor.page(), Qt::Key_Return);
    QTest::keyClicks(editor.page(), "three");
    press(editor, "Centered");
    EXPECT_TRUE(editor.isModified());

    // A fresh document loads what was stored, so the checks cover writing and reading, not the
    // state of the open page.
    QTextDocument stored;
    loadRichText(stored, editor.content());
    EXPECT_EQ(stored.toPlainText(), "one\ntwo more\nthree");
    const QTextCursor last = stored.find("three");
    EXPECT_EQ(last.charFormat().fontWeight(), QFont::Bold);
    EXPECT_EQ(last.blockFormat().alignment(), Qt::AlignHCenter);
    ASSERT_TRUE(last.currentList());
    // The same list, so the third paragraph goes on counting and doesn't begin a list of its own.
    EXPECT_EQ(stored.find("one").currentList(), last.currentList());
}

TEST(RichTextEditor, ChangesAllThatIsSelected) {
    // Tools used in turn on two selected paragraphs, and the RTF they must leave. \fs counts half
    // points, so 14 becomes \fs28 and 800 becomes \fs1600, while 0 and 801 are refused and leave
    // \fs20. A step of indent is \li360: two more and one less leave 360, and one less from none
    // stays at none.
    const std::pair<const char*, const char*> cases[] = {
        {"Italic", R"(\pard {\f0\fs20\i one}\par\pard {\f0\fs20\i two}\par)"},
        {"Underlined", R"(\pard {\f0\fs20\ul one}\par\pard {\f0\fs20\ul two}\par)"},
        {"Right", R"(\pard\qr {\f0\fs20 one}\par\pard\qr {\f0\fs20 two}\par)"},
        {"Justified", R"(\pard\qj {\f0\fs20 one}\par\pard\qj {\f0\fs20 two}\par)"},
        {"Justified, Left", R"(\pard {\f0\fs20 one}\par\pard {\f0\fs20 two}\par)"},
        {"Bullets",
         R"(\pard\li540\fi-360{\listtext \u8226 ?\tab}\ls1\ilvl0 {\f0\fs20 one}\par\pard\li540\fi-360{\listtext \u8226 ?\tab}\ls1\ilvl0 {\f0\fs20 two}\par)"},
        {"Bullets, Bullets", R"(\pard {\f0\fs20 one}\par\pard {\f0\fs20 two}\par)"},
        {"Bullets, Numbers",
         R"(\pard\li540\fi-360{\listtext 1.\tab}\ls1\ilvl0 {\f0\fs20 one}\par\pard\li540\fi-360{\listtext 2.\tab}\ls1\ilvl0 {\f0\fs20 two}\par)"},
        {"More indented", R"(\pard\li360 {\f0\fs20 one}\par\pard\li360 {\f0\fs20 two}\par)"},
        {"More indented, More indented, Less indented", R"(\pard\li360 {\f0\fs20 one}\par\pard\li360 {\f0\fs20 two}\par)"},
        {"Less indented", R"(\pard {\f0\fs20 one}\par\pard {\f0\fs20 two}\par)"},
        {"Bullets, Undo", R"(\pard {\f0\fs20 one}\par\pard {\f0\fs20 two}\par)"},
        {"Bold, Undo", R"(\pard {\f0\fs20 one}\par\pard {\f0\fs20 two}\par)"},
        {"14", R"(\pard {\f0\fs28 one}\par\pard {\f0\fs28 two}\par)"},
        {"0", R"(\pard {\f0\fs20 one}\par\pard {\f0\fs20 two}\par)"},
        {"800", R"(\pard {\f0\fs1600 one}\par\pard {\f0\fs1600 two}\par)"},
        {"801", R"(\pard {\f0\fs20 one}\par\pard {\f0\fs20 two}\par)"},
    };
    RichTextEditor editor;
    auto* size = dynamic_cast<QComboBox*>(editor.findChildren<QComboBox*>().last());
    for (const auto& [tools, stored] : cases) {
        editor.setContent("one\ntwo");
        editor.page()->selectAll();
        // A tool that begins with a digit is a size and goes to the size field, the last combo
        // box, as if picked there. The others are pressed by name.
        for (const QString& tool : QString(tools).split(", ")) tool[0].isDigit() ? Q_EMIT size->textActivated(tool) : press(editor, tool);
        const QByteArray rtf = editor.content();
        // Compares from the first \pard on, without the head before it, without line breaks, which
        // mean nothing in RTF, and without the brace that closes the text.
        EXPECT_EQ(rtf.mid(rtf.indexOf("\\pard")).replace('\n', "").chopped(1).toStdString(), stored) << tools;
    }
}

TEST(RichTextEditor, ColoursTextOnceAColourIsPicked) {
    RichTextEditor editor;
    editor.setContent("one");
    editor.page()->selectAll();
    for (const bool picks : {true, false}) {
        // Queued before press, which returns only once the picker is closed. In the second pass
        // red is chosen but rejected, so the green of the first pass must stay.
        QTimer::singleShot(0, [picks] {
            auto& picker = dynamic_cast<QColorDialog&>(*QApplication::activeModalWidget());
            picker.setCurrentColor(picks ? Qt::green : Qt::red);
            picks ? picker.accept() : picker.reject();
        });
        press(editor, "Text color");
        EXPECT_EQ(editor.page()->textColor(), QColor(Qt::green));
    }
}

TEST(RichTextEditor, ShowsHowTheTextLooksAndWhatItOffers) {
    RichTextEditor editor;
    const auto fields = editor.findChildren<QComboBox*>();
    // Font, size and the text of all checked actions in one line, so a tool that is wrongly on
    // shows up as well as one that is missing.
    const auto looks = [&] {
        QStringList on{fields[0]->currentText(), fields[1]->currentText()};
        for (const QAction* action : editor.findChildren<QAction*>())
            if (action->isChecked()) on += action->text();
        return on.join(", ").toStdString();
    };
    editor.setContent(R"({\rtf1{\fonttbl{\f0 Courier New;}}\f0\fs28\b\i\ul\qr One\par\plain\ql Two\par\qr Three\par})");
    EXPECT_EQ(looks(), "Courier New, 14, Bold, Italic, Underlined, Right");
    press(editor, "Centered");
    EXPECT_EQ(looks(), "Courier New, 14, Bold, Italic, Underlined, Centered");
    // The end lies in Three, which comes after \plain and is therefore back at 12 points without
    // bold, but aligned right. One line up is Two, aligned left.
    editor.page()->moveCursor(QTextCursor::End);
    EXPECT_EQ(looks(), "Arial, 12, Right");
    editor.page()->moveCursor(QTextCursor::Up);
    EXPECT_EQ(looks(), "Arial, 12, Left");
    // The field gets the focus first, as it would when a user picks a font, so that the check
    // below can tell whether the page took it back.
    fields[0]->setFocus();
    Q_EMIT fields[0]->textActivated("Georgia");
    EXPECT_EQ(looks(), "Georgia, 12, Left");
    EXPECT_EQ(editor.focusWidget(), editor.page()) << "to type on";
    // A text without content starts at 10 points, unlike the 12 that \plain gives.
    editor.setContent({});
    EXPECT_EQ(looks(), "Arial, 10, Left");
    // Bold and right alignment of the last text must not carry over into an empty one.
    editor.setContent(R"({\rtf1\b\qr One\par})");
    editor.setContent({});
    EXPECT_EQ(looks(), "Arial, 10, Left");
    Heard heard;
    // The page is empty by now, so the check is over at once and reports no changes.
    press(editor, "Check spelling");
    EXPECT_EQ(heard.texts, QStringList("Spell Check Complete\n\n0 words changed"));

    QStringList tips;
    for (const QAction* action : editor.findChildren<QAction*>())
        if (!action->icon().pixmap(16).isNull()) {
            tips += action->toolTip();
            const QString key = action->shortcut().toString(QKeySequence::NativeText);
            // A tip has to end with the shortcut its action really has. Undo and Redo are let off:
            // the search for do with a bracket matches the end of both names.
            EXPECT_TRUE(tips.last().endsWith('(' + key + ')') || tips.last().contains("do (")) << tips.last().toStdString();
        }
    EXPECT_EQ(tips.join('\n').toStdString(), R"(Bold (Ctrl+B)
Italic (Ctrl+I)
Underlined (Ctrl+U)
Text color (Ctrl+Shift+C)
Left (Ctrl+L)
Centered (Ctrl+E)
Right (Ctrl+R)
Justified (Ctrl+J)
Bullets (Ctrl+Shift+L)
Numbers (Ctrl+Shift+N)
Less indented (Ctrl+Shift+M)
More indented (Ctrl+M)
Undo (Ctrl+Z)
Redo (Ctrl+Y)
Check spelling (F7)
Print (Ctrl+P))");
}

TEST(RichTextEditor, ColoursWordsWithoutChangingTheText) {
    PageEdit page;
    page.setReadOnly(true);
    page.setContent("one\nForklift, C++ and forklift\n");
    // C++ ends in signs, so the end of a word can't be judged by letters alone. Here lift and o
    // occur only inside other words, none doesn't occur, and the empty word must match nothing.
    // That leaves one C++ and two of forklift in either case.
    page.highlight({"c++", "forklift", "none", "lift", "o", ""}, Qt::yellow);
    ASSERT_EQ(page.extraSelections().size(), 3) << "no parts of words";
    // The marks come in the order of the words asked for, not of the text, where Forklift stands
    // before C++.
    EXPECT_EQ(page.extraSelections()[0].cursor.selectedText(), "C++");
    // The first line and its break take four characters, so 4 is the start of the line with the
    // first match.
    EXPECT_EQ(page.textCursor().position(), 4) << "from where it is read";
    EXPECT_EQ(page.textCursor().block().text(), "Forklift, C++ and forklift");
    EXPECT_FALSE(page.document()->isModified());
    page.highlight({}, Qt::yellow);
    EXPECT_TRUE(page.extraSelections().isEmpty());
}

TEST(RichTextEditor, ATableIsReadOnANarrowPage) {
    PageEdit page;
    page.setReadOnly(true);
    page.resize(420, 300);
    page.show();
    page.setContent(R"({\rtf1 \trowd\cellx2600\cellx9300\pard\intbl 2025\cell Forklift Operator, Keystone Castings\cell\row})");
    // Makes sure that the table is too wide at first: its right edge at 9300 twips is about 6.5
    // inches, with 1440 to the inch. Otherwise the check after fitTables would prove nothing.
    EXPECT_GT(page.horizontalScrollBar()->maximum(), 0);
    page.fitTables();
    EXPECT_EQ(page.horizontalScrollBar()->maximum(), 0);
}

TEST(RichTextEditor, OnlyTheFirstParagraphBeginsThePage) {
    PageEdit page;
    page.setContent(R"({\rtf1 One\par\pagebb Two\par})");
    page.moveCursor(QTextCursor::End);
    // A new paragraph takes over the format of the one it is split from, here with the page break
    // before Two. The break must be taken off the new one, or it would begin a third page.
    QTest::keyClick(&page, Qt::Key_Return);
    EXPECT_EQ(page.document()->blockCount(), 3);
    // New paragraph and removed break have to be one step, so a single undo goes from 3 blocks
    // back to 2.
    QTest::keyClick(&page, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(page.document()->blockCount(), 2) << "with one step back";
    QTest::keyClick(&page, Qt::Key_Return);
    QTest::keyClicks(&page, "Three");
    EXPECT_EQ(page.document()->find("Two").blockFormat().pageBreakPolicy(), QTextFormat::PageBreak_AlwaysBefore);
    EXPECT_EQ(page.document()->find("Three").blockFormat().pageBreakPolicy(), QTextFormat::PageBreak_Auto);
    page.setContent(R"({\rtf1 One\par\pagebb Two\par})");
    page.setTextCursor(QTextCursor(page.document()->lastBlock()));
    // At the start of Two, this joins it to One. Undoing that has to bring back the page break
    // along with the paragraph.
    QTest::keyClick(&page, Qt::Key_Backspace);
    EXPECT_EQ(page.toPlainText(), "OneTwo");
    QTest::keyClick(&page, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(page.document()->find("Two").blockFormat().pageBreakPolicy(), QTextFormat::PageBreak_AlwaysBefore) << "as it was";
}

TEST(RichTextEditor, GivesBackOnlyWhatWasSaved) {
    // Notes the questions as Heard does and gives the prepared answers in turn, then No. An
    // unexpected question doesn't block the test but makes the list of texts too long for the last
    // check.
    struct : Heard {
        QList<Answer> answers;
        Answer ask(const Question& question) override {
            Heard::ask(question);
            EXPECT_EQ(question.buttons, QList({Answer::Yes, Answer::No, Answer::Cancel}));
            return answers.isEmpty() ? Answer::No : answers.takeFirst();
        }
    } user;
    // What is typed, the way out of the window, the answers to its question, and the text given
    // back. Saving asks nothing, and neither does Cancel when nothing was typed.
    const struct {
        const char *typed, *way;
        QList<Answer> answers;
        const char* stored; // nothing when the window gave nothing back
    } cases[] = {{"very ", "&Save and Exit", {}, "very old"},
                 {"very ", "Ctrl+S", {}, "very old"},
                 {"very ", "F9", {}, "very old"},
                 {"", "Cancel", {}, nullptr},
                 {"very ", "Cancel", {Answer::No}, nullptr},
                 {"very ", "Cancel", {Answer::Yes}, "very old"},
                 {"very ", "Cancel", {Answer::Cancel, Answer::No}, nullptr}};
    for (const auto& [typed, way, answers, stored] : cases) {
        QByteArray content = "{\\rtf1 old\\par}";
        user.answers = answers;
        user.texts.clear();
        QTimer::singleShot(0, [&, typed = typed, way = QString(way)] {
            QWidget* const window = QApplication::activeModalWidget();
            ASSERT_TRUE(window);
            EXPECT_EQ(window->windowTitle(), "Edit Resume");
            // Shortcuts such as Ctrl+S reach only the active window.
            QApplication::setActiveWindow(window);
            QTest::keyClicks(window->focusWidget(), typed);
            // Return in the size field must set the size and not press a button of the window. It
            // is left out when nothing is typed, as a size might count as a change and bring up
            // the question.
            if (*typed) QTest::keyClick(window->findChildren<QComboBox*>().last(), Qt::Key_Return);
            EXPECT_TRUE(window->isVisible()) << "that only takes a size";
            // Two tries, because the answer Cancel keeps the window open. The second try then gets
            // the answer No and closes it.
            for (int press = 0; press < 2 && window->isVisible(); ++press) {
                for (auto* b : window->findChildren<QPushButton*>())
                    if (b->text() == way) b->click();
                // Ctrl+S and F9 are keys and shorter than seven letters. Cancel is as short but a
                // button, so it is named as an exception.
                if (way.size() < 7 && way != "Cancel") QTest::keySequence(window, QKeySequence(way));
            }
            // If the way out did nothing, this ends the window, so that editRichText returns and
            // the checks fail instead of waiting for ever.
            window->close();
        });
        // It returns true only if something was saved; otherwise content must still hold the old
        // text.
        EXPECT_EQ(editRichText(nullptr, "Edit Resume", "Resume", content), stored != nullptr) << way;
        EXPECT_EQ(plainText(content), stored ? stored : "old") << way;
        // One question for each answer prepared, so a missing question is noticed, too.
        EXPECT_EQ(user.texts, QStringList(answers.size(), "Changes have not been saved.\r\rWould you like to save these changes?"));
    }
}

TEST(RichTextEditor, PrintsWhereTheUserWants) {
    // A refused job has to be reported with the printer's name, while one that is taken passes
    // without a message.
    for (const auto jobs : {PrintServer::Refused, PrintServer::Taken}) {
        const PrintServer server("Desk", jobs);
        const Heard heard;
        RichTextEditor editor;
        editor.setPrintName("Letter to Bob");
        // 15840 by 12240 twips are 11 by 8.5 inches, wider than high, so the dialog must start
        // with landscape.
        editor.setContent(R"({\rtf1\paperw15840\paperh12240 Dear Bob\par})");
        QTimer::singleShot(0, [] {
            auto& dialog = dynamic_cast<QPrintDialog&>(*QApplication::activeModalWidget());
            EXPECT_EQ(dialog.printer()->docName(), "Letter to Bob");
            EXPECT_EQ(dialog.printer()->pageLayout().orientation(), QPageLayout::Landscape);
            dialog.accept();
        });
        press(editor, "Print");
        EXPECT_EQ(heard.texts.join(u'|'), jobs == PrintServer::Taken ? "" : "The printer \"Desk\" could not print this document.");
    }
}

// The pages as another program reads them.
QStringList printed(const QTextDocument& document) {
    QTemporaryDir folder;
    const QString file = folder.filePath("r.pdf");
    {
        // The writer lives in a block of its own because the PDF is complete only once it is gone,
        // and pdftotext must not read it before.
        QPdfWriter writer(file);
        // Size and margins come from the document and have to be set before the first page is
        // painted.
        writer.setPageLayout(paperOf(document));
        EXPECT_TRUE(paintRichText(document, writer));
    }
    // Keeps a copy to look at if SHOTS names a folder. QFile::copy doesn't overwrite, so an
    // earlier text.pdf there stays.
    if (const QString shots = qEnvironmentVariable("SHOTS"); !shots.isEmpty()) QFile::copy(file, shots + "/text.pdf");
    QProcess reader;
    reader.start("pdftotext", {"-layout", file, "-"});
    EXPECT_TRUE(reader.waitForFinished());
    QStringList pages = QString::fromUtf8(reader.readAllStandardOutput()).split('\f'); // empty ones, too
    // A form feed ends each page, the last one included, so the split leaves one empty piece too
    // many.
    pages.removeLast();
    return pages;
}

TEST(RichTextEditor, PrintsOnPages) {
    QTextDocument document;
    loadRichText(document, testFileContent("platform/files/resume.rtf"));
    const QStringList pages = printed(document);
    // Stops here on a wrong count, as the lines below reach for the second page.
    ASSERT_EQ(pages.size(), 2);
    EXPECT_TRUE(pages[0].contains("Spring College, both"));
    EXPECT_TRUE(pages[1].contains("Second page"));
    for (const QString& page : pages) EXPECT_TRUE(page.trimmed().startsWith("Zoë Łukasik, 555-0142")) << qPrintable(page);
}

// A letterhead with its logo on the first page, the number on all of them, also after storing the text anew.
TEST(RichTextEditor, PrintsHeadersAndFootersOnEachPage) {
    // \titlepg gives the first page its own header and footer. The fields hold 9 as their last
    // known result, and no page may show it. Page numbers come in three spellings: PAGE, NUMPAGES
    // in a group of its own, and \chpgn.
    QByteArray rtf =
        R"({\rtf1\titlepg{\headerf\fs60 Acme Agency\par {\pict\pngblip\picwgoal1440\pichgoal2880 LOGO}\par}
{\header Acme, continued\par}{\footer Page {\field{\*\fldinst PAGE}{\fldrslt 9}} of {\field{\*\fldinst {NUMPAGES}}{\fldrslt 9}}\par}
{\footerf\chpgn\par}First\par\page Second\par\page Third\par})";
    // 48 by 96 pixels have the proportions of the size asked for in the text, 1440 by 2880 twips
    // or 1 by 2 inches.
    QImage logo(48, 96, QImage::Format_RGB32);
    logo.fill(Qt::darkBlue);
    QBuffer png;
    logo.save(&png, "PNG");
    rtf.replace("LOGO", png.data().toHex());
    // The second pass loads what toRtf wrote in the first, so whatever storing loses fails the
    // same checks.
    for (int pass = 0; pass < 2; ++pass) {
        QTextDocument document;
        loadRichText(document, rtf);
        EXPECT_EQ(document.toPlainText(), "First\nSecond\nThird");
        const QStringList pages = printed(document);
        ASSERT_EQ(pages.size(), 3);
        EXPECT_EQ(pages[0].simplified(), "Acme Agency First 1");
        EXPECT_EQ(pages[1].simplified(), "Acme, continued Second Page 2 of 3");
        EXPECT_EQ(pages[2].simplified(), "Acme, continued Third Page 3 of 3");
        rtf = toRtf(document);
        // The picture has to be stored with the very bytes it came with, not encoded anew.
        EXPECT_TRUE(rtf.contains(png.data().toHex()));
    }
    const auto first = [](const QByteArray& text) {
        QTextDocument document;
        loadRichText(document, text);
        return printed(document)[0].simplified().toStdString();
    };
    // The text here is the one toRtf wrote. Without \titlepg, the header and footer meant for the
    // first page are still in it but must not be used.
    EXPECT_EQ(first(rtf.replace("\\titlepg", "")), "Acme, continued First Page 1 of 3") << "which then is like the others";
    // With \titlepg and no \headerf, the first page has no header at all; the general one must not
    // fill the gap.
    EXPECT_EQ(first(R"({\rtf1\titlepg{\header Top\par}{\footerf Dated\par}First\par})"), "First Dated");
}

} // namespace
