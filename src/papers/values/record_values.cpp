/*
 * Turns names such as EmployeeFirstName into values of the records that a letter, mail or web
 * address is about. KeysAround collects the keys of the records around one, RecordValues reads the
 * named values by those keys, and ReplaceRecordValues and MergeRecordValues put them into texts
 * and RTF templates. The table from ValueRecords stands behind all of this: it says which columns
 * are read, which names are known and which are offered to who writes a template. Values are
 * looked up by their names in capitals, and an empty value counts as missing.
 */
#include "papers/values/record_values.h"

#include "core/paths.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "papers/values/record_value_names.h"
#include "papers/values/value_formats.h"
#include "platform/mail.h"
#include "platform/office/office.h"
#include "platform/rich_text/rich_text.h"
#include "screens/session/user.h"

#include <QFile>
#include <QRegularExpression>
#include <QUrl>

using enum TQORContext;

// --- The records

RecordKeys KeysAround(TQORContext context, const QString& key, const QString& employee) {
    // The first of the three contacts that is not NULL stands for the order's contact.
    static const QString contact = "COALESCE(O.TakenContactKey, O.StartContactKey, O.SupervisorContactKey) AS Contact";
    // Each select ends at the equals sign, where the quoted key is appended. The column aliases
    // have to be the kinds that ValueRecords uses, since they become the keys of the result as
    // they are.
    static const QHash<TQORContext, QString> selects{
        {Employee, "Employee_ID AS Employee FROM EmployeeMaster WHERE Employee_ID = "},
        {Customer, "Customer_ID AS Customer FROM CustomerMaster WHERE Customer_ID = "},
        {Division, "Customer_ID AS Customer, Division_ID AS Division FROM DivisionMaster WHERE Division_ID = "},
        {Contact, "D.Customer_ID AS Customer, D.Division_ID AS Division, C.Contact_ID AS Contact FROM ContactMaster C JOIN "
                  "DivisionMaster D ON D.Division_ID = C.Division_ID WHERE C.Contact_ID = "},
        {Order, "O.Customer_ID AS Customer, O.Division_ID AS Division, " + contact +
                    ", O.Order_ID AS [Order], CASE O.OrderType WHEN 'C' THEN O.Order_ID END AS CareerOrder FROM "
                    "OrderMaster O WHERE O.Order_ID = "},
        {Assignment, "A.VendorKey AS Vendor, A.Employee_ID AS Employee, A.Customer_ID AS Customer, A.Division_ID AS "
                     "Division, " +
                         contact +
                         ", O.Order_ID AS [Order], A.Assignment_ID AS Assignment FROM OrderAssignment A JOIN "
                         "OrderMaster O ON O.Order_ID = A.Order_ID WHERE A.Assignment_ID = "}};
    RecordKeys keys{{"User", User.ID}, {"Branch", User.branch_id}};
    // A career order is read as an order, whose select fills CareerOrder for type C only. A
    // context without a select leaves just the user and his branch.
    if (const QString select = selects.value(context == CareerOrder ? Order : context); !select.isEmpty()) {
        const ResultSet row = db1.Query("SELECT " + select + QuotedStr(key));
        for (int column = 0; column < row.columnCount(); ++column) keys[row.column(column).name] = row.value(0, column);
    }
    // This comes after the query so that the given employee wins over the one that the assignment
    // names.
    if (!employee.isEmpty()) keys["Employee"] = employee;
    return keys;
}

// --- Their values

