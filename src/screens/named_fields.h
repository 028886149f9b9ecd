#pragma once

#include <initializer_list>

class TQORPanel;

// A field that the office names: its caption is kept under a key ("Employee_UD_1"). Where the office leaves the
// caption open and there is a field for it, each record says itself what its telephone or address is.
struct NamedField {
    TQORPanel& field;
    const char* key;
    TQORPanel* ownCaption = nullptr;
};
void NameFields(std::initializer_list<NamedField> fields);
