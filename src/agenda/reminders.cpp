/*
 * Shows small windows for planner alarms that are due and lets the user dismiss, snooze or open
 * the appointment. A timer calls RemindOfNext, which looks for due alarms in the database and
 * shows at most one new window per call. The answers write the alarm time back to the planner, so
 * the database decides what is due next. Two tables in memory complete this: rung keeps an alarm
 * from ringing twice, and snoozed holds the exact moment until which an appointment stays quiet.
 */
#include "agenda/reminders.h"

#include "controls/fields/combo.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/local_settings.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/database.h"
#include "platform/desktop.h"
#include "screens/forms/form.h"
#include "screens/history/appointment_time.h"
#include "screens/openers.h"
#include "screens/session/user.h"

#include <QApplication>
#include <QBoxLayout>
#include <QFile>
#include <QHash>
#include <QLabel>
#include <QPainterPath>
#include <QPointer>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QScreen>
#include <QStatusBar>
#include <QTimer>
#include <QWindow>
#include <algorithm>

namespace {

constexpr const char* screenID = "UT35";

struct Reminder {
    QString key; // of the appointment
    QDateTime start;
    QString subject, comment;
};

// The alarms that have rung, by appointment. One that is closed without an answer stays quiet until its time changes.
QHash<QString, QDateTime> rung;
// Until when each is to be quiet: in the hour that the autumn has twice, the stored time may seem to be past already.
QHash<QString, QDateTime> snoozed;

// The texts are also the data: alarmAfter reads the minutes and the words "before start" out of
// them. FormCreate picks its proposal by position, so the second and third entries have to stay
// where they are.
constexpr const char* snoozes[] = {"10 minutes before start",
                                   "5 minutes before start",
                                   "5 minutes",
                                   "10 minutes",
                                   "15 minutes",
                                   "30 minutes",
                                   "1 hour",
                                   "2 hours",
                                   "4 hours",
                                   "8 hours",
                                   "1 day",
                                   "2 days",
                                   "3 days",
                                   "4 days",
                                   "1 week"};

QDateTime alarmAfter(const QString& snooze, const QDateTime& start) {
    const QDateTime now = QDateTime::currentDateTime();
    const int minutes = MinutesIn(snooze), days = minutes / (24 * 60);
    if (snooze.endsWith("before start")) return start.addSecs(-60 * minutes);
    // From one day on, the reminder comes at the appointment's time of day: "1 day" chosen on
    // Monday at 16:20 for an appointment at 9:00 rings on Tuesday at 9:00. Shorter spans count
    // from now, so "1 hour" rings at 17:20.
    return days > 0 ? QDateTime(now.date().addDays(days), start.time()) : now.addSecs(60 * minutes);
}

class TfrmReminder : public TBForm {
public:
    explicit TfrmReminder(const Reminder& reminder) : TBForm(screenID), reminder_(reminder) {
        setWindowTitle(QString("eReminder - ") + DateTimeText(reminder.start));
        setWindowFlags(windowFlags() | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint); // the record opened next would hide it
        setAttribute(Qt::WA_ShowWithoutActivating);                                         // somebody may be in the middle of a word
    }
    // RemindOfNext finds an open reminder by this key, so an appointment has no second window
    // while the first is still open.
    QString Key() const override { return reminder_.key; }

private:
    static constexpr int width = 440, corner = 12;
    TQORCombo& snoozetime = *new TQORCombo;

    void FormCreate() override {
        status().hide();
        auto& panel = widget("pnlMain", new QWidget);
        panel.setAttribute(Qt::WA_StyledBackground);
        panel.setStyleSheet(QString("#pnlMain { background: #f1f6fb; border: 1px solid #4a77a8; border-radius: %1px; }").arg(corner));
        auto* all = new QVBoxLayout(&panel);
        all->setContentsMargins(20, 16, 20, 16);
        all->setSpacing(10);
        const auto say = [all](const char* name, const QString& text) {
            auto* label = new QLabel(text);
            label->setObjectName(QLatin1String(name));
            // Subject and comment are free text, and anything that looks like markup has to appear
            // as it was typed.
            label->setTextFormat(Qt::PlainText);
            label->setWordWrap(true);
            all->addWidget(label);
            // A hidden label takes no room in the layout, while an empty one would leave a gap.
            if (text.isEmpty()) label->hide();
            return label;
        };
        say("lblStart", DateTimeText(reminder_.start));
        say("Subject", reminder_.subject)->setProperty("heading", true);
        say("Comment", reminder_.comment.size() > 400 ? reminder_.comment.left(400) + QChar(0x2026) : reminder_.comment);
        say("lblSnooze", "Click Snooze to be reminded again:");

        snoozetime.setObjectName("snoozetime");
        snoozetime.SetItems({std::begin(snoozes), std::end(snoozes)});
        snoozetime.AllowClear = false;
        // For an appointment at 9:00 the proposal at 8:50 is 5 minutes before the start, as 8:55
        // is still to come. At 8:57 it is 5 minutes from now.
        const bool hasTime = alarmAfter(snoozes[1], reminder_.start) > QDateTime::currentDateTime(); // or it would ring again at once
        snoozetime.SetItemIndex(hasTime ? 1 : 2);
        all->addWidget(&snoozetime);
        all->addLayout(makeButtons());

        content().setContentsMargins(0, 0, 0, 0);
        for (auto* child : panel.findChildren<QWidget*>()) child->ensurePolished(); // their fonts tell how high it is
        all->invalidate();
        // The texts wrap, so the height follows from the width and can only be asked for once the
        // width is fixed.
        panel.setFixedSize(width, all->totalHeightForWidth(width));
    }

