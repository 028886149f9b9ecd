#pragma once

#include "controls/form/form_part.h"

#include <QStringList>

class QPushButton;
class TQORGridSQL;

// What an employee pays one kind of tax by.
struct TaxKind {
    const char *screen, *caption; // of its dialog
    const char *table, *key;      // a row for each place that taxes him
    const char *placeName, *places, *placeField;
};
extern const TaxKind stateTax, localTax;

// The states, or the communities, that tax an employee. They are stored at once, each by its own dialog.
class TaxList : public FormPart {
public:
    TaxList(FormFields& form, const TaxKind& kind, const QString& employeeID);

    void TakeBack(); // what was added for a master that was given up
    void Loaded(const QString& master) override;
    bool Changed() const override { return !added_.isEmpty(); }
    void Stored(bool) override { added_.clear(); }
    void SecurityChanged() override { enable(); }

private:
    void refresh();
    void enable();
    void edit(const QString& place);
    void remove();
    QString chosen(); // aborts without one
    QString where(const QString& place) const;

    const TaxKind& kind_;
    const QString employee_;
    TQORGridSQL& list_;
    QPushButton &add_, &edit_, &delete_;
    QStringList added_; // to a master that isn't stored yet
    bool isNew_ = false;
};
