#pragma once

#include "controls/form/form_part.h"

#include <QHash>
#include <QList>
#include <QString>
#include <functional>

class TQORPanel;
class QWidget;

// One field that an administrator has added to a screen. Its key begins with the screen's id.
struct CustomFieldDefinition {
    enum Type { CheckBox, Combo, Masked, Edit, Date, DateTime, Number, Label, RichText };

    QString componentID; // "AA01000010"
    Type type = Edit;
    QString lookupTable; // of a combo; CUSTOMITEMS: the items below
    int lookupType = 0;
    int column = 0; // 0: where it was put, 1: left, 2: right column, one below the other
    int left = 10, top = 0, height = 24, width = 121;
    QString items; // what it means depends on the type: entries, mask, number type and rounding, the label's text

    static constexpr int firstTop = 24;
    bool isRight() const { return left >= 200; }
    bool isWide() const { return width > 280 && (type == Edit || type == Combo || type == RichText); } // more than its column has room for
};

QList<CustomFieldDefinition> customFieldDefinitions(const QString& screenID); // as they were within the last minute
void storeCustomField(const CustomFieldDefinition& definition);
void deleteCustomField(const QString& componentID);
CustomFieldDefinition newCustomField(const QString& screenID); // not stored yet

// The administrator's dialog for one of them; false when nothing was changed. While a screen's fields are edited, a
// right click on a caption of theirs opens it.
bool editCustomField(QWidget* parent, const CustomFieldDefinition& definition);
void setCustomFieldMode(std::function<void()> refresh); // runs after each edit; an empty one ends the mode
void followCustomFieldMode(QWidget* field);             // in the mode its caption can also be dragged to another place

QString customFieldsQuestion(); // that all definitions will be read with; empty while they are known

// The custom fields of one open screen, on a page of their own.
class CustomFields : public FormPart {
public:
    CustomFields(FormFields& form, const QString& screenID);

    void Make();
    void MakeAgain(const QString& key); // after definitions were edited; what was typed stays
    void Loaded(const QString& key) override;
    bool Changed() const override;
    void Store(const QString& key) override; // the changed ones

private:
    struct Made {
        CustomFieldDefinition definition;
        TQORPanel* control;
    };
    QHash<QString, QString> storedValues(const QString& key, const char* hint = "") const;
    TQORPanel* make(const CustomFieldDefinition& definition);
    template <class T>
    T& create(const QByteArray& name);

    QString screenID_;
    QWidget* page_ = nullptr;
    QList<Made> made_;
};
