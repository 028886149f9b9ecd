/*
 * Ties an optional block of fields to one row of a table, switched on by a check box. Bind
 * collects the block's fields and has to come before Loaded, which reads the row and sets the box.
 * Store inserts, updates or deletes the row to match the box, and Stored then takes the result as
 * the new starting point. Until then stored_ holds the key last known to be saved and storing_ the
 * one being tried.
 */
#include "employees/intake/section.h"

#include "controls/fields/check_box.h"
#include "controls/form/form_fields.h"
#include "controls/form/their_changes.h"
#include "core/errors.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/records/record_save.h"

#include <algorithm>

static const QString employeeID = "Employee_ID";

// Number 2 gives place_ 1, the second row of the result, and for a title of Education the caption
// Add Education 2 Information; 0 gives the first row and no suffix.
Section::Section(FormFields& form, QWidget& area, const char* title, const Records& records, int number)
    : FormPart(form), records_(records), place_(std::max(number - 1, 0)), suffix_(number ? QByteArray::number(number) : QByteArray()),
      area_(area),
      box_(field<TQORCheckbox>(("pdckAdd" + QByteArray(title).replace(' ', "")).constData(),
                               QByteArray("Add " + QByteArray(title) + (number ? ' ' + suffix_ : suffix_) + " Information").constData(), "")
               .notSaved()
               .wide()
               .onChange([this] { boxClicked(); })) {}

void Section::Bind() {
    for (TQORPanel* field : form().fields()) {
        if (field == &box_ || !area_.isAncestorOf(field)) continue;
        field->A_QORTable = QLatin1String(records_.table);
        fields_.append(field);
        // Remembered apart, because boxClicked lifts the requirement while the block is off.
        if (field->A_QORRequired()) required_.append(field);
    }
}

bool Section::hasKeyOfItsOwn() const { return QLatin1String(records_.key) != employeeID; }

bool Section::IsUsed() const { return box_.GetChecked(); }

void Section::Use(bool wanted) {
    box_.SetStateWithNoEvent(wanted);
    boxClicked();
}

void Section::boxClicked() {
    for (TQORPanel* field : fields_) field->SetEn(IsUsed());
    for (TQORPanel* field : required_) field->SetRequired(IsUsed());
}

void Section::Loaded(const QString& employee) {
    ResultSet rows;
    if (!employee.isEmpty()) {
        QStringList columns{QLatin1String(records_.key)};
        for (const TQORPanel* field : fields_)
            if (!field->A_QORTColumn.isEmpty()) columns.append(field->A_QORTColumn);
        rows = db1.Query(QString("SELECT %1 FROM %2 WHERE %3 = %4 ORDER BY %5%6")
                             .arg(columns.join(u','), QLatin1String(records_.table), employeeID, QuotedStr(employee), columns[0],
                                  records_.newestFirst ? " DESC" : QString()));
    }
    const bool found = rows.rowCount() > place_;
    stored_ = storing_ = found ? rows.value(place_, 0) : QString();
    int column = 0;
    // Column 0 is the key, so the first field with a column reads column 1. Fields without one
    // aren't in the SELECT and mustn't move the count.
    for (TQORPanel* field : fields_)
        if (found && !field->A_QORTColumn.isEmpty())
            field->LoadStored(rows.value(place_, ++column));
        else
            field->LoadNothing();
    if (!found) LoadNew();
    Use(found);
}

// The first comparison is true when the box and the database disagree: ticked with no row stored,
// or cleared with one.
bool Section::Changed() const {
    return IsUsed() == stored_.isEmpty() ||
           (IsUsed() && std::any_of(fields_.begin(), fields_.end(), [](const TQORPanel* field) { return field->GetDataValueChanged(); }));
}

// What a colleague has written there since isn't removed unseen.
void Section::remove() {
    QStringList columns;
    QList<TQORPanel*> shown;
    for (TQORPanel* field : fields_) {
        if (!field->A_QORStored) continue;
        columns.append(field->A_QORTColumn);
        shown.append(field);
    }
    const QString row = QString(" WHERE %1 = %2").arg(QLatin1String(records_.key), QuotedStr(stored_));
    // UPDLOCK keeps others from changing the row between this read and the DELETE, provided both
    // run in one transaction. A row already gone gives an empty result and no complaint.
    const ResultSet now =
        db1.Query(QString("SELECT %1 FROM %2 WITH (UPDLOCK)").arg(columns.join(u','), QLatin1String(records_.table)) + row);
    QString changed;
    for (int i = 0; i < shown.size() && !now.isEmpty(); ++i) changed += TheirChange(*shown[i], now.value(0, i), true);
    if (!changed.isEmpty()) throw ESQLError(ChangedByOthers(changed));
    db1.Execute(QString("DELETE FROM ") + QLatin1String(records_.table) + row);
}

void Section::Store(const QString& employee) {
    const QString table = QLatin1String(records_.table), key = QLatin1String(records_.key);
    // After a failed first save storing_ still holds the key tried. If this employee has a row
    // with it, the retry updates that row instead of adding a second; if not, it inserts.
    if (!stored_.isEmpty()) storing_ = stored_;
    if (!IsUsed()) {
        if (!stored_.isEmpty()) remove();
        storing_.clear();
        return;
    }
    // A save before this one may have stored it, and its answer been lost.
    const bool isNew =
        stored_.isEmpty() &&
        (storing_.isEmpty() ||
         !db1.DoesTableRowExist(table, QString("%1 = %2 AND %3 = %4").arg(key, QuotedStr(storing_), employeeID, QuotedStr(employee))));
    if (isNew) storing_ = hasKeyOfItsOwn() ? FetchNextSequence(table) : employee;
    RecordKey record{{key, storing_}};
    if (hasKeyOfItsOwn()) record.append({employeeID, employee});
    if (!PutFields(isNew, record, fields_)) throw EAbort();
}

void Section::Stored(bool) { stored_ = storing_; }
