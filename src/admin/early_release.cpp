/*
 * Asks for the code of the day and tells the caller whether it matched. The code is an MD5 digest
 * over the local date, so it changes at this machine's midnight.
 */
#include "admin/early_release.h"

#include "core/messages.h"
#include "screens/session/command_line.h"

#include <QCryptographicHash>
#include <QDate>
#include <QInputDialog>

QString Md5ForToday() {
    const QString day = QString("Calvane early release ") + QDate::currentDate().toString(Qt::ISODate);
    return QString::fromLatin1(QCryptographicHash::hash(day.toUtf8(), QCryptographicHash::Md5).toHex().toUpper());
}

bool AskForEarlyReleases(QWidget* parent) {
    const QString code =
        QInputDialog::getText(parent, "Calvane - Enter Authorization",
                              "To activate downloads from the QA and Early Release distribution site, enter today's authorization code.")
            .trimmed()
            .toUpper();
    // Cancel and an empty entry both end here, without a message. What follows compares in upper
    // case, so the case of the typed code does not matter.
    if (code.isEmpty()) return false;
    const bool known = code == Md5ForToday() || code == CLOptions.AlternateMD5Value.toUpper();
    if (known)
        inform("QA and Early Release Site Activated");
    else
        showError("The entered code does not match the expected authorization code.");
    return known;
}
