#pragma once

#include "platform/office/office.h"

// The words of a PDF document, line by line as they were written, with a tab where there is a gap between them. A
// scanned page has none.
Conversion pdfText(const QString& file);
