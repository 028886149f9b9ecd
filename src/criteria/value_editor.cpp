/*
 * Edits one condition and its value, with a set of boxes for each sort of value of which only the
 * fitting ones are visible. Ask sets the part and prepares its boxes, Load fills them, Refuses
 * checks them, and Condition and Value give back the strings to be stored. These methods agree on
 * the boxes through shown(), which works them out anew from the part and the current condition.
 * Ask has to come before Load, since without a part there are no boxes to fill.
 */
#include "criteria/value_editor.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "core/dates.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/openers.h"

#include <QGroupBox>
#include <QLocale>
#include <QPushButton>
#include <string>

namespace {

// The ending keeps the field names of two editors on one form apart: "veValue" and
// "veValueSecondCriteria".
template <class T>
T* add(FormFields& form, const char* name, const char* ending, const char* caption = "Value") {
    T& box = form.field<T>((std::string(name) + ending).c_str(), caption).notSaved().wide();
    return &box;
}

// Gives the text that is stored, which can differ from what the box displays: a combo gives its
// code without the description, and a number has no thousands separators or trailing zeros, so
// 1,250.50 becomes "1250.5".
QString textOf(const TQORPanel& box) {
    if (auto* number = dynamic_cast<const TQORNumEdit*>(&box))
        return QString::number(number->GetValue(), 'f', QLocale::FloatingPointShortest);
    if (auto* code = dynamic_cast<const TQORCombo*>(&box)) return code->GetCDCode();
    if (auto* date = dynamic_cast<const TQORxDate*>(&box)) return DateText(date->GetDate());
    if (auto* time = dynamic_cast<const TQORDateTime*>(&box)) return TimeText(time->time());
    return box.GetEditText();
}

} // namespace

// Members are initialised in the order of their declaration in the header, so that order is also
// the one in which the fields are made on the form.
ValueEditor::ValueEditor(FormFields& form, const char* title, const char* ending)
    : FormPart(form), group_(form.group(title)), condition_(*add<TQORCombo>(form, "pdcbConditions", ending, "C&ondition")),
      miles_(*add<TQORNumEdit>(form, "vnumMiles", ending, "Miles")), text_{add<TQORxEdit>(form, "veValue", ending)},
      words_{add<TQORxMemo>(form, "veBooleanSearchText", ending)}, codes_{add<TQORCombo>(form, "vcbCombo", ending),
                                                                          add<TQORCombo>(form, "vcbComboDegree2", ending, "and")},
      key_{add<TQORxEditKey>(form, "veCode", ending)}, numbers_{add<TQORNumEdit>(form, "vnumNumber", ending),
                                                                add<TQORNumEdit>(form, "vnumNumber2", ending, "and")},
      dates_{add<TQORxDate>(form, "vmeFullDate", ending), add<TQORxDate>(form, "vmeFullDate2", ending, "and")},
      times_{add<TQORDateTime>(form, "vdtTime1", ending), add<TQORDateTime>(form, "vdtTime2", ending, "and")},
      yesNo_{add<TQORRadioButton>(form, "ckTrue", ending, "&True"), add<TQORRadioButton>(form, "ckFalse", ending, "&False")},
      tips_(form.button((std::string("btnSearchTips") + ending).c_str(), "&Search Tips", [] { OpenScreen({.screen = "SEARCHTIPS"}); })) {
    tips_.setEnabled(CanOpen("SEARCHTIPS"));
    // The False button stands for 0. Both buttons are loaded with the same value, and this makes
    // them react to it differently.
    static_cast<TQORRadioButton*>(yesNo_.second)->A_SelectValue = 0;
    static_cast<TQORxMemo*>(words_.first)->SetMaxLength(150);
    static_cast<TQORNumEdit&>(miles_).SetDecimals(2);
    for (TQORPanel* time : {times_.first, times_.second}) static_cast<TQORDateTime*>(time)->HideDate();
    condition_.SetRequired(true);
    condition_.OnChange([this] { showBoxes(); });
}

ValueEditor::~ValueEditor() = default;

