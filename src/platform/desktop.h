#pragma once

#include <QString>

// Small things that the desktop does for us.

bool openAddress(const QString& address); // in the user's browser or mail program; false when there is none for it
bool dial(const QString& number);         // by the telephone program that the desktop knows

void playSound(const QString& file); // a beep when that fails

struct LockKeys {
    bool caps = false, num = false, scroll = false;
};
LockKeys lockKeys();

void copyHtml(const QString& html); // programs that take plain text get it as it stands
