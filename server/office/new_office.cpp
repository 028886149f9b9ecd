/*
 * Makes a database from two SQL scripts and registers it as a data source. The constructor builds
 * the form from the assignments in new_office.sql and at once has the empty tables made in the
 * background. accept runs make, which puts the entries into the script, applies it to a copy of
 * those tables and gives the copy its final name. faultOf waits in an event loop of its own, so
 * Cancel can arrive in the middle, and accept checks isVisible afterwards.
 */
#include "office/new_office.h"

#include <QDialogButtonBox>
#include <QDir>
#include <QEventLoop>
#include <QFile>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QRegularExpression>
#include <QRegularExpressionValidator>
#include <QStandardPaths>

#include <algorithm>

namespace {

QString dataFolder() {
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/calvane/";
    QDir().mkpath(folder);
    return folder;
}

// Empty if the script isn't installed; the form then gets no fields from it and make reports that.
QString scriptFile(const QString& name) { return QStandardPaths::locate(QStandardPaths::GenericDataLocation, "calvane-quova/" + name); }

bool isGood(const QProcess& process) {
    return process.error() != QProcess::FailedToStart && process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0;
}

// Waits for a program while the window stays alive. What it complained of, or nothing.
QString faultOf(QProcess& process) {
    QEventLoop loop;
    QObject::connect(&process, &QProcess::finished, &loop, &QEventLoop::quit);
    // A process that is already done sends no further signal, so waiting for it would not end.
    if (process.state() != QProcess::NotRunning) loop.exec();
    if (process.error() == QProcess::FailedToStart) return process.program() + ": " + process.errorString();
    if (isGood(process)) return {};
    static const QRegularExpression source("^.*error \\d+: ");
    // Only the first line is shown, without its beginning up to a part like "error 12: ". If
    // nothing is left, a general sentence steps in, since an empty result means success.
    const QString said = QString::fromUtf8(process.readAllStandardError()).section('\n', 0, 0).remove(source);
    return said.isEmpty() ? "The database couldn't be made." : said;
}

} // namespace

NewOffice::NewOffice(const QString& programs)
    : programs_(programs + '/'), place_(dataFolder() + "new-XXXXXX"), told_(new QLabel), progress_(new QProgressBar) {
    setWindowTitle("New Office");
    auto* grid = new QGridLayout(this);
    grid->setHorizontalSpacing(12);
    grid->setColumnMinimumWidth(1, 240);
    grid->addWidget(new QLabel("Your agency on this computer, in a file of your own.\n"
                               "An office with several computers needs a SQL Server instead."),
                    0, 0, 1, 3);

    // They stand at the top of the script, each with a word about it: @Company = '', -- on checks, invoices ...
    QFile file(scriptFile("new_office.sql"));
    if (file.open(QFile::ReadOnly)) script_ = QString::fromUtf8(file.readAll());
    // The first finds declared lengths, the second empty assignments with their comments: "@City
    // nvarchar(40)" and "@City = '', -- for letters" make a field City of 40 characters with that
    // hint.
    static const QRegularExpression type("@(\\w+) n?varchar\\((\\d+)\\)"), value("@(\\w+) = ''(?:,?[ \\t]*-- (.*))?");
    QHash<QString, int> lengths;
    for (const QRegularExpressionMatch& found : type.globalMatch(script_)) lengths[found.captured(1)] = found.captured(2).toInt();
    for (const QRegularExpressionMatch& found : value.globalMatch(script_))
        values_.push_back(ask(found.captured(1), found.captured(2), lengths.value(found.captured(1), 50)));
    // Kept out of values_, whose entries go into the script. make compares it with the last of
    // them and names the database after the first, so the script has to begin with the company and
    // end with the password.
    again_ = ask("PasswordAgain", {}, 128);

    progress_->setRange(0, 0);
    told_->setWordWrap(true);
    told_->setTextFormat(Qt::PlainText);
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Cancel);
    create_ = buttons->addButton("Create", QDialogButtonBox::AcceptRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &NewOffice::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &NewOffice::reject);
    for (QWidget* widget : std::initializer_list<QWidget*>{told_, progress_, buttons}) grid->addWidget(widget, grid->rowCount(), 0, 1, 3);
    tell({});
    makeTables();
}

void NewOffice::makeTables() { tables_.start(programs_ + "make_database", {place_.filePath("office.db"), scriptFile("office.sql")}); }

NewOffice::~NewOffice() {
    // Both may still be writing into place_, so they have to be gone before the members are.
    for (QProcess* process : {&tables_, &office_}) {
        process->kill();
        process->waitForFinished();
    }
}

