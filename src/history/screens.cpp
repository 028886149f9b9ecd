#include "history/screens.h"

void RegisterHistoryScreens() {
    RegisterQuickNotes();
    RegisterHistoryView();
}
