#pragma once

#include <QString>

// Codes and their descriptions, asked from the server. What the workstation keeps is in core/code_lists.h.

QString GetCodeDescription(const QString& code, const QString& tableName);
QString GetDefaultOrMin(const QString& tableName); // its default code, or its first

// The description of a code found by a lookup: Industry, SOC, DOT, Skill, Supplement, or WCCode with "policy*code".
QString GetCodeInfo(const QString& code, const QString& searchType);
