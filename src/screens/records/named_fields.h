#pragma once

#include <initializer_list>

class TQORPanel;

// A field that the office names: its caption is kept under a key ("Employee_UD_1"). Where the office leaves the
// caption open and there is a field for it, each record says itself what its telephone or address is.
struct NamedField {
    TQORPanel& field;
    const char* key;
    TQORPanel* ownCaption = nullptr;
    const char* unnamed = "user-defined"; // what stands for a key that the office has never been asked for
};
void NameFields(std::initializer_list<NamedField> fields);
