#include "platform/printer.h"

#include "core/messages.h"

#include <QPageLayout>
#include <QPrinter>
#include <QPrinterInfo>

QString defaultPrinterName() { return QPrinterInfo::defaultPrinter().printerName(); }

bool printOnDefaultPrinter(const QString& jobName, const QPageLayout& layout,
                           const std::function<bool(QPrinter&)>& paint) {
    const QPrinterInfo info = QPrinterInfo::defaultPrinter();
    if (info.isNull()) {
        showError(QStringLiteral("No printer is set up on this workstation."));
        return false;
    }
    QPrinter printer(info, QPrinter::HighResolution);
    printer.setDocName(jobName);
    printer.setPageLayout(layout);
    if (paint(printer)) return true;
    showError(QStringLiteral("The printer \"%1\" could not print this document.").arg(info.printerName()));
    return false;
}
