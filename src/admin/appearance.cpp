#include "controls/colours.h"
#include "controls/side_menu.h"
#include "core/handler.h"
#include "database/database.h"
#include "screens/dialog_form.h"
#include "screens/openers.h"
#include "screens/record_changes.h"

#include <QColorDialog>
#include <QListWidget>
#include <QPainter>

namespace {

struct Entry {
    const char* caption;
    QColor TQORVisual::*colour;
};
constexpr Entry entries[] = {
    {"Employee Screens", &TQORVisual::employee}, {"Customer Screens", &TQORVisual::customer}, {"Division Screens", &TQORVisual::division},
    {"Contact Screens", &TQORVisual::contact},   {"Order Screens", &TQORVisual::order},       {"Assignment Screens", &TQORVisual::assignment},
    {"Vendor Screens", &TQORVisual::vendor},     {"Odd Grid Rows", &TQORVisual::rowOdd},      {"Even Grid Rows", &TQORVisual::rowEven},
};

// The colours by which people tell screens apart, and those of the rows of lists.
class TfrmGeneralAppearance : public TBaseOKCancelForm {
public:
    TfrmGeneralAppearance() : TBaseOKCancelForm("UT01") {
        setWindowTitle(QStringLiteral("General Appearance"));
        addSaveItem(QStringLiteral("OK"));
        resize(460, 380);
    }

private:
    QListWidget& list = widget("list", new QListWidget);
    TQORVisual colours_ = Visual; // until OK

    void FormCreate() override {
        TBaseOKCancelForm::FormCreate();
        menu().addGap();
        menu().addItem(QStringLiteral("Edit Color"), [this] { edit(); });
        list.setIconSize({60, 18});
        for (const Entry& entry : entries) {
            list.addItem(QLatin1String(entry.caption));
            showColour(list.count() - 1);
        }
        list.setCurrentRow(0);
        connect(&list, &QListWidget::itemDoubleClicked, this, handler([this] { edit(); }));
    }

    void showColour(int row) {
        const QColor colour = colours_.*entries[row].colour;
        QPixmap sample(list.iconSize());
        sample.fill(colour.isValid() ? colour : QColor(Qt::white));
        QPainter(&sample).drawRect(0, 0, sample.width() - 1, sample.height() - 1);
        list.item(row)->setIcon(sample);
    }

    void edit() {
        const int row = list.currentRow();
        if (row < 0) return;
        QColor& colour = colours_.*entries[row].colour;
        QColorDialog::setCustomColor(0, colour);
        const QColor chosen = QColorDialog::getColor(colour, this);
        if (!chosen.isValid()) return;
        colour = chosen;
        showColour(row);
    }

    void bSaveClick() override {
        colours_.WriteColors();
        db1.ForgetSettings();
        Visual = colours_;
        Visual.ReadColors();
        recordChanges.Tell(QStringLiteral("QORSysConfig"), {}, this);
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

void RegisterAppearance() {
    RegisterOpener(QStringLiteral("APPEARANCE"), [](const Opening&) { TfrmGeneralAppearance().ShowModal(); });
}
