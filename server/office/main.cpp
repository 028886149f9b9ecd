/*
 * Shows the dialog that makes a new database and then starts the login; the exit code is 0 only if
 * that program could be started, 1 after a cancel.
 */
#include "office/new_office.h"

#include <QApplication>
#include <QIcon>

int main(int count, char** arguments) {
    QApplication application(count, arguments);
    QApplication::setApplicationDisplayName("Calvane Quova");
    QApplication::setDesktopFileName("calvane-new-office");
    QApplication::setWindowIcon(QIcon(QCoreApplication::applicationDirPath() + "/calvane-quova.svg"));
    NewOffice dialog(QCoreApplication::applicationDirPath());
    if (dialog.exec() != QDialog::Accepted) return 1;
    return dialog.openLogin() ? 0 : 1;
}
