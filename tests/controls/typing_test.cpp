#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/field.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "support/heard.h"

#include <QApplication>
#include <QLineEdit>
#include <QPushButton>
#include <QTableView>
#include <QTest>
#include <QVBoxLayout>
#include <gtest/gtest.h>

namespace {

struct Typing : testing::Test, QWidget {
    Typing() {
        for (QWidget* widget : std::initializer_list<QWidget*>{&slip, &order, &after}) column.addWidget(widget);
        for (const char* code : {"REG", "BON", "MIL"}) {
            slip.AddBlankRow();
            slip.SetCellText("Pay Code", code);
            slip.SetCellText("Pay Units", "0.00");
            slip.SetCellText("Pay Rate", "9.00");
        }
        order.AddBlankRow();
        resize(900, 600);
        show();
        QApplication::setActiveWindow(this);
    }
    // As it is typed: "40<5>" with < left, > right, ^ up, v down, { Page Up, } Page Down, \n Enter, \t Tab, \b Tab back, \x1b Esc.
    static void type(const char* keys) {
        static const QHash<char, int> special = {
            {'<', Qt::Key_Left}, {'>', Qt::Key_Right},     {'^', Qt::Key_Up},     {'v', Qt::Key_Down},     {'\n', Qt::Key_Enter},
            {'\t', Qt::Key_Tab}, {'\x1b', Qt::Key_Escape}, {'{', Qt::Key_PageUp}, {'}', Qt::Key_PageDown}, {'\b', Qt::Key_Backtab}};
        for (; *keys; ++keys) {
            QWidget* focus = QApplication::focusWidget();
            if (special.contains(*keys))
                QTest::keyClick(focus, Qt::Key(special[*keys]));
            else
                QTest::keyClick(focus, *keys);
        }
    }
    static std::string text(const TQORGridSQL& grid) {
        QStringList lines;
        for (int row = 1; row <= grid.GetRowCount(); ++row) {
            QStringList cells;
            for (int cell = 1; cell <= grid.Layout().columns.size(); ++cell) cells.append(grid.CellAt(cell, row));
            lines.append(cells.join('|'));
        }
        return lines.join('\n').toStdString();
    }
    void keyPressEvent(QKeyEvent* event) override { unused += event->text(); }

