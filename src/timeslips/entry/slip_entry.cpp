/*
 * Runs the window in which time slips and career invoices are typed, checked and stored, one after
 * another if the caller supplies a next one. begin() fills the head fields; choosing an assignment
 * or order leads to showPerson(), which builds the lines held in slip_. The grid only shows these
 * lines: typed figures go into slip_ first and the cells are refreshed from there. Saving runs in
 * one transaction that is given up if the batch no longer allows the edit. The caller's entry is
 * shared throughout and carries person, week and start date from slip to slip.
 */
#include "timeslips/entry/slip_entry.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "controls/grid/grid_model.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "platform/calculator.h"
#include "screens/forms/dialog_form.h"
#include "screens/lists/lookup_list.h"
#include "screens/wait_cursor.h"
#include "timeslips/batch.h"
#include "timeslips/entry/assignment_selection.h"
#include "timeslips/entry/deductions_page.h"
#include "timeslips/entry/selection_panel.h"
#include "timeslips/entry/slip_subject.h"
#include "timeslips/entry/store_slip.h"

#include <QAction>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QScreen>
#include <QStatusBar>
#include <QTableView>

#include <algorithm>

namespace {

// A question that somebody has answered for all slips to come, until the program ends.
Answer askOnce(bool& answered, const QString& text, MessageType type, QList<Answer> buttons, Answer unattended = Answer::None) {
    // Once somebody has answered yes to all, the question isn't shown again and every call returns
    // Yes. Callers therefore see only the plain answers and needn't know YesToAll.
    if (answered) return Answer::Yes;
    const Answer answer = ask({.text = text, .type = type, .buttons = buttons + QList{Answer::YesToAll}, .unattended = unattended});
    answered = answer == Answer::YesToAll;
    return answered ? Answer::Yes : answer;
}

// The window for both kinds of slip. With isCareer an order takes the place of employee and
// assignment, and there is no pay side; many methods choose their field by that flag.
class TfrmTallyrowAdvanced : public TBaseOKCancelForm {
public:
    explicit TfrmTallyrowAdvanced(SlipEntry& entry) : TBaseOKCancelForm("TC07"), entry_(entry) {
        setWindowTitle("Calvane - Tallyrow Advanced");
        // Without the right to save, both sides are closed in the caller's entry itself, and the
        // whole window then follows from these two flags.
        if (!MaySave()) entry.editPayroll = entry.editBilling = false;
    }
    ~TfrmTallyrowAdvanced() override { places_[entry_.isCareer] = saveGeometry(); }

private:
    // Belongs to the caller and must outlive the window, whose destructor still reads it.
    SlipEntry& entry_;
    static inline QByteArray places_[2]; // where the user left the window before; for fees it is smaller

    TQORxEdit& pdeDocumentNumber = field<TQORxEdit>("pdeDocumentNumber", "Document Number").length(10).left();
    TQORxEdit& pdeEmployeeNumber =
        field<TQORxEdit>("pdeEmployeeNumber", "Employee Number").length(40).left().onLeave([this] { employeeLeft(); });
    TQORxEdit& pdeOrderNumber = // instead of the employee
        field<TQORxEdit>("pdeOrderNumber", "Order Number").length(12).beside().onLeave([this] { orderLeft(); });
    TQORLabel& lblEmployee = field<TQORLabel>("lblEmployee", "").beside();
    TQORxDate& pddtWeekEnding = field<TQORxDate>("pddtWeekEnding", "Week Ending").right().onLeave([this] { weekLeft(); });
    TQORxEdit& pdeAssignmentNumber = field<TQORxEdit>("pdeAssignmentNumber", "Assignment Number").length(8).readOnly().notSaved().left();
    TQORLabel& lblAssignment = field<TQORLabel>("lblAssignment", "").beside();
    TQORxDate& pddtStartDate = field<TQORxDate>("pddtStartDate", "Start Date").right();
    TQORCombo& pdcbCheckHandling =
        field<TQORCombo>("pdcbCheckHandling", "Check Handling").codes("CODEPRCHECKHANDLING_VISIBLE_ONLY").right();
    TQORCheckbox& pdckOverrideACAFee =
        field<TQORCheckbox>("pdckOverrideACAFee", "Override ACA Fee").right().onChange([this] { overrideChanged(); });
    QLabel& lblKind = widget("lblKind", new QLabel);
    QLabel& lblComment = widget("lblComment", new QLabel);

    QWidget& tabTimecard = page(entry_.isCareer ? "Invoice Entry" : "Timecard");
    TQORGridSQL& lines = widget("DisplayGrid", new TQORGridSQL("SLIP_LINES"));
    TQORNumEdit& payUnits = figure("Pay Units", SlipLines::PayUnits);
    TQORNumEdit& payRate = figure("Pay Rate", SlipLines::PayRate);
    TQORNumEdit& billUnits = figure("Bill Units", SlipLines::BillUnits);
    TQORNumEdit& billRate = figure("Bill Rate", SlipLines::BillRate);
    TQORNumEdit& pdnumDaysWorked = field<TQORNumEdit>("pdnumDaysWorked", "Days / Weeks Worked").whole().left();
    TQORNumEdit& pdnumWeeksWorked = field<TQORNumEdit>("pdnumWeeksWorked", "").whole().beside();
    QPushButton& btnCalculator = button("btnCalculator", "Show the calculator", ShowCalculator);

