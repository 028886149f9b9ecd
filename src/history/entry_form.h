#pragma once

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_time.h"
#include "history/choice_row.h"
#include "history/entry_text.h"
#include "history/entry_work.h"
#include "history/linked_records.h"
#include "history/mail_recipients.h"
#include "screens/forms/dialog_form.h"

// What the editors of history entries and of calendar items share: the text, the event, when, who, to whom it is
// mailed and the records that it is about.
class EntryForm : public TBaseOKCancelForm {
public:
    QString Key() const override { return work_.key(); }

protected:
    EntryForm(const EntryWork& work, const char* table);

    EntryWork work_;
    EntryText text{*this, {.keys = [this] { return valueKeys(); }, .proposed = [this](const QString& event) { proposeEvent(event); }}};
    QWidget& MainTab = page("General");
    TQORCombo& pdcbEvent = field<TQORCombo>("pdcbEvent", "Event", "Event").codes("IO_HistoryEvent_NoHC").keyType("GEN").required().left();
    TQORDateTime& pddtActualDateTime = field<TQORDateTime>("pddtActualDateTime", "Date / Time", "Actual_DateTime").required().right();
    TQORCheckbox& cbIncludeTemp = field<TQORCheckbox>("cbIncludeTemp", "Include Temporary Events").notSaved().left();
    TQORCombo& pdcbActualUser = field<TQORCombo>("pdcbActualUser", "User", "Actual_User").codes("CFG_UserProfile").required().left();

    // What stands further down in each of them.
    virtual MailRecipients& recipients() = 0;
    virtual LinkedRecords& linkedRecords() const = 0;

    virtual QString title() const = 0;
    virtual void Fill() = 0; // the fields, at first and again
    virtual void EventChosen() {}
    virtual bool mayChange() const { return true; }
    bool isOpen() const { return FbLocked && MaySave() && mayChange(); } // for what somebody writes here
    virtual bool Refuses() { return false; }                             // before a save; it has said why
    virtual bool Store() = 0;                                            // false: it stays open, the user knows why
    virtual std::function<void()> Next() { return {}; }                  // once it has closed

    void FormCreating() override;
    void FormShowing() override;
    void LockRow() override;
    void SecurityChanged() override;
    bool ChangesMade() override;
    void bSaveClick() override;

    void FillAgain();
    void OfferLinks(std::function<void()> linked);
    QString aboutWhom() const; // " - Ann Lee"
    bool isForMany() const { return !work_.records.isEmpty(); }
    bool isCareer() const; // a step to a career order has events of its own
    RecordLinks linksToSave() const;
    // One that fails among many holds up no other, and is named in the end. False when none was stored.
    bool ForEachRecord(const std::function<void(const RecordLinks&)>& store);
    MailMessage message() const;
    void showEvents();
    void selectEvent(const QString& event); // of a planned item

    QDateTime OpenDateTime, SaveDateTime;
    inline static const QString notForMany = "Context Browser is Not Available in Multi-Select Operations";

private:
    RecordKeys valueKeys() const;
    void offerEvent(const QString& event);
    void proposeEvent(const QString& event);
    void cbIncludeTempClick();
    bool mayLinkMore_ = false;
};
