/*
 * Takes the report template named in the configuration from the program's folder to the user's
 * configuration folder. An empty key gives an empty name silently, the other failures only after a
 * message.
 */
#include "database/custom_reports.h"

#include "core/paths.h"
#include "database/configuration.h"
#include "database/database.h"

#include <QFile>
#include <QFileInfo>

QString ReadCustomProofingReportTemplates(const QString& configKey, const QString& standardReport) {
    const QString configured = db1.ConfigString(configKey);
    if (configured.isEmpty()) return {};
    // The extension is set before the comparison, so a standard name configured without one is
    // caught too.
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
    // QFile::copy doesn't overwrite, so an earlier copy must go first.
    QFile::remove(target);
    if (!QFile::copy(source, target)) {
        showError("Error copying file\n\"" + source + "\"\n\"" + target + '"');
        return {};
    }
    // The copy inherits the permissions of its source, which may be read-only.
    QFile::setPermissions(target, QFile::ReadOwner | QFile::WriteOwner);
    return name;
}