namespace {

using Values = QHash<QString, QString>; // empty ones are missing

QString capitals(const QString& name) { return name.toUpper(); }

// One statement for each record reads the columns that are asked for.
void readColumns(Values& values, const QSet<QString>& asked, const RecordKeys& keys) {
    // One object serves all records of this call, so a code that occurs in several of them is
    // looked up once.
    ValueFormats formats;
    for (const ValueRecord& record : ValueRecords()) {
        std::vector<const NamedValue*> wanted;
        QStringList columns;
        for (const NamedValue& value : record.values)
            if (asked.contains(capitals(value.name))) {
                // Both lists grow together: column i of the row belongs to wanted[i].
                wanted.push_back(&value);
                columns.append(value.column);
            }
        if (wanted.empty()) continue;
        // A kind that the keys lack is still queried, with an empty key.
        const ResultSet row = db1.QueryWith("SELECT " + columns.join(", ") + " FROM " + record.rows, {keys.value(record.kind).trimmed()});
        // Without a row the values stay missing, and no format gets to make a "No" or a "-" of
        // them. With a row, an empty column still goes through its format.
        for (int i = 0; i < int(wanted.size()) && !row.isEmpty(); ++i)
            values[wanted[std::size_t(i)]->name] = formats.Shown(row.value(0, i).trimmed(), wanted[std::size_t(i)]->format);
    }
}

// The form of an evaluation answers by position, each of the two in an order of its own.
const QStringList merit{"Line_1",      "Line_2",        "Customer_ID", "Supervisor_Name",  "Address_1", "Address_2", "CityStateZIP",
                        "Employee_ID", "Employee_Name", "Job_Title",   "OAStart_DateTime", "Last_Eval", "Line_3"};
// Each of these places is in the merit list too, which is why known() adds only that one.
const QStringList satisfaction{"Line_1",      "Line_2",    "Employee_Name",    "Address_1", "Address_2", "CityStateZIP",
                               "Customer_ID", "Job_Title", "OAStart_DateTime", "Last_Eval", "Line_3"};

// One RAVL_ name is enough to read the whole form, as the procedure returns all its places at
// once. When the keys hold an assignment for both forms, the second overwrites the places they
// share, such as RAVL_Line_1, while RAVL_Supervisor_Name stays from the first.
void readEvaluation(Values& values, const QSet<QString>& asked, const RecordKeys& keys) {
    if (std::none_of(asked.begin(), asked.end(), [](const QString& name) { return name.startsWith("RAVL_"); })) return;
    for (const auto& [form, places] : {std::pair(QString("Merit Evaluation"), merit), {"Employee Satisfaction", satisfaction}}) {
        const QString assignment = keys.value(form);
        if (assignment.isEmpty()) continue;
        const ResultSet row = db1.Query("EXECUTE EP_GET_RAVL_PRINT " + QuotedStr(form) + ", " + QuotedStr(assignment));
        // The position decides: column 3 is Supervisor_Name in a merit evaluation but Address_1 in
        // the other form. A change in the procedure's columns needs the same change in the list.
        for (int i = 0; i < int(places.size()); ++i) values["RAVL_" + places[i]] = row.value(0, i);
        values["RAVL_Assignment_ID"] = assignment;
        // The satisfaction form does not return the employee, so he comes from the keys.
        if (!places.contains("Employee_ID")) values["RAVL_Employee_ID"] = keys.value("Employee");
    }
}

// From the employee's home to where he works, or to who pays.
void readDirections(Values& values, const QSet<QString>& asked, const RecordKeys& keys) {
    // This goes back into RecordValues, which calls readDirections again. It ends there, because
    // the five address names are not names of directions.
    const auto place = [&](const QString& record, const char* state = "State", const char* postal = "Postal") {
        const QStringList names{record + "Address1", record + "City", record + state, record + postal, record + "Country"};
        const Values found = RecordValues(names, keys, {});
        return MapPlace{found[names[0]], found[names[1]], found[names[2]], found[names[3]], found[names[4]]};
    };
    // Each way costs two more rounds of reading addresses, so it is built only when its name is
    // asked for.
    for (const auto& [name, to] :
         {std::pair("AssignmentDivisionDrivingDirections", "Division"), {"AssignmentBillingDrivingDirections", "BillingProfile"}})
        if (asked.contains(capitals(name))) values[name] = MapAddress(place("EmployeeResidence"), place(to));
}

// All names, by their capitals.
const QHash<QString, QString>& known() {
    // Built at the first use and kept. It leads from EMPLOYEEFIRSTNAME to EmployeeFirstName, the
    // spelling under which the readers above store their values.
    static const QHash<QString, QString> names = [] {
        QHash<QString, QString> all;
        const auto add = [&all](const QString& name) { all[capitals(name)] = name; };
        for (const ValueRecord& record : ValueRecords())
            for (const NamedValue& value : record.values) add(value.name);
        for (const QString& place : merit) add("RAVL_" + place);
        for (const char* name : {"RAVL_Assignment_ID", "AssignmentDivisionDrivingDirections", "AssignmentBillingDrivingDirections"})
            add(name);
        return all;
    }();
    return names;
}

} // namespace

