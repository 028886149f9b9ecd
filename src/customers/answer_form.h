#pragma once

#include "screens/forms/scroll_form.h"

class QLabel;
class QPlainTextEdit;

// A window that shows what the server says, as it stands: every row of every answer is a line, its values stand in
// columns.
class TAnswerForm : public TBaseScrollForm {
public:
    explicit TAnswerForm(const char* screenID);

protected:
    void Ask(const QString& command, const QString& heading = {});

private:
    QLabel& heading_;
    QPlainTextEdit& answer_;
};
