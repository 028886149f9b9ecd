#include "screens/dialogs/record_alert.h"

#include "core/sql.h"
#include "database/database.h"
#include "platform/typing.h"
#include "screens/forms/form.h"
#include "screens/records/record_context.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QStatusBar>

namespace {

class TspaForm : public TBForm {
public:
    explicit TspaForm(const QString& text) : TBForm("SP01"), text_(text) { setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint); }

private:
    void FormCreate() override {
        setWindowTitle("Calvane Status Message");
        auto& panel = widget("pnlMain", new QWidget);
        panel.setAttribute(Qt::WA_StyledBackground);
        panel.setStyleSheet("#pnlMain { background: #fff5ce; border: 1px solid #a87b00; }");
        content().setContentsMargins(0, 0, 0, 0);
        auto* message = new QLabel(text_);
        message->setObjectName("msg");
        message->setTextFormat(Qt::PlainText);
        message->setWordWrap(true);
        message->setMinimumWidth(320);
        auto* ok = new QPushButton("OK");
        connect(ok, &QPushButton::clicked, this, &QWidget::close);
        auto* row = new QHBoxLayout(&panel);
        row->setContentsMargins(22, 20, 22, 20);
        row->setSpacing(18);
        row->addWidget(message, 1);
        row->addWidget(ok);
        status().hide();
        ok->setFocus();
        letBeRead(*this);
    }
    QString text_;
};

} // namespace

void EmployeeAlert(const QString& employeeID, const QString& text) {
    TspaForm(QString("Employee Alert: \n%1: %2").arg(EmployeeName(employeeID), text)).ShowModal();
}

void DivisionAlert(const QString& text) { TspaForm(QString("Division Alert: ") + text).ShowModal(); }
