/*
 * Lets the user say whom a match should look for, keeps that as rows in ZMCriteriaQuick and then
 * has the match's list filled. AskQuickCriteria takes a lock on the match and shows the form;
 * FormCreate loads the saved rows or proposes defaults, and bSaveClick turns the fields back into
 * rows before it calls FillMatch. loadCriteria and criteria are the two directions of one
 * translation, so a column written by one must be understood by the other. Both use placements_
 * and choices_, which tie a control to its search column. The advanced criteria are edited through
 * another dialog and only reported here.
 */
#include "matching/quick_criteria.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/key_edit.h"
#include "core/afterwards.h"
#include "core/messages.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "core/text.h"
#include "criteria/criteria.h"
#include "database/configuration.h"
#include "database/row_lock.h"
#include "matching/advanced_criteria.h"
#include "matching/search_columns.h"
#include "matching/search_words.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

#include <algorithm>

namespace {

// The member initialisers run from top to bottom and create the controls. Whatever refers to a
// control outside a callback must therefore be declared below it.
class TfrmZMQuickCriteria : public TBaseOKCancelForm {
public:
    TfrmZMQuickCriteria(const MatchFilling& match, bool atOnce) : TBaseOKCancelForm("ZM04"), match_(match), atOnce_(atOnce) {
        FCheckForChanges = true;
    }

private:
    QGroupBox& person = group("Employee");
    TQORxEditKey& pdeSkill1 = skill("pdeSkill1", "Skill 1");
    TQORxEditKey& pdeSkill2 = skill("pdeSkill2", "Skill 2");
    // The callback names pdeDOT while that reference is still being set. This works because it is
    // read only when the lookup is used.
    TQORxEditKey& pdeDOT = field<TQORxEditKey>("pdeDOT", "DOT Code").keyOf("IO_DOTCode").length(9).wide().lookup([this] {
        LookUpCode(CodeTree::DOT, pdeDOT);
    });
    TQORCombo& pdcbStatus = field<TQORCombo>("pdcbStatus", "Status")
                                .items({"1 - Active Statuses Only", "2 - Inactive Statuses Only", "* - Both Active and Inactive Statuses"})
                                .required()
                                .wide();
    QGroupBox& texts = group("Active Resume Full Text Search");
    TQORxEdit& pdeQuickSearch = field<TQORxEdit>("pdeQuickSearch", "Find").length(150).wide();
    QPushButton& btnSearchTips = button("btnSearchTips", "&Search Tips", [] { OpenScreen({.screen = "SEARCHTIPS"}); });
    QGroupBox& placement = group("Placement Information");
    TQORCombo& pdcbService = field<TQORCombo>("pdcbService", "Service Area").codes("IO_ServiceArea").keyType("T").wide();
    TQORCheckbox& pdcbCareer = field<TQORCheckbox>("pdcbCareer", "Career").left();
    TQORCheckbox& pdcbTemporary = field<TQORCheckbox>("pdcbTemporary", "Temporary").right();
    TQORCheckbox& pdcbTempToHire = field<TQORCheckbox>("pdcbTempToHire", "Temporary To Hire").left();
    TQORCheckbox& pdcbContract = field<TQORCheckbox>("pdcbContract", "Contract").right();
    TQORCheckbox& pdcbOther = field<TQORCheckbox>("pdcbOther", "Other").left().onChange([this] { otherChanged(); });
    TQORxEdit& pdePlacementComment = field<TQORxEdit>("pdePlacementComment", "").right();
    QGroupBox& branches = group("Branch Location");
    TQORRadioButton& rbAll = field<TQORRadioButton>("rbAll", "All").left().onChange([this] { branchChanged(); });
    TQORRadioButton& rbSpecific = field<TQORRadioButton>("rbSpecific", "Specific").beside().onChange([this] { branchChanged(); });
    TQORCombo& pdcbBranch = field<TQORCombo>("pdcbBranch", "").codes("cfg_branchProfile").right();
    QGroupBox& assignments = group("Assignment Status");
    TQORRadioButton& rbNeverAssigned = field<TQORRadioButton>("rbNeverAssigned", "&Never assigned").left();
    TQORRadioButton& rbNotCurrentlyAssigned = field<TQORRadioButton>("rbNotCurrentlyAssigned", "N&ot currently assigned").right();
    TQORRadioButton& rbPreviousEmployedByCustomer =
        field<TQORRadioButton>("rbPreviousEmployedByCustomer", "Previously employed by customer").left();
    TQORRadioButton& rbCurrentlyAssignedToCustomer =
        field<TQORRadioButton>("rbCurrentlyAssignedToCustomer", "Currently assigned to customer").right();
    TQORRadioButton& rbAssignmentStatusAll = field<TQORRadioButton>("rbAssignmentStatusAll", "&All").left();
    QGroupBox& list = group("");
    TQORCheckbox& ckDNSB = field<TQORCheckbox>("ckDNSB", "Include DNSB employees").left();
    TQORCheckbox& ckInclude = field<TQORCheckbox>("ckInclude", "&Include previous responses").right();
    TQORCheckbox& ckAdd = field<TQORCheckbox>("ckAdd", "A&dd to existing ZentraMATCH").left();
    QPushButton& cmdAdvanced = button("cmdAdvanced", "Ad&vanced...", [this] { cmdAdvancedClick(); });
    QLabel& lblAdvanced = widget("lblAdvanced", new QLabel);

