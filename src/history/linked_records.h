#pragma once

#include "controls/widgets/context_browser.h"
#include "screens/history/record_links.h"

class QAction;
class TQORSmoothMenu;

// Shows the records that an entry is about. "Add Link" in the side menu adds an employee, a contact or an order.
class LinkedRecords : public TQORLabelContextBrowser {
public:
    LinkedRecords();

    void AddMenu(TQORSmoothMenu& menu, std::function<void()> onLink);
    void AllowLinking(bool may);
    void ShowLinks(const RecordLinks& links);
    RecordLinks Links() const; // with those that they bring: a contact has a division and a customer

private:
    void linkTo(TQORContext kind, const QString& key);
    void enableMenu();

    QAction* menu_ = nullptr;
    QAction *employee_ = nullptr, *contact_ = nullptr, *order_ = nullptr;
    bool mayLink_ = false;
    std::function<void()> onLink_;
};
