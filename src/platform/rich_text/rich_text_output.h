#pragma once

#include <QString>

class QPagedPaintDevice;
class QTextDocument;

// Lays a text out on the pages of a printer or a PDF file.
bool paintRichText(const QTextDocument& document, QPagedPaintDevice& device);
bool writeRichTextPdf(const QTextDocument& document, const QString& file);

// On the default printer, without a question. Says what went wrong and then gives false.
bool printRichText(const QTextDocument& document, const QString& jobName);
