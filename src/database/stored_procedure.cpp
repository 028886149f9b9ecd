/*
 * Calls a stored procedure with typed parameters that it learns from the driver's catalogue. The
 * constructor builds them from a description kept with the connection, the caller fills them
 * through ParamByName() and the setters, and Execute() sends them and then overwrites them with
 * the first result set that comes back. Apart from binary ones, values are held as text whatever
 * their type, and the getters convert from that text. A wrong type or an unknown name ends in
 * fail(), which shows the message and throws.
 */
#include "database/stored_procedure.h"

#include "core/dates.h"
#include "core/text.h"
#include "database/connection.h"

[[noreturn]] static void fail(const QString& text) {
    showError(text, "Calvane Quova  - Internal SQL Component Error");
    throw ESQLError(text);
}

void TParameter::typeError() const { fail(QString("Unsupported Data Type Conversion in parameter %1.").arg(name_)); }

// A decimal gets exactly its declared places: 2.5 with 4 decimals becomes "2.5000". Other numbers
// get 17 significant digits, enough to give the same double when read back.
void TParameter::setNumber(double value) { text_ = digits_ ? QString::number(value, 'f', decimals_) : QString::number(value, 'g', 17); }

void TParameter::SetNull() {
    null_ = true;
    text_.clear();
    bytes_.clear();
}

void TParameter::SetAsString(const QString& value) {
    // Empty text means null for all types, so an empty string can't be sent as a value this way.
    if (value.isEmpty()) return SetNull();
    bool good = true;
    switch (type_) {
    case Text: text_ = value; break;
    case Integer: text_ = QString::number(value.trimmed().toLongLong(&good)); break;
    // The first letter decides: "Yes", "true" and "1" are true, and whatever starts otherwise is
    // false, without an error.
    case Boolean: return SetAsBoolean(QStringView(u"1TYty").contains(value.front()));
    case Float: {
        QString number = value.trimmed();
        // Accepts money as people type it: "$1,234.50" is read as 1234.5, and with 2 decimals it
        // is stored as "1234.50".
        setNumber(number.remove(u'$').remove(u',').toDouble(&good));
        break;
    }
    case DateTime: {
        const QDateTime time = QORStrToDateTime(value);
        if (!time.isValid()) typeError();
        return SetAsDateTime(time);
    }
    case Binary: good = false; break;
    }
    if (!good) typeError();
    null_ = false;
}

void TParameter::SetAsInteger(qint64 value) {
    if (type_ == Boolean) return SetAsBoolean(value != 0);
    if (type_ == DateTime || type_ == Binary) typeError();
    text_ = QString::number(value);
    null_ = false;
}

void TParameter::SetAsBoolean(bool value) {
    if (type_ != Boolean) typeError();
    text_ = value ? "1" : "0";
    null_ = false;
}

void TParameter::SetAsFloat(double value) {
    if (type_ != Float) typeError();
    setNumber(value);
    null_ = false;
}

void TParameter::SetAsDateTime(const QDateTime& value) {
    if (type_ != DateTime) typeError();
    if (!value.isValid()) return SetNull();
    text_ = DateTimeText(value);
    null_ = false;
}

void TParameter::SetAsBytes(const QByteArray& value) {
    if (type_ != Binary) typeError();
    bytes_ = value;
    null_ = false;
}

QString TParameter::GetAsString() const {
    // Written like a binary constant in SQL: the bytes 0A FF become "0x0AFF". Null gives an empty
    // text, which tells it from a value without bytes, "0x".
    if (type_ == Binary) return null_ ? QString() : QString("0x") + QString::fromLatin1(bytes_.toHex().toUpper());
    if (type_ == Boolean && !null_) return GetAsBoolean() ? "True" : "False";
    return text_;
}

// typeError() throws, so the 0 behind the comma is never returned; it gives the expression its
// type. The number passes through a double, and a fraction is cut off.
int TParameter::GetAsInteger() const { return type_ == Binary ? (typeError(), 0) : int(QORStrToFloat(text_)); }

bool TParameter::GetAsBoolean() const {
    if (type_ == Binary) typeError();
    if (type_ == Text) return TFYNtoBoolean(text_);
    // A date that is there counts as true, whichever it is. Null is false for all but texts, which
    // have gone to TFYNtoBoolean() above.
    return !null_ && (type_ == DateTime || QORStrToFloat(text_) != 0);
}

double TParameter::GetAsFloat() const { return type_ == Binary ? (typeError(), 0) : QORStrToFloat(text_); }
QDateTime TParameter::GetAsDateTime() const { return type_ == Binary ? (typeError(), QDateTime()) : QORStrToDateTime(text_); }
const QByteArray& TParameter::GetAsBytes() const { return type_ == Binary ? bytes_ : (typeError(), bytes_); }

