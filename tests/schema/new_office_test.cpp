#include "client.h"

#include <gtest/gtest.h>

#include <iterator>

using Rows = std::vector<std::vector<std::string>>;

namespace {

// The script that begins an office, with its values filled in as somebody would.
std::string filledIn(std::initializer_list<std::pair<const char*, const char*>> values) {
    std::ifstream file(NEW_OFFICE);
    std::string script{std::istreambuf_iterator<char>(file), {}};
    script.resize(script.rfind("\nGO"));
    for (const auto& [name, value] : values) {
        const std::string empty = std::string(name) + " = ''";
        script.replace(script.find(empty), empty.size(), std::string(name) + " = '" + value + "'");
    }
    return script;
}

} // namespace

// A company of Texas that opens a branch in Maine: it pays there, with the taxes of that state.
TEST(NewOffice, WorksInEveryState) {
    const TestDatabase office(TestDatabase::Content::Office);
    Client server(office.file(), "");
    EXPECT_THROW(server.rows(filledIn({{"@Company", "Lone Star"}})), engine::Error) << "half of it is missing";
    server.rows(filledIn({{"@Company", "Lone Star Staffing, Inc."},
                          {"@Phone", "(512) 555-0100"},
                          {"@State", "TX"},
                          {"@BranchID", "AUS"},
                          {"@BranchName", "Austin"},
                          {"@User", "PAULA"},
                          {"@FirstName", "Paula"},
                          {"@LastName", "Reyes"},
                          {"@Password", "demo"}}));

    Client paula(office.file(), "PAULA");
    paula.rows("UPDATE CFG_BranchProfile SET GeoLocationKey = 78701 "
               "INSERT INTO CFG_BranchProfile (Branch_ID, Branch_Name, GeoLocationKey) VALUES ('POR', 'Portland', 4101)");
    EXPECT_EQ(paula.rows("SELECT Branch_ID, City, StateCode, PRTaxGroupKey, Department FROM CFG_BranchProfile ORDER BY Branch_ID"),
              (Rows{{"AUS", "Austin", "TX", "MAIN", "100"}, {"POR", "Portland", "ME", "MAIN", "100"}}));

    hireAnn(paula, "POR", "ME");
    paula.rows("INSERT INTO EmployeePRMaster (Employee_ID, CheckHandlingCode) VALUES ('E0000001', 'DD') "
               "EXEC QORAIM_BatchMaintain 0, '2026-12-27', 'Week', 'T', '0', '0', '2026-12-27', 0, 'PAULA', NULL "
               "EXEC QORAIM_CARD_WRITE 'TEMP', -1, 0, 1, NULL, '2026-12-27', '2026-12-21', 5, 1, 'A0000001', 'REG', 40, 15, 0, 40, 22.5, 0 "
               "UPDATE AIM_Batch SET PayrollStatus = '1' EXEC QORAIM_DEBUG2");
    EXPECT_EQ(paula.rows("SELECT Gross, TaxState, CheckbookKey FROM PRHist"), (Rows{{"600.0000", "40.5000", "PAYROLL"}}));
    EXPECT_EQ(paula.rows("SELECT DeductionKey FROM PRHistDed WHERE MagMedia01 = 'ME' ORDER BY 1"), (Rows{{"FUTA"}, {"ME"}, {"SUI"}}));
}

TEST(NewOffice, KnowsThePlacesOfTheWholeCountry) {
    const TestDatabase office(TestDatabase::Content::Office);
    Client client(office.file(), "");
    const auto count = [&](const char* what) { return client.value(std::string("SELECT COUNT(*) FROM ") + what); };
    EXPECT_EQ(count("CodeFIPS"), "3143");
    EXPECT_EQ(count("CodeGeoLocation WHERE GeoLocationKey > 0"), "40918");
    EXPECT_EQ(count("CodeGeoLocation PLACE LEFT JOIN CodeFIPS COUNTY ON COUNTY.Code = PLACE.County LEFT JOIN CodeGeoState STATE ON "
                    "STATE.StateCode = PLACE.StateCode WHERE GeoLocationKey > 0 AND (LEFT(COUNTY.Code, 2) <> STATE.FIPSState OR "
                    "COUNTY.Code IS NULL OR STATE.StateCode IS NULL OR Latitude IS NULL)"),
              "0");
}
