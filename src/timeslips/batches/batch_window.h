#pragma once

#include <QDate>

void ShowBatch(int batch, const QDate& weekEnding); // while its lock is held; returns when it is closed
