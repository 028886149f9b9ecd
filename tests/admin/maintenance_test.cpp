/*
 * The office's lists are worked through their editors: insurances and their rates, the order of
 * the directed add, code tables, branches and billing codes. Each test hands its work to open,
 * which clicks Close after it, so a message raised on closing must be announced as the last step
 * of that work. Some changes are made directly in the database or under another user's lock, to
 * stand for colleagues. The outcome is mostly read back by SQL, often with aggregates that show
 * the number of rows and their values in one line.
 */
#include "admin/fixture.h"
#include "controls/fields/check_box.h"
#include "controls/fields/check_list.h"
#include "controls/fields/combo.h"
#include "controls/fields/lookup_rules.h"
#include "controls/grid/grid.h"
#include "database/configuration.h"
#include "screens/forms/record_form.h"

namespace {

class Maintenance : public Administration {};

} // namespace

// A list with its editor: nothing can be typed by accident, and nothing typed is lost.
TEST_F(Maintenance, KeepsTheInsurancesForWorkersCompensation) {
    // The rates in WCRate name their policy by its key, so they go before the policies. The screen
    // then starts from an empty list, as its title shows.
    db1.Execute("DELETE FROM JobBillRate DELETE FROM WCRate DELETE FROM WCPolicy");
    open("AD03", [&](TBForm& form) {
        EXPECT_EQ(form.windowTitle(), "No Policies currently entered");
        EXPECT_TRUE(form.fieldNamed(u"pdeCompany")->edit()->property("readOnly").toBool());
        for (const auto& [key, company] : {std::pair{"IL1", "First Mutual"}, {"IL2", "Second Mutual"}}) {
            Click(form, "New");
            Type(form, "pdePolicy", QLatin1String(key));
            Type(form, "pdeCompany", QLatin1String(company));
            Click(form, "Save");
        }
        shoot(form, "wc_policies");
        EXPECT_EQ(form.windowTitle(), "Manage Policy - Second Mutual");
        for (const char* item : {"Edit", "Save"}) Click(form, item);
        EXPECT_TRUE(form.findChild<TQORGridSQL*>()->view().hasFocus()) << "where nothing was changed, too";

        // Typing a key that is there edits its record.
        Click(form, "New");
        // The key is found in lower case as well, il1 for IL1. From here on the form edits the
        // existing record, so the key is locked and saving can't make a second one.
        Type(form, "pdePolicy", "il1");
        EXPECT_EQ(form.windowTitle(), "Manage Policy - First Mutual");
        EXPECT_TRUE(form.fieldNamed(u"pdePolicy")->IsReadOnly());
        Type(form, "pdeCompany", "O'Fallon 100%");
        // Two answers to the question are tried. Cancel keeps the typed text in the editor, which
        // the second round needs, and Yes stores it although the menu item is called Cancel.
        session.answers.expect("Changes have not been saved.", Answer::Cancel);
        Click(form, "Cancel");
        session.answers.expect("Changes have not been saved.", Answer::Yes);
        Click(form, "Cancel");
        EXPECT_EQ(rowOf("SELECT DescriptionShort FROM WCPolicy WHERE WCPolicyKey = 'IL1'"), "O'Fallon 100%|");

        // Somebody else is at it.
        OtherDesk bob("WCPolicy", "IL1", "BOB");
        // Bob's desk holds the lock on IL1, so Edit is refused and the fields stay read-only. It
        // must be released before the next Edit, or that would be refused for the same reason.
        session.answers.expect("is in use by BOB");
        Click(form, "Edit");
        EXPECT_TRUE(form.fieldNamed(u"pdeCompany")->edit()->property("readOnly").toBool());
        bob.lock.Release();

        // The list still shows IL1 while the table now has IL3. Edit has to notice that the record
        // is gone and read the list again, or the row IL3 could not be selected afterwards.
        db1.Execute("UPDATE WCPolicy SET WCPolicyKey = 'IL3' WHERE WCPolicyKey = 'IL1'"); // as if deleted by him
        session.answers.expect("This policy no longer exists.");
        Click(form, "Edit");
        ASSERT_TRUE(form.findChild<TQORGridSQL*>()->SelectRow({"State"}, {"IL3"}));

        session.answers.expect("Delete this policy ?", Answer::Yes);
        Click(form, "Delete");
        EXPECT_EQ(rowOf("SELECT COUNT(*), MAX(WCPolicyKey) FROM WCPolicy"), "1|IL2|");
    });
    // IL2 is the one policy left by the work above, so the screen of the rates opens on it without
    // a choice.
    open("AD04", [&](TBForm& form) {
        EXPECT_EQ(form.windowTitle(), "No WC Codes currently entered for Policy - IL2");
        Click(form, "New");
        Type(form, "WCCodeEdit", "8810");
        Type(form, "DescriptionEdit", "Clerical");
        form.fieldNamed(u"StateCombo")->SetEditText("IL");
        Type(form, "PercentageEdit", "1.25");
        // Type 2 reckons with an amount instead of a percentage. The percentage field disappears,
        // and the 1.25 typed before is stored as 0.0000 beside the amount of 12.5000.
        form.fieldNamed(u"CalculationTypeCombo")->SetEditText("2");
        EXPECT_TRUE(form.fieldNamed(u"PercentageEdit")->isHidden());
        Type(form, "pdnumCalculationAmount", "12.50");
        shoot(form, "wc_rates");
        Click(form, "Save");
    });
    EXPECT_EQ(rowOf("SELECT WCPolicyKey, WCCode, CalculationMethod, CalculationAmount, CalculationPercent FROM WCRate"),
              "IL2|8810|2|12.5000|0.0000|");
}

