/*
 * Keeps the definitions of custom fields and builds a screen's page of controls from them. The
 * definitions are cached for all screens, read again after some time and dropped when one is
 * stored or deleted here. For a form, Make creates the controls, Loaded fills them with the values
 * of one record, and Store writes back those that were changed unless somebody else has changed
 * them too. Loaded and Store go through the list that Make leaves behind, so Make has to run
 * first.
 */
#include "controls/form/custom_fields.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/label.h"
#include "controls/fields/lookup_rules.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/form/form_fields.h"
#include "controls/form/their_changes.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"

#include <QElapsedTimer>
#include <optional>

// --- Definitions

static std::optional<QList<CustomFieldDefinition>>& allDefinitions() {
    // Without a value until the first reading and after a change, which is how areRead knows that
    // it must be read.
    static std::optional<QList<CustomFieldDefinition>> definitions;
    return definitions;
}

static QElapsedTimer age; // of the definitions: a colleague may add some

// The list is tested first, so the timer is asked only after it was started. It counts in
// milliseconds.
static bool areRead() { return allDefinitions() && !age.hasExpired(1000 * lookupSeconds); }

// In a database without this table the question gives no rows instead of an error. readDefinitions
// takes the columns by their position, and the order by ID decides how fields are stacked in a
// column.
static const QString definitionsQuestion =
    "IF EXISTS (SELECT * FROM SYSOBJECTS WHERE NAME = 'QORCustomFieldDefinitions') "
    "SELECT ComponentID, ComponentType, Height, A_QOREwidth, A_QORLookupTable, A_QORLookupType, A_QORDef, "
    "A_QORSColumn, Items FROM QORCustomFieldDefinitions ORDER BY ComponentID";

// Empty as long as the cached list will do, so there is nothing to ask.
QString customFieldsQuestion() { return areRead() ? QString() : definitionsQuestion; }

static QList<CustomFieldDefinition> readDefinitions() {
    QList<CustomFieldDefinition> definitions;
    const ResultSet rows = db1.Query(definitionsQuestion);
    for (int row = 0; row < rows.rowCount(); ++row) {
        const auto number = [&](int column) { return QORStrToInt(rows.value(row, column)); };
        CustomFieldDefinition one;
        one.componentID = rows.value(row, 0);
        // A number above the known ones counts as RichText, one below 0 as 0.
        one.type = CustomFieldDefinition::Type(std::clamp(number(1), 0, int(CustomFieldDefinition::RichText)));
        one.height = number(2);
        one.width = number(3);
        one.lookupTable = rows.value(row, 4);
        one.lookupType = number(5);
        one.column = number(7);
        // Only a field outside the columns has a place of its own: "220/48" means left 220 and top
        // 48. The others get theirs in customFieldDefinitions.
        if (one.column == 0) {
            one.left = QORStrToInt(rows.value(row, 6).section(u'/', 0, 0));
            one.top = QORStrToInt(rows.value(row, 6).section(u'/', 1, 1));
        }
        one.items = rows.value(row, 8);
        definitions.append(one);
    }
    return definitions;
}

// In the order in which they are seen. Those of a column stand below one another.
QList<CustomFieldDefinition> customFieldDefinitions(const QString& screenID) {
    auto& all = allDefinitions();
    if (!areRead()) {
        all = readDefinitions();
        age.start();
    }
    QList<CustomFieldDefinition> own;
    // The next free top of column 1 and of column 2.
    int next[] = {CustomFieldDefinition::firstTop, CustomFieldDefinition::firstTop};
    // A copy, so that the places worked out below don't get into the cached list.
    for (CustomFieldDefinition one : *all) {
        if (!one.componentID.startsWith(screenID, Qt::CaseInsensitive)) continue;
        if (one.column == 1 || one.column == 2) {
            one.left = one.column == 1 ? 10 : 220;
            // Takes the free top and moves it on by the height: after a first field of 24, the
            // second stands at firstTop + 24.
            one.top = std::exchange(next[one.column - 1], next[one.column - 1] + one.height);
        }
        own.append(one);
    }
    std::stable_sort(own.begin(), own.end(), [](const auto& a, const auto& b) { return a.top != b.top ? a.top < b.top : a.left < b.left; });
    return own;
}

