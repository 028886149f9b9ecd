/*
 * Makes a label behave like a link for the mouse, the keyboard and screen readers; all three ways
 * end in the signal clicked. showColour sets the colour at rest, showReady the highlight while the
 * mouse or the focus is on it, falling back to showColour otherwise. The event handlers call one
 * of the two when that state changes.
 */
#include "controls/widgets/hover_label.h"

#include "controls/colours.h"

#include <QAccessibleWidget>
#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>

namespace {

// To screen readers: no text among others.
class SpokenLink : public QAccessibleWidget {
public:
    explicit SpokenLink(QWidget* label) : QAccessibleWidget(label, QAccessible::Link) {}
    // The visible text goes before a name set by other means; an empty label falls back to what Qt
    // would say.
    QString text(QAccessible::Text kind) const override {
        const QString shown = static_cast<QLabel*>(widget())->text();
        return kind == QAccessible::Name && !shown.isEmpty() ? shown : QAccessibleWidget::text(kind);
    }
    QStringList actionNames() const override { return QStringList(pressAction()) + QAccessibleWidget::actionNames(); }
    void doAction(const QString& action) override {
        if (action != pressAction()) return QAccessibleWidget::doAction(action);
        Q_EMIT static_cast<TQORHoverLabel*>(widget())->clicked();
    }
    // Qt asks with the name of the class, and null leaves the object to other factories.
    static QAccessibleInterface* Make(const QString& kind, QObject* object) {
        return kind == "TQORHoverLabel" ? new SpokenLink(static_cast<QWidget*>(object)) : nullptr;
    }
};

} // namespace

TQORHoverLabel::TQORHoverLabel(const QString& text, QWidget* parent) : QLabel(text, parent) {
    setCursor(Qt::PointingHandCursor);
    // A plain label takes no focus, and without it keyPressEvent would not be reached.
    setFocusPolicy(Qt::TabFocus);
    QAccessible::installFactory(&SpokenLink::Make); // again does nothing
    QFont font = this->font();
    font.setUnderline(true);
    setFont(font);
    SetColour({});
}

void TQORHoverLabel::SetColour(const QColor& colour) {
    colour_ = colour;
    showColour();
}

void TQORHoverLabel::showColour() { // its own palette has the colour that it shows already
    const QColor disabled = QApplication::palette().color(QPalette::Disabled, QPalette::WindowText);
    // Disabled goes first, then a valid colour_, then the colour from Visual.
    setLabelColour(this, !isEnabled() ? disabled : colour_.isValid() ? colour_ : Visual.hoverLabel);
}

bool TQORHoverLabel::event(QEvent* event) {
    const bool known = QLabel::event(event);
    if (event->type() == QEvent::EnabledChange || event->type() == officeColoursRead) showColour();
    return known;
}

// Under the mouse, or where Enter would press it.
void TQORHoverLabel::showReady() {
    if (isEnabled() && (underMouse() || hasFocus()))
        setLabelColour(this, QColor(0x80, 0, 0x80));
    else
        showColour();
}

void TQORHoverLabel::enterEvent(QEnterEvent*) { showReady(); }
void TQORHoverLabel::leaveEvent(QEvent*) { showReady(); }
void TQORHoverLabel::focusInEvent(QFocusEvent*) { showReady(); }
void TQORHoverLabel::focusOutEvent(QFocusEvent*) { showReady(); }

void TQORHoverLabel::mouseReleaseEvent(QMouseEvent* event) {
    // Letting go outside the label calls the click off.
    if (event->button() == Qt::LeftButton && rect().contains(event->pos())) Q_EMIT clicked();
}

void TQORHoverLabel::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Space || event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        Q_EMIT clicked();
    else
        QLabel::keyPressEvent(event);
}
