#pragma once

#include "screens/forms/list_form.h"
#include "screens/openers.h"

#include <optional>
#include <span>

class QLineEdit;
class TvwL;

// What a list offers for its rows besides the actions of their kind.
struct ListAction {
    const char* caption;
    void (TvwL::*run)();
    const char* screen = ""; // greyed out while nobody has registered it
    const char* right = "";  // an object on which the user needs full rights
    enum Place : char { Rows, Side } place = Rows;
};

// The lookups of customers, divisions, contacts, vendors and their like are one window. A row of a table says what a
// list is called, what fills it, what it is searched by and what its rows open; see lookup_kinds.cpp.
struct LookupKind {
    const char* screen; // "CM01"
    const char* caption;
    const char* procedure;
    const char* record = "";              // the screen that a row opens; without a right to it a row can't be chosen
    const char* newRecord = "";           // the screen that "New" opens; "" offers none
    bool addsWhenPicking = false;         // F4 works there, too, though it isn't offered
    TQORContext kind = TQORContext::Link; // whose actions the rows offer
    const char* table = "";               // of its rows, where they are no such kind
    const char* others = "";              // tables whose records the rows name or count
    std::span<const ListAction> actions = {};

    const char* found[2] = {"entry matches your search criteria", "entries match your search criteria"};
    const char* none = ""; // what an empty list says; else that nothing was found

    // Searching: the procedure gets the text of the Find box, these arguments, then what the box beside it says.
    bool finds = true;
    const char* label = "&Find";
    QString (*arguments)(const Opening& opening) = nullptr;
    enum Box : char { NoBox, Hidden, MineOnly } box = NoBox;
    const char* boxCaption = "Show &Hidden Items";
    bool asksBeforeAll = true;

    const char* deleteProcedure = "";
    const char* deleteName = ""; // "Vendor": in the question
    enum Deletes : char { Current, Ticked, AdministratorsAll } deletes = Current;

    const char* name = "";    // the column that a pick takes the record's name from
    const char* further = ""; // more columns for who picks, separated by ";"
};
std::span<const LookupKind> LookupKinds();
const LookupKind* FindLookupKind(const QString& screen);

// What the user picked: the record's key, its name and, by caption, further columns of the row.
struct Picked {
    QString id;
    QString name;
    QMap<QString, QString> further;
};

class TvwL : public TBaseViewGridForm {
    Q_OBJECT

public:
    TvwL(const LookupKind& kind, const Opening& opening,
         bool pick = false);                               // pick: chooses one record and returns it
    void GoTo(const QString& caption, const QString& key); // also to a new one that the last search would leave out

    QString Key() const override { return GetScreenID() + opening_.owner; }
    QString initialSearch; // of a field that already holds something
    const Picked& picked() const { return picked_; }

    // The actions of single kinds, for the table.
    void tickForEmail() { viewGridSQL().SetCheckbox("Email ?", true); }
    void untickForEmail() { viewGridSQL().SetCheckbox("Email ?", false); }
    void emailTicked();
    void copyAddress();
    void copyTickedAddresses();
    void sendTickedToTempBuddy();
    void travelDirections();
    void openRow() { mnuSelectClick(); }
    void billingSummary();
    void rescheduleTask() { openTask("RESCHEDULETASK"); }
    void scheduleAppointment() { openTask("SCHEDULEAPPOINTMENT"); }
    void rename();
    void changeOwner();

protected:
    void FormCreating() override;
    void FormShow() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void EnableDisable() override;
    void mnuSelectClick() override;
    void mnuNewClick() override;
    void mnuRefreshClick() override { search(false); }
    bool RefreshRow(const QString& key) override;
    virtual void fillRowMenu(QMenu& menu);

    virtual void search(bool askBeforeAll);
    QLineEdit& find() const { return *find_; } // where the kind is searched

private:
    QString parameters(const QString& find) const;
    void searchPanel();
    QString table() const;
    bool isAllowed(const ListAction& action) const;
    bool anyAddress() const;
    bool mayDeleteRows() const;
    void deleteRows();
    void openRecord(const char* screen, const QString& key, const char* detail = "");
    void openTask(const char* mode);

    const LookupKind& kind_;
    const Opening opening_;
    bool pick_, searching_ = false;
    Picked picked_;
    QLineEdit* find_ = nullptr;
    QString found_;               // what the rows were searched by
    QCheckBox* narrow_ = nullptr; // hidden items too, or mine only
};

// Opens the list, or picks one record from it. Lists of what belongs to a record are told the owner.
void ShowLookup(const Opening& list);
std::optional<Picked> PickRecord(const Opening& list, const QString& find = {});
void RegisterLookups();
