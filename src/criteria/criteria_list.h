#pragma once

#include "criteria/criteria.h"
#include "screens/forms/list_form.h"

struct CriterionQuestion;

// A window with the advanced criteria of one search. They are made, changed and deleted one at a time; a screen adds
// what else its search asks for, and says where they are kept.
class CriteriaList : public TBaseViewGridForm {
protected:
    struct Kept {
        const char* table;
        QString ofSearch;       // the criteria of this search: "SearchKey = '00000012'"
        const char* editorID;   // the screen that asks for one
        const char* countWords; // "1 criterion" and these
    };
    CriteriaList(const char* screenID, Kept kept) : TBaseViewGridForm(screenID), kept_(std::move(kept)) {}

    void FormCreating() override;
    void EnableDisable() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void mnuSelectClick() override; // a double click on a row changes it; F3 and F9 save, as the menu does

    void ShowCriteria(); // again
    bool Ask(bool add);  // for a new one or the current one; false: he gave it up
    virtual void Save() = 0;
    virtual void Propose(CriterionQuestion&) const {} // what only this search can
    virtual void Store(const SearchColumn& column, const Criterion& criterion, bool isNew) = 0;

    // A group of one is no choice. False: the user wants to see to it himself.
    bool GroupsAreChoices();
    QString ThisRow() const;

    QList<SearchColumn> columns; // that can be asked for

private:
    void deleteRow();
    void deleteAll();

    const Kept kept_;
};
