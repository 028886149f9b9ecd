/*
 * Checks printed output from two sides. The first test draws each stored report to a PDF, reads it
 * back as text and counts a customer name while the names and the user's branch rights change in
 * the database. The second draws nothing: it walks the parts of each dossier definition and holds
 * the words of a label against the field names of the value beside or below it.
 */
#include "core/dates.h"
#include "papers/paper_run.h"
#include "platform/office/office.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "platform/rich_text/rich_text.h"
#include "printing/dossiers.h"
#include "support/demo.h"

#include <QRegularExpression>

// The reports that every office begins with: two customers of one name stay two. SHOTS=<folder> keeps their PDF.
TEST(Catalogue, IsDrawnWithEachCustomerByItself) {
    const DemoSession session;
    const QDate today = QDate::currentDate();
    const ResultSet reports = db1.Query("SELECT Report_Number, File_Data FROM CFG_Reports WHERE Report_ID < 50000 ORDER BY Report_ID");
    EXPECT_GT(reports.rowCount(), 2);
    const auto customersIn = [&](int row) {
        PageDocument document;
        const Papers papers = Papers::Read(QString::fromUtf8(reports.bytes(row, 1)));
        PaperRun run(papers, document);
        GiveCircumstances(run);
        // Day is chosen by the month: in March 2027 it is 31 December 2026, from July on it is
        // today.
        for (const auto& [name, value] : std::initializer_list<std::pair<const char*, QString>>{
                 {"Branch", "(ALL)"},
                 {"FirstDay", DateText(today.addDays(-40))},
                 {"LastDay", DateText(today)},
                 {"Department", db1.ExecuteCommand("SELECT MAX(Department) FROM CFG_BranchProfile")},
                 {"Day", DateText(today.month() < 7 ? QDate(today.year() - 1, 12, 31) : today)}}) // of a year with months in it
            run.give(name, value);
        EXPECT_TRUE(run.draw(reports.value(row, 0)));
        // Each report is drawn three times to one file name, so SHOTS keeps the last drawing, made
        // after the rights were changed.
        const QString folder = qEnvironmentVariable("SHOTS", session.folder()), file = folder + '/' + reports.value(row, 0) + ".pdf";
        EXPECT_TRUE(writePdf(document, file, reports.value(row, 0)));
        return plainText(readRichTextFile(file).content).count("Miller");
    };
    QList<qsizetype> all;
    for (int row = 0; row < reports.rowCount(); ++row) {
        SCOPED_TRACE(reports.value(row, 0).toStdString());
        // Names are distinct here, as Miller 00000001 and Miller 00000002, and equal after the
        // second update. A report that grouped by name would then fold the two into one and count
        // less.
        db1.Execute("UPDATE CustomerMaster SET Customer_Name = 'Miller ' + Customer_ID");
        const auto customers = customersIn(row);
        EXPECT_GT(customers, 1);
        db1.Execute("UPDATE CustomerMaster SET Customer_Name = 'Miller'");
        EXPECT_EQ(customersIn(row), customers);
        all += customers;
    }
    // Comes after the loop because the counts in all need the full view. The names are still
    // Miller and Branch is still (ALL), so the drop has to come from the rights.
    db1.Execute("DELETE FROM PHYSICAL_SS_BRANCH_PRIVILEGE WHERE UserKey = 'demo' "
                "UPDATE QORSysConfig SET ValueString = 'ALL' WHERE ConfigKey = 'Security\\BranchFilter'");
    for (int row = 0; row < reports.rowCount(); ++row)
        EXPECT_LT(customersIn(row), all[row]) << "those of his branch, in " << reports.value(row, 0).toStdString();
}

