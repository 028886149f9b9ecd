/*
 * Lets a user define custom fields: a dialog edits one definition, and in a special mode the
 * fields on a page can be dragged elsewhere or opened by a right click. followCustomFieldMode puts
 * an event filter on a field, which does nothing until setCustomFieldMode has handed over a
 * refresh callback. A drop or an accepted dialog changes the stored definitions first and then
 * queues that callback, because the refresh replaces the widget whose event is still being
 * handled.
 */
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/form/custom_fields.h"
#include "controls/form/field_dialog.h"
#include "core/afterwards.h"
#include "core/handler.h"
#include "core/messages.h"
#include "database/database.h"

#include <QApplication>
#include <QGroupBox>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QPushButton>

namespace {

// What the dialog calls a type, and how that is stored.
const struct {
    const char* name;
    CustomFieldDefinition::Type type;
    // For a masked type, the word that is stored as the definition's items. It tells apart the
    // rows that share this type.
    const char* items;
} types[] = {
    {"Checkbox", CustomFieldDefinition::CheckBox, ""},
    {"Combo Box", CustomFieldDefinition::Combo, ""},
    {"Federal ID", CustomFieldDefinition::Masked, "FEDERALID"},
    {"Month / Day / Year", CustomFieldDefinition::Masked, "MONTHDAYYEAR"},
    {"Month / Year", CustomFieldDefinition::Masked, "MONTHYEAR"},
    {"10 digit Phone Number", CustomFieldDefinition::Masked, "PHONE"},
    {"3 digit Phone Extension", CustomFieldDefinition::Masked, "PHONEEXT"},
    {"5 digit Phone Extension", CustomFieldDefinition::Masked, "PHONEEXT5"},
    {"SSN", CustomFieldDefinition::Masked, "SSN"},
    {"Time", CustomFieldDefinition::Masked, "TIMEFIELD"},
    {"None", CustomFieldDefinition::Masked, "NONE"},
    {"Edit", CustomFieldDefinition::Edit, ""},
    {"Date", CustomFieldDefinition::Date, ""},
    {"DateTime", CustomFieldDefinition::DateTime, ""},
    {"Number", CustomFieldDefinition::Number, ""},
    {"A Text Label", CustomFieldDefinition::Label, ""},
    {"Rich Text Memo Field", CustomFieldDefinition::RichText, ""},
};

using Word = std::pair<const char*, const char*>; // as shown, as stored
// Together with the roundings below, these make up the items of a number field, as in
// NTFLOAT/TOTENTHS.
const Word numberTypes[] = {{"Currency", "NTCURRENCY"}, {"Floating Point", "NTFLOAT"}, {"Word", "NTWORD"}, {"Integer", "NTINTEGER"}};
const Word roundings[] = {{"Round to Hundredths (0.00)", "TOHUNDREDTHS"},
                          {"Round to Quarters (0.25)", "TOQUARTERS"},
                          {"Round to Tenths (0.10)", "TOTENTHS"},
                          {"Round to Thousandths (0.000)", "TOTHOUSANDTHS"},
                          {"Round to Whole Numbers (0)", "TOWHOLE"}};
// A definition stores its lookup type as an index into this list, so the order must stay.
const char* const lookupTypes[] = {"ioNone", "ioCode", "ioDescription", "ioCodeDescription", "ioFilingStatusDescription"};

template <class Words>
QStringList shown(const Words& words) {
    QStringList list;
    for (const auto& word : words) list.append(QLatin1String(word.first));
    return list;
}

// A null string if the combo shows none of the names. In save this means NTINTEGER for the kind
// and no rounding at all.
template <class Words>
QString stored(const Words& words, const TQORCombo& combo) {
    for (const auto& [name, word] : words)
        if (combo.GetEditText() == QLatin1String(name)) return QLatin1String(word);
    return {};
}

// A word that isn't among the known ones leaves the combo as it was.
template <class Words>
void choose(const Words& words, TQORCombo& combo, const QString& word) {
    for (const auto& [name, other] : words)
        if (word.compare(QLatin1String(other), Qt::CaseInsensitive) == 0) combo.Load(QLatin1String(name));
}

QStringList typeNames() {
    QStringList names;
    for (const auto& type : types) names.append(QLatin1String(type.name));
    return names;
}

// The code tables of this database, whatever they are called, and a list of the field's own.
QStringList lookupTables() {
    return QStringList("CUSTOMITEMS") + db1.Query("SELECT name FROM SYSOBJECTS WHERE name LIKE 'IO%' OR name LIKE 'Code%' OR name IN "
                                                  "('CFG_UserProfile', 'CFG_BranchProfile') ORDER BY name")
                                            .texts();
}

// The whole ID serves as the prefix in the search, which could also find longer ones, so it is
// compared in full afterwards.
bool isStored(const QString& componentID) {
    const QList<CustomFieldDefinition> known = customFieldDefinitions(componentID);
    return std::any_of(known.begin(), known.end(), [&](const auto& one) { return one.componentID == componentID; });
}

// Works on a copy of one definition. Both save and remove write to the database and end in accept,
// so Accepted tells the caller that there is something to refresh; Cancel leaves everything as it
// was.
class Editor : public FieldDialog {
public:
    Editor(QWidget* parent, const CustomFieldDefinition& definition)
        : FieldDialog(parent, "CFEdit",
                      isStored(definition.componentID) ? QString("Edit Custom Field - ") + definition.componentID
                                                       : "Create New Custom Field"),
          definition_(definition) {
        type_.SetItems(typeNames());
        table_.SetItems(lookupTables());
        QStringList kinds;
        for (const char* kind : lookupTypes) kinds.append(QLatin1String(kind));
        lookup_.SetItems(kinds);
        numberType_.SetItems(shown(numberTypes));
        rounding_.SetItems(shown(roundings));

        // Masked rows share one type and differ in their word: items of PHONE load "10 digit Phone
        // Number", not "SSN".
        for (const auto& type : types)
            if (type.type == definition.type &&
                (!*type.items || definition.items.compare(QLatin1String(type.items), Qt::CaseInsensitive) == 0))
                type_.Load(QLatin1String(type.name));
        // A masked field with an unknown word matched no row above.
        if (type_.GetEditText().isEmpty()) type_.Load("None");
        table_.Load(definition.lookupTable);
        // The clamp keeps a stored number from reaching outside the list: a 7 shows the last
        // entry, a -1 the first.
        lookup_.Load(QLatin1String(lookupTypes[std::clamp(definition.lookupType, 0, 4)]));
        if (definition.type == CustomFieldDefinition::Label) text_.Load(definition.items);
        // Entries are stored in one line with slashes between them but edited one a line. save
        // turns them back.
        if (definition.type == CustomFieldDefinition::Combo) items_.Load(QString(definition.items).replace(u'/', u'\n'));
        if (definition.type == CustomFieldDefinition::Number) {
            // The kind stands before the slash, the rounding after it. A field without a rounding
            // leaves that combo alone.
            choose(numberTypes, numberType_, definition.items.section(u'/', 0, 0));
            choose(roundings, rounding_, definition.items.section(u'/', 1, 1));
        }
        height_.SetValue(definition.height);
        width_.SetValue(definition.width);
        left_.SetValue(definition.left);
        top_.SetValue(definition.top);
        items_.findChild<QPlainTextEdit*>()->setPlaceholderText("One entry a line:\nCODE - Description");
        // The height box is shown for rich text alone, so other types get their 24 here. A height
        // typed before the type was changed is replaced.
        type_.OnChange([this] {
            height_.SetValue(type() == CustomFieldDefinition::RichText ? 100 : 24);
            showParts();
        });
        table_.OnChange([this] { showParts(); });
        button("&Save", [this] { save(); });
        if (isStored(definition.componentID)) button("&Delete", [this] { remove(); });
        left_.setVisible(isStored(definition.componentID)); // a new one stands below the others
        top_.setVisible(isStored(definition.componentID));
        button("&Cancel", [this] { reject(); });
        showParts();
    }

private:
    // typeNames fills the combo in the order of types, so its index fits here. A negative one
    // counts as 0, which is Checkbox.
    CustomFieldDefinition::Type type() const { return types[std::max(0, type_.GetItemIndex())].type; }

