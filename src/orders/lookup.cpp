#include "orders/lookup.h"

#include "controls/fields/combo.h"
#include "controls/widgets/side_menu.h"
#include "controls/widgets/wrapping_box.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "orders/order_actions.h"
#include "screens/forms/list_form.h"
#include "screens/mailing.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QBoxLayout>
#include <QCheckBox>
#include <QKeyEvent>
#include <QMenu>
#include <QPushButton>
#include <QRadioButton>
#include <QScopedValueRollback>
#include <array>

namespace {

enum Whose { Everybodys, OfUser, OfBranch };
enum Box {
    Career,
    Temp,
    Active,
    Unfilled,
    Inquiry,
    NotPosted,
    Submitted,
    Posted,
    Removed,
    Expired,
    HardBooked,
    SoftBooked,
    ExpiredEnd,
    BoxCount
};
constexpr Box firstOfAssignments = HardBooked;

constexpr std::pair<const char*, const char*> boxes[BoxCount] = {{"pdckCareer", "&Career"},
                                                                 {"pdckTemp", "&Temp"},
                                                                 {"pdckActive", "Acti&ve"},
                                                                 {"pdckUnfilled", "U&nfilled"},
                                                                 {"pdckInquiry", "&Inquiry"},
                                                                 {"pdckNotPosted", "Not Poste&d"},
                                                                 {"pdckSubmitted", "&Submitted"},
                                                                 {"pdckPosted", "&Posted"},
                                                                 {"pdckRemoved", "&Removed"},
                                                                 {"pdckExpired", "&Expired"},
                                                                 {"pdckHardBooked", "&Hard Booked"},
                                                                 {"pdckSoftBooked", "&Soft Booked"},
                                                                 {"pdckExpiredEnd", "Show Only E&xpired Estimated End Dates"}};

// What was looked for last holds for all lists until the program ends.
struct {
    Whose whose = OfUser;
    QString user, branch; // empty: those of whoever is logged in
    std::array<bool, BoxCount> ticked = {true, true, true, true, true, true, true, true, true, true, true, true, false};
} filter;

constexpr int convertAssignment = 7;

// Who lets the user choose: which view the list has, and whether there is a choice between them.
struct Purpose {
    const char *screen, *title;
    enum Views { Orders, Assignments, Both } views = Orders;
};
constexpr const char* usualTitle = "Order / Assignment Lookup";
constexpr Purpose purposes[] = {
    {"OM02", usualTitle}, // in the order of ChooseOrder::For
    {"OM02", usualTitle, Purpose::Assignments},
    {"OM02", usualTitle},
    {"OM02", usualTitle, Purpose::Both},
    {"ZS05", "ZentraSEARCH - Add to Existing ZentraMATCH", Purpose::Both},
    {"ZM11", "ZentraMATCH - Add to Existing Order's ZentraMATCH", Purpose::Both},
};

class TfrmOrderAssignmentLookUp : public TBaseViewGridForm {
public:
    explicit TfrmOrderAssignmentLookUp(bool assignments)
        : TBaseViewGridForm("OM02"), assignments_(assignments), purpose_{"OM02", usualTitle, Purpose::Both} {}
    explicit TfrmOrderAssignmentLookUp(const ChooseOrder& wanted)
        : TBaseViewGridForm(purposes[wanted.purpose].screen), assignments_(purposes[wanted.purpose].views == Purpose::Assignments),
          pick_(true), temporaryOnly_(wanted.purpose == ChooseOrder::Offer), batchBranch_(wanted.branch),
          purpose_(purposes[wanted.purpose]) {}
    QString Key() const override { return pick_ ? "PICK" : QString(); }
    const ChosenOrder& chosen() const { return chosen_; }
    void ShowView(bool assignments) { (assignments ? btnAssignmentView : btnOrderView).click(); }

private:
    QRadioButton& rbAll = *new QRadioButton("A&ll");
    QRadioButton& rbUser = *new QRadioButton("&User");
    QRadioButton& rbBranch = *new QRadioButton("&Branch");
    TQORCombo& pdcbUser = *new TQORCombo;
    TQORCombo& pdcbBranch = *new TQORCombo;
    QPushButton& btnOrderView = *new QPushButton("Order Vie&w");
    QPushButton& btnAssignmentView = *new QPushButton("&Assignment View");
    std::array<QCheckBox*, BoxCount> boxes_{};
    bool assignments_, pick_ = false, temporaryOnly_ = false, searching_ = true; // not before it is shown
    const QString batchBranch_;
    const Purpose purpose_;
    ChosenOrder chosen_;

