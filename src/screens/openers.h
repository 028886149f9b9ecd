#pragma once

#include <QStringList>
#include <functional>

// Screens of one subject open those of another by the screen's id, so that no subject folder needs another. A screen
// registers how it is opened; what nobody has registered is greyed out where it is offered.
struct Opening {
    QString screen;                                // "EM01"
    QString record;                                // the record's own key; empty for a new one
    QString owner;                                 // whose it is: the employee of an education, of a list, of a history, of a dossier
    QString detail;                                // a page, a mode: what the screen itself defines
    QString context;                               // the kind of the owner where it may be any: "EM", "CM", ...
    std::function<void(const QString& key)> added; // told once a new record is stored, see TBaseForm::OnAdded, or one is picked
};

using Opener = std::function<void(const Opening&)>;

// An empty opener takes it away. What the user's profile must allow, whichever window leads there, is asked each time.
void RegisterOpener(const QString& screen, Opener opener, std::function<bool()> isAllowed = {});
bool CanOpen(const QString& screen); // it is there, and the user is allowed it
QStringList KnownScreens();
bool OpenScreen(const Opening& opening); // false when nobody knows the screen