// Two lists: the directed add leads through what stands in the first one, after what is fixed.
TEST_F(Maintenance, SetsWhereTheDirectedAddLeads) {
    const auto sequence = [] {
        return db1.Query("SELECT ScreenID FROM CFG_ScreenSequence WHERE ContextID = 1 AND Required = 1 ORDER BY Position").texts();
    };
    const QStringList before = sequence();
    // Three entries are the least this needs: the first is fixed, and the last two are swapped.
    ASSERT_GT(before.size(), 2);
    open("DIRECTEDADDSETUP", [&](TBForm& form) {
        auto& inside = *form.findChild<TQORGridSQL*>("srcList");
        inside.SetRow(inside.GetRowCount());
        const auto& away = *form.findChild<QAbstractButton*>("MoveRight");
        EXPECT_FALSE(away.isEnabled()); // nothing moves before it is asked for
        Click(form, "Modify Directed Add Sequence");
        inside.SetRow(1);
        EXPECT_FALSE(away.isEnabled()); // fixed
        inside.SetRow(inside.GetRowCount());
        ClickButton(form, "MoveUp");
        shoot(form, "directed_add");
        Click(form, "Save");
        EXPECT_TRUE(form.isVisible());
        EXPECT_FALSE(away.isEnabled());
        QStringList expected = before;
        // Moving the last row up swaps it with the one before: A B C D becomes A B D C. The
        // removal below takes off the last of this new order and leaves A B D.
        expected.swapItemsAt(expected.size() - 1, expected.size() - 2);
        EXPECT_EQ(sequence(), expected);

        Click(form, "Modify Directed Add Sequence");
        inside.SetRow(inside.GetRowCount());
        ClickButton(form, "MoveRight");
        Click(form, "Save");
        EXPECT_EQ(sequence(), expected.first(expected.size() - 1));
    });
}

