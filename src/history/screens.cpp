#include "history/screens.h"

// Each stands in the file of its screen.
void RegisterEntryEditor();
void RegisterQuickNotes();
void RegisterHistoryView();
void RegisterResumeSending();

void RegisterHistoryScreens() {
    RegisterEntryEditor();
    RegisterQuickNotes();
    RegisterHistoryView();
    RegisterResumeSending();
}
