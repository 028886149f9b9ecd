#pragma once

// What the program opens by itself; each file registers its own screens.
void RegisterHistoryScreens();

void RegisterEntryEditor();
void RegisterQuickNotes();
void RegisterHistoryView();