// Every code table opens and takes an entry, which is offered at once; a doubled or an incomplete one is refused.
TEST_F(Maintenance, KeepsEveryCodeTable) {
    open("SYSTEMTABLES", [&](TBForm& form) {
        auto& tables = *static_cast<TQORCombo*>(form.fieldNamed(u"IOTables"));
        auto& list = *form.findChild<TQORGridSQL*>();
        QAction* add = form.findChild<TQORSmoothMenu*>()->MenuItemByCaption("New");
        // Enters the least that can be saved: hidden, read-only and optional fields are left
        // alone, a combo takes its first item, and a text gets ZZ if its column name ends in Code.
        // Entering the same each time is what makes the second entry a duplicate.
        const auto fill = [&form] {
            for (TQORPanel* field : form.fields()) {
                if (field->isHidden() || field->IsReadOnly() || !field->A_QORRequired()) continue;
                if (auto* combo = dynamic_cast<TQORCombo*>(field))
                    combo->SetItemIndex(0);
                else
                    field->SetEditText(field->A_QORTColumn.endsWith("Code") ? "ZZ" : "An entry");
            }
        };
        const auto hasField = [&form](const QString& column) {
            return std::ranges::any_of(form.fields(), [&](const TQORPanel* field) {
                return field->isVisible() && field->A_QORTColumn.compare(column, Qt::CaseInsensitive) == 0;
            });
        };
        int kept = 0;
        QStringList withoutField;
        for (const QString& name : QStringList(tables.Items())) {
            SCOPED_TRACE(name.toStdString());
            tables.SetEditText(name);
            ASSERT_EQ(tables.GetEditText(), name);
            if (!add->isEnabled()) continue;
            ++kept;
            const int rows = list.GetRowCount();
            Click(form, "New");
            // TOP 0 brings back no rows but still the names of the columns. Those without a
            // visible field are noted and compared with the known exceptions at the end, so a new
            // column that the form lacks shows up there.
            const ResultSet stored = db1.Query("SELECT TOP 0 * FROM " + form.table());
            for (int i = 0; i < stored.columnCount(); ++i)
                if (!hasField(stored.column(i).name)) withoutField += form.table() + '.' + stored.column(i).name;
            // Saving the empty editor is refused and leaves it open, so the same entry can be
            // filled in and saved. The list must then have grown by exactly one.
            session.answers.expect("required");
            Click(form, "Save");
            fill();
            Click(form, "Save");
            EXPECT_EQ(list.GetRowCount(), rows + 1);
            if (name == "Contact Events") continue; // numbers its entries itself
            const QString table = form.table();
            if (form.fieldNamed(u"Code")->isVisible()) {
                const QString kind = name == "History Event" ? "ALL" : QString();
                // Lookups are kept in memory, and the new code has to be among them without a call
                // of forgetLookups.
                EXPECT_GE(lookupItems({table, ioCodeDescription, kind}).indexOfCode("ZZ"), 0);
            }
            Click(form, "New");
            fill();
            session.answers.expect("is already being used and cannot be added again.");
            Click(form, "Save");
            // The refused duplicate is still in the editor, so leaving asks about it. No throws it
            // away, as the unchanged count confirms, and the next table can be chosen.
            session.answers.expect("Changes have not been saved.", Answer::No);
            Click(form, "Cancel");
            EXPECT_EQ(list.GetRowCount(), rows + 1);
        }
        // This guards the loop itself: if New were disabled in nearly every table, the checks
        // above would be skipped and nothing would fail.
        EXPECT_GT(kept, 90);
        withoutField.sort();
        EXPECT_EQ(withoutField.join(u' ').toStdString(),
                  "CodeGeoState.FIPSState CodePRFilingFED.W42020_FederalTaxMethodOnly CodePayBill.BillCostPercent CodePayBill.EarningsType "
                  "CodePayBill.PayCostPercent CodeRMInvoiceFormat.CrystalRPT CodeRMInvoiceFormat.FormDescription "
                  "CodeRMPaymentTerms.DiscountAmount IO_Credential.DefaultAlertDays IO_Credential.DefaultUserToAlert "
                  "IO_HistoryEvent.IsDefault IO_HistoryEvent.IsQOROnly IO_Salutation.Code IO_Salutation.Description IO_ServiceArea.Type "
                  "IO_Title.Code IO_Title.Description")
            << "the program fills these itself, or asks for them after another choice";
    });
}

