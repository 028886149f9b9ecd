/*
 * Keeps one box of slash-separated codes on an order form in step with the OrderSpecialty rows,
 * which hold years beside each code. Loaded takes the box's text as the baseline for Changed, and
 * the years are queried only when the lookup or Store first needs them. Refuses checks the codes
 * against CodeEmployeeSpecialty, Store rewrites the rows, and Stored makes the saved text the new
 * baseline.
 */
#include "orders/temporary/specialties.h"

#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"

Specialties::Specialties(FormFields& form)
    : FormPart(form), codes_(form.field<TQORxEdit>("pdeSpecialty", "Specialty", "Specialty").lookup([this] {
          readYears();
          if (LookUpSpecialty(codes_, *years_, {})) yearsChanged_ = true;
      })) {}

void Specialties::Loaded(const QString& key) {
    order_ = key;
    stored_ = codes_.GetEditText();
    years_.reset();
    yearsChanged_ = false;
}

// Reads under the key that Loaded set. The early return matters to Store: a second read would
// overwrite years changed through the lookup with the stored ones.
void Specialties::readYears() {
    if (years_) return;
    years_.emplace();
    const ResultSet rows = db1.Query("SELECT SpecialtyCode, Years FROM OrderSpecialty WHERE OrderKey = " + QuotedStr(order_));
    for (int row = 0; row < rows.rowCount(); ++row) years_->insert(rows.value(row, 0), rows.value(row, 1));
}

// New years leave the text of the box as it was, so they need a flag of their own.
bool Specialties::Changed() const { return yearsChanged_ || codes_.GetEditText() != stored_; }

static QStringList codesOf(const QString& text) { // each once, as the server sees it
    QStringList codes;
    for (const QString& code : text.split('/', Qt::SkipEmptyParts))
        if (!codes.contains(code.trimmed(), Qt::CaseInsensitive)) codes += code.trimmed();
    return codes;
}

// An untouched box is not checked, so a code that has since left the code table doesn't block
// saving the rest of the order.
bool Specialties::Refuses() {
    const QStringList codes = codesOf(codes_.GetEditText());
    if (!Changed() || codes.isEmpty()) return false;
    const QStringList known = db1.Query("SELECT Code FROM CodeEmployeeSpecialty WHERE Code IN (" + BuildSQLInList(codes) + ")").texts();
    for (const QString& code : codes) {
        if (known.contains(code, Qt::CaseInsensitive)) continue;
        codes_.Reject(QString(code == codes.last() ? "Code - %1" : "Code %1").arg(code) +
                      " isn't a valid specialty.\rPlease use the lookup to find a valid specialty code.");
        return true;
    }
    return false;
}

void Specialties::Store(const QString& key) {
    readYears();
    const QStringList codes = codesOf(codes_.GetEditText());
    // Both the old and the new codes are deleted: going from "AB/CD" to "AB/EF" removes AB, CD and
    // EF, then inserts AB and EF.
    QString sql = "DELETE FROM OrderSpecialty WHERE OrderKey = " + QuotedStr(key) + // what came otherwise stays
                  " AND SpecialtyCode IN (" + BuildSQLInList(codesOf(stored_) + codes + QStringList("")) + ')';
    // The cast drops the fraction, so 2.5 years are stored as 2.
    for (const QString& code : codes)
        sql += QString("\nINSERT INTO OrderSpecialty (OrderKey, SpecialtyCode, Years) VALUES (%1, %2, %3)")
                   .arg(QuotedStr(key), QuotedStr(code), QString::number(int(QORStrToFloat(years_->value(code)))));
    db1.Execute(sql);
}

void Specialties::Stored(bool) {
    stored_ = codes_.GetEditText();
    yearsChanged_ = false;
}
