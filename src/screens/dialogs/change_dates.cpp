/*
 * Asks for one change of date to be applied to several selected things: a fixed day, or a number
 * of days to move by. Two radio buttons choose between the two, and the field of the other one is
 * disabled. AskDateChange shows the dialog modally and turns its state into a DateChange, or into
 * nothing when it was cancelled. The same form serves both kinds of dates, with its texts taken
 * from a table.
 */
#include "screens/dialogs/change_dates.h"

#include "controls/fields/date_edit.h"
#include "controls/fields/number_edit.h"
#include "core/handler.h"
#include "core/messages.h"
#include "screens/forms/dialog_form.h"

#include <QRadioButton>

namespace {

struct Words {
    const char *title, *set, *move;
};
// Indexed by the value of ChangedDates, so the rows must keep the order of that enum, and a new
// value needs a row here.
constexpr Words words[] = {
    {"Change Estimated End Dates", "Set Estimated End Date on All Selected Assignments to:",
     "Add or Subtract this many Days from the Estimated End Date on All Selected Assignments:"},
    {"Change Task Dates",
     "Set Schedule Date on All Selected Tasks to:", "Add or Subtract this many Days from the Schedule Date on All Selected Tasks:"},
};

class Tfrmchgestend : public TBaseOKCancelForm {
public:
    explicit Tfrmchgestend(ChangedDates what) : TBaseOKCancelForm("CE02"), what_(what) {}

    // Just one member is filled. A valid day makes DateChange ignore days; with the other button
    // day stays invalid, and -7 moves each date back a week.
    DateChange Change() const {
        if (rbSet.isChecked()) return {.day = qordtset.GetDate()};
        return {.days = int(qorndelta.GetValue())};
    }

private:
    const Words& text() const { return words[int(what_)]; }

    ChangedDates what_;
    QRadioButton& rbSet = widget("rbSet", new QRadioButton);
    TQORxDate& qordtset = field<TQORxDate>("qordtset", "Date").ahead().notSaved().left();
    QRadioButton& rbDelta = widget("rbDelta", new QRadioButton);
    TQORNumEdit& qorndelta = field<TQORNumEdit>("qorndelta", "Days").whole().notSaved().left();

    void FormCreate() override {
        rbSet.setText(QLatin1String(text().set));
        rbDelta.setText(QLatin1String(text().move));
        // Connected before the button is ticked below, so that this first tick already disables
        // the days. One button is enough to watch, since it toggles whichever of the two is
        // chosen.
        connect(&rbSet, &QRadioButton::toggled, this, handler([this] { enableChosen(); }));
        if (what_ == ChangedDates::Tasks) qordtset.SetDate(QDate::currentDate());
        rbSet.setChecked(true);
    }

    void FormShow() override { setWindowTitle(QLatin1String(text().title)); }

    void enableChosen() {
        qordtset.SetEn(rbSet.isChecked());
        qorndelta.SetEn(!rbSet.isChecked());
    }

    void bSaveClick() override {
        // An empty date would leave day invalid, and DateChange would then take it as a move by 0
        // days and change nothing.
        if (rbSet.isChecked() && !qordtset.HasValue()) {
            inform("Please enter the new estimated end date.");
            return qordtset.FocusEdit();
        }
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

std::optional<DateChange> AskDateChange(ChangedDates what) {
    Tfrmchgestend dialog(what);
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.Change();
}
