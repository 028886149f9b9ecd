#pragma once

#include "admin/screens.h"
#include "controls/fields/lookup_rules.h"
#include "screens/openers.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

// A user at the desk of the administration.
class Administration : public testing::Test {
protected:
    explicit Administration(TestDatabase::Content content = TestDatabase::Content::Seeded) : session("demo", content) {
        RegisterAdminScreens();
        forgetLookups(); // those of another test's database
    }

    // Works in one of its windows, which are modal.
    static void open(const char* screen, const std::function<void(TBForm&)>& work) {
        const InNextDialog next([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            work(form);
            Click(form, "Close");
        });
        OpenScreen({.screen = QLatin1String(screen)});
    }

    // A new branch, LAK, in the list of branches.
    static void typeLakeside(TBForm& branches) {
        Click(branches, "New");
        Type(branches, "pdeBranchID", "LAK");
        Type(branches, "pdeBranchName", "Lakeside");
        Type(branches, "pdneBranchNumber", "77");
        Type(branches, "pdneEstimator", "0.25");
        Type(branches, "pdePostal", // of one place only: nothing is asked
             db1.ExecuteCommand("SELECT MIN(PostalCode) FROM CodeGeoLocation WHERE StateCode = 'IL' AND PostalCode IN (SELECT PostalCode "
                                "FROM CodeGeoLocation GROUP BY PostalCode HAVING COUNT(*) = 1)"));
    }

    Session session;
};
