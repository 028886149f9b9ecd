/*
 * Reads the reports of the database's edition into memory, without those the user has no right to,
 * and finds them by id and their drop-down codes by type. Load() must fill the reports before it
 * reads the parameters, because these are attached through Find(). VerifyGetReport() stands apart:
 * it keeps a local copy of a report's file in step with the stored one.
 */
#include "printing/reports/catalogue.h"

#include "core/files.h"
#include "database/configuration.h"
#include "screens/session/security.h"

#include <QFileInfo>

#include <algorithm>
#include <stdexcept>

bool TReportData::ContainsText(const QString& text) const {
    // The bars keep a match from running over two fields: "Pay" and "Roll" become "Pay|Roll|", in
    // which "payroll" is not found.
    return !text.isEmpty() && (number + '|' + title + '|' + description + '|').contains(text, Qt::CaseInsensitive);
}

QString ReportCatalogue::Editions() {
    // One of the two settings is enough. The result goes straight into an IN list, so the quotes
    // belong to it.
    const bool isBackOffice = db1.Config(Key::BillingType) == "LINTOR" || db1.Config(Key::PayrollType) == "LINTOR";
    return isBackOffice ? "'B', 'L'" : "'B', 'Q'";
}

// To be called once for each catalogue, as rows are appended and nothing is cleared first.
void ReportCatalogue::Load() {
    // Style 121 writes a time as "2024-03-01 14:30:05.000", which is the form parsed below.
    // File_Checksum is used as the size of the file.
    const ResultSet rows =
        db1.Query("SELECT Report_ID, Report_Number, Title, Description, Data_Used, Sorted_By, CONVERT(varchar(23), "
                  "File_DateTime, 121), File_Checksum, Can_Suppress_Details, Is_DBF FROM CFG_Reports WHERE Product_Code IN (" +
                  Editions() + ") ORDER BY Report_ID");
    for (int row = 0; row < rows.rowCount(); ++row) {
        const auto text = [&](int column) { return rows.value(row, column).trimmed(); };
        // Rights go by the report's number, not its id. A report refused here never enters the
        // list, so Find() answers null for it.
        if (!QORSecurityManager.HasObjectSecurity(text(1))) continue;
        reports_.push_back({.id = text(0).toInt(),
                            .number = text(1),
                            .title = text(2),
                            .description = text(3),
                            .dataUsed = text(4),
                            .sortedBy = text(5),
                            .fileDateTime = QDateTime::fromString(text(6), "yyyy-MM-dd HH:mm:ss.zzz"),
                            .fileSize = text(7).toLongLong(),
                            .isExtract = text(9) == "1",
                            .canSuppressDetails = text(8) == "1"});
    }
    loadParameters();
    const ResultSet codes = db1.Query("EXECUTE REPORTER_GET_DROPDOWN");
    for (int row = 0; row < codes.rowCount(); ++row)
        codes_[codes.value(row, 0).toUpper()].push_back({codes.value(row, 1), codes.value(row, 2)});
}

void ReportCatalogue::loadParameters() {
    const ResultSet rows = db1.Query("SELECT Report_ID, SQL_Parameter_Name, Screen_Prompt, Control_Type, Parameter_Type, Dropdown_Type, "
                                     "Parameter_Default, Is_Crystal_Selection, Dropdown_All, Dropdown_Show_Code FROM CFG_Report_Params "
                                     "ORDER BY Report_ID, Parameter_Number");
    for (int row = 0; row < rows.rowCount(); ++row) {
        const auto text = [&](int column) { return rows.value(row, column).trimmed(); };
        // The cast is sound because reports_ belongs to this object, which is not const here. The
        // list does not grow in this loop, so the pointer stays good.
        auto* report = const_cast<TReportData*>(Find(text(0).toInt()));
        if (!report) continue; // of another edition, or not for this user
        // Appending keeps the order of the query, so each report has its parameters by
        // Parameter_Number.
        report->parameters.push_back({.name = text(1),
                                      .prompt = text(2),
                                      .control = text(3),
                                      .type = text(4),
                                      .codes = text(5),
                                      .standard = text(6),
                                      .isCriterion = text(7) == "1",
                                      .includesAll = text(8) == "1",
                                      .showsCode = text(9) == "1"});
    }
}

// The pointer leads into the vector and holds only until reports are added.
const TReportData* ReportCatalogue::Find(int id) const {
    const auto found = std::ranges::find(reports_, id, &TReportData::id);
    return found == reports_.end() ? nullptr : &*found;
}

std::vector<TCode> ReportCatalogue::codes(const QString& type) const {
    // Load() files the codes under capitals too, so the letter case of a type does not matter.
    const auto found = codes_.constFind(type.toUpper());
    if (found == codes_.constEnd()) throw std::runtime_error(("No codes available for " + type).toStdString());
    return *found;
}

QStringList ReportCatalogue::Missing() {
    // Asks the database and not the loaded list, so reports that this user may not see are named
    // as well.
    return db1
        .Query("SELECT RTRIM(Title) + ' (' + RTRIM(Report_Number) + ') ' FROM CFG_Reports WHERE File_Data IS NULL "
               "AND Product_Code IN (" +
               Editions() + ") ORDER BY Report_ID")
        .texts();
}

QString VerifyGetReport(const TReportData& report) {
    const QString name = GetReadWritePathConfigUserDSN(db1) + QString::number(report.id) + ".rpt";
    const QFileInfo known(name);
    // The local copy is used only when both size and time agree; a file of the same size but
    // another time is fetched again.
    if (known.exists() && known.size() == report.fileSize && known.lastModified() == report.fileDateTime) return name;
    const ResultSet stored = db1.QueryWith("SELECT File_Data FROM CFG_Reports WHERE Report_ID = ?", {QString::number(report.id)});
    if (!ReplaceFile(name, stored.isEmpty() ? QByteArray() : stored.bytes(0, 0).toByteArray()).isEmpty())
        throw std::runtime_error(("The file \"" + name + "\" could not be written.").toStdString());
    // Without the stored time the file would bear the moment of writing, and the next call would
    // fetch it again.
    if (QFile dated(name); dated.open(QIODevice::ReadWrite)) dated.setFileTime(report.fileDateTime, QFileDevice::FileModificationTime);
    return name;
}
