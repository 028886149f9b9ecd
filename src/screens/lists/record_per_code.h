#pragma once

#include "controls/fields/key_edit.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/record_form.h"
#include "screens/openers.h"

// One of the records that an owner has for his codes, one for each: a credential, a requirement. The code can be chosen
// for a new one only; a code that he has already shows its record instead. `Base` is the record form of the owner's
// kind, made from (screen, table, owner, key).
//
//     class TfrmEmpAssignReqs : public TRecordPerCode<TBaseEmployeeForm> {
template <class Base>
class TRecordPerCode : public Base {
public:
    template <class Owner>
    TRecordPerCode(const char* screenID, RecordTable record, const Owner& owner, const QString& code)
        : Base(screenID, record, owner, KeyOf(owner.id, code)) {}

    static QString KeyOf(const QString& owner, const QString& code) { return code.isEmpty() ? code : owner + u'*' + code; }

protected:
    // Declares the code among the fields.
    TQORxEditKey& codeField(const char* name, const char* caption, const char* table, CodeTree tree, const char* refusal) {
        TQORxEditKey& key =
            this->template field<TQORxEditKey>(name, caption, this->record().key).keyOf(table).required().wide().onLeave([this] {
                codeLeft();
            });
        key.SetLookup([&key, tree] {
            const QString before = key.GetEditText();
            LookUpCode(tree, key);
            if (key.GetEditText() != before) key.leave();
        });
        key.ValidationErrorMessage = QLatin1String(refusal);
        code_ = &key;
        return key;
    }
    TQORxEditKey& requirementField() {
        return codeField("pdeAssignmentRequirement", "Requirement", "IO_AssignmentRequirements", CodeTree::AssignmentRequirement,
                         "This Requirement is not valid. Please enter a valid assignment requirement code.");
    }
    QString code() const { return code_->GetEditText(); }
    virtual void CodeChosen() {} // of a new record

    QString NewKey() override { return KeyOf(this->ownerKey(), code()); }
    void AfterLoad() override {
        Base::AfterLoad();
        lastCode_ = code();
        code_->SetIsReadOnly(!this->FWasNew);
    }

private:
    void codeLeft() {
        if (!this->FWasNew || code() == lastCode_) return;
        lastCode_ = code();
        if (lastCode_.isEmpty() || !this->ShowIfStored(NewKey())) CodeChosen();
    }

    TQORxEditKey* code_ = nullptr;
    QString lastCode_;
};
