/*
 * Opens the office's web map with the way between two places around a record. ShowRouteMap finds
 * the keys around it, placeOf reads each address through RecordValues, and MapAddress writes both
 * into the configured address, which is empty when no map is set up.
 */
#include "papers/values/route_map.h"

#include "controls/fields/link_edit.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "papers/values/record_values.h"
#include "screens/openers.h"

// The order of the parts has to follow the members of MapPlace.
static MapPlace placeOf(const QString& record, const RecordKeys& keys) {
    QStringList names;
    for (const char* part : {"Address1", "City", "State", "Postal", "Country"}) names += record + part;
    const auto found = RecordValues(names, keys, {});
    return {found[names[0]], found[names[1]], found[names[2]], found[names[3]], found[names[4]]};
}

void ShowRouteMap(const Opening& about) {
    const TQORContext kind = StringToQORContext(about.context);
    RecordKeys keys = KeysAround(kind, about.owner);
    const bool toWork = kind == TQORContext::Assignment;
    // This has to happen before placeOf reads the branch's address by this key.
    if (!toWork) // the branch that looks after him, not the user's
        keys["Branch"] =
            db1.ExecuteCommand("SELECT Branch_ID FROM DivisionMaster WHERE Division_ID = " + QuotedStr(keys.value("Division")));
    const QString address =
        MapAddress(placeOf(toWork ? "EmployeeResidence" : "Branch", keys), placeOf(toWork ? "Division" : "Contact", keys));
    if (address.isEmpty()) return inform("No map has been set up for travel directions.");
    openWebAddress(address);
}
