#include "agenda/screens.h"

#include "agenda/agenda.h"
#include "screens/openers.h"
#include "screens/window_queue.h"

// Each stands in the file of its screen.
void RegisterTaskList();
void RegisterCalendar();
void RegisterReminders();

void RegisterAgendaScreens() {
    RegisterTaskList();
    RegisterCalendar();
    RegisterReminders();
    RegisterOpener(QStringLiteral("AGENDACHANGED"), [](const Opening&) { RefreshAgenda(); });
}