namespace {

// The space keeps names apart: First_Name and Last_Name give "first_name last_name ", which the
// Employee entry of inOtherWords relies on.
QString namesIn(const PaperText& text) {
    QString names;
    for (const PaperText::Piece& piece : text.pieces)
        if (piece.kind == PaperText::Piece::Value) names += piece.text + ' ';
    return names.toLower();
}

QString wordsOf(const PaperText& text) {
    QString words;
    for (const PaperText::Piece& piece : text.pieces)
        if (piece.kind == PaperText::Piece::Plain) words += piece.text;
    return words.trimmed();
}

// Labels that say a value in words of their own.
const std::pair<const char*, const char*> inOtherWords[] = {
    {"(user defined)", "contract_check"},
    {"AJE", "on_the_job"},
    {"Addtl St Withholding", "stateadditional"},
    {"Allowances", "exemptions"},
    {"Average Score", "rated"},
    {"CO-OP", "iscooporder"},
    {"Column Name", "label"},
    {"Combine with my existing list", "ismerge"},
    {"Customer", "comment"},
    {"Details", "comment"},
    {"Default PO", "purchaseorder"},
    {"Email Sent To", "mailed_to"},
    {"Employee", "first_name last_name"},
    {"Filing Status", "description"},
    {"ID", "_id"},
    {"Job Title", "billing_description"},
    {"Last Response", "state"},
    {"Letter Received", "signed"},
    {"Luquidation Fee", "temptohire_billing"},
    {"Make visible to everyone", "ispublic"},
    {"Name", "contact"},
    {"PO Number", "order_po"},
    {"PO Number", "purchaseorder"},
    {"Pay Code", "description"},
    {"Placed", "employee_id"},
    {"Posting Information", "webpublishdescription"},
    {"Representative", "user_owner"},
    {"Response", "answer_text"},
    {"Results", "reference_comment"},
    {"Social Security #", "ssn"},
    {"Supplier", "ravl_line_1"},
    {"Taken Name", "caller"},
    {"This Order", "placementfee"},
    {"WWW", "internethttpweb"},
    {"WWW Other", "internethttpweb2"},
    {"Willing To Take", "drug_test_response"},
};

bool saysTheSame(const QString& label, const QString& value) {
    // Opposites are refused first because the looser test below would accept them: "Pay Rate" over
    // billrate shares "rate", but the value says only bill. A label or value that names both sides
    // goes on to the next test.
    for (const auto& [one, other] : {std::pair{"pay", "bill"}, {"start", "end"}, {"first", "last"}, {"city", "state"}, {"overtime", "rg"}})
        for (const auto& [said, wrong] : {std::pair{one, other}, {other, one}})
            if (label.contains(said, Qt::CaseInsensitive) && !label.contains(wrong, Qt::CaseInsensitive) && value.contains(wrong) &&
                !value.contains(said))
                return false;
    // Four letters bridge abbreviations: "Address" is looked for as "addr". Words of one or two
    // letters would match too easily.
    for (const QString& word : label.toLower().split(QRegularExpression("[^a-z]+")))
        if (word.size() > 2 && value.contains(word.left(4))) return true;
    return std::ranges::any_of(inOtherWords, [&](const auto& known) { return label == known.first && value.contains(known.second); });
}

void checkLabels(const std::vector<PaperPart>& parts, int& compared) {
    const auto compare = [&](const QString& label, const PaperText& text) {
        const QString value = namesIn(text);
        if (label.isEmpty() || value.isEmpty()) return;
        ++compared;
        EXPECT_TRUE(saysTheSame(label, value)) << label.toStdString() << " | " << value.toStdString();
    };
    for (const PaperPart& part : parts) {
        if (part.kind == PaperPart::Fields)
            for (const auto& line : part.lines)
                for (const PaperCell& cell : line) compare(wordsOf(cell.label), cell.text);
        if (part.kind == PaperPart::List && part.lines.size() > 1)
            for (std::size_t i = 0; i < std::min(part.lines[0].size(), part.lines[1].size()); ++i)
                compare(wordsOf(part.lines[0][i].text), part.lines[1][i].text);
        checkLabels(part.parts, compared);
    }
}

} // namespace

// What stands beside a label, or below a head, is what that says.
TEST(Dossiers, ShowEachValueAtItsLabel) {
    int compared = 0;
    for (const QString& name : DossierPapers().Names()) {
        SCOPED_TRACE(name.toStdString());
        checkLabels(DossierPapers().Find(name)->parts, compared);
    }
    // Without this, a walk that found no labels would pass.
    EXPECT_GT(compared, 900);
}
