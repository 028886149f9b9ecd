#include "shell/help/error_report.h"

#include "controls/widgets/log_status.h"
#include "core/files.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/logs.h"
#include "platform/mail.h"
#include "platform/mail_account.h"
#include "screens/session/command_line.h"
#include "screens/session/user.h"
#include "shell/help/error_description.h"
#include "shell/help/report_text.h"

#include <QApplication>
#include <QFileInfo>
#include <QPainter>
#include <QScreen>

#include <algorithm>
#include <climits>

namespace {

// A dialog lies above its caller, and where the user is above all.
int layer(const QWidget* window) {
    if (window->isActiveWindow()) return INT_MAX;
    const QWidget* caller = window->parentWidget();
    return caller ? 1 + layer(caller->window()) : 0;
}

// The program's own windows as they stand on the screen.
QString capture(const QString& folder) {
    QImage picture(QGuiApplication::primaryScreen()->virtualSize(), QImage::Format_RGB32);
    picture.fill(Qt::black);
    QPainter painter(&picture);
    QWidgetList windows = QApplication::topLevelWidgets();
    std::stable_sort(windows.begin(), windows.end(), [](QWidget* one, QWidget* other) { return layer(one) < layer(other); });
    for (QWidget* window : windows)
        if (window->isVisible()) painter.drawPixmap(window->pos(), window->grab());
    painter.end();
    const QString file = folder + "LASTSPR.JPG";
    return picture.save(file, "JPG", 80) ? file : QString();
}

// The log that goes along begins anew, so that the next report holds only what is new.
void rotateLog() {
    const QFileInfo log(CLOptions.LogFileName);
    const QString old = log.path() + "/Calvane SQL Log.bak";
    EndLogs();
    QFile::remove(old);
    QFile::rename(log.filePath(), old);
    StartCommandLog(CLOptions.LogFileName);
}

void mail(const QString& title, SendReport send, const QStringList& files) {
    MailMessage message;
    const QString support = db1.Active() ? db1.Config(Key::SupportEmailAddress) : QString();
    message.to = {CLOptions.MailErrorsTo.isEmpty() ? support : CLOptions.MailErrorsTo};
    message.subject =
        QString("Report Title: %1 (%2)")
            .arg(title, ServerAnswer(QString("SELECT Branch_Name FROM CFG_BranchProfile WHERE BRANCH_ID = ") + QuotedStr(User.branch_id)));
    message.attachments = files;
    const QString written = QString("The report has been written to\r\r%1").arg(files.value(0));
    const bool asked = send == SendReport::Show; // by the user, who waits for an answer
    if (!User.MSOutlookAccessOK || message.to.first().isEmpty()) {
        if (asked) inform(written);
        return;
    }
    if (!asked && storedMailAccount().outgoing.name.isEmpty()) return; // nobody is asked to set one up for this
    try {
        mailOut(message, !asked);
    } catch (const MailError& error) {
        if (!asked) return LogCmd(QString("The report can't be sent: ") + error.text);
        showError(error.text + "\r\r" + written);
    }
}

} // namespace

void BugReport(const QString& msg, SendReport send, const QStringList& exceptionInfo, const QStringList& userDescription) {
    QString title = msg;
    for (QChar& c : title)
        if (c < u' ' || c > u'~') c = u' ';
    const QString folder = ReportFolder(), written = folder + "LASTSPR.LOG";
    const QString picture = capture(folder);
    Tfrmlogstatus status;
    status.show();
    status.SetStatus("Collecting System Information");
    const QString text = ReportText(exceptionInfo, userDescription);
    status.SetStatus("Writing Information");
    if (const QString reason = ReplaceFile(written, text.toUtf8()); !reason.isEmpty()) {
        status.close();
        return showError(QString("The report cannot be written.\r\r%1").arg(reason));
    }
    if (send == SendReport::No) return;
    if (send == SendReport::Now)
        status.SetStatus("Sending System Information to Calvane");
    else
        status.close();
    const bool withLog = send == SendReport::Now && User.MSOutlookAccessOK && CLOptions.SENDLOG && !CLOptions.LogFileName.isEmpty();
    mail(title, send, {written, picture, withLog ? CLOptions.LogFileName : QString()});
    if (withLog) rotateLog();
}

void ErrorHandlerBugReport(const QStringList& messages) {
    BugReport("Error From ErrorHandlerBugReport", SendReport::Show, messages, AskForErrorDescription());
}
