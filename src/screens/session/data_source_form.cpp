/*
 * Builds the dialog that creates or replaces an ODBC data source for SQL Server. Most edits run
 * changed(), which opens the login, the databases and the test one after the other. place()
 * gathers the entries into one ServerPlace that listDatabases(), test() and save() all pass on, so
 * what is listed, tested and stored comes from the same fields. A passed test opens the name and
 * the Save button; save() writes the data source and accepts the dialog, after which the caller
 * reads user, password and name from it.
 */
#include "screens/session/data_source_form.h"

#include "controls/house_style.h"
#include "core/handler.h"
#include "core/messages.h"
#include "platform/network_servers.h"
#include "screens/wait_cursor.h"

#include <QApplication>
#include <QComboBox>
#include <QDir>
#include <QFileDialog>
#include <QFileInfo>
#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRegularExpression>
#include <QStandardItemModel>

// Limits both the typed name and the proposal of proposedName(), so a proposal fits into the
// field.
static constexpr int LongestName = 32; // of a data source
// The values are the positions in the encryption box. Their order has to match the texts that
// showEncryption() adds.
enum Encryption { Encrypted, Checked, CheckedWithFile, Plain };

namespace {
// Fills itself when it is opened.
class OpeningCombo : public QComboBox {
public:
    // NoInsert keeps Enter from adding the typed text to the list; the entries come from the fill
    // function alone.
    OpeningCombo(const char* name, std::function<void()> fill) : fill_(std::move(fill)) {
        setObjectName(QLatin1String(name));
        setEditable(true);
        setInsertPolicy(NoInsert);
        setMaxVisibleItems(12);
    }
    // The list is fetched at every opening, not just the first, and before the base class shows
    // it, so the popup already has the new entries.
    void showPopup() override {
        runHandler(fill_);
        QComboBox::showPopup();
    }
    // The list changes, what was typed stays.
    void setList(const QStringList& items) {
        // clear() empties the edit field, and adding to an empty box selects its first entry.
        // Without the blocker both would reach changed() as if the user had typed, and would wipe
        // the status text; without the last line the first entry would replace what was typed.
        const QSignalBlocker quiet(this);
        const QString typed = currentText();
        clear();
        addItems(items);
        setEditText(typed);
    }

private:
    std::function<void()> fill_;
};
} // namespace

