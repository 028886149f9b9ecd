#pragma once

#include "controls/form/form_part.h"

#include <functional>

class QMenu;
class TQORGridSQL;

// The tasks and appointments with a contact, where they are completed, moved and changed. Follows what anybody plans.
class ContactAgenda : public FormPart {
public:
    ContactAgenda(FormFields& form, std::function<bool()> mayChange);

    void Loaded(const QString& key) override;
    void Open(const char* job = "") const; // the selected one; without a job it is completed
    bool HasFocus() const;

private:
    void refresh();
    void fillRowMenu(QMenu& items);

    std::function<bool()> mayChange_;
    TQORGridSQL& grid_;
    QString contactID_;
};
