#include "employees/service_codes.h"

#include "core/errors.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"

namespace {

struct Kind {
    const char *table, *owner, *codes, *name;
};
constexpr Kind serviceAreas{"EmployeeServiceArea", "EMPLOYEE_ID", "IO_ServiceArea", "service area. Please use the lookup to find a valid service area."};
constexpr Kind specialties{"EmployeeSpecialty", "EMPLOYEEKEY", "CodeEmployeeSpecialty", "specialty. Please use the lookup to find a valid specialty code."};

// All codes are checked with one statement before a row is touched.
QStringList validCodes(const Kind& kind, const QString& text) {
    if (text.isEmpty()) return {};
    const QStringList codes = text.split(u'/');
    const QStringList known = db1.Query(QStringLiteral("SELECT Code FROM %1 WHERE Code IN (%2)").arg(QLatin1String(kind.codes), BuildSQLInList(codes))).texts();
    for (const QString& code : codes)
        if (!known.contains(code, Qt::CaseInsensitive)) throw ESQLError(QStringLiteral("Code - %1 isn't a valid %2").arg(code, QLatin1String(kind.name)));
    return codes;
}

void rewrite(const Kind& kind, const QString& employeeID, const QString& text, const SpecialtyYears* years = nullptr) {
    const QStringList codes = validCodes(kind, text);
    db1.Execute(QStringLiteral("DELETE FROM %1 WHERE %2 = %3").arg(QLatin1String(kind.table), QLatin1String(kind.owner), QuotedStr(employeeID)));
    for (const QString& code : codes) {
        QString row = QuotedStr(employeeID) + QStringLiteral(", ") + QuotedStr(code);
        if (years) row += QStringLiteral(", ") + QString::number(QORStrToFloat(years->value(code)));
        db1.Execute(QStringLiteral("INSERT INTO %1 SELECT %2").arg(QLatin1String(kind.table), row));
    }
}

} // namespace

void WriteServiceAreas(const QString& employeeID, const QString& codes) { rewrite(serviceAreas, employeeID, codes); }

void WriteSpecialties(const QString& employeeID, const QString& codes, const SpecialtyYears& years) { rewrite(specialties, employeeID, codes, &years); }

SpecialtyYears ReadSpecialties(const QString& employeeID) {
    SpecialtyYears read;
    const ResultSet rows = db1.Query(QStringLiteral("SELECT SpecialtyCode, Years FROM EmployeeSpecialty WHERE EMPLOYEEKEY = ") + QuotedStr(employeeID));
    for (int row = 0; row < rows.rowCount(); ++row) read.insert(rows.value(row, 0), rows.value(row, 1));
    return read;
}