    // For a career invoice the employee is given as empty, which keeps the page of deductions
    // hidden.
    DeductionsPage deductions{*this,
                              [this] {
                                  return DeductionsPage::Slip{entry_.batch, entry_.isCareer ? QString() : pdeEmployeeNumber.GetEditText(),
                                                              pddtWeekEnding.GetDate()};
                              },
                              [this] { chooseAssignment({}); }};

    SlipLines slip_;
    // proposeRates reads this with an index into slip_.all, so both must keep the same order.
    std::vector<SlipLine> agreed_; // its lines with the assignment's rates
    const SlipLines::HourCodes codes_ = SlipLines::HourCodes::Configured();
    const bool hasDocuments_ = db1.Config(Key::IsTimecardNumber);
    const bool followsAgain_ = db1.Config(Key::CopyPayUnitsContinuously);
    // Negative for a slip that isn't stored yet; isNew() rests on it.
    int key_ = -1; // of the stored slip
    // otherPerson_ makes a stored slip count as changed, and has it deleted and stored anew.
    // isChoosing_ blocks saving, closing and a second choice while one is open. isSaving_ keeps a
    // save from starting inside another. isLoading_ keeps cells that close during a redraw from
    // writing into slip_. isStored_ tells the caller whether the last save wrote anything.
    bool otherPerson_ = false, isSaving_ = false, isStored_ = false, isChoosing_ = false, isLoading_ = false;
    QString typed_;  // employee or order, as it was entered
    QString stored_; // assignment of the stored slip
    QDate week_;     // as it was when its field was left last
    SelectionPanel* selection_ = nullptr;
    static inline bool savesAlways_ = false, leavesAlways_ = false, dropsAlways_ = false;

    bool isNew() const { return key_ < 0; }
    // A career invoice has no pay side, whatever the entry allows.
    bool paySide() const { return entry_.editPayroll && !entry_.isCareer; }
    bool hasPerson() const { return !(entry_.isCareer ? pdeOrderNumber : pdeEmployeeNumber).GetEditText().isEmpty(); }
    bool mayEdit() const { return paySide() || entry_.editBilling; }
    // Without the right to edit either side nothing counts as changed, so closing asks no question
    // and saving writes nothing.
    bool isChanged() const { return mayEdit() && (otherPerson_ || slip_.IsChanged() || AnyChangesInsertModeOnly()); }

    void ShowChanged(bool) override { TBaseOKCancelForm::ShowChanged(isChanged()); } // also by a figure of a line

    // --- The window

    Field<TQORNumEdit> figure(const char* caption, SlipLines::Figure which) {
        return lines
            .typed<TQORNumEdit>(caption,
                                [this, which](int row) {
                                    const bool isPay = which == SlipLines::PayUnits || which == SlipLines::PayRate,
                                               isUnits = which == SlipLines::PayUnits || which == SlipLines::BillUnits;
                                    // A cell opens only if its side may be edited and somebody has
                                    // been chosen. A line that is a plain amount has no units to
                                    // type, only a rate. Grid rows count from 1 and the lines from
                                    // 0.
                                    return (isPay ? paySide() : entry_.editBilling) && hasPerson() &&
                                           !(isUnits && slip_.all[row - 1].isAmount);
                                })
            .decimals(2)
            .status("Enter units or a rate - Enter goes to the next line, * saves")
            .onChange([this, which] { typing(which); })
            .onLeave([this, which] { left(which); });
    }

