/*
 * Provides the form on which an employee's interview is rated, one record for each employee. The
 * fields name their columns in EmployeeInterviewSummary, and loading and saving by them is left to
 * the base form. Added here are the keys of three user-defined fields, the record actions in the
 * menu and the user with whom a new summary begins.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_time.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "people/directed_add.h"
#include "screens/records/named_fields.h"
#include "screens/records/record_actions.h"
#include "screens/session/user.h"

#include <QGroupBox>

namespace {

// How the employee made himself seen and heard.
class TfrmEmpInterviewSummary : public TBaseFormDirectedAdd {
public:
    explicit TfrmEmpInterviewSummary(const EmployeeRef& employee, const QString& = {})
        : TBaseFormDirectedAdd("EM10", {"EmployeeInterviewSummary", "Employee_ID"}, employee, employee.id) {
        FFormName = "frmEmployeeInterviewSummary";
    }

private:
    TQORCombo& pdcbUser = field<TQORCombo>("pdcbUser", "User", "Interview_user").codes("cfg_UserProfile").required();
    TQORDateTime& pddtInterview = field<TQORDateTime>("pddtInterview", "Date/Time", "Interview_DateTime").required();
    // A member so that group() is called at this point: members are initialised in the order of
    // their declaration, after the date and before the ratings. Moving the line moves the call,
    // and the same holds for furtherGroup.
    QGroupBox& impressionGroup = group("Impression");
    TQORCombo& pdcbCommunication =
        field<TQORCombo>("pdcbCommunication", "Communication", "communication").codes("io_interviewcommunication").required();
    TQORCombo& pdcbPenmanship = field<TQORCombo>("pdcbPenmanship", "Penmanship", "penmanship").codes("io_interviewpenmanship").required();
    TQORCombo& pdcbComposure = field<TQORCombo>("pdcbComposure", "Composure", "composure").codes("io_interviewcomposure").required();
    TQORCombo& pdcbGrooming = field<TQORCombo>("pdcbGrooming", "Grooming", "grooming").codes("io_interviewgrooming").required();
    TQORCombo& pdcbSpeech = field<TQORCombo>("pdcbSpeech", "Speech", "speech").codes("io_interviewspeech").required();
    TQORCombo& pdcbAttire = field<TQORCombo>("pdcbAttire", "Attire", "attire").codes("io_interviewattire").required();
    QGroupBox& furtherGroup = group("Further");
    TQORxEdit& pdeUser1 = field<TQORxEdit>("pdeUser1", "UD 1", "User_Defined_1");
    TQORxEdit& pdeUser2 = field<TQORxEdit>("pdeUser2", "UD 2", "User_Defined_2");
    TQORxEdit& pdeUser3 = field<TQORxEdit>("pdeUser3", "UD 3", "User_Defined_3");
    TQORxMemo& pdmemoMonitor = field<TQORxMemo>("pdmemoMonitor", "Monitor Comment", "monitor_comment").length(4096);
    TQORxMemo& pdmemoComment = field<TQORxMemo>("pdmemoComment", "Other Comments", "comment").length(4096);

    // The keys Interview_UD_1 to Interview_UD_3 are not the columns, which are User_Defined_1 to
    // User_Defined_3.
    void FormCreate() override { NameFields({{pdeUser1, "Interview_UD_1"}, {pdeUser2, "Interview_UD_2"}, {pdeUser3, "Interview_UD_3"}}); }

    void MakeMenu() override {
        TBaseFormDirectedAdd::MakeMenu();
        // The id is asked for when an action needs it, not when the menu is made. A wizard gets no
        // such actions.
        if (!WizardMode()) AddRecordActions(menu(), TQORContext::Employee, {9}, [this] { return employee().id; });
    }

    // Applies to a new summary only. The date and time are required as well but are not filled
    // here.
    void LoadNew() override { User.SelectUser(pdcbUser); }
};

} // namespace

// Stands outside the unnamed namespace because RegisterInterviews() in questionnaire.cpp calls it.
void RegisterInterviewSummary() { RegisterEmployeeRecords<TfrmEmpInterviewSummary>("EM10"); }
