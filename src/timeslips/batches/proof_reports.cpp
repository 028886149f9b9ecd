#include "timeslips/batches/proof_reports.h"

#include "core/paths.h"
#include "database/configuration.h"
#include "papers/paper_preview.h"
#include "papers/paper_run.h"
#include "platform/pages/page_document.h"

#include <QFile>
#include <QFileInfo>

// A proofing report that the customer's configuration names in place of the standard one. It is copied into the
// folder of reports; its name is given, or nothing when the standard report serves. Tells the user what is wrong.
static QString ReadCustomProofingReportTemplates(const QString& configKey, const QString& standardReport) {
    const QString configured = db1.ConfigString(configKey);
    if (configured.isEmpty()) return {};
    const QString name = ChangeExtension(SafeFileName(configured), "RPT");
    if (name.compare(standardReport, Qt::CaseInsensitive) == 0) {
        showError("The report template name in config key " + configKey +
                  " can't be the same name as the Calvane provided proofing report. Please choose a different name. "
                  "The standard proofing report template will be used.");
        return {};
    }
    const QString source = FindFile(GetReadOnlyPathApplication() + name);
    if (!QFileInfo(source).isFile()) {
        showError("File name " + name + " can't be found. The report name in config key " + configKey +
                  " is not valid. The standard proofing report template will be used.");
        return {};
    }
    const QString target = GetReadWritePathConfigUserDSN(db1) + name;
    QFile::remove(target);
    if (!QFile::copy(source, target)) {
        showError("Error copying file\n\"" + source + "\"\n\"" + target + '"');
        return {};
    }
    QFile::setPermissions(target, QFile::ReadOwner | QFile::WriteOwner);
    return name;
}

static void initResources() { Q_INIT_RESOURCE(timeslips); }

// An office may have a paper of its own; and one of the usual name in its folder replaces ours.
static Papers read(const Key::Text& key, const QString& standard) {
    initResources();
    QString name = standard;
    if (QString(db1.Config(key)).compare(standard, Qt::CaseInsensitive) != 0)
        name = ReadCustomProofingReportTemplates(QString(key.key), standard);
    if (name.isEmpty()) name = standard;
    QFile file(FindFile(GetReadWritePathConfigUserDSN(db1) + name));
    if (!file.exists()) file.setFileName(":/timeslips/" + standard);
    if (!file.open(QIODevice::ReadOnly)) throw std::runtime_error(file.errorString().toStdString());
    return Papers::Read(QString::fromUtf8(file.readAll()));
}

// False when no printer took it.
static bool print(const ProofReports& proof, const Papers& papers, const QString& title) {
    const auto draw = [&](PageDocument& document) {
        PaperRun run(papers, document);
        run.select("TC.BatchKey", proof.batches);
        return run.draw(papers.First()->name);
    };
    if (proof.preview) {
        ShowReport(title, draw, [title](const PageDocument& document) { PrintPaper(document, title); });
        return true;
    }
    PageDocument document;
    return !draw(document) || document.pageCount() == 0 || PrintPaper(document, title);
}

void ProofReports::Print(bool isClean) const {
    if (!print(*this, read(Key::ProofReport, "PROOF.RPT"), "Proof report for " + about)) return;
    if (isClean && db1.Config(Key::SuppressWarningReportIfNoError)) return;
    print(*this, read(Key::ProofErrorReport, "AID002.RPT"), "Error report for " + about);
}
