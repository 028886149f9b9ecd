#include "employees/lookup.h"

#include "controls/grid.h"
#include "controls/side_menu.h"
#include "core/handler.h"
#include "core/sql.h"
#include "employees/master.h"
#include "screens/list_form.h"
#include "screens/openers.h"
#include "screens/record_actions.h"
#include "screens/settings.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QBoxLayout>
#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPushButton>
#include <QScopedValueRollback>

namespace {

class TfrmEmpLookUp : public TBaseViewGridForm {
public:
    explicit TfrmEmpLookUp(bool pick = false) : TBaseViewGridForm("EM02"), pick_(pick) {}

    const std::optional<EmployeeRef>& picked() const { return picked_; }
    void RefreshFor(bool always, const QString& id, const QString& firstName, const QString& lastName);

protected:
    void FormCreate() override;
    void FormShow() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void EnableDisable() override;
    void mnuSelectClick() override;
    void mnuNewClick() override { OpenScreen({.screen = QStringLiteral("EM25")}); }
    void mnuRefreshClick() override { DoSearch(false); }

private:
    void DoSearch(bool ask);
    void fillRowMenu(QMenu& menu);
    void tickAll(const char* column, bool on);
    void copyAddresses(bool ticked);
    void sendToTicked(const char* tick, const char* address, const char* screen);

