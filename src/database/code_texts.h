#pragma once

#include <QString>

// Codes and their descriptions, asked from the server. What the workstation keeps is in core/code_lists.h.

QString GetCodeDescription(const QString& code, const QString& tableName);
QString GetDefaultOrMin(const QString& tableName); // its default code, or its first
QString WCCodeDescription(const QString& policy, const QString& code);
