#pragma once

#include "controls/form/form_part.h"
#include "screens/places/postal_codes.h"

#include <QObject>
#include <functional>

class TQORLabel;
class TQORxEdit;

// The address block of record screens: two lines and a postal code that is resolved to a place when it is left. City,
// county and country are shown, never typed.
//     PostalAddress address{*this};
class PostalAddress : public QObject, public FormPart {
public:
    struct Columns {
        const char* address1 = "Address1";
        const char* address2 = "Address2";
        const char* postalCode = "PostalCode";
        const char* postalPlus = "PostalCodePlus";
        const char* key = "GeoLocationKey";
        const char* names = ""; // put before the names of the controls where a screen has several addresses
        const char* town = "";  // these two where a record may come with a place that the office doesn't know yet
        const char* state = "";
    };

    explicit PostalAddress(FormFields& form) : PostalAddress(form, Columns{}) {}
    PostalAddress(FormFields& form, const Columns& columns);

    void Loaded(const QString& key) override;
    bool Refuses() override;
    void SetPlace(const PostalPlace& place);                  // as if the user had picked it
    void Suggest(const QString& city, const QString& state) { // where the next code is, should nobody know it
        newCity_ = city;
        newState_ = state;
    }
    void CopyFrom(const PostalAddress& other);
    bool SameAs(const PostalAddress& other) const;
    const PostalPlace& place() const { return place_; }
    bool HasPlace(); // a record from elsewhere may come with a code alone, which tells the place
    void OnResolved(std::function<void()> handler) { onResolved_ = std::move(handler); }

    TQORxEdit &address1, &address2, &postalCode, &postalPlus;

private:
    void lookup();
    void resolve(); // the box has been left
    void show(const PostalPlace& place);
    void take(const PostalPlace& place, const QString& code);

    TQORxEdit& key_;
    TQORLabel &shown_, *town_ = nullptr, *state_ = nullptr;
    PostalPlace place_;
    QString newCity_, newState_;
    QString resolved_;   // the code that the place belongs to; leaving the box unchanged asks nothing
    bool waits_ = false; // for the server, which was away when the code was typed
    std::function<void()> onResolved_;
};
