/*
 * Runs two evaluation screens with one class, Evaluation; a constant Kind supplies the table,
 * columns and captions in which they differ. The member initialisers build the fields from it.
 * Choosing an assignment loads its order, employee and division, and the window caption follows
 * from these. Each change of a rating works out the score again, and each change of the captions
 * decides anew which of the agency's own ratings are visible. RegisterEvaluations() makes both
 * screens available, along with their lists.
 */
#include "controls/captions/screen_labels.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/database.h"
#include "database/record_facts.h"
#include "screens/forms/record_form.h"
#include "screens/forms/show_record.h"
#include "screens/lists/record_picks.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_summary.h"
#include "screens/requests.h"
#include "terms/requests.h"

#include <QGroupBox>

#include <array>
#include <cmath>

namespace {

using enum TQORContext;

// The name of the widget, the text beside it and the column of the Kind's table that it edits.
struct Caption {
    const char *name, *caption, *column;
};

// An assignment is judged twice: the customer judges the employee, and he the assignment and the agency.
struct Kind {
    // The screen ID, the table with its key column, and the name that the form takes as FFormName.
    const char *screen, *table, *key, *dossier;
    // ratings() goes through all seven, so a Kind has to fill each of them; an entry left out
    // would give null names.
    Caption ratings[7];
    Caption answer;
    Caption texts[2];
    // If false, no appraiser field is made and pdeAppraiser stays null.
    bool hasAppraiser;
};

constexpr Kind merit{
    "PM01",
    "RAVL_AssignmentMerit",
    "Merit_ID",
    "frmRAVLAssignmentMerit",
    {{"pdcbQuality", "Quality", "Quality"},
     {"pdcbDependability", "Dependability", "Dependability"},
     {"pdcbAttendance", "Attendance", "Attendance"},
     {"pdcbCooperation", "Cooperation", "Cooperation"},
     {"pdcbProductivity", "Productivity", "Productivity"},
     {"pdcbInitiative", "Initiative", "Initiative"},
     {"pdcbPersonality", "Personality", "Personality"}},
    {"pdckQualifiedMatch", "Qualified Match", "Qualified_Match"},
    {{"pdmemoStrength", "Strengths", "Strength"}, {"pdmemoWeakness", "Weaknesses", "Weakness"}},
    true,
};

constexpr Kind satisfaction{
    "PS01",
    "RAVL_EmployeeSatisfaction",
    "Satisfaction_ID",
    "frmRAVLEmployeeSatisfaction",
    {{"pdcbStaffCourtesy", "Staff Courtesy", "Staff_Courtesy"},
     {"pdcbAssignmentDescription", "Assignment Description", "Assignment_Description"},
     {"pdcbWorkConditions", "Work Conditions", "Working_Conditions"},
     {"pdcbPaycheck", "Paycheck", "PayCheck"},
     {"pdcbPerformanceFollowup", "Performance Followup", "Performance_FollowUp"},
     {"pdcbSkillUsage", "Skill Usage", "Skill_Usage"},
     {"pdcbOverallSatisfaction", "Overall Satisfaction", "Overall_Satisfaction"}},
    {"pdckRecommend", "Recommend", "Recommend"},
    {{"pdmemoService", "Service Improvements", "Improve_Service"}, {"pdmemoCustomer", "Customer Improvements", "Improve_Customer"}},
    false,
};

// The caption of a rating without a name of its own. ownRatings() creates the fields with the same
// text, and showOwnRatings() compares with it, so the two have to be changed together.
const QString unnamed = "(user-defined)";

class Evaluation : public TBaseForm {
public:
    // The Kind is kept by reference and has to outlive the form, as the constants above do.
    Evaluation(const Kind& kind, const QString& evaluation, const QString& assignment)
        : TBaseForm(kind.screen, {kind.table, kind.key}, evaluation), kind_(kind), assignment_(assignment) {
        FFormName = QLatin1String(kind.dossier);
    }

private:
    // It has to stay above the fields, because members are initialised in the order of declaration
    // and the initialisers below read it.
    const Kind& kind_;
    const QString assignment_; // of a new one, where it is known

