/*
 * Searches employees, customers, divisions, contacts, orders and assignments from one box and
 * lists what is found in one grid. The text goes to the procedure GRID_LOOKUP_ALL, and row() then
 * tells from the filled key column what kind of record a row is. The menu, the offered actions and
 * the opening of a record all depend on that answer. The text of the last search is kept in
 * found_, which decides whether Enter searches again or opens the row.
 */
#include "core/afterwards.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/record_facts.h"
#include "employees/row_actions.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_context.h"
#include "screens/wait_cursor.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPushButton>
#include <QShortcut>
#include <QToolTip>

namespace {

// The opener is registered and the window shown under this key, and Key() returns it too, so the
// three must agree.
const QString lookupKey = "QUICKLOOKUP";

// None of these signs is interpreted in this form: the text goes to the procedure as typed, only
// trimmed. A change to the list here changes the help and not the search.
constexpr const char* tips = R"( Search employee, customer, division, contact, and order records.
 The default search is by name.
 You may also start your search with the following characters:

  ~             User-defined fields on the employee or contact master
  &             Order job descriptions and position titles
  #             Phone numbers or partial phone numbers
  0 to 9        Social Security numbers
  $             Skill codes
  ^             Credential codes
  @             Email addresses
  /             Specific record key
  !             Hot List
  )&            Assignments with the search text in the order's job title or job description
  )N            Assignments with the search text in the name of the order's contact
  )#            Assignments with the search text in a PO number or invoice field 1, 2, or 3
  )&&           Orders with the search text in a PO number or invoice field 1, 2, or 3

  )Smm/dd/yyyy  Assignments with this start date
  )Emm/dd/yyyy  Assignments with this estimated end date
  )Fmm/dd/yyyy  Assignments with this end actual date

  )A            Show all active assignments
  )V            Show all vendor assignments
  )B            Show all soft booked assignments)";

bool showTips = true; // until the program ends

// One box that searches all kinds of records; each row offers what its own kind does.
class TfrmQuickLookup : public TBaseViewGridForm {
public:
    TfrmQuickLookup() : TBaseViewGridForm("UT01") { setWindowTitle("Quick Lookup"); }
    QString Key() const override { return lookupKey; }

private:
    QComboBox* pdcbSearch = nullptr;          // with what was searched for before
    // Trimmed, and empty as long as nothing has been searched for; enterPressed() and
    // changeEvent() rely on both.
    QString found_;                           // what the rows were searched by
    TQORContext offered_ = TQORContext::Link; // whose actions are offered

    void FormCreating() override {
        searchPanel();
        TBaseViewGridForm::FormCreating();
        viewGridSQL().SetQORSQLProcedure("GRID_LOOKUP_ALL");
        SetRowActions([this](QMenu& menu) { fillRowMenu(menu); });
        // The kind of the current row can change by a click as well as by a new result, so both
        // lead here.
        for (const auto chosen : {&TQORGridSQL::clicked, &TQORGridSQL::sqlDone})
            connect(&viewGridSQL(), chosen, this, [this] {
                // The exchange stores the new kind and hands back the old one. Going from one
                // employee to another renews nothing; going from an employee to a customer does.
                if (const TQORContext before = std::exchange(offered_, row().kind); before != offered_) RenewRowActions();
            });
        ShowChangesOf("EmployeeMaster CustomerMaster DivisionMaster ContactMaster OrderMaster OrderAssignment");
    }

