#include "controls/grid/grid.h"
#include "controls/house_style.h"

#include <QApplication>
#include <QHelpEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMessageBox>
#include <QTableView>
#include <QToolTip>
#include <gtest/gtest.h>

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
        return tipOf(*list.viewport(), {list.columnViewportPosition(article) + 4, list.rowViewportPosition(0) + 4});
    };
    const struct {
        const char* where;
        QLabel* text;
    } places[] = {
        {"label", &label}, {"message", message.findChild<QLabel*>("qt_msgbox_label")}, {"tip", tipOf(edit, {2, 2})}, {"row", row()}};
    for (const auto& [where, text] : places) {
        SCOPED_TRACE(where);
        ASSERT_TRUE(text);
        EXPECT_EQ(text->text(), name);
        EXPECT_EQ(text->textFormat(), Qt::PlainText);
    }
}
