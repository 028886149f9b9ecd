/*
 * Drives windows that belong to an order against the demo database: its requirements, its career
 * supplement, an applicant's status and the list of applicants. A test first writes the rows it
 * depends on, then opens the window, types and saves, and finally reads the table back. Messages a
 * window will show must be announced to session.answers before the step that raises them. Two
 * tests also listen to recordChanges, because other windows learn of a change that way.
 */
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "orders/screens.h"
#include "schema/demo/cast.h"
#include "screens/forms/record_form.h"
#include "screens/records/record_changes.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

#include <QApplication>
#include <QContextMenuEvent>
#include <QMenu>
#include <QTimer>
#include <QToolButton>

namespace {

class OrderSatellites : public testing::Test {
protected:
    OrderSatellites() { RegisterOrderScreens(); }

    // Forms waiting for deleteLater are destroyed first, so that the lookup by ID cannot meet one
    // left from an earlier call. APPLYSTATUS has to be looked up as UT01; other screens are found
    // under the ID they were opened with.
    static TBForm& open(const Opening& opening) {
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        OpenScreen(opening);
        TBForm* form = OpenScreenWithID(opening.screen == "APPLYSTATUS" ? QString("UT01") : opening.screen);
        if (!form) throw std::runtime_error("Nothing opened.");
        return *form;
    }
    static QString shown(TBForm& form, const char* field) { return form.fieldNamed(QString(field))->GetEditText(); }
    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }

    DemoSession session;
};

} // namespace

TEST_F(OrderSatellites, ARequirementThatTheOrderHasIsShownInsteadOfANewOne) {
    // Leaves exactly one requirement for the order, so the later SELECT by Order_ID alone can mean
    // no other row.
    db1.Execute(QString("DELETE FROM OrderMasterAssignmentRequirements WHERE Order_ID = '%1' "
                        "INSERT INTO OrderMasterAssignmentRequirements (Order_ID, Assignment_Requirement, Comment) "
                        "VALUES ('%1', 'B01', 'Within a month')")
                    .arg(cast::openOrder));
    TBForm& form = open({.screen = "OM18", .owner = cast::openOrder});
    session.answers.expect("This Requirement is not valid.");
    Type(form, "pdeAssignmentRequirement", "XXX");
    EXPECT_EQ_SOON(shown(form, "pdeAssignmentRequirement"), "");
    // B01 is the code stored above. Typing it fetches the stored comment, and saving then changes
    // that row.
    Type(form, "pdeAssignmentRequirement", "B01");
    EXPECT_EQ(shown(form, "pdeComment"), "Within a month");
    Type(form, "pdeComment", "At once");
    Click(form, "Save");
    EXPECT_EQ(one(QString("SELECT Comment FROM OrderMasterAssignmentRequirements WHERE Order_ID = '%1'").arg(cast::openOrder)), "At once");
}

TEST_F(OrderSatellites, ASupplementBeginsWithTheTermsOfItsDivision) {
    const QString division = one(QString("SELECT Division_ID FROM OrderMaster WHERE Order_ID = '%1'").arg(cast::careerOpen)),
                  contact = one("SELECT MIN(Contact_ID) FROM ContactMaster WHERE Division_ID = '" + division + "'");
    // Without a supplement of its own the order has to take its values from the division's row,
    // which is replaced here by known ones.
    db1.Execute(QString("DELETE FROM OrderCareerSupplement WHERE Order_ID = '%1' "
                        "DELETE FROM DivisionCareerMaster WHERE Division_ID = '%2' "
                        "INSERT INTO DivisionCareerMaster (Division_ID, Fee_Schedule, Guarantee, ResumeTo_Contact_ID, "
                        "ReferenceCheckBy, Extend_Offer, Interview2_Contact_Name) "
                        "VALUES ('%2', '20', '90', '%3', 'A', 'A', 'Pat Doe')")
                    .arg(cast::careerOpen, division, contact));
    TBForm& form = open({.screen = "OM07", .owner = cast::careerOpen});
    EXPECT_EQ(shown(form, "pdeInterview2"), "Pat Doe");
    // Must exist before the first jump, since it is asked afterwards how many CT03 windows were
    // opened.
    const Opened contacts({"CT03"});
    const auto jump = [&] {
        for (QToolButton* button : form.fieldNamed(u"pdeInterview2")->findChildren<QToolButton*>())
            if (button->toolTip() == "Jump") button->click();
    };
    // Pat Doe is free text and matches no contact, so the first jump ends in a message. The second
    // uses a real contact's name, and the count of 1 below belongs to it alone.
    session.answers.expect("Cannot jump to contact \"Pat Doe\"");
    jump();
    form.fieldNamed(u"pdeInterview2")
        ->SetEditText(one("SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) FROM ContactMaster WHERE Contact_ID = '" + contact + "'"));
    jump();
    ASSERT_EQ(contacts.size(), 1);
    EXPECT_EQ(contacts[0].record, contact);
    shoot(form, "supplement");
    Click(form, "Save");
    // Neither value was typed in the window; both were inserted for the division. joined puts a
    // bar after each value, hence the one at the end.
    EXPECT_EQ(
        db1.Query(
               QString("SELECT Fee_Schedule, ResumeTo_Contact_ID FROM OrderCareerSupplement WHERE Order_ID = '%1'").arg(cast::careerOpen))
            .joined(0, "|"),
        "20|" + contact + '|');
}

