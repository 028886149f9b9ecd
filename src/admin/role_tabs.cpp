/*
 * Lets somebody choose the pages of a role and their order, and keeps them as rows of TABROLES.
 * The rows of the role are read and turned into list text, pages move between the two lists, and
 * saving replaces the role's rows with the left list in its present order. A flag for pending
 * changes steers the window: while it is set the role cannot be switched, and only then can the
 * changes be applied or cancelled. Pages that need an address or a record get their text from a
 * small dialog first.
 */
#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/sql.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_context.h"
#include "screens/records/seen_rows.h"
#include "screens/session/desk_roles.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGridLayout>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QRegularExpression>

namespace {

// Administrators do not get this role in the combo, while in the personal mode it is the only one.
const QString personal = "Personal";

// A page that shows a web address or one record. It stands in the list as "Big order:OM:O0000012".
struct OwnPage {
    // The mark tells the kind of a page and also separates its description from its key in the
    // list text.
    const char *available, *mark, *stored; // %1 is its description, %2 the address or the key
    const char *title, *description, *key, *one;
    TQORContext record = TQORContext::Link; // its kind
};
// The first column has to equal the entry in the list of available screens, because add() finds
// the page by it. A further kind also needs its letters in the pattern of shownPage(), or its
// stored rows would appear undecoded.
constexpr OwnPage ownPages[] = {
    {"Internet Site", ":I:", "\"IE\", \"%1\",\"%2\"", "Add Internet Site", "Internet Link Description", "Internet URL", "an Internet site"},
    {"Temp Order Master", ":OM:", "\"OM\", \"%1\",\"%2\",\"\",\"\"", "Add Temp Order", "Temp Order Description", "Order ID", "a Temp Order",
     TQORContext::Order},
    {"Career Order Master", ":OC:", "\"OC\",\"%1\",\"%2\",\"\"", "Add Career Order", "Career Order Description", "Order ID",
     "a Career Order", TQORContext::CareerOrder},
    {"Division Master", ":DV:", "\"DV\",\"%1\",\"%2\",\"\"", "Add Division", "Division Description", "Division ID", "a Division",
     TQORContext::Division},
};

// Gives null for an ordinary page, whose text holds none of the marks.
const OwnPage* ownPageOf(const QString& shown) {
    for (const OwnPage& page : ownPages)
        if (shown.contains(QLatin1String(page.mark))) return &page;
    return nullptr;
}

// Turns list text into what the table holds: "Big order:OM:O0000012" becomes "OM", "Big
// order","O0000012","","" with the quotes included. Text without a mark is stored as it is.
QString storedPage(const QString& shown) {
    const OwnPage* page = ownPageOf(shown);
    if (!page) return shown;
    const QString mark = QLatin1String(page->mark), text = QString(shown).remove(u'"'); // quotes end a stored part
    // Everything behind the first mark is the key, so an address may contain colons. Both values
    // go in with one arg() call, so a percent sign with a digit in the description is not taken
    // for a placeholder.
    return QString::fromLatin1(page->stored).arg(text.section(mark, 0, 0), text.section(mark, 1));
}

// The way back from storedPage(). The pattern is tied to the beginning only, so the empty parts
// that follow the third one are ignored, and a row that does not match is shown unchanged.
QString shownPage(const QString& stored) {
    static const QRegularExpression fields("^\"(IE|OM|OC|DV)\",\\s*\"([^\"]*)\",\\s*\"([^\"]*)\"");
    const QRegularExpressionMatch match = fields.match(stored);
    if (!match.hasMatch()) return stored;
    const QString kind = match.captured(1);
    // Only the Internet kind has a stored code that differs from its mark: "IE" is shown as ":I:",
    // while "OM" gives ":OM:".
    return match.captured(2) + u':' + (kind == "IE" ? "I" : kind) + u':' + match.captured(3);
}

// Asks for the description and the key of one page of its own kind; the entry of ownPages supplies
// all wording and the kind of record to check. It keeps a reference to that entry, which therefore
// has to outlive the dialog. The result is meant to be read after the dialog was accepted.
class TAddInternetSite : public TBaseOKCancelForm {
public:
    explicit TAddInternetSite(const OwnPage& page) : TBaseOKCancelForm("UT01"), page_(page) {
        setWindowTitle(QLatin1String(page.title));
        edDescription.SetLabel(QLatin1String(page.description));
        edKey.SetLabel(QLatin1String(page.key));
    }
    QString result() const { return edDescription.GetEditText() + QLatin1String(page_.mark) + edKey.GetEditText(); }

private:
    const OwnPage& page_;
    TQORxEdit& edDescription = field<TQORxEdit>("edDescription", "Description").length(100).notSaved().wide();
    TQORxEdit& edKey = field<TQORxEdit>("edKey", "Key").length(300).notSaved().wide().onEnterKey([this] { bSaveClick(); });

