/*
 * Turns the rows of a worksheet into lines of the interchange file, by the steps of its layout.
 * Read goes through the rows and gives each step to does: set steps fill values_, while line and
 * split steps end in write, which looks up the assignment, adds what is missing and stores or
 * merges the line. The rules in the steps are small expressions, which value, chosen, combined and
 * single take apart from the loosest sign down to one cell. Read has to come before Text; what
 * stops the file is thrown.
 */
#include "timeslips/imports/time_sheet_rows.h"

#include "controls/long_work.h"
#include "core/dates.h"
#include "core/text.h"
#include "core/text_parts.h"
#include "database/configuration.h"
#include "screens/session/command_line.h"

#include <QRegularExpression>

#include <algorithm>
#include <stdexcept>

// Nothing in this class catches this, so one bad cell can end Read for the whole sheet.
[[noreturn]] static void fail(const QString& text) { throw std::runtime_error(text.toStdString()); }

// --- The sheet

int SheetGrid::ColumnOf(const TimeSheetLayout::Header& header, int from) const {
    for (int column = from; column < Columns(); ++column)
        if (header.Matches(At(column, header.row))) return column;
    return -1;
}

// The header at index 4 is sought from column 2 on, so it may stand two columns left of its index
// or anywhere to the right. An empty list fits no sheet; otherwise it would fit them all.
bool SheetGrid::Has(const QList<TimeSheetLayout::Header>& headers) const {
    for (int i = 0; i < headers.size(); ++i)
        if (ColumnOf(headers[i], std::max(i - 2, 0)) < 0) return false;
    return !headers.isEmpty();
}

// The same text may be listed with several rows; the first one found in the sheet gives the
// column. The result is never -1, so callers use it unchecked.
int TimeSheetRows::column(const QString& header) const {
    for (const auto& each : layout_.headers)
        if (each.text.compare(header, Qt::CaseInsensitive) == 0)
            if (const int column = grid_->ColumnOf(each); column >= 0) return column;
    fail(QString("Column %1 was not found").arg(header));
}

int TimeSheetRows::lastRow() const {
    const int bottom = grid_->Rows() - 1;
    const auto lastFilled = [&](const QString& header, int top) {
        const int at = column(header);
        for (int row = bottom; row >= top; --row)
            if (!grid_->At(at, row).isEmpty()) return row;
        return -1;
    };
    const QString& rule = layout_.lastRow;
    if (rule.isEmpty()) return bottom;
    // The search ends one row below firstRow, so that at least firstRow is left when a filled cell
    // is found. If none is, this gives -2, which Read takes for no rows just like -1.
    if (rule.startsWith("before last ")) return lastFilled(rule.mid(12), layout_.firstRow + 1) - 1;
    if (rule.startsWith("last ")) return lastFilled(rule.mid(5), layout_.firstRow);
    const QString label = rule.mid(7); // before
    for (int row = layout_.firstRow; row <= bottom; ++row)
        for (int at = 0; at < grid_->Columns(); ++at)
            if (grid_->At(at, row).startsWith(label, Qt::CaseInsensitive)) return row - 1;
    // Without its label the end of the rows is unknown, and nothing is read.
    return -1;
}

// The grid is only pointed to, so it must live as long as the steps work on it. Lines gathered
// before a stop stay in lines_.
bool TimeSheetRows::Read(const SheetGrid& grid) {
    grid_ = &grid;
    const int last = lastRow();
    LongWork work("Converting " + layout_.name, std::max(last - layout_.firstRow + 1, 0));
    for (row_ = layout_.firstRow; row_ <= last; ++row_) {
        isStopped_ = !work.Step();
        if (isStopped_) return false;
        // row_ counts from the top of the worksheet, sheet.rows from the first row that was read,
        // hence the subtraction.
        if (grid.sheet.rows.value(row_ - grid.top).join(QString()).isEmpty()) continue;
        const QString customer = values_.value("JOB"); // the first one found may hold for the whole file
        // All but JOB is forgotten, so that a name not yet set in this row gives none instead of
        // the value of the row before.
        values_.clear();
        if (!customer.isEmpty()) values_.insert("JOB", customer);
        firstNote_.clear();
        counted_ = 0;
        for (const Step& step : layout_.steps)
            if (!does(step)) break;
    }
    return last >= layout_.firstRow;
}

