#pragma once

#include "screens/forms/scroll_form.h"

// A boxed dialog with Close, Save and Help at its side. OK checks the fields; with FCheckForChanges closing asks
// about unsaved changes.
class TBaseOKCancelForm : public TBaseScrollForm {
public:
    using TBaseScrollForm::TBaseScrollForm;

protected:
    void FormCreating() override;
    void FormShowing() override;
    void FormShown() override; // Esc brings back what a field begins with
    bool FormCloseQuery() override;
    bool ChangesMade() override; // something was typed; a required field that is still empty can't be lost
    bool FormKeyDown(QKeyEvent& key) override;
    void ShowChanged(bool any) override;
    void bSaveClick() override; // ends the dialog with OK; screens that save call it last

    void addSaveItem(const QString& caption); // of the constructor: "Apply", "Print", ... in place of "Save"

    bool FCheckForChanges = false;
    bool FSavingSuccess = false;

private:
    QString saveCaption_ = "Save";
};
