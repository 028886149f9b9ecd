/*
 * Shows the description of a report in a small popup that closes at a click or a key. The panel is
 * created without a parent and deletes itself when it closes, so nobody has to keep or free it.
 */
#include "printing/reports/report_details.h"

#include "printing/reports/catalogue.h"

#include <QFrame>
#include <QKeyEvent>
#include <QLabel>
#include <QPushButton>
#include <QScreen>
#include <QVBoxLayout>

namespace {

class TDetailHelperForm : public QFrame {
public:
    explicit TDetailHelperForm(const TReportData& report) : QFrame(nullptr, Qt::Popup) {
        setAttribute(Qt::WA_DeleteOnClose);
        setObjectName("DetailHelperForm");
        setWindowTitle("Details for " + report.title);
        setFrameShape(QFrame::Box);
        setFixedWidth(420);
        sections_->setContentsMargins(10, 8, 10, 10);
        AddSection("Details", report.description);
        if (!report.dataUsed.isEmpty()) AddSection("Data Used", report.dataUsed);
        if (!report.sortedBy.isEmpty()) AddSection("Sorted By", report.sortedBy);
        auto* close = new QPushButton("Close");
        connect(close, &QPushButton::clicked, this, &QWidget::close);
        sections_->addSpacing(6);
        sections_->addWidget(close, 0, Qt::AlignRight);
        close->setFocus();
    }

private:
    void AddSection(const QString& header, const QString& body) {
        auto* title = new QLabel(header);
        title->setProperty("heading", true);
        auto* text = new QLabel(body);
        // Shows the text as it is written, even where it looks like markup.
        text->setTextFormat(Qt::PlainText);
        text->setWordWrap(true);
        sections_->addWidget(title);
        sections_->addWidget(text);
        sections_->addSpacing(6);
    }
    void keyPressEvent(QKeyEvent*) override { close(); }
    // A popup closes by itself only for a press outside it; this makes one inside do the same.
    void mousePressEvent(QMouseEvent*) override { close(); }

    QVBoxLayout* sections_ = new QVBoxLayout(this);
};

} // namespace

// Returns at once while the panel stays open. The labels hold their own copies of the texts, so
// the report needn't outlive it.
void ShowReportDetails(const TReportData& report, const QPoint& place) {
    auto* panel = new TDetailHelperForm(report);
    // The size must be settled before the place is worked out from it.
    panel->adjustSize();
    const QRect screen = panel->screen()->availableGeometry();
    // Moves the panel left or up until it fits: with a right edge of 1919 and a width of 420, an x
    // of 1700 becomes 1499. If it is too large for the screen, its top left corner stays visible.
    panel->move(qMax(screen.left(), qMin(place.x(), screen.right() - panel->width())),
                qMax(screen.top(), qMin(place.y(), screen.bottom() - panel->height() - 10)));
    panel->show();
}