    void bSaveClick() override {
        static const QRegularExpression number("^\\d{1,7}$");
        const bool isRecord = page_.record != TQORContext::Link;
        // A bare number of one to seven digits is filled up with zeros to eight places, so "12"
        // becomes "00000012". Addresses and keys with letters stay as typed.
        if (isRecord && edKey.GetEditText().contains(number)) edKey.SetEditText(edKey.GetEditText().rightJustified(8, u'0'));
        const QString description = edDescription.GetEditText(), key = edKey.GetEditText(), one = QLatin1String(page_.one);
        if (description.isEmpty()) return edDescription.Reject(QString("Please enter %1 description").arg(one));
        // The article is cut off for the message: "a Temp Order" leads to "Please enter the Temp
        // Order ID", whereas a link uses its own label, "Internet URL".
        if (key.isEmpty())
            return edKey.Reject(QString("Please enter the %1").arg(isRecord ? one.section(u' ', 1) + " ID" : QLatin1String(page_.key)));
        // The list text is split at the first mark, and a colon in the description could form one
        // too early. The key comes last and needs no such rule.
        if (description.contains(u':')) return edDescription.Reject(one.section(u' ', 1) + " descriptions cannot contain colon characters");
        // This lookup comes last, so the database is asked only when both fields are filled in and
        // the description is usable.
        if (isRecord && !RecordExists(page_.record, key))
            return edKey.Reject(QString("The specified %1 was not found").arg(QLatin1String(page_.key)));
        TBaseOKCancelForm::bSaveClick();
    }
};

// Which pages the main window has for each role, and in which order. Users keep those of the personal one themselves.
class TfrmManageTabRoles : public TBaseOKCancelForm {
public:
    explicit TfrmManageTabRoles(bool personalOnly) : TBaseOKCancelForm("UT01"), personalOnly_(personalOnly) {
        setWindowTitle("Manage Role Tabs");
        addSaveItem("Apply");
        resize(760, 560);
    }

private:
    const bool personalOnly_;
    // While changes are pending the lists are not read again, since that would throw the changes
    // away.
    TQORCombo& cbRole = field<TQORCombo>("cbRole", "Role").notSaved().wide().onChange([this] {
        if (!changed_) read();
    });
    QWidget& lists = widget("lists", new QWidget);
    // Both lists start without a parent; the grid layout in FormCreate hands them to the widget
    // that holds them, which then owns them.
    QListWidget &selected = *new QListWidget, &available = *new QListWidget;
    QPushButton *add_ = nullptr, *remove_ = nullptr;
    QAction* cancel_ = nullptr;
    bool changed_ = false;
    SeenRows seen_;

