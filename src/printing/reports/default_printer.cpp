/*
 * Lists the printers of the workstation and makes the chosen one the default. The list is filled
 * anew at each showing, with the present default selected, and a double click does the same as
 * saving.
 */
#include "core/handler.h"
#include "platform/printer.h"
#include "printing/screens.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/modal_screen.h"

#include <QListWidget>

namespace {

class Tfrmchgprtr : public TBaseOKCancelForm {
public:
    Tfrmchgprtr() { setWindowTitle("Change Default Printer"); }

private:
    QListWidget& lbxPrinters = widget("lbxPrinters", new QListWidget);

    void FormCreate() override {
        connect(&lbxPrinters, &QListWidget::itemDoubleClicked, this, handler([this] { bSaveClick(); }));
    }
    void FormShow() override {
        lbxPrinters.clear();
        lbxPrinters.addItems(QPrinterInfo::availablePrinterNames());
        lbxPrinters.sortItems();
        // The row without flags cannot be selected, so saving finds nothing chosen.
        if (lbxPrinters.count() == 0)
            (new QListWidgetItem("No printer is set up on this workstation.", &lbxPrinters))->setFlags(Qt::NoItemFlags);
        const QList<QListWidgetItem*> usual = lbxPrinters.findItems(QPrinterInfo::defaultPrinterName(), Qt::MatchFixedString);
        // Without a match this is null, and no row is current.
        lbxPrinters.setCurrentItem(usual.value(0));
        lbxPrinters.setFocus();
    }
    void bSaveClick() override {
        const QListWidgetItem* chosen = lbxPrinters.selectedItems().value(0);
        // Without a choice, or when the change fails, the base's saving step is skipped.
        if (chosen && makeDefaultPrinter(chosen->text())) TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

void RegisterDefaultPrinter() { RegisterModalScreen<Tfrmchgprtr>("PRINTERS"); }
