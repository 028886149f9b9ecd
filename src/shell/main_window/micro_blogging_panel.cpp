/*
 * Offers a small message panel for Twitter with one tab for writing and one for authorization.
 * SessionStarted decides from the user, the configuration and MicroBlogging.ini whether the panel
 * appears, and creates the service object that the buttons use. Authorization takes two steps: one
 * button opens an address in the desktop, the other exchanges the PIN typed in for access keys and
 * stores them. After storing or clearing, the user's settings are read again and the panel sets
 * itself up anew from them.
 */
#include "shell/main_window/micro_blogging_panel.h"

#include "core/handler.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "database/login_modes.h"
#include "platform/desktop.h"
#include "platform/micro_blogging.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QVBoxLayout>

static constexpr int Length = 140;

// Catches ServiceError and nothing else; a database error goes on to the handler around the
// button. The work stops where it throws, so whatever follows the failed call is not done.
static void withService(const std::function<void()>& work) {
    const WaitCursor wait;
    try {
        work();
    } catch (const ServiceError& error) {
        showError(QString("Twitter Error:\r%1").arg(error.text));
    }
}

MicroBloggingPanel::MicroBloggingPanel()
    : lblTwitterTitle(new QLabel), lblTwitterCharacters(new QLabel(QString::number(Length))), memTwitter(new QPlainTextEdit),
      btnSendTwitter(new QPushButton("&Send")), pdedTwitterAuthPIN(new QLineEdit) {
    setObjectName("pcTwitter");
    setDocumentMode(true);
    lblTwitterCharacters->setToolTip("Number of characters remaining");
    btnSendTwitter->setToolTip("Send Message");
    auto* clear = new QPushButton("&Clear");
    clear->setToolTip("Clear the Twitter message");
    memTwitter->setFixedHeight(80);
    memTwitter->setTabChangesFocus(true);

    auto* tweet = new QWidget;
    auto* column = new QVBoxLayout(tweet);
    auto* above = new QHBoxLayout;
    lblTwitterTitle->setWordWrap(true);
    above->addWidget(lblTwitterTitle, 1);
    above->addWidget(lblTwitterCharacters);
    column->addLayout(above);
    column->addWidget(memTwitter);
    column->addWidget(btnSendTwitter);
    column->addWidget(clear);
    column->setContentsMargins(8, 6, 8, 6);
    addTab(tweet, "Tweet");

    auto* get = new QPushButton("Get");
    auto* set = new QPushButton("OK");
    auto* forget = new QLabel("<a href='#'>Clear My Twitter Authorization Settings</a>");
    forget->setTextFormat(Qt::RichText);
    forget->setWordWrap(true);
    forget->setMinimumHeight(45); // its three lines, which the layout takes for fewer
    auto* authorization = new QWidget;
    // The variable now points to the second tab's layout. The lambda below copies this pointer, so
    // it has to be written after this line.
    column = new QVBoxLayout(authorization);
    column->setSpacing(3);
    column->setContentsMargins(8, 6, 8, 6);
    const auto explain = [column](const char* text) {
        auto* label = new QLabel(QLatin1String(text));
        label->setWordWrap(true);
        column->addWidget(label);
    };
    explain("1)  Get Twitter Authorization");
    column->addWidget(get);
    explain("2)  Enter Authorization PIN");
    column->addWidget(pdedTwitterAuthPIN);
    column->addWidget(set);
    column->addWidget(forget);
    addTab(authorization, "Authorization");

    connect(memTwitter, &QPlainTextEdit::textChanged, this, [this] { changed(); });
    connect(btnSendTwitter, &QPushButton::clicked, this, handler([this] { send(); }));
    connect(clear, &QPushButton::clicked, this, [this] {
        memTwitter->clear();
        memTwitter->setFocus();
    });
    connect(get, &QPushButton::clicked, this, handler([this] { getAuthorization(); }));
    connect(set, &QPushButton::clicked, this, handler([this] { setAuthorization(); }));
    connect(forget, &QLabel::linkActivated, this, handler([this] { clearAuthorization(); }));
}

MicroBloggingPanel::~MicroBloggingPanel() = default;

