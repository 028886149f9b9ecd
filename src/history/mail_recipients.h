#pragma once

#include "controls/form/form_part.h"
#include "controls/widgets/when_seen.h"
#include "screens/history/mailed_to.h"
#include "screens/history/record_links.h"
#include "screens/mailing.h"

#include <QHash>
#include <QSet>

class TQORCheckbox;
class TQORxEdit;

// The page that says to whom an entry or a calendar item is mailed: the people around its record, and other addresses.
class MailRecipients : public FormPart {
public:
    explicit MailRecipients(FormFields& form);

    void ShowFor(const RecordLinks& links);
    void ShowForAll(TQORContext kind); // many records, each of which is written to
    void Disable();                    // nobody is

    void Load(const MailedTo& mailed);
    const MailedTo& Before() const { return loaded_; }
    MailedTo Chosen() const;
    bool IsSet() const { return Chosen() != MailedTo(); }
    bool Changed() const override { return Chosen() != loaded_; }
    bool Added() const; // somebody who wasn't there when it was loaded
    void Focus();

    // Who has got it, of those that are chosen. Whoever had it from here before doesn't get it twice.
    MailedTo Send(const MailMessage& message, const RecordLinks& links, Mailing& mailing);
    void SendAgain() { served_.clear(); }

private:
    struct Person {
        const char *box, *caption, *address;
        bool MailedTo::*flag;
        bool isSecond = false; // address of the same
        bool isRight = false;
    };
    static constexpr int peopleCount = 11;
    static const Person people[peopleCount];
    using Addresses = QHash<QString, QString>; // by the names of the procedure
    static Addresses addressesOf(const RecordLinks& links);
    void read();
    void showWhetherSet();
    void otherChosen();

    QWidget& page_;
    TQORCheckbox* boxes_[peopleCount];
    TQORCheckbox* pdcbVisibleEmailOtherContact;
    TQORxEdit* pdeVisibleOtherEmailAddress;
    WhenSeen* seen_;
    RecordLinks links_;
    TQORContext manyOf_ = TQORContext::Link;
    bool none_ = false;
    MailedTo loaded_;
    QSet<QString> served_;
};
