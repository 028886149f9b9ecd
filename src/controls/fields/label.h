#pragma once

#include "controls/fields/panel.h"

// A text of the record that is only shown: the city of a postal code, a record's number. Written with new records
// only.
class TQORLabel : public TQORPanel {
    Q_OBJECT

public:
    explicit TQORLabel(QWidget* parent = nullptr);

    void Load(const QString& value) override;
    QString GetEditText() const override;
    void SetEditText(const QString& text) override { Load(text); }
    bool CheckChange() const override { return false; }
    void ClearChange() override {}

protected:
    void restore() override {}
    void showEnabled(bool) override {}
    void fillMenu(QMenu& menu) override; // Copy Text

private:
    QLabel* text_;
};
