#pragma once

#include "employees/employee_form.h"

// The screens that a new employee is led through, one after the other.
class TBaseFormDirectedAdd : public TBaseEmployeeForm {
    Q_OBJECT

public:
    using TBaseEmployeeForm::TBaseEmployeeForm;
};
