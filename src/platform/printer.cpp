/*
 * Finds the printer to use, sets its paper and runs print jobs on it. The user's choice is kept in
 * chosen for as long as the program runs, and usualPrinter falls back to the system's default
 * without one. printOnDefaultPrinter prepares the printer, lets the caller paint and then asks
 * wasTaken whether the job arrived. endUnsent is the other way out, for a job that must not be
 * printed.
 */
#include "platform/printer.h"

#include "core/messages.h"
#include "platform/run_program.h"
#include "platform/window_in_front.h"

#include <QFile>
#include <QInputDialog>
#include <QLibrary>
#include <QPageLayout>
#include <QPainter>
#include <QPrintDialog>
#include <QPrinter>

static QPrinterInfo chosen;

static void tellThereIsNone() { showError("No printer is set up on this workstation."); }

QPrinterInfo usualPrinter() { return chosen.isNull() ? QPrinterInfo::defaultPrinter() : chosen; }

void setUpPrinter() {
    const QStringList names = QPrinterInfo::availablePrinterNames();
    if (names.isEmpty()) return tellThereIsNone();
    bool ok = false;
    // indexOf gives -1 when the usual printer isn't in the list; then the first name is
    // preselected.
    const QString name = QInputDialog::getItem(windowInFront(), "Printer Setup", "Print on", names,
                                               qMax(0, int(names.indexOf(usualPrinter().printerName()))), false, &ok);
    if (ok) chosen = QPrinterInfo::printerInfo(name);
}

bool choosePrinter(QPrinter& printer, int pages, bool mayWriteFile) {
    // Without a printer the dialog is still of use if it may print to a file.
    if (!mayWriteFile && QPrinterInfo::availablePrinterNames().isEmpty()) {
        tellThereIsNone();
        return false;
    }
    QPrintDialog dialog(&printer, windowInFront());
    dialog.setOption(QAbstractPrintDialog::PrintPageRange);
    dialog.setOption(QAbstractPrintDialog::PrintToFile, mayWriteFile);
    dialog.setMinMax(1, pages);
    return dialog.exec() == QDialog::Accepted;
}

bool makeDefaultPrinter(const QString& name) {
    const int result = RunProgramAndWait("lpoptions", {"-d", name});
    // A negative result gives false without a message from here, and chosen stays as it was.
    if (result > 0) showError(QString("The printer \"%1\" could not be made the default.").arg(name));
    if (result == 0) chosen = QPrinterInfo::printerInfo(name);
    return result == 0;
}

void setPaper(QPrinter& printer, const QPageLayout& wanted) {
    printer.setPageSize(wanted.pageSize());
    printer.setPageOrientation(wanted.orientation());
    printer.setFullPage(wanted.mode() == QPageLayout::FullPageMode);
    // Size, orientation and mode are set first, because the smallest margins are read from the
    // layout they produce. Both margins must be in points: | takes the larger one on each side, so
    // a wish of 0 with a minimum of 12 gives 12.
    QPageLayout possible = printer.pageLayout();
    possible.setUnits(QPageLayout::Point);
    printer.setPageMargins(wanted.margins(QPageLayout::Point) | possible.minimumMargins(), QPageLayout::Point);
}

// Qt sends what was painted as soon as the painter ends, and can't be kept from it; but it finds no server.
void endUnsent(QPainter& painter, QPrinter& printer) {
    static const auto setServer = reinterpret_cast<void (*)(const char*)>(QLibrary::resolve(QString("cups"), 2, "cupsSetServer"));
    if (setServer) setServer("/nowhere");
    // Ending the painter sends the job, so this must stand between the two calls; nullptr brings
    // back the usual server.
    painter.end();
    if (setServer) setServer(nullptr);
    if (!printer.outputFileName().isEmpty()) QFile::remove(printer.outputFileName());
}

// Qt hands a job to the print server without looking at the answer, but the server's library keeps it.
bool wasTaken(const QPrinter& printer) {
    if (!printer.outputFileName().isEmpty()) return true;
    constexpr int firstError = 0x400;
    static const auto lastAnswer = reinterpret_cast<int (*)()>(QLibrary::resolve(QString("cups"), 2, "cupsLastError"));
    // CUPS keeps just the last status of the calling thread, so ask right after painting and on
    // the same thread. IPP codes from 0x400 on are errors. Without the library the job counts as
    // taken.
    return !lastAnswer || lastAnswer() < firstError;
}

bool printOnDefaultPrinter(const QString& jobName, const QPageLayout& layout, const std::function<bool(QPrinter&)>& paint) {
    const QPrinterInfo info = usualPrinter();
    if (info.isNull()) {
        tellThereIsNone();
        return false;
    }
    QPrinter printer(info, QPrinter::HighResolution);
    printer.setDocName(jobName);
    setPaper(printer, layout);
    // An EAbort from paint passes through here, so a job that the user stopped brings no error
    // message.
    if (paint(printer) && wasTaken(printer)) return true;
    showError(QString("The printer \"%1\" could not print this document.").arg(info.printerName()));
    return false;
}