    QGroupBox& assignmentGroup = group("Assignment");
    // The lambdas use pdeAssignmentID while it is still being initialised. That works because they
    // run later, when the user looks up, jumps or leaves the field.
    TQORxEditKey& pdeAssignmentID = static_cast<TQORxEditKey&>(field<TQORxEditKey>("pdeAssignmentID", "Assignment ID", "Assignment_ID")
                                                                   .keyOf("ORDERASSIGNMENT")
                                                                   .required()
                                                                   .wide()
                                                                   .lookup([this] { chooseAssignment(); })
                                                                   .jump([this] { OpenMaster(Assignment, pdeAssignmentID.GetEditText()); })
                                                                   .onLeave([this] { takeAssignment(); }));
    TQORxEditKey& pdeOrderID = named("pdeOrderID", "Order ID", "Order_ID", "ORDERMASTER-DESCRIPTION", Order);
    TQORxEditKey& pdeEmployeeID = named("pdeEmployeeID", "Employee ID", "Employee_ID", "EMPLOYEEMASTER-NAME", Employee);
    RecordSummary& mEmployeeInfo = widget("mEmployeeInfo", new RecordSummary(RecordSummary::EmployeeAddress));
    TQORxEditKey& pdeDivisionID = named("pdeDivisionID", "Division ID", "Division_ID", "DIVISIONMASTER", Division);
    RecordSummary& mDivisionInfo = widget("mDivisionInfo", new RecordSummary(RecordSummary::DivisionAddress));

    QGroupBox& appraisalGroup = group("Appraisal");
    TQORxDate& pdmeDateSent = field<TQORxDate>("pdmeDateSent", "Date Sent", "Date_Sent").required();
    TQORxEdit& pdlblScore = field<TQORxEdit>("pdlblScore", "Score %", "Score").numeric().readOnly().length(3).right();
    TQORxDate& pdmeAppraisalDate = field<TQORxDate>("pdmeAppraisalDate", "Appraisal Date", "Appraisal_Date").required();
    TQORCheckbox& pdckAnswer = field<TQORCheckbox>(kind_.answer.name, kind_.answer.caption, kind_.answer.column).right();
    // Null for the employee's evaluation, so test it before use. The lookup may use it untested,
    // as it exists only together with the field.
    TQORxEdit* pdeAppraiser = appraiser();

    QGroupBox& ratingGroup = group("Ratings");
    const std::array<TQORCombo*, 7> ratings_ = ratings();
    const std::array<TQORCombo*, 23> ownRatings_ = ownRatings(); // of the agency

    QGroupBox& textGroup = group("Comments");
    TQORxMemo& pdmemoFirst = text(kind_.texts[0]);
    TQORxMemo& pdmemoSecond = text(kind_.texts[1]);

    // What follows from the assignment. The database keeps it.
    TQORxEditKey& named(const char* name, const char* caption, const char* column, const char* table, TQORContext kind) {
        // These keys can't be typed in and aren't saved with the evaluation; takeAssignment()
        // fills them.
        TQORxEditKey& key = field<TQORxEditKey>(name, caption, column).keyOf(table).readOnly().notSaved().wide();
        // The kind is copied, because the parameter is gone by the time of the jump; key refers to
        // the widget itself and not to a local variable.
        key.SetJump([kind, &key] { OpenMaster(kind, key.GetEditText()); });
        return key;
    }

    TQORxEdit* appraiser() {
        if (!kind_.hasAppraiser) return nullptr;
        return &static_cast<TQORxEdit&>(field<TQORxEdit>("pdeAppraiserName", "Appraiser Name", "Appraisal_Contact_Name").lookup([this] {
            // Contacts are looked up per customer, so a division is needed. It can only come from
            // the assignment, which is why the focus goes there if it is missing.
            if (!pdeDivisionID.GetEditText().isEmpty()) {
                LookUpContactNamePerCustomer(*pdeAppraiser, pdeDivisionID.GetEditText());
                return;
            }
            inform("Division ID is required for Contact lookup option.");
            pdeAssignmentID.FocusEdit();
        }));
    }

