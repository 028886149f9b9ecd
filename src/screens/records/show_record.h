#pragma once

#include "screens/forms/record_form.h"
#include "screens/openers.h"

// As ShowScreen, for a record's own screen: who asked for a new one learns its key.
template <class Form, class... Args>
Form* ShowRecord(const Opening& opening, const QString& key, const Args&... args) {
    Form* form = ShowScreen<Form>(key, args...);
    if (form && opening.added) form->OnAdded = opening.added;
    return form;
}
