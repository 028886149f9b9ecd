/*
 * Shows the history of one record in a grid, with the details of the clicked entry below, and can
 * hand a chosen resume to whoever opened it. A stored procedure chosen by context fills the grid
 * through doHistorySearch, which the filter, the file menu and a refresh also use; a click runs a
 * second query for the text. Entries about pay are guarded twice, by hidePay in the grid and by
 * the condition in detailsOf, and the two have to stay in step. LoadHistoryView decides whether
 * this form opens at all and under which key.
 */
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "history/audit_trail.h"
#include "history/choice_row.h"
#include "history/record_titles.h"
#include "screens/forms/list_form.h"
#include "screens/history/entry_file_menu.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/session/user.h"

#include <QMenu>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QSplitter>
#include <QTableView>

namespace {

// To whom the entry was sent by e-mail.
QString recipients(const ResultSet& entry, const QString& historyID) {
    // The first three names come from the row already read. The contacts below need a query each,
    // run only when their flag is "1". Two names read as "A / B".
    QString names;
    const auto add = [&names](const QString& name) { names += (names.isEmpty() ? QString() : " / ") + name; };
    const auto sent = [&entry](QStringView flag) { return entry.value(0, flag) == QString("1"); };
    if (sent(u"IsSMTPEmployee")) add(entry.value(0, u"Employee_Name"));
    if (sent(u"IsSMTPCustomer")) add(entry.value(0, u"Customer_Name"));
    if (sent(u"IsSMTPDivision")) add(entry.value(0, u"Division_Name"));

    // The contact column goes into the SQL unquoted, so it has to come from this fixed table.
    static constexpr struct {
        QStringView flag;
        const char* contact;
    } contacts[] = {{u"IsSMTPContact", "H.Contact_ID"},
                    {u"IsSMTPOrderTaken", "OM.TakenContactKey"},
                    {u"IsSMTPOrderStart", "OM.StartContactKey"},
                    {u"IsSMTPOrderSupervisor", "OM.SupervisorContactKey"}};
    for (const auto& [flag, contact] : contacts) {
        if (!sent(flag)) continue;
        // OrderMaster is joined with LEFT so that an entry without an order still finds its own
        // contact, H.Contact_ID. The other three columns come from the order.
        const QString name =
            db1.ExecuteCommand(QString("SELECT RTRIM(CT.First_Name) + ' ' + RTRIM(CT.Last_Name) FROM History H "
                                       "LEFT JOIN OrderMaster OM ON OM.Order_ID = H.Order_ID JOIN ContactMaster CT ON CT.Contact_ID = %1 "
                                       "WHERE H.History_ID = %2")
                                   .arg(QLatin1String(contact), QuotedStr(historyID)));
        if (!name.isEmpty() && !names.contains(name)) add(name); // one person may have several parts in an order
    }
    return names;
}

// All that is known of one history entry, line by line. Empty when there is no such entry, or when it is about
// somebody's pay and the user may not see that.
QString detailsOf(const QString& historyID) {
    // The joins are LEFT, so an entry without an assignment or with an unknown code still gives
    // its row. The pay condition stands in the query itself: a user without the right gets an
    // empty result, just as for a deleted entry, and showDetails has to tell the two apart.
    const ResultSet entry = db1.Query(
        QString(
            "SELECT HS.InternetSMTPSubject, HS.Comment, HS.Actual_DateTime, HS.Actual_User, HS.Agenda_DateTime, HS.Agenda_User, "
            "HS.Event, HS.Event_Additional, HS.Employee_Name, HS.Customer_Name, HS.Division_Name, HS.Contact_Name, HS.SMTPOther, "
            "HS.Order_ID, HS.Assignment_ID, HS.IsSMTPEmployee, HS.IsSMTPCustomer, HS.IsSMTPDivision, HS.IsSMTPContact, "
            "HS.IsSMTPOrderTaken, HS.IsSMTPOrderStart, HS.IsSMTPOrderSupervisor, EVENT.Description AS EventDescription, CLASS.Description "
            "AS ClassDescription, OA.Start_DateTime "
            "FROM History HS LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = HS.Event "
            "LEFT JOIN IO_ContactCallClass CLASS ON CLASS.Code = HS.SalesClassification "
            "LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = HS.Assignment_ID WHERE HS.History_ID = %1%2")
            .arg(QuotedStr(historyID), User.IsPayrollEdit ? QString() : " AND HS.IsPayrollRelated <> 1"));
    if (entry.isEmpty()) return {};
    const auto value = [&entry](QStringView column) { return entry.value(0, column); };

    // One tab parts label and value, and the tab stop of Memo1 lines the values up. The calendar
    // part is added only when there is an agenda date.
    QString when = QString("Actual\t") + value(u"Actual_DateTime") + u' ' + value(u"Actual_User");
    if (!value(u"Agenda_DateTime").isEmpty())
        when += QString("\tCalendar scheduled ") + value(u"Agenda_DateTime") + " for user " + value(u"Agenda_User");
    QString assignment = QString("Assignment\t") + value(u"Assignment_ID");
    if (!value(u"Assignment_ID").isEmpty()) assignment += QString("  -  Start Date/Time : ") + value(u"Start_DateTime");

    // The subject gets a line only when there is one. The lines with a label stay even when their
    // value is empty, so the layout is the same from entry to entry.
    const QString subject = ReQuote(value(u"InternetSMTPSubject"));
    return (subject.isEmpty() ? QString() : subject + u'\n') +
           QStringList{ReQuote(value(u"Comment")),
                       QString(188, u'.'),
                       when,
                       QString("Event\t[%1] %2 ").arg(value(u"Event"), value(u"EventDescription")) + value(u"Event_Additional"),
                       QString("Classification\t") + value(u"ClassDescription"),
                       QString("Employee\t") + value(u"Employee_Name"),
                       QString("Customer\t") + value(u"Customer_Name"),
                       QString("Division\t") + value(u"Division_Name"),
                       QString("Contact\t") + value(u"Contact_Name"),
                       QString("Emailed\t") + recipients(entry, historyID),
                       QString("Other Email\t") + value(u"SMTPOther"),
                       QString("Order\t") + value(u"Order_ID"),
                       assignment}
               .join(u'\n');
}

using enum TQORContext;

// The history of one record: its entries, and all that is known of the selected one.
class TfrmHistoryView : public TBaseViewGridForm {
public:
    // An empty takeResume_ makes this an ordinary view. With one, the filter is set to resumes
    // here, before FormShow runs its search.
    explicit TfrmHistoryView(const Opening& opening)
        : TBaseViewGridForm("HT03"), myContext(HistoryContext(opening.context)), takeResume_(opening.added) {
        FContextID = opening.owner;
        if (takeResume_) rbItems.Choose(ResumesOnly);
    }