// The server's type number and its name for the type, which a database may have given itself.
static TParameter::Type typeOf(int number, const QString& domain, const QString& name) {
    switch (number) {
    case SQL_CHAR:
    case SQL_VARCHAR:
    case SQL_LONGVARCHAR:
    case SQL_WCHAR:
    case SQL_WVARCHAR:
    case SQL_WLONGVARCHAR:
    case SQL_GUID: return TParameter::Text;
    case SQL_INTEGER:
    case SQL_SMALLINT:
    case SQL_BIGINT: return TParameter::Integer;
    // A tinyint is a number unless the database's own type name says that it holds yes or no.
    case SQL_TINYINT: return domain.compare(u"QORD_YESNO", Qt::CaseInsensitive) == 0 ? TParameter::Boolean : TParameter::Integer;
    case SQL_BIT: return TParameter::Boolean;
    case SQL_DATE:
    case SQL_TIME:
    case SQL_TIMESTAMP:
    case SQL_TYPE_DATE:
    case SQL_TYPE_TIME:
    case SQL_TYPE_TIMESTAMP: return TParameter::DateTime;
    case SQL_BINARY:
    case SQL_VARBINARY:
    case SQL_LONGVARBINARY: return TParameter::Binary;
    case SQL_NUMERIC:
    case SQL_DECIMAL:
    case SQL_FLOAT:
    case SQL_REAL:
    case SQL_DOUBLE: return TParameter::Float;
    default: fail(QString("Unknown SQL Type %1 in Parameter %2").arg(number).arg(name));
    }
}

TStoredProcedure::TStoredProcedure(const QString& procedureName, TQORDatabase& database) : database_(database), name_(procedureName) {
    auto& known = database.connection_->procedures; // asked once per session
    // The key is in capitals, so different spellings of one name share a description.
    auto found = known.find(procedureName.toUpper());
    if (found == known.end()) {
        const std::string name = procedureName.toStdString();
        using Connection = TQORDatabase::Connection;
        const auto row = database.connection_->runWork(
            QString("parameters of ") + procedureName, [name](TRow& row) { row.describeProcedure(name); }, Connection::Mode::Usual,
            database.InTransaction() ? Connection::Again::No : Connection::Again::Yes);
        // A name that isn't found leaves by the exception before anything is stored, so the next
        // attempt asks the server again.
        if (row->sets.empty() || row->sets[0].isEmpty()) fail(QString("There is no stored procedure %1.").arg(name_));
        found = known.insert_or_assign(procedureName.toUpper(), std::move(row->sets[0])).first;
    }
    const ResultSet& set = found->second;
    for (int i = 0; i < set.rowCount(); ++i) {
        // The columns are those of SQLProcedureColumns(), counted from 0: 3 name, 4 kind, 5 data
        // type, 6 type name, 7 size, 9 decimal digits. The return value is left out because
        // Execute() gives it a mark of its own.
        if (set.value(i, 4) == QString::number(SQL_RETURN_VALUE)) continue;
        TParameter& parameter = parameters_.emplace_back();
        parameter.name_ = set.value(i, 3);
        if (parameter.name_.startsWith(u'@')) parameter.name_.remove(0, 1);
        const int type = set.value(i, 5).toInt();
        parameter.type_ = typeOf(type, set.value(i, 6), parameter.name_);
        // The digits make TRow::bind() declare a decimal and setNumber() write fixed places.
        // Floats skip this, since they have no fixed number of places.
        if (type != SQL_DECIMAL && type != SQL_NUMERIC) continue;
        parameter.digits_ = set.value(i, 7).toInt();
        parameter.decimals_ = set.value(i, 9).toInt();
    }
}

TParameter& TStoredProcedure::ParamByName(const QString& name) {
    for (TParameter& parameter : parameters_)
        if (parameter.name_.compare(name, Qt::CaseInsensitive) == 0) return parameter;
    fail(QString("Parameter %1 not found in stored procedure %2.").arg(name, name_));
}

int TStoredProcedure::Execute() {
    QString marks;
    std::vector<TRow::Parameter> values;
    for (const TParameter& parameter : parameters_) {
        marks += marks.isEmpty() ? u"?" : u" , ?";
        const bool binary = parameter.type_ == TParameter::Binary;
        values.push_back(
            {binary ? parameter.bytes_ : parameter.text_.toUtf8(), binary, parameter.null_, parameter.digits_, parameter.decimals_});
    }
    // Two parameters give "{ ?=CALL name ( ? , ? ) }". The first mark is the return value, so
    // TRow::call() binds the parameters from mark 2 on, in the order of parameters_.
    const QString call = QString("{ ?=CALL %1 ( %2 ) }").arg(name_, marks);
    const std::string text = call.toStdString();
    database_.connection_->askAgain();
    // The lambda holds copies of text and values. The driver is given pointers into those bytes,
    // so they must last as long as the run.
    const auto row = database_.connection_->runWork(call, [text, values](TRow& row) { row.call(text, values); });
    if (row->sets.empty()) return row->returned;

    const ResultSet& set = row->sets.front();
    // Values are matched to parameters by position, not by name, so a different number of columns
    // can't be assigned. This holds for a set without rows too.
    if (set.columnCount() != ParamCount())
        fail(QString("The number of output parameter values returned in the row set for stored procedure %1 does not "
                     "equal the number of parameters.")
                 .arg(name_));
    for (int i = 0; !set.isEmpty() && i < ParamCount(); ++i) {
        TParameter& parameter = parameters_[i];
        // Clears the value that was sent, so a null from the server doesn't leave the old one
        // standing. If the set has no rows, the loop doesn't run and the sent values stay.
        parameter.SetNull();
        if (set.isNull(0, i)) continue;
        if (parameter.type_ == TParameter::Binary) {
            parameter.bytes_ = set.bytes(0, i).toByteArray();
            parameter.null_ = false;
        } else {
            parameter.text_ = set.value(0, i);
            // Empty text comes back as null, as in SetAsString(); empty binary values above stay
            // values.
            parameter.null_ = parameter.text_.isEmpty();
        }
    }
    return row->returned;
}