    void FormCreate() override {
        // The array is empty the first time; restoreGeometry then fails and leaves the window as
        // it is.
        restoreGeometry(places_[entry_.isCareer]);
        menu().addGap();
        deductions.AddTo(menu(), !entry_.isCareer && MaySave(), MaySave());

        lblComment.setProperty("warning", true);
        lines.SetEmptyText(entry_.isCareer ? "The fee appears with the order" : "The lines appear with the employee and the assignment");
        // On a screen with 600 usable pixels the grid gets at least 250; 800 would give 450, which
        // is cut to 360, and 450 would give 100, which is raised to 150.
        lines.setMinimumHeight(std::clamp(screen()->availableSize().height() - 350, 150, 360)); // their sums stay in sight

        for (TQORPanel* field : fields()) {
            // The filter sees a key before the edit does, so that "*" can save instead of being
            // typed into the field.
            field->edit()->installEventFilter(this);
            // Enter leaves the field, but not while a selection is open: the focus then belongs
            // there.
            field->SetOnEnterKey([this] {
                if (!isChoosing_) focusNextChild();
            });
        }
        const bool isCareer = entry_.isCareer;
        pddtStartDate.setVisible(isCareer || db1.Config(Key::IsStartDate));
        pdnumDaysWorked.setVisible(!isCareer && db1.Config(Key::IsDaysWorked));
        pdnumWeeksWorked.setVisible(!isCareer && db1.Config(Key::IsWeeksWorked));
        pdcbCheckHandling.setVisible(!isCareer && db1.Config(Key::EnableCheckHandling));
        pdeOrderNumber.setVisible(isCareer);
        for (QWidget* field :
             std::initializer_list<QWidget*>{&pdeEmployeeNumber, &pdeAssignmentNumber, &pddtWeekEnding, &pdckOverrideACAFee})
            field->setVisible(!isCareer);
        if (isCareer) {
            lines.SetColumnCaption("Pay / Bill Code", "Bill Code");
            for (const char* column : {"Pay Units", "Pay Rate", "Pay Extended"}) lines.SetColumnHidden(column, true);
            lines.SetTotals({"Bill Units", "Bill Extended"});
        } else {
            // Lines that aren't used are left out of the sums. Bill units also leave out fees,
            // whose units aren't hours worked; their amounts still count in the extended totals.
            lines.SetTotals({"Pay Units", "Pay Extended", "Bill Extended"}, [this](int row) { return slip_.all[row - 1].IsUsed(); });
            lines.SetTotals({"Bill Units"}, [this](int row) { return slip_.all[row - 1].IsUsed() && !slip_.IsFee(row - 1); });
        }
        pdeEmployeeNumber.SetLookup([this] { chooseAssignment(pdeEmployeeNumber.GetEditText()); });
        pdeOrderNumber.SetLookup([this] { chooseOrder(); });
        selection_ = new SelectionPanel(*this, entry_.branch);
        for (auto* list : content().findChildren<QTableView*>()) list->installEventFilter(this); // "*" saves, it finds no deduction
    }

    void FormShowing() override {
        FCaptionHeader = windowTitle();
        begin();
        TBaseOKCancelForm::FormShowing();
    }

    // --- A slip begins