    void FormCreate() override {
        // Cancelling simply reads the stored rows again, which also clears the mark for pending
        // changes.
        cancel_ = menu().insertAfter("Apply", "Cancel Changes", [this] { read(); });
        selected.setObjectName("selected");
        available.setObjectName("available");
        lists.setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        auto* buttons = new QVBoxLayout;
        buttons->addStretch();
        // Makes one button of the middle column; its name serves as object name, tooltip and
        // accessible name, as the button shows only an icon.
        const auto button = [&](const char* name, const char* icon, void (TfrmManageTabRoles::*click)()) {
            auto* one = new QPushButton(houseIcon(icon), {});
            one->setObjectName(QLatin1String(name));
            one->setToolTip(QLatin1String(name));
            one->setAccessibleName(QLatin1String(name));
            // Otherwise Enter in the dialog could press one of these buttons.
            one->setAutoDefault(false);
            one->setStyleSheet("min-width: 20px");
            connect(one, &QPushButton::clicked, this, handler([this, click] { (this->*click)(); }));
            buttons->addWidget(one);
            return one;
        };
        add_ = button("Add Screen", "left", &TfrmManageTabRoles::add);
        remove_ = button("Remove Screen", "right", &TfrmManageTabRoles::remove);
        button("Move Up", "sort_up", &TfrmManageTabRoles::moveUp);
        button("Move Down", "sort_down", &TfrmManageTabRoles::moveDown);
        buttons->addStretch();
        // A double click goes through the button, so it does nothing while the button is disabled.
        connect(&selected, &QListWidget::itemDoubleClicked, remove_, &QPushButton::click);
        connect(&available, &QListWidget::itemDoubleClicked, add_, &QPushButton::click);
        auto* places = new QGridLayout(&lists);
        places->setContentsMargins(0, 0, 0, 0);
        places->addWidget(new QLabel("Selected Screens"), 0, 0);
        places->addWidget(new QLabel("Available Screens"), 0, 2);
        places->addWidget(&selected, 1, 0);
        places->addLayout(buttons, 1, 1);
        places->addWidget(&available, 1, 2);
        // Sorting puts a page that comes back from the left list in its alphabetical place. The
        // left list stays unsorted, since its order is what gets stored.
        available.setSortingEnabled(true);
    }

    void FormShowing() override {
        QStringList roles = DeskRoleNames();
        roles.removeAll(personal);
        cbRole.SetItems(personalOnly_ ? QStringList{personal} : roles);
        cbRole.AllowClear = false;
        // A role has to be in the combo before read() runs, because the range of its rows is
        // derived from the combo's text.
        cbRole.Load(cbRole.Items().first());
        TBaseOKCancelForm::FormShowing();
        read();
    }

    // --- The role's rows

    const DeskRole& role() const {
        // The result is used without a check for the end, so the combo must hold a name from
        // deskRoles.
        return *std::find_if(std::begin(deskRoles), std::end(deskRoles),
                             [this](const DeskRole& one) { return cbRole.GetEditText() == QLatin1String(one.name); });
    }
    // A role is recognized by its range of sequence keys. All users share the range of the
    // personal role, so there the user's ID narrows it further.
    QString ownRows() const {
        const QString rows = QString("SequenceKey BETWEEN %1 AND %2").arg(role().from).arg(role().to);
        return personalOnly_ ? rows + " AND UserKey = " + QuotedStr(User.ID) : rows;
    }

    // Fills both lists from the database and drops whatever was pending. It serves for opening,
    // for switching the role and for cancelling.
    void read() {
        // Uses the same condition as the query below, so that seen_ covers exactly the rows that
        // save() replaces.
        seen_.Read("TABROLES", "LineData", ownRows() + " ORDER BY SequenceKey");
        cbRole.ClearChange(); // Esc closes the window instead of bringing back another one
        selected.clear();
        available.clear();
        available.addItems({"Advanced Schedule",
                            "Background Tab",
                            "Calendar",
                            "Contact Lookup",
                            "Customer Lookup",
                            "Data Frenzy Progress",
                            "Division Lookup",
                            "Employee Lookup",
                            "External Programs",
                            "Hot List",
                            "Internet Site",
                            "Order Lookup",
                            "Payroll and Accounting",
                            "Performance Snapshot",
                            "Quick Lookup",
                            "Reporter",
                            "Sanctra",
                            "Task List",
                            "Vendor Lookup",
                            "ZentraSEARCH",
                            "ZentraSOURCE"});
        // Pages for single records are offered only for the personal role.
        if (personalOnly_) available.addItems({"Temp Order Master", "Career Order Master", "Division Master"});
        for (const QString& row :
             db1.Query(QString("SELECT LineData FROM TABROLES WHERE %1 ORDER BY SequenceKey").arg(ownRows())).texts()) {
            selected.addItem(shownPage(row));
            // A page already chosen is taken from the right list, whatever its letter case.
            // Entries such as "Internet Site" remain, because a chosen site carries its
            // description and mark and so does not match.
            for (QListWidgetItem* item : available.findItems(shownPage(row), Qt::MatchFixedString)) delete item;
        }
        selected.setCurrentRow(0);
        available.setCurrentRow(0);
        // Comes after both lists are filled, as their counts decide which buttons can be used.
        mark(false);
    }

