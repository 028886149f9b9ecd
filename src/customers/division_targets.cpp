/*
 * Registers three small forms, DV04, DV05 and DV08, each over a table of its own. Their common
 * base holds the division field and keeps the owner key, the name line and the caption in step
 * with it. A separate part adds the contact, the comments and the call report button to the form
 * that it is given, and asks that form for its division whenever it needs one. The forms
 * themselves add only the field that says what is wanted.
 */
#include "controls/fields/combo.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/form/form_part.h"
#include "core/messages.h"
#include "customers/small_record.h"
#include "screens/dialogs/code_trees.h"
#include "screens/lists/record_picks.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_summary.h"

#include <QPushButton>

// What a division would like to be offered: skills, occupations, people for the months in which it is busy. Each names
// a contact to speak with about it.

namespace {

class TDivisionTarget : public TSmallRecord {
public:
    TDivisionTarget(const char* screenID, const char* table, const char* key, const QString& divisionID, const QString& recordKey)
        : TSmallRecord(screenID, {table, key}, recordKey, divisionID) {
        // The form is named after its table: DivisionProject gives frmDivisionProject.
        FFormName = QString("frm") + table;
    }

    // Reads the field and not the owner key, so a division that was just typed counts at once,
    // before anything is saved.
    QString division() const { return pdeDivision_ID.GetEditText(); }

private:
    RecordSummary& names = widget("lblDivision", new RecordSummary(RecordSummary::DivisionName));
    TQORxEditKey& pdeDivision_ID = field<TQORxEditKey>("pdeDivision_ID", "Division ID", "Division_ID")
                                       .keyOf("DivisionMaster")
                                       .required()
                                       .wide()
                                       .lookup([this] {
                                           // A pick changes the field without leaving it, so the
                                           // rest is brought up to date here. A cancelled pick
                                           // changes nothing.
                                           if (LookUpDivision(pdeDivision_ID)) showDivision();
                                       })
                                       .jump([this] { OpenScreen({.screen = "DV02", .record = division()}); })
                                       .onLeave([this] { showDivision(); });

    // Lists of what employees could be offered don't know whose the row is.
    void BeforeLoad() override {
        if (ownerKey().isEmpty())
            setOwnerKey(db1.ExecuteCommand(QString("SELECT Division_ID FROM %1 WHERE %2").arg(table(), whereRecord())));
    }
    // The field must be filled before AfterLoad() runs, because showDivision() copies it back into
    // the owner key and would otherwise wipe that out.
    void LoadNew() override { pdeDivision_ID.SetEditText(ownerKey()); }
    void AfterLoad() override { showDivision(); }

    void showDivision() {
        // The field leads and the owner key follows, so whatever works with the owner key sees the
        // division now shown.
        setOwnerKey(division());
        names.Show(division());
        setWindowTitle(FCaptionHeader + " - " + CustomerName(TQORContext::Division, division()));
    }
};

// Who is spoken with, and how the last talk went.
class TargetContact : public FormPart {
public:
    struct Missing {
        const char *contact, *division; // what is said when a call can't be reported
    };

    // The callbacks keep the address of this part, so it has to stay a member of its form, built
    // in place, and must not be copied or moved.
    TargetContact(TDivisionTarget& target, const Missing& missing)
        : FormPart(target), target_(target), missing_(missing),
          contact_(target.field<TQORxEditKey>("pdeContactKey", "Contact ID", "ContactKey")
                       .keyOf("CONTACTMASTER-NAMEPHONE")
                       .wide()
                       .lookup([this] { LookUpContactNamePerCustomer(contact_, target_.division()); })
                       .jump([this] { OpenScreen({.screen = "CT03", .record = contact_.GetEditText()}); })) {
        target.field<TQORxEdit>("pdeContactComment", "Contact Comment", "ContactComment").wide();
        target.field<TQORxMemo>("pdmComment", "Comment", "Comment").wide();
        // The right to add call reports is looked at once, while the form is being built.
        target.button("sbNewCallReport", "New Call Report", [this] { newCallReport(); }).setEnabled(MayAdd("CR01"));
    }

private:
    void newCallReport() {
        // The contact is checked first, so if both are missing only the contact is complained
        // about.
        if (contact_.GetEditText().isEmpty()) return contact_.Reject(missing_.contact);
        if (target_.division().isEmpty()) return showError(missing_.division);
        // The report is opened for the contact, who is passed as its owner. The division has to be
        // there but is not handed on.
        OpenScreen({.screen = "CR01", .owner = contact_.GetEditText(), .context = "CT"});
    }

    TDivisionTarget& target_;
    const Missing missing_;
    TQORxEditKey& contact_;
};

class TfrmDivisionTargetSkill : public TDivisionTarget {
public:
    TfrmDivisionTargetSkill(const QString& divisionID, const QString& key)
        : TDivisionTarget("DV05", "DivisionTargetSkill", "Target_Skill_ID", divisionID, key) {}

private:
    TQORxEditKey& pdeSkill_ID =
        field<TQORxEditKey>("pdeSkill_ID", "Skill Code", "Skill_ID").keyOf("IO_Skill").required().wide().lookup([this] {
            LookUpCode(CodeTree::Skill, pdeSkill_ID);
        });
    // Members are initialised in the order of their declaration, so the skill field is made before
    // the contact's fields. Moving this line up would reverse that.
    TargetContact contact{*this,
                          {"No contact is entered.  Please use the lookup and choose a valid contact.\r\n\r\nWarning Message 5450",
                           "A division identifier is required. \r\n\r\nWarning Message 5015"}};
};

class TfrmDivisionTargetDOT : public TDivisionTarget {
public:
    TfrmDivisionTargetDOT(const QString& divisionID, const QString& key)
        : TDivisionTarget("DV08", "DivisionTargetDOT", "Target_DOT_ID", divisionID, key) {}

private:
    TQORxEditKey& pdeDOT_Code =
        field<TQORxEditKey>("pdeDOT_Code", "DOT Code", "DOT_Code").keyOf("IO_DOTCode").required().wide().lookup([this] {
            LookUpCode(CodeTree::DOT, pdeDOT_Code);
        });
    TargetContact contact{
        *this, {"No contact is entered.  Please use the lookup and choose a valid contact.", "A division identifier is required. "}};
};

class TfrmDivisionProject : public TDivisionTarget {
public:
    TfrmDivisionProject(const QString& divisionID, const QString& key)
        : TDivisionTarget("DV04", "DivisionProject", "Project_ID", divisionID, key) {}

private:
    // Holds the code of a single month, so a division that is busy in June and in July needs two
    // records.
    TQORCombo& pdcbProjectMonth = field<TQORCombo>("pdcbProjectMonth", "Month", "ProjectMonth").codes("IO_Month").required().wide();
    TargetContact contact{*this, {"A contact is required", "A division identifier is required"}};
};

} // namespace

void RegisterDivisionTargets() {
    // The constructors of all three forms take the division first and the record's key second.
    // Both are QStrings, so a new form with the two swapped would compile and then load by the
    // wrong key.
    RegisterOpener("DV04", OpenSmallRecord<TfrmDivisionProject>);
    RegisterOpener("DV05", OpenSmallRecord<TfrmDivisionTargetSkill>);
    RegisterOpener("DV08", OpenSmallRecord<TfrmDivisionTargetDOT>);
}
