/*
 * Lets the user choose the colours of screens and grid rows, and shows them in a small preview.
 * Editing works on a copy of the shared Visual, so nothing outside the window changes before OK.
 * One table ties each row of the list to a colour member, and its index is the list's row number
 * throughout. OK stores the copy, reads Visual anew and tells the other windows.
 */
#include "controls/colours.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/records/record_changes.h"

#include <QColorDialog>
#include <QLabel>
#include <QListWidget>
#include <QPainter>

namespace {

struct Entry {
    const char* caption;
    QColor TQORVisual::*colour;
};
// The order here is the order in the list. A member pointer names the colour: row 7, "Odd Grid
// Rows", makes colours_.*entries[7].colour the same as colours_.rowOdd.
constexpr Entry entries[] = {
    {"Employee Screens", &TQORVisual::employee}, {"Customer Screens", &TQORVisual::customer},
    {"Division Screens", &TQORVisual::division}, {"Contact Screens", &TQORVisual::contact},
    {"Order Screens", &TQORVisual::order},       {"Assignment Screens", &TQORVisual::assignment},
    {"Vendor Screens", &TQORVisual::vendor},     {"Odd Grid Rows", &TQORVisual::rowOdd},
    {"Even Grid Rows", &TQORVisual::rowEven},
};

// The colours by which people tell screens apart, and those of the rows of lists.
class TfrmGeneralAppearance : public TBaseOKCancelForm {
public:
    TfrmGeneralAppearance() : TBaseOKCancelForm("UT01") {
        setWindowTitle("General Appearance");
        addSaveItem("OK");
        resize(460, 480);
    }

private:
    QLabel& lblTitle = heading("Manage Appearance");
    QListWidget& list = widget("list", new QListWidget);
    QLabel& preview = widget("preview", new QLabel); // the head of a screen above the rows of a list
    TQORVisual colours_ = Visual;                    // until OK
    int screen_ = 0;                                 // that the preview shows

    void FormCreate() override {
        menu().addGap();
        menu().addItem("Edit Color", [this] { edit(); });
        list.setIconSize({60, 18});
        for (const Entry& entry : entries) {
            list.addItem(QLatin1String(entry.caption));
            showColour(list.count() - 1);
        }
        // Connected before row 0 is chosen, so that this first choice already draws the preview.
        connect(&list, &QListWidget::currentRowChanged, this, [this] { showPreview(); });
        list.setCurrentRow(0);
        connect(&list, &QListWidget::itemDoubleClicked, this, handler([this] { edit(); }));
    }

    void showColour(int row) {
        const QColor colour = colours_.*entries[row].colour;
        QPixmap sample(list.iconSize());
        // A colour that isn't set is invalid and is shown as white.
        sample.fill(colour.isValid() ? colour : QColor(Qt::white));
        // The outline reaches one pixel beyond the width and height it is given, so a sample of 60
        // by 18 needs 59 and 17 to keep its right and lower edges.
        QPainter(&sample).drawRect(0, 0, sample.width() - 1, sample.height() - 1);
        QIcon icon(sample);
        icon.addPixmap(sample, QIcon::Selected); // else it is tinted
        list.item(row)->setIcon(icon);
    }

    void showPreview() {
        // A grid colour has no screen of its own, so the head keeps the last one: after "Order
        // Screens", choosing "Odd Grid Rows" still shows the order colour above the rows.
        if (entries[list.currentRow()].colour != &TQORVisual::rowOdd && entries[list.currentRow()].colour != &TQORVisual::rowEven)
            screen_ = list.currentRow();
        const int row = 22, rows = 5;
        // Five strips of 22 pixels make 110: the head at 0, then rows 1 to 4, of which 1 and 3 are
        // odd.
        QPixmap sample(300, row * rows);
        QPainter painter(&sample);
        const auto draw = [&](int at, const QColor& colour, const QString& text) {
            const QRect line(0, at * row, sample.width(), row);
            painter.fillRect(line, colour.isValid() ? colour : QColor(Qt::white));
            painter.drawText(line.adjusted(8, 0, 0, 0), Qt::AlignVCenter, text);
        };
        draw(0, colours_.*entries[screen_].colour, QLatin1String(entries[screen_].caption));
        for (int i = 1; i < rows; ++i) draw(i, i % 2 ? colours_.rowOdd : colours_.rowEven, QString("Row %1").arg(i));
        // Painting has to end before the pixmap is handed to the label.
        painter.end();
        preview.setPixmap(sample);
    }

    void edit() {
        const int row = list.currentRow();
        if (row < 0) return;
        QColor& colour = colours_.*entries[row].colour;
        QColorDialog::setCustomColor(0, colour);
        const QColor chosen = QColorDialog::getColor(colour, this);
        // Cancel returns an invalid colour, and the old one stays.
        if (!chosen.isValid()) return;
        colour = chosen;
        showColour(row);
        showPreview();
    }

    void bSaveClick() override {
        colours_.WriteColors();
        // The order matters: the colours are written, the settings that db1 remembers are dropped,
        // and only then is Visual read, so that it gets the new values.
        db1.ForgetSettings();
        Visual.ReadColors();
        recordChanges.Tell("QORSysConfig", {}, this);
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

void RegisterAppearance() { RegisterModalScreen<TfrmGeneralAppearance>("APPEARANCE"); }