    // Removes the role's rows and writes the left list anew inside one Replace call. If that
    // reports false, the changes remain pending, and FormCloseQuery() keeps the window open.
    bool save() {
        const WaitCursor wait;
        const bool isStored = seen_.Replace([this] {
            db1.Execute(personalOnly_ ? "EXECUTE FORGET_OWN_TABS" : QString("DELETE FROM TABROLES WHERE ") + ownRows());
            // The order of the list becomes the order of the keys: with a range from 100, three
            // pages get 100, 101 and 102. The page text is filled in after the number, so percent
            // signs in an address are left alone.
            for (int i = 0; i < selected.count(); ++i)
                db1.Execute(
                    QString(personalOnly_ ? "EXECUTE KEEP_OWN_TAB %1, %2" : "INSERT INTO TABROLES (SequenceKey, LineData) VALUES (%1, %2)")
                        .arg(role().from + i)
                        .arg(QuotedStr(storedPage(selected.item(i)->text()))));
        });
        if (isStored) mark(false);
        return isStored;
    }

    void bSaveClick() override { save(); } // "Apply" stays open

    // The one place that sets changed_, so that the combo, the menu and the buttons follow it.
    // Whatever alters the lists has to call it afterwards.
    void mark(bool changed) {
        changed_ = changed;
        cbRole.SetEn(!changed && !personalOnly_);
        menu().SaveMenu()->setEnabled(changed);
        cancel_->setEnabled(changed);
        add_->setEnabled(available.count() > 0);
        remove_->setEnabled(selected.count() > 0);
    }

    // --- Moving

    void add() {
        QListWidgetItem* item = available.currentItem();
        if (!item) return;
        QString page = item->text();
        const OwnPage* own = std::find_if(std::begin(ownPages), std::end(ownPages),
                                          [&page](const OwnPage& one) { return page == QLatin1String(one.available); });
        if (own != std::end(ownPages)) {
            TAddInternetSite form(*own);
            // Nothing has been altered up to here, so cancelling the dialog leaves both lists as
            // they were.
            if (form.ShowModal() != QDialog::Accepted) return;
            page = form.result();
        } else {
            // Deleting an item also takes it out of its list; its text was copied before.
            delete item;
        }
        selected.addItem(page);
        selected.setCurrentRow(selected.count() - 1);
        mark(true);
        // With the focus back on the right, further pages can be added in a row.
        available.setFocus();
    }

    void remove() {
        QListWidgetItem* item = selected.currentItem();
        if (!item) return;
        // Pages with a mark are not handed back, because the entry they were made from never left
        // the right list.
        if (!ownPageOf(item->text())) available.addItem(item->text());
        delete item;
        mark(true);
    }

    void moveUp() { moveBy(-1); }
    void moveDown() { moveBy(1); }
    // The target is counted after the item was taken out: in a list of four, moving row 2 down
    // takes it out and inserts it at 3, the new end. Moves beyond either end are ignored and do
    // not count as a change.
    void moveBy(int rows) {
        const int row = selected.currentRow(), to = row + rows;
        if (row < 0 || to < 0 || to >= selected.count()) return;
        selected.insertItem(to, selected.takeItem(row));
        selected.setCurrentRow(to);
        mark(true);
    }

    bool FormCloseQuery() override {
        if (!changed_) return true;
        const SaveAnswer answer = Message5185();
        // Yes closes the window only if storing succeeded, No closes it without storing, and any
        // other answer keeps it open.
        return answer == SaveAnswer::Yes ? save() : answer == SaveAnswer::No;
    }
};

} // namespace

void RegisterRoleTabs() { // the detail PERSONAL: the user's own pages
    RegisterOpener("ROLETABS", [](const Opening& opening) { TfrmManageTabRoles(opening.detail == "PERSONAL").ShowModal(); });
}