void storeCustomField(const CustomFieldDefinition& one) {
    // For a field in a column the word only fills the place, which isn't read back.
    const QString place = one.column == 0 ? QString("%1/%2").arg(one.left).arg(one.top) : "CustomDef";
    // In the order of the columns named in the INSERT below; the two must be changed together.
    const QStringList values{one.componentID,
                             QString::number(one.type),
                             QString::number(one.height),
                             QString::number(one.width),
                             one.lookupTable,
                             QString::number(one.lookupType),
                             place,
                             QString::number(one.column),
                             one.items};
    QStringList literals;
    for (const QString& value : values) literals.append(QuotedStr(value));
    // The row is replaced by deleting and inserting it, which have to succeed or fail as one.
    Transaction transaction;
    // A single call of arg fills in both, so a %1 or %2 within an entry's own text isn't taken for
    // a place to fill.
    db1.Execute(QString("DELETE FROM QORCustomFieldDefinitions WHERE ComponentID = %1\n"
                        "INSERT INTO QORCustomFieldDefinitions (ComponentID, ComponentType, Height, A_QOREwidth, "
                        "A_QORLookupTable, A_QORLookupType, A_QORDef, A_QORSColumn, Items) VALUES (%2)")
                    .arg(literals[0], literals.join(", ")));
    transaction.commit();
    // The next one who asks reads the list anew, with this change in it.
    allDefinitions().reset();
}

void deleteCustomField(const QString& componentID) {
    db1.Execute(QString("DELETE FROM QORCustomFieldDefinitions WHERE ComponentID = ") + QuotedStr(componentID));
    allDefinitions().reset();
}

// Values and captions of a deleted field stay, so its key is never given to another one.
CustomFieldDefinition newCustomField(const QString& screenID) {
    // The pattern takes six digits after the screen's ID. As all have the same length, the
    // greatest text is the greatest number, too. With no match, the number comes out as 0.
    const int last = db1.ExecuteCommand(QString("SELECT MAX(ID) FROM (SELECT ComponentID AS ID FROM QORCustomFieldDefinitions "
                                                "UNION SELECT ComponentID FROM QORCustomFieldValues "
                                                "UNION SELECT FieldName FROM QORScreenLabels) AS Used WHERE ID LIKE %1")
                                            .arg(QuotedStr(screenID + "[0-9][0-9][0-9][0-9][0-9][0-9]")))
                         .mid(4)
                         .toInt();
    // Goes on to the next full ten: after 000025 comes 000030, and the first field of a screen
    // gets 000010.
    CustomFieldDefinition added{.componentID = screenID + QString("%1").arg((last / 10 + 1) * 10, 6, 10, QLatin1Char('0')),
                                .lookupTable = "CUSTOMITEMS",
                                .lookupType = ioCodeDescription,
                                .column = 1};
    // As soon as one field on the left has a place of its own, the new one gets one, too.
    // Otherwise it joins column 1, where the top reckoned here is worked out anew.
    for (const CustomFieldDefinition& one : customFieldDefinitions(screenID)) { // it stands below them
        if (one.isRight()) continue;
        if (one.column == 0) added.column = 0;
        added.top = std::max(added.top, one.top + one.height);
    }
    return added;
}

// --- The fields of a screen

CustomFields::CustomFields(FormFields& form, const QString& screenID) : FormPart(form), screenID_(screenID) {}

static bool same(const QString& word, const char* other) { return word.trimmed().compare(QLatin1String(other), Qt::CaseInsensitive) == 0; }

// The result is cast to an enum in several places, so the words must stand in that enum's order.
// An unknown or missing word gives the last argument.
static int placeOf(const QString& word, std::initializer_list<const char*> words, int otherwise) {
    int place = 0;
    for (const char* one : words) {
        if (same(word, one)) return place;
        ++place;
    }
    return otherwise;
}

template <class T>
T& CustomFields::create(const QByteArray& name) {
    return form().field<T>(name.constData(), name.constData());
}