// The result has the names as the caller spelled them: who asks for employeefirstname finds the
// value under employeefirstname. A name that is not known finds no value and gets `otherwise`,
// like one whose value is empty.
QHash<QString, QString> RecordValues(const QStringList& names, const RecordKeys& keys, const QString& otherwise) {
    QSet<QString> asked;
    for (const QString& name : names) asked.insert(capitals(name));
    Values values;
    readColumns(values, asked, keys);
    readEvaluation(values, asked, keys);
    readDirections(values, asked, keys);
    Values all;
    for (const QString& name : names) {
        const QString value = values.value(known().value(capitals(name)));
        all[name] = value.isEmpty() ? otherwise : value;
    }
    return all;
}

// --- Texts

static QRegularExpression named() {
    // The name is captured without its dollar signs. It may hold letters, digits and underscores
    // only, so a blank inside is enough to make it mean nothing.
    static const QRegularExpression pattern("\\$\\$\\$(\\w+)\\$\\$\\$");
    return pattern;
}

// Says whether the value is a text of the office, in which further names are replaced. Any other
// value is data and is taken literally.
static bool isOwnText(const QString& name) {
    static const QSet<QString> names = [] {
        QSet<QString> all;
        for (const ValueRecord& record : ValueRecords())
            for (const NamedValue& value : record.values)
                if (value.isOwnText) all.insert(capitals(value.name));
        return all;
    }();
    return names.contains(capitals(name));
}

// Works in two passes over the text: the first collects the known names, so that RecordValues
// reads them together, and the second builds the result from the pieces between them.
static QString replaced(const QString& text, const RecordKeys& keys, QStringList& missing, const QString& otherwise, ValuesFor use,
                        int depth) {
    QStringList names;
    for (auto found = named().globalMatch(text); found.hasNext();)
        if (const QString name = found.next().captured(1); known().contains(capitals(name))) names.append(name);
    if (names.isEmpty()) return text;
    // An empty `otherwise` keeps a missing value apart from a real one; the caller's own wording
    // is put in below.
    const Values values = RecordValues(names, keys, {});
    const bool page = isPage(text);
    QString result;
    qsizetype from = 0;
    for (auto matches = named().globalMatch(text); matches.hasNext();) {
        const auto match = matches.next();
        const QString name = match.captured(1);
        // An unknown name is left where it is: `from` does not move, so the name is copied along
        // with the text before the next match or with the rest.
        if (!values.contains(name)) continue;
        QString shown = values[name];
        if (shown.isEmpty()) {
            if (!missing.contains(name)) missing.append(name);
            shown = QString(otherwise).replace("%1", name);
        } else if (isOwnText(name) && depth < 3) { // but not without end
            // The inner call always uses Text, because its result is encoded below as a part of
            // the outer value. Encoding it here as well would turn a blank into %20 and then into
            // %2520.
            shown = replaced(shown, keys, missing, otherwise, ValuesFor::Text, depth + 1);
        } else {
            // A value that contains $$$UserName$$$ becomes $$$ UserName$$$, which the pattern no
            // longer finds, neither in the second pass of ReplaceRecordValues nor when the text is
            // replaced again.
            shown.replace(named(), "$$$ \\1$$$");
        }
        result += QStringView(text).mid(from, match.capturedStart() - from);
        // Only the inserted value is encoded or escaped; the text around it is already an address
        // or a page.
        result += use == ValuesFor::WebAddress ? QString::fromLatin1(QUrl::toPercentEncoding(shown)) : page ? shown.toHtmlEscaped() : shown;
        from = match.capturedEnd();
    }
    return result + text.mid(from);
}

