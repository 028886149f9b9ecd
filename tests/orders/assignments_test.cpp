#include "controls/grid.h"
#include "controls/number_edit.h"
#include "orders/screens.h"
#include "screens/requests.h"
#include "screens/scroll_form.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/statements.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QAbstractButton>
#include <QMenu>
#include <QTabWidget>

namespace {

class Assignments : public testing::Test {
protected:
    Assignments() { RegisterOrderScreens(); }

    TBaseScrollForm& open(const Opening& opening) {
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        if (!OpenScreen(opening) || !OpenScreenWithID(opening.screen)) throw std::runtime_error("Nothing opened.");
        return *OpenScreenWithID<TBaseScrollForm>(opening.screen);
    }
    TBaseScrollForm& stored() { return open({.screen = "OA02", .record = assignment}); }

    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }
    std::string row(const char* columns) const {
        return db1
            .Query(QString("SELECT %1 FROM OrderAssignment WHERE Assignment_ID = '%2'").arg(columns, assignment))
            .joined(0, "|")
            .toStdString();
    }

    DemoSession session;
    const QString assignment = one("SELECT MIN(Assignment_ID) FROM OrderAssignment WHERE End_Actual_Date IS NULL");
};

} // namespace

TEST_F(Assignments, AreOpenedWithFewStatements) {
    stored().close(); // what is asked once in a session
    const qsizetype start = InternalLog().size();
    TBaseScrollForm& form = stored();
    EXPECT_LE(statementsSince(start).size(), 10) << statementsSince(start).join('\n').toStdString();
    auto& pages = *form.findChild<QTabWidget*>("pages");
    for (int i = 0; i < pages.count(); ++i) {
        pages.setCurrentIndex(i);
        shoot(form, ("assignment" + std::to_string(i)).c_str());
    }
}

// A temporary order that is worked on by the week, and two people who accept it.
class WorkedOrder : public Assignments {
protected:
    WorkedOrder() {
        db1.Execute(QString("UPDATE OrderMaster SET Quantity_Needed = 2, RateRGPay = 18.5, RateRGBill = 27.5, "
                            "RateOTPay = 27.75, RateOTBill "
                            "= 41.25, RateDTPay = 37, RateDTBill = 55, ACAFee_Amount = 0.35 WHERE Order_ID = '%1'")
                        .arg(order));
    }
    bool offer(const QString& employee, const std::function<void(TBForm&)>& answer) {
        const InNextDialog window([&](QDialog& dialog) { answer(dynamic_cast<TBForm&>(dialog)); });
        return Request(OfferAssignment{order, employee});
    }
    void assign(const QString& employee) {
        EXPECT_TRUE(offer(employee, [&](TBForm& form) {
            form.fieldNamed(u"rbAccepted")->SetEditText("1");
            form.fieldNamed(u"pddtStart")->SetEditText("03/01/2027 08:00 AM");
            Type(form, "pdmeEndDate", "03/29/2027");
            shoot(form, "offer");
            Click(form, "Save");
        }));
    }
    QStringList rows(const char* columns) const {
        return db1
            .Query(QString("SELECT %1 FROM OrderAssignment WHERE Order_ID = '%2' ORDER BY Employee_ID")
                       .arg(columns, order))
            .joinedRows("|");
    }
    QStringList people =
        db1.Query("SELECT Employee_ID FROM EmployeeMaster WHERE Status = '1' AND Assignment_Active_Count = 0 AND "
                  "Employee_ID IN (SELECT Employee_ID FROM EmployeePRState) ORDER BY Employee_ID")
            .texts();
    QString order =
        one("SELECT MAX(Order_ID) FROM OrderMaster OM WHERE OrderType = 'T' AND End_Actual_Date IS NULL AND "
            "Order_ID NOT IN (SELECT Order_ID FROM ORDER_SCHEDULE) AND Order_ID NOT IN (SELECT Order_ID "
            "FROM OrderAssignment)");
};

TEST_F(WorkedOrder, IsFilledEndedAndPaidBetterFromItsList) {
    assign(people[0]);
    assign(people[1]);
    const QString common = "|160.00|18.5000|27.7500|37.0000|27.5000|41.2500|55.0000|0.3500|";
    EXPECT_EQ(rows("Employee_ID, ScheduleHoursTotal, RateRGPay, RateOTPay, RateDTPay, RateRGBill, RateOTBill, "
                   "RateDTBill, ACAFee_Amount"),
              QStringList({people[0] + common, people[1] + common}));
    EXPECT_EQ(one("SELECT COUNT(*) FROM OrderAssignment OA, OrderMaster OM WHERE OA.Order_ID = '" + order +
                  "' AND OM.Order_ID = OA.Order_ID AND OA.Division_ID = OM.Division_ID AND OA.Customer_ID = "
                  "OM.Customer_ID AND AssignmentNumber > 0"),
              "2");

    TBaseScrollForm& form = open({.screen = "OM01", .record = order, .detail = "Assignments"});
    auto& list = *form.findChild<TQORGridSQL*>("gridAssignments");
    const auto run = [&](const char* command, const std::function<void(TBForm&)>& fill) {
        const InNextDialog window([&](QDialog& dialog) {
            auto& asked = dynamic_cast<TBForm&>(dialog);
            fill(asked);
            shoot(asked, command);
            Click(asked, "Save");
        });
        QMenu& updates = *form.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Multiple Assignment Updates")->menu();
        Q_EMIT updates.aboutToShow();
        for (QAction* action : updates.actions())
            if (action->text() == command) return action->trigger();
        FAIL() << command;
    };
    ASSERT_TRUE(list.SelectRow({"Employee ID"}, {people[0]}));
    list.SetCellText("Select", "1");
    run("End Selected Assignments", [](TBForm& end) {
        end.fieldNamed(u"pdcbEndReason")->SetEditText("QT");
        end.fieldNamed(u"pdmemoComment")->SetEditText("Has found work at home");
        end.fieldNamed(u"pdckNotToReturn")->SetEditText("1");
    });
    QCoreApplication::processEvents(); // the news of it
    EXPECT_EQ(form.fieldNamed(u"pdlblActive")->GetEditText(), "1");
    for (int row = 1; row <= list.GetRowCount(); ++row) list.SetCellText("Select", "1", row);
    run("Change Selected Pay / Bill Rates", [](TBForm& rates) {
        rates.findChild<QAbstractButton*>("rbAdjust")->click();
        Type(rates, "Adjust", "1.50");
        rates.fieldNamed(u"AdjustBill1Box")->SetEditText("1");
        Type(rates, "AdjustBill1", "2.25");
        Type(rates, "AdjustBill2", "9"); // without its tick
    });
    EXPECT_EQ(
        rows("Employee_ID, RateRGPay, RateOTPay, RateDTPay, RateRGBill, RateOTBill, End_Actual_Reason, DNSBCode"),
        QStringList({people[0] + "|18.5000|27.7500|37.0000|27.5000|41.2500|QT|3|",
                     people[1] + "|20.0000|30.0000|40.0000|29.7500|41.2500||0|"}));
}
