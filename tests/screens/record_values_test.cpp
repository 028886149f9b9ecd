/*
 * Checks the values that templates take from records by name: that all the listed names can be
 * read, that their descriptions differ, and that they are replaced within a text. KeysAround()
 * begins at one record and gathers the keys of those around it; RecordValues() and
 * ReplaceRecordValues() find the values through these keys.
 */
#include "screens/record_values.h"
#include "support/demo.h"

using enum TQORContext;

// A column that is misspelled anywhere fails here.
TEST(RecordValues, AreReadForEveryName) {
    DemoSession session;
    const QString assignment = db1.ExecuteCommand("SELECT MAX(Assignment_ID) FROM OrderAssignment");
    const QString vendor = db1.ExecuteCommand("SELECT MIN(Vendor_ID) FROM VendorAffiliated");
    RecordKeys keys = KeysAround(Assignment, assignment);
    for (const char* kind : {"User", "Branch", "Customer", "Division", "Employee", "Contact", "Order", "Assignment"})
        EXPECT_NE(keys.value(kind), "") << kind;
    // These kinds are not found from an assignment, so they are given a key by hand.
    keys["CareerOrder"] = keys["Order"];
    keys["Vendor"] = vendor;
    keys["Merit Evaluation"] = assignment;
    Configure(Key::MapURL, "https://map.test/%s,%s,%s,%s,%s/%s,%s,%s,%s,%s");

    QStringList names{"RAVL_Employee_Name", "RAVL_Assignment_ID", "AssignmentBillingDrivingDirections", "Nothing"};
    for (const RecordValueName& name : RecordValueNames()) names.append(name.name);
    // Four names are written out above, the rest come from the list. Whoever adds or removes a
    // name has to change the 179.
    EXPECT_EQ(names.size(), 4 + 179);
    const auto values = RecordValues(names, keys);
    EXPECT_EQ(values["Nothing"], MissingValue);
    EXPECT_EQ(values["RAVL_Employee_Name"], values["EmployeeFirstName"] + ' ' + values["EmployeeLastName"]);
    // Two more decimal places make the text two characters longer, as 12.5000 is beside 12.50.
    EXPECT_EQ(values["AssignmentPayRate"].size() + 2, values["AssignmentPayRate4"].size());
    EXPECT_TRUE(values["AssignmentDivisionDrivingDirections"].startsWith("https://map.test/"))
        << values["AssignmentDivisionDrivingDirections"].toStdString();
    EXPECT_FALSE(values["AssignmentDivisionDrivingDirections"].contains(' '));
}

// Whoever writes a template finds each by its record, and none twice.
TEST(RecordValues, AreOfferedInWords) {
    Session session;
    QHash<QString, QString> names;
    for (const RecordValueName& each : RecordValueNames()) {
        // Has to be asked before the description is entered, since a second one would silently
        // take the place of the first.
        EXPECT_FALSE(names.contains(each.description)) << each.description.toStdString();
        names[each.description] = each.name;
    }
    for (const auto& [description, name] : {std::pair{"Assignment Master BillRate4 (4 decimal places)", "AssignmentBillRate4"},
                                            {"System Configuration Authorized Name", "AuthorizedName"},
                                            {"Billing Profile Tax Registration", "BillingProfileTaxRegistrationNumber"},
                                            {"Order Master DOT Code", "OrderDOTCode"},
                                            {"Employee Master SSN4", "EmployeeSSN4"},
                                            {"Career Order Supplement Guarantee", "CareerOrderSupplementGuarantee"},
                                            {"Division Worksite Master Dress Code", "DivisionDressCode"}})
        EXPECT_EQ(names[description], name) << description;
}

TEST(RecordValues, StandInTexts) {
    Session session;
    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, ResidenceAddress1, Phone, Status) VALUES "
                "('00000007', 'Ann & Co', 'O''Hara', '$$$EmployeeLastName$$$', '5550142', '1')");
    const RecordKeys keys = KeysAround(Employee, "00000007");
    // Names are found in any case, and an unknown one stays as written, like a lone $$$. The phone
    // number is split after three and six digits, so the seven of 5550142 give (555) 014-2. No
    // customer belongs to these keys, which puts the error text in place of its name.
    const struct {
        const char *text, *shown;
        bool missing;
    } cases[] = {{"Dear $$$employeeFIRSTname$$$ $$$EmployeeLastName$$$: $$$Other$$$ costs $$$",
                  "Dear Ann & Co O'Hara: $$$Other$$$ costs $$$", false},
                 {"$$$EmployeeResidenceAddress1$$$", "O'Hara", false}, // a value that names another
                 {"$$$EmployeePhone$$$", "(555) 014-2", false},
                 {"$$$CustomerName$$$!", "Error - reference source not found!", true},
                 {"nothing", "nothing", false}};
    for (const auto& [text, shown, isMissing] : cases) {
        // Begins with the wrong answer, so the check fails if the call leaves it untouched.
        bool missing = !isMissing;
        EXPECT_EQ(ReplaceRecordValues(text, keys, &missing), shown);
        EXPECT_EQ(missing, isMissing) << text;
    }
    // In a web address the values are encoded, or the & of "Ann & Co" would begin a new parameter.
    // A value that is not found becomes empty there instead of an error text.
    EXPECT_EQ(ReplaceRecordValues("?n=$$$EmployeeFirstName$$$&c=$$$CustomerName$$$", keys, nullptr, {},
                                  ValuesFor::WebAddress),
              "?n=Ann%20%26%20Co&c=");
}
