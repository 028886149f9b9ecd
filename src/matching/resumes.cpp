#include "matching/resumes.h"

#include "controls/check_box.h"
#include "controls/grid.h"
#include "core/errors.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/paths.h"
#include "platform/office/document_session.h"
#include "screens/dialog_form.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "screens/resume.h"
#include "screens/user.h"

namespace {

bool sendsMail = true; // what was chosen last holds until the program ends

class TfrmSendHow : public TBaseOKCancelForm {
public:
    TfrmSendHow() { setWindowTitle("Resume Send Method"); }

private:
    QLabel& how = widget("lblHow", new QLabel("Send Resume(s) via:"));
    TQORRadioButton& rbFax = field<TQORRadioButton>("rbFax", "&FAX").left();
    TQORRadioButton& rbEmail = field<TQORRadioButton>("rbEmail", "&Email").right();

    void FormCreate() override {
        TBaseOKCancelForm::FormCreate();
        (sendsMail ? rbEmail : rbFax).SetChecked(true);
    }
    void bSaveClick() override {
        sendsMail = rbEmail.GetChecked();
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

CandidateResumes::CandidateResumes(TQORGridSQL& grid, const Match& match) : grid_(grid), match_(match) {}
CandidateResumes::~CandidateResumes() = default;

bool CandidateResumes::CanSend() const {
    return !session_ && User.MSWordAccessOK && CanRequest<SendResume>() && grid_.ColumnCheckCount("Resume") > 0;
}

void CandidateResumes::AskAndSend() {
    if (TfrmSendHow().ShowModal() == QDialog::Accepted) Send(!sendsMail);
}

void CandidateResumes::Send(bool byFax) {
    for (const QString& employee : grid_.CheckedValues("Employee ID", "Resume")) Request(SendResume{employee, byFax});
    grid_.SetCheckbox("Resume", false);
}

void CandidateResumes::ShowStatus() {
    OpenScreen({.screen = "RESUMESTATUS", .owner = match_.order, .context = "OM"});
}

bool CandidateResumes::CanEdit() const {
    return !session_ && User.MSWordAccessOK && grid_.GetRow() > 0 && !grid_.CellText("Resume").isEmpty();
}

void CandidateResumes::Edit() {
    const QString employee = grid_.CellText("Employee ID");
    const QByteArray resume = ReadResume(employee);
    if (session_ || resume.isEmpty()) return;
    auto session = std::make_unique<DocumentSession>(resume, employee + ".rtf");
    if (!session->start()) return;
    session_ = std::move(session);
    OpenedOrClosed();
    QObject::connect(session_.get(), &DocumentSession::finished, &grid_, handler([this, employee] {
                         DocumentSession* ended = session_.release();
                         ended->deleteLater(); // it is speaking
                         OpenedOrClosed();
                         if (ended->hasChanged()) store(employee, *ended);
                     }));
}

void CandidateResumes::store(const QString& employee, const DocumentSession& edited) {
    try {
        StoreResume(employee, edited.content());
        ResumeStartJob("1");
    } catch (const EAbort&) { // the server's reason has been shown; the work isn't lost
        const QString copy = AddBackSlash(SaveDialogFolder()) + employee + ".rtf";
        const QString failure = ReplaceFile(copy, edited.content());
        showError(failure.isEmpty() ? "The resume was not stored. It has been kept in the file\r\r" + copy : failure);
    }
}