QString TimeSheetRows::Text() const {
    QString text = InterchangeHeader(layout_.headerFields) + "\r\n";
    for (const TimeActivity& line : lines_) text += line.Line(layout_.lineFields) + "\r\n";
    return text;
}

// --- The steps

bool TimeSheetRows::does(const Step& step) {
    switch (step.kind) {
    case Step::Skip: return !leavesOut(step);
    case Step::Set: set(step.name, step.value); return true;
    case Step::Line:
    case Step::Always: line(step); return true;
    case Step::Split: split(step); return true;
    default: return true; // asked for when a line is written
    }
}

// Under "blank" and "no date" the row goes if the value is just that; under any other name it
// stays only if the value begins with TIMEACT, in capitals or not.
bool TimeSheetRows::leavesOut(const Step& step) {
    const QString text = value(step.value).value_or(QString());
    if (step.name == "blank") return text.isEmpty();
    if (step.name == "no date") return !DayWorked(text).isValid();
    return text.left(7).toUpper() != "TIMEACT";
}

// A rule that gives none removes the earlier value, even a JOB carried over from the row before. A
// rule may name its own value to keep it: with "column B | JOB" a blank cell in B leaves JOB as it
// was.
void TimeSheetRows::set(const QString& name, const QString& text) {
    Value now = value(text);
    if (name == "DATE" && layout_.mode != TimeSheetLayout::Copy) {
        const QDate day = DayWorked(now.value_or(QString()));
        if (!day.isValid()) fail(QString("Row %1: '%2' is not a valid date").arg(row_ + 1).arg(now.value_or(QString())));
        now = DateText(day);
    }
    if (now)
        values_.insert(name, *now);
    else
        values_.remove(name);
}

void TimeSheetRows::line(const Step& step) {
    const bool isChoice = step.name.contains(" ~ ") || step.name.contains(" ? ");
    const Value code = value(step.name), units = value(step.value);
    if (!code && isChoice) return; // these hours aren't paid; a code that is missing is reported by the import
    // This must be set before the rates are worked out: "@" values there come from assignment(),
    // which looks up the rates of this pay code.
    payCode_ = code.value_or(QString());
    QString text = units.value_or(QString());
    if (layout_.mode != TimeSheetLayout::Copy) {
        // A line step drops blank and zero hours, an always step doesn't. In Copy mode neither is
        // looked at and the text passes as it is.
        if (step.kind == Step::Line && !units) return;
        const double hours = number(text);
        if (step.kind == Step::Line && hours == 0) return;
        text = ShortText(hours);
    }
    const auto rate = [this](const QString& rule) { return rule.isEmpty() ? Value() : value(rule); };
    write(payCode_, text, rate(step.pay), rate(step.bill));
}

// Hours beyond the customer's threshold are overtime, at one and a half times the rates.
void TimeSheetRows::split(const Step& step) {
    const QString text = value(step.value).value_or(QString());
    const double hours = text.isEmpty() ? 0 : number(text);
    // A rate such as $12.50 loses its sign first. 0 stands for no rate and comes out as a blank
    // field.
    const auto rate = [this](const QString& rule) {
        QString cell = rule.isEmpty() ? QString() : value(rule).value_or(QString());
        if (cell.startsWith('$')) cell.remove(0, 1);
        return cell.isEmpty() ? 0 : number(cell);
    };
    const double pay = rate(step.pay), bill = rate(step.bill);
    if (hours == 0) return;

    const QString handling = assignment().value(0, u"Threshold");
    // 40 hours hold when no assignment is found or its threshold isn't a number. One below 0 makes
    // all hours overtime.
    const double threshold = IsNumeric(handling) ? StrToFloatDef(handling, 40) : 40;
    const auto code = [&](bool isOvertime) {
        // The step's name holds two codes with a blank between them; the bool serves as index, 0
        // for regular and 1 for overtime.
        const QString name = step.name.section(' ', isOvertime, isOvertime);
        return name.startsWith('{') ? single(name).value_or(QString()) : name;
    };
    const auto put = [&](bool isOvertime, double part) {
        // A rate of 10.25 is 15.375 for overtime and is written as 15.38.
        const auto shown = [&](double rate) { return rate > 0 ? ShortText(RoundTo2Decimals(isOvertime ? rate * 1.5 : rate)) : QString(); };
        write(code(isOvertime), ShortText(part), shown(pay), shown(bill));
        counted_ += part;
    };
    if (threshold < 0 || counted_ > threshold) return put(true, hours);
    if (counted_ + hours <= threshold) return put(false, hours);
    // With a threshold of 40, 30 hours counted and 15 more, 10 go out as regular and 5 as
    // overtime. The excess is worked out first because put raises counted_.
    const double over = counted_ + hours - threshold;
    put(false, threshold - counted_);
    put(true, over);
}

