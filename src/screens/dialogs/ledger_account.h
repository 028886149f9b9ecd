#pragma once

#include "controls/fields/combo.h"

class TQORHoverLabel;

// The general-ledger account that something is posted to. The account that is configured for such a posting shows as
// a link, and NULL is stored for it; the link, F2 and the lookup button open the choice of another one.
class TQORGLAccountCombo : public TQORCombo {
public:
    explicit TQORGLAccountCombo(QWidget* parent = nullptr);
    void SetPostingID(const QString& postingID); // of GL_POSTING_DEFAULT
    QString DefaultAccount() const;              // "5010 - Wages"; empty when none is configured

    void Load(const QString& account) override;
    void LoadNothing() override { Load({}); }
    QString GetSQLText() const override;

protected:
    void placeEdit(const QRect& place) override;
    void showEnabled(bool enabled) override;

private:
    void showDefault();
    TQORHoverLabel* default_;
};
