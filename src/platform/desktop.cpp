/*
 * Connects the program with the desktop around it: it opens addresses and files, dials, plays
 * sounds, reads the lock keys, offers files for saving, and sees to it that the right window is in
 * front. The window functions talk to the X server: property() reads what windows and the window
 * manager publish there, and askToActivate() sends a wish that the window manager may refuse.
 * Without X11 these reads give nothing and the wishes are dropped. openFile() reports a missing
 * program only after tellMissingPrograms() has installed its handler.
 */
#include "platform/desktop.h"

#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"

#include <QApplication>
#include <QClipboard>
#include <QDeadlineTimer>
#include <QDesktopServices>
#include <QDir>
#include <QDropEvent>
#include <QElapsedTimer>
#include <QFile>
#include <QFileDialog>
#include <QLibrary>
#include <QMimeData>
#include <QProcess>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QThread>
#include <QUrl>
#include <QWidget>
#include <QWindow>
#include <QtEndian>

#include <cstdlib>
#include <cstring>
#include <xcb/xcb.h>

bool openAddress(const QString& address) {
    const QUrl url = QUrl::fromUserInput(address.trimmed());
    const QString kind = url.scheme();
    // Addresses come from records; one of them must not start a program or open a file.
    if (kind != "http" && kind != "https" && kind != "mailto" && kind != "tel") return false;
    return QDesktopServices::openUrl(url);
}

// Once FileOpener is installed, true means only that the start was tried; whether a program was
// found shows later, and FileOpener tells the user itself.
bool openFile(const QString& path) { return QFile::exists(path) && QDesktopServices::openUrl(QUrl::fromLocalFile(path)); }

namespace {

// Starts the desktop's program for a file, and hears whether there was one.
class FileOpener : public QObject {
    Q_OBJECT
public:
    using QObject::QObject;
    Q_SLOT void open(const QUrl& file) {
        auto* opener = new QProcess; // without an owner, who would end the program with this one
        // Holds copies of the pointer and the name, because it runs from the event loop after
        // open() has returned.
        const auto tell = [opener, name = file.fileName()] {
            opener->deleteLater();
            runHandler([&] {
                showError(QString("This workstation has no program that can open \"%1\".\r\rPlease ask your administrator to install one.")
                              .arg(name));
            });
        };
        // After FailedToStart no finished signal follows, so this is the only place to clean up
        // then. Other errors are left to the handler below, which keeps the message from appearing
        // twice.
        connect(opener, &QProcess::errorOccurred, this, [tell](QProcess::ProcessError error) {
            if (error == QProcess::FailedToStart) tell();
        });
        QElapsedTimer since;
        since.start();
        connect(opener, &QProcess::finished, this, [opener, tell, since](int code) {
            // xdg-open may run as long as the program it started. An error code after one second
            // is therefore reported, the same code after a minute isn't.
            const bool wasOpen = since.hasExpired(20'000); // it may end with an error of its own
            code == 0 || wasOpen ? opener->deleteLater() : tell();
        });
        // Otherwise QProcess would collect in memory whatever the program prints, for as long as
        // it runs.
        opener->setStandardErrorFile(QProcess::nullDevice());
        opener->setStandardOutputFile(QProcess::nullDevice());
        // The name is passed as an argument of its own without a shell, so blanks and quotes in it
        // do no harm.
        opener->start("xdg-open", {file.toLocalFile()});
    }
};

} // namespace

// Needs the QApplication, which owns the handler. Qt calls the slot by its name, so "open" here
// must match the slot in FileOpener.
void tellMissingPrograms() { QDesktopServices::setUrlHandler("file", new FileOpener(qApp), "open"); }

QString spreadsheetProgram() { return QStandardPaths::findExecutable("localc"); }

// Keeps only what can be dialled: "+1 (23) 45-6" becomes "tel:+123456". A text without any such
// character returns false, and nothing is opened.
bool dial(const QString& number) {
    QString digits;
    for (const QChar c : number)
        if ((c >= '0' && c <= '9') || c == '+' || c == '*') digits += c;
    return !digits.isEmpty() && QDesktopServices::openUrl(QUrl("tel:" + digits));
}

// Returns at once and takes the first player found, in the order of the list. A beep stands in
// when there is no player or file, or when the player fails.
void playSound(const QString& file) {
    QString player;
    for (const char* name : {"pw-play", "paplay", "aplay"})
        if (player.isEmpty()) player = QStandardPaths::findExecutable(name);
    if (player.isEmpty() || !QFile::exists(file)) return QApplication::beep();
    auto* process = new QProcess(qApp);
    const auto end = [process](bool played) {
        if (!played) QApplication::beep();
        process->deleteLater();
    };
    QObject::connect(process, &QProcess::finished, process, [end](int code) { end(code == 0); });
    // Only a failed start is handled here; after a crash the finished signal comes as well, and
    // end() would run twice.
    QObject::connect(process, &QProcess::errorOccurred, process, [end](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart) end(false);
    });
    process->start(player, {file});
}

