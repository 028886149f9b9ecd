#include "agenda/screens.h"

// Each stands in the file of its screen.
void RegisterTaskList();
void RegisterCalendar();
void RegisterReminders();
void RegisterCalendarSync();

void RegisterAgendaScreens() {
    RegisterTaskList();
    RegisterCalendar();
    RegisterReminders();
    RegisterCalendarSync();
}
