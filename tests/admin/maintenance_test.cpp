#include "admin/screens.h"
#include "controls/grid.h"
#include "screens/openers.h"
#include "screens/record_form.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

#include <QAbstractButton>

namespace {

QString one(const char* sql) { return db1.Query(QString::fromLatin1(sql)).joined(0, QStringLiteral("|")); }

class Maintenance : public testing::Test {
protected:
    Maintenance() { RegisterAdminScreens(); }

    // Works in a window of the administration, which is modal.
    static void open(const char* screen, const std::function<void(TBForm&)>& work) {
        const InNextDialog next([&](QDialog& dialog) {
            work(dynamic_cast<TBForm&>(dialog));
            Click(dynamic_cast<TBForm&>(dialog), "Close");
        });
        OpenScreen({.screen = QLatin1String(screen)});
    }

    Session session;
};

} // namespace

// A list with its editor: nothing can be typed by accident, and nothing typed is lost.
TEST_F(Maintenance, KeepsTheInsurancesForWorkersCompensation) {
    db1.Execute(QStringLiteral("DELETE FROM WCRate DELETE FROM WCPolicy"));
    open("AD03", [&](TBForm& form) {
        EXPECT_EQ(form.windowTitle(), "No Policies currently entered");
        EXPECT_TRUE(form.fieldNamed(u"pdeCompany")->edit()->property("readOnly").toBool());
        for (const auto& [key, company] : {std::pair{"IL1", "First Mutual"}, {"IL2", "Second Mutual"}}) {
            Click(form, "New");
            Type(form, "pdePolicy", QLatin1String(key));
            Type(form, "pdeCompany", QLatin1String(company));
            Click(form, "Save");
        }
        shoot(form, "wc_policies");
        EXPECT_EQ(form.windowTitle(), "Manage Policy - Second Mutual");

        // Typing a key that is there edits its record.
        Click(form, "New");
        Type(form, "pdePolicy", QStringLiteral("il1"));
        EXPECT_EQ(form.windowTitle(), "Manage Policy - First Mutual");
        EXPECT_TRUE(form.fieldNamed(u"pdePolicy")->IsReadOnly());
        Type(form, "pdeCompany", QStringLiteral("O'Fallon 100%"));
        session.answers.expect(QStringLiteral("Changes have not been saved."), Answer::Cancel);
        Click(form, "Cancel");
        session.answers.expect(QStringLiteral("Changes have not been saved."), Answer::Yes);
        Click(form, "Cancel");
        EXPECT_EQ(one("SELECT DescriptionShort FROM WCPolicy WHERE WCPolicyKey = 'IL1'"), "O'Fallon 100%|");

        // Somebody else is at it.
        db1.Execute(QStringLiteral("INSERT INTO CFG_Lock (Table_Name, Lock_Type, ID, Host_ID, User_ID) VALUES "
                                   "('WCPolicy', 'R', 'IL1', '999', 'BOB')"));
        session.answers.expect(QStringLiteral("is in use by BOB"));
        Click(form, "Edit");
        EXPECT_TRUE(form.fieldNamed(u"pdeCompany")->edit()->property("readOnly").toBool());
        db1.Execute(QStringLiteral("DELETE FROM CFG_Lock"));

        session.answers.expect(QStringLiteral("Delete this policy ?"), Answer::Yes);
        Click(form, "Delete");
        EXPECT_EQ(one("SELECT COUNT(*), MAX(WCPolicyKey) FROM WCPolicy"), "1|IL2|");
    });
    open("AD04", [&](TBForm& form) {
        EXPECT_EQ(form.windowTitle(), "No WC Codes currently entered for Policy - IL2");
        Click(form, "New");
        Type(form, "WCCodeEdit", QStringLiteral("8810"));
        Type(form, "DescriptionEdit", QStringLiteral("Clerical"));
        form.fieldNamed(u"StateCombo")->SetEditText(QStringLiteral("IL"));
        Type(form, "PercentageEdit", QStringLiteral("1.25"));
        form.fieldNamed(u"CalculationTypeCombo")->SetEditText(QStringLiteral("2"));
        EXPECT_TRUE(form.fieldNamed(u"PercentageEdit")->isHidden());
        Type(form, "pdnumCalculationAmount", QStringLiteral("12.50"));
        shoot(form, "wc_rates");
        Click(form, "Save");
    });
    EXPECT_EQ(one("SELECT WCPolicyKey, WCCode, CalculationMethod, CalculationAmount, CalculationPercent FROM WCRate"),
              "IL2|8810|2|12.5000|0.0000|");
}

// Two lists: the directed add leads through what stands in the first one, after what is fixed.
TEST_F(Maintenance, SetsWhereTheDirectedAddLeads) {
    const auto sequence = [] {
        return db1
            .Query(QStringLiteral(
                "SELECT ScreenID FROM CFG_ScreenSequence WHERE ContextID = 1 AND Required = 1 ORDER BY Position"))
            .texts();
    };
    const QStringList before = sequence();
    ASSERT_GT(before.size(), 2);
    open("DIRECTEDADDSETUP", [&](TBForm& form) {
        auto& inside = *form.findChild<TQORGridSQL*>(QStringLiteral("srcList"));
        const auto press = [&form](const char* name) {
            form.findChild<QAbstractButton*>(QLatin1String(name))->click();
        };
        inside.SetRow(inside.GetRowCount());
        press("MoveRight"); // nothing moves before it is asked for
        EXPECT_EQ(inside.GetRowCount(), before.size());
        Click(form, "Modify Directed Add Sequence");
        inside.SetRow(1);
        press("MoveRight"); // fixed
        inside.SetRow(inside.GetRowCount());
        press("MoveUp");
        shoot(form, "directed_add");
        Click(form, "Save");
        QStringList expected = before;
        expected.swapItemsAt(expected.size() - 1, expected.size() - 2);
        EXPECT_EQ(sequence(), expected);

        Click(form, "Modify Directed Add Sequence");
        inside.SetRow(inside.GetRowCount());
        press("MoveRight");
        Click(form, "Save");
        EXPECT_EQ(sequence(), expected.first(expected.size() - 1));
    });
}