LockKeys lockKeys() {
#if QT_CONFIG(xcb)
    if (const auto* x11 = qApp->nativeInterface<QNativeInterface::QX11Application>(); x11 && x11->display()) {
        using State = int (*)(Display*, unsigned, unsigned*);
        // Looked up while running, so the program starts without this library too; then the
        // pointer is null and the lamps below are read.
        static const auto state = reinterpret_cast<State>(QLibrary::resolve("X11", 6, "XkbGetIndicatorState"));
        constexpr unsigned coreKeyboard = 0x100;
        unsigned lit = 0;
        // Zero means success. The bits are Caps Lock, Num Lock and Scroll Lock from the lowest up,
        // so 3 means that the first two are on.
        if (state && state(x11->display(), coreKeyboard, &lit) == 0) return {(lit & 1) != 0, (lit & 2) != 0, (lit & 4) != 0};
    }
#endif
    const QDir leds("/sys/class/leds"); // other displays don't tell; the keyboard's lamps do
    const auto lit = [&leds](const char* name) {
        // Each keyboard has its own entry, such as "input3::capslock"; one lit lamp among them is
        // enough.
        for (const QString& led : leds.entryList({QString("*::") + name}, QDir::AllEntries)) {
            QFile file(leds.filePath(led + "/brightness"));
            if (file.open(QIODevice::ReadOnly) && file.readAll().trimmed() != "0") return true;
        }
        return false;
    };
    return {lit("capslock"), lit("numlock"), lit("scrolllock")};
}

// For X11 only: the connection isn't checked here, so callers must know that there is one. A name
// the server doesn't know yields XCB_ATOM_NONE, as true asks it not to create one.
static xcb_atom_t atomOf(const char* name) {
    xcb_connection_t* desktop = qApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
    auto* found = xcb_intern_atom_reply(desktop, xcb_intern_atom(desktop, true, std::strlen(name), name), nullptr);
    const xcb_atom_t atom = found ? found->atom : xcb_atom_t(XCB_ATOM_NONE);
    std::free(found);
    return atom;
}

// What the X server knows of a window, or (0) of the whole desktop; nothing on other displays.
static QByteArray property(xcb_window_t window, const char* name) {
    const auto* x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    xcb_connection_t* desktop = x11 ? x11->connection() : nullptr;
    if (!desktop) return {};
    if (!window) window = xcb_setup_roots_iterator(xcb_get_setup(desktop)).data->root;
    QByteArray value;
    // The length counts units of four bytes, so up to 16384 bytes arrive, enough for a list of
    // 4096 windows. A window that has gone gives no reply, and the result is empty.
    const auto asked = xcb_get_property(desktop, false, window, atomOf(name), XCB_GET_PROPERTY_TYPE_ANY, 0, 4096);
    auto* found = xcb_get_property_reply(desktop, asked, nullptr);
    if (found) value = {static_cast<const char*>(xcb_get_property_value(found)), xcb_get_property_value_length(found)};
    std::free(found);
    return value;
}

