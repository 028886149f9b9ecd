#include "employees/service_codes.h"

#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "core/code_lists.h"
#include "core/errors.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"

namespace {

struct Kind {
    const char *table, *owner, *codes, *name;
};
constexpr Kind serviceAreas{"EmployeeServiceArea", "EMPLOYEE_ID", "IO_ServiceArea",
                            "service area. Please use the lookup to find a valid service area."};
constexpr Kind specialties{"EmployeeSpecialty", "EMPLOYEEKEY", "CodeEmployeeSpecialty",
                           "specialty. Please use the lookup to find a valid specialty code."};

// Each once, however often it was typed. All are checked with one statement before a row is touched.
QStringList validCodes(const Kind& kind, TQORxEdit& edit, const QString& refusal) {
    const QString text = edit.GetEditText();
    if (text.isEmpty()) return {};
    const QStringList codes = text.split(u'/');
    const QStringList known =
        db1.Query(QStringLiteral("SELECT Code FROM %1 WHERE Code IN (%2)").arg(QLatin1String(kind.codes), BuildSQLInList(codes))).texts();
    QStringList valid;
    for (const QString& code : codes) {
        if (!known.contains(code, Qt::CaseInsensitive)) {
            edit.FocusEdit();
            throw ESQLError(refusal.isEmpty() ? QStringLiteral("Code - %1 isn't a valid %2").arg(code, QLatin1String(kind.name)) : refusal);
        }
        if (!valid.contains(code, Qt::CaseInsensitive)) valid.append(code);
    }
    return valid;
}

void rewrite(const Kind& kind, const QString& employeeID, TQORxEdit& edit, const QString& refusal = {},
             const SpecialtyYears* years = nullptr) {
    const QString table = QLatin1String(kind.table);
    QString sql = QStringLiteral("DELETE FROM %1 WHERE %2 = %3\n").arg(table, QLatin1String(kind.owner), QuotedStr(employeeID));
    for (const QString& code : validCodes(kind, edit, refusal)) {
        sql += QStringLiteral("INSERT INTO %1 SELECT %2, %3").arg(table, QuotedStr(employeeID), QuotedStr(code));
        if (years) sql += QStringLiteral(", ") + QString::number(QORStrToFloat(years->value(code)));
        sql += u'\n';
    }
    db1.Execute(sql);
}

} // namespace

ServiceCodes::ServiceCodes(FormFields& form)
    : FormPart(form), pdeServiceArea(form.field<TQORxEdit>("pdeServiceArea", "Service Areas", "service_area").required().lookup([this] {
          LookUpServiceArea(pdeServiceArea);
      })),
      pdeSpecialty(form.field<TQORxEdit>("pdeSpecialty", "Specialty", "Specialty").lookup([this] { lookUpSpecialty(); })) {}

void ServiceCodes::lookUpSpecialty() {
    if (LookUpSpecialty(pdeSpecialty, years(), employeeID_)) pdeSpecialty.SetDataValueChanged(true); // perhaps only the years
}

SpecialtyYears& ServiceCodes::years() {
    if (years_) return *years_;
    years_.emplace();
    const ResultSet rows =
        db1.Query(QStringLiteral("SELECT SpecialtyCode, Years FROM EmployeeSpecialty WHERE EMPLOYEEKEY = ") + QuotedStr(employeeID_));
    for (int row = 0; row < rows.rowCount(); ++row) years_->insert(rows.value(row, 0), rows.value(row, 1));
    return *years_;
}

void ServiceCodes::Loaded(const QString& key) {
    employeeID_ = key;
    years_.reset();
    if (!key.isEmpty()) return;
    pdeServiceArea.SetEditText(IOS(QStringLiteral("IO_ServiceArea")).defaultCode);
    pdeSpecialty.SetEditText(IOS(QStringLiteral("CodeEmployeeSpecialty")).defaultCode);
}

bool ServiceCodes::Changed() const { return pdeServiceArea.GetDataValueChanged() || pdeSpecialty.GetDataValueChanged(); }

void ServiceCodes::Store(const QString& key) {
    if (employeeID_.isEmpty() || pdeServiceArea.GetDataValueChanged()) rewrite(serviceAreas, key, pdeServiceArea);
    if (employeeID_.isEmpty() || pdeSpecialty.GetDataValueChanged()) rewrite(specialties, key, pdeSpecialty, specialtyRefusal, &years());
}

void ServiceCodes::Stored(bool) { years_.reset(); }
