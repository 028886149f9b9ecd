/*
 * Asks in a modal window for one criterion and passes it to the question's store function once its
 * checks are met. Choosing a column runs showValue, which gives its one or two parts to the value
 * editors; the first editor reports its condition back, and showGroups then decides whether a
 * group may be chosen. For an existing criterion the column is chosen first and its conditions,
 * values and group are loaded afterwards.
 */
#include "criteria/criterion_editor.h"

#include "controls/fields/check_box.h"
#include "core/handler.h"
#include "criteria/column_lists.h"
#include "criteria/value_editor.h"
#include "screens/forms/dialog_form.h"
#include "screens/wait_cursor.h"

#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

namespace {

class TfrmAdvancedCriteria : public TBaseOKCancelForm {
public:
    // Holds the question by reference, so the question has to outlive the window.
    explicit TfrmAdvancedCriteria(const CriterionQuestion& question) : TBaseOKCancelForm(question.screen), question_(question) {}

private:
    ColumnLists& columns = widget("columns", new ColumnLists);
    ValueEditor first{*this, "Condition", ""};
    QPushButton& btnSchedule = widget("btnSchedule", new QPushButton);
    QLabel& lblCustomScheduleNote =
        widget("lblCustomScheduleNote", new QLabel("Note: Only employees who have calendar schedules set up on the "
                                                   "employee master will be returned in these search results."));
    ValueEditor second{*this, "And of the same", "SecondCriteria"};
    QGroupBox& groups = group("Needed");
    TQORRadioButton& rb0 = field<TQORRadioButton>("rb0", "&Required").left();
    TQORRadioButton& rb1 = field<TQORRadioButton>("rb1", "Group &1").beside();
    TQORRadioButton& rb2 = field<TQORRadioButton>("rb2", "Group &2").right();
    TQORRadioButton& rb3 = field<TQORRadioButton>("rb3", "Group &3").beside();
    // The index is the group number that is stored, with 0 for required.
    TQORRadioButton* const needs_[4] = {&rb0, &rb1, &rb2, &rb3};
    const CriterionQuestion& question_;

    void FormCreate() override {
        btnSchedule.setText(question_.now ? "Edit Custom Schedule" : "Create Custom Schedule");
        btnSchedule.setToolTip("Finds people who can come on these days, whatever the order's own schedule says");
        btnSchedule.setAutoDefault(false);
        lblCustomScheduleNote.setWordWrap(true);
        connect(&btnSchedule, &QPushButton::clicked, this, handler([this] {
            // Saves at once when planDays reports that there are days. A question that offers a
            // schedule column has to set planDays, because calling an empty std::function throws.
            if (question_.planDays()) bSaveClick(); // the days are all that it asks for
        }));
        // Set before a column is chosen, because setting up the first editor already calls it.
        first.conditionChosen = [this] { showGroups(); };
        connect(&columns, &ColumnLists::chosen, this, handler([this] { showValue(); }));
        needs_[0]->SetStateWithNoEvent(true);
        columns.Offer(question_.columns);
        if (!question_.now) return;

        const Criterion& now = *question_.now;
        columns.Choose(now.column);
        // The column of an existing criterion stays as it is; only condition, value and group can
        // be changed.
        columns.setEnabled(false);
        const qsizetype parts = columns.Chosen()->parts.size();
        const QStringList conditions = PartsOf(now.condition, parts), values = PartsOf(now.value, parts);
        // Load fills just the boxes of the part that Ask has set, so this has to follow the choice
        // of the column. It also replaces a proposal that showValue may have loaded.
        first.Load(conditions[0], values[0]);
        if (parts > 1) second.Load(conditions[1], values[1]);
        // A group outside the range goes to the nearest button: 5 selects Group 3.
        needs_[qBound(0, now.group, 3)]->SetChecked(true);
    }

    void FormShow() override {
        if (!question_.now) columns.setFocus();
    }

    void showValue() {
        const SearchColumn* column = columns.Chosen();
        if (!column) return;
        first.Ask(&column->parts[0]);
        // Null hides the second editor for columns with a single part.
        second.Ask(column->parts.size() > 1 ? &column->parts[1] : nullptr);
        btnSchedule.setVisible(column->parts[0].kind->box == ValueKind::Days);
        // isVisible() would be false as long as the window itself isn't shown; isVisibleTo gives
        // the state the button will have in it.
        lblCustomScheduleNote.setVisible(btnSchedule.isVisibleTo(this));
        // Comes after Ask, which clears the boxes. With several proposals for one column the last
        // one stays.
        for (const Criterion& usual : std::as_const(question_.proposals))
            if (usual.column == column->key) first.Load(usual.condition, usual.value);
    }

    // What only the server judges is always required. Groups are begun one after the other.
    void showGroups() {
        const SearchColumn* column = columns.Chosen();
        const bool free = column && !OnlyServerJudges(*column, {.condition = first.Condition()});
        groups.setVisible(free);
        if (!free) needs_[0]->SetChecked(true);
        // With one group in use, Group 2 is offered as the next and Group 3 stays hidden; with
        // none in use, only Group 1 can be begun.
        for (int i = 2; i < 4; ++i) needs_[i]->setVisible(question_.groups >= i - 1);
    }

    // Checks both parts before anything is stored. If store throws, the base class's save isn't
    // reached.
    void bSaveClick() override {
        const SearchColumn* column = columns.Chosen();
        if (!column || !InitializeSaveVariables() || first.Refuses()) return;
        Criterion criterion{.column = column->key, .condition = first.Condition(), .value = first.Value()};
        if (column->parts.size() > 1) {
            if (second.Refuses()) return;
            // A skill and its years become the condition "LIKE*>=" with the value "WELD*5".
            // PartsOf takes them apart again, so both strings must have their parts in the same
            // order.
            criterion.condition += '*' + second.Condition();
            criterion.value += '*' + second.Value();
        }
        for (int i = 0; i < 4; ++i)
            if (needs_[i]->GetChecked()) criterion.group = i;
        {
            // The block ends the wait cursor before the window closes.
            const WaitCursor wait;
            question_.store(*column, criterion);
        }
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

// A negative window number means that no window can be opened; the caller then gets false, as if
// the user had cancelled.
bool AskCriterion(const CriterionQuestion& question) {
    return g_wq.NewWindow() >= 0 && TfrmAdvancedCriteria(question).ShowModal() == QDialog::Accepted;
}
