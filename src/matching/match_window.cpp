#include "controls/grid.h"
#include "controls/hover_label.h"
#include "controls/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "matching/candidate_check.h"
#include "matching/candidate_list.h"
#include "matching/chosen_columns.h"
#include "matching/follow_up.h"
#include "matching/people_window.h"
#include "matching/quick_criteria.h"
#include "matching/resumes.h"
#include "matching/screens.h"
#include "screens/openers.h"
#include "screens/recent_orders.h"
#include "screens/record_changes.h"
#include "screens/requests.h"
#include "screens/scroll_form.h"
#include "screens/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLocale>
#include <QMenu>
#include <QPlainTextEdit>
#include <QSplitter>
#include <QStatusBar>
#include <QTimer>

namespace {

// The candidates of a match, and all that a recruiter does with them.
class TfrmZentraMatchOrder : public TBaseScrollForm, public CandidateWindow {
public:
    explicit TfrmZentraMatchOrder(const Match& match) : TBaseScrollForm("ZM01"), match_(match) {}
    QString Key() const override { return match_.key; }

    bool Shows(const SeedMatch& people) const override { return people.match == match_.key; }
    QStringList People(bool marked) const override {
        return marked ? viewGridSQL.CheckedValues("Employee ID", "Select")
                      : QStringList{viewGridSQL.CellText("Employee ID")};
    }
    TQORGridSQL& Candidates() const override { return viewGridSQL; }
    bool MayBeOffered() const override { return CandidateCheck(viewGridSQL, rules_).IsGood(); }
    QString Notes() const override { return Memo1.toPlainText(); }
    void Offer() override { offer(true); }
    void SetCriteria(bool atOnce = false);

private:
    QWidget& pnlExport = widget("pnlExport", new QWidget);
    QSplitter& Splitter1 = widget("Splitter1", new QSplitter(Qt::Vertical));
    TQORGridSQL& viewGridSQL = *new TQORGridSQL;
    QPlainTextEdit& Memo1 = *new QPlainTextEdit(this);
    TQORGridSQL& viewGridSQLAgenda = *new TQORGridSQL(this);
    QLabel &name_ = *new QLabel, &line_ = *new QLabel, &exported_ = *new QLabel;
    QTimer& news_ = *new QTimer(this);

    QHash<QAction*, bool> enabledBefore_; // a résumé was opened outside

    const Match match_;
    const OfferRules rules_{match_};
    CandidateList list_{viewGridSQL, match_.key};
    FollowUp followUp_{viewGridSQL, match_};
    CandidateResumes resumes_{viewGridSQL, match_};
    ChosenColumns columns_{viewGridSQL, match_};

    bool hasOrder() const { return !match_.order.isEmpty(); }
    bool offersMany() const { return hasOrder() && !match_.isCareerOrder && !match_.hasDays; }

    void FormCreate() override;
    void FormShow() override;
    bool FormCloseQuery() override;
    void bExitClick() override;
    bool FormKeyDown(QKeyEvent& key) override;

    void makeMenu();
    void fillOptions(QMenu& menu);
    void fillRowMenu(QMenu& menu);
    void addRange(QMenu& menu);
    void addColumns(QMenu& menu);

    void refresh();
    void fitColumns();
    void showExport();
    void showCandidate();
    void enableCommands();
    void lockCommands();

