/*
 * Walks the screen for history templates through one long visit: writing a template, replacing one
 * of the same name, a clash with a colleague's change, and deleting. The steps build on each
 * other, as each works with the Invoice template that the one before has left. They run inside the
 * dialog that OpenScreen shows at the end, and the database is read after the steps to see what
 * was really stored.
 */
#include "letters/screens.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

// A text gets a field put in, and takes the place of another with the same name without leaving invoices alone.
TEST(HistoryTemplates, AreWrittenWithFieldsAndReplaceOneAnother) {
    Session session;
    RegisterLetterScreens();
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Acme')");
    // Ties the customer's billing profile to the Invoice template that the session already has.
    // This link is what the replacement must keep and what later forbids deleting.
    db1.Execute("INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription, Email_Template_Key) "
                "SELECT '00000002', '00000001', 'Main', TemplateKey FROM HistoryTemplate WHERE DescriptionShort = 'Invoice'");
    // Joins what it finds with "|", so a second template of the same name would show up in the
    // comparison, and none at all gives an empty text.
    const auto stored = [](const char* columns) {
        return db1.Query(QString("SELECT %1 FROM HistoryTemplate WHERE DescriptionShort = 'Invoice'").arg(columns)).texts().join('|');
    };
    // Runs while OpenScreen below is waiting for the dialog, so it has to end by closing it.
    const InNextDialog next([&](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        Click(form, "New");
        Type(form, "htDescription", "Invoice");
        Type(form, "htMemo", "Dear ");
        form.fieldNamed(u"pdcbTemplateType")->SetEditText("INV");
        {
            // F2 in the text brings up the list of fields. The pick is set first and lives just
            // for this block.
            const InNextDialog pick([](QDialog& list) {
                QTest::keyClicks(list.focusWidget(), "Contact Master First");
                QTest::keyClick(list.focusWidget(), Qt::Key_Return);
            });
            QTest::keyClick(form.fieldNamed(u"htMemo")->edit(), Qt::Key_F2);
        }
        EXPECT_EQ(form.fieldNamed(u"htMemo")->GetEditText(), "Dear $$$ContactFirstName$$$");
        session.answers.expect("is already being used", Answer::No);
        Click(form, "Save");
        EXPECT_TRUE(stored("TemplateText").startsWith("Dear customer"));
        EXPECT_EQ(form.focusWidget(), form.fieldNamed(u"htDescription")->edit()) << "it gets another name";
        {
            // While Anna has the template open, even a Yes to replacing it is turned down. She has
            // to be gone before the next attempt, hence the block.
            const OtherDesk anna("TfrmHistoryTemplates", stored("TemplateKey"));
            session.answers.expect("is already being used", Answer::Yes);
            session.answers.expect("is in use by ANNA");
            Click(form, "Save");
        }
        session.answers.expect("is already being used", Answer::Yes);
        Click(form, "Save");
        EXPECT_EQ(stored("TemplateText + '|' + Template_Type"), "Dear $$$ContactFirstName$$$|INV");
        // The profile must still point to the template after it has been replaced.
        EXPECT_EQ(stored("TemplateKey"), db1.ExecuteCommand("SELECT Email_Template_Key FROM CustomerBillingProfile"));
        shoot(form, "history_templates");

        Click(form, "Edit");
        Type(form, "htSubject", "Yours");
        // Changed behind the form's back between Edit and Save, so that Save finds another state
        // than the one it has read.
        db1.Execute("UPDATE HistoryTemplate SET HistorySubject = 'Theirs'"); // a colleague was faster
        session.answers.expect("Somebody else has changed");
        Click(form, "Save");
        EXPECT_TRUE(form.fieldNamed(u"htSubject")->GetEditText().contains("Yours")) << "what he has typed isn't lost";
        EXPECT_EQ(stored("HistorySubject"), "Theirs");
        session.answers.expect("", Answer::Yes);
        Click(form, "Cancel");

        session.answers.expect("Delete history template \"Invoice\"?", Answer::Yes);
        // The question comes first, the refusal after it: the billing profile still uses the
        // template. Taking that link away leaves Anna as the next obstacle, and without her the
        // third attempt succeeds.
        session.answers.expect("currently in use");
        Click(form, "Delete");
        db1.Execute("UPDATE CustomerBillingProfile SET Email_Template_Key = NULL");
        {
            const OtherDesk anna("TfrmHistoryTemplates", stored("TemplateKey"));
            session.answers.expect("Delete history template \"Invoice\"?", Answer::Yes);
            session.answers.expect("is in use by ANNA");
            Click(form, "Delete");
        }
        session.answers.expect("Delete history template \"Invoice\"?", Answer::Yes);
        Click(form, "Delete");
        EXPECT_EQ(stored("TemplateKey"), "");
        Click(form, "Close");
    });
    OpenScreen({.screen = "HISTORYTEMPLATES"});
}
