#include "screens/records/named_fields.h"

#include "controls/fields/panel.h"
#include "database/custom_captions.h"

#include <QGroupBox>

// With its group, once that has nothing else to show.
static void hide(TQORPanel& field) {
    field.hide();
    auto* group = qobject_cast<QGroupBox*>(field.parentWidget());
    if (group && std::ranges::all_of(group->findChildren<QWidget*>(Qt::FindDirectChildrenOnly), &QWidget::isHidden)) group->hide();
}

void NameFields(std::initializer_list<NamedField> fields) {
    for (const NamedField& named : fields) {
        const QString caption = CustomLabel(QLatin1String(named.key), named.unnamed);
        if (!named.ownCaption || !caption.isEmpty()) named.field.SetLabel(caption);
        if (named.ownCaption)
            named.ownCaption->setVisible(caption.isEmpty());
        else if (caption.isEmpty())
            hide(named.field); // the office has published its fields, and has no use for this one
    }
}
