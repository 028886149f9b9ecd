/*
 * Loads pages into a real web view and checks which of them are shown, which may start something
 * outside and which may reach files. A small server on this machine plays the site, and Reader
 * takes the place of both the message box and the program that opens a link. Loading goes on in
 * the event loop, so the tests wait for the view's arrived signal, which carries address and
 * success, or for text in the page. Handlers for addresses hold for the whole process and are
 * therefore taken back when a test is done with them.
 */
#include "core/messages.h"
#include "platform/web_view.h"

#include <gmock/gmock.h>

#include <QClipboard>
#include <QDesktopServices>
#include <QDir>
#include <QGuiApplication>
#include <QMimeData>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>

using testing::HasSubstr;

namespace {

// Answers each request with a page that tells what was asked.
struct Site : QTcpServer {
    // Gathers the bytes of all connections without a break, so a check with startsWith looks at
    // the very first request.
    QByteArray asked;
    Site() {
        // The system chooses a free port, which address() then asks for.
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            QTcpSocket* socket = nextPendingConnection();
            connect(socket, &QTcpSocket::readyRead, this, [this, socket] {
                asked += socket->readAll();
                const qsizetype head = asked.indexOf("\r\n\r\n");
                // A request may come in several pieces. It is complete when the blank line is
                // there and, for a POST, 10 bytes behind its 4: the shortest form here,
                // "id=1234567", has just these 10, and "sid=1&x=%26" has 11.
                if (head < 0 || (asked.startsWith("POST") && asked.size() < head + 4 + 10)) return;
                const QByteArray page = "<html><body><b>Welcome</b></body></html>";
                socket->write("HTTP/1.1 200 OK\r\nContent-Type: text/html\r\nConnection: close\r\nContent-Length: " +
                              QByteArray::number(page.size()) + "\r\n\r\n" + page);
                socket->disconnectFromHost();
            });
        });
    }
    QUrl address(const QString& path) const { return QUrl(QString("http://127.0.0.1:%1/%2").arg(serverPort()).arg(path)); }
};

// Stands for the user, and for the program that a link starts.
struct Reader : QObject, MessagePresenter {
    Q_OBJECT
public:
    explicit Reader(Answer answer) : answer(answer) {
        setMessagePresenter(this);
        // Qt calls the handler by its name, so start has to be a slot and the class needs the moc
        // file that is included at the end.
        QDesktopServices::setUrlHandler("strange", this, "start");
    }
    ~Reader() override {
        // Both registrations point to this object and would outlive it.
        QDesktopServices::unsetUrlHandler("strange");
        setMessagePresenter(nullptr);
    }
    Answer ask(const Question& question) override {
        asked = question.text;
        return answer;
    }
    void show(const TMessageList&) override {}
    Q_SLOT void start(const QUrl& url) { started = url.toString(); }
    Answer answer;
    QString asked, started;
};

void clickUntil(const std::function<bool()>& isDone, const WebView& view) { // it takes clicks when it has been drawn
    // Sixty attempts of half a second make 30 seconds at most. It gives up without a word, so the
    // caller has to check the outcome itself.
    for (int attempt = 0; attempt < 60 && !isDone(); ++attempt) {
        // The view passes the focus on, in two steps, to the inner widget that takes the mouse.
        // The point lies within the link, which is a block 300 pixels high.
        QTest::mouseClick(view.focusProxy()->focusProxy(), Qt::LeftButton, {}, {100, 100});
        (void)QTest::qWaitFor(isDone, 500);
    }
}

} // namespace