void TimeSheetRows::write(const QString& code, const QString& units, const Value& pay, const Value& bill) {
    const bool isMerged = layout_.mode == TimeSheetLayout::Merge;
    const QString number = assignment().value(0, u"AssignmentNumber");
    // Steps for a missing assignment fill this copy, so that values_ stays as it was for the row's
    // other lines.
    QHash<QString, QString> now = values_;
    if (number.isEmpty())
        for (const Step& step : layout_.steps)
            if (step.kind == Step::Missing) now.insert(step.name, value(step.value).value_or(QString()));
    // Without a STATUS, from a set step or a missing step, no line is written at all.
    if (!now.contains("STATUS")) return;
    // Merged lines compare their rates as texts. Going through Currency makes 12.5 and 12.50 the
    // same.
    const auto rate = [&](const Value& rate) {
        return !isMerged || !rate ? rate.value_or(QString()) : FixedText(Currency::from(this->number(*rate)), false);
    };
    // searched_ was filled by the call of assignment() above. In developer mode it shows in the
    // file what was looked for.
    const QString unresolved = isMerged && CLOptions.DeveloperMode && !searched_.isEmpty() ? searched_ : "0";
    // A PROJ that the steps have set goes before the assignment found. firstNote_ is emptied as it
    // is used, so only the first line written after it was set bears it.
    const TimeActivity line{.employee = now["EMP"],
                            .date = now["DATE"],
                            .customer = now.value("JOB", "0"),
                            .payRate = rate(pay),
                            .note = firstNote_.isEmpty() ? now["NOTE"] : std::exchange(firstNote_, {}),
                            .assignment = now.value("PROJ", number.isEmpty() ? unresolved : number),
                            .units = units,
                            .status = now["STATUS"],
                            .payCode = code,
                            .billRate = rate(bill),
                            .reference = now["REFERENCE"],
                            .invoice1 = now["INVOICE_1"],
                            .invoice2 = now["INVOICE_2"],
                            .invoice3 = now["INVOICE_3"],
                            .certified = now["IS_CERTIFIED"]};
    if (isMerged) {
        // The question mark keeps a text that was searched in vain apart from an assignment number
        // that reads the same.
        const QString same = QStringList{number.isEmpty() ? '?' + searched_ : number,
                                         line.employee.toLower(),
                                         code.toLower(),
                                         line.date,
                                         line.payRate,
                                         line.billRate}
                                 .join('\t');
        if (const auto before = merged_.find(same); before != merged_.end()) {
            // Only the units grow: 8 and 7.5 become 15.5, while note, status and invoices stay
            // those of the first line.
            QString& sum = lines_[*before].units;
            sum = ShortText(sum.toDouble() + units.toDouble());
            return;
        }
        // The size before push_back is the index of the new line. A pointer would not survive the
        // growth of the vector.
        merged_.insert(same, lines_.size());
    }
    lines_.push_back(line);
}

// --- Values

