#pragma once

#include "controls/fields/combo.h"
#include "controls/form/form_fields.h"

// A sick or a vacation plan: its codes follow from its type.
struct PlanFields {
    explicit PlanFields(FormFields& form)
        : type(form.field<TQORCombo>("VacSickType", "Plan Type", "PlanType")
                   .items({"Sick - Sick Plan", "Vacation - Vacation Plan"})
                   .required()
                   .left()
                   .onChange([this] { ShowCodes(); })),
          code(form.field<TQORCombo>("VacSickCode", "Plan Code", "PlanCode").codes("CodeSick").required().left()) {}

    void ShowCodes() { // and proposes the first
        code.SetCodes(type.GetCDCode() == "Vacation" ? "CodeVacation" : "CodeSick");
        code.SetItemIndex(0);
    }

    TQORCombo &type, &code;
};
