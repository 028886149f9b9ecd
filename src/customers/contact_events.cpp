/*
 * Chooses the events a contact is invited to (CT04) and shows the contact's recent call dates
 * (CT05). CT04 has no fields of its own: two lists hold the selected and the available events, and
 * their write function stores the choice. CT05 only runs a procedure and shows its answer. Both
 * are opened with the contact as owner and do nothing without one.
 */
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "customers/answer_form.h"
#include "database/database.h"
#include "screens/forms/record_form.h"
#include "screens/forms/two_lists.h"
#include "screens/openers.h"

#include <QAction>
#include <QMenu>
#include <QPushButton>

namespace {

// The events to which a contact is invited.
class TfrmContEventDetail : public TBaseForm {
public:
    explicit TfrmContEventDetail(const QString& contactID)
        : TBaseForm("CT04", {"ContactEventDetail", "Contact_ID"}, contactID, contactID) {}

private:
    // The same procedure fills both lists; for contact C1 its parameters are 'C1', 1 for the
    // selected events and 'C1', 0 for the available ones.
    TwoLists events{*this,
                    {.procedure = "GRID_LIST_CONTACTEVENT",
                     .inside = "Selected Events",
                     .outside = "Available Events",
                     .key = "Event ID",
                     .ordered = false,
                     .one = "Event"},
                    [this](const QString&, bool takesPart) { return QuotedStr(PrimaryID()) + (takesPart ? ", 1" : ", 0"); },
                    write};

    // Rows of events that stay keep what else is known of them.
    static void write(const QString& contactID, const QStringList& events) {
        // SQL has no empty IN list, so without a chosen event a blank entry takes its place.
        const QString chosen = events.isEmpty() ? "''" : BuildSQLInList(events), contact = QuotedStr(contactID);
        // The DELETE must leave chosen rows alone and the INSERT must skip them. With E1 and E2
        // stored and E2 and E3 chosen, E1 goes, E2 keeps its Unit_Count and E3 is added with 1.
        db1.Execute(QString("DELETE FROM ContactEventDetail WHERE Contact_ID = %1 AND Event_ID NOT IN (%2) "
                            "INSERT INTO ContactEventDetail (Contact_ID, Event_ID, Unit_Count) "
                            "SELECT %1, Event_ID, 1 FROM ContactEventMaster WHERE Event_ID IN (%2) "
                            "AND Event_ID NOT IN (SELECT Event_ID FROM ContactEventDetail WHERE Contact_ID = %1)")
                        .arg(contact, chosen));
    }

    void MakeMenu() override {
        menu().addItem("Close", [this] { bExitClick(); });
        menu().addItem("Save", [this] { bSaveClick(); });
        menu().addItem("Options");
        menu().addItem("Refresh", [this] { bRefreshClick(); });
        // In the order of events.buttons(), as both are read with the same index.
        const char* captions[] = {"Select Event", "Select All Events", "Unselect Event", "Unselect All Events"};
        for (int i = 0; i < int(std::size(captions)); ++i) {
            QPushButton* button = events.buttons()[i];
            QAction* item = option(captions[i], [button] { button->click(); });
            // The buttons change with the lists, so their state is copied each time the menu
            // opens.
            connect(menu().OptionsMenu()->menu(), &QMenu::aboutToShow, item, [item, button] { item->setEnabled(button->isEnabled()); });
        }
    }

    bool ReadRecord() override { return true; } // the lists are all there is
    bool SaveRecord() override { return true; }
    bool ChangesMade() override { return events.Changed(); }
    void AfterLoad() override {
        setWindowTitle(FCaptionHeader + " - " + ContactName(PrimaryID()));
        events.Focus();
    }
};

// When somebody last spoke with a contact.
class TfrmContactRecentDates : public TAnswerForm {
public:
    explicit TfrmContactRecentDates(const QString& contactID) : TAnswerForm("CT05"), contactID_(contactID) {}

private:
    const QString contactID_;

    void FormShow() override {
        Ask("EXECUTE QORCT_RECENTCONTACTDATES " + QuotedStr(contactID_), "Most recent sales call reports for " + ContactName(contactID_));
    }
};

} // namespace

void RegisterContactEvents() {
    RegisterOpener("CT04", [](const Opening& opening) {
        if (!opening.owner.isEmpty()) ShowScreen<TfrmContEventDetail>(opening.owner, opening.owner);
    });
    RegisterOpener("CT05", [](const Opening& opening) {
        if (!opening.owner.isEmpty()) TfrmContactRecentDates(opening.owner).ShowModal();
    });
}