// A value that is missing or too short gives 0, which the callers take as no window or no process.
// With 8 bytes, position 4 reads the second number and position 8 gives 0.
static quint32 numberIn(const QByteArray& value, qsizetype at = 0) {
    return at + 4 <= value.size() ? qFromUnaligned<quint32>(value.data() + at) : 0;
}

// The list has four bytes for each window, and the first window with this process number is taken.
// With a role the result looks like "Letter (editor)"; it is empty if no window matches.
QString titleOfProgram(int process) {
    const QByteArray all = property(0, "_NET_CLIENT_LIST");
    for (qsizetype at = 0; at < all.size(); at += 4)
        if (const xcb_window_t window = numberIn(all, at); numberIn(property(window, "_NET_WM_PID")) == quint32(process)) {
            const QString title = QString::fromUtf8(property(window, "_NET_WM_NAME"));
            const QString role = QString::fromLatin1(property(window, "WM_WINDOW_ROLE"));
            return role.isEmpty() ? title : QString("%1 (%2)").arg(title, role);
        }
    return {};
}

static xcb_window_t activeWindow() { return numberIn(property(0, "_NET_ACTIVE_WINDOW")); }

static xcb_window_t windowWithKeyboard() {
    // Differs from XCB_INPUT_FOCUS_NONE, which is 0, so that "can't be told" isn't mistaken for
    // "no window has the keyboard".
    constexpr xcb_window_t unknown = ~0U;
    const auto* x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    xcb_connection_t* desktop = x11 ? x11->connection() : nullptr;
    if (!desktop) return unknown;
    auto* found = xcb_get_input_focus_reply(desktop, xcb_get_input_focus(desktop), nullptr);
    const xcb_window_t window = found ? found->focus : unknown;
    std::free(found);
    return window;
}

// Without X11 the first window is unknown and the second 0, so the answer is false and
// comeForward() doesn't wait.
bool othersAreActive() {
    const xcb_window_t at = windowWithKeyboard(), active = activeWindow();
    if (QWidget::find(at)) return false;                          // he has just come
    if (!active) return at == XCB_INPUT_FOCUS_NONE;               // a program of Wayland's has it
    // The window manager sets WM_STATE on the windows it manages; a closed window can still be
    // named as active for a moment, but no longer has it.
    const bool isThere = !property(active, "WM_STATE").isEmpty(); // or it has just closed
    return isThere && numberIn(property(active, "_NET_WM_PID")) != quint32(QCoreApplication::applicationPid());
}

static void askToActivate(xcb_window_t window, quint32 who, quint32 time) {
    const auto* x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    xcb_connection_t* desktop = x11 ? x11->connection() : nullptr;
    if (!desktop) return;
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(desktop)).data->root;
    const xcb_client_message_event_t wish{.response_type = XCB_CLIENT_MESSAGE,
                                          .format = 32,
                                          .window = window,
                                          .type = atomOf("_NET_ACTIVE_WINDOW"),
                                          .data = {.data32 = {who, time}}};
    // The wish goes to the root window with these two masks because the window manager listens
    // there, not at the window itself.
    xcb_send_event(desktop, false, root, XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                   reinterpret_cast<const char*>(&wish));
    // xcb only gathers requests; without this the wish could lie in the buffer while comeForward()
    // sleeps and waits for its effect.
    xcb_flush(desktop);
}

// All desktops heed a taskbar.
static constexpr quint32 program = 1, taskbar = 2;

// Blocks the calling thread until no other program is active, looking every 5 milliseconds, but
// for one second at most, since the desktop may ignore the wish.
void comeForward(const QWidget& window) {
    askToActivate(xcb_window_t(window.winId()), taskbar, XCB_CURRENT_TIME);
    // What opens next would still find its user in the other program, and stay behind that.
    for (const QDeadlineTimer end(1000); othersAreActive() && !end.hasExpired();) QThread::msleep(5);
}