Tfrmodbc::Tfrmodbc(const QString& user, const QString& password, QWidget* parent) : QDialog(parent) {
    setObjectName("frmodbc");
    setWindowTitle("Create ODBC Connection");

    auto edit = [](const char* name, const QString& text, int longest) {
        auto* field = new QLineEdit(text);
        field->setObjectName(QLatin1String(name));
        field->setMaxLength(longest);
        return field;
    };
    servers_ = new OpeningCombo("Machines", [this] { listServers(); });
    servers_->lineEdit()->setPlaceholderText("Select Server");
    servers_->setToolTip("If it has a port of its own, that goes behind a comma: SALES01,1533");
    drivers_ = new QComboBox;
    drivers_->setObjectName("drivers");
    drivers_->addItems(SqlServerDrivers());
    // No server is known yet; the choice is made again whenever the server is edited.
    drivers_->setCurrentText(UsualSqlServerDriver({}));
    encryption_ = new QComboBox;
    encryption_->setObjectName("encryption");
    user_ = edit("LoginUser", user, 128);
    password_ = edit("loginpassword", password, 128);
    password_->setEchoMode(QLineEdit::Password);
    databases_ = new OpeningCombo("databases", [this] { listDatabases(); });
    databases_->lineEdit()->setPlaceholderText("Select Database");
    test_ = new QPushButton("&Test");
    test_->setObjectName("btest");
    // The members are plain QComboBox pointers because OpeningCombo is known only in this source
    // file, hence the casts wherever a list is set.
    names_ = new OpeningCombo("dsname", [this] { static_cast<OpeningCombo*>(names_)->setList(TQORDatabase::DSNList()); });
    names_->lineEdit()->setMaxLength(LongestName);
    save_ = new QPushButton("&Save");
    save_->setObjectName("bsave");
    auto* cancel = new QPushButton("&Cancel");
    status_ = new QLabel;
    status_->setObjectName("lblStatus");
    status_->setWordWrap(true);
    status_->setAlignment(Qt::AlignTop);
    status_->setContentsMargins(0, 5, 0, 0); // the first one stands beside the button's word
    status_->setFixedSize(520, 47);          // three lines
    status_->setStyleSheet("color: #4a77a8;");

    auto* grid = new QGridLayout;
    grid->setHorizontalSpacing(house::columnGap);
    grid->setVerticalSpacing(house::rowGap);
    grid->setColumnStretch(1, 1);
    int row = 0;
    // Every explanation but the first takes two rows, a gap of 6 pixels and the text across both
    // columns. The first text is in row 0 and the next three fields in rows 1 to 3, so the second
    // gap is row 4 and its text row 5.
    auto explain = [&](const char* text) {
        auto* label = new QLabel(QLatin1String(text));
        label->setWordWrap(true);
        label->setFixedWidth(620); // so that all fits below one another on a small screen
        label->setProperty("quiet", true);
        if (row > 0) grid->setRowMinimumHeight(row++, 6);
        grid->addWidget(label, row++, 0, 1, 2);
    };
    auto add = [&](const char* caption, QWidget* field) {
        auto* label = new QLabel(QLatin1String(caption));
        label->setBuddy(field);
        grid->addWidget(label, row, 0);
        grid->addWidget(field, row++, 1);
    };
    explain("First, select the server on which your Calvane database is located.  You may either drop down the list "
            "of machines on your local network or you may type the server's name or its IP address.");
    add("Serve&r", servers_);
    add("Dri&ver", drivers_);
    add("&Encryption", encryption_);
    explain("Next, enter the Username and Password for the Calvane database which you will select in the next step.");
    add("&Login ID", user_);
    add("&Password", password_);
    explain("Next, enter the name of your Calvane database on this server.");
    add("&Database", databases_);
    explain("You can click this button to test this database connection and verify your settings.");
    grid->addWidget(test_, row, 0, Qt::AlignTop);
    grid->addWidget(status_, row++, 1);
    explain("Type or select the name that you would like to use for this connection to your Calvane database.");
    add("&ODBC Name", names_);

    auto* buttons = new QHBoxLayout;
    auto* hint = new QLabel("(Use F1 for help)");
    hint->setProperty("quiet", true);
    buttons->addWidget(hint);
    buttons->addStretch();
    for (QPushButton* button : {save_, cancel}) {
        button->setMinimumWidth(80);
        buttons->addWidget(button);
    }
    // Buttons in a dialog are auto-default unless told otherwise, and the focused one would then
    // take the Enter key. Here changed() gives Enter to Test, and test() gives it to Save once it
    // has passed.
    for (QPushButton* button : {test_, save_, cancel}) button->setAutoDefault(false);
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(24, 20, 24, 18);
    all->addLayout(grid);
    all->addSpacing(18);
    all->addLayout(buttons);
    all->setSizeConstraint(QLayout::SetFixedSize);

    // Both stay closed until a test has passed.
    names_->setEnabled(false);
    save_->setEnabled(false);
    // A driver picked by hand therefore lasts only until the server is edited again. If the driver
    // does change, its own signal brings the encryption box up to date.
    connect(servers_, &QComboBox::editTextChanged, this, handler([this] { drivers_->setCurrentText(UsualSqlServerDriver(server())); }));
    connect(drivers_, &QComboBox::currentTextChanged, this, handler([this] {
                showEncryption();
                changed();
            }));
    // activated comes only from the user, not from the clear() and setCurrentIndex() in
    // showEncryption(), so rebuilding the box cannot open the file dialog. It also comes when the
    // same entry is picked again, which lets the user choose another file.
    connect(encryption_, &QComboBox::activated, this, handler([this] {
                if (encryption_->currentIndex() == CheckedWithFile) chooseAuthority();
                changed();
            }));
    for (QComboBox* combo : {servers_, databases_}) connect(combo, &QComboBox::editTextChanged, this, handler([this] { changed(); }));
    for (QLineEdit* field : {user_, password_}) connect(field, &QLineEdit::textChanged, this, handler([this] { changed(); }));
    connect(test_, &QPushButton::clicked, this, handler([this] { test(); }));
    connect(save_, &QPushButton::clicked, this, handler([this] { save(); }));
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
    // Nothing has been signalled since the connections were made, so the first state is set by
    // hand.
    showEncryption();
    changed();
}