double TimeSheetRows::number(const QString& text) const {
    // 7:30 is 7.5 hours. With AM or PM it is a time of day: 12:15 AM is 0.25 and 1:30 PM is 13.5,
    // since 12 counts as 0 before the half day is added.
    static const QRegularExpression time("^(\\d+):(\\d\\d)(?::(\\d\\d))?( [AP]M)?$");
    if (const auto match = time.match(text); match.hasMatch()) { // hours and minutes
        const int hours = match.captured(1).toInt(), half = match.captured(4).isEmpty() ? 0 : 12;
        const double all = (half ? hours % 12 + (match.captured(4) == " PM" ? half : 0) : hours) + match.captured(2).toInt() / 60.0 +
                           match.captured(3).toInt() / 3600.0;
        return Currency::from(all).toDouble();
    }
    if (layout_.mode == TimeSheetLayout::Merge) return QORStrToFloat(text);
    bool isNumber = false;
    const double number = text.toDouble(&isNumber);
    if (!isNumber) fail(QString("Row %1: '%2' is not a valid number").arg(row_ + 1).arg(text));
    return number;
}

// "round" and "pad" are taken off first and so apply to the result of all that follows them,
// choices included.
TimeSheetRows::Value TimeSheetRows::value(const QString& text) {
    if (text.startsWith("round ")) return ShortText(RoundTo2Decimals(number(value(text.mid(6)).value_or(QString()))));
    if (text.startsWith("pad ")) return LeftPad('0', 8, value(text.mid(4)).value_or(QString()));
    for (const auto& [sign, letters] : {std::pair{" ? ", Qt::CaseSensitive}, {" ~ ", Qt::CaseInsensitive}})
        if (const qsizetype at = text.indexOf(sign); at > 0) return chosen(text.left(at), text.mid(at + 3), letters);
    return combined(text);
}

// The first choice that fits wins, so their order matters. With "REG*={regular}, OT={overtime},
// none" and letters ignored, "Regular" gives the regular code, "ot" the overtime code and anything
// else none. A choice without an equals sign fits whatever is left.
TimeSheetRows::Value TimeSheetRows::chosen(const QString& text, const QString& choices, Qt::CaseSensitivity letters) {
    const QString now = value(text).value_or(QString());
    for (const QString& choice : choices.split(", ")) {
        const qsizetype equals = choice.indexOf('=');
        // left(-1) would give the whole text, so without an equals sign the length is held at 0,
        // and mid(0) leaves the whole choice as its result.
        const QString when = choice.left(std::max<qsizetype>(equals, 0)), then = choice.mid(equals + 1);
        const bool fits = equals < 0           ? true
                          : when.endsWith('*') ? now.startsWith(when.chopped(1), letters)
                                               : now.compare(when, letters) == 0;
        if (!fits) continue;
        if (then.startsWith('{')) return single(then);
        return then == "none" ? Value() : then != "same" ? then : letters == Qt::CaseSensitive ? now : now.toUpper();
    }
    return {};
}

TimeSheetRows::Value TimeSheetRows::combined(const QString& text) {
    if (text.contains(" | ")) {
        for (const QString& part : text.split(" | "))
            if (const Value one = combined(part)) return one;
        return {};
    }
    // The loosest sign is split first, so that the others bind tighter: "2 + 3 * 4" becomes 2 and
    // "3 * 4", which makes 14.
    for (const char sign : {'&', '+', '*', '/'}) {
        const QStringList parts = text.split(QString(" %1 ").arg(sign));
        if (parts.size() < 2) continue;
        QString joined;
        double result = 0;
        for (int i = 0; i < parts.size(); ++i) {
            const QString one = combined(parts[i]).value_or(QString());
            if (sign == '&') {
                joined += one;
                continue;
            }
            // A blank counts as 0, so a sum of blank cells is 0 and not none.
            const double next = one.isEmpty() ? 0 : number(one);
            result = i == 0 ? next : sign == '+' ? result + next : sign == '*' ? result * next : result / next;
        }
        return sign == '&' ? joined : ShortText(result);
    }
    // "DATE -6d" on the 14th gives the 8th. There is no blank after the minus, and one digit is
    // all it takes.
    static const QRegularExpression daysBefore("^(.*) -(\\d)d$");
    if (const auto match = daysBefore.match(text); match.hasMatch()) {
        const QDate day = DayWorked(single(match.captured(1)).value_or(QString()));
        return day.isValid() ? Value(DateText(day.addDays(-match.captured(2).toInt()))) : Value();
    }
    return single(text);
}

