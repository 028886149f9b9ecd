/*
 * Answers requests for an assignment with a modal dialog around the shared selection widget. The
 * dialog starts the search when it is shown, and its Select command only asks the widget to pick;
 * the widget's signal then delivers the result and closes the dialog. Once registered, the handler
 * serves callers that know nothing of the dialog.
 */
#include "controls/widgets/side_menu.h"
#include "screens/forms/dialog_form.h"
#include "screens/requests.h"
#include "timeslips/entry/assignment_selection.h"

#include <QAction>

namespace {

class TdlgEmployeeSelect : public TBaseOKCancelForm {
public:
    explicit TdlgEmployeeSelect(const ChooseAssignment& asked)
        : selection(widget("selection", new AssignmentSelection(asked.branch))), search_(asked.search) {
        selection.preferredCustomer = asked.customer;
        addSaveItem("Se&lect");
        setWindowTitle("Select Employee and Assignment" + (asked.branch.isEmpty() ? QString() : " for " + asked.branch));
    }
    ChosenAssignment result;

private:
    AssignmentSelection& selection;
    const QString search_;

    void FormCreate() override {
        selection.setMinimumSize(780, 460);
        QAction* select = menu().SaveMenu();
        connect(&selection, &AssignmentSelection::pickable, select, &QAction::setEnabled);
        // Closes through the base class on purpose: the override below would call Pick() again,
        // which emits this very signal.
        connect(&selection, &AssignmentSelection::picked, this, [this](const ChosenAssignment& picked) {
            result = picked;
            TBaseOKCancelForm::bSaveClick();
        });
    }
    void FormShow() override { selection.Search(search_); }
    // Doesn't close by itself. While nothing can be picked no signal comes, and the dialog stays
    // open.
    void bSaveClick() override { selection.Pick(); }
};

} // namespace

void RegisterAssignmentChoice() {
    RegisterRequest<ChooseAssignment>([](const ChooseAssignment& asked) -> std::optional<ChosenAssignment> {
        TdlgEmployeeSelect dialog(asked);
        // An empty optional tells the caller that the dialog was cancelled, as distinct from an
        // assignment with empty fields.
        if (dialog.ShowModal() != QDialog::Accepted) return {};
        return dialog.result;
    });
}
