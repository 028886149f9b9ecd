#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "screens/forms/record_form.h"
#include "screens/records/record_changes.h"
#include "shell/every_screen.h"
#include "shell/screens.h"
#include "support/demo.h"
#include "support/windows.h"

#include <QAction>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QSet>

namespace {

// Presses whatever can be pressed, each command once, agrees to everything, and listens to what the server says to it.
class Hand : public MessagePresenter {
public:
    Hand() { setMessagePresenter(this); }
    ~Hand() override { setMessagePresenter(nullptr); }

    void Visit(const QString& name, const std::function<void()>& open) {
        at_ = name;
        pressed_.clear();
        const Watch dialogs(*this);
        runHandler(open);
        Visited = g_wq.forms();
        for (bool any = true; any;) { // what they open, too
            any = false;
            const QWidgetList windows = QApplication::topLevelWidgets();
            for (const QPointer<QWidget>& window : QList<QPointer<QWidget>>(windows.begin(), windows.end()))
                if (window && window->isVisible() && isNew(*window)) {
                    any = true;
                    pressAll(*window);
                }
        }
        CloseEverything();
    }

    std::function<void(const QString& command, const QString& text)> OnMessage;
    std::function<void(const QString& command)> OnDone; // with all that it has opened
    QList<TBForm*> Visited;                             // opened by no command

    Answer ask(const Question& question) override {
        hear(question.text);
        for (const Answer yes : {Answer::Yes, Answer::OK})
            if (question.buttons.contains(yes)) return yes;
        return Answer::Cancel;
    }
    void show(const TMessageList& messages) override {
        for (const TMessageRecord& message : messages) hear(message.MessageString);
    }

private:
    // Dialogs and menus that open while something is pressed; the innermost watch sees them.
    class Watch {
    public:
        explicit Watch(Hand& hand) : hand_(hand), outer_(std::exchange(hand.watch_, this)), before_(QApplication::activeModalWidget()) {
            QObject::connect(&look_, &QTimer::timeout, &look_, [this] {
                if (hand_.watch_ != this || std::exchange(isBusy_, true)) return;
                const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget()));
                if (auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget())) {
                    hand_.choose(*menu);
                } else if (dialog && dialog != before_) {
                    ++hand_.opened_;
                    if (!outer_ || !outer_->outer_) hand_.pressAll(*dialog);
                    if (dialog) dialog->done(QDialog::Rejected);
                }
                isBusy_ = false;
            });
            look_.start(1);
        }
        ~Watch() { hand_.watch_ = outer_; }

    private:
        Hand& hand_;
        Watch* outer_;
        const QWidget* before_;
        QTimer look_;
        bool isBusy_ = false;
    };

    void hear(const QString& text) const {
        if (OnMessage) OnMessage(at_ + ", " + command_, text);
    }

    bool isNew(const QWidget& window) {
        const QString name = typeid(window).name() + window.property("screenID").toString();
        if (seen_.contains(name)) return false;
        seen_.insert(name);
        return true;
    }

    // What only opens a window does so everywhere.
    void press(const QString& caption, const std::function<void()>& command, const QString& window = {}) {
        static const QSet<QString> leave{"close", "cancel", "exit", "help", "print grid", "refresh", ""};
        const QString name = QORConvertMenuCaption(caption);
        if (leave.contains(name) || (window.isEmpty() && openers_.contains(name)) || pressed_.contains(window + name)) return;
        pressed_.insert(window + name);
        command_ = name;
        const auto before = opened_ + g_wq.forms().size();
        ++depth_;
        runHandler(command);
        QCoreApplication::processEvents();
        if (--depth_ == 0 && OnDone) OnDone(at_ + ", " + name);
        if (opened_ + g_wq.forms().size() > before) openers_.insert(name);
    }

    void choose(QMenu& menu) {
        const Watch dialogs(*this);
        const QPointer<QMenu> open(&menu);
        for (const QPointer<QAction> action : menu.actions())
            if (action && action->isEnabled() && !action->menu()) press(action->text(), [&] { action->trigger(); });
        if (open) open->close();
    }

    void pressAll(QWidget& widget) {
        const Watch dialogs(*this);
        const QPointer<QWidget> window(&widget);
        const QString kind = typeid(widget).name();
        QCoreApplication::processEvents();
        const auto each = [&](const auto& all, const auto& use) {
            for (const auto& one : all)
                if (window && window->isVisible() && one && one->isEnabled()) use(*one);
        };
        if (const auto* fields = dynamic_cast<const FormFields*>(window.get()))
            for (TQORPanel* field : fields->fields())
                if (!field->A_QORTColumn.isEmpty() && !field->IsReadOnly()) field->SetDataValueChanged(true); // saved as it is
        QList<QPointer<QAction>> actions;
        for (const TQORSmoothMenu* menu : window->findChildren<TQORSmoothMenu*>())
            for (QAction* item : menu->items())
                if (!item->menu())
                    actions.append(item);
                else if (item->isEnabled())
                    for (QAction* sub : item->menu()->actions()) actions.append(sub);
        QList<QPointer<TQORGridSQL>> grids;
        for (TQORGridSQL* grid : window->findChildren<TQORGridSQL*>())
            if (grid->isVisible() && grid->GetRowCount() > 0) grids.append(grid);
        QList<QPointer<QPushButton>> buttons;
        for (QPushButton* button : window->findChildren<QPushButton*>())
            if (button->isVisible()) buttons.append(button);

        each(grids, [](TQORGridSQL& grid) {
            QContextMenuEvent click(QContextMenuEvent::Keyboard, {5, 5}, grid.mapToGlobal(QPoint(5, 5)));
            QApplication::sendEvent(&grid, &click);
        });
        each(buttons, [&](QPushButton& button) {
            press(
                button.text(), [&] { button.click(); }, kind);
        });
        each(actions, [&](QAction& action) {
            press(
                action.text(), [&] { action.trigger(); }, kind);
        });
    }

    int depth_ = 0;
    qsizetype opened_ = 0; // dialogs
    QSet<QString> seen_, openers_, pressed_;
    QString at_, command_;
    Watch* watch_ = nullptr;
};

} // namespace

