/*
 * Writes a report on the program's state into a file, saves a picture of its windows and, where
 * wanted, mails both. BugReport() leads: picture, text, file, mail, and the log started anew if it
 * went along. The picture comes first so that the status window isn't in it. If the report can't
 * be written nothing is mailed; if it can't be mailed the file is still there.
 * ErrorHandlerBugReport() first lets the user describe what happened, in a dialog that doesn't
 * wait forever.
 */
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
#include "shell/help/report_text.h"

#include <QApplication>
#include <QBoxLayout>
#include <QDialog>
#include <QFileInfo>
#include <QKeyEvent>
#include <QLabel>
#include <QPainter>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScreen>
#include <QTimer>
#include <algorithm>
#include <climits>

namespace {

// Typing restarts the 30 seconds only while fewer than 60 have passed, which limits the dialog to
// about 90.
constexpr int Countdown = 30, MayStartAgain = 60; // seconds

class Tfrmdebug : public QDialog {
public:
    Tfrmdebug() {
        setWindowTitle("Please enter an error description");
        setWindowFlag(Qt::WindowStaysOnTopHint);
        auto* notice = new QLabel("Calvane has encountered an error.\nWhat were you doing at the time of "
                                  "this error?\nPlease enter a short description to help us diagnose the "
                                  "problem.");
        Memo1 = new QPlainTextEdit;
        Memo1->setTabChangesFocus(true);
        Memo1->installEventFilter(this);
        remaining_ = new QLabel(QString::number(Countdown));
        auto* button = new QPushButton("&Close");
        auto* below = new QHBoxLayout;
        below->addWidget(new QLabel("Seconds remaining before this screen closes:"));
        below->addWidget(remaining_);
        below->addStretch();
        below->addWidget(button);
        auto* layout = new QVBoxLayout(this);
        layout->addWidget(notice);
        layout->addWidget(Memo1, 1);
        layout->addLayout(below);
        resize(520, 300);
        connect(button, &QPushButton::clicked, this, &QDialog::accept);
        auto* timer = new QTimer(this);
        connect(timer, &QTimer::timeout, this, [this] {
            // Unlike countdown_, shown_ is never set back; it measures the whole time the dialog
            // has been open.
            ++shown_;
            remaining_->setText(QString::number(--countdown_));
            if (countdown_ <= 0) accept();
        });
        timer->start(1000);
        Memo1->setFocus();
    }
    QPlainTextEdit* Memo1;

protected:
    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() == QEvent::KeyPress && shown_ < MayStartAgain) countdown_ = Countdown;
        return false;
    }

private:
    QLabel* remaining_;
    int countdown_ = Countdown, shown_ = 0;
};

// Closes by itself when nobody is there
QStringList AskForErrorDescription() {
    Tfrmdebug dialog;
    // The result doesn't matter: text typed before the time ran out or the dialog was dismissed
    // counts as well.
    dialog.exec();
    const QString text = dialog.Memo1->toPlainText().trimmed();
    return text.isEmpty() ? QStringList() : text.split(u'\n');
}

// A dialog lies above its caller, and where the user is above all.
int layer(const QWidget* window) {
    if (window->isActiveWindow()) return INT_MAX;
    // A window without a caller gets 0, a dialog over it 1, a dialog over that one 2.
    const QWidget* caller = window->parentWidget();
    return caller ? 1 + layer(caller->window()) : 0;
}

// The program's own windows as they stand on the screen.
QString capture(const QString& folder) {
    // Spans all screens; what no window of the program covers stays black.
    QImage picture(QGuiApplication::primaryScreen()->virtualSize(), QImage::Format_RGB32);
    picture.fill(Qt::black);
    QPainter painter(&picture);
    QWidgetList windows = QApplication::topLevelWidgets();
    // Higher layers are painted later and so cover the lower ones; the sort is stable, so equals
    // keep Qt's order.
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
    // QFile::rename() doesn't replace an existing file, so the earlier copy has to go first.
    QFile::remove(old);
    QFile::rename(log.filePath(), old);
}

void mail(const QString& title, SendReport send, const QStringList& files) {
    MailMessage message;
    // An address from the command line goes before the configured one, which is asked for only
    // while the database is connected.
    const QString support = db1.Active() ? db1.Config(Key::SupportEmailAddress) : QString();
    message.to = {CLOptions.MailErrorsTo.isEmpty() ? support : CLOptions.MailErrorsTo};
    // Both values go in with one arg() call, so a "%2" within the title stays as it is.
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
        // Nobody waits here, so the failure goes to the log rather than to the screen.
        if (!asked) return LogCmd(QString("The report can't be sent: ") + error.text);
        showError(error.text + "\r\r" + written);
    }
}

} // namespace

void BugReport(const QString& msg, SendReport send, const QStringList& exceptionInfo, const QStringList& userDescription) {
    // Leaves only printable ASCII for the mail's subject: a line break in the message becomes a
    // blank.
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
    // An empty answer means success; any other text is the reason for the failure.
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
    // Not before mail(), which needs the log under its own name.
    if (withLog) rotateLog();
}

// The arguments are worked out before the call, so the dialog is gone when the picture is taken.
void ErrorHandlerBugReport(const QStringList& messages) {
    BugReport("Error From ErrorHandlerBugReport", SendReport::Show, messages, AskForErrorDescription());
}
