#pragma once

#include <QString>

// What a session works out from the office's configuration, once after the login. A plain key is asked for where it
// is needed: db1.Config(Key::HideDOT).
struct SessionSettings {
    QString productName = "Calvane Quova 17";
    double rateBasisOT = 0, rateBasisDT = 0;
    bool markup = false; // rates are built by mark-up, else by margin
    bool usingQUELS = false;

    void Read();                          // after the login
    static const QString productQuestion; // that it asks
};

extern SessionSettings Settings;
