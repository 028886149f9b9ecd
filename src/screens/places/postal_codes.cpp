/*
 * Turns a key or a typed code into a place by querying CodeGeoLocation. A typed code is first
 * translated to its key, which then takes the same read as a key stored on a record, so both
 * follow the same rules for 0 and for a key without a row.
 */
#include "screens/places/postal_codes.h"

#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"

std::optional<PostalPlace> GotGeoAddress(const QString& key) {
    if (QORStrToInt(key) == 0) return {}; // an address that was never filled in holds 0
    // The joins are inner ones: a location whose county or country has no description row comes
    // back empty too, and is reported like a missing key.
    const ResultSet place = db1.Query(QString("SELECT G.City, G.StateCode, G.PostalCode, F.Description, C.Description "
                                              "FROM CodeGeoLocation G, CodeFIPS F, CodeGeoCountry C "
                                              "WHERE F.Code = G.County AND C.Code = G.Country AND G.GeoLocationKey = %1")
                                          .arg(QORStrToInt(key)));
    if (!place.isEmpty())
        return PostalPlace{key.trimmed(), place.value(0, 2), place.value(0, 0), place.value(0, 1), place.value(0, 3), place.value(0, 4)};
    showError("The Postal code information on this record is incorrect.\r\n\r\n"
              "This can happen if your system adminstrator has edited the postal\r\n"
              "codes incorrectly, or if new postal codes have been added to your\r\n"
              "system from a third party source or contractor.\r\n\r\n"
              "Please edit the postal code information on this record and save it again.\r\n");
    // Unlike the nothing returned for 0, this place has a value but no city, so its cityState() is
    // empty.
    return PostalPlace{.key = key.trimmed()};
}

int CountPlaces(const QString& postalCode) {
    return QORStrToInt(db1.ExecuteCommand(QString("SELECT COUNT(*) FROM CodeGeoLocation WHERE PostalCode = ") + QuotedStr(postalCode)));
}

std::optional<PostalPlace> PlaceOfPostalCode(const QString& postalCode) {
    return GotGeoAddress(
        db1.ExecuteCommand(QString("SELECT GeoLocationKey FROM CodeGeoLocation WHERE PostalCode = ") + QuotedStr(postalCode)));
}
