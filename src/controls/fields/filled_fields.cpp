/*
 * Remembers what a choice changed in the other fields of its window, by comparing their texts
 * before and after the change. Note records it, and TakeBack undoes it where the filled text still
 * stands.
 */
#include "controls/fields/filled_fields.h"

#include "controls/fields/panel.h"

void FilledFields::Note(const std::function<void()>& fill) {
    const Texts before = texts();
    fill();
    for (const auto& [field, text] : before)
        if (field && field->GetEditText() != text) {
            const auto known = filled_.constFind(field);
            // When a filled text is replaced by the next fill, the oldest one is kept: A filled
            // with B and then C is noted as A and C. Had the user typed X over B, it would be X
            // and C.
            const bool isOwn = known == filled_.cend() || known->second != text;
            filled_[field] = {isOwn ? text : known->first, field->GetEditText()};
        }
}

void FilledFields::TakeBack(const std::function<void()>& restore) {
    Texts wanted = texts();
    // Each field is to get back its text from before the fill, or keep its present one if it was
    // typed since; restore may overwrite either.
    for (auto& [field, text] : wanted)
        if (const auto known = filled_.constFind(field); known != filled_.cend() && known->second == text) text = known->first;
    QList<const TQORPanel*> shown;
    for (const auto& [field, text] : wanted)
        if (field->isVisible()) shown.append(field);
    restore();
    // The choice still differs from what was loaded, so the notes stay for another try.
    if (choice_.CheckChange()) return; // refused
    for (const auto& [field, text] : wanted)
        if (field && field->GetEditText() != text && (field->isVisible() || !shown.contains(field))) // else the choice fills what it hides
            field->SetEditText(text);
    filled_.clear();
}

FilledFields::Texts FilledFields::texts() const {
    Texts all;
    const bool isStored = !choice_.A_QORTColumn.isEmpty() && choice_.A_IncludeWhenSave;
    // With an empty list, Note records nothing and TakeBack only calls restore.
    if (!isStored && !isTick_) return all; // it may choose another record
    for (TQORPanel* field : choice_.window()->findChildren<TQORPanel*>())
        if (field != &choice_ && !field->IsReadOnly() && (field->takesTyping() || filled_.contains(field)))
            all.append({field, field->GetEditText()});
    return all;
}