    QVBoxLayout column{this};
    TQORGridSQL slip{"GALLERY_SLIP"}, order{"GALLERY_PURCHASES"};
    QPushButton after{"After"};
    TQORNumEdit& units =
        slip.typed<TQORNumEdit>("Pay Units", [this](int row) { return slip.CellText("Pay Code", row) != "BON"; }).decimals(2);
    TQORNumEdit& rate = slip.typed<TQORNumEdit>("Pay Rate").decimals(2);
    TQORCombo& branch = order.typed<TQORCombo>("Branch").items({"SPR - Springfield", "TRO - Troy"});
    TQORxEdit& article = order.typed<TQORxEdit>("Article").required().refuses(
        [this] { return article.GetEditText() == "x" ? QString("No such article") : QString(); });
    TQORxDate& needed = order.typed<TQORxDate>("Needed");
    TQORNumEdit& quantity = order.typed<TQORNumEdit>("Quantity").whole();
    TQORCheckbox& taxable = order.typed<TQORCheckbox>("Taxable");
    QString unused;
    Heard heard;
};

TEST_F(Typing, goes_down_the_columns_of_given_lines) {
    const struct {
        const char *keys, *units, *rates;
    } cases[] = {
        {"40\n", "40.00 0.00 0.00", "9.00 9.00 9.00"},
        {"40\n5\n6", "40.00 0.00 0.00", "9.00 5.00 6"},        // a bonus has its amount in the rate
        {"40\n5\n6\n7\n", "7.00 0.00 0.00", "9.00 5.00 6.00"}, // from the last line to the top of the next column
        {"40>8.5^", "40.00 0.00 0.00", "8.5 9.00 9.00"},
        {"vv<3^", "0.00 0.00 3.00", "9.00 9.00 9.00"}, // up past what can't be typed
        {"1234.5\n", "1,234.50 0.00 0.00", "9.00 9.00 9.00"},
        {"7\x1b\n", "0.00 0.00 0.00", "9.00 9.00 9.00"},
        {"}7{8\n", "8.00 0.00 7.00", "9.00 9.00 9.00"},
        {"\t6\t\t\b5\b4\n", "0.00 0.00 0.00", "4.00 5.00 9.00"}, // and back
        {"\b7", "0.00 0.00 0.00", "9.00 9.00 9.00"},             // which leaves before the first cell
        {"\t5\n\n\n7\n", "7.00 0.00 0.00", "5.00 9.00 9.00"},    // behind the last column comes the first
        {"7\t6\t5\t4\t3\t", "7.00 0.00 4.00", "6.00 5.00 3.00"}, // Tab goes through line after line
    };
    for (const auto& test : cases) {
        after.setFocus();
        for (int row : {1, 2, 3}) slip.SetCellText("Pay Units", "0.00", row), slip.SetCellText("Pay Rate", "9.00", row);
        slip.SetRow(1);
        slip.EditCell("Pay Units");
        type("1\n");
        EXPECT_EQ(rate.GetEditText(), "9.00") << "each cell shows its own";
        slip.SetCellText("Pay Units", "0.00", 1);
        slip.EditCell("Pay Units", 1);
        EXPECT_TRUE(slip.view().visualRect(slip.view().currentIndex()).contains(units.geometry().center())) << "in its cell";
        type(test.keys);
        QStringList units, rates;
        for (int row : {1, 2, 3}) units += slip.CellText("Pay Units", row), rates += slip.CellText("Pay Rate", row);
        EXPECT_EQ(units.join(' ').toStdString(), test.units) << test.keys;
        EXPECT_EQ(rates.join(' ').toStdString(), test.rates) << test.keys;
    }
    EXPECT_TRUE(order.isAncestorOf(QApplication::focusWidget())) << "Tab leaves behind the last cell";
    EXPECT_EQ(unused, "7") << "only what was typed outside";
    unused.clear();
    slip.EditCell("Pay Units");
    EXPECT_EQ(QApplication::focusWidget()->accessibleName(), slip.CellText("Pay Code") + " Pay Units");
    type("4*");
    EXPECT_EQ(unused, "*") << "what no number is written with belongs to the window";
    EXPECT_EQ(slip.CellText("Pay Units"), "4") << "in the list at once: closing loses nothing";
    slip.EditCell("Pay Units");
    type("7,5");
    EXPECT_EQ(slip.CellText("Pay Units"), "7.5") << "what is reckoned from it meanwhile is right";
    type("\x1b");
    EXPECT_EQ(unused, "*") << "Esc takes back what was typed";
    type("\x1b");
    EXPECT_EQ(unused, "*\x1b") << "then it is the window's";
    units.OnChange([this] { unused = slip.CellText("Pay Units"); });
    slip.EditCell("Pay Units");
    type("9\x1b");
    EXPECT_EQ(unused, "4.00") << "what was reckoned from it is told, too";
}

TEST_F(Typing, goes_on_where_a_line_was_deleted) {
    slip.EditCell("Pay Units", 1);
    type("45");
    QKeyEvent all(QEvent::KeyPress, Qt::Key_A, Qt::ControlModifier, "\x01");
    QApplication::sendEvent(units.edit(), &all);
    type("6");
    EXPECT_EQ(slip.CellText("Pay Units", 1), "6") << "commands reach the field";
    slip.SetCellText("Pay Rate", "9.0000");
    slip.EditCell("Pay Rate", 1);
    type("4\x1b");
    EXPECT_EQ(slip.CellText("Pay Rate"), "9.0000") << "as if nobody had typed";
    type("5");
    EXPECT_EQ(slip.CellText("Pay Rate"), "5") << "anew";
    slip.SetCellText("Pay Rate", "9.0000", 3);
    slip.EditCell("Pay Rate", 3);
    slip.EditCell("Pay Rate", 2);
    EXPECT_EQ(slip.CellText("Pay Rate", 3), "9.0000") << "who passes by changes nothing";
    slip.EditCell("Pay Rate", 1);
    int led = 0;
    connect(&slip, &TQORGridSQL::clicked, this, [&] { ++led; });
    slip.EditCell("Pay Units", 2);
    EXPECT_EQ(led, 1) << "what is shown of the line follows";
    slip.DeleteRow(1);
    type("7\n");
    EXPECT_EQ(text(slip), "BON||0.00|7.00|\nMIL||0.00|9.0000|") << "a bonus has its amount in the rate";
    slip.EditCell("Pay Units", 2);
    type("^5\n");
    EXPECT_EQ(text(slip), "BON||0.00|5.00|\nMIL||0.00|9.0000|") << "from below, too";
    slip.DeleteRow(1);
    type("5");
    slip.Clear();
    EXPECT_TRUE(units.isHidden() && rate.isHidden());
    EXPECT_EQ(QApplication::focusWidget(), &slip.view());
}

TEST_F(Typing, asks_nothing_of_cells_that_nobody_may_fill) {
    units.SetRequired(true);
    rate.SetIsReadOnly(true);
    slip.SetCellText("Pay Units", "", 2); // of a bonus
    EXPECT_FALSE(slip.InvalidCell());
    slip.SetCellText("Pay Units", "", 3);
    EXPECT_TRUE(slip.InvalidCell());
    type("4\n");
    slip.EditCell("Pay Rate", 1);
    type("5\n");
    EXPECT_EQ(text(slip), "REG||5.00|9.00|\nBON|||9.00|\nMIL||4.00|9.00|") << "the nearest that he may";
}

TEST_F(Typing, keeps_the_cursor_where_a_value_is_refused) {
    order.setFocus();
    EXPECT_EQ(QApplication::focusWidget(), branch.edit());
    type("TRO\tx\n");
    EXPECT_EQ(heard.texts, QStringList("No such article"));
    type("\t");
    EXPECT_EQ(heard.texts.size(), 2);
    QTest::mouseClick(order.view().viewport(), Qt::LeftButton, {}, order.view().visualRect(order.view().model()->index(0, 0)).center());
    QApplication::processEvents();
    EXPECT_EQ(heard.texts.size(), 3) << "nor does the mouse lead away";
    EXPECT_EQ(order.view().currentIndex().column(), 1);
    EXPECT_TRUE(order.InvalidCell());
    auto* line = qobject_cast<QLineEdit*>(QApplication::focusWidget());
    ASSERT_TRUE(line);
    line->selectAll();
    type("Ink\n");
    EXPECT_FALSE(order.InvalidCell());
    order.SetCellText("Article", "");
    heard.texts.clear();
    EXPECT_TRUE(order.InvalidCell());
    EXPECT_EQ(heard.texts, QStringList("Field  \"Article\"  is required"));
    type("Pen");
    EXPECT_FALSE(order.InvalidCell());
    EXPECT_EQ(QApplication::focusWidget(), article.edit()) << "typing goes on where it was";
    EXPECT_EQ(text(order), "TRO|Pen||||");
}

} // namespace
