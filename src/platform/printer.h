#pragma once

#include <QPrinterInfo>

#include <functional>

class QPageLayout;
class QPainter;
class QPrinter;

QPrinterInfo usualPrinter(); // the computer's default until the user has set up another one for this session
void setUpPrinter();         // lets the user choose it
// Asks for the printer of one job and which of its pages; into a file only for who may. False: it isn't wanted, or there
// is none, which the user has been told.
bool choosePrinter(QPrinter& printer, int pages, bool mayWriteFile);
bool makeDefaultPrinter(const QString& name); // of this user, in all programs; says what went wrong and gives false

// A printer takes no layout whose margins are smaller than its own, and would print on whatever paper is its usual
// one.
void setPaper(QPrinter& printer, const QPageLayout& wanted);

void endUnsent(QPainter& painter, QPrinter& printer); // the job that the user has stopped
bool wasTaken(const QPrinter& printer);               // the job that this thread has just ended: a printer may refuse it

// Starts a job on the usual printer without a question. Says what went wrong and then gives false.
bool printOnDefaultPrinter(const QString& jobName, const QPageLayout& layout, const std::function<bool(QPrinter&)>& paint);
