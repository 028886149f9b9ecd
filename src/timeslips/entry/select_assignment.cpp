#include "timeslips/entry/select_assignment.h"

#include "controls/side_menu.h"
#include "screens/dialog_form.h"

#include <QAction>

namespace {

class TdlgEmployeeSelect : public TBaseOKCancelForm {
public:
    TdlgEmployeeSelect(const QString& search, const QString& branch, const QString& customer)
        : selection(widget("selection", new AssignmentSelection(branch))), search_(search) {
        selection.preferredCustomer = customer;
        addSaveItem("Se&lect");
        setWindowTitle("Select Employee and Assignment" + (branch.isEmpty() ? QString() : " for " + branch));
    }
    SelectedAssignment result;

private:
    AssignmentSelection& selection;
    const QString search_;

    void FormCreate() override {
        TBaseOKCancelForm::FormCreate();
        selection.setMinimumSize(780, 460);
        QAction* select = menu().SaveMenu();
        select->setEnabled(false);
        connect(&selection, &AssignmentSelection::pickable, select, &QAction::setEnabled);
        connect(&selection, &AssignmentSelection::picked, this, [this](const SelectedAssignment& picked) {
            result = picked;
            TBaseOKCancelForm::bSaveClick();
        });
    }
    void FormShow() override {
        TBaseOKCancelForm::FormShow();
        selection.Search(search_);
    }
    void bSaveClick() override { selection.Pick(); }
};

} // namespace

std::optional<SelectedAssignment> SelectAssignment(const QString& search, const QString& branch,
                                                   const QString& customer) {
    TdlgEmployeeSelect dialog(search, branch, customer);
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.result;
}
