/*
 * Holds the key of a record, checks it against the database and shows the record's description.
 * check keeps the last result and asks again only when the key differs; ask does the asking for
 * one key or many, and Together gathers the keys loaded inside it into one query. Changes that
 * listeners make in other fields when the key is left or looked up are noted in filled_, and are
 * taken back when the stored key returns.
 */
#include "controls/fields/key_edit.h"

#include "controls/fields/lookup_rules.h"
#include "controls/session.h"
#include "core/sql.h"
#include "database/database.h"

#include <QLabel>
#include <QLineEdit>
#include <QScopedValueRollback>
#include <algorithm>
#include <utility>

TQORxEditKey::TQORxEditKey(QWidget* parent) : TQORxEdit(parent) {
    SetShowDescription(true);
    // Typing makes the shown description stale; text set by code doesn't come through here.
    connect(line(), &QLineEdit::textEdited, this, [this] { showDescription({}); }); // until the key has been checked
}

// People type 343 for the record 00000343, as in the lists. Codes are as they are written.
QString TQORxEditKey::wholeKey() const {
    const QString key = GetEditText().toUpper();
    const KeyRule* rule = keyRule(A_QORLookupTable);
    // Compares with 0 to 9 because isDigit also accepts the digits of other scripts.
    const bool isNumber = !key.isEmpty() && std::all_of(key.begin(), key.end(), [](QChar sign) { return sign >= u'0' && sign <= u'9'; });
    const bool isRecord = rule && QByteArray("CM DM CT OM EM OA").contains(QByteArray(rule->context).left(2));
    // Fills up to 8 places: 343 becomes 00000343. A longer number is left whole.
    return isNumber && isRecord ? key.rightJustified(8, u'0') : key;
}

const TQORxEditKey::Result& TQORxEditKey::check() const {
    // Compares whole keys, so typing 343 over 00000343 asks nothing.
    if (wholeKey() != last_.key) ask({this});
    return last_;
}

// One question to the server, however many keys there are.
void TQORxEditKey::ask(const QList<const TQORxEditKey*>& keys) {
    const bool branches = db1.UsesBranchSecurity();
    QString questions = branches ? "DECLARE @Test CHAR(1)" : "";
    QList<const TQORxEditKey*> asked;
    for (const TQORxEditKey* edit : keys) {
        const QString key = edit->wholeKey();
        const KeyRule* rule = keyRule(edit->A_QORLookupTable);
        // An empty key, or one of no table, is valid without a question. One whose table has no
        // rule stays invalid.
        edit->last_ = {.key = key, .valid = key.isEmpty() || edit->A_QORLookupTable.isEmpty()};
        if (key.isEmpty() || !rule) continue; // a table that nobody can look up knows no keys
        asked.append(edit);
        // With branch security each key yields two result sets, the permission and then the
        // description, otherwise one. The reading below relies on this order: three keys give six
        // sets. @Test is emptied each time so that no answer carries over to the next key.
        if (branches)
            questions += QString(" SET @Test = NULL EXECUTE CHECK_NSP %1, %2, %3, @Res = @Test OUTPUT SELECT @Test")
                             .arg(QuotedStr(*rule->table ? rule->table : rule->name), QuotedStr(fieldSession().userID), QuotedStr(key));
        questions += ' ' + QString(rule->from).arg(QuotedStr(key));
    }
    if (asked.isEmpty()) return;
    const std::vector<ResultSet> answers = [&] {
        try {
            return db1.QueryAll(questions.trimmed());
        } catch (...) { // nobody has said that they are wrong, and nobody else brings them into their usual form
            for (const TQORxEditKey* edit : asked) {
                // Forgets the key as well, so that the next check asks again.
                edit->last_ = {};
                edit->line()->setText(edit->wholeKey());
            }
            throw;
        }
    }();
    std::size_t next = 0;
    const auto answer = [&] {
        // A missing or empty set reads as an empty text, which makes the key invalid.
        const ResultSet set = next < answers.size() ? answers[next] : ResultSet();
        ++next;
        return set.isEmpty() ? QString() : set.value(0, 0);
    };
    for (const TQORxEditKey* edit : asked) {
        Result& result = edit->last_;
        if (branches && (result.answer = answer()).trimmed() != "1") result.refusedContext = keyRule(edit->A_QORLookupTable)->context;
        // Read even when the user was refused, or the answers for the following keys would shift
        // by one. A refused key gets no description and is therefore invalid.
        const QString description = answer().simplified();
        if (result.refusedContext.isEmpty()) result.description = description;
        result.valid = !result.description.isEmpty();
    }
}

static QList<TQORxEditKey*>* waiting = nullptr; // to be asked for together

void TQORxEditKey::Together(const std::function<void()>& load) {
    QList<TQORxEditKey*> loaded;
    {
        // Restores the pointer at the end of the block, even when load throws. It must happen
        // before the calls to describe below, which would otherwise collect the keys again instead
        // of showing them.
        const QScopedValueRollback collecting(waiting, &loaded);
        load();
    }
    // Fills every result at once, so each describe finds its answer without a query of its own.
    ask({loaded.begin(), loaded.end()});
    for (TQORxEditKey* key : loaded) key->describe();
}