// Whoever may only look is offered nothing that writes, and no empty record that he couldn't store.
TEST(Commands, OfReadersWriteNothing) {
    DemoSession session;
    Define("UPDATE SecurityGroupObject SET AccessLevel = CASE ObjectType WHEN 'Feature' THEN 3 ELSE 2 END "
           "FROM SecurityGroupObject RIGHTS INNER JOIN SecurityObject OBJECT ON OBJECT.Object_ID = RIGHTS.Object_ID");
    LogIn(session.source(), "GRACE");
    QString closed;
    for (const QString& table : db1.Query("SELECT name FROM SYSOBJECTS WHERE type = 'U' AND name NOT IN ('CFG_Lock', 'HISTORY_SYSTEM_SM', "
                                          "'UserProfileSettings', 'ZMColumnData')")
                                    .texts())
        closed +=
            QString("EXECUTE ('CREATE TRIGGER [%1_Closed] ON [%1] AFTER INSERT, UPDATE, DELETE AS THROW 50000, ''Nobody writes %1.'', 1') ")
                .arg(table);
    Define(closed);
    RegisterAllScreens();
    const Desktop desktop;
    Hand hand;
    hand.OnMessage = [](const QString& command, const QString& text) {
        EXPECT_FALSE(text.contains("Nobody writes") || text.contains("permission was denied"))
            << command.toStdString() << ": " << text.toStdString();
    };
    hand.OnDone = [&](const QString& command) {
        for (TBForm* form : g_wq.forms())
            if (const auto* record = qobject_cast<TBaseForm*>(form); record && record->Key().isEmpty() && !hand.Visited.contains(form)) {
                const QAction* save = record->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Save");
                EXPECT_TRUE(!save || save->isEnabled()) << command.toStdString() << " leads to " << record->windowTitle().toStdString();
            }
    };
    const QStringList closedToHim{"AD01",           "APPEARANCE",   "FERROWDOCUMENT", "IMPORTCSV", "RESUMEFILES",
                                  "RESUMEKEYWORDS", "RESUMESKILLS", "SECURITY",       "USERS"}; // nothing that he sees leads there
    VisitEveryScreen([&](const QString& name, const std::function<void()>& open) {
        if (!closedToHim.contains(name)) hand.Visit(name, open);
    });
}