// Creates the control for a type and sets it up from the items, whose parts are divided by
// slashes. What leaves the switch becomes a plain text edit.
TQORPanel* CustomFields::make(const CustomFieldDefinition& definition) {
    const QByteArray name = definition.componentID.toLatin1();
    const QString first = definition.items.section(u'/', 0, 0), second = definition.items.section(u'/', 1, 1);
    switch (definition.type) {
    case CustomFieldDefinition::CheckBox: return &create<TQORCheckbox>(name);
    case CustomFieldDefinition::Combo: {
        TQORCombo& combo = create<TQORCombo>(name);
        // A code table is left to the combo itself; the field's own entries are taken apart here.
        if (!same(definition.lookupTable, "CUSTOMITEMS")) {
            combo.SetCodes(definition.lookupTable, TQORIOTable(definition.lookupType));
            return &combo;
        }
        QStringList items = definition.items.split(u'/', Qt::SkipEmptyParts);
        for (QString& item : items) {
            // Of "A - First", ioCode keeps the code and ioDescription the description. With other
            // lookup types the entry is shown whole.
            if (definition.lookupType == ioCode) item = CodeOf(item);
            if (definition.lookupType == ioDescription) item = SplitCode(item).description;
        }
        combo.SetItems(items);
        return &combo;
    }
    case CustomFieldDefinition::Masked: {
        TQORMaskEdit& mask = create<TQORMaskEdit>(name);
        mask.SetMaskType(TQORMaskEdit::TMaskType(
            placeOf(first, {"NONE", "SSN", "PHONE", "PHONEEXT", "MONTHYEAR", "MONTHDAYYEAR", "TIMEFIELD", "FEDERALID", "PHONEEXT5"}, 0)));
        return &mask;
    }
    case CustomFieldDefinition::Date: return &create<TQORxDate>(name);
    case CustomFieldDefinition::DateTime: return &create<TQORDateTime>(name);
    case CustomFieldDefinition::Number: {
        TQORNumEdit& number = create<TQORNumEdit>(name);
        // The place in the list is the number of decimals, from 0 for TOWHOLE to 3 for
        // TOTHOUSANDTHS. TOQUARTERS isn't in it and gets the 2 that 0.25 needs.
        const int decimals = placeOf(second, {"TOWHOLE", "TOTENTHS", "TOHUNDREDTHS", "TOTHOUSANDTHS"}, 2);
        number.SetEntry(TNumberEditType(placeOf(first, {"NTINTEGER", "NTFLOAT", "NTWORD", "NTCURRENCY"}, 0)), decimals);
        number.SetQuarters(same(second, "TOQUARTERS"));
        number.A_QORNull = true;
        return &number;
    }
    case CustomFieldDefinition::Label: {
        TQORLabel& label = create<TQORLabel>(name);
        label.SetLabel({});
        // The text of a label is part of its definition, not of a record, so it is loaded here and
        // Loaded passes it over.
        label.Load(definition.items);
        return &label;
    }
    case CustomFieldDefinition::RichText: { // its value is stored as plain text
        TQORxMemo& memo = create<TQORxMemo>(name);
        // One line for every 15 of height, but at least 3: a height of 100 gives 6, one of 24
        // gives 3.
        memo.SetLines(std::max(3, definition.height / 15));
        return &memo;
    }
    case CustomFieldDefinition::Edit: break;
    }
    return &create<TQORxEdit>(name);
}

// Can be called again: the old page goes first, and the list with it, since it points to that
// page's controls. A screen without definitions gets no page.
void CustomFields::Make() {
    if (page_) form().removePage(*page_);
    page_ = nullptr;
    made_.clear();
    const QList<CustomFieldDefinition> definitions = customFieldDefinitions(screenID_);
    if (definitions.isEmpty()) return;
    page_ = &form().page("Custom Fields");
    for (const CustomFieldDefinition& definition : definitions) {
        TQORPanel* control = make(definition);
        control->A_QORTable = "QORCUSTOMFIELDS"; // of no record: they are saved here
        followCustomFieldMode(control);
        // The right side is asked for first, so a wide field there doesn't take both columns.
        control->A_QORSColumn = definition.isRight() ? TQORPanel::ColRight : definition.isWide() ? TQORPanel::ColBoth : TQORPanel::ColLeft;
        made_.append({definition, control});
    }
    if (form().arranged()) form().arrange(); // else the form is still being made
}

