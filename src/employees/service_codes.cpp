/*
 * Keeps an employee's service areas and specialties as rows, one for each code, in step with the
 * slash-separated texts of two fields. Loaded remembers the texts as they were read, Store
 * replaces the rows they named by those of the present texts, and Stored makes the present texts
 * the next starting point. Codes are checked against their code table before a row is written, and
 * an unknown one throws. Both lists share this path through a Kind; specialties also carry years,
 * which are read when first needed.
 */
#include "employees/service_codes.h"

#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "core/code_lists.h"
#include "core/errors.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"

namespace {

// owner and code are columns of table; codes is the table in which valid codes are looked up, and
// name ends the message about a wrong one.
struct Kind {
    const char *table, *owner, *code, *codes, *name;
};
constexpr Kind serviceAreas{"EmployeeServiceArea", "EMPLOYEE_ID", "Service_Area", "IO_ServiceArea",
                            "service area. Please use the lookup to find a valid service area."};
constexpr Kind specialties{"EmployeeSpecialty", "EMPLOYEEKEY", "SpecialtyCode", "CodeEmployeeSpecialty",
                           "specialty. Please use the lookup to find a valid specialty code."};

// Each once, however often it was typed. All are checked with one statement before a row is touched.
QStringList validCodes(const Kind& kind, TQORxEdit& edit, const QString& refusal) {
    const QString text = edit.GetEditText();
    if (text.isEmpty()) return {};
    // Empty parts are kept: "CL//WH" gives three codes, and the blank one is checked like the
    // others.
    const QStringList codes = text.split(u'/');
    const QStringList known =
        db1.Query(QString("SELECT Code FROM %1 WHERE Code IN (%2)").arg(QLatin1String(kind.codes), BuildSQLInList(codes))).texts();
    QStringList valid;
    for (const QString& code : codes) {
        // Case is ignored both here and for duplicates: if CL is known, "CL/cl" passes and gives
        // one code, spelled as it was typed first.
        if (!known.contains(code, Qt::CaseInsensitive)) {
            edit.FocusEdit();
            throw ESQLError(refusal.isEmpty() ? QString("Code - %1 isn't a valid %2").arg(code, QLatin1String(kind.name)) : refusal);
        }
        if (!valid.contains(code, Qt::CaseInsensitive)) valid.append(code);
    }
    return valid;
}

// What the text names takes the place of what it named before; rows that came otherwise stay.
void store(const Kind& kind, const QString& employeeID, const QString& before, TQORxEdit& edit, const QString& refusal = {},
           const SpecialtyYears* years = nullptr) {
    const QStringList codes = validCodes(kind, edit, refusal);
    // The common part of the statements below. It ends with the code column and a space, so that
    // "IN (...)" or "= ..." can follow directly.
    const QString rows = QString("%1 WHERE %2 = %3 AND %4 ")
                             .arg(QLatin1String(kind.table), QLatin1String(kind.owner), QuotedStr(employeeID), QLatin1String(kind.code));
    // Deletes only the codes the former text named. Going from "CL/WH" to "WH/NY" removes CL and
    // WH and then inserts WH and NY, while a row for any other code isn't touched. The statements
    // are gathered and sent together.
    QString sql = before.isEmpty() ? QString() : QString("DELETE FROM %1IN (%2)\n").arg(rows, BuildSQLInList(before.split(u'/')));
    for (const QString& code : codes) {
        if (years) sql += QString("DELETE FROM %1= %2\n").arg(rows, QuotedStr(code)); // perhaps with other years
        sql += QString("INSERT INTO %1 SELECT %2, %3").arg(QLatin1String(kind.table), QuotedStr(employeeID), QuotedStr(code));
        if (years) sql += QString(", ") + QString::number(QORStrToFloat(years->value(code)));
        // Prevents a second row where one with this code stayed. With years, the delete just
        // before has cleared the way, so the insert brings the new years in.
        sql += QString(" WHERE NOT EXISTS (SELECT * FROM %1= %2)\n").arg(rows, QuotedStr(code));
    }
    if (!sql.isEmpty()) db1.Execute(sql);
}

} // namespace

ServiceCodes::ServiceCodes(FormFields& form)
    : FormPart(form), pdeServiceArea(form.field<TQORxEdit>("pdeServiceArea", "Service Areas", "service_area").required().lookup([this] {
          LookUpServiceArea(pdeServiceArea);
      })),
      pdeSpecialty(form.field<TQORxEdit>("pdeSpecialty", "Specialty", "Specialty").lookup([this] { lookUpSpecialty(); })) {}

void ServiceCodes::lookUpSpecialty() {
    // Without this mark, Changed could stay false and Store pass over the specialties when the
    // codes are the same but their years differ.
    if (LookUpSpecialty(pdeSpecialty, years(), employeeID_)) pdeSpecialty.SetDataValueChanged(true); // perhaps only the years
}

// Filled on first use and then kept, together with what the picker changes in it, until Loaded or
// Stored drops it. The reference returned is good only until then.
SpecialtyYears& ServiceCodes::years() {
    if (years_) return *years_;
    years_.emplace();
    const ResultSet rows =
        db1.Query(QString("SELECT SpecialtyCode, Years FROM EmployeeSpecialty WHERE EMPLOYEEKEY = ") + QuotedStr(employeeID_));
    for (int row = 0; row < rows.rowCount(); ++row) years_->insert(rows.value(row, 0), rows.value(row, 1));
    return *years_;
}

void ServiceCodes::Loaded(const QString& key) {
    employeeID_ = key;
    years_.reset();
    areas_ = pdeServiceArea.GetEditText();
    specialties_ = pdeSpecialty.GetEditText();
    // The defaults for a new employee are set after the texts were remembered, so they don't count
    // as codes that had rows before.
    if (!key.isEmpty()) return;
    pdeServiceArea.SetEditText(IOS("IO_ServiceArea").defaultCode);
    pdeSpecialty.SetEditText(IOS("CodeEmployeeSpecialty").defaultCode);
}

bool ServiceCodes::Changed() const { return pdeServiceArea.GetDataValueChanged() || pdeSpecialty.GetDataValueChanged(); }

void ServiceCodes::Store(const QString& key) {
    // employeeID_ is empty for a new employee, whose codes are stored even if neither field counts
    // as changed, so that the defaults get their rows. The rows are written under key, which is
    // the ID to store by.
    if (employeeID_.isEmpty() || pdeServiceArea.GetDataValueChanged()) store(serviceAreas, key, areas_, pdeServiceArea);
    if (employeeID_.isEmpty() || pdeSpecialty.GetDataValueChanged())
        store(specialties, key, specialties_, pdeSpecialty, specialtyRefusal, &years());
}

// The texts just saved are what the next save has to delete. The years are dropped, to be read
// afresh when they are needed.
void ServiceCodes::Stored(bool) {
    years_.reset();
    areas_ = pdeServiceArea.GetEditText();
    specialties_ = pdeSpecialty.GetEditText();
}