// Blank becomes none, which is what lets " | " go on to its next part.
static std::optional<QString> filled(const QString& text) { return text.isEmpty() ? std::optional<QString>() : text; }

TimeSheetRows::Value TimeSheetRows::single(const QString& text) {
    if (text.startsWith('\'')) return text.mid(1, text.size() - 2);
    if (text.startsWith('{')) return configured(text.mid(1, text.size() - 2));
    if (text.startsWith('@')) {
        // The rest of the text names a column of the assignment's query. Rates are written anew,
        // so that 12.5000 comes out as 12.5.
        const QString found = assignment().value(0, QStringView(text).mid(1));
        return filled(text.startsWith("@Rate") && !found.isEmpty() ? ShortText(found.toDouble()) : found);
    }
    // One letter counts from A, so "column C" is index 2.
    if (text.startsWith("column ")) return filled(grid_->At(text[7].unicode() - 'A', row_));
    if (text.startsWith("cell ")) return cell(text.mid(5));
    if (text.startsWith("employee ")) return employee(value(text.mid(9)).value_or(QString()));
    if (text.startsWith("right ")) { // of a label in the sheet's head
        // "right 2 Week Ending" reads two cells to the right of that label, in the label's own row
        // and not in the current one.
        const QString label = text.mid(8);
        const auto header = std::ranges::find(layout_.headers, label, &TimeSheetLayout::Header::text);
        return filled(grid_->At(column(label) + text[6].digitValue(), header->row));
    }
    if (text == "customer name")
        return filled(
            db1.QueryWith("SELECT Customer_Name FROM CustomerMaster WHERE Customer_ID = ?", {values_.value("customer")}).value(0, 0));
    // Values set by steps go before columns, so a step may bear the name of a header and hide it
    // from then on.
    if (values_.contains(text)) return values_.value(text);
    const bool isHeader = std::ranges::find(layout_.headers, text, &TimeSheetLayout::Header::text) != layout_.headers.end();
    // A name that only steps know must end here: as a column it would not be found, and that would
    // stop the file.
    if (!isHeader && std::ranges::find(layout_.steps, text, &Step::name) != layout_.steps.end()) return {}; // not set
    bool isNumber = false;
    text.toDouble(&isNumber);
    return isNumber ? Value(text) : filled(grid_->At(column(text), row_));
}

TimeSheetRows::Value TimeSheetRows::cell(const QString& place) const { // "A4", or "A4 12-21": some of its characters
    const QString text = grid_->At(place[0].unicode() - 'A', place.mid(1).section(' ', 0, 0).toInt() - 1);
    const QString part = place.section(' ', 1);
    if (part.isEmpty()) return filled(text);
    // Characters count from 1 and both ends belong to the part: 12-21 takes ten of them, from
    // index 11.
    const int from = part.section('-', 0, 0).toInt(), to = part.section('-', 1).toInt();
    return filled(text.mid(from - 1, to - from + 1).trimmed());
}

TimeSheetRows::Value TimeSheetRows::configured(const QString& key) {
    static const QHash<QString, Setting<const char*>> payCodes = {
        {"regular", Key::RegularCode}, {"overtime", Key::OvertimeCode}, {"double", Key::DoubletimeCode}, {"expense", Key::ExpenseCode},
        {"holiday", Key::HolidayCode}, {"sick", Key::SickCode},         {"vacation", Key::VacationCode}, {"training", Key::TrainingCode}};
    if (const auto code = payCodes.find(key); code != payCodes.end()) return db1.Config(*code).trimmed().toUpper();
    // With centre set to 12, "Rate<centre>" reads the setting Rate12.
    const qsizetype open = key.indexOf('<');
    if (open < 0) return filled(db1.ConfigString(key).trimmed());
    const QString centre = values_.value(key.mid(open + 1).chopped(1)); // each has a rate of its own
    const QString rate = centre.isEmpty() ? QString() : db1.ConfigString(key.left(open) + centre);
    return ShortText(QORStrToFloat(rate));
}

