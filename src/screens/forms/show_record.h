#pragma once

#include "screens/forms/record_form.h"
#include "screens/openers.h"

template <class Form>
Form* FindRecord(const Opening& asked) {
    return g_wq.Find<Form>([&](const Form& form) { return form.Shows(asked); });
}

// A record's own screen: the open one that shows what is asked for, or a new one. So "New" is empty for each owner, and
// who asked for a new record learns its key.
template <class Form, class... Args>
Form* ShowRecord(const Opening& opening, const Args&... args) {
    Form* form = BringOrOpen<Form>(FindRecord<Form>(opening), args...);
    if (form) form->AskedFor(opening);
    return form;
}
