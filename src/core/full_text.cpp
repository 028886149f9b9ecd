#include "core/full_text.h"

#include <QStringList>

QString ReplaceCAndCPlusPlus(const QString& text) {
    QString result = text;
    result = result.replace("+", "QORPlus").toUpper();
    for (const char* after : {"/", "\\", ";", ",", ".", " "}) result.replace(QString(" C") + after, QString(" QORCee") + after);
    return result.replace(" C##", " QORCee").replace("\"C\"", "\"QORCee\"");
}

QString ReplaceCAndCPlusPlusInCriteria(const QString& text) {
    QString result = text;
    return result.replace("+", "QORPlus").replace("\"C\"", "\"QORCee\"");
}

QString ReplaceCPlusPlusWithMoreDetails(const QString& criteria) {
    QString result = criteria;
    for (const QString word : {"CQORPlusQORPlus", "cQORPlusQORPlus"})
        result.replace('"' + word + '"', word).replace('\'' + word + '\'', word);
    return result.replace("CQORPlusQORPlus", "(\"CQORPlusQORPlus\" OR \"C++\")", Qt::CaseInsensitive);
}

QString RTFasTXT(const QString& text) {
    QStringList lines = text.split(u'\n');
    for (QString& line : lines) {
        if (line.endsWith(u'\r')) line.chop(1);
        line = ReplaceCAndCPlusPlus(line + "##") + ' ';
    }
    return lines.join("\r\n");
}
