#include "agenda/screens.h"

#include "agenda/agenda.h"
#include "screens/openers.h"
#include "screens/window_queue.h"

void RegisterAgendaScreens() {
    RegisterTaskList();
    RegisterCalendar();
    RegisterReminders();
    RegisterOpener(QStringLiteral("AGENDACHANGED"), [](const Opening&) { RefreshAgenda(); });
}
