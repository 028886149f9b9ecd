/*
 * Puts one account combo on a small form and takes it through its override dialog, checking after
 * each step what the combo shows and what it would store. The configured account appears as a
 * link, and an account chosen instead as text in the edit. The steps build on each other, so their
 * order matters.
 */
#include "screens/dialogs/ledger_account.h"

#include "controls/widgets/hover_label.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

namespace {

struct Posting : TBForm {
    TQORGLAccountCombo& wages = field<TQORGLAccountCombo>("wages", "Wages", "Account");
    TQORHoverLabel& link = *wages.findChild<TQORHoverLabel*>();
};

} // namespace

// What is configured for a posting holds, and isn't stored, until somebody chooses another account.
TEST(LedgerAccount, OverridesTheConfiguredOne) {
    Session session;
    Posting posting;
    posting.Open();
    EXPECT_FALSE(posting.link.isVisible()) << "nothing is configured";
    posting.wages.SetPostingID("PR_WAGES");
    EXPECT_EQ(posting.link.text(), "5010 - Wages of temporary employees");
    EXPECT_TRUE(posting.link.isVisible());
    shoot(posting, "ledger_account");

    QStringList before; // as the dialog shows it
    // The handler must be in place before the click or key below opens the dialog. An account text
    // is typed in, an empty one presses Default, and null clicks the label of the default account.
    const auto choose = [&](const char* account, bool save = true) {
        const InNextDialog dialog([&before, account, save](QDialog& dialog) {
            auto& accounts = *dialog.findChild<TQORCombo*>("pdcbAccounts");
            before += accounts.GetCDCode();
            EXPECT_EQ(dialog.windowTitle(), "Override Default General Ledger Account");
            shoot(dialog, "ledger_account_override");
            if (account && !*account)
                Click(dynamic_cast<TBForm&>(dialog), "Default");
            else if (account)
                accounts.SetEditText(account);
            else
                QTest::mouseClick(dialog.findChild<TQORHoverLabel*>("lblDefaultAccount"), Qt::LeftButton);
            if (save)
                Press(Qt::Key_F9);
            else
                dialog.reject();
        });
        // The link is there only while the configured account holds; with an override, F2 in the
        // edit opens the dialog.
        if (posting.link.isVisible())
            QTest::mouseClick(&posting.link, Qt::LeftButton);
        else
            QTest::keyClick(posting.wages.edit(), Qt::Key_F2);
    };
    choose("6010");
    EXPECT_FALSE(posting.link.isVisible());
    EXPECT_EQ(posting.wages.GetSQLText(), "6010");
    choose("1010", false);
    EXPECT_EQ(posting.wages.GetEditText(), "6010 - Office expenses");
    choose(nullptr);
    EXPECT_TRUE(posting.link.isVisible());
    EXPECT_EQ(posting.wages.GetSQLText(), "NULL");
    choose("6010");
    choose("");
    EXPECT_EQ(posting.wages.GetSQLText(), "NULL");
    // The rejected 1010 leaves no trace: the third opening still begins with 6010. The fourth
    // begins with 5010 because the label had restored it.
    EXPECT_EQ(before.join(u' '), "5010 6010 6010 5010 6010");
    posting.wages.Load("6010");
    EXPECT_EQ(posting.wages.GetEditText(), "6010 - Office expenses");
    EXPECT_FALSE(posting.link.isVisible());
    // Loading the very account that is configured counts as no override, so the link returns.
    posting.wages.Load("5010");
    EXPECT_TRUE(posting.link.isVisible());
    EXPECT_FALSE(posting.wages.CheckChange());
    posting.wages.SetEn(false);
    EXPECT_FALSE(posting.link.isEnabled() || posting.wages.edit()->isEnabled());
}
