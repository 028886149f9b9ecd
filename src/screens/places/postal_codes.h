#pragma once

#include <QString>
#include <optional>

// A place of the postal-code table. Records keep only its key; city, state, county and country follow from it.
struct PostalPlace {
    QString key; // GeoLocationKey
    QString postalCode;
    QString city, state, county, country;
    QString cityState() const { return city.isEmpty() ? QString() : city + " / " + state; }
};

// The place of a key; nothing for an empty key. A key that leads nowhere is reported and gives an empty place.
std::optional<PostalPlace> GotGeoAddress(const QString& key);

// What a typed code stands for: one place, several to choose from, or none.
int CountPlaces(const QString& postalCode);
std::optional<PostalPlace> PlaceOfPostalCode(const QString& postalCode);

// Windows: pick a place, add a code that is missing (true when it was stored), keep the table.
std::optional<PostalPlace> LookupPostalCode(const QString& postalCode);
bool AddPostalCode(const QString& postalCode, const QString& city = {}, const QString& state = {});
void ManagePostalCodes();
