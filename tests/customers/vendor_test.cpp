/*
 * Takes an affiliated vendor through its screen from the first save to the deletion, and checks
 * the stored row after each step. The fixture registers the screens and keeps the demo session;
 * vendor() opens the window, and stored() reads columns of one vendor back. The other two tests
 * cover a deletion that is refused because assignments name the vendor, and a postal code whose
 * lookup fails.
 */
#include "customers/screens.h"
#include "screens/forms/scroll_form.h"
#include "screens/places/postal_codes.h"
#include "screens/records/record_changes.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

namespace {

const QString vendorScreen = "AV01";

class Vendors : public testing::Test {
protected:
    Vendors() { RegisterCustomerScreens(); }

    // Pending deletions of closed windows are carried out first, so that the window found
    // afterwards is the one just opened.
    static TBaseScrollForm& vendor(const Opening& opening) {
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        if (!OpenScreen(opening) || !OpenScreenWithID(vendorScreen)) throw std::runtime_error("No vendor opened.");
        return *OpenScreenWithID<TBaseScrollForm>(vendorScreen);
    }
    // A vendor who doesn't exist gives an empty string, while an existing one with an empty column
    // gives "|". The deletion checks rely on that difference.
    static QString stored(const QString& id, const char* columns) {
        return db1.Query(QString("SELECT %1 FROM VendorAffiliated WHERE Vendor_ID = '%2'").arg(QLatin1String(columns), id)).joined(0, "|");
    }

    DemoSession session;
};

} // namespace

TEST_F(Vendors, AreAddedChangedAndDeleted) {
    // Takes a code that belongs to a single place, so that typing it leaves no choice between
    // towns.
    const QString code = db1.ExecuteCommand("SELECT MIN(PostalCode) FROM CodeGeoLocation WHERE PostalCode IN "
                                            "(SELECT PostalCode FROM CodeGeoLocation GROUP BY PostalCode HAVING COUNT(*) = 1)");
    const auto place = PlaceOfPostalCode(code);
    ASSERT_TRUE(place);

    TBaseScrollForm& added = vendor({.screen = vendorScreen});
    Type(added, "pdeVendorName", "O'Neil Partners");
    // The first save is refused for want of a postal code, and the window stays open with the name
    // in it.
    session.answers.expect("Postal Code");
    Click(added, "Save");

    Type(added, "pdePostal", code);
    Type(added, "pdmeFederalID", "123456789");
    session.answers.expect("O'Neil Partners has been successfully added");
    Click(added, "Save");
    const QString id = added.PrimaryID();
    ASSERT_FALSE(id.isEmpty());
    // Classification and IsThirdParty were not typed, so these are what a new vendor starts with.
    // The location key and the city come from the postal code.
    EXPECT_EQ(stored(id, "Vendor_Name, Federal_ID, Classification, IsThirdParty, GeoLocationKey, City"),
              "O'Neil Partners|123456789|STF|0|" + place->key + u'|' + place->city + u'|');
    EXPECT_EQ(added.windowTitle(), "Affiliated Vendor - O'Neil Partners");
    EXPECT_FALSE(added.AnyChanges());
    shoot(added, "AddedVendor");

    Type(added, "pdeContactName", "Ann");
    Click(added, "Save"); // says nothing this time
    EXPECT_FALSE(added.isVisible());
    EXPECT_EQ(stored(id, "Contact_Name"), "Ann|");

    TBaseScrollForm& gone = vendor({.screen = vendorScreen, .record = id});
    shoot(gone, "Vendor");
    EXPECT_FALSE(gone.fieldNamed(u"pdeEmailLabel1")->isVisible()); // the office has named the address
    EXPECT_EQ(gone.fieldNamed(u"pdeContactName")->GetEditText(), "Ann");
    // Answering No must leave the row alone; the same click is then repeated with Yes.
    session.answers.expect("Delete the information for vendor \"O'Neil Partners\" ?", Answer::No);
    Click(gone, "Delete");
    EXPECT_NE(stored(id, "Vendor_ID"), "");
    session.answers.expect("Delete the information for vendor \"O'Neil Partners\" ?", Answer::Yes);
    session.answers.expect("Record deleted");
    QObject list; // that still shows him
    QStringList deleted;
    recordChanges.Listen(&list, "VendorAffiliated", [&](const QString& key, QObject*) { deleted.append(key); });
    Click(gone, "Delete");
    EXPECT_FALSE(gone.isVisible());
    EXPECT_EQ_SOON(deleted, QStringList{id});
    EXPECT_EQ(stored(id, "Vendor_ID"), "");
}

TEST_F(Vendors, StayWhileAnAssignmentNamesThem) {
    // The UPDATE has no WHERE, so each assignment in the table names this vendor.
    db1.Execute("INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name, PostalCode) VALUES ('ZZ000001', 'Partners', '00000') "
                "UPDATE OrderAssignment SET VendorKey = 'ZZ000001'");
    TBaseScrollForm& kept = vendor({.screen = vendorScreen, .record = "ZZ000001"});
    session.answers.expect("This vendor can't be deleted because of");
    Click(kept, "Delete");
    EXPECT_TRUE(kept.isVisible());
    EXPECT_EQ(stored("ZZ000001", "Vendor_Name"), "Partners|");
    kept.close();
}

TEST_F(Vendors, KeepTheirPostalCodeWhenTheNewOneCannotBeLookedUp) {
    // Both codes come from one result, so they differ. The test needs at least two rows here.
    const ResultSet codes = db1.Query("SELECT PostalCode FROM CodeGeoLocation GROUP BY PostalCode HAVING COUNT(*) = 1");
    TBaseScrollForm& screen = vendor({.screen = vendorScreen});
    Type(screen, "pdePostal", codes.value(0, 0));
    // Without this table the lookup of the second code fails. The field must then go back to the
    // first code, or code and town would no longer match.
    Define("DROP TABLE CodeFIPS");
    session.answers.expect("CodeFIPS");
    Type(screen, "pdePostal", codes.value(1, 0));
    EXPECT_EQ(screen.fieldNamed(u"pdePostal")->GetEditText(), codes.value(0, 0)); // which the town belongs to
}