// What the driver can do. The embedded server is in this computer, where nobody listens.
void Tfrmodbc::showEncryption() {
    // A disabled box stands at Plain because of the embedded server, not by the user's choice, so
    // leaving that driver starts again at Encrypted. On the first call the box is empty and its
    // index -1, which becomes 0, also Encrypted.
    const int before = encryption_->isEnabled() ? std::max(encryption_->currentIndex(), 0) : Encrypted;
    encryption_->clear();
    encryption_->addItems(
        {"Encrypted", "Encrypted, certificate checked",
         QString("Encrypted, certificate checked with ") + (authority_.isEmpty() ? "a file..." : QFileInfo(authority_).fileName()),
         "Not encrypted"});
    // A combo box uses a QStandardItemModel unless given another, which makes the cast valid.
    // clear() has discarded the old items, so the entry must be disabled anew each time.
    static_cast<QStandardItemModel*>(encryption_->model())->item(CheckedWithFile)->setEnabled(TakesAuthorities(drivers_->currentText()));
    encryption_->setEnabled(!IsEmbedded(drivers_->currentText()));
    // If the user picks the entry with a file and cancels the file dialog without an earlier
    // choice, before is 2 and authority_ empty, so the box returns to 0, Encrypted.
    encryption_->setCurrentIndex(!encryption_->isEnabled()                           ? Plain
                                 : before == CheckedWithFile && authority_.isEmpty() ? Encrypted
                                                                                     : before);
}

void Tfrmodbc::chooseAuthority() {
    const QString file =
        QFileDialog::getOpenFileName(this, "Certificate of the Office's Authority", authority_.isEmpty() ? QDir::homePath() : authority_,
                                     "Certificates (*.pem *.crt *.cer);;All files (*)");
    // Cancelling yields an empty name and keeps the earlier file. The box is rebuilt in either
    // case, to show the file's name or to leave an entry that has no file.
    if (!file.isEmpty()) authority_ = file;
    showEncryption();
}

QString Tfrmodbc::User() const { return user_->text().trimmed(); }
// Not trimmed, unlike the user, because blanks may belong to a password.
QString Tfrmodbc::Password() const { return password_->text(); }
QString Tfrmodbc::DataSource() const { return names_->currentText(); }

QString Tfrmodbc::server() const {
    const QString text = servers_->currentText().trimmed();
    // "(local)" is passed on as typed, in whatever case; every other entry goes through
    // IsolateNetworkMachineName().
    return text.compare(u"(local)", Qt::CaseInsensitive) == 0 ? text : IsolateNetworkMachineName(text);
}

ServerPlace Tfrmodbc::place() const {
    // Encrypted and Plain both leave the authority empty and differ only in encrypts; Checked sets
    // encrypts and names TrustedHere.
    const int chosen = encryption_->currentIndex();
    return {.driver = drivers_->currentText(),
            .machine = server(),
            .database = databases_->currentText().trimmed(),
            .encrypts = chosen != Plain,
            .authority = chosen == Checked           ? TrustedHere
                         : chosen == CheckedWithFile ? authority_
                                                     : QString()};
}

// Each step opens the next one.
void Tfrmodbc::changed() {
    // With a server and a user but no password, the login fields are open while the databases and
    // the test stay closed.
    const bool hasServer = !server().isEmpty();
    user_->setEnabled(hasServer);
    password_->setEnabled(hasServer);
    databases_->setEnabled(hasServer && !User().isEmpty() && !Password().isEmpty());
    test_->setEnabled(databases_->isEnabled() && !databases_->currentText().trimmed().isEmpty());
    // An edit makes the last result out of date, so its text goes and Enter tests again.
    test_->setDefault(true);
    status_->clear();
}

void Tfrmodbc::tell(const QString& text) {
    status_->setText(text);
    // Painted at once, because the callers go on with long work before the event loop could do it.
    status_->repaint();
}

