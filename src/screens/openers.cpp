#include "screens/openers.h"

#include "database/record_facts.h"
#include "screens/session/user.h"

#include <QHash>

#include <algorithm>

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

bool CanOpen(const QString& screen) {
    static const QHash<QString, bool TUser::*> profile{// whichever window leads there
                                                       {"CM08", &TUser::IsBillingView},
                                                       {"DOSSIER", &TUser::IsPrintDossier},
                                                       {"EM18", &TUser::IsPayrollView}};
    const QString name = screen.toUpper();
    const auto mark = profile.value(name);
    return openers().contains(name) && (!mark || User.*mark);
}

// Whose record somebody may not see, of him he opens no list, no page and no new entry. The records themselves ask when
// they are loaded.
static bool maySeeOwner(const Opening& opening) {
    static const QStringList records{"EM01", "DV02", "CT03", "OM01", "OM08", "OA02"}; // their owner is of another kind
    const QString kind = !opening.context.isEmpty()         ? opening.context
                         : records.contains(opening.screen) ? QString()
                                                            : opening.screen.left(2);
    const QStringList owners = opening.owner.split(u';', Qt::SkipEmptyParts);
    return std::ranges::all_of(owners, [&](const QString& owner) { return CheckBranchSecurity(kind, owner); });
}

bool OpenScreen(const Opening& opening) {
    const Opener opener = openers().value(opening.screen.toUpper());
    if (opener && maySeeOwner(opening)) opener(opening);
    return bool(opener);
}
