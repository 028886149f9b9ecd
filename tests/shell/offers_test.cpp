#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "screens/session/field_session.h"
#include "shell/every_screen.h"
#include "shell/main_window/main_menus.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/windows.h"

#include <QAction>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QRegularExpression>
#include <QTabBar>

#include <set>

namespace {

// Commands and pages that can be used, each with the windows that have it. All windows have the empty one.
using Offers = QMap<QString, QSet<QString>>;

const QString mainWindow = "the main window"; // its commands only lead to windows

// Opens all windows and their rows' menus, and notes what they offer.
class Offered {
public:
    Offered() {
        QObject::connect(&look_, &QTimer::timeout, &look_, [this] {
            if (auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget())) {
                note(*menu);
                menu->close();
            } else if (const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget())); dialog) {
                note(*dialog);
                if (dialog) dialog->done(QDialog::Rejected);
            }
        });
        look_.start(1);
    }

    // What is seen but can't be used, by window: "manage role: cancel, permissions, save".
    std::string Grey() const {
        QString text;
        for (const auto& [window, names] : grey_.asKeyValueRange())
            text += window + ": " + QStringList(names.begin(), names.end()).join(", ") + u'\n';
        return text.toStdString();
    }

    Offers Now() {
        offers_.clear();
        grey_.clear();
        window_ = mainWindow;
        QDialog main;
        auto *user = new TQORSmoothMenu(&main), *admin = new TQORSmoothMenu(&main);
        FillUserMenu(*user, {});
        FillAdminMenu(*admin, {});
        RefreshMenus(*user, *admin);
        note(main);
        VisitEveryScreen([&](const QString& name, const std::function<void()>& open) {
            window_ = name;
            runHandler(open);
            QCoreApplication::processEvents();
            for (const QPointer<TBForm> form : g_wq.forms())
                if (form) note(*form);
            CloseEverything();
        });
        return offers_;
    }

private:
    void note(const QString& offer) { offers_[QORConvertMenuCaption(offer)].insert(window_); }
    void note(const QMenu& menu) {
        for (const QAction* action : menu.actions())
            if (action->isSeparator() || !action->isVisible())
                continue;
            else if (action->isEnabled())
                note(action->text());
            else
                noteGrey(action->text());
    }
    void noteGrey(const QString& offer) {
        // Nobody can do these with a new record or an empty list; and whether there are tasks, depends on the day.
        static const QStringList ofNoRecord{"audit trail", "calendar",   "delete",  "history", "options",
                                            "print",       "print grid", "refresh", "select"};
        const QString name = QORConvertMenuCaption(offer).section(u'\t', 0, 0);
        if (!name.isEmpty() && !ofNoRecord.contains(name) && window_ != "TASKLIST") grey_[title_].insert(name);
    }
    void noteGrey(const QDialog& window) {
        for (const QPushButton* button : window.findChildren<QPushButton*>())
            if (!button->isHidden() && !button->isEnabled()) noteGrey(button->text());
        for (const TQORSmoothMenu* commands : window.findChildren<TQORSmoothMenu*>())
            for (const QAction* command : commands->items())
                if (command->isVisible() && !command->isEnabled()) noteGrey(command->text());
        const auto* form = dynamic_cast<const TBForm*>(&window);
        const bool isNew = form && !form->isModal() && form->Key().isEmpty();
        for (const TQORPanel* field : form && !isNew ? form->fields() : QList<TQORPanel*>())
            if (!field->isHidden() && !field->IsReadOnly() && !field->edit()->isEnabled())
                noteGrey(field->GetLabel().isEmpty() ? field->objectName() : field->GetLabel());
    }

    // A maintenance window also while its record is edited.
    void edit(const QDialog& window) {
        const auto* commands = window.findChild<TQORSmoothMenu*>();
        QAction *edit = commands ? commands->MenuItemByCaption("Edit") : nullptr,
                *cancel = edit ? commands->MenuItemByCaption("Cancel") : nullptr;
        if (!cancel || !edit->isEnabled()) return;
        edit->trigger();
        title_ += ", edited";
        noteGrey(window);
        cancel->trigger();
    }
    void note(const QDialog& window) {
        note(QString());
        title_ = window.windowTitle().remove(QRegularExpression(" - .*|\\d+")).simplified().toLower();
        const auto* record = dynamic_cast<const TBForm*>(&window);
        for (const TQORPanel* field : record && !record->Key().isEmpty() ? record->fields() : QList<TQORPanel*>())
            if (field->takesTyping()) note("Type " + field->objectName());
        for (const QTabBar* pages : window.findChildren<QTabBar*>())
            for (int page = 0; page < pages->count(); ++page)
                if (pages->isTabVisible(page) && pages->isTabEnabled(page)) note("Page " + pages->tabText(page));
        for (const QPointer<TQORGridSQL> grid : window.findChildren<TQORGridSQL*>()) {
            if (grid && grid->GetRowCount() == 0) QTest::keyClick(grid->window(), Qt::Key_F5); // a lookup waits for a name
            if (!grid || !grid->isVisible() || grid->GetRowCount() == 0) continue;
            QContextMenuEvent click(QContextMenuEvent::Keyboard, {5, 5}, grid->mapToGlobal(QPoint(5, 5)));
            QApplication::sendEvent(grid.get(), &click);
        }
        noteGrey(window);
        for (const TQORSmoothMenu* commands : window.findChildren<TQORSmoothMenu*>())
            for (const QAction* command : commands->items()) {
                if (!command->isEnabled() || !command->isVisible()) continue;
                note(command->text());
                if (!command->menu()) continue;
                Q_EMIT command->menu()->aboutToShow();
                note(*command->menu());
            }
        edit(window);
    }

    Offers offers_;
    QMap<QString, std::set<QString>> grey_; // by window
    QString window_, title_;
    QTimer look_;
};

