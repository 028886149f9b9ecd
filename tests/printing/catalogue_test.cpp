#include "core/dates.h"
#include "papers/paper_run.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "printing/dossiers.h"
#include "support/demo.h"

// The reports that every office begins with. SHOTS=<folder> keeps their PDF.
TEST(Catalogue, IsDrawn) {
    const DemoSession session;
    const QDate today = QDate::currentDate();
    const ResultSet reports = db1.Query("SELECT Report_Number, File_Data FROM CFG_Reports WHERE Report_ID < 50000 ORDER BY Report_ID");
    EXPECT_GT(reports.rowCount(), 2);
    for (int row = 0; row < reports.rowCount(); ++row) {
        SCOPED_TRACE(reports.value(row, 0).toStdString());
        PageDocument document;
        const Papers papers = Papers::Read(QString::fromUtf8(reports.bytes(row, 1)));
        PaperRun run(papers, document);
        GiveCircumstances(run);
        run.give("Branch", "(ALL)");
        run.give("FirstDay", DateText(today.addDays(-40)));
        run.give("LastDay", DateText(today));
        run.give("Department", "100");
        run.give("Day", DateText(today));
        EXPECT_TRUE(run.draw(reports.value(row, 0)));
        EXPECT_GT(document.pageCount(), 0);
        if (const QString folder = qEnvironmentVariable("SHOTS"); !folder.isEmpty())
            writePdf(document, folder + '/' + reports.value(row, 0) + ".pdf", reports.value(row, 0));
    }
}
