#pragma once

#include "screens/list_form.h"

class QLineEdit;
class QPushButton;

// The lookups of customers, divisions, contacts, vendors and their like are one window. A row of a table says what a
// list is called, what fills it, what it is searched by and what its rows open.
struct LookupKind {
    const char* screen; // "CM01"
    const char* caption;
    const char* procedure;
    const char* record;                   // the screen that a row opens; without a right to it a row can't be chosen
    const char* newRecord;                // the screen that "New" opens; "" offers none
    TQORContext kind = TQORContext::Link; // whose actions the pop-up offers
    const char* deleteProcedure = "";
    const char* deleteName = ""; // "Vendor": in the question
    enum Search { Text, TextAndHidden, MineOnly, None } search = Text;
    const char* keyColumns = ""; // captions of what a pick returns besides the key, separated by ";"
};

const LookupKind* FindLookupKind(const QString& screen);

// What the user picked: the record's key, its name and, by caption, further columns of the row.
struct Picked {
    QString id;
    QString name;
    QStringList further;
};

class TvwL : public TBaseViewGridForm {
    Q_OBJECT

public:
    // `arguments` go to the procedure before the user has searched; `pick`: chooses one record and returns it.
    TvwL(const LookupKind& kind, const QString& arguments = {}, bool pick = false);

    QString Key() const override { return GetScreenID(); }
    void SetInitialSearch(const QString& text); // a name; keys are not searched for
    const Picked& picked() const { return picked_; }

protected:
    void FormCreate() override;
    void FormShow() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void EnableDisable() override;
    void mnuSelectClick() override;
    void mnuNewClick() override;
    void mnuRefreshClick() override { search(false); }

private:
    void search(bool askBeforeAll);
    void deleteRow();
    void open(const char* screen, const QString& key);

    const LookupKind& kind_;
    QString arguments_;
    bool pick_, searching_ = false;
    Picked picked_;
    QLineEdit* find_ = nullptr;
    QCheckBox* narrow_ = nullptr; // hidden items too, or mine only
};

// Opens the list, or picks one record from it.
void ShowLookup(const QString& screen, const QString& arguments = {});
std::optional<Picked> PickRecord(const QString& screen, const QString& arguments = {}, const QString& find = {});
void RegisterLookups();