TEST_F(Maintenance, KeepsWhatIsSpecialInACodeTable) {
    // Billing is set to be done outside before the screen opens, which is what disables Edit for
    // the pay and bill codes further down.
    StoreSetting("Accounting\\BillingType", "OUTSIDE");
    open("SYSTEMTABLES", [&](TBForm& form) {
        const auto choose = [&form](const char* table) { form.fieldNamed(u"IOTables")->SetEditText(QLatin1String(table)); };
        auto& list = *form.findChild<TQORGridSQL*>();

        // One default; a code is stored in capitals.
        choose("Education Degree");
        shoot(form, "code_table");
        Click(form, "New");
        Type(form, "Code", "zz");
        Type(form, "Description", "O'Fallon diploma");
        Type(form, "Weight", "7");
        static_cast<TQORCheckbox*>(form.fieldNamed(u"IsDefault"))->SetChecked(true);
        Click(form, "Save");
        EXPECT_EQ(rowOf("SELECT Code, Degree_Weight FROM IO_EducationDegree WHERE IsDefault = 1"), "ZZ|7|");

        // A title is its own key: it can be renamed.
        choose("Titles");
        const int titles = list.GetRowCount();
        {
            // Bob's lock is on the text of the title, since that is its key. It ends with the
            // block, and the same Edit then goes through.
            const OtherDesk bob("IO_Title", list.CellText("Description"), "BOB");
            session.answers.expect("is in use by BOB");
            Click(form, "Edit");
        }
        Click(form, "Edit");
        Type(form, "Description", "Chief of Everything");
        Click(form, "Save");
        EXPECT_EQ(list.GetRowCount(), titles);
        EXPECT_EQ(rowOf("SELECT COUNT(*) FROM IO_Title WHERE Literal = 'Chief of Everything'"), "1|");

        choose("Order Pipeline Stage");
        Click(form, "Edit");
        Type(form, "Code", "QQ");
        Type(form, "ProbabilityMin", "60");
        Type(form, "ProbabilityMax", "40");
        // A range from 60 to 40 is refused in the same words as a missing entry. With 100 as its
        // end it can be saved from the same editor.
        session.answers.expect("Not all required fields are filled in correctly.");
        Click(form, "Save");
        Type(form, "ProbabilityMax", "100");
        Click(form, "Save");
        EXPECT_EQ(rowOf("SELECT Probability_Min, Probability_Max FROM CodeOrderPipelineStage WHERE Code = 'QQ'"), "60|100|");

        choose("Tax States");
        ASSERT_TRUE(list.SelectRow({"Code"}, {"IL"}));
        session.answers.expect("This can't be deleted: it is used by");
        Click(form, "Delete");

        choose("History Event");
        ASSERT_TRUE(list.SelectRow({"Code"}, {"AP"}));
        Click(form, "Edit");
        static_cast<TQORCheckbox*>(form.fieldNamed(u"CareerOnly"))->SetChecked(true);
        Click(form, "Save");
        EXPECT_EQ(rowOf("SELECT CodeClass FROM IO_HistoryEvent WHERE Code = 'AP'"), "CP|");

        choose("User Defined Fields");
        // The row names a column of CFG_Domain, and the label is stored in that very column, so
        // its name goes into the query.
        const QString column = list.CellText("Field Name");
        Click(form, "Edit");
        Type(form, "NewLabel", "Shoe size");
        shoot(form, "field_label");
        Click(form, "Save");
        EXPECT_EQ(db1.ExecuteCommand(QString("SELECT %1 FROM CFG_Domain").arg(column)), "Shoe size");

        choose("Window Title");
        Click(form, "Edit");
        Type(form, "Description", "Our people");
        Click(form, "Save");
        EXPECT_EQ(rowOf("SELECT COUNT(*) FROM CFG_ScreenSequence WHERE Description = 'Our people'"), "1|");

        choose("Pay and Bill Codes"); // kept elsewhere, unless the office invoices here
        shoot(form, "pay_codes");
        EXPECT_FALSE(form.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Edit")->isEnabled());
    });
    open("INTERVIEWQUESTIONS", [&](TBForm& form) {
        Click(form, "New");
        Type(form, "Brief", "Why us?");
        Click(form, "Save");
        shoot(form, "questions");
    });
    EXPECT_EQ(rowOf("SELECT COUNT(*), MAX(Sequence) FROM CFG_EmployeeInterview WHERE Question_Short = 'Why us?'"), "1|1|");
    db1.Execute("DELETE FROM EmployeeInterview DELETE FROM CFG_EmployeeInterview DELETE FROM IO_InterviewCategory");
    // The categories were deleted directly in the table, so the copy in memory has to be dropped,
    // or the chooser could still offer them. With none left the screen must open all the same.
    forgetLookups("IO_InterviewCategory");
    open("INTERVIEWQUESTIONS", [](TBForm& form) { EXPECT_EQ(form.fieldNamed(u"IOTables")->GetEditText(), ""); });
}

// A code of the office's own can be entered at once, and payroll knows what it pays.
TEST_F(Maintenance, TellsPayrollWhatANewPayCodePays) {
    open("SYSTEMTABLES", [&](TBForm& form) {
        form.fieldNamed(u"IOTables")->SetEditText("Pay and Bill Codes");
        for (const char* code : {"NIGHT", "DIEM"}) {
            Click(form, "New");
            Type(form, "Code", code);
            Type(form, "Description", code);
            // NIGHT gets the tick, by its first letter, and DIEM does not. That makes the one RG
            // and the other MSC, though no earnings type is entered here.
            static_cast<TQORCheckbox*>(form.fieldNamed(u"CopyPay"))->SetChecked(code[0] == 'N');
            Click(form, "Save");
        }
    });
    EXPECT_EQ(rowOf("SELECT Occurrences, EarningsType FROM CodePayBill WHERE Code = 'NIGHT'"), "1|RG|");
    EXPECT_EQ(rowOf("SELECT Code FROM CodePayBill WHERE SortOrder = (SELECT MAX(SortOrder) FROM CodePayBill)"),
              "DIEM|"); // behind the hours
    EXPECT_EQ(rowOf("SELECT Occurrences, EarningsType FROM CodePayBill WHERE Code = 'DIEM'"), "1|MSC|");
    // This update goes past the screens, so RG must come from the database itself, which works out
    // the type anew when IsCopyPay changes.
    db1.Execute("UPDATE CodePayBill SET IsCopyPay = 1 WHERE Code = 'DIEM'");
    EXPECT_EQ(rowOf("SELECT EarningsType FROM CodePayBill WHERE Code = 'DIEM'"), "RG|") << "now its hours are billed";
}

// The fee for health care is billed by the hours of another code.
TEST_F(Maintenance, FitsAPayCodeToTheHealthCareFee) {
    open("SYSTEMTABLES", [&](TBForm& form) {
        form.fieldNamed(u"IOTables")->SetEditText("Pay and Bill Codes");
        Click(form, "New");
        Type(form, "Code", "FEE");
        Type(form, "Description", "Health care fee");
        form.fieldNamed(u"BillCost")->SetEditText("N");
        static_cast<TQORCheckbox*>(form.fieldNamed(u"ACAFee"))->SetChecked(true);
        // Ticking ACAFee makes the code whose units are copied a required entry. The first Save is
        // refused for want of it, and the editor stays open for the choice.
        session.answers.expect("Copy Bill Units From");
        Click(form, "Save");
        static_cast<TQORCombo*>(form.fieldNamed(u"CopyBillUnits"))->SetItemIndex(0);
        shoot(form, "pay_code");
        Click(form, "Save");
    });
    EXPECT_EQ(rowOf("SELECT Occurrences, PayCostMethod, Is_ACA_Fee_Related FROM CodePayBill WHERE Code = 'FEE'"), "1|N|1|");
}

// An office is where its postal code is. Giving it up needs that nobody works there.
TEST_F(Maintenance, KeepsTheBranches) {
    Define("DROP TABLE NARB_QUEL_COMPANY_BRANCH_LINK"); // no back office, no link to it
    open("AD02", [&](TBForm& form) {
        typeLakeside(form);
        Type(form, "pdeRAVL1", "Right people");
        shoot(form, "branch");
        Click(form, "Save");
        EXPECT_EQ(form.windowTitle(), "Manage Branch - Lakeside");
        // City and tax group were not typed. The city comes with the postal code, and the CASE
        // turns whatever it is into 1, so the result does not depend on which code typeLakeside
        // found.
        EXPECT_EQ(rowOf("SELECT BranchNumber, RAVL_Line_1, CASE WHEN City <> '' THEN 1 END, PRTaxGroupKey FROM "
                        "CFG_BranchProfile WHERE Branch_ID = 'LAK'"),
                  "77|Right people|1|CALV|");
        EXPECT_GE(lookupItems({"CFG_BranchProfile", ioCodeDescription, {}, true}).indexOfCode("LAK"), 0);
        session.answers.expect("Delete this branch ?", Answer::Yes);
        Click(form, "Delete");
        // The branch is deleted by now; this message belongs to the Close that open clicks next.
        session.answers.expect("check your security definitions");
    });
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM CFG_BranchProfile WHERE Branch_ID = 'LAK'"), "0|");
}

// Each branch has its own rates for a job.
TEST_F(Maintenance, KeepsJobsAndWhatBranchesBillForThem) {
    const QString policy = db1.ExecuteCommand("SELECT MIN(WCPolicyKey) FROM WCRate");
    // Sums up all rates of the code in one line. Where there are none, the count is 0 and the
    // other three are null, which gives 0||||.
    const auto rates = [] {
        return rowOf("SELECT COUNT(*), MIN(Pay_Rate_A), MAX(MarkupRG), MIN(WCCode) FROM JobBillRate WHERE Billing_Code "
                     "= 'ZZ9'");
    };
    open("AD05", [&](TBForm& form) {
        Click(form, "New");
        Type(form, "pdeCode", "ZZ9");
        Type(form, "pdeJob", "Lighthouse keeper");
        form.fieldNamed(u"pdcbServiceArea")->SetEditText(static_cast<TQORCombo*>(form.fieldNamed(u"pdcbServiceArea"))->Items().value(0));
        Click(form, "Save");
        EXPECT_EQ(form.windowTitle(), "Manage Billing Code - Lighthouse keeper");
        EXPECT_FALSE(form.findChild<QWidget*>("lblNoRates")->isHidden());

        Q_EMIT form.findChild<TQORGridSQL*>()->doubleClicked(); // its rates are worked on
        EXPECT_TRUE(form.fieldNamed(u"payA")->isAncestorOf(form.focusWidget()));
        for (const char* name : {"payA", "payB", "payC"}) Type(form, name, "20");
        for (const char* name : {"marginRG", "marginOT", "marginDT", "marginWarn", "markupRG", "markupOT", "markupDT"})
            Type(form, name, "0.5");
        // The policy goes first because the codes offered next belong to it. The first of them has
        // to be the smallest one stored for this policy.
        form.fieldNamed(u"pdcbPolicy")->SetEditText(policy);
        static_cast<TQORCombo*>(form.fieldNamed(u"pdcbWCCode"))->SetItemIndex(0);
        shoot(form, "bill_code");
        Click(form, "Save");
        const QString code = db1.ExecuteCommand(QString("SELECT MIN(WCCode) FROM WCRate WHERE WCPolicyKey = '%1'").arg(policy));
        EXPECT_EQ(rates(), QString("1|20.0000|0.5000|%1|").arg(code));

        // The first branch in the list is ticked and gets a copy of the rates: the count goes from
        // 1 to 2, while the lowest pay and the highest markup stay as they were.
        const InNextDialog copy([&](QDialog& dialog) {
            dialog.findChild<TQORCheckListBox*>()->SetChecked(0, true);
            session.answers.expect("was copied to selected branches.");
            Click(dynamic_cast<TBForm&>(dialog), "OK");
        });
        Click(form, "Copy Rates...");
        EXPECT_EQ(rates(), QString("2|20.0000|0.5000|%1|").arg(code));
        session.answers.expect("Delete this billing code and its rates ?", Answer::Yes);
        Click(form, "Delete");
    });
    EXPECT_EQ(rates(), "0||||");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM JobBillCode WHERE Billing_Code = 'ZZ9'"), "0|");
}
