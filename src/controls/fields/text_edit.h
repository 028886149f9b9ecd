#pragma once

#include "controls/fields/panel.h"

class QLineEdit;

// A line of text.
class TQORxEdit : public TQORPanel {
    Q_OBJECT

public:
    explicit TQORxEdit(QWidget* parent = nullptr);

    void Load(const QString& value) override;
    QString GetEditText() const override;
    void SetEditText(const QString& text) override;
    bool CheckChange() const override { return GetEditText() != loaded_; }
    void ClearChange() override { Load(GetEditText()); }

    void SetMaxLength(int characters);
    void SetColumnLength(int characters) override;
    void SetPassword(bool hidden);
    void SetPickedOnly(); // from its lookup; Delete empties it
    int editWidth() const override;

protected:
    enum Bare { bare }; // a kind with an edit of its own creates it and calls setLine
    TQORxEdit(Bare, QWidget* parent) : TQORPanel(parent) {}
    void setLine(QLineEdit* line);
    QLineEdit* line() const { return line_; }
    void showEnabled(bool enabled) override;
    bool key(QKeyEvent& event) override;
    QString usualStatus() const override;
    virtual int typedLength() const { return length_; } // more than the column takes, where that leads to a record
    int length() const { return length_; }

private:
    QLineEdit* line_ = nullptr;
    int length_; // that may be typed; an old text may be longer
    bool pickedOnly_ = false;
};
