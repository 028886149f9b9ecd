/*
 * Shows a one-line summary of a billing profile beside a button that opens the full one. Show()
 * stores the keys and refreshes the label, whose callback then reads the stored profile and runs
 * the query.
 */
#include "screens/records/receivable_line.h"

#include "core/handler.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/openers.h"

#include <QHBoxLayout>
#include <QPushButton>

// Resting on it tells the details.
static void ReceivableSummaryOneLine(const QString& billingProfile, QLabel& label) {
    // Emptied first, so that neither an empty profile nor a failing query leaves the last one's
    // details behind.
    label.setToolTip({});
    if (billingProfile.isEmpty()) return label.setText("Select Billing Profile");
    const ResultSet summary = db1.Query(QString("EXECUTE QORCUS_RMSummaryQuick %1, 'BP'").arg(QuotedStr(billingProfile)));
    QStringList lines;
    for (int row = 0; row < summary.rowCount(); ++row)
        for (int column = 0; column < summary.columnCount(); ++column) lines.append(summary.value(row, column));
    // Rows and columns were strung into one list: two rows of three make six lines, the first for
    // the label and five for the tip. Without rows value(0) is an empty text.
    label.setText(lines.value(0));
    label.setToolTip(lines.mid(1).join(u'\n'));
}

ReceivableLine::ReceivableLine(QWidget* parent)
    : QWidget(parent), summary_(new LateLabel([this](QLabel& label) { ReceivableSummaryOneLine(profile_, label); })),
      open_(new QPushButton("Summary...")) {
    // The layout makes this widget the parent of both, which were created without one.
    auto* line = new QHBoxLayout(this);
    line->setContentsMargins({});
    line->addWidget(summary_, 1);
    line->addWidget(open_);
    summary_->setObjectName("lblReceivableSummary");
    summary_->setWordWrap(false);
    open_->setObjectName("btnReceivableSummary");
    // Otherwise Enter in a dialog could press this button.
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
    // Depends on the profile even where a customer is given, though the click then opens the
    // customer's summary.
    open_->setEnabled(!profile_.isEmpty() && CanOpen("CM08"));
    summary_->Refresh();
}
