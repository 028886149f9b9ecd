/*
 * Lets the user edit the further criteria of a match in a modal window. FormCreate has the server
 * fill a work table for the match, Store writes each change into it, and keep has the server take
 * the table over. What the table held at the last such moment is remembered as text, and comparing
 * with it tells whether anything is unsaved. The quick criteria above are only shown.
 */
#include "matching/advanced_criteria.h"

#include "controls/fields/memo.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/sql.h"
#include "criteria/criteria_list.h"
#include "criteria/criterion_editor.h"
#include "database/configuration.h"
#include "matching/benefits/special_searches.h"
#include "matching/search_columns.h"
#include "screens/requests.h"
#include "screens/wait_cursor.h"
#include "terms/requests.h"

#include <QAction>
#include <QGroupBox>

namespace {

// They are edited in a copy, which the server takes over as a whole.
class TfrmZMAdvancedOptions : public CriteriaList {
public:
    TfrmZMAdvancedOptions(const MatchFilling& match, const QStringList& quickCriteria)
        : CriteriaList("ZM07", {"WORK_ZMCriteriaAdvance", "ZentraMATCHKey = " + QuotedStr(match.match), "ZM08", "on file"}), match_(match) {
        memoQuickCriteria.Load(quickCriteria.join('\n'));
    }

private:
    QGroupBox& quick = group("Quick Criteria");
    TQORxMemo& memoQuickCriteria = field<TQORxMemo>("memoQuickCriteria", "").readOnly().notSaved().lines(5).wide();
    QGroupBox& advanced = group("Advanced Criteria");
    const MatchFilling match_;
    QStringList onFile_;

    void FormCreate() override {
        menu().MenuItemByCaption("Refresh")->setVisible(false);
        menu().addGap();
        menu().addItem("ACA Waiting Period Search...", [this] { AskWaitingPeriod(match_.match); })->setEnabled(MaySave());
        menu().addItem("Eligibility Report Search...", [this] { AskEligibilityReport(match_.match); })->setEnabled(MaySave());
        columns =
            OfferedColumns(searchedEmployees,
                           QString("EXECUTE QORZM_ZMCOLUMN_SELECT %1, %2").arg(QuotedStr(match_.order), SQLBit(db1.Config(Key::HideDOT))));
        const bool hasDays = db1.DoesTableRowExist("ORDER_SCHEDULE", "Order_ID = " + QuotedStr(match_.order));
        // Columns that couldn't be answered are not offered: a custom schedule needs somebody who
        // handles ScheduleMatch, and a percentage of availability needs days in the order's
        // schedule.
        columns.removeIf([&](const SearchColumn& column) {
            return (column.key == SearchFor::CustomSchedule && !CanRequest<ScheduleMatch>()) ||
                   (column.key == SearchFor::AvailabilityPercentage && !hasDays);
        });
        // The work table must be filled before the grid and criteria() read from it.
        db1.Execute("EXECUTE InitializeCriteriaWorkTable " + QuotedStr(match_.match));
        viewGridSQL().SetQORSQLProcedure("GRID_vwCriteriaAdvanced");
        viewGridSQL().SetQORSQLParameters(QuotedStr(match_.match));
        viewGridSQL().SetColumnCaption("Condition Text", "Condition");
        ShowCriteria();
        // Taken after the table is filled, or its first contents would count as a change.
        onFile_ = criteria();
    }

    // Most searches ask for one thing more: with it he is back at once. One of a group waits for the others.
    void FormShow() override {
        // With criteria on file he came to look or to change, so no question is put to him.
        if (!onFile_.isEmpty()) return;
        afterwards(this, [this] {
            // Group 0 stands for no group here: such a criterion is complete and the window saves
            // and closes. With any other number it stays open.
            if (Ask(true) && viewGridSQL().CellText("Group") == "0") Save();
        });
    }

    // All rows as one text, in a fixed order, so that equal criteria give equal text.
    QStringList criteria() const {
        return db1
            .Query("SELECT Sequence, Column_ID, Group_Number, Condition, DataValue FROM WORK_ZMCriteriaAdvance "
                   "WHERE ZentraMATCHKey = " +
                   QuotedStr(match_.match) + " ORDER BY Sequence")
            .joinedRows("\t");
    }

