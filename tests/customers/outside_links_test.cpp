/*
 * Clicks the links to outside services on customers, divisions and contacts and compares the
 * addresses and requests that result. Network catches what would go to the browser, PlayedService
 * answers in place of the time-sheet service, and Opened notes what is sent to it by hand. Each
 * screen is tried with one record that the service knows and one that it doesn't.
 */
#include "customers/screens.h"
#include "database/outside_services.h"
#include "screens/forms/scroll_form.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/played_service.h"
#include "support/windows.h"

#include <QDesktopServices>
#include <QPushButton>
#include <QScopedValueRollback>

struct Network : QObject { // as a browser shows it
    Q_OBJECT
public:
    // From here until the destructor runs, https addresses that Qt is asked to open go to show(),
    // which is found by its name and so has to be a slot.
    Network() { QDesktopServices::setUrlHandler("https", this, "show"); }
    ~Network() override { QDesktopServices::unsetUrlHandler("https"); }
    Q_SLOT void show(const QUrl& address) { shown += address.toString(QUrl::FullyEncoded); }
    QStringList shown;
};

// The time-sheet service shows whom it knows and hears of their changes; the professional network is asked for anybody.
TEST(OutsideLinks, LeadToWhatOthersKnow) {
    DemoSession session;
    RegisterCustomerScreens();
    const PlayedService service({PlayedService::Answer{"ProviderType", "taken"}});
    const QScopedValueRollback hub(TempBuddy, TempBuddySystemInfo{"u", "p", "h", "p", "u", service.address(), "k", "https://sheets.test"});
    // One record of each kind gets a number, 77, 8 or 9; 0 means that the service doesn't know it.
    // The messages are emptied as nobody is there to close them.
    db1.Execute("UPDATE CustomerMaster SET TempBuddyId = CASE Customer_ID WHEN '00000003' THEN 77 ELSE 0 END "
                "UPDATE DivisionMaster SET TempBuddyUUID = CASE Division_ID WHEN '00000006' THEN 8 ELSE 0 END, Alert_Message = NULL "
                "UPDATE ContactMaster SET TempBuddyUUID = CASE Contact_ID WHEN '00000009' THEN 9 ELSE 0 END");
    const Opened sent({"TEMPBUDDY"});
    const Network network;
    QStringList told;
    for (const auto& [screen, keys, field] : {std::tuple("CM02", QStringList{"00000003", "00000004"}, "pdeLegal_Name"),
                                              {"DV02", {"00000006", "00000007"}, "pdmePhone"},
                                              {"CT03", {"00000009", "00000012"}, "pdeNickName"}})
        for (const QString& key : keys) {
            SCOPED_TRACE(screen);
            OpenScreen({.screen = screen, .record = key});
            auto& master = *OpenScreenWithID<TBaseScrollForm>(screen);
            // A link that is disabled is passed over, which is why the second record of each pair
            // adds no time-sheet address.
            for (auto* link : master.findChildren<QPushButton*>())
                if (link->isEnabled() && link->text().contains(QRegularExpression("LinkedIn|TempBuddy"))) link->click();
            if (QString(screen) != "CM02") Click(master, "Send to TempBuddy");
            Type(master, field, "3125550111");
            Click(master, "Save");
            QCoreApplication::processEvents(); // lists hear of it
        }
    // The address of the sheets ends in 77 for the division and the contact too: it is their
    // customer's number.
    const QString companies = "https://www.linkedin.com/search/results/companies/?keywords=",
                  people = "https://www.linkedin.com/search/results/people/?keywords=",
                  sheets = "https://sheets.test/web/rec/displayClient/77/";
    EXPECT_EQ(network.shown,
              QStringList({companies + "Harmon%20%26%20Wells", sheets, companies + "Midway%20Plastics", sheets,
                           companies + "Harmon%20%26%20Wells", people + "Beatriz%20Kowalski%20Company%3AHarmon%20%26%20Wells", sheets,
                           companies + "Midway%20Plastics", people + "Carolyn%20Campbell%20Company%3AMidway%20Plastics"}));
    // Keeps the part from DataType on and shortens the rest, so
    // "&ParameterName=id&ParameterValue=3" becomes " Value=3".
    for (const QByteArray& request : service.requests)
        told += request.mid(request.indexOf("DataType")).replace("&ParameterName=id&Parameter", " ");
    for (const Opening& one : sent) told += one.context + one.owner + one.record;
    // Three changes are told for six saves, those of the known records, but all four divisions and
    // contacts were sent by hand.
    EXPECT_EQ(told.join(u'|'), "DataType=Company&EventType=Updated Value=00000003|DataType=Location&EventType=Updated Value=00000006|"
                               "DataType=Contact&EventType=Updated Value=00000009|DV00000006|DV00000007|CT00000009|CT00000012");
}

#include "outside_links_test.moc"