    void showParts() {
        const bool combo = type() == CustomFieldDefinition::Combo, number = type() == CustomFieldDefinition::Number;
        table_.setVisible(combo);
        lookup_.setVisible(combo);
        items_.setVisible(combo && table_.GetEditText() == "CUSTOMITEMS");
        text_.setVisible(type() == CustomFieldDefinition::Label);
        numberType_.setVisible(number);
        rounding_.setVisible(number);
        height_.setVisible(type() == CustomFieldDefinition::RichText);
        width_.setVisible(combo || type() == CustomFieldDefinition::Edit);
    }

    // Takes over only what the chosen type uses: a field that is no longer a combo loses its
    // lookup table, and its items start from the type's own word.
    void save() {
        CustomFieldDefinition& one = definition_;
        const bool combo = type() == CustomFieldDefinition::Combo;
        one.type = type();
        one.items = QLatin1String(types[std::max(0, type_.GetItemIndex())].items);
        one.lookupTable = combo ? table_.GetEditText() : QString();
        one.lookupType = combo ? std::max(0, lookup_.GetItemIndex()) : 0;
        if (combo && one.lookupTable == "CUSTOMITEMS") {
            // Leaves before anything is stored. The parts of the definition set so far are set
            // again at the next try.
            if (items_.GetEditText().contains(u'/')) // which stands between them in the database
                return items_.Reject("An entry can't contain \"/\".");
            // "A - One" and "B - Two" on two lines become "A - One/B - Two"; empty lines drop out.
            one.items = items_.GetEditText().split(u'\n', Qt::SkipEmptyParts).join(u'/');
        }
        if (one.type == CustomFieldDefinition::Label) one.items = text_.GetEditText();
        if (one.type == CustomFieldDefinition::Number) {
            one.items = stored(numberTypes, numberType_);
            // What stands before the slash is read as the kind, so there must be one: tenths
            // without a chosen kind give NTINTEGER/TOTENTHS.
            if (one.items.isEmpty()) one.items = "NTINTEGER";
            if (const QString rounding = stored(roundings, rounding_); !rounding.isEmpty()) one.items += u'/' + rounding;
        }
        one.height = int(height_.GetValue());
        one.width = int(width_.GetValue());
        const int left = int(left_.GetValue()), top = int(top_.GetValue());
        // Left and top are stored for column 0 alone. In columns 1 and 2 they are worked out at
        // each reading, and the place typed here would be lost.
        if (left != one.left || top != one.top) one.column = 0; // leaves its column
        one.left = left;
        one.top = top;
        storeCustomField(one);
        accept();
    }

