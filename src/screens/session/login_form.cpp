/*
 * Shows the login dialog, a painted cover on the left and the entries on the right, and closes
 * with acceptance only when user, password and data source are all given. The constructor fills in
 * the last user and data source; the caller may then preset other values and the focus, which
 * showEvent() applies. On a workstation without data sources the first show leads to offerSetup().
 * setup() runs Tfrmodbc and takes its login and new data source back into the fields.
 */
#include "screens/session/login_form.h"

#include "controls/house_style.h"
#include "core/afterwards.h"
#include "core/handler.h"
#include "core/local_settings.h"
#include "core/messages.h"
#include "core/system_facts.h"
#include "database/database.h"
#include "screens/session/data_source_form.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDate>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>
#include <QPushButton>

namespace {
// The blue side with the program's name.
class Cover : public QWidget {
public:
    Cover(QString name, QString version, QString build) : name_(std::move(name)), version_(std::move(version)), build_(std::move(build)) {
        setFixedWidth(190);
    }

protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        QLinearGradient ground(0, 0, width(), height());
        ground.setColorAt(0, house::blue);
        ground.setColorAt(1, QColor(0x35, 0x5d, 0x8a));
        painter.fillRect(rect(), ground);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(255, 255, 255, 18));
        // The circles are centred on or near the edges, so the widget cuts them off and only arcs
        // are seen.
        painter.drawEllipse(QPointF(width(), height() * 0.82), 150, 150);
        painter.drawEllipse(QPointF(width() * 0.15, height() + 20), 110, 110);

        // The box is twice as high as the font, which leaves room for one line with its
        // descenders.
        auto write = [&](int top, int size, bool bold, int alpha, const QString& text) {
            QFont font = this->font();
            font.setPixelSize(size);
            font.setBold(bold);
            painter.setFont(font);
            painter.setPen(QColor(255, 255, 255, alpha));
            painter.drawText(QRect(24, top, width() - 40, size * 2), Qt::AlignLeft | Qt::AlignTop, text);
        };
        write(30, 26, true, 255, name_.section(u' ', 0, 0));
        // The first word stands alone above, the rest goes with the version: "Alpha Beta Gamma"
        // and "5" give "Alpha" and "Beta Gamma 5". A name of one word leaves only the version,
        // whose leading blank is trimmed.
        write(62, 20, false, 235, (name_.section(u' ', 1) + u' ' + version_).trimmed());
        write(height() - 50, 11, false, 190, QString("Build ") + build_);
        write(height() - 34, 11, false, 190, QString("© %1 Calvane").arg(QDate::currentDate().year()));
    }

private:
    QString name_, version_, build_;
};
} // namespace

TLoginForm::TLoginForm(const QString& build, const QString& version, const QString& applicationName, QWidget* parent) : QDialog(parent) {
    setObjectName("LoginForm");
    setWindowTitle(QString("Login to ") + applicationName);

    auto edit = [](const char* name) {
        auto* field = new QLineEdit;
        field->setObjectName(QLatin1String(name));
        field->setMinimumWidth(230);
        return field;
    };
    user_ = edit("pdedUser");
    password_ = edit("pdedPassword");
    password_->setEchoMode(QLineEdit::Password);
    sources_ = new QComboBox;
    sources_->setObjectName("pdcbDatabase");
    sources_->setToolTip("Select the desired database");
    encrypt_ = new QCheckBox("&Encrypt");
    encrypt_->setObjectName("chkEncrypt1");
    synchronize_ = new QCheckBox("&Synchronize Workstation");
    synchronize_->setObjectName("ckUpdate1");
    setup_ = new QPushButton("Set&up ...");
    setup_->setObjectName("btnSetupDatabase");
    setup_->setAutoDefault(false);
    setup_->setToolTip("Create or change the connection to a database");
    // Hiding the button also turns off the offer in showEvent(), which checks whether it is
    // visible.
    if (IsTerminalServerSession() || IsCitrixSession()) setup_->hide();
    auto* ok = new QPushButton("&OK");
    ok->setObjectName("btnOK");
    ok->setDefault(true);
    auto* cancel = new QPushButton("&Cancel");
    cancel->setObjectName("btnCancel");

    auto* heading = new QLabel("Welcome");
    QFont large = heading->font();
    large.setPixelSize(18);
    heading->setFont(large);
    heading->setStyleSheet("color: #4a77a8;");

    auto* grid = new QGridLayout;
    grid->setHorizontalSpacing(house::columnGap);
    grid->setVerticalSpacing(house::rowGap + 2);
    int row = 0;
    auto add = [&](const char* caption, QWidget* field) {
        auto* label = new QLabel(QLatin1String(caption));
        label->setBuddy(field);
        grid->addWidget(label, row, 0);
        grid->addWidget(field, row++, 1);
    };
    add("User &Name", user_);
    add("&Password", password_);
    add("&Database", sources_);
    auto* below = new QHBoxLayout;
    below->addWidget(encrypt_);
    below->addSpacing(house::columnGap);
    below->addWidget(synchronize_);
    below->addStretch();
    grid->addLayout(below, row++, 1);

    auto* buttons = new QHBoxLayout;
    buttons->setSpacing(house::rowGap);
    buttons->addWidget(setup_);
    buttons->addStretch();
    for (QPushButton* button : {ok, cancel}) {
        button->setMinimumWidth(80);
        buttons->addWidget(button);
    }

    auto* right = new QVBoxLayout;
    right->setContentsMargins(28, 26, 28, 20);
    right->addWidget(heading);
    right->addSpacing(14);
    right->addLayout(grid);
    right->addStretch();
    right->addSpacing(22);
    right->addLayout(buttons);
    auto* all = new QHBoxLayout(this);
    all->setContentsMargins(0, 0, 0, 0);
    all->setSpacing(0);
    all->addWidget(new Cover(applicationName, version, build));
    all->addLayout(right, 1);
    all->setSizeConstraint(QLayout::SetFixedSize);

    // The local button hides the method of the same name, hence this->.
    connect(ok, &QPushButton::clicked, this, handler([this] { this->ok(); }));
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
    connect(setup_, &QPushButton::clicked, this, handler([this] { setup(); }));
    // Once another data source is chosen, its name replaces the general hint, so a long one can be
    // read in full.
    connect(sources_, &QComboBox::currentTextChanged, sources_, &QWidget::setToolTip);

    // The list must be filled before the last data source can be looked up in it. If that one no
    // longer exists, the first entry stays selected.
    fillDataSources({});
    user_->setText(LocalConfig(Local::LastUser));
    if (const QString last = LocalConfig(Local::LastDataSource); !last.isEmpty()) SetDataSource(last);
}

