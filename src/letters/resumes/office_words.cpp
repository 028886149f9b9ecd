#include "letters/resumes/office_words.h"

#include "database/database.h"

ResumeWords OfficeResumeWords() {
    ResumeWords words;
    const ResultSet names = db1.Query("SELECT Type, Value FROM ResumeLex WHERE Type IN ('FF', 'FM', 'LN')");
    for (int row = 0; row < names.rowCount(); ++row)
        (names.value(row, 0) == "LN" ? words.lastNames : words.firstNames).insert(names.value(row, 1).trimmed().toLower());
    words.keywords = db1.Query("SELECT DISTINCT Keyword FROM IO_CodeKeyword").texts();
    return words;
}
