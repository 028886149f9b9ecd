#pragma once

#include <QString>
#include <optional>

class TQORCombo;

// The office's ready-made texts for entries and mails. They hold names of values, such as $$$EmployeeFirstName$$$.
struct MessageTemplate {
    QString subject, text, event;
};

// Health-care events are for employees only, and so are their texts.
void OfferMessageTemplates(TQORCombo& combo, bool withHealthCare); // the first choice is to write oneself
std::optional<MessageTemplate> ChosenTemplate(const TQORCombo& combo);
