/*
 * Fills the parser's word lists from two database tables: names and streets in lower case, parted
 * by their type, and the distinct keywords.
 */
#include "letters/resumes/office_words.h"

#include "database/database.h"

ResumeWords OfficeResumeWords() {
    ResumeWords words;
    const ResultSet names = db1.Query("SELECT Type, Value FROM ResumeLex ");
    const QHash<QString, QSet<QString>*> lists{
        {"FF", &words.firstNames}, {"FM", &words.firstNames}, {"LN", &words.lastNames}, {"AD", &words.streets}};
    // A type outside the four finds no list, and its row is skipped.
    for (int row = 0; row < names.rowCount(); ++row)
        if (QSet<QString>* list = lists.value(names.value(row, 0))) list->insert(names.value(row, 1).trimmed().toLower());
    words.keywords = db1.Query("SELECT DISTINCT Keyword FROM IO_CodeKeyword").texts();
    return words;
}
