#pragma once

#include <QList>
#include <QString>

// Every message and question to the user passes through here. Who shows them registers a presenter: the program its
// house dialog, a test its queue of answers.

enum class MessageType : unsigned char { Warning, Error, Information, Confirmation, Custom };

enum class Answer { None, OK, Cancel, Abort, Retry, Ignore, Yes, No, All, NoToAll, YesToAll, Help };

struct TMessageRecord {
    QString MessageString;
    QString Caption;
    QString Source; // "SQL Server", for what the server said
    int Number = 0;
    MessageType Type = MessageType::Error;
    bool Report = false; // the user may send it as an error report
};
using TMessageList = QList<TMessageRecord>;

struct Question {
    QString caption; // empty: the product's own
    QString text;
    MessageType type = MessageType::Information;
    QList<Answer> buttons = {Answer::OK};
    Answer preferred = Answer::None;  // what Enter gives; None: the first of OK, Yes, Retry that is there
    Answer unattended = Answer::None; // where the program must end and nobody answers; None: the preferred one
    int number = -1;                  // shown when not negative
};

class MessagePresenter {
public:
    virtual ~MessagePresenter() = default;
    virtual Answer ask(const Question& question) = 0;
    virtual void show(const TMessageList& messages) = 0;
};
void setMessagePresenter(MessagePresenter* presenter); // not owned; none: nobody is there to read and answer

Answer ask(const Question& question);
void QORMultiMessage(const TMessageList& messages); // nothing for an empty list

// The usual ones.
void inform(const QString& text, const QString& caption = {});
void showError(const QString& text, const QString& caption = {});
bool confirm(const QString& text, const QString& caption = {}); // Yes or No; Enter gives No
