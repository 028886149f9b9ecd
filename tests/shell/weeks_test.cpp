/*
 * Works the screens as a user would, by typing into named fields and pressing buttons, and then
 * checks the outcome with SQL and in the search lists. Weeks opens, fills, searches and closes
 * screens, and RecruitersWeek adds four ways to enter a person. One session lasts for a whole
 * test, so later steps build on the records of earlier ones and find their ids by name. Screens
 * are closed between the steps, and both tests end by asking BrokenRules for an empty list.
 */
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/sql.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "shell/screens.h"
#include "support/agency_rules.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/person.h"
#include "support/windows.h"

#include <QAction>
#include <QLineEdit>

#include <algorithm>

// A week of those who bring people and customers in, each told from its first call to its last look into the lists.

namespace {

QString one(const QString& sql) { return db1.ExecuteCommand(sql); }

class Weeks : public testing::Test {
protected:
    // Screens are opened by codes such as EM01, so they are registered before a test body runs.
    // The session exists by then, since members are built before the constructor's body.
    Weeks() { RegisterAllScreens(); }

    static constexpr auto open = Open<TBForm>;
    static void fill(TBForm& screen, std::initializer_list<std::pair<const char*, QString>> fields) {
        for (const auto& [field, text] : fields) Type(screen, field, text);
    }
    void closeAll() {
        // A screen that refuses to close fails the test here, instead of staying open into the
        // next step.
        for (TBForm* screen : g_wq.forms()) EXPECT_TRUE(screen->close()) << screen->windowTitle().toStdString();
        // Objects given to deleteLater would otherwise wait for the event loop; this deletes them
        // before the next screen opens.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    static QStringList found(const char* lookup, const QString& text, const char* column) {
        // The cast to a reference throws if the screen is not a list, so only codes of search
        // screens may be passed.
        auto& list = dynamic_cast<TBaseViewGridForm&>(open({.screen = lookup}));
        Front(list);
        auto* find = list.findChild<QLineEdit*>("pdeCriteria");
        find->setFocus();
        // Typing replaces what is selected, so criteria left from an earlier search do not mix
        // with the new ones.
        find->selectAll();
        QTest::keyClicks(find, text);
        Press(Qt::Key_Return);
        QStringList names;
        // Rows are counted from 1, so the last one is GetRowCount() itself.
        for (int row = 1; row <= list.viewGridSQL().GetRowCount(); ++row) names.append(list.viewGridSQL().CellText(column, row));
        return names;
    }

    DemoSession session;
};

class RecruitersWeek : public Weeks {
protected:
    // The phone is ten digits without punctuation, because fromResume cuts it into groups of
    // three, three and four.
    struct Person {
        QString first, last, phone;
    };
    QList<std::pair<const char*, QString>> whoIs(const Person& person) const {
        return {{"pdeFName", person.first}, {"pdeLName", person.last}, {"pdeAddress1", "90210 Clark Street"}, {"pdeMPostal", "60601"}};
    }
    static void type(TBForm& screen, const QList<std::pair<const char*, QString>>& fields) {
        // Not every screen has all of these fields. Those it lacks are skipped, so one list serves
        // each way of entering a person.
        for (const auto& [field, text] : fields)
            if (screen.fieldNamed(QString::fromLatin1(field))) Type(screen, field, text);
    }

