/*
 * Checks a typed key against the database and shows the description that belongs to it. Validity,
 * refusal and description come from one cached result that check() fills on demand, so the other
 * methods can ask again without new queries while the key stays the same. The description goes to
 * the field's own label or to one given from outside, which comes first.
 */
#include "controls/key_edit.h"

#include "controls/lookup_rules.h"
#include "controls/session.h"
#include "core/sql.h"
#include "database/database.h"

#include <QLabel>
#include <QLineEdit>

#include <utility>

TQORxEditKey::TQORxEditKey(QWidget* parent) : TQORxEdit(parent) {
    SetShowDescription(true);
    connect(line(), &QLineEdit::textEdited, this, [this] { showDescription({}); }); // until the key has been checked
}

// The reference is to last_, so checking another key overwrites what the caller holds.
const TQORxEditKey::Result& TQORxEditKey::check() const {
    const QString key = GetEditText().toUpper();
    if (key == last_.key) return last_;
    Result result{.key = key};
    const KeyRule* rule = keyRule(A_QORLookupTable);
    if (!key.isEmpty() && rule) {
        const QString table = QString::fromLatin1(*rule->table ? rule->table : rule->name);
        if (db1.UsesBranchSecurity()) {
            // One arg call fills the three places in a single pass, so a %2 within a key stays as
            // typed.
            result.answer = db1.ExecuteCommand(
                QStringLiteral(
                    "DECLARE @Test CHAR(1) EXECUTE CHECK_NSP %1, %2, %3, @Res = @Test OUTPUT  SELECT @Test")
                    .arg(QuotedStr(table), QuotedStr(fieldSession().userID), QuotedStr(key)));
            if (result.answer.trimmed() != QLatin1String("1"))
                result.refusedContext = QString::fromLatin1(rule->context);
        }
        // A refused key is not looked up: its description stays empty, which also makes it invalid
        // below.
        if (result.refusedContext.isEmpty())
            result.description = db1.ExecuteCommand(QString::fromLatin1(rule->from).arg(QuotedStr(key))).simplified();
        result.valid = !result.description.isEmpty();
    } else if (!key.isEmpty()) {
        result.valid = A_QORLookupTable.isEmpty(); // a table that nobody can look up knows no keys
    }
    last_ = result;
    return last_;
}

void TQORxEditKey::Load(const QString& value) {
    TQORxEdit::Load(value);
    // Emptied before describe(), so that loading the same key again asks the database anew.
    last_ = {};
    validKey_ = GetEditText();
    describe();
}

void TQORxEditKey::SetEditText(const QString& text) {
    TQORxEdit::SetEditText(text);
    describe();
}

bool TQORxEditKey::ValidDataValue() const { return check().valid; }

void TQORxEditKey::accept() {
    if (const QString key = GetEditText().toUpper(); key != line()->text()) line()->setText(key);
    validKey_ = GetEditText();
    describe();
}

void TQORxEditKey::explainRefusal() {
    const auto& violation = fieldSession().securityViolation;
    if (!check().refusedContext.isEmpty() && violation)
        violation(check().refusedContext, check().key, check().answer);
    else
        TQORxEdit::explainRefusal();
}

// More than a question: a refusal is also explained to the user here, so jumpNow() needs no
// message of its own.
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

void TQORxEditKey::describe() {
    if (!display_ && !description_) return;
    const QString text = GetEditText().isEmpty() ? QString() : check().description;
    showDescription(text == GetEditText() ? QString() : text); // it says nothing more
}

void TQORxEditKey::showDescription(const QString& text) {
    QLabel* label = display_ ? display_ : description_;
    if (!label) return;
    // The tooltip keeps the whole text, from which fitDescription() shortens it afresh when
    // placeRest() gives another width.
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
    // The label belongs to someone else and may go first; then nothing must be written to it.
    connect(label, &QObject::destroyed, this, [this] { display_ = nullptr; });
}

void TQORxEditKey::SetShowDescription(bool show) {
    if (show == bool(description_)) return;
    // Either a new label is made or the old one deleted, and the member is set before the
    // deletion.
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
    fitDescription();
}
