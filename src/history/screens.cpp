#include "history/screens.h"

void RegisterHistoryScreens() {
    RegisterEntryEditor();
    RegisterQuickNotes();
    RegisterHistoryView();
}
