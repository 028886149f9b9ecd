/*
 * Names the form type for employee records with a code and registers their openers, reading the
 * employee from the opening's owner.
 */
#pragma once

#include "people/employee_form.h"
#include "screens/forms/show_record.h"
#include "screens/lists/coded_record.h"

using TEmployeeCodeForm = TCodedRecord<TBaseEmployeeForm>;

template <class T>
void RegisterEmployeeCodes(const char* screenID) {
    RegisterOpener(QString::fromLatin1(screenID),
                   [](const Opening& opening) { ShowRecord<T>(opening, EmployeeRef::Read(opening.owner), opening.record); });
}