    QString Key() const override { return ViewKey(myContext, FContextID, bool(takeResume_)); }
    // Static, so that LoadHistoryView can work out the key before there is a form; Key() has to
    // give the same one. The ending keeps a view that picks a resume apart from the plain view of
    // the same record.
    static QString ViewKey(TQORContext context, const QString& record, bool takesResume) {
        return ContextLetters(context) + record + (takesResume ? "/RESUME" : QString());
    }

private:
    // These stand in the order of the captions below, and the number goes on to the stored
    // procedure: ResumesOnly is 2, the third caption. A new choice has to fit all three places.
    enum Items { AllItems, WithFiles, ResumesOnly };

    ChoiceRow& rbItems = widget("pnlRadioButtons", new ChoiceRow("Show", {"All Items", "Attachments && Resumes", "Resumes Only"}));
    QPlainTextEdit& Memo1 = *new QPlainTextEdit;
    // The grid belongs to the base class, which is complete before this member is made.
    EntryFileMenu files{viewGridSQL()};

    void FormCreate() override {
        static const QHash<TQORContext, const char*> procedures{
            {Employee, "GRID_vwHistoryEmployee"}, {Customer, "GRID_vwHistoryCustomer"}, {Division, "GRID_vwHistoryDivision"},
            {Contact, "GRID_vwHistoryContact"},   {Order, "GRID_vwHistoryOrder"},       {Assignment, "GRID_vwHistoryAssignment"},
            {Link, "GRID_vwHistoryCallReport"}};
        TQORGridSQL& grid = viewGridSQL();
        // The hash is const, so a context that isn't in it gives a null pointer and with that an
        // empty procedure name. A new context needs its line above.
        grid.SetQORSQLProcedure(QLatin1String(procedures[myContext]));
        if (myContext == Employee || myContext == Assignment) grid.SetColumnHidden("Employee Name", true); // always the same
        if (myContext == Contact) grid.SetColumnHidden("Contact Name", true);
        grid.SetRowColour([&grid](int row) { return grid.CellText("Red", row) == "1" ? house::missing : QColor(); });
        grid.SetRowMenu([this](QMenu& offers) { fillRowMenu(offers); });
        connect(&grid, &TQORGridSQL::clicked, this, handler([this] { showDetails(); }));
        // A search brings the comments in afresh, so they have to be blanked after it and not just
        // once here.
        connect(&grid, &TQORGridSQL::sqlDone, this, handler([this] { hidePay(); }));
        rbItems.OnChoice([this] { doHistorySearch(); });

        Memo1.setObjectName("Memo1");
        rbItems.AddAtEnd(&files.bolekill);
        files.OnChange = [this] { doHistorySearch(); };
        ShowChangesOf("History");

        Memo1.setReadOnly(true);
        Memo1.setProperty("reading", true);
        // In pixels. A label wider than this would push its value one stop further than the
        // others.
        Memo1.setTabStopDistance(90);
        auto* splitter = new QSplitter(Qt::Vertical);
        splitter->setChildrenCollapsible(false);
        splitter->addWidget(&grid);
        splitter->addWidget(&Memo1);
        splitter->setSizes({320, 230});
        widget("Splitter1", splitter);

        for (const char* other : {"Refresh", "Print Grid"}) menu().MenuItemByCaption(QLatin1String(other))->setVisible(false);
        menu().MenuItemByCaption("Select")->setVisible(bool(takeResume_));
        menu().addItem("Add History", [this] { bAddHistClick(); })->setEnabled(mayAdd());
    }

