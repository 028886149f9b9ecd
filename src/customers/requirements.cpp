/*
 * Registers the screens CM13 and DV09, which edit the assignment requirements of a customer and of
 * a division. Both are one template, told apart by base form, table and owner column. An opening
 * passes through open(), which hands on its owner as an Owner and its record as the requirement's
 * code.
 */
#include "controls/fields/memo.h"
#include "customers/customer_form.h"
#include "customers/division_form.h"
#include "screens/lists/record_per_code.h"

// What everybody has to meet who is assigned to a customer, or to one of his divisions.

namespace {

// A plain QString doesn't turn into an Owner by itself, so a constructor call with owner and
// requirement swapped won't compile.
struct Owner { // a customer or a division
    QString id;
    operator const QString&() const { return id; }
};

template <class Base>
class TAssignReqs : public TRecordPerCode<Base> {
public:
    TAssignReqs(const char* screenID, RecordTable record, const char* dossier, const Owner& owner, const QString& requirement)
        : TRecordPerCode<Base>(screenID, record, owner, requirement) {
        this->FFormName = dossier;
    }

private:
    TQORxEditKey& pdeAssignmentRequirement = this->requirementField();
    // Both deletions name TBaseForm, which passes over whatever the classes in between do.
    bool ConfirmDelete() override { return TBaseForm::ConfirmDelete(); }
    bool DeleteRecord() override { return TBaseForm::DeleteRecord(); } // without a word

    // The base depends on a template parameter, so the compiler needs "this->template" to read
    // field as a template.
    TQORxMemo& pdeComment = this->template field<TQORxMemo>("pdeComment", "Comment", "Comment").wide();
};

struct TfrmCustAssignReqs : TAssignReqs<TBaseCustomerForm> {
    TfrmCustAssignReqs(const Owner& customer, const QString& requirement)
        : TAssignReqs("CM13", {"CustomerAssignmentRequirements", "Assignment_Requirement", "Customer_ID"}, "frmCustAssignReqs", customer,
                      requirement) {}
};

struct TfrmDivAssignReqs : TAssignReqs<TBaseDivisionForm> {
    TfrmDivAssignReqs(const Owner& division, const QString& requirement)
        : TAssignReqs("DV09", {"DivisionAssignmentRequirements", "Assignment_Requirement", "Division_ID"}, "frmDivAssignReqs", division,
                      requirement) {}
};

template <class T>
void open(const Opening& opening) {
    ShowRecord<T>(opening, Owner{opening.owner}, opening.record);
}

} // namespace

void RegisterAssignmentRequirements() {
    RegisterOpener("CM13", open<TfrmCustAssignReqs>);
    RegisterOpener("DV09", open<TfrmDivAssignReqs>);
}