// This computer, the servers that other data sources of the workstation lead to, and those that answer on the
// network.
void Tfrmodbc::listServers() {
    const WaitCursor wait;
    tell("Searching for other computers on your network...");
    QStringList list = ServersOfDataSources() + NetworkServers();
    tell({});
    // "(local)" is taken out and put in front, so it comes first and only once: SALES01, (local),
    // SALES01 becomes (local), SALES01.
    list.removeDuplicates();
    list.removeAll("(local)");
    list.prepend("(local)");
    static_cast<OpeningCombo*>(servers_)->setList(list);
}

void Tfrmodbc::listDatabases() {
    const WaitCursor wait;
    const QStringList names = DatabasesOfServer(place(), User(), Password(), [this](const QString& text) { tell(text); });
    // Without an answer the former list stays, and so does the text that was reported through
    // tell().
    if (!names.isEmpty()) static_cast<OpeningCombo*>(databases_)->setList(names);
}

// SRV and PAYROLL propose SRV_PAYROLL.
static QString proposedName(QString server, const QString& database) {
    // A database with a slash is taken as a file, of which only the base name counts: (local) and
    // C:/data/shop.mdf propose local_shop. Other odd characters are left for save() to replace.
    server.remove(u'(').remove(u')');
    const QString name = database.contains(u'/') ? QFileInfo(database).completeBaseName() : database;
    return (server + u'_' + name).left(LongestName);
}

void Tfrmodbc::test() {
    const WaitCursor wait;
    // Every passed test overwrites the name with a new proposal. The name field is not connected
    // to changed(), so the status text and the default button survive this.
    const bool good = IsSqlOK(place(), User(), Password(), [this](const QString& text) { tell(text); });
    names_->setEnabled(good);
    save_->setEnabled(good);
    save_->setDefault(good);
    if (good)
        names_->setEditText(proposedName(server(), place().database));
    else
        QApplication::beep();
}

void Tfrmodbc::save() {
    static const QRegularExpression odd("[^A-Za-z0-9_]");
    QString name = names_->currentText().trimmed();
    // A known name must stay exactly as it is to hit the existing entry. In a new one every other
    // character becomes an underscore: Main Office-2 is saved as Main_Office_2.
    if (!TQORDatabase::DSNList().contains(name)) name.replace(odd, "_"); // one that exists is replaced
    if (name.isEmpty()) return names_->setFocus();
    // DataSource() reads this field after the dialog has closed, so it must hold the name as
    // saved.
    names_->setEditText(name);
    removedsn(name);
    const QString reason = adddsn(name, place(), false);
    // An empty reason means success. Otherwise the dialog stays open with all entries, so that the
    // user can try again.
    if (reason.isEmpty()) return accept();
    showError(QString("The connection \"%1\" could not be saved.\r\n\r\n%2").arg(name, reason));
}

static void showHelp(QWidget* parent) {
    QDialog help(parent);
    help.setWindowTitle("ODBC Help");
    auto* text = new QLabel("<p><b>To create an Calvane database connection:</b></p>"
                            "<p>You'll need the following information to set up an ODBC connection to your database:</p>"
                            "<ul><li>SQL Server Name that you will log in to.</li><li>Database Name on that Server.</li>"
                            "<li>Authorized User Name on that Server and Database.</li><li>Correct Password for that User Name.</li></ul>"
                            "<p>You can use the ODBC Connection button on the left side of the login screen to create or update any SQL "
                            "Server "
                            "connections on your workstation.</p>"
                            "<p>Enter the fields in the order they are listed on the screen, then click OK to save your completed "
                            "connection.  "
                            "You'll be taken back to the login screen where you can click on the OK button to use the connection.</p>");
    text->setTextFormat(Qt::RichText);
    text->setWordWrap(true);
    auto* close = new QPushButton("&Close");
    QObject::connect(close, &QPushButton::clicked, &help, &QDialog::accept);
    // The layout makes the label and the button children of the dialog, which deletes them when it
    // goes out of scope after exec().
    auto* all = new QVBoxLayout(&help);
    all->setContentsMargins(24, 18, 24, 18);
    all->addWidget(text);
    all->addWidget(close, 0, Qt::AlignRight);
    help.setFixedWidth(534);
    help.exec();
}

void Tfrmodbc::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_F1) return showHelp(this);
    // Enter and Escape are handled by the base class, so all other keys must be passed on.
    QDialog::keyPressEvent(event);
}
