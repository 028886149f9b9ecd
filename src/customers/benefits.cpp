/*
 * Builds the form for the benefits of one customer and registers it as the opener of CM07. The
 * constructor does all the work: it turns a table of columns and captions into text fields, adds
 * two memos and ends with eight fields that get their names through NameFields. The base form is
 * told the table and its key column and takes it from there.
 */
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "customers/customer_form.h"
#include "screens/records/named_fields.h"

#include <QGroupBox>

namespace {

// What a customer offers his own staff: one record for each customer.
class TfrmCustBenefits : public TBaseCustomerForm {
public:
    // The customer's ID is also the key of the record, so the base gets it twice, as the customer
    // and as the record. The second argument is not used.
    TfrmCustBenefits(const QString& customerID, const QString&)
        : TBaseCustomerForm("CM07", {"CustomerBenefitMaster", "Customer_ID"}, customerID, customerID) {
        FFormName = "frmCustomerBenefits";
        // The first of each pair has to be the exact name of a column, since the field is bound to
        // it and named after it.
        static constexpr std::pair<const char*, const char*> benefits[] = {{"Retire_Fund", "401k / 403k / Retire Fund"},
                                                                           {"Life_Insurance", "Life Insurance"},
                                                                           {"Major_Medical", "Major Medical"},
                                                                           {"Dental", "Dental"},
                                                                           {"Vision", "Vision"},
                                                                           {"Cafeteria_Plan", "Cafeteria Plan"},
                                                                           {"Disability_LTD", "Disability LTD"},
                                                                           {"Holidays", "Holidays"},
                                                                           {"Sick_Leave", "Sick Leave"},
                                                                           {"Vacation", "Vacation"},
                                                                           {"Personal_Family", "Personal / Family"},
                                                                           {"Flex_Time", "Flex Time"},
                                                                           {"Education_Assist", "Education Assist"},
                                                                           {"Adoption_Assist", "Adoption Assist"},
                                                                           {"Credit_Union", "Credit Union"},
                                                                           {"Purchase_Discounts", "Purchase Discounts"},
                                                                           {"Child_Care", "Child Care"},
                                                                           {"Cafeteria_Food", "Cafeteria (Food)"}};
        group("Standard Benefits");
        // The pair for Dental gives the field pdeDental on the column Dental. The joined name is a
        // temporary that is gone when the statement ends.
        for (const auto& [column, caption] : benefits) field<TQORxEdit>(("pde" + QByteArray(column)).constData(), caption, column);
        field<TQORxMemo>("pdmAdditional_Comments", "Additional Comments", "Additional_Comments");
        field<TQORxMemo>("pdmRelocation_Policy", "Relocation Policy", "Relocation_Policy");
        group("Custom Benefits");
        for (int i = 1; i <= 8; ++i) {
            TQORxEdit& own = field<TQORxEdit>(i, "pdeUser_Defined_", "", "User_Defined_");
            // The caption was left empty above, so the name has to come from here: the third field
            // asks for Benefit_UD_3.
            NameFields({{own, ("Benefit_UD_" + QByteArray::number(i)).constData()}});
        }
    }
};

} // namespace

void RegisterBenefits() { RegisterOpener("CM07", OpenSmallRecord<TfrmCustBenefits>); }
