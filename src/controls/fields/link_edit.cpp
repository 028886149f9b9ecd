/*
 * Checks, completes and opens the address that a user has typed. SetEditType chooses between the
 * two kinds and ties the button to JustDoIt, which leaves the field, checks the text again and
 * hands it to openWebAddress or, with the user's template and signature added by InStationery, to
 * mailOut.
 */
#include "controls/fields/link_edit.h"

#include "controls/session.h"
#include "core/errors.h"
#include "core/messages.h"
#include "platform/desktop.h"

#include <QLineEdit>
#include <QUrl>

bool validMailAddress(const QString& address) {
    const QString text = address.trimmed();
    return text.contains(u'@') && !text.contains(u' ') && !text.endsWith(u'@');
}

void openWebAddress(const QString& address) {
    if (fieldSession().urlsDisabled) {
        inform("Cannot browse to web link.\n\nThis function has been disabled by your administrator.");
        throw EAbort();
    }
    const QUrl url = QUrl::fromUserInput(address.trimmed());
    const bool web = url.scheme() == "http" || url.scheme() == "https";
    if (!web || !openAddress(url.toString())) showError("Unable to launch browser\nNo registered default browser");
}

TQORLinkEdit::TQORLinkEdit(QWidget* parent) : TQORxEdit(parent) { SetEditType(edNavigate); }

void TQORLinkEdit::SetEditType(TEditType type) {
    type_ = type;
    SetJump([this] { JustDoIt(); });
    if (type == edMail)
        SetJumpLook("mail", "Send EMail");
    else
        SetJumpLook("web", "Browse Web");
}

// An empty field is valid for both types, and a web address is not checked here.
bool TQORLinkEdit::ValidDataValue() const { return type_ == edNavigate || GetEditText().isEmpty() || validMailAddress(GetEditText()); }

QString TQORLinkEdit::InvalidDataMessage() const {
    return "Invalid email address. The address doesn't contain the @ symbol, contains a space or has no domain name.";
}

void TQORLinkEdit::accept() {
    const QString text = GetEditText();
    if (!CheckChange()) return; // an old address stays as it is
    const auto names = [&](const char* scheme) { return text.contains(QLatin1String(scheme), Qt::CaseInsensitive); };
    if (type_ == edNavigate && !text.isEmpty() && !names("http://") && !names("https://")) line()->setText(QString("http://") + text);
}

void TQORLinkEdit::JustDoIt() {
    if (GetEditText().isEmpty() || !leave()) return;
    if (!ValidDataValue()) return showError(InvalidDataMessage()); // an old one that nobody has touched
    if (type_ == edNavigate) return openWebAddress(GetEditText());
    // The address goes into a copy, so Mail itself stays unchanged for the next click.
    MailMessage message = Mail;
    message.to = {GetEditText()};
    mailOut(InStationery(message), false);
}

MailMessage InStationery(MailMessage message) {
    message.htmlTemplate = fieldSession().mailTemplate;
    message.signature = fieldSession().mailSignature;
    message.backgrounds = fieldSession().mailBackgrounds;
    return message;
}

QString TQORLinkEdit::usualStatus() const { return type_ == edMail ? "Enter an Email Address" : "Enter an Internet URL Address"; }