TEST(WebView, ALinkStartsAnotherProgramOnlyWhenAsked) {
    for (const Answer answer : {Answer::No, Answer::Yes}) {
        Reader reader(answer);
        WebView view;
        view.resize(300, 300);
        view.load(QUrl("data:text/html,<a href='strange:run/me' style='display:block; height:300px'>Jobs</a>"));
        view.show();
        // The spy is made after show(), yet misses nothing, since the page arrives only once the
        // event loop runs.
        ASSERT_TRUE(QSignalSpy(&view, &WebView::arrived).wait(30'000));
        clickUntil([&] { return !reader.asked.isEmpty(); }, view);
        EXPECT_THAT(reader.asked.toStdString(), HasSubstr("strange:run/me"));
        // The question must come in both rounds, but only Yes may hand the address on.
        EXPECT_EQ(reader.started, answer == Answer::Yes ? "strange:run/me" : "");
    }
}

TEST(WebView, ATabOpensInTheUsersBrowser) {
    Reader reader(Answer::No);
    for (const char* scheme : {"http", "https"}) {
        // Takes the place of the user's browser, which would otherwise open on the machine that
        // runs the tests.
        QDesktopServices::setUrlHandler(scheme, &reader, "start");
        const QString address = QString(scheme) + "://jobs.example/new";
        WebView view;
        view.resize(300, 300);
        view.load(QUrl("data:text/html,<a href='" + address + "' target=_blank style='display:block; height:300px'>Jobs</a>"));
        view.show();
        ASSERT_TRUE(QSignalSpy(&view, &WebView::arrived).wait(30'000));
        clickUntil([&] { return reader.started == address; }, view);
        EXPECT_EQ(reader.started, address);
        // An ordinary web address needs no question, unlike the strange one above.
        EXPECT_EQ(reader.asked, "");
        QDesktopServices::unsetUrlHandler(scheme);
    }
}

TEST(WebView, StartsWithTheFirstVisiblePage) {
    Site site;
    WebView view;
    QSignalSpy arrived(&view, &WebView::arrived);
    view.post(site.address("jobs"), "sid=1&x=%26");
    // Before the view is visible it has merely noted the request: no browser widget exists, and
    // asking for the text gives an empty one. show() then sends it.
    EXPECT_TRUE(view.findChildren<QWidget*>().isEmpty());
    EXPECT_EQ(view.html(), "");
    view.show();
    ASSERT_TRUE(arrived.wait(30'000));
    EXPECT_EQ(arrived[0][0].toUrl(), site.address("jobs"));
    EXPECT_TRUE(arrived[0][1].toBool());
    EXPECT_TRUE(site.asked.startsWith("POST /jobs "));
    EXPECT_THAT(site.asked.toStdString(), HasSubstr("application/x-www-form-urlencoded"));
    // The form is sent as it was given. If it were encoded again, %26 would have become %2526.
    EXPECT_TRUE(site.asked.endsWith("sid=1&x=%26"));

    view.copyToClipboard();
    EXPECT_THAT(QGuiApplication::clipboard()->mimeData()->html().toStdString(), HasSubstr("<b>Welcome</b>"));
    // The page is put there in two forms, so that a program which takes no HTML still gets the
    // text.
    EXPECT_THAT(QGuiApplication::clipboard()->text().toStdString(), HasSubstr("Welcome"));

    // Nobody listens on this port, so the view has to report an arrival that failed.
    view.load(QUrl("http://127.0.0.1:1/"));
    ASSERT_TRUE(arrived.wait(30'000));
    EXPECT_FALSE(arrived[1][1].toBool());
}

// The form of a service comes from the database and goes to the service. It opens nothing by itself, and sees no files.
TEST(WebView, ATextBelongsToItsOrigin) {
    Site site;
    // Says yes to whatever is asked, so that a refusal below can't be owed to the user's answer.
    Reader reader(Answer::Yes);
    QDesktopServices::setUrlHandler("http", &reader, "start");
    WebView view;
    QSignalSpy arrived(&view, &WebView::arrived);
    view.show();
    // The script tries three things: a new tab, a local file and sending the form. Just the last
    // one is to succeed, and the relative "/check" has to lead to the site given as origin.
    view.loadPage("<form method=post action='/check'><input name=id value=1234567></form><script>window.open('/tab'); "
                  "location = 'file:///etc/passwd'; document.forms[0].submit()</script>",
                  site.address("calvane"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return view.html().contains("Welcome"); }, 30'000));
    EXPECT_TRUE(site.asked.contains("id=1234567"));
    // RemovePath leaves scheme, host and port, which is what a browser names as the origin.
    EXPECT_THAT(site.asked.toStdString(), HasSubstr("Origin: " + site.address("").toString(QUrl::RemovePath).toStdString()));
    EXPECT_EQ(reader.started, "");
    view.load(QUrl("file:///etc/passwd"));
    // Earlier arrivals are still in the list, so the last one is looked at, and waited for until
    // it is a failure.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !arrived.isEmpty() && !arrived.last()[1].toBool(); }, 30'000));
    EXPECT_FALSE(view.html().contains("root"));
    QDesktopServices::unsetUrlHandler("http");
}

TEST(WebView, ShowsTheGuideThatLiesWithTheProgram) {
    QDir program(QCoreApplication::applicationDirPath());
    program.mkpath("guide");
    // Both pages hold the same text, so the place alone decides which one is shown.
    for (const char* name : {"guide/first.html", "beside.html"}) {
        QFile page(program.filePath(name));
        ASSERT_TRUE(page.open(QIODevice::WriteOnly));
        page.write("<h1>Your first day</h1>");
    }
    WebView view;
    QSignalSpy arrived(&view, &WebView::arrived);
    view.show();
    // The first path begins with the guide's folder but leads out of it by "..", so comparing the
    // beginnings of the paths would not be enough.
    for (const auto& [name, isShown] : {std::pair{"guide/../beside.html", false}, {"guide/first.html", true}}) {
        // Makes entry 0 the arrival of this page.
        arrived.clear();
        view.load(QUrl::fromLocalFile(program.filePath(name)));
        ASSERT_TRUE(arrived.wait(30'000));
        EXPECT_EQ(arrived[0][1].toBool(), isShown) << name;
        EXPECT_EQ(view.html().contains("Your first day"), isShown) << name;
    }
    program.remove("beside.html");
    QDir(program.filePath("guide")).removeRecursively();
}

#include "web_view_test.moc"
