#include "admin/early_release.h"

#include "core/messages.h"
#include "screens/session/command_line.h"

#include <QCryptographicHash>
#include <QDate>
#include <QInputDialog>

QString Md5ForToday() {
    const QString day = QStringLiteral("Calvane early release ") + QDate::currentDate().toString(Qt::ISODate);
    return QString::fromLatin1(QCryptographicHash::hash(day.toUtf8(), QCryptographicHash::Md5).toHex().toUpper());
}

bool AskForEarlyReleases(QWidget* parent) {
    const QString code =
        QInputDialog::getText(
            parent, QStringLiteral("Calvane - Enter Authorization"),
            QStringLiteral("To activate downloads from the QA and Early Release distribution site, enter today's authorization code."))
            .trimmed()
            .toUpper();
    if (code.isEmpty()) return false;
    const bool known = code == Md5ForToday() || code == CLOptions.AlternateMD5Value.toUpper();
    if (known)
        inform(QStringLiteral("QA and Early Release Site Activated"));
    else
        showError(QStringLiteral("The entered code does not match the expected authorization code."));
    return known;
}
