#pragma once

#include "controls/fields/panel.h"

class QPlainTextEdit;

// A note of several lines.
class TQORxMemo : public TQORPanel {
    Q_OBJECT

public:
    explicit TQORxMemo(QWidget* parent = nullptr);

    void Load(const QString& value) override;
    QString GetEditText() const override;
    void SetEditText(const QString& text) override;
    QString LoadBeneath(const QString& value) override;
    bool CheckChange() const override;
    void ClearChange() override { Load(GetEditText()); }
    QString GetSQLText() const override; // lines end as the other programs on the database expect it

    void SetMaxLength(int characters);
    void SetColumnLength(int characters) override {
        if (!maxLength_ || maxLength_ > characters) SetMaxLength(characters);
    }
    void SetLines(int lines); // how many are seen at once; 0: as many as there is room for

protected:
    bool escapeRestores() const override { return false; }
    void showEnabled(bool enabled) override;
    bool key(QKeyEvent& event) override;
    QString usualStatus() const override;
    int editHeight() const override { return height_; }

private:
    void keepWithinLength();

    QPlainTextEdit* memo_;
    int changedAt_ = 0, added_ = 0; // by the last edit
    int maxLength_ = 0, height_;
};
