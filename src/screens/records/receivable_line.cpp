#include "screens/records/receivable_line.h"

#include "core/handler.h"
#include "screens/openers.h"
#include "screens/records/receivable_summary.h"

#include <QHBoxLayout>
#include <QPushButton>

ReceivableLine::ReceivableLine(QWidget* parent)
    : QWidget(parent), summary_(new LateLabel([this](QLabel& label) { ReceivableSummaryOneLine(profile_, true, label); })),
      open_(new QPushButton("Summary...")) {
    auto* line = new QHBoxLayout(this);
    line->setContentsMargins({});
    line->addWidget(summary_, 1);
    line->addWidget(open_);
    summary_->setObjectName("lblReceivableSummary");
    summary_->setWordWrap(false);
    open_->setObjectName("btnReceivableSummary");
    open_->setAutoDefault(false);
    open_->setToolTip("Billing Profile Receivable Summary");
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    connect(open_, &QPushButton::clicked, this, handler([this] {
                const bool one = customer_.isEmpty();
                OpenScreen({.screen = "CM08", .owner = one ? profile_ : customer_, .context = one ? "BP" : "CM"});
            }));
}

void ReceivableLine::Show(const QString& billingProfile, const QString& customer) {
    profile_ = billingProfile;
    customer_ = customer;
    open_->setEnabled(!profile_.isEmpty() && CanOpen("CM08"));
    summary_->Refresh();
}
