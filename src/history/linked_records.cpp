/*
 * Keeps the keys of the linked records in the browser that it derives from; Links() just reads
 * them back from there. Links come in bulk through ShowLinks or singly through linkTo, which the
 * menu items feed. linkTo and AllowLinking bring the menu up to date but ShowLinks doesn't, so
 * AllowLinking belongs after it.
 */
#include "history/linked_records.h"

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "screens/lists/record_picks.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"

#include <QAction>

using enum TQORContext;

LinkedRecords::LinkedRecords() : TQORLabelContextBrowser(nullptr, false) {
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
    setMinimumHeight(120); // looking at another record moves nothing
    connect(this, &TQORLabelContextBrowser::jumpToContext, this,
            [](TQORContext kind, const QString& key) { runHandler([&] { OpenMaster(kind, key); }); });
}

void LinkedRecords::AddMenu(TQORSmoothMenu& menu, std::function<void()> onLink) {
    onLink_ = std::move(onLink);
    menu.addGap();
    menu_ = menu.addItem("Add Link");
    const auto link = [this](TQORContext kind, const std::optional<Picked>& picked) {
        if (picked) linkTo(kind, picked->id);
    };
    // The helper is captured by copy: it is a local of AddMenu, and the item calls it after
    // AddMenu has returned.
    employee_ = menu.addSubItem(menu_, "Link to Employee", [link] { link(Employee, PickRecord({.screen = "EM02"})); });
    contact_ = menu.addSubItem(menu_, "Link to Contact", [link] { link(Contact, LoadContactLookup()); });
    order_ = menu.addSubItem(menu_, "Link to Order",
                             [this] { OpenScreen({.screen = "OM02", .added = [this](const QString& order) { linkTo(Order, order); }}); });
}

void LinkedRecords::AllowLinking(bool may) {
    mayLink_ = may;
    enableMenu();
}

void LinkedRecords::enableMenu() {
    // AllowLinking may come before AddMenu: then only mayLink_ is kept, as there are no actions to
    // touch yet.
    if (!menu_) return;
    // One link of each kind: once an employee's key is there, his item goes off, and with all
    // three off so does their parent.
    employee_->setEnabled(GetKey(Employee).isEmpty());
    contact_->setEnabled(GetKey(Contact).isEmpty());
    order_->setEnabled(GetKey(Order).isEmpty() && CanOpen("OM02"));
    menu_->setEnabled(mayLink_ && (employee_->isEnabled() || contact_->isEnabled() || order_->isEnabled()));
}

void LinkedRecords::ShowLinks(const RecordLinks& links) {
    // Empty keys are written too, so that no link of the entry shown before stays behind.
    for (const TQORContext kind : RecordLinks::kinds) SetKey(kind, links[kind]);
    DBPopulate();
    SetContextSelected(links.Closest());
}

RecordLinks LinkedRecords::Links() const {
    RecordLinks links;
    for (const TQORContext kind : RecordLinks::kinds) links[kind] = GetKey(kind);
    return links;
}

void LinkedRecords::linkTo(TQORContext kind, const QString& key) {
    if (key.isEmpty()) return;
    SetKey(kind, key);
    DBPopulate();
    SetContextSelected(kind);
    enableMenu();
    onLink_();
}