    void offer(bool fromQuickView = false);
    void offerTo(bool isOneOfMany, bool fromQuickView = false);
    void offerToMarked();
    void completeItem();
};

// What candidates can be marked for.
constexpr struct Mark {
    const char *column, *one, *all;
} marks[] = {{"Select", "", "Actions"},
             {"Email", "Select for Email", "Email"},
             {"Resume", "Select for Fax", ""},
             {"SMS", "Select for SMS", "SMS"},
             {"Assign", "Select for Mass Assign", "Mass Assign"}};

QAction* entry(QMenu& menu, const QString& caption, std::function<void()> run) {
    return menu.addAction(caption, &menu, handler(std::move(run)));
}

// --- Life

void TfrmZentraMatchOrder::FormCreate() {
    TBaseScrollForm::FormCreate();
    auto* row = new QHBoxLayout(&pnlExport);
    row->setContentsMargins(0, 0, 0, 4);
    row->addWidget(&exported_);
    for (const auto& [caption, hint, screen] :
         {std::tuple{"Update Call Results", "Get the latest call results", "CALLRESULTS"},
          {"Broadcast Details", "Show detailed information about the broadcast", "BROADCAST"}}) {
        auto* link = new TQORHoverLabel(caption);
        link->setObjectName(screen);
        link->setToolTip(hint);
        link->setEnabled(CanOpen(screen));
        connect(link, &TQORHoverLabel::clicked, this, handler([this, screen = screen] {
                    OpenScreen({.screen = screen, .owner = match_.key});
                    refresh();
                }));
        row->addSpacing(18);
        row->addWidget(link);
    }
    row->addStretch(1);

    viewGridSQL.setObjectName("viewGridSQL");
    Memo1.setObjectName("Memo1");
    Memo1.setReadOnly(true);
    Memo1.setProperty("reading", true);
    auto* below = new QWidget; // notes on who may be assigned, or what is planned for a career order
    auto* column = new QVBoxLayout(below);
    column->setContentsMargins(0, 4, 0, 0);
    if (match_.isCareerOrder) {
        column->addWidget(new QLabel(" Calendar Items For This Career Order"));
        column->addWidget(&viewGridSQLAgenda);
    } else {
        column->addWidget(&Memo1);
    }
    Splitter1.addWidget(&viewGridSQL);
    Splitter1.addWidget(below);
    Splitter1.setChildrenCollapsible(false);
    Splitter1.setStretchFactor(0, 1);
    Splitter1.setSizes({560, match_.isCareerOrder ? 130 : 88});
    below->setMinimumHeight(50);
    below->setVisible(hasOrder());

    name_.setMinimumWidth(150);
    status().addWidget(&name_);
    status().addWidget(&line_, 1);

    viewGridSQL.SetQORSQLProcedure("GRID_vwZentraMATCH");
    viewGridSQL.SetQORSQLParameters(QuotedStr(match_.key) + ", " + NULLorQuotedStr(match_.order));
    viewGridSQL.SetSaveCurrentSortOrder(false);
    viewGridSQL.SaveCurrentRow({"Employee ID"});
    viewGridSQL.SetEmptyText("Nobody is listed yet: Set Criteria finds people, Add Candidate looks one up");
    viewGridSQL.SetRowMenu([this](QMenu& menu) { fillRowMenu(menu); });
    viewGridSQL.SetColumnMenu(
        [this](QMenu& menu, const QString& caption) { columns_.AddTo(menu, caption, [this] { refresh(); }); });
    connect(&viewGridSQL, &TQORGridSQL::sqlDone, this, handler([this] { fitColumns(); }));
    connect(&viewGridSQL, &TQORGridSQL::clicked, this, handler([this] { showCandidate(); }));
    connect(&viewGridSQL, &TQORGridSQL::checked, this, handler([this] { enableCommands(); }));
    connect(&viewGridSQL, &TQORGridSQL::doubleClicked, this, handler([this] { offer(); }));

    if (match_.isCareerOrder) {
        viewGridSQLAgenda.SetQORSQLProcedure("GRID_QOROM_GET_CAREERAGENDA");
        viewGridSQLAgenda.SetQORSQLParameters(QuotedStr(match_.order));
        viewGridSQLAgenda.SetEmptyText("No calendar items for this career order");
        connect(&viewGridSQLAgenda, &TQORGridSQL::doubleClicked, this, handler([this] { completeItem(); }));
    }
    resumes_.outside.OpenedOrClosed = [this] { lockCommands(); };
    (match_.isCareerOrder ? static_cast<QWidget&>(Memo1) : viewGridSQLAgenda).hide(); // only one of them has a place
    makeMenu();
    menu().setFixedWidth(152);
    resize(1340, 740);

    // Several records may change at once; the list follows when all is told.
    news_.setSingleShot(true);
    connect(&news_, &QTimer::timeout, this, handler([this] { refresh(); }));
    recordChanges.Listen(this, "ZMDetail", [this](const QString& key, QObject* by) {
        if (by != this && key == match_.key) news_.start(0);
    });
    recordChanges.Listen(this, "EmployeeMaster", [this](const QString& key, QObject*) {
        if (key.isEmpty() || viewGridSQL.SelectRow({"Employee ID"}, {key}, false)) news_.start(0);
    });
    if (match_.isCareerOrder)
        recordChanges.Listen(this, "OrderCareer Planner", [this](const QString&, QObject*) { news_.start(0); });
}

void TfrmZentraMatchOrder::FormShow() {
    TBaseScrollForm::FormShow();
    refresh();
    viewGridSQL.setFocus();
}

bool TfrmZentraMatchOrder::FormCloseQuery() {
    if (resumes_.outside.IsOpen()) {
        inform("Please complete working on the resume currently open in Word before closing ZentraMATCH");
        return false;
    }
    return !viewGridSQL.CancelGrid() && TBaseScrollForm::FormCloseQuery();
}

void TfrmZentraMatchOrder::bExitClick() {
    if (hasOrder())
        NewOrd(
            match_.order,
            QString(match_.isCareerOrder ? "C-%1 / %2" : "T-%1 / %2").arg(match_.customerName, match_.divisionName));
    TBaseScrollForm::bExitClick();
}

// --- What is shown

void TfrmZentraMatchOrder::refresh() {
    const WaitCursor wait;
    columns_.WorkOut();
    viewGridSQL.RefreshSQL();
    if (match_.isCareerOrder) viewGridSQLAgenda.RefreshSQL();
    list_.ForgetRange();

    const int rows = viewGridSQL.GetRowCount();
    const QString count = QLocale(QLocale::English).toString(rows) + "  " + (rows == 1 ? "candidate" : "candidates") +
                          (rows == 1 ? " qualifies" : " qualify");
    setWindowTitle(hasOrder()
                       ? QString("ZentraMATCH -  %1 for order %2 (%3)").arg(count, match_.order, match_.customerName)
                       : QString(" %1 for this ZentraMATCH (%2)").arg(count, match_.title));
    enableCommands();
}

// Which columns there are, and what they are called, follows from the match.
void TfrmZentraMatchOrder::fitColumns() {
    for (const char* ofOrder : {"DNSB", "Resume", "Response"}) viewGridSQL.SetColumnHidden(ofOrder, !hasOrder());
    viewGridSQL.SetColumnHidden("Assign", !offersMany());
    viewGridSQL.SetColumnHidden("Email Address", hasOrder());
    columns_.Name();
    showExport();
}

// An export to a calling service has its line above the list, and a column for what people have answered.
void TfrmZentraMatchOrder::showExport() {
    const ResultSet rows = db1.Query("EXECUTE ZENTRAMATCH_CALL_STATUS " + QuotedStr(match_.key));
    QHash<QString, QString> status;
    for (int row = 0; row < rows.rowCount(); ++row) status.insert(rows.value(row, 0).toLower(), rows.value(row, 1));
    const QString service = status.value("type");
    exported_.setText(status.value("message"));
    pnlExport.setVisible(!exported_.text().isEmpty());
    pnlExport.findChild<QWidget*>("BROADCAST")->setVisible(service == "Call-Em-All");
    viewGridSQL.SetColumnCaption("Call Result", service.isEmpty() ? "Call Result" : service + " Result");
    viewGridSQL.SetColumnHidden("Call Result", exported_.text().isEmpty());
}

void TfrmZentraMatchOrder::showCandidate() {
    Memo1.setPlainText(CandidateCheck(viewGridSQL, rules_).Notes());
    enableCommands();
    name_.setText(viewGridSQL.CellText("Employee Name"));
    if (viewGridSQL.GetRow() < 1) return line_.clear();
    const auto count = [&](const char* column) { return QORStrToInt(viewGridSQL.CellText(column)); };
    QStringList facts;
    if (count("Assigned")) facts += "Assigned";
    if (count("Placed")) facts += "On Career Order";
    if (facts.isEmpty()) facts += "Not Assigned";
    facts += count("Previous") ? viewGridSQL.CellText("Previous") + " Previous Assignments" : "Never Assigned";
    facts += {viewGridSQL.CellText("Response"), viewGridSQL.CellText("Available")};
    if (const QString call = viewGridSQL.CellText("Call Detail"); !call.isEmpty()) facts += call;
    facts.removeAll(QString());
    line_.setText(facts.join(" / "));
}

// --- Commands

void TfrmZentraMatchOrder::makeMenu() {
    const auto item = [this](const char* caption, std::function<void()> run) {
        return menu().addItem(caption, std::move(run));
    };
    item("Close", [this] { bExitClick(); });
    auto* options = new QMenu(this);
    connect(options, &QMenu::aboutToShow, this, handler([this, options] {
                options->clear();
                fillOptions(*options);
            }));
    item("Options", {})->setMenu(options);
    item("Refresh", [this] { refresh(); });
    item("Print", [this] {
        OpenScreen({.screen = "DOSSIER", .owner = match_.key, .detail = "frmZentraMATCH"});
    })->setEnabled(User.IsPrintDossier && CanOpen("DOSSIER"));
    QAction* history = item("History", {});
    menu().addSubItem(history, "View History", [this] { followUp_.ViewHistory(); });
    menu().addSubItem(history, "Add History", [this] { followUp_.AddHistory(); });
    menu().addSubItem(history, "Add Calendar", [this] { followUp_.AddCalendar(); });
    menu().addGap();
    item("Set Criteria", [this] { SetCriteria(); });
    item("Add Candidate", [this] { list_.Add(); });
    item("Remove Candidates from Start of List ", [this] { list_.Remove(1, list_.Current()); });
    item("Remove Current Candidate", [this] { list_.Remove(list_.Current(), list_.Current()); });
    item("Remove Candidates to End of List", [this] { list_.Remove(list_.Current(), list_.Last()); });
    menu().addGap();
    item("Employee View", [this] { followUp_.QuickView(); });
    item("Employee Master", [this] { followUp_.Open("EM01"); });
    menu().addGap();
    item("Send Current Resume", [this] { resumes_.AskAndSend(); })->setVisible(hasOrder());
    item("View Current Resume", [this] { resumes_.Edit(); })->setVisible(hasOrder());
    menu().addGap();
    item("Email All Selected", [this] { followUp_.Write(FollowUp::Mail); });
    item("SMS All Selected", [this] { followUp_.Write(FollowUp::Text); });
    item("Mass Assign", [this] { offerToMarked(); });
    menu().addGap();
    item("Audit Trail",
         [this] { OpenScreen({.screen = "HT03", .owner = match_.key, .detail = "AUDIT", .context = "ZM"}); });
}

void TfrmZentraMatchOrder::enableCommands() {
    const int rows = viewGridSQL.GetRowCount();
    const auto enable = [this](const char* caption, bool enabled) {
        if (QAction* item = menu().MenuItemByCaption(caption)) item->setEnabled(enabled);
    };
    for (const char* ofCandidate : {"History", "Remove Candidates from Start of List ", "Remove Current Candidate",
                                    "Remove Candidates to End of List", "Employee Master"})
        enable(ofCandidate, rows > 0);
    enable("Employee View", rows > 0 && CanOpen("ZM05"));
    enable("Email All Selected", rows > 0 && CanOpen("EMAIL"));
    enable("SMS All Selected", rows > 0 && CanOpen("SMS"));
    enable("Mass Assign", offersMany() && viewGridSQL.ColumnCheckCount("Assign") > 0);
    enable("Send Current Resume", resumes_.CanSend());
    enable("View Current Resume", resumes_.CanEdit());
}

// While a résumé is open outside, the list waits for it.
void TfrmZentraMatchOrder::lockCommands() {
    const bool isOpen = resumes_.outside.IsOpen();
    Splitter1.setEnabled(!isOpen);
    for (QAction* item : menu().items()) {
        if (item == menu().CloseMenu()) continue;
        if (isOpen) enabledBefore_[item] = item->isEnabled();
        item->setEnabled(!isOpen && enabledBefore_[item]);
    }
    if (!isOpen) refresh();
}

void TfrmZentraMatchOrder::addRange(QMenu& menu) {
    entry(menu, "Current Candidate = Beginning of Selection Range\tF10", [this] {
        list_.BeginRange();
    })->setEnabled(list_.Last() > 0);
    entry(menu, list_.RangeCaption().replace('&', "&&") + "\tF12", [this] {
        list_.RemoveRange();
    })->setEnabled(list_.HasRange());
}

void TfrmZentraMatchOrder::addColumns(QMenu& menu) {
    for (int number = 1; number <= 3; ++number)
        entry(menu, QString("Change Column ") + QChar('A' + number - 1), [this, number] {
            if (columns_.Choose(number)) refresh();
        });
}

void TfrmZentraMatchOrder::fillOptions(QMenu& menu) {
    entry(menu, "Offer Assignment\tF3", [this] { offer(); })->setEnabled(hasOrder() && !match_.isCareerOrder);
    menu.addSeparator();
    addRange(menu);
    menu.addSeparator();
    addColumns(menu);
    menu.addSeparator();
    entry(menu, "Career Order Process Manager", [this] { offer(); })->setEnabled(match_.isCareerOrder);
    menu.addSeparator();
    entry(menu, "View Resume Status", [this] { resumes_.ShowStatus(); })->setEnabled(hasOrder());
    if (QORSecurityManager.GetObjSecurity("ExportZentraMATCH") >= TQORSecurityType::NoAccess) return;
    menu.addSeparator();
    entry(menu, "Export", [this] {
        OpenScreen({.screen = "MATCHEXPORT", .owner = match_.key});
        refresh();
    })->setEnabled(CanOpen("MATCHEXPORT"));
}

void TfrmZentraMatchOrder::fillRowMenu(QMenu& menu) {
    if (hasOrder()) {
        entry(menu, "Send Resumes via Fax", [this] { resumes_.Send(true); })->setEnabled(resumes_.CanSend());
        entry(menu, "Send Resumes via Email", [this] { resumes_.Send(false); })->setEnabled(resumes_.CanSend());
        entry(menu, "View Resume Status", [this] { resumes_.ShowStatus(); });
        menu.addSeparator();
    }
    const int current = list_.Current(), last = list_.Last();
    entry(menu, "Add Employee to Candidates", [this] { list_.Add(); });
    entry(menu, "Remove Current Candidate", [=, this] { list_.Remove(current, current); });
    entry(menu, "Remove from the Current Candidate to the Top", [=, this] { list_.Remove(1, current); });
    entry(menu, "Remove from the Current Candidate to the Bottom", [=, this] { list_.Remove(current, last); });
    addRange(menu);
    menu.addSeparator();
    addColumns(menu);
    entry(menu, "Query Criteria", [this] { SetCriteria(); });
    menu.addSeparator();
    if (hasOrder())
        entry(menu, match_.isCareerOrder ? "Career Order Process Manager\tF3" : "Offer Assignment\tF3",
              [this] { offer(); });
    entry(menu, match_.isCareerOrder ? "Career View" : "Temp View", [this] {
        followUp_.QuickView();
    })->setEnabled(CanOpen("ZM05"));
    followUp_.AddRecords(menu);
    menu.addSeparator();
    followUp_.AddActions(menu);
    menu.addSeparator();
    for (const Mark& mark : marks) {
        if (QLatin1String(mark.column) == QLatin1String("Assign") && !offersMany()) continue;
        if (hasOrder() && *mark.one)
            entry(menu, mark.one, [this, mark] {
                viewGridSQL.SetCellText(mark.column, "1");
                enableCommands();
            })->setEnabled(!viewGridSQL.CellText(mark.column).isEmpty());
        if (!*mark.all) continue;
        for (const bool on : {true, false})
            entry(menu, QString(on ? "Select All for " : "Unselect All for ") + mark.all,
                  [this, mark, on] { viewGridSQL.SetCheckbox(mark.column, on); });
    }
}

bool TfrmZentraMatchOrder::FormKeyDown(QKeyEvent& key) {
    const bool shift = key.modifiers() == Qt::ShiftModifier;
    if (key.modifiers() != Qt::NoModifier && !(shift && key.key() == Qt::Key_F7))
        return TBaseScrollForm::FormKeyDown(key);
    switch (key.key()) {
    case Qt::Key_F3: viewGridSQLAgenda.isAncestorOf(focusWidget()) ? completeItem() : offer(); return true;
    case Qt::Key_F5: refresh(); return true;
    case Qt::Key_F6: followUp_.ViewHistory(); return true;
    case Qt::Key_F7: shift ? followUp_.Open("HT05") : followUp_.AddHistory(); return true;
    case Qt::Key_F8: followUp_.AddCalendar(); return true;
    case Qt::Key_F10: list_.BeginRange(); return true;
    case Qt::Key_F12: list_.RemoveRange(); return true;
    default: return TBaseScrollForm::FormKeyDown(key);
    }
}

void TfrmZentraMatchOrder::SetCriteria(bool atOnce) {
    AskQuickCriteria(
        {.match = match_.key, .order = match_.order, .division = match_.division, .customer = match_.customer},
        atOnce); // the list hears of what it finds
}

// --- Offers

void TfrmZentraMatchOrder::offer(bool fromQuickView) {
    if (!hasOrder() || viewGridSQL.GetRow() < 1) return;
    if (match_.isClosed) return showError("You can't assign someone to a closed order.");
    offerTo(false, fromQuickView);
    viewGridSQL.setFocus();
}

void TfrmZentraMatchOrder::offerTo(bool isOneOfMany, bool fromQuickView) {
    const CandidateCheck candidate(viewGridSQL, rules_);
    if (!candidate.MayBeOffered()) return;
    if (!match_.isCareerOrder) {
        if (!CanRequest<OfferAssignment>()) return;
        const bool answered = Request(OfferAssignment{.order = match_.order,
                                                      .employee = candidate.employee,
                                                      .isOneOfMany = isOneOfMany,
                                                      .fromQuickView = fromQuickView});
        if (answered) refresh();
        return;
    }
    const QString placed =
        db1.ExecuteCommand("SELECT Employee_ID FROM OrderCareer WHERE Order_ID = " + QuotedStr(match_.order));
    if (!placed.isEmpty() && placed != candidate.employee)
        return inform("Someone is already placed on this career order.\rPlease remove this person from the career "
                      "order\rbefore attempting to place someone else.\r\rWarning Message: 5505 ");
    OpenScreen({.screen = "OC09",
                .record = candidate.employee,
                .owner = match_.order,
                .detail = placed.isEmpty() ? "" : "FALLOFF"});
}

void TfrmZentraMatchOrder::offerToMarked() {
    if (match_.isClosed) return showError("You can't assign someone to a closed order.");
    const QString current = viewGridSQL.CellText("Employee ID");
    for (const QString& employee : viewGridSQL.CheckedValues("Employee ID", "Assign")) {
        if (!viewGridSQL.SelectRow({"Employee ID"}, {employee})) continue;
        viewGridSQL.SetCellText("Assign", "0");
        offerTo(true);
    }
    viewGridSQL.SelectRow({"Employee ID"}, {current});
    enableCommands();
}

// What came of a step that was planned for the career order.
void TfrmZentraMatchOrder::completeItem() {
    if (viewGridSQLAgenda.GetRow() > 0)
        OpenScreen({.screen = "HT02", .record = viewGridSQLAgenda.CellText("Planner ID")});
}

// --- How it is opened

TfrmZentraMatchOrder* show(const QString& key) {
    return key.isEmpty() ? nullptr : ShowScreen<TfrmZentraMatchOrder>(key, ReadMatch(key));
}

// An order's own command: its match, or the library to choose one from.
void showOfOrder(const QString& order) {
    const QString key = GetZentraMATCHKeyFromOrder(order);
    if (key.isEmpty())
        OpenScreen({.screen = "ZM09", .owner = order, .detail = "ASSIGN"});
    else
        show(key);
}

// From the library: a list that was picked, or a new one; for an order it becomes the order's own.
void showPicked(const QString& picked, const QString& order) {
    if (order.isEmpty()) {
        show(picked.isEmpty() ? NameNewMatch() : picked);
        return;
    }
    if (picked.isEmpty()) {
        show(InitializeZentraMATCH(
            order, db1.ExecuteCommand("SELECT SUBSTRING(Job_Description, 1, 50) FROM OrderMaster WHERE Order_ID = " +
                                      QuotedStr(order))));
        return;
    }
    const QString holder = AssignZentraMATCHKeyToOrder(picked, order);
    if (!holder.isEmpty())
        return showError("This ZentraMATCH is locked by user " + holder +
                         ". Please choose another ZentraMATCH to copy to this order or have this user release the "
                         "lock by exiting the screen.");
    show(GetZentraMATCHKeyFromOrder(order));
}

void showLike(const MatchLike& like) {
    const QString key = InitializeZentraMATCH(like.order, like.title.left(50));
    db1.Execute(QString("EXECUTE XFER_CRITERIA %1, %2").arg(QuotedStr(like.pattern), QuotedStr(like.order)));
    if (TfrmZentraMatchOrder* match = show(key)) match->SetCriteria(true);
}

void open(const Opening& opening) {
    if (opening.record.isEmpty() && !opening.owner.isEmpty() && opening.detail != "ASSIGN")
        showOfOrder(opening.owner);
    else
        showPicked(opening.record, opening.owner);
}

} // namespace

void RegisterMatchWindow() {
    RegisterOpener("ZM01", open);
    RegisterRequest<SeedMatch>(AddCandidates);
    RegisterRequest<MatchLike>(showLike);
}
