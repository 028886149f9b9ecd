#pragma once

#include <QString>

class TQORDatabase;

// A user's login at the server and his place in the database. Only the administrator's own account may change them.
// Errors have been shown, and are raised unless a login is taken.
bool HasLogin(const QString& userID);
void GiveLogin(const QString& userID, const QString& password, bool administers, bool pays, bool seesNumbers,
               bool entersBackOffice);                                     // unless he has one
void LetAdminister(TQORDatabase& server, const QString& userID, bool may); // write what the desk keeps
void TakeLogin(const QString& userID);                                     // it stays when another database knows it, too
void SetLoginPassword(const QString& userID, const QString& password);
