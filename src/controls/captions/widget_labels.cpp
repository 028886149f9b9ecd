/*
 * Puts a customer's caption, colour and visibility on a group box or label, and lets a right click
 * change them. applyLabel finds the override by screen and object name and keeps the designed
 * caption in a dynamic property, from which it comes back once the override is gone. Watch is an
 * event filter on the same widget: it hides again what the customer has hidden and, while labels
 * are assigned, asks for a change, stores it in LabelList and runs applyLabel anew. Both read the
 * hidden state and the designed caption from the widget's properties.
 */
#include "controls/captions/widget_labels.h"

#include "controls/captions/screen_labels.h"
#include "controls/colours.h"
#include "controls/widgets/hover_label.h"
#include "core/handler.h"
#include "core/messages.h"

#include <QContextMenuEvent>
#include <QGroupBox>
#include <QLabel>
#include <QRegularExpression>

// What is no group box is cast to a label unchecked, so callers must pass one of these two.
static QString captionOf(const QWidget* widget) {
    const auto* box = qobject_cast<const QGroupBox*>(widget);
    return box ? box->title() : static_cast<const QLabel*>(widget)->text();
}

// "R & D" becomes "R && D". "&Name" stays, as no blank follows, and so does "A && B", whose second
// ampersand has another before it.
QString shownCaption(QString caption) {
    static const QRegularExpression word("(?<!&)&(?= )");
    return caption.replace(word, "&&");
}

static void setCaption(QWidget* widget, const QString& text, const QColor& colour) {
    if (auto* box = qobject_cast<QGroupBox*>(widget)) {
        box->setTitle(text);
        const QString sheet = colour.isValid() ? QString("QGroupBox::title { color: %1 }").arg(colour.name()) : QString();
        if (sheet != box->styleSheet()) box->setStyleSheet(sheet); // which styles all its fields again
        return;
    }
    auto* label = static_cast<QLabel*>(widget);
    if (auto* link = qobject_cast<TQORHoverLabel*>(label))
        link->SetColour(colour);
    else
        setLabelColour(label, colour);
    label->setText(text);
}

static constexpr char design[] = "designedCaption"; // kept while another one is shown
static constexpr char hiddenByCustomer[] = "hiddenByCustomer";

static bool isText(const QWidget* widget) { // of several lines: it can be coloured, not renamed
    const auto* label = qobject_cast<const QLabel*>(widget);
    return label && (label->wordWrap() || label->text().contains(u'\n'));
}

void applyLabel(QWidget* widget, const QString& screen) {
    const LabelOverride* label = LabelList().InstanceLabel(screen, widget->objectName());
    const QVariant designed = widget->property(design);
    const bool assigning = LabelList().Assigning();
    if (label && !designed.isValid()) widget->setProperty(design, captionOf(widget));
    // Emptying the property leaves the local copy as it was, and the text below is taken from that
    // copy.
    if (!label && designed.isValid()) widget->setProperty(design, {});
    const bool renamed = label && label->caption.compare(colourOnly, Qt::CaseInsensitive) != 0;
    const QString text = renamed ? shownCaption(label->caption) : designed.isValid() ? designed.toString() : captionOf(widget);
    setCaption(widget, text, assigning ? QColor(Qt::red) : label ? label->colour : QColor());
    // Compared with the stored state, so that visibility changes just when the customer's choice
    // does. While labels are assigned this choice is lifted, or the widget could not be
    // right-clicked.
    if (const bool hide = label && !label->visible && !assigning; hide != widget->property(hiddenByCustomer).toBool()) {
        widget->setProperty(hiddenByCustomer, hide);
        widget->setVisible(!hide); // what the screen itself has hidden stays so
    }
}

namespace {

class Watch : public QObject {
public:
    Watch(QWidget* widget, std::function<QString()> screen) : QObject(widget), widget_(widget), screen_(std::move(screen)) {}

    bool eventFilter(QObject*, QEvent* event) override {
        // Needed because the screen may show the widget at any time; the event itself goes on to
        // the widget.
        if (event->type() == QEvent::ShowToParent && widget_->property(hiddenByCustomer).toBool())
            widget_->hide(); // whatever the screen thinks
        if (event->type() != QEvent::ContextMenu || !LabelList().Assigning() || screen_().isEmpty()) return false;
        runHandler([this] { customize(); });
        return true;
    }

private:
    void customize() {
        const QString screen = screen_(), name = widget_->objectName();
        const LabelOverride* known = LabelList().InstanceLabel(screen, name);
        const QVariant designed = widget_->property(design);
        LabelOverride now = known ? *known : LabelOverride();
        // The caption of such a text is not offered; the marker makes applyLabel keep the designed
        // one.
        if (isText(widget_))
            now.caption = colourOnly;
        else if (!known)
            now.caption = captionOf(widget_);
        const QString original = designed.isValid() ? designed.toString() : now.caption;
        const LabelChange change = askLabel(widget_, original, now, false, widget_->isEnabled(), false);
        if (change.kind == LabelChange::Save && change.label.caption.trimmed().isEmpty())
            return showError("Labels may not be deleted this way.\n\nPlease use the Visible checkbox to hide fields.");
        if (change.kind == LabelChange::Save) LabelList().AddLabel(screen, name, change.label);
        if (change.kind == LabelChange::Restore) LabelList().DeleteLabel(screen, name);
        // Comes after the change is stored, since applyLabel reads the override back from
        // LabelList.
        if (change.kind != LabelChange::Nothing) applyLabel(widget_, screen);
    }

    QWidget* widget_;
    std::function<QString()> screen_;
};

} // namespace

// The widget is the watcher's parent and deletes it; installEventFilter alone would not take
// ownership.
void watchLabel(QWidget* widget, std::function<QString()> screen) { widget->installEventFilter(new Watch(widget, std::move(screen))); }