// Sheets name people by their number, by a nickname or not at all.
TimeSheetRows::Value TimeSheetRows::employee(const QString& number) {
    // Eight characters are taken for the employee's number itself and aren't looked up.
    if (number.size() == 8) return number;
    // EMP must already hold the name by now; the result of this search may then take its place.
    const QString name = values_.value("EMP");
    const ResultSet people = number.isEmpty()
                                 ? db1.QueryWith("SELECT Employee_ID FROM EmployeeMaster WHERE RTRIM(Last_Name) + ', ' + RTRIM(First_Name) "
                                                 "= ? OR RTRIM(First_Name) + ' ' + RTRIM(Last_Name) = ?",
                                                 {name, name})
                                 : db1.QueryWith("SELECT Employee_ID FROM EmployeeMaster WHERE NickName = ?", {number});
    // Two people of the same name are as good as none: the line gets a note instead of a guess.
    if (people.rowCount() == 1) return people.value(0, 0);
    firstNote_ = "Unable to find employee number for " + name + '.';
    return {};
}

// The result points into found_ or to the empty set. A later search may insert and move the
// entries, so callers take their value out at once.
const ResultSet& TimeSheetRows::assignment() {
    static const ResultSet none;
    QStringList conditions;
    // The pay code comes first because its question mark stands in the join, ahead of those in the
    // conditions.
    std::vector<TQORDatabase::Value> values{payCode_};
    searched_.clear();
    // The pay code belongs to the key, since the same assignment has other rates under another
    // code.
    QString key = payCode_;
    bool isOne = false;
    for (const Step& step : layout_.steps) {
        if (step.kind != Step::FindOne && step.kind != Step::FindFirst) continue;
        isOne = step.kind == Step::FindOne;
        // The value of a find step must not use "@", which would call this method again without
        // end.
        const QString wanted = value(step.value).value_or(QString());
        searched_ += wanted;
        key += '\t' + wanted; // 12 and 3 aren't 1 and 23
        // A blank value leaves out a condition that ends with "if any"; for the others it means
        // that no assignment can be found, and the database isn't asked.
        if (wanted.isEmpty() && step.name.endsWith("if any")) continue;
        if (wanted.isEmpty()) return none;
        conditions.append(AssignmentCondition(step.name));
        values.push_back(wanted);
    }
    if (conditions.isEmpty()) return none;
    const auto known = found_.find(key);
    if (known != found_.end()) return *known;
    // Two rows are enough to tell whether there is more than one. The latest start comes first,
    // which is the one that "find first" takes.
    ResultSet found =
        db1.QueryWith("SELECT TOP 2 OA.AssignmentNumber, RTRIM(CM.Customer_Name) AS Customer_Name, RTRIM(EM.Last_Name) + ', ' + "
                      "RTRIM(EM.First_Name) AS Employee_Name, RTRIM(CM.Customer_Name) + ' / ' + RTRIM(DV.Division_Name) AS "
                      "Customer_Division, OA.RateOTPay, OA.RateOTBill, CODE.RatePay, CODE.RateBill, BILLING.InvoiceHandlingCode AS "
                      "Threshold FROM AssignmentToday OA INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID "
                      "INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID "
                      "INNER JOIN CustomerMaster CM ON CM.Customer_ID = OA.Customer_ID "
                      "LEFT JOIN DivisionMaster DV ON DV.Division_ID = OA.Division_ID "
                      "LEFT JOIN CustomerBillingProfile BILLING ON BILLING.BillingProfileKey = OM.BillingProfileKey "
                      "LEFT JOIN OrderAssignmentPayCodes CODE ON CODE.Assignment_ID = OA.Assignment_ID AND CODE.Order_ID = "
                      "OA.Order_ID AND CODE.PayCode = ? WHERE (" +
                          conditions.join(") AND (") + ") ORDER BY OA.Start_DateTime DESC, OA.AssignmentNumber",
                      values);
    // The last find step decides: under "find one" several matches are kept as an empty result.
    // Empty results are remembered too, so the same search isn't sent again for each row.
    return *found_.insert(key, isOne && found.rowCount() > 1 ? ResultSet() : std::move(found));
}