// What an administrator gives somebody besides the windows themselves.
constexpr std::pair<const char*, const char*> gives[] = {
    {"ApproveTimecardInvoicing", "approve for invoicing"},
    {"ApproveTimecardPayroll", "approve for payroll"},
    {"DUPLICATEORDER", "duplicate order"},
    {"EM01-DELETE-EMPLOYEE", "delete employee"},
    {"EM01-DIRECTEDADD", "add - directed"},
    {"EM01-ONBOARDTAB", "page onboarding"},
    {"EM01-ONBOARDTAB-DOCUMENTTAB", "page documents"},
    {"EM01-ONBOARDTAB-FIELDTAB", "page fields"},
    {"EM13-COMPLY", "page compliance"},
    {"EM13-CONTRACT", "page contracts"},
    {"EM13-CRIME", "page criminal"},
    {"EM27-CreateManualCheck", "create manual check entry"},
    {"ExportZentraMATCH", "export"},
    {"GRIDPRINT", "print grid"},
    {"MSWORD", "word document"},
    {"OL02", "export to outlook"},
    {"OUTLOOK", "send email with outlook"},
    {"IsACAFeeEdit", "type pdnumamount"},
    {"IsBackgroundCheckResultsAllowed", "page background"},
    {"IsBillingEdit", "recast"},
    {"IsBillingView", "billing summary"},
    {"IsChangeRoles", "personal tabs"},
    {"IsHistoryEdit", "edit call report"},
    {"IsInternetPasswordEdit", "type pdeinternetpassword"},
    {"IsPayrollView", "payroll inquiry"},
    {"IsPrintDossier", "print order statistic report"},
    {"IsPrintReporter", "reporter"},
};

} // namespace

// What somebody has no right to isn't offered to him anywhere.
TEST(Offers, FollowFromRightsInEveryWindow) {
    AllScreens session;
    const Heard agree;
    PrepareFields();
    Offered offered;
    const auto offers = [&](int features, int screens, bool marks) {
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = CASE ObjectType WHEN 'Feature' THEN %1 ELSE %2 END "
                            "FROM SecurityGroupObject RIGHTS INNER JOIN SecurityObject OBJECT ON OBJECT.Object_ID = RIGHTS.Object_ID")
                        .arg(features)
                        .arg(screens));
        QStringList profile{"IsPayrollEdit",
                            "IsPayrollView",
                            "IsBillingEdit",
                            "IsBillingView",
                            "IsHistoryEdit",
                            "IsPrintDossier",
                            "IsPrintReporter",
                            "IsFullSSNVisible",
                            "IsChangeRoles",
                            "IsPersonalRoles",
                            "IsInternetPasswordEdit",
                            "IsWebPublisher",
                            "IsBackgroundCheckRequestAllowed",
                            "IsBackgroundCheckResultsAllowed",
                            "IsACAFeeEdit"};
        db1.Execute(QString("UPDATE CFG_UserProfile SET %1 = %2").arg(profile.join(QString(" = %1, ").arg(marks)), SQLBit(marks)));
        LogIn(session.source(), "demo");
        User.MSWordAccessOK = QORSecurityManager.HasObjectSecurity("MSWORD");
        User.MSOutlookAccessOK = QORSecurityManager.HasObjectSecurity("OUTLOOK");
        return offered.Now();
    };
    const Offers all = offers(0, 0, true);
    EXPECT_EQ(offered.Grey(), testFileContent("shell/grey.txt").toStdString()) << "can't be used as the demo agency is";
    const Offers plain = offers(3, 0, false), reading = offers(0, 2, true);

    // These ask for the right to their own window, or to what they mail with.
    const QStringList own{"delete",
                          "edit",
                          "new",
                          "ok",
                          "print",
                          "print grid",
                          "save",
                          "email selected",
                          "select for email",
                          "select all for email",
                          "unselect all for email"};
    for (const Offers* left : {&plain, &reading})
        for (const auto& [offer, windows] : all.asKeyValueRange()) {
            const QSet<QString> open = (windows & left->value("")) - QSet{mainWindow}, still = open & left->value(offer);
            if (own.contains(offer) || offer.startsWith("type ") || still.isEmpty()) continue;
            const QStringList gone((open - still).values());
            EXPECT_EQ(gone.join(", ").toStdString(), "")
                << "don't offer \"" << offer.toStdString() << "\" any more, but " << still.values().join(", ").toStdString();
        }

    for (const auto& [right, offer] : gives) {
        EXPECT_FALSE(all.value(offer).isEmpty()) << right;
        EXPECT_TRUE(plain.value(offer).isEmpty())
            << right << " isn't needed for \"" << offer << "\" in " << plain.value(offer).values().join(", ").toStdString();
    }
}
