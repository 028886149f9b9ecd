/*
 * Shows a notice about backups and makes the user sign it with a name before an update goes on.
 * notice() fills the fixed text with the support rate and telephone number from UpdateServer.ini,
 * and AskForBackups shows it in a modal dialog. The caller gets the trimmed name, or an empty
 * string if the dialog was left in another way than OK.
 */
#include "shell/updates/backup_notice.h"

#include "core/constants.h"
#include "core/files.h"
#include "core/ini_file.h"
#include "core/paths.h"

#include <QBoxLayout>
#include <QDialog>
#include <QLabel>
#include <QLineEdit>
#include <QLocale>
#include <QPushButton>

namespace {

constexpr char text[] = "<h3>Important Notice</h3><p>Before proceeding, please make sure the following backups are available.&nbsp; "
                        "These "
                        "backups should be reviewed to insure they can be used to restore your data should a problem be encountered "
                        "during "
                        "your upgrade.</p><p>Using SQL Server Backup in Enterprise Manager<ul><li>A SQL backup of all production "
                        "databases.</li><li>A SQL backup of the 'master' database.</li></ul></p><p>Using the Windows provided Backup "
                        "program<ul><li>A complete backup of this server.</li><li>A complete backup of the Great Plains server.</li></ul>"
                        "</p><p>Without the above-listed backups, Product Support will not be able to provide support under our standard "
                        "support packages.%1</p><p>Please verify that you have restorable backups of the above-listed items by entering "
                        "your name below.&nbsp; If you have any questions or concerns, please contact Product Support%2 before "
                        "proceeding.</p>";

// What help costs and where it is reached comes from the maker, with the address of the update server.
QString notice() {
    // Both entries may be missing. An empty one leaves nothing at its place in the text, since the
    // words around it are added only together with a value.
    const TIniFile file(FindFile(GetReadOnlyPathApplication() + "UpdateServer.ini"));
    const auto read = [&file](const char* key) { return file.ReadString(QString("Support"), QLatin1String(key)).trimmed(); };
    QString rate = read("Rate"), telephone = read("Telephone");
    if (!rate.isEmpty())
        rate = QString("&nbsp; As of %1, Product Support rates for assistance %2")
                   .arg(QLocale::c().toString(ApplicationDate(), "MMMM yyyy"), rate);
    if (!telephone.isEmpty()) telephone.prepend(" at ");
    // Both values go in with one call of arg, so a percent sign followed by a digit in the rate
    // isn't taken for a place to fill.
    return QString::fromLatin1(text).arg(rate, telephone.toHtmlEscaped());
}

} // namespace

QString AskForBackups(QWidget* parent) {
    QDialog dialog(parent);
    dialog.setWindowTitle(EXE_NAME + " Setup - Important Notice");
    auto* words = new QLabel(notice());
    words->setTextFormat(Qt::RichText);
    words->setWordWrap(true);
    words->setAlignment(Qt::AlignTop);
    auto* name = new QLineEdit;
    name->setObjectName("dfBackup");
    auto* ok = new QPushButton("&OK");
    auto* cancel = new QPushButton("&Cancel");
    // Without this, Enter in the name field could press Cancel. OK stays the button that Enter
    // presses.
    cancel->setAutoDefault(false);
    auto* below = new QHBoxLayout;
    below->addWidget(new QLabel("I have read and understand the above notice:"));
    below->addWidget(name, 1);
    below->addWidget(ok);
    below->addWidget(cancel);
    auto* layout = new QVBoxLayout(&dialog);
    layout->setContentsMargins(24, 18, 24, 18);
    layout->addWidget(words, 1);
    layout->addLayout(below);
    dialog.resize(660, 460);
    QObject::connect(cancel, &QPushButton::clicked, &dialog, &QDialog::reject);
    // Capturing by reference is fine because exec() below returns before these locals end. A name
    // of nothing but spaces keeps the dialog open, so an accepted one is never empty.
    QObject::connect(ok, &QPushButton::clicked, &dialog, [&] {
        if (name->text().trimmed().isEmpty())
            name->setFocus();
        else
            dialog.accept();
    });
    name->setFocus();
    return dialog.exec() == QDialog::Accepted ? name->text().trimmed() : QString();
}