    // Initialised after the controls above, so their initialisers must not read it. It is the
    // form's own copy: bSaveClick sets its flags without touching the caller's.
    MatchFilling match_;
    const bool atOnce_;

    // A check box, the column it is saved under and the words inWords has for it.
    struct Tick {
        TQORCheckbox& box;
        int column;
        const char* words;
    };
    const Tick placements_[5] = {{pdcbCareer, SearchFor::Career, "Career"},
                                 {pdcbTemporary, SearchFor::Temporary, "Temporary"},
                                 {pdcbTempToHire, SearchFor::TemporaryToHire, "Temp To Hire"},
                                 {pdcbContract, SearchFor::Contract, "Contract"},
                                 {pdcbOther, SearchFor::OtherPlacement, "Other"}};
    // With isOfCustomer the saved value is the customer and the button needs an order; otherwise
    // the value is 0.
    struct Choice {
        TQORRadioButton& button;
        int column;
        bool isOfCustomer;
    };
    // rbAssignmentStatusAll has no entry. It writes no row, and loadCriteria ticks it before
    // reading, so the absence of a row means all.
    const Choice choices_[4] = {{rbNeverAssigned, SearchFor::AllAssignments, false},
                                {rbNotCurrentlyAssigned, SearchFor::CurrentAssignments, false},
                                {rbPreviousEmployedByCustomer, SearchFor::WorkedForCustomer, true},
                                {rbCurrentlyAssignedToCustomer, SearchFor::WorksForCustomer, true}};

    TQORxEditKey& skill(const char* name, const char* caption) {
        TQORxEditKey& edit = field<TQORxEditKey>(name, caption).keyOf("IO_Skill").length(9).wide();
        // Set after field has returned, because the lookup needs the finished control. The capture
        // refers to the control and not to the local name, so it holds as long as the control
        // lives.
        edit.SetLookup([&edit] { LookUpCode(CodeTree::Skill, edit); });
        return edit;
    }
    // One condition for the quick and advanced criteria, ZMResponse and ZMDetail, which are all
    // asked by ZentraMATCHKey.
    QString thisMatch() const { return "ZentraMATCHKey = " + QuotedStr(match_.match); }

    void FormCreate() override {
        pdeDOT.setVisible(!db1.Config(Key::HideDOT));
        btnSearchTips.setEnabled(CanOpen("SEARCHTIPS"));

        // Without an order, DNSB employees and the two customer buttons cannot be chosen.
        const bool isOrder = !match_.order.isEmpty();
        ckDNSB.SetEn(isOrder);
        // Previous responses and an existing list can be kept only if this match already has such
        // rows.
        ckInclude.SetEn(db1.DoesTableRowExist("ZMResponse", thisMatch()));
        ckAdd.SetEn(db1.DoesTableRowExist("ZMDetail", thisMatch()));
        for (const Choice& choice : choices_)
            if (choice.isOfCustomer) choice.button.SetEn(isOrder);

        // Defaults for a match without saved rows: the user's branch, active statuses, not
        // currently assigned. They are only proposed; nothing is stored before the save.
        if (!loadCriteria()) {
            rbSpecific.SetChecked(true);
            User.SelectBranch(pdcbBranch);
            pdcbStatus.SetItemIndex(0);
            rbNotCurrentlyAssigned.SetChecked(true);
        }
        // Brings the dependent fields in line whether the values were loaded or proposed. A
        // comment loaded without Other ticked is cleared here, and Specific without a branch gets
        // the first branch or gives way to All.
        otherChanged();
        branchChanged();
        showAdvanced();
        // Has to stay last, since it saves what the fields hold by now.
        if (atOnce_) afterwards(this, [this] { bSaveClick(); });
    }

    void FormShowing() override {
        pdeSkill1.FocusEdit(); // also when it is filled: another search begins there, too
        TBaseOKCancelForm::FormShowing();
    }

