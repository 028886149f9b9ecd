/*
 * Turns the system groups of the user into one connection text from LoginGroups.ini. Groups are
 * first narrowed to those that begin with the program's name. A single one is used without asking;
 * otherwise a dialog lists them, with the group of the last login selected if the same network
 * user is back.
 */
#include "shell/login/group_login.h"

#include "core/constants.h"
#include "core/ini_file.h"
#include "core/local_settings.h"
#include "core/paths.h"
#include "core/system_facts.h"
#include "database/login_modes.h"

#include <QDialog>
#include <QDialogButtonBox>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QRegularExpression>
#include <QVBoxLayout>

#include <grp.h>
#include <unistd.h>

QStringList SystemGroups() {
    // The first call only counts. A failure gives -1, which qMax turns into an empty list, and the
    // second call's result trims the vector to what was really filled in.
    std::vector<gid_t> ids(qMax(0, getgroups(0, nullptr)));
    ids.resize(qMax(0, getgroups(int(ids.size()), ids.data())));
    QStringList names;
    // An id without a group entry is left out. The name is copied at once because getgrgid may
    // reuse its storage at the next call.
    for (const gid_t id : ids)
        if (const group* found = getgrgid(id)) names.append(QString::fromLocal8Bit(found->gr_name));
    return names;
}

namespace {

class TfrmTrustedLogin : public QDialog {
public:
    explicit TfrmTrustedLogin(const QStringList& groups) {
        setWindowTitle("Select Login Group");
        lbGroups = new QListWidget;
        lbGroups->addItems(groups);
        auto* buttons = new QDialogButtonBox;
        // With no groups only Cancel is left, so an accepted dialog has a row to look up.
        buttons->addButton("&OK", QDialogButtonBox::AcceptRole)->setEnabled(!groups.isEmpty());
        buttons->addButton("&Cancel", QDialogButtonBox::RejectRole);
        auto* layout = new QVBoxLayout(this);
        layout->addWidget(
            new QLabel(groups.isEmpty() ? "You are a member of no group that leads to a database." : "Log in as a member of"));
        layout->addWidget(lbGroups, 1);
        layout->addWidget(new QLabel(QString("(Client Version %1)").arg(gCalvaneBuild)));
        layout->addWidget(buttons);
        resize(360, 280);
        connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
        connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
        connect(lbGroups, &QListWidget::itemDoubleClicked, this, &QDialog::accept);
    }
    QListWidget* lbGroups;
};

QString lastChoice() {
    const bool wasHe = LocalConfig(Local::LastUser).compare(NetworkUserName().trimmed(), Qt::CaseInsensitive) == 0;
    return wasHe ? LocalConfig(Local::LastDataSource) : QString();
}

} // namespace

QString ChooseLoginGroup(const QStringList& systemGroups) {
    // EXE_NAME becomes part of the pattern unescaped, so it must hold no characters that are
    // special there.
    const QStringList groups = systemGroups.filter(QRegularExpression('^' + EXE_NAME, QRegularExpression::CaseInsensitiveOption));
    const TIniFile file(FindFile(GetReadOnlyPathApplication() + "LoginGroups.ini"));
    const auto connection = [&](int group) { return file.ReadString("Groups", groups[group]); };
    // Not checked here: the caller has to find out whether the text is a usable connection.
    if (groups.size() == 1) return connection(0);
    TfrmTrustedLogin form(groups);
    const QString last = lastChoice();
    // The first row is selected if no group leads to the last data source. If rows 1 and 3 both
    // do, row 3 wins, as the loop runs to its end.
    int selected = 0;
    for (int i = 0; i < groups.size(); ++i) {
        TTrustedLogin login;
        login.ParseParameters(connection(i));
        if (login.DSN() == last) selected = i;
    }
    form.lbGroups->setCurrentRow(selected);
    return form.exec() == QDialog::Accepted ? connection(form.lbGroups->currentRow()) : QString();
}