    void typed(const Person& person) {
        TBForm& master = open({.screen = "EM01"});
        type(master, whoIs(person));
        Type(master, "pdmePhone", person.phone);
        session.answers.expect("has been successfully added");
        Click(master, "Save");
    }
    // She remembers his second employer when she has gone on already.
    void directed(const Person& person) {
        // Points to the screen that is in front. The lambda below moves it on, so each Type after
        // a go reaches the new screen.
        TBForm* step = &open({.screen = "EM01", .detail = "DIRECTED"});
        type(*step, whoIs(person));
        Type(*step, "pdmePhone", person.phone);
        const auto go = [&](const char* way, const QString& screen) {
            const auto items = step->findChild<TQORSmoothMenu*>()->items();
            // Only the beginning of the menu text is compared, so whatever follows "Next" or
            // "Previous" does not matter.
            const auto item = std::ranges::find_if(items, [&](const QAction* each) { return each->text().startsWith(QLatin1String(way)); });
            Front(*step);
            (*item)->trigger();
            step = OpenScreenWithID(screen);
            ASSERT_TRUE(step) << screen.toStdString();
        };
        for (const char* screen : {"EM13", "EM12", "EM11", "EM04"}) go("Next", screen);
        Type(*step, "pdeCompName", "Kern Brothers");
        Type(*step, "pdmeStartMonth", "052015");
        // Leaving EM04 and coming back must give room for another employer, not overwrite Kern
        // Brothers. The test counts two employers for O'Grady, who is entered this way.
        go("Next", "EM05");
        go("Previous", "EM04");
        Type(*step, "pdeCompName", "Ogden Freight");
        Type(*step, "pdmeStartMonth", "112012");
        for (const char* screen : {"EM05", "EM15", "EM08", "EM09", "EM10", "EM03"}) go("Next", screen);
        session.answers.expect("Directed add for " + person.first + ' ' + person.last + " has been completed");
        Click(*step, "Save");
    }
    void quickly(const Person& person) {
        TBForm& application = open({.screen = "EN02"});
        type(application, whoIs(person));
        Type(application, "pdmePhone", person.phone);
        Click(application, "Save");
    }
    void fromResume(const Person& person) {
        const QString path = session.folder() + '/' + person.last + ".txt";
        // Writes a resume as plain text for the import to take apart. The phone 9075550153, for
        // example, becomes (907) 555-0153.
        writeFile(path,
                  QString(person.first + ' ' + person.last + "\n90210 Clark Street\nChicago, IL 60601\n(" + person.phone.left(3) + ") " +
                          person.phone.mid(3, 3) + '-' + person.phone.mid(6) +
                          "\n\nExperience\nWelder, Iron Works, 02/2015 - 02/2019\nForklift Operator, Acme Logistics, 03/2019 - Present\n")
                      .toUtf8());
        TBForm& import = open({.screen = "EM35"});
        import.fieldNamed(u"SourceDocumentFile")->SetEditText(path);
        // These four codes are not in the resume, so they are set by hand before the import goes
        // on.
        for (const auto& [field, code] :
             {std::pair{u"ServiceArea", "CL"}, {u"Source", "WEB"}, {u"BranchID", "CHI"}, {u"Classification", "T"}})
            import.fieldNamed(field)->SetEditText(code);
        for (const char* button : {"FirstPageNext", "RtfPreviewNext", "ParseSave"}) ClickButton(import, button);
        import.close();
    }
};

} // namespace

TEST_F(RecruitersWeek, BringsTwentyPeopleInFourWays) {
    static constexpr const char* names[] = {"Aldo Quist", "Bea O'Grady",   "Cy Zelenka",   "Dora Vantongeren", "Emil Ozols",
                                            "Fay Quimby", "Gus Zabriskie", "Hana Yoder",   "Ivo Xenakis",      "Jo Urquhart",
                                            "Kai Vrabel", "Liv Uttley",    "Max Tveit",    "Nia Szymborska",   "Oda Rzepka",
                                            "Pia Quigg",  "Quin Pfister",  "Ria Oyelaran", "Sol Njoroge",      "Tea Mbeki"};
    const int before = one("SELECT COUNT(*) FROM EmployeeMaster").toInt();
    for (int i = 0; i < 20; ++i) {
        const QString name = QString::fromLatin1(names[i]);
        // The number added runs from 50 to 69, so every phone has ten digits and no two people
        // share one.
        const Person person{name.section(' ', 0, 0), name.section(' ', 1), "90755501" + QString::number(50 + i)};
        // Five people go each way. The remainder 1 means directed, which is how Bea O'Grady, at
        // index 1, gets her two employers.
        i % 4 == 0 ? typed(person) : i % 4 == 1 ? directed(person) : i % 4 == 2 ? quickly(person) : fromResume(person);
        closeAll();
    }
    EXPECT_EQ(one("SELECT COUNT(*) FROM EmployeeMaster").toInt(), before + 20);
    for (const char* name : names) {
        // The apostrophe in O'Grady would end the SQL text early, so the name goes through
        // QuotedStr.
        const QString id =
            one("SELECT Employee_ID FROM EmployeeMaster WHERE First_Name + ' ' + Last_Name = " + QuotedStr(QString::fromLatin1(name)));
        open({.screen = "EM01", .record = id}); // nothing was typed, so it closes without a question
        closeAll();
    }
    // Neither the capitals nor the apostrophe are typed, and the search must still find her and
    // nobody else.
    EXPECT_EQ(found("EM02", "ogrady", "Name"), QStringList{"O'Grady, Bea"});
    EXPECT_EQ(one("SELECT COUNT(*) FROM EmployeePastEmployer OWN, EmployeeMaster EM WHERE EM.Employee_ID = OWN.Employee_ID AND "
                  "EM.Last_Name = 'O''Grady'"),
              "2");
    EXPECT_EQ(BrokenRules().join('\n'), "");
}

