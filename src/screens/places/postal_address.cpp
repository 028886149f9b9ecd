/*
 * Keeps the postal code of an address and the place it belongs to in step. When the user leaves
 * the code's box, resolve compares the code with resolved_, the one last settled, and if it
 * differs finds the place, lets him choose or offers to add it. The result goes through SetPlace
 * to take, which writes place, key and code together and then settles the code. Loaded brings the
 * same fields into line with a record. If the database fails to answer, waits_ marks the code as
 * open, and Refuses tries again.
 */
#include "screens/places/postal_address.h"

#include "controls/fields/label.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "core/messages.h"
#include "core/text.h"
#include "database/database.h"

#include <QRegularExpression>

#include <string>

// The control's name: "pdePostal", or "pdeResidencePostal" in the residence address.
static std::string named(const PostalAddress::Columns& columns, const char* name) { return std::string("pde") + columns.names + name; }

namespace {

// As on an envelope: 60622-1234, or with a blank, as in Canada.
class PostalCodeEdit : public TQORxEdit {
public:
    using TQORxEdit::TQORxEdit;

    // Gives the code as the column can hold it. With a length of 5, "60622-1234", "60622 1234" and
    // "606221234" all give "60622"; what fits is left as typed.
    QString GetEditText() const override {
        const QString typed = TQORxEdit::GetEditText();
        return typed.size() <= length() ? typed : typed.section(u'-', 0, 0).remove(u' ').left(withPlus(typed) ? 5 : length());
    }
    // What stands behind the code has a field of its own.
    void Separate(TQORxEdit& postalPlus) {
        const QString typed = TQORxEdit::GetEditText(), code = GetEditText();
        // Equal means that nothing was cut off. Otherwise "60622-1234" leaves "60622" here and
        // puts "1234" into the other field; an overlong text of another form is just shortened.
        if (typed == code) return;
        if (withPlus(typed)) postalPlus.SetEditText(typed.right(4));
        SetEditText(code);
    }

private:
    int typedLength() const override { return 10; }
    static bool withPlus(const QString& typed) {
        static const QRegularExpression both("^\\d{5}[- ]?\\d{4}$");
        return both.match(typed).hasMatch();
    }
};

} // namespace

PostalAddress::PostalAddress(FormFields& form, const Columns& columns)
    : FormPart(form), address1(form.field<TQORxEdit>(named(columns, "Address1").c_str(), "Address 1", columns.address1)),
      address2(form.field<TQORxEdit>(named(columns, "Address2").c_str(), "Address 2", columns.address2)),
      postalCode(form.field<PostalCodeEdit>(named(columns, "Postal").c_str(), "Postal Code", columns.postalCode)
                     .lookup([this] { lookup(); })
                     .onLeave([this] { resolve(); })),
      postalPlus(form.field<TQORxEdit>(named(columns, "PostalPlus").c_str(), "Plus 4", columns.postalPlus)),
      key_(form.field<TQORxEdit>(named(columns, "GeoLocationKey").c_str(), "", columns.key).numeric()),
      shown_(form.field<TQORLabel>(named(columns, "Place").c_str(), "").wide()) {
    key_.hide();
    // The labels exist only where their columns are named. Other methods test town_ alone and then
    // use state_ as well, so both columns must be named, or neither.
    for (const auto& [label, name, column] : {std::tuple{&town_, "Town", columns.town}, {&state_, "State", columns.state}})
        if (*column) {
            TQORLabel& made = form.field<TQORLabel>(named(columns, name).c_str(), "", column);
            made.hide();
            *label = &made;
        }
}

// The addresses of one record are mostly in the same place, which is asked for once.
static std::optional<PostalPlace> placeOf(const QString& key, const PostalAddress* address, const QList<FormPart*>& parts) {
    for (const FormPart* part : parts) {
        // Stops at the address itself, as those after it may still show the place of an earlier
        // record. An empty key isn't compared, since it names no place.
        if (part == address) break;
        const auto* before = dynamic_cast<const PostalAddress*>(part);
        if (before && !key.isEmpty() && before->place().key == key) return before->place();
    }
    return GotGeoAddress(key);
}

void PostalAddress::Loaded(const QString& record) {
    const QString key = key_.GetEditText();
    if (!record.isEmpty() || key != place_.key) { // a new record may have been given its place already
        PostalPlace place = placeOf(key, this, form().parts()).value_or(PostalPlace{});
        if (place.key.isEmpty() && town_) { // as an import has read it
            place.city = town_->GetEditText().trimmed();
            place.state = state_->GetEditText().trimmed();
            place.postalCode = postalCode.GetEditText();
            Suggest(place.city, place.state);
        }
        show(place);
    }
    // A record without a code gets that of its place. This must come before the next line, so that
    // leaving the box unchanged asks nothing.
    if (postalCode.GetEditText().isEmpty() && !place_.postalCode.isEmpty()) postalCode.Load(place_.postalCode);
    resolved_ = postalCode.GetEditText();
    waits_ = false;
}

