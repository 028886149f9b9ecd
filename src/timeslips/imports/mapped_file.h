#pragma once

#include "platform/workbooks/workbook.h"

// The one layout of separated text whose pay codes are translated by a profile.
QStringList MappedFileColumns();
bool IsMappedFile(const Sheet& sheet);

void ShowMappedImport();