    void Propose(CriterionQuestion& question) const override {
        // This is set before the return below, so it is there for a criterion that already has a
        // value too.
        question.planDays = [this] { return Request(ScheduleMatch{match_.order}); };
        if (question.now) return;
        const ResultSet order = db1.Query("SELECT OM.Schedule_Weekly_Hours, DIVISION.PostalCode FROM OrderMaster OM INNER JOIN "
                                          "DivisionMaster DIVISION ON DIVISION.Division_ID = OM.Division_ID WHERE OM.Order_ID = " +
                                          QuotedStr(match_.order));
        // Without weekly hours in the order 40 is proposed.
        const QString hours = order.value(0, 0), aroundPlace = '*' + order.value(0, 1); // so many miles as he says
        // These are only starting values, taken from the order, its division and the customer.
        question.proposals = {{.column = SearchFor::WeeklyHours, .value = hours.isEmpty() ? "40" : hours},
                              {.column = SearchFor::PostalCode, .condition = "RADIUS", .value = aroundPlace},
                              {.column = SearchFor::ResidencePostalCode, .condition = "RADIUS", .value = aroundPlace},
                              {.column = SearchFor::WorkedForCustomer, .value = match_.customer},
                              {.column = SearchFor::WorksForCustomer, .value = match_.customer}};
    }

    void Store(const SearchColumn& column, const Criterion& criterion, bool isNew) override {
        // The server needs to know which criteria it must judge by itself, so the mark is worked
        // out again at each change.
        const QString special = SQLBit(OnlyServerJudges(column, criterion));
        const QString group = QString::number(criterion.group), condition = QuotedStr(criterion.condition),
                      value = QuotedStr(criterion.value);
        // A new row gets the highest sequence plus one: after 1, 2 and 3 comes 4, and in an empty
        // table MAX is null, which makes it 1. Such a row starts with 1031 in Bitmap and keeps it
        // when changed later, while a changed row with another number gets 1030. The typed value
        // goes in with the last arg call, which fills all its places at once, so a "%1" in it
        // isn't taken for a place.
        if (isNew)
            db1.Execute(QString("INSERT INTO WORK_ZMCriteriaAdvance (ZentraMATCHKey, Bitmap, Sequence, Column_ID, "
                                "Group_Number, Condition, DataValue, IsSpecialCriteria) "
                                "SELECT %1, 1031, ISNULL(MAX(Sequence), 0) + 1, %2, %3, %4, %5, %6 FROM "
                                "WORK_ZMCriteriaAdvance WHERE ZentraMATCHKey = %1")
                            .arg(QuotedStr(match_.match))
                            .arg(column.key)
                            .arg(group, condition, value, special));
        else
            db1.Execute(QString("UPDATE WORK_ZMCriteriaAdvance SET Group_Number = %1, Condition = %2, DataValue = %3, "
                                "IsSpecialCriteria = %4, Bitmap = CASE Bitmap WHEN 1031 THEN 1031 ELSE 1030 END WHERE ")
                            .arg(group, condition, value, special) +
                        ThisRow());
    }

    bool keep() {
        // Nothing is saved while the groups are refused, and callers must then leave the window
        // open.
        if (!GroupsAreChoices()) return false;
        const WaitCursor wait;
        db1.Execute("EXECUTE SaveAdvancedCriteria " + QuotedStr(match_.match));
        // What is saved is now the state to compare with, so closing right after doesn't ask
        // again.
        onFile_ = criteria();
        return true;
    }
    void Save() override {
        if (keep()) close();
    }
    bool FormCloseQuery() override {
        // He is asked only if the table differs from what is on file. "No" closes without the
        // server taking the changes over, and "Yes" closes only if keep succeeds.
        if (isVisible() && criteria() != onFile_) switch (Message5185()) {
            case SaveAnswer::Cancel: return false;
            case SaveAnswer::No: break;
            case SaveAnswer::Yes:
                if (!keep()) return false;
            }
        return CriteriaList::FormCloseQuery();
    }
};

} // namespace

void EditAdvancedCriteria(const MatchFilling& match, const QStringList& quickCriteria) {
    // A negative answer from NewWindow means that no window is opened. ShowModal returns when he
    // is done, and the form is gone with the end of the statement.
    if (g_wq.NewWindow() >= 0) TfrmZMAdvancedOptions(match, quickCriteria).ShowModal();
}