// Without `missing` a single pass is enough and unknown names stay as they were. With it, a second
// pass reports them and writes `otherwise` in their place.
QString ReplaceRecordValues(const QString& text, const RecordKeys& keys, QStringList* missing, const QString& otherwise, ValuesFor use) {
    QStringList none;
    const QString whole = replaced(text, keys, missing ? *missing : none, otherwise, use, 1);
    if (!missing) return whole;
    QString sent; // what is left has a name that nobody knows
    qsizetype from = 0;
    for (auto matches = named().globalMatch(whole); matches.hasNext();) {
        const auto match = matches.next();
        // A known name can turn up here again when `otherwise` is StandingName, which wrote it
        // back; it is already on the list and must not be added twice.
        if (!missing->contains(match.captured(1))) missing->append(match.captured(1));
        sent += QStringView(whole).mid(from, match.capturedStart() - from);
        sent += QString(otherwise).replace("%1", match.captured(1));
        from = match.capturedEnd();
    }
    return sent + whole.mid(from);
}

// --- Documents

QByteArray MergeRecordValues(const QByteArray& rtf, const RecordKeys& keys, const QString& otherwise) {
    QStringList names = fieldNames(rtf);
    // RecordValues would give such a field the text of `otherwise`; without a value of its own it
    // is left to mergeFields as a field that no record fills.
    names.removeIf([](const QString& name) { return !known().contains(capitals(name)); }); // the page's number
    return mergeFields(rtf, RecordValues(names, keys, otherwise));
}

QStringList UnknownRecordValues(const QByteArray& rtf) {
    // A capital has to follow the kind, so OrderColour reads like a value of an order and Ordered
    // does not. The optional E is for names that begin with EUser.
    static const QRegularExpression ofRecord = [] {
        QStringList kinds;
        for (const ValueRecord& record : ValueRecords()) kinds.append(record.kind);
        return QRegularExpression("^E?(" + kinds.join('|') + ")[A-Z]");
    }();
    QStringList names = fieldNames(rtf).filter(ofRecord);
    names.removeIf([](const QString& name) { return known().contains(capitals(name)); });
    return names;
}

static constexpr char templateFolder[] = "Calvane Word Templates";
QString DocumentTemplates() { return GetReadOnlyPathApplication() + templateFolder + '/'; }
QString OwnTemplates() { return FindFile(GetReadWritePathUser() + templateFolder); }

// The order counts: DocumentTemplate takes the first kind that exists, so an RTF file goes before
// a Word file of the same name.
QStringList TemplateKinds() { return {"*.rtf", "*.dotx", "*.docx", "*.dot", "*.doc", "*.ott", "*.odt"}; }

// The star is cut from each kind, so that "Fax Coversheet" is looked for as "Fax Coversheet.rtf"
// first. No file gives an empty result, but a file that exists and cannot be read throws, so the
// two cases stay apart.
QByteArray DocumentTemplate(const QString& name) {
    for (const QString& kind : TemplateKinds())
        if (const QString file = FindFile(DocumentTemplates() + name + kind.mid(1)); QFile::exists(file)) {
            const Conversion read = readRichTextFile(file);
            if (!read) throw std::runtime_error(read.error.toStdString());
            return read.content;
        }
    return {};
}

