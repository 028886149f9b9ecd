#pragma once

class QString;

// SQL texts that administrators store under a description and users run from a list. The result opens as a file.
enum class TCustomQueryFormat { Unknown, Excel, PlainText, PlainTextNoHeaders };

void ShowCustomQueryForm();
void CustomQuery(const QString& title, const QString& query, TCustomQueryFormat format);

// The result as text: with headers each value stands behind a tab, padded to its column.
QString CustomQueryText(const QString& title, const QString& query, TCustomQueryFormat format);
