/*
 * Checks how widgets behave once applyHouseStyle has been applied to the application. Text with
 * tags in it must appear letter by letter in labels, message boxes and tips, letters must walk
 * through the items of a menu, and the wheel must leave a combo box alone. Every test that shows
 * widgets applies the style itself, so none needs another to run first. The last test calls
 * inTipLines directly, which breaks long tips into lines.
 */
#include "controls/grid/grid.h"
#include "controls/house_style.h"

#include <QApplication>
#include <QComboBox>
#include <QHelpEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QMessageBox>
#include <QTableView>
#include <QTest>
#include <QToolTip>
#include <QWheelEvent>
#include <gtest/gtest.h>

// Sends the event that Qt sends when the pointer rests on a widget, then looks for the tip among
// the windows. QTipLabel is private to Qt and can only be recognised by its class name. Null when
// no tip came up.
static QLabel* tipOf(QWidget& widget, QPoint at) {
    QToolTip::hideText();
    QHelpEvent help(QEvent::ToolTip, at, widget.mapToGlobal(at));
    QApplication::sendEvent(&widget, &help);
    for (QWidget* window : QApplication::topLevelWidgets())
        if (window->inherits("QTipLabel") && window->isVisible()) return qobject_cast<QLabel*>(window);
    return nullptr;
}

// A name that is taken for a page may read a file without an end.
TEST(PlainText, is_what_a_name_is_shown_as_wherever_it_stands) {
    applyHouseStyle(*qApp);
    const QString name = "Aaa<img src='none.png'>";
    QLabel label(name);
    QLineEdit edit;
    edit.setToolTip(name);
    TQORGridSQL grid("GALLERY_PURCHASES");
    grid.AddBlankRow();
    grid.SetCellText("Article", name);
    QMessageBox message(QMessageBox::Information, "Saved", name);
    for (QWidget* window : std::initializer_list<QWidget*>{&label, &edit, &grid, &message}) window->show();
    const auto row = [&] {
        const QTableView& list = *grid.findChild<QTableView*>();
        const int article = grid.Layout().indexOf("Article");
        // Four pixels inside the cell, so that the tip is the one of this row and column.
        return tipOf(*list.viewport(), {list.columnViewportPosition(article) + 4, list.rowViewportPosition(0) + 4});
    };
    const struct {
        const char* where;
        QLabel* text;
    } places[] = {
        {"label", &label}, {"message", message.findChild<QLabel*>("qt_msgbox_label")}, {"tip", tipOf(edit, {2, 2})}, {"row", row()}};
    for (const auto& [where, text] : places) {
        SCOPED_TRACE(where);
        // A tip that didn't appear is null, and the next lines read from it.
        ASSERT_TRUE(text);
        EXPECT_EQ(text->text(), name);
        // text() returns the same letters even where Qt renders them as a page, so only the format
        // tells the two apart.
        EXPECT_EQ(text->textFormat(), Qt::PlainText);
    }
}

TEST(HouseStyle, LettersFindTheNextItemOfAMenu) {
    applyHouseStyle(*qApp);
    QMenu menu;
    for (const char* item : {"Open", "Print", "Close", "Post", "Pay"}) menu.addAction(item);
    // Pay is disabled, so p goes from Print to Post and back to Print. No item begins with x,
    // which leaves Close chosen.
    menu.actions()[4]->setEnabled(false);
    menu.popup({10, 10});
    for (const auto& [letter, found] : {std::pair{'p', "Print"}, {'p', "Post"}, {'p', "Print"}, {'c', "Close"}, {'x', "Close"}}) {
        QTest::keyClick(&menu, letter);
        ASSERT_TRUE(menu.activeAction());
        EXPECT_EQ(menu.activeAction()->text(), found);
    }
    menu.close();
}

TEST(HouseStyle, TheWheelChoosesNothing) {
    applyHouseStyle(*qApp);
    QComboBox box;
    box.addItems({"one", "two"});
    box.show();
    // One notch downwards, towards "two"; upwards there would be nothing to choose from index 0
    // anyway.
    QWheelEvent wheel({5, 5}, {5, 5}, {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
    QApplication::sendEvent(&box, &wheel);
    EXPECT_EQ(box.currentIndex(), 0);
}

TEST(HouseStyle, LongTipsHaveLines) {
    // Twenty words with their spaces are 99 characters and one more would make 104, so sixty words
    // fill three lines, four with the title.
    const QString words = QString("word ").repeated(60).trimmed();
    const QStringList lines = inTipLines("Title\n" + words).split('\n');
    EXPECT_EQ(lines.first(), "Title");
    EXPECT_EQ(lines.mid(1).join(' '), words);
    for (const QString& line : lines.mid(1, 2)) EXPECT_TRUE(line.size() > 90 && line.size() <= 100) << line.size();
    EXPECT_EQ(lines.size(), 4);
    // The long word exceeds a line by itself: the break replaces the space before it.
    const QString address = "See " + QString(150, 'x');
    EXPECT_EQ(inTipLines(address), "See\n" + address.mid(4)) << "a word stays whole";
}