// Some desktops lay a new window on top that doesn't get the keyboard.
void keepOthersOnTop() {
    // Asks for the window that is active already, whichever program it belongs to; with none there
    // is nothing to ask.
    if (const xcb_window_t active = activeWindow()) askToActivate(active, taskbar, XCB_CURRENT_TIME);
}

// Passes on the time that came with the wish to close, so the desktop can tell that the request
// follows from something the user did. Other messages are ignored.
void followClose(const xcb_client_message_event_t& wish) {
    if (wish.data.data32[0] == atomOf("WM_DELETE_WINDOW")) askToActivate(wish.window, program, wish.data.data32[1]);
}

// Both widgets must already have their native windows, because windowHandle() is null before that.
void layAbove(QWidget* window, QWidget* below) {
    window->windowHandle()->setTransientParent(below->windowHandle()); // Qt tells the desktop only when it shows a window
#if QT_CONFIG(xcb)
    if (const auto* x11 = qApp->nativeInterface<QNativeInterface::QX11Application>(); x11 && x11->display()) {
        using Tell = int (*)(Display*, unsigned long, unsigned long);
        static const auto tell = reinterpret_cast<Tell>(QLibrary::resolve("X11", 6, "XSetTransientForHint"));
        if (tell) tell(x11->display(), window->winId(), below->winId());
    }
#endif
    window->raise();
}

void copyHtml(const QString& html) {
    auto* data = new QMimeData;
    data->setHtml(html);
    // Programs that take only plain text get the markup itself. The clipboard owns the data
    // afterwards, so it isn't deleted here.
    data->setText(html);
    QApplication::clipboard()->setMimeData(data);
}

// The first entry decides for the whole drag; files further back in a mixed one don't count.
bool bringsFiles(const QDropEvent& event) {
    const QList<QUrl> dragged = event.mimeData()->urls();
    return !dragged.isEmpty() && dragged[0].isLocalFile();
}

// Adds an ending where the chosen name has none that is offered: with "PDF (*.pdf)" selected,
// "Hours 12.2026" becomes "Hours 12.2026.pdf". An empty result means that the user cancelled, in
// the dialog or at the question about replacing.
QString chooseSaveFile(QWidget* parent, const QString& title, const QString& proposed, const QString& kinds) {
    QString kind;
    const QString chosen = QFileDialog::getSaveFileName(parent, title, proposed, kinds, &kind);
    static const QRegularExpression pattern("\\*\\.(\\w+)"); // "All Files (*)" has none
    const QRegularExpressionMatch found = pattern.match(kind);
    const QString own = QFileInfo(chosen).suffix(); // "Hours 12.2026" has none that is offered
    // If the selected kind names no ending, as with "All Files (*)", whatever ending the user
    // typed is accepted.
    const bool isOffered = !own.isEmpty() && (!found.hasMatch() || kinds.contains("*." + own, Qt::CaseInsensitive));
    if (chosen.isEmpty() || isOffered) return chosen;
    // Without an ending in the selected kind, the one of the proposed name is used.
    const QString ending = found.hasMatch() ? found.captured(1).toLower() : QFileInfo(proposed).suffix();
    if (ending.isEmpty()) return chosen;
    const QString whole = chosen + '.' + ending; // which he hasn't been asked about
    return !QFile::exists(whole) || confirm(QFileInfo(whole).fileName() + " already exists.\rDo you want to replace it?") ? whole
                                                                                                                          : QString();
}

// The user sees why saving failed, but the caller isn't told and goes on either way.
void saveFile(const QString& path, const QByteArray& content) {
    if (const QString failure = ReplaceFile(path, content); !failure.isEmpty()) showError(failure);
}

#include "desktop.moc"
