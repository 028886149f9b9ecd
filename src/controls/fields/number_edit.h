#pragma once

#include "controls/fields/text_edit.h"

#include <limits>

enum TNumberEditType { ntInteger, ntFloat, ntWord, ntCurrency };

// A number, shown in its usual form: $1,234.50 or 12.500. The value keeps the decimals that it was loaded with until
// somebody edits the text.
class TQORNumEdit : public TQORxEdit {
    Q_OBJECT

public:
    explicit TQORNumEdit(QWidget* parent = nullptr);

    void Load(const QString& value) override;
    QString GetEditText() const override;
    void SetEditText(const QString& text) override;
    bool CheckChange() const override { return value_ != loadedValue_; }
    void ClearChange() override { loadedValue_ = value_; }
    void Clear() override { SetValue(0); }
    bool HasValue() const override { return true; }
    bool ValidDataValue() const override;
    QString InvalidDataMessage() const override;
    void SetColumnLimit(double below) override { limit_ = below; }
    QString GetSQLText() const override;

    bool A_QORNull = false; // an amount of 0 is stored as NULL

    double GetValue() const { return value_; }
    void SetValue(double value);
    void SetEntry(TNumberEditType type, int decimals = 2);
    void SetMoney(int decimals) { SetEntry(ntCurrency, decimals); }
    void SetDecimals(int decimals) { SetEntry(ntFloat, decimals); }
    void SetWhole() { SetEntry(ntInteger, 0); }
    void SetRange(double minimum, double maximum);
    void SetQuarters(bool quarters) { quarters_ = quarters; } // fractions are whole quarters
    int editWidth() const override { return 100; }

protected:
    void restore() override { SetValue(loadedValue_); }
    void accept() override;
    bool key(QKeyEvent& event) override;
    QString usualStatus() const override;

private:
    double rounded(double value) const;
    QString formatted() const { return formatted(value_); }
    QString formatted(double value) const;

    TNumberEditType type_ = ntCurrency;
    int decimals_ = 2;
    bool quarters_ = false;
    double value_ = 0, loadedValue_ = 0, minimum_, maximum_;
    double limit_ = std::numeric_limits<double>::max(); // its column takes what is below
};
