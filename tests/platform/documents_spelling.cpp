/*
 * Runs one set of texts through the spell check of three kinds of fields and compares the words
 * asked for, the text left behind and the number of changes. A check blocks while its dialog is
 * open, so Answers works from a timer that ticks in the dialog's own event loop, plays the user
 * and notes the titles. It must therefore exist before a check starts and live until that ends.
 */
#include "platform/spelling/spell_check.h"
#include "support/heard.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QDialog>
#include <QLineEdit>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTest>
#include <QTextEdit>
#include <QTimer>

namespace {

// Answers the dialogs of one check in turn: what to type, or the caption of a button to press.
class Answers {
public:
    explicit Answers(QStringList answers) : answers_(std::move(answers)) {
        timer_.callOnTimeout([this] { answer(); });
        timer_.start(5);
    }
    // The titles of the dialogs in order, one for each answer given, so a word asked for again is
    // listed again.
    QStringList asked;

private:
    void answer() {
        auto* const dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
        if (!dialog) return;
        if (!dialog->isActiveWindow()) return dialog->activateWindow(); // first it gets the keyboard
        // The field must hold the word of the title when a new word comes up. If the same title
        // returns, the field may already hold what was typed, such as nothing, so it isn't
        // compared.
        if (const QString title = dialog->windowTitle(); asked.isEmpty() || asked.last() != title) {
            EXPECT_TRUE(title.endsWith('"' + dialog->findChild<QLineEdit*>()->text() + '"')) << title.toStdString();
        }
        asked << dialog->windowTitle();
        // When the answers run out the dialog is closed, so a check that asks too much fails by
        // its titles and doesn't hang.
        const QString answer = answers_.isEmpty() ? "Clos&e" : answers_.takeFirst();
        for (auto* button : dialog->findChildren<QPushButton*>())
            if (button->text() == answer) return button->click();
        auto* const list = dialog->findChild<QListWidget*>();
        if (answer == "first") {
            list->setFocus(); // as a click does
            return void(Q_EMIT list->itemActivated(list->item(0)));
        }
        // The word is expected to be selected in the field with the keyboard, so keys replace it
        // and Delete empties it. Return then confirms, also after a row was chosen.
        QWidget* const edit = dialog->focusWidget();
        if (answer == "down")
            list->setCurrentRow(0);
        else if (answer.isEmpty())
            QTest::keyClick(edit, Qt::Key_Delete);
        else
            QTest::keyClicks(edit, answer); // over the word
        QTest::keyClick(edit, Qt::Key_Return);
    }
    QStringList answers_;
    QTimer timer_;
};

TEST(Spelling, AsksForEachUnknownWord) {
    struct Case {
        const char *what, *text;
        QStringList answers, asked;
        const char* result;
        // What the check returns: replaced words, not dialogs. Ignoring a word or typing the same
        // one again adds nothing.
        int changed = 0;
    };
    // "Kowalskiewicz" has 13 letters where "palets" had 6, so the rest moves by 7, and the check
    // has to go on behind the new word without asking for it. A hyphen parts words, an apostrophe
    // inside one doesn't.
    const Case cases[] = {
        {"the first suggestion, a typed word, one ignored",
         "Recieve the 12 palets-of woood",
         {"first", "pallets", "&Ignore"},
         {"Recieve", "palets", "woood"},
         "Receive the 12 pallets-of woood",
         2},
        {"a longer word moves the rest", "helo wrld", {"hello", "world"}, {"helo", "wrld"}, "hello world", 2},
        {"goes on behind what was typed, however long that is",
         "palets of woooood wrld",
         {"Kowalskiewicz", "wood", "world"},
         {"palets", "woooood", "wrld"},
         "Kowalskiewicz of wood world",
         3},
        {"chosen with the keys, then changed", "Recieve", {"down"}, {"Recieve"}, "Receive", 1},
        {"nothing is no word", "helo", {"", "Clos&e"}, {"helo", "helo"}, "helo"},
        {"closed at once", "helo wrld", {"Clos&e"}, {"helo"}, "helo wrld"},
        {"apostrophes, accents and abbreviations are part of words",
         "I wasn't and hasn’t said 'café' or naïve NVQ",
         {},
         {},
         "I wasn't and hasn’t said 'café' or naïve NVQ"},
        {"a word has many forms", "She repainted and rechecked", {}, {}, "She repainted and rechecked"},
        {"the same word again changes nothing", "helo", {"helo"}, {"helo"}, "helo"},
        {"nothing to check", " 12 - ' ", {}, {}, " 12 - ' "},
    };
    TSpellCheck checker;
    QTextEdit rich;
    QPlainTextEdit memo;
    QLineEdit line;
    checker.SetActive(true);
    ASSERT_TRUE(checker.Active());
    // Being read-only keeps a user from typing, but not the check from replacing words.
    rich.setReadOnly(true);
    for (const Case& c : cases) {
        rich.setPlainText(c.text);
        memo.setPlainText(c.text);
        line.setText(c.text);
        // Each field gets fresh answers, as a check uses them up. The check has to run before the
        // titles and the text are compared.
        const auto run = [&](auto check, const auto& text) {
            SCOPED_TRACE(c.what);
            Answers answers(c.answers);
            EXPECT_EQ(check(), c.changed);
            QStringList asked;
            for (const QString& word : c.asked) asked << "Spell Check for \"" + word + '"';
            EXPECT_EQ(answers.asked, asked);
            EXPECT_EQ(text(), c.result);
        };
        run([&] { return checker.CheckRichTextSpelling(rich); }, [&] { return rich.toPlainText(); });
        run([&] { return checker.CheckMemoTextSpelling(memo); }, [&] { return memo.toPlainText(); });
        run([&] { return checker.CheckEditTextSpelling(line); }, [&] { return line.text(); });
    }
    checker.SetActive(false);
    EXPECT_FALSE(checker.Active());
    // No dialog opens while the checker is off, just a message, so nothing has to answer here.
    const Heard heard;
    EXPECT_EQ(checker.CheckEditTextSpelling(line), 0);
    EXPECT_EQ(heard.texts, QStringList("Spell Check not Active"));
    checker.SetActive(true);
    // "hous and helo" fills the 13 places. With a word of 4 letters taken out there is room for 4,
    // so "house" goes in as "hous" and "hello" as "hell".
    line.setMaxLength(13);
    line.setText("hous and helo");
    const Answers answers({"house", "hello"});
    checker.CheckEditTextSpelling(line);
    EXPECT_EQ(line.text(), "hous and hell") << "a full field takes no more, and loses nothing else";
}

} // namespace
