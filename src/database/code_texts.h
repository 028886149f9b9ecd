#pragma once

#include "core/code_lists.h"

// Codes and their descriptions, asked from the server. What the workstation keeps is in core/code_lists.h.

CodeList ReadFromTable(const QString& tableName); // all codes of a table, as the server has them now
QString GetCodeDescription(const QString& code, const QString& tableName);
QString DescriptionToCode(const QString& description, const QString& tableName);
QString GetDefaultOrMin(const QString& tableName, const QString& condition = {}); // its default code, or its first

// The description of a code found by a lookup: Industry, SOC, DOT, Skill, Supplement, or WCCode with "policy*code".
QString GetCodeInfo(const QString& code, const QString& searchType);