// Who shows a record, or a list of its kind, hears of whatever has changed it.
TEST(Commands, TellWhatTheyHaveChanged) {
    DemoSession session;
    Define("CREATE TABLE Changed (Name varchar(128))");
    QStringList told;
    QObject listener;
    const QMap<QString, QString> others{{"OrderMaster", "OrderAssignment"}, // who shows the first hears of the second, too
                                        {"OrderMasterPayCodes", "OrderMaster"},
                                        {"OrderAssignmentPayCodes", "OrderAssignment"},
                                        {"ZMDetail", "ZentraMATCHSearches"}};
    for (const char* name : {"BankMaster",
                             "CFG_BranchProfile",
                             "ContactMaster",
                             "CustomerBillingProfile",
                             "CustomerCompetitor",
                             "CustomerCreditDetail",
                             "CustomerMaster",
                             "DivisionCareerMaster",
                             "DivisionMaster",
                             "DivisionProject",
                             "EmployeeCredentials",
                             "EmployeeEducation",
                             "EmployeeMaster",
                             "EmployeePastEmployer",
                             "EmployeePRMaster",
                             "EmployeeSkill",
                             "History",
                             "HistoryTemplate",
                             "JobBillCode",
                             "ONBOARDING_REQUESTS",
                             "OrderAssignment",
                             "OrderAssignmentPayCodes",
                             "OrderCareer",
                             "OrderCareerSupplement",
                             "OrderMaster",
                             "OrderMasterPayCodes",
                             "OrderSearches",
                             "ORDER_SCHEDULE",
                             "Planner",
                             "portal_jobs_applied",
                             "PRHist",
                             "ResumeLex",
                             "ResumeStatus",
                             "USERROLE",
                             "VendorAffiliated",
                             "WCPolicy",
                             "WorksiteSupplement",
                             "ZentraMATCHSearches",
                             "ZentraSEARCHLibrary",
                             "ZMDetail",
                             "EMPLOYEE_MICRO_AVAILABILITY"}) {
        const QString table = name; // an entry of the history is written anew when somebody's name is
        Define(QString("CREATE TRIGGER %1_Changed ON %1 AFTER INSERT, %2 DELETE AS INSERT INTO Changed SELECT TOP 1 '%1' FROM "
                       "(SELECT 1 AS One FROM inserted UNION ALL SELECT 1 FROM deleted) X")
                   .arg(table, table == "History" ? "" : "UPDATE,"));
        recordChanges.Listen(&listener, table + u' ' + others.value(table), [&, table](const QString&, QObject*) { told.append(table); });
    }
    RegisterAllScreens();
    const Desktop desktop;
    Hand hand;
    hand.OnDone = [&](const QString& command) {
        for (TBForm* form : g_wq.forms())
            EXPECT_TRUE(hand.Visited.contains(form) || !form->windowTitle().endsWith(" - "))
                << command.toStdString() << " leads to nobody's " << form->windowTitle().toStdString();
        for (const QString& table : db1.Query("SELECT DISTINCT Name FROM Changed").texts())
            EXPECT_TRUE(told.contains(table)) << command.toStdString() << " says nothing of " << table.toStdString();
        db1.Execute("DELETE FROM Changed");
        told.clear();
    };
    VisitEveryScreen([&](const QString& name, const std::function<void()>& open) {
        if (name != "RESUMEFILES") hand.Visit(name, open); // reads them all
    });
}
