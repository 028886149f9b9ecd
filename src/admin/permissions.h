#pragma once

#include "controls/form/form_part.h"

#include <QList>
#include <QString>

class TQORCheckbox;
class TQORCheckListBox;
class TQORSmoothMenu;

// What users may do besides opening screens. A user's profile has a column for each right, and so has the role of a
// Windows login. They are ticked in a list, many at once if need be; the fields behind it are hidden.
class Permissions : public FormPart {
public:
    Permissions(FormFields& form, const char* personalRole); // the column of "Have a Personal Role"

    TQORCheckbox& of(const char* column) const;
    void CheckAll(bool on);
    void ToggleSelected();
    void AddTo(TQORSmoothMenu& menu); // an item "Permissions"

    void Loaded(const QString& key) override;
    void SecurityChanged() override;

private:
    QList<TQORCheckbox*> boxes_;
    TQORCheckListBox& list_;
};
