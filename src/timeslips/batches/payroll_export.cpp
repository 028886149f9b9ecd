/*
 * Fetches payroll rows through stored procedures and writes them as comma-separated files. Every
 * run first proofs the approved batches again; configuration then decides between one file of
 * hours and one of employee changes, each named by the user, and a pair of files per company code
 * in a chosen folder. On both paths the hours are written before the transaction commits, so a
 * failed write throws past the commit. The employee files follow after it and don't affect what
 * was committed.
 */
#include "timeslips/batches/payroll_export.h"

#include "core/files.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/exports.h"
#include "platform/desktop.h"
#include "platform/window_in_front.h"
#include "screens/wait_cursor.h"
#include "timeslips/batch.h"

#include <QFile>
#include <QFileDialog>

#include <set>

// Batches are marked in the transaction that has read them, after their lines lie in the file: what was exported is
// never exported again, and what wasn't is never taken for paid.

static void write(const ResultSet& rows, const QString& file) {
    // The old file goes even when there are no rows, so that an empty result can't leave an
    // earlier export lying under the same name.
    QFile::remove(file);
    if (!rows.isEmpty() && !WriteRows(rows, file, ',')) throw EAbort(); // the user knows why
}

// Somebody may have left the service since his hours were approved: without him his batch would count as handed over.
static bool proofAgain() { // false: no batch is approved
    // The whole list is read before the loop, because a proof can change the status by which it
    // was selected.
    const QStringList approved = db1.Query("SELECT BatchKey FROM AIM_Batch WHERE PayrollStatus = '1' ORDER BY BatchKey").texts();
    QStringList wrong;
    for (const QString& batch : approved) {
        db1.Execute("EXECUTE QORAIM_BatchProof " + batch + ", 1");
        if (BatchStatus::Read(batch.toInt()).payroll != "1") wrong.append(batch);
    }
    if (!wrong.isEmpty()) TellLostApproval(wrong.join(", "));
    // With three approved batches of which one is lost, 1 < 3 gives true. When all are lost, or
    // none was approved (0 < 0), it is false.
    return wrong.size() < approved.size();
}

static QString chooseFile(const char* title) {
    return chooseSaveFile(windowInFront(), title, SaveDialogFolder(), "Comma Separated Value (*.csv)");
}

static void exportFiles(bool anyApproved) {
    // Without an approved batch no name is asked for. The empty name then leaves slips at 0, just
    // as a cancelled dialog does, and both end in the same message.
    const QString hours = anyApproved ? chooseFile("Please choose the name and destination of the ADP Timecard file") : QString();
    int slips = 0;
    if (!hours.isEmpty()) {
        const WaitCursor wait;
        Transaction transaction;
        const ResultSet lines = db1.Query("EXECUTE QORADP_CollectTimecardFileInfo");
        write(lines, hours);
        transaction.commit();
        slips = lines.rowCount();
    }
    if (slips == 0)
        inform("No timecards were sent over to Dynamics.\rPlease make sure you have approved batches.\rNo file was "
               "generated.");
    if (db1.Config(Key::ADPFormat).toUpper() == "FORMAT6") return;

    const ResultSet people = db1.Query("EXECUTE QORADP_CollectEmployeeFileInfo");
    if (people.value(0, 0).isEmpty()) return inform("No employees need to be updated for ADP.\rNo file was generated.");
    const QString changes = chooseFile("Please choose the name and destination of the ADP Employee Changes file");
    if (!changes.isEmpty()) write(people, changes);
}

static void exportCompanies(const QString& folder, const std::set<QString>& companies) {
    // Company "AB1" with kind "epi" asks for the name "prab1epi.csv".
    const auto fileOf = [&](const QString& company, const char* kind) {
        return folder + SafeFileName(("pr" + company + kind + ".csv").toLower());
    };
    const WaitCursor wait;
    Transaction transaction;
    // Many lines share a batch; the set keeps each key once for the list that is passed on below.
    std::set<QString> batches;
    for (const QString& company : companies) {
        const ResultSet lines = db1.Query("EXECUTE QORADP_CollectTimecardFileInfo_CS " + QuotedStr(company));
        write(lines, fileOf(company, "epi"));
        for (int row = 0; row < lines.rowCount(); ++row) batches.insert(lines.value(row, u"BatchKey"));
    }
    // One update serves all companies and runs only after the last file of hours is written. If
    // any write throws, neither this nor the commit is reached.
    db1.Execute("EXEC QORADP_AIMBATCH_UPDATE_CS '351', '1', " + QuotedStr(QStringList(batches.begin(), batches.end()).join(',')));
    transaction.commit();
    for (const QString& company : companies)
        write(db1.Query("EXECUTE QORADP_CollectEmployeeFileInfo_CS " + QuotedStr(company)), fileOf(company, "emp"));
}

static void exportByCompany() {
    const QString folder = AddBackSlash(
        QFileDialog::getExistingDirectory(windowInFront(), "Select a destination folder for CSV export files: ", SaveDialogFolder()));
    if (folder.isEmpty()) return;
    const QStringList codes = db1.Query("EXECUTE QORADP_SELECT_COMPANY_CODES").texts();
    if (codes.isEmpty()) return inform("No company codes were detected, based on employee data.  Please contact support team.");
    const QString problem = "Problems encountered during file export. If this problem persists, please contact "
                            "support.\n\r\n\rError detail: ";
    try {
        // Turning the list into a set exports a code that is listed twice only once.
        exportCompanies(folder, {codes.begin(), codes.end()});
    } catch (const EAbort& error) {
        return inform(problem + error.text);
    } catch (const std::exception& error) {
        return inform(problem + error.what());
    }
    inform("Export complete.  Please inspect \r\n\r\n   " + folder + "\r\n\r\n for generated CSV files.");
}

void ExportForPayrollService() {
    // The proof has to run before either path reads its lines. Only the path with the single file
    // uses the answer.
    const bool anyApproved = proofAgain();
    db1.Config(Key::AutoExportPerCompanyCode) ? exportByCompany() : exportFiles(anyApproved);
}
