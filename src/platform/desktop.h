#pragma once

#include <QString>

class QDropEvent;
class QWidget;
struct xcb_client_message_event_t;

// Small things that the desktop does for us.

bool openAddress(const QString& address); // in the user's browser or mail program; false when there is none for it
bool openFile(const QString& path);       // also a folder: with what the desktop has for it; only what the program made
void tellMissingPrograms();               // from now on: a file for which the desktop has no program isn't silent
QString spreadsheetProgram();             // empty when there is none
bool dial(const QString& number);         // by the telephone program that the desktop knows

// Asks where to save a file. The name gets the ending of its kind.
QString chooseSaveFile(QWidget* parent, const QString& title, const QString& proposed, const QString& kinds = {}); // empty: nowhere
void saveFile(const QString& path, const QByteArray& content);                                                     // or tells why it can't

void playSound(const QString& file); // a beep when that fails

struct LockKeys {
    bool caps = false, num = false, scroll = false;
};
LockKeys lockKeys();

QString titleOfProgram(int process); // of its first window on this desktop, with that window's role
bool othersAreActive();              // the user works in another program; Qt hears of it some time later

void comeForward(const QWidget& window);                  // also from behind another program
void keepOthersOnTop();                                   // the one that they are active in, above a window of ours that has just opened
void followClose(const xcb_client_message_event_t& wish); // its cross was clicked, which activates it only on some desktops
void layAbove(QWidget* window, QWidget* below);           // of two that are seen already
void copyHtml(const QString& html);                       // programs that take plain text get it as it stands
bool bringsFiles(const QDropEvent& event);                // their paths are no text
