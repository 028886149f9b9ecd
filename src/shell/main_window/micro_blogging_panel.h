#pragma once

#include <QTabWidget>

#include <memory>

class MicroBlogging;
class QLabel;
class QLineEdit;
class QPlainTextEdit;
class QPushButton;

// A corner of the main window for short messages to the public. Shown to users who may write them, when the office
// has an account for this program (MicroBlogging.ini beside it).
class MicroBloggingPanel : public QTabWidget {
public:
    MicroBloggingPanel();
    ~MicroBloggingPanel() override;
    void SessionStarted();
    bool hasHeightForWidth() const override { return false; } // both pages are as high as the higher one

private:
    void changed();
    void send();
    void getAuthorization();
    void setAuthorization();
    void clearAuthorization();
    void reload();

    std::unique_ptr<MicroBlogging> service_;
    QLabel *lblTwitterTitle, *lblTwitterCharacters;
    QPlainTextEdit* memTwitter;
    QPushButton* btnSendTwitter;
    QLineEdit* pdedTwitterAuthPIN;
};
