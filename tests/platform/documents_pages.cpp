#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "platform/pages/page_preview.h"
#include "platform/printer.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/own_programs.h"
#include "support/print_server.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QDialog>
#include <QLibrary>
#include <QPainter>
#include <QPrinter>
#include <QPrinterInfo>
#include <QProcess>
#include <QRegularExpression>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QWheelEvent>

namespace {

// "-layout" keeps the columns apart with blanks, and "-" sends the text to the standard output.
// pdftotext puts a form feed behind each page, on which a caller can split.
QString textOfPdf(const QString& file) {
    QProcess reader;
    reader.start("pdftotext", {"-layout", file, "-"});
    EXPECT_TRUE(reader.waitForFinished());
    return QString::fromUtf8(reader.readAllStandardOutput());
}

// Doesn't call end, so a caller can look at the document while it is still open or end it before
// the output.
void drawDossier(PageDocument& document, int pages) {
    document.begin();
    for (int page = 1; page <= pages; ++page) {
        // begin has opened the first page already. A newPage there would leave an empty one in
        // front.
        if (page > 1) document.newPage();
        QFont title = fontForPaper("Arial", 16);
        title.setBold(true);
        document.setFont(title);
        document.drawText(60, 33, "Employee Master Dossier Report");
        document.setFont(fontForPaper("Courier New", 8));
        // The height depends on the font, so the font is set first. With rows about 32 high, 77
        // fit between 120 and 2600, clear of the line at 2693.
        for (int y = 120; y + document.textHeight() < 2600; y += document.textHeight())
            document.drawText(60, y, "Description          Contact Name         Profit Center        User Sales      Zoë");
        document.drawLine(60, 2693, 60 + 1862, 2693);
        document.drawText(60, 2696, "Page " + QString::number(page));
    }
}

TEST(Pages, MeasureAlikeInEveryFont) {
    PageDocument document;
    document.begin();
    document.setFont(fontForPaper("Courier New", 8));
    // A Courier letter is 0.6 of its size wide: 102 letters of 8 points make 489.6 points, about
    // 1727 tenths of a millimetre.
    EXPECT_NEAR(document.textWidth(QString(102, 'x')), 102 * 8 * 0.6 * 254 / 72, 20);
    EXPECT_EQ(document.textWidth("iiii"), document.textWidth("WWWW"));
    EXPECT_NEAR(document.textHeight(), 8 * 1.13 * 254 / 72, 2);
}

TEST(Pages, CountWhatWasDrawn) {
    PageDocument document;
    document.begin();
    document.drawText(0, 0, "one");
    document.newPage();
    EXPECT_EQ(document.pageCount(), 2);
    document.end();
    EXPECT_EQ(document.pageCount(), 1) << "the second page stayed empty";
    // begin drops the earlier pages, and a document on which nothing was drawn has none at the
    // end.
    document.begin();
    document.end();
    EXPECT_EQ(document.pageCount(), 0);
}

TEST(Pages, BecomeAPdfOfTheSamePlaces) {
    PageDocument document;
    drawDossier(document, 2);
    document.end();
    QTemporaryDir folder;
    const QString file = folder.filePath("dossier.pdf");
    ASSERT_TRUE(writePdf(document, file, "Dossier"));
    const QStringList pages = textOfPdf(file).split('\f');
    ASSERT_EQ(pages.size(), 3) << "the last one is behind their end";
    EXPECT_TRUE(pages[0].contains("Employee Master Dossier Report"));
    // simplified folds the blanks that "-layout" puts between the columns.
    EXPECT_TRUE(pages[1].simplified().contains("User Sales Zoë"));
    EXPECT_TRUE(pages[1].trimmed().endsWith("Page 2"));
    const Heard heard;
    EXPECT_FALSE(writePdf(document, "/nowhere/at/all.pdf", "Dossier"));
    EXPECT_EQ(heard.texts, QStringList("The file \"/nowhere/at/all.pdf\" could not be written."));

    QPrinter printer;
    printer.setOutputFileName(folder.filePath("one.pdf"));
    for (const int page : {1, 2}) {
        // From and to are the same, so one page is printed each time into the same file. "Page"
        // stands only in the footer, so one find means one page.
        printer.setFromTo(page, page);
        ASSERT_TRUE(printPages(document, printer));
        const QString one = textOfPdf(printer.outputFileName());
        EXPECT_TRUE(one.trimmed().endsWith(QString("Page %1").arg(page)) && one.count("Page") == 1) << one.toStdString();
    }

    // Starts over on paper lying on its side. The dossier pages are gone after this.
    document.begin(PageDocument::letterPaper.transposed());
    document.drawText(60, 60, "wide");
    document.end();
    printer.setOutputFileName(folder.filePath("wide.pdf"));
    // 0 to 0 stands for all pages. The printer would otherwise still ask for page 2 of a document
    // that has one.
    printer.setFromTo(0, 0);
    ASSERT_TRUE(writePdf(document, file, "Wide") && printPages(document, printer));
    for (const QString& name : {file, printer.outputFileName()}) {
        QProcess reader;
        reader.start("pdfinfo", {name});
        EXPECT_TRUE(reader.waitForFinished());
        // Letter paper on its side: 11 x 72 = 792 and 8.5 x 72 = 612.
        EXPECT_TRUE(reader.readAllStandardOutput().simplified().contains("Page size: 792 x 612 pts")) << name.toStdString();
    }
}

TEST(Printers, AreChosenForAllThatIsPrinted) {
    const OwnPrograms folder;
    // Reports success and does nothing, so the default printer of whoever runs the tests stays as
    // it is.
    folder.Add("lpoptions", "exit 0");
    {
        // The server lives only in this block. Behind it, a default that names a printer no longer
        // there has to give none.
        const PrintServer server("Desk");
        EXPECT_TRUE(makeDefaultPrinter("Hall"));
        EXPECT_EQ(usualPrinter().printerName(), "Hall");
        for (const bool agrees : {false, true}) {
            // setUpPrinter doesn't return while its dialog is open, so the answer is queued before
            // and runs in the dialog's own event loop. Refusing keeps "Hall", agreeing takes
            // "Desk".
            QTimer::singleShot(0, [&] { qobject_cast<QDialog*>(QApplication::activeModalWidget())->done(agrees); });
            setUpPrinter();
            EXPECT_EQ(usualPrinter().printerName(), agrees ? "Desk" : "Hall");
        }
        const Heard heard;
        // Looks at the printer as it is handed over, with name and layout already set, and tells
        // whether painting could begin. Here it can't, which has to end in a message.
        const auto paint = [](QPrinter& printer) {
            EXPECT_EQ(printer.docName(), "Page");
            EXPECT_EQ(printer.pageLayout().orientation(), QPageLayout::Landscape);
            return QPainter(&printer).isActive();
        };
        EXPECT_FALSE(printOnDefaultPrinter("Page", QPageLayout(QPageSize(QPageSize::Letter), QPageLayout::Landscape, {}), paint));
        EXPECT_EQ(heard.texts, QStringList("The printer \"Desk\" could not print this document."));
        QPrinter printer(usualPrinter());
        for (const bool agrees : {false, true}) {
            QTimer::singleShot(0, [agrees] {
                auto& dialog = dynamic_cast<QDialog&>(*QApplication::activeModalWidget());
                agrees ? dialog.accept() : dialog.reject();
            });
            EXPECT_EQ(choosePrinter(printer, 2, false), agrees);
        }
    }
    EXPECT_TRUE(makeDefaultPrinter("Hall"));
    EXPECT_TRUE(usualPrinter().isNull()) << "it is no longer there";
}

TEST(Printers, GetSmallerPagesWhereTheyReachLessFar) {
    const PrintServer server("Desk");
    const QTemporaryDir folder;
    PageDocument document;
    document.begin();
    document.setFont(fontForPaper("Arial", 8));
    document.drawText(100, 100, "first");
    document.drawText(1980, 2650, "last");
    document.end();
    QPrinter printer(QPrinterInfo::printerInfo("Desk"), QPrinter::HighResolution);
    printer.setOutputFileName(folder.filePath("page")); // as it would go there
    ASSERT_TRUE(printPages(document, printer));
    QProcess reader;
    // "-bbox" lists each word with the box around it, in points from the upper left corner.
    reader.start("pdftotext", {"-bbox", printer.outputFileName(), "-"});
    EXPECT_TRUE(reader.waitForFinished());
    // Takes the whole points and leaves out the decimals.
    static const QRegularExpression word("xMin=\"(\\d+)[^ ]* yMin=\"(\\d+)");
    QStringList places;
    for (const auto& found : word.globalMatch(QString::fromUtf8(reader.readAllStandardOutput())))
        places += found.captured(1) + '/' + found.captured(2);
    // Drawn at 100 and at 1980/2650, the words would begin at about 28 and 561/751 points, outside
    // what this printer reaches. They were 533 points apart across and 723 down, and are now 481
    // and 653: about nine tenths both ways, so the page keeps its proportions.
    EXPECT_EQ(places.join(' '), "55/63 536/716") << "all of it lies between 54/54 and 558/738";
}

TEST(Printers, AreAskedAndTheirFailuresTold) {
    const OwnPrograms folder;
    Heard heard;
    for (const int answer : {0, 1}) {
        // $0 is the path of the script, so the arguments are written beside it as lpoptions.heard.
        folder.Add("lpoptions", "echo \"$@\" > \"$0.heard\"\nexit " + QByteArray::number(answer));
        EXPECT_EQ(makeDefaultPrinter("Front desk"), answer == 0);
        // The exit code is also the number of messages: none after 0, one after 1.
        EXPECT_EQ(heard.texts.size(), answer);
    }
    EXPECT_EQ(heard.texts.value(0), "The printer \"Front desk\" could not be made the default.");
    QFile asked(folder.filePath("lpoptions.heard"));
    EXPECT_TRUE(asked.open(QIODevice::ReadOnly) && asked.readAll() == "-d Front desk\n");

    QPrinter printer;
    printer.setOutputFileName(folder.filePath("page.pdf"));
    setPaper(printer, {QPageSize(QPageSize::A5), QPageLayout::Landscape, {72, 36, 72, 36}, QPageLayout::Point});
    EXPECT_EQ(printer.pageLayout().pageSize().id(), QPageSize::A5);
    EXPECT_EQ(printer.pageLayout().orientation(), QPageLayout::Landscape);
    EXPECT_EQ(printer.pageLayout().margins(QPageLayout::Point), QMarginsF(72, 36, 72, 36));
    EXPECT_FALSE(printer.fullPage());
    {
        QPainter painter(&printer);
        painter.drawText(100, 100, "stopped");
        endUnsent(painter, printer);
    }
    EXPECT_FALSE(QFile::exists(printer.outputFileName()));
    // Looked up at run time, so the test also works without the CUPS library. If "/nowhere" stayed
    // set as the server, later jobs would go there too.
    const auto server = reinterpret_cast<const char* (*)()>(QLibrary::resolve(QString("cups"), 2, "cupsServer"));
    EXPECT_TRUE(!server || QByteArray(server()) != "/nowhere") << "the next job is printed";

    // What follows needs a workstation without printers, so it is skipped where there is one.
    if (!QPrinterInfo::availablePrinterNames().isEmpty()) return;
    heard.texts.clear();
    // No timer waits to close a dialog here. All three calls have to return by themselves, each
    // with the same message.
    setUpPrinter();
    EXPECT_FALSE(choosePrinter(printer, 2, false));
    EXPECT_FALSE(printOnDefaultPrinter("Page", printer.pageLayout(), [](QPrinter&) { return true; }));
    EXPECT_EQ(heard.texts, QStringList(3, "No printer is set up on this workstation."));
}

TEST(Pages, ShowWhileTheyAreDrawn) {
    PageDocument document;
    PagePreview preview;
    preview.resize(860, 700);
    preview.setDocument(&document);
    preview.show();
    QStringList told;
    // Connected before begin, so the list starts with the first page and grows with each new one.
    QObject::connect(&preview, &PagePreview::pageChanged, [&](int page, int total) { told << QString("%1/%2").arg(page).arg(total); });
    document.begin();
    document.newPage();
    EXPECT_EQ(told, QStringList({"1/1", "1/2"}));
    drawDossier(document, 3);
    preview.showPage(3);
    EXPECT_EQ(preview.currentPage(), 3);
    QTest::keyClick(&preview, Qt::Key_Home);
    QTest::keyClick(&preview, Qt::Key_PageDown);
    QTest::keyClick(&preview, Qt::Key_PageDown);
    // Two steps down from the top reach page 2 and not page 3, so a step is less than a whole page
    // here.
    EXPECT_EQ(preview.currentPage(), 2);
    preview.showPage(1);

    // Until somebody zooms, the page shrinks with the window. After the first Plus its size is
    // fixed, so a narrower window has to scroll sideways.
    preview.resize(500, 400);
    EXPECT_EQ(preview.horizontalScrollBar()->maximum(), 0) << "a small screen shows whole lines";
    QTest::keyClick(&preview, Qt::Key_Plus);
    preview.resize(480, 400);
    const int large = preview.horizontalScrollBar()->maximum();
    EXPECT_GT(large, 0) << "as large as somebody wants it";
    QTest::keyClick(&preview, Qt::Key_Minus);
    EXPECT_LT(preview.horizontalScrollBar()->maximum(), large);
    // Enlarged again so that there is a range to scroll which the wheel can make smaller. At 0 it
    // couldn't shrink.
    QTest::keyClick(&preview, Qt::Key_Plus);
    // Turns the wheel over the page and gives back how much the sideways range grew and how far
    // the view moved down. 120 is one notch. With Ctrl it zooms, without it scrolls.
    const auto wheel = [&](int angle, Qt::KeyboardModifier key) {
        const int wide = preview.horizontalScrollBar()->maximum(), place = preview.verticalScrollBar()->value();
        const QPointF at(100, 100);
        QWheelEvent turn(at, preview.viewport()->mapToGlobal(at), {}, {0, angle}, Qt::NoButton, key, Qt::NoScrollPhase, false);
        QApplication::sendEvent(preview.viewport(), &turn);
        return std::pair{preview.horizontalScrollBar()->maximum() - wide, preview.verticalScrollBar()->value() - place};
    };
    EXPECT_GT(wheel(120, Qt::ControlModifier).first, 0);
    EXPECT_LT(wheel(-120, Qt::ControlModifier).first, 0);
    preview.showPage(2);
    preview.setZoom(200);
    EXPECT_EQ(preview.currentPage(), 2) << "where one was reading";
    EXPECT_EQ(told.last(), "2/3");
    preview.setZoom(100);
    const auto [wider, lower] = wheel(-120, Qt::NoModifier);
    EXPECT_EQ(wider, 0);
    EXPECT_GT(lower, 0);
}

} // namespace