    void FormShow() override {
        setWindowTitle(QString("History View - ") + HistoryTitle(myContext, FContextID));
        doHistorySearch();
    }

    // The arguments are written out as text: record 123 with resumes only gives the quoted key, a
    // comma and 2.
    void doHistorySearch() {
        viewGridSQL().RefreshSQL(NULLorQuotedStr(FContextID) + ", " + QString::number(rbItems.Choice()));
        ShowCount("history item displayed", "history items displayed", "No history");
        viewGridSQL().setFocus();
    }
    void mnuRefreshClick() override { doHistorySearch(); }

    // Reads the current row. The procedures needn't give the same columns, so a missing one counts
    // as empty, which callers take as "nothing linked".
    QString cell(const char* caption) const {
        return viewGridSQL().Layout().indexOf(QLatin1String(caption)) < 0 ? QString() : viewGridSQL().CellText(QLatin1String(caption));
    }
    QString historyID() const { return cell("History ID"); }
    // Editing hangs on the user's right to delete history, adding on the rights to screen HT02.
    // Somebody may have one without the other.
    bool mayEdit() const { return User.IsHistoryDelete; }
    static bool mayAdd() { return CanOpen("HT02") && MayWriteIn("HT02"); }

    // The placeholder is seen only while the text is empty, so its reason shows just when
    // detailsOf found nothing. The Payroll cell of the grid then tells whether the entry is hidden
    // or gone.
    void showDetails() {
        const bool any = viewGridSQL().GetRowCount() > 0;
        Memo1.setPlainText(any ? detailsOf(historyID()) : QString());
        Memo1.setPlaceholderText(!any                     ? ""
                                 : cell("Payroll") == "1" ? "This entry is about pay. Your user ID may not see what it says."
                                                          : "This entry no longer exists. Another user may have deleted it.");
    }

    // Who may not see what people earn sees that there is an entry, not what it says.
    void hidePay() {
        TQORGridSQL& grid = viewGridSQL();
        if (User.IsPayrollEdit || grid.Layout().indexOf("Payroll") < 0) return;
        // Rows count from 1 up to and including the row count: three rows are 1, 2 and 3.
        for (int row = 1; row <= grid.GetRowCount(); ++row)
            if (grid.CellText("Payroll", row) == "1") grid.SetCellText("Comment", {}, row);
    }

    // --- What a row offers

    void mnuSelectClick() override {
        // What happens depends on the row, then on the column. A resume goes to whoever waits for
        // one, and the view closes. Otherwise the Attachment column opens the file, and other
        // columns open the editor if the user may edit. In a view that waits for a resume, a row
        // without one takes the ordinary way.
        if (viewGridSQL().GetRowCount() == 0) return;
        const bool isResume = cell("Attachment") == "Resume";
        if (isResume && takeResume_) {
            takeResume_(historyID());
            close();
            return;
        }
        const int column = viewGridSQL().view().currentIndex().column();
        // With no Attachment column and no current cell both numbers are -1 and would match. The
        // cell is empty then, so the second test sends it on to the editor.
        if (column == viewGridSQL().Layout().indexOf("Attachment") && !cell("Attachment").isEmpty()) {
            if (files.MaySee()) files.Open();
        } else if (!mayEdit() || !QORSecurityManager.HasFormIDSecurity("HT02")) {
            inform("Your user ID has not been given rights to Edit/Delete history");
        } else {
            openEditor(historyID(), "HISTORY");
        }
    }