    void remove() {
        if (!confirm("Do you want to delete this custom field?")) return;
        deleteCustomField(definition_.componentID);
        accept();
    }

    CustomFieldDefinition definition_;
    // These initializers create the controls, in the order of declaration and before the
    // constructor's body runs, which fills them.
    TQORCombo& type_ = field<TQORCombo>("fieldtype", "Field Type").required().wide();
    TQORCombo& table_ = field<TQORCombo>("lookuptable", "Lookup Table").wide();
    TQORCombo& lookup_ = field<TQORCombo>("lookuptype", "Lookup Type").wide();
    TQORxMemo& items_ = field<TQORxMemo>("customitems", "Entries").lines(6);
    TQORxEdit& text_ = field<TQORxEdit>("labelvalue", "Label Value").wide();
    TQORCombo& numberType_ = field<TQORCombo>("entryrequired", "Entry Required").wide();
    TQORCombo& rounding_ = field<TQORCombo>("numberrounding", "Rounding").wide();
    TQORNumEdit& height_ = field<TQORNumEdit>("fieldheight", "Field Height").whole().left();
    TQORNumEdit& width_ = field<TQORNumEdit>("fieldwidth", "Field Width").whole().left();
    TQORNumEdit& left_ = field<TQORNumEdit>("customleft", "Left").whole().left();
    TQORNumEdit& top_ = field<TQORNumEdit>("customtop", "Top").whole().right();
};

// One for all fields: empty while the mode is off, and asked by the filters at each event.
std::function<void()> modeRefresh;

// The field itself goes with the refresh, so that waits until its click is over.
void refreshSoon(QWidget* field) { afterwards(field->window(), modeRefresh); }

// A field that is dropped among others of the page comes between them. From then on all of that side keep their places.
void drop(QWidget* field, int movedRight) {
    // A control's object name is its field's ID, and the first four characters of that are the
    // screen's.
    QList<CustomFieldDefinition> side = customFieldDefinitions(field->objectName().left(4));
    const auto own = std::find_if(side.begin(), side.end(), [&](const auto& one) { return one.componentID == field->objectName(); });
    // The definition may have been deleted since the page was made; then there is nothing to move.
    if (own == side.end()) return;
    CustomFieldDefinition moved = *own;
    side.erase(own);
    // A field at 10 that is dragged 30 to the left stops at 0.
    moved.left = std::max(0, moved.left + movedRight);
    // The other side isn't touched; its fields keep their columns and places.
    side.removeIf([&](const auto& one) { return one.isRight() != moved.isRight(); });
    // The middles of the widgets decide, not their upper edges: the field goes before the first
    // one whose middle lies lower than its own, or to the end if there is none.
    const int middle = field->geometry().center().y();
    side.insert(std::find_if(side.begin(), side.end(),
                             [&](const auto& one) {
                                 // A definition without a control on this page, such as one added
                                 // meanwhile, is passed over.
                                 const QWidget* shown = field->parentWidget()->findChild<QWidget*>(one.componentID);
                                 return shown && shown->geometry().center().y() > middle;
                             }),
                moved);
    Transaction transaction;
    // Stacks the side anew without gaps: heights of 24, 100 and 24 give firstTop, firstTop + 24
    // and firstTop + 124. The list is a copy, so it doesn't matter that storing a field drops the
    // cached one.
    int top = CustomFieldDefinition::firstTop;
    for (CustomFieldDefinition& one : side) {
        one.column = 0;
        one.top = std::exchange(top, top + one.height);
        storeCustomField(one);
    }
    transaction.commit();
}

bool edit(QWidget* field) { // false: a colleague has deleted it
    const QString id = field->objectName();
    for (const CustomFieldDefinition& one : customFieldDefinitions(id.left(4))) {
        if (one.componentID != id) continue;
        // A cancelled dialog needs no refresh but still counts as handled, so true is returned
        // either way.
        if (editCustomField(field->window(), one)) refreshSoon(field);
        return true;
    }
    return false;
}

// Moves one field with the left button: the press remembers where it began, moving drags the
// widget along, and the release either drops it or puts it back. Events handled here don't reach
// the field itself.
class FollowMode : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* object, QEvent* event) override {
        // The filter is installed on widgets only, by followCustomFieldMode.
        auto* field = static_cast<QWidget*>(object);
        if (modeRefresh && event->type() == QEvent::ContextMenu) {
            bool done = false;
            runHandler([&] { done = edit(field); });
            // If the definition is gone, the event goes on to the field as usual.
            return done;
        }
        if (!modeRefresh || (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::MouseMove &&
                             event->type() != QEvent::MouseButtonRelease))
            return false;
        const auto& mouse = static_cast<QMouseEvent&>(*event);
        // In global coordinates, since the field moves along under the pointer and its own
        // coordinates move with it.
        const QPoint at = mouse.globalPosition().toPoint();
        if (event->type() == QEvent::MouseButtonPress) {
            if (mouse.button() != Qt::LeftButton) return false;
            start_ = at;
            place_ = field->pos();
            // Dragged above its neighbours, not behind them.
            field->raise();
        } else if (event->type() == QEvent::MouseMove) {
            field->move(place_ + at - start_);
        } else if ((at - start_).manhattanLength() >= QApplication::startDragDistance()) {
            runHandler([&] { drop(field, at.x() - start_.x()); });
            // Needed even if drop found no definition: the widget has been moved by hand, and the
            // refresh shows what is stored.
            refreshSoon(field);
        } else {
            // Less than the drag distance is a click with an unsteady hand, so nothing is stored.
            field->move(place_);
        }
        event->accept();
        return true;
    }

private:
    // Pointer and field at the time of the press. Positions are reckoned from these, not from the
    // last move, so no error adds up.
    QPoint start_, place_;
};

} // namespace

// The field is the filter's parent and deletes it along with itself.
void followCustomFieldMode(QWidget* field) { field->installEventFilter(new FollowMode(field)); }

// True after deleting as well as after saving.
bool editCustomField(QWidget* parent, const CustomFieldDefinition& definition) {
    return Editor(parent, definition).exec() == QDialog::Accepted;
}

// An empty function ends the mode.
void setCustomFieldMode(std::function<void()> refresh) { modeRefresh = std::move(refresh); }
