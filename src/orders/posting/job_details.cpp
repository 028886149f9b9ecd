/*
 * Builds the fields that describe the job itself and proposes usual answers where none is given.
 * The subcategories hang on the category, because their codes begin with its code:
 * offerSubCategories rebuilds their list after a change of category, when seen_ calls for it, and
 * before one is proposed. Code that sets the category has to keep list and chosen subcategory in
 * step in the same way.
 */
#include "orders/posting/job_details.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/form/form_fields.h"
#include "controls/widgets/when_seen.h"
#include "core/sql.h"
#include "database/database.h"

JobDetails::JobDetails(FormFields& form)
    : FormPart(form), experience(form.field<TQORxMemo>("pdeDF_JobExperience", "Job Experience", "DF_JobExperience").lines(2).wide()),
      relocation(form.field<TQORCheckbox>("pdcbDF_JobRelocate", "Job Relocate", "DF_JobRelocate")),
      sponsorship(form.field<TQORCheckbox>("pdcbDF_JobSponsorship", "Job Sponsorship", "DF_JobSponsorship")),
      employment(choice("pdcmbDF_JobEmployType", "Employment Type", "DF_JobEmployType", "CodeDFJobEmploymentType")),
      education(choice("pdcmbDF_JobEducation", "Job Education", "DF_JobEducation", "CodeDFJobEducation")),
      category(choice("pdcmbDF_JobCategory", "Job Category", "DF_JobCategory", "CodeDFJobCategory")),
      subCategory(choice("pdcmbDF_JobSubCategory", "Job Sub Category", "DF_JobSubCategory", "CodeDFJobSubCategory")),
      years(choice("pdcmbDF_JobYearsExperience", "Years Experience", "DF_JobYearsExperience", "CodeDFJobYearsExperience")),
      travel(choice("pdcmbDF_JobTravel", "Travel", "DF_JobTravel", "CodeDFJobTravel")),
      seen_(new WhenSeen(subCategory, [this] { offerSubCategories(); })) {
    category.OnChange([this] { categoryChanged(); });
    for (TQORPanel* first : std::initializer_list<TQORPanel*>{&relocation, &employment, &category, &years})
        first->A_QORSColumn = TQORPanel::ColLeft;
    for (TQORPanel* second : std::initializer_list<TQORPanel*>{&sponsorship, &education, &subCategory, &travel})
        second->A_QORSColumn = TQORPanel::ColRight;
}

TQORCombo& JobDetails::choice(const char* name, const char* caption, const char* column, const char* codes) {
    return form().field<TQORCombo>(name, caption, column).codes(codes);
}

// The two check boxes are left out, so PortalPosting does not make them required.
QList<TQORPanel*> JobDetails::WantedByPortal() const {
    return {&experience, &employment, &category, &subCategory, &education, &years, &travel};
}

void JobDetails::ProposeRest() {
    if (employment.GetCDCode().isEmpty()) employment.Propose("1");
    // The category is settled here, before the subcategory below, which is searched by the
    // category's code.
    for (TQORCombo* choice : {&category, &education, &years, &travel})
        if (choice->GetCDCode().isEmpty()) choice->Propose(choice->DefaultItem());
    if (subCategory.GetCDCode().isEmpty() && !category.GetCDCode().isEmpty()) {
        // The list has to hold the codes of this category before one of them is proposed.
        offerSubCategories();
        // For category 12 this looks for a default among the codes like '12%'; if there is none,
        // the field's own default item is proposed.
        const QString usual = db1.ExecuteCommand("SELECT Code FROM " + subCategory.A_QORLookupTable +
                                                 " WHERE IsDefault = 1 AND Code LIKE " + QuotedStr(category.GetCDCode() + '%'));
        subCategory.Propose(usual.isEmpty() ? subCategory.DefaultItem() : usual.trimmed());
    }
}

void JobDetails::Loaded(const QString&) { seen_->Refresh(); }

// Their codes begin with that of their category.
void JobDetails::offerSubCategories() {
    // Without a category the list becomes empty and the database is not asked.
    const QString code = category.GetCDCode();
    subCategory.SetItems(code.isEmpty() ? QStringList()
                                        : db1.Query("SELECT Code + ' - ' + RTRIM(Description) FROM " + subCategory.A_QORLookupTable +
                                                    " WHERE Code LIKE " + QuotedStr(code + '%'))
                                              .texts());
}

void JobDetails::categoryChanged() {
    offerSubCategories();
    // Checked against the new list: after a change from category 10 to 20, a subcategory 1003 is
    // no longer found and is cleared, while one that is still listed stays.
    if (subCategory.IndexOfCode(subCategory.GetCDCode()) < 0) subCategory.ClearItemIndex();
}