// Ten new customers, with somebody to call and an order each. Then one of them buys another, who disappears.
TEST_F(Weeks, AnAccountManagersEndsWithTenCustomersOneOfThemSold) {
    static constexpr const char* names[] = {"Quarry Tool & Die", "O'Meara Foods", "Zephyr Plating", "Yarrow Press",    "Xylo Instruments",
                                            "Vesper Lighting",   "Ulster Linen",  "Tamarack Dairy", "Sable Packaging", "Quill & Sons"};
    const auto customer = [](const char* name) {
        return one("SELECT Customer_ID FROM CustomerMaster WHERE Customer_Name = " + QuotedStr(QString::fromLatin1(name)));
    };
    for (int i = 0; i < 10; ++i) {
        {
            // Has to exist before Save is clicked, because it closes the dialog that comes next.
            // The block ends its life before the order is opened.
            const InNextDialog next([](QDialog& dialog) { dialog.close(); });
            TBForm& quick = open({.screen = "CM05"});
            // The index makes each contact unique: customer 0 gets Quista and nora0, and customer
            // 9, Quill & Sons, gets Quistj and nora9, which the searches below look for.
            fill(quick, {{"pdeCustomer_Name", names[i]},
                         {"pdeDivision_Name", "Main"},
                         {"pdeIndustry_Code", "3599"},
                         {"pdeAddress1", "92210 Ogden Avenue"},
                         {"pdePostal", "60608"},
                         {"pdeFirst_Name", "Nora"},
                         {"pdeLast_Name", QString("Quist%1").arg(QChar('a' + i))},
                         {"pdleEmail", QString("nora%1@example.com").arg(i)},
                         {"pdcbUser_Service", "ANNA"},
                         {"pdcbBranch_ID", "CHI"}});
            // Nobody typed this value; the screen must have filled it in before the customer is
            // saved.
            EXPECT_EQ(shown(quick, "pdnumFinanceCharge"), "1.500");
            Click(quick, "Save");
            QTest::qWait(20);
        }
        closeAll();
        // The division just saved is taken to be the one with the highest id, so nothing else may
        // add a division in between.
        TBForm& order = open({.screen = "OM01", .owner = one("SELECT MAX(Division_ID) FROM DivisionMaster"), .context = "DV"});
        order.fieldNamed(u"pddtStart")->SetEditText(DayText(1) + " 07:00 AM");
        fill(order, {{"pdmeEstimateDate", DayText(1, 4)},
                     {"pdeQuantity", "2"},
                     {"pdeSchedule", "Weekdays"},
                     {"pdeBillingCode", "MACH"},
                     {"pdnumPayRate", "18"},
                     {"pdnumBillRate", "27"}});
        session.answers.expect("Informational message 5142");
        Click(order, "Save");
        closeAll();
    }
    const QString sold = customer("Quill & Sons"), buyer = customer("O'Meara Foods");
    EXPECT_EQ(found("CM01", "nora9@", "Customer Name"), QStringList{"Quill & Sons"});
    EXPECT_EQ(found("CM01", "omeara", "Customer Name"), QStringList{"O'Meara Foods"});
    closeAll();

    const QString division = one("SELECT Division_ID FROM DivisionMaster WHERE Customer_ID = " + QuotedStr(sold));
    TBForm& master = open({.screen = "DV02", .record = division});
    // The division changes hands together with its billing profile, which has to be one of the
    // buyer's from now on.
    Type(master, "pdeCustomer_ID", buyer);
    Type(master, "DefBillProfile", one("SELECT BillingProfileKey FROM CustomerBillingProfile WHERE CustomerKey = " + QuotedStr(buyer)));
    Click(master, "Save");
    closeAll();
    // One order was the buyer's own and the other came over with the division.
    EXPECT_EQ(one("SELECT COUNT(*) FROM OrderMaster WHERE Customer_ID = " + QuotedStr(buyer)), "2") << "what is open goes along";
    // The customer is deleted only after the division has been moved away, so that its order and
    // contact are kept.
    TBForm& gone = open({.screen = "CM02", .record = sold});
    session.answers.expect("Any related History items.", Answer::Yes);
    session.answers.expect("Delete successful");
    Click(gone, "Delete");
    closeAll();
    // A query that finds no row gives an empty text, so this says that the customer is gone.
    EXPECT_EQ(customer("Quill & Sons"), "");
    // Quistj was the contact at Quill & Sons, and must now be listed under the buyer.
    EXPECT_EQ(found("CT02", "quistj", "Customer Name"), QStringList{"O'Meara Foods"});
    closeAll();
    EXPECT_EQ(BrokenRules().join('\n'), "");
}