void PostalAddress::take(const PostalPlace& place, const QString& code) {
    show(place);
    // Compared as numbers, so that an empty key and "0" count as the same and an address without a
    // place isn't changed for nothing.
    if (QORStrToInt(key_.GetEditText()) != QORStrToInt(place.key)) // with 0 the record loses the names of its old place, too
        key_.SetEditText(place.key.isEmpty() ? "0" : place.key);
    postalCode.SetEditText(code);
    resolved_ = code;
    waits_ = false;
}

// Unlike take alone, this also tells onResolved_; CopyFrom and the failure in resolve don't.
void PostalAddress::SetPlace(const PostalPlace& place) {
    take(place, place.postalCode);
    if (onResolved_) onResolved_();
}

void PostalAddress::CopyFrom(const PostalAddress& other) {
    address1.SetEditText(other.address1.GetEditText());
    address2.SetEditText(other.address2.GetEditText());
    postalPlus.SetEditText(other.postalPlus.GetEditText());
    take(other.place_, other.postalCode.GetEditText()); // also one that the office doesn't know
}

bool PostalAddress::SameAs(const PostalAddress& other) const {
    const auto same = [](const TQORxEdit& one, const TQORxEdit& two) {
        return one.GetEditText().compare(two.GetEditText(), Qt::CaseInsensitive) == 0;
    };
    // Works one way only: an empty code here matches "60622" there, but "60622" here doesn't match
    // an empty one there. So a.SameAs(b) and b.SameAs(a) can differ.
    const auto sameCode = [&](const TQORxEdit& one, const TQORxEdit& two) { return one.GetEditText().isEmpty() || same(one, two); };
    return QORStrToInt(key_.GetEditText()) == QORStrToInt(other.key_.GetEditText()) && same(address1, other.address1) &&
           same(address2, other.address2) && sameCode(postalCode, other.postalCode) && sameCode(postalPlus, other.postalPlus);
}

bool PostalAddress::HasPlace() {
    if (!place_.key.isEmpty()) return true;
    const QString code = postalCode.GetEditText();
    // Asks the user nothing: a code with several places, or with none, leaves the address without
    // one.
    const auto place = CountPlaces(code) == 1 ? PlaceOfPostalCode(code) : std::nullopt;
    if (place) SetPlace(*place);
    resolved_ = place ? code : QString(); // leaving the box asks, even if it holds the same as before
    return place.has_value();
}

void PostalAddress::show(const PostalPlace& place) {
    place_ = place;
    if (town_) {
        town_->SetEditText(place.city);
        state_->SetEditText(place.state);
    }
    QStringList parts{place.cityState(), place.county, place.country};
    parts.removeAll(QString());
    shown_.Load(parts.join("     "));
}

void PostalAddress::lookup() {
    // The constructor makes this field as a PostalCodeEdit, and the cast relies on that.
    static_cast<PostalCodeEdit&>(postalCode).Separate(postalPlus);
    if (const auto place = LookupPostalCode(postalCode.GetEditText())) SetPlace(*place);
    postalCode.FocusEdit();
}

void PostalAddress::resolve() try {
    static_cast<PostalCodeEdit&>(postalCode).Separate(postalPlus);
    const QString code = postalCode.GetEditText();
    // Leaving the box with the settled code does nothing, so the user isn't asked twice about the
    // same one.
    if (code == resolved_) return;
    if (code.isEmpty()) return SetPlace({});
    // Several places let the user choose, and a single one is taken at once. If he chooses none of
    // several, he isn't offered a new code but gets the old one back below.
    const bool several = CountPlaces(code) > 1;
    if (const auto place = several ? LookupPostalCode(code) : PlaceOfPostalCode(code)) return SetPlace(*place);

    if (!several && !confirm("Unable to locate Postal Code. Would you like to add this\r"
                             "Postal Code to the list of valid Postal Codes ?")) {
        SetPlace({.postalCode = postalCode.A_QORRequired() ? QString() : code}); // abroad, perhaps: it stands without a town
        return postalCode.FocusEdit();
    }
    // Once added, the code still differs from resolved_, so the second run looks it up and takes
    // its place.
    if (!several && AddPostalCode(code, newCity_, newState_)) return resolve();
    postalCode.SetEditText(resolved_); // he gave up: the old place and its code stay
    postalCode.FocusEdit();
} catch (...) { // no new code with the old town
    // If the database still answers, the old code returns to match the old place. If not, the
    // typed code stays without a place. resolved_ and waits_ are set after take, which would
    // otherwise overwrite them.
    if (db1.Answers()) {
        postalCode.SetEditText(resolved_);
    } else {
        take({}, postalCode.GetEditText());
        resolved_.clear();
        waits_ = true;
    }
    throw;
}

// Makes up for a search that failed for want of the database. True means that the code in the box
// has changed meanwhile; if resolve fails again, its exception goes on to the caller.
bool PostalAddress::Refuses() {
    if (!waits_) return false;
    const QString code = postalCode.GetEditText();
    resolve();
    return postalCode.GetEditText() != code; // he has been asked about it
}
