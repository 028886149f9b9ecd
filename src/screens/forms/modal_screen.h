#pragma once

#include "screens/forms/form.h"
#include "screens/openers.h"

// A screen that has to be left before anything else goes on. Where all windows are taken it doesn't open.
template <class Form>
void RegisterModalScreen(const char* id) {
    RegisterOpener(QLatin1String(id), [](const Opening&) {
        if (g_wq.NewWindow() > 0) Form().ShowModal();
    });
}