// The grid must be the dialog's layout already. The object name keeps the script's variable, by
// which make and openLogin find the field; the label splits it, PasswordAgain into "Password
// Again".
QLineEdit* NewOffice::ask(const QString& name, const QString& hint, int length) {
    static const QRegularExpression word("(?<=[a-z])(?=[A-Z])"), plain("[A-Za-z0-9]*");
    auto* grid = static_cast<QGridLayout*>(layout());
    auto* edit = new QLineEdit;
    auto* label = new QLabel(QString(name).replace(word, " "));
    auto* about = new QLabel(hint);
    label->setBuddy(edit);
    about->setStyleSheet("color: #626262");
    edit->setObjectName(name);
    edit->setMaxLength(length);
    if (hint.contains("letters and digits")) edit->setValidator(new QRegularExpressionValidator(plain, edit));
    if (name.startsWith("Password")) edit->setEchoMode(QLineEdit::Password);
    const int row = grid->rowCount();
    grid->addWidget(label, row, 0);
    grid->addWidget(edit, row, 1);
    grid->addWidget(about, row, 2);
    return edit;
}

void NewOffice::tell(const QString& text, bool works) {
    told_->setText(text);
    progress_->setVisible(works);
    create_->setEnabled(!works);
    for (QLineEdit* edit : values_) edit->setEnabled(!works);
    again_->setEnabled(!works);
}

void NewOffice::accept() {
    // Disabling the fields takes the focus away, so it is remembered for the case of a fault.
    QWidget* const before = focusWidget();
    tell("Making the database ...", true);
    const QString fault = make();
    if (!isVisible()) return; // he has given it up
    tell(fault);
    if (fault.isEmpty()) return QDialog::accept();
    if (before) before->setFocus();
}

void NewOffice::reject() {
    // Killing the program ends a wait in faultOf, so that make can return.
    tables_.kill();
    office_.kill();
    QDialog::reject();
}

// By a file, or by another data source that would lead here from now on.
static bool isTaken(const QString& name) {
    // The output is expected to have a line [name] for each source; if odbcinst can't be run it is
    // empty and only files count. The pattern with "-*" finds journals SQLite keeps beside a
    // database.
    QProcess sources;
    sources.start("odbcinst", {"-q", "-s"});
    sources.waitForFinished();
    const QString known = QString::fromUtf8(sources.readAllStandardOutput());
    return known.split('\n').contains('[' + name + ']', Qt::CaseInsensitive) ||
           !QDir(dataFolder()).entryList({name + ".db", name + ".db-*"}).isEmpty();
}

QString NewOffice::make() {
    QString script = script_;
    for (const QLineEdit* edit : values_) {
        const QString name = '@' + edit->objectName() + " = '";
        if (edit->text().trimmed().isEmpty()) return "Please fill in all fields.";
        // Quotes are doubled for SQL: O'Neil goes in as 'O''Neil'.
        script.replace(name + '\'', name + edit->text().replace("'", "''") + '\'');
    }
    if (values_.empty()) return "The scripts of the program's package are missing.";
    if (again_->text() != values_.back()->text()) return "The passwords differ.";

    static const QRegularExpression special("[^\\w -]"); // what names of data sources don't take
    // "O'Neil & Sons" becomes "ONeil Sons". Trimmed again at the end, because the cut at 32 can
    // leave a blank there.
    source_ = values_.front()->text().remove(special).simplified().left(32).trimmed();
    const QString file = dataFolder() + source_ + ".db", made = place_.filePath("made.db");
    if (source_.isEmpty() || isTaken(source_))
        return "There is an office of this name already, or it has no name. Choose another company name.";

    if (tables_.state() == QProcess::NotRunning && !isGood(tables_)) makeTables(); // the disk may have room again
    if (const QString fault = faultOf(tables_); !fault.isEmpty()) return fault;
    // QFile::copy doesn't overwrite, so what a failed try left has to go first.
    QFile::remove(made); // the tables stay empty for another try
    if (!QFile::copy(place_.filePath("office.db"), made)) return "The file \"" + made + "\" can't be written.";
    QFile values(place_.filePath("values.sql"));
    // Flushed, because the other program reads the file while it is still open here.
    if (!values.open(QFile::WriteOnly) || values.write(script.toUtf8()) < 0 || !values.flush()) return values.errorString();
    office_.start(programs_ + "make_database", {made, values.fileName()});
    QString fault = faultOf(office_);
    values.remove(); // the password stands in it
    if (!fault.isEmpty()) return fault;
    if (!isVisible()) return {};
    // Only a filled database gets its final name, so a try that fails earlier leaves nothing for
    // isTaken to find.
    if (!QFile::rename(made, file)) return "The file \"" + file + "\" can't be written.";

    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("CALVANE_DRIVER", programs_ + "libcalvanesql.so");
    office_.setProcessEnvironment(environment);
    office_.start(programs_ + "register-database", {file});
    fault = faultOf(office_);
    // If the file stayed, the next try would also find its name taken.
    if (!fault.isEmpty()) QFile::remove(file); // nobody would find it
    return fault;
}

// To be called only after the dialog was accepted, as make sets source_. The script must have a
// @User, because the result of find is used without a check. True means that the program was
// started, not that anyone has logged in.
bool NewOffice::openLogin() const {
    const auto user = std::ranges::find(values_, "User", &QLineEdit::objectName);
    return QProcess::startDetached(programs_ + "calvane-quova", {"-USER=" + (*user)->text(), "-DSN=" + source_});
}
