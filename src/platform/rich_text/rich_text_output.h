#pragma once

#include <QString>

class QPageLayout;
class QPagedPaintDevice;
class QTextDocument;

QPageLayout paperOf(const QTextDocument& document); // that the text was written for; letter paper otherwise

// Lays a text out on the pages of a printer or a PDF file.
bool paintRichText(const QTextDocument& document, QPagedPaintDevice& device);

// On the default printer, without a question. Says what went wrong and then gives false.
bool printRichText(const QTextDocument& document, const QString& jobName);
