#pragma once

#include <QByteArray>
#include <QMap>
#include <QString>

// The tree of occupational codes, made from the codes that the office keeps, for installations that bring no tree of
// their own: categories, divisions, groups, and the occupations of each category in a file of its own. By file name.
QMap<QString, QByteArray> OccupationFiles();
