#include "platform/mail_account.h"

#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/secrets.h"

#include <QComboBox>
#include <QDialog>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QLabel>
#include <QLineEdit>
#include <QSpinBox>

namespace {

QString section = "Mail", knownAddress;

MailServer readServer(const TIniFile& file, const QString& which, MailSecurity usual) {
    return {file.ReadString(section, which + "Server"), file.ReadInteger(section, which + "Port"),
            MailSecurity(std::clamp(file.ReadInteger(section, which + "Security", int(usual)), 0, 2))};
}

void writeServer(TIniFile& file, const QString& which, const MailServer& server) {
    file.WriteString(section, which + "Server", server.name);
    file.WriteInteger(section, which + "Port", server.port);
    file.WriteInteger(section, which + "Security", int(server.security));
}

struct ServerFields {
    QLineEdit* name = new QLineEdit;
    QSpinBox* port = new QSpinBox;
    QComboBox* security = new QComboBox;

    ServerFields(QFormLayout& form, const QString& label, const MailServer& server) {
        name->setText(server.name);
        name->setAccessibleName(label); // for screen readers
        port->setAccessibleName(label + " port");
        port->findChild<QLineEdit*>()->setAccessibleName(label + " port");
        security->setAccessibleName(label + " encryption");
        port->setRange(0, 65535);
        port->setButtonSymbols(QAbstractSpinBox::NoButtons);
        port->setSpecialValueText("default");
        port->setValue(server.port);
        security->addItems({"Not encrypted", "STARTTLS", "TLS"});
        security->setCurrentIndex(int(server.security));
        auto* row = new QHBoxLayout;
        row->setSpacing(6);
        row->addWidget(name, 1);
        row->addWidget(new QLabel("Port"));
        row->addWidget(port);
        row->addWidget(security);
        form.addRow(label, row);
    }
    MailServer server() const { return {name->text().trimmed(), port->value(), MailSecurity(security->currentIndex())}; }
};

} // namespace

MailAccount storedMailAccount() {
    const TIniFile file(WorkIniFile());
    return {file.ReadString(section, "Address", knownAddress), readServer(file, "Outgoing", MailSecurity::StartTls),
            readServer(file, "Incoming", MailSecurity::Tls), file.ReadString(section, "User"),
            OpenSecret(file.ReadString(section, "Password"))};
}

void setMailUser(const QString& login, const QString& address) {
    section = "Mail " + login.toUpper();
    knownAddress = address;
}

void storeMailAccount(const MailAccount& account) {
    TIniFile file(WorkIniFile());
    file.WriteString(section, "Address", account.address);
    writeServer(file, "Outgoing", account.outgoing);
    writeServer(file, "Incoming", account.incoming);
    file.WriteString(section, "User", account.user);
    file.WriteString(section, "Password", SealSecret(account.password));
    if (!file.Save()) throw MailError("The mail account can't be stored in " + WorkIniFile());
}

bool editMailAccount(QWidget* parent) {
    const MailAccount account = storedMailAccount();
    QDialog dialog(parent);
    dialog.setWindowTitle("Mail Account");
    dialog.setObjectName("MailAccount");
    QFormLayout form(&dialog);
    form.setContentsMargins(12, 12, 12, 12);
    form.setHorizontalSpacing(12);
    QLineEdit address(account.address), user(account.user), password(account.password);
    address.setPlaceholderText("Ann Morgan <ann@example.com>");
    password.setEchoMode(QLineEdit::Password);
    form.addRow("Your address", &address);
    const ServerFields outgoing(form, "Outgoing server", account.outgoing);
    const ServerFields incoming(form, "Incoming server", account.incoming);
    form.addRow("User name", &user);
    form.addRow("Password", &password);
    QDialogButtonBox buttons(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    form.addRow(&buttons);
    QObject::connect(&buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    QObject::connect(&buttons, &QDialogButtonBox::accepted, &dialog, [&] {
        try {
            mailAddress(address.text());
            if (outgoing.server().name.isEmpty()) throw MailError("Please enter the outgoing server.");
            storeMailAccount({address.text().trimmed(), outgoing.server(), incoming.server(), user.text().trimmed(), password.text()});
            dialog.accept();
        } catch (const MailError& error) {
            showError(error.text);
        }
    });
    dialog.resize(560, dialog.sizeHint().height());
    if (!account.address.isEmpty()) outgoing.name->setFocus();
    return dialog.exec() == QDialog::Accepted;
}
