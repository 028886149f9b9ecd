#include "people/directed_add.h"

#include "controls/widgets/side_menu.h"
#include "core/screen_table.h"
#include "database/outside_services.h"
#include "people/delete_employee.h"
#include "screens/forms/record_use.h"
#include "screens/requests.h"
#include "screens/session/user.h"

#include <QAction>
#include <QHash>
#include <QKeyEvent>

namespace {

QHash<QString, DirectedAddStep>& steps() {
    static QHash<QString, DirectedAddStep> all;
    return all;
}

// The neighbouring step that exists here and that the user may see.
const ScreenRow* neighbour(const QString& screenID, bool forward) {
    const ScreenRow* step = ScreenInfo.Find(screenID);
    const auto offered = [](const QString& id) {
        return steps().contains(id) && QORSecurityManager.HasFormIDSecurity(id) && (id != "EM03" || User.IsPayrollEdit);
    };
    do
        step = !step     ? nullptr
               : forward ? ScreenInfo.NextDirectedAddScreen(step->ScreenID)
                         : ScreenInfo.PreviousDirectedAddScreen(step->ScreenID);
    while (step && !offered(step->ScreenID));
    return step;
}

int countSteps(const QString& screenID, bool forward) {
    int count = 0;
    for (const ScreenRow* step = neighbour(screenID, forward); step; step = neighbour(step->ScreenID, forward)) ++count;
    return count;
}

QList<TBaseFormDirectedAdd*> wizardScreens(const QString& employeeID) {
    QList<TBaseFormDirectedAdd*> screens;
    if (employeeID.isEmpty()) return screens; // several may be about to be added
    for (int slot = 1; slot <= TWindowQueue::MaxWindows; ++slot)
        if (auto* step = dynamic_cast<TBaseFormDirectedAdd*>(g_wq.form(slot));
            step && step->WizardMode() && step->employee().id == employeeID)
            screens.append(step);
    return screens;
}

} // namespace

void RegisterDirectedAddStep(const QString& screenID, DirectedAddStep make) { steps().insert(screenID, make); }

void TBaseFormDirectedAdd::MakeMenu() {
    if (!wizard_) return TBaseEmployeeForm::MakeMenu();
    const ScreenRow *before = neighbour(GetScreenID(), false), *after = neighbour(GetScreenID(), true);
    const auto to = [](const char* way, const ScreenRow* step) {
        return QString("%1 to<br>%2").arg(QLatin1String(way), step->Description);
    };
    next_ = menu().addItem(after ? to("Next", after) : "Save", [this] { next(); });
    menu().addItem(before ? to("Previous", before) : "Close", [this, before] {
        if (before)
            leaveFor(*before);
        else
            close();
    });
    if (before) // the employee himself can't be skipped, nor deleted before he is there
        menu().addItem(after ? to("Skip", after) : "Skip", [this, after] { leaveFor(*after); })->setEnabled(after);
    menu().addItem("Options");
    menu().addItem("Refresh", [this] { bRefreshClick(); });
    if (before)
        menu().addItem("Delete", [this] {
            if (cancel()) closeAll();
        });
}

QString TBaseFormDirectedAdd::Title() const {
    if (!wizard_) return TBaseEmployeeForm::Title();
    const int before = countSteps(GetScreenID(), false), after = countSteps(GetScreenID(), true);
    const QString name = employee().fullName().trimmed();
    return QString("%1 [%2 of %3]").arg(FCaptionHeader).arg(before + 1).arg(before + 1 + after) +
           (name.isEmpty() ? name : QString(" - ") + name);
}

void TBaseFormDirectedAdd::SecurityChanged() {
    TBaseEmployeeForm::SecurityChanged();
    if (!wizard_) return;
    next_->setEnabled(MayChange());
    if (QAction* leave = menu().MenuItemByCaption("Delete")) {
        leave->setEnabled(true);
        leave->setToolTip({});
    }
}

// A new record that needs something and begins with all of it: whoever goes on has read it.
static bool acceptedAsShown(const FormFields& form) {
    return !form.AnyChanges() && std::any_of(form.fields().begin(), form.fields().end(), [](const TQORPanel* field) {
        return field->A_QORRequired() && field->A_IncludeWhenSave && field->HasValue();
    });
}

