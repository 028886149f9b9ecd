#pragma once

void RegisterAgendaScreens(); // how the screens of this folder are opened, see screens/openers.h
