/*
 * Runs a report from the database's consent to the preview or the printer. RunReport first lets
 * the database object, then either hands drawing and printing to the preview as callbacks or draws
 * at once and prints. Drawing reads the layout from the report file, gives it the parameters and,
 * for an extract report, the rows of the report's own procedure. The values of a request are
 * matched to the report's parameters by position, so both lists need the same length and order.
 */
#include "printing/reports/run_report.h"

#include "controls/long_work.h"
#include "core/errors.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/working_panel.h"
#include "papers/paper_preview.h"
#include "papers/paper_run.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "platform/printer.h"
#include "printing/dossiers.h"
#include "printing/reports/catalogue.h"
#include "printing/reports/extract_table.h"

#include <QFile>
#include <QPrinter>

namespace {

// Blank input becomes an unquoted NULL, and other text is trimmed and quoted: " 12 " is sent as
// '12'.
QString literal(const QString& value) { return value.trimmed().isEmpty() ? "NULL" : QuotedStr(value.trimmed()); }

// The first letter of the answer decides and the rest is the text to show. "FNo access" shows "No
// access" and throws EAbort, which ends RunReport before anything is drawn. An empty answer, as
// after an ESQLError, lets the run go on.
void askDatabase(const TReportData& report, const QStringList& values) {
    QString question = "EXECUTE RP_PRECHECK " + QuotedStr(report.number);
    for (const QString& value : values) question += ", " + literal(value);
    QString answer;
    try {
        const QuietErrors quiet;
        answer = db1.ExecuteCommand(question);
    } catch (const ESQLError&) { // an office may have no such check
    }
    const QString text = answer.mid(1);
    if (answer.startsWith('I')) inform(text);
    if (answer.startsWith('W')) ask({.text = text, .type = MessageType::Warning});
    if (!answer.startsWith('F')) return;
    showError(text);
    throw EAbort();
}

// What its own procedure collects. The rows are kept, too.
ResultSet extract(const TReportData& report, const QStringList& values) {
    QStringList arguments;
    // Criteria are not arguments of the procedure; selected applies them to its rows afterwards.
    // So the table written below holds the rows before that choice.
    for (std::size_t i = 0; i < report.parameters.size(); ++i)
        if (!report.parameters[i].isCriterion) arguments.append(literal(values[i]));
    ResultSet rows = db1.Query("EXECUTE rp_" + report.number + ' ' + arguments.join(", "));
    WriteExtractTable(GetReadWritePathConfigUserDSN(db1) + report.number + ".dbf", rows);
    return rows;
}

// Without what the criteria leave out.
ResultSet selected(const ResultSet& rows, const QHash<QString, QString>& criteria) {
    if (criteria.isEmpty()) return rows;
    QStringList names;
    for (int column = 0; column < rows.columnCount(); ++column) names.append(rows.column(column).name);
    QList<QStringList> chosen;
    for (int row = 0; row < rows.rowCount(); ++row) {
        // A row has to meet every criterion. Blanks around the values and upper or lower case do
        // not count.
        const bool fits = std::all_of(criteria.keyValueBegin(), criteria.keyValueEnd(), [&](const auto& criterion) {
            // What follows the last dot names the column: "Orders.Branch" looks for "Branch".
            const int column = rows.indexOf(criterion.first.section('.', -1));
            if (column < 0) throw std::runtime_error("This report has no " + criterion.first.toStdString() + " to choose by.");
            return rows.value(row, column).trimmed().compare(criterion.second.trimmed(), Qt::CaseInsensitive) == 0;
        });
        if (!fits) continue;
        QStringList& values = chosen.emplaceBack();
        for (int column = 0; column < rows.columnCount(); ++column) values.append(rows.value(row, column));
    }
    return ResultSet::ofTexts(names, chosen);
}

// A file that cannot be opened leaves papers empty, so it ends in the same error as a file without
// a paper.
Papers papersOf(const TReportData& report) {
    const QString name = VerifyGetReport(report);
    QFile file(name);
    Papers papers;
    if (file.open(QIODevice::ReadOnly)) papers = Papers::Read(QString::fromUtf8(file.readAll()));
    if (!papers.First()) throw std::runtime_error(("Report file\r\r\"" + name + "\"\r\rwas not found").toStdString());
    return papers;
}

// Always looked at first, on wide pages, and the database has no say in it.
bool isAccountingSummary(const TReportData& report) { return report.number == "LNTACCSUM"; }

bool draw(const TReportData& report, const ReportRequest& request, PageDocument& document) {
    const Papers papers = papersOf(report);
    PaperRun run(papers, document);
    run.setLandscape(isAccountingSummary(report));
    GiveCircumstances(run);
    run.give("SuppressDetails", request.suppressesDetails ? "1" : "0");
    run.setPreface(request.asked);
    QHash<QString, QString> criteria;
    for (std::size_t i = 0; i < report.parameters.size(); ++i) {
        const TReportParameterData& parameter = report.parameters[i];
        const QString value = request.values[i];
        // An empty number is given to the paper as 0 but does not narrow the rows, otherwise a
        // field left blank would select the zeros.
        const bool isNoNumber = value.isEmpty() && (parameter.control == "INTEGER" || parameter.control == "FLOAT");
        run.give(parameter.name, isNoNumber ? "0" : value); // SQL compares numbers with it
        if (!parameter.isCriterion || value == "(ALL)" || isNoNumber) continue;
        // Unspecified means rows where the field is blank: an empty list for the paper, an empty
        // text for the extract's rows.
        const bool isUnspecified = value == "* Unspecified Items";
        run.select(parameter.name, isUnspecified ? QStringList() : QStringList(value));
        criteria[parameter.name] = isUnspecified ? QString() : value;
    }
    // Declared after run, so it is gone before the run that its callback refers to.
    const WorkingPanel working([&run] { run.cancel(); });
    // The rows are fetched here, when the callback is made, and not when the paper asks for them.
    // Each later call returns the same rows.
    if (report.isExtract) run.giveRows("Extract", [rows = selected(extract(report, request.values), criteria)](PaperRun&) { return rows; });
    return run.draw(papers.First()->name);
}

void print(const PageDocument& document, const QString& title) {
    QPrinter printer(usualPrinter(), QPrinter::HighResolution);
    printer.setDocName(title);
    // Declining the choice of a printer ends it without a message.
    if (!choosePrinter(printer, document.pageCount(), MayExportReports())) return;
    LongWork work("Printing", document.pageCount());
    if (!printPages(document, printer, [&work] { return work.Step(); })) showError("The report could not be printed.");
}

} // namespace

void RunReport(const TReportData& report, const ReportRequest& request) {
    const bool isSummary = isAccountingSummary(report);
    if (!isSummary) askDatabase(report, request.values);
    // The accounting summary goes to the preview even when the request wants it printed at once.
    if (isSummary || !request.printsAtOnce) {
        const QString title = isSummary ? "Accounting Summary for Department" : report.title;
        // The drawing callback refers to report and request, so both must live as long as the
        // preview may call it. The title is copied.
        return ShowReport(
            title, [&](PageDocument& document) { return draw(report, request, document); },
            [title](const PageDocument& document) { print(document, title); });
    }
    PageDocument document;
    // A drawing that reports false is dropped without a message; one that succeeds without pages
    // is answered below.
    if (!draw(report, request, document)) return;
    if (document.pageCount() > 0)
        print(document, report.title);
    else
        inform("There is nothing to print.");
}