    std::array<TQORCombo*, 7> ratings() {
        std::array<TQORCombo*, 7> all;
        for (int i = 0; i < int(all.size()); ++i)
            all[i] = &rating(field<TQORCombo>(kind_.ratings[i].name, kind_.ratings[i].caption, kind_.ratings[i].column));
        return all;
    }
    std::array<TQORCombo*, 23> ownRatings() {
        std::array<TQORCombo*, 23> all;
        for (int i = 0; i < int(all.size()); ++i)
            all[i] = &rating(field<TQORCombo>(i + 1, "pdcbCustomCode", "(user-defined)", "Custom_Code_"));
        return all;
    }
    // Seven fixed and 23 own ratings pass through here, so that they share one list of codes and
    // each change renews the score.
    TQORCombo& rating(const Field<TQORCombo>& field) {
        return field.codes("IO_RAVLRating").onChange([this] { showScore(); });
    }

    TQORxMemo& text(const Caption& text) {
        return field<TQORxMemo>(text.name, text.caption, text.column).length(3500).lines(2).status("Enter up to 3500 characters");
    }

    void FormCreate() override {
        for (TQORxEditKey* key : {&pdeEmployeeID, &pdeDivisionID}) key->SetShowDescription(false); // the line below says it
        pdeAssignmentID.ValidationErrorMessage = "Assignment ID %1 was not found.";
        showOwnRatings();
        // The captions can change while the screen is open, and with them the set of ratings to be
        // shown.
        connect(&LabelList(), &TQORCustomLabelList::changed, this, handler([this] { showOwnRatings(); }));
    }

    // The history is that of the assignment and not of the evaluation; showNames() puts the
    // matching ID into FContextID.
    QString HistoryContext() const override { return ContextLetters(Assignment); }

    // A new evaluation may come with its assignment. The keys that depend on it are fetched at
    // once, since the user hasn't left the field.
    void LoadNew() override {
        pdeAssignmentID.Load(assignment_);
        takeAssignment();
    }

    // The names and the score are worked out from the loaded fields, so the base has to come
    // first.
    void AfterLoad() override {
        TBaseForm::AfterLoad();
        showNames();
        showScore();
    }

    // --- Whom it is about

    void chooseAssignment() {
        if (!CanRequest<ChooseOrder>()) return;
        const auto chosen = Request(ChooseOrder{ChooseOrder::Assignment});
        if (!chosen) return;
        pdeAssignmentID.SetEditText(chosen->assignment);
        // The text was set by code and not by the user leaving the field, so the dependent keys
        // are fetched here.
        takeAssignment();
    }

    // Loads the three keys that follow from the assignment. The column numbers below rely on the
    // order in the SELECT, and showNames() has to come last because it reads the loaded keys.
    void takeAssignment() {
        const ResultSet row = db1.Query(QString("SELECT ORDER_ID, EMPLOYEE_ID, Division_ID FROM OrderAssignment WHERE ASSIGNMENT_ID = ") +
                                        QuotedStr(pdeAssignmentID.GetEditText())); // the field says that there is none
        TQORxEditKey::Together([&] {
            pdeOrderID.Load(row.value(0, 0));
            pdeEmployeeID.Load(row.value(0, 1));
            pdeDivisionID.Load(row.value(0, 2));
        });
        showNames();
    }

    // Renews all that is derived from the keys. The caption grows by the parts that are known: the
    // header alone, then " - " and the employee, then " at " and the customer.
    void showNames() {
        // This is set first, because the search for the customer's name below uses it.
        FContextID = pdeAssignmentID.GetEditText();
        mEmployeeInfo.Show(pdeEmployeeID.GetEditText());
        mDivisionInfo.Show(pdeDivisionID.GetEditText());
        QString caption = FCaptionHeader;
        if (const QString name = pdeEmployeeID.KeyDescription(); !name.isEmpty()) caption += QString(" - ") + name;
        const QString customer = FContextID.isEmpty() ? QString() : CustomerName(Assignment, FContextID);
        if (!customer.isEmpty()) caption += QString(" at ") + customer;
        setWindowTitle(caption);
    }

    // --- Ratings

