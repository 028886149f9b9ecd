#pragma once

#include "controls/form/form_fields.h"

#include <QDialog>

class QHBoxLayout;
class QPushButton;

// A small dialog of fields with a row of buttons below. Dialogs of the kit itself derive from it; screens have forms
// of their own.
class FieldDialog : public QDialog, public FormFields {
public:
    FieldDialog(QWidget* parent, const char* name, const QString& title);
    QString FormName() const override { return {}; }
    void addCloseButton() {
        button("&Close", [this] { reject(); });
    }

protected:
    QPushButton& button(const char* caption, std::function<void()> onClick); // the first one is the default
    void showEvent(QShowEvent* event) override;

private:
    void pressDefault(); // as Enter does in every dialog
    QHBoxLayout* buttons_;
    bool arranged_ = false;
};