    // False: there are none yet.
    bool loadCriteria() {
        // The order matters for the skills: the first row goes to Skill 1, the next to Skill 2.
        const ResultSet rows = db1.Query("SELECT Column_ID, DataValue FROM ZMCriteriaQuick WHERE " + thisMatch() + " ORDER BY Sequence");
        if (rows.isEmpty()) return false;
        // Starts from the widest choices, because All leaves no row: without a branch row all
        // branches are meant, without an assignment row all assignments.
        rbAll.SetChecked(true);
        rbAssignmentStatusAll.SetChecked(true);
        pdcbStatus.SetItemIndex(2);
        for (int row = 0; row < rows.rowCount(); ++row) {
            const int column = QORStrToInt(rows.value(row, 0));
            const QString value = rows.value(row, 1);
            // A CareerServiceArea row ticks Career, too. The next save writes it under
            // SearchFor::Career, since criteria takes the column from the table.
            for (const Tick& tick : placements_)
                if (column == tick.column || (column == SearchFor::CareerServiceArea && tick.column == SearchFor::Career))
                    tick.box.SetChecked(value == "1");
            // Only the column counts here. The value is 0 or a customer, and criteria takes the
            // customer from match_ again.
            for (const Choice& choice : choices_)
                if (column == choice.column) choice.button.SetChecked(true);
            switch (column) {
            case SearchFor::Branch:
                rbSpecific.SetChecked(true);
                pdcbBranch.Load(value); // also one that was closed since
                break;
            case SearchFor::ServiceArea: pdcbService.Load(value); break;
            // Goes by what is already filled, so a match saved with only Skill 2 comes back with
            // it in Skill 1. A third skill row would replace the second.
            case SearchFor::Skill: (pdeSkill1.HasValue() ? pdeSkill2 : pdeSkill1).Load(value); break;
            case SearchFor::Status:
                // Both statuses are saved as ('1','2'), nine characters, which fails this test and
                // leaves index 2 chosen as above. A saved 1 or 2 has one character and is set.
                if (value.size() == 1) pdcbStatus.SetEditText(value);
                break;
            case SearchFor::DOT: pdeDOT.Load(value); break;
            case SearchFor::PlacementComment: pdePlacementComment.SetEditText(value); break;
            case SearchFor::ResumeWords: pdeQuickSearch.SetEditText(value); break;
            default: break;
            }
        }
        return true;
    }

    // Clears the comment as well as disabling it, because criteria saves any comment that is there
    // without looking at Other.
    void otherChanged() {
        pdePlacementComment.SetEn(pdcbOther.GetChecked());
        if (!pdcbOther.GetChecked()) pdePlacementComment.Clear();
    }
    void branchChanged() {
        pdcbBranch.setVisible(rbSpecific.GetChecked());
        // A branch already chosen stays. Otherwise the first one is taken, because criteria drops
        // an empty code and the match would then come back as All.
        if (!rbSpecific.GetChecked() || !pdcbBranch.GetCDCode().isEmpty()) return;
        pdcbBranch.SetItemIndex(0);
        if (pdcbBranch.GetCDCode().isEmpty()) rbAll.SetChecked(true); // there are none
    }
    void showAdvanced() {
        // One row in one of the three tables is enough for the note.
        const bool any = std::ranges::any_of(std::initializer_list<const char*>{"ZMCriteriaAdvance", "ZMCriteriaACAWaitingPeriodSearch",
                                                                                "ZMCriteriaEligibilityReportSearch"},
                                             [this](const char* table) { return db1.DoesTableRowExist(table, thisMatch()); });
        lblAdvanced.setText(any ? "Advanced criteria has been set" : "");
    }

    // Translates the fields into conditions. Their order here becomes Sequence in store, and Skill
    // 1 must come before Skill 2 for loadCriteria to put them back in place.
    QList<Criterion> criteria() const {
        QList<Criterion> all;
        // An empty value means that nothing is asked, so it makes no row, and loadCriteria leaves
        // that field at its starting state.
        const auto ask = [&](int column, const char* condition, const QString& value) {
            if (!value.isEmpty()) all += {column, 0, condition, value};
        };
        ask(SearchFor::Skill, "LIKE", pdeSkill1.GetEditText());
        ask(SearchFor::Skill, "LIKE", pdeSkill2.GetEditText());
        if (pdcbStatus.GetCDCode() == "*")
            ask(SearchFor::Status, "IN", "('1','2')");
        else
            ask(SearchFor::Status, "=", pdcbStatus.GetCDCode());
        ask(SearchFor::ResumeWords, "CONTAINS", pdeQuickSearch.GetEditText());
        ask(SearchFor::DOT, "LIKE", pdeDOT.GetEditText());
        ask(SearchFor::ServiceArea, "=", pdcbService.GetCDCode());
        // An unticked box writes nothing: it makes no demand, rather than demanding that the
        // placement is not wanted.
        for (const Tick& tick : placements_)
            if (tick.box.GetChecked()) ask(tick.column, "=", "1");
        ask(SearchFor::PlacementComment, "LIKE", pdePlacementComment.GetEditText());
        if (rbSpecific.GetChecked()) ask(SearchFor::Branch, "=", pdcbBranch.GetCDCode());
        // Nothing is asked if All is chosen. A customer button without a customer in match_ hands
        // ask an empty value, so that row is dropped, too.
        for (const Choice& choice : choices_)
            if (choice.button.GetChecked()) ask(choice.column, "=", choice.isOfCustomer ? match_.customer : "0");
        return all;
    }

