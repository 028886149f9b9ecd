#include "controls/combo.h"
#include "controls/grid.h"
#include "database/logs.h"
#include "employees/lookup.h"
#include "employees/master.h"
#include "employees/screens.h"
#include "screens/list_form.h"
#include "support/person.h"
#include "support/session.h"

#include <QElapsedTimer>
#include <QLineEdit>

namespace {

QString rowOf(const char* sql) { return db1.OKExecuteCommand(QString::fromLatin1(sql), QStringLiteral("|")); }

QStringList statementsSince(qsizetype start) {
    QStringList statements;
    for (const QString& line : InternalLog().mid(start))
        if (line.contains(QLatin1String(">  command ["))) statements.append(line.section(u'[', 1).chopped(1));
    return statements;
}

class Employees : public testing::Test {
protected:
    Employees() { RegisterEmployeeScreens(); }

    TBForm& add(const char* first, const char* last) {
        LoadEmployeeMasterForm({});
        TBForm& master = *OpenScreenWithID(QStringLiteral("EM01"));
        Type(master, "pdeFName", QString::fromLatin1(first));
        Type(master, "pdeLName", QString::fromLatin1(last));
        Type(master, "pdeMPostal", QStringLiteral("60601"));
        session.answers.expect(QStringLiteral("has been successfully added"));
        Press(Qt::Key_F9);
        return master;
    }

    Session session;
};

} // namespace

// A recruiter adds somebody, finds him by a few letters, changes his address and what he can do, and sees it in the list.
TEST_F(Employees, AreFoundChangedAndSeenInTheList) {
    add("Aoife", "O'Fallon").close();

    LoadEmployeeLookup();
    auto& lookup = *OpenScreenWithID<TBaseViewGridForm>(QStringLiteral("EM02"));
    Front(lookup);
    QTest::keyClicks(lookup.findChild<QLineEdit*>(QStringLiteral("pdeEmpCriteria")), QStringLiteral("o'f"));
    Press(Qt::Key_Return);
    ASSERT_EQ(lookup.viewGridSQL().GetRowCount(), 1);
    const QString id = lookup.viewGridSQL().CellText(QStringLiteral("Employee Key"));
    Press(Qt::Key_F3);

    TBForm& master = *OpenScreenWithID(QStringLiteral("EM01"));
    EXPECT_TRUE(master.windowTitle().contains(QLatin1String("Aoife O'Fallon")));
    Type(master, "pdeMAddress1", QStringLiteral("12 \"Long\" Street; 50%"));
    Type(master, "pdeMPostal", QStringLiteral("53202"));
    Type(master, "pdeServiceArea", QStringLiteral("CL/IN"));
    Type(master, "pdeSpecialty", QStringLiteral("ACC"));
    Click(master, "Save");

    EXPECT_EQ(rowOf("SELECT Address1, City, StateCode, ResidencePostalCode FROM EmployeeMaster WHERE Last_Name = 'O''Fallon'"),
              "12 \"Long\" Street; 50%|Milwaukee|WI|53202|");
    EXPECT_EQ(rowOf("SELECT COUNT(*), MIN(Service_Area), MAX(Service_Area) FROM EmployeeServiceArea"), "2|CL|IN|");
    EXPECT_EQ(rowOf("SELECT SpecialtyCode FROM EmployeeSpecialty"), "ACC|");
    LoadEmployeeLookup();
    RefreshEmployeeLookup(true, id);
    EXPECT_EQ(OpenScreenWithID<TBaseViewGridForm>(QStringLiteral("EM02"))->viewGridSQL().CellText(QStringLiteral("City")), "Milwaukee, WI");
}

TEST_F(Employees, OneChangedFieldIsOneUpdateOfItsColumn) {
    TBForm& master = add("Ann", "Lee");
    Type(master, "pdeNickName", QStringLiteral("Annie"));
    const qsizetype start = InternalLog().size();
    Click(master, "Save");
    const QStringList updates = statementsSince(start).filter(QStringLiteral("UPDATE EMPLOYEEMASTER"));
    ASSERT_EQ(updates.size(), 1);
    EXPECT_TRUE(updates[0].startsWith(QLatin1String("UPDATE EMPLOYEEMASTER SET nickname='Annie' WHERE"))) << updates[0].toStdString();
}

TEST_F(Employees, OpenWithFewStatements) {
    TBForm& master = add("Ann", "Lee");
    const QString id = dynamic_cast<TBaseScrollForm&>(master).PrimaryID();
    master.close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    const qsizetype start = InternalLog().size();
    QElapsedTimer clock;
    clock.start();
    LoadEmployeeMasterForm(id);
    EXPECT_LE(statementsSince(start).size(), 10) << statementsSince(start).join(u'\n').toStdString();
    RecordProperty("milliseconds", int(clock.elapsed()));
}

// A code that doesn't exist takes the whole save back, and what was typed stays.
TEST_F(Employees, AWrongServiceAreaStoresNothing) {
    TBForm& master = add("Ann", "Lee");
    Type(master, "pdeNickName", QStringLiteral("Annie"));
    Type(master, "pdeServiceArea", QStringLiteral("CL/NOPE"));
    session.answers.expect(QStringLiteral("Code - NOPE isn't a valid service area"));
    Click(master, "Save");
    EXPECT_EQ(rowOf("SELECT nickname, service_area FROM EmployeeMaster"), "|CL|");
    EXPECT_EQ(master.fieldNamed(u"pdeNickName")->GetEditText(), "Annie");
    EXPECT_TRUE(master.AnyChanges());
}
