/*
 * Keeps a button enabled exactly while its field's edit is enabled and not read-only, by an event
 * filter on that edit.
 */
#include "controls/fields/field_button.h"

#include "controls/fields/panel.h"

#include <QEvent>
#include <QLineEdit>

namespace {

class Follower : public QObject {
public:
    // Owned by the button, so the filter goes with it. The first follow sets the state that no
    // event announces.
    Follower(QWidget& button, QWidget& edit) : QObject(&button), button_(button), edit_(edit) {
        edit.installEventFilter(this);
        follow();
    }

protected:
    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() == QEvent::EnabledChange || event->type() == QEvent::ReadOnlyChange) follow();
        return false;
    }

private:
    void follow() {
        // Only a line edit is asked whether it is read-only.
        const auto* line = qobject_cast<QLineEdit*>(&edit_);
        button_.setEnabled(edit_.isEnabled() && !(line && line->isReadOnly()));
    }

    QWidget &button_, &edit_;
};

} // namespace

void EnableWith(QWidget& button, TQORPanel& field) { new Follower(button, *field.edit()); }
