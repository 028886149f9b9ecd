#pragma once

#include "controls/form/form_part.h"

// What a duplicated order takes over besides its fields: its history, pay codes, requirements and skills. They are
// copied once, when the duplicate is stored first.
class OrderCopies : public FormPart {
public:
    using FormPart::FormPart;
    void From(const QString& orderID) { original_ = orderID; }

    void Loaded(const QString&) override { original_.clear(); }
    void Store(const QString& key) override;
    void Stored(bool) override { original_.clear(); }

private:
    QString original_;
};