// Run at each login and by reload, so it sets each state anew instead of relying on the last one.
void MicroBloggingPanel::SessionStarted() {
    const bool wanted = User.IsTwitterUser && db1.Config(Key::UseTwitter);
    const TIniFile file(FindFile(GetReadOnlyPathApplication() + "MicroBlogging.ini"));
    const auto read = [&file](const char* key) { return file.ReadString(QString("Service"), QLatin1String(key)).trimmed(); };
    const QString address = read("Address");
    // Told only to a user who should have the panel; for others a missing address is no news.
    if (wanted && address.isEmpty()) inform("The Twitter DLL was not found.\rPlease contact Calvane support.");
    setVisible(wanted && !address.isEmpty());
    // isVisible would not do here: the first call comes from the window's constructor, when
    // nothing is on the screen yet. isHidden tells whether the panel itself was hidden. A hidden
    // panel gets no new service, and its buttons can't be reached.
    if (isHidden()) return;
    service_ = std::make_unique<MicroBlogging>(address, MicroBlogging::Keys{read("Key"), read("Secret")});
    // Tab 1 is "Authorization", the second one added.
    setTabVisible(1, User.TwitterConfigurationEnabled);
    pdedTwitterAuthPIN->setReadOnly(User.TwitterAuthorized());
    lblTwitterTitle->setText(User.TwitterAuthorized() ? "Message" : "Need Authorization");
    // The text may be the same, but the right to send it may have changed.
    changed();
}

void MicroBloggingPanel::changed() {
    // Counts UTF-16 units, so an emoji outside the basic plane takes two. A text of 15 units shows
    // 125.
    const qsizetype length = memTwitter->toPlainText().size();
    lblTwitterCharacters->setText(QString::number(Length - length));
    btnSendTwitter->setEnabled(length > 0 && User.TwitterAuthorized());
}

void MicroBloggingPanel::send() {
    withService([this] {
        service_->Tweet(memTwitter->toPlainText(), {User.TwitterAccessToken, User.TwitterAccessSecret});
        // Reached only if the service took the message; after an error the text stays for another
        // try.
        memTwitter->clear();
    });
}

void MicroBloggingPanel::getAuthorization() {
    withService([this] { openAddress(service_->RequestAuthorization()); });
}

void MicroBloggingPanel::setAuthorization() {
    // Spaces copied along with the PIN are dropped, and a PIN of nothing but spaces counts as
    // missing.
    const QString pin = pdedTwitterAuthPIN->text().trimmed();
    if (pin.isEmpty()) {
        showError("Please enter the Twitter authorization PIN");
        return pdedTwitterAuthPIN->setFocus();
    }
    withService([&] {
        const MicroBlogging::Keys keys = service_->RequestAccessToken(pin);
        const auto sealed = [](const QString& secret) { return SealedSetting(db1, secret); };
        // Key, secret and PIN pass through SealedSetting before they become parameters; the user
        // ID goes as it is.
        db1.ExecuteWith("EXECUTE TW_INSERT_TWITTER_CREDENTIALS ?, ?, ?, ?", {User.ID, sealed(keys.key), sealed(keys.secret), sealed(pin)});
        // Before the message, so the panel behind it already shows the new state.
        reload();
        inform("You are now authorized to use Twitter from Calvane");
        // The question about sharing the account with all users is put only to an ID that IsSA
        // accepts.
        if (IsSA(User.ID) && confirm("Save this user's Twitter account and authorization settings\rin the config keys so "
                                     "they are shared by all users?"))
            User.SaveTwitterConfigKeys(false);
    });
}

// Talks to the database alone and not to the service, so it needs no withService. After reload the
// title and the Send button follow from what the user record then says.
void MicroBloggingPanel::clearAuthorization() {
    db1.ExecuteWith("EXECUTE TW_UPDATE_TWITTER_CREDENTIALS ?", {User.ID});
    reload();
    inform("Your Twitter settings have been cleared. Re-authorization may be attempted.");
}

void MicroBloggingPanel::reload() {
    // Must come first, as SessionStarted takes the authorization from User.
    User.ReadSettings(db1);
    SessionStarted();
}
