#pragma once

#include "screens/forms/form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"

#include <QApplication>
#include <QDesktopServices>

#include <algorithm>

// For tests that visit all screens there are, new ones too.

// What a screen is about, where no record offers it. All others begin with a new record, or list what there is.
inline const Opening about[] = {
    {.screen = "BP01", .owner = "00000001"},
    {.screen = "DOSSIER", .owner = "00000002", .detail = "frmOrderConfirmation"},
    {.screen = "EM27", .owner = "00000001"},
    {.screen = "EMAIL", .record = "00000001", .detail = "ann@example.com", .context = "EM"},
    {.screen = "INVOICE", .record = "CRM0000001"},
    {.screen = "OC09", .record = "00000001", .owner = "00000005"},
    {.screen = "RESUMESTATUS", .owner = "00000002", .context = "OM"},
    {.screen = "SMS", .record = "00000001", .detail = "ann@example.com", .context = "EM"},
    {.screen = "ZM05", .record = "00000001"},
};

// They do something at once; or belong to the desktop, to installed files or to a service that this agency hasn't.
inline const QStringList showNothing{"CALENDARSYNC", "DATABASEFOLDER", "HOTLISTREMOVE", "REMINDERS", "ROUTEMAP", "USERFOLDER"};
inline const QStringList elsewhere{"DATAFRENZY", "LETTER", "PRINTERSETUP", "PROBLEMREPORT", "TEMPBUDDY", "WEB", "WELCOMELETTER"};

// In place of the browser, the mail program and the file manager.
class Desktop : public QObject {
    Q_OBJECT

public:
    Desktop() {
        for (const char* kind : kinds) QDesktopServices::setUrlHandler(kind, this, "open");
    }
    ~Desktop() override {
        for (const char* kind : kinds) QDesktopServices::unsetUrlHandler(kind);
    }
    Q_INVOKABLE void open(const QUrl&) {}

private:
    static constexpr const char* kinds[] = {"http", "https", "mailto", "file"};
};

// Without a question.
inline void CloseEverything() {
    for (TBForm* form : g_wq.forms()) delete form;
    for (QWidget* window : QApplication::topLevelWidgets()) window->hide();
    QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

// Names a screen and opens it: from a record of the demo, or by itself.
inline void VisitEveryScreen(const std::function<void(const QString& name, const std::function<void()>& open)>& visit) {
    QStringList left = KnownScreens();
    left.removeIf([](const QString& screen) { return elsewhere.contains(screen); });

    using enum TQORContext;
    constexpr std::pair<TQORContext, const char*> records[] = {{Employee, "00000001"},  {Customer, "00000001"}, {Division, "00000001"},
                                                               {Contact, "00000001"},   {Order, "00000002"},    {CareerOrder, "00000005"},
                                                               {Assignment, "00000001"}};
    for (const auto& [kind, key] : records)
        for (const RecordAction& action : ActionsFor(kind)) {
            const QString screen = action.screen;
            if (screen.isEmpty() || screen == "DOSSIER" || elsewhere.contains(screen)) continue;
            left.removeAll(screen);
            visit(ContextLetters(kind) + ' ' + screen + action.detail,
                  [&, kind = kind, key = key] { DoRecordAction(kind, key, action.tag); });
        }
    for (const QString& screen : left) {
        const auto* row = std::ranges::find(about, screen, &Opening::screen);
        visit(screen, [&] { OpenScreen(row == std::end(about) ? Opening{.screen = screen} : *row); });
    }
}