    QLayout* makeButtons() {
        auto* row = new QHBoxLayout;
        const auto offer = [this, row](const char* name, const char* caption, void (TfrmReminder::*action)()) {
            auto* button = new QPushButton(QLatin1String(caption));
            button->setObjectName(QLatin1String(name));
            connect(button, &QPushButton::clicked, this, handler([this, action] { (this->*action)(); }));
            button->setAutoDefault(false);
            row->addWidget(button);
            return button;
        };
        offer("bdismiss", "&Dismiss", &TfrmReminder::dismiss);
        offer("bsnooze", "&Snooze", &TfrmReminder::snooze);
        offer("bopen", "&Open", &TfrmReminder::openItem)->setEnabled(CanOpen("HT02"));
        offer("bCalendar", "&Calendar", &TfrmReminder::showCalendar);
        return row;
    }

    bool event(QEvent* event) override { // it can't be answered while a dialog is open, and would cover some of it
        if (event->type() == QEvent::WindowBlocked) {
            // Set anew at each block, so a reminder that was not visible when the dialog opened
            // isn't brought up when it closes.
            givesWay_ = isVisible();
            hide();
        }
        if (event->type() == QEvent::WindowUnblocked && givesWay_) show();
        return TBForm::event(event);
    }
    // From the corner upwards, and then beside it.
    void showEvent(QShowEvent* event) override {
        TBForm::showEvent(event);
        constexpr int gap = 12;
        const QRect area = screen()->availableGeometry().adjusted(gap, gap, -gap, -gap);
        QRect place = rect();
        place.moveBottomRight(area.bottomRight());
        const auto isTaken = [&](const TBForm* other) {
            return other != this && other->isVisible() && dynamic_cast<const TfrmReminder*>(other) && other->geometry().intersects(place);
        };
        // Tries places until one is free. With an area from 12 to 1000 and windows 300 high, the
        // bottom edges are 1000, 689 and 378; the next window would stick out at the top, so the
        // search goes on at the bottom of a column further left. Once the left edge of the screen
        // is reached the search ends, and the window may then cover others.
        while (std::ranges::any_of(g_wq.forms(), isTaken) && place.left() > area.left()) {
            place.moveBottom(place.top() - gap);
            if (place.top() < area.top()) place.moveBottomRight({place.left() - gap, area.bottom()});
        }
        move(place.topLeft());
    }
    void resizeEvent(QResizeEvent* event) override {
        TBForm::resizeEvent(event);
        QPainterPath outline;
        outline.addRoundedRect(rect(), corner, corner);
        // The mask cuts the window to the same radius that the style sheet gives the panel, else
        // its square corners would show behind the round ones.
        setMask(QRegion(outline.toFillPolygon().toPolygon()));
    }
    void mousePressEvent(QMouseEvent*) override { // it has no title to drag it by
        // There is no window handle until the native window has been created.
        if (windowHandle()) windowHandle()->startSystemMove();
    }

    // The time goes into the statement as it is, so it must be SQL already: NULL or a literal made
    // by SQLDateTime.
    void setAlarm(const QString& time) {
        db1.Execute(QString("UPDATE Planner SET DatetimeAlarm = %1 WHERE PlannerKey = %2").arg(time, QuotedStr(reminder_.key)));
        rung.remove(reminder_.key);
        close();
    }
    // NULL fails the comparison in RemindOfNext, so the appointment is not due again unless
    // somebody sets a new alarm.
    void dismiss() { setAlarm("NULL"); }
    void snooze() {
        const QDateTime alarm = alarmAfter(snoozetime.GetEditText(), reminder_.start);
        // Remembered before it is written, as a moment and not as the text of a local time;
        // RemindOfNext needs both to compare them.
        snoozed.insert(reminder_.key, alarm);
        setAlarm(SQLDateTime(alarm));
    }