void TQORxEditKey::Load(const QString& value) {
    TQORxEdit::Load(value);
    filled_.Forget();
    // Cleared before describe, so that a loaded key is asked for anew even if it is the same as
    // before.
    last_ = {};
    validKey_ = GetEditText();
    describe();
}

void TQORxEditKey::ClearChange() {
    TQORxEdit::Load(GetEditText()); // what is known of the key stays
    filled_.Forget();
    validKey_ = GetEditText();
}

void TQORxEditKey::SetEditText(const QString& text) {
    TQORxEdit::SetEditText(text);
    describe();
}

bool TQORxEditKey::ValidDataValue() const { return check().valid; }

QString TQORxEditKey::InvalidDataMessage() const {
    if (!ValidationErrorMessage.isEmpty()) return QString(ValidationErrorMessage).replace("%1", GetEditText());
    const KeyRule* rule = keyRule(A_QORLookupTable);
    return QString("This %1 is not valid. Please enter a valid %1.").arg(QLatin1String(rule ? rule->called : "key"));
}

QString TQORxEditKey::usualStatus() const {
    const KeyRule* rule = keyRule(A_QORLookupTable);
    if (!rule) return TQORxEdit::usualStatus();
    return QString("Enter ") + QLatin1String(rule->asked) + QLatin1String(looksUp() ? " - Press F2 for choices" : "");
}

int TQORxEditKey::typedLength() const { return looksUp() && keyRule(A_QORLookupTable) ? std::max(length(), 50) : length(); }

void TQORxEditKey::accept() {
    // setText moves the cursor and drops the selection, so it is called only when the text
    // differs.
    if (const QString key = wholeKey(); key != line()->text()) line()->setText(key);
    validKey_ = GetEditText();
    describe();
}

void TQORxEditKey::tellLeft() {
    const auto tell = [this] { TQORxEdit::tellLeft(); };
    // A key other than the stored one: whatever the listeners fill in is noted.
    if (CheckChange()) return filled_.Note(tell);
    if (!filled_.Any()) return tell();
    filled_.TakeBack(tell); // the stored one was typed again
}

// Whoever follows the key hears of it at once: when it is left later, nothing is filled in again.
void TQORxEditKey::restore() {
    filled_.TakeBack([this] {
        TQORxEdit::restore();
        // Key and listeners are both done inside the callback, so that TakeBack writes the old
        // texts over anything they fill in. The base tellLeft is called because the one here would
        // start another TakeBack.
        accept();
        TQORxEdit::tellLeft();
    });
}

void TQORxEditKey::explainRefusal() {
    const auto& violation = fieldSession().securityViolation;
    if (!check().refusedContext.isEmpty() && violation)
        violation(check().refusedContext, check().key, check().answer);
    else
        TQORxEdit::explainRefusal();
}

// Tells the user why by itself, so a caller has only to stop.
bool TQORxEditKey::RefusesUser() {
    if (check().refusedContext.isEmpty()) return false;
    explainRefusal();
    return true;
}

void TQORxEditKey::jumpNow() {
    if (RefusesUser())
        SetJumpAlwaysDisable();
    else
        TQORxEdit::jumpNow();
}

void TQORxEditKey::lookupNow() {
    filled_.Note([this] { TQORxEdit::lookupNow(); });
    // The lookup gave back the stored key, so there is nothing left to restore but the other
    // fields.
    if (!CheckChange() && filled_.Any()) filled_.TakeBack([] {});
    if (window()->focusWidget() == line()) line()->selectAll();
}

void TQORxEditKey::describe() {
    // Without a label nobody sees the description, and the query is spared.
    if (!display_ && !description_) return;
    // Inside Together the question waits until everything is loaded.
    if (waiting) return waiting->append(this);
    const QString text = GetEditText().isEmpty() ? QString() : check().description;
    showDescription(text == GetEditText() ? QString() : text); // it says nothing more
}

void TQORxEditKey::showDescription(const QString& text) {
    QLabel* label = display_ ? display_ : description_;
    if (!label) return;
    // The tool tip holds the full text, from which fitDescription cuts what fits; it must be set
    // first.
    label->setToolTip(text);
    if (label == description_)
        fitDescription();
    else
        label->setText(text);
}

void TQORxEditKey::fitDescription() {
    description_->setText(fontMetrics().elidedText(description_->toolTip(), Qt::ElideRight, description_->width()));
}

void TQORxEditKey::SetDisplayLabel(QLabel* label) {
    display_ = label;
    SetShowDescription(false);
    // The label belongs to somebody else and may go before this field does.
    connect(label, &QObject::destroyed, this, [this] { display_ = nullptr; });
}

void TQORxEditKey::SetShowDescription(bool show) {
    if (show == bool(description_)) return;
    // The member gets its new value before the old label is deleted, so it never points to a
    // deleted one.
    delete std::exchange(description_, show ? new QLabel(this) : nullptr);
    if (description_) {
        description_->setTextFormat(Qt::PlainText);
        description_->setEnabled(false); // quiet
    }
    updateGeometry();
}

void TQORxEditKey::placeRest(const QRect& place) {
    if (!description_) return;
    description_->setGeometry(place.adjusted(6, 0, 0, 0));
    // The new width may show more or less of the text.
    fitDescription();
}
