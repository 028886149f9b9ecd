#pragma once

#include "controls/form/form_part.h"
#include "papers/values/record_values.h"

#include <functional>

class ChoiceRow;
class TQORCombo;
class TQORxEdit;
class TQORxMemo;

// Subject and notes of an entry. A template proposes them, with the values of the record in place of their names; one
// that has no value is shown, and may be left out.
class EntryText : public FormPart {
public:
    struct Hooks {
        std::function<RecordKeys()> keys;
        std::function<void(const QString& event)> proposed;
    };
    EntryText(FormFields& form, Hooks hooks);

    void OfferTemplates(bool withHealthCare);
    void NoTemplates();
    void WithoutTemplate();                                    // as it begins
    void ForSeveral();                                         // each has words of its own, unless some are written here for all
    void Load(const QString& subject, const QString& comment); // stored texts: whole, also where nobody could type as much
    bool MayBeMailed() const;                                  // asks when a value is still missing

    TQORCombo& qorcmbEmailTemplate;
    TQORxEdit& pdeEmailSubject;
    TQORxMemo& pdmemoComment;

private:
    void choose();
    void replaceAgain();
    void removeErrors();
    void showErrors(bool find);

    struct Words {
        QString subject, comment;
        bool operator==(const Words&) const = default;
    };
    Words words() const;
    void write(const Words& words);

    Hooks hooks_;
    Words own_, proposed_; // what stood there before the first template; what the last one proposed
    ChoiceRow& errors_;
};
