#pragma once

#include <QString>

#include <functional>

class QPageLayout;
class QPrinter;

QString defaultPrinterName(); // empty when there is none

// Starts a job on the default printer without a question. Says what went wrong and then gives false.
bool printOnDefaultPrinter(const QString& jobName, const QPageLayout& layout,
                           const std::function<bool(QPrinter&)>& paint);
