#pragma once

#include "screens/lists/coded_record.h"
#include "screens/records/show_record.h"
#include "terms/employee/employee_form.h"

using TEmployeeCodeForm = TCodedRecord<TBaseEmployeeForm>;

template <class T>
void RegisterEmployeeCodes(const char* screenID) {
    RegisterOpener(QString::fromLatin1(screenID),
                   [](const Opening& opening) { ShowRecord<T>(opening, EmployeeRef::Read(opening.owner), opening.record); });
}