    // Replaces the whole set instead of comparing old and new. The delete and the inserts share
    // one transaction, committed after the last insert, so that a match does not end up with half
    // its criteria.
    void store() {
        int sequence = 0;
        Transaction transaction;
        db1.Execute("DELETE FROM ZMCriteriaQuick WHERE " + thisMatch());
        for (const Criterion& criterion : criteria())
            db1.Execute(QString("INSERT INTO ZMCriteriaQuick (ZentraMATCHKey, Sequence, Column_ID, Group_Number, "
                                "Condition, DataValue) VALUES (%1, %2, %3, 0, %4, %5)")
                            .arg(QuotedStr(match_.match))
                            .arg(sequence++)
                            .arg(criterion.column)
                            .arg(QuotedStr(criterion.condition), QuotedStr(criterion.value)));
        transaction.commit();
    }

    void bSaveClick() override {
        // False ends it here: nothing is stored, no list is filled and the base's save is not
        // reached.
        if (!InitializeSaveVariables()) return;
        // Text from which nothing can be extracted is explained and removed, and the save goes on
        // with the other criteria. Clearing has to come before store, or the text would become a
        // ResumeWords row.
        if (pdeQuickSearch.HasValue() && ExtractFromPrettySearch(pdeQuickSearch.GetEditText()).isEmpty()) {
            inform(WhySearchFailed(7619));
            pdeQuickSearch.Clear();
        }
        {
            // The inner block gives the wait cursor back before the base's save runs.
            const WaitCursor wait;
            // FillMatch gets match_ with its three flags but none of the conditions, so these must
            // be in the table first.
            store();
            match_.withNotWantedBack = ckDNSB.GetChecked();
            match_.withResponders = ckInclude.GetChecked();
            match_.keepsList = ckAdd.GetChecked();
            FillMatch(match_);
        }
        TBaseOKCancelForm::bSaveClick();
    }

    // What is asked for here, as the advanced criteria show it.
    QStringList inWords() const {
        QStringList lines;
        for (const TQORxEditKey* skill : {&pdeSkill1, &pdeSkill2})
            if (skill->HasValue())
                lines += "This or more detailed skill " + CodeDashDescription(skill->GetEditText(), skill->KeyDescription());
        lines += pdcbStatus.Description();
        if (pdeQuickSearch.HasValue()) lines += "Resume search criteria " + pdeQuickSearch.GetEditText();
        for (const Tick& tick : placements_)
            if (tick.box.GetChecked()) lines += QString(tick.words) + " Placement is required.";
        if (pdcbService.HasValue()) lines += "Service Area equals " + pdcbService.GetEditText();
        if (pdeDOT.HasValue()) lines += "This or more detailed DOT  " + CodeDashDescription(pdeDOT.GetEditText(), pdeDOT.KeyDescription());
        if (rbSpecific.GetChecked()) lines += "Branch Equals " + pdcbBranch.GetEditText();
        // The label serves as text once its & is gone: N&ot currently assigned becomes Not
        // currently assigned.
        for (const Choice& choice : choices_)
            if (choice.button.GetChecked()) lines += choice.button.GetLabel().remove('&');
        return lines;
    }

    void cmdAdvancedClick() {
        // The lines come from the fields as they stand, saved or not. The note is renewed
        // afterwards because editing can add or remove advanced rows.
        EditAdvancedCriteria(match_, inWords());
        showAdvanced();
    }
};

} // namespace

// Each match has one set of criteria, and one copy in which the advanced ones are edited.
void AskQuickCriteria(const MatchFilling& match, bool atOnce) {
    if (g_wq.NewWindow() < 0) return;
    // Declared outside the form's lifetime, so the match stays locked while the form loads, saves
    // and fills the list.
    RowLock lock;
    if (lock.Take("ZentraMATCHSearches", match.match))
        TfrmZMQuickCriteria(match, atOnce).ShowModal();
    else
        inform(lock.HolderName() + " is changing the criteria of this ZentraMATCH. Use Refresh a little later.");
}
