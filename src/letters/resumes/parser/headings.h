#pragma once

#include "letters/resumes/parser/lines.h"

struct ResumeHeading {
    ResumeSection section;
    QString rest; // that stands behind it
};

struct DraftLine {
    DocumentLine line;
    QString parted;       // where its looks change
    qsizetype indent = 0; // blanks before it
    bool afterBlank = false;
    std::optional<ResumeHeading> heading;
};

// By their words, by their place or by their looks.
void FindHeadings(QList<DraftLine>& lines, const ResumeWords& words);
