#pragma once

#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/number_edit.h"
#include "core/dates.h"
#include "core/handler.h"
#include "screens/forms/list_form.h"
#include "screens/forms/record_form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "shell/login/synchronize.h"
#include "shell/screens.h"
#include "support/demo.h"

#include <QApplication>
#include <QDesktopServices>
#include <QPointer>
#include <QRegularExpression>
#include <QSet>
#include <QTest>

#include <algorithm>

// For tests that visit all screens there are, new ones too.

// What a screen is about, where no record offers it. All others begin with a new record, or list what there is.
inline const Opening about[] = {
    {.screen = "AR01", .owner = "10000001"},
    {.screen = "ASSIGNMENTDAYS", .record = "50000003"},
    {.screen = "BP01", .owner = "10000001"},
    {.screen = "DOSSIER", .owner = "40000002", .detail = "frmOrderConfirmation"},
    {.screen = "EM27", .owner = "00000001"},
    {.screen = "EMAIL", .record = "00000001", .detail = "ann@example.com", .context = "EM"},
    {.screen = "INVOICE", .record = "CRM0000001"},
    {.screen = "OA03", .record = "50000003", .owner = "40000003"},
    {.screen = "OM17", .owner = "40000002"},
    {.screen = "OC09", .record = "00000001", .owner = "40000005"},
    {.screen = "RESUMESTATUS", .owner = "40000002", .context = "OM"},
    {.screen = "SMS", .record = "00000001", .detail = "ann@example.com", .context = "EM"},
    {.screen = "ZM05", .record = "00000001"},
};

// They do something at once; or belong to the desktop, to installed files or to a service that this agency hasn't.
inline const QStringList showNothing{"CALENDARSYNC", "DATABASEFOLDER", "HOTLISTREMOVE", "REMINDERS", "ROUTEMAP", "USERFOLDER"};
inline const QStringList elsewhere{"DATAFRENZY", "LETTER", "PRINTERSETUP", "PROBLEMREPORT", "TEMPBUDDY", "WEB", "WELCOMELETTER"};

// Without a question.
inline void CloseEverything() {
    for (TBForm* form : g_wq.forms()) delete form;
    for (QWidget* window : QApplication::topLevelWidgets()) window->hide();
    QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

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
    Q_INVOKABLE void open(const QUrl& address) { shown += address.toString(); }

    QStringList shown;

private:
    static constexpr const char* kinds[] = {"http", "https", "mailto", "file"};
};

// The demo agency with all screens. There the first employee, customer and order all have the key 00000001; here each kind has keys
// of its own, so that a window that hands on the wrong one of two leads to nobody.
class AllScreens : public DemoSession {
public:
    AllScreens() {
        separateKeys();
        SynchronizeWorkstation(db1, [](const QString&, int) {}); // as at the login: lookups by tree read files
        RegisterAllScreens();
        RegisterOpener("WEB", [](const Opening&) {}); // its pages lie elsewhere
    }

private:
    static void separateKeys() {
        const ResultSet columns = db1.Query("SELECT TABLE_NAME, COLUMN_NAME FROM INFORMATION_SCHEMA.COLUMNS, SYSOBJECTS "
                                            "WHERE type = 'U' AND name = TABLE_NAME");
        static const QStringList kinds{"customer", "division", "contact", "order", "assignment"}; // an employee keeps his
        static const QRegularExpression key('(' + kinds.join('|') + ")(_ID|Key)$", QRegularExpression::CaseInsensitiveOption);
        QMap<QString, QStringList> tables;
        for (int row = 0; row < columns.rowCount(); ++row) {
            const QString column = columns.value(row, 1);
            const qsizetype first = 1 + kinds.indexOf(key.match(column).captured(1).toLower());
            if (first == 0) continue;
            tables[columns.value(row, 0)] +=
                QString("%1 = CASE WHEN %1 LIKE '0_______' THEN '%2' + SUBSTRING(%1, 2, 7) ELSE %1 END").arg(column).arg(first);
        }
        QString off, update, on;
        for (const auto& [table, sets] : tables.asKeyValueRange()) {
            off += QString("ALTER TABLE %1 DISABLE TRIGGER ALL ALTER TABLE %1 NOCHECK CONSTRAINT ALL ").arg(table);
            update += QString("UPDATE %1 SET %2 ").arg(table, sets.join(", "));
            on += QString("ALTER TABLE %1 CHECK CONSTRAINT ALL ALTER TABLE %1 ENABLE TRIGGER ALL ").arg(table);
        }
        Define(off + update + on);
    }

