/*
 * Puts a test in front of the registered employee screens and hands it a filled-in master form,
 * alone or with further screens to follow, or a stored shift. Both ways to a new employee open the
 * master first and then type through the private enter; only add goes on to save. The forms come
 * back as references, which hold no longer than the form itself.
 */
#pragma once

#include "employees/master.h"
#include "employees/screens.h"
#include "screens/forms/scroll_form.h"
#include "support/person.h"
#include "support/session.h"
#include "support/statements.h"

// Closed forms may still wait for their DeferredDelete event; it is delivered first, or they could
// count as open.
inline bool allScreensClosed() {
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    return g_wq.NewWindow() == 1 && g_wq.forms().isEmpty();
}

// A user at work with employees.
class Employees : public testing::Test {
protected:
    Employees() { RegisterEmployeeScreens(); }

    TBaseScrollForm& add(const char* first, const char* last) {
        LoadEmployeeMasterForm({});
        TBaseScrollForm& master = enter(first, last);
        session.answers.expect("has been successfully added");
        Press(Qt::Key_F9);
        return master;
    }

    // The office says which screens follow the master.
    TBaseScrollForm& beginDirectedAdd(const char* first, const char* last, const QStringList& steps = {"EM11", "EM04"}) {
        // Moves the other screens back by 20 to make room: EM11 then gets position 2 and EM04
        // position 3. The sequence is read again before the add begins, so that it follows the new
        // order.
        db1.Execute("UPDATE CFG_ScreenSequence SET Position = Position + 20 WHERE ContextID = 1 AND ScreenID <> 'EM01'");
        for (int i = 0; i < steps.size(); ++i)
            db1.Execute(QString("UPDATE CFG_ScreenSequence SET Position = %1 WHERE ScreenID = '%2'").arg(i + 2).arg(steps[i]));
        ReadScreenIDs();
        LoadDirectedAdd();
        return enter(first, last);
    }

    // A shift as a packer for Dock & Yard.
    static void addShift(const QString& employee, const QString& day, const char* start, int minutes) {
        // Customer, order and assignment have fixed keys, and the same text '%2 %3' ties the
        // schedule to the assignment's.
        db1.Execute(QString("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000003', 'Dock & Yard') "
                            "INSERT INTO OrderMaster (Order_ID, Customer_ID, Position_Title) VALUES ('00000005', "
                            "'00000003', 'Packer') "
                            "INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Customer_ID) VALUES "
                            "('00000009', '00000005', '%1', '00000003') "
                            "INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, "
                            "Quantity_Needed) VALUES ('00000005', '%2', '%2 %3', %4, 1) "
                            "INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) "
                            "VALUES ('00000005', '%2 %3', '00000009')")
                        .arg(employee, day, QLatin1String(start))
                        .arg(minutes));
    }

    Session session;

private:
    static TBaseScrollForm& enter(const char* first, const char* last) {
        // Throws std::bad_cast if the current form is of another kind.
        auto& master = dynamic_cast<TBaseScrollForm&>(*g_wq.CurrentForm());
        Type(master, "pdeFName", QString::fromLatin1(first));
        Type(master, "pdeLName", QString::fromLatin1(last));
        Type(master, "pdeMPostal", "60601");
        return master;
    }
};
