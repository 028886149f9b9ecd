/*
 * Reads assignments and pay codes for the imports of time cards. Both ways to an assignment, by
 * many numbers or by one id, go through read, which alone knows the query and the order of its
 * columns. WholeNumber gives numbers the one form that serves as key.
 */
#include "timeslips/imports/named_assignments.h"

#include "core/sql.h"
#include "database/database.h"

static QList<NamedAssignment> read(const QString& where) {
    // The columns stand in the order of NamedAssignment's members, which are filled by position.
    // The condition goes into the query as it is, so callers pass digits or quoted text.
    const ResultSet rows = db1.Query("SELECT OA.AssignmentNumber, OA.Assignment_ID, RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name), "
                                     "RTRIM(CM.Customer_Name) + ' / ' + RTRIM(DV.Division_Name), OM.Position_Title, "
                                     "CAST(ROUND(OA.RateRGPay, 2) AS varchar), CAST(ROUND(OA.RateOTPay, 2) AS varchar), "
                                     "CAST(ROUND(OA.RateDTPay, 2) AS varchar) FROM OrderAssignment OA "
                                     "INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID "
                                     "INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID "
                                     "LEFT JOIN CustomerMaster CM ON CM.Customer_ID = OA.Customer_ID "
                                     "LEFT JOIN DivisionMaster DV ON DV.Division_ID = OA.Division_ID WHERE " +
                                     where);
    QList<NamedAssignment> found;
    for (int row = 0; row < rows.rowCount(); ++row)
        found.append({rows.value(row, 0), rows.value(row, 1), rows.value(row, 2), rows.value(row, 3), rows.value(row, 4),
                      rows.value(row, 5), rows.value(row, 6), rows.value(row, 7)});
    return found;
}

QString WholeNumber(const QString& text) {
    bool isNumber = false;
    // An overflow fails as well, so 3000000000 gives an empty text, and so does 42.0.
    const int number = text.trimmed().toInt(&isNumber);
    return isNumber && number >= 0 ? QString::number(number) : QString();
}

QHash<QString, NamedAssignment> AssignmentsNumbered(const QStringList& numbers) {
    constexpr int atOnce = 500;
    QSet<QString> different;
    for (const QString& text : numbers)
        if (const QString number = WholeNumber(text); !number.isEmpty()) different.insert(number);
    const QStringList all = different.values();
    QHash<QString, NamedAssignment> found;
    // 1200 different numbers take three queries, for 500, 500 and 200. Without a number there is
    // no query at all, as an empty IN list would be an error.
    for (qsizetype from = 0; from < all.size(); from += atOnce)
        for (const NamedAssignment& one : read("OA.AssignmentNumber IN (" + all.mid(from, atOnce).join(',') + ')'))
            found.insert(one.number, one);
    return found;
}

NamedAssignment AssignmentOf(const QString& id) { return read("OA.Assignment_ID = " + QuotedStr(id)).value(0); }

QSet<QString> AllPayCodes() {
    QSet<QString> codes;
    for (const QString& code : db1.Query("SELECT Code FROM CodePayBill").texts()) codes.insert(code.toUpper());
    return codes;
}
