#include "screens/openers.h"

#include <QHash>

static QHash<QString, Opener>& openers() {
    static QHash<QString, Opener> all;
    return all;
}

void RegisterOpener(const QString& screen, Opener opener) {
    if (opener)
        openers().insert(screen.toUpper(), std::move(opener));
    else
        openers().remove(screen.toUpper());
}

QStringList KnownScreens() {
    QStringList screens = openers().keys();
    screens.sort();
    return screens;
}

bool CanOpen(const QString& screen) { return openers().contains(screen.toUpper()); }

bool OpenScreen(const Opening& opening) {
    const Opener opener = openers().value(opening.screen.toUpper());
    if (opener) opener(opening);
    return bool(opener);
}
