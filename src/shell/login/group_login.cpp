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
#include <QVBoxLayout>

#include <grp.h>
#include <unistd.h>

QStringList SystemGroups() {
    std::vector<gid_t> ids(qMax(0, getgroups(0, nullptr)));
    ids.resize(qMax(0, getgroups(int(ids.size()), ids.data())));
    QStringList names;
    for (const gid_t id : ids)
        if (const group* found = getgrgid(id)) names.append(QString::fromLocal8Bit(found->gr_name));
    return names;
}

QList<LoginGroup> LoginGroupsOf(const QStringList& systemGroups) {
    const TIniFile file(FindFile(GetReadOnlyPathApplication() + "LoginGroups.ini"));
    QList<LoginGroup> groups;
    for (const QString& name : systemGroups)
        if (name.startsWith(EXE_NAME, Qt::CaseInsensitive)) groups.append({name, file.ReadString("Groups", name)});
    return groups;
}

namespace {

class TfrmTrustedLogin : public QDialog {
public:
    explicit TfrmTrustedLogin(const QList<LoginGroup>& groups) {
        setWindowTitle("Select Login Group");
        lbGroups = new QListWidget;
        for (const LoginGroup& group : groups) lbGroups->addItem(group.name);
        auto* buttons = new QDialogButtonBox;
        buttons->addButton("&OK", QDialogButtonBox::AcceptRole)->setEnabled(!groups.isEmpty());
        buttons->addButton("&Cancel", QDialogButtonBox::RejectRole);
        auto* layout = new QVBoxLayout(this);
        layout->addWidget(
            new QLabel(groups.isEmpty() ? "You are a member of no group that leads to a database." : "Log in as a member of"));
        layout->addWidget(lbGroups, 1);
        layout->addWidget(new QLabel(QString("(Client Version %1)").arg(gCalvaneBuild)));
        layout->addWidget(buttons);
        resize(360, 280);
        connect(buttons, &QDialogButtonBox::accepted, this, &TfrmTrustedLogin::ok);
        connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
        connect(lbGroups, &QListWidget::itemDoubleClicked, this, &TfrmTrustedLogin::ok);
    }
    QListWidget* lbGroups;

private:
    void ok() {
        if (lbGroups->currentRow() >= 0) accept();
    }
};

QString lastChoice() {
    const bool wasHe = LocalConfig(Local::LastUser).compare(NetworkUserName().trimmed(), Qt::CaseInsensitive) == 0;
    return wasHe ? LocalConfig(Local::LastDataSource) : QString();
}

} // namespace

QString ChooseLoginGroup() {
    const QList<LoginGroup> groups = LoginGroupsOf(SystemGroups());
    if (groups.size() == 1) return groups[0].connection;
    TfrmTrustedLogin form(groups);
    const QString last = lastChoice();
    int selected = 0;
    for (int i = 0; i < groups.size(); ++i) {
        TTrustedLogin login;
        login.ParseParameters(groups[i].connection);
        if (login.DSN() == last) selected = i;
    }
    form.lbGroups->setCurrentRow(selected);
    return form.exec() == QDialog::Accepted ? groups[form.lbGroups->currentRow()].connection : QString();
}