    void searchPanel() {
        auto& panel = widget("pnlTop", new QWidget);
        auto* row = new QHBoxLayout(&panel);
        row->setContentsMargins(0, 0, 0, 0);
        pdcbSearch = new QComboBox;
        pdcbSearch->setObjectName("pdcbSearch");
        pdcbSearch->setEditable(true);
        // The box must not add entries by itself, since remember() keeps their order and number.
        pdcbSearch->setInsertPolicy(QComboBox::NoInsert);
        pdcbSearch->setCompleter(nullptr); // "~" is a search as well as "~badge"
        pdcbSearch->setMinimumWidth(280);
        pdcbSearch->setToolTipDuration(120000);
        // This signal comes only from the user's choice, so setCurrentIndex() in remember() does
        // not start another search.
        connect(pdcbSearch, &QComboBox::activated, this, handler([this] { search(); }));
        StepRowsFrom(*pdcbSearch);                                  // Alt+Down opens what was searched for
        for (const Qt::Key enter : {Qt::Key_Return, Qt::Key_Enter}) // before the box takes it for a choice
            connect(new QShortcut(enter, pdcbSearch, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated, this,
                    handler([this] { enterPressed(); }));
        auto* caption = new QLabel("S&earch");
        caption->setBuddy(pdcbSearch);
        auto* button = new QPushButton("&Search");
        connect(button, &QPushButton::clicked, this, handler([this] { search(); }));
        auto* tipsBox = new QCheckBox("Show Search &Tips Window");
        tipsBox->setObjectName("pdckShowSearchTipsWindow");
        tipsBox->setChecked(showTips);
        // The tip's text must be set before it is shown. When switched off the text is empty, and
        // showing an empty tip hides the one on the screen.
        connect(tipsBox, &QCheckBox::toggled, this, [this](bool on) {
            showTips = on;
            offerTips();
            pdcbSearch->setFocus();
            showOfferedTips();
        });
        row->addWidget(caption);
        row->addWidget(pdcbSearch);
        row->addWidget(button);
        row->addSpacing(18);
        row->addWidget(tipsBox);
        row->addStretch(1);
        offerTips();
    }

    void offerTips() { pdcbSearch->setToolTip(showTips ? QString::fromLatin1(tips) : QString()); }
    void showOfferedTips() const {
        QToolTip::showText(pdcbSearch->mapToGlobal(QPoint(0, pdcbSearch->height())), pdcbSearch->toolTip(), pdcbSearch, {}, 120000);
    }

    // With nothing typed yet, this clears the grid and shows the prompt.
    void FormShow() override { search(); }

    // Shows the tips when a window of its own becomes active, but only until the first search, so
    // that they do not come back over the results.
    void changeEvent(QEvent* event) override {
        TBaseViewGridForm::changeEvent(event);
        if (event->type() == QEvent::ActivationChange && isActiveWindow() && !IsDocked() && found_.isEmpty())
            afterwards(this, [this] { showOfferedTips(); }); // the activation itself hides them
    }

    // An empty text never reaches the database; it clears the grid instead. Setting found_ in
    // either case keeps it in step with what the rows show.
    void search() {
        const QString text = found_ = pdcbSearch->currentText().trimmed();
        if (text.isEmpty()) {
            viewGridSQL().Clear();
            viewGridSQL().SetEmptyText("Type what you are looking for, then press Enter");
            SecurityChanged();
        } else {
            const WaitCursor wait;
            QToolTip::hideText(); // it may cover what is found
            remember(text);
            // Quoting makes the text a single SQL string, even with an apostrophe as in "O'Neil".
            viewGridSQL().RefreshSQL(QuotedStr(text));
            ShowCount("entry matches your search criteria", "entries match your search criteria");
        }
        pdcbSearch->setFocus();
        pdcbSearch->lineEdit()->selectAll(); // the next name takes its place
    }

    // Puts the text at the top of the list. The match ignores case, so "lee" replaces an earlier
    // "Lee" instead of standing beside it. Removing an entry can change what the box shows, so the
    // new one is made current afterwards. At most one entry is added each time, so dropping index
    // 20, the twenty-first, keeps the list at twenty; with fewer there is nothing to drop.
    void remember(const QString& text) {
        if (const int before = pdcbSearch->findText(text, Qt::MatchFixedString); before >= 0) pdcbSearch->removeItem(before);
        pdcbSearch->insertItem(0, text);
        pdcbSearch->setCurrentIndex(0);
        pdcbSearch->removeItem(20);
    }

    void mnuRefreshClick() override { search(); }

    void enterPressed() {
        // After a search for "Lee", Enter opens the current row; once the box says "Leeds", Enter
        // searches again.
        if (viewGridSQL().GetRow() > 0 && pdcbSearch->currentText().trimmed() == found_)
            mnuSelectClick(); // it has been found already
        else
            search();
    }

    // Only the key of the row's own kind is filled.
    struct Row {
        // Link with an empty key stands for no usable row, and mnuSelectClick() then opens
        // nothing.
        TQORContext kind = TQORContext::Link;
        QString key;
    };
    Row row() const {
        using enum TQORContext;
        constexpr std::pair<TQORContext, const char*> kinds[] = {{Assignment, "Assignment ID"}, {Order, "Order ID"},
                                                                 {Contact, "Contact ID"},       {Division, "Division ID"},
                                                                 {Customer, "Customer ID"},     {Employee, "Employee ID"}};
        // The first filled column decides. An order's "X1234" becomes "1234", while the other keys
        // are taken whole.
        for (const auto& [kind, column] : kinds) {
            const QString key = viewGridSQL().CellText(QLatin1String(column));
            if (!key.isEmpty()) return {kind, kind == Order ? key.mid(1) : key}; // the type of the order stands in front
        }
        return {};
    }

    void fillRowMenu(QMenu& menu) {
        const Row current = row();
        // The key is asked for when an action runs, not when the menu is filled. Actions are
        // renewed only when the kind of row changes, so a stored key could still be that of an
        // earlier row of the same kind.
        const auto key = [this] { return row().key; };
        AddRecordActions(menu, current.kind, key);
        if (current.kind == TQORContext::Employee)
            GreyEmployeeActions(menu, viewGridSQL().CellText("Employee Status"), EmployeeHasPayrollHistory(current.key));
        const bool isBilled = current.kind == TQORContext::Customer || current.kind == TQORContext::Division;
        // Billing data is looked up by customer, so a division's key is first turned into that of
        // its customer. CanOpen() stands in front to spare the queries when the user may not open
        // the screen anyway.
        if (isBilled && CanOpen("CM08") && !AnyBillingDataForCust(RelatedKey(current.kind, current.key, TQORContext::Customer)))
            GreyAction(menu, "billing profile summary");
        // What follows is for contacts only; entries for other kinds belong above this line.
        if (current.kind != TQORContext::Contact) return;
        menu.addAction("Travel Directions", &menu, handler([key] { OpenScreen({.screen = "ROUTEMAP", .owner = key(), .context = "CT"}); }))
            ->setEnabled(CanOpen("ROUTEMAP"));
    }

    void mnuSelectClick() override {
        if (const Row current = row(); !current.key.isEmpty()) OpenMaster(current.kind, current.key);
    }
};

} // namespace

// Whatever the opening carries is ignored: the window starts with an empty box.
void RegisterQuickLookup() {
    RegisterOpener(lookupKey, [](const Opening&) { ShowScreen<TfrmQuickLookup>(lookupKey); });
}