    void openItem() {
        close();
        // The reminder may have been open for long, and the item may have been deleted meanwhile.
        if (!db1.DoesTableRowExist("Planner", QString("PlannerKey = ") + QuotedStr(reminder_.key)))
            return (void)ask({.text = "Cannot open this appointment item because it\r\nis no longer available in your calendar.\r\n\r\n",
                              .type = MessageType::Warning});
        OpenScreen({.screen = "HT02", .record = reminder_.key});
        // Who leaves the editor without completing the appointment is reminded again.
        if (TBForm* editor = g_wq.CurrentForm()) connect(editor, &QObject::destroyed, qApp, [key = reminder_.key] { rung.remove(key); });
    }

    void showCalendar() {
        OpenScreen({.screen = "AA01"});
        // The reminder has not been answered by this and stays open, so it is raised above the
        // calendar.
        BringForward();
    }

    Reminder reminder_;
    bool givesWay_ = false; // to a dialog
};

void ring() {
    const QString own = LocalConfig(Local::AlarmSound);
    // With no sound chosen, or one whose file is gone, the program's own beep is played.
    playSound(QFile::exists(own) ? own : GetReadOnlyPathApplication() + "AlarmBeep.wav");
}

} // namespace

void RemindOfNext() {
    // A reminder could not be answered beside a question that waits for its own answer, and would close an open menu.
    if (!db1.Active() || db1.InTransaction() || QApplication::activeModalWidget() || QApplication::activePopupWidget()) return;
    if (!QORSecurityManager.HasFormIDSecurity(QLatin1String(screenID))) return;
    const QuietErrors quiet;                                   // it is tried again soon
    const QScopedValueRollback patience(db1.FLoginTimeout, 3); // seconds: nobody has asked for it, and he may be typing
    const QDateTime now = QDateTime::currentDateTime();
    // What is older than this month is forgotten, but on its first days not what rang while the office was closed.
    const QString oldest = SQLDate(std::min(QDate(now.date().year(), now.date().month(), 1), now.date().addDays(-7)));
    const ResultSet due =
        db1.Query(QString("SELECT PlannerKey, DatetimeActual, DatetimeAlarm, Subject, Comment FROM Planner "
                          "WHERE UserOwner = %1 AND IsCompleted = 0 AND DatetimeActual IS NOT NULL AND DatetimeAlarm <= %2 "
                          "AND (DatetimeActual >= %3 OR DatetimeAlarm >= %3) ORDER BY DatetimeActual, PlannerKey")
                      .arg(QuotedStr(User.ID), SQLDateTime(now), oldest));
    for (int row = 0; row < due.rowCount(); ++row) {
        const QString key = due.value(row, 0).trimmed();
        const QDateTime alarm = QORStrToDateTime(due.value(row, 2));
        const QDateTime until = snoozed.value(key);
        // When clocks go back from 3:00 to 2:00, snoozing 15 minutes at the first 2:50 stores
        // 2:05, which the query takes for past at once. The remembered moment still lies ahead and
        // keeps it quiet. If the stored time reads differently, the alarm was changed elsewhere
        // and counts again.
        if (until > now && DateTimeText(until) == DateTimeText(alarm)) continue; // nobody has set another time since
        // A key that has not rung yields an invalid time, which differs from any alarm that was
        // read. A snoozed or changed alarm differs too and may ring again.
        if (rung.value(key) == alarm || g_wq.FindForm<TfrmReminder>(key)) continue;
        const Reminder next{key, QORStrToDateTime(due.value(row, 1)), ReQuote(due.value(row, 3)).trimmed(),
                            ReQuote(due.value(row, 4)).trimmed()};
        if (!ShowScreen<TfrmReminder>(key, next)) return;
        // Recorded only after the window has come up; if it didn't, the next round tries the same
        // alarm again.
        rung.insert(key, alarm);
        // One at a time: with three alarms due, the second and third follow in later rounds of the
        // timer.
        return ring();
    }
}

void RegisterReminders() {
    RegisterOpener("REMINDERS", [](const Opening&) { // whenever somebody has logged in
        // After a new login, alarms that were closed without an answer ring again. The timer
        // outlives the login, so a second one must not be started beside it.
        rung.clear();
        static QPointer<QTimer> timer;
        if (timer) return;
        timer = new QTimer(qApp);
        QObject::connect(timer, &QTimer::timeout, timer, handler([] { RemindOfNext(); }));
        // Every 30 seconds, so an alarm may come up to about half a minute late, and the first
        // check waits as long after the login.
        timer->start(30000);
    });
}
