#pragma once

#include "screens/lists/coded_record.h"
#include "terms/employee/employee_form.h"

using TEmployeeCodeForm = TCodedRecord<TBaseEmployeeForm>;

template <class T>
void RegisterEmployeeCodes(const char* screenID) {
    RegisterOpener(QString::fromLatin1(screenID), [](const Opening& opening) {
        const QString key = opening.record.isEmpty() ? opening.owner : T::KeyOf(opening.owner, opening.record);
        ShowScreen<T>(key, EmployeeRef::Read(opening.owner), opening.record);
    });
}
