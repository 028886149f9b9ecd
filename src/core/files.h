#pragma once

#include <QDate>
#include <QString>

// Writes a file whole, or leaves the old one as it is and gives the reason.
QString ReplaceFile(const QString& fileName, const QByteArray& content);

QDate ApplicationDate(); // when this program was built

QString DocumentsFolder(); // where the user keeps his own files

// The folder that a screen's open dialog and every save dialog begin in.
QString OpenDialogFolder(const QString& screen, const QString& atFirst = {}); // else the program's own
void RememberFileOpenDlgFolder(const QString& screen, const QString& chosenFile);
QString SaveDialogFolder();
