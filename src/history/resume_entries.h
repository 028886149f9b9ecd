#pragma once

#include "history/entry_work.h"
#include "screens/history/new_entry.h"

// What the entry about sent résumés brings along, in its transaction: an entry for each candidate of the order, and
// how his résumé fares from now on.
void NoteResumes(const EntryWork::Resumes& resumes, const NewEntry& sent);

// Somebody has asked what became of them: it stands in the history of all candidates. Gives the order.
QString NoteFollowUp(const NewEntry& asked);