QByteArray MergedTemplate(const QString& name, const RecordKeys& keys, const QString& otherwise) {
    return MergeRecordValues(DocumentTemplate(name), keys, otherwise);
}

// --- The names, for who writes a template

// "ResidenceAddress1" reads "Residence Address 1".
static QString inWords(const QString& name) {
    // Both borders have no width, so the blank is put in and no letter is lost. The second one
    // parts a run of capitals from the next word: DOTCode reads "DOT Code".
    static const QRegularExpression border("(?<=[a-z])(?=[A-Z0-9])|(?<=[A-Z])(?=[A-Z][a-z])");
    return QString(name).replace(border, " ");
}

// "Assignment Master Start Date". What comes from a table beside the record's own is listed under that.
static QString described(const ValueRecord& record, const QString& name, const QString& column) {
    // The beginning of the column tells the table. The kind has to match as well, since C. stands
    // for one table in a division and for another in an order.
    static const struct {
        QString kind, table, prefix, shown;
    } besides[] = {{"Branch", "(", "", "System Configuration"},
                   {"Division", "W.", "Division", "Division Worksite Master"},
                   {"Division", "C.", "DivisionCareerMaster", "Division Career Master"},
                   {"Order", "C.", "CareerOrderSupplement", "Career Order Supplement"}};
    if (name == "BillingProfileTaxRegistrationNumber") return "Billing Profile Tax Registration";
    if (name == "OrderQuanitity") return "Order Master Quantity"; // texts in use know it by its name
    QString shown = record.shown, prefix = QString(record.kind) == "User" ? "EUser" : record.kind;
    for (const auto& beside : besides)
        if (beside.kind == record.kind && column.startsWith(beside.table)) {
            shown = beside.shown;
            prefix = beside.prefix;
        }
    if (QString(record.kind) == "CareerOrder") prefix = "Career";
    // A name that does not begin with the prefix is shown whole.
    const QString own = name.startsWith(prefix) ? name.mid(prefix.size()) : name;
    // Names ending in Rate4 are not split, as the 4 means decimal places there: PayRate4 does not
    // become "Pay Rate 4".
    return shown + ' ' + (own.endsWith("Rate4") ? own + " (4 decimal places)" : inWords(own));
}

// Offers fewer names than known() accepts. Those left out here still get their values in texts
// that already use them.
QList<RecordValueName> RecordValueNames() {
    static const QSet<QString> unoffered{
        "BillingProfileTaxRegistration", "ContactSalutation",  "EmployeeFacsimile",     "OrderPositionTitle",
        "CareerOrderReference",          "CareerPaymentTerms", "CustomerUnpaidInvoices"};
    QList<RecordValueName> names{{"Assignment Travel Directions from Division", "AssignmentDivisionDrivingDirections"}};
    for (const ValueRecord& record : ValueRecords())
        for (const NamedValue& value : record.values) {
            const QString name = value.name;
            if (unoffered.contains(name) || (name == "OrderDOTCode" && db1.Config(Key::HideDOT))) continue;
            names.append({described(record, name, value.column), name});
        }
    // Sorted last, as the names come in the order of the records, with the directions in front.
    std::sort(names.begin(), names.end(), [](const auto& a, const auto& b) { return a.description < b.description; });
    return names;
}

// Fills the %s of the configured address one after the other, first the five parts of the start
// and then those of the destination. An empty part uses up its %s too, so the later ones keep
// their places; parts beyond the last %s are dropped.
QString MapAddress(const MapPlace& from, const MapPlace& to) {
    QString address = db1.Config(Key::MapURL);
    for (const MapPlace* place : {&from, &to})
        for (const QString& part : {place->street, place->city, place->state, place->postalCode, place->country})
            if (const qsizetype at = address.indexOf("%s"); at >= 0)
                address.replace(at, 2, QString::fromLatin1(QUrl::toPercentEncoding(part, " ").replace(' ', '+')));
    return address;
}