// Whole numbers, decimals, money and percentages share the number boxes, which Ask sets up for
// each. Days have no box, because they are planned in a window of their own.
ValueEditor::Box ValueEditor::boxFor(ValueKind::Box kind) const {
    switch (kind) {
    case ValueKind::Text: return text_;
    case ValueKind::Words: return words_;
    case ValueKind::Codes: return codes_;
    case ValueKind::Key: return key_;
    case ValueKind::Date: return dates_;
    case ValueKind::Time: return times_;
    case ValueKind::YesNo: return yesNo_;
    case ValueKind::Days: return {nullptr};
    default: return numbers_;
    }
}

// "IS NULL" and "IS NOT NULL" compare with nothing and so have no box. The second box counts for a
// range, and for yes or no, where the two boxes are the two buttons.
QList<TQORPanel*> ValueEditor::shown() const {
    if (!part_ || Condition().startsWith("IS ")) return {};
    const auto [first, second] = boxFor(part_->kind->box);
    if (!first) return {};
    return second && (isRange() || part_->kind->box == ValueKind::YesNo) ? QList{first, second} : QList{first};
}

// Keeps the pointer, so the column that holds the part must stay where it is while the editor uses
// it.
void ValueEditor::Ask(const SearchColumn::Part* part) {
    part_ = part;
    group_.setVisible(part);
    if (!part) return;
    const ValueKind& kind = *part->kind;
    auto& key = static_cast<TQORxEditKey&>(*key_.first);
    key.SetKeyTable(kind.keyOf);
    // The lookup refers to the kind rather than to a copy, so the kind has to live as long as the
    // box can call it. Those in the table of value_kinds.cpp do.
    key.SetLookup(kind.lookUp ? std::function([&key, &kind] { kind.lookUp(key); }) : nullptr);
    key.ValidationErrorMessage = kind.invalid;
    if (kind.box == ValueKind::Codes)
        for (TQORPanel* codes : {codes_.first, codes_.second}) {
            // The first code is preselected; these boxes are therefore not among those cleared
            // below.
            static_cast<TQORCombo*>(codes)->SetCodes(part->codes);
            static_cast<TQORCombo*>(codes)->SetKeyType(part->codeType);
            static_cast<TQORCombo*>(codes)->SetItemIndex(0);
        }
    for (TQORPanel* number : {numbers_.first, numbers_.second}) {
        const bool isWhole = kind.box == ValueKind::Whole || kind.box == ValueKind::Percent;
        static_cast<TQORNumEdit*>(number)->SetEntry(isWhole                        ? ntInteger
                                                    : kind.box == ValueKind::Money ? ntCurrency
                                                                                   : ntFloat,
                                                    isWhole ? 0 : 2);
    }
    numbers_.first->SetLabel(kind.box == ValueKind::Percent ? "Percent match" : "Value");
    condition_.SetItems(kind.Conditions(part->ranges));
    const bool isLeast = kind.name == QLatin1String("FLOAT") || kind.box == ValueKind::Percent; // so much or more
    // The last condition found wins. A text starts with LIKE, money with "=" and a FLOAT or a
    // percent match with ">=". A kind that offers none of them, such as one with only CONTAINS,
    // starts with its first condition.
    int usual = 0;
    for (const char* condition : {"=", "LIKE", isLeast ? ">=" : "LIKE"}) // a part of a text rather than all of it
        if (const int index = condition_.IndexOfCode(condition); index >= 0) usual = index;
    condition_.SetItemIndex(usual);
    for (TQORPanel* box :
         {text_.first, words_.first, key_.first, numbers_.first, numbers_.second, dates_.first, dates_.second, times_.first, times_.second})
        box->Clear();
    // True is what a yes or no question begins with.
    yesNo_.first->Load("1");
    yesNo_.second->Load("1");
    showBoxes();
}

