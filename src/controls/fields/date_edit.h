#pragma once

#include "controls/fields/text_edit.h"

#include <QDate>

class MaskedLineEdit;

// A day. F2 opens the calendar, a right click offers today, tomorrow and the like.
class TQORxDate : public TQORxEdit {
    Q_OBJECT

public:
    explicit TQORxDate(QWidget* parent = nullptr);

    void Load(const QString& value) override; // also six digits, MMDDYY
    QString GetEditText() const override;     // the whole date, also while its year is left out
    void SetEditText(const QString& text) override;
    bool CheckChange() const override { return GetDate() != loadedDate_ || !ValidDataValue(); }
    void ClearChange() override { loadedDate_ = GetDate(); }
    bool HasValue() const override { return GetDate().isValid(); }
    bool ValidDataValue() const override;
    QString InvalidDataMessage() const override { return "Invalid Date"; }
    QString GetSQLText() const override;

    QDate GetDate() const; // invalid: none
    void SetDate(const QDate& date);
    bool IsHalfTyped() const;                      // more may follow, though a month and a day say enough
    QString RefusedFuture(const char* name) const; // for a screen's rule: what is said against a day to come
    bool RefusesToEndBefore(QDate start);          // says so, and true, when it holds an earlier day
    void SetAhead() { ahead_ = true; }             // see Field::ahead
    void SetPast() { past_ = true; }
    int editWidth() const override { return 100; }

protected:
    void restore() override { SetDate(loadedDate_); }
    void accept() override;
    void refuse() override;
    void fillMenu(QMenu& menu) override;
    void lookupNow() override;
    bool looksUp() const override { return true; }
    bool menuOnRightClick() const override { return true; }
    QString usualStatus() const override { return "Enter a date - Press F2 for Calendar"; }

private:
    MaskedLineEdit* masked_;
    QDate loadedDate_, lastValid_;
    bool ahead_ = false, past_ = false;
};
