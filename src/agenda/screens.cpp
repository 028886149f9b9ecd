#include "agenda/screens.h"

#include "agenda/agenda.h"
#include "screens/openers.h"
#include "screens/window_queue.h"

void RegisterAgendaScreens() {
    RegisterTaskList();
    RegisterOpener(QStringLiteral("AGENDACHANGED"), [](const Opening&) { RefreshAgenda(); });
}
