#include "screens/openers.h"

#include "database/record_facts.h"

#include <QHash>

#include <algorithm>

namespace {
struct Way {
    Opener open;
    std::function<bool()> isAllowed;
};
} // namespace

static QHash<QString, Way>& openers() {
    static QHash<QString, Way> all;
    return all;
}

void RegisterOpener(const QString& screen, Opener opener, std::function<bool()> isAllowed) {
    if (opener)
        openers().insert(screen.toUpper(), {std::move(opener), std::move(isAllowed)});
    else
        openers().remove(screen.toUpper());
}

QStringList KnownScreens() {
    QStringList screens = openers().keys();
    screens.sort();
    return screens;
}

bool CanOpen(const QString& screen) {
    const Way way = openers().value(screen.toUpper());
    return way.open && (!way.isAllowed || way.isAllowed());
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
    const Opener opener = openers().value(opening.screen.toUpper()).open;
    if (opener && maySeeOwner(opening)) opener(opening);
    return bool(opener);
}
