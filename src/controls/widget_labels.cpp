/*
 * Replaces the captions of labels and group boxes with the overrides kept in LabelList(), and lets
 * the user edit them by context menu while it is assigning. The designed caption is saved in a
 * property of the widget when an override is first applied, and is put back when the override
 * goes. A Watch asks for the new label, stores or deletes it, and then calls applyLabel(), which
 * reads the list again.
 */
#include "controls/widget_labels.h"

#include "controls/house_style.h"
#include "controls/screen_labels.h"
#include "core/handler.h"
#include "core/messages.h"

#include <QContextMenuEvent>
#include <QGroupBox>
#include <QLabel>

static QString captionOf(const QWidget* widget) {
    const auto* box = qobject_cast<const QGroupBox*>(widget);
    // Whatever isn't a group box has to be a QLabel, as this cast isn't checked.
    return box ? box->title() : static_cast<const QLabel*>(widget)->text();
}

static void setCaption(QWidget* widget, const QString& text, const QColor& colour) {
    if (auto* box = qobject_cast<QGroupBox*>(widget)) {
        box->setTitle(text);
        box->setStyleSheet(colour.isValid() ? QStringLiteral("QGroupBox::title { color: %1 }").arg(colour.name())
                                            : QString());
        return;
    }
    auto* label = static_cast<QLabel*>(widget);
    // A fresh palette sets at most this one colour; the rest, and the colour of an earlier
    // override, go back to what is inherited.
    QPalette palette;
    if (colour.isValid()) palette.setColor(QPalette::WindowText, colour);
    label->setPalette(palette);
    label->setText(text);
}

static constexpr char design[] = "designedCaption"; // kept while another one is shown

void applyLabel(QWidget* widget, const QString& screen) {
    const LabelOverride* label = LabelList().InstanceLabel(screen, widget->objectName());
    // Read before the property is set or removed: when an override has gone, this copy still
    // supplies the caption to restore.
    const QVariant designed = widget->property(design);
    const bool assigning = LabelList().Assigning();
    if (label && !designed.isValid()) widget->setProperty(design, captionOf(widget));
    if (!label && designed.isValid()) widget->setProperty(design, {});
    const QString text = label ? label->caption : designed.isValid() ? designed.toString() : captionOf(widget);
    setCaption(widget, text, assigning ? QColor(Qt::red) : label ? label->colour : QColor());
    // Without an override now or before, the visibility isn't touched. While assigning, hidden
    // ones are shown too, so they can be clicked.
    if (label || designed.isValid()) widget->setVisible(assigning || !label || label->visible);
}

namespace {

class Watch : public QObject {
public:
    // As a child of the widget the watch is deleted with it.
    Watch(QWidget* widget, std::function<QString()> screen)
        : QObject(widget), widget_(widget), screen_(std::move(screen)) {}

    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() != QEvent::ContextMenu || !LabelList().Assigning()) return false;
        runHandler([this] { customize(); });
        return true;
    }

private:
    void customize() {
        const QString screen = screen_(), name = widget_->objectName();
        const LabelOverride* known = LabelList().InstanceLabel(screen, name);
        const QVariant designed = widget_->property(design);
        const LabelOverride now{captionOf(widget_), known ? known->colour : house::blue,
                                known ? known->visible : true};
        const LabelChange change = askLabel(widget_, designed.isValid() ? designed.toString() : now.caption, now,
                                            false, widget_->isEnabled(), false);
        if (change.kind == LabelChange::Save && change.label.caption.trimmed().isEmpty())
            return showError(QStringLiteral(
                "Labels may not be deleted this way.\n\nPlease use the Visible checkbox to hide fields."));
        if (change.kind == LabelChange::Save) LabelList().AddLabel(screen, name, change.label);
        if (change.kind == LabelChange::Restore) LabelList().DeleteLabel(screen, name);
        if (change.kind != LabelChange::Nothing) applyLabel(widget_, screen);
    }

    QWidget* widget_;
    std::function<QString()> screen_;
};

} // namespace

void watchLabel(QWidget* widget, std::function<QString()> screen) {
    widget->installEventFilter(new Watch(widget, std::move(screen)));
}