    void FormCreating() override {
        placeFilter();
        TBaseViewGridForm::FormCreating();
        const auto offer = [this](const char* caption, const char* screen) {
            menu().addItem(caption, [screen] { OpenScreen({.screen = screen}); })->setEnabled(!pick_ && MayAdd(screen));
        };
        offer("New Temp Order", "OM01");
        offer("New Career Order", "OM08");
        offer("New Job Library Order", "JOBLIBRARY");
        menu().addItem("Email Selected", [this] { emailSelected(); });
        if (!pick_) SetRowActions([this](QMenu& offers) { fillRowMenu(offers); });
        ShowChangesOf("OrderMaster OrderCareer OrderAssignment ORDER_SCHEDULE");
    }

    // --- What is listed

    void placeFilter() {
        auto& panel = widget("pnlTop", new QWidget);
        auto* rows = new QVBoxLayout(&panel);
        rows->setContentsMargins(0, 0, 0, 0);
        const auto row = [&]() -> WrappingBox& {
            auto* holder = new QWidget;
            rows->addWidget(holder);
            auto* made = new WrappingBox(holder);
            made->setContentsMargins(0, 0, 0, 0);
            return *made;
        };
        placeWhose(row());
        makeViews();
        WrappingBox& second = row();
        second.setSpacing(14);
        placeBoxes(second);
    }

    void placeWhose(WrappingBox& row) {
        pdcbUser.SetCodes("CFG_UserProfile");
        pdcbBranch.SetCodes("CFG_BranchProfile");
        const std::pair<const char*, QWidget*> controls[] = {{"rbAll", &rbAll},
                                                             {"rbUser", &rbUser},
                                                             {"pdcbUser", &pdcbUser},
                                                             {"rbBranch", &rbBranch},
                                                             {"pdcbBranch", &pdcbBranch},
                                                             {"btnOrderView", &btnOrderView},
                                                             {"btnAssignmentView", &btnAssignmentView}};
        for (const auto& [name, control] : controls) {
            if (control == &btnOrderView) row.addStretch();
            control->setObjectName(name);
            row.addWidget(control);
        }
        for (TQORCombo* combo : {&pdcbUser, &pdcbBranch}) {
            combo->AllowClear = false;
            combo->setMaximumWidth(190);
            combo->OnChange([this] { search(); });
        }
        for (QRadioButton* choice : {&rbAll, &rbUser, &rbBranch})
            connect(choice, &QRadioButton::clicked, this, handler([this] { chooseWhose(); }));
    }

    void makeViews() {
        for (QPushButton* view : {&btnOrderView, &btnAssignmentView}) { // one of them is pressed; Tab reaches both
            view->setCheckable(true);
            view->setAutoDefault(false);
            connect(view, &QPushButton::clicked, this, handler([this, view] { showView(view == &btnAssignmentView); }));
        }
        btnOrderView.setEnabled(purpose_.views != Purpose::Assignments);
        btnAssignmentView.setEnabled(purpose_.views != Purpose::Orders);
    }

    void placeBoxes(WrappingBox& row) {
        for (int i = 0; i < BoxCount; ++i) {
            boxes_[i] = new QCheckBox(boxes[i].second);
            boxes_[i]->setObjectName(boxes[i].first);
            connect(boxes_[i], &QCheckBox::clicked, this, handler([this] { search(); }));
            row.addWidget(boxes_[i]);
        }
        row.addStretch();
    }

