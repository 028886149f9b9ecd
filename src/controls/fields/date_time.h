#pragma once

#include "controls/fields/panel.h"
#include "core/dates.h"

#include <QDateTime>

class MaskedLineEdit;
class QLineEdit;

// A day and a time. A right click on the day offers today and the like, one on the time the usual hours.
class TQORDateTime : public TQORPanel {
    Q_OBJECT

public:
    explicit TQORDateTime(QWidget* parent = nullptr);

    void Load(const QString& value) override;
    QString GetEditText() const override; // "01/31/2024 02:05 PM"; without one of its parts: the other
    void SetEditText(const QString& text) override;
    bool CheckChange() const override { return GetEditText() != loaded_ || !ValidDataValue(); }
    void ClearChange() override { loaded_ = GetEditText(); }
    bool HasValue() const override { return time().isValid() && (date().isValid() || !dateEnabled_); }
    bool ValidDataValue() const override;
    QString InvalidDataMessage() const override;
    QString MissingDataMessage() const override;
    QString GetSQLText() const override; // NULL without a time

    QDate date() const;
    QTime time() const;
    QDateTime dateTime() const { return OnTheWall(date(), time()); }
    void SetDate(const QDate& date);
    void SetTime(const QTime& time);
    void SetEnableDateField(bool enabled); // without a day the time alone is stored, on the first of January 1900
    void HideDate();

protected:
    void refuse() override; // its focus goes to what is wrong
    void accept() override;
    void fillMenu(QMenu& menu) override;
    void lookupNow() override;
    bool looksUp() const override { return dateEnabled_ || TQORPanel::looksUp(); }
    bool menuOnRightClick() const override { return true; }
    void showEnabled(bool enabled) override;
    void placeEdit(const QRect& place) override;
    QString usualStatus() const override;
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    void showParts(const QDate& date, const QTime& time);

    QWidget* both_;
    MaskedLineEdit* date_;
    QLineEdit* time_;
    QDate loadedDate_;
    bool dateEnabled_ = true, atTime_ = false;
};

QTime timeFromTyped(const QString& text); // 8:30 AM, 8.30 p.m., 830a, 14:05, 8
