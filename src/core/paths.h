#pragma once

#include <QString>

// The two folders of the client, each ending in "/": what is installed is only read, what is written belongs to the
// user.
QString GetReadOnlyPathApplication();
QString GetReadWritePathUser();

// The option -RWPATH= and tests put the user's folder elsewhere: into <path>/Calvane/. An empty text returns to the
// usual place.
void SetForcedPath(const QString& path);
void SetApplicationPath(const QString& path);

QString WorkIniFile(); // this workstation's settings

// Files come from places where letter case does not matter. Gives the path as it exists, or as it was asked for.
QString FindFile(const QString& path);

QString AddBackSlash(const QString& path); // with "/" at its end, unless empty
QString ChangeExtension(const QString& path, const QString& extension);
QString AppendToFileName(const QString& path, const QString& text); // a.txt and -1: a-1.txt
QString NonExistingFileName(const QString& path);

// A name that comes from outside keeps its last part only; nothing usable gives an empty text.
QString SafeFileName(const QString& name);
