#include "screens/mailing.h"

#include "controls/session.h"
#include "core/messages.h"
#include "platform/mail_account.h"

bool Mailing::Send(MailMessage message, const QString& address, const QString& name) {
    message.to = {address};
    message.htmlTemplate = fieldSession().mailTemplate;
    message.signature = fieldSession().mailSignature;
    message.backgrounds = fieldSession().mailBackgrounds;
    const QString person = name.isEmpty() ? address : name + " (" + address + ')';
    if (hasNoServer_) {
        failures_.append(person);
        return false;
    }
    try {
        mailOut(message, true);
        return true;
    } catch (const MailError& error) {
        hasNoServer_ = storedMailAccount().outgoing.name.isEmpty();
        failures_.append(person + ": " + error.text);
        return false;
    }
}

bool Mailing::TellFailures(const QString& remark) const {
    if (failures_.isEmpty()) return false;
    constexpr int shown = 15;
    QStringList lines = failures_.mid(0, shown);
    if (failures_.size() > shown) lines.append(QString("... and %1 more").arg(failures_.size() - shown));
    showError("The mail was not sent to:\r\r" + lines.join("\r\r") + (remark.isEmpty() ? "" : "\r\r" + remark));
    return true;
}
