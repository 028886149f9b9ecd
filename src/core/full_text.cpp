/*
 * Rewrites C and C++ into longer words by plain replacement; stored text is also put in capitals,
 * while criteria keep their letter case.
 */
#include "core/full_text.h"

#include <QRegularExpression>
#include <QStringList>

QString ReplaceCAndCPlusPlus(const QString& text) {
    QString result = text;
    result = result.replace("+", "QORPlus").toUpper();
    // The space in front keeps words that merely end in C, such as "ABC.", untouched.
    for (const char* after : {"/", "\\", ";", ",", ".", " "}) result.replace(QString(" C") + after, QString(" QORCee") + after);
    return result.replace(" C##", " QORCee").replace("\"C\"", "\"QORCee\"");
}

QString ReplaceCAndCPlusPlusInCriteria(const QString& text) {
    QString result = text;
    return result.replace("+", "QORPlus").replace("\"C\"", "\"QORCee\"");
}

QString ReplaceCPlusPlusWithMoreDetails(const QString& criteria) {
    static const QRegularExpression word("([\"']?)CQORPlusQORPlus\\1", QRegularExpression::CaseInsensitiveOption);
    return QString(criteria).replace(word, "(\"CQORPlusQORPlus\" OR \"C++\")");
}

QString RTFasTXT(const QString& text) {
    QStringList lines = text.split(u'\n');
    for (QString& line : lines) {
        if (line.endsWith(u'\r')) line.chop(1);
        // The ## marks the line's end: "knows C" becomes "KNOWS C##", then "KNOWS QORCee".
        line = ReplaceCAndCPlusPlus(line + "##") + ' ';
    }
    return lines.join("\r\n");
}