    void begin() {
        // The flag stays set until begin() returns, also through showPerson(), so no cell that
        // closes meanwhile reaches the new lines.
        const QScopedValueRollback loading(isLoading_, true); // a cell that is left only now was the last slip's
        key_ = entry_.slip;
        otherPerson_ = false;
        // The old lines are dropped and the grid emptied before the fields are loaded; nothing of
        // the last slip can stay if the new one has no person yet.
        slip_ = {};
        showLines();
        for (TQORPanel* field : fields()) field->LoadNothing();
        for (QLabel* label : {&lblKind, &lblComment}) label->clear();
        isNew() ? propose() : load();
        // Taken after the fields are filled, so that weekLeft() does nothing until the user really
        // changes the date.
        week_ = pddtWeekEnding.GetDate();

        // Whose slip it is and for which week concerns pay and bill alike, so these fields open
        // only if both sides may be edited. A career invoice needs the bill side alone.
        const bool isOpen = (entry_.isCareer || entry_.editPayroll) && entry_.editBilling;
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pddtWeekEnding, &pddtStartDate, &pdeEmployeeNumber, &pdeOrderNumber})
            field->SetEn(isOpen);
        pdeDocumentNumber.SetEn(entry_.editBilling && hasDocuments_);
        pdcbCheckHandling.SetEn(entry_.editPayroll);
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdnumDaysWorked, &pdnumWeeksWorked, &pdckOverrideACAFee})
            field->SetEn(mayEdit());
        ClearChanges();
        deductions.Enable();

        // A person given by the caller goes before the stored one. A new slip without either stays
        // empty until somebody is chosen.
        if (!entry_.person.assignment.isEmpty())
            take({.employee = entry_.person.employee, .assignment = entry_.person.assignment});
        else if (!isNew())
            showPerson();
        focusFirst();
        if (!isNew() && MaySave() && !MayDo(BatchStatus::Read(entry_.batch), {}).changeBillingStatus)
            status().showMessage("What is posted stays as it is. Enter the difference in a new batch, such as -4.");
        if (entry_.isCareer && isNew()) afterwards(this, [this] { chooseOrder(); });
    }

    void propose() {
        pddtWeekEnding.SetDate(entry_.weekEnding);
        // Without a start date from the caller the week is taken as seven days: an end on the 14th
        // gives a start on the 8th.
        pddtStartDate.SetDate(entry_.startDate.isValid() ? entry_.startDate : entry_.weekEnding.addDays(-6));
        pdnumWeeksWorked.SetValue(1);
        // Set without its event, because overrideChanged() would work on lines that aren't there
        // yet. Checked for a career invoice, it also keeps the health care fee from being added.
        pdckOverrideACAFee.SetStateWithNoEvent(entry_.isCareer);
    }

    void load() {
        // Reads only the head of the slip. Its lines come later, when showPerson() asks for them
        // with the same key.
        const ResultSet head = db1.Query("SELECT * FROM AIM_Timecard WHERE TimecardKey = " + QString::number(key_));
        const auto stored = [&head](QStringView column) { return head.value(0, column); };
        pdeDocumentNumber.Load(stored(u"DocumentNumber"));
        pddtWeekEnding.Load(stored(u"WeekEnding"));
        pddtStartDate.Load(stored(u"StartDate"));
        pdnumDaysWorked.Load(stored(u"DaysWorked"));
        pdnumWeeksWorked.Load(stored(u"WeeksWorked"));
        stored_ = stored(u"AssignmentKey");
        pdeAssignmentNumber.Load(stored_);
        pdeEmployeeNumber.Load(stored(u"EmployeeKey"));
        pdeOrderNumber.Load(stored(u"OrderKey"));
        pdckOverrideACAFee.SetStateWithNoEvent(stored(u"HasOwnFee") == "1");
    }

    void focusFirst() {
        // Takes what the field holds now as seen, so that leaving it untouched doesn't open a
        // selection.
        typed_ = (entry_.isCareer ? pdeOrderNumber : pdeEmployeeNumber).GetEditText();
        // With a person the typing starts in the first line: in the pay units if the pay side is
        // open, in the bill rate for a career invoice, else in the bill units. Without one it
        // starts at the document number, if these are in use, or at the field that says whose slip
        // it is.
        if (hasPerson() && mayEdit())
            lines.EditCell(paySide() ? "Pay Units" : entry_.isCareer ? "Bill Rate" : "Bill Units", 1);
        else if (!mayEdit())
            lines.setFocus();
        else if (hasDocuments_)
            pdeDocumentNumber.FocusEdit();
        else
            (entry_.isCareer ? pdeOrderNumber : pdeEmployeeNumber).FocusEdit();
    }

    // --- Whose slip it is

    void employeeLeft() {
        const QString text = pdeEmployeeNumber.GetEditText();
        // Nothing happens if the text is the same, or if a new slip is left without a person.
        // Emptying the field of a stored slip does open the selection.
        if (text == typed_ || (text.isEmpty() && isNew())) return;
        chooseAssignment(text);
    }

    void chooseAssignment(const QString& search) {
        // Tests and sets the flag in one step. Leaving a field and a menu command can both lead
        // here, and only the first may open the panel.
        if (std::exchange(isChoosing_, true)) return;
        // Returns while the panel is still open; the answer runs later and has to clear the flag
        // on both ways. The search text is captured by value for that reason.
        selection_->Ask(search, pddtWeekEnding.GetDate(), {&content(), &menu()}, [this, search](const ChosenAssignment* picked) {
            isChoosing_ = false;
            if (!picked) {
                // Closing the panel after typing "Smi" empties the field, for that text names
                // nobody. A lookup of the employee who was already there leaves him in place.
                if (search != typed_) pdeEmployeeNumber.SetEditText({}); // whoever only looked changes nothing
                typed_ = pdeEmployeeNumber.GetEditText();
                return pdeEmployeeNumber.FocusEdit();
            }
            take(*picked);
            focusFirst();
        });
    }

    void take(const ChosenAssignment& picked) {
        pdeEmployeeNumber.SetEditText(picked.employee);
        // The same assignment picked again keeps the figures typed so far; only the grid is drawn
        // anew from slip_.
        if (pdeAssignmentNumber.GetEditText() == picked.assignment) return showLines(); // as they are
        pdeAssignmentNumber.SetEditText(picked.assignment);
        otherPerson_ = picked.assignment != stored_; // whoever comes back to the first has his rates again
        showPerson();
    }

    void orderLeft() {
        const QString text = pdeOrderNumber.GetEditText();
        if (text != typed_) chooseOrder();
    }

    void chooseOrder() {
        if (std::exchange(isChoosing_, true)) return;
        // The order list is answered within this call, so a guard can reset the flag on each
        // return. In chooseAssignment() the answer has to do that.
        const auto done = qScopeGuard([this] { isChoosing_ = false; });
        const QString ofBranch =
            entry_.branch.isEmpty()
                ? QString()
                : "AND OC.Order_ID IN (SELECT Order_ID FROM OrderMaster WHERE Branch_ID = " + QuotedStr(entry_.branch) + ")";
        std::optional<Picked> order;
        // Counts first, because a list without a single order to invoice would leave the user
        // guessing; he is told instead. The branch limits the count in the same way as it does the
        // message.
        if (db1.ExecuteCommand("SELECT COUNT(*) FROM OrderCareer OC WHERE OC.InvoiceIsApproved = 1 AND InvoicePrintDate IS "
                               "NULL " +
                               ofBranch) == "0")
            inform("All approved Career Orders have been invoiced" + QString(entry_.branch.isEmpty() ? "" : " for this branch"));
        else
            order = PickRecord({.screen = "OC01", .owner = entry_.branch});
        // An order that was typed but not picked is cleared, while a cancelled lookup leaves an
        // unchanged one standing.
        if (order || pdeOrderNumber.GetEditText() != typed_) pdeOrderNumber.SetEditText(order ? order->id : QString());
        typed_ = pdeOrderNumber.GetEditText();
        if (!order) return pdeOrderNumber.FocusEdit();
        // Set even if the same order is picked again, so a stored invoice is then removed and
        // stored anew on saving.
        otherPerson_ = true;
        showPerson();
        focusFirst();
    }

    void showPerson() {
        const WaitCursor wait;
        // The key goes along so that the lines of a stored slip can be found; it is negative for a
        // new one.
        const SlipSubject about = entry_.isCareer ? SlipSubject::OfPlacement(pdeOrderNumber.GetEditText(), key_)
                                                  : SlipSubject::OfAssignment(pdeAssignmentNumber.GetEditText(), key_);
        // Built apart and then put in place of slip_, with its settings made before a fee is
        // added.
        SlipLines slip(about.lines, codes_);
        slip.isNew = isNew();
        slip.followsAgain = followsAgain_;
        slip.addsHealthCareFee = !pdckOverrideACAFee.GetChecked();
        slip.vendor = about.vendor;
        // Only another person's lines get the fee proposed. A stored slip that is merely opened
        // keeps the lines it was saved with.
        if (otherPerson_ && slip.addsHealthCareFee) slip.AddHealthCareFee(); // his assignment's, or none
        // Has to follow the fee: the lines with their proposed fee are the starting point, and
        // only what is typed later counts as a change of the lines.
        slip.Stored();
        slip_ = slip;
        agreed_ = about.lines;
        showLines();

        if (entry_.isCareer) {
            lblEmployee.Load(about.name);
            lblAssignment.Load(about.fee + " / " + about.division);
            pddtStartDate.Load(about.start);
        } else {
            lblEmployee.Load(about.payrollID.isEmpty() ? "No Payroll on file for " + about.name : about.payrollID + ' ' + about.name);
            pdeEmployeeNumber.SetEditText(about.employee);
            lblAssignment.Load(about.customer);
            pdcbCheckHandling.Load(about.checkHandling);
        }
        lblComment.setText(about.comment);
        const bool isVendors = !about.vendor.isEmpty();
        // Sounds only for a new vendor slip; opening a stored one again is quiet.
        if (isVendors && isNew()) QApplication::beep();
        lblKind.setText((entry_.isCareer ? "Career Invoice : " + about.customer
                         : isVendors     ? "Vendor Timecard : " + about.vendorName
                                         : "Regular Timecard : " + about.customer) +
                        "      " + about.position + ' ' + about.billingCode);
        // The columns are addressed by their first captions even after "Vendor" has been shown, so
        // the captions can be set anew for each slip.
        for (const char* column : {"Units", "Rate", "Extended"})
            lines.SetColumnCaption(QString("Pay ") + column, (isVendors ? "Vendor " : "Pay ") + QString(column));
        // Enable() comes first, since it decides by the employee just set whether the page is
        // shown at all.
        deductions.Enable();
        deductions.Refresh();
    }

    // --- Its lines

    static QStringList texts(const SlipLine& line) {
        // The order must match the columns of the grid, because showLines() and showLine() place
        // these texts by position.
        return {line.code,
                line.description,
                FixedText(line.payUnits),
                FixedText(line.payRate),
                FixedText(line.billUnits),
                FixedText(line.billRate),
                FixedText(line.PayAmount()),
                FixedText(line.BillAmount())};
    }

    void showLines() {
        QStringList names;
        QList<QStringList> rows;
        for (const GridColumn& column : lines.Layout().columns) names.append(column.caption);
        for (const SlipLine& line : slip_.all) rows.append(texts(line));
        const QScopedValueRollback loading(isLoading_, true); // an open cell holds what stood there before
        lines.model().setRows(ResultSet::ofTexts(names, rows), lines.Layout());
        lines.SetRow(1);
        // The argument has no effect: the override works out from slip_ and the fields whether
        // anything is changed.
        ShowChanged(false);
    }

    void showLine(int index) {
        const QStringList now = texts(slip_.all[index]);
        // Writes only the cells whose text differs, as left() calls this for every line of the
        // slip.
        for (int column = 0; column < now.size(); ++column)
            if (lines.model().text(index, column) != now[column]) lines.model().setText(index, column, now[column]);
    }

    void take(SlipLines::Figure which) {
        // Indexed by the figure, so the captions must stand in the order of SlipLines::Figure.
        static constexpr const char* captions[] = {"Pay Units", "Pay Rate", "Bill Units", "Bill Rate"};
        // The amount is rounded to cents before the slip takes it, so sums are formed from the
        // figures that will be shown.
        slip_.Type(lines.GetRow() - 1, which, NearestCent(QORStrToCurr(lines.CellText(captions[which]))));
    }

    // Runs at each change while the cell is open. It updates the two amounts and the time worked,
    // but leaves the other figures of the line alone until left().
    void typing(SlipLines::Figure which) {
        take(which);
        const SlipLine& line = slip_.all[lines.GetRow() - 1];
        lines.SetCellText("Pay Extended", FixedText(line.PayAmount()));
        lines.SetCellText("Bill Extended", FixedText(line.BillAmount()));
        showTimeWorked();
        ShowChanged(true);
    }

    void left(SlipLines::Figure which) {
        // A cell closed by a redraw belongs to the lines before it; passing it on would change the
        // new ones.
        if (isLoading_) return;
        // Rates depend on the units, since hours taken back have rates of their own, so they are
        // proposed before the slip completes the line. A typed rate proposes nothing.
        if (which == SlipLines::PayUnits || which == SlipLines::BillUnits) proposeRates(lines.GetRow() - 1);
        slip_.Left(lines.GetRow() - 1, which);
        // All lines are refreshed, because the slip and not the grid knows which of them Left()
        // has touched.
        for (int i = 0; i < int(slip_.all.size()); ++i) showLine(i);
    }

    void weekLeft() {
        const QDate week = pddtWeekEnding.GetDate();
        // exchange stores the new date and returns the old one for the comparison, so the next
        // call compares with this one.
        if (week == std::exchange(week_, week)) return; // who only passes by changes nothing
        const qint64 days = pddtStartDate.GetDate().daysTo(week);
        // A start date out of sight has to follow the week: if the end moves from the 14th to the
        // 21st, a start on the 8th lies 13 days back and becomes the 15th. One that is visible
        // stays as the user left it.
        if (pddtStartDate.isHidden() && (days < 0 || days > 6)) pddtStartDate.SetDate(week.addDays(-6)); // nobody else would
        deductions.Enable();
        // Only these lines have rates that depend on the week, so the others keep theirs.
        for (int i = 0; i < int(slip_.all.size()); ++i)
            if (slip_.all[i].IsTakenBack()) {
                proposeRates(i);
                showLine(i);
            }
    }

    // Hours that are taken back cost what they did in their week.
    void proposeRates(int index) {
        // A stored slip keeps the rates it was saved with.
        if (!isNew()) return;
        const SlipLine& line = slip_.all[index];
        // Stays empty unless hours are taken back. Both rates then fall back on the agreed ones,
        // as they also do when the query yields no amount.
        ResultSet before;
        if (line.IsTakenBack())
            before =
                db1.Query(QString("SELECT PayRate, BillRate FROM dbo.SlipRate(%1, %2, %3, -1, -1)")
                              .arg(QuotedStr(pdeAssignmentNumber.GetEditText()), SQLDate(pddtWeekEnding.GetDate()), QuotedStr(line.code)));
        const auto rate = [&before](QStringView column, Currency agreed) {
            return PlainCurrency(before.value(0, column)).value_or(agreed);
        };
        slip_.Propose(index, rate(u"PayRate", agreed_[index].payRate), rate(u"BillRate", agreed_[index].billRate));
    }

    void showTimeWorked() {
        // Both fields are worked out anew from the lines with each figure typed, so a number
        // entered here by hand lasts only until the next one.
        pdnumDaysWorked.SetValue(slip_.Days());
        pdnumWeeksWorked.SetValue(slip_.Weeks());
    }

    void overrideChanged() {
        slip_.addsHealthCareFee = !pdckOverrideACAFee.GetChecked();
        // Checking the box leaves the lines as they are; only clearing it adds the fee and redraws
        // them.
        if (!slip_.addsHealthCareFee) return;
        slip_.AddHealthCareFee();
        for (int i = 0; i < int(slip_.all.size()); ++i) showLine(i);
    }

    // --- Saving

    bool eventFilter(QObject* edit, QEvent* event) override {
        // Handles the save key for the fields and lists this filter was installed on. Returning
        // true below keeps the character out of the edit.
        if (event->type() != QEvent::KeyPress || !isSaveKey(static_cast<QKeyEvent&>(*event)))
            return TBaseOKCancelForm::eventFilter(edit, event);
        runHandler([this] { bSaveClick(); });
        return true;
    }
    bool isSaveKey(const QKeyEvent& key) const {
        // "*" saves everywhere. "/" does so too, except while one of the two dates is half typed,
        // where it separates the parts: after "3" it belongs to the date.
        if (key.text() != "/") return key.text() == "*";
        return !pddtWeekEnding.IsHalfTyped() && !pddtStartDate.IsHalfTyped();
    }

    bool FormKeyDown(QKeyEvent& key) override {
        if (key.text() == ":" && lines.isAncestorOf(focusWidget())) { // else 7:30 becomes 730
            showError("Please enter units as decimals: 7.5 for 7:30.");
            if (auto* edit = qobject_cast<QLineEdit*>(focusWidget())) edit->selectAll(); // they are typed anew
            return true;
        }
        if (!isSaveKey(key)) return TBaseOKCancelForm::FormKeyDown(key);
        bSaveClick();
        return true;
    }

    bool leaveField() {                        // false: it refuses what it holds, or asks for something first
        if (lines.InvalidCell()) return false; // one is open also behind the page of deductions
        // A cell in the grid has been checked above. For another field the save variables come
        // first, because leaving it can open a selection; isChoosing_ is therefore looked at
        // afterwards.
        return lines.isAncestorOf(focusWidget()) || (InitializeSaveVariables() && !isChoosing_);
    }

    void bSaveClick() override {
        if (isSaving_ || isChoosing_ || !leaveField()) return;
        // Asks whose hours these are and ends there; the slip isn't saved by itself once somebody
        // has been picked.
        if (!hasPerson() && !slip_.IsEmpty()) // somebody else's hours: whose they are now has to be said
            return entry_.isCareer ? chooseOrder() : chooseAssignment({});
        if (!SaveSlip()) return;
        // With a next person the same window goes on, otherwise it closes.
        if (const auto next = tellDone()) {
            // Put together before begin(), which clears the name and the lines it is made of, and
            // shown after it.
            const QString stored = isStored_ ? wasStored() : QString();
            entry_.person = *next;
            begin();
            if (!stored.isEmpty()) status().showMessage(stored);
            return;
        }
        // Brings the slip into an unchanged state, so that FormCloseQuery() lets the window go
        // without asking.
        otherPerson_ = false;
        slip_.Stored();
        ClearChanges();
        close();
    }

    QString wasStored() const { // whoever types from a pile of papers sees where he is
        Currency hours;
        // Lines that are plain amounts aren't hours: with pay units of 32 and 8 and a bonus, the
        // sum is 40.
        for (const SlipLine& line : slip_.all)
            if (!line.isAmount) hours += line.payUnits;
        return "Saved: " + lblEmployee.GetEditText() + (entry_.isCareer ? QString() : ", " + FixedText(hours) + " hours");
    }

    // Without a callback there is no next slip, which makes bSaveClick() close the window.
    std::optional<SlipEntry::Person> tellDone() { return entry_.next ? entry_.next(isStored_) : std::nullopt; }

    // True means that the caller may go on, not that something was written: an unchanged slip and
    // a new empty one return true as well. isStored_ holds the difference.
    bool SaveSlip() {
        const QScopedValueRollback saving(isSaving_, true);
        isStored_ = false;
        if (!isChanged()) return true;
        // An empty slip isn't stored. With the user's consent a stored one is deleted, and a new
        // one is simply dropped.
        const bool isEmpty = slip_.IsEmpty();
        if (isEmpty && askOnce(dropsAlways_,
                               "A timecard cannot be saved if it has neither pay nor bill amount totals.\r\n\r\nIf you "
                               "click \"No\", you will go back to the editing screen.\r\n\r\nWould you like to delete "
                               "this empty timecard?\r\n",
                               MessageType::Confirmation, {Answer::Yes, Answer::No}) != Answer::Yes)
            return false;
        if (isEmpty && isNew()) return true;

        isStored_ = store(isEmpty);
        if (!isStored_) showError("Timecards cannot be changed in this batch because it is currently being processed in Dynamics.");
        return isStored_;
    }

    bool store(bool isEmpty) { // false: the back office has taken the batch since it was opened
        const WaitCursor wait;
        Transaction transaction;
        // Filled either by ReopenBatch() or by StoreSlip() through its pointer; isTaken() gives a
        // meaningful answer only after one of them.
        BatchStatus before;
        const auto isTaken = [&] {
            const BatchActions may = MayDo(before, {});
            // Looks only at the sides that this window edits: a batch closed for pay still takes
            // changes from somebody who edits the bill side alone.
            return (paySide() && !may.editPayroll) || (entry_.editBilling && !may.editBilling);
        };
        int key = key_;
        // A slip that passes to another person isn't changed in place. It is deleted and stored
        // under a new key, in the same transaction.
        const bool isRemoved = !isNew() && (isEmpty || otherPerson_);
        ResultSet fromFile; // a customer's own numbers stay with his hours, whoever worked them
        if (isRemoved) {
            before = ReopenBatch(entry_.batch);
            if (isTaken()) return false;
            // Read before the deletion below, which takes the row away.
            fromFile = db1.Query(
                "SELECT PONumber, InvoiceField01Data, InvoiceField02Data, InvoiceField03Data, (SELECT Customer_ID FROM OrderAssignment "
                "WHERE Assignment_ID = AssignmentKey) FROM AIM_Timecard WHERE TimecardKey = " +
                QString::number(key_));
            db1.Execute("EXECUTE QORAIM_TimeCardDelete " + QString::number(key_));
            // From here on it is stored like a new slip.
            key = -1;
        }
        if (!isEmpty) {
            // After a removal the batch has been reopened already, so no pointer is passed and the
            // status from then stays in force.
            key = StoreSlip(key, head(), slip_, isRemoved ? nullptr : &before);
            // Returning here skips the commit, for the deletion above as well as for what has just
            // been written.
            if (isTaken()) return false;
            if (fromFile.rowCount())
                db1.ExecuteWith("EXECUTE QORAIM_CARD_KEEP_NUMBERS ?, ?, ?, ?, ?, ?",
                                {QString::number(key), fromFile.value(0, 0), fromFile.value(0, 1), fromFile.value(0, 2),
                                 fromFile.value(0, 3), fromFile.value(0, 4)});
            // Check handling is kept with the employee and not with the slip, so it has its own
            // procedure, but it shares the transaction and stands or falls with the slip.
            if (pdcbCheckHandling.CheckChange()) {
                TStoredProcedure change("QOREMP_CheckHandling");
                change["EmployeeKey"].SetAsString(pdeEmployeeNumber.GetEditText());
                change["HandlingCode"].SetAsString(pdcbCheckHandling.GetCDCode());
                change.Execute();
            }
            keepWeek();
        }
        const auto isNewLine = [](const SlipLine& line) { return !line.key && line.IsUsed(); }; // would be paid twice
        // The flag is true only if a stored slip was changed in place and no used line is new.
        // Every insertion, also after a removal or of a single line, makes it false.
        transaction.commit(!isNew() && !isRemoved && std::ranges::none_of(slip_.all, isNewLine));
        return true;
    }

    void keepWeek() { // for the next slip, unless this one only corrects another batch's
        const QDate week = pddtWeekEnding.GetDate();
        if (!week.isValid()) return;
        // If the assignment already has a slip for this other week in another batch, this one is
        // taken for a correction, and the next slip is proposed with the former week.
        if (week != entry_.weekEnding &&
            db1.DoesTableRowExist("AIM_Timecard",
                                  QString("AssignmentKey = %1 AND WeekEnding = %2 AND BatchKey <> %3")
                                      .arg(QuotedStr(pdeAssignmentNumber.GetEditText()), SQLDate(week), QString::number(entry_.batch))))
            return;
        entry_.weekEnding = week;
        entry_.startDate = pddtStartDate.GetDate();
    }

    SlipHead head() const {
        // The subject is the order for a career invoice and the assignment otherwise; isCareer
        // goes along to tell which.
        return {.batch = entry_.batch,
                .isCareer = entry_.isCareer,
                .about = (entry_.isCareer ? pdeOrderNumber : pdeAssignmentNumber).GetEditText(),
                .document = pdeDocumentNumber.GetEditText(),
                .weekEnding = pddtWeekEnding.GetDate(),
                .startDate = pddtStartDate.GetDate(),
                .days = int(pdnumDaysWorked.GetValue()),
                .weeks = int(pdnumWeeksWorked.GetValue()),
                .hasOwnFee = !entry_.isCareer && pdckOverrideACAFee.GetChecked()};
    }

    bool FormCloseQuery() override {
        // An open selection has to be answered first, since its answer works on this window.
        if (isChoosing_) return false;
        // A new slip with a person counts as changed through otherPerson_ alone. Without this
        // test, closing the window on an untouched proposal would ask whether to save it.
        const bool isProposal = // nobody has typed anything into it yet
            isNew() && hasPerson() && slip_.IsEmpty() && !slip_.IsChanged() && !pdeDocumentNumber.CheckChange();
        if (isHidden() || isProposal || !isChanged()) return true;
        // Without a person the slip can't be saved, so the only question is whether to give it up.
        if (!hasPerson())
            return askOnce(leavesAlways_,
                           QString("No %1 Number has been assigned to this\r\nTallyrow and changes have been "
                                   "made.\r\n\r\nAre you sure you want to cancel?")
                               .arg(entry_.isCareer ? "Order" : "Employee"),
                           MessageType::Warning, {Answer::Yes, Answer::No}) == Answer::Yes;
        switch (askOnce(savesAlways_, "Changes were made.\r\n\r\nSave changes?", MessageType::Warning,
                        {Answer::Yes, Answer::No, Answer::Cancel}, Answer::No)) { // half a slip would be paid
        case Answer::Yes:
            // If a field refuses its content or saving fails, the window stays open with
            // everything that was typed.
            if (!leaveField() || !SaveSlip()) return false;
            // The caller still learns of the stored slip, but the next person it may name is
            // ignored, because the user is leaving.
            tellDone();
            return true;
        case Answer::No: return true;
        default: return false;
        }
    }
};

} // namespace

// Returns when the window is closed. The entry then holds the last person, week and start date,
// and possibly cleared edit flags.
void EnterSlips(SlipEntry& entry) { TfrmTallyrowAdvanced(entry).ShowModal(); }
