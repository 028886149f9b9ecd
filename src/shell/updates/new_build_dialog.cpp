#include "shell/updates/new_build_dialog.h"

#include "core/dates.h"
#include "core/handler.h"
#include "shell/updates/other_clients.h"

#include <QBoxLayout>
#include <QDialog>
#include <QLabel>
#include <QPushButton>

namespace {

// What an update asks of the user, above all windows.
class TNotice : public QDialog {
public:
    explicit TNotice(const char* text) : buttons_(new QHBoxLayout) {
        setWindowTitle("Updating Calvane");
        setWindowFlag(Qt::WindowStaysOnTopHint);
        auto* notice = new QLabel(QLatin1String(text));
        notice->setTextFormat(Qt::RichText);
        notice->setWordWrap(true);
        buttons_->addWidget(new QLabel(DateTimeText(QDateTime::currentDateTime())));
        buttons_->addStretch();
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins(24, 20, 24, 18);
        layout->addWidget(notice, 1);
        layout->addLayout(buttons_);
        resize(540, 240);
    }

protected:
    QPushButton* add(const char* name, const QString& caption) {
        auto* button = new QPushButton(caption);
        button->setObjectName(QLatin1String(name));
        buttons_->addWidget(button);
        return button;
    }

private:
    QHBoxLayout* buttons_;
};

class TfrmWarning : public TNotice {
public:
    explicit TfrmWarning(bool atLogin)
        : TNotice("<p>Your System Administrator has upgraded your system and you need a new Calvane client.</p>"
                  "<p>Please click the <b>Install New Version Now</b> button to install the update.</p><p>NOTE<br>It "
                  "is recommended that you close all other applications before installing the Calvane update.&nbsp; "
                  "You <u>must</u> close applications such as Microsoft Outlook which use Calvane components before "
                  "proceeding.</p>") {
        connect(add("btnInstall", "Install New Version Now"), &QPushButton::clicked, this, handler([this] {
                    if (CloseOtherClients(this)) accept();
                }));
        auto* quit = add("btnQuit", atLogin ? "Quit without logging in" : "Let me finish what I'm doing");
        connect(quit, &QPushButton::clicked, this, &QDialog::reject);
        if (!atLogin) quit->setFocus(); // he may be typing
    }
};

class TfrmWarningCitrix : public TNotice {
public:
    TfrmWarningCitrix()
        : TNotice("<p>Your System Administrator has upgraded your system and a new Calvane client will be installed as "
                  "soon as all Citrix users have logged off.</p><p>Please click the button below so that the required "
                  "update can take place.</p>") {
        connect(add("btnExit", "E&xit and wait for update"), &QPushButton::clicked, this, &QDialog::accept);
    }
};

} // namespace

bool AskToInstall(bool atLogin) { return TfrmWarning(atLogin).exec() == QDialog::Accepted; }

void AskToLeave() { TfrmWarningCitrix().exec(); }
