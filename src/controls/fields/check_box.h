#pragma once

#include "controls/fields/filled_fields.h"
#include "controls/fields/panel.h"

class QAbstractButton;

// A yes/no column, stored as 1 or 0. The caption stands behind the box and may be clicked as well.
class TQORCheckbox : public TQORPanel {
    Q_OBJECT

public:
    explicit TQORCheckbox(QWidget* parent = nullptr);

    void Load(const QString& value) override;
    QString GetEditText() const override;
    void SetEditText(const QString& text) override { SetChecked(text == "1"); }
    bool CheckChange() const override { return GetChecked() != loadedState_; }
    void ClearChange() override { loadedState_ = GetChecked(); }
    bool HasValue() const override { return true; }

    bool GetChecked() const;
    void SetChecked(bool checked);
    void SetStateWithNoEvent(bool checked);
    int editWidth() const override { return 18; }

protected:
    enum Bare { bare };
    TQORCheckbox(Bare, QWidget* parent);
    void setBox(QAbstractButton* box);
    void restore() override;
    void fillMenu(QMenu&) override {}
    QString usualStatus() const override { return "Checked = Yes, UnChecked = No"; }
    bool key(QKeyEvent& event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    QAbstractButton* box() const { return box_; }

    bool loadedState_ = false;

private:
    void toggled();

    QAbstractButton* box_ = nullptr;
    FilledFields filled_{*this, true};
};

// One of several buttons that stand for the values of one column. Those of the same table and column in one group of
// the form exclude one another; the checked one decides what is stored.
class TQORRadioButton : public TQORCheckbox {
    Q_OBJECT

public:
    explicit TQORRadioButton(QWidget* parent = nullptr);

    void Load(const QString& value) override;
    void LoadNothing() override {}
    QString GetSQLText() const override;
    bool WritesValue() const override { return GetChecked(); }

    int A_SelectValue = 1;

protected:
    bool escapeRestores() const override { return false; } // one of them has to be chosen
    QString usualStatus() const override { return "Clicked = Yes, UnClicked = No"; }

private:
    QList<TQORRadioButton*> group() const; // itself among them
};