    const Desktop desktop_;
};

// All that is stored counts as typed, and what is still asked for is as in another record that belongs to the same others.
inline void FillIn(QWidget& window) {
    const auto* form = dynamic_cast<const FormFields*>(&window);
    if (!form) return;
    struct Left {
        QList<TQORPanel*> fields;
        QStringList columns, same;
    };
    QMap<QString, Left> tables;
    for (TQORPanel* field : form->fields()) {
        if (field->IsReadOnly()) continue;
        const QString table = field->A_QORTable, column = field->A_QORTColumn;
        if (!column.isEmpty()) field->SetDataValueChanged(true);
        if (!field->A_QORRequired() || field->isHidden()) continue;
        const bool isStored =
            db1.DoesTableRowExist("INFORMATION_SCHEMA.COLUMNS", QString("TABLE_NAME = '%1' AND COLUMN_NAME = '%2'").arg(table, column));
        if (field->HasValue()) {
            if (isStored && qobject_cast<TQORxEditKey*>(field)) tables[table].same += column + " = " + field->GetSQLText();
        } else if (isStored) {
            tables[table].fields += field;
            tables[table].columns += column;
        } else if (auto* choice = qobject_cast<TQORCombo*>(field)) {
            choice->SetItemIndex(std::min(1, int(choice->Items().size()) - 1));
        } else {
            field->SetEditText(qobject_cast<TQORNumEdit*>(field) ? QString("1")
                               : qobject_cast<TQORxEdit*>(field) ? QString("Sample")
                                                                 : DateText(QDate::currentDate()));
        }
    }
    for (const auto& [table, left] : tables.asKeyValueRange()) {
        if (left.fields.isEmpty()) continue;
        const QStringList where = left.same + QStringList(left.columns.join(" IS NOT NULL AND ") + " IS NOT NULL");
        const ResultSet other =
            db1.Query(QString("SELECT TOP 1 %1 FROM %2 WHERE %3 ORDER BY 1 DESC").arg(left.columns.join(", "), table, where.join(" AND ")));
        for (int i = 0; i < left.fields.size() && !other.isEmpty(); ++i) {
            left.fields[i]->SetEditText(other.value(0, i));
            left.fields[i]->leave(); // others follow from it
        }
    }
}

// "Competitors" is "Competitor".
inline QSet<QString> WordsOf(const QString& text) {
    QSet<QString> all;
    for (const QString& word : QString(text).remove(u'&').toLower().split(QRegularExpression("\\W+")))
        if (word.size() > 2 && word != "list") all.insert(word.front().isDigit() ? word : word.left(5));
    return all;
}

// Names a screen and opens it: from a record of the demo, or by itself.
inline void VisitEveryScreen(const std::function<void(const QString& name, const std::function<void()>& open)>& visit) {
    QStringList left = KnownScreens();
    left.removeIf([](const QString& screen) { return elsewhere.contains(screen); });

    using enum TQORContext;
    constexpr std::pair<TQORContext, const char*> records[] = {{Employee, "00000001"},  {Customer, "10000001"}, {Division, "20000001"},
                                                               {Contact, "30000001"},   {Order, "40000002"},    {CareerOrder, "40000005"},
                                                               {Assignment, "50000001"}};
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

// Opens a record of each kind that there is, and a new one: at once, or from the list that opens.
inline void VisitRecords(const std::function<void(const std::function<TBaseForm*()>& open)>& visit) {
    QSet<QString> seen;
    const auto see = [&](const std::function<void()>& press) {
        const auto open = [&] {
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
            const QList<TBForm*> before = g_wq.forms();
            runHandler(press);
            TBForm* form = g_wq.CurrentForm();
            return before.contains(form) ? nullptr : qobject_cast<TBaseForm*>(form);
        };
        std::unique_ptr<TBaseForm> record(open());
        const QString kind = record ? record->GetScreenID() + (record->Key().isEmpty() ? ", new" : "") : QString();
        if (kind.isEmpty() || seen.contains(kind)) return;
        seen.insert(kind);
        record.reset();
        visit(open);
    };
    VisitEveryScreen([&](const QString& name, const std::function<void()>& open) {
        SCOPED_TRACE(name.toStdString());
        see(open);
        if (const QPointer<TBaseViewGridForm> list = dynamic_cast<TBaseViewGridForm*>(g_wq.CurrentForm()))
            for (const Qt::Key key : {Qt::Key_F9, Qt::Key_F4})
                see([&] {
                    if (list) QTest::keyClick(list, key);
                });
        CloseEverything();
    });
}
