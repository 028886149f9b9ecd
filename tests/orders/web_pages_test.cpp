/*
 * Publishes orders through the screen OM09 and reads the files that come out: a page for the
 * order, index pages by job and by city, a picture, and the list .published, which tells a later
 * run what is its own. The fixture writes templates to the session's folder, names them in the ini
 * file and leaves one order to publish. Saving also keeps the folder that was typed, so a screen
 * opened later starts from it.
 */
#include "core/ini_file.h"
#include "core/paths.h"
#include "orders/screens.h"
#include "screens/forms/scroll_form.h"
#include "screens/openers.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

#include <QDir>
#include <QLabel>

namespace {

class OrderPages : public testing::Test {
protected:
    OrderPages() {
        RegisterOrderScreens();
        // Names between $$ are replaced, and a pair of $$RepeatRow$$ encloses what is written once
        // for each order. The city template has only one such mark, and a table is still expected
        // in the city index.
        for (const auto& [name, text] :
             {std::pair{"order.htm", "<h1>$$bestjobtitle$$</h1>$$OrderType$$ $$AuthorizedName$$\n"
                                     "$$JobDescription$$ [$$OrderPayRate$$] $$OrderScheduleHours$$"},
              {"titles.htm", "$$OrderType$$ jobs: $$RepeatRow$$$$OrderKey$$ $$City$$ $$JobDescription$$;$$RepeatRow$$ end"},
              {"places.htm", "only one $$RepeatRow$$"}})
            write(name, text);
        const QString keys[] = {"OrderTempTemplate",       "OrderCareerTemplate", "OrderGeoIndexTemplate",
                                "OrderTitleIndexTemplate", "OrderOutputDir",      "OrderSiteTemplate"};
        const QString values[] = {at("order.htm"), at("order.htm"), at("places.htm"), at("titles.htm"), at("site"), "none"};
        TIniFile settings(WorkIniFile());
        for (int i = 0; i < 6; ++i) settings.WriteString("OrderPublishingConfiguration", keys[i], values[i]);

        // Only the order under test stays on the list. Its purchase order and invoice fields are
        // filled because saving drops an order that lacks what its customer requires, as the
        // second test shows for the purchase order.
        db1.Execute("UPDATE OrderMaster SET WebIsPublished = 0");
        db1.ExecuteWith("UPDATE OrderMaster SET WebIsPublished = 1, Status = '1', Client_Job_Title = ?, job_description = ?, "
                        "RateRGPay = 1234.5, Schedule_Weekly_Hours = 37.5, PurchaseOrder = 'x', InvoiceField01Data = 'x', "
                        "InvoiceField02Data = 'x', InvoiceField03Data = 'x' WHERE Order_ID = ?",
                        {QString("Dreher"), QString("Łódź"), order});
    }
    QString at(const QString& name) const { return session.folder() + '/' + name; }
    void write(const QString& name, const char* text) const {
        QDir().mkpath(QFileInfo(at(name)).path());
        QFile file(at(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
    }
    QString text(const QString& name) const {
        QFile file(at(name));
        return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : "(none)";
    }
    static TBaseScrollForm& open() {
        // A closed screen that still waits for its deferred delete could be found by its ID.
        // Delivering those events first leaves only the new one to find.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        OpenScreen({.screen = "OM09"});
        return *OpenScreenWithID<TBaseScrollForm>("OM09");
    }

    DemoSession session;
    // Read from the database while the fixture is built, so it has to be declared after session.
    const QString order = db1.ExecuteCommand("SELECT MIN(Order_ID) FROM OrderMaster WHERE OrderType = 'T'");
};

} // namespace

TEST_F(OrderPages, AreMadeFromTemplates) {
    write("WWWlogo.gif", "a picture");
    SetApplicationPath(session.folder());
    const auto installed = qScopeGuard([] { SetApplicationPath({}); });
    TBaseScrollForm& form = open();
    EXPECT_EQ(form.findChild<QLabel*>("lblCounts")->text(),
              "(No Career Orders to Publish)\n1 Possible Temp Order to Publish\n(1 Total Possible Orders to Publish)");
    shoot(form, "publishing");
    Type(form, "pdepubdir", at("jobs"));
    session.answers.expect("The selected orders have been created");
    Click(form, "Save");
    // Letters beyond ASCII are written as their character numbers, 321 for the first of the three,
    // and the rate 1234.5 becomes 1,234.50.
    EXPECT_EQ(text("jobs/orders/om" + order + ".htm"),
              "<h1>Dreher</h1>Temporary Calvane Staffing\n&#321;&#243;d&#378; [1,234.50] 37.5\r\n");
    const QString city = db1.ExecuteCommand("SELECT City FROM DivisionMaster DM, OrderMaster OM WHERE DM.Division_ID = "
                                            "OM.Division_ID AND Order_ID = '" +
                                            order + "'");
    EXPECT_EQ(text("jobs/TempIndexJob.htm"), "Temporary jobs: " + order + ' ' + city + " &#321;&#243;d&#378;; end\r\n");
    // There is no career order, so the repeated part occurs zero times and the blanks on either
    // side of it meet.
    EXPECT_EQ(text("jobs/CareerIndexJob.htm"), "Career jobs:  end\r\n");
    EXPECT_TRUE(text("jobs/TempIndexCity.htm").contains("<td><b>City</b></td><td><b>Job Title</b></td></tr>"));
    EXPECT_TRUE(text("jobs/TempIndexCity.htm").contains(city + "</td><td><a href=\"orders\\om" + order + ".htm\">Dreher</a>"));
    EXPECT_EQ(text("jobs/index.htm") + text("jobs/WWWlogo.gif"), "(none)a picture");
    EXPECT_TRUE(text("jobs/.published").contains("WWWlogo.gif")) << "it is replaced the next time";
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM OrderMaster WHERE WebPublishDate > DATEADD(day, -1, GETDATE())"), "1");
    EXPECT_EQ(shown(open(), "pdepubdir"), at("jobs")) << "the next time, too";
}

// The folder may be anybody's: a home, a web site with more than orders.
TEST_F(OrderPages, TakeTheirOwnPlaceOnly) {
    write("site/orders/notes.txt", "mine");
    write("start.htm", "$$AuthorizedName$$ needs you");
    // Puts a second order on the list without the purchase order that its customer now requires,
    // so saving drops it and says so.
    db1.Execute("UPDATE CustomerBillingProfile SET PurchaseOrderRequired = 1 UPDATE OrderMaster SET WebIsPublished = 1, Status = '1', "
                "PurchaseOrder = NULL WHERE Order_ID = (SELECT MAX(Order_ID) FROM OrderMaster WHERE OrderType = 'T')");
    Type(open(), "pdeMasterTemplate", at("start.htm"));
    session.answers.expect("Some orders have been removed from the Web Publishing list.");
    session.answers.expect("The selected orders have been created");
    Click(open(), "Save");
    EXPECT_EQ(text("site/index.htm") + text("site/default.htm"), "Calvane Staffing needs you\r\nCalvane Staffing needs you\r\n");
    db1.Execute("UPDATE OrderMaster SET WebIsPublished = 0");
    // Nothing is left to publish now. No keeps the old page; Yes, further down, takes it away but
    // spares notes.txt, which isn't one of the published files.
    session.answers.expect("You are about to replace the pages", Answer::No);
    Click(open(), "Save");
    EXPECT_NE(text("site/orders/om" + order + ".htm"), "(none)");
    session.answers.expect("You are about to replace the pages", Answer::Yes);
    session.answers.expect("The selected orders have been created");
    Click(open(), "Save");
    EXPECT_EQ(text("site/orders/om" + order + ".htm"), "(none)");
    EXPECT_FALSE(text("site/.published").contains(order)) << "nor will it be taken away once more, should somebody put it there";
    EXPECT_EQ(text("site/orders/notes.txt"), "mine");

    // A file that has the name of a page but wasn't published into this folder stops the run
    // before it is overwritten.
    write("other/TempIndexJob.htm", "mine");
    TBaseScrollForm& form = open();
    Type(form, "pdepubdir", at("other"));
    session.answers.expect("TempIndexJob.htm\r\n\r\nThis file is not one of the published pages.");
    Click(form, "Save");
    EXPECT_EQ(text("other/TempIndexJob.htm"), "mine");
    session.answers.expect("The Temp Order template file was not found at this location.");
    Type(form, "pdeTempOrderTemplate", at("nowhere.htm"));
    // Gives a message that was posted, not shown at once, its turn before the test ends.
    QCoreApplication::processEvents();
}