// Builds the page anew without losing what was typed but not yet stored. That is put in after
// Loaded, which would overwrite it. A field that was deleted or has another type now loses its
// text, which might not fit any more.
void CustomFields::MakeAgain(const QString& key) {
    QHash<QString, std::pair<CustomFieldDefinition::Type, QString>> typed;
    for (const Made& one : std::as_const(made_))
        if (one.control->GetDataValueChanged()) typed.insert(one.definition.componentID, {one.definition.type, one.control->GetEditText()});
    Make();
    Loaded(key);
    for (const Made& one : std::as_const(made_))
        if (const auto kept = typed.constFind(one.definition.componentID); kept != typed.constEnd() && kept->first == one.definition.type)
            one.control->SetEditText(kept->second);
}

// The value of one field, as its control takes it.
static QString loadable(const CustomFieldDefinition& definition, const QHash<QString, QString>& values) {
    const QString value = values.value(definition.componentID.toUpper());
    if (definition.type != CustomFieldDefinition::CheckBox) return value;
    // A check box is stored as a word but loaded as a bit. If the record has no value yet, the
    // second part of the items is the default, so TRUE there starts it ticked.
    return SQLBit(same(value.isEmpty() ? definition.items.section(u'/', 1, 1) : value, "TRUE"));
}

// The hint goes behind the table's name, where Store asks for locks. A record without a key has no
// values, and the database isn't asked.
QHash<QString, QString> CustomFields::storedValues(const QString& key, const char* hint) const {
    QHash<QString, QString> values;
    if (key.isEmpty()) return values;
    const ResultSet rows =
        db1.Query(QString("SELECT ComponentID, Value FROM QORCustomFieldValues%1 WHERE ComponentKey = %2 AND ComponentID LIKE %3")
                      .arg(QLatin1String(hint), QuotedStr(key), QuotedStr(screenID_ + u'%')));
    // IDs in capitals here and in loadable, so a difference in case doesn't hide a value.
    for (int row = 0; row < rows.rowCount(); ++row) values.insert(rows.value(row, 0).toUpper(), rows.value(row, 1));
    return values;
}

void CustomFields::Loaded(const QString& key) {
    if (made_.isEmpty()) return;
    const QHash<QString, QString> values = storedValues(key);
    for (const Made& one : std::as_const(made_)) {
        if (one.definition.type == CustomFieldDefinition::Label) continue;
        // Remembers what the database held, apart from the control's text, which the user may
        // change.
        one.control->A_QORStored = loadable(one.definition, values);
        one.control->Load(*one.control->A_QORStored);
    }
}

bool CustomFields::Changed() const {
    return std::any_of(made_.begin(), made_.end(), [](const Made& one) { return one.control->GetDataValueChanged(); });
}

// Writes the changed fields in one go, or none of them if somebody else has changed one meanwhile.
void CustomFields::Store(const QString& key) {
    if (!Changed()) return; // a new record has them too
    QString sql, byOthers;
    // The locks keep others from changing these rows between this reading and the writing below.
    // They last as long as the transaction, so the caller needs to have one open.
    const QHash<QString, QString> now = storedValues(key, " WITH (UPDLOCK, HOLDLOCK)");
    for (const Made& one : std::as_const(made_)) {
        if (!one.control->GetDataValueChanged()) continue;
        byOthers += TheirChange(*one.control, loadable(one.definition, now));
        QString literal = one.control->GetSQLText();
        // Back to the words that loadable compares with.
        if (one.definition.type == CustomFieldDefinition::CheckBox) literal = literal == "1" ? "'TRUE'" : "'FALSE'";
        // The INSERT names no columns and so depends on their order in the table: ID, key, value.
        sql += QString("DELETE FROM QORCustomFieldValues WHERE ComponentID = %1 AND ComponentKey = %2\n"
                       "INSERT INTO QORCustomFieldValues VALUES (%1, %2, %3)\n")
                   .arg(QuotedStr(one.definition.componentID), QuotedStr(key), literal);
    }
    // Thrown only after the loop, so that the message covers all the fields concerned, and before
    // anything is written.
    if (!byOthers.isEmpty()) throw ESQLError(ChangedByOthers(byOthers));
    if (!sql.isEmpty()) db1.Execute(sql);
}
