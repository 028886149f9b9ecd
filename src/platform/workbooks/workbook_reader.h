#pragma once

#include "platform/workbooks/workbook.h"

#include <QDataStream>

#include <optional>

// What the reader of outside files does for workbook.h. All of them throw a std::runtime_error whose text is for the user.

constexpr std::size_t mostCells = 1'000'000; // the client keeps them several times
constexpr int mostLines = 100'000;

std::optional<Sheet> readWorksheet(const QString& file, const QString& name, bool isCalculated); // none: LibreOffice has to store it first
Sheet readSeparated(const QString& file);
QStringList readLinesOf(const QString& file);

QDataStream& operator<<(QDataStream& stream, const Sheet& sheet);
QDataStream& operator>>(QDataStream& stream, Sheet& sheet);
