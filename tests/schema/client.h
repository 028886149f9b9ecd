/*
 * Opens a session on a database file, runs a batch of SQL and hands the outcome back as text, so
 * that a test can compare it with plain strings. The call for a single value is built on the one
 * for rows, and every result set that comes in also replaces the column names. A helper at the end
 * puts in one employee, one customer and one order to work on.
 */
#pragma once

#include "engine/engine.h"
#include "support/test_database.h"

#include <string>
#include <vector>

class Client {
public:
    // Without a user: who runs the scripts of a new database, and may do everything.
    explicit Client(const std::string& file, const std::string& user = "demo")
        : m_session(engine::Session::open({.file = file, .user = user, .password = "demo", .trusted = user.empty()})) {}

    // The rows of the last result that has any, and the names of its columns.
    std::vector<std::vector<std::string>> rows(const std::string& text) {
        std::vector<std::vector<std::string>> result;
        const auto batch = m_session->run(text);
        for (auto next = batch->next(); next != engine::Batch::Result::Done; next = batch->next()) {
            if (next != engine::Batch::Result::Rows) continue;
            // Each result set replaces the one before it, so an empty last one gives no rows,
            // whatever came earlier.
            result.clear();
            columns.clear();
            engine::Rows& rows = batch->rows();
            for (const engine::Column& column : rows.columns()) columns.push_back(column.name);
            while (rows.next()) {
                auto& row = result.emplace_back();
                for (std::size_t i = 0; i < columns.size(); ++i)
                    row.emplace_back(rows.isNull(int(i)) ? std::string("NULL") : std::string(rows.text(int(i))));
            }
        }
        return result;
    }

    // The first column of the first row. An empty string means that there was no row, or that the
    // text itself is empty; a NULL comes back as the word NULL.
    std::string value(const std::string& text) {
        const auto all = rows(text);
        return all.empty() ? std::string() : all.front().front();
    }

    std::vector<std::string> columns;

private:
    std::unique_ptr<engine::Session> m_session;
};

// Ann works at Acme's plant in Chicago, where Bo is the contact. Elsewhere another branch and state are told.
inline void hireAnn(Client& client, const std::string& branch = "CHI", const std::string& state = "IL") {
    // Both arguments land between quotes as they are, so they must not contain one. The rows go in
    // from parent to child, and in one batch, because @Branch and @State end with it.
    client.rows("DECLARE @Branch varchar(6), @State varchar(2) SELECT @Branch = '" + branch + "', @State = '" + state + "'" + R"(
        INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Branch_ID) VALUES ('E0000001', 'Ann', 'Smith', @Branch)
        INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C0000001', 'Acme')
        INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription)
        VALUES ('B0000001', 'C0000001', 'Acme')
        INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name, Branch_ID)
        VALUES ('D0000001', 'C0000001', 'Plant', @Branch)
        INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name, IsPrimaryContact, UserOwner)
        VALUES ('T0000001', 'D0000001', 'Bo', 'Lee', 1, 'demo')
        INSERT INTO OrderMaster (Order_ID, Division_ID, Branch_ID, BillingProfileKey, WCState, WCCode, UCState)
        VALUES ('O0000001', 'D0000001', @Branch, 'B0000001', @State, '8810', @State)
        INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, RateRGPay, RateRGBill)
        VALUES ('A0000001', 'O0000001', 'E0000001', GETDATE(), 15, 22.5))");
}