    QLineEdit& pdeEmpCriteria = *new QLineEdit;
    bool pick_, searching_ = false;
    std::optional<EmployeeRef> picked_;
};

void TfrmEmpLookUp::FormCreate() {
    auto& bar = widget("pnlTop", new QWidget);
    auto* row = new QHBoxLayout(&bar);
    row->setContentsMargins(0, 0, 0, 0);
    auto* caption = new QLabel(QStringLiteral("S&earch"));
    caption->setBuddy(&pdeEmpCriteria);
    pdeEmpCriteria.setObjectName(QStringLiteral("pdeEmpCriteria"));
    pdeEmpCriteria.setMaximumWidth(280);
    auto* button = new QPushButton(QStringLiteral("&Search"));
    connect(button, &QPushButton::clicked, this, handler([this] { DoSearch(true); }));
    row->addWidget(caption);
    row->addWidget(&pdeEmpCriteria, 1);
    row->addWidget(button);
    row->addStretch(1);

    TBaseViewGridForm::FormCreate();
    viewGridSQL().SetQORSQLProcedure(QStringLiteral("GRID_LOOKUP_EMPLOYEE"));
    if (pick_) return;
    viewGridSQL().SetRowMenu([this](QMenu& menu) { fillRowMenu(menu); });
    AddRecordActions(
        menu(), TQORContext::Employee, [this] { return RowKey(); }, [this] { ActionDone(false); });
    menu().OptionsMenu()->setVisible(true);
    QAction* add = menu().addItem(QStringLiteral("Add"));
    menu().addSubItem(add, QStringLiteral("Add"), [this] { mnuNewClick(); })->setEnabled(CanOpen(QStringLiteral("EM25")));
    menu().addSubItem(add, QStringLiteral("Add - Directed"), [] { LoadDirectedAdd(); });
    menu()
        .addSubItem(add, QStringLiteral("Add - Résumé Import"), [] { OpenScreen({.screen = QStringLiteral("RESUMEIMPORT")}); })
        ->setEnabled(CanOpen(QStringLiteral("RESUMEIMPORT")));
    menu().addItem(QStringLiteral("EMail Selected"), [this] { sendToTicked("Email ?", "Email Address", "EMAIL"); });
    menu().addItem(QStringLiteral("SMS Selected"), [this] { sendToTicked("SMS ?", "SMS Address", "SMS"); });
    KeepListOpenBox();
}

void TfrmEmpLookUp::FormShow() {
    TBaseViewGridForm::FormShow();
    pdeEmpCriteria.setFocus();
}

void TfrmEmpLookUp::DoSearch(bool ask) {
    if (searching_) return;
    const QString text = pdeEmpCriteria.text().trimmed();
    if (ask && text.isEmpty() && Settings.warnBeforeAllRows && !confirm(QStringLiteral("No search criteria has been entered.\rDisplay all rows?"))) return;
    const QScopedValueRollback searching(searching_, true);
    WaitCursor wait;
    viewGridSQL().SetQORSQLParameters(NULLorQuotedStr(text));
    viewGridSQL().RefreshSQL();
    ShowCount(QStringLiteral("employee matched your search"), QStringLiteral("employees matched your search"));
    pdeEmpCriteria.setFocus();
}

void TfrmEmpLookUp::RefreshFor(bool always, const QString& id, const QString& firstName, const QString& lastName) {
    if (pdeEmpCriteria.text().trimmed().isEmpty() && !lastName.isEmpty())
        pdeEmpCriteria.setText((lastName.left(2) + QStringLiteral(", ") + firstName).trimmed());
    if (always || !pdeEmpCriteria.text().trimmed().isEmpty()) DoSearch(false);
    if (!id.isEmpty()) viewGridSQL().SelectRow({QStringLiteral("Employee Key")}, {id});
}

void TfrmEmpLookUp::EnableDisable() {
    TBaseViewGridForm::EnableDisable();
    const bool rows = viewGridSQL().GetRowCount() > 0;
    for (const auto& [caption, screen] : {std::pair{"EMail Selected", "EMAIL"}, std::pair{"SMS Selected", "SMS"}})
        if (QAction* item = menu().MenuItemByCaption(QLatin1String(caption))) item->setEnabled(rows && CanOpen(QLatin1String(screen)));
    if (QAction* directed = menu().SubItemByCaption(QStringLiteral("Add"), QStringLiteral("Add - Directed")))
        directed->setEnabled(QORSecurityManager.GetObjSecurity(QStringLiteral("EM01-DIRECTEDADD")) == TQORSecurityType::ReadWriteChangeDelete);
}

void TfrmEmpLookUp::mnuSelectClick() {
    if (viewGridSQL().GetRowCount() == 0 || Security() >= TQORSecurityType::NoAccess) return;
    if (!pick_) {
        LoadEmployeeMasterForm(RowKey());
        return ActionDone();
    }
    const QString name = viewGridSQL().CellText(QStringLiteral("Name"));
    picked_ = EmployeeRef{RowKey(), name.section(QStringLiteral(", "), 1), name.section(QStringLiteral(", "), 0, 0)};
    setResult(Accepted);
    close();
}

void TfrmEmpLookUp::fillRowMenu(QMenu& menu) {
    AddRecordActions(
        menu, TQORContext::Employee, [this] { return RowKey(); }, [this] { ActionDone(false); });
    const auto add = [&menu](const char* caption, std::function<void()> onClick) {
        menu.addAction(QString::fromLatin1(caption), &menu, handler(std::move(onClick)));
    };
    menu.addSeparator();
    add("Copy Email Address To Clipboard", [this] { copyAddresses(false); });
    add("Copy All Selected Email Address To Clipboard", [this] { copyAddresses(true); });
    menu.addSeparator();
    add("Select All for Email", [this] { tickAll("Email ?", true); });
    add("Unselect All for Email", [this] { tickAll("Email ?", false); });
    add("Select All for SMS", [this] { tickAll("SMS ?", true); });
    add("Unselect All for SMS", [this] { tickAll("SMS ?", false); });
}

void TfrmEmpLookUp::tickAll(const char* column, bool on) { viewGridSQL().SetCheckbox(QString::fromLatin1(column), on); }

void TfrmEmpLookUp::copyAddresses(bool ticked) {
    const QString column = QStringLiteral("Email Address");
    QStringList addresses = ticked ? viewGridSQL().CheckedValues(column) : QStringList{viewGridSQL().CellText(column)};
    addresses.removeAll(QString());
    QGuiApplication::clipboard()->setText(addresses.join(u';'));
}

void TfrmEmpLookUp::sendToTicked(const char* tick, const char* address, const char* screen) {
    const QStringList ids = viewGridSQL().CheckedValues(QStringLiteral("Employee ID"), QString::fromLatin1(tick));
    if (ids.isEmpty()) return inform(QStringLiteral("No employees have been selected"));
    const QStringList addresses = viewGridSQL().CheckedValues(QString::fromLatin1(address), QString::fromLatin1(tick));
    OpenScreen({.screen = QLatin1String(screen), .record = ids.join(u';'), .detail = addresses.join(u';'), .context = QStringLiteral("EM")});
}

bool TfrmEmpLookUp::FormKeyDown(QKeyEvent& key) {
    if ((key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter) && pdeEmpCriteria.hasFocus()) {
        DoSearch(true);
        return true;
    }
    return TBaseViewGridForm::FormKeyDown(key);
}

} // namespace

void LoadEmployeeLookup() { ShowScreen<TfrmEmpLookUp>({}); }

std::optional<EmployeeRef> LookupEmployee() {
    if (g_wq.NewWindow() < 0) return {};
    TfrmEmpLookUp lookup(true);
    lookup.ShowModal();
    return lookup.picked();
}

void RefreshEmployeeLookup(bool always, const QString& employeeID, const QString& firstName, const QString& lastName) {
    if (auto* lookup = g_wq.FindForm<TfrmEmpLookUp>({})) lookup->RefreshFor(always, employeeID, firstName, lastName);
}
