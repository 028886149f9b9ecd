/*
 * Builds a row of buttons that open web pages about a customer or contact. Each button is made by
 * add() if its service is set up, and the row stays hidden until the first one exists. The texts
 * for an address come from functions called on the click, so they reflect the form at that moment.
 */
#include "customers/outside_links.h"

#include "controls/fields/link_edit.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/outside_services.h"

#include <QHBoxLayout>
#include <QPushButton>
#include <QUrl>

OutsideLinks::OutsideLinks(QWidget* parent) : QWidget(parent), row_(new QHBoxLayout(this)) {
    row_->setContentsMargins({});
    row_->setAlignment(Qt::AlignLeft);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    hide(); // until there is something to open
}

// The object name is the caption without its blanks. The button is returned so that TimeSheets()
// can keep hold of it.
QPushButton& OutsideLinks::add(const char* caption, std::function<void()> open) {
    auto* button = new QPushButton(caption);
    button->setObjectName(QString(caption).remove(' '));
    button->setAutoDefault(false);
    connect(button, &QPushButton::clicked, this, handler(std::move(open)));
    row_->addWidget(button);
    show();
    return *button;
}

void OutsideLinks::search(const char* caption, const char* what, const Text& words) {
    const QString network = db1.ConfigAtLogin(Key::CompanySearchURL.key);
    if (network.isEmpty()) return;
    // The address is copied now, the words are fetched on the click. They are percent-encoded
    // because a name like "A & B" would otherwise end the keyword at the ampersand; it goes out as
    // "A%20%26%20B".
    add(caption, [address = network + "/search/results/" + what + "/?keywords=", words] {
        openWebAddress(address + QUrl::toPercentEncoding(words()));
    });
}

void OutsideLinks::TimeSheets(const Text& customer) {
    if (!EnableTempBuddyMenu()) return;
    timeSheets_ =
        &add("View in TempBuddy", [customer] { openWebAddress(TempBuddy.serviceAddress + "/web/rec/displayClient/" + customer() + '/'); });
}

void OutsideLinks::ShowTimeSheets(bool isKnownThere) {
    // The pointer stays null if TimeSheets() added no button, and then there is nothing to switch.
    if (timeSheets_) timeSheets_->setEnabled(isKnownThere);
}

QString TempBuddyCustomerOf(const QString& divisionID) {
    return db1.ExecuteCommand("EXEC EP_GET_DIVISION 'TEMPBUDDYID', " + QuotedStr(divisionID));
}