// An empty condition keeps the current one. The condition is set first, because it decides which
// boxes shown() returns and how the value is split.
void ValueEditor::Load(const QString& condition, const QString& value) {
    if (!condition.isEmpty()) condition_.SetEditText(condition);
    const bool isDistance = Condition() == "RADIUS";
    if (isDistance) miles_.Load(value.section('*', 0, 0));
    const QList<TQORPanel*> boxes = shown();
    // For RADIUS, "25*12345" puts 25 in the miles and 12345 in the box. For BETWEEN, "10@20" puts
    // 10 in the first box and 20 in the second. Otherwise the box gets the whole value, even if it
    // contains such a sign.
    for (qsizetype i = 0; i < boxes.size(); ++i)
        boxes[i]->Load(isDistance   ? value.section('*', 1)
                       : !isRange() ? value
                       : i == 0     ? ParseDataValue(value).first
                                    : ParseDataValue(value).second);
}

void ValueEditor::showBoxes() {
    const QList<TQORPanel*> boxes = shown();
    // Goes through the boxes of the other kinds too, so that those of the previous column
    // disappear.
    for (const Box& box : {text_, words_, codes_, key_, numbers_, dates_, times_, yesNo_})
        for (TQORPanel* one : {box.first, box.second})
            if (one) one->setVisible(boxes.contains(one));
    const bool isDistance = Condition() == "RADIUS";
    miles_.setVisible(isDistance);
    tips_.setVisible(part_ && part_->kind->box == ValueKind::Words);
    text_.first->SetLabel(isDistance ? "From Postal Code" : "Value");
    condition_.setVisible(part_ && part_->kind->box != ValueKind::Days);
    // Called last, when the boxes already fit the new condition, since the owner reads Condition()
    // in it.
    if (conditionChosen) conditionChosen();
}

// Stops at the first box that fails and marks the reason there. Conditions without a box have
// nothing to check and pass.
bool ValueEditor::Refuses() {
    const auto refuse = [](TQORPanel& box, const char* reason) { return box.Reject(reason), true; };
    if (Condition() == "RADIUS" && miles_.GetValue() <= 0) return refuse(miles_, "Please enter an amount greater than zero");
    for (TQORPanel* box : shown()) {
        const QString value = textOf(*box);
        switch (part_->kind->box) {
        case ValueKind::Date:
            if (value.isEmpty()) return refuse(*box, "Please enter a valid date before saving the criteria");
            break;
        case ValueKind::Time:
            if (value.isEmpty()) return refuse(*box, "Please enter a valid time before saving the criteria");
            break;
        case ValueKind::Words:
            if (value.isEmpty()) return refuse(*box, "Please enter the words you want to search for");
            break;
        case ValueKind::Percent:
            // Both limits are allowed: 0 and 100 pass, 101 is refused.
            if (value.toDouble() < 0 || value.toDouble() > 100) return refuse(*box, "Percent value must be between 0 and 100.");
            break;
        case ValueKind::Whole:
        case ValueKind::Decimal:
        case ValueKind::Money:
            if (value.toDouble() < 0) return refuse(*box, "Please enter an amount greater than zero");
            break;
        default:
            if (value.isEmpty()) return refuse(*box, "Please enter a value for the criteria");
            // A distance is measured from the postal code, so the code has to be known to the
            // table of locations. For other conditions a part of a postal code will do, and it
            // isn't looked up.
            if (Condition() == "RADIUS" && !db1.DoesTableRowExist("CodeGeoLocation", "PostalCode = " + QuotedStr(value)))
                return refuse(*box, "This Postal Code is not valid. Please enter a valid Postal Code.");
        }
    }
    return false;
}

QString ValueEditor::Condition() const { return condition_.GetCDCode(); }

// The counterpart of Load: a range from 10 to 20 gives "10@20", and 25 miles around 12345 gives
// "25*12345". A condition without a box gives an empty value.
QString ValueEditor::Value() const {
    QStringList values;
    for (const TQORPanel* box : shown())
        if (part_->kind->box != ValueKind::YesNo) values += textOf(*box);
    // Asks the True button alone, because the two buttons exclude each other and don't make a
    // range.
    if (part_ && part_->kind->box == ValueKind::YesNo) return static_cast<TQORRadioButton*>(yesNo_.first)->GetChecked() ? "1" : "0";
    if (part_ && part_->kind->box == ValueKind::Days) return "Custom Schedule";
    return Condition() == "RADIUS" ? textOf(miles_) + '*' + values.join("") : values.join('@');
}
