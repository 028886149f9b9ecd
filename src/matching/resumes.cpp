/*
 * Sends the résumés of the marked candidates through one request and hands single ones to the word
 * processor. AskAndSend runs a small dialog whose answer lands in a file-wide flag, and Send turns
 * the marked rows into the request. Send and Edit don't repeat what CanSend and CanEdit test, so
 * callers ask those first.
 */
#include "matching/resumes.h"

#include "controls/fields/check_box.h"
#include "controls/grid/grid.h"
#include "screens/forms/dialog_form.h"
#include "screens/history/resume.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "screens/session/user.h"

#include <QPointer>

namespace {

bool sendsMail = true; // what was chosen last holds until the program ends

class TfrmSendHow : public TBaseOKCancelForm {
public:
    TfrmSendHow() {
        setWindowTitle("Resume Send Method");
        addSaveItem("Send");
    }

private:
    QLabel& how = widget("lblHow", new QLabel("Send Resume(s) via:"));
    TQORRadioButton& rbFax = field<TQORRadioButton>("rbFax", "&FAX").left();
    TQORRadioButton& rbEmail = field<TQORRadioButton>("rbEmail", "&Email").beside();

    void FormCreate() override {
        how.setMinimumWidth(220); // so that the hints below are read whole
        (sendsMail ? rbEmail : rbFax).SetChecked(true);
    }
    void bSaveClick() override {
        // Stored before the base class ends the dialog, because AskAndSend reads the flag right
        // after ShowModal; Email chosen gives byFax = false there.
        sendsMail = rbEmail.GetChecked();
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

bool CandidateResumes::CanSend() const {
    return !outside.IsOpen() && User.MSWordAccessOK && CanRequest<SendResumes>() && grid_.ColumnCheckCount("Resume") > 0;
}

void CandidateResumes::AskAndSend() {
    if (TfrmSendHow().ShowModal() == QDialog::Accepted) Send(!sendsMail);
}

void CandidateResumes::Send(bool byFax) {
    // The callback holds a QPointer, which turns null when the grid is destroyed, so an answer
    // that comes late touches no dead window.
    Request(SendResumes{match_.order, grid_.CheckedValues("Employee ID", "Resume"), byFax, [grid = QPointer(&grid_)] {
                            if (grid) grid->SetCheckbox("Resume", false);
                        }});
}

void CandidateResumes::ShowStatus() { OpenScreen({.screen = "RESUMESTATUS", .owner = match_.order, .context = "OM"}); }

bool CandidateResumes::CanEdit() const {
    return !outside.IsOpen() && User.MSWordAccessOK && grid_.GetRow() > 0 && !grid_.CellText("Resume").isEmpty();
}

void CandidateResumes::Edit() { outside.Edit(grid_.CellText("Employee ID")); }
