#pragma once

#include <QByteArray>
#include <QStringList>

// The documents that resumes are written from. They hold names such as $$$Skills$$$.

QByteArray ReadResumeTemplate(const QString& code); // RTF; empty when it is missing
void StoreResumeTemplate(const QString& code, const QByteArray& document);

QByteArray NewResumeTemplate(); // with every name, to begin with
