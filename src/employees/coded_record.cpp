/*
 * Handles employee records that are identified by a code. On a new record, leaving the code field
 * looks for a row with that code for the same employee: if there is one, the form turns to it,
 * otherwise CodeChosen is called.
 */
#include "employees/coded_record.h"

#include "controls/key_edit.h"
#include "core/sql.h"
#include "database/database.h"

TEmployeeCodeForm::TEmployeeCodeForm(const char* screenID, RecordTable record, const EmployeeRef& employee, const QString& code)
    : TBaseEmployeeForm(screenID, record, employee, keyOf(employee.id, code)) {}

TQORxEditKey& TEmployeeCodeForm::codeField(const char* name, const char* caption, const char* table, CodeTree tree, const char* refusal) {
    // Must be called before code() or AfterLoad, which use the pointer set here.
    TQORxEditKey& key = field<TQORxEditKey>(name, caption, record().key).keyOf(table).required().length(9).wide().onLeave([this] { codeLeft(); });
    key.SetLookup([&key, tree] {
        LookUpCode(tree, key);
        key.leave();
    });
    key.ValidationErrorMessage = QLatin1String(refusal);
    code_ = &key;
    return key;
}

QString TEmployeeCodeForm::code() const { return code_->GetEditText(); }

void TEmployeeCodeForm::AfterLoad() {
    TBaseEmployeeForm::AfterLoad();
    lastCode_ = code();
    code_->SetIsReadOnly(!FWasNew);
}

void TEmployeeCodeForm::codeLeft() {
    if (!FWasNew || code() == lastCode_) return;
    // Remembered before the query, so that leaving the field again with the same code does
    // nothing. An empty code skips the query and still reaches CodeChosen.
    lastCode_ = code();
    const bool exists =
        !lastCode_.isEmpty() &&
        db1.DoesTableRowExist(
            table(),
            QStringLiteral("%1=%2 AND %3=%4").arg(QLatin1String(record().key), QuotedStr(lastCode_), QLatin1String(record().owner), QuotedStr(employee().id)));
    if (!exists) return CodeChosen();
    // The key has to change first, since FormShow is to show the existing record.
    setRecordKey(NewKey());
    FormShow();
}