QString TLoginForm::UserName() const { return user_->text().trimmed(); }
void TLoginForm::SetUserName(const QString& name) { user_->setText(name); }
QString TLoginForm::Password() const { return password_->text(); }
void TLoginForm::SetPassword(const QString& password) { password_->setText(password); }
QString TLoginForm::DataSource() const { return sources_->currentText(); }
bool TLoginForm::EncryptPasswords() const { return encrypt_->isChecked(); }
void TLoginForm::SetEncryptPasswords(bool encrypt) { encrypt_->setChecked(encrypt); }
bool TLoginForm::Synchronize() const { return synchronize_->isChecked(); }
// Only remembers the field; the focus is set at the next showEvent(), so this is to be called
// before the form is shown.
void TLoginForm::FocusUser() { focusFirst_ = user_; }
void TLoginForm::FocusPassword() { focusFirst_ = password_; }

void TLoginForm::SetDataSource(const QString& name) {
    // MatchFixedString ignores case. An unknown name leaves the selection as it is.
    const int index = sources_->findText(name, Qt::MatchFixedString);
    if (index >= 0) sources_->setCurrentIndex(index);
}

void TLoginForm::fillDataSources(const QString& select) {
    sources_->clear();
    sources_->addItems(TQORDatabase::DSNList());
    sources_->setEnabled(sources_->count() > 0);
    SetDataSource(select);
}

void TLoginForm::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    // Without a request from the caller, the password gets the focus if a user name is already
    // filled in.
    if (!focusFirst_) focusFirst_ = user_->text().isEmpty() ? user_ : password_;
    focusFirst_->setFocus();
    // The cast holds because only user_ and password_ are ever assigned to focusFirst_. Selecting
    // the text lets typing replace it.
    static_cast<QLineEdit*>(focusFirst_)->selectAll();
    focusFirst_ = nullptr;
    // The exchange stands first so that shown_ is set at the first show whatever the other
    // conditions say; the offer comes at most once for each form.
    if (std::exchange(shown_, true) || sources_->count() > 0 || !setup_->isVisibleTo(this)) return;
    // Asking right here would hold up the show event until the user has answered.
    afterwards(this, [this] { offerSetup(); });
}

void TLoginForm::offerSetup() {
    const Question question{.text = "There are no valid SQL Server ODBC connections on this workstation.\r\n\r\n"
                                    "Would you like to create one?",
                            .type = MessageType::Confirmation,
                            .buttons = {Answer::Yes, Answer::No}};
    if (ask(question) == Answer::Yes) setup();
}

void TLoginForm::setup() {
    Tfrmodbc form(UserName(), Password(), this);
    // After a cancel the list is read again too, and the present choice is kept if it still
    // exists.
    if (form.exec() != QDialog::Accepted) return fillDataSources(DataSource());
    SetUserName(form.User());
    SetPassword(form.Password());
    fillDataSources(form.DataSource());
}

void TLoginForm::ok() {
    // The first empty entry in the order of the screen gets the focus. A user name of blanks
    // counts as empty, a password of blanks does not. The casts give the branches one common type.
    QWidget* missing = UserName().isEmpty()     ? static_cast<QWidget*>(user_)
                       : Password().isEmpty()   ? static_cast<QWidget*>(password_)
                       : DataSource().isEmpty() ? static_cast<QWidget*>(sources_)
                                                : nullptr;
    if (missing) return missing->setFocus();
    accept();
}