    // The mean of all that were given, also of those that nobody sees any more.
    void showScore() {
        float sum = 0;
        int count = 0;
        const auto add = [&](const auto& combos) {
            // Only codes above 0 count. An empty rating, or a code that isn't a number, turns into
            // 0 and is left out instead of lowering the mean.
            for (const TQORCombo* combo : combos)
                if (const int code = combo->GetCDCode().toInt(); code > 0) sum += float(code), ++count;
        };
        add(ratings_);
        add(ownRatings_);
        // Ratings of 80, 90 and 100 give 90. Halves go to the even number in the usual rounding
        // mode: 80 and 85 have a mean of 82.5 and give 82. Without a rating the score is empty and
        // hidden, not 0.
        pdlblScore.SetEditText(count ? QString::number(std::lrint(sum / float(count))) : QString());
        pdlblScore.setVisible(count);
    }

    // Those that the agency has named, and those that hold something from before.
    void showOwnRatings() {
        const bool assigning = LabelList().Assigning();
        QStringList counts;
        // COUNT of a column passes over NULL, so this finds how many evaluations in the whole
        // table hold a value, not just the one on the screen. One query covers all 23, and its
        // columns keep the order of ownRatings_.
        for (const TQORCombo* combo : ownRatings_) counts.append(QString("COUNT(%1)").arg(combo->A_QORTColumn));
        const ResultSet used = db1.Query(QString("SELECT %1 FROM %2").arg(counts.join(u','), QLatin1String(kind_.table)));
        for (int i = 0; i < int(ownRatings_.size()); ++i) {
            TQORCombo& combo = *ownRatings_[i];
            // A label equal to the column's name was set by this method itself in an earlier run,
            // so it doesn't count as a name given by the agency.
            const bool isNamed = combo.GetLabel() != unnamed && combo.GetLabel() != combo.A_QORTColumn;
            const int count = used.value(0, i).toInt();
            // An unnamed rating that is used 3 times is shown under its column's name; one that
            // was never used goes back to "(user-defined)" and is hidden.
            if (!isNamed) combo.SetLabel(count ? combo.A_QORTColumn : unnamed);
            // While captions are being assigned all 23 are visible, as otherwise the unused ones
            // couldn't be given a name.
            combo.setVisible(isNamed || count || assigning);
            if (assigning && !isNamed && count)
                inform(QString("Showing the dropdown for %1 because there %2\r%3 %4 for it in the %5 table.")
                           .arg(combo.A_QORTColumn, count == 1 ? "is" : "are")
                           .arg(count)
                           .arg(count == 1 ? "score" : "scores", QLatin1String(kind_.table)));
        }
    }
};

// Their names are what the agency's captions are kept by.
class TfrmAssignmentMerit : public Evaluation {
public:
    TfrmAssignmentMerit(const QString& evaluation, const QString& assignment) : Evaluation(merit, evaluation, assignment) {}
};
class TfrmEmpSatisfaction : public Evaluation {
public:
    TfrmEmpSatisfaction(const QString& evaluation, const QString& assignment) : Evaluation(satisfaction, evaluation, assignment) {}
};

// T and the Kind have to belong together, since T's constructor picks its Kind by itself and only
// the opener uses the one given here.
template <class T>
void registerEvaluation(const Kind& kind) {
    // The lambda outlives this call, but its reference stays valid because the Kinds are constants
    // of the whole program.
    RegisterOpener(QLatin1String(kind.screen), [&kind](const Opening& opening) {
        const QString employee = db1.ExecuteCommand( // as in the lists: whoever sees him reads how he did, wherever it was
            QString("SELECT OA.Employee_ID FROM OrderAssignment OA, %1 IT WHERE OA.Assignment_ID = IT.Assignment_ID AND IT.%2 = ")
                .arg(QLatin1String(kind.table), QLatin1String(kind.key)) +
            QuotedStr(opening.record));
        // If the check on the employee fails, nothing is opened.
        if (!CheckBranchSecurity(ContextLetters(Employee), employee)) return;
        // With a record, that evaluation is shown and no assignment is passed on. Without one a
        // new evaluation begins, and the owner of the opening is its assignment.
        ShowRecord<T>(opening, opening.record, opening.record.isEmpty() ? opening.owner : QString());
    });
}

} // namespace

void RegisterEvaluationLists();

// This one call covers four screens: PM01 and PS01 for single evaluations, PM02 and PS02 for the
// lists.
void RegisterEvaluations() {
    registerEvaluation<TfrmAssignmentMerit>(merit);
    registerEvaluation<TfrmEmpSatisfaction>(satisfaction);
    RegisterEvaluationLists();
}