TEST_F(OrderSatellites, AnApplicantWhoWasLookedAtWaitsNoLonger) {
    const QString employee = cast::applicant;
    // The table is emptied completely, which is why the query in change needs no WHERE.
    db1.Execute(QString("DELETE FROM portal_jobs_applied INSERT INTO portal_jobs_applied (Order_ID, Employee_ID, "
                        "ApprovalPending, ApprovalPendingType) VALUES ('%1', '%2', GETDATE(), 'WEB')")
                    .arg(cast::openOrder, employee));
    QObject list;
    QString told;
    recordChanges.Listen(&list, "portal_jobs_applied", [&told](const QString& order, QObject*) { told = order; });
    const auto change = [&](const char* now, const char* to) {
        TBForm& form = open({.screen = "APPLYSTATUS", .record = employee, .owner = cast::openOrder, .detail = now});
        EXPECT_EQ(form.windowTitle(), "Change Status Priya Raman");
        form.fieldNamed(u"pdcmbApplyStatus")->SetEditText(to);
        Click(form, "Save");
        return db1.Query("SELECT Review_Status, ApprovalPendingType FROM portal_jobs_applied").joined(0, "|");
    };
    // Saving NEW unchanged stores no status and leaves WEB pending. Going to REV stores the status
    // and clears the pending type.
    EXPECT_EQ(change("NEW", "NEW"), "|WEB|");
    EXPECT_EQ(change("NEW", "REV"), "REV||");
    EXPECT_EQ_SOON(told, cast::openOrder);
}

TEST_F(OrderSatellites, AnApplicantIsAddedToTheOpenMatch) {
    const ResultSet match = db1.Query("SELECT TOP 1 OrderKey, ZentraMATCHKey FROM ZentraMATCHSearches WHERE OrderKey IN "
                                      "(SELECT Order_ID FROM OrderMaster WHERE OrderType = 'T')");
    // With ZMDetail empty, the employee found there at the end can have come from the menu command
    // alone.
    db1.Execute(QString("DELETE FROM ZMDetail DELETE FROM portal_jobs_applied INSERT INTO portal_jobs_applied (Order_ID, "
                        "Employee_ID) VALUES ('%1', '%2')")
                    .arg(match.value(0, 0), cast::applicant));
    QObject openMatch;
    QString told;
    recordChanges.Listen(&openMatch, "ZentraMATCHSearches", [&told](const QString& key, QObject*) { told = key; });
    TBForm& form = open({.screen = "OM01", .record = match.value(0, 0), .detail = "Applied"});
    QWidget& list = form.findChild<TQORGridSQL*>("gridApplied")->view();
    // Queued before the event is sent, because sendEvent does not come back while the menu is
    // open. The timer fires inside the menu's own event loop, triggers the command and closes the
    // menu.
    QTimer::singleShot(0, &form, [] {
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        for (QAction* offer : menu->actions())
            if (offer->text() == "Add Employee To ZentraMATCH") offer->trigger();
        menu->close();
    });
    QContextMenuEvent click(QContextMenuEvent::Keyboard, {5, 5}, list.mapToGlobal(QPoint(5, 5)));
    QApplication::sendEvent(&list, &click);
    EXPECT_EQ(one("SELECT Employee_ID FROM ZMDetail"), cast::applicant);
    // Listeners are told the key of the match, not that of the order.
    EXPECT_EQ_SOON(told, match.value(0, 1));
}