// An untouched step of the wizard is nothing to ask about.
bool TBaseFormDirectedAdd::ChangesMade() {
    const bool changes = TBaseEmployeeForm::ChangesMade();
    return wizard_ ? AnyChangesInsertModeOnly() : changes;
}

void TBaseFormDirectedAdd::next() {
    // A step that was left empty stores nothing; without the employee himself there is no next one.
    const bool stores = ChangesMade() || employee().id.isEmpty() || (FWasNew && acceptedAsShown(*this));
    const bool added = stores && FWasNew;
    if (stores && !Save()) return;
    if (added) AfterSave(true);
    if (*record().owner)
        beginAnother({});
    else if (stores) // who comes back here finds the stored record
        ShowAgain();
    if (const ScreenRow* after = neighbour(GetScreenID(), true)) return leaveFor(*after);
    finish();
}

// Of past employers and schools he may have several. Who comes back to them adds the next one, and corrects one that is
// stored when he has asked for it by its name.
void TBaseFormDirectedAdd::beginAnother(const QString& key) {
    if (!FWasNew) {
        const auto name = std::find_if(fields().begin(), fields().end(), [](const TQORPanel* field) { return field->A_QORRequired(); });
        QAction*& change = stored_[PrimaryID()];
        if (!change)
            change = menu().insertAfter("Options", {}, [this, stored = PrimaryID()] {
                if (!ChangesMade() || Save()) beginAnother(stored);
            });
        change->setText(QString("Change<br>") + (*name)->GetEditText().replace(u'&', "&&"));
    }
    if (PrimaryID() == key) return;                        // an empty one, or the one that is wanted
    if (QWidget* last = focusWidget()) last->clearFocus(); // the next one begins with the first field
    setRecordKey(key);
    ShowAgain();
}

void TBaseFormDirectedAdd::leaveFor(const ScreenRow& next) {
    TBaseFormDirectedAdd* step = nullptr;
    for (TBaseFormDirectedAdd* open : wizardScreens(employee().id))
        if (open->GetScreenID() == next.ScreenID) step = open;
    if (step) {
        step->setGeometry(geometry());
        g_wq.HideForm(this);
        return step->BringForward();
    }
    if (g_wq.NewWindow() < 0)
        return showError("Please close some of the open screens in order to\rcomplete Directed Add for this employee");
    step = steps().value(next.ScreenID)(employee());
    step->BeginWizard();
    step->setGeometry(geometry());
    if (step->Open()) g_wq.HideForm(this);
}

void TBaseFormDirectedAdd::finish() {
    const EmployeeRef who = employee();
    inform(QString("Directed add for %1 has been completed").arg(who.fullName()));
    CreateLinqoRegistrationCode(true, who.id);
    QString site;
    for (const TBaseFormDirectedAdd* step : wizardScreens(who.id))
        if (site.isEmpty()) site = step->PortalSite();
    OpenScreen({.screen = "WELCOMELETTER", .owner = who.id, .detail = site, .context = "EM"});
    closeAll();
    if (CanRequest<ShowAddedEmployee>()) Request(ShowAddedEmployee{who});
}

bool TBaseFormDirectedAdd::cancel() {
    const EmployeeRef& who = employee();
    if (who.id.isEmpty()) return confirm("Cancel Directed Add?");
    return confirm(QString("Cancel Directed Add?\r\rBy selecting 'Yes', all records for employee\r\r"
                           "     %1\rwill be deleted. ")
                       .arg(who.fullName())) &&
           !IsInUse(TQORContext::Employee, {who.id}) && DiscardNewEmployee(who);
}

void TBaseFormDirectedAdd::closeAll() {
    for (TBaseFormDirectedAdd* step : wizardScreens(employee().id)) {
        step->wizard_ = false;
        step->CloseWithoutSaving();
    }
}

bool TBaseFormDirectedAdd::FormCloseQuery() {
    if (!wizard_) return TBaseEmployeeForm::FormCloseQuery();
    if ((FWasNew || ChangesMade()) && !cancel()) return false; // what is stored stays
    wizard_ = false;                                           // this one is closing already
    closeAll();
    return true;
}

bool TBaseFormDirectedAdd::FormKeyDown(QKeyEvent& key) {
    if (!wizard_ || key.key() != Qt::Key_F9) return TBaseEmployeeForm::FormKeyDown(key);
    if (next_->isEnabled()) next();
    return true;
}
