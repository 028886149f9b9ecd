/*
 * Drives the interview screen EM09, mostly by key presses, and checks what EmployeeInterview holds
 * as it goes. The fixture adds one employee, open() gives a fresh form for her, answer() replaces
 * the text of the current question, and stored() reads the answers back. Moving on with F11 or F12
 * writes an answer before Save is clicked, so the tests look at the table on both sides of a save.
 */
#include "employees/fixture.h"
#include "screens/openers.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QLabel>
#include <QListWidget>
#include <QTextEdit>

namespace {

class Interview : public Employees {
protected:
    const QString employee = add("Ann", "Lee").PrimaryID();

    // Flushes the deferred delete so that a closed form is gone before the next one opens. A
    // reference from an earlier call must not be used afterwards.
    TBaseScrollForm& open() {
        if (TBForm* other = g_wq.CurrentForm()) other->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        OpenScreen({.screen = "EM09", .owner = employee});
        auto& form = dynamic_cast<TBaseScrollForm&>(*g_wq.CurrentForm());
        Front(form);
        return form;
    }
    static void answer(TBaseScrollForm& form, const char* text) {
        // Keys go to whatever has the focus, so the memo takes it first. An empty text just leaves
        // the memo cleared.
        form.fieldNamed(u"Memo1")->FocusEdit();
        Press(Qt::Key_A, Qt::ControlModifier);
        Press(Qt::Key_Delete);
        QTest::keyClicks(QApplication::focusWidget(), QLatin1String(text));
    }
    static QString stored() {
        // Sorted as numbers, since as text question 10 would come before 2.
        return db1.Query("SELECT Answer_Text FROM EmployeeInterview ORDER BY CONVERT(int, Question_ID)").texts().join(u'|');
    }
};

} // namespace

// With keys alone. What is answered is written at once, and can be taken back until it is saved.
TEST_F(Interview, AsksOneQuestionAfterTheOther) {
    TBaseScrollForm& form = open();
    auto& questions = *form.findChild<QListWidget*>("lbxCategories");
    ASSERT_GE(questions.count(), 2);
    const int last = questions.count() - 1;
    answer(form, "It's near my home");
    Press(Qt::Key_F11); // before the first comes the last
    EXPECT_EQ(questions.currentRow(), last);
    EXPECT_EQ(stored(), "It's near my home");
    answer(form, "Days only");
    Press(Qt::Key_F12);
    EXPECT_EQ(questions.currentRow(), 0);
    EXPECT_EQ(questions.item(last)->checkState(), Qt::Checked);
    EXPECT_EQ(form.fieldNamed(u"Memo1")->GetEditText(), "It's near my home");
    Click(form, "Save");

    TBaseScrollForm& again = open();
    answer(again, "");
    Press(Qt::Key_F12);
    // There is no leading bar: the emptied first answer is gone from the result, not kept as a
    // blank entry.
    EXPECT_EQ(stored(), "Days only");
    answer(again, "Nights");
    // "Nights" was never left with F12, but the emptied first answer was already written.
    // Answering No has to bring back both as last saved.
    session.answers.expect("Changes have not been saved", Answer::No);
    again.close();
    EXPECT_EQ(stored(), "It's near my home|Days only");

    db1.Execute("UPDATE EmployeeInterview SET Answer_Text = ' Days' + CHAR(13) + CHAR(10) + 'only'"); // as a portal sends it
    TBaseScrollForm& read = open();
    Press(Qt::Key_F12);
    EXPECT_TRUE(read.close());
    EXPECT_EQ(stored(), " Days\r\nonly| Days\r\nonly") << "nobody has typed";
}

// A long answer is written in a large window, and is one like any other.
TEST_F(Interview, ALongAnswerHasAWindowOfItsOwn) {
    TBaseScrollForm& form = open();
    answer(form, "Near \"home\"");
    {
        // Set up before the menu entry is chosen, because it works on the dialog that the entry
        // opens.
        const InNextDialog write([](QDialog& window) {
            auto* edit = window.findChild<QTextEdit*>();
            EXPECT_EQ(edit->toPlainText(), "Near \"home\"");
            edit->moveCursor(QTextCursor::End);
            QTest::keyClicks(edit, ", it's 5 {km}");
            window.accept();
        });
        Choose(*form.fieldNamed(u"Memo1")->edit(), "Edit Answer");
    }
    EXPECT_EQ_SOON(QApplication::activeWindow(), &form);
    Press(Qt::Key_F12);
    EXPECT_EQ(stored(), "Near \"home\", it's 5 {km}");
}

// An answer that a colleague has written meanwhile is read before it is replaced.
TEST_F(Interview, ShowsAColleaguesAnswer) {
    TBaseScrollForm& form = open();
    answer(form, "Here");
    Press(Qt::Key_F12);
    Press(Qt::Key_F11);
    // Changes the row behind the open form. F12 then reports "Near" and leaves it in place, and
    // the following Save puts "Far" over it.
    db1.Execute("UPDATE EmployeeInterview SET Answer_Text = 'Near'");
    answer(form, "Far");
    session.answers.expect("The answer is now \"Near\"");
    Press(Qt::Key_F12);
    EXPECT_EQ(stored(), "Near");
    Click(form, "Save");
    EXPECT_EQ(stored(), "Far");
}

// Whoever can't save changes no answer.
TEST_F(Interview, IsOnlyReadWhileAColleagueHoldsIt) {
    db1.Execute(QString("INSERT INTO EmployeeInterview (Employee_ID, Question_ID, Answer_Text) VALUES ('%1', '1', 'Near')").arg(employee));
    const OtherDesk anna("EmployeeInterview", employee);
    session.answers.expect("is in use by ANNA");
    TBaseScrollForm& form = open();
    EXPECT_TRUE(form.fieldNamed(u"Memo1")->IsReadOnly());
    EXPECT_FALSE(Offers(*form.fieldNamed(u"Memo1")->edit(), "Edit Answer"));
    Press(Qt::Key_F12);
    EXPECT_EQ(stored(), "Near");
}