    void FormShow() override {
        setWindowTitle(purpose_.title);
        {
            const QScopedValueRollback starting(searching_, true);
            for (int i = 0; i < BoxCount; ++i) boxes_[i]->setChecked(filter.ticked[i]);
            if (temporaryOnly_)
                for (const Box type : {Temp, Career}) {
                    boxes_[type]->setChecked(type == Temp);
                    boxes_[type]->setEnabled(false);
                }
            rbBranch.setVisible(batchBranch_.isEmpty()); // it is given
            select(pdcbUser, filter.user, User.ID);
            select(pdcbBranch, filter.branch, User.branch_id);
            (filter.whose == Everybodys ? rbAll : filter.whose == OfBranch && batchBranch_.isEmpty() ? rbBranch : rbUser).setChecked(true);
            chooseWhose();
        }
        searching_ = false;
        showView(assignments_);
    }

    static void select(TQORCombo& combo, const QString& last, const QString& own) {
        combo.SelectCode(last.isEmpty() ? own : last);
        if (combo.GetCDCode().isEmpty()) combo.SetItemIndex(0);
    }

    void chooseWhose() {
        pdcbUser.setVisible(rbUser.isChecked());
        pdcbBranch.setVisible(rbBranch.isChecked());
        search();
    }

    void showView(bool assignments) {
        assignments_ = assignments;
        btnOrderView.setChecked(!assignments);
        btnAssignmentView.setChecked(assignments);
        for (int i = 0; i < BoxCount; ++i) boxes_[i]->setVisible(assignments == (i >= firstOfAssignments));
        viewGridSQL().SetQORSQLProcedure(procedure());
        search();
        if (!pick_) Q_EMIT menu().OptionsMenu()->menu()->aboutToShow(); // the keys of the other view's actions
    }

    const char* procedure() const {
        if (assignments_) return db1.Config(Key::ShowCommissionPlan) ? "GRID_LOOKUP_ASSIGNMENT_COMMISSION_PLAN" : "GRID_LOOKUP_ASSIGNMENT";
        return db1.Config(Key::AlternateOrderView) ? "GRID_LOOKUP_ALTERNATE_ORDER"
               : IsDataFrenzyActivated()           ? "GRID_LOOKUP_DATAFRENZY_ORDER"
                                                   : "GRID_LOOKUP_ORDER";
    }

    void keepFilter() {
        filter.whose = rbAll.isChecked() ? Everybodys : rbUser.isChecked() ? OfUser : OfBranch;
        const auto other = [](const TQORCombo& combo, const QString& own) {
            const QString code = combo.GetCDCode();
            return code.compare(own, Qt::CaseInsensitive) ? code : QString();
        };
        filter.user = other(pdcbUser, User.ID);
        filter.branch = other(pdcbBranch, User.branch_id);
        for (int i = 0; i < BoxCount; ++i)
            if (boxes_[i]->isEnabled()) filter.ticked[i] = boxes_[i]->isChecked();
    }
    bool ticked(Box box) const { return boxes_[box]->isChecked(); }

    void search() {
        if (searching_) return;
        const QScopedValueRollback searching(searching_, true);
        const WaitCursor wait;
        if (!ticked(Career) && !ticked(Temp)) boxes_[Career]->setChecked(true);
        keepFilter();
        QStringList arguments = {filter.whose == OfUser ? QuotedStr(pdcbUser.GetCDCode()) : "NULL",
                                 filter.whose == OfBranch ? QuotedStr(pdcbBranch.GetCDCode()) : "NULL"};
        const auto add = [&](std::initializer_list<Box> flags) {
            for (const Box flag : flags) arguments.append(SQLBit(ticked(flag)));
        };
        if (assignments_) {
            add({ExpiredEnd, SoftBooked, HardBooked});
            arguments.append(QuotedStr(batchBranch_));
        } else {
            add({Active, Unfilled, Inquiry});
            const char* types = !ticked(Career) ? "2" : !ticked(Temp) ? "3" : "1";
            arguments += {QuotedStr(batchBranch_), types, "NULL"};
            add({NotPosted, Submitted, Posted, Removed, Expired});
        }
        viewGridSQL().RefreshSQL(arguments.join(", "));
        ShowCount(assignments_ ? "assignment" : "order", assignments_ ? "assignments" : "orders",
                  filter.whose == OfUser && filter.user.isEmpty()
                      ? QString("You own no %1 yet that fits the choices above. \"Branch\" shows the others.")
                            .arg(assignments_ ? "assignment" : "order")
                      : QString("No %1 fits the choices above").arg(assignments_ ? "assignment" : "order"));
        if (viewGridSQL().GetRowCount() > 0) viewGridSQL().setFocus();
    }
    void mnuRefreshClick() override { search(); }

