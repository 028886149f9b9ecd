#pragma once

// What the program opens by itself; each file registers its own screens.
void RegisterAgendaScreens();

void RegisterTaskList();
void RegisterCalendar();
void RegisterReminders();