    // An empty history ID stands for a new entry. Owner and context tell the editor which record
    // it was opened from.
    void openEditor(const QString& history, const char* mode) {
        OpenScreen({.screen = "HT02",
                    .record = history,
                    .owner = FContextID,
                    .detail = QLatin1String(mode),
                    .context = ContextLetters(myContext)});
    }

    // IsCareerOrder is asked only when the view is about an order, since FContextID is some other
    // record's key otherwise.
    void bAddHistClick() { openEditor({}, myContext == Order && IsCareerOrder(FContextID) ? "CREATECAREERHISTORY" : "HISTORY"); }

    // The add helper also serves addRecords. It greys out what isn't allowed, whereas "Edit
    // History Item" is left out altogether for a user who may not edit.
    void fillRowMenu(QMenu& offers) {
        const auto add = [this, &offers](const QString& caption, bool enabled, std::function<void()> action) {
            offers.addAction(caption, this, handler(std::move(action)))->setEnabled(enabled);
        };
        const bool editor = CanOpen("HT02");
        add("Add New History Item", mayAdd(), [this] { bAddHistClick(); });
        if (mayEdit()) add("Edit History Item", editor, [this] { openEditor(historyID(), "HISTORY"); });

        files.Fill(offers);
        if (myContext != Link) addRecords(offers, add);
    }

    // The records that the entry is linked to.
    template <class Add>
    void addRecords(QMenu& offers, const Add& add) {
        offers.addSeparator();
        static constexpr struct {
            TQORContext kind;
            const char *caption, *column;
        } masters[] = {{Employee, "Employee Master", "Employee ID"}, {Customer, "Customer Master", "Customer ID"},
                       {Division, "Division Master", "Division ID"}, {Contact, "Contact Master", "Contact ID"},
                       {Order, "Order Master", "Order ID"},          {Assignment, "Assignment Master", "Assignment ID"}};
        // An entry that isn't linked to a kind has an empty cell, and its offer is grey. The right
        // is judged by the first action of the kind, so ActionsFor has to give at least one for
        // each kind in the table. The key is copied when the menu is filled, so a later change of
        // row doesn't alter what opens.
        for (const auto& [kind, caption, column] : masters) {
            const QString key = cell(column);
            add(QLatin1String(caption), !key.isEmpty() && CanOpen(QLatin1String(ActionsFor(kind).front().screen)),
                [kind = kind, key] { OpenMaster(kind, key); });
        }
        QString order = cell("Order ID");
        // An entry linked only to an assignment still reaches the order through it.
        if (order.isEmpty()) order = RelatedKey(Assignment, cell("Assignment ID"), Order);
        static constexpr std::pair<const char*, int> ofOrder[] = {{"ZentraMATCH", 14}, {"Worksite Master", 11}};
        for (const auto& [caption, tag] : ofOrder) {
            const auto actions = ActionsFor(Order);
            // The result is used at once, so both tags above have to be among the actions of an
            // order.
            const auto action =
                std::find_if(actions.begin(), actions.end(), [tag = tag](const RecordAction& each) { return each.tag == tag; });
            add(QLatin1String(caption), !order.isEmpty() && CanOpen(QLatin1String(action->screen)),
                [order, tag = tag] { DoRecordAction(Order, order, tag); });
        }
    }

    // The file menu is asked first; if it says no, the question of the base form isn't reached.
    bool FormCloseQuery() override { return files.MayClose() && TBaseViewGridForm::FormCloseQuery(); }

    TQORContext myContext;
    std::function<void(const QString& historyID)> takeResume_; // who asked for a resume gets the chosen one
};

// The audit trail branches off before the context is looked at. A context that comes out as Link
// is let in only when it was asked for as "CR"; otherwise nothing opens.
void LoadHistoryView(const Opening& opening) {
    if (opening.detail == "AUDIT") return LoadAuditTrailForm(opening);
    const TQORContext context = HistoryContext(opening.context);
    if (context == Link && opening.context != "CR") return;
    ShowScreen<TfrmHistoryView>(TfrmHistoryView::ViewKey(context, opening.owner, bool(opening.added)), opening);
}

} // namespace

void RegisterHistoryView() { RegisterOpener("HT03", LoadHistoryView); }