    // --- What a row offers

    QString cell(const char* caption) const { return viewGridSQL().CellText(caption); }
    QString master() const {
        if (assignments_) return "OA02";
        return cell("Type").startsWith(u'C') ? "OM08" : "OM01";
    }

    void EnableDisable() override {
        if (!pick_ && !CanOpen(master())) menu().Enable("Select", false);
        menu().Enable("Email Selected", assignments_ && CanOpen("EMAIL"));
    }

    void mnuSelectClick() override {
        if (viewGridSQL().GetRow() == 0) return; // the other view could not be read
        if (pick_ && assignments_ == (purpose_.views == Purpose::Assignments)) {
            chosen_ = assignments_ ? ChosenOrder{.order = cell("Order ID"),
                                                 .customer = cell("Customer / Division"),
                                                 .assignment = cell("Assignment ID"),
                                                 .name = cell("Name")}
                                   : ChosenOrder{cell("Order ID"), cell("Customer / Division"), cell("Description")};
            return TBaseViewGridForm::mnuSelectClick();
        }
        if (QORSecurityManager.HasFormIDSecurity(master())) OpenScreen({.screen = master(), .record = RowKey()});
    }

    void fillRowMenu(QMenu& offers) {
        const auto key = [this] { return RowKey(); };
        if (assignments_) {
            AddRecordActions(offers, TQORContext::Assignment, key);
            const bool inProcess = !db1.Config(Key::IncludeSoftBookIntoCounts) && cell("Soft Booked") == "Yes";
            for (QAction* action : offers.actions())
                if (action->data() == convertAssignment && inProcess) action->setEnabled(false);
            return;
        }
        OfferOrderActions(offers, viewGridSQL());
    }

    void emailSelected() {
        const QString tick = "Email ?";
        // The history is written for the assignments.
        const QStringList assignments = viewGridSQL().CheckedValues("Assignment Key", tick);
        if (!WriteToTicked(viewGridSQL(), tick, "Email Address", {.screen = "EMAIL", .owner = assignments.join(u';'), .context = "EM"},
                           "Employee Key"))
            inform("No employees have been selected");
    }

    bool FormKeyDown(QKeyEvent& key) override {
        const char* item = key.key() == Qt::Key_F4 && key.modifiers() == Qt::NoModifier      ? "New Temp Order"
                           : key.key() == Qt::Key_F5 && key.modifiers() == Qt::ShiftModifier ? "New Career Order"
                                                                                             : nullptr;
        if (!item) return TBaseViewGridForm::FormKeyDown(key);
        menu().MenuItemByCaption(item)->trigger(); // nothing while it is grey
        return true;
    }
};

} // namespace

void LoadOrderAssignmentLookup(bool assignments) {
    if (auto* open = g_wq.FindForm<TfrmOrderAssignmentLookUp>({})) {
        open->ShowView(assignments);
        open->BringForward();
    } else
        ShowScreen<TfrmOrderAssignmentLookUp>({}, assignments);
}

std::optional<ChosenOrder> PickOrder(const ChooseOrder& wanted) {
    if (g_wq.NewWindow() < 0) return {};
    TfrmOrderAssignmentLookUp list(wanted);
    if (list.ShowModal() != QDialog::Accepted || list.chosen().order.isEmpty()) return {};
    return list.chosen();
}
